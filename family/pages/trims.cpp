// Trims of sensor and current output.

#include "family/pages/LoopTest.h"
#include "family/pages/Pages.h"
#include "family/pages/Rows.h"
#include "family/pages/SensorTrim.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Zero point
constexpr ControlRow Device_NullpunktRows[] = {
    ExplanationRow(6007, 258, 34),
    ValueRow(50, 4334, "pressureValue", 4333, 4335),
    CommandRow(74, 4337, "mth_CorrectZeroPoint"),
};
// Each row ties a parameter to controls laid out above: pressureValue fills field 4333 and its
// unit goes to 4335, the last two ids of the ValueRow. An id changed in one table must change in
// the other. The refresh command has no control of its own and is the one that the page names
// under cyclic.
constexpr ParamRow Device_NullpunktParams[] = {
    {pressureValue, 4333, "%.3f", {.access = Access::ReadOnly, .unit = 4335}},
    {refresh_measured_values},
};
// Names are given for the explanation, the label and the button; the value field 4333 and the unit
// 4335 have no entry.
constexpr ControlName Device_NullpunktNames[] = {
    {6007, "IDC_STATIC_MENU_S_DEVICE_NULLPUNKT_GROUP_TXT"},
    {4334, "IDC_STATIC_MENU_S_DEVICE_NULLPUNKT_PRESSUREVALUE"},
    {4337, "IDC_MENU_S_DEVICE_NULLPUNKTMTH_CORRECTZEROPOINT"},
};
// The id and the method name repeat those of the CommandRow above, so the two must be kept in
// step.
constexpr ButtonRow Device_NullpunktButtons[] = {{4337, "mth_CorrectZeroPoint"}};
// Designated initializers have to follow the order in which PageDef declares its members, and a
// member left out, such as create here, keeps its default.
constexpr PageDef Device_Nullpunkt{
    .word = "menu_s_Device_Nullpunkt", .script = 515, .titleId = 511, .title = "Zero point",
    .width = 298, .height = 118, .dialog = Device_NullpunktRows,
    .params = Device_NullpunktParams, .names = Device_NullpunktNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_measured_values},
    .buttons = Device_NullpunktButtons,
};

// --- Mounting position
constexpr ControlRow Device_LageRows[] = {
    ExplanationRow(6008, 252, 42),
    ChoiceRow(60, 4341, "Lagekorrektur_Modus", 4340),
    ValueRow(80, 4345, "pressureValue", 4344, 4346),
    CommandRow(104, 4348, "mth_CorrectLage"),
};
// The mode is bound to the choice 4340 without an access entry, so the default access applies,
// while the pressure beside it is read-only.
constexpr ParamRow Device_LageParams[] = {
    {Lagekorrektur_Modus, 4340},
    {pressureValue, 4344, "%.3f", {.access = Access::ReadOnly, .unit = 4346}},
    {refresh_measured_values},
};
constexpr ControlName Device_LageNames[] = {
    {6008, "IDC_STATIC_MENU_S_DEVICE_LAGE_GROUP_TXT"},
    {4341, "IDC_STATIC_MENU_S_DEVICE_LAGE_LAGEKORREKTUR_MODUS"},
    {4345, "IDC_STATIC_MENU_S_DEVICE_LAGE_PRESSUREVALUE"},
    {4348, "IDC_MENU_S_DEVICE_LAGEMTH_CORRECTLAGE"},
};
constexpr ButtonRow Device_LageButtons[] = {{4348, "mth_CorrectLage"}};
// Only the pressure is listed as dynamic; the correction mode is not, although it has a control on
// the same page.
constexpr PageDef Device_Lage{
    .word = "menu_s_Device_Lage", .script = 525, .titleId = 521, .title = "Location",
    .width = 292, .height = 152, .dialog = Device_LageRows,
    .params = Device_LageParams, .names = Device_LageNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_measured_values},
    .buttons = Device_LageButtons,
};

// --- Lower and upper end of the sensor, for pressure and for temperature
constexpr ControlRow untererAbgleichRows[] = {
    ExplanationRow(6009, 262, 42),
    ValueRow(60, 6010, "lower_trim_point", 6012, 6015),
    ValueRow(80, 1200, "pressure_value", 6013, 6016),
    ValueRow(100, 6011, "pressure_setpoint_value", 6014, 6017),
    CommandRow(124, 6018, "mth_untererabgleich"),
};
// The setpoint takes two parameters. drucksollwert_begin has control id 0, so no field of this
// page belongs to it, but it supplies the unit: drucksollwert_begin_loc is the input for the
// command in field 6014, and unitOf makes unit 6017 that of drucksollwert_begin. Dropping the
// first row would leave that reference without its parameter in this table.
constexpr ParamRow untererAbgleichParams[] = {
    {pressureLowerTrimPoint, 6012, "%.3f", {.unit = 6015}},
    {pressureValue, 6013, "%.3f", {.access = Access::ReadOnly, .unit = 6016}},
    {refresh_measured_values},
    {drucksollwert_begin, 0, "%.3f", {.access = Access::ReadOnly}},
    {drucksollwert_begin_loc, 6014, "%.3f",
     {.access = Access::CommandInput, .unit = 6017, .unitOf = drucksollwert_begin}},
};
constexpr ControlName untererAbgleichNames[] = {
    {6009, "IDC_STATIC_MENU_S_DEVICE_UNTERERABGLEICH_GROUP_TXT"},
    {6010, "IDC_STATIC_MENU_S_DEVICE_UNTERERABGLEICH_LOWER_TRIM_POINT"},
    {1200, "IDC_STATIC_MENU_S_DEVICE_UNTERERABGLEICH_PRESSUREVALUE"},
    {6011, "IDC_STATIC_MENU_S_DEVICE_UNTERERABGLEICH_PRESSURE_SETPOINT"},
    {6018, "IDC_MENU_S_DEVICE_UNTERERABGLEICH_MTH_UNTERERABGLEICH"},
};
// Unlike the zero point button, this row gives an id and no method name; the page is created as a
// SensorTrim.
constexpr ButtonRow untererAbgleichButtons[] = {{6018}};
constexpr PageDef Device_untererAbgleich{
    .word = "menu_s_Device_untererAbgleich", .script = 535, .titleId = 531, .title = "Lower Sensor Trim",
    .width = 302, .height = 155, .dialog = untererAbgleichRows,
    .params = untererAbgleichParams, .names = untererAbgleichNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_measured_values}, .buttons = untererAbgleichButtons,
    .create = &OwnClass<SensorTrim>,
};
// Rows, parameters, names and buttons are the very arrays of the page above, so an edit to them
// changes both pages. Only the word, the script, the title id and the explicit bitmap id differ.
constexpr PageDef Device_untererAbgleich_temp{
    .word = "menu_s_Device_untererAbgleich_temp", .script = 1055, .titleId = 1051, .title = "Lower Sensor Trim",
    .width = 302, .height = 155, .dialog = untererAbgleichRows, .bitmapId = 534,
    .params = untererAbgleichParams, .names = untererAbgleichNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_measured_values}, .buttons = untererAbgleichButtons,
    .create = &OwnClass<SensorTrim>,
};

// The vertical steps 60, 80, 100 and 124 match those of the lower trim, but the control ids are
// separate, which is why this end has its own parameter, name and button tables.
constexpr ControlRow obererAbgleichRows[] = {
    ExplanationRow(6019, 274, 42),
    ValueRow(60, 6020, "lower_trim_point", 6021, 6022),
    ValueRow(80, 6024, "pressure_value", 6023, 6025),
    ValueRow(100, 6026, "pressure_setpoint_value", 6027, 6028),
    CommandRow(124, 6029, "mth_untererabgleich"),
};
// Built like the lower end: drucksollwert_end has no field and lends its unit to
// drucksollwert_end_loc, whose value is in 6027 and whose unit is in 6028.
constexpr ParamRow obererAbgleichParams[] = {
    {pressureUpperTrimPoint, 6021, "%.3f", {.unit = 6022}},
    {pressureValue, 6023, "%.3f", {.access = Access::ReadOnly, .unit = 6025}},
    {refresh_measured_values},
    {drucksollwert_end, 0, "%.3f", {.access = Access::ReadOnly}},
    {drucksollwert_end_loc, 6027, "%.3f",
     {.access = Access::CommandInput, .unit = 6028, .unitOf = drucksollwert_end}},
};
constexpr ControlName obererAbgleichNames[] = {
    {6019, "IDC_STATIC_MENU_S_DEVICE_OBERERABGLEICH_GROUP_TXT"},
    {6020, "IDC_STATIC_MENU_S_DEVICE_OBERERABGLEICH_UPPER_TRIM_POINT"},
    {6024, "IDC_STATIC_MENU_S_DEVICE_OBERERABGLEICH_PRESSUREVALUE"},
    {6026, "IDC_STATIC_MENU_S_DEVICE_OBERERABGLEICH_DRUCKSOLLWERT_END_LOC"},
    {6029, "IDC_MENU_S_DEVICE_OBERERABGLEICH_MTH_OBERERABGLEICH"},
};
constexpr ButtonRow obererAbgleichButtons[] = {{6029}};
constexpr PageDef Device_obererAbgleich{
    .word = "menu_s_Device_obererAbgleich", .script = 545, .titleId = 541, .title = "Upper Sensor Trim",
    .width = 314, .height = 156, .dialog = obererAbgleichRows,
    .params = obererAbgleichParams, .names = obererAbgleichNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_measured_values}, .buttons = obererAbgleichButtons,
    .create = &OwnClass<SensorTrim>,
};
// Shares its four tables with the page above, as the two lower trim pages do, so a change to an
// upper trim table reaches both.
constexpr PageDef Device_obererAbgleich_temp{
    .word = "menu_s_Device_obererAbgleich_temp", .script = 1046, .titleId = 1048, .title = "Upper Sensor Trim",
    .width = 314, .height = 156, .dialog = obererAbgleichRows, .bitmapId = 544,
    .params = obererAbgleichParams, .names = obererAbgleichNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_measured_values}, .buttons = obererAbgleichButtons,
    .create = &OwnClass<SensorTrim>,
};

// --- Trim of the current output, step by step
constexpr ControlRow transmitter_loop_testRows[] = {
    ExplanationRow(6130, 240, 52),
    Row({Hidden(Button(4355, "mth_transmitter_loop_test", 20, 10, 240))}),
    Row({Hidden(Label(6131, "Stromsollwert", 20, 65, 92)), Hidden(ReadOnly(Value(6132, 130, 65))),
         Hidden(Label(6133, "mA", 242, 65, 40))}),
    Row({Hidden(Label(6134, "Simulation value", 20, 85, 92)), Hidden(Value(6135, 130, 85)),
         Hidden(Label(6136, "mA", 242, 85, 40))}),
    Row({Hidden(Button(6137, "Transfer current value", 20, 105, 240))}),
    Row({Button(6138, "Next", 20, 130, 50), Hidden(Button(6139, "Cancel", 210, 130, 50))}),
};
// Both value fields, 6132 and 6135, and their mA labels are absent here; the entries cover the
// buttons and the two captions.
constexpr ControlName transmitter_loop_testNames[] = {
    {4355, "IDC_MENU_S_TRANSMITTER_LOOP_TESTMTH_TRANSMITTER_LOOP_TEST"},
    {6131, "IDC_Label_CurrentLoopValue"},
    {6134, "IDC_Label_MeasuredValue"},
    {6137, "IDC_Button_Transfer"},
    {6138, "IDC_Button_Next"},
    {6139, "IDC_Button_Cancel"},
};
// Transfer starts out hidden and Next starts out visible, yet both are listed, since a row here
// does not depend on the initial state of the control.
constexpr ButtonRow transmitter_loop_testButtons[] = {{6137}, {6138}};
// There is no params table and nothing dynamic or cyclic, so no row binds fields 6132 and 6135 to
// a parameter. The page is created as a LoopTest, and apart from the explanation and Next every
// control starts hidden.
constexpr PageDef transmitter_loop_test{
    .word = "menu_s_transmitter_loop_test", .script = 555, .titleId = 551,
    .title = "new page: label needs to be defined",
    .width = 307, .height = 159, .dialog = transmitter_loop_testRows,
    .names = transmitter_loop_testNames,
    .buttons = transmitter_loop_testButtons,
    .create = &OwnClass<LoopTest>,
};

// clang-format on

}  // namespace pages
