// How the measured value becomes a current: characteristic curve, its table, alarm current.

#include "family/pages/Pages.h"
#include "family/pages/Rows.h"
#include "family/pages/TablePage.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Characteristic curve of a level, never shown
constexpr ControlRow ident_kennlinieRows[] = {
    ValueRow(10, 4104, "densityValue", 4103, 4105),
    ValueRow(30, 4108, "height_offset", 4107, 4109),
    ChoiceRow(50, 4100, "transfer_function", 4099),
};
constexpr ParamRow ident_kennlinieParams[] = {
    {densityValue, 4103, "%.5f", {.unit = 4105}},
    {heightOffset_Id, 4107, "%.3f", {.unit = 4109}},
    {transfer_function, 4099},
};
constexpr ControlName ident_kennlinieNames[] = {
    {4104, "IDC_STATIC_MENU_S_IDENT_KENNLINIE_DENSITY_VALUE"},
    {4108, "IDC_STATIC_MENU_S_IDENT_KENNLINIE_HEIGHT_OFFSET"},
    {4100, "IDC_STATIC_MENU_S_IDENT_KENNLINIE_TRANSFER_FUNCTION"},
};
constexpr PageDef ident_kennlinie{
    .word = "menu_s_ident_kennlinie", .script = 295, .titleId = 291, .title = "Characteristic curve",
    .width = 322, .height = 85, .dialog = ident_kennlinieRows,
    .params = ident_kennlinieParams, .names = ident_kennlinieNames,
};

// --- Characteristic curve
constexpr ControlRow ident_kennlinie_pressureRows[] = {
    ChoiceRow(10, 6256, "transfer_function_press", 4099),
};
// The choice control 4099 has the same id as in ident_kennlinie and stands for the same
// transfer_function; only the label 6256 differs. Control ids need to be distinct only within one
// dialog.
constexpr ParamRow ident_kennlinie_pressureParams[] = {
    {transfer_function, 4099},
};
constexpr ControlName ident_kennlinie_pressureNames[] = {
    {6256, "IDC_STATIC_MENU_S_IDENT_KENNLINIE_TRANSFER_FUNCTION_PRESS"},
};
// Title 291 is shared with ident_kennlinie, and bitmap 294 falls in the range of that page, 291 to
// 295, while script and dialog have numbers of their own.
constexpr PageDef ident_kennlinie_pressure{
    .word = "menu_s_ident_kennlinie_pressure", .script = 6255, .titleId = 291,
    .title = "Characteristic curve", .description = "menu_s_ident_kennlinie_press Ctrl",
    .width = 322, .height = 85, .dialog = ident_kennlinie_pressureRows, .dialogId = 6254, .bitmapId = 294,
    .params = ident_kennlinie_pressureParams, .names = ident_kennlinie_pressureNames,
};

// --- Its points: input in percent (X) and output current (Y)
constexpr auto xNames = PointTexts<64>("IDC_LabelPoint", "Perc");
constexpr auto yNames = PointTexts<64>("IDC_LabelPoint", "Curr");
// 129 is the single label 4114 plus 64 labels for X and 64 for Y. With i = 63 the loop writes
// names[64] with id 6363 and names[128] with id 6463, the last slot. The two id ranges start 100
// apart, so more than 100 points would make them overlap.
constexpr std::array<ControlName, 129> tableNames = [] {
    std::array<ControlName, 129> names;
    names[0] = {4114, "IDC_STATIC_MENU_S_OUTPUT_TABLE_VARNOUSERPOINTS"};
    for (int i = 0; i < 64; ++i) {
        names[1 + i] = {6300 + i, xNames[i].text};
        names[65 + i] = {6400 + i, yNames[i].text};
    }
    return names;
}();

constexpr auto output_tableRows = TableRows<64>(235, 35);
// The template argument has to match the one given to TableRows, or rows and params would be made
// for different numbers of points.
constexpr auto output_tableParams = TableParams<64>();
constexpr PageDef output_table{
    .word = "menu_s_output_table", .script = 305, .titleId = 301, .title = "Table",
    .width = 328, .height = 230, .dialog = output_tableRows,
    .params = output_tableParams, .names = tableNames, .create = &OwnClass<TablePage>,
};

constexpr auto output_table_pressureRows = TableRows<32>(245, 50);
constexpr auto output_table_pressureParams = TableParams<32>();
// The names are those of the 64-point table, so they also cover points beyond the 32 of this page.
// Title 301 and the TablePage class are shared with output_table too.
constexpr PageDef output_table_pressure{
    .word = "menu_s_output_table_pressure", .script = 6253, .titleId = 301, .title = "Table",
    .description = "menu_s_output_table_press Ctrl",
    .width = 328, .height = 230, .dialog = output_table_pressureRows, .dialogId = 6252, .bitmapId = 304,
    .params = output_table_pressureParams, .names = tableNames, .create = &OwnClass<TablePage>,
};

// --- Alarm current
constexpr ControlRow output_alarmRows[] = {
    ChoiceRow(10, 4120, "loop_alarm_code", 4119),
};
constexpr ParamRow output_alarmParams[] = {
    {loop_alarm_code, 4119},
};
constexpr ControlName output_alarmNames[] = {
    {4120, "IDC_STATIC_MENU_S_OUTPUT_ALARM_LOOP_ALARM_CODE"},
};
constexpr PageDef output_alarm{
    .word = "menu_s_output_alarm", .script = 315, .titleId = 311, .title = "Alarm current",
    .width = 322, .height = 160, .dialog = output_alarmRows,
    .params = output_alarmParams, .names = output_alarmNames,
};

// clang-format on

}  // namespace pages
