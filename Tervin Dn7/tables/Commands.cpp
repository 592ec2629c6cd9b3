// The HART commands that these transmitters alone know, or know otherwise: which bytes carry which parameter.

#include "Tervin Dn7/tables/Tables.h"

namespace dn7 {
namespace {

using namespace tables;

// Device variables in request data: 01 pressure, 04 sensor temperature, 0A the temperature of a Dv7. Commands
// that serve the output also know 02 height, 03 volume, 04 weight.
//
// clang-format off
constexpr Command kCommands[] = {
    // Loop current
    {3, Read, 10004, 9, {}, {{0, 4, {856}}}},
    // Values of several device variables, each with its quality
    {9, Read, 10075, 32, {.request = 10076, .always = 10075, .answerByte = 1, .dataBytes = 33,
      .units = {3, 11, 19, 27}},
     {{4, 4, {10239}}, {8, 1, {10100}}, {8, 0, {291, 10121}, {.bit = 6, .bits = 2}}, {12, 4, {10240}},
      {16, 0, {10122}, {.bit = 6, .bits = 2}}, {20, 4, {10241, 10264}},
      {24, 0, {10123, 10124}, {.bit = 6, .bits = 2}}, {28, 4, {10265}},
      {32, 0, {10125}, {.bit = 6, .bits = 2}}},
     {{"00010506", {284, 291, 10264, 10124, 10265, 10125}, {.on = Dn7, .refresh = 10248}},
      {"00010506", {284, 291, 329, 334, 10264, 10124, 10265, 10125}, {.on = NotDn7, .refresh = 10248}},
      {"020304", {10239, 10121, 10240, 10122, 10241, 10123}, {.refresh = 10249}}}},
    // Output: range, transfer function, flags
    {15, Read, 10010, 18, {.units = {2}}, {{1, 1, {10434}}, {3, 4, {864}}, {7, 4, {865}}, {17, 1, {860}}}},
    // Fixes the loop current
    {40, Write, 10084, 0, {.length = 4}},
    // Transfer function
    {47, Write, 10019, 0, {.length = 1, .filled = {{.parameter = 862}}}},
    // Range and damping of a device variable. Only that at the output has them: 00, whatever it measures.
    {63, Read, 0, 0, {.dataBytes = 17, .units = {3}},
     {{4, 4, {277, 882, 10159, 10162, 10165, 10168, 10171}},
      {8, 4, {278, 881, 10160, 10163, 10166, 10169, 10172}},
      {12, 4, {325, 10158, 10161, 10164, 10167, 10170, 10173}}},
     {{"00", {277, 278, 325}, {.on = NotDv7}},
      {"00", {882, 881, 10158}, {.on = Dv7}}}},
    // Fixes the output at a current
    {66, Write, 10082, 0, {.length = 6}, {{1, 1, {10083}}, {2, 4, {856, 880}}}},
    // Locates the device
    {72, Write, 10077, 0, {.length = 8}},
    // Trim points
    {80, Read, 10061, 10, {.request = 10062, .units = {1}}, {{1, 1, {322}}}},
    // Position correction
    {128, Write, 10027, 2, {.length = 2, .request = 10079}, {{1, 1, {200}, {.transaction = "1"}}},
     {{nullptr, {200}}}},
    // Unit of a device variable
    {131, Write, 10178, 0, {.length = 2, .request = 10179, .always = 10179},
     {{0, 1, {10179}}, {1, 1, {286}, {.transaction = "1"}}, {1, 1, {10126}, {.transaction = "2"}},
      {1, 1, {10177}, {.transaction = "200"}}, {1, 1, {10127}, {.transaction = "3"}},
      {1, 1, {331, 10128}, {.transaction = "4"}}, {1, 1, {10129}, {.transaction = "5"}},
      {1, 1, {10130}, {.transaction = "6"}}},
     {{"01", {286}},
      {"04", {331}, {.on = Dn7}},
      {"0A", {331}, {.on = NotDn7}}}},
    // Minimum and maximum of a device variable
    {132, Read, 10063, 10, {.request = 10064, .always = 10063, .units = {1}},
     {{1, 1, {324, 344, 10182, 10185, 10188, 10191, 10194}},
      {2, 4, {208, 209, 898, 10181, 10184, 10187, 10190, 10193}},
      {6, 4, {207, 210, 899, 10180, 10183, 10186, 10189, 10192}}},
     {{"01", {207, 208, 324}},
      {"04", {210, 209, 344, 899, 898}, {.on = Dn7}},
      {"0A", {210, 209, 344, 899, 898}, {.on = NotDn7}}}},
    // One point of the characteristic
    {137, Read, 10065, 12, {.request = 10066, .answerByte = 1, .requestByte = 1},
     {{3, 4, {{348, 32}, 10069, {10306, 64}}}, {8, 4, {{412, 32}, 10070, {10370, 64}}}},
     {{"0001", {348, 412}, {.count = 32}}}},
    // One point of the characteristic, each value behind its unit
    {138, Write, 10103, 0, {.length = 12, .request = 10104, .requestByte = 1,
     .filled = {{2, 0x39}, {7, 0x27}}},
     {{3, 4, {{348, 32}, {10306, 64}}}, {8, 4, {{412, 32}, {10370, 64}}}},
     {{"0001", {348, 412}, {.count = 32}}}},
    // Error memory
    {148, Read, 10035, 19, {},
     {{0, 1, {891}}, {1, 4, {890}}, {5, 1, {887}}, {6, 1, {888}}, {7, 1, {10300}, {.bit = 6, .bits = 2}},
      {8, 1, {10449}}, {11, 1, {885}}, {13, 1, {889}}}},
    // Check of the tank table
    {150, Read, 10210, 3, {.request = 10211}, {{1, 1, {10212}}, {2, 1, {10213}}},
     {{nullptr, {10212, 10213}, {.refresh = 10302}}}},
    // Unit, limits, damping and span of a device variable
    {151, Read, 10119, 27, {.request = 10120, .always = 10119, .units = {4}},
     {{4, 1, {286, 331, 10126, 10127, 10128, 10129, 10130}},
      {5, 4, {294, 337, 10131, 10135, 10139, 10143, 10147}},
      {9, 4, {296, 338, 10132, 10136, 10140, 10144, 10148}},
      {13, 4, {298, 340, 10134, 10138, 10142, 10146, 10150}},
      {17, 4, {297, 339, 10133, 10137, 10141, 10145, 10149}}},
     {{"01", {286, 294, 296, 298, 297}, {.on = NotDv7, .refresh = 10152}},
      {"04", {331, 337, 338, 340, 339}, {.on = Dn7, .refresh = 10155}},
      {"0A", {331, 294, 296, 298, 340, 297}, {.on = NotDn7, .refresh = 10155}}}},
    // Locates the device
    {152, Write, 10461, 0, {.length = 8}, {{0, 1, {283}}}},
    // Display unit of a device variable
    {153, Write, 10214, 1, {.length = 2, .request = 10215, .always = 10215},
     {{0, 1, {10215}}, {1, 1, {10221}}, {1, 1, {218}, {.transaction = "1", .length = 12}},
      {1, 1, {10218}, {.transaction = "2"}}, {1, 1, {10223}, {.transaction = "200"}},
      {1, 1, {10219}, {.transaction = "3"}}, {1, 1, {219}, {.transaction = "4", .length = 12}},
      {1, 1, {10220}, {.transaction = "4"}}, {1, 1, {10222}, {.transaction = "6"}}},
     {{"01", {218}},
      {"04", {219}, {.on = Dn7}},
      {"0A", {219}, {.on = NotDn7}}}},
    // Display unit of a device variable
    {154, Read, 10216, 10, {.request = 10217, .always = 10216}, {{1, 1, {218, 219, {10218, 6}}}},
     {{"01", {218}},
      {"04", {219}, {.on = Dn7}},
      {"0A", {219}, {.on = NotDn7}}}},
    // Local display
    {155, Write, 10036, 0, {.length = 12, .kept = {{6, 2, 156, 6}}},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {8, 1, {220}},
      {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Local display
    {156, Read, 10037, 12, {},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {8, 1, {220}},
      {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Decimals
    {162, Write, 10040, 0, {.length = 1, .dataBytes = 6, .kept = {{0, 6, 163, 0}}},
     {{0, 1, {221}}, {1, 1, {10227}}, {2, 1, {10228}}, {3, 1, {10229}}, {4, 1, {10230}}, {5, 1, {10231}}},
     {{nullptr, {221, 10227, 10228, 10229, 10230, 10231}, {.on = NotDv7}},
      {nullptr, {221, 10228, 10229, 10230, 10227}, {.on = Dv7}}}},
    // Transfer function
    {167, Write, 10435, 0, {.length = 2, .request = 10436, .transaction = "0"}, {{1, 1, {862, 10434}}},
     {{nullptr, {862, 10435}}}},
    // Maintenance timer
    {169, Write, 10043, 0, {.length = 4}, {{0, 1, {249}}, {1, 1, {10060}}, {2, 2, {253}}}},
    // One module: display, processor or sensor
    {171, Read, 10045, 32, {.request = 10058, .dataBytes = 34},
     {{1, 1, {211, 235, 241}}, {2, 8, {230, 236, 242}}, {10, 9, {231, 237, 243}}, {19, 3, {233, 239, 245}},
      {22, 9, {232, 238, 244}}, {31, 3, {234, 240, 246}}},
     {{"02", {241, 242, 243, 245, 244, 246}},
      {"03", {211, 230, 231, 233, 232, 234}},
      {"04", {235, 236, 237, 239, 238, 240}}}},
    // Order number, serial number
    {173, Read, 10046, 13, {.request = 10059}, {{1, 12, {256}}, {1, 6, {261}}, {6, 6, {262}}},
     {{"00", {256}},
      {"01", {261}}}},
    // Output: alarm, transfer function and range, by quantity
    {175, Read, 10274, 17, {.request = 10275, .always = 10274, .units = {3}},
     {{1, 1, {858}}, {2, 1, {862}}, {3, 1, {10286, 10287, 10288, 10289}},
      {4, 4, {10266, 10268, 10270, 10272}}, {8, 4, {10267, 10269, 10271, 10273}}},
     {{"01", {858, 862, 10266, 10267}, {.on = NotDv7, .refresh = 10277}},
      {"0A", {858, 862, 10266, 10267}, {.on = Dv7, .refresh = 10278}},
      {"03", {10288, 10270, 10271}, {.refresh = 10279}},
      {"04", {10289, 10272, 10273}, {.refresh = 10280}}}},
    // Unit and range of the output, by quantity
    {176, Write, 10284, 14, {.length = 14, .request = 10285, .lengthFirst = true, .always = 10285,
      .units = {1}},
     {{0, 1, {10285}}, {1, 1, {10286}, {.transaction = "0"}}, {2, 4, {10266}, {.transaction = "1"}},
      {6, 4, {10267}, {.transaction = "1"}}, {1, 1, {10287}, {.transaction = "2"}},
      {2, 4, {10268}, {.transaction = "2"}}, {6, 4, {10269}, {.transaction = "2"}},
      {1, 1, {10288}, {.transaction = "3"}}, {2, 4, {10270}, {.transaction = "3"}},
      {6, 4, {10271}, {.transaction = "3"}}, {1, 1, {10289}, {.transaction = "4"}},
      {2, 4, {10272}, {.transaction = "4"}}, {6, 4, {10273}, {.transaction = "4"}}},
     {{"01", {286, 10267, 10266}, {.on = NotDv7}},
      {"0A", {331, 10267, 10266}, {.on = Dv7}}}},
    // Value of one device variable
    {177, Read, 10437, 29, {.request = 10448, .always = 10437, .answerByte = 1, .units = {3}},
     {{4, 4, {284, 329}}, {8, 0, {334}, {.bit = 6, .bits = 2}}},
     {{"01", {284, 291}, {.refresh = 10446}},
      {"04", {329, 334}, {.on = Dn7, .refresh = 10447}},
      {"0A", {329, 334}, {.on = NotDn7, .refresh = 10447}}}},
    // Simulates a device variable
    {190, Write, 10438, 0, {.length = 8, .request = 10439, .transaction = "1"}},
    // Trim points of a device variable
    {191, Read, 10440, 10, {.request = 10441, .transaction = "1", .units = {1}},
     {{2, 4, {303, 10463}}, {6, 4, {304, 10462}}}},
    // Trims a device variable
    {193, Write, 10442, 0, {.length = 7, .request = 10443, .transaction = "1"}},
    // Damping of a device variable
    {195, Write, 10444, 0, {.length = 5, .request = 10445, .transaction = "1"},
     {{1, 4, {298}, {.transaction = "01", .length = 4}}}},
};
// clang-format on

}  // namespace

std::span<const Command> Commands() {
    return kCommands;
}

}  // namespace dn7
