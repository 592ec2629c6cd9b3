// Live values as numbers, bars and curves.

#include "family/pages/BarPage.h"
#include "family/pages/Curves.h"
#include "family/pages/Pages.h"
#include "family/pages/Rows.h"

namespace pages {

using namespace ids;

// clang-format off

// A frame with a value and its quality, and the bar below them.
constexpr ControlRow FrameRow(int y, int frame, const char* title) {
    // The frame is 256 by 110. Frames on a page start 120 apart, at 10, 130 and 250, which leaves
    // a gap of 10 between them.
    return Row({Frame(frame, title, 20, y, 256, 110)});
}
constexpr ControlRow ValueInFrame(int y, int label, const char* text, int value, int unit) {
    // y is the top of the frame and not of this line, so the caller passes the same y to all three
    // helpers. For a frame at 130 the value lands at 144. The value spans 130 to 220 and the unit
    // starts at 228.
    return Row({Label(label, text, 28, y + 14, 84), Value(value, 130, y + 14, 90), Unit(unit, 228, y + 14)});
}
constexpr ControlRow QualityAndBar(int y, int label, const char* text, int quality, int bar) {
    // The bar starts 52 below the top of the frame and is 50 high, so it ends at y + 102, 8 above
    // the lower edge of the frame. It spans 28 to 268 across, 8 inside the frame on either side.
    // Anything taller or wider has to be matched in FrameRow.
    return Row({Label(label, text, 28, y + 32, 84), Value(quality, 130, y + 32, 90),
                Display(kBarDisplay, bar, 28, y + 52, 240, 50)});
}

// --- Pressure, and static pressure where the sensor measures it
constexpr ControlRow pressure_display_2Rows[] = {
    FrameRow(10, 6153, "Pressure"),
    ValueInFrame(10, 6082, "pressureValue", 6083, 6084),
    QualityAndBar(10, 4403, "pressurePDQ", 4402, 6085),
    If(WithStaticPressure, FrameRow(130, 6154, "staticPressure")),
    If(WithStaticPressure, ValueInFrame(130, 6086, "staticPressureValue", 6087, 6088)),
    If(WithStaticPressure, QualityAndBar(130, 4404, "staticPressurePDQ", 4405, 6089)),
};
// pressureValue appears twice: once as a read-only number in 6083 with its unit, and once for the
// bar 6085. A bar takes three rows with the same control id, for value, minimum and maximum, and
// the name tells them apart. The static pressure rows carry no condition here, although their
// controls are laid out under If(WithStaticPressure). The last row has control id 0 and refers to
// the bar 6089 through label instead.
constexpr ParamRow pressure_display_2Params[] = {
    {pressureValue, 6083, "%.3f", {.access = Access::ReadOnly, .unit = 6084}},
    {staticPressureValue, 6087, "%.3f", {.access = Access::ReadOnly, .unit = 6088}},
    {pressurePDQ, 4402},
    {staticPressurePDQ, 4405},
    {pressureValue, 6085, "%.3f", {.name = "pressureValue"}},
    {firstBarMinimum, 6085, "%.3f", {.name = "press_bar_min"}},
    {firstBarMaximum, 6085, "%.3f", {.name = "press_bar_max"}},
    {staticPressureValue, 6089, "%.3f", {.name = "staticPressureValue"}},
    {secondBarMinimum, 6089, "%.3f", {.name = "staticPressure_bar_min"}},
    {secondBarMaximum, 6089, "%.3f", {.name = "staticPressure_bar_max"}},
    {process_decimal_point}, {staticPressure_decimal_point}, {press_unit_changed},
    {staticPressure_unit_changed}, {lowerRange_value_press}, {upperRange_value_press}, {staticPressureUSL},
    {staticPressureLSL}, {refresh_pressure_value}, {refresh_pressure_limits}, {refresh_pressure_range},
    {refresh_static_pressure_limits, 0, "", {.label = 6089}},
};
constexpr ControlName pressure_display_2Names[] = {
    {6153, "IDC_Frame_Display2_Pressure"},
    {6082, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_2_PRESSUREVALUE"},
    {4403, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_2_PRESSUREPDQ"},
    {6154, "IDC_Frame_Display2_staticPressure"},
    {6086, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_2_STATICPRESSUREVALUE"},
    {4404, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_2_STATICPRESSUREPDQ"},
};
// Each pair joins a limit of the device to the end of the bar that it sets. firstBar and secondBar
// are generic parameters that the temperature and level pages use too, so this table gives them
// their meaning on this page: first is pressure, second is static pressure.
constexpr BarEnd pressureBars[] = {
    {lowerRange_value_press, firstBarMinimum},
    {upperRange_value_press, firstBarMaximum},
    {staticPressureLSL, secondBarMinimum},
    {staticPressureUSL, secondBarMaximum},
};
// The pairs reach the page class as a template argument, which requires an array with static
// storage, as a constexpr array at namespace scope has. A bar end named in pressureBars also needs
// its row in the params above, or it has no control there.
constexpr PageDef pressure_display_2{
    .word = "menu_s_pressure_display_2", .script = 635, .titleId = 631, .title = "Pressure values",
    .width = 290, .height = 251, .dialog = pressure_display_2Rows,
    .params = pressure_display_2Params, .names = pressure_display_2Names,
    .dynamic = {pressureValue, pressurePDQ, staticPressureValue, staticPressurePDQ},
    .cyclic = {refresh_pressure_value, refresh_pressure_range, refresh_static_pressure_limits},
    .create = &OwnClass<BarPageOf<pressureBars>>,
};

// --- Temperature, and ATC temperature while its compensation is on
constexpr ControlRow temperature_displayRows[] = {
    FrameRow(10, 6154, "Temperature"),
    ValueInFrame(10, 4678, "temperatureValue", 4679, 4680),
    QualityAndBar(10, 4681, "temperaturePDQ", 4682, 4683),
    If(WithAtc, FrameRow(130, 6155, "atcTemperature")),
    If(WithAtc, ValueInFrame(130, 4684, "atcTemperatureValue", 4685, 4686)),
    If(WithAtc, QualityAndBar(130, 4687, "atcTemperaturePDQ", 4688, 4689)),
};
// Follows the pattern of the pressure page with one decimal in place of three: 4679 and 4685 are
// the numbers, 4683 and 4689 the bars. The limits and units further down have no control; four of
// them are the sources named in temperatureBars.
constexpr ParamRow temperature_displayParams[] = {
    {temperatureValue, 4679, "%.1f", {.access = Access::ReadOnly, .unit = 4680}},
    {atcTemperatureValue, 4685, "%.1f", {.access = Access::ReadOnly, .unit = 4686}},
    {temperaturePDQ, 4682},
    {atcTemperaturePDQ, 4688},
    {temperatureValue, 4683, "%.1f", {.name = "temperatureValue"}},
    {firstBarMinimum, 4683, "%.1f", {.name = "temp_bar_min"}},
    {firstBarMaximum, 4683, "%.1f", {.name = "temp_bar_max"}},
    {atcTemperatureValue, 4689, "%.1f", {.name = "atcTemperatureValue"}},
    {secondBarMinimum, 4689, "%.1f", {.name = "temp_bar_min"}},
    {secondBarMaximum, 4689, "%.1f", {.name = "temp_bar_max"}},
    {temperature_decimal_point}, {temperatureUnits}, {temp_unit_changed}, {temperatureLSL},
    {temperatureUSL}, {atcTemperatureLSL}, {atcTemperatureUSL}, {refresh_temperature_limits},
    {refresh_temperature_value}, {refresh_atc_limits, 0, "", {.label = 4689}},
};
// Control ids are unique only within a page. 6154 frames the static pressure on the pressure page
// and the temperature here, so a name has to be looked up in the table of its own page.
constexpr ControlName temperature_displayNames[] = {
    {6154, "IDC_Frame_Display2_Temperature"},
    {4678, "IDC_STATIC_MENU_S_TEMPERATURE_DISPLAY_TEMPERATUREVALUE"},
    {4681, "IDC_STATIC_MENU_S_TEMPERATURE_DISPLAY_TEMPERATUREPDQ"},
    {6155, "IDC_Frame_Display2_atcTemperature"},
    {4684, "IDC_STATIC_MENU_S_TEMPERATURE_DISPLAY_ATCTEMPERATUREVALUE"},
    {4687, "IDC_STATIC_MENU_S_TEMPERATURE_DISPLAY_ATCTEMPERATUREPDQ"},
};
// Lower limits go to the minimum and upper limits to the maximum. Swapping the two sources of a
// bar would turn its scale round without any error from the compiler.
constexpr BarEnd temperatureBars[] = {
    {temperatureLSL, firstBarMinimum},
    {temperatureUSL, firstBarMaximum},
    {atcTemperatureLSL, secondBarMinimum},
    {atcTemperatureUSL, secondBarMaximum},
};
// The ATC values are listed as dynamic without a condition, while the rows that show them depend
// on WithAtc.
constexpr PageDef temperature_display{
    .word = "menu_s_temperature_display", .script = 727, .titleId = 637, .title = "Temperature values",
    .width = 290, .height = 253, .dialog = temperature_displayRows, .bitmapId = 634,
    .params = temperature_displayParams, .names = temperature_displayNames,
    .dynamic = {temperatureValue, temperaturePDQ, atcTemperatureValue, atcTemperaturePDQ},
    .cyclic = {refresh_temperature_limits, refresh_temperature_value, refresh_atc_limits},
    .create = &OwnClass<BarPageOf<temperatureBars>>,
};

// --- Filling height, volume and weight
constexpr ControlRow value_displayRows[] = {
    FrameRow(10, 6242, "Filling height"),
    ValueInFrame(10, 4684, "heightValue", 4685, 4686),
    QualityAndBar(10, 4687, "heightPDQ", 4688, 4689),
    FrameRow(130, 6154, "Volume"),
    ValueInFrame(130, 4690, "volumeValue", 4691, 4692),
    QualityAndBar(130, 4693, "volumePDQ", 4694, 4695),
    FrameRow(250, 6155, "Weight"),
    ValueInFrame(250, 4697, "weightValue", 4698, 4699),
    QualityAndBar(250, 4700, "weightPDQ", 4701, 4702),
};
// Volume and weight have one decimal as numbers but three in their bar rows: 12.3456 formats as
// 12.3 in field 4691 and as 12.346 for bar 4695. Height has three decimals in both places. The
// nine bar rows form three groups of value, minimum and maximum, for the bars 4689, 4695 and 4702.
constexpr ParamRow value_displayParams[] = {
    {heightValue, 4685, "%.3f", {.access = Access::ReadOnly, .unit = 4686}},
    {volumeValue, 4691, "%.1f", {.access = Access::ReadOnly, .unit = 4692}},
    {weightValue, 4698, "%.1f", {.access = Access::ReadOnly, .unit = 4699}},
    {heightPDQ, 4688},
    {volumePDQ, 4694},
    {weightPDQ, 4701},
    {heightValue, 4689, "%.3f", {.name = "heightValue"}},
    {firstBarMinimum, 4689, "%.3f", {.name = "height_bar_min"}},
    {firstBarMaximum, 4689, "%.3f", {.name = "height_bar_max"}},
    {volumeValue, 4695, "%.3f", {.name = "volumeValue"}},
    {secondBarMinimum, 4695, "%.3f", {.name = "volume_bar_min"}},
    {secondBarMaximum, 4695, "%.3f", {.name = "volume_bar_max"}},
    {weightValue, 4702, "%.3f", {.name = "weightValue"}},
    {thirdBarMinimum, 4702, "%.3f", {.name = "weight_bar_min"}},
    {thirdBarMaximum, 4702, "%.3f", {.name = "weight_bar_max"}},
    {upperRange_value_hoehe}, {lowerRange_value_hoehe}, {upperRange_value_volumen},
    {lowerRange_value_volumen}, {upperRange_value_gewicht}, {lowerRange_value_gewicht},
    {height_decimal_point}, {volume_decimal_point}, {weight_decimal_point}, {height_unit_changed},
    {volume_unit_changed}, {weight_unit_changed}, {refresh_level_values}, {refresh_height_range},
    {refresh_volume_range}, {refresh_weight_range},
};
constexpr ControlName value_displayNames[] = {
    {6242, "IDC_Frame_Display_Height"},
    {4684, "IDC_STATIC_MENU_S_VALUE_DISPLAY_HEIGHTVALUE"},
    {4687, "IDC_STATIC_MENU_S_VALUE_DISPLAY_HEIGHTPDQ"},
    {6154, "IDC_Frame_Display2_Temperature"},
    {4690, "IDC_STATIC_MENU_S_VALUE_DISPLAY_VOLUMEVALUE"},
    {4693, "IDC_STATIC_MENU_S_VALUE_DISPLAY_VOLUMEPDQ"},
    {6155, "IDC_Frame_Display_Weight"},
    {4697, "IDC_STATIC_MENU_S_VALUE_DISPLAY_WEIGHTVALUE"},
    {4700, "IDC_STATIC_MENU_S_VALUE_DISPLAY_WEIGHTPDQ"},
};
// The order of the bars follows the frames from top to bottom: height is first, volume second and
// weight third. The params above rely on the same assignment, for example thirdBarMinimum sits on
// the weight bar 4702, so both tables must be changed together.
constexpr BarEnd levelBars[] = {
    {lowerRange_value_hoehe, firstBarMinimum},
    {upperRange_value_hoehe, firstBarMaximum},
    {lowerRange_value_volumen, secondBarMinimum},
    {upperRange_value_volumen, secondBarMaximum},
    {lowerRange_value_gewicht, thirdBarMinimum},
    {upperRange_value_gewicht, thirdBarMaximum},
};
// The cyclic list holds the three range commands besides the values, and those ranges are the
// sources of the bar ends. The third frame ends at 250 + 110 = 360, which fits the height of 374.
constexpr PageDef value_display{
    .word = "menu_s_value_display", .script = 733, .titleId = 647, .title = "Measured values",
    .width = 290, .height = 374, .dialog = value_displayRows, .bitmapId = 634,
    .params = value_displayParams, .names = value_displayNames,
    .dynamic = {heightValue, volumeValue, weightValue, heightPDQ, volumePDQ, weightPDQ},
    .cyclic = {refresh_level_values, refresh_height_range, refresh_volume_range, refresh_weight_range},
    .create = &OwnClass<BarPageOf<levelBars>>,
};

// --- Pressure and status, never shown
constexpr ControlRow pressure_display_1Rows[] = {
    Row({Display(kBarDisplay, 4382, 20, 10, 269, 50)}),
    Row({Label(4396, "device_status", 20, 70), Display(kStatusDisplay, 4395, 20, 84, 269, 140)}),
};
// Here the ends of the bar are bound straight to the range parameters of the pressure, without the
// generic bar ends and the pair table that the pages above use.
constexpr ParamRow pressure_display_1Params[] = {
    {pressureValue, 4382, "%.3f", {.name = "pressureValue"}},
    {lowerRange_pressure, 4382, "%.3f", {.name = "lowerRange_pressure"}},
    {upperRange_pressure, 4382, "%.3f", {.name = "upperRange_pressure"}},
    {device_status, 4395},
    {command_3},
};
constexpr ControlName pressure_display_1Names[] = {
    {4396, "IDC_STATIC_MENU_S_PRESSURE_DISPLAY_1_DEVICE_STATUS"},
    {4382, "IDC_MENU_S_PRESSURE_DISPLAY_1BARVAL_PROCESS_DISPLAY1"},
};
// With no create entry this page keeps the default of PageDef, although it has a bar; there are no
// pairs to hand to a BarPageOf.
constexpr PageDef pressure_display_1{
    .word = "menu_s_pressure_display_1", .script = 625, .titleId = 621, .title = "Analog input",
    .width = 309, .height = 334, .dialog = pressure_display_1Rows,
    .params = pressure_display_1Params, .names = pressure_display_1Names,
    .dynamic = {pressureValue, device_status}, .cyclic = {command_3},
};

// A value above the chart.
constexpr ControlRow ChartedValue(int y, int label, const char* text, int value, int unit) {
    // Lines are placed 20 apart from 6 on, and the unit is 23 wide, from 232 to 255. With three
    // values the chart starts at 65, with two at 45.
    return Row({Label(label, text, 10, y), Value(value, 120, y), Unit(unit, 232, y, 23)});
}

// --- Curves of filling height, volume and weight
constexpr ControlRow ytRows[] = {
    ChartedValue(6, 4430, "heightValue", 4429, 4431),
    ChartedValue(26, 4434, "volumeValue", 4433, 4435),
    ChartedValue(46, 4437, "weightValue", 4436, 4438),
    Row({Display(kChart, 6128, 10, 65, 380, 247)}),
};
// The range limits have no control because the chart page gets them through levelCurves; the rows
// still list them as parameters of the page. The same holds for the unit flags and the refresh
// commands.
constexpr ParamRow ytParams[] = {
    {heightValue, 4429, "%.3f", {.access = Access::ReadOnly, .unit = 4431}},
    {volumeValue, 4433, "%.1f", {.access = Access::ReadOnly, .unit = 4435}},
    {weightValue, 4436, "%.1f", {.access = Access::ReadOnly, .unit = 4438}},
    {upperRange_value_hoehe}, {lowerRange_value_hoehe}, {upperRange_value_volumen},
    {lowerRange_value_volumen}, {upperRange_value_gewicht}, {lowerRange_value_gewicht},
    {height_unit_changed}, {volume_unit_changed}, {weight_unit_changed}, {refresh_level_values},
    {refresh_height_range}, {refresh_volume_range}, {refresh_weight_range},
};
constexpr ControlName ytNames[] = {
    {4430, "IDC_STATIC_MENU_S_YT_HEIGHTVALUE"},
    {4434, "IDC_STATIC_MENU_S_YT_VOLUMEVALUE"},
    {4437, "IDC_STATIC_MENU_S_YT_WEIGHTVALUE"},
};
// An entry gives the name, the value to plot, its text, the color, and then the lower and the
// upper limit. The limits are the last two fields and have the same kind of value, so their order
// is all that distinguishes them.
constexpr Curve levelCurves[] = {
    {"height", heightValue, kHeightText, kBlue, lowerRange_value_hoehe, upperRange_value_hoehe},
    {"volume", volumeValue, kVolumeText, kRed, lowerRange_value_volumen, upperRange_value_volumen},
    {"weight", weightValue, kWeightText, kGreen, lowerRange_value_gewicht, upperRange_value_gewicht},
};
// Of the refresh commands in the params only the one for the values is cyclic here, unlike on the
// measured values page, which lists the ranges as well. The chart spans 10 to 390 across and ends
// at 65 + 247 = 312, leaving a margin of 10.
constexpr PageDef yt{
    .word = "menu_s_yt", .script = 645, .titleId = 641, .title = "Y t diagram",
    .width = 400, .height = 322, .dialog = ytRows,
    .params = ytParams, .names = ytNames,
    .dynamic = {heightValue, volumeValue, weightValue}, .cyclic = {refresh_level_values},
    .create = &OwnClass<ChartPageOf<levelCurves>>,
};

// --- Curves of pressure and static pressure
constexpr ControlRow yt_pressureRows[] = {
    ChartedValue(6, 4704, "pressureValue", 4703, 4705),
    If(WithStaticPressure, ChartedValue(26, 4707, "staticPressureValue", 4706, 4708)),
    Row({Display(kChart, 6243, 10, 45, 380, 265)}),
};
// Only the two numbers have controls. Both pairs of limits are listed without one: the pressure
// limits are passed to PressureCurve below.
constexpr ParamRow yt_pressureParams[] = {
    {pressureValue, 4703, "%.3f", {.access = Access::ReadOnly, .unit = 4705}},
    {staticPressureValue, 4706, "%.3f", {.access = Access::ReadOnly, .unit = 4708}},
    {lowerRange_value_press}, {upperRange_value_press}, {staticPressureUSL}, {staticPressureLSL},
    {press_unit_changed}, {staticPressure_unit_changed}, {refresh_pressure_value}, {refresh_pressure_range},
};
constexpr ControlName yt_pressureNames[] = {
    {4704, "IDC_STATIC_MENU_S_YT_PRESSURE_PRESSUREVALUE"},
    {4707, "IDC_STATIC_MENU_S_YT_PRESSURE_STATICPRESSUREVALUE"},
};
// The pressure curve is built from the limits passed in, lower first, while the static pressure
// curve is a ready constant. Both are in the array whatever WithStaticPressure says; that
// condition is applied to the row with the number.
constexpr Curve pressureCurves[] = {
    PressureCurve(lowerRange_value_press, upperRange_value_press),
    staticPressureCurve,
};
// The range is refreshed cyclically along with the value, and it is the same range that scales the
// pressure curve.
constexpr PageDef yt_pressure{
    .word = "menu_s_yt_pressure", .script = 739, .titleId = 735, .title = "Y t diagram",
    .width = 400, .height = 322, .dialog = yt_pressureRows, .bitmapId = 644,
    .params = yt_pressureParams, .names = yt_pressureNames,
    .dynamic = {pressureValue, staticPressureValue}, .cyclic = {refresh_pressure_value, refresh_pressure_range},
    .create = &OwnClass<ChartPageOf<pressureCurves>>,
};

// --- Curves of temperature and ATC temperature
constexpr ControlRow yt_temperatureRows[] = {
    ChartedValue(6, 4710, "temperatureValue", 4709, 4711),
    If(WithAtc, ChartedValue(26, 4713, "atcTemperatureValue", 4712, 4714)),
    Row({Display(kChart, 6244, 10, 45, 380, 267)}),
};
// temperatureLSL and temperatureUSL have no field on this page; they are here as the limits of the
// first curve.
constexpr ParamRow yt_temperatureParams[] = {
    {temperatureValue, 4709, "%.1f", {.access = Access::ReadOnly, .unit = 4711}},
    {atcTemperatureValue, 4712, "%.1f", {.access = Access::ReadOnly, .unit = 4714}},
    {temperatureLSL}, {temperatureUSL}, {atcTemperatureLSL}, {atcTemperatureUSL}, {temp_unit_changed},
    {refresh_temperature_limits}, {refresh_temperature_value}, {temperatureUnits},
};
constexpr ControlName yt_temperatureNames[] = {
    {4710, "IDC_STATIC_MENU_S_YT_TEMPERATURE_TEMPERATUREVALUE"},
    {4713, "IDC_STATIC_MENU_S_YT_TEMPERATURE_ATCTEMPERATUREVALUE"},
};
// Same scheme as for pressure: the first curve receives its limits here, and the second brings its
// own definition.
constexpr Curve temperatureCurves[] = {
    TemperatureCurve(temperatureLSL, temperatureUSL),
    atcTemperatureCurve,
};
// Both cyclic commands come from the params above, limits before values. A command added here
// needs a row there too, as each cyclic command of the pages above has.
constexpr PageDef yt_temperature{
    .word = "menu_s_yt_temperature", .script = 745, .titleId = 741, .title = "Y t diagram",
    .width = 400, .height = 322, .dialog = yt_temperatureRows, .bitmapId = 644,
    .params = yt_temperatureParams, .names = yt_temperatureNames,
    .dynamic = {temperatureValue, atcTemperatureValue},
    .cyclic = {refresh_temperature_limits, refresh_temperature_value},
    .create = &OwnClass<ChartPageOf<temperatureCurves>>,
};

// clang-format on

}  // namespace pages
