// Loading a document of 1 MB and selecting in it: the platform's documents against the XML library alone,
// which gets the same UTF-16 text.

#include <benchmark/benchmark.h>

#include <pugixml.hpp>

#include "platform/platform.h"

namespace {

constexpr int kParameters = 8000;

// The values of a data set, as one DTM exports them for another.
const std::u16string& Text() {
    // Built at the first call and then shared, so both sides load exactly the same text.
    static const std::u16string text = [] {
        std::string xml = "<PARAMETERS> \r\n";
        for (int id = 0; id < kParameters; ++id) {
            const std::string number = std::to_string(id);
            xml += "<Parameter \r\n\tid    =\"" + number + "\" \r\n\tstr_id=\"parameter_" + number +
                   "\" \r\n\tname  =\"Upper range value " + number +
                   "\" \r\n\ttype  =\"VT_R4\" \r\n\tvalue =\"1.5\" \r\n/> \r\n";
        }
        return ToUtf16(xml + "</PARAMETERS> \r\n");
    }();
    return text;
}

// For 97 this gives PARAMETERS/Parameter[@id="97"]. Both libraries get the same expression, and
// building it is part of the time measured on both sides.
std::string Query(int id) {
    return "PARAMETERS/Parameter[@id=\"" + std::to_string(id) + "\"]";
}

// COM must be initialized before this is called, and the result must be released before
// CoUninitialize.
CComPtr<IXMLDOMDocument2> Load(BSTR text) {
    CComPtr<IXMLDOMDocument2> document;
    document.CoCreateInstance(CLSID_DOMDocument);
    VARIANT_BOOL loaded;
    // The comparison is with S_OK because loadXML reports a text it can't parse as S_FALSE, which
    // SUCCEEDED would let pass.
    if (document->loadXML(text, &loaded) != S_OK) abort();
    return document;
}

void LoadPlatform(benchmark::State& state) {
    CoInitialize(nullptr);
    const CComBSTR text{std::u16string_view(Text())};
    for (auto _ : state) Load(text);
    // size() counts UTF-16 units. The text is plain ASCII, so this is its length as UTF-8, half of
    // what it takes in memory. LoadReference counts the same way, which keeps the two rates
    // comparable.
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(Text().size()));
    CoUninitialize();
}

void LoadReference(benchmark::State& state) {
    for (auto _ : state) {
        pugi::xml_document document;
        // load_buffer wants bytes, hence twice the number of units. Naming the encoding spares the
        // library from having to detect it.
        if (!document.load_buffer(Text().data(), Text().size() * 2, pugi::parse_default,
                                  pugi::encoding_utf16_le))
            abort();
    }
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(Text().size()));
}

void SelectPlatform(benchmark::State& state) {
    CoInitialize(nullptr);
    {
        // The inner block ends the document's life before CoUninitialize; in the function's own
        // scope it would be released after it.
        const auto document = Load(CComBSTR{std::u16string_view(Text())});
        int id = 0;
        for (auto _ : state) {
            CComPtr<IXMLDOMNode> node, attribute;
            CComBSTR value;
            if (document->selectSingleNode(CComBSTR(Query(id)), &node) != S_OK) abort();
            node->selectSingleNode(CComBSTR("@value"), &attribute);
            attribute->get_text(&value);
            // 97 shares no factor with 8000, so all ids come up before one repeats, spread over
            // the document: 0, 97, up to 7954, then 51. A search from the front thus meets near
            // and far elements alike.
            id = (id + 97) % kParameters;
        }
    }
    CoUninitialize();
}

void SelectReference(benchmark::State& state) {
    pugi::xml_document document;
    document.load_buffer(Text().data(), Text().size() * 2, pugi::parse_default, pugi::encoding_utf16_le);
    int id = 0;
    for (auto _ : state) {
        const pugi::xpath_node node = document.select_node(Query(id).c_str());
        // Copied into a string, as get_text on the platform's side also hands over a text of its
        // own.
        const std::string value = node.node().select_node("@value").attribute().value();
        if (value.empty()) abort();
        id = (id + 97) % kParameters;
    }
}

BENCHMARK(LoadPlatform)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadReference)->Unit(benchmark::kMicrosecond);
BENCHMARK(SelectPlatform)->Unit(benchmark::kMicrosecond);
BENCHMARK(SelectReference)->Unit(benchmark::kMicrosecond);

}  // namespace
