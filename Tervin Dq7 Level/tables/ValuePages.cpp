// Pages that show live values. Bars and curves span what the sensor can measure.

#include "Tervin Dq7 Level/tables/PageChanges.h"
#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/pages/BarPage.h"
#include "family/pages/Curves.h"
#include "family/pages/Rows.h"

namespace level::changes {

using namespace pages;
using namespace ids;

// clang-format off

// --- Pressure and static pressure
constexpr ParamRow pressure_display_2Params[] = {
    {pressureValue, 6083, "%.3f", {.access = Access::ReadOnly, .unit = 6084}},
    {staticPressureValue, 6087, "%.3f", {.access = Access::ReadOnly, .unit = 6088}},
    {pressurePDQ, 4402},
    {staticPressurePDQ, 4405},
    {pressureValue, 6085, "%.3f", {.name = "pressureValue"}},
    {firstBarMinimum, 6085, "%.3f", {.name = "press_bar_min"}},
    {firstBarMaximum, 6085, "%.3f", {.name = "press_bar_max"}},
    {staticPressureValue, 6089, "%.3f", {.name = "staticPressureValue"}},
    {secondBarMinimum, 6089, "%.3f", {.name = "staticPressure_bar_min"}},
    {secondBarMaximum, 6089, "%.3f", {.name = "staticPressure_bar_max"}},
    {process_decimal_point}, {staticPressure_decimal_point}, {press_unit_changed},
    {staticPressure_unit_changed}, {pressureUSL}, {pressureLSL}, {staticPressureUSL}, {staticPressureLSL},
    {refresh_measured_values}, {refresh_pressure_limits},
    {refresh_static_pressure_limits, 0, "", {.label = 6089}},
};
// Each row joins a limit of the sensor to the bar end that takes it: pressureLSL goes to
// firstBarMinimum, which stands on control 6085 as press_bar_min. The four limits are listed among
// the parameters without a control.
constexpr BarEnd pressureBars[] = {
    {pressureLSL, firstBarMinimum},
    {pressureUSL, firstBarMaximum},
    {staticPressureLSL, secondBarMinimum},
    {staticPressureUSL, secondBarMaximum},
};
// pressureValue is listed twice, once as text on 6083 and once on the bar 6085 under the name
// pressureValue. The limits are in the cyclic list along with the measured values.
constexpr PageChanges pressure_display_2{
    .params = pressure_display_2Params,
    .dynamic = {pressureValue, staticPressureValue, pressurePDQ, staticPressurePDQ},
    .cyclic = {refresh_measured_values, refresh_pressure_limits, refresh_static_pressure_limits},
    .create = &OwnClass<BarPageOf<pressureBars>>,
};

// --- Temperature and ATC temperature
constexpr ParamRow temperature_displayParams[] = {
    {temperatureValue, 4679, "%.1f", {.access = Access::ReadOnly, .unit = 4680}},
    {atcTemperatureValue, 4685, "%.1f", {.access = Access::ReadOnly, .unit = 4686}},
    {temperaturePDQ, 4682},
    {atcTemperaturePDQ, 4688},
    {temperatureValue, 4683, "%.1f", {.name = "temperatureValue"}},
    {firstBarMinimum, 4683, "%.1f", {.name = "temp_bar_min"}},
    {firstBarMaximum, 4683, "%.1f", {.name = "temp_bar_max"}},
    {atcTemperatureValue, 4689, "%.1f", {.name = "atcTemperatureValue"}},
    {secondBarMinimum, 4689, "%.1f", {.name = "temp_bar_min"}},
    {secondBarMaximum, 4689, "%.1f", {.name = "temp_bar_max"}},
    {temperature_decimal_point}, {temperatureUnits}, {temp_unit_changed}, {temperatureLSL}, {temperatureUSL},
    {atcTemperatureLSL}, {atcTemperatureUSL}, {refresh_measured_values}, {refresh_temperature_limits},
    {refresh_atc_limits, 0, "", {.label = 4689}},
};
// Both bars use the names temp_bar_min and temp_bar_max; the controls 4683 and 4689 tell them
// apart. Unlike pressure_display_2, this page sets no class and has no BarEnd table here.
constexpr PageChanges temperature_display{
    .params = temperature_displayParams,
    .dynamic = {temperatureValue, atcTemperatureValue, temperaturePDQ, atcTemperaturePDQ},
    .cyclic = {refresh_measured_values, refresh_temperature_limits, refresh_atc_limits},
};

// --- Curves of pressure and static pressure
constexpr ParamRow yt_pressureParams[] = {
    {pressureValue, 4703, "%.3f", {.access = Access::ReadOnly, .unit = 4705}},
    {staticPressureValue, 4706, "%.3f", {.access = Access::ReadOnly, .unit = 4708}},
    {pressureUSL}, {pressureLSL}, {staticPressureUSL}, {staticPressureLSL}, {press_unit_changed},
    {staticPressure_unit_changed}, {refresh_measured_values}, {refresh_pressure_limits},
    {refresh_static_pressure_limits},
};
// The array is the template argument of ChartPageOf below and so has to stay constexpr at
// namespace scope. The first curve is built from the two pressure limits, the second is taken
// ready-made.
constexpr Curve pressureCurves[] = {PressureCurve(pressureLSL, pressureUSL), staticPressureCurve};
// The refreshes of the limits are parameters but not cyclic, unlike on the bar page; only the
// measured values are in the cyclic list.
constexpr PageChanges yt_pressure{
    .params = yt_pressureParams,
    .dynamic = {pressureValue, staticPressureValue}, .cyclic = {refresh_measured_values},
    .create = &OwnClass<ChartPageOf<pressureCurves>>,
};

// --- Curves of temperature and ATC temperature
constexpr ParamRow yt_temperatureParams[] = {
    {temperatureValue, 4709, "%.1f", {.access = Access::ReadOnly, .unit = 4711}},
    {atcTemperatureValue, 4712, "%.1f", {.access = Access::ReadOnly, .unit = 4714}},
    {temperatureLSL}, {temperatureUSL}, {atcTemperatureLSL}, {atcTemperatureUSL}, {temp_unit_changed},
    {refresh_measured_values}, {refresh_temperature_limits}, {refresh_atc_limits},
};
constexpr PageChanges yt_temperature{
    .params = yt_temperatureParams,
    .dynamic = {temperatureValue, atcTemperatureValue}, .cyclic = {refresh_measured_values},
};

// --- Lowest and highest values. In rows of two, so that a pressure transmitter has its groups side by side.
constexpr PointerControls heightPointers{6246, {4470, 4474, 4476}, {4477, 4478, 4479}, 4480};
// Of each three numbers, Pointer takes the second for the value and the third for the unit: the
// lowest volume is on 4482, its unit on 4483. The last number, 4487, is the reset button and
// stands again in pressure_pointerButtons.
constexpr PointerControls volumePointers{6247, {4481, 4482, 4483}, {4484, 4485, 4486}, 4487};
constexpr PointerControls weightPointers{6248, {4488, 4489, 4490}, {4491, 4492, 4493}, 4494};
constexpr PointerControls atcPointers{6250, {4502, 4503, 4504}, {4505, 4506, 4507}, 4508};

// The left column at 10 holds what only a level transmitter has, the right one at 260 the rest, in
// steps of 85 from 6 to 91 to 176. The list goes row by row; with the Level groups gone, Pressure,
// Temperature and atcTemperature follow one another directly.
constexpr ControlRow pressure_pointerRows[] = {
    If(Level, PointerGroup(10, 6, "Height", heightPointers, "height_min", "height_max",
                           "height_pointer_reset")),
    If(Always, PointerGroup(260, 6, "Pressure", pressurePointers, "druckwert_min", "druckwert_max",
                            "pressure_pointer_reset")),
    If(Level, PointerGroup(10, 91, "Volume", volumePointers, "volume_min", "volume_max",
                           "volume_pointer_reset")),
    If(Always, PointerGroup(260, 91, "Temperature", temperaturePointers, "temperature_min", "temperature_max",
                            "temperature_pointer_reset")),
    If(Level, PointerGroup(10, 176, "Weight", weightPointers, "weight_min", "weight_max",
                           "weight_pointer_reset")),
    If(WithAtc, PointerGroup(260, 176, "atcTemperature", atcPointers, "atcTemperature_min",
                             "atcTemperature_max", "atcTemperature_pointer_reset")),
};
// The reference to an array of three makes the compiler turn down a list of any other length.
constexpr ParamRow Pointer(DWORD id, const int (&controls)[3]) {
    // For the lowest height, {4470, 4474, 4476} gives value 4474 and unit 4476. The numbers need
    // not be consecutive, so the unit is read from the list rather than counted on from the value.
    return {id, controls[1], "%.3f", {.access = Access::ReadOnly, .unit = controls[2]}};
}
// command_132_Id has no control; kRefreshes in Transfers.cpp turns it into the reads behind these
// minimums and maximums. A new pair of pointers needs its read there, its group above and its
// entries in the lists below.
constexpr ParamRow pressure_pointerParams[] = {
    Pointer(pressure_min, pressurePointers.minimum),
    Pointer(pressure_max, pressurePointers.maximum),
    Pointer(height_min, heightPointers.minimum),
    Pointer(height_max, heightPointers.maximum),
    Pointer(volume_min, volumePointers.minimum),
    Pointer(volume_max, volumePointers.maximum),
    Pointer(weight_min, weightPointers.minimum),
    Pointer(weight_max, weightPointers.maximum),
    Pointer(temperature_min, temperaturePointers.minimum),
    Pointer(temperature_max, temperaturePointers.maximum),
    Pointer(atcTemperature_min, atcPointers.minimum),
    Pointer(atcTemperature_max, atcPointers.maximum),
    {command_132_Id},
};
// The numbers have to be the last ones of the pointer controls, and the names those given to
// PointerGroup, as with 4480 and height_pointer_reset.
constexpr ButtonRow pressure_pointerButtons[] = {
    {4475, "pressure_pointer_reset"},
    {4480, "height_pointer_reset"},
    {4487, "volume_pointer_reset"},
    {4494, "weight_pointer_reset"},
    {4501, "temperature_pointer_reset"},
    {4508, "atcTemperature_pointer_reset"},
};
// There is no cyclic list; command_132_Id stands among the parameters alone. The twelve minimums
// and maximums are all dynamic.
constexpr PageChanges pressure_pointer{
    .dialog = pressure_pointerRows, .params = pressure_pointerParams, .buttons = pressure_pointerButtons,
    .dynamic = {pressure_min, pressure_max, temperature_min, temperature_max, height_min, height_max,
                volume_min, volume_max, weight_min, weight_max, atcTemperature_min, atcTemperature_max},
};

// clang-format on

}  // namespace level::changes
