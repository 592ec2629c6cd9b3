// What the device measures: units, sensor, damping, ranges and trim points.

#include "family/pages/Pages.h"
#include "family/pages/Rows.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Units
constexpr ControlRow ident_messungRows[] = {
    ChoiceRow(10, 4062, "pressureUnits", 4061),
    ChoiceRow(30, 4066, "temperatureUnits", 4065),
};
constexpr ParamRow ident_messungParams[] = {
    {pressureUnits, 4061},
    {temperatureUnits, 4065},
};
constexpr ControlName ident_messungNames[] = {
    {4064, "IDC_STATIC_MENU_S_IDENT_MESSUNG_HEIGHTUNITS"},
    {4068, "IDC_STATIC_MENU_S_IDENT_MESSUNG_VOLUMEUNITS"},
    {4069, "IDC_STATIC_MENU_S_IDENT_MESSUNG_WEIGHTUNITS"},
    {4070, "IDC_STATIC_MENU_S_IDENT_MESSUNG_DENSITYUNITS"},
    {4062, "IDC_STATIC_MENU_S_IDENT_MESSUNG_PRESSUREUNITS"},
    {4071, "IDC_STATIC_MENU_S_IDENT_MESSUNG_STATICPRESSUREUNITS"},
    {4066, "IDC_STATIC_MENU_S_IDENT_MESSUNG_TEMPERATUREUNITS"},
};
constexpr PageDef ident_messung{
    .word = "menu_s_ident_messung", .script = 245, .titleId = 241, .title = "Measurement / Input",
    .width = 322, .height = 155, .dialog = ident_messungRows,
    .params = ident_messungParams, .names = ident_messungNames,
};

// --- Pressure sensor
constexpr ControlRow ident_druckmessung_1Rows[] = {
    ValueRow(10, 4072, "Sensor_type_define", 4071),
    ValueRow(30, 4080, "pressureDampingValue", 4079, 4081),
};
constexpr ParamRow ident_druckmessung_1Params[] = {
    {Sensor_type_define, 4071},
    {pressureDampingValue, 4079, "%.1f", {.unit = 4081}},
};
constexpr ControlName ident_druckmessung_1Names[] = {
    {4072, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_1_SENSOR_TYPE_DEFINE"},
    {4080, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_1_PRESSUREDAMPINGVALUE"},
    {4076, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_1_SENSOR_MESSRATE"},
};
constexpr PageDef ident_druckmessung_1{
    .word = "menu_s_ident_druckmessung_1", .script = 255, .titleId = 251, .title = "Pressure measurement",
    .width = 322, .height = 83, .dialog = ident_druckmessung_1Rows,
    .params = ident_druckmessung_1Params, .names = ident_druckmessung_1Names,
};

// --- Temperature sensor
constexpr ControlRow ident_TemperaturmessungRows[] = {
    ValueRow(10, 4072, "Sensor_type_define", 4071),
};
constexpr ParamRow ident_TemperaturmessungParams[] = {
    {Sensor_type_define, 4071},
};
constexpr ControlName ident_TemperaturmessungNames[] = {
    {4072, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_1_SENSOR_TYPE_DEFINE"},
};
constexpr PageDef ident_Temperaturmessung{
    .word = "menu_s_ident_Temperaturmessung", .script = 1040, .titleId = 1041,
    .title = "Temperature measurement",
    .width = 322, .height = 83, .dialog = ident_TemperaturmessungRows, .dialogId = 1039, .bitmapId = 254,
    .params = ident_TemperaturmessungParams, .names = ident_TemperaturmessungNames,
};

// --- Nominal range
constexpr ControlRow ident_nennbereichRows[] = {
    ValueRow(10, 4084, "Nennmessbereich", 4085),
    ValueRow(30, 4600, "pressureLSL", 4601, 6129),
    ValueRow(50, 4602, "pressureUSL", 4603, 4087),
    ValueRow(70, 4604, "pressureMinimumSpan", 4605, 4088),
};
constexpr ParamRow ident_nennbereichParams[] = {
    {Nennmessbereich, 4085, "%s"},
    {pressureLSL, 4601, "%.3f", {.unit = 6129}},
    {pressureUSL, 4603, "%.3f", {.unit = 4087}},
    {pressureMinimumSpan, 4605, "%.3f", {.unit = 4088}},
};
constexpr ControlName ident_nennbereichNames[] = {
    {4084, "IDC_STATIC_MENU_S_IDENT_NENNBEREICH_NENNMESSBEREICH"},
    {4600, "IDC_STATIC_MENU_S_IDENT_NENNBEREICH_PRESSURELSL"},
    {4602, "IDC_STATIC_MENU_S_IDENT_NENNBEREICH_PRESSUREUSL"},
    {4604, "IDC_STATIC_MENU_S_IDENT_NENNBEREICH_PRESSUREMINIMUMSPAN"},
};
constexpr PageDef ident_nennbereich{
    .word = "menu_s_ident_nennbereich", .script = 265, .titleId = 261, .title = "Nominal range ",
    .width = 369, .height = 102, .dialog = ident_nennbereichRows,
    .params = ident_nennbereichParams, .names = ident_nennbereichNames,
};

// --- Measuring range and output limits
constexpr ControlRow ident_messbereichRows[] = {
    ValueRow(10, 4088, "lowerRange_pressure", 4087, 4089),
    ValueRow(30, 4092, "upperRange_pressure", 4091, 4093),
    ValueRow(50, 4094, "lowerEnd_point", 4095, 4096),
    ValueRow(70, 4097, "upperEnd_point", 4098, 4099),
    ChoiceRow(90, 4100, "alarm_code", 6161),
};
constexpr ParamRow ident_messbereichParams[] = {
    {lowerRange_value_press, 4087, "%.3f", {.unit = 4089}},
    {upperRange_value_press, 4091, "%.3f", {.unit = 4093}},
    {lowerLimit_point, 4095, "%.3f", {.unit = 4096}},
    {upperLimit_point, 4098, "%.3f", {.unit = 4099}},
    {loop_alarm_code, 6161},
};
constexpr ControlName ident_messbereichNames[] = {
    {4090, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_MEASURAND"},
    {4606, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_LOWERRANGE_HEIGHT"},
    {4609, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_UPPERRANGE_HEIGHT"},
    {4612, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_LOWERRANGE_VOLUME"},
    {4615, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_UPPERRANGE_VOLUME"},
    {4618, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_LOWERRANGE_WEIGHT"},
    {4621, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_UPPERRANGE_WEIGHT"},
    {4088, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_LOWERRANGE_PRESSURE"},
    {4092, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_UPPERRANGE_PRESSURE"},
    {6259, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_LOWERRANGE_PRESSURE_LEVEL"},
    {6260, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_UPPERRANGE_PRESSURE_LEVEL"},
    {4094, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_LOWEREND_POINT"},
    {4097, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_UPPEREND_POINT"},
    {4100, "IDC_STATIC_MENU_S_IDENT_MESSBEREICH_ALARM_CODE"},
};
constexpr PageDef ident_messbereich{
    .word = "menu_s_ident_messbereich", .script = 275, .titleId = 271, .title = "Measuring range",
    .width = 322, .height = 135, .dialog = ident_messbereichRows,
    .params = ident_messbereichParams, .names = ident_messbereichNames,
};

// --- Trim points of the pressure sensor
constexpr ControlRow ident_druckmessung_2Rows[] = {
    ValueRow(10, 6034, "Lower Trim Point", 6032, 6036),
    ValueRow(30, 6035, "Upper Trim Point", 6033, 6037),
    ChoiceRow(50, 6038, "Position Adjust active", 6039),
    ValueRow(70, 6041, "Position Adjust", 6040, 6042),
};
constexpr ParamRow ident_druckmessung_2Params[] = {
    {pressureLowerTrimPoint, 6032, "%.3f", {.access = Access::ReadOnly, .unit = 6036}},
    {pressureUpperTrimPoint, 6033, "%.3f", {.access = Access::ReadOnly, .unit = 6037}},
    {Lagekorrektur_Modus, 6039},
    {Lagekorrektur_Wert, 6040, "%.3f", {.access = Access::ReadOnly, .unit = 6042}},
};
constexpr ControlName ident_druckmessung_2Names[] = {
    {6034, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_2_LOWER_TRIM_POINT"},
    {6035, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_2_UPPER_TRIM_POINT"},
    {6038, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_2_LAGEKORREKTUR_MODUS"},
    {6041, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_2_LAGEKORREKTUR_WERT"},
};
constexpr PageDef ident_druckmessung_2{
    .word = "menu_s_ident_druckmessung_2", .script = 335, .titleId = 331, .title = "Pressure measurement",
    .width = 294, .height = 160, .dialog = ident_druckmessung_2Rows,
    .params = ident_druckmessung_2Params, .names = ident_druckmessung_2Names,
};

// --- Trim points of the temperature sensor
constexpr ControlRow ident_TemperaturabgleichRows[] = {
    ValueRow(10, 6878, "Lower Trim Point", 6876, 6880),
    ValueRow(30, 6879, "Upper Trim Point", 6877, 6881),
};
constexpr ParamRow ident_TemperaturabgleichParams[] = {
    {temperatureLowerTrimPoint, 6876, "%.3f", {.access = Access::ReadOnly, .unit = 6880}},
    {temperatureUpperTrimPoint, 6877, "%.3f", {.access = Access::ReadOnly, .unit = 6881}},
};
constexpr ControlName ident_TemperaturabgleichNames[] = {
    {6878, "IDC_STATIC_MENU_S_IDENT_Temperaturabgleich_LOWER_TRIM_POINT"},
    {6879, "IDC_STATIC_MENU_S_IDENT_Temperaturabgleich_UPPER_TRIM_POINT"},
};
constexpr PageDef ident_Temperaturabgleich{
    .word = "menu_s_ident_Temperaturabgleich", .script = 1036, .titleId = 1032,
    .title = "Temperature adjustment",
    .width = 294, .height = 160, .dialog = ident_TemperaturabgleichRows, .bitmapId = 334,
    .params = ident_TemperaturabgleichParams, .names = ident_TemperaturabgleichNames,
};

// --- The range's ends, taught by the pressure that is applied
constexpr ParamRow teachParams[] = {
    {drucksollwert_begin, 6140, "%.3f", {.access = Access::ReadOnly, .unit = 6141}},
    {drucksollwert_end, 6143, "%.3f", {.access = Access::ReadOnly, .unit = 6144}},
    {pressureValue, 6146, "%.3f", {.access = Access::ReadOnly, .unit = 6147}},
    {command_3},
};

constexpr ControlRow messbereich_beginRows[] = {
    Row({Text(6155, "To teach the lower range value, apply the wanted pressure to the device.",
              20, 10, 274, 34)}),
    ValueRow(50, 6139, "drucksollwert_begin", 6140, 6141),
    ValueRow(70, 6142, "drucksollwert_end", 6143, 6144),
    ValueRow(90, 6145, "pressureValue", 6146, 6147),
    CommandRow(112, 6148, "mth_lbl_messbereich_begin"),
};
constexpr ControlName messbereich_beginNames[] = {
    {6155, "IDC_messbereich_begin_text"},
    {6139, "IDC_Label_drucksollwert_begin"},
    {6142, "IDC_Label_drucksollwert_end"},
    {6145, "IDC_Label_pressureValue"},
    {6148, "IDC_Btn_mth_lbl_messbereich_begin"},
};
constexpr ButtonRow messbereich_beginButtons[] = {{6148, "mth_lbl_messbereich_begin"}};
constexpr PageDef messbereich_begin{
    .word = "menu_s_messbereich_begin", .script = 848, .titleId = 844, .title = "Title",
    .description = "menu_s_messbereich_begin Class",
    .width = 314, .height = 145, .dialog = messbereich_beginRows, .bitmapId = -1,
    .params = teachParams, .names = messbereich_beginNames,
    .dynamic = {pressureValue}, .cyclic = {command_3}, .buttons = messbereich_beginButtons,
};

constexpr ControlRow messbereich_endRows[] = {
    Row({Text(6156, "To teach the upper range value, apply the wanted pressure to the device.",
              20, 10, 274, 34)}),
    ValueRow(50, 6139, "drucksollwert_begin", 6140, 6141),
    ValueRow(70, 6142, "drucksollwert_end", 6143, 6144),
    ValueRow(90, 6145, "pressureValue", 6146, 6147),
    CommandRow(112, 6149, "mth_lbl_messbereich_end"),
};
constexpr ControlName messbereich_endNames[] = {
    {6156, "IDC_messbereich_end_text"},
    {6139, "IDC_Label_drucksollwert_begin"},
    {6142, "IDC_Label_drucksollwert_end"},
    {6145, "IDC_Label_pressureValue"},
    {6149, "IDC_Btn_mth_lbl_messbereich_end"},
};
constexpr ButtonRow messbereich_endButtons[] = {{6149, "mth_lbl_messbereich_end"}};
constexpr PageDef messbereich_end{
    .word = "menu_s_messbereich_end", .script = 854, .titleId = 850, .title = "Title",
    .description = "menu_s_messbereich_end Class",
    .width = 314, .height = 136, .dialog = messbereich_endRows, .bitmapId = -1,
    .params = teachParams, .names = messbereich_endNames,
    .dynamic = {pressureValue}, .cyclic = {command_3}, .buttons = messbereich_endButtons,
};

// clang-format on

}  // namespace pages
