// The parameters of a DTM object, with the dictionary of a real device (about 800). Each figure stands beside
// the same work on plain containers.

#include <malloc.h>

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "bench/beside.h"
#include "tests/toolkit/fixtures/DocumentObject.h"
#include "toolkit/include/DeviceDictionary.h"

namespace {

// Pages are told, but nothing is written down.
template <class Object>
class QuietObject : public Object {
public:
    // S_OK tells the caller that the message was taken, although no page is there to receive it.
    HRESULT FireActiveXMessage(VARIANT, VARIANT) override { return S_OK; }
    void DelaySaveRequests(bool) override {}
    void MarkDataSetModified() override {}
    void AddAuditEvent(BSTR, BSTR, BSTR) override {}
    void ReportParameterError(const std::string&) override {}
};

// Built on the first call and then shared. The benchmarks reach it before their timed part,
// through MakePlain or directly, so building it is in none of their figures.
const ParamDictionary& Dictionary() {
    static const ParamDictionary dictionary = BuildParameterDictionary(dn7::Description(), {});
    return dictionary;
}

// The base can be chosen because the document benchmarks need DocumentObject, while the others do
// with ParameterObject.
template <class Object = ParameterObject>
CComPtr<CComObject<QuietObject<Object>>> NewDtm() {
    auto object = NewObject<QuietObject<Object>>();
    object->AddDefinitions(Dictionary());
    return object;
}

// What a program without any toolkit would keep.
struct PlainParameter {
    std::u16string name, address, relations;
    double value = 0, display = 0, minimum = 0, maximum = 0;
    std::u16string text;
    DWORD status = 0;
};
using PlainParameters = std::map<DWORD, PlainParameter>;

// Copies names, addresses and relations from the dictionary. Values and limits stay 0, and an
// address or relation that is not a string stays empty.
PlainParameters MakePlain() {
    PlainParameters plain;
    // At gives null past the last parameter, which ends the loop.
    for (LONG i = 0; const ParInfo* info = Dictionary().Parameters().At(i); ++i) {
        PlainParameter& parameter = plain[info->m_dwId];
        parameter.name = info->m_bsName.View();
        if (info->m_vAddress->vt == VT_BSTR) parameter.address = ViewOf(info->m_vAddress->bstrVal);
        if (info->m_vRelations->vt == VT_BSTR) parameter.relations = ViewOf(info->m_vRelations->bstrVal);
    }
    return plain;
}

// --- Building -------------------------------------------------------------------------------------------

void BuildCollection(benchmark::State& state) {
    // The reference copies a finished map, so it pays for nodes and strings but not for reading
    // the dictionary. Both temporaries are destroyed within the timed call, so tearing down counts
    // on both sides.
    const PlainParameters source = MakePlain();
    RunBeside(
        state, 3, [&] { benchmark::DoNotOptimize(NewDtm()); },
        [&] { benchmark::DoNotOptimize(PlainParameters(source)); });
}
BENCHMARK(BuildCollection)->UseManualTime()->Unit(benchmark::kMicrosecond);

// What each object has to itself once all its values were set.
void MemoryOfAnObject(benchmark::State& state) {
    // Called for its effect: the shared dictionary has to exist before the heap is read, or the
    // objects would be charged for it.
    Dictionary();
    std::vector<CComPtr<CComObject<QuietObject<ParameterObject>>>> objects;
    const std::size_t before = mallinfo2().uordblks;
    for (auto _ : state) {
        // The objects are kept until the end, so that each adds to the heap and none reuses the
        // memory of another.
        objects.push_back(NewDtm());
        ParInfo changed;
        for (LONG i = 0; const ParInfo* info = objects.back()->Parameters().At(i); ++i) {
            changed.m_vValue = CComVariant(info->m_vValue);
            changed.m_vDisplayValue = CComVariant(info->m_vValue);
            // Each parameter is set to the value it already has, and its display value to the
            // same. This gives the object values of its own without changing what they say.
            objects.back()->SetParamAttributes(info->m_dwId, PA_VALUE | PA_DISPLAY_VALUE, changed);
        }
    }
    const std::size_t used = mallinfo2().uordblks - before;
    // An average that includes the vector's own storage: 20,000,000 bytes over 200 objects would
    // be 100,000 for each.
    state.counters["bytes"] = static_cast<double>(used) / static_cast<double>(objects.size());
}
BENCHMARK(MemoryOfAnObject)->Iterations(200)->Unit(benchmark::kMicrosecond);

// --- Storage --------------------------------------------------------------------------------------------

struct PlainEntry {
    DWORD id;
    DWORD status;
    double value;
};

void SaveStream(benchmark::State& state) {
    const auto dtm = NewDtm();
    const PlainParameters plain = MakePlain();
    RunBeside(
        state, 40,
        [&] {
            VARIANT_BOOL done = VARIANT_FALSE;
            // Each save gets a new empty stream, so none writes behind the data of the one before.
            if (FAILED(dtm->SaveParameterHandler(StreamOf(""), &done))) state.SkipWithError("not saved");
        },
        [&] {
            // The vector starts empty and grows without a reserve, so its reallocations are part
            // of the reference.
            std::vector<PlainEntry> stored;
            for (const auto& [id, parameter] : plain)
                stored.push_back({id, parameter.status, parameter.value});
            benchmark::DoNotOptimize(stored);
        });
}
BENCHMARK(SaveStream)->UseManualTime()->Unit(benchmark::kMicrosecond);

void LoadStream(benchmark::State& state) {
    const auto dtm = NewDtm();
    // Saved by the same object that later loads it, so the ids in the stream are ones it knows.
    const CComPtr<IStream> stream = StreamOf(Save(dtm));
    PlainParameters plain = MakePlain();
    std::vector<PlainEntry> stored;
    for (const auto& [id, parameter] : plain) stored.push_back({id, parameter.status, parameter.value});
    RunBeside(
        state, 40,
        [&] {
            // A load leaves the position behind what it has read, so each one has to start again
            // at the beginning.
            stream->Seek({0}, STREAM_SEEK_SET, nullptr);
            VARIANT_BOOL done = VARIANT_FALSE;
            if (FAILED(dtm->LoadParameterHandler(stream, &done))) state.SkipWithError("not loaded");
        },
        [&] {
            for (const PlainEntry& entry : stored) {
                // The entries were made from this same map, so find meets each id and needs no
                // check.
                PlainParameter& parameter = plain.find(entry.id)->second;
                parameter.value = entry.value;
                parameter.status = entry.status;
            }
            benchmark::DoNotOptimize(plain);
        });
}
BENCHMARK(LoadStream)->UseManualTime()->Unit(benchmark::kMicrosecond);

// --- Document -------------------------------------------------------------------------------------------

void ExportDocument(benchmark::State& state) {
    CoInitialize(nullptr);
    const auto dtm = NewDtm<DocumentObject>();
    const PlainParameters plain = MakePlain();
    RunBeside(
        state, 20,
        [&] {
            CComBSTR document;
            if (FAILED(dtm->ExportParamValuesAsXML(nullptr, false, false, &document)))
                state.SkipWithError("not exported");
        },
        [&] {
            std::u16string document;
            // The reference formats one element for each parameter and appends it, with no
            // document tree and no escaping.
            for (const auto& [id, parameter] : plain)
                document += FormatText(u"<Parameter id=\"%u\" name=\"%s\" value=\"%f\"/>", id,
                                       parameter.name.c_str(), parameter.value);
            benchmark::DoNotOptimize(document);
        });
}
BENCHMARK(ExportDocument)->UseManualTime()->Unit(benchmark::kMicrosecond);

void ImportDocument(benchmark::State& state) {
    CoInitialize(nullptr);
    const auto dtm = NewDtm<DocumentObject>();
    CComBSTR document;
    // Exported once, outside the timing. Both sides then read this same text.
    dtm->ExportParamValuesAsXML(nullptr, false, false, &document);
    PlainParameters plain = MakePlain();
    RunBeside(
        state, 20,
        [&] {
            if (FAILED(dtm->ImportParamValuesAsXML(document, nullptr, 0)))
                state.SkipWithError("not imported");
        },
        [&] {
            // The texts between the quotes, without any check.
            const std::u16string_view text = document.View();
            // The pattern has to match the exported text exactly, with its four spaces before the
            // equals sign; otherwise the reference finds nothing and costs almost nothing.
            for (size_t at = 0; (at = text.find(u"id    =\"", at)) != text.npos; ++at) {
                // The pattern is 8 characters long, so the number starts at `at` + 8. Ten
                // characters are enough for any DWORD, as the largest is 4294967295.
                const auto parameter = plain.find(ReadNumber<DWORD>(text.substr(at + 8, 10)));
                // This pattern is 8 characters long too, so the result is the first character
                // after the opening quote; the text runs from there to the next quote.
                const size_t value = text.find(u"value =\"", at) + 8;
                if (parameter != plain.end())
                    parameter->second.text = text.substr(value, text.find(u'"', value) - value);
            }
            benchmark::DoNotOptimize(plain);
        });
}
BENCHMARK(ImportDocument)->UseManualTime()->Unit(benchmark::kMicrosecond);

// --- One change -----------------------------------------------------------------------------------------

// Two dozen parameters are measured in this unit; each is checked again and the pages are told.
constexpr DWORD pressureUnits = 286;

void ChangeWithRelations(benchmark::State& state) {
    const auto dtm = NewDtm();
    PlainParameters plain = MakePlain();
    // A copy, taken before the timing, so the reference only walks the text and does not look it
    // up each time.
    const std::u16string relations = plain[pressureUnits].relations;
    BYTE unit = 7;
    RunBeside(
        state, 20,
        [&] {
            // Switches between 7 and 8, beginning with 8, so that each call is a real change and
            // not the same unit again.
            unit = unit == 7 ? 8 : 7;
            if (FAILED(dtm->SetParameterValue(CFdtVariant(pressureUnits), CComVariant(unit))))
                state.SkipWithError("not set");
        },
        [&] {
            plain.find(pressureUnits)->second.value = unit;
            // Starts at the bracket and goes on from comma to comma. A text such as (287,288)
            // gives 287 and then 288; without a bracket the loop does not run.
            for (std::size_t at = relations.find(u'('); at != relations.npos;
                 at = relations.find(u',', at + 1)) {
                const auto target = plain.find(ReadNumber<DWORD>(relations.substr(at + 1, 10)));
                // A number that is no known parameter is passed over and the walk goes on.
                if (target == plain.end()) continue;
                PlainParameter& parameter = target->second;
                const bool valid =
                    parameter.minimum <= parameter.value && parameter.value <= parameter.maximum;
                // Value and limits of the related parameters are still 0 from MakePlain, so the
                // check passes and writes 0. What counts here is the time for the lookup and the
                // comparison.
                parameter.status = valid ? 0u : DWORD{PS_INVALID};
            }
            benchmark::DoNotOptimize(plain);
        });
}
BENCHMARK(ChangeWithRelations)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
