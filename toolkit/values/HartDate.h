#pragma once

// Dates as devices keep them: three bytes with day, month and the years since 1900.

#include <optional>
#include <string>

#include "platform/platform.h"

// "05.03.2019"; a byte that is missing counts as 0. Empty for a value that is no byte array.
std::u16string TextOfDate(const VARIANT& value);
// Nothing for a text that is no date between 1900 and 2155.
std::optional<CComVariant> DateOfText(std::u16string_view text);
// Whether the calendar has that day. Three zeros stand for none, as new devices have them.
bool IsPossibleDate(const VARIANT& value);
