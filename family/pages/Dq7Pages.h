#pragma once

// What the libraries of the Dq7 have otherwise on pages of the family; each has the page's name.

#include "family/ParameterIds.h"
#include "family/pages/Rows.h"

namespace pages::allDq7 {

using namespace ids;

// clang-format off

// --- Picture of the device
inline constexpr ControlRow emptyRows[] = {
    Row({{"Static", 6154, "", WS_VISIBLE | SS_BITMAP, 0, 0, 15, 13}}),
};
inline constexpr PageChanges empty{.dialog = emptyRows};

// --- Lower and upper end of the sensor. The entered pressure has no status icon.
inline constexpr ParamRow Device_untererAbgleichParams[] = {
    {pressureLowerTrimPoint, 6012, "%.3f", {.unit = 6015}},
    {pressureValue, 6013, "%.3f", {.access = Access::ReadOnly, .unit = 6016}},
    {refresh_measured_values},
    {drucksollwert_begin, 0, "%.3f", {.access = Access::ReadOnly}},
    {drucksollwert_begin_loc, 6014, "%.3f",
     {.access = Access::CommandInput, .unit = 6017, .unitOf = drucksollwert_begin, .noIcon = true}},
};
inline constexpr PageChanges Device_untererAbgleich{.params = Device_untererAbgleichParams};

inline constexpr ParamRow Device_obererAbgleichParams[] = {
    {pressureUpperTrimPoint, 6021, "%.3f", {.unit = 6022}},
    {pressureValue, 6023, "%.3f", {.access = Access::ReadOnly, .unit = 6025}},
    {refresh_measured_values},
    {drucksollwert_end, 0, "%.3f", {.access = Access::ReadOnly}},
    {drucksollwert_end_loc, 6027, "%.3f",
     {.access = Access::CommandInput, .unit = 6028, .unitOf = drucksollwert_end, .noIcon = true}},
};
inline constexpr PageChanges Device_obererAbgleich{.params = Device_obererAbgleichParams};

// --- Self-test, restarts and resets
inline constexpr ControlRow device_resetRows[] = {FamilyRows, CommandRow(234, 4362, "mth_selbsttest", 247)};
inline constexpr ButtonRow device_resetButtons[] = {{4362, "mth_selbsttest"}, FamilyButtons};
inline constexpr PageChanges device_reset{.dialog = device_resetRows, .buttons = device_resetButtons};

// clang-format on

}  // namespace pages::allDq7
