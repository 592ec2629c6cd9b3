/*
 * Numbers the parameters, commands and refresh requests that the command table and the pages refer
 * to by name. The first group holds parameters and commands with their request data, the second
 * the ids under which the cyclic update reads values for a page. Both groups share one number
 * space with each other: refresh ids such as 10302, 10446 and 10447 lie between the numbers of the
 * first group, so a new id must be checked against both.
 */
#pragma once

// The parameters that only this library numbers so.

#include "family/CurrentIds.h"

namespace ids {

inline constexpr DWORD lowerLimit_point = 10281;
inline constexpr DWORD upperLimit_point = 10282;
inline constexpr DWORD command_144 = 10283;
inline constexpr DWORD command_176 = 10284;
inline constexpr DWORD command_176_request_data = 10285;
// The four dummy bytes stand where commands 175 and 176 carry a unit: byte 3 of the answer to 175
// and byte 1 of what 176 writes.
inline constexpr DWORD dummy_byte_175_4_0 = 10286;
inline constexpr DWORD dummy_byte_175_4_2 = 10287;
inline constexpr DWORD dummy_byte_175_4_3 = 10288;
inline constexpr DWORD dummy_byte_175_4_4 = 10289;
inline constexpr DWORD firstBarMinimum = 10290;
inline constexpr DWORD firstBarMaximum = 10291;
inline constexpr DWORD secondBarMinimum = 10292;
inline constexpr DWORD secondBarMaximum = 10293;
inline constexpr DWORD thirdBarMinimum = 10294;
inline constexpr DWORD thirdBarMaximum = 10295;
inline constexpr DWORD knownAtcCompensation = 10296;
inline constexpr DWORD knownSensorType = 10297;
inline constexpr DWORD device_specific_status2_2_3_4_Id = 10298;
inline constexpr DWORD device_specific_status2_2_6_7_Id = 10299;
// Two bits of byte 7 in the answer to command 148, starting at bit 6.
inline constexpr DWORD device_specific_status2_767 = 10300;
inline constexpr DWORD command_145_request_data = 10301;
inline constexpr DWORD deviceType = 10303;
inline constexpr DWORD varNoUserPoints_ShadowPres = 10305;
// The first of 64 consecutive ids, which the command table names as a run from here. 10306 + 64 =
// 10370 is where the run of varCurr1Pres begins, so nothing else may take a number in between.
inline constexpr DWORD varPerc1Pres = 10306;
inline constexpr DWORD varPerc2Pres = 10307;
// Also a run of 64 ids, up to 10433; transfer_function_press follows directly at 10434.
inline constexpr DWORD varCurr1Pres = 10370;
inline constexpr DWORD varCurr2Pres = 10371;
// Read from byte 1 of command 15 and written by command 167 in the same byte as parameter 862.
inline constexpr DWORD transfer_function_press = 10434;
inline constexpr DWORD command_167 = 10435;
inline constexpr DWORD command_167_request_data = 10436;
inline constexpr DWORD command_177 = 10437;
inline constexpr DWORD command_190 = 10438;
inline constexpr DWORD command_190_request_data = 10439;
inline constexpr DWORD command_191 = 10440;
inline constexpr DWORD command_191_request_data = 10441;
inline constexpr DWORD command_193 = 10442;
inline constexpr DWORD command_193_request_data = 10443;
inline constexpr DWORD command_195 = 10444;
inline constexpr DWORD command_195_request_data = 10445;
inline constexpr DWORD command_177_request_data = 10448;
// MergedStatus takes bits from this one and shows them in device_specific_status2_5.
inline constexpr DWORD device_specific_status2_8 = 10449;
inline constexpr DWORD command_152 = 10461;
// Command 191 delivers this one at byte 6 and the lower point at byte 2, the places that 304 and
// 303 have for pressure.
inline constexpr DWORD temperatureUpperTrimPoint = 10462;
inline constexpr DWORD temperatureLowerTrimPoint = 10463;

// --- What the cyclic update reads for a page; no parameters of the data set
inline constexpr DWORD refresh_output_limits = 10151;
inline constexpr DWORD refresh_pressure_limits = 10152;
// Serves command 151 with request 04 on a Dn7, but with 0A on the others.
inline constexpr DWORD refresh_temperature_limits = 10155;
inline constexpr DWORD refresh_output_range = 10276;
inline constexpr DWORD refresh_pressure_range = 10277;
// Despite its name, the command table uses this id for request 0A of command 175 on a Dv7; the
// other devices send 01 under refresh_pressure_range.
inline constexpr DWORD refresh_height_range = 10278;
inline constexpr DWORD refresh_volume_range = 10279;
inline constexpr DWORD refresh_weight_range = 10280;
inline constexpr DWORD refresh_table_check = 10302;
inline constexpr DWORD refresh_pressure_value = 10446;
inline constexpr DWORD refresh_temperature_value = 10447;

}  // namespace ids
