// The HART commands that this transmitter has for itself, or asks in its own way.

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dq7 {
namespace {

using namespace tables;

// Device variables in request data: 00 pressure, 01 temperature.
//
// clang-format off
constexpr Command kCommands[] = {
    // Identity
    {0, Read, ids::command_0, 22, {},
     {{1, 2, {753}}, {3, 1, {816}}, {4, 1, {817}}, {5, 1, {818}}, {6, 1, {819}}, {7, 0, {755}, {.bits = 3}},
      {7, 0, {820}, {.bit = 3, .bits = 5}}, {8, 1, {760}}, {9, 3, {821}}, {12, 1, {822}}, {13, 1, {824}},
      {14, 2, {825}}, {16, 1, {761}}, {17, 2, {750}}, {19, 2, {752}}, {21, 1, {762}}}},
    // Loop current, pressure and temperature, each behind its unit
    {3, Read, ids::command_3, 19, {.units = {4, 9}},
     {{0, 4, {856}}, {4, 1, {286}}, {5, 4, {284}}, {9, 1, {331}}, {10, 4, {329}}}},
    // Kind of the dynamic variables
    {8, Read, ids::command_8, 4, {}, {{0, 1, {289}}, {1, 1, {333}}}},
    // Quality of the device variables
    {9, Read, ids::command_9_Id, 32, {.request = ids::command9_request_data},
     {{8, 1, {ids::pressure_status_quality}}, {8, 0, {291}, {.bit = 6, .bits = 2}},
      {16, 0, {334}, {.bit = 6, .bits = 2}}}},
    // Sensor limits
    {14, Read, ids::command_14, 16, {.units = {3}},
     {{0, 3, {302}}, {4, 4, {294}}, {8, 4, {296}}, {12, 4, {297}}}},
    // Output: alarm, transfer function, range, damping, flags
    {15, Read, ids::command_15, 18, {.units = {2}},
     {{0, 1, {858}}, {1, 1, {862}}, {3, 4, {864}}, {7, 4, {865}}, {11, 4, {298}}, {15, 1, {754}},
      {17, 1, {860}}}},
    // Damping of the pressure
    {34, Write, ids::command_34, 0, {.length = 4}, {{0, 4, {298}}}},
    // Range, behind the unit that the pressure has
    {35, Write, ids::command_35, 0, {.length = 9, .filled = {{0, 0, 286}}, .units = {0}},
     {{0, 1, {ids::command_35_unit}}, {1, 4, {864}}, {5, 4, {865}}}},
    // The pressure that is there becomes the upper end of the range
    {36, Write, ids::command_36, 0, {.length = 0}},
    // The pressure that is there becomes the lower end of the range
    {37, Write, ids::command_37, 0, {.length = 0}},
    // Self test
    {41, Write, ids::command_41, 0, {.length = 0}},
    // Transfer function
    {47, Write, ids::command_47, 0, {.length = 1}, {{0, 1, {862}}}},
    // Additional device status
    {48, Read, ids::command_48, 14, {},
     {{0, 1, {850}}, {0, 14, {ids::DataAccess_DeviceState}}, {1, 1, {851}}, {2, 1, {852}}, {3, 1, {853}},
      {4, 1, {854}},
      {5, 1, {855}}, {6, 1, {883}}, {8, 1, {763, 884}}, {9, 1, {765}}, {10, 1, {768}}, {11, 1, {766}},
      {12, 1, {767}}, {13, 1, {769}}}},
    // Unit of a device variable
    {53, Write, ids::command_53, 0, {.length = 2, .request = ids::status_55_0, .always = ids::status_55_0},
     {{0, 1, {ids::status_55_0}}, {1, 1, {286}, {.transaction = "0"}}, {1, 1, {331}, {.transaction = "1"}}},
     {{"00", {286}},
      {"01", {331}}}},
    // Information on the output
    {60, Read, ids::command_60, 10, {}},
    // Range and damping of a device variable
    {63, Read, ids::command_63, 17,
     {.request = ids::command_63_request_data, .always = ids::command_63, .units = {3}},
     {{4, 4, {277, 882}}, {8, 4, {278, 881}}, {12, 4, {325}}},
     {{"00", {277, 278, 325}},
      {"01", {882, 881, 325}}}},
    // Counters of the line
    {95, Read, ids::command_95, 6, {}, {{0, 2, {873}}, {2, 2, {875}}, {4, 2, {876}}}},
    // Minimum and maximum of a device variable
    {132, Read, ids::command_132_Id, 10,
     {.request = ids::command_132_request_data, .always = ids::command_132_Id, .units = {1}},
     {{1, 1, {324, 344}}, {2, 4, {208, 209}}, {6, 4, {207, 210}}},
     {{"00", {207, 208, 324}},
      {"01", {210, 209, 344}}}},
    // Resets minimum and maximum of the pressure
    {133, Write, ids::command_133, 0, {.length = 1}, {{0, 1, {275}}}},
    // One point of the characteristic
    {137, Read, ids::command_137, 12,
     {.request = ids::command_137_request_data_Id, .answerByte = 1, .requestByte = 1},
     {{3, 4, {{348, 64}, ids::Array_Perc_Value_Id}}, {8, 4, {{412, 64}, ids::Array_Curr_Value_Id}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // One point of the characteristic, in percent and milliampere
    {138, Write, ids::command_138, 0,
     {.length = 12, .request = ids::command_138_request_data, .requestByte = 1, .filled = {{2, 57}, {7, 39}}},
     {{3, 4, {{348, 64}}}, {8, 4, {{412, 64}}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // End points of the output, behind the unit that the device tells with them
    {145, Write, ids::command_145, 0, {.length = 10, .kept = {{1, 1, 70, 1}}},
     {{1, 1, {327}}, {2, 4, {268}}, {6, 4, {271}}},
     {{nullptr, {268, 271}}}},
    // Error memory
    {148, Read, ids::command_148, 19, {},
     {{0, 1, {891}}, {1, 4, {890}}, {5, 1, {887}}, {6, 1, {888}}, {11, 1, {885}}, {13, 1, {889}}}},
    // Decimals
    {162, Write, ids::command_162, 0, {.length = 1}, {{0, 1, {221}}}},
    // Decimals
    {163, Read, ids::command_163, 1, {}, {{0, 1, {221}}}},
    // Sensor type, and the nominal range, which not every device tells
    {174, Read, ids::command_174, 10, {.dataBytes = 13}, {{0, 1, {263}}, {1, 12, {897}}}},
};
// clang-format on

}  // namespace

std::span<const Command> Commands() {
    return kCommands;
}

}  // namespace dq7
