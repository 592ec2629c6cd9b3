// The HART commands that this transmitter has for itself, or asks in its own way.

#include "Tervin Dq7 DTM/tables/Tables.h"

namespace dq7 {
namespace {

using namespace tables;

// Device variables in request data: 00 pressure, 01 temperature.
//
// clang-format off
constexpr Command kCommands[] = {
    // Identity
    {0, Read, 10001, 22, {},
     {{1, 2, {753}}, {3, 1, {816}}, {4, 1, {817}}, {5, 1, {818}}, {6, 1, {819}}, {7, 0, {755}, {.bits = 3}},
      {7, 0, {820}, {.bit = 3, .bits = 5}}, {8, 1, {760}}, {9, 3, {821}}, {12, 1, {822}}, {13, 1, {824}},
      {14, 2, {825}}, {16, 1, {761}}, {17, 2, {750}}, {19, 2, {752}}, {21, 1, {762}}}},
    // Loop current, pressure and temperature, each behind its unit
    {3, Read, 10004, 19, {.units = {4, 9}},
     {{0, 4, {856}}, {4, 1, {286}}, {5, 4, {284}}, {9, 1, {331}}, {10, 4, {329}}}},
    // Kind of the dynamic variables
    {8, Read, 10007, 4, {}, {{0, 1, {289}}, {1, 1, {333}}}},
    // Quality of the device variables
    {9, Read, 10074, 32, {.request = 10075},
     {{8, 1, {10099}}, {8, 0, {291}, {.bit = 6, .bits = 2}}, {16, 0, {334}, {.bit = 6, .bits = 2}}}},
    // Sensor limits
    {14, Read, 10010, 16, {.units = {3}}, {{0, 3, {302}}, {4, 4, {294}}, {8, 4, {296}}, {12, 4, {297}}}},
    // Output: alarm, transfer function, range, damping, flags
    {15, Read, 10011, 18, {.units = {2}},
     {{0, 1, {858}}, {1, 1, {862}}, {3, 4, {864}}, {7, 4, {865}}, {11, 4, {298}}, {15, 1, {754}},
      {17, 1, {860}}}},
    // Damping of the pressure
    {34, Write, 10018, 0, {.length = 4}, {{0, 4, {298}}}},
    // Range, behind the unit that the pressure has
    {35, Write, 10019, 0, {.length = 9, .filled = {{0, 0, 286}}, .units = {0}},
     {{0, 1, {10106}}, {1, 4, {864}}, {5, 4, {865}}}},
    // The pressure that is there becomes the upper end of the range
    {36, Write, 10100, 0, {.length = 0}},
    // The pressure that is there becomes the lower end of the range
    {37, Write, 10101, 0, {.length = 0}},
    // Fixes the loop current
    {40, Write, 10083, 0, {.length = 4}, {{0, 4, {856}}}},
    // Self test
    {41, Write, 10091, 0, {.length = 0}},
    // Transfer function
    {47, Write, 10020, 0, {.length = 1}, {{0, 1, {862}}}},
    // Additional device status
    {48, Read, 10021, 14, {},
     {{0, 1, {850}}, {0, 14, {10118}}, {1, 1, {851}}, {2, 1, {852}}, {3, 1, {853}}, {4, 1, {854}},
      {5, 1, {855}}, {6, 1, {883}}, {8, 1, {763, 884}}, {9, 1, {765}}, {10, 1, {768}}, {11, 1, {766}},
      {12, 1, {767}}, {13, 1, {769}}}},
    // Unit of a device variable
    {53, Write, 10104, 0, {.length = 2, .request = 10105, .always = 10105},
     {{0, 1, {10105}}, {1, 1, {286}, {.transaction = "0"}}, {1, 1, {331}, {.transaction = "1"}}},
     {{"00", {286}},
      {"01", {331}}}},
    // Information on the output
    {60, Read, 10024, 10, {}},
    // Range and damping of a device variable
    {63, Read, 10025, 17, {.request = 10052, .always = 10025, .units = {3}},
     {{4, 4, {277, 882}}, {8, 4, {278, 881}}, {12, 4, {325}}},
     {{"00", {277, 278, 325}},
      {"01", {882, 881, 325}}}},
    // Fixes the output at a current
    {66, Write, 10081, 0, {.length = 6}, {{1, 1, {10082}}, {2, 4, {880}}}},
    // Locates the device
    {72, Write, 10076, 0, {.length = 8}, {{0, 1, {283}}}},
    // Trim points
    {80, Read, 10060, 10, {.request = 10061, .units = {1}}, {{1, 1, {322}}, {2, 4, {303}}, {6, 4, {304}}}},
    // Counters of the line
    {95, Read, 10027, 6, {}, {{0, 2, {873}}, {2, 2, {875}}, {4, 2, {876}}}},
    // Position correction
    {128, Write, 10028, 0, {.length = 2, .request = 10078}, {{1, 1, {200}}}},
    // Minimum and maximum of a device variable
    {132, Read, 10062, 10, {.request = 10063, .always = 10062, .units = {1}},
     {{1, 1, {324, 344}}, {2, 4, {208, 209}}, {6, 4, {207, 210}}},
     {{"00", {207, 208, 324}},
      {"01", {210, 209, 344}}}},
    // Resets minimum and maximum of the pressure
    {133, Write, 10066, 0, {.length = 1}, {{0, 1, {275}}}},
    // One point of the characteristic
    {137, Read, 10064, 12, {.request = 10065, .answerByte = 1, .requestByte = 1},
     {{3, 4, {{348, 64}, 10068}}, {8, 4, {{412, 64}, 10069}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // One point of the characteristic, in percent and milliampere
    {138, Write, 10102, 0, {.length = 12, .request = 10103, .requestByte = 1, .filled = {{2, 57}, {7, 39}}},
     {{3, 4, {{348, 64}}}, {8, 4, {{412, 64}}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // End points of the output, behind the unit that the pressure has
    {145, Write, 10033, 0, {.length = 10, .filled = {{1, 0, 286}}}, {{1, 1, {327}}, {2, 4, {268}}, {6, 4, {271}}}},
    // Error memory
    {148, Read, 10035, 19, {},
     {{0, 1, {891}}, {1, 4, {890}}, {5, 1, {887}}, {6, 1, {888}}, {11, 1, {885}}, {13, 1, {889}}}},
    // Local display
    {155, Write, 10036, 0, {.length = 12},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {6, 1, {218}},
      {7, 1, {219}}, {8, 1, {220}}, {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Local display
    {156, Read, 10037, 12, {},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {6, 1, {218}},
      {7, 1, {219}}, {8, 1, {220}}, {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Decimals
    {162, Write, 10040, 0, {.length = 1}, {{0, 1, {221}}}},
    // Decimals
    {163, Read, 10041, 1, {}, {{0, 1, {221}}}},
    // Sensor type, and the nominal range, which not every device tells
    {174, Read, 10047, 10, {.dataBytes = 13}, {{0, 1, {263}}, {1, 12, {897}}}},
};
// clang-format on

}  // namespace

std::span<const Command> Commands() {
    return kCommands;
}

}  // namespace dq7
