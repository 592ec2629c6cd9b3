#pragma once

// CComVariant: a VARIANT that frees itself, of the same layout.

#include <concepts>

#include "platform/automation/errors.h"
#include "platform/automation/variant.h"

// Every copy is deep. A failed one leaves VT_ERROR with the code and throws CAtlException.
class PLATFORM_API CComVariant : public VARIANT {
public:
    CComVariant() { VariantInit(this); }
    CComVariant(const VARIANT& source);
    CComVariant(const CComVariant& source) : CComVariant(static_cast<const VARIANT&>(source)) {}
    CComVariant(CComVariant&& source) noexcept;
    ~CComVariant() { VariantClear(this); }

    // VT_BOOL; for bool alone, so that no pointer turns into "true" unnoticed.
    template <std::same_as<bool> Bool>
    CComVariant(Bool value) : CComVariant(value ? VARIANT_TRUE : VARIANT_FALSE, VT_BOOL) {}

    CComVariant(CHAR value);                          // VT_I1
    CComVariant(BYTE value);                          // VT_UI1
    CComVariant(SHORT value, VARTYPE type = VT_I2);   // or VT_BOOL
    CComVariant(USHORT value);                        // VT_UI2
    CComVariant(LONG value, VARTYPE type = VT_I4);    // or VT_INT, VT_ERROR
    CComVariant(ULONG value, VARTYPE type = VT_UI4);  // or VT_UINT
    CComVariant(LONGLONG value);                      // VT_I8
    CComVariant(ULONGLONG value);                     // VT_UI8
    CComVariant(float value);                         // VT_R4
    CComVariant(double value, VARTYPE type = VT_R8);  // or VT_DATE
    CComVariant(const OLECHAR* text);                 // VT_BSTR up to the first zero; null stays null
    CComVariant(const CComBSTR& text);                // VT_BSTR, the whole text; null stays null
    explicit CComVariant(std::u16string_view text);   // VT_BSTR, the whole text
    explicit CComVariant(std::string_view utf8);      // VT_BSTR
    CComVariant(const char* utf8);                    // VT_BSTR; null stays null
    CComVariant(IUnknown* object);                    // VT_UNKNOWN, with a reference
    CComVariant(IDispatch* object);                   // VT_DISPATCH, with a reference
    explicit CComVariant(const SAFEARRAY* array);     // VT_ARRAY with the element type, a copy

    // Anything a constructor takes can be assigned.
    CComVariant& operator=(const CComVariant& source);
    CComVariant& operator=(CComVariant&& source) noexcept;

    HRESULT Clear() { return VariantClear(this); }
    HRESULT Copy(const VARIANT* source) { return VariantCopy(this, source); }
    HRESULT Attach(VARIANT* source);  // takes over; source becomes VT_EMPTY
    HRESULT Detach(VARIANT* target);  // hands over to target, which is cleared first

    // Converts source, or this value itself; unchanged on failure.
    HRESULT ChangeType(VARTYPE type, const VARIANT* source = nullptr) {
        return VariantChangeType(this, source ? source : this, 0, type);
    }

    // For out arguments that the callee overwrites without looking.
    VARIANT* Out() {
        Clear();
        return this;
    }

    // Equal type and value; arrays and interfaces are never equal by value.
    friend PLATFORM_API bool operator==(const CComVariant& a, const CComVariant& b);
};

static_assert(sizeof(CComVariant) == sizeof(VARIANT));
