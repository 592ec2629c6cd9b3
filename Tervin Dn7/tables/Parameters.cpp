// The parameters of the pressure transmitter Dn7 and the temperature transmitter Dv7 that other transmitters
// do not have, or have otherwise.

#include "Tervin Dn7/tables/Choices.h"
#include "Tervin Dn7/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dn7 {
namespace {

using namespace tables;

// clang-format off
constexpr Parameter kParameters[] = {
    // Base values of every DTM
    {1, "Tag", VT_BSTR, BaseValue, {.value = "TERVIN Dn7"}},
    {990, "Device", VT_BSTR, BaseValue | Transient, {.limits = {0, 21}, .start = "TERVIN Dn7"}},

    // Identity and revisions of the device
    {753, "device_type", VT_UI2, Readable, {.choices = DeviceTypes, .start = 32746}},

    // Texts and numbers that name the device
    {826, "tag", VT_BSTR, Setting, {.packed = true, .limits = {6, 8}, .start = "TERIVNDN"}},
    {845, "descriptor", VT_BSTR, Setting, {.packed = true, .limits = {12, 16}, .start = "KEMRA GMBH KEHL"}},
    {258, "descriptor_ID", VT_BSTR, Setting,
     {.packed = true, .limits = {12, 16}, .start = "KEMRA TERVIN Dn7"}},

    // Modules: display, processor, sensor
    {230, "LCD_Seriennummer", VT_BSTR, Readable, {.limits = {8, 8}, .start = "13d00000"}},
    {236, "CPU_Seriennummer", VT_BSTR, Readable, {.limits = {8, 8}, .start = "13k00000"}},

    // Local display
    {213, "varLCD_Language", VT_UI1, Setting, {.choices = DisplayLanguages}},
    {218, "varLCD_pressunit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {224, "Anzeigemodus", VT_UI1, Setting, {.choices = DisplayLayouts, .start = 2}},
    {225, "Hauptwert", VT_UI1, Setting, {.choices = MainDisplayValues, .start = 1}},
    {226, "Anzeige_S1", VT_UI1, Setting, {.choices = DisplayLines, .start = 2}},
    {227, "Anzeige_S2", VT_UI1, Setting, {.choices = DisplayLines, .start = 3}},
    {228, "Anzeige_S3", VT_UI1, Setting, {.choices = DisplayLines, .start = 5}},

    // Decimals
    {10228, "height_decimal_point", VT_UI1, Setting, {.limits = {0, 7}, .start = 2}},
    {10229, "volume_decimal_point", VT_UI1, Setting, {.limits = {0, 7}, .start = 3}},

    // Sensor
    {263, "Sensor_type_define", VT_UI1, Readable, {.choices = SensorTypes}},

    // Pressure
    {286, "pressureUnits", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},

    // Pressure range
    {10266, "upperRange_value_press", VT_R4, Setting, {.unit = 286, .decimals = 221}},
    {10267, "lowerRange_value_press", VT_R4, Setting, {.unit = 286, .decimals = 221}},

    // Sensor temperature
    {331, "temperatureUnits", VT_UI1, Setting, {.choices = TemperatureUnits, .start = 32}},

    // Primary variable
    {327, "primary_analog_units", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},

    // Sensor trim
    {10463, "temperatureLowerTrimPoint", VT_R4, Readable, {.unit = 331, .decimals = 221}},
    {10462, "temperatureUpperTrimPoint", VT_R4, Readable, {.start = 1, .unit = 331, .decimals = 221}},
    {322, "pressureUnits_trimm", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},

    // Minimum and maximum pointers
    {324, "pressureMinMaxUnit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},

    // Current output
    {862, "transfer_function", VT_UI1, Setting, {.choices = TransferFunctions}},
    {10282, "upperLimit_point", VT_R4, Setting, {.limits = {20, 21}, .start = 20.5, .unit = "mA"}},
    {10281, "lowerLimit_point", VT_R4, Setting, {.limits = {3.8, 4}, .start = 3.8, .unit = "mA"}},

    // Characteristic of the current output
    {345, "varNoUserPoints", VT_UI1, Setting, {.choices = PointCounts, .start = 2}},
    {10073, "varNoUserPoints_Shadow", VT_UI1, Setting | Internal, {.choices = PointCounts, .start = 2}},
    {348, "varPerc1", VT_R4, Setting, {.limits = {-1.25, 106.25}, .unit = "%", .decimals = 2}},
    {349, "varPerc2", VT_R4, Setting,
     {.limits = {-1.25, 106.25}, .start = 100, .unit = "%", .decimals = 2, .count = 31}},
    {412, "varCurr1", VT_R4, Setting, {.limits = {3.8, 21}, .start = 4, .unit = 695}},
    {413, "varCurr2", VT_R4, Setting, {.limits = {3.8, 21}, .start = 20, .unit = 695, .count = 31}},
    {10069, "Array_Perc_Value_Id", VT_R4, Setting, {.limits = {-999, 999}, .unit = "%"}},
    {10070, "Array_Curr_Value_Id", VT_R4, Setting, {.limits = {-99999, 99999}, .unit = 695}},

    // Second characteristic
    {10305, "varNoUserPoints_ShadowPres", VT_UI1, Setting | Internal, {.choices = PointCounts, .start = 2}},

    // Device status
    {761, "extended_fld_device_status", VT_UI1, Readable, {.bits = ExtendedDeviceStatus}},
    {850, "device_specific_status_0", VT_UI1, Readable | Transient, {.bits = InitialisationStatus}},
    {851, "device_specific_status_1", VT_UI1, Readable | Transient, {.bits = ConverterStatus}},
    {853, "device_specific_status_3", VT_UI1, Readable | Transient, {.bits = ConnectionStatus}},

    // Error memory
    {885, "device_specific_status2_11", VT_UI1, Readable | Transient, {.bits = StoredConditionStatus}},
    {887, "device_specific_status2_5", VT_UI1, Setting | Transient, {.bits = InitialisationStatus}},
    {888, "device_specific_status2_6", VT_UI1, Setting | Transient, {.bits = StoredConverterStatus}},
    {10449, "device_specific_status2_8", VT_UI1, Readable | Transient, {.bits = ConnectionStatus}},

    // Simulation
    {880, "xyz_Strom_loc2_Id", VT_R4, Writable | Editable,
     {.limits = {3.55, 21.5}, .start = 4, .unit = "mA"}},

    // Height
    {10239, "heightValue", VT_R4, Setting | Transient, {.unit = ids::heightUnits, .decimals = 2}},
    {10159, "upperRange_height", VT_R4, Setting, {.start = 1, .unit = ids::heightUnits, .decimals = 2}},
    {10160, "lowerRange_height", VT_R4, Setting, {.unit = ids::heightUnits, .decimals = 2}},
    {10180, "height_min", VT_R4, Setting, {.unit = ids::heightUnits, .decimals = 2}},
    {10181, "height_max", VT_R4, Setting, {.unit = ids::heightUnits, .decimals = 2}},
    {10236, "heightOffset_Id", VT_R4, Setting,
     {.limits = {-999, 999}, .unit = ids::heightUnits, .decimals = 2}},
    {10268, "upperRange_value_hoehe", VT_R4, Locked | Transient, {.unit = ids::heightUnits}},
    {10269, "lowerRange_value_hoehe", VT_R4, Locked | Transient, {.unit = ids::heightUnits}},

    // Volume
    {10240, "volumeValue", VT_R4, Setting | Transient, {.unit = ids::volumeUnits}},
    {10162, "upperRange_volume", VT_R4, Setting, {.start = 1, .unit = ids::volumeUnits}},
    {10163, "lowerRange_volume", VT_R4, Setting, {.unit = ids::volumeUnits}},
    {10183, "volume_min", VT_R4, Setting, {.unit = ids::volumeUnits}},
    {10184, "volume_max", VT_R4, Setting, {.unit = ids::volumeUnits}},
    {10270, "upperRange_value_volumen", VT_R4, Locked | Transient, {.unit = ids::volumeUnits}},
    {10271, "lowerRange_value_volumen", VT_R4, Locked | Transient, {.unit = ids::volumeUnits}},

    // Weight
    {10272, "upperRange_value_gewicht", VT_R4, Locked | Transient, {.unit = ids::weightUnits}},
    {10273, "lowerRange_value_gewicht", VT_R4, Locked | Transient, {.unit = ids::weightUnits}},

    // Static pressure
    {10130, "staticPressureUnits", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {10194, "staticPressureMinMaxUnit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {10222, "staticPressureDisplayUnit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {10208, "staticPressureMinMaxUnit", VT_UI1, Setting, {.choices = RangeQuantities}},

    // HART code tables
    {675, "units_code", VT_UI1, Setting | Internal, {.choices = UnitCodes, .start = 32}},
    {677, "units_code_pressure", VT_UI1, Setting | Internal, {.choices = PressureUnitCodes, .start = 1}},

    // HART values that this device does not use
    {774, "burst_trigger_units", VT_UI1, Setting | Internal, {.choices = TriggerUnitCodes, .start = 1}},
    {811, "trend_digital_units", VT_UI1, Readable | Internal, {.choices = TriggerUnitCodes, .start = 1}},

    // Commands: reading or writing one exchanges the whole command
    {10435, "command_167", ByteArray, WriteCommand},
    {10437, "command_177", ByteArray, WriteCommand},
    {10438, "command_190", ByteArray, WriteCommand},
    {10440, "command_191", ByteArray, WriteCommand},
    {10442, "command_193", ByteArray, WriteCommand},
    {10444, "command_195", ByteArray, WriteCommand},
    {10461, "command_152", ByteArray, WriteCommand, {.start = "00"}},

    // Request data of the commands, as hexadecimal text or a selector
    {10436, "command_167_request_data", VT_BSTR, OwnState, {.start = "00"}},
    {10448, "command_177_request_data", VT_BSTR, OwnState},
    {10439, "command_190_request_data", VT_BSTR, OwnState, {.start = "01"}},
    {10441, "command_191_request_data", VT_BSTR, OwnState, {.start = "01"}},
    {10443, "command_193_request_data", VT_BSTR, OwnState, {.start = "01"}},
    {10445, "command_195_request_data", VT_BSTR, OwnState, {.start = "01"}},
};
// clang-format on

}  // namespace

// Supplies the second part of the parameter list; Tables() puts family::Parameters() before it. An
// entry with a count stands for consecutive ids: 349 with 31 covers 349 to 379, and 413 with 31
// covers 413 to 443, so no other parameter may use an id in these runs. A unit is either a fixed
// text such as "mA" or the id of the parameter that holds it: 10266 refers to 286, pressureUnits,
// and its unit changes with that choice. Moving an id therefore means following its references
// here and in the other tables.
std::span<const Parameter> Parameters() {
    // For packed texts the two limits belong together: packed characters take six bits, so 8
    // characters fill 6 bytes and 16 fill 12, which gives {6, 8} for the tag and {12, 16} for the
    // descriptors. Serial numbers are not packed and have {8, 8}. A new packed text needs a length
    // divisible by four to end on a whole byte. The start values must respect these lengths too:
    // "TERIVNDN" has exactly the 8 characters that the tag can hold.
    return kParameters;
}

}  // namespace dn7
