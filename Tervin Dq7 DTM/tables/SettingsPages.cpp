// Pages that show and change the device's settings.

#include "Tervin Dq7 DTM/pages/PointTable.h"
#include "Tervin Dq7 DTM/tables/PageChanges.h"
#include "family/pages/Rows.h"
#include "family/pages/SensorRate.h"

namespace dq7::changes {

using namespace pages;
using namespace ids;

// clang-format off

// --- Device
constexpr ControlRow ident_deviceRows[] = {FamilyRows, ValueRow(130, 4056, "write_protect", 4055)};
// 4055 must be the value control of the ValueRow above, its last number there; 4056 is only the
// label beside it.
constexpr ParamRow ident_deviceParams[] = {FamilyParams, {write_protect, 4055}};
// Designated initializers have to keep the order in which PageChanges declares its members, or
// this does not compile. Members left out, such as the height here, keep their defaults.
constexpr PageChanges ident_device{.dialog = ident_deviceRows, .params = ident_deviceParams};

// --- Pressure sensor
constexpr ControlRow ident_druckmessung_1Rows[] = {
    ValueRow(10, 4072, "Sensor_type_define", 4071),
    ValueRow(30, 4084, "Nennmessbereich", 4085),
    ChoiceRow(50, 4076, "Sensor_messrate", 4075),
    ValueRow(70, 4080, "pressureDampingValue", 4079, 4081),
};
// Here the label of Nennmessbereich has the lower number, 4084, and the value the higher, 4085.
// The other rows have it the other way round, so copy numbers with care. "%s" goes with a text,
// "%.1f" with a number.
constexpr ParamRow ident_druckmessung_1Params[] = {
    {Sensor_type_define, 4071},
    {Nennmessbereich, 4085, "%s"},
    {Sensor_messrate, 4075},
    {pressureDampingValue, 4079, "%.1f", {.unit = 4081}},
};
// Keyed by the label's number, 4084, not by that of the value.
constexpr ControlName ident_druckmessung_1Names[] = {
    {4084, "IDC_STATIC_MENU_S_IDENT_DRUCKMESSUNG_1_NENNMESSBEREICH"},
};
// The only sensor page here with a class of its own: SensorRate adds behaviour that the tables
// cannot express. The height leaves room below the last row, which starts at 70.
constexpr PageChanges ident_druckmessung_1{
    .height = 100, .dialog = ident_druckmessung_1Rows, .params = ident_druckmessung_1Params,
    .names = ident_druckmessung_1Names, .create = &OwnClass<SensorRate>};

// --- Nominal range
constexpr ControlRow ident_nennbereichRows[] = {
    ValueRow(10, 4600, "pressureLSL", 4601, 6129),
    ValueRow(30, 4602, "pressureUSL", 4603, 4087),
    ValueRow(50, 4604, "pressureMinimumSpan", 4605, 4088),
};
// "%.3f" turns the minimum span's start of 0.01 into 0.010. Each unit number repeats the last
// argument of its ValueRow; 6129 is out of sequence but matches the row for pressureLSL.
constexpr ParamRow ident_nennbereichParams[] = {
    {pressureLSL, 4601, "%.3f", {.unit = 6129}},
    {pressureUSL, 4603, "%.3f", {.unit = 4087}},
    {pressureMinimumSpan, 4605, "%.3f", {.unit = 4088}},
};
// 4087 and 4088 are units on this page, but a value and a label on ident_messbereich, so a control
// number has to be read together with its page.
constexpr PageChanges ident_nennbereich{.dialog = ident_nennbereichRows, .params = ident_nennbereichParams};

// --- Measuring range
constexpr ControlRow ident_messbereichRows[] = {
    ValueRow(10, 4088, "lowerRange_pressure", 4087, 4089),
    ValueRow(30, 4092, "upperRange_pressure", 4091, 4093),
};
// Value and unit controls lie two apart, 4087 with 4089 and 4091 with 4093; the number between
// them is not used for the unit.
constexpr ParamRow ident_messbereichParams[] = {
    {lowerRange_value, 4087, "%.3f", {.unit = 4089}},
    {upperRange_value, 4091, "%.3f", {.unit = 4093}},
};
constexpr PageChanges ident_messbereich{.dialog = ident_messbereichRows, .params = ident_messbereichParams};

// --- Characteristic curve and the limits of the output current
constexpr ControlRow ident_kennlinieRows[] = {
    ChoiceRow(10, 4100, "transfer_function", 4099),
    ValueRow(30, 4102, "lowerEnd_point", 4103, 4105),
    ValueRow(50, 4106, "upperEnd_point", 4107, 4109),
};
// The choice has neither format nor unit, while the two currents have both. With three decimals
// the upper limit's start of 20.8 reads 20.800.
constexpr ParamRow ident_kennlinieParams[] = {
    {transfer_function, 4099},
    {lowerEnd_point, 4103, "%.3f", {.unit = 4105}},
    {upperEnd_point, 4107, "%.3f", {.unit = 4109}},
};
constexpr ControlName ident_kennlinieNames[] = {
    {4102, "IDC_STATIC_MENU_S_IDENT_KENNLINIE_LOWEREND_POINT"},
    {4106, "IDC_STATIC_MENU_S_IDENT_KENNLINIE_UPPEREND_POINT"},
};
constexpr PageChanges ident_kennlinie{
    .dialog = ident_kennlinieRows, .params = ident_kennlinieParams, .names = ident_kennlinieNames};

// --- Its points
constexpr PageChanges output_table{
    .dialog = tableRows, .params = tableParams, .create = &OwnClass<PointTable>};

// --- Decimals
constexpr ControlRow ident_anzeigeoberflaecheRows[] = {ChoiceRow(10, 4302, "process_decimal_point", 4301)};
// The same control number, 4301, closes the ChoiceRow above; a change has to be made in both
// places.
constexpr ParamRow ident_anzeigeoberflaecheParams[] = {{process_decimal_point, 4301}};
constexpr PageChanges ident_anzeigeoberflaeche{
    .dialog = ident_anzeigeoberflaecheRows, .params = ident_anzeigeoberflaecheParams};

// --- The display on the device, with its units
constexpr ControlRow DisplayRow(int y, int label, const char* text, int value) {
    // Label and choice share one line. The label runs from 20 to 147, which leaves 20 units before
    // the choice at 167. The function has to be constexpr because the constexpr table below calls
    // it.
    return Row({Label(label, text, 20, y, 127), Choice(value, 167, y)});
}
// The page's own rows start at 90 and follow at intervals of 20, after the rows that FamilyRows
// stands for.
constexpr ControlRow ident_anzeigemodulRows[] = {
    FamilyRows,
    DisplayRow(90, 4214, "varLCD_pressunit", 4213),
    DisplayRow(110, 4218, "varLCD_tempunit", 4217),
    DisplayRow(130, 4222, "varLCD_decimal_point", 4221),
};
// Each own row also names its label, which must be the number given to DisplayRow: value 4213 goes
// with label 4214, 4217 with 4218 and 4221 with 4222.
constexpr ParamRow ident_anzeigemodulParams[] = {
    FamilyParams,
    {varLCD_pressunit, 4213, "", {.label = 4214}},
    {varLCD_tempunit, 4217, "", {.label = 4218}},
    {varLCD_decimal_point, 4221, "", {.label = 4222}},
};
constexpr ControlName ident_anzeigemodulNames[] = {
    {4214, "IDC_STATIC_MENU_S_IDENT_ANZEIGEMODUL_VARLCD_PRESSUNIT"},
    {4218, "IDC_STATIC_MENU_S_IDENT_ANZEIGEMODUL_VARLCD_TEMPUNIT"},
    {4222, "IDC_STATIC_MENU_S_IDENT_ANZEIGEMODUL_VARLCD_DECIMAL_POINT"},
};
// With the last row at 130, a further one at 150 would leave only 19 units to the bottom edge, so
// the height would probably have to grow with it.
constexpr PageChanges ident_anzeigemodul{
    .height = 169, .dialog = ident_anzeigemodulRows, .params = ident_anzeigemodulParams,
    .names = ident_anzeigemodulNames};

// --- What it shows
constexpr ControlRow ident_darstellungRows[] = {
    ChoiceRow(10, 4228, "Anzeigemodus", 4227),
    ChoiceRow(30, 4232, "Hauptwert", 4231),
    ChoiceRow(50, 4236, "Anzeige_S1", 4235, 150),
    ChoiceRow(70, 4240, "Anzeige_S2", 4239, 150),
    ChoiceRow(90, 4244, "Anzeige_S3", 4243, 150),
    ChoiceRow(110, 4248, "Anzeige_S4", 4247, 150),
};
// Same order as the choices above. The four side values pass an extra 150 to ChoiceRow there,
// which has no counterpart in these rows.
constexpr ParamRow ident_darstellungParams[] = {
    {Anzeigemodus, 4227},
    {Hauptwert, 4231},
    {Anzeige_S1, 4235},
    {Anzeige_S2, 4239},
    {Anzeige_S3, 4243},
    {Anzeige_S4, 4247},
};
constexpr PageChanges ident_darstellung{
    .dialog = ident_darstellungRows, .params = ident_darstellungParams};

// --- Display module
constexpr ControlRow ident_LCDmodulRows[] = {
    ValueRow(10, 4256, "varLCD_present", 4255),
    ValueRow(30, 4260, "LCD_Seriennummer", 4259),
    ValueRow(50, 4264, "LCD_Software_Revision", 4263),
    ValueRow(70, 4268, "LCD_Hardware_Revision", 4267),
};
// The page lays out four values, but only 4255 has its parameter written out here. Before changing
// 4259, 4263 or 4267, check them against what FamilyParams stands for.
constexpr ParamRow ident_LCDmodulParams[] = {{varLCD_present, 4255}, FamilyParams};
constexpr PageChanges ident_LCDmodul{.dialog = ident_LCDmodulRows, .params = ident_LCDmodulParams};

// clang-format on

}  // namespace dq7::changes
