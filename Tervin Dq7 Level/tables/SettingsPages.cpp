// Pages that show and change the device's settings.

#include "Tervin Dq7 Level/pages/DisplayLayout.h"
#include "Tervin Dq7 Level/pages/MeasuringRate.h"
#include "Tervin Dq7 Level/tables/PageChanges.h"
#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/pages/Rows.h"

namespace level::changes {

using namespace pages;
using namespace ids;

// clang-format off

// --- Device
constexpr ControlRow ident_deviceRows[] = {FamilyRows, ValueRow(130, 4056, "write_protect", 4055)};
// FamilyParams stands for the family's rows, and write_protect is added after them; 4055 is the
// value control of the row at 130.
constexpr ParamRow ident_deviceParams[] = {FamilyParams, {write_protect, 4055}};
constexpr PageChanges ident_device{.dialog = ident_deviceRows, .params = ident_deviceParams};

// --- Units. The static pressure comes last, so that a pressure transmitter has it below its other rows.
constexpr ControlRow ident_messungRows[] = {
    If(Level, ChoiceRow(10, 4064, "heightUnits", 4072)),
    If(Level, ChoiceRow(30, 4068, "volumeUnits", 4073)),
    If(Level, ChoiceRow(50, 4069, "weightUnits", 4074)),
    If(Level, ChoiceRow(70, 4070, "densityUnits", 4075)),
    If(Always, ChoiceRow(90, 4062, "pressureUnits", 4061)),
    If(Always, ChoiceRow(130, 4066, "temperatureUnits", 4065)),
    If(WithStaticPressure, ChoiceRow(110, 4071, "staticPressureUnits", 4076)),
};
// Rows and parameters meet by control number, not by place: the dialog names temperature (4065)
// before static pressure (4076), this list the other way round. The parameters have no condition,
// though the dialog leaves the four level units out for a pressure transmitter.
constexpr ParamRow ident_messungParams[] = {
    {heightUnits, 4072},
    {volumeUnits, 4073},
    {weightUnits, 4074},
    {densityUnits, 4075},
    {pressureUnits, 4061},
    {staticPressureUnits, 4076},
    {temperatureUnits, 4065},
};
constexpr PageChanges ident_messung{.dialog = ident_messungRows, .params = ident_messungParams};

// --- Decimals
constexpr ControlRow ident_anzeigeoberflaecheRows[] = {
    If(Level, ValueRow(10, 4303, "height_decimal_point", 6159)),
    If(Level, ValueRow(30, 4304, "volume_decimal_point", 4310)),
    If(Level, ValueRow(50, 4305, "weight_decimal_point", 4311)),
    If(Level, ValueRow(70, 4306, "density_decimal_point", 4312)),
    If(Always, ValueRow(90, 4302, "process_decimal_point", 4301)),
    If(Always, ValueRow(130, 4308, "temperature_decimal_point", 4314)),
    If(WithStaticPressure, ValueRow(110, 4307, "staticPressure_decimal_point", 4313)),
};
// A number of decimals is a whole number, hence "%d". The controls run from 4310 to 4314 with two
// exceptions, 6159 for the height and 4301 for the process value.
constexpr ParamRow ident_anzeigeoberflaecheParams[] = {
    {height_decimal_point, 6159, "%d"},
    {volume_decimal_point, 4310, "%d"},
    {weight_decimal_point, 4311, "%d"},
    {density_decimal_point, 4312, "%d"},
    {process_decimal_point, 4301, "%d"},
    {staticPressure_decimal_point, 4313, "%d"},
    {temperature_decimal_point, 4314, "%d"},
};
constexpr PageChanges ident_anzeigeoberflaeche{
    .dialog = ident_anzeigeoberflaecheRows, .params = ident_anzeigeoberflaecheParams};

// --- Pressure sensor
constexpr ControlRow ident_druckmessung_1Rows[] = {FamilyRows, ChoiceRow(50, 4076, "Sensor messrate", 4075)};
// Control numbers hold for one dialog only: 4075 is Sensor_messrate here and the density unit in
// ident_messung.
constexpr ParamRow ident_druckmessung_1Params[] = {FamilyParams, {Sensor_messrate, 4075}};
constexpr PageChanges ident_druckmessung_1{
    .dialog = ident_druckmessung_1Rows, .params = ident_druckmessung_1Params,
    .create = &OwnClass<MeasuringRate>};

// --- Characteristic curve of a pressure transmitter. It reads what that of a level transmitter reads.
constexpr ParamRow ident_kennlinie_pressureParams[] = {{transfer_function_press, 4099}};
// There is no FamilyParams, so transfer_function_press is the whole list. No other page in these
// tables sets menu.
constexpr PageChanges ident_kennlinie_pressure{.params = ident_kennlinie_pressureParams, .menu = 11};

// --- Its points
constexpr auto output_table_pressureRows = TableRows<kPoints>(245, 50);
// A function cannot return a plain array, so auto takes whatever type TableParams gives. Rows and
// parameters both have to take kPoints (64), or controls and parameters would no longer pair up.
// Transfers.cpp and Variants.cpp write the 64, and the 63 after the first point, as plain numbers,
// so a new count has to be changed there too.
constexpr auto output_table_pressureParams = TableParams<kPoints>();
constexpr PageChanges output_table_pressure{
    .dialog = output_table_pressureRows, .params = output_table_pressureParams};

// --- Measuring range of the quantity that the current output follows. A pressure transmitter has no choice.
constexpr tables::When ForPressure{tables::AnyVariant, {{rangeSelector_10208, {0}}}};
// The four conditions ask one parameter for different values, so at most one holds. The value 1
// has no condition here.
constexpr tables::When ForHeight{tables::AnyVariant, {{rangeSelector_10208, {2}}}};
constexpr tables::When ForVolume{tables::AnyVariant, {{rangeSelector_10208, {3}}}};
// The same numbers stand in OfPressure to OfWeight in Variants.cpp, which pick the group of the
// documentation; keep both in step.
constexpr tables::When ForWeight{tables::AnyVariant, {{rangeSelector_10208, {4}}}};

// Four rows share position 30 and four share 50, which works only because their conditions exclude
// one another. With the selector at 3, lowerRange_volume stands at 30 and upperRange_volume at 50.
// A pressure transmitter has no row for the choice; its setup in Variants.cpp sets the selector to
// 0, and that is what makes ForPressure hold.
constexpr ControlRow ident_messbereichRows[] = {
    If(Level, ChoiceRow(10, 4090, "Output value", 6160)),
    If(ForPressure, ValueRow(30, 4088, "lowerRange_pressure", 4087, 4089)),
    If(ForHeight, ValueRow(30, 4606, "lowerRange_height", 4607, 4608)),
    If(ForVolume, ValueRow(30, 4612, "lowerRange_volume", 4613, 4614)),
    If(ForWeight, ValueRow(30, 4618, "lowerRange_weight", 4619, 4620)),
    If(ForPressure, ValueRow(50, 4092, "upperRange_pressure", 4091, 4093)),
    If(ForHeight, ValueRow(50, 4609, "upperRange_height", 4610, 4611)),
    If(ForVolume, ValueRow(50, 4615, "upperRange_volume", 4616, 4617)),
    If(ForWeight, ValueRow(50, 4621, "upperRange_weight", 4622, 4623)),
    If(Always, ValueRow(70, 4094, "lowerEnd_point", 4095, 4096)),
    If(Always, ValueRow(90, 4097, "upperEnd_point", 4098, 4099)),
    If(Always, ChoiceRow(110, 4100, "alarm_code", 6161)),
};
// The pressure range and the end points have no row of their own here, so their controls, such as
// 4087 and 4095, rest on FamilyParams.
constexpr ParamRow ident_messbereichParams[] = {
    {rangeSelector_10208, 6160},
    {lowerRange_value_hoehe, 4607, "%.3f", {.unit = 4608}},
    {upperRange_value_hoehe, 4610, "%.3f", {.unit = 4611}},
    {lowerRange_value_volumen, 4613, "%.3f", {.unit = 4614}},
    {upperRange_value_volumen, 4616, "%.3f", {.unit = 4617}},
    {lowerRange_value_gewicht, 4619, "%.3f", {.unit = 4620}},
    {upperRange_value_gewicht, 4622, "%.3f", {.unit = 4623}},
    FamilyParams,
};
constexpr PageChanges ident_messbereich{.dialog = ident_messbereichRows, .params = ident_messbereichParams};

// --- Units of the display on the device
constexpr ControlRow ident_anzeigeeinheitenRows[] = {
    If(Level, ChoiceRow(10, 4655, "varLCD_heightunit", 4654)),
    If(Level, ChoiceRow(30, 4657, "varLCD_volumeunit", 4656)),
    If(Level, ChoiceRow(50, 4659, "varLCD_weightunit", 4658)),
    If(Level, ChoiceRow(70, 4661, "varLCD_densityunit", 4660)),
    If(Always, ChoiceRow(90, 4663, "varLCD_pressunit", 4662)),
    If(Always, ChoiceRow(130, 4667, "varLCD_tempunit", 4666)),
    If(WithStaticPressure, ChoiceRow(110, 4665, "varLCD_staticpressureunit", 4664)),
};
// Here each choice has the number just below that of its label: 4655 labels 4654, 4667 labels
// 4666.
constexpr ParamRow ident_anzeigeeinheitenParams[] = {
    {heightDisplayUnit, 4654},
    {volumeDisplayUnit, 4656},
    {weightDisplayUnit, 4658},
    {densityDisplayUnit, 4660},
    {varLCD_pressunit, 4662},
    {staticPressureDisplayUnit, 4664},
    {varLCD_tempunit, 4666},
};
constexpr PageChanges ident_anzeigeeinheiten{
    .dialog = ident_anzeigeeinheitenRows, .params = ident_anzeigeeinheitenParams};

// --- Its layout
constexpr ControlRow ident_darstellungRows[] = {FamilyRows, ChoiceRow(130, 4248, "Anzeige_S4", 4247, 150)};
constexpr ParamRow ident_darstellungParams[] = {FamilyParams, {Anzeige_S4, 4247}};
constexpr PageChanges ident_darstellung{
    .dialog = ident_darstellungRows, .params = ident_darstellungParams, .create = &OwnClass<DisplayLayout>};

// --- Display module
constexpr ControlRow ident_LCDmodulRows[] = {
    ValueRow(10, 4256, "varLCD_present", 4255),
    ValueRow(30, 4260, "LCD_Seriennummer", 4259),
    ValueRow(50, 4264, "LCD_Software_Revision", 4263),
    ValueRow(70, 4268, "LCD_Hardware_Revision", 4267),
};
// The dialog lists its four rows without FamilyRows, while the parameters still take in
// FamilyParams, which leaves 4259, 4263 and 4267 to the family.
constexpr ParamRow ident_LCDmodulParams[] = {{varLCD_present, 4255}, FamilyParams};
constexpr PageChanges ident_LCDmodul{.dialog = ident_LCDmodulRows, .params = ident_LCDmodulParams};

// clang-format on

}  // namespace level::changes
