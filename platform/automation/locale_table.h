#pragma once

// What the layer knows about each locale.

#include "platform/automation/locale.h"

struct LocaleRow {
    LCID id;
    char decimalSign;
    char groupSign;
    const char* grouping;
    const char* digits;
    const char* leadingZero;
    const char* negativeOrder;
    // d, M, yyyy, h (12 hours), H (24 hours), mm, ss, tt (AM or PM); a double letter fills with zero.
    const char* shortDate;
    const char* time;
};

// The default locale for 0, LOCALE_USER_DEFAULT and LOCALE_SYSTEM_DEFAULT; English for an unknown one.
const LocaleRow& FindLocale(LCID locale);
