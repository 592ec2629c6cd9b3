// Simulated measured values and output currents.

#include <array>

#include "family/pages/CurrentSimulation.h"
#include "family/pages/Pages.h"
#include "family/pages/Rows.h"
#include "family/pages/Simulation.h"

namespace pages {

using namespace ids;

// clang-format off

// --- A measured value. The five pages are alike: ranges, current value and the one to simulate.

// The rows below `y` have controls in threes: label, value, unit.
constexpr std::array<ControlRow, 8> SimulationRows(int y, int textWidth, int textHeight, int text, int first,
                                                   int button, const char* caption) {
    // The order is fixed: entry i belongs to the i-th group of three controls, and the params of
    // each page list their values in the same order. The captions are the same for all pages, so
    // the fifth row is captioned pressureValue even where the page shows a height, volume or
    // weight.
    constexpr const char* labels[] = {"nennbereich_begin", "nennbereich_end", "messbereich_begin",
                                      "messbereich_end",   "pressureValue",   "xyz_druck_loc"};
    // Eight slots: the explanation, six values and the button. Another value row means changing
    // the size here and in the return type, the loop bound, and the slot and position of the
    // button.
    std::array<ControlRow, 8> rows;
    rows[0] = ExplanationRow(text, textWidth, textHeight);
    // Each pass uses three ids and moves down by 20. For drucksimulation, with y = 77 and first =
    // 6043, i = 0 gives label 6043, value 6044 and unit 6045 at 77, and i = 5 gives 6058, 6059 and
    // 6060 at 177. The explanation text of each page takes the next id, first + 18, here 6061.
    for (int i = 0; i < 6; ++i)
        rows[1 + i] = ValueRow(y + 20 * i, first + 3 * i, labels[i], first + 3 * i + 1, first + 3 * i + 2);
    // 120 is six steps of 20, so the button comes right after the last value row: at 197 when y is
    // 77 and at 185 when y is 65.
    rows[7] = CommandRow(y + 120, button, caption);
    return rows;
}
// `control` is the id of the value, not of the label. The unit is taken to be the next id, as
// SimulationRows numbers them, so 6044 gets unit 6045. Use it only for rows numbered that way.
constexpr ParamRow Shown(DWORD id, int control) {
    return {id, control, "%.3f", {.access = Access::ReadOnly, .unit = control + 1}};
}
// The value to simulate is input for a command, not read-only. `measured` names the measured value
// that .unitOf refers to, so pass the one shown on the same page. `icon` is inverted on the way:
// true leaves the icon on, as .noIcon becomes false.
constexpr ParamRow Entered(DWORD id, int control, DWORD measured, bool icon) {
    return {id, control, "%.3f",
            {.access = Access::CommandInput, .unit = control + 1, .unitOf = measured, .noIcon = !icon}};
}

constexpr auto drucksimulationRows =
    SimulationRows(77, 297, 60, 6061, 6043, 4368, "mth_drucksimulation");
// The value controls go up by three from 6044 to 6059, matching SimulationRows with first = 6043.
// command_79_variable_value_Id is given control 0 because the dialog has no row for it; the number
// can't be skipped, as format and options come after it. refresh_pressure_value has no control
// either and is the id in .cyclic.
constexpr ParamRow drucksimulationParams[] = {
    Shown(pressureLSL, 6044),
    Shown(pressureUSL, 6047),
    Shown(lowerRange_value_press, 6050),
    Shown(upperRange_value_press, 6053),
    Shown(pressureValue, 6056),
    {command_79_variable_value_Id, 0, "%.3f", {.access = Access::ReadOnly}},
    Entered(xyz_druck_loc, 6059, pressureValue, true),
    {refresh_pressure_value},
};
// The labels are every third id from 6043, so value and unit controls are not listed. If `first`
// changes for the rows, this list and the params have to move with it.
constexpr ControlName drucksimulationNames[] = {
    {6061, "IDC_STATIC_MENU_S_DRUCKSIMULATION_GROUP_TXT"},
    {6043, "IDC_STATIC_MENU_S_DRUCKSIMULATION_NENNBEREICH_BEGIN"},
    {6046, "IDC_STATIC_MENU_S_DRUCKSIMULATION_NENNBEREICH_END"},
    {6049, "IDC_STATIC_MENU_S_DRUCKSIMULATION_MESSBEREICH_BEGIN"},
    {6052, "IDC_STATIC_MENU_S_DRUCKSIMULATION_MESSBEREICH_END"},
    {6055, "IDC_STATIC_MENU_S_DRUCKSIMULATION_PRESSUREVALUE"},
    {6058, "IDC_STATIC_MENU_S_DRUCKSIMULATION_XYZ_DRUCK_LOC"},
    {4368, "IDC_MENU_S_DRUCKSIMULATIONMTH_DRUCKSIMULATION"},
};
constexpr ButtonRow drucksimulationButtons[] = {{4368}};
constexpr PageDef drucksimulation{
    .word = "menu_s_drucksimulation", .script = 575, .titleId = 571,
    .title = "new page: label needs to be defined",
    .width = 335, .height = 216, .dialog = drucksimulationRows,
    .params = drucksimulationParams, .names = drucksimulationNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_pressure_value}, .buttons = drucksimulationButtons,
    .create = &OwnClass<Simulation>,
};
// Dialog rows, params, names and buttons are those of drucksimulation, and so are the dynamic and
// cyclic ids, pressureValue included. Only .word and the resource numbers are its own. A change to
// the drucksimulation tables therefore changes both pages.
constexpr PageDef temperatursimulation{
    .word = "menu_s_temperatursimulation", .script = 1057, .titleId = 1060,
    .title = "new page: label needs to be defined",
    .width = 335, .height = 216, .dialog = drucksimulationRows, .dialogId = 1059, .bitmapId = 574,
    .params = drucksimulationParams, .names = drucksimulationNames,
    .dynamic = {pressureValue}, .cyclic = {refresh_pressure_value}, .buttons = drucksimulationButtons,
    .create = &OwnClass<Simulation>,
};

constexpr auto simulation_heightRows =
    SimulationRows(65, 256, 35, 6182, 6164, 4369, "mth_simulation_height");
// Built like drucksimulationParams with the ids of the height, but with two differences:
// command_9_Id is added, and the cyclic id is refresh_level_values instead of
// refresh_pressure_value. Entered gets false, so the value to simulate has no icon.
constexpr ParamRow simulation_heightParams[] = {
    Shown(heightLSL, 6165),
    Shown(heightUSL, 6168),
    Shown(lowerRange_value_hoehe, 6171),
    Shown(upperRange_value_hoehe, 6174),
    Shown(heightValue, 6177),
    {command_79_variable_value_Id, 0, "%.3f", {.access = Access::ReadOnly}},
    Entered(xyz_height_loc, 6180, heightValue, false),
    {command_9_Id},
    {refresh_level_values},
};
constexpr ControlName simulation_heightNames[] = {
    {6182, "IDC_STATIC_MENU_S_SIMULATION_HEIGHT_GROUP_TXT"},
    {6164, "IDC_STATIC_MENU_S_SIMULATION_HEIGHT_NENNBEREICH_BEGIN"},
    {6167, "IDC_STATIC_MENU_S_SIMULATION_HEIGHT_NENNBEREICH_END"},
    {6170, "IDC_STATIC_MENU_S_SIMULATION_HEIGHT_MESSBEREICH_BEGIN"},
    {6173, "IDC_STATIC_MENU_S_SIMULATION_HEIGHT_MESSBEREICH_END"},
    {6176, "IDC_STATIC_MENU_S_SIMULATION_HEIGHT_CURRENT_VALUE"},
    {6179, "IDC_STATIC_MENU_S_SIMULATION_HEIGHT_XYZ_HEIGHT_LOC"},
    {4369, "IDC_MENU_S_SIMULATION_HEIGHT_MTH_SIMULATION"},
};
constexpr ButtonRow simulation_heightButtons[] = {{4369}};
// The rows start at 65 instead of 77 because the explanation is given a height of 35 and not 60.
// Page height stays at 216, while the width drops from 335 to 294 along with the narrower text.
constexpr PageDef simulation_height{
    .word = "menu_s_simulation_height", .script = 1004, .titleId = 1000,
    .title = "new page: label needs to be defined",
    .width = 294, .height = 216, .dialog = simulation_heightRows, .bitmapId = 574,
    .params = simulation_heightParams, .names = simulation_heightNames,
    .dynamic = {heightValue}, .cyclic = {refresh_level_values}, .buttons = simulation_heightButtons,
    .create = &OwnClass<Simulation>,
};

constexpr auto simulation_volumeRows =
    SimulationRows(65, 256, 35, 6208, 6190, 4370, "mth_simulation_volume");
// The controls are those of simulation_height plus 26, so heightLSL at 6165 corresponds to
// volumeLSL at 6191 and the input at 6180 to 6206. Both pages use refresh_level_values.
constexpr ParamRow simulation_volumeParams[] = {
    Shown(volumeLSL, 6191),
    Shown(volumeUSL, 6194),
    Shown(lowerRange_value_volumen, 6197),
    Shown(upperRange_value_volumen, 6200),
    Shown(volumeValue, 6203),
    {command_79_variable_value_Id, 0, "%.3f", {.access = Access::ReadOnly}},
    Entered(xyz_volume_loc, 6206, volumeValue, false),
    {command_9_Id},
    {refresh_level_values},
};
constexpr ControlName simulation_volumeNames[] = {
    {6208, "IDC_STATIC_MENU_S_SIMULATION_VOLUME_GROUP_TXT"},
    {6190, "IDC_STATIC_MENU_S_SIMULATION_VOLUME_NENNBEREICH_BEGIN"},
    {6193, "IDC_STATIC_MENU_S_SIMULATION_VOLUME_NENNBEREICH_END"},
    {6196, "IDC_STATIC_MENU_S_SIMULATION_VOLUME_MESSBEREICH_BEGIN"},
    {6199, "IDC_STATIC_MENU_S_SIMULATION_VOLUME_MESSBEREICH_END"},
    {6202, "IDC_STATIC_MENU_S_SIMULATION_VOLUME_CURRENT_VALUE"},
    {6205, "IDC_STATIC_MENU_S_SIMULATION_VOLUME_XYZ_VOLUME_LOC"},
    {4370, "IDC_MENU_S_SIMULATION_VOLUME_MTH_SIMULATION"},
};
constexpr ButtonRow simulation_volumeButtons[] = {{4370}};
constexpr PageDef simulation_volume{
    .word = "menu_s_simulation_volume", .script = 1010, .titleId = 1006,
    .title = "new page: label needs to be defined",
    .width = 294, .height = 216, .dialog = simulation_volumeRows, .bitmapId = 574,
    .params = simulation_volumeParams, .names = simulation_volumeNames,
    .dynamic = {volumeValue}, .cyclic = {refresh_level_values}, .buttons = simulation_volumeButtons,
    .create = &OwnClass<Simulation>,
};

constexpr auto simulation_weightRows =
    SimulationRows(65, 256, 45, 6234, 6216, 4372, "mth_simulation_weight");
// Another 26 above the volume page: 6191 becomes 6217 and 6206 becomes 6232. The explanation is
// given 45 in height instead of 35, which still ends above the first row at 65.
constexpr ParamRow simulation_weightParams[] = {
    Shown(weightLSL, 6217),
    Shown(weightUSL, 6220),
    Shown(lowerRange_value_gewicht, 6223),
    Shown(upperRange_value_gewicht, 6226),
    Shown(weightValue, 6229),
    {command_79_variable_value_Id, 0, "%.3f", {.access = Access::ReadOnly}},
    Entered(xyz_weight_loc, 6232, weightValue, false),
    {command_9_Id},
    {refresh_level_values},
};
constexpr ControlName simulation_weightNames[] = {
    {6234, "IDC_STATIC_MENU_S_SIMULATION_WEIGHT_GROUP_TXT"},
    {6216, "IDC_STATIC_MENU_S_SIMULATION_WEIGHT_NENNBEREICH_BEGIN"},
    {6219, "IDC_STATIC_MENU_S_SIMULATION_WEIGHT_NENNBEREICH_END"},
    {6222, "IDC_STATIC_MENU_S_SIMULATION_WEIGHT_MESSBEREICH_BEGIN"},
    {6225, "IDC_STATIC_MENU_S_SIMULATION_WEIGHT_MESSBEREICH_END"},
    {6228, "IDC_STATIC_MENU_S_SIMULATION_WEIGHT_CURRENT_VALUE"},
    {6231, "IDC_STATIC_MENU_S_SIMULATION_WEIGHT_XYZ_WEIGHT_LOC"},
    {4372, "IDC_MENU_S_SIMULATION_WEIGHT_MTH_SIMULATION"},
};
// The number after the volume button, 4371, belongs to stromsimulation, so the weight button is
// 4372 and breaks the run of 4368, 4369 and 4370.
constexpr ButtonRow simulation_weightButtons[] = {{4372}};
constexpr PageDef simulation_weight{
    .word = "menu_s_simulation_weight", .script = 1016, .titleId = 1012,
    .title = "new page: label needs to be defined",
    .width = 294, .height = 216, .dialog = simulation_weightRows, .bitmapId = 574,
    .params = simulation_weightParams, .names = simulation_weightNames,
    .dynamic = {weightValue}, .cyclic = {refresh_level_values}, .buttons = simulation_weightButtons,
    .create = &OwnClass<Simulation>,
};

// --- Output current
constexpr ControlRow stromsimulationRows[] = {
    ExplanationRow(6062, 240, 35),
    ValueRow(55, 6063, "Current value", 6065, 6067),
    ValueRow(75, 6064, "Simulation value", 6066, 6068),
    CommandRow(95, 4371, "Currrent Simulation run"),
};
// These ids are numbered by column, not by row: labels 6063 and 6064, values 6065 and 6066, units
// 6067 and 6068. Shown and Entered would be wrong here, as Shown(loopCurrent, 6065) would take
// 6066 for the unit, which is the input field. The units are therefore written out.
constexpr ParamRow stromsimulationParams[] = {
    {loopCurrent, 6065, "%.3f", {.access = Access::ReadOnly, .unit = 6067}},
    {xyz_Strom_loc2_Id, 6066, "%.3f", {.access = Access::CommandInput, .unit = 6068}},
    {command_3},
};
constexpr ControlName stromsimulationNames[] = {
    {6062, "IDC_STATIC_MENU_S_STROMSIMULATION_GROUP_TXT"},
    {6063, "IDC_STATIC_MENU_S_STROMSIMULATION_LOOPCURRENT"},
    {6064, "IDC_STATIC_MENU_S_STROMSIMULATION_XYZ_STROM_LOC2"},
    {4371, "IDC_MENU_S_STROMSIMULATIONMTH_STROMSIMULATION"},
};
constexpr ButtonRow stromsimulationButtons[] = {{4371}};
// This page has its own class, CurrentSimulation, where the pages above share Simulation.
// loopCurrent is the only dynamic value; the simulated one is entered by the user and stays out of
// the list.
constexpr PageDef stromsimulation{
    .word = "menu_s_stromsimulation", .script = 585, .titleId = 581,
    .title = "new page: label needs to be defined",
    .width = 282, .height = 127, .dialog = stromsimulationRows,
    .params = stromsimulationParams, .names = stromsimulationNames,
    .dynamic = {loopCurrent}, .cyclic = {command_3},
    .buttons = stromsimulationButtons,
    .create = &OwnClass<CurrentSimulation>,
};

// --- Never shown
constexpr ControlRow method_stromsimulationRows[] = {
    ValueRow(10, 4492, "loopCurrent", 4491, 4493),
    CommandRow(30, 4495, "mth_stromsimulation_starten"),
};
// The same loopCurrent as in stromsimulation, here with label 4492 between value 4491 and unit
// 4493, and with the default access of ParamRow.
constexpr ParamRow method_stromsimulationParams[] = {
    {loopCurrent, 4491, "%.3f", {.unit = 4493}},
};
constexpr ControlName method_stromsimulationNames[] = {
    {4492, "IDC_STATIC_MENU_S_METHOD_STROMSIMULATION_LOOPCURRENT"},
    {4495, "IDC_MENU_S_METHOD_STROMSIMULATIONMTH_STROMSIMULATION_STARTEN"},
};
constexpr PageDef method_stromsimulation{
    .word = "menu_s_method_stromsimulation", .script = 705, .titleId = 701, .title = "Currrent Simulation",
    .width = 322, .height = 160, .dialog = method_stromsimulationRows,
    .params = method_stromsimulationParams, .names = method_stromsimulationNames,
};

// --- Never shown, without content
constexpr PageDef method_drucksimulation{
    .word = "menu_s_method_drucksimulation", .script = 695, .titleId = 691, .title = "Pressure Simulation",
    .width = 280, .height = 160,
};

// clang-format on

}  // namespace pages
