/*
 * Turns values into plain numbers and chooses the round numbers that mark a scale. The two
 * functions share no state.
 */
#include "displays/Numbers.h"

#include <algorithm>
#include <cmath>

std::optional<double> NumberOf(const VARIANT& value) {
    // ChangeType would make 0 of an empty value and read a number out of a text, so these are
    // sorted out first.
    if (value.vt == VT_EMPTY || value.vt == VT_NULL || value.vt == VT_BSTR) return {};
    CComVariant number;
    if (FAILED(number.ChangeType(VT_R8, &value)) || !std::isfinite(number.dblVal)) return {};
    return number.dblVal;
}

// The minimum must be below the maximum, as the logarithm needs a positive difference. For 0 to
// 100, least is 12.5 and power 10, so digit is 2 and the marks are 100, 80, down to 0.
Marks MarksOf(double minimum, double maximum) {
    constexpr int kMostSteps = 8;
    const double least = (maximum - minimum) / kMostSteps;
    const double power = std::pow(10, std::floor(std::log10(least)));
    const int digit = least <= power ? 1 : least <= 2 * power ? 2 : least <= 5 * power ? 5 : 10;
    const double step = digit * power, slip = step * 1e-6;
    Marks marks{{}, step, static_cast<int>(std::clamp(std::ceil(-std::log10(step) - 1e-9), 0.0, 9.0))};
    // Steps of 200 may also count down from an end like 1100.
    const bool fromEnd = digit == 2 && std::abs(std::remainder(maximum, power)) < slip;
    const double first = fromEnd ? maximum : std::floor((maximum + slip) / step) * step;
    for (int i = 0; i <= kMostSteps; ++i) {
        const double number = first - i * step;
        if (number < minimum - slip) break;
        marks.numbers.push_back(std::abs(number) < slip ? 0 : number);
    }
    return marks;
}
