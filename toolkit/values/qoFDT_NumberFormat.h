#pragma once

// Numbers as people read them on pages.

#include "platform/platform.h"

struct NumberFormatInfo {
    LCID lcid;                // 0: the system's; filled in when it is first needed
    VARTYPE valueType;        // of the parameter shown; VT_R4 and VT_R8 are shown with 5 decimals
    BOOL raw;                 // always 0
    DWORD exponentThreshold;  // n: real numbers below 1/n are shown like 5.000000e-04; 0: never
    DWORD reserved;
    DWORD digits;  // decimals of all other types
    DWORD leadingZero;
    DWORD grouping;
    char decimalSeparator[5];
    char thousandSeparator[7];
    DWORD negativeOrder;
};

// The locale's own format, with 0 as value type and 1000 as exponent threshold.
HRESULT GetLocaleNumberFormat(NumberFormatInfo* format, LCID lcid);

// The value as text, without zeros at the end of its decimals. Texts stay as they are, VT_BOOL gives "true"
// or "false", VT_EMPTY and byte arrays an empty text. A number that has no such text (NaN, 1e30) fails.
HRESULT FormatNumberForDisplay(const VARIANT& value, BSTR* text, NumberFormatInfo* format);

// Whether two values of this type are the same to the user: real numbers when their texts with 5 decimals
// are.
bool LooksEqual(const VARIANT& a, const VARIANT& b, VARTYPE type, LCID lcid);
