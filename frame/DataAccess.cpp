#include "frame/DataAccess.h"

#include <algorithm>
#include <charconv>
#include <functional>

#include "frame/Documents.h"
#include "frame/Trial.h"

namespace {

CComPtr<IStream> EmptyStream() {
    CComPtr<IStream> stream;
    if (FAILED(CreateStreamOnHGlobal(nullptr, TRUE, &stream))) throw std::bad_alloc();
    return stream;
}

void NeedNoCommunication(Instance& instance) {
    if (instance.HasCommunication())
        instance.Refuse("it exports and imports only without the line: disconnect first");
}

// The number of a parameter. Only the export document tells names, so they are learned while that is to be
// had.
std::string IdOf(Instance& instance, const std::string& name) {
    if (std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; })) return name;
    LearnNames(instance);
    const auto found = instance.parameterIds.find(name);
    if (found == instance.parameterIds.end()) instance.Refuse("it has no parameter \"" + name + "\"");
    if (found->second.empty())
        instance.Refuse("several parameters are called \"" + name + "\": use the number");
    return found->second;
}

// The one item of a list, or why there is none.
CComPtr<IXMLDOMNode> ItemOf(Instance& instance, const CComBSTR& list, const std::string& name) {
    const auto document = ParseDocument(list, "the item list");
    const auto values = SelectNodes(document, u"//DtmItem/fdt:Variant");
    if (!values.empty()) return values.front();
    std::string error = SelectText(document, u"//ItemErrorDescription/@itemErrorDescription") +
                        SelectText(document, u"//fdt:CommunicationError/@communicationError");
    instance.Refuse("the item \"" + name +
                    "\" has no value: " + (error.empty() ? "the DTM left it out" : error));
}

// The element that holds the value has one attribute, which is the value.
CComPtr<IXMLDOMNode> ValueOf(IXMLDOMNode* variant) {
    const auto values = SelectNodes(variant, u"*/@*");
    return values.empty() ? nullptr : values.front();
}

std::string TextOf(IXMLDOMNode* variant) {
    CComBSTR text;
    if (const auto value = ValueOf(variant)) value->get_text(&text);
    return ToUtf8(text.View());
}

// An item list with one value, written as the DTM writes the present one.
CComBSTR ItemToWrite(IXMLDOMNode* present, const std::string& id, const std::string& value) {
    const auto place = ValueOf(present);
    if (!place || FAILED(place->put_text(CComBSTR(value)))) throw Refused("the value has an unknown form");
    return ItemListDocument(id, XmlOf(present));
}

CComPtr<IXMLDOMNode> Read(Instance& instance, const std::string& name, const std::string& id) {
    const Answer answer =
        instance.Do(DTM_METHOD(IDtmSingleInstanceDataAccess, Read), ItemSelectionDocument(id));
    return ItemOf(instance, answer.text, name);
}

// Whether it can stand where the present value stands.
bool HasForm(IXMLDOMNode* present, const std::string& value) {
    if (SelectNodes(present, u"fdt:NumberData").empty()) return true;
    double number = 0;
    const char* end = value.data() + value.size();
    const auto [stop, error] = std::from_chars(value.data(), end, number);
    return error == std::errc() && stop == end;
}

// Writes the value that a person means by this text, and says what is allowed when there is none.
std::string WriteAsMeant(Instance& instance, const std::string& name, const std::string& value,
                         const std::function<CComBSTR(const CComBSTR& items)>& write) {
    const std::string id = IdOf(instance, name);
    const auto present = Read(instance, name, id);
    const auto writeOne = [&](const std::string& text) {
        return TextOf(ItemOf(instance, write(ItemToWrite(present, id, text)), name));
    };
    std::exception_ptr failure;
    if (HasForm(present, value)) {
        try {
            return writeOne(value);
        } catch (const Refused&) {
            failure = std::current_exception();
        }
    }
    Trial trial(instance, id);
    const auto meant = trial.Understand(value);
    if (!meant) throw Refused(trial.Allowed(value));
    if (*meant == value && failure) std::rethrow_exception(failure);
    return writeOne(*meant);
}

}  // namespace

StoredValue ReadStored(Instance& instance, const std::string& id) {
    const auto variant = Read(instance, id, id);
    return {TextOf(variant), SelectText(variant, u"@dataType")};
}

std::optional<std::string> WriteStored(Instance& instance, const std::string& id, const std::string& value) {
    const auto present = Read(instance, id, id);
    if (!HasForm(present, value)) return {};
    const Answer answer =
        instance.Call(DTM_METHOD(IDtmSingleInstanceDataAccess, Write), ItemToWrite(present, id, value));
    if (!answer.Done()) return {};
    const auto document = ParseDocument(answer.text, "the item list");
    const auto written = SelectNodes(document, u"//DtmItem/fdt:Variant");
    return written.empty() ? std::nullopt : std::optional(TextOf(written.front()));
}

CComPtr<IXMLDOMDocument2> PrintDataSet(Instance& instance) {
    const auto functions = ParseDocument(
        instance.Do(DTM_METHOD(IDtm, GetFunctions), OperationPhaseDocument("notSupported")).text,
        "the function list");
    const std::string function =
        SelectText(functions, u"//StandardFunction[@printableStandardFunction=1]/@functionId");
    if (function.empty()) instance.Refuse("no function of the DTM can be printed");
    const Answer answer =
        instance.Do(DTM_METHOD(IDtmDocumentation, GetDocumentation), FunctionCallDocument(function));
    return ParseDocument(answer.text, "the documentation");
}

CComBSTR ExportDataSet(Instance& instance) {
    NeedNoCommunication(instance);
    const CComPtr<IStream> stream = EmptyStream();
    instance.Do(DTM_METHOD(IDtmImportExport, Export), stream.p);
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    CComBSTR document;
    if (FAILED(ReadBstrFromStream(stream, &document, 0x10000000))) instance.Refuse("the export is damaged");
    return document;
}

void ImportDataSet(Instance& instance, const std::string& document) {
    NeedNoCommunication(instance);
    const CComPtr<IStream> stream = EmptyStream();
    WriteBstrToStream(stream, CComBSTR(document));
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    instance.Do(DTM_METHOD(IDtmImportExport, Import), stream.p);
}

std::vector<Parameter> ReadDataSet(Instance& instance) {
    const auto document = ParseDocument(ExportDataSet(instance), "the export");
    std::vector<Parameter> parameters;
    for (const auto& node : SelectNodes(document, u"PARAMETERS/Parameter"))
        parameters.push_back({SelectText(node, u"@id"), SelectText(node, u"@str_id"),
                              SelectText(node, u"@name"), SelectText(node, u"@value")});
    return parameters;
}

void LearnNames(Instance& instance) {
    if (!instance.parameterIds.empty() || instance.HasCommunication()) return;
    for (const Parameter& parameter : ReadDataSet(instance)) {
        for (const std::string& name : {parameter.key, parameter.name}) {
            std::string& id = instance.parameterIds.try_emplace(name, parameter.id).first->second;
            if (id != parameter.id) id.clear();  // nobody knows which one is meant
        }
    }
}

std::string ReadItem(Instance& instance, const std::string& name) {
    return TextOf(Read(instance, name, IdOf(instance, name)));
}

std::string WriteItem(Instance& instance, const std::string& name, const std::string& value) {
    return WriteAsMeant(instance, name, value, [&](const CComBSTR& items) {
        return instance.Do(DTM_METHOD(IDtmSingleInstanceDataAccess, Write), items).text;
    });
}

std::string ReadDeviceItem(Instance& instance, const std::string& name) {
    instance.NeedCommunication();
    const CComBSTR invokeId = instance.NewInvokeId("read");
    instance.Do(DTM_METHOD(IDtmSingleDeviceDataAccess, ReadRequest), invokeId,
                ItemSelectionDocument(IdOf(instance, name)));
    return TextOf(ItemOf(instance, CComBSTR(instance.WaitFor(ToUtf8(invokeId.View()))), name));
}

std::string WriteDeviceItem(Instance& instance, const std::string& name, const std::string& value) {
    instance.NeedCommunication();
    return WriteAsMeant(instance, name, value, [&](const CComBSTR& items) {
        const CComBSTR invokeId = instance.NewInvokeId("write");
        instance.Do(DTM_METHOD(IDtmSingleDeviceDataAccess, WriteRequest), invokeId, items);
        return CComBSTR(instance.WaitFor(ToUtf8(invokeId.View())));
    });
}
