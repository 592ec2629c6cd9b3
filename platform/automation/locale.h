#pragma once

// How numbers and dates are written in a locale. 1033 (English) and 1031 (German) are known; any other
// locale behaves as 1033.

#include "platform/automation/types.h"

using LCTYPE = DWORD;

inline constexpr LCID LOCALE_SYSTEM_DEFAULT = 0x0800;
inline constexpr LCID LOCALE_USER_DEFAULT = 0x0400;

inline constexpr LCTYPE LOCALE_SDECIMAL = 0x000E;
inline constexpr LCTYPE LOCALE_STHOUSAND = 0x000F;
inline constexpr LCTYPE LOCALE_SGROUPING = 0x0010;  // "3;0"
inline constexpr LCTYPE LOCALE_IDIGITS = 0x0011;
inline constexpr LCTYPE LOCALE_ILZERO = 0x0012;
inline constexpr LCTYPE LOCALE_INEGNUMBER = 0x1010;  // 1: sign in front
inline constexpr LCTYPE LOCALE_NOUSEROVERRIDE = 0x80000000;

// The machine has one setting, which is both the system's and the user's. SetDefaultLocale changes it for
// this process.
PLATFORM_API LCID GetSystemDefaultLCID();
PLATFORM_API LCID GetUserDefaultLCID();
PLATFORM_API void SetDefaultLocale(LCID locale);

// Writes the text with its zero and returns the characters with the zero; with size 0 only counts them.
// 0 on failure, with GetLastError.
PLATFORM_API int GetLocaleInfoA(LCID locale, LCTYPE type, LPSTR buffer, int size);

struct NUMBERFMTA {
    UINT NumDigits;
    UINT LeadingZero;
    UINT Grouping;  // 3 for groups of three, 32 for 12,34,567, 0 for none
    LPCSTR lpDecimalSep;
    LPCSTR lpThousandSep;
    UINT NegativeOrder;  // 0 "(1.1)", 1 "-1.1", 2 "- 1.1", 3 "1.1-", 4 "1.1 -"
};

// value is written like "-1234.5"; it is rounded half up on that text. Without a format the locale's own
// counts. Answers as GetLocaleInfoA.
PLATFORM_API int GetNumberFormatA(LCID locale, DWORD flags, LPCSTR value, const NUMBERFMTA* format,
                                  LPSTR buffer, int size);
