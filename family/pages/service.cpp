// Status of the device, restarts, operating hours and maintenance.

#include "family/pages/MaintenanceTimer.h"
#include "family/pages/Pages.h"
#include "family/pages/Rows.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Status bits as they are now
constexpr ControlRow geraetezustandRows[] = {
    ValueRow(10, 6091, "descriptor_ID", 6090),
    Row({Frame(6151, "Diagnosis", 4, 28, 294, 392)}),
    StatusRow(42, 6094, "device_specific_status_6", 6093, 78),
    StatusRow(136, 6097, "device_specific_status_0", 6096, 78),
    StatusRow(230, 6100, "device_specific_status_1", 6099, 78),
    StatusRow(324, 6103, "device_specific_status_8", 6102, 78),
    CommandRow(428, 6105, "mth_geraetezustand_quitieren", 262),
};
// Captions and ids don't always agree: the row captioned device_specific_status_6 belongs to
// extended_fld_device_status through control 6093, and the one captioned device_specific_status_8
// to standardized_status_0 through 6102. Go by the control id, not by the caption. command_48 has
// no control; it is the id that .cyclic of the page names.
constexpr ParamRow geraetezustandParams[] = {
    {descriptor_ID, 6090, "%s", {.access = Access::ReadOnly}},
    {extended_fld_device_status, 6093},
    {device_specific_status_0, 6096},
    {device_specific_status_1, 6099},
    {standardized_status_0, 6102},
    {command_48},
};
// Labels, the frame 6151 and the button 6105 are named here, the status fields themselves are not.
// As the list holds more labels than the dialog places, check the rows before reusing an id.
constexpr ControlName geraetezustandNames[] = {
    {6091, "IDC_STATIC_MENU_S_GERAETEZUSTAND_DESCRIPTOR_ID"},
    {6151, "IDC_Frame_Geraetezustand_Diagnosis"},
    {6094, "IDC_STATIC_MENU_S_GERAETEZUSTAND_DEVICE_SPECIFIC_STATUS_6"},
    {6097, "IDC_STATIC_MENU_S_GERAETEZUSTAND_DEVICE_SPECIFIC_STATUS_0"},
    {6100, "IDC_STATIC_MENU_S_GERAETEZUSTAND_DEVICE_SPECIFIC_STATUS_1"},
    {6103, "IDC_STATIC_MENU_S_GERAETEZUSTAND_DEVICE_SPECIFIC_STATUS_8"},
    {6122, "IDC_STATIC_MENU_S_GERAETEZUSTAND_DEVICE_SPECIFIC_STATUS_234"},
    {6124, "IDC_STATIC_MENU_S_GERAETEZUSTAND_DEVICE_SPECIFIC_STATUS_267"},
    {6105, "IDC_MENU_S_GERAETEZUSTANDMTH_GERAETEZUSTAND_QUITIEREN"},
};
// The id has to equal that of the CommandRow, which is what joins the button in the dialog to the
// method named beside it.
constexpr ButtonRow geraetezustandButtons[] = {{6105, "mth_geraetezustand_quitieren"}};
// Each id in .dynamic and .cyclic also stands in the params, so removing a param means removing it
// here as well. descriptor_ID is a param but is left out of .dynamic. The status rows start 94
// apart and are given 78, which leaves 16 between them: 42, 136, 230, 324. Making them taller
// means moving the rows that follow, the frame, the button at 428 and the page height of 450 along
// with them.
constexpr PageDef geraetezustand{
    .word = "menu_s_geraetezustand", .script = 809, .titleId = 811, .title = "Current device status",
    .width = 302, .height = 450, .dialog = geraetezustandRows, .bitmapId = 694,
    .params = geraetezustandParams, .names = geraetezustandNames,
    .dynamic = {extended_fld_device_status, device_specific_status_0, device_specific_status_1,
                standardized_status_0},
    .cyclic = {command_48},
    .buttons = geraetezustandButtons,
};

// --- Status bits that the device remembers
constexpr ControlRow fehlerspeicherRows[] = {
    ValueRow(10, 6107, "Fehler_zeit", 6106, 6108),
    Row({Frame(6152, "Diagnosis", 4, 28, 298, 344)}),
    StatusRow(42, 6110, "device_specific_status2_11", 6109, 66),
    StatusRow(124, 6113, "device_specific_status2_5", 6112, 66),
    StatusRow(206, 6116, "device_specific_status2_6", 6115, 66),
    StatusRow(288, 6119, "device_specific_status2_13", 6118, 66),
    CommandRow(380, 6121, "mth_fehlerspeicher_loeschen", 262),
};
// Every entry with a control is marked read-only, the status fields included, whereas
// geraetezustandParams marks only descriptor_ID. Fehler_zeit is a whole number with its unit in
// 6108. command_148 again has no control and serves .cyclic.
constexpr ParamRow fehlerspeicherParams[] = {
    {Fehler_zeit, 6106, "%d", {.access = Access::ReadOnly, .unit = 6108}},
    {device_specific_status2_11, 6109, "", {.access = Access::ReadOnly}},
    {device_specific_status2_5, 6112, "", {.access = Access::ReadOnly}},
    {device_specific_status2_6, 6115, "", {.access = Access::ReadOnly}},
    {device_specific_status2_13, 6118, "", {.access = Access::ReadOnly}},
    {command_148},
};
constexpr ControlName fehlerspeicherNames[] = {
    {6107, "IDC_STATIC_MENU_S_FEHLERSPEICHER_FEHLER_ZEIT"},
    {6152, "IDC_Frame_Fehlerspeicher_Diagnosis"},
    {6110, "IDC_STATIC_MENU_S_FEHLERSPEICHER_DEVICE_SPECIFIC_STATUS2_11"},
    {6113, "IDC_STATIC_MENU_S_FEHLERSPEICHER_DEVICE_SPECIFIC_STATUS2_5"},
    {6116, "IDC_STATIC_MENU_S_FEHLERSPEICHER_DEVICE_SPECIFIC_STATUS2_6"},
    {6119, "IDC_STATIC_MENU_S_FEHLERSPEICHER_DEVICE_SPECIFIC_STATUS2_13"},
    {6117, "IDC_STATIC_MENU_S_FEHLERSPEICHER_DEVICE_SPECIFIC_STATUS2_2"},
    {6121, "IDC_MENU_S_FEHLERSPEICHERMTH_FEHLERSPEICHER_LOESCHEN"},
};
// The same id and method name stand in the CommandRow at 380, and the id once more in the names,
// so a change touches three tables.
constexpr ButtonRow fehlerspeicherButtons[] = {{6121, "mth_fehlerspeicher_loeschen"}};
// Here Fehler_zeit is dynamic along with the four status fields. The order in .dynamic differs
// from that of the params, with device_specific_status2_13 second instead of last. The rows follow
// the same scheme as in geraetezustand, but with 66 instead of 78 each: 66 plus a gap of 16 gives
// the step of 82 from 42 to 124, 206 and 288.
constexpr PageDef fehlerspeicher{
    .word = "menu_s_fehlerspeicher", .script = 803, .titleId = 805, .title = "Error memory",
    .width = 306, .height = 403, .dialog = fehlerspeicherRows, .bitmapId = 704,
    .params = fehlerspeicherParams, .names = fehlerspeicherNames,
    .dynamic = {Fehler_zeit, device_specific_status2_11, device_specific_status2_13, device_specific_status2_5,
                device_specific_status2_6},
    .cyclic = {command_148},
    .buttons = fehlerspeicherButtons,
};

// --- Identity and status, never shown
constexpr ControlRow diagnosisRows[] = {
    ValueRow(10, 4440, "tag", 4439),
    ChoiceRow(30, 4444, "manufacturer_id", 4443),
    ChoiceRow(50, 4448, "device_type", 4447),
    Row({Label(4452, "device_specific_status_0", 20, 70), List(4451, 130, 70, 100, 50)}),
    Row({Label(4456, "extended_fld_device_status", 20, 126), List(4455, 130, 126, 100, 50)}),
    ChoiceRow(182, 4460, "operatingMode", 4459),
};
// Two ids are shared with geraetezustand, device_specific_status_0 and extended_fld_device_status,
// but under controls of this page: 4451 and 4455, both built with List. These two take more room
// than a plain row, so the rows go from 70 to 126 and then 182 instead of in steps of 20.
constexpr ParamRow diagnosisParams[] = {
    {tag, 4439, "%s"},
    {manufacturer_id, 4443},
    {device_type, 4447},
    {device_specific_status_0, 4451},
    {extended_fld_device_status, 4455},
    {operatingMode, 4459},
};
constexpr ControlName diagnosisNames[] = {
    {4440, "IDC_STATIC_MENU_S_DIAGNOSIS_TAG"},
    {4444, "IDC_STATIC_MENU_S_DIAGNOSIS_MANUFACTURER_ID"},
    {4448, "IDC_STATIC_MENU_S_DIAGNOSIS_DEVICE_TYPE"},
    {4452, "IDC_STATIC_MENU_S_DIAGNOSIS_DEVICE_SPECIFIC_STATUS_0"},
    {4456, "IDC_STATIC_MENU_S_DIAGNOSIS_EXTENDED_FLD_DEVICE_STATUS"},
    {4460, "IDC_STATIC_MENU_S_DIAGNOSIS_OPERATINGMODE"},
};
constexpr PageDef diagnosis{
    .word = "menu_s_diagnosis", .script = 655, .titleId = 651, .title = "Device status",
    .width = 322, .height = 230, .dialog = diagnosisRows,
    .params = diagnosisParams, .names = diagnosisNames,
};

// --- Restarts and resets
constexpr ControlRow device_resetRows[] = {
    Row({Label(4359, "device_status", 20, 10), Display(kStatusDisplay, 4358, 20, 24, 247, 140)}),
    CommandRow(174, 4363, "mth_warmstart", 247),
    CommandRow(194, 4364, "mth_werkdatenreset", 247),
    CommandRow(214, 4365, "mth_configuration_flag_reset", 247),
};
// device_status fills the large display area 4358, which is built with Display and kStatusDisplay
// instead of one of the row helpers. command_3 has no control and is there for .cyclic.
constexpr ParamRow device_resetParams[] = {
    {device_status, 4358},
    {command_3},
};
// Only the label and the buttons have names, not the display 4358. A name does not make a button:
// that takes a CommandRow and an entry in device_resetButtons.
constexpr ControlName device_resetNames[] = {
    {4359, "IDC_STATIC_MENU_S_DEVICE_RESET_DEVICE_STATUS"},
    {4362, "IDC_MENU_S_DEVICE_RESETMTH_SELBSTTEST"},
    {4363, "IDC_MENU_S_DEVICE_RESETMTH_WARMSTART"},
    {4364, "IDC_MENU_S_DEVICE_RESETMTH_WERKDATENRESET"},
    {4365, "IDC_MENU_S_DEVICE_RESETMTH_CONFIGURATION_FLAG_RESET"},
};
// The three entries run in the order of the command rows and repeat their ids and method names.
// Swapping two ids here would put a method behind the wrong caption, for example a factory reset
// behind the warm start.
constexpr ButtonRow device_resetButtons[] = {
    {4363, "mth_warmstart"},
    {4364, "mth_werkdatenreset"},
    {4365, "mth_configuration_flag_reset"},
};
constexpr PageDef device_reset{
    .word = "menu_s_device_reset", .script = 565, .titleId = 561, .title = "Device check / reboot",
    .width = 287, .height = 255, .dialog = device_resetRows,
    .params = device_resetParams, .names = device_resetNames,
    .dynamic = {device_status}, .cyclic = {command_3},
    .buttons = device_resetButtons,
};

// --- Let the device show itself
constexpr ControlRow SquawkRows[] = {CommandRow(10, 4377, "mth_Squawk")};
constexpr ControlName SquawkNames[] = {
    {4377, "IDC_MENU_S_SQUAWKMTH_SQUAWK"},
};
constexpr ButtonRow SquawkButtons[] = {{4377, "mth_Squawk"}};
// The page consists of one button and shows no value, so .params is left out together with
// .dynamic and .cyclic.
constexpr PageDef Squawk{
    .word = "menu_s_Squawk", .script = 605, .titleId = 601, .title = "new page: label needs to be defined",
    .width = 280, .height = 160, .dialog = SquawkRows,
    .names = SquawkNames,
    .buttons = SquawkButtons,
};

// --- Operating hours
constexpr ControlRow ident_betriebsstundeRows[] = {
    Row({Label(4152, "betriebsstunden", 20, 10), Value(4151, 130, 10), Label(4153, "Hours", 242, 10, 40)}),
};
// No unit control is given because the unit is fixed: the row places the label 4153 with the text
// Hours beside the value. Elsewhere the unit has a control of its own that is passed as .unit.
constexpr ParamRow ident_betriebsstundeParams[] = {
    {betriebsstunden, 4151, "%d"},
};
// 4153 is listed although it stands for a unit, since in this dialog it is an ordinary label.
// ident_wartungNames, in contrast, leaves out its unit controls 4163 and 4167.
constexpr ControlName ident_betriebsstundeNames[] = {
    {4152, "IDC_STATIC_MENU_S_IDENT_BETRIEBSSTUNDE_BETRIEBSSTUNDEN"},
    {4153, "IDC_STATIC_UNIT_MENU_S_IDENT_BETRIEBSSTUNDE_BETRIEBSSTUNDEN"},
};
constexpr PageDef ident_betriebsstunde{
    .word = "menu_s_ident_betriebsstunde", .script = 375, .titleId = 371,
    .title = "Operation hours counter",
    .width = 322, .height = 160, .dialog = ident_betriebsstundeRows,
    .params = ident_betriebsstundeParams, .names = ident_betriebsstundeNames,
};

// --- Maintenance timer
constexpr ControlRow ident_wartungRows[] = {
    ValueRow(10, 4158, "Timer_aktiv", 4157),
    ValueRow(30, 4162, "wartungsintervall", 4161, 4163),
    ValueRow(50, 4166, "restzeit", 4165, 4167),
};
// The page only displays the timer, so the interval is read-only here, while wartungstimerParams
// takes the same wartungsintervall as input. Timer_aktiv has no unit, which matches its ValueRow
// with one argument fewer.
constexpr ParamRow ident_wartungParams[] = {
    {Timer_aktiv, 4157, "", {.access = Access::ReadOnly}},
    {wartungsintervall, 4161, "%d", {.access = Access::ReadOnly, .unit = 4163}},
    {restzeit, 4165, "%d", {.access = Access::ReadOnly, .unit = 4167}},
};
constexpr ControlName ident_wartungNames[] = {
    {4158, "IDC_STATIC_MENU_S_IDENT_WARTUNG_TIMER_AKTIV"},
    {4162, "IDC_STATIC_MENU_S_IDENT_WARTUNG_WARTUNGSINTERVALL"},
    {4166, "IDC_STATIC_MENU_S_IDENT_WARTUNG_RESTZEIT"},
};
constexpr PageDef ident_wartung{
    .word = "menu_s_ident_wartung", .script = 385, .titleId = 381, .title = "Maint. timer",
    .width = 322, .height = 160, .dialog = ident_wartungRows,
    .params = ident_wartungParams, .names = ident_wartungNames,
};

// --- Start and stop of the maintenance timer
constexpr ControlRow wartungstimerRows[] = {
    ExplanationRow(6069, 260, 50),
    ValueRow(70, 6071, "Status", 6072),
    ValueRow(90, 6074, "Maint. interval", 6075, 6076),
    ValueRow(110, 6077, "Remaining time", 6070, 6078),
    CommandRow(134, 6079, "mth_wartungstimer_starten"),
    CommandRow(154, 6080, "mth_wartungstimer_deaktivieren"),
};
// wartungsintervall is CommandInput: of the three values it is the one entered for a command, and
// the other two are read-only. The ids don't run in step with the rows, as the remaining time has
// label 6077, value 6070 and unit 6078, so don't derive one from another.
constexpr ParamRow wartungstimerParams[] = {
    {Timer_aktiv, 6072, "", {.access = Access::ReadOnly}},
    {wartungsintervall, 6075, "%d", {.access = Access::CommandInput, .unit = 6076}},
    {restzeit, 6070, "%d", {.access = Access::ReadOnly, .unit = 6078}},
};
constexpr ControlName wartungstimerNames[] = {
    {6069, "IDC_STATIC_MENU_S_WARTUNGSTIMER_GROUP_TXT"},
    {6071, "IDC_STATIC_MENU_S_WARTUNGSTIMER_TIMER_AKTIV"},
    {6074, "IDC_STATIC_MENU_S_WARTUNGSTIMER_WARTUNGSINTERVALL"},
    {6077, "IDC_STATIC_MENU_S_WARTUNGSTIMER_RESTZEIT"},
    {6079, "IDC_MENU_S_WARTUNGSTIMER_MTH_WARTUNGSTIMER_STARTEN"},
    {6080, "IDC_MENU_S_WARTUNGSTIMER_MTH_WARTUNGSTIMER_DEAKTIVIEREN"},
};
// The entries hold only the control ids. Buttons in these tables carry a method name on pages
// without a class of their own, such as device_reset; pages that set .create, like this one, leave
// the name out.
constexpr ButtonRow wartungstimerButtons[] = {{6079}, {6080}};
// .create supplies MaintenanceTimer as the class of the page, so the two buttons have to be read
// together with that class. A new button needs a CommandRow, a name and an entry in
// wartungstimerButtons.
constexpr PageDef wartungstimer{
    .word = "menu_s_wartungstimer", .script = 595, .titleId = 591,
    .title = "new page: label needs to be defined",
    .width = 309, .height = 184, .dialog = wartungstimerRows,
    .params = wartungstimerParams, .names = wartungstimerNames,
    .buttons = wartungstimerButtons,
    .create = &OwnClass<MaintenanceTimer>,
};

// --- Start of the maintenance timer, never shown
constexpr ControlRow method_wartungstimerRows[] = {
    ValueRow(10, 4499, "wartungsintervall", 4498, 4500),
    ValueRow(30, 4503, "restzeit", 4502, 4504),
    CommandRow(50, 4506, "mth_wartungstimer_starten"),
};
// These are the values of wartungstimer under other control ids, and without an access given, so
// the default of ParamRow applies. Value, label and unit follow each other: 4498, 4499, 4500.
constexpr ParamRow method_wartungstimerParams[] = {
    {wartungsintervall, 4498, "%d", {.unit = 4500}},
    {restzeit, 4502, "%d", {.unit = 4504}},
};
constexpr ControlName method_wartungstimerNames[] = {
    {4499, "IDC_STATIC_MENU_S_METHOD_WARTUNGSTIMER_WARTUNGSINTERVALL"},
    {4503, "IDC_STATIC_MENU_S_METHOD_WARTUNGSTIMER_RESTZEIT"},
    {4506, "IDC_MENU_S_METHOD_WARTUNGSTIMERMTH_WARTUNGSTIMER_STARTEN"},
};
constexpr PageDef method_wartungstimer{
    .word = "menu_s_method_wartungstimer", .script = 715, .titleId = 711, .title = "Maintenance timer reset",
    .width = 322, .height = 160, .dialog = method_wartungstimerRows,
    .params = method_wartungstimerParams, .names = method_wartungstimerNames,
};

// clang-format on

}  // namespace pages
