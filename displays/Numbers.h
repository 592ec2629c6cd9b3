#pragma once

// Numbers as the displays show them.

#include <optional>
#include <string>

#include "platform/platform.h"

// Nothing for an empty value, a text, and what is infinite or no number.
std::optional<double> NumberOf(const VARIANT& value);

// How many decimals a printf format asks for; 3 when it does not say. Formats come from pages and are read
// only, never used to print.
int DecimalsOf(const OLECHAR* format);

// With the decimal sign of the system's locale.
std::u16string NumberText(double number, int decimals);
