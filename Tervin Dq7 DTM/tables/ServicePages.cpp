// Pages that command the device, and its status.

#include "Tervin Dq7 DTM/tables/PageChanges.h"
#include "family/pages/Rows.h"

namespace dq7::changes {

using namespace pages;
using namespace ids;

// clang-format off

// --- Mounting position. The mode also takes a value that cannot be chosen, so it is a text.
constexpr ControlRow Device_LageRows[] = {
    ExplanationRow(6008, 252, 42),
    Row({Label(4341, "Lagekorrektur_Modus", 20, 60), ReadOnly(Value(4340, 130, 60))}),
    ValueRow(80, 4345, "pressureValue", 4344, 4346),
    ValueRow(100, 4351, "Lagekorrektur_Wert", 4349, 4350),
    CommandRow(124, 4348, "mth_CorrectLage"),
};
constexpr ParamRow Device_LageParams[] = {
    {Lagekorrektur_Modus, 4340, "", {.access = Access::ReadOnly}},
    {pressureValue, 4344, "%.3f", {.access = Access::ReadOnly, .unit = 4346}},
    {Lagekorrektur_Wert, 4349, "%.3f", {.access = Access::ReadOnly, .unit = 4350}},
    {command_3},
};
constexpr ControlName Device_LageNames[] = {
    {4351, "IDC_STATIC_MENU_S_DEVICE_LAGE_LAGEKORREKTUR_WERT"},
};
constexpr PageChanges Device_Lage{
    .dialog = Device_LageRows, .params = Device_LageParams, .names = Device_LageNames};

// --- Status bits as they are now. Each list is as high as its bits need.
constexpr ControlRow geraetezustandRows[] = {
    ValueRow(10, 6091, "descriptor_ID", 6090),
    Row({Frame(6151, "Diagnosis", 4, 28, 294, 300)}),
    StatusRow(42, 6094, "device_specific_status_6", 6093, 46),
    StatusRow(110, 6097, "device_specific_status_0", 6096, 20),
    StatusRow(152, 6100, "device_specific_status_1", 6099, 62),
    StatusRow(236, 6103, "device_specific_status_8", 6102, 70),
    CommandRow(336, 6105, "mth_geraetezustand_quitieren", 262),
};
constexpr ParamRow geraetezustandParams[] = {
    {descriptor_ID, 6090, "%s", {.access = Access::ReadOnly}},
    {device_specific_status_6, 6093},
    {device_specific_status_0, 6096},
    {device_specific_status_1, 6099},
    {device_specific_status_8, 6102},
    {command_48},
};
constexpr PageChanges geraetezustand{
    .height = 358, .dialog = geraetezustandRows, .params = geraetezustandParams,
    .dynamic = {device_specific_status_6, device_specific_status_0, device_specific_status_1,
                device_specific_status_8},
};

// --- Status bits that the device remembers
constexpr ControlRow fehlerspeicherRows[] = {
    ValueRow(10, 6107, "Fehler_zeit", 6106, 6108),
    Row({Frame(6152, "Diagnosis", 4, 28, 294, 300)}),
    StatusRow(42, 6110, "device_specific_status2_11", 6109, 46),
    StatusRow(110, 6113, "device_specific_status2_5", 6112, 20),
    StatusRow(152, 6116, "device_specific_status2_6", 6115, 62),
    StatusRow(236, 6119, "device_specific_status2_13", 6118, 70),
    CommandRow(336, 6121, "mth_fehlerspeicher_loeschen", 262),
};
constexpr PageChanges fehlerspeicher{.height = 358, .dialog = fehlerspeicherRows};

// clang-format on

}  // namespace dq7::changes
