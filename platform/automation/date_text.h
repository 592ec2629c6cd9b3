#pragma once

// Dates as people of a locale write them.

#include <optional>
#include <string>
#include <string_view>

#include "platform/automation/locale_table.h"
#include "platform/automation/variant.h"

// Without the time at midnight and without the date on day 0; nothing outside the years 100 to 9999.
std::optional<std::string> FormatDate(DATE date, const LocaleRow& locale);

// Reads a date in the locale's order (or with the year in front, when it has four digits), a time, or both,
// date first.
std::optional<DATE> ParseDate(std::u16string_view text, const LocaleRow& locale);
