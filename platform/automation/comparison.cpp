/*
 * Orders two Automation values and answers with a VARCMP code or an error HRESULT. VarCmp settles
 * VT_NULL, pairs of VT_ERROR and texts first, because each has its own rule. It then brings both
 * sides to one type through ConvertRawValue: DECIMAL, or double as soon as one side is real.
 */
#include "platform/automation/decimal_number.h"
#include "platform/automation/errors.h"
#include "platform/automation/raw_values.h"

namespace {

template <class T>
HRESULT Order(const T& left, const T& right) {
    if (left == right) return VARCMP_EQ;
    return left < right ? VARCMP_LT : VARCMP_GT;
}

bool IsReal(VARTYPE type) {
    return type == VT_R4 || type == VT_R8 || type == VT_DATE;
}

}  // namespace

HRESULT VarBstrCmp(BSTR left, BSTR right, LCID, ULONG) {
    // Compares UTF-16 code units and ignores locale and flags, so "Z" comes before "a".
    return Order(ViewOf(left), ViewOf(right));
}

HRESULT VarCmp(const VARIANT* left, const VARIANT* right, LCID locale, ULONG flags) {
    if (!left || !right) return E_INVALIDARG;
    // Stands before the text rule: a null has no order beside anything, even another null.
    if (left->vt == VT_NULL || right->vt == VT_NULL) return VARCMP_NULL;
    if (left->vt == VT_ERROR && right->vt == VT_ERROR) return Order(left->scode, right->scode);

    // An empty value is "" beside a text and 0 beside a number; a text and a number are never equal.
    bool leftText = left->vt == VT_BSTR;
    bool rightText = right->vt == VT_BSTR;
    if (leftText || rightText) {
        BSTR leftValue = leftText ? left->bstrVal : nullptr;
        BSTR rightValue = rightText ? right->bstrVal : nullptr;
        bool comparable = (leftText || left->vt == VT_EMPTY) && (rightText || right->vt == VT_EMPTY);
        if (comparable) return VarBstrCmp(leftValue, rightValue, locale, flags);
        const VARIANT* other = leftText ? right : left;
        const RawType* type = FindRawType(other->vt);
        if (!type || type->kind != RawKind::Plain || other->vt == VT_ERROR) return DISP_E_TYPEMISMATCH;
        // The text is the greater side whatever it says: "5" on the left of the number 7 gives
        // VARCMP_GT.
        return leftText ? VARCMP_GT : VARCMP_LT;
    }

    // Whole numbers and decimals compare exactly, not by way of a double.
    if (!IsReal(left->vt) && !IsReal(right->vt)) {
        // As doubles, the VT_I8 values 9007199254740993 and 9007199254740992 would be equal; here
        // they stay different.
        DECIMAL a{};
        DECIMAL b{};
        HRESULT result = ConvertRawValue(&left->llVal, &a, left->vt, VT_DECIMAL, locale, 0);
        if (SUCCEEDED(result)) result = ConvertRawValue(&right->llVal, &b, right->vt, VT_DECIMAL, locale, 0);
        if (FAILED(result)) return result;
        return Guarded([&] { return Order(DecimalNumber(a), DecimalNumber(b)); });
    }
    double a = 0;
    double b = 0;
    HRESULT result = ConvertRawValue(&left->llVal, &a, left->vt, VT_R8, locale, 0);
    if (SUCCEEDED(result)) result = ConvertRawValue(&right->llVal, &b, right->vt, VT_R8, locale, 0);
    return SUCCEEDED(result) ? Order(a, b) : result;
}
