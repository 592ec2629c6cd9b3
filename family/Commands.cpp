// The HART commands that most transmitters of the family know.

#include "family/ParameterIds.h"
#include "family/Tables.h"

namespace family {
namespace {

using namespace tables;

// clang-format off
constexpr Command kCommands[] = {
    // Identity
    {0, Read, ids::command_0, 22, {},
     {{1, 2, {753}}, {3, 1, {816}}, {4, 1, {817}}, {5, 1, {818}}, {6, 1, {819}}, {7, 0, {755}, {.bits = 3}},
      {7, 0, {820}, {.bit = 3, .bits = 5}}, {8, 1, {760}}, {9, 3, {821}}, {12, 1, {822}}, {13, 1, {824}},
      {14, 2, {825}}, {17, 2, {750}}, {19, 2, {752}}, {21, 1, {762}}}},
    // Primary variable
    {1, Read, ids::command_1, 5, {}},
    // Loop current in percent
    {2, Read, ids::command_2, 8, {}, {{4, 4, {861}}}},
    // Polling address and loop current mode
    {6, Write, ids::command_6, 0, {.length = 2}, {{0, 1, {841}}, {1, 1, {757}}}},
    // Polling address and loop current mode
    {7, Read, ids::command_7, 2, {}, {{0, 1, {841}}, {1, 1, {757}}}},
    // Message
    {12, Read, ids::command_12, 24, {}, {{0, 24, {842}}}},
    // Tag, descriptor and date
    {13, Read, ids::command_13, 21, {}, {{0, 6, {826}}, {6, 12, {845}}, {18, 3, {846}}}},
    // Final assembly number
    {16, Read, ids::command_16, 3, {}, {{0, 3, {847}}}},
    // Message
    {17, Write, ids::command_17, 0, {.length = 24}, {{0, 24, {842}}}},
    // Tag, descriptor and date
    {18, Write, ids::command_18, 0, {.length = 21}, {{0, 6, {826}}, {6, 12, {845}}, {18, 3, {846}}}},
    // Final assembly number
    {19, Write, ids::command_19, 0, {.length = 3}, {{0, 3, {847}}}},
    // Long tag
    {20, Read, ids::command_20, 32, {}, {{0, 32, {829}}}},
    // Long tag
    {22, Write, ids::command_22, 0, {.length = 32}, {{0, 32, {829}}}},
    // Clears the configuration-changed flag when the counter is the device's own
    {38, Write, ids::command_38, 0, {.length = 2}, {{0, 2, {825}}}},
    // Fixes the loop current
    {40, Write, ids::command_40, 0, {.length = 4}, {{0, 4, {856}}}},
    // Restart
    {42, Write, ids::command_42, 0, {.length = 0}},
    // Additional device status; written back, it is acknowledged
    {48, Read, ids::command_48, 14, {},
     {{0, 1, {850}}, {0, 14, {ids::DataAccess_DeviceState}}, {1, 1, {851}}, {2, 1, {852}},
      {2, 1, {ids::device_specific_status2_2_3_4_Id}, {.bit = 3, .bits = 2}},
      {2, 1, {ids::device_specific_status2_2_6_7_Id}, {.bit = 6, .bits = 2}}, {3, 1, {853}}, {4, 1, {854}},
      {5, 1, {855}}, {6, 1, {761, 883}}, {8, 1, {763, 884}}, {9, 1, {765}}, {10, 1, {768}}, {11, 1, {766}},
      {12, 1, {767}}, {13, 1, {769}}}},
    // Additional device status; written back, it is acknowledged
    {48, Write, ids::command_48, 14, {.length = 14},
     {{0, 1, {850}}, {1, 1, {851}}, {2, 1, {852}}, {3, 1, {853}}, {4, 1, {854}}, {5, 1, {855}}, {6, 1, {883}},
      {8, 1, {884}}, {9, 1, {765}}, {10, 1, {768}}, {11, 1, {766}}, {12, 1, {767}}, {13, 1, {769}}}},
    // Assignment of the dynamic variables
    {50, Read, ids::command_50, 4, {}},
    // Sets a device variable to zero
    {52, Write, ids::command_52_Id, 0, {.length = 1}, {{0, 1, {866}}}},
    // Number of response preambles
    {59, Write, ids::command_59, 0, {.length = 1}, {{0, 1, {822}}}},
    // Fixes the output at a current
    {66, Write, ids::command_66_Id, 0, {.length = 6}, {{1, 1, {ids::status_66_1}}, {2, 4, {880}}}},
    // Trims the output's lower point
    {67, Write, ids::command_67, 0, {.length = 6},
     {{1, 1, {ids::loopCurrentUnit_67}}, {2, 4, {ids::loopCurrentSet_67}}}},
    // Trims the output's upper point
    {68, Write, ids::command_68, 0, {.length = 6},
     {{1, 1, {ids::loopCurrentUnit_68}}, {2, 4, {ids::loopCurrentSet_68}}}},
    // End points of the output
    {70, Read, ids::command_70, 10, {.request = ids::command_70_request_data, .dataBytes = 18},
     {{1, 1, {327}}, {10, 4, {268}}, {14, 4, {271}}}},
    // Locates the device
    {72, Write, ids::command_72_Id, 0, {.length = 8}, {{0, 1, {283}}}},
    // Simulates a device variable
    {79, Write, ids::command_79, 0, {.length = 8, .units = {2}},
     {{0, 1, {ids::command_79_variable_code}}, {1, 1, {311}}, {2, 1, {ids::command_79_unit}}, {3, 4, {879}},
      {7, 1, {ids::pressure_status_quality}}}},
    // Trim points
    {80, Read, ids::command_80, 10, {.request = ids::command_80_request_data, .units = {1}},
     {{1, 1, {322}}, {2, 4, {303}}, {6, 4, {304}}}},
    // Trims a device variable
    {82, Write, ids::command_82_Id, 0, {.length = 7, .units = {2}},
     {{1, 1, {305}}, {2, 1, {322}}, {3, 4, {ids::trim_point_value}}}},
    // Position correction
    {128, Write, ids::command_128, 0, {.length = 2, .request = ids::command_128_request_data},
     {{1, 1, {200}}}},
    // Position correction
    {129, Read, ids::command_129, 7, {.request = ids::command_129_request_data},
     {{1, 1, {200}}, {2, 1, {203}}, {3, 4, {204}}}},
    // Resets minimum and maximum
    {133, Write, ids::command_133, 0, {.length = 1}, {{0, 1, {ids::command_133_request_data}}}},
    // Number of points of the characteristic
    {135, Read, ids::command_135, 2, {.request = ids::command_135_request_data}, {{1, 1, {345}}}},
    // Number of points of the characteristic
    {136, Write, ids::command_136, 0, {.length = 2}, {{1, 1, {345}}}},
    // Alarm current, of output 0: the only one
    {143, Write, ids::command_143, 0, {.length = 2}, {{1, 1, {858}}}},
    // Limits of the output
    {145, Write, ids::command_145, 0, {.length = 10, .request = ids::command_145_request_data},
     {{0, 2, {ids::command_145_request_data}}, {2, 4, {ids::upperLimit_point}},
      {6, 4, {ids::lowerLimit_point}}}},
    // Set points
    {146, Read, ids::command_146, 7, {.request = ids::command_146_request_data, .answerByte = 1,
      .requestByte = 1, .units = {2}},
     {{3, 4, {279, 281, 282, 877, 878}}},
     {{"0000", {279}},
      {"0001", {281}},
      {"0002", {282}},
      {"0003", {877}},
      {"0004", {878}}}},
    // Clears the error memory
    {149, Write, ids::command_149, 0, {.length = 1, .withoutData = true}},
    // Local display
    {155, Write, ids::command_155, 0, {.length = 12},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {6, 1, {218}},
      {7, 1, {219}}, {8, 1, {220}}, {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Local display
    {156, Read, ids::command_156, 12, {},
     {{0, 1, {224}}, {1, 1, {225}}, {2, 1, {226}}, {3, 1, {227}}, {4, 1, {228}}, {5, 1, {229}}, {6, 1, {218}},
      {7, 1, {219}}, {8, 1, {220}}, {9, 1, {213}}, {10, 1, {216}}, {11, 1, {217}}}},
    // Device text
    {160, Write, ids::command_160, 0, {.length = 12}, {{0, 12, {258}}}},
    // Device text
    {161, Read, ids::command_161, 12, {}, {{0, 12, {258}}}},
    // Decimals
    {163, Read, ids::command_163, 6, {},
     {{0, 1, {221}}, {1, 1, {ids::temperature_decimal_point}}, {2, 1, {ids::height_decimal_point}},
      {3, 1, {ids::volume_decimal_point}}, {4, 1, {ids::weight_decimal_point}},
      {5, 1, {ids::density_decimal_point}}}},
    // Operating hours
    {168, Read, ids::command_168, 5, {}, {{1, 4, {247}}}},
    // Maintenance timer
    {169, Write, ids::command_169, 0, {.length = 5},
     {{0, 1, {249}, {.length = 4}},
      {1, 1, {ids::Cmd169_Byte1}, {.length = 4}},
      {2, 2, {253}, {.length = 4}}}},
    // Maintenance timer
    {170, Read, ids::command_170, 6, {}, {{0, 1, {249}}, {2, 2, {254}}, {4, 2, {253}}}},
    // One module: processor, sensor or display
    {171, Read, ids::command_171, 32, {.request = ids::command_171_request_data, .dataBytes = 34},
     {{1, 1, {211, 235, 241}}, {2, 8, {230, 236, 242}}, {10, 9, {231, 237, 243}}, {19, 3, {233, 239, 245}},
      {22, 9, {232, 238, 244}}, {31, 3, {234, 240, 246}}},
     {{"01", {235, 236, 237, 239, 238, 240}},
      {"02", {241, 242, 243, 245, 244, 246}},
      {"03", {211, 230, 231, 233, 232, 234}}}},
    // Order number, serial number
    {173, Read, ids::command_173, 12, {.request = ids::command_173_request_data, .dataBytes = 13},
     {{1, 12, {256}}, {1, 6, {261}}, {6, 6, {262}}},
     {{"00", {256}},
      {"01", {261}}}},
    // Sensor type and nominal range
    {174, Read, ids::command_174, 13, {}, {{0, 1, {263}}, {1, 12, {897}}}},
    // Measuring rate
    {180, Write, ids::command_180, 0, {.length = 1}, {{0, 1, {265}}}},
    // Measuring rate
    {181, Read, ids::command_181, 1, {}, {{0, 1, {265}}}},
    // Restores the factory settings
    {183, Write, ids::command_183, 0, {.length = 1}, {{0, 1, {ids::VAR_RestoreConfigurationData}}}},
};
// clang-format on

}  // namespace

std::span<const Command> Commands() {
    return kCommands;
}

}  // namespace family
