#pragma once

// Numbers as the displays show them.

#include <optional>

#include "toolkit/include/ValueText.h"

// Nothing for an empty value, a text, and what is infinite or no number.
std::optional<double> NumberOf(const VARIANT& value);
