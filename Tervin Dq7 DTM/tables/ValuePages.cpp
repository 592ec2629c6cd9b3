// Pages that show live values.

#include "Tervin Dq7 DTM/pages/MeasuredValues.h"
#include "Tervin Dq7 DTM/tables/PageChanges.h"
#include "family/pages/Curves.h"
#include "family/pages/Rows.h"

namespace dq7::changes {

using namespace pages;
using namespace ids;

// clang-format off

// --- Pressure, sensor temperature and the status that comes with them
constexpr ControlRow ValueGroup(int y, int frame, const char* title, int label, const char* text, int value) {
    // The unit's control is always the value's number plus one, so value 6083 needs 6084 free for
    // its unit, and the parameter rows below rely on that. All positions count from the top of the
    // frame.
    return Row({Frame(frame, title, 20, y, 256, 110), Label(label, text, 28, y + 14, 84),
                Value(value, 130, y + 14, 90), Unit(value + 1, 228, y + 14)});
}
constexpr ControlRow QualityAndBar(int y, int label, const char* text, int quality, int bar) {
    // Takes the same y as the ValueGroup it belongs to, not a position of its own. For y = 6 the
    // bar runs from 58 to 108 and stays inside the frame, which ends at 116.
    return Row({Label(label, text, 28, y + 32, 84), Value(quality, 130, y + 32, 90),
                Display(kBarDisplay, bar, 28, y + 52, 240, 50)});
}
// Each group is a pair of calls with equal y. The second frame ends at 230, just above the status
// label at 234; the status list ends at 317, within the page height of 320.
constexpr ControlRow pressure_display_2Rows[] = {
    ValueGroup(6, 6153, "Pressure", 6082, "pressureValue", 6083),
    QualityAndBar(6, 4403, "pressurePDQ", 4402, 6085),
    ValueGroup(120, 6154, "Temperature", 6086, "temperatureValue", 6087),
    QualityAndBar(120, 4424, "temperaturePDQ", 4423, 6089),
    Row({Label(4396, "device_status", 20, 234), Display(kStatusDisplay, 4395, 20, 247, 256, 70)}),
};
// The measured values come twice: once as text with a unit, once for the bar. A bar control takes
// three parameters, told apart by name: value, minimum and maximum. Rows without a control number
// only make a parameter available to the page.
constexpr ParamRow pressure_display_2Params[] = {
    {pressureValue, 6083, "%.3f", {.access = Access::ReadOnly, .unit = 6084}},
    {temperatureValue, 6087, "%.1f", {.access = Access::ReadOnly, .unit = 6088}},
    {pressurePDQ, 4402},
    {temperaturePDQ, 4423},
    {pressureValue, 6085, "%.3f", {.name = "pressureValue"}},
    {press_bar_min, 6085, "%.3f", {.name = "press_bar_min"}},
    {press_bar_max, 6085, "%.3f", {.name = "press_bar_max"}},
    {temperatureValue, 6089, "%.1f", {.name = "temperatureValue"}},
    {temp_bar_min, 6089, "%.1f", {.name = "temp_bar_min"}},
    {temp_bar_max, 6089, "%.1f", {.name = "temp_bar_max"}},
    {device_status, 4395},
    {lowerRange_pressure}, {upperRange_pressure}, {lowerRange_temperature}, {upperRange_temperature},
    {process_decimal_point}, {press_unit_changed}, {temp_unit_changed}, {command_3}, {command_9_Id},
};
constexpr ControlName pressure_display_2Names[] = {
    {6154, "IDC_Frame_Display2_Temperature"},
    {6086, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_2_TEMPERATUREVALUE"},
    {4424, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_2_TEMPERATUREPDQ"},
    {4396, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_2_DEVICE_STATUS"},
};
// Both commands are repeated while yt repeats command_3 alone; yt shows neither the quality values
// nor the status.
constexpr PageChanges pressure_display_2{
    .title = "Measured values", .height = 320, .dialog = pressure_display_2Rows,
    .params = pressure_display_2Params, .names = pressure_display_2Names,
    .dynamic = {pressureValue, temperatureValue, device_status, pressurePDQ, temperaturePDQ},
    .cyclic = {command_3, command_9_Id},
    .create = &OwnClass<MeasuredValues>,
};

// --- Curves of both
constexpr ControlRow ytRows[] = {Row({Display(kChart, 6128, 7, 6, 386, 304)})};
// No row names a control, since the chart is the only one on the page and gets its data through
// the curves below.
constexpr ParamRow ytParams[] = {
    {pressureValue}, {temperatureValue}, {lowerRange_pressure}, {upperRange_pressure},
    {lowerRange_temperature}, {upperRange_temperature}, {press_unit_changed}, {temp_unit_changed},
    {command_3},
};
// Each curve names its value first and its lower and upper range last; all of these also have to
// stand in ytParams.
constexpr Curve curves[] = {
    {"pv", pressureValue, kPressureText, kBlue, lowerRange_pressure, upperRange_pressure},
    {"sv", temperatureValue, kTemperatureText, kRed, lowerRange_temperature, upperRange_temperature},
};
// The array itself is the template argument, so it must be a constant with static storage.
constexpr PageChanges yt{
    .dialog = ytRows, .params = ytParams, .dynamic = {pressureValue, temperatureValue}, .cyclic = {command_3},
    .create = &OwnClass<ChartPageOf<curves>>,
};

// --- Lowest and highest pressure; those of the temperature have a page of their own
constexpr ControlRow pressure_pointerRows[] = {
    ValueRow(10, 4468, "druckwert_min", 4467, 4469),
    ValueRow(30, 4472, "druckwert_max", 4471, 4473),
    CommandRow(50, 4475, "pressure_pointer_reset"),
};
// command_132_Id has no control. Its entry in Transfers.cpp requests only "00" while page 24 is
// current.
constexpr ParamRow pressure_pointerParams[] = {
    {pressure_min, 4467, "%.3f", {.access = Access::ReadOnly, .unit = 4469}},
    {pressure_max, 4471, "%.3f", {.access = Access::ReadOnly, .unit = 4473}},
    {command_132_Id},
};
// 4475 must match the CommandRow above, which places the button.
constexpr ButtonRow pressure_pointerButtons[] = {{4475, "pressure_pointer_reset"}};
constexpr PageChanges pressure_pointer{
    .width = 322, .height = 160, .dialog = pressure_pointerRows, .params = pressure_pointerParams,
    .buttons = pressure_pointerButtons, .dynamic = {pressure_min, pressure_max},
};

constexpr ButtonRow sens_temp_pointerButtons[] = {{4486, "sens_temp_pointer_reset"}};
// Sets the buttons only; layout and parameters keep the defaults of PageChanges.
constexpr PageChanges sens_temp_pointer{.buttons = sens_temp_pointerButtons};

// clang-format on

}  // namespace dq7::changes
