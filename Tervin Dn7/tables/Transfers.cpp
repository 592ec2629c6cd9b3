// What is read and written when the whole data set is transferred, and what pages keep fresh.

#include "Tervin Dn7/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dn7 {
namespace {

using namespace tables;

// Not the order to correct the position now, which a data set may have kept
constexpr When WithoutCorrection{NotDv7.variants, {{200, {2}, false}}};

constexpr Request::Details OnlyWhenTold{.toldOnly = true};
constexpr Request::Details MaintenanceTimer{.starts = true, .toldOnly = true};

// clang-format off
constexpr Request kUpload[] = {
    {163}, {0}, {3}, {7}, {12}, {13}, {15}, {16}, {20},
    {70, "00"},
    {129, "01", NotDv7},
    {132, "01", NotDv7}, {132, "04", NotDv7}, {132, "0A", Dv7}, {132, "0A", Dv7},
    {135, "00", NotDv7},
    {151, "01", NotDv7}, {151, "04", NotDv7}, {151, "0A", Dv7}, {151, "0A", Dv7},
    {137, "0001", NotDv7, {.count = 32}},
    {144},
    {146, "0000", {}, {.count = 5}},
    {154, "01", NotDv7}, {154, "04", NotDv7}, {154, "0A", Dv7}, {154, "0A", Dv7},
    {156}, {161}, {168}, {170},
    {171, "02"}, {171, "03"}, {171, "04"},
    {173, "00"}, {173, "01"},
    {174},
    {175, "01", NotDv7}, {175, "0A", Dv7},
    {181},
    {191, "01", NotDv7}, {191, "0A", Dv7},
};

constexpr Request kDownload[] = {
    {131, "01", NotDv7}, {131, "04", NotDv7}, {131, "0A", Dv7},
    {162},
    {17}, {18}, {19}, {22}, {59, nullptr, {}, OnlyWhenTold},
    {128, "01", WithoutCorrection},
    {143},
    {145, "0027"},
    {153, "01", NotDv7}, {153, "04", NotDv7}, {153, "0A", Dv7},
    {155}, {160},
    {169, nullptr, {}, MaintenanceTimer}, {180, nullptr, {}, OnlyWhenTold},
    {176, "01", NotDv7, {.ends = {ids::upperRange_value_press, ids::lowerRange_value_press}}},
    {176, "0A", Dv7, {.ends = {ids::upperRange_value_press, ids::lowerRange_value_press}}},
    {195, "01", NotDv7},
    {6, nullptr, {}, OnlyWhenTold},
    {136, nullptr, NotDv7, {.points = true, .ends = {348, 349}}},
    {138, "0001", NotDv7, {.count = 32, .countedBy = 345, .points = true, .ends = {348, 349}}},
    {167, "00"},
};

constexpr Refresh kRefreshes[] = {
    // All that pages show of a command
    {ids::command_132_Id, {{132, "01", Dn7}, {132, "04", Dn7}, {132, "0A", NotDn7}}},
    {ids::command_9_Id, {{9, "00010506"}, {9, "020304"}}},
    {ids::refresh_table_check, {{150, "03"}}},

    // Read once a subscription
    {ids::refresh_output_limits, {{151, "00"}}},
    {ids::refresh_height_limits, {{151, "02"}}},
    {ids::refresh_volume_limits, {{151, "03"}}},
    {ids::refresh_atc_limits, {{151, "05"}}},
    {ids::refresh_static_pressure_limits, {{151, "06"}}},
    {ids::refresh_pressure_pointers, {{132, "00"}}},
    {ids::refresh_temperature_pointers, {{132, "01"}}},
    {ids::refresh_height_pointers, {{132, "0A"}}},  // there is no height, but the temperature of a Dv7
    {ids::refresh_volume_pointers, {{132, "03"}}},
    {ids::refresh_weight_pointers, {{132, "04"}}},
    {ids::refresh_atc_pointers, {{132, "05"}}},
    {ids::refresh_static_pressure_pointers, {{132, "06"}}},
    {ids::refresh_output_range, {{175, "00"}}},
};
// clang-format on

}  // namespace

std::span<const Request> Upload() {
    return kUpload;
}

std::span<const Request> Download() {
    return kDownload;
}

std::span<const Refresh> Refreshes() {
    return kRefreshes;
}

}  // namespace dn7
