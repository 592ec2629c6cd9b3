// Elements of exported variables, the format version of the data set, and the check of a list against the
// device.

#include <algorithm>

#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Dtm = CqoFDT_BaseDTMImpl;

namespace {

constexpr char16_t kDataTypes[] = u"x-schema:FDTDataTypesSchema.xml";

// Bits of ParInfo::m_dwAccess
constexpr DWORD kAsText = 0x1;
constexpr DWORD kTyped = 0x2;

// "{TTTTTTTT-VVVV-VVVV-0000-000000000000}": the form of the stream, and the version of the device's data.
constexpr DWORD kFormat = 3;
constexpr char16_t kVersionText[] = u"{%08X-%04X-%04X-0000-000000000000}";

}  // namespace

HRESULT Dtm::AddDtmVariable(IXMLDOMDocument2* document, IXMLDOMNode* parent, const ParInfo& parameter) {
    if (!document || !parent) return E_POINTER;
    return Guarded([&] {
        CComPtr<IXMLDOMNode> variable;
        HRESULT result = CreateChildElement(document, parent, u"fdt:DtmVariable", kDataTypes, &variable);
        if (SUCCEEDED(result))
            result = SetXmlAttribute(variable, u"name", CComVariant(parameter.m_bsName.Get()));
        if (SUCCEEDED(result) && !parameter.m_bsDescription.View().empty())
            result = SetXmlAttribute(variable, u"descriptor", CComVariant(parameter.m_bsDescription.Get()));
        if (SUCCEEDED(result)) result = AddDtmValue(document, variable, parameter);
        // Without its value, such as a float that is no number, it would make the whole document invalid.
        if (FAILED(result) && variable) parent->removeChild(variable, nullptr);
        return result;
    });
}

HRESULT Dtm::AddDtmValue(IXMLDOMDocument2* document, IXMLDOMNode* variable, const ParInfo& parameter) {
    if (!document || !variable) return E_POINTER;
    if (!(parameter.m_dwAccess & (kAsText | kTyped))) return E_FAIL;
    return Guarded([&] {
        const bool ofDevice = parameter.m_dwKind == 1;
        const bool readable = !ofDevice || parameter.m_dwStatus & PS_READABLE;
        const bool writable = parameter.m_dwStatus & (ofDevice ? PS_WRITABLE : PS_MODIFIABLE);
        CComPtr<IXMLDOMNode> value, content;
        HRESULT result = CreateChildElement(document, variable, u"fdt:Value", kDataTypes, &value);
        if (SUCCEEDED(result))
            result = SetXmlAttribute(value, u"readAccess", CComVariant(readable ? u"1" : u"0"));
        if (SUCCEEDED(result))
            result = SetXmlAttribute(value, u"writeAccess", CComVariant(writable ? u"1" : u"0"));
        if (FAILED(result)) return result;
        if (!(parameter.m_dwAccess & kTyped)) return AddDtmDisplay(document, value, parameter);
        CComBSTR xml;
        result = CFdtVariant(parameter.m_vValue).ToFdtVariantXml(&xml);
        if (result != S_OK) return FAILED(result) ? result : E_FAIL;
        return AppendParsedXmlNode(value, xml, &content);
    });
}

HRESULT Dtm::AddDtmDisplay(IXMLDOMDocument2* document, IXMLDOMNode* value, const ParInfo& parameter) {
    if (!document || !value) return E_POINTER;
    return Guarded([&] {
        CComVariant text;
        if (FAILED(FdtVariantChangeType(&text, parameter.m_vValue.Get(), VT_BSTR))) return E_FAIL;
        CComPtr<IXMLDOMNode> display;
        const HRESULT result = CreateChildElement(document, value, u"fdt:Display", kDataTypes, &display);
        return FAILED(result) ? result : SetXmlAttribute(display, u"string", text);
    });
}

// --- Format version -------------------------------------------------------------------------------------

HRESULT Dtm::GetDataFormatVersion(DWORD* dataVersion) {
    if (!dataVersion) return E_POINTER;
    *dataVersion = 0;
    return S_OK;
}

HRESULT Dtm::GetFormatVersionString(BSTR* text) {
    if (!text) return E_POINTER;
    return Guarded([&] {
        DWORD data = 0;
        const HRESULT result = GetDataFormatVersion(&data);
        const DWORD format = SUCCEEDED(result) ? kFormat : 0;
        if (FAILED(result)) data = 0;
        *text = CComBSTR(FormatText(kVersionText, format, data >> 16, data & 0xFFFF)).Detach();
        return result;
    });
}

HRESULT Dtm::AnalyzeFormatVersionString(BSTR text, DWORD* format, DWORD* dataVersion) {
    if (!format || !dataVersion) return E_POINTER;
    return Guarded([&] {
        const std::u16string given = ToUpper(ViewOf(text));
        const std::u16string expected = FormatText(kVersionText, kFormat, 0, 0);
        if (given.size() != expected.size() || given.substr(0, 9) != expected.substr(0, 9))
            return E_INVALIDARG;
        *format = ReadNumber<DWORD>(given.substr(1, 8), 16);
        *dataVersion =
            ReadNumber<DWORD>(given.substr(10, 4), 16) << 16 | ReadNumber<DWORD>(given.substr(15, 4), 16);
        return S_OK;
    });
}

// --- Configuration check --------------------------------------------------------------------------------

// Parameters with the private property "configVar" must hold its value in the device. Ends with the first one
// that does not.
HRESULT Dtm::CheckConfigVariables(VARIANT listId, BSTR* error, VARIANT_BOOL* equal) {
    if (!error || !equal) return E_INVALIDARG;
    if (SysStringLen(*error) || !*equal) return S_OK;
    return Guarded([&]() -> HRESULT {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        const auto device = Neighbour<IqoFdtDirectParameterAccess>();
        const auto lists = Neighbour<IqoFDTParamList>();
        if (!device || !lists) return E_POINTER;
        CComVariant members, children;
        VARIANT_BOOL done = VARIANT_FALSE;
        HRESULT result = lists->GetListMembers(listId, members.Out(), &done);
        if (FAILED(result)) return result;
        const ScopeExit endProgress([&] { SendProgress(nullptr, 0, 0); });
        const ArrayElements<VARIANT> ids(members, VT_VARIANT);
        for (size_t i = 0; i < ids.size(); ++i) {
            CComVariant id, configured, value;
            ParInfo info;
            if (FAILED(id.ChangeType(VT_UI4, &ids[i])) ||
                FAILED(ParameterHandler().GetItemById(id.ulVal, &info)) || info.m_dwKind != 1 ||
                !(info.m_dwStatus & PS_READABLE) || !info.m_bDataSet ||
                GetPrivateProperty(id, u"configVar", &configured) != S_OK)
                continue;
            SendProgress(nullptr, static_cast<SHORT>(i * 100 / ids.size()), VARIANT_TRUE);
            if (FAILED(device->DirectReadDeviceParameter(id, &value))) {
                *error = CComBSTR(u"<fdt:CommunicationError communicationError=\"dtmSpecific\" tag=\"tag\"/>")
                             .Detach();
                *equal = VARIANT_FALSE;
                return S_OK;
            }
            *equal = VariantValuesEqual(value, configured, info.m_vtDataType) ? VARIANT_TRUE : VARIANT_FALSE;
            if (!*equal) return S_OK;
        }
        result = lists->GetLists(listId, children.Out(), &done);
        if (FAILED(result) || children.vt == VT_EMPTY) return result;
        for (const VARIANT& child : ArrayElements<VARIANT>(children, VT_VARIANT)) {
            result = CheckConfigVariables(child, error, equal);
            if (FAILED(result) || !*equal) return result;
        }
        return S_OK;
    });
}
