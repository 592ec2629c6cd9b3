// The HART commands that the Dq7 has for itself, or asks in its own way.

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"

namespace level {
namespace {

using namespace tables;

// Device variables in request data: 00 pressure, 01 temperature, 02 height, 03 volume, 04 weight, 05
// temperature at the seal, 06 static pressure, C8 density.
//
// clang-format off
constexpr Command kCommands[] = {
    // Loop current
    {3, Read, ids::command_3, 19, {}, {{0, 4, {856}}}},
    // Values of several device variables, each with its quality
    {9, Read, ids::command_9_Id, 32,
     {.request = ids::command9_request_data, .always = ids::command_9_Id, .answerByte = 1, .dataBytes = 33,
      .units = {3, 11, 19, 27}},
     {{4, 4, {284, ids::heightValue}}, {8, 1, {ids::pressure_status_quality}},
      {8, 0, {291, ids::heightPDQ}, {.bit = 6, .bits = 2}}, {12, 4, {329, ids::volumeValue}},
      {16, 0, {334, ids::volumePDQ}, {.bit = 6, .bits = 2}},
      {20, 4, {ids::weightValue, ids::atcTemperatureValue}},
      {24, 0, {ids::weightPDQ, ids::atcTemperaturePDQ}, {.bit = 6, .bits = 2}},
      {28, 4, {ids::staticPressureValue}},
      {32, 0, {ids::staticPressurePDQ}, {.bit = 6, .bits = 2}}},
     {{"00010506", {284, 291, 329, 334, ids::atcTemperatureValue, ids::atcTemperaturePDQ,
                    ids::staticPressureValue, ids::staticPressurePDQ},
                    {.refresh = ids::refresh_pressure_value}},
      {"020304", {ids::heightValue, ids::heightPDQ, ids::volumeValue, ids::volumePDQ, ids::weightValue,
                  ids::weightPDQ}, {.refresh = ids::refresh_level_values}}}},
    // Output: alarm, transfer function, range, flags
    {15, Read, ids::command_15, 18, {.units = {2}},
     {{0, 1, {858}}, {1, 1, {862, ids::transfer_function_press}}, {3, 4, {864}}, {7, 4, {865}},
      {15, 1, {754}}, {17, 1, {860}}}},
    // Damping of the pressure
    {34, Write, 0, 0, {.length = 4}, {{0, 4, {298}}}},
    // Self test
    {41, Write, ids::command_41, 0, {.length = 0}},
    // Transfer function
    {47, Write, ids::command_47, 0, {.length = 1}, {{0, 1, {862, ids::transfer_function_press}}},
     {{nullptr, {862}, {.on = NotPressure}},
      {nullptr, {ids::transfer_function_press}, {.on = Pressure}}}},
    // Range and damping of a device variable
    {63, Read, 0, 0, {.dataBytes = 17, .units = {3}},
     {{4, 4, {277, 882, ids::upperRange_height, ids::upperRange_volume, ids::upperRange_weight,
              ids::upperRange_atcTemperature, ids::upperRange_staticPressure}},
      {8, 4, {278, 881, ids::lowerRange_height, ids::lowerRange_volume, ids::lowerRange_weight,
              ids::lowerRange_atcTemperature, ids::lowerRange_staticPressure}},
      {12, 4, {325, ids::analog_damping_temperature, ids::analog_damping_height, ids::analog_damping_volume,
               ids::analog_damping_weight, ids::analog_damping_atcTemperature,
               ids::analog_damping_staticPressure}}},
     {{"00", {277, 278, 325}},
      {"01", {882, 881, ids::analog_damping_temperature}},
      {"02", {ids::upperRange_height, ids::lowerRange_height, ids::analog_damping_height}},
      {"03", {ids::upperRange_volume, ids::lowerRange_volume, ids::analog_damping_volume}},
      {"04", {ids::upperRange_weight, ids::lowerRange_weight, ids::analog_damping_weight}},
      {"05", {ids::upperRange_atcTemperature, ids::lowerRange_atcTemperature,
              ids::analog_damping_atcTemperature}},
      {"06", {ids::upperRange_staticPressure, ids::lowerRange_staticPressure,
              ids::analog_damping_staticPressure}}}},
    // Unit of a device variable
    {131, Write, ids::command_131, 0,
     {.length = 2, .request = ids::command_131_request_data, .always = ids::command_131_request_data},
     {{0, 1, {ids::command_131_request_data}}, {1, 1, {286}, {.transaction = "0"}},
      {1, 1, {331}, {.transaction = "1"}},
      {1, 1, {ids::heightUnits}, {.transaction = "2"}}, {1, 1, {ids::volumeUnits}, {.transaction = "3"}},
      {1, 1, {ids::weightUnits}, {.transaction = "4"}},
      {1, 1, {ids::atcTemperatureUnits}, {.transaction = "5"}},
      {1, 1, {ids::staticPressureUnits}, {.transaction = "6"}},
      {1, 1, {ids::densityUnits}, {.transaction = "200"}}},
     {{"00", {286}},
      {"01", {331}},
      {"02", {ids::heightUnits}},
      {"03", {ids::volumeUnits}},
      {"04", {ids::weightUnits}},
      {"05", {ids::atcTemperatureUnits}},
      {"06", {ids::staticPressureUnits}},
      {"C8", {ids::densityUnits}}}},
    // Minimum and maximum of a device variable
    {132, Read, ids::command_132_Id, 10,
     {.request = ids::command_132_request_data, .always = ids::command_132_Id, .units = {1}},
     {{1, 1, {324, 344, ids::heightMinMaxUnit, ids::volumeMinMaxUnit, ids::weightMinMaxUnit,
              ids::atcTemperatureMinMaxUnit, ids::staticPressureMinMaxUnit}},
      {2, 4, {208, 209, 898, ids::height_max, ids::volume_max, ids::weight_max, ids::atcTemperature_max,
              ids::staticPressure_max}},
      {6, 4, {207, 210, 899, ids::height_min, ids::volume_min, ids::weight_min, ids::atcTemperature_min,
              ids::staticPressure_min}}},
     {{"00", {207, 208, 324}},
      {"01", {210, 209, 344, 899, 898}},
      {"02", {ids::height_min, ids::height_max, ids::heightMinMaxUnit}},
      {"03", {ids::volume_min, ids::volume_max, ids::volumeMinMaxUnit}},
      {"04", {ids::weight_min, ids::weight_max, ids::weightMinMaxUnit}},
      {"05", {ids::atcTemperature_min, ids::atcTemperature_max, ids::atcTemperatureMinMaxUnit}},
      {"06", {ids::staticPressure_min, ids::staticPressure_max, ids::staticPressureMinMaxUnit}}}},
    // One point of the table
    {137, Read, ids::command_137, 12,
     {.request = ids::command_137_request_data_Id, .answerByte = 1, .requestByte = 1, .units = {2, 7}},
     {{3, 4, {{348, 64}, ids::Array_Perc_Value_Id, {ids::varPerc1Pres, 64}}},
      {8, 4, {{412, 64}, ids::Array_Curr_Value_Id, {ids::varCurr1Pres, 64}}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // One point of the table, each value behind its unit: height and volume, or percent and milliampere
    {138, Write, ids::command_138, 0,
     {.length = 12, .request = ids::command_138_request_data, .requestByte = 1,
     .filled = {{2, 0, ids::heightUnits, Level}, {7, 0, ids::volumeUnits, Level}, {2, 57, 0, NotLevel},
                {7, 39, 0, NotLevel}},
      .units = {2, 7}},
     {{3, 4, {{348, 64}, {ids::varPerc1Pres, 64}}}, {8, 4, {{412, 64}, {ids::varCurr1Pres, 64}}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // Error memory
    {148, Read, ids::command_148, 19, {},
     {{0, 1, {891}}, {1, 4, {890}}, {5, 1, {887}}, {6, 1, {888}},
      {7, 0, {ids::device_specific_status2_767}, {.bit = 6, .bits = 2}},
      {11, 1, {885}}, {13, 1, {889}}}},
    // What the device found in its table
    {150, Read, ids::command_150, 3, {.request = ids::command_150_request_data},
     {{1, 1, {ids::lastErrorCode}}, {2, 1, {ids::lastErrorPosition}}},
     {{nullptr, {ids::lastErrorCode, ids::lastErrorPosition}, {.refresh = ids::refresh_table_check}}}},
    // Unit, limits, damping and span of a device variable
    {151, Read, ids::command_151, 27,
     {.request = ids::command_151_request_data, .always = ids::command_151, .units = {4}},
     {{4, 1, {286, 331, {ids::heightUnits, 5}}},
      {5, 4, {294, 337, ids::heightUSL, ids::volumeUSL, ids::weightUSL, ids::atcTemperatureUSL,
              ids::staticPressureUSL}},
      {9, 4, {296, 338, ids::heightLSL, ids::volumeLSL, ids::weightLSL, ids::atcTemperatureLSL,
              ids::staticPressureLSL}},
      {13, 4, {298, 340, ids::heightDampingValue, ids::volumeDampingValue, ids::weightDampingValue,
               ids::atcTemperatureDampingValue, ids::staticPressureDampingValue}},
      {17, 4, {297, 339, ids::heightMinimumSpan, ids::volumeMinimumSpan, ids::weightMinimumSpan,
               ids::atcTemperatureMinimumSpan, ids::staticPressureMinimumSpan}}},
     {{"00", {286, 294, 296, 298, 297}, {.refresh = ids::refresh_pressure_limits}},
      {"01", {331, 337, 338, 340, 339}, {.refresh = ids::refresh_temperature_limits}},
      {"02", {ids::heightUnits, ids::heightUSL, ids::heightLSL, ids::heightDampingValue,
              ids::heightMinimumSpan}, {.refresh = ids::refresh_height_limits}},
      {"03", {ids::volumeUnits, ids::volumeUSL, ids::volumeLSL, ids::volumeDampingValue,
              ids::volumeMinimumSpan}, {.refresh = ids::refresh_volume_limits}},
      {"04", {ids::weightUnits, ids::weightUSL, ids::weightLSL, ids::weightDampingValue,
              ids::weightMinimumSpan}, {.refresh = ids::refresh_weight_limits}},
      {"05", {ids::atcTemperatureUnits, ids::atcTemperatureUSL, ids::atcTemperatureLSL,
              ids::atcTemperatureDampingValue, ids::atcTemperatureMinimumSpan},
              {.refresh = ids::refresh_atc_limits}},
      {"06", {ids::staticPressureUnits, ids::staticPressureUSL, ids::staticPressureLSL,
              ids::staticPressureDampingValue, ids::staticPressureMinimumSpan},
              {.refresh = ids::refresh_static_pressure_limits}}}},
    // Display unit of a device variable
    {153, Write, ids::command_153, 0,
     {.length = 2, .request = ids::command_153_request_data, .always = ids::command_153_request_data},
     {{0, 1, {ids::command_153_request_data}}, {1, 1, {ids::atcTemperatureDisplayUnit}},
      {1, 1, {ids::heightDisplayUnit}, {.transaction = "2"}},
      {1, 1, {ids::volumeDisplayUnit}, {.transaction = "3"}},
      {1, 1, {ids::weightDisplayUnit}, {.transaction = "4"}},
      {1, 1, {ids::staticPressureDisplayUnit}, {.transaction = "6"}},
      {1, 1, {ids::densityDisplayUnit}, {.transaction = "200"}}},
     {{"02", {ids::heightDisplayUnit}, {.count = 3}},
      {"06", {ids::staticPressureDisplayUnit}},
      {"C8", {ids::densityDisplayUnit}}}},
    // Display unit of a device variable
    {154, Read, ids::command_154, 10, {.request = ids::command_154_request_data, .always = ids::command_154},
     {{1, 1, {{ids::heightDisplayUnit, 6}}}},
     {{"02", {ids::heightDisplayUnit}, {.count = 3}},
      {"06", {ids::staticPressureDisplayUnit}},
      {"C8", {ids::densityDisplayUnit}}}},
    // Decimals
    {162, Write, ids::command_162, 0, {.length = 1, .dataBytes = 6},
     {{0, 1, {221}}, {1, 1, {ids::temperature_decimal_point}}, {2, 1, {ids::height_decimal_point}},
      {3, 1, {ids::volume_decimal_point}}, {4, 1, {ids::weight_decimal_point}},
      {5, 1, {ids::density_decimal_point}}}},
    // Offset of the height, behind the unit that the data set has for heights
    {164, Write, ids::command_164, 0, {.length = 5, .filled = {{0, 0, ids::heightUnits}}, .units = {0}},
     {{0, 1, {ids::command_165_unit}}, {1, 4, {ids::heightOffset_Id}}}},
    // Range of the output, by quantity
    {175, Read, ids::command_175, 17,
     {.request = ids::command_175_request_data, .always = ids::command_175, .units = {3}},
     {{3, 1, {{ids::dummy_byte_175_4_0, 4}}},
      {4, 4, {ids::upperRange_value_press, ids::upperRange_value_hoehe, ids::upperRange_value_volumen,
              ids::upperRange_value_gewicht}},
              {8, 4, {ids::lowerRange_value_press, ids::lowerRange_value_hoehe, ids::lowerRange_value_volumen,
                      ids::lowerRange_value_gewicht}}},
     {{"00", {ids::dummy_byte_175_4_0, ids::upperRange_value_press, ids::lowerRange_value_press},
       {.refresh = ids::refresh_pressure_range}},
      {"02", {ids::dummy_byte_175_4_2, ids::upperRange_value_hoehe, ids::lowerRange_value_hoehe},
       {.refresh = ids::refresh_height_range}},
      {"03", {ids::dummy_byte_175_4_3, ids::upperRange_value_volumen, ids::lowerRange_value_volumen},
       {.refresh = ids::refresh_volume_range}},
      {"04", {ids::dummy_byte_175_4_4, ids::upperRange_value_gewicht, ids::lowerRange_value_gewicht},
       {.refresh = ids::refresh_weight_range}}}},
    // Unit and range of the output, by quantity
    {176, Write, ids::command_176, 0,
     {.length = 14, .request = ids::command_176_request_data, .always = ids::command_176_request_data,
      .units = {1}},
     {{0, 1, {ids::command_176_request_data}}, {1, 1, {ids::dummy_byte_175_4_0}, {.transaction = "0"}},
      {2, 4, {ids::upperRange_value_press}, {.transaction = "0"}},
      {6, 4, {ids::lowerRange_value_press}, {.transaction = "0"}},
      {1, 1, {ids::dummy_byte_175_4_2}, {.transaction = "2"}},
      {2, 4, {ids::upperRange_value_hoehe}, {.transaction = "2"}},
      {6, 4, {ids::lowerRange_value_hoehe}, {.transaction = "2"}},
      {1, 1, {ids::dummy_byte_175_4_3}, {.transaction = "3"}},
      {2, 4, {ids::upperRange_value_volumen}, {.transaction = "3"}},
      {6, 4, {ids::lowerRange_value_volumen}, {.transaction = "3"}},
      {1, 1, {ids::dummy_byte_175_4_4}, {.transaction = "4"}},
      {2, 4, {ids::upperRange_value_gewicht}, {.transaction = "4"}},
      {6, 4, {ids::lowerRange_value_gewicht}, {.transaction = "4"}}},
     {{"00", {ids::dummy_byte_175_4_0, ids::lowerRange_value_press, ids::upperRange_value_press}},
      {"02", {ids::dummy_byte_175_4_2, ids::lowerRange_value_hoehe, ids::upperRange_value_hoehe}},
      {"03", {ids::dummy_byte_175_4_3, ids::lowerRange_value_volumen, ids::upperRange_value_volumen}},
      {"04", {ids::dummy_byte_175_4_4, ids::lowerRange_value_gewicht, ids::upperRange_value_gewicht}}}},
};
// clang-format on

}  // namespace

// In the table behind this, a position with several parameters holds one of them per request, and
// the transaction tells which. For command 9, transaction 00010506 asks for four variables, whose
// values stand 8 bytes apart at 4, 12, 20 and 28: pressure, temperature, temperature at the seal
// and static pressure. Transaction 020304 uses the first three places for height, volume and
// weight. A new parameter therefore has to go both into its position and into its transaction. The
// two bits of quality are cut out of a byte, so their entries give a bit offset and a width.
std::span<const Command> Commands() {
    // Some numbers appear twice and must change together. Transactions are written in hexadecimal,
    // but the .transaction of a value in decimal: density is C8 in the one and 200 in the other. A
    // count repeats a transaction: 02 with a count of 3 covers 02, 03 and 04, the display units of
    // height, volume and weight. For the table points the count of 64 matches the length of the
    // arrays 348 and 412. Command 138 puts a unit before each value, at bytes 2 and 7: the units
    // of height and volume with level, otherwise the fixed codes 57 and 39.
    return kCommands;
}

}  // namespace level
