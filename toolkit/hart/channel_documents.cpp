// Parameters that the device offers as process channels, described for the frame.

#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/parameters/ParamCollection.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Protocol = CqoFDT_HartProtocolImpl;

namespace {

// Ends inside the open quote of fdt:tag, so the escaped tag must be the next text appended;
// DescribeChannel closes the quote after it.
constexpr std::u16string_view kHead =
    u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:FDTHARTChannelParameterSchema.xml\" "
    u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">  <FDTChannelType>    <fdt:VersionInformation\n"
    u"      name=\"HART Process Channel\"\n      vendor=\"Tesmo system\"\n      version=\"1.0\"\n"
    u"      date=\"2009-07-27\"/>\n  </FDTChannelType>\n  <FDTChannel fdt:tag=\"";

// Converts the attribute to a string, whatever type it arrives in, so that after success the
// caller may read bstrVal directly.
HRESULT ReadText(IqoFdtParameterInfo* info, const VARIANT& id, DWORD attribute, CComVariant* text) {
    const HRESULT result = info->GetParameterAttribute(id, CComVariant(attribute), text);
    return SUCCEEDED(result) ? text->ChangeType(VT_BSTR) : result;
}

// The signal as the frame sees it: what the device puts out is the frame's input. Null without signal.
const char16_t* SignalOf(BSTR privateProperties) {
    CComPtr<IXMLDOMDocument2> document;
    CComBSTR kind;
    // Properties that do not parse or have no varType are treated like an unknown kind: the caller
    // sees null in each case.
    if (!TryCreateXmlDocument(privateProperties, &document) ||
        FAILED(GetXmlNodeText(&kind, document,
                              u"PrivateProperties/Property[@name=\"PrivateProperties\"]/"
                              u"Property[@name=\"varType\"]/@value")))
        return nullptr;
    return kind == u"outputVar" ? u"input" : kind == u"inputVar" ? u"output" : nullptr;
}

// An element that names the command of one direction; a blank without one.
HRESULT DescribeCommand(IXMLDOMNode* protocol, const char16_t* service, const char16_t* element,
                        std::u16string* text) {
    *text = u" ";
    const std::u16string address = FormatText(u"HARTAddress[@service=\"%s\"]", service);
    // A missing address is no error, since a parameter may have a command for one direction only.
    // An address whose command cannot be read as a byte is one, and DescribeChannel then gives up.
    if (!XmlNodeExists(protocol, address.c_str())) return S_OK;
    BYTE number = 0;
    const HRESULT result = GetXmlNodeByte(&number, protocol, (address + u"/@command").c_str());
    if (SUCCEEDED(result)) *text = FormatText(u"<%s commandNumber=\"%u\" />", element, number);
    return result;
}

// Detach moves the packed value into the record, which then belongs to the caller.
HRESULT PackInto(HartProcessChannelData& data, VARIANT* record) {
    CComVariant packed;
    return data.ToVariant(&packed) ? packed.Detach(record) : E_FAIL;
}

}  // namespace

HRESULT Protocol::GetChannelParameters(IUnknown* owner, const VARIANT& paramId, BSTR channelId, BSTR key,
                                       BSTR* document, const VARIANT& oldRecord, VARIANT* newRecord) {
    // The document comes from the old record while that still holds, otherwise from
    // DescribeChannel. The new record is written in both cases and carries the document, its key
    // and the protection flag to the next call.
    if (!document || !newRecord) return E_INVALIDARG;
    const CComQIPtr<IqoFdtParameterInfo> info(owner);
    if (!info) return E_NOINTERFACE;
    CComVariant exists;
    // A failed query and an answer that is not a VT_BOOL both count as a parameter that does not
    // exist.
    const bool known =
        SUCCEEDED(info->GetParameterAttribute(paramId, CComVariant(DWORD{PA_EXISTS}), &exists)) &&
        exists.vt == VT_BOOL && exists.boolVal;

    HartProcessChannelData data;
    // An empty variant means that there is no record yet. Any other that cannot be unpacked is
    // refused, not replaced.
    if (oldRecord.vt != VT_EMPTY && !data.FromVariant(oldRecord)) return E_INVALIDARG;
    // The key tells whether the stored document is out of date. With a document stored under key A
    // and a call with key B, an existing parameter is described anew, while for one that is gone
    // the stored document is handed out unchanged, as there is nothing left to describe it from.
    const bool isValid = data.m_document.Length() && (!known || data.m_key.View() == ViewOf(key));
    if (!isValid) {
        if (!known) return E_FAIL;
        std::u16string text;
        // The protection flag comes from the old record, so a new description keeps what
        // SetChannelParameters stored there.
        const HRESULT described = DescribeChannel(info, paramId, channelId, data.m_protected, &text);
        if (FAILED(described)) return described;
        data.m_document = CComBSTR(text);
        data.m_key = CComBSTR(ViewOf(key));
    }
    // Pack first: the Detach below empties m_document, and the record would otherwise be stored
    // without it.
    const HRESULT result = PackInto(data, newRecord);
    if (SUCCEEDED(result)) *document = data.m_document.Detach();
    return result;
}

// Everything that can fail is read before the first write to the document, so an error leaves the
// caller's text untouched. The steps are the parameter's attributes, the signal direction, the
// HART commands and lengths, then the text itself.
HRESULT Protocol::DescribeChannel(IqoFdtParameterInfo* info, const VARIANT& paramId, BSTR channelId,
                                  LONG isProtected, std::u16string* document) {
    CComVariant type, name, properties, address;
    HRESULT result = info->GetParameterAttribute(paramId, CComVariant(PA_DATA_TYPE), &type);
    // The type is read straight from uiVal below, so only VT_UI2 will do. Each later step runs
    // only while the result is good, which makes the first error the one returned.
    if (SUCCEEDED(result) && type.vt != VT_UI2) result = E_UNEXPECTED;
    CComBSTR typeName;
    if (SUCCEEDED(result)) result = GetFdtTypeNameForVariantType(type.uiVal, &typeName);
    if (SUCCEEDED(result)) result = ReadText(info, paramId, PA_NAME, &name);
    if (SUCCEEDED(result)) result = ReadText(info, paramId, PA_PRIVATE_PROPERTIES, &properties);
    if (SUCCEEDED(result)) result = ReadText(info, paramId, PA_ADDRESS, &address);
    if (FAILED(result)) return result;
    if (!SysStringLen(properties.bstrVal)) return E_UNEXPECTED;
    const char16_t* const signal = SignalOf(properties.bstrVal);
    // A parameter that is neither an input nor an output variable cannot be a channel.
    if (!signal) return E_INVALIDARG;

    CComPtr<IXMLDOMDocument2> addresses;
    CComPtr<IXMLDOMNode> protocol;
    const std::u16string path = FormatText(u"AddressInformation/Protocol[@id=\"%s\"]", m_bsProtocolID.m_str);
    // selectSingleNode returns S_FALSE, a success code, when nothing matches; hence the comparison
    // with S_OK and not FAILED.
    if (!TryCreateXmlDocument(address.bstrVal, &addresses) ||
        addresses->selectSingleNode(CComBSTR(path), &protocol) != S_OK)
        return E_FAIL;
    std::u16string read, write;
    result = DescribeCommand(protocol, u"read", u"ReadCommand", &read);
    if (SUCCEEDED(result)) result = DescribeCommand(protocol, u"write", u"WriteCommand", &write);
    if (FAILED(result)) return result;
    // The results of both reads are ignored, so an address without one of the lengths is accepted.
    DWORD bits = 0, bytes = 0;
    GetXmlNodeULong(&bits, protocol, u"HARTAddress/PduPosition/@bitLength");
    GetXmlNodeULong(&bytes, protocol, u"HARTAddress/PduPosition/@byteLength");

    std::u16string& text = *document = kHead;
    AppendXmlEscaped(text, ViewOf(name.bstrVal));
    text += u"\" fdt:id=\"";
    AppendXmlEscaped(text, ViewOf(channelId));
    // Bits are rounded up to whole bytes: 2 bytes and 4 bits give 2 + (4 + 7) / 8 = 3, and 8 bits
    // alone give 1.
    text += FormatText(
        u"\"\n        protectedByChannelAssignment=\"%d\"\n        fdt:dataType=\"%s\"\n"
        u"        byteLength=\"%u\"\n        fdt:signalType=\"%s\">\n    ",
        isProtected, typeName.m_str, bytes + (bits + 7) / 8, signal);
    text += read + write + u"  </FDTChannel></FDT>";
    return S_OK;
}

HRESULT Protocol::SetChannelParameters(IUnknown* owner, BSTR channelId, BSTR key, BSTR text,
                                       IXMLDOMNode* document, const VARIANT& oldRecord, VARIANT* newRecord,
                                       VARIANT_BOOL* isProtected) {
    // The owner is queried only to check that it is a parameter handler; nothing is called on it.
    // The id and the protection flag are read from the node while the text is stored as it stands,
    // so both must be the same document.
    if (!newRecord || !document || !CComQIPtr<IqoFdtParameterHandler4>(owner)) return E_INVALIDARG;
    HartProcessChannelData data;
    if (oldRecord.vt != VT_EMPTY && !data.FromVariant(oldRecord)) return E_INVALIDARG;
    CComBSTR id;
    HRESULT result = GetXmlNodeText(&id, document, u"FDT/FDTChannel/@fdt:id");
    if (FAILED(result)) return result;
    // Keeps the document of another channel from being stored under this one.
    if (id.View() != ViewOf(channelId)) return E_INVALIDARG;
    result = GetXmlNodeInt(&data.m_protected, document, u"FDT/FDTChannel/@protectedByChannelAssignment");
    if (FAILED(result)) return result;
    // With the key stored beside the text, GetChannelParameters returns this very text for as long
    // as it is called with the same key.
    data.m_key = CComBSTR(ViewOf(key));
    data.m_document = CComBSTR(ViewOf(text));
    result = PackInto(data, newRecord);
    // The flag is optional for the caller, and any number but 0 counts as protected.
    if (SUCCEEDED(result) && isProtected) *isProtected = data.m_protected ? VARIANT_TRUE : VARIANT_FALSE;
    return result;
}
