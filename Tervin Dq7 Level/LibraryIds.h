/*
 * Gives names to parameter numbers, as compile-time constants that the command tables and pages
 * use in place of bare figures. Some constants are the first number of a run that a table
 * addresses by start and length, so their values and gaps matter as much as their names. The
 * refresh numbers are attached to transactions in the command table and fill places between the
 * parameters.
 */
#pragma once

// The parameters that only this library numbers so.

#include "family/CurrentIds.h"

namespace ids {

inline constexpr DWORD lowerLimit_point = 10280;
inline constexpr DWORD upperLimit_point = 10281;
inline constexpr DWORD command_144 = 10282;
inline constexpr DWORD command_176 = 10283;
inline constexpr DWORD command_176_request_data = 10284;
// These four must stay consecutive: the row of command 175 names them as a run of 4 from here,
// 10285 to 10288, for pressure, height, volume and weight in that order.
inline constexpr DWORD dummy_byte_175_4_0 = 10285;
inline constexpr DWORD dummy_byte_175_4_2 = 10286;
inline constexpr DWORD dummy_byte_175_4_3 = 10287;
inline constexpr DWORD dummy_byte_175_4_4 = 10288;
inline constexpr DWORD firstBarMinimum = 10289;
inline constexpr DWORD firstBarMaximum = 10290;
inline constexpr DWORD secondBarMinimum = 10291;
inline constexpr DWORD secondBarMaximum = 10292;
inline constexpr DWORD thirdBarMinimum = 10293;
inline constexpr DWORD thirdBarMaximum = 10294;
inline constexpr DWORD knownAtcCompensation = 10295;
inline constexpr DWORD knownSensorType = 10296;
inline constexpr DWORD device_specific_status2_2_3_4_Id = 10297;
inline constexpr DWORD device_specific_status2_2_6_7_Id = 10298;
// Holds two bits, taken from bit 6 of byte 7 in the answer to command 148.
inline constexpr DWORD device_specific_status2_767 = 10299;
inline constexpr DWORD command_145_request_data = 10300;
inline constexpr DWORD deviceType = 10302;
inline constexpr DWORD varNoUserPoints_ShadowPres = 10304;
// First of 64 numbers, one for each point of the table: 10305 to 10368. No other parameter may be
// given a number in between.
inline constexpr DWORD varPerc1Pres = 10305;
inline constexpr DWORD varPerc2Pres = 10306;
// The second run of 64 starts right behind the first, 10369 to 10432, which is why the next free
// number is 10433.
inline constexpr DWORD varCurr1Pres = 10369;
inline constexpr DWORD varCurr2Pres = 10370;
// Shares its byte in commands 15 and 47 with parameter 862; command 47 writes this one on the
// pressure transmitter and 862 on the others.
inline constexpr DWORD transfer_function_press = 10433;

// --- Not known to these transmitters
inline constexpr DWORD temperatureUpperTrimPoint = 0;
inline constexpr DWORD temperatureLowerTrimPoint = 0;

// Named by the tables of this library alone
inline constexpr DWORD command_41 = 10092;

// --- What the cyclic update reads for a page; no parameters of the data set
inline constexpr DWORD refresh_pressure_limits = 10151;
inline constexpr DWORD refresh_temperature_limits = 10152;
inline constexpr DWORD refresh_weight_limits = 10155;
// The four range numbers belong to the transactions 00, 02, 03 and 04 of command 175, one for each
// quantity.
inline constexpr DWORD refresh_pressure_range = 10276;
inline constexpr DWORD refresh_height_range = 10277;
inline constexpr DWORD refresh_volume_range = 10278;
inline constexpr DWORD refresh_weight_range = 10279;
inline constexpr DWORD refresh_table_check = 10301;
inline constexpr DWORD refresh_pressure_value = 10248;
// Has the same number as the pressure value on purpose of the table: transaction 00010506 of
// command 9 fetches pressure and temperature together, so one refresh serves both.
inline constexpr DWORD refresh_temperature_value = 10248;

}  // namespace ids
