#pragma once

// CFdtVariant, the value that every toolkit call takes and gives, and plain functions that compare values
// and take them apart.
//
// Here and in the other value headers texts come in as const OLECHAR* (a BSTR, a CComBSTR or u"..."), null
// counting as empty; a BSTR* hands out a new text that the caller frees.

#include <span>

#include "platform/platform.h"

struct IStream;
struct IXMLDOMNode;

// Parameter ids travel as VT_UI4, so from a DWORD; attribute codes and message ids as VT_I4, from a LONG.
class CFdtVariant : public CComVariant {
public:
    using CComVariant::CComVariant;
    CFdtVariant() = default;
    CFdtVariant(const CFdtVariant&) = default;
    CFdtVariant(CFdtVariant&&) noexcept = default;
    CFdtVariant& operator=(const CFdtVariant&) = default;
    CFdtVariant& operator=(CFdtVariant&&) noexcept = default;
    virtual ~CFdtVariant() = default;

    // The form in which parameter values are stored; qoFDT_VariantStream.h shows its bytes. Stored data may
    // name any class: an object of one that is not allowed ends the reading with E_FAIL, before it is
    // created. After a failed read the value is VT_EMPTY.
    HRESULT WriteToStream(IStream* stream) const;
    HRESULT ReadFromStream(IStream* stream, std::span<const CLSID> allowedClasses = {});

    // The value as an fdt:Variant element. S_FALSE and no text for a type that FDT does not know, and
    // for a real that is no number.
    HRESULT ToFdtVariantXml(BSTR* xml) const;
    // Only the element in it that holds the data, such as fdt:NumberData.
    HRESULT ToFdtDataXml(BSTR* xml) const;
    // Takes the value of an fdt:Variant element; S_FALSE for an unknown dataType. Unchanged unless S_OK.
    HRESULT FromFdtVariantXml(IXMLDOMNode* element);
};

// True when both are equal after conversion to type (VT_EMPTY: as they are, and other types differ). A value
// that cannot be converted counts as it is.
bool VariantValuesEqual(const VARIANT& a, const VARIANT& b, VARTYPE type = VT_EMPTY);

// A copy of a VT_BSTR's text; DISP_E_TYPEMISMATCH for any other type.
HRESULT GetVariantBstrCopy(const VARIANT& value, BSTR* text);
