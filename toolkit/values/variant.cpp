/*
 * Compares two VARIANTs by value and copies strings out of them. VariantValuesEqual first brings
 * both sides to the requested type, then SameTypedValue picks the comparison that suits this type.
 * Whatever cannot be converted or accessed for a comparison counts as different.
 */
#include "toolkit/include/qoFDT_Variant.h"

#include <algorithm>
#include <cmath>

#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

namespace {

// Dates are equal when people read the same.
bool SameDateText(const VARIANT& a, const VARIANT& b) {
    CComVariant textA, textB;
    if (FAILED(textA.ChangeType(VT_BSTR, &a)) || FAILED(textB.ChangeType(VT_BSTR, &b))) return false;
    return VarBstrCmp(textA.bstrVal, textB.bstrVal, LOCALE_USER_DEFAULT, 0) == VARCMP_EQ;
}

bool SameBytes(const VARIANT& a, const VARIANT& b) {
    ArrayElements<BYTE> bytesA(a, VT_UI1), bytesB(b, VT_UI1);
    if (FAILED(bytesA.Result()) || FAILED(bytesB.Result())) return false;
    // With both ends given, arrays of different length are unequal and neither is read past its
    // end.
    return std::equal(bytesA.begin(), bytesA.end(), bytesB.begin(), bytesB.end());
}

// A device says "not a number" of what it cannot measure; said twice, it is the same.
bool AreNoNumbers(const VARIANT& a, const VARIANT& b) {
    // Reads both sides by the type of a, so the caller must have checked that the types agree.
    return a.vt == VT_R4 ? std::isnan(a.fltVal) && std::isnan(b.fltVal)
                         : a.vt == VT_R8 && std::isnan(a.dblVal) && std::isnan(b.dblVal);
}

bool SameTypedValue(const VARIANT& a, const VARIANT& b) {
    // Without a common type, a VT_I2 of 5 and a VT_I4 of 5 differ.
    if (a.vt != b.vt) return false;
    switch (a.vt) {
        case VT_EMPTY:
        case VT_NULL:
            return true;
        case VT_DATE:
            return SameDateText(a, b);
        case VT_BSTR:
            return ViewOf(a.bstrVal) == ViewOf(b.bstrVal);
        case VT_ARRAY | VT_UI1:
            return SameBytes(a, b);
        default:
            return AreNoNumbers(a, b) || VarCmp(&a, &b, LOCALE_USER_DEFAULT, 0) == VARCMP_EQ;
    }
}

}  // namespace

bool VariantValuesEqual(const VARIANT& a, const VARIANT& b, VARTYPE type) {
    // These must outlive the lambda, which returns references into them. VT_EMPTY as type compares
    // the values as they are; a side that fails to convert also stays as it is.
    CComVariant convertedA, convertedB;
    const auto convert = [type](const VARIANT& value, CComVariant* converted) -> const VARIANT& {
        if (type == VT_EMPTY || value.vt == type) return value;
        return SUCCEEDED(FdtVariantChangeType(converted, &value, type)) ? *converted : value;
    };
    return SameTypedValue(convert(a, &convertedA), convert(b, &convertedB));
}

// On success the caller owns the string and frees it with SysFreeString.
HRESULT GetVariantBstrCopy(const VARIANT& value, BSTR* text) {
    if (!text) return E_POINTER;
    if (value.vt != VT_BSTR) return DISP_E_TYPEMISMATCH;
    const auto view = ViewOf(value.bstrVal);
    *text = SysAllocStringLen(view.data(), static_cast<UINT>(view.size()));
    return *text ? S_OK : E_OUTOFMEMORY;
}
