#include "displays/Numbers.h"

#include <cmath>

std::optional<double> NumberOf(const VARIANT& value) {
    if (value.vt == VT_EMPTY || value.vt == VT_NULL || value.vt == VT_BSTR) return {};
    CComVariant number;
    if (FAILED(number.ChangeType(VT_R8, &value)) || !std::isfinite(number.dblVal)) return {};
    return number.dblVal;
}
