// What the Dq7 has beside the parameters of the family.

#include "Tervin Dq7 Level/tables/Choices.h"
#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"

namespace level {
namespace {

using namespace tables;

// clang-format off
constexpr Parameter kParameters[] = {
    // Names of the DTM and the device
    {1, "Tag", VT_BSTR, BaseValue, {.value = "Tervin Dq7"}},
    {990, "Device", VT_BSTR, BaseValue | Transient, {.limits = {0, 21}, .start = "Tervin Dq7"}},
    {753, "device_type", VT_UI2, Readable, {.choices = DeviceTypes, .start = 32747}},
    {826, "tag", VT_BSTR, Setting, {.packed = true, .limits = {6, 8}, .start = "TervinDq"}},
    {845, "descriptor", VT_BSTR, Setting, {.packed = true, .limits = {12, 16}, .start = "?"}},
    {258, "descriptor_ID", VT_BSTR, Setting,
     {.packed = true, .limits = {12, 16}, .start = "KEMRA TERVIN DQ7"}},
    {230, "LCD_Seriennummer", VT_BSTR, Readable, {.limits = {8, 8}, .start = "13a00000"}},
    {236, "CPU_Seriennummer", VT_BSTR, Readable, {.limits = {8, 8}, .start = "13c00000"}},
    // Display
    {213, "varLCD_Language", VT_UI1, Setting, {.choices = DisplayLanguages}},
    {218, "varLCD_pressunit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {224, "Anzeigemodus", VT_UI1, Setting, {.choices = DisplayLayouts, .start = 5}},
    {225, "Hauptwert", VT_UI1, Setting, {.choices = MainDisplayValues, .start = 1}},
    {226, "Anzeige_S1", VT_UI1, Setting, {.choices = FourthDisplayLine, .start = 2}},
    {227, "Anzeige_S2", VT_UI1, Setting, {.choices = FourthDisplayLine, .start = 3}},
    {228, "Anzeige_S3", VT_UI1, Setting, {.choices = FourthDisplayLine, .start = 5}},
    // Sensor and loop
    {263, "Sensor_type_define", VT_UI1, Readable, {.choices = SensorTypes}},
    {754, "write_protect", VT_UI1, Readable, {.choices = OffOn}},
    {862, "transfer_function", VT_UI1, Setting, {.choices = TransferFunctions}},
    {880, "xyz_Strom_loc2_Id", VT_R4, Setting, {.limits = {3.55, 21.5}, .start = 4, .unit = "mA"}},
    {10280, "lowerLimit_point", VT_R4, Setting, {.limits = {3.8, 4}, .start = 3.8, .unit = "mA"}},
    {10281, "upperLimit_point", VT_R4, Setting, {.limits = {20, 21}, .start = 20.5, .unit = "mA"}},
    // Units
    {286, "pressureUnits", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {331, "temperatureUnits", VT_UI1, Setting, {.choices = TemperatureUnits, .start = 32}},
    {322, "pressureUnits_trimm", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {324, "pressureMinMaxUnit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {327, "primary_analog_units", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {10130, "staticPressureUnits", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {10194, "staticPressureMinMaxUnit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {10222, "staticPressureDisplayUnit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    // Height, volume and weight, which the output may follow
    {10208, "staticPressureMinMaxUnit", VT_UI1, Setting, {.choices = RangeQuantities, .start = 2}},
    {10228, "height_decimal_point", VT_UI1, Setting, {.limits = {0, 7}, .start = 3}},
    {10229, "volume_decimal_point", VT_UI1, Setting, {.limits = {0, 7}, .start = 1}},
    {10239, "heightValue", VT_R4, Setting | Transient,
     {.unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10240, "volumeValue", VT_R4, Setting | Transient,
     {.unit = ids::volumeUnits, .decimals = ids::volume_decimal_point}},
    {10236, "heightOffset_Id", VT_R4, Setting,
     {.limits = {-999, 999}, .unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10180, "height_min", VT_R4, Setting, {.unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10181, "height_max", VT_R4, Setting, {.unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10183, "volume_min", VT_R4, Setting, {.unit = ids::volumeUnits, .decimals = ids::volume_decimal_point}},
    {10184, "volume_max", VT_R4, Setting, {.unit = ids::volumeUnits, .decimals = ids::volume_decimal_point}},
    {10159, "upperRange_height", VT_R4, Setting,
     {.start = 1, .unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10160, "lowerRange_height", VT_R4, Setting,
     {.unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10162, "upperRange_volume", VT_R4, Setting,
     {.start = 1, .unit = ids::volumeUnits, .decimals = ids::volume_decimal_point}},
    {10163, "lowerRange_volume", VT_R4, Setting,
     {.unit = ids::volumeUnits, .decimals = ids::volume_decimal_point}},
    // Ranges by quantity
    {10266, "upperRange_value_press", VT_R4, Setting, {.unit = 286, .decimals = 221}},
    {10267, "lowerRange_value_press", VT_R4, Setting, {.unit = 286, .decimals = 221}},
    {10268, "upperRange_value_hoehe", VT_R4, Setting,
     {.unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10269, "lowerRange_value_hoehe", VT_R4, Setting,
     {.unit = ids::heightUnits, .decimals = ids::height_decimal_point}},
    {10270, "upperRange_value_volumen", VT_R4, Setting,
     {.unit = ids::volumeUnits, .decimals = ids::volume_decimal_point}},
    {10271, "lowerRange_value_volumen", VT_R4, Setting,
     {.unit = ids::volumeUnits, .decimals = ids::volume_decimal_point}},
    {10272, "upperRange_value_gewicht", VT_R4, Setting,
     {.unit = ids::weightUnits, .decimals = ids::weight_decimal_point}},
    {10273, "lowerRange_value_gewicht", VT_R4, Setting,
     {.unit = ids::weightUnits, .decimals = ids::weight_decimal_point}},
    // The shape of the tank: heights and what the tank holds up to there
    {345, "varNoUserPoints", VT_UI1, Setting, {.choices = PointCounts, .start = 2}},
    {10073, "varNoUserPoints_Shadow", VT_UI1, Setting | Internal, {.choices = PointCounts, .start = 2}},
    {348, "varPerc1", VT_R4, Setting,
     {.start = 999, .unit = ids::heightUnits, .decimals = ids::height_decimal_point, .count = 64}},
    {412, "varCurr1", VT_R4, Setting,
     {.start = 99999, .unit = ids::volumeUnits, .decimals = ids::volume_decimal_point, .count = 64}},
    {10069, "Array_Perc_Value_Id", VT_R4, Setting, {.limits = {-999, 999}, .unit = ids::heightUnits}},
    {10070, "Array_Curr_Value_Id", VT_R4, Setting, {.limits = {-99999, 99999}, .unit = ids::volumeUnits}},
    // The characteristic of a pressure transmitter
    {10304, "varNoUserPoints_ShadowPres", VT_UI1, Setting | Internal, {.choices = PointCounts, .start = 2}},
    // Status
    {761, "extended_fld_device_status", VT_UI1, Readable, {.bits = ExtendedDeviceStatus}},
    {850, "device_specific_status_0", VT_UI1, Readable | Transient, {.bits = InitialisationStatus}},
    {851, "device_specific_status_1", VT_UI1, Readable | Transient, {.bits = ConverterStatus}},
    {853, "device_specific_status_3", VT_UI1, Readable | Transient, {.bits = ConnectionStatus}},
    {885, "device_specific_status2_11", VT_UI1, Readable | Transient, {.bits = StoredConditionStatus}},
    {887, "device_specific_status2_5", VT_UI1, Setting | Transient, {.bits = StoredInitialisationStatus}},
    {888, "device_specific_status2_6", VT_UI1, Setting | Transient, {.bits = StoredConverterStatus}},
    // Commands
    {10092, "command_41", ByteArray, WriteCommand, {.start = "00"}},
    // Code lists
    {675, "units_code", VT_UI1, Setting | Internal, {.choices = UnitCodes, .start = 32}},
    {677, "units_code_pressure", VT_UI1, Setting | Internal, {.choices = PressureUnitCodes, .start = 1}},
    {774, "burst_trigger_units", VT_UI1, Setting | Internal, {.choices = TriggerUnitCodes, .start = 1}},
    {811, "trend_digital_units", VT_UI1, Readable | Internal, {.choices = TriggerUnitCodes, .start = 1}},
};
// clang-format on

}  // namespace

// Tables() puts these behind the parameters of the family. The other tables refer to a parameter
// by its number, plainly or through ids, so a new number has to be carried into the relations,
// rules, decimals and pages as well. An entry with a count takes up a run of numbers: varPerc1 has
// 348 to 411 and varCurr1 has 412 to 475, so the first cannot grow beyond 64 without running into
// the second. Go by the number and not by the name, as 10194 and 10208 bear the same name but
// offer different choices.
std::span<const Parameter> Parameters() {
    // Limits bound the value of a number but the length of a text. For packed texts the pair is
    // bytes and characters: four characters of six bits fit into three bytes, so 8 characters take
    // 6 and 16 take 12. A unit is either a fixed text such as "mA" or the parameter that holds it,
    // as 286 does for the pressure ranges. Start values work together with the rules: 10208 starts
    // at 2, which makes the height range 10159 and 10160 available, while 0 would give 277 and
    // 278, 3 the volume range and 4 the weight range.
    return kParameters;
}

}  // namespace level
