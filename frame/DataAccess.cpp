/*
 * Reads and writes single parameters of a DTM, in its data set or in the device, and moves whole
 * data sets out and in as XML. A name becomes a number in IdOf, the number goes into an item
 * document, and ItemOf takes the one value node from the answer. Data set calls answer at once;
 * device calls answer later, under an invoke id that is waited for. Writing reuses the node just
 * read as the form for the new value and turns to Trial when the text does not fit or is refused.
 * The names, once learned, stay in instance.parameterIds.
 */
#include "frame/DataAccess.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>

#include "frame/Documents.h"
#include "frame/HiddenFrame.h"
#include "frame/Trial.h"

namespace {

CComPtr<IStream> EmptyStream() {
    CComPtr<IStream> stream;
    // TRUE frees the memory with the last release of the stream, so nobody has to free the handle.
    if (FAILED(CreateStreamOnHGlobal(nullptr, TRUE, &stream))) throw std::bad_alloc();
    return stream;
}

void NeedNoCommunication(Instance& instance) {
    if (instance.HasCommunication())
        instance.Refuse("it exports and imports only without the line: disconnect first");
}

// Only the export document tells names; the DTM has one for few users and without line only, a copy of it
// always.
void LearnNames(Instance& instance) {
    // An empty map means not learned yet. The export runs on a copy without communication, so
    // names can be looked up while the original is connected. A saved data set will do even if its
    // values are old, because only names and numbers are taken from it. Two parameters with the
    // same name leave two numbers in one set, which IdOf then refuses.
    if (!instance.parameterIds.empty()) return;
    HiddenFrame hidden;
    Instance& copy = hidden.Copy(instance, instance.dataSet.empty() ? instance.Save() : instance.dataSet);
    for (const Parameter& parameter : ParametersOf(ExportDataSet(copy)))
        for (const std::string& name : {parameter.key, parameter.name})
            instance.parameterIds[name].insert(parameter.id);
}

// The number of a parameter. People may write its name in any case.
std::string IdOf(Instance& instance, const std::string& name) {
    // Digits are taken as a number without a look at the names, so a number that does not exist is
    // noticed only when it is read, and a name made of digits alone cannot be reached as a name.
    if (!name.empty() && std::ranges::all_of(name, [](char c) { return c >= '0' && c <= '9'; })) return name;
    LearnNames(instance);
    // An exact match wins, and case is ignored only without one. With "Span" as 7 and "SPAN" as 9,
    // "Span" gives 7, but "span" collects both numbers and is refused as ambiguous.
    const auto exact = instance.parameterIds.find(name);
    std::set<std::string> meant =
        exact == instance.parameterIds.end() ? std::set<std::string>() : exact->second;
    if (meant.empty())
        for (const auto& [known, ids] : instance.parameterIds)
            if (EqualIgnoringCase(known, name)) meant.insert(ids.begin(), ids.end());
    if (meant.empty())
        instance.Refuse("it has no parameter \"" + name +
                        "\"; \"parameters\" shows their names, \"values\" all with numbers and keys");
    if (meant.size() > 1) instance.Refuse("several parameters are called \"" + name + "\": use the number");
    return *meant.begin();
}

// The one item of a list, or why there is none.
CComPtr<IXMLDOMNode> ItemOf(Instance& instance, const CComBSTR& list, const std::string& name,
                            bool isWritten = false) {
    // A value wins over an error in the same list. Without a value, the item's own error or the
    // communication error gives the reason; SelectText leaves the absent one empty.
    const auto document = ParseDocument(list, "the item list");
    const auto values = SelectNodes(document, u"//DtmItem/fdt:Variant");
    if (!values.empty()) return values.front();
    const std::string error = SelectText(document, u"//ItemErrorDescription/@itemErrorDescription") +
                              SelectText(document, u"//fdt:CommunicationError/@communicationError");
    // DescribeError words invalidValue as a missing value, which fits reading but would mislead
    // after a write.
    if (isWritten && error == "invalidValue") instance.Refuse(name + ": it was not taken");
    instance.Refuse(name + ": " + (error.empty() ? "the DTM left it out" : DescribeError(error)));
}

// The element that holds the value has one attribute, which is the value.
CComPtr<IXMLDOMNode> ValueOf(IXMLDOMNode* variant) {
    // The query takes attributes of the child element, so the variant's own dataType is not
    // mistaken for the value. Without such an attribute the result is null, which TextOf turns
    // into an empty text.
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
    // This changes the node that was read: afterwards it holds the new value, no longer the
    // present one. A second call with the same node is fine, since it overwrites the text and only
    // the form around it matters.
    const auto place = ValueOf(present);
    if (!place || FAILED(place->put_text(CComBSTR(value)))) throw Refused("the value has an unknown form");
    return ItemListDocument(id, XmlOf(present));
}

CComPtr<IXMLDOMNode> Read(Instance& instance, const std::string& name, const std::string& id) {
    const Answer answer =
        instance.Do(DTM_METHOD(IDtmSingleInstanceDataAccess, Read), ItemSelectionDocument(id));
    return ItemOf(instance, answer.text, name);
}

CComPtr<IXMLDOMNode> ReadFromDevice(Instance& instance, const std::string& name, const std::string& id) {
    // The request and the wait must use the same id, as the answer does not come back from the
    // call itself.
    const CComBSTR invokeId = instance.NewInvokeId("read");
    instance.Do(DTM_METHOD(IDtmSingleDeviceDataAccess, ReadRequest), invokeId, ItemSelectionDocument(id));
    return ItemOf(instance, CComBSTR(instance.WaitFor(ToUtf8(invokeId.View()))), name);
}

// The value as it can stand where the present one stands.
std::optional<std::string> InForm(IXMLDOMNode* present, std::string value) {
    // Items without NumberData pass as typed; the DTM judges them.
    if (SelectNodes(present, u"fdt:NumberData").empty()) return value;
    std::ranges::replace(value, ',', '.');  // as pages take it in every language
    double number = 0;
    const char* end = value.data() + value.size();
    // The whole text must be a number: "12 mA" stops after 12 and gives nothing, and so does
    // "1,234.5", which has become "1.234.5". For types other than float and double, "3,0" passes
    // as "3.0" but "3.5" does not.
    const auto [stop, error] = std::from_chars(value.data(), end, number);
    const bool mayBreak = IsFraction(SelectText(present, u"@dataType"));  // the DTM would round it
    const bool fits = error == std::errc() && stop == end && (mayBreak || number == std::trunc(number));
    return fits ? std::optional(value) : std::nullopt;
}

// Numbers as people write them; what stands for a choice or a date is put into words.
std::string ForPeople(Instance& instance, const std::string& id, IXMLDOMNode* variant) {
    const std::string type = SelectText(variant, u"@dataType");
    std::string value = TextOf(variant);
    if (IsFraction(type)) std::ranges::replace(value, '.', DecimalSign());
    // Fractions have only their decimal sign changed and ascii stays as it is. Other types go on
    // to Trial, integers too, because a number may stand for a choice.
    if (IsFraction(type) || type == "ascii" || value.empty()) return value;
    try {
        return Trial(instance, id).Read(value);
    } catch (const Refused&) {
        return value;  // only the device has the parameter, and no data set tells its words
    }
}

enum class Place { DataSet, Device };

// Writes the value that a person means by this text, and says what is allowed when there is none. The device
// may have what the data set lacks: then its own value shows the form.
std::string WriteAsMeant(Instance& instance, const std::string& name, const std::string& value, Place place,
                         const std::function<CComBSTR(const CComBSTR& items)>& write) {
    // Works in two attempts. The first writes the text as typed, if it fits the form of the
    // present value; the second writes what Trial makes of it. A word typed for a number item
    // fails InForm and goes straight to Trial. The result is the value from the answer to the
    // write, not the text that was typed.
    const std::string id = IdOf(instance, name);
    // The data set needs no probe, because Read reports a missing parameter itself. For the
    // device, HasStored decides whether the form comes from the data set or from a device read.
    const bool isStored = place == Place::DataSet || HasStored(instance, id);
    const auto present = isStored ? Read(instance, name, id) : ReadFromDevice(instance, name, id);
    const auto writeOne = [&](const std::string& text) {
        return ForPeople(instance, id, ItemOf(instance, write(ItemToWrite(present, id, text)), name, true));
    };
    // Keeps the first refusal beyond its catch block, as it may turn out to be the best
    // explanation.
    std::exception_ptr failure;
    if (const auto text = InForm(present, value)) {
        try {
            return writeOne(*text);
        } catch (const Refused&) {
            if (!isStored) throw;  // nobody else knows the device's limits
            failure = std::current_exception();
        }
    }
    Trial trial(instance, id);
    const auto meant = trial.Understand(value);
    if (!meant) throw Refused(trial.Allowed(value));
    // Trial found no other meaning, so a second write would repeat the refused one; the DTM's own
    // reason is reported instead.
    if (*meant == value && failure) std::rethrow_exception(failure);
    return writeOne(*meant);
}

}  // namespace

bool IsFraction(const std::string& type) {
    return type == "float" || type == "double";
}

bool HasStored(Instance& instance, const std::string& id) {
    try {
        // Read throws when there is no value, so the exception is the answer no. Errors other than
        // Refused pass through. The number also serves as the name in messages.
        return Read(instance, id, id) != nullptr;
    } catch (const Refused&) {
        return false;
    }
}

StoredValue ReadStored(Instance& instance, const std::string& id) {
    const auto variant = Read(instance, id, id);
    return {TextOf(variant), SelectText(variant, u"@dataType")};
}

// Nothing comes back when the text does not fit the form, the DTM refuses, or its answer holds no
// value. A parameter that cannot be read at all still throws, from the first Read. The result may
// differ from the text written, so compare it if that matters.
std::optional<std::string> WriteStored(Instance& instance, const std::string& id, const std::string& value) {
    const auto present = Read(instance, id, id);
    const auto text = InForm(present, value);
    if (!text) return {};
    // Call, not Do: the outcome is checked here with Done(), so a refusal becomes an empty result.
    const Answer answer =
        instance.Call(DTM_METHOD(IDtmSingleInstanceDataAccess, Write), ItemToWrite(present, id, *text));
    if (!answer.Done()) return {};
    const auto document = ParseDocument(answer.text, "the item list");
    const auto written = SelectNodes(document, u"//DtmItem/fdt:Variant");
    return written.empty() ? std::nullopt : std::optional(TextOf(written.front()));
}

CComPtr<IXMLDOMDocument2> PrintDataSet(Instance& instance) {
    const auto functions = ParseDocument(
        instance.Do(DTM_METHOD(IDtm, GetFunctions), OperationPhaseDocument("notSupported")).text,
        "the function list");
    // Only functions marked with 1 count, and the first of them in the document is printed.
    const std::string function =
        SelectText(functions, u"//StandardFunction[@printableStandardFunction=1]/@functionId");
    if (function.empty()) instance.Refuse("no function of the DTM can be printed");
    const Answer answer =
        instance.Do(DTM_METHOD(IDtmDocumentation, GetDocumentation), FunctionCallDocument(function));
    return ParseDocument(answer.text, "the documentation");
}

std::string DisplayOf(IXMLDOMNode* variable) {
    std::string text = SelectText(variable, u"@fdt:display");
    constexpr std::string_view kForm = "00-00-0000";
    // The lengths must agree, with digits where the form has 0 and hyphens where it has hyphens:
    // "12-34-5678" becomes "12.34.5678".
    const bool date = std::ranges::equal(
        text, kForm, [](char c, char form) { return form == '0' ? c >= '0' && c <= '9' : c == form; });
    if (date) text[2] = text[5] = '.';
    // "16.000 bar": documents have a point in every language. What has no unit may be a version.
    const size_t end = std::min(text.find_first_not_of("0123456789.", text.starts_with('-')), text.size());
    // In "-16.000 bar" the search starts after the sign and ends at index 7, the space; a unit
    // follows and there is one point, so the decimal sign replaces it. "16.000" alone and "1.2.3
    // x" stay as they are, for want of a unit or because of two points.
    const bool hasUnit =
        end < text.size() && text[end] == ' ' && text.find_first_not_of(' ', end) < text.size();
    if (hasUnit && std::ranges::count(text.substr(0, end), '.') == 1) text[text.find('.')] = DecimalSign();
    return text;
}

char DecimalSign() {
    // The point remains if the system gives no answer. Callers replace single characters, so only
    // the first one of the sign is used.
    char sign[4] = ".";
    GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, sign, sizeof sign);
    return sign[0];
}

CComBSTR ExportDataSet(Instance& instance) {
    NeedNoCommunication(instance);
    const CComPtr<IStream> stream = EmptyStream();
    instance.Do(DTM_METHOD(IDtmImportExport, Export), stream.p);
    // Export leaves the position at the end of what it wrote; without going back there would be
    // nothing to read.
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    CComBSTR document;
    if (FAILED(ReadBstrFromStream(stream, &document, 0x10000000))) instance.Refuse("the export is damaged");
    return document;
}

void ImportDataSet(Instance& instance, const std::string& document) {
    NeedNoCommunication(instance);
    const CComPtr<IStream> stream = EmptyStream();
    WriteBstrToStream(stream, CComBSTR(document));
    // The DTM reads from the current position, which is behind the document after writing.
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    if (!instance.Call(DTM_METHOD(IDtmImportExport, Import), stream.p).Done())
        instance.Refuse("the DTM does not take this document");
    // Set only once the DTM has taken the document, so a refused import leaves the mark as it was.
    instance.hasSettings = true;
}

std::vector<Parameter> ParametersOf(const CComBSTR& exported) {
    const auto document = ParseDocument(exported, "the export");
    std::vector<Parameter> parameters;
    // An attribute that is absent becomes an empty text; the parameter is still listed.
    for (const auto& node : SelectNodes(document, u"PARAMETERS/Parameter"))
        parameters.push_back({SelectText(node, u"@id"), SelectText(node, u"@str_id"),
                              SelectText(node, u"@name"), SelectText(node, u"@value")});
    return parameters;
}

std::vector<Parameter> ReadDataSet(Instance& instance) {
    HiddenFrame hidden;
    // Saves afresh instead of using instance.dataSet as LearnNames does, because here the values
    // count. Exporting from the copy avoids the refusal that a connected instance would get.
    return ParametersOf(ExportDataSet(hidden.Copy(instance, instance.Save())));
}

std::string ReadItem(Instance& instance, const std::string& name) {
    const std::string id = IdOf(instance, name);
    return ForPeople(instance, id, Read(instance, name, id));
}

std::string WriteItem(Instance& instance, const std::string& name, const std::string& value) {
    return WriteAsMeant(instance, name, value, Place::DataSet, [&](const CComBSTR& items) {
        return instance.Do(DTM_METHOD(IDtmSingleInstanceDataAccess, Write), items).text;
    });
}

std::string ReadDeviceItem(Instance& instance, const std::string& name) {
    // Checked first, so that no hidden copy is started for names when the device cannot be reached
    // anyway.
    instance.NeedCommunication();
    const std::string id = IdOf(instance, name);
    return ForPeople(instance, id, ReadFromDevice(instance, name, id));
}

std::string WriteDeviceItem(Instance& instance, const std::string& name, const std::string& value) {
    instance.NeedCommunication();
    return WriteAsMeant(instance, name, value, Place::Device, [&](const CComBSTR& items) {
        // WriteAsMeant may call this twice. A new id for each attempt keeps a late answer to the
        // first from passing for the second.
        const CComBSTR invokeId = instance.NewInvokeId("write");
        instance.Do(DTM_METHOD(IDtmSingleDeviceDataAccess, WriteRequest), invokeId, items);
        // A missing answer does not prove that nothing was written, hence the addition to the
        // message.
        return CComBSTR(instance.WaitFor(ToUtf8(invokeId.View()), ": the device may have the new value"));
    });
}
