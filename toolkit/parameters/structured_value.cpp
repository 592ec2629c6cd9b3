/*
 * Builds the start value of a structured parameter by laying the initial values of single fields
 * over the bytes of its default value. The fields come from the structure's XML document; the type
 * of each decides how its text becomes little-endian bytes, which are then copied to its bit
 * position. The finished bytes go through hex text into a byte array. When the document offers no
 * initial values, the answer is S_FALSE and the value stays untouched.
 */
#include "toolkit/parameters/StructuredValue.h"

#include <algorithm>

#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

struct Field {
    DWORD position = 0;
    DWORD length = 0;
    CComBSTR type, value;
};

bool ReadField(IXMLDOMNode* element, Field* field) {
    return SUCCEEDED(GetXmlNodeULong(&field->position, element, u"@bitPosition")) &&
           SUCCEEDED(GetXmlNodeULong(&field->length, element, u"@bitLength")) &&
           SUCCEEDED(GetXmlNodeText(&field->type, element, u"@type")) &&
           SUCCEEDED(GetXmlNodeText(&field->value, element, u"@initialValue"));
}

// None when the value is none of its type.
std::vector<BYTE> BytesOf(const Field& field) {
    VARTYPE type = VT_EMPTY;
    StringToVarType(field.type, &type);
    CComVariant value;
    const CComVariant text(field.value);
    std::vector<BYTE> bytes;
    if (FAILED(FdtVariantChangeType(&value, &text, type)) ||
        EncodeValue(value, &bytes, ENCODE_LITTLE_ENDIAN) != S_OK)
        bytes.clear();
    return bytes;
}

}  // namespace

HRESULT InitStructuredParameterValue(const VARIANT& defaultValue, BSTR structure, VARIANT* value) {
    if (!value) return E_POINTER;
    CComPtr<IXMLDOMDocument2> document;
    CComPtr<IXMLDOMNodeList> elements;
    LONG count = 0;
    if (SysStringLen(structure) == 0 || !TryCreateXmlDocument(structure, &document) ||
        document->selectNodes(CComBSTR(u"//Simple[@initialValue]"), &elements) != S_OK ||
        FAILED(elements->get_length(&count)) || count < 1)
        return S_FALSE;

    std::vector<BYTE> bytes;
    const HRESULT result = EncodeValue(defaultValue, &bytes);
    if (FAILED(result)) return result;
    if (bytes.empty()) return S_OK;
    if (!(defaultValue.vt & VT_ARRAY)) return E_OUTOFMEMORY;  // no fields in a single value
    for (LONG i = 0; i < count; ++i) {
        CComPtr<IXMLDOMNode> element;
        Field field;
        // An element whose attributes cannot all be read is passed over, so its bits keep the
        // default.
        if (elements->get_item(i, &element) != S_OK || !ReadField(element, &field)) continue;
        const std::vector<BYTE> content = BytesOf(field);
        if (content.empty()) continue;
        if (field.length == 0) return E_OUTOFMEMORY;
        // Bits rounded up to whole bytes: a length of 12 gives 11 / 8 + 1 = 2. The check for zero
        // must come first, as 0 - 1 would wrap around.
        const auto size = static_cast<DWORD>(content.size()), room = (field.length - 1) / 8 + 1;
        // Content wider than the field is not cut but left out. Narrower content fills only its
        // own bits: one byte in a field of 12 bits copies 8.
        if (size <= room)
            CopyBits(bytes.data(), static_cast<DWORD>(bytes.size()), field.position,
                     std::min(field.length, 8 * size), content.data(), size, 0);
    }
    return ParseValueText(HexOf(bytes).c_str(), VT_ARRAY | VT_UI1, value);
}
