/*
 * Binds the names in ids to parameter numbers at compile time, so that code can use a name where
 * transmitters number the same thing differently. A name stands for a number of its own, for the
 * number of a whole command if it is a refresh name, or for 0 if this transmitter has no such
 * parameter. The zero names are all equal: comparing with one cannot tell which was meant, and two
 * of them cannot be case labels of one switch. The numbers are written out as literals, so one
 * that is repeated under another name has to be changed in both places.
 */
#pragma once

// The parameters from 10000 on, as this library numbers them.

#include "platform/platform.h"

namespace ids {

// From here to 10118 the numbers run without a gap. They follow the order of the list and not the
// command number: command_0 is 10001, but command_12 is 10008. A name put in between would need a
// number out of sequence or would shift those after it.
inline constexpr DWORD command_0 = 10001;
inline constexpr DWORD command_1 = 10002;
inline constexpr DWORD command_2 = 10003;
// Three refresh names further down repeat this 10004 as a literal and have to follow if it
// changes.
inline constexpr DWORD command_3 = 10004;
inline constexpr DWORD command_6 = 10005;
inline constexpr DWORD command_7 = 10006;
inline constexpr DWORD command_8 = 10007;
inline constexpr DWORD command_12 = 10008;
inline constexpr DWORD command_13 = 10009;
inline constexpr DWORD command_14 = 10010;
inline constexpr DWORD command_15 = 10011;
inline constexpr DWORD command_16 = 10012;
inline constexpr DWORD command_17 = 10013;
inline constexpr DWORD command_18 = 10014;
inline constexpr DWORD command_19 = 10015;
inline constexpr DWORD command_20 = 10016;
inline constexpr DWORD command_22 = 10017;
inline constexpr DWORD command_34 = 10018;
inline constexpr DWORD command_35 = 10019;
inline constexpr DWORD command_47 = 10020;
inline constexpr DWORD command_48 = 10021;
inline constexpr DWORD command_50 = 10022;
inline constexpr DWORD command_59 = 10023;
inline constexpr DWORD command_60 = 10024;
inline constexpr DWORD command_63 = 10025;
inline constexpr DWORD command_70 = 10026;
inline constexpr DWORD command_95 = 10027;
inline constexpr DWORD command_128 = 10028;
inline constexpr DWORD command_129 = 10029;
inline constexpr DWORD command_135 = 10030;
inline constexpr DWORD command_136 = 10031;
inline constexpr DWORD command_143 = 10032;
inline constexpr DWORD command_145 = 10033;
inline constexpr DWORD command_146 = 10034;
inline constexpr DWORD command_148 = 10035;
inline constexpr DWORD command_155 = 10036;
inline constexpr DWORD command_156 = 10037;
inline constexpr DWORD command_160 = 10038;
inline constexpr DWORD command_161 = 10039;
inline constexpr DWORD command_162 = 10040;
inline constexpr DWORD command_163 = 10041;
inline constexpr DWORD command_168 = 10042;
inline constexpr DWORD command_169 = 10043;
inline constexpr DWORD command_170 = 10044;
inline constexpr DWORD command_171 = 10045;
inline constexpr DWORD command_173 = 10046;
inline constexpr DWORD command_174 = 10047;
inline constexpr DWORD command_180 = 10048;
inline constexpr DWORD command_181 = 10049;
// Request data has numbers apart from its command, with no fixed distance: command_48 is 10021 and
// its data 10050, 29 further on, while command_60 is 10024 and its data 10051, only 27 on. Use the
// names and never calculate one from the other.
inline constexpr DWORD command_48_request_data = 10050;
inline constexpr DWORD command_60_request_data = 10051;
inline constexpr DWORD command_63_request_data = 10052;
inline constexpr DWORD command_70_request_data = 10053;
inline constexpr DWORD command_129_request_data = 10054;
inline constexpr DWORD command_135_request_data = 10055;
inline constexpr DWORD command_146_request_data = 10056;
inline constexpr DWORD command_171_request_data = 10057;
inline constexpr DWORD command_173_request_data = 10058;
inline constexpr DWORD Cmd169_Byte1 = 10059;
// Here the request data comes directly after its command, 10060 and 10061, unlike in the block
// before.
inline constexpr DWORD command_80 = 10060;
inline constexpr DWORD command_80_request_data = 10061;
// refresh_temperature_pointers has the same number, 10062, so whatever is registered under one
// name is found under the other.
inline constexpr DWORD command_132_Id = 10062;
inline constexpr DWORD command_132_request_data = 10063;
inline constexpr DWORD command_137 = 10064;
inline constexpr DWORD command_137_request_data_Id = 10065;
inline constexpr DWORD command_133 = 10066;
// The ending matters: command_133_request_data without _Id is declared too, among the names
// unknown here, and is 0. Leaving the ending off still compiles but addresses no parameter of this
// transmitter.
inline constexpr DWORD command_133_request_data_Id = 10067;
inline constexpr DWORD Array_Perc_Value_Id = 10068;
inline constexpr DWORD Array_Curr_Value_Id = 10069;
inline constexpr DWORD Array_Abort_Read_Id = 10070;
inline constexpr DWORD Array_Read_Count_Id = 10071;
inline constexpr DWORD varNoUserPoints_Shadow = 10072;
inline constexpr DWORD command_149 = 10073;
inline constexpr DWORD command_9_Id = 10074;
// Spelled without an underscore before the 9, unlike command_9_Id, so a search for command_9 does
// not find it.
inline constexpr DWORD command9_request_data = 10075;
inline constexpr DWORD command_72_Id = 10076;
inline constexpr DWORD command_52_Id = 10077;
// Stands far from its command, which is 10028 in the first block.
inline constexpr DWORD command_128_request_data = 10078;
inline constexpr DWORD command_82_Id = 10079;
inline constexpr DWORD trim_point_value = 10080;
inline constexpr DWORD command_66_Id = 10081;
inline constexpr DWORD status_66_1 = 10082;
inline constexpr DWORD command_40 = 10083;
// Commands 67 and 68 each have a unit and a set value of their own, 10085 and 10086 here, 10088
// and 10089 for 68. Neither pair stands in for the other.
inline constexpr DWORD command_67 = 10084;
inline constexpr DWORD loopCurrentUnit_67 = 10085;
inline constexpr DWORD loopCurrentSet_67 = 10086;
inline constexpr DWORD command_68 = 10087;
inline constexpr DWORD loopCurrentUnit_68 = 10088;
inline constexpr DWORD loopCurrentSet_68 = 10089;
inline constexpr DWORD Modal_Flag_Id = 10090;
inline constexpr DWORD command_41 = 10091;
inline constexpr DWORD command_42 = 10092;
inline constexpr DWORD command_183 = 10093;
inline constexpr DWORD VAR_RestoreConfigurationData = 10094;
inline constexpr DWORD command_38 = 10095;
// Takes three numbers in a row: the command, then its variable code at 10097 and its unit at
// 10098.
inline constexpr DWORD command_79 = 10096;
inline constexpr DWORD command_79_variable_code = 10097;
inline constexpr DWORD command_79_unit = 10098;
inline constexpr DWORD pressure_status_quality = 10099;
inline constexpr DWORD command_36 = 10100;
inline constexpr DWORD command_37 = 10101;
inline constexpr DWORD command_138 = 10102;
inline constexpr DWORD command_138_request_data = 10103;
inline constexpr DWORD command_53 = 10104;
inline constexpr DWORD status_55_0 = 10105;
// Belongs to command_35 by name, though that one is 10019.
inline constexpr DWORD command_35_unit = 10106;
inline constexpr DWORD clear_read_command_list = 10107;
inline constexpr DWORD drucksollwert_begin_loc = 10108;
inline constexpr DWORD drucksollwert_end_loc = 10109;
// The only one of the xyz names with a number here; those for height, volume and weight are 0.
inline constexpr DWORD xyz_druck_loc = 10110;
// Bar limits exist for press and temp only, 10111 to 10114. The names for height, volume, weight,
// staticPressure and atcTemperature are 0.
inline constexpr DWORD press_bar_min = 10111;
inline constexpr DWORD press_bar_max = 10112;
inline constexpr DWORD temp_bar_min = 10113;
inline constexpr DWORD temp_bar_max = 10114;
inline constexpr DWORD current_page = 10115;
// As with the bars, only press and temp have a change flag with a number; the other unit_changed
// names are 0.
inline constexpr DWORD press_unit_changed = 10116;
inline constexpr DWORD temp_unit_changed = 10117;
// The end of the run: 10119 is the next number that no name here uses.
inline constexpr DWORD DataAccess_DeviceState = 10118;

// --- Known by another number to the other transmitters, or not at all
inline constexpr DWORD reset_auswahl_druck = 275;
// Lies outside the run from 10001 on, and the upper limit comes before the lower, 277 and then
// 278. The matching names ending in hoehe, volumen and gewicht are 0.
inline constexpr DWORD upperRange_value_press = 277;
inline constexpr DWORD lowerRange_value_press = 278;

// --- What the cyclic update reads for a page: a whole command
inline constexpr DWORD refresh_measured_values = 10004;
// The same number as refresh_measured_values and refresh_temperature_value, that of command_3.
// Asking for the pressure therefore means the whole command, and a page that names two of the
// three asks for one thing twice.
inline constexpr DWORD refresh_pressure_value = 10004;
inline constexpr DWORD refresh_temperature_value = 10004;
// This is command_132_Id, not a part of it. The Dn7 has a row of its own for this name in its
// refresh table, which reads 132 with "01" alone, so the name covers different amounts of data in
// the two libraries.
inline constexpr DWORD refresh_temperature_pointers = 10062;

// --- Not known to this transmitter
// clang-format off
inline constexpr DWORD command_134 = 0, command_134_request_data = 0, command_133_request_data = 0,
    command_151 = 0, command_151_request_data = 0, heightPDQ = 0, volumePDQ = 0, weightPDQ = 0,
    atcTemperaturePDQ = 0, staticPressurePDQ = 0, heightUnits = 0, volumeUnits = 0, weightUnits = 0,
    atcTemperatureUnits = 0, staticPressureUnits = 0, heightUSL = 0, heightLSL = 0, heightMinimumSpan = 0,
    heightDampingValue = 0, volumeUSL = 0, volumeLSL = 0, volumeMinimumSpan = 0, volumeDampingValue = 0,
    weightUSL = 0, weightLSL = 0, weightMinimumSpan = 0, weightDampingValue = 0, atcTemperatureUSL = 0,
    atcTemperatureLSL = 0, atcTemperatureMinimumSpan = 0, atcTemperatureDampingValue = 0,
    staticPressureUSL = 0, staticPressureLSL = 0, staticPressureMinimumSpan = 0,
    staticPressureDampingValue = 0, analog_damping_temperature = 0, upperRange_height = 0,
    lowerRange_height = 0, analog_damping_height = 0, upperRange_volume = 0, lowerRange_volume = 0,
    analog_damping_volume = 0, upperRange_weight = 0, lowerRange_weight = 0, analog_damping_weight = 0,
    upperRange_atcTemperature = 0, lowerRange_atcTemperature = 0, analog_damping_atcTemperature = 0,
    upperRange_staticPressure = 0, lowerRange_staticPressure = 0, analog_damping_staticPressure = 0,
    command_65 = 0, command_65_request_data = 0, command_65_unit = 0, densityUnits = 0, command_131 = 0,
    command_131_request_data = 0, height_min = 0, height_max = 0, heightMinMaxUnit = 0, volume_min = 0,
    volume_max = 0, volumeMinMaxUnit = 0, weight_min = 0, weight_max = 0, weightMinMaxUnit = 0,
    atcTemperature_min = 0, atcTemperature_max = 0, atcTemperatureMinMaxUnit = 0, staticPressure_min = 0,
    staticPressure_max = 0, command_139 = 0, command_139_unit = 0, densityValue = 0, command_140 = 0,
    command_141 = 0, command_141_analog_channel = 0, rangeSelector_10208 = 0, command_142 = 0,
    command_150 = 0, command_150_request_data = 0, lastErrorCode = 0, lastErrorPosition = 0,
    command_153 = 0, command_153_request_data = 0, command_154 = 0, command_154_request_data = 0,
    heightDisplayUnit = 0, volumeDisplayUnit = 0, weightDisplayUnit = 0, atcTemperatureDisplayUnit = 0,
    densityDisplayUnit = 0, command_158 = 0, deviceMode = 0, atcCompensation = 0,
    temperature_decimal_point = 0, height_decimal_point = 0, volume_decimal_point = 0,
    weight_decimal_point = 0, density_decimal_point = 0, staticPressure_decimal_point = 0, command_164 = 0,
    command_165 = 0, command_165_unit = 0, heightOffset_Id = 0, analogChannel = 0, heightValue = 0,
    volumeValue = 0, weightValue = 0, xyz_height_loc = 0, xyz_volume_loc = 0, xyz_weight_loc = 0,
    height_bar_min = 0, height_bar_max = 0, volume_bar_min = 0, volume_bar_max = 0, weight_bar_min = 0,
    weight_bar_max = 0, staticPressure_bar_min = 0, staticPressure_bar_max = 0, atcTemperature_bar_min = 0,
    atcTemperature_bar_max = 0, height_unit_changed = 0, volume_unit_changed = 0, weight_unit_changed = 0,
    staticPressure_unit_changed = 0, atcTemperatureValue = 0, staticPressureValue = 0,
    upperRange_value_hoehe = 0,
    lowerRange_value_hoehe = 0, upperRange_value_volumen = 0, lowerRange_value_volumen = 0,
    upperRange_value_gewicht = 0, lowerRange_value_gewicht = 0, command_175 = 0,
    command_175_request_data = 0, refresh_atc_limits = 0, refresh_static_pressure_limits = 0,
    refresh_level_values = 0, lowerLimit_point = 0, upperLimit_point = 0, command_144 = 0, command_176 = 0,
    command_176_request_data = 0, dummy_byte_175_4_0 = 0, dummy_byte_175_4_2 = 0, dummy_byte_175_4_3 = 0,
    dummy_byte_175_4_4 = 0, firstBarMinimum = 0, firstBarMaximum = 0, secondBarMinimum = 0,
    secondBarMaximum = 0, thirdBarMinimum = 0, thirdBarMaximum = 0, knownAtcCompensation = 0,
    knownSensorType = 0, device_specific_status2_2_3_4_Id = 0, device_specific_status2_2_6_7_Id = 0,
    device_specific_status2_767 = 0, command_145_request_data = 0, deviceType = 0, varPerc1Pres = 0,
    varPerc2Pres = 0, varCurr1Pres = 0, varCurr2Pres = 0, transfer_function_press = 0,
    temperatureUpperTrimPoint = 0, temperatureLowerTrimPoint = 0, refresh_pressure_limits = 0,
    refresh_temperature_limits = 0, refresh_pressure_range = 0, refresh_height_range = 0,
    refresh_volume_range = 0, refresh_weight_range = 0, temperature_max2 = 0, temperature_min2 = 0;
// clang-format on

}  // namespace ids
