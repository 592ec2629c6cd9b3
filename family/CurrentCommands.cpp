// The HART commands that the two current libraries share.

#include "family/ParameterIds.h"
#include "family/Tables.h"

namespace family {
namespace {

using namespace tables;

// clang-format off
constexpr Command kCommands[] = {
    // Range of the output, by quantity
    {65, Write, ids::command_65, 0, {.length = 10, .request = ids::command_65_request_data,
      .always = ids::command_65_request_data, .units = {1}},
     {{0, 1, {ids::command_65_request_data}}, {1, 1, {ids::command_65_unit}},
      {2, 4, {277}, {.transaction = "0"}}, {6, 4, {278}, {.transaction = "0"}},
      {2, 4, {ids::upperRange_height}, {.transaction = "2"}},
      {6, 4, {ids::lowerRange_height}, {.transaction = "2"}},
      {2, 4, {ids::upperRange_volume}, {.transaction = "3"}},
      {6, 4, {ids::lowerRange_volume}, {.transaction = "3"}},
      {2, 4, {ids::upperRange_weight}, {.transaction = "4"}},
      {6, 4, {ids::lowerRange_weight}, {.transaction = "4"}}},
     {{"00", {ids::command_65_unit, 277, 278}},
      {"02", {ids::command_65_unit, ids::upperRange_height, ids::lowerRange_height}},
      {"03", {ids::command_65_unit, ids::upperRange_volume, ids::lowerRange_volume}},
      {"04", {ids::command_65_unit, ids::upperRange_weight, ids::lowerRange_weight}}}},
    // Unit of the density
    {134, Read, ids::command_134, 1, {.request = ids::command_134_request_data, .dataBytes = 2},
     {{1, 1, {ids::densityUnits}}}},
    // Density
    {139, Write, ids::command_139, 0, {.length = 5, .units = {0}},
     {{0, 1, {ids::command_139_unit}}, {1, 4, {ids::densityValue}}}},
    // Density
    {140, Read, ids::command_140, 5, {.units = {0}}, {{1, 4, {ids::densityValue}}}},
    // Quantity at the output
    {141, Write, ids::command_141, 0, {.length = 2},
     {{0, 1, {ids::command_141_analog_channel}}, {1, 1, {ids::rangeSelector_10208}}}},
    // Quantity at the output
    {142, Read, ids::command_142, 2, {.fixedRequest = "00"}, {{1, 1, {ids::rangeSelector_10208}}}},
    // Limits of the output
    {144, Read, ids::command_144, 18, {.fixedRequest = "00"},
     {{10, 4, {ids::upperLimit_point}}, {14, 4, {ids::lowerLimit_point}}}},
    // Device mode and ATC compensation
    {158, Read, ids::command_158, 5, {}, {{0, 1, {ids::deviceMode}}, {1, 1, {ids::atcCompensation}}}},
    // Offset of the height
    {164, Write, ids::command_164, 0, {.length = 5, .units = {0}},
     {{0, 1, {ids::command_165_unit}}, {1, 4, {ids::heightOffset_Id}}}},
    // Offset of the height
    {165, Read, ids::command_165, 5, {.units = {0}},
     {{0, 1, {ids::command_165_unit}}, {1, 4, {ids::heightOffset_Id}}}},
};
// clang-format on

}  // namespace

std::span<const Command> CurrentCommands() {
    return kCommands;
}

}  // namespace family
