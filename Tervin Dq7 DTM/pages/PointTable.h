/*
 * Describes the page of curve points: one choice of how many there are, then a line for each point
 * with label, value and unit for X and for Y. Two tables are computed at compile time, one with
 * the controls and one that ties parameters to them by control id. An id changed in one table must
 * change in the other.
 */
#pragma once

// The points of the characteristic curve, a line each: input in percent (X) and output current (Y).

#include "family/pages/Rows.h"
#include "family/pages/TablePage.h"

class PointTable : public TablePage {
    int HeightOf(LONG points) const override;
    void UpdatePageControls() override;
};

namespace dq7 {

// Commands 137 and 138 and page 14 of the menu also count 64 points, so these numbers have to
// change together.
inline constexpr int kPoints = 64;

// In pixels: the page is as high as its lines.
inline constexpr int kFirstLine = 69, kLineHeight = 20, kBelowLines = 16;

inline constexpr auto xTexts = pages::PointTexts<kPoints>("X "), yTexts = pages::PointTexts<kPoints>("Y ");

inline constexpr std::array<pages::ControlRow, 1 + kPoints> tableRows = [] {
    std::array<pages::ControlRow, 1 + kPoints> rows;
    rows[0] = pages::ChoiceRow(10, 4114, "varNoUserPoints", 4113);
    for (int i = 0; i < kPoints; ++i) {
        // Turns pixels into dialog units at 13 pixels to 8 units; adding 6 rounds to the nearest.
        // The second line is at 89 pixels: (712 + 6) / 13 = 55, where plain division would give
        // 54. These places are rough, and UpdatePageControls sets the exact ones.
        const int y = ((kFirstLine + kLineHeight * i) * 8 + 6) / 13;  // dialog units
        // Labels share one id range, even numbers for X and odd ones for Y: point 1 has 9728 and
        // 9729, point 64 has 9854 and 9855.
        rows[1 + i] = pages::Row({pages::Label(9728 + 2 * i, xTexts[i].text, 20, y, 30),
                                  pages::Value(8192 + i, 60, y, 67), pages::Unit(9216 + i, 133, y, 18),
                                  pages::Label(9729 + 2 * i, yTexts[i].text, 153, y, 30),
                                  pages::Value(8704 + i, 193, y, 67), pages::Unit(10240 + i, 267, y, 20)});
    }
    return rows;
}();

inline constexpr std::array<pages::ParamRow, 1 + 2 * kPoints> tableParams = [] {
    std::array<pages::ParamRow, 1 + 2 * kPoints> params;
    params[0] = {ids::varNoUserPoints, 4113};
    for (int i = 0; i < kPoints; ++i) {
        // The X values fill places 1 to 64 and the Y values 65 to 128, behind the number of points
        // at place 0.
        params[1 + i] = {ids::varPerc1 + i, 8192 + i, "%.2f", {.unit = 9216 + i, .label = 9728 + 2 * i}};
        params[1 + kPoints + i] = {
            ids::varCurr1 + i, 8704 + i, "%.3f", {.unit = 10240 + i, .label = 9729 + 2 * i}};
    }
    return params;
}();

}  // namespace dq7
