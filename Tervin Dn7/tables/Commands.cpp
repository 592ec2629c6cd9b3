// The HART commands that these transmitters alone know, or know otherwise: which bytes carry which parameter.

#include "Tervin Dn7/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dn7 {
namespace {

using namespace tables;

// Device variables in request data: 01 pressure, 04 sensor temperature, 0A the temperature of a Dv7. Commands
// that serve the output also know 02 height, 03 volume, 04 weight.
//
// clang-format off
constexpr Command kCommands[] = {
    // Loop current
    {3, Read, ids::command_3, 9, {}, {{0, 4, {856}}}},
    // Values of several device variables, each with its quality
    {9, Read, ids::command_9_Id, 32,
     {.request = ids::command9_request_data, .always = ids::command_9_Id, .answerByte = 1, .dataBytes = 33,
      .units = {3, 11, 19, 27}},
     {{4, 4, {ids::heightValue}}, {8, 1, {ids::pressure_status_quality}},
      {8, 0, {291, ids::heightPDQ}, {.bit = 6, .bits = 2}}, {12, 4, {ids::volumeValue}},
      {16, 0, {ids::volumePDQ}, {.bit = 6, .bits = 2}}, {20, 4, {ids::weightValue, ids::atcTemperatureValue}},
      {24, 0, {ids::weightPDQ, ids::atcTemperaturePDQ}, {.bit = 6, .bits = 2}},
      {28, 4, {ids::staticPressureValue}},
      {32, 0, {ids::staticPressurePDQ}, {.bit = 6, .bits = 2}}},
     {{"00010506", {284, 291, ids::atcTemperatureValue, ids::atcTemperaturePDQ, ids::staticPressureValue,
                    ids::staticPressurePDQ}, {.on = Dn7, .refresh = ids::refresh_measured_values}},
      {"00010506", {284, 291, 329, 334, ids::atcTemperatureValue, ids::atcTemperaturePDQ,
                    ids::staticPressureValue, ids::staticPressurePDQ},
                    {.on = NotDn7, .refresh = ids::refresh_measured_values}},
      {"020304", {ids::heightValue, ids::heightPDQ, ids::volumeValue, ids::volumePDQ, ids::weightValue,
                  ids::weightPDQ}, {.refresh = ids::refresh_level_values}}}},
    // Output: range, transfer function, flags
    {15, Read, ids::command_15, 18, {.units = {2}},
     {{1, 1, {ids::transfer_function_press}}, {3, 4, {864}}, {7, 4, {865}}, {17, 1, {860}}}},
    // Fixes the loop current
    {40, Write, ids::command_40, 0, {.length = 4}},
    // Transfer function
    {47, Write, ids::command_47, 0, {.length = 1, .filled = {{.parameter = 862}}}},
    // Range and damping of a device variable. Only that at the output has them: 00, whatever it measures.
    {63, Read, 0, 0, {.dataBytes = 17, .units = {3}},
     {{4, 4, {277, 882, ids::upperRange_height, ids::upperRange_volume, ids::upperRange_weight,
              ids::upperRange_atcTemperature, ids::upperRange_staticPressure}},
      {8, 4, {278, 881, ids::lowerRange_height, ids::lowerRange_volume, ids::lowerRange_weight,
              ids::lowerRange_atcTemperature, ids::lowerRange_staticPressure}},
      {12, 4, {325, ids::analog_damping_temperature, ids::analog_damping_height, ids::analog_damping_volume,
               ids::analog_damping_weight, ids::analog_damping_atcTemperature,
               ids::analog_damping_staticPressure}}},
     {{"00", {277, 278, 325}, {.on = NotDv7}},
      {"00", {882, 881, ids::analog_damping_temperature}, {.on = Dv7}}}},
    // Fixes the output at a current
    {66, Write, ids::command_66_Id, 0, {.length = 6}, {{1, 1, {ids::status_66_1}}, {2, 4, {856, 880}}}},
    // Locates the device
    {72, Write, ids::command_72_Id, 0, {.length = 8}},
    // Trim points
    {80, Read, ids::command_80, 10, {.request = ids::command_80_request_data, .units = {1}}, {{1, 1, {322}}}},
    // Position correction
    {128, Write, ids::command_128, 2, {.length = 2, .request = ids::command_128_request_data},
     {{1, 1, {200}, {.transaction = "1"}}},
     {{nullptr, {200}}}},
    // Unit of a device variable
    {131, Write, ids::command_131, 0,
     {.length = 2, .request = ids::command_131_request_data, .always = ids::command_131_request_data},
     {{0, 1, {ids::command_131_request_data}}, {1, 1, {286}, {.transaction = "1"}},
      {1, 1, {ids::heightUnits}, {.transaction = "2"}},
      {1, 1, {ids::densityUnits}, {.transaction = "200"}}, {1, 1, {ids::volumeUnits}, {.transaction = "3"}},
      {1, 1, {331, ids::weightUnits}, {.transaction = "4"}},
      {1, 1, {ids::atcTemperatureUnits}, {.transaction = "5"}},
      {1, 1, {ids::staticPressureUnits}, {.transaction = "6"}}},
     {{"01", {286}},
      {"04", {331}, {.on = Dn7}},
      {"0A", {331}, {.on = NotDn7}}}},
    // Minimum and maximum of a device variable
    {132, Read, ids::command_132_Id, 10,
     {.request = ids::command_132_request_data, .always = ids::command_132_Id, .units = {1}},
     {{1, 1, {324, 344, ids::heightMinMaxUnit, ids::volumeMinMaxUnit, ids::weightMinMaxUnit,
              ids::atcTemperatureMinMaxUnit, ids::staticPressureMinMaxUnit}},
      {2, 4, {208, 209, 898, ids::height_max, ids::volume_max, ids::weight_max, ids::atcTemperature_max,
              ids::staticPressure_max}},
      {6, 4, {207, 210, 899, ids::height_min, ids::volume_min, ids::weight_min, ids::atcTemperature_min,
              ids::staticPressure_min}}},
     {{"01", {207, 208, 324}},
      {"04", {210, 209, 344, 899, 898}, {.on = Dn7}},
      {"0A", {210, 209, 344, 899, 898}, {.on = NotDn7}}}},
    // One point of the characteristic
    {137, Read, ids::command_137, 12,
     {.request = ids::command_137_request_data_Id, .answerByte = 1, .requestByte = 1},
     {{3, 4, {{348, 32}, ids::Array_Perc_Value_Id, {ids::varPerc1Pres, 64}}},
      {8, 4, {{412, 32}, ids::Array_Curr_Value_Id, {ids::varCurr1Pres, 64}}}},
     {{"0001", {348, 412}, {.count = 32}}}},
    // One point of the characteristic, each value behind its unit
    {138, Write, ids::command_138, 0,
     {.length = 12, .request = ids::command_138_request_data, .requestByte = 1,
     .filled = {{2, 0x39}, {7, 0x27}}},
     {{3, 4, {{348, 32}, {ids::varPerc1Pres, 64}}}, {8, 4, {{412, 32}, {ids::varCurr1Pres, 64}}}},
     {{"0001", {348, 412}, {.count = 32}}}},
    // Error memory
    {148, Read, ids::command_148, 19, {},
     {{0, 1, {891}}, {1, 4, {890}}, {5, 1, {887}}, {6, 1, {888}},
      {7, 1, {ids::device_specific_status2_767}, {.bit = 6, .bits = 2}},
      {8, 1, {ids::device_specific_status2_8}}, {11, 1, {885}}, {13, 1, {889}}}},
    // Check of the tank table
    {150, Read, ids::command_150, 3, {.request = ids::command_150_request_data},
     {{1, 1, {ids::lastErrorCode}}, {2, 1, {ids::lastErrorPosition}}},
     {{nullptr, {ids::lastErrorCode, ids::lastErrorPosition}, {.refresh = ids::refresh_table_check}}}},
    // Unit, limits, damping and span of a device variable
    {151, Read, ids::command_151, 27,
     {.request = ids::command_151_request_data, .always = ids::command_151, .units = {4}},
     {{4, 1, {286, 331, ids::heightUnits, ids::volumeUnits, ids::weightUnits, ids::atcTemperatureUnits,
              ids::staticPressureUnits}},
      {5, 4, {294, 337, ids::heightUSL, ids::volumeUSL, ids::weightUSL, ids::atcTemperatureUSL,
              ids::staticPressureUSL}},
      {9, 4, {296, 338, ids::heightLSL, ids::volumeLSL, ids::weightLSL, ids::atcTemperatureLSL,
              ids::staticPressureLSL}},
      {13, 4, {298, 340, ids::heightDampingValue, ids::volumeDampingValue, ids::weightDampingValue,
               ids::atcTemperatureDampingValue, ids::staticPressureDampingValue}},
      {17, 4, {297, 339, ids::heightMinimumSpan, ids::volumeMinimumSpan, ids::weightMinimumSpan,
               ids::atcTemperatureMinimumSpan, ids::staticPressureMinimumSpan}}},
     {{"01", {286, 294, 296, 298, 297}, {.on = NotDv7, .refresh = ids::refresh_pressure_limits}},
      {"04", {331, 337, 338, 340, 339}, {.on = Dn7, .refresh = ids::refresh_temperature_limits}},
      {"0A", {331, 294, 296, 298, 340, 297}, {.on = NotDn7, .refresh = ids::refresh_temperature_limits}}}},
    // Locates the device
    {152, Write, ids::command_152, 0, {.length = 8}, {{0, 1, {283}}}},
    // Display unit of a device variable
    {153, Write, ids::command_153, 1,
     {.length = 2, .request = ids::command_153_request_data, .always = ids::command_153_request_data},
     {{0, 1, {ids::command_153_request_data}}, {1, 1, {ids::atcTemperatureDisplayUnit}},
      {1, 1, {218}, {.transaction = "1", .length = 12}},
      {1, 1, {ids::heightDisplayUnit}, {.transaction = "2"}},
      {1, 1, {ids::densityDisplayUnit}, {.transaction = "200"}},
      {1, 1, {ids::volumeDisplayUnit}, {.transaction = "3"}},
      {1, 1, {219}, {.transaction = "4", .length = 12}},
      {1, 1, {ids::weightDisplayUnit}, {.transaction = "4"}},
      {1, 1, {ids::staticPressureDisplayUnit}, {.transaction = "6"}}},
     {{"01", {218}},
      {"04", {219}, {.on = Dn7}},
      {"0A", {219}, {.on = NotDn7}}}},
    // Display unit of a device variable
    {154, Read, ids::command_154, 10, {.request = ids::command_154_request_data, .always = ids::command_154},
     {{1, 1, {218, 219, {ids::heightDisplayUnit, 6}}}},
     {{"01", {218}},
      {"04", {219}, {.on = Dn7}},
      {"0A", {219}, {.on = NotDn7}}}},
    // Local display
    {155, Write, ids::command_155, 0, {.length = 12, .kept = {{6, 2, 156, 6}}},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {8, 1, {220}},
      {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Local display
    {156, Read, ids::command_156, 12, {},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {8, 1, {220}},
      {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Decimals
    {162, Write, ids::command_162, 0, {.length = 1, .dataBytes = 6, .kept = {{0, 6, 163, 0}}},
     {{0, 1, {221}}, {1, 1, {ids::temperature_decimal_point}}, {2, 1, {ids::height_decimal_point}},
      {3, 1, {ids::volume_decimal_point}}, {4, 1, {ids::weight_decimal_point}},
      {5, 1, {ids::density_decimal_point}}},
     {{nullptr, {221, ids::temperature_decimal_point, ids::height_decimal_point, ids::volume_decimal_point,
                 ids::weight_decimal_point, ids::density_decimal_point}, {.on = NotDv7}},
      {nullptr, {221, ids::height_decimal_point, ids::volume_decimal_point, ids::weight_decimal_point,
                 ids::temperature_decimal_point}, {.on = Dv7}}}},
    // Transfer function
    {167, Write, ids::command_167, 0,
     {.length = 2, .request = ids::command_167_request_data, .transaction = "0"},
     {{1, 1, {862, ids::transfer_function_press}}},
     {{nullptr, {862, ids::command_167}}}},
    // Maintenance timer
    {169, Write, ids::command_169, 0, {.length = 4},
     {{0, 1, {249}}, {1, 1, {ids::Cmd169_Byte1}}, {2, 2, {253}}}},
    // One module: display, processor or sensor
    {171, Read, ids::command_171, 32, {.request = ids::command_171_request_data, .dataBytes = 34},
     {{1, 1, {211, 235, 241}}, {2, 8, {230, 236, 242}}, {10, 9, {231, 237, 243}}, {19, 3, {233, 239, 245}},
      {22, 9, {232, 238, 244}}, {31, 3, {234, 240, 246}}},
     {{"02", {241, 242, 243, 245, 244, 246}},
      {"03", {211, 230, 231, 233, 232, 234}},
      {"04", {235, 236, 237, 239, 238, 240}}}},
    // Order number, serial number
    {173, Read, ids::command_173, 13, {.request = ids::command_173_request_data},
     {{1, 12, {256}}, {1, 6, {261}}, {6, 6, {262}}},
     {{"00", {256}},
      {"01", {261}}}},
    // Output: alarm, transfer function and range, by quantity
    {175, Read, ids::command_175, 17,
     {.request = ids::command_175_request_data, .always = ids::command_175, .units = {3}},
     {{1, 1, {858}}, {2, 1, {862}},
      {3, 1, {ids::dummy_byte_175_4_0, ids::dummy_byte_175_4_2, ids::dummy_byte_175_4_3,
              ids::dummy_byte_175_4_4}},
      {4, 4, {ids::upperRange_value_press, ids::upperRange_value_hoehe, ids::upperRange_value_volumen,
              ids::upperRange_value_gewicht}},
              {8, 4, {ids::lowerRange_value_press, ids::lowerRange_value_hoehe, ids::lowerRange_value_volumen,
                      ids::lowerRange_value_gewicht}}},
     {{"01", {858, 862, ids::upperRange_value_press, ids::lowerRange_value_press},
       {.on = NotDv7, .refresh = ids::refresh_pressure_range}},
      {"0A", {858, 862, ids::upperRange_value_press, ids::lowerRange_value_press},
       {.on = Dv7, .refresh = ids::refresh_height_range}},
      {"03", {ids::dummy_byte_175_4_3, ids::upperRange_value_volumen, ids::lowerRange_value_volumen},
       {.refresh = ids::refresh_volume_range}},
      {"04", {ids::dummy_byte_175_4_4, ids::upperRange_value_gewicht, ids::lowerRange_value_gewicht},
       {.refresh = ids::refresh_weight_range}}}},
    // Unit and range of the output, by quantity
    {176, Write, ids::command_176, 14,
     {.length = 14, .request = ids::command_176_request_data, .lengthFirst = true,
      .always = ids::command_176_request_data,
      .units = {1}},
     {{0, 1, {ids::command_176_request_data}}, {1, 1, {ids::dummy_byte_175_4_0}, {.transaction = "0"}},
      {2, 4, {ids::upperRange_value_press}, {.transaction = "1"}},
      {6, 4, {ids::lowerRange_value_press}, {.transaction = "1"}},
      {1, 1, {ids::dummy_byte_175_4_2}, {.transaction = "2"}},
      {2, 4, {ids::upperRange_value_hoehe}, {.transaction = "2"}},
      {6, 4, {ids::lowerRange_value_hoehe}, {.transaction = "2"}},
      {1, 1, {ids::dummy_byte_175_4_3}, {.transaction = "3"}},
      {2, 4, {ids::upperRange_value_volumen}, {.transaction = "3"}},
      {6, 4, {ids::lowerRange_value_volumen}, {.transaction = "3"}},
      {1, 1, {ids::dummy_byte_175_4_4}, {.transaction = "4"}},
      {2, 4, {ids::upperRange_value_gewicht}, {.transaction = "4"}},
      {6, 4, {ids::lowerRange_value_gewicht}, {.transaction = "4"}}},
     {{"01", {286, ids::lowerRange_value_press, ids::upperRange_value_press}, {.on = NotDv7}},
      {"0A", {331, ids::lowerRange_value_press, ids::upperRange_value_press}, {.on = Dv7}}}},
    // Value of one device variable
    {177, Read, ids::command_177, 29,
     {.request = ids::command_177_request_data, .always = ids::command_177, .answerByte = 1, .units = {3}},
     {{4, 4, {284, 329}}, {8, 0, {334}, {.bit = 6, .bits = 2}}},
     {{"01", {284, 291}, {.refresh = ids::refresh_pressure_value}},
      {"04", {329, 334}, {.on = Dn7, .refresh = ids::refresh_temperature_value}},
      {"0A", {329, 334}, {.on = NotDn7, .refresh = ids::refresh_temperature_value}}}},
    // Simulates a device variable
    {190, Write, ids::command_190, 0,
     {.length = 8, .request = ids::command_190_request_data, .transaction = "1"}},
    // Trim points of a device variable
    {191, Read, ids::command_191, 10,
     {.request = ids::command_191_request_data, .transaction = "1", .units = {1}},
     {{2, 4, {303, ids::temperatureLowerTrimPoint}}, {6, 4, {304, ids::temperatureUpperTrimPoint}}}},
    // Trims a device variable
    {193, Write, ids::command_193, 0,
     {.length = 7, .request = ids::command_193_request_data, .transaction = "1"}},
    // Damping of a device variable
    {195, Write, ids::command_195, 0,
     {.length = 5, .request = ids::command_195_request_data, .transaction = "1"},
     {{1, 4, {298}, {.transaction = "01", .length = 4}}}},
};
// clang-format on

}  // namespace

// Gives a view of the table without copying it; the array is a constant with static lifetime, so
// the span stays valid. An entry names the HART command, its direction and its id, then the fields
// with byte position, size and parameters, and last the requests with the parameters each one
// serves. One position can list several parameters, and the request decides which is meant: byte 4
// of command 177 is 284 after request 01, but 329 after 04 on a Dn7 or 0A on the others. New
// request rows therefore need the right device condition in .on.
std::span<const Command> Commands() {
    // Positions must agree between entries that belong together. Commands 155 and 156 place the
    // display settings alike; bytes 6 and 7 have no parameter, so 155 marks them as kept from byte
    // 6 of 156, and without that the write would have no source for them. In command 138 the fixed
    // bytes 0x39 at 2 and 0x27 at 7 stand before the two values at 3 to 6 and 8 to 11, which fills
    // its length of 12. The lengths 8 and 7 of commands 190 and 193 must match the data that
    // CommandPages.cpp builds.
    return kCommands;
}

}  // namespace dn7
