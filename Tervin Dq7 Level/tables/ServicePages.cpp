// Pages that command the device, and its status.

#include "Tervin Dq7 Level/pages/MountingPosition.h"
#include "Tervin Dq7 Level/tables/PageChanges.h"
#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/pages/ManualPage.h"
#include "family/pages/Rows.h"

namespace level::changes {

using namespace pages;
using namespace ids;

// clang-format off

// --- Manual
constexpr Manual manuals[] = {
    {Level.variants, "BA_078_DQ7xxx_TERVIN Dq7 LEVEL.pdf", "BA_078_DQ7xxx_TERVIN Dq7 LEVEL_EN.pdf"},
    {NotLevel.variants, "BA_072_DQ7xxx_Tervin_Dq7.pdf", "BA_072_DQ7xxx_Tervin_Dq7_EN.pdf"},
};
// The array itself is the template argument, so manuals has to stay a constexpr object at
// namespace scope. Its two rows divide the variants: NotLevel also takes in the unknown one, so a
// data set that is not configured yet falls under the second pair of documents.
constexpr PageChanges ident_handbuch{.create = &OwnClass<ManualPageOf<manuals>>};

// --- Mounting position. The mode also takes a value that cannot be chosen, so it is a text.
constexpr ControlRow Device_LageRows[] = {
    ExplanationRow(6008, 252, 42),
    Row({Label(4341, "Lagekorrektur_Modus", 20, 60), ReadOnly(Value(4340, 130, 60))}),
    ValueRow(80, 4345, "pressureValue", 4344, 4346),
    CommandRow(104, 4348, "mth_CorrectLage"),
};
// The control numbers have to match those of the rows above: 4340 for the mode, 4344 for the
// pressure with its unit in 4346. refresh_measured_values is listed without a control.
constexpr ParamRow Device_LageParams[] = {
    {Lagekorrektur_Modus, 4340, "", {.access = Access::ReadOnly}},
    {pressureValue, 4344, "%.3f", {.access = Access::ReadOnly, .unit = 4346}},
    {refresh_measured_values},
};
constexpr PageChanges Device_Lage{
    .dialog = Device_LageRows, .params = Device_LageParams, .create = &OwnClass<MountingPosition>};

// --- Status bits as they are now. Each list is as high as its bits need.
constexpr ControlRow geraetezustandRows[] = {
    ValueRow(10, 6091, "descriptor_ID", 6090),
    Row({Frame(6151, "Diagnosis", 4, 28, 294, 392)}),
    StatusRow(42, 6094, "device_specific_status_6", 6093, 46),
    StatusRow(111, 6097, "device_specific_status_0", 6096, 20),
    StatusRow(153, 6100, "device_specific_status_1", 6099, 62),
    StatusRow(238, 6103, "device_specific_status_8", 6102, 70),
    If(Level, StatusRow(330, 6122, "device_specific_status_8", 6123, 20)),
    If(WithAtc, StatusRow(367, 6124, "device_specific_status_8", 6125, 20)),
    CommandRow(428, 6105, "mth_geraetezustand_quitieren", 262),
};
// Three rows of the dialog carry the label device_specific_status_8, so go by the control: 6102 is
// standardized_status_0, while 6123 and 6125 are the two conditional lists. The rows here have no
// condition, though the dialog has 6123 only for Level and 6125 only WithAtc.
constexpr ParamRow geraetezustandParams[] = {
    {descriptor_ID, 6090, "%s", {.access = Access::ReadOnly}},
    {extended_fld_device_status, 6093},
    {device_specific_status_0, 6096},
    {device_specific_status_1, 6099},
    {standardized_status_0, 6102},
    {device_specific_status2_2_3_4_Id, 6123},
    {device_specific_status2_2_6_7_Id, 6125},
    {command_48},
};
// The six status parameters are dynamic; descriptor_ID and command_48 are not.
constexpr PageChanges geraetezustand{
    .dialog = geraetezustandRows, .params = geraetezustandParams,
    .dynamic = {extended_fld_device_status, device_specific_status_0, device_specific_status_1,
                standardized_status_0, device_specific_status2_2_3_4_Id, device_specific_status2_2_6_7_Id},
};

// --- Status bits that the device remembers
constexpr ControlRow fehlerspeicherRows[] = {
    ValueRow(10, 6107, "Fehler_zeit", 6106, 6108),
    Row({Frame(6152, "Diagnosis", 4, 28, 298, 344)}),
    StatusRow(42, 6110, "device_specific_status2_11", 6109, 46),
    StatusRow(110, 6113, "device_specific_status2_5", 6112, 20),
    StatusRow(152, 6116, "device_specific_status2_6", 6115, 62),
    StatusRow(236, 6119, "device_specific_status2_13", 6118, 70),
    If(WithAtc, StatusRow(329, 6117, "device_specific_status2_2", 6114, 20)),
    CommandRow(380, 6121, "mth_fehlerspeicher_loeschen", 262),
};
// Control 6114 belongs to device_specific_status2_767, although its label reads
// device_specific_status2_2, and the dialog has it only WithAtc.
constexpr ParamRow fehlerspeicherParams[] = {
    {Fehler_zeit, 6106, "%d", {.access = Access::ReadOnly, .unit = 6108}},
    {device_specific_status2_11, 6109, "", {.access = Access::ReadOnly}},
    {device_specific_status2_5, 6112, "", {.access = Access::ReadOnly}},
    {device_specific_status2_6, 6115, "", {.access = Access::ReadOnly}},
    {device_specific_status2_13, 6118, "", {.access = Access::ReadOnly}},
    {device_specific_status2_767, 6114, "", {.access = Access::ReadOnly}},
    {command_148},
};
// Unlike descriptor_ID on the page before, Fehler_zeit is dynamic too, so command_148 alone is
// left out.
constexpr PageChanges fehlerspeicher{
    .dialog = fehlerspeicherRows, .params = fehlerspeicherParams,
    .dynamic = {Fehler_zeit, device_specific_status2_11, device_specific_status2_13,
                device_specific_status2_5,
                device_specific_status2_6, device_specific_status2_767},
};

// --- A simulated pressure; the entered one has no status icon
constexpr ParamRow Shown(DWORD id, int control) {
    // The unit has to sit on the control right after the value: Shown(pressureLSL, 6044) puts the
    // value on 6044 and its unit on 6045. A value whose unit lies elsewhere needs a row written
    // out.
    return {id, control, "%.3f", {.access = Access::ReadOnly, .unit = control + 1}};
}
// command_79_variable_value_Id has control 0, so it is part of the page without a place in the
// dialog. xyz_druck_loc is written out rather than built with Shown because it is input for a
// command and takes its unit from pressureValue.
constexpr ParamRow drucksimulationParams[] = {
    Shown(pressureLSL, 6044),
    Shown(pressureUSL, 6047),
    Shown(lowerRange_value_press, 6050),
    Shown(upperRange_value_press, 6053),
    Shown(pressureValue, 6056),
    {command_79_variable_value_Id, 0, "%.3f", {.access = Access::ReadOnly}},
    {xyz_druck_loc, 6059, "%.3f",
     {.access = Access::CommandInput, .unit = 6060, .unitOf = pressureValue, .noIcon = true}},
    {refresh_measured_values},
};
constexpr PageChanges drucksimulation{.params = drucksimulationParams};

// clang-format on

}  // namespace level::changes
