#pragma once

// Rows that occur on pages of several transmitters, or several times.

#include <algorithm>
#include <array>
#include <string_view>

#include "family/ParameterIds.h"
#include "toolkit/include/PageControls.h"

namespace pages {

// clang-format off

inline constexpr tables::When WithStaticPressure{tables::AnyVariant, {{ids::Sensor_type_define, {3}}}};
inline constexpr tables::When WithAtc{tables::AnyVariant, {{ids::atcCompensation, {1}}}};

// The names of a byte's bits under its label.
constexpr ControlRow StatusRow(int y, int label, const char* text, int display, int height) {
    return Row({Label(label, text, 20, y, 262), Display(kStatusDisplay, display, 20, y + 13, 262, height)});
}

// Lowest and highest value of a quantity, and the button that resets them. Controls: label, value, unit.
struct PointerControls {
    int frame, minimum[3], maximum[3], reset;
};
constexpr ControlRow PointerGroup(int x, int y, const char* title, const PointerControls& ids,
                                  const char* minimum, const char* maximum, const char* reset) {
    return Row({Frame(ids.frame, title, x, y, 240, 80), Label(ids.minimum[0], minimum, x + 10, y + 14, 85),
                Value(ids.minimum[1], x + 100, y + 14, 80), Unit(ids.minimum[2], x + 196, y + 14),
                Label(ids.maximum[0], maximum, x + 10, y + 34, 85), Value(ids.maximum[1], x + 100, y + 34, 80),
                Unit(ids.maximum[2], x + 196, y + 34), Button(ids.reset, reset, x + 10, y + 54, 220)});
}
inline constexpr PointerControls pressurePointers{6245, {4468, 4467, 4469}, {4472, 4471, 4473}, 4475};
inline constexpr PointerControls temperaturePointers{6249, {4495, 4496, 4497}, {4498, 4499, 4500}, 4501};

// --- The points of a characteristic. Each has an input (X) and an output (Y).

// "X1", "IDC_LabelPoint1Perc"
struct PointText {
    char text[24] = {};

    constexpr PointText() = default;
    constexpr PointText(std::string_view before, int point, std::string_view after = "") {
        char* end = std::copy(before.begin(), before.end(), text);
        if (point > 9) *end++ = static_cast<char>('0' + point / 10);
        *end++ = static_cast<char>('0' + point % 10);
        std::copy(after.begin(), after.end(), end);
    }
};
template <size_t Points>
constexpr std::array<PointText, Points> PointTexts(std::string_view before, std::string_view after = "") {
    std::array<PointText, Points> texts;
    for (size_t i = 0; i < Points; ++i) texts[i] = PointText(before, static_cast<int>(i) + 1, after);
    return texts;
}
inline constexpr auto xTexts = PointTexts<64>("X"), yTexts = PointTexts<64>("Y");

template <size_t Points>
constexpr std::array<ControlRow, 1 + 2 * Points> TableRows(int yEdit, int yWidth) {
    std::array<ControlRow, 1 + 2 * Points> rows;
    rows[0] = ChoiceRow(10, 4114, "varNoUserPoints", 4113);
    for (int i = 0; i < static_cast<int>(Points); ++i) {
        const int y = 40 + 15 * i;
        rows[1 + 2 * i] = Row({Label(6300 + i, xTexts[i].text, 20, y, 35), Value(6500 + i, 75, y, 50),
                               Unit(6700 + i, 131, y, 20)});
        rows[2 + 2 * i] = Row({Label(6400 + i, yTexts[i].text, 180, y, yWidth), Value(6600 + i, yEdit, y, 50),
                               Unit(6800 + i, yEdit + 56, y, 20)});
    }
    return rows;
}
template <size_t Points>
constexpr std::array<ParamRow, 1 + 2 * Points> TableParams() {
    std::array<ParamRow, 1 + 2 * Points> params;
    params[0] = {ids::varNoUserPoints, 4113};
    for (int i = 0; i < static_cast<int>(Points); ++i) {
        params[1 + i] = {ids::varPerc1 + i, 6500 + i, "%.2f", {.unit = 6700 + i, .label = 6300 + i}};
        params[1 + Points + i] = {ids::varCurr1 + i, 6600 + i, "%.3f", {.unit = 6800 + i, .label = 6400 + i}};
    }
    return params;
}

// clang-format on

}  // namespace pages
