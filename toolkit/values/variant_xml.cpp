/*
 * Writes a VARIANT as an FDT data element, bare or wrapped in fdt:Variant, and reads the wrapped
 * form back. The table kForms serves both directions: it ties a VARTYPE to its dataType name and
 * to the element and attribute that hold the value. When writing, S_FALSE means that the type or
 * value has no form in a document.
 */
#include <cmath>

#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

// Which element of FDT holds a value, and in which attribute.
struct DataElement {
    // Ends inside the open quote of the attribute; ToFdtDataXml adds the value and closes it. It
    // must name the same element and attribute as path.
    const OLECHAR* opening;
    const OLECHAR* path;
};
constexpr DataElement kNumber = {u"<fdt:NumberData number=\"", u"fdt:NumberData/@number"};
constexpr DataElement kTime = {u"<fdt:TimeData time=\"", u"fdt:TimeData/@time"};
constexpr DataElement kText = {u"<fdt:StringData string=\"", u"fdt:StringData/@string"};

struct ElementForm {
    VARTYPE type;
    const OLECHAR* dataType;
    const DataElement* data;
};

// Four types share "int", so the name alone cannot bring back the type that was written.
constexpr ElementForm kForms[] = {
    {VT_I1, u"int", &kNumber},         {VT_I2, u"int", &kNumber},   {VT_I4, u"int", &kNumber},
    {VT_BOOL, u"int", &kNumber},       {VT_UI1, u"byte", &kNumber}, {VT_UI2, u"unsigned", &kNumber},
    {VT_UI4, u"unsigned", &kNumber},   {VT_R4, u"float", &kNumber}, {VT_R8, u"double", &kNumber},
    {VT_DATE, u"dateAndTime", &kTime}, {VT_BSTR, u"ascii", &kText}, {VT_ARRAY | VT_UI1, u"hexString", &kText},
};

const ElementForm* FindForm(VARTYPE type) {
    for (const ElementForm& form : kForms) {
        if (form.type == type) return &form;
    }
    return nullptr;
}

// Documents hold numbers only, in both directions: "nan" or "inf" would make a whole document invalid, and no
// parameter may be set to it.
bool IsInfiniteOrNone(const VARIANT& value) {
    return (value.vt == VT_R4 && !std::isfinite(value.fltVal)) ||
           (value.vt == VT_R8 && !std::isfinite(value.dblVal));
}

}  // namespace

HRESULT CFdtVariant::ToFdtDataXml(BSTR* xml) const {
    if (!xml) return E_POINTER;
    const ElementForm* form = FindForm(vt);
    if (!form || IsInfiniteOrNone(*this)) return S_FALSE;
    CComVariant converted;
    // Without VARIANT_ALPHABOOL a VT_BOOL becomes "-1" or "0", which suits a number attribute.
    // This conversion follows the user's locale, hence the comma replaced below.
    const HRESULT hr = vt == (VT_ARRAY | VT_UI1)
                           ? FdtVariantChangeType(&converted, this, VT_BSTR)
                           : VariantChangeType(&converted, this, VARIANT_NOVALUEPROP, VT_BSTR);
    if (FAILED(hr)) return hr;
    std::u16string text(ViewOf(converted.bstrVal));
    if (vt == VT_R4 || vt == VT_R8) {
        if (const std::size_t comma = text.find(u','); comma != text.npos) text[comma] = u'.';
    }
    std::u16string element = form->data->opening;
    AppendXmlEscaped(element, text);
    *xml = CComBSTR(element + u"\" />").Detach();
    return S_OK;
}

HRESULT CFdtVariant::ToFdtVariantXml(BSTR* xml) const {
    CComBSTR data;
    const HRESULT hr = xml ? ToFdtDataXml(&data) : E_POINTER;
    // Passes S_FALSE on too. After S_OK the type is sure to be in kForms, so the FindForm below
    // finds its row.
    if (hr != S_OK) return hr;
    *xml = CComBSTR(FormatText(u"<fdt:Variant xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" "
                               u"dataType=\"%s\"> %s</fdt:Variant>",
                               FindForm(vt)->dataType, data.m_str))
               .Detach();
    return S_OK;
}

HRESULT CFdtVariant::FromFdtVariantXml(IXMLDOMNode* element) {
    if (!element) return E_INVALIDARG;
    CComBSTR dataType;
    VARTYPE type = VT_EMPTY;
    if (!XmlNodeExists(element, u"@dataType")) return E_FAIL;
    GetNodeTextByXPath(element, u"@dataType", &dataType);
    if (!FdtDataTypeToVarType(dataType, &type)) return S_FALSE;

    CComVariant read;
    // Each type that FdtDataTypeToVarType yields needs a row in kForms, as the result is used at
    // once.
    const HRESULT hr = GetXmlNodeValue(element, FindForm(type)->data->path, &read, type);
    if (FAILED(hr)) return hr;
    // The object changes only here, after the checks, so a failed read leaves the old value.
    return IsInfiniteOrNone(read) ? DISP_E_TYPEMISMATCH : read.Detach(this);
}
