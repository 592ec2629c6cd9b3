// The HART commands that the Dq7 has for itself, or asks in its own way.

#include "Tervin Dq7 Level/tables/Tables.h"

namespace level {
namespace {

using namespace tables;

// Device variables in request data: 00 pressure, 01 temperature, 02 height, 03 volume, 04 weight, 05
// temperature at the seal, 06 static pressure, C8 density.
//
// clang-format off
constexpr Command kCommands[] = {
    // Loop current
    {3, Read, 10004, 19, {}, {{0, 4, {856}}}},
    // Values of several device variables, each with its quality
    {9, Read, 10075, 32, {.request = 10076, .always = 10075, .answerByte = 1, .dataBytes = 33},
     {{4, 4, {284, 10239}}, {8, 1, {10100}}, {8, 0, {291, 10121}, {.bit = 6, .bits = 2}}, {12, 4, {329, 10240}},
      {16, 0, {334, 10122}, {.bit = 6, .bits = 2}}, {20, 4, {10241, 10264}},
      {24, 0, {10123, 10124}, {.bit = 6, .bits = 2}}, {28, 4, {10265}},
      {32, 0, {10125}, {.bit = 6, .bits = 2}}},
     {{"00010506", {284, 291, 329, 334, 10264, 10124, 10265, 10125}, {.refresh = 10248}},
      {"020304", {10239, 10121, 10240, 10122, 10241, 10123}, {.refresh = 10249}}}},
    // Output: alarm, transfer function, range, flags
    {15, Read, 10010, 18, {},
     {{0, 1, {858}}, {1, 1, {862, 10433}}, {3, 4, {864}}, {7, 4, {865}}, {15, 1, {754}}, {17, 1, {860}}}},
    // Damping of the pressure
    {34, Write, 0, 0, {.length = 4}, {{0, 4, {298}}}},
    // Fixes the loop current
    {40, Write, 10084, 0, {.length = 4}, {{0, 4, {856}}}},
    // Self test
    {41, Write, 10092, 0, {.length = 0}},
    // Transfer function
    {47, Write, 10019, 0, {.length = 1}, {{0, 1, {862, 10433}}},
     {{nullptr, {862}, {.on = NotPressure}},
      {nullptr, {10433}, {.on = Pressure}}}},
    // Fixes the output at a current
    {66, Write, 10082, 0, {.length = 6}, {{1, 1, {10083}}, {2, 4, {880}}}},
    // Locates the device
    {72, Write, 10077, 0, {.length = 8}, {{0, 1, {283}}}},
    // Trim points
    {80, Read, 10061, 10, {.request = 10062}, {{1, 1, {322}}, {2, 4, {303}}, {6, 4, {304}}}},
    // Position correction
    {128, Write, 10027, 0, {.length = 2, .request = 10079}, {{1, 1, {200}}}},
    // Unit of a device variable
    {131, Write, 10178, 0, {.length = 2, .request = 10179, .always = 10179},
     {{0, 1, {10179}}, {1, 1, {286}, {.transaction = "0"}}, {1, 1, {331}, {.transaction = "1"}},
      {1, 1, {10126}, {.transaction = "2"}}, {1, 1, {10127}, {.transaction = "3"}},
      {1, 1, {10128}, {.transaction = "4"}}, {1, 1, {10129}, {.transaction = "5"}},
      {1, 1, {10130}, {.transaction = "6"}}, {1, 1, {10177}, {.transaction = "200"}}},
     {{"00", {286}},
      {"01", {331}},
      {"02", {10126}},
      {"03", {10127}},
      {"04", {10128}},
      {"05", {10129}},
      {"06", {10130}},
      {"C8", {10177}}}},
    // Minimum and maximum of a device variable
    {132, Read, 10063, 10, {.request = 10064, .always = 10063},
     {{1, 1, {324, 344, 10182, 10185, 10188, 10191, 10194}},
      {2, 4, {208, 209, 898, 10181, 10184, 10187, 10190, 10193}},
      {6, 4, {207, 210, 899, 10180, 10183, 10186, 10189, 10192}}},
     {{"00", {207, 208, 324}},
      {"01", {210, 209, 344, 899, 898}},
      {"02", {10180, 10181, 10182}},
      {"03", {10183, 10184, 10185}},
      {"04", {10186, 10187, 10188}},
      {"05", {10189, 10190, 10191}},
      {"06", {10192, 10193, 10194}}}},
    // One point of the table
    {137, Read, 10065, 12, {.request = 10066, .answerByte = 1, .requestByte = 1},
     {{3, 4, {{348, 64}, 10069, {10305, 64}}}, {8, 4, {{412, 64}, 10070, {10369, 64}}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // One point of the table, each value behind its unit: height and volume, or percent and milliampere
    {138, Write, 10103, 0, {.length = 12, .request = 10104, .requestByte = 1,
     .filled = {{2, 0, 10126, Level}, {7, 0, 10127, Level}, {2, 57, 0, NotLevel}, {7, 39, 0, NotLevel}}},
     {{3, 4, {{348, 64}, {10305, 64}}}, {8, 4, {{412, 64}, {10369, 64}}}},
     {{"0001", {348, 412}, {.count = 64}}}},
    // Error memory
    {148, Read, 10035, 19, {},
     {{0, 1, {891}}, {1, 4, {890}}, {5, 1, {887}}, {6, 1, {888}}, {7, 0, {10299}, {.bit = 6, .bits = 2}},
      {11, 1, {885}}, {13, 1, {889}}}},
    // What the device found in its table
    {150, Read, 10210, 3, {.request = 10211}, {{1, 1, {10212}}, {2, 1, {10213}}},
     {{nullptr, {10212, 10213}, {.refresh = 10301}}}},
    // Unit, limits, damping and span of a device variable
    {151, Read, 10119, 27, {.request = 10120, .always = 10119},
     {{4, 1, {286, 331, {10126, 5}}},
      {5, 4, {294, 337, 10131, 10135, 10139, 10143, 10147}},
      {9, 4, {296, 338, 10132, 10136, 10140, 10144, 10148}},
      {13, 4, {298, 340, 10134, 10138, 10142, 10146, 10150}},
      {17, 4, {297, 339, 10133, 10137, 10141, 10145, 10149}}},
     {{"00", {286, 294, 296, 298, 297}, {.refresh = 10151}},
      {"01", {331, 337, 338, 340, 339}, {.refresh = 10152}},
      {"02", {10126, 10131, 10132, 10134, 10133}, {.refresh = 10153}},
      {"03", {10127, 10135, 10136, 10138, 10137}, {.refresh = 10154}},
      {"04", {10128, 10139, 10140, 10142, 10141}, {.refresh = 10155}},
      {"05", {10129, 10143, 10144, 10146, 10145}, {.refresh = 10156}},
      {"06", {10130, 10147, 10148, 10150, 10149}, {.refresh = 10157}}}},
    // Display unit of a device variable
    {153, Write, 10214, 0, {.length = 2, .request = 10215, .always = 10215},
     {{0, 1, {10215}}, {1, 1, {10221}}, {1, 1, {10218}, {.transaction = "2"}},
      {1, 1, {10219}, {.transaction = "3"}}, {1, 1, {10220}, {.transaction = "4"}},
      {1, 1, {10222}, {.transaction = "6"}}, {1, 1, {10223}, {.transaction = "200"}}},
     {{"02", {10218}, {.count = 3}},
      {"06", {10222}},
      {"C8", {10223}}}},
    // Display unit of a device variable
    {154, Read, 10216, 10, {.request = 10217, .always = 10216}, {{1, 1, {{10218, 6}}}},
     {{"02", {10218}, {.count = 3}},
      {"06", {10222}},
      {"C8", {10223}}}},
    // Local display
    {155, Write, 10036, 0, {.length = 12},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {6, 1, {218}},
      {7, 1, {219}}, {8, 1, {220}}, {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Local display
    {156, Read, 10037, 12, {},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {6, 1, {218}},
      {7, 1, {219}}, {8, 1, {220}}, {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Decimals
    {162, Write, 10040, 0, {.length = 1, .dataBytes = 6}, {{0, 1, {221}}, {1, 1, {10227}}, {2, 1, {10228}},
      {3, 1, {10229}}, {4, 1, {10230}}, {5, 1, {10231}}}},
    // Offset of the height, behind the unit that the data set has for heights
    {164, Write, 10233, 0, {.length = 5, .filled = {{0, 0, 10126}}}, {{0, 1, {10235}}, {1, 4, {10236}}}},
    // Range of the output, by quantity
    {175, Read, 10274, 17, {.request = 10275, .always = 10274},
     {{3, 1, {{10285, 4}}}, {4, 4, {10266, 10268, 10270, 10272}}, {8, 4, {10267, 10269, 10271, 10273}}},
     {{"00", {10285, 10266, 10267}, {.refresh = 10276}},
      {"02", {10286, 10268, 10269}, {.refresh = 10277}},
      {"03", {10287, 10270, 10271}, {.refresh = 10278}},
      {"04", {10288, 10272, 10273}, {.refresh = 10279}}}},
    // Unit and range of the output, by quantity
    {176, Write, 10283, 0, {.length = 14, .request = 10284, .always = 10284},
     {{0, 1, {10284}}, {1, 1, {10285}, {.transaction = "0"}}, {2, 4, {10266}, {.transaction = "0"}},
      {6, 4, {10267}, {.transaction = "0"}}, {1, 1, {10286}, {.transaction = "2"}},
      {2, 4, {10268}, {.transaction = "2"}}, {6, 4, {10269}, {.transaction = "2"}},
      {1, 1, {10287}, {.transaction = "3"}}, {2, 4, {10270}, {.transaction = "3"}},
      {6, 4, {10271}, {.transaction = "3"}}, {1, 1, {10288}, {.transaction = "4"}},
      {2, 4, {10272}, {.transaction = "4"}}, {6, 4, {10273}, {.transaction = "4"}}},
     {{"00", {10285, 10267, 10266}},
      {"02", {10286, 10269, 10268}},
      {"03", {10287, 10271, 10270}},
      {"04", {10288, 10273, 10272}}}},
};
// clang-format on

}  // namespace

std::span<const Command> Commands() {
    return kCommands;
}

}  // namespace level
