// The parameters that this transmitter has for itself, or has otherwise than its successors.

#include "Tervin Dq7 DTM/tables/Choices.h"
#include "Tervin Dq7 DTM/tables/Tables.h"

namespace dq7 {
namespace {

using namespace tables;

// clang-format off
constexpr Parameter kParameters[] = {
    // Base values of every DTM
    {1, "Tag", VT_BSTR, BaseValue, {.value = "Tervin Dq7"}},
    {990, "Device", VT_BSTR, BaseValue | Transient, {.limits = {0, 21}, .start = "Tervin Dq7"}},

    // Identity, texts and numbers that name the device
    {750, "manufacturer_id", VT_UI2, Readable, {.choices = Manufacturers, .start = 127}},
    {752, "private_label_distributor", VT_UI2, Readable, {.choices = Manufacturers, .start = 127}},
    {753, "device_type", VT_UI2, Readable, {.choices = DeviceTypes, .start = 32748}},
    {754, "write_protect", VT_UI1, Readable, {.choices = OffOn}},
    {826, "tag", VT_BSTR, Setting, {.packed = true, .limits = {6, 8}, .start = "TervinDq"}},
    {845, "descriptor", VT_BSTR, Setting, {.packed = true, .limits = {12, 16}, .start = "?"}},
    {258, "descriptor_ID", VT_BSTR, Setting,
     {.packed = true, .limits = {12, 16}, .start = "KEMRA TERVIN Dq7"}},
    {230, "LCD_Seriennummer", VT_BSTR, Readable, {.limits = {8, 8}, .start = "13a00000"}},
    {236, "CPU_Seriennummer", VT_BSTR, Readable, {.limits = {8, 8}, .start = "13c00000"}},

    // Line
    {873, "STX_count", VT_UI2, Readable},
    {875, "ACK_count", VT_UI2, Readable},
    {876, "BACK_count", VT_UI2, Readable},

    // Local display
    {213, "varLCD_Language", VT_UI1, Setting, {.choices = DisplayLanguages}},
    {218, "varLCD_pressunit", VT_UI1, Setting, {.choices = DisplayPressureUnits, .start = 7}},
    {220, "varLCD_decimal_point", VT_UI1, Setting, {.choices = DisplayDecimals, .start = 255}},
    {224, "Anzeigemodus", VT_UI1, Setting, {.choices = DisplayLayouts, .start = 1}},
    {225, "Hauptwert", VT_UI1, Setting, {.choices = MainDisplayValues, .start = 1}},
    {226, "Anzeige_S1", VT_UI1, Setting, {.choices = DisplayValues, .start = 2}},
    {227, "Anzeige_S2", VT_UI1, Setting, {.choices = DisplayValues, .start = 3}},
    {228, "Anzeige_S3", VT_UI1, Setting, {.choices = DisplayValues, .start = 5}},
    {229, "Anzeige_S4", VT_UI1, Setting, {.choices = DisplayValues}},

    // Decimals and units
    {221, "process_decimal_point", VT_UI1, Setting, {.choices = DecimalCounts, .start = 3}},
    {286, "pressureUnits", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {331, "temperatureUnits", VT_UI1, Setting, {.choices = TemperatureUnits, .start = 32}},

    // Sensor
    {263, "Sensor_type_define", VT_UI1, Readable, {.choices = SensorTypes}},
    {302, "pressureSerialNumber", VT_UI4, Readable},
    {289, "pressureClassification", VT_UI1, Readable, {.choices = PressureClass, .start = 65}},
    {333, "temperatureClassification", VT_UI1, Readable, {.choices = TemperatureClass}},

    // Pressure
    {297, "pressureMinimumSpan", VT_R4, Readable, {.start = 0.01, .unit = 286, .decimals = 221}},
    {277, "upperRange_value_2", VT_R4, Setting | Transient, {.start = 1, .unit = 286, .decimals = 221}},
    {278, "lowerRange_value_2", VT_R4, Setting | Transient, {.unit = 286, .decimals = 221}},
    {325, "analog_damping_value_var", VT_R4, Setting | Transient, {.unit = "s"}},
    {879, "xyz_druck_Id", VT_R4, Setting, {.start = 1, .unit = 286, .decimals = 221}},

    // Sensor temperature
    {329, "temperatureValue", VT_R4, Readable | Transient, {.unit = 331}},
    {337, "temperatureUSL", VT_R4, Readable | Internal, {.unit = 331}},
    {338, "temperatureLSL", VT_R4, Readable | Internal, {.unit = 331}},
    {339, "temperatureMinimumSpan", VT_R4, Readable | Internal, {.unit = 331}},
    {340, "temperatureDampingValue", VT_R4, Readable | Internal, {.unit = "s"}},
    {881, "lowerRange_value_3", VT_R4, Setting | Transient, {.start = -25, .unit = 331}},
    {882, "upperRange_value_3", VT_R4, Setting | Transient, {.start = 85, .unit = 331}},

    // Sensor trim
    {322, "pressureUnits_trimm", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},

    // Minimum and maximum pointers
    {207, "druckwert_min", VT_R4, Setting, {.unit = 286, .decimals = 221}},
    {208, "druckwert_max", VT_R4, Setting, {.unit = 286, .decimals = 221}},
    {324, "varPvMinMaxUnit", VT_UI1, Setting, {.choices = PressureUnits, .start = 7}},
    {209, "tempwert_max", VT_R4, Readable, {.unit = 331, .decimals = 1}},
    {210, "tempwert_min", VT_R4, Readable, {.unit = 331, .decimals = 1}},
    {344, "varTvMinMaxUnit", VT_UI1, Setting, {.choices = TemperatureUnitCodes, .start = 32}},
    {275, "reset_auswahl_druck", VT_UI1, Writable | Editable, {.choices = PointerResetModes}},
    {276, "reset_auswahl_temp", VT_UI1, Writable | Editable, {.choices = PointerResetModes}},

    // Current output
    {327, "primary_analog_units", VT_UI1, Setting | Transient, {.choices = PressureUnits, .start = 7}},
    {268, "upperEnd_point", VT_R4, Setting, {.limits = {20, 21}, .start = 20.8, .unit = "mA"}},
    {862, "transfer_function", VT_UI1, Setting, {.choices = TransferFunctions}},
    {880, "xyz_Strom_loc2_Id", VT_R4, Setting, {.limits = {3.55, 21.5}, .start = 4, .unit = "mA"}},

    // Characteristic of the current output
    {345, "varNoUserPoints", VT_UI1, Setting, {.choices = PressurePointCounts, .start = 2}},
    {10072, "varNoUserPoints_Shadow", VT_UI1, Setting | Internal,
     {.choices = PressurePointCounts, .start = 2}},
    {348, "varPerc1", VT_R4, Setting, {.limits = {-2.5, 105}, .unit = "%", .decimals = 2}},
    {349, "varPerc2", VT_R4, Setting, {.limits = {-2.5, 105}, .start = 100, .unit = "%", .decimals = 2}},
    {350, "varPerc3", VT_R4, Setting,
     {.limits = {-2.5, 105}, .start = 3.18, .unit = "%", .decimals = 2, .count = 62, .step = 1.59}},
    {412, "varCurr1", VT_R4, Setting, {.limits = {3.8, 21}, .start = 4, .unit = "mA"}},
    {413, "varCurr2", VT_R4, Setting, {.limits = {3.8, 21}, .start = 20, .unit = "mA"}},
    {414, "varCurr3", VT_R4, Setting,
     {.limits = {3.8, 21}, .start = 4.508, .unit = "mA", .count = 62, .step = 0.254}},
    {10068, "Array_Perc_Value_Id", VT_R4, Setting, {.limits = {-2.5, 105}, .unit = "%"}},
    {10069, "Array_Curr_Value_Id", VT_R4, Setting, {.limits = {3.8, 21}, .start = 4, .unit = "mA"}},

    // Device status
    {761, "extended_fld_device_status", VT_UI1, Readable, {.bits = ExtendedStatusCodes}},
    {763, "standardized_status_0", VT_UI1, Readable | Transient, {.bits = StandardStatus0}},
    {850, "device_specific_status_0", VT_UI1, Readable | Transient, {.bits = OutputStatus}},
    {851, "device_specific_status_1", VT_UI1, Readable | Transient, {.bits = SensorStatus}},
    {852, "device_specific_status_2", VT_UI1, Readable | Transient, {.bits = FieldStatus2}},
    {853, "device_specific_status_3", VT_UI1, Readable | Transient, {.bits = ConnectionStatus}},
    {884, "device_specific_status_8", VT_UI1, Readable | Transient, {.bits = ElectronicsState}},

    // Error memory
    {885, "device_specific_status2_11", VT_UI1, Readable | Transient, {.bits = ConditionStatus}},
    {887, "device_specific_status2_5", VT_UI1, Setting | Transient, {.bits = OutputStatus}},
    {888, "device_specific_status2_6", VT_UI1, Setting | Transient, {.bits = SensorStatus}},
    {889, "device_specific_status2_13", VT_UI1, Readable | Transient, {.bits = ElectronicsState}},

    // Simulation
    {311, "pressureSimulated", VT_UI1, Writable | Editable, {.choices = VariableModes}},

    // HART code tables
    {675, "units_code", VT_UI1, Setting | Internal, {.choices = UnitCodes, .start = 32}},
    {677, "units_code_pressure", VT_UI1, Setting | Internal, {.choices = PressureUnitCodes, .start = 1}},
    {682, "units_code_time", VT_UI1, Setting | Internal, {.choices = ErrorTimeUnits, .start = 50}},
    {703, "transfer_function_code", VT_UI1, Setting | Internal, {.choices = TransferFunctions}},

    // HART values that this device does not use
    {774, "burst_trigger_units", VT_UI1, Setting | Internal, {.choices = TriggerUnitCodes, .start = 1}},
    {811, "trend_digital_units", VT_UI1, Readable | Internal, {.choices = TriggerUnitCodes, .start = 1}},

    // Without a value
    {477, "___X_read_tab_Couple", VT_EMPTY, Setting | Transferred | Internal},
    {479, "___X_write_tab_Couple", VT_EMPTY, Setting | Transferred | Internal},
    {833, "___X_read_device_variables_and_status", VT_EMPTY, Setting | Transferred | Internal},
    {868, "___X_read_device_variable_trim_point", VT_EMPTY, Setting | Transferred | Internal},

    // Commands: reading or writing one exchanges the whole command
    {10007, "command_8", ByteArray, ReadCommand, {.start = "00"}},
    {10010, "command_14", ByteArray, ReadCommand, {.start = "00"}},
    {10018, "command_34", ByteArray, WriteCommand},
    {10019, "command_35", ByteArray, WriteCommand},
    {10024, "command_60", ByteArray, WriteCommand},
    {10025, "command_63", ByteArray, WriteCommand},
    {10027, "command_95", ByteArray, ReadCommand, {.start = "00"}},
    {10091, "command_41", ByteArray, WriteCommand, {.start = "00"}},
    {10100, "command_36", ByteArray, WriteCommand, {.start = "00"}},
    {10101, "command_37", ByteArray, WriteCommand, {.start = "00"}},
    {10104, "command_53", ByteArray, WriteCommand, {.start = "00"}},

    // Request data of the commands, and bytes that a request carries beside its values
    {10051, "command_60_request_data", VT_BSTR, OwnState},
    {10052, "command_63_request_data", VT_BSTR, OwnState},
    {10067, "command_133_request_data_Id", VT_BSTR, OwnState},
    {10105, "status_55_0", VT_UI1, Writable | Transient, {.start = 1}},
    {10106, "command_35_unit", VT_UI1, Setting},
};
// clang-format on

}  // namespace

// Gives the table as a view without a copy. Rows stand by topic and not by number (258 follows
// 845), so a lookup must not expect sorted numbers. A unit is either a text such as "mA" or the
// number of the parameter that holds it: 297 takes its unit from 286 and its decimals from 221,
// while varPerc1 has two decimals fixed. Renumbering 221, 286 or 331 therefore means changing
// every row that refers to them, and the relations in Rules.cpp too. Packed texts hold four
// characters in three bytes, so limits of 6 and 8, or 12 and 16, belong together.
std::span<const Parameter> Parameters() {
    // The span takes its length from the array, so a new row needs no count elsewhere, and it
    // stays valid because the array lives as long as the module. Rows with a count stand for a run
    // of numbers: varPerc3 covers 350 to 411, right up to varCurr1 at 412, and varCurr3 covers 414
    // to 475. Together with the two rows before each run, that makes the 64 points that Rules.cpp
    // addresses from 348 and 412. The starts climb by the step: the last percentage is 3.18 + 61 *
    // 1.59 = 100.17, the last current 4.508 + 61 * 0.254 = 20.002, both inside their limits.
    return kParameters;
}

}  // namespace dq7
