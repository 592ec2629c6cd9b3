// The electronic modules and the display on the device.

#include "family/pages/Pages.h"
#include "family/pages/Rows.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Decimals
constexpr ControlRow ident_anzeigeoberflaecheRows[] = {
    ValueRow(10, 4302, "process_decimal_point", 4301),
    ValueRow(30, 4308, "temperature_decimal_point", 4314),
};
// The control column repeats the last argument of the matching ValueRow and has to change with it.
// It can't be worked out from the label: 4301 lies one below its label 4302, while 4314 lies six
// above its label 4308.
constexpr ParamRow ident_anzeigeoberflaecheParams[] = {
    {process_decimal_point, 4301, "%d"},
    {temperature_decimal_point, 4314, "%d"},
};
// The ids are those of label controls, so 4302 and 4308 appear here but the value controls 4301
// and 4314 do not. The list is wider than the dialog, so take the controls on the page from the
// rows.
constexpr ControlName ident_anzeigeoberflaecheNames[] = {
    {4303, "IDC_STATIC_MENU_S_IDENT_ANZEIGEOBERFLAECHE_HEIGHT_DECIMAL_POINT"},
    {4304, "IDC_STATIC_MENU_S_IDENT_ANZEIGEOBERFLAECHE_VOLUME_DECIMAL_POINT"},
    {4305, "IDC_STATIC_MENU_S_IDENT_ANZEIGEOBERFLAECHE_WEIGHT_DECIMAL_POINT"},
    {4306, "IDC_STATIC_MENU_S_IDENT_ANZEIGEOBERFLAECHE_DENSITY_DECIMAL_POINT"},
    {4302, "IDC_STATIC_MENU_S_IDENT_ANZEIGEOBERFLAECHE_PROCESS_DECIMAL_POINT"},
    {4307, "IDC_STATIC_MENU_S_IDENT_ANZEIGEOBERFLAECHE_STATICPRESSURE_DECIMAL_POINT"},
    {4308, "IDC_STATIC_MENU_S_IDENT_ANZEIGEOBERFLAECHE_TEMPERATURE_DECIMAL_POINT"},
};
// The designators have to keep the order in which PageDef declares its members, as C++20 requires,
// and members left out take their defaults. Rows, params and names are separate tables joined only
// by control ids, so a renumbered control has to be followed through each of them.
constexpr PageDef ident_anzeigeoberflaeche{
    .word = "menu_s_ident_anzeigeoberflaeche", .script = 465, .titleId = 461,
    .title = "Display- and userinterface",
    .width = 322, .height = 156, .dialog = ident_anzeigeoberflaecheRows,
    .params = ident_anzeigeoberflaecheParams, .names = ident_anzeigeoberflaecheNames,
};

// --- The display on the device
constexpr ControlRow ident_anzeigemodulRows[] = {
    Row({Label(4198, "varLCD_present", 20, 10), Value(4197, 167, 10)}),
    Row({Label(4202, "varLCD_Language", 20, 30), Choice(4201, 167, 30)}),
    Row({Label(4206, "varLCD_Lighting", 20, 50), Choice(4205, 167, 50)}),
    Row({Label(4210, "varLCD_configuration", 20, 70, 127), Choice(4209, 167, 70)}),
};
// varLCD_present is the one read-only entry, and its row is built with Value where the other three
// use Choice. Each entry also names its label control, which is the value id plus one, for example
// 4197 and 4198.
constexpr ParamRow ident_anzeigemodulParams[] = {
    {varLCD_present, 4197, "", {.access = Access::ReadOnly, .label = 4198}},
    {varLCD_Language, 4201, "", {.label = 4202}},
    {varLCD_Lighting, 4205, "", {.label = 4206}},
    {varLCD_configuration, 4209, "", {.label = 4210}},
};
constexpr ControlName ident_anzeigemodulNames[] = {
    {4198, "IDC_STATIC_MENU_S_IDENT_ANZEIGEMODUL_VARLCD_PRESENT"},
    {4202, "IDC_STATIC_MENU_S_IDENT_ANZEIGEMODUL_VARLCD_LANGUAGE"},
    {4206, "IDC_STATIC_MENU_S_IDENT_ANZEIGEMODUL_VARLCD_LIGHTING"},
    {4210, "IDC_STATIC_MENU_S_IDENT_ANZEIGEMODUL_VARLCD_CONFIGURATION"},
};
constexpr PageDef ident_anzeigemodul{
    .word = "menu_s_ident_anzeigemodul", .script = 405, .titleId = 401, .title = "Display modul",
    .width = 322, .height = 109, .dialog = ident_anzeigemodulRows,
    .params = ident_anzeigemodulParams, .names = ident_anzeigemodulNames,
};

// --- Its units
constexpr ControlRow ident_anzeigeeinheitenRows[] = {
    ChoiceRow(10, 4663, "varLCD_pressunit", 4662),
    ChoiceRow(30, 4667, "varLCD_tempunit", 4666),
};
// Only the id and the control are given, so format and options keep the defaults of ParamRow, and
// no label is tied to the entry as it is in ident_anzeigemodulParams.
constexpr ParamRow ident_anzeigeeinheitenParams[] = {
    {varLCD_pressunit, 4662},
    {varLCD_tempunit, 4666},
};
constexpr ControlName ident_anzeigeeinheitenNames[] = {
    {4655, "IDC_STATIC_MENU_S_IDENT_ANZEIGEEINHEITEN_VARLCD_HEIGHTUNIT"},
    {4657, "IDC_STATIC_MENU_S_IDENT_ANZEIGEEINHEITEN_VARLCD_VOLUMEUNIT"},
    {4659, "IDC_STATIC_MENU_S_IDENT_ANZEIGEEINHEITEN_VARLCD_WEIGHTUNIT"},
    {4661, "IDC_STATIC_MENU_S_IDENT_ANZEIGEEINHEITEN_VARLCD_DENSITYUNIT"},
    {4663, "IDC_STATIC_MENU_S_IDENT_ANZEIGEEINHEITEN_VARLCD_PRESSUNIT"},
    {4665, "IDC_STATIC_MENU_S_IDENT_ANZEIGEEINHEITEN_VARLCD_STATICPRESSUREUNIT"},
    {4667, "IDC_STATIC_MENU_S_IDENT_ANZEIGEEINHEITEN_VARLCD_TEMPUNIT"},
};
// The bitmap is given outright: 404 lies between 401 and 405, the title and script numbers of
// ident_anzeigemodul, and not in this page's own range of 717 to 721. The title text is the same
// too, so tell the two pages apart by .word.
constexpr PageDef ident_anzeigeeinheiten{
    .word = "menu_s_ident_anzeigeeinheiten", .script = 721, .titleId = 717, .title = "Display modul",
    .width = 322, .height = 164, .dialog = ident_anzeigeeinheitenRows, .bitmapId = 404,
    .params = ident_anzeigeeinheitenParams, .names = ident_anzeigeeinheitenNames,
};

// --- Its layout
constexpr ControlRow ident_darstellungRows[] = {
    ChoiceRow(10, 4228, "Anzeigemodus", 4227),
    ChoiceRow(30, 4232, "Hauptwert", 4231),
    ChoiceRow(50, 4222, "varLCD_decimal_point", 4221),
    ChoiceRow(70, 4236, "Anzeige_S1", 4235, 150),
    ChoiceRow(90, 4240, "Anzeige_S2", 4239, 150),
    ChoiceRow(110, 4244, "Anzeige_S3", 4243, 150),
};
// Entries follow the order of the rows, not of the ids: varLCD_decimal_point has the lowest
// control, 4221, but stands third in both tables.
constexpr ParamRow ident_darstellungParams[] = {
    {Anzeigemodus, 4227},
    {Hauptwert, 4231},
    {varLCD_decimal_point, 4221},
    {Anzeige_S1, 4235},
    {Anzeige_S2, 4239},
    {Anzeige_S3, 4243},
};
// Rows and params end at Anzeige_S3, although 4248 names a label for Anzeige_S4. A name alone is
// not enough for a further line; it takes a row and a param with matching controls as well.
constexpr ControlName ident_darstellungNames[] = {
    {4228, "IDC_STATIC_MENU_S_IDENT_DARSTELLUNG_ANZEIGEMODUS"},
    {4232, "IDC_STATIC_MENU_S_IDENT_DARSTELLUNG_HAUPTWERT"},
    {4222, "IDC_STATIC_MENU_S_IDENT_DARSTELLUNG_VARLCD_DECIMAL_POINT"},
    {4236, "IDC_STATIC_MENU_S_IDENT_DARSTELLUNG_ANZEIGE_S1"},
    {4240, "IDC_STATIC_MENU_S_IDENT_DARSTELLUNG_ANZEIGE_S2"},
    {4244, "IDC_STATIC_MENU_S_IDENT_DARSTELLUNG_ANZEIGE_S3"},
    {4248, "IDC_STATIC_MENU_S_IDENT_DARSTELLUNG_ANZEIGE_S4"},
};
constexpr PageDef ident_darstellung{
    .word = "menu_s_ident_darstellung", .script = 415, .titleId = 411, .title = "Representation",
    .width = 322, .height = 166, .dialog = ident_darstellungRows,
    .params = ident_darstellungParams, .names = ident_darstellungNames,
};

// --- Display module
constexpr ControlRow ident_LCDmodulRows[] = {
    ValueRow(10, 4260, "LCD_Seriennummer", 4259),
    ValueRow(30, 4264, "LCD_Software_Revision", 4263),
    ValueRow(50, 4268, "LCD_Hardware_Revision", 4267),
};
// Serial number and revisions are formatted with %s, so they are handled as text, and the format
// has to agree with the type of the value behind the id. The label is tied to each entry here,
// which the otherwise similar tables for CPU and sensor leave out.
constexpr ParamRow ident_LCDmodulParams[] = {
    {LCD_Seriennummer, 4259, "%s", {.label = 4260}},
    {LCD_Software_Revision, 4263, "%s", {.label = 4264}},
    {LCD_Hardware_Revision, 4267, "%s", {.label = 4268}},
};
constexpr ControlName ident_LCDmodulNames[] = {
    {4256, "IDC_STATIC_MENU_S_IDENT_LCDMODUL_VARLCD_PRESENT"},
    {4260, "IDC_STATIC_MENU_S_IDENT_LCDMODUL_LCD_SERIENNUMMER"},
    {4264, "IDC_STATIC_MENU_S_IDENT_LCDMODUL_LCD_SOFTWARE_REVISION"},
    {4268, "IDC_STATIC_MENU_S_IDENT_LCDMODUL_LCD_HARDWARE_REVISION"},
};
constexpr PageDef ident_LCDmodul{
    .word = "menu_s_ident_LCDmodul", .script = 435, .titleId = 431, .title = "Display modul",
    .width = 322, .height = 160, .dialog = ident_LCDmodulRows,
    .params = ident_LCDmodulParams, .names = ident_LCDmodulNames,
};

// --- CPU module
constexpr ControlRow ident_CPUmodulRows[] = {
    ValueRow(10, 4274, "CPU_Seriennummer", 4273),
    ValueRow(30, 4278, "CPU_Software_Revision", 4277),
    ValueRow(50, 4282, "CPU_Hardware_Revision", 4281),
};
// The controls are those of ident_LCDmodul moved up by 14: 4259 becomes 4273, 4263 becomes 4277
// and 4267 becomes 4281. The labels move by the same amount, from 4260 to 4274 and so on.
constexpr ParamRow ident_CPUmodulParams[] = {
    {CPU_Seriennummer, 4273, "%s"},
    {CPU_Software_Revision, 4277, "%s"},
    {CPU_Hardware_Revision, 4281, "%s"},
};
constexpr ControlName ident_CPUmodulNames[] = {
    {4274, "IDC_STATIC_MENU_S_IDENT_CPUMODUL_CPU_SERIENNUMMER"},
    {4278, "IDC_STATIC_MENU_S_IDENT_CPUMODUL_CPU_SOFTWARE_REVISION"},
    {4282, "IDC_STATIC_MENU_S_IDENT_CPUMODUL_CPU_HARDWARE_REVISION"},
};
constexpr PageDef ident_CPUmodul{
    .word = "menu_s_ident_CPUmodul", .script = 445, .titleId = 441, .title = "CPU modul",
    .width = 322, .height = 160, .dialog = ident_CPUmodulRows,
    .params = ident_CPUmodulParams, .names = ident_CPUmodulNames,
};

// --- Sensor module
constexpr ControlRow ident_SensormodulRows[] = {
    ValueRow(10, 4288, "Sensor_Seriennummer", 4287),
    ValueRow(30, 4292, "Sensor_Software_Revision", 4291),
    ValueRow(50, 4296, "Sensor_Hardware_Revision", 4295),
};
// Another 14 above the CPU page, so 4273 there is 4287 here. Each label is the value id plus one.
constexpr ParamRow ident_SensormodulParams[] = {
    {Sensor_Seriennummer, 4287, "%s"},
    {Sensor_Software_Revision, 4291, "%s"},
    {Sensor_Hardware_Revision, 4295, "%s"},
};
constexpr ControlName ident_SensormodulNames[] = {
    {4288, "IDC_STATIC_MENU_S_IDENT_SENSORMODUL_SENSOR_SERIENNUMMER"},
    {4292, "IDC_STATIC_MENU_S_IDENT_SENSORMODUL_SENSOR_SOFTWARE_REVISION"},
    {4296, "IDC_STATIC_MENU_S_IDENT_SENSORMODUL_SENSOR_HARDWARE_REVISION"},
};
// Size and row positions equal those of ident_LCDmodul and ident_CPUmodul. A change of layout has
// to be made in all three to keep them alike.
constexpr PageDef ident_Sensormodul{
    .word = "menu_s_ident_Sensormodul", .script = 455, .titleId = 451, .title = "Sensor modul",
    .width = 322, .height = 160, .dialog = ident_SensormodulRows,
    .params = ident_SensormodulParams, .names = ident_SensormodulNames,
};

// clang-format on

}  // namespace pages
