#pragma once

// Numbers as the displays show them.

#include <optional>
#include <vector>

#include "toolkit/include/ValueText.h"

// Nothing for an empty value, a text, and what is infinite or no number.
std::optional<double> NumberOf(const VARIANT& value);

// The round numbers at which a scale is marked: 0, 200, 400.
struct Marks {
    std::vector<double> numbers;  // from the upper end to the lower one
    double step;
    int decimals;
};
Marks MarksOf(double minimum, double maximum);
