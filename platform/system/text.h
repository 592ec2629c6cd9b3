#pragma once

// Two kinds of narrow text exist. Program texts (tables, resources, logs, documents) are UTF-8 and lose
// nothing: ToUtf8, ToUtf16; damaged ones become U+FFFD. Device bytes are code page 1252: DecodeText,
// EncodeText.

#include <string>
#include <string_view>

#include "platform/automation/types.h"

PLATFORM_API std::string ToUtf8(std::u16string_view text);
PLATFORM_API std::u16string ToUtf16(std::string_view utf8);

// Each of the 256 bytes has its own character, so bytes come back as they were. A character that the code
// page lacks becomes "?" and sets lost.
PLATFORM_API std::u16string DecodeText(std::string_view bytes);
PLATFORM_API std::string EncodeText(std::u16string_view text, bool* lost = nullptr);

// Upper case and comparison without case for the characters of code page 1252; others count as they are.
PLATFORM_API std::u16string ToUpper(std::u16string_view text);
PLATFORM_API std::string ToUpper(std::string_view utf8);
PLATFORM_API bool EqualIgnoringCase(std::u16string_view a, std::u16string_view b);
PLATFORM_API bool EqualIgnoringCase(std::string_view a, std::string_view b);
