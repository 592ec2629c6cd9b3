#pragma once

// Printf as the platform means it, whatever locale the process has: always a decimal point; l is 32 bits, I64
// and ll 64; exponents have two digits; a null text prints as empty.
//
//   %s   text as wide as the format: const char* (UTF-8) or const char16_t* (a BSTR will do)
//   %ls  wide text in both
//   %d %i %u %x %X %c %f %lf %e %%, with width, '-', '0', precision and '*'
//
// %n and unknown letters throw std::invalid_argument. Texts from outside are arguments, never formats.

#include <cstdarg>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>

#include "platform/automation/types.h"

PLATFORM_API std::string FormatText(const char* format, ...);
PLATFORM_API std::u16string FormatText(const char16_t* format, ...);
PLATFORM_API std::string FormatTextV(const char* format, va_list arguments);
PLATFORM_API std::u16string FormatTextV(const char16_t* format, va_list arguments);

// Reading numbers as sscanf and its kin do: blanks and a sign, then the leading digits count; none gives 0. A
// number beyond the type gives its limit. Base 16 also takes a leading "0x".
PLATFORM_API LONGLONG ReadInteger(std::string_view text, int base, LONGLONG lowest, LONGLONG highest);
PLATFORM_API LONGLONG ReadInteger(std::u16string_view text, int base, LONGLONG lowest, LONGLONG highest);

template <class Number = LONG, class Text>
Number ReadNumber(const Text& text, int base = 10) {
    static_assert(std::is_integral_v<Number> && (sizeof(Number) < 8 || std::is_signed_v<Number>));
    using Limits = std::numeric_limits<Number>;
    return static_cast<Number>(ReadInteger(text, base, Limits::min(), Limits::max()));
}
