// Lowest and highest values since the last reset.

#include "family/pages/Pages.h"
#include "family/pages/Rows.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Pressure
constexpr ControlRow ident_minmax_druckRows[] = {
    ValueRow(10, 4132, "druckwert_min", 4131, 4133),
    ValueRow(30, 4136, "druckwert_max", 4135, 4137),
};
constexpr ParamRow ident_minmax_druckParams[] = {
    {pressure_min, 4131, "%.3f", {.access = Access::ReadOnly, .unit = 4133}},
    {pressure_max, 4135, "%.3f", {.access = Access::ReadOnly, .unit = 4137}},
};
constexpr ControlName ident_minmax_druckNames[] = {
    {4132, "IDC_STATIC_MENU_S_IDENT_MINMAX_DRUCK_DRUCKWERT_MIN"},
    {4136, "IDC_STATIC_MENU_S_IDENT_MINMAX_DRUCK_DRUCKWERT_MAX"},
};
constexpr PageDef ident_minmax_druck{
    .word = "menu_s_ident_minmax_druck", .script = 355, .titleId = 351,
    .title = "Min- / Max-values Pressure",
    .width = 322, .height = 160, .dialog = ident_minmax_druckRows,
    .params = ident_minmax_druckParams, .names = ident_minmax_druckNames,
};

// --- Temperature
constexpr ControlRow ident_minmax_tempRows[] = {
    ValueRow(10, 4142, "tempwert_min", 4141, 4143),
    ValueRow(30, 4146, "tempwert_max", 4145, 4147),
};
constexpr ParamRow ident_minmax_tempParams[] = {
    {temperature_min, 4141, "%.1f", {.unit = 4143}},
    {temperature_max, 4145, "%.1f", {.unit = 4147}},
};
constexpr ControlName ident_minmax_tempNames[] = {
    {4142, "IDC_STATIC_MENU_S_IDENT_MINMAX_TEMP_TEMPWERT_MIN"},
    {4146, "IDC_STATIC_MENU_S_IDENT_MINMAX_TEMP_TEMPWERT_MAX"},
};
constexpr PageDef ident_minmax_temp{
    .word = "menu_s_ident_minmax_temp", .script = 365, .titleId = 361,
    .title = "Min- / Max-values Temperature",
    .width = 322, .height = 160, .dialog = ident_minmax_tempRows,
    .params = ident_minmax_tempParams, .names = ident_minmax_tempNames,
};

// --- Filling height
constexpr ControlRow ident_minmax_heightRows[] = {
    ValueRow(10, 4625, "height_min", 4624, 4626),
    ValueRow(30, 4628, "height_max", 4627, 4629),
};
constexpr ParamRow ident_minmax_heightParams[] = {
    {height_min, 4624, "%.3f", {.access = Access::ReadOnly, .unit = 4626}},
    {height_max, 4627, "%.3f", {.access = Access::ReadOnly, .unit = 4629}},
};
constexpr ControlName ident_minmax_heightNames[] = {
    {4625, "IDC_STATIC_MENU_S_IDENT_MINMAX_HEIGHT_HEIGHT_MIN"},
    {4628, "IDC_STATIC_MENU_S_IDENT_MINMAX_HEIGHT_HEIGHT_MAX"},
};
constexpr PageDef ident_minmax_height{
    .word = "menu_s_ident_minmax_height", .script = 968, .titleId = 964,
    .title = "Min- / Max-values Filling height",
    .width = 322, .height = 160, .dialog = ident_minmax_heightRows, .bitmapId = 354,
    .params = ident_minmax_heightParams, .names = ident_minmax_heightNames,
};

// --- Volume
constexpr ControlRow ident_minmax_volumeRows[] = {
    ValueRow(10, 4631, "volume_min", 4630, 4632),
    ValueRow(30, 4634, "volume_max", 4633, 4635),
};
constexpr ParamRow ident_minmax_volumeParams[] = {
    {volume_min, 4630, "%.3f", {.access = Access::ReadOnly, .unit = 4632}},
    {volume_max, 4633, "%.3f", {.access = Access::ReadOnly, .unit = 4635}},
};
constexpr ControlName ident_minmax_volumeNames[] = {
    {4631, "IDC_STATIC_MENU_S_IDENT_MINMAX_VOLUME_VOLUME_MIN"},
    {4634, "IDC_STATIC_MENU_S_IDENT_MINMAX_VOLUME_VOLUME_MAX"},
};
constexpr PageDef ident_minmax_volume{
    .word = "menu_s_ident_minmax_volume", .script = 974, .titleId = 970,
    .title = "Min- / Max-values Volume",
    .width = 322, .height = 160, .dialog = ident_minmax_volumeRows, .bitmapId = 354,
    .params = ident_minmax_volumeParams, .names = ident_minmax_volumeNames,
};

// --- Weight
constexpr ControlRow ident_minmax_weightRows[] = {
    ValueRow(10, 4637, "weight_min", 4636, 4638),
    ValueRow(30, 4640, "weight_max", 4639, 4641),
};
constexpr ParamRow ident_minmax_weightParams[] = {
    {weight_min, 4636, "%.3f", {.access = Access::ReadOnly, .unit = 4638}},
    {weight_max, 4639, "%.3f", {.access = Access::ReadOnly, .unit = 4641}},
};
constexpr ControlName ident_minmax_weightNames[] = {
    {4637, "IDC_STATIC_MENU_S_IDENT_MINMAX_WEIGHT_WEIGHT_MIN"},
    {4640, "IDC_STATIC_MENU_S_IDENT_MINMAX_WEIGHT_WEIGHT_MAX"},
};
constexpr PageDef ident_minmax_weight{
    .word = "menu_s_ident_minmax_weight", .script = 980, .titleId = 976,
    .title = "Min- / Max-values Weight",
    .width = 322, .height = 160, .dialog = ident_minmax_weightRows, .bitmapId = 354,
    .params = ident_minmax_weightParams, .names = ident_minmax_weightNames,
};

// --- ATC temperature
constexpr ControlRow ident_minmax_atcTemperatureRows[] = {
    ValueRow(10, 4649, "atc_temperature_min", 4648, 4650),
    ValueRow(30, 4652, "atc_temperature_max", 4651, 4653),
};
constexpr ParamRow ident_minmax_atcTemperatureParams[] = {
    {atcTemperature_min, 4648, "%.3f", {.access = Access::ReadOnly, .unit = 4650}},
    {atcTemperature_max, 4651, "%.3f", {.access = Access::ReadOnly, .unit = 4653}},
};
constexpr ControlName ident_minmax_atcTemperatureNames[] = {
    {4649, "IDC_STATIC_MENU_S_IDENT_MINMAX_ATCTEMPERATURE_ATCTEMPERATURE_MIN"},
    {4652, "IDC_STATIC_MENU_S_IDENT_MINMAX_ATCTEMPERATURE_ATCTEMPERATURE_MAX"},
};
constexpr PageDef ident_minmax_atcTemperature{
    .word = "menu_s_ident_minmax_atcTemperature", .script = 992, .titleId = 988,
    .title = "Min- / Max-values ATC temperature",
    .width = 322, .height = 160, .dialog = ident_minmax_atcTemperatureRows, .bitmapId = 354,
    .params = ident_minmax_atcTemperatureParams, .names = ident_minmax_atcTemperatureNames,
};

// --- Static pressure
constexpr ControlRow ident_minmax_staticPressureRows[] = {
    ValueRow(10, 4643, "static_pressure_min", 4642, 4644),
    ValueRow(30, 4646, "static_pressure_max", 4645, 4647),
};
constexpr ParamRow ident_minmax_staticPressureParams[] = {
    {staticPressure_min, 4642, "%.3f", {.access = Access::ReadOnly, .unit = 4644}},
    {staticPressure_max, 4645, "%.3f", {.access = Access::ReadOnly, .unit = 4647}},
};
constexpr ControlName ident_minmax_staticPressureNames[] = {
    {4643, "IDC_STATIC_MENU_S_IDENT_MINMAX_STATICPRESSURE_DRUCKWERT_MIN"},
    {4646, "IDC_STATIC_MENU_S_IDENT_MINMAX_STATICPRESSURE_DRUCKWERT_MAX"},
};
constexpr PageDef ident_minmax_staticPressure{
    .word = "menu_s_ident_minmax_staticPressure", .script = 986, .titleId = 982,
    .title = "Min- / Max-values Static Pressure",
    .width = 322, .height = 160, .dialog = ident_minmax_staticPressureRows, .bitmapId = 354,
    .params = ident_minmax_staticPressureParams, .names = ident_minmax_staticPressureNames,
};

// --- Pressure and temperature, kept current and reset by the user
constexpr ControlRow pressure_pointerRows[] = {
    PointerGroup(10, 6, "Pressure", pressurePointers, "druckwert_min", "druckwert_max",
                 "pressure_pointer_reset"),
    PointerGroup(260, 6, "Temperature", temperaturePointers, "temperature_min", "temperature_max",
                 "temperature_pointer_reset"),
};
constexpr ParamRow pressure_pointerParams[] = {
    {pressure_min, 4467, "%.3f", {.access = Access::ReadOnly, .unit = 4469}},
    {pressure_max, 4471, "%.3f", {.access = Access::ReadOnly, .unit = 4473}},
    {temperature_min, 4496, "%.3f", {.access = Access::ReadOnly, .unit = 4497}},
    {temperature_max, 4499, "%.3f", {.access = Access::ReadOnly, .unit = 4500}},
    {command_132_Id},
};
constexpr ControlName pressure_pointerNames[] = {
    {6245, "IDC_FRAME_MENU_S_PRESSURE_POINTER_PRESSURE"},
    {4468, "IDC_STATIC_MENU_S_PRESSURE_POINTER_DRUCKWERT_MIN"},
    {4472, "IDC_STATIC_MENU_S_PRESSURE_POINTER_DRUCKWERT_MAX"},
    {4475, "IDC_MENU_S_PRESSURE_POINTERPRESSURE_POINTER_RESET"},
    {6246, "IDC_FRAME_MENU_S_PRESSURE_POINTER_HEIGHT"},
    {4470, "IDC_STATIC_MENU_S_PRESSURE_POINTER_HEIGHT_MIN"},
    {4477, "IDC_STATIC_MENU_S_PRESSURE_POINTER_HEIGHT_MAX"},
    {4480, "IDC_MENU_S_PRESSURE_POINTER_HEIGHT_POINTER_RESET"},
    {6247, "IDC_FRAME_MENU_S_PRESSURE_POINTER_VOLUME"},
    {4481, "IDC_STATIC_MENU_S_PRESSURE_POINTER_VOLUME_MIN"},
    {4484, "IDC_STATIC_MENU_S_PRESSURE_POINTER_VOLUME_MAX"},
    {4487, "IDC_MENU_S_PRESSURE_POINTER_VOLUME_POINTER_RESET"},
    {6248, "IDC_FRAME_MENU_S_PRESSURE_POINTER_WEIGHT"},
    {4488, "IDC_STATIC_MENU_S_PRESSURE_POINTER_WEIGHT_MIN"},
    {4491, "IDC_STATIC_MENU_S_PRESSURE_POINTER_WEIGHT_MAX"},
    {4494, "IDC_MENU_S_PRESSURE_POINTER_WEIGHT_POINTER_RESET"},
    {6249, "IDC_FRAME_MENU_S_PRESSURE_POINTER_TEMPERATURE"},
    {4495, "IDC_STATIC_MENU_S_PRESSURE_POINTER_TEMPERATURE_MIN"},
    {4498, "IDC_STATIC_MENU_S_PRESSURE_POINTER_TEMPERATURE_MAX"},
    {4501, "IDC_MENU_S_PRESSURE_POINTER_TEMPERATURE_POINTER_RESET"},
    {6250, "IDC_FRAME_MENU_S_PRESSURE_POINTER_ATCTEMPERATURE"},
    {4502, "IDC_STATIC_MENU_S_PRESSURE_POINTER_ATCTEMPERATURE_MIN"},
    {4505, "IDC_STATIC_MENU_S_PRESSURE_POINTER_ATCTEMPERATURE_MAX"},
    {4508, "IDC_MENU_S_PRESSURE_POINTER_ATCTEMPERATURE_POINTER_RESET"},
};
constexpr ButtonRow pressure_pointerButtons[] = {
    {4475, "pressure_pointer_reset"},
    {4501, "temperature_pointer_reset"},
};
constexpr PageDef pressure_pointer{
    .word = "menu_s_pressure_pointer", .script = 675, .titleId = 671, .title = "Pressure pointer",
    .width = 511, .height = 260, .dialog = pressure_pointerRows,
    .params = pressure_pointerParams, .names = pressure_pointerNames,
    .dynamic = {pressure_min, pressure_max, temperature_min, temperature_max},
    .cyclic = {command_132_Id},
    .buttons = pressure_pointerButtons,
};

// --- Temperature alone, never shown
constexpr ControlRow sens_temp_pointerRows[] = {
    ValueRow(10, 4479, "tempwert_min", 4478, 4480),
    ValueRow(30, 4483, "tempwert_max", 4482, 4484),
    CommandRow(50, 4486, "sens_temp_pointer_reset"),
};
constexpr ParamRow sens_temp_pointerParams[] = {
    {temperature_min, 4478, "%.1f", {.unit = 4480}},
    {temperature_max, 4482, "%.1f", {.unit = 4484}},
    {refresh_temperature_pointers},
};
constexpr ControlName sens_temp_pointerNames[] = {
    {4479, "IDC_STATIC_MENU_S_SENS_TEMP_POINTER_TEMPWERT_MIN"},
    {4483, "IDC_STATIC_MENU_S_SENS_TEMP_POINTER_TEMPWERT_MAX"},
    {4486, "IDC_MENU_S_SENS_TEMP_POINTERSENS_TEMP_POINTER_RESET"},
};
constexpr ButtonRow sens_temp_pointerButtons[] = {{4486, "temperature_pointer_reset"}};
constexpr PageDef sens_temp_pointer{
    .word = "menu_s_sens_temp_pointer", .script = 685, .titleId = 681, .title = "Sensor temperature pointer",
    .width = 322, .height = 160, .dialog = sens_temp_pointerRows,
    .params = sens_temp_pointerParams, .names = sens_temp_pointerNames,
    .dynamic = {temperature_min, temperature_max}, .cyclic = {refresh_temperature_pointers},
    .buttons = sens_temp_pointerButtons,
};

// clang-format on

}  // namespace pages
