// What is read and written when the whole data set is transferred, and what pages keep fresh.

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"

namespace level {
namespace {

using namespace tables;

// The device measures the temperature at the seal, or a static pressure beside the level.
constexpr Condition kSealTemperature{ids::knownAtcCompensation, {1}};
// Three conditions below build on this one. It tests knownSensorType, not the parameter 263 that
// the documentation in Variants.cpp asks.
constexpr Condition kStaticPressure{ids::knownSensorType, {3}};
constexpr When WithSealTemperature{AnyVariant, {kSealTemperature}};
constexpr When WithStaticPressure{AnyVariant, {kStaticPressure}};
// NotPressure also takes in the unknown variant, so a data set that is not configured yet counts
// as a level transmitter here. Together with the next condition this covers the first, second and
// unknown variant once each.
constexpr When LevelWithStaticPressure{NotPressure.variants, {kStaticPressure}};
constexpr When PressureWithStaticPressure{Pressure.variants, {kStaticPressure}};

// The number of points may be 0; then there is no table.
constexpr Condition kNoPoints{345, {0}};
constexpr When WithoutPoints{AnyVariant, {kNoPoints}};
// The false turns the test round: 345 must not be 0. Exactly one of the two conditions holds,
// which picks one of the two 136 requests of the download.
constexpr When WithPoints{AnyVariant, {{345, {0}, false}}};

// Not the order to correct the position now, which a data set may have kept
constexpr When WithoutCorrection{AnyVariant, {{200, {2}, false}}};

// The four 176 requests spell toldOnly out instead, as each also has ends of its own.
constexpr Request::Details OnlyWhenTold{.toldOnly = true};
constexpr Request::Details MaintenanceTimer{.starts = true};

// clang-format off
constexpr Request kUpload[] = {
    {158}, {163},
    {0}, {3}, {7}, {12}, {13}, {15}, {16}, {20},
    {70, "00"}, {80, "00"}, {129, "00"},
    {132, "00"}, {132, "01"}, {132, "02", NotPressure, {.count = 3}}, {132, "05", WithSealTemperature},
    {132, "06", WithStaticPressure},
    {134, "C8", NotPressure},
    {135, "00"},
    {151, "00"}, {151, "01"}, {151, "02", NotPressure, {.count = 3}}, {151, "05", WithSealTemperature},
    {151, "06", WithStaticPressure},
    {137, "0001", {}, {.count = 64}},
    {140, nullptr, NotPressure},
    {142, nullptr, NotPressure},
    {144},
    {146, "0000", {}, {.count = 5}},
    {154, "02", NotPressure, {.count = 3}}, {154, "06", LevelWithStaticPressure}, {154, "C8", NotPressure},
    {154, "06", PressureWithStaticPressure}, {154, "06", PressureWithStaticPressure},
    {156}, {161},
    {165, nullptr, NotPressure},
    {168}, {170},
    {171, "01", {}, {.count = 3}},
    {173, "00"}, {173, "01"},
    {174},
    {175, "00"}, {175, "02", NotPressure, {.count = 3}},
    {181},
};

// The 131 requests carry the same conditions and counts as the 132 requests of the upload, so
// change them together. "02" with a count of 3 stands for "02", "03" and "04", the height, volume
// and weight that kRefreshes also reads one at a time. For the table, 345 decides: at 0 the 136
// request goes without ends; at 10 it goes with 348 and 349, and 138 is counted by 345 with 64 as
// its limit.
constexpr Request kDownload[] = {
    {131, "C8", NotPressure}, {131, "00"}, {131, "01"}, {131, "02", NotPressure, {.count = 3}},
    {131, "05", WithSealTemperature}, {131, "06", WithStaticPressure},
    {162, nullptr, NotPressure}, {162, nullptr, Pressure, {.unreadBefore = true}},
    {17}, {18}, {19}, {22}, {59},
    {128, nullptr, WithoutCorrection},
    {139, nullptr, NotPressure}, {141, nullptr, NotPressure},
    {143},
    {145, "0027"},
    {153, "02", NotPressure, {.count = 3}}, {153, "06", WithStaticPressure}, {153, "C8", NotPressure},
    {155}, {160},
    {164, nullptr, NotPressure},
    {169, nullptr, {}, MaintenanceTimer}, {180},
    {176, "00", {},
     {.toldOnly = true, .ends = {ids::upperRange_value_press, ids::lowerRange_value_press}}},
    {176, "02", NotPressure,
     {.toldOnly = true, .ends = {ids::upperRange_value_hoehe, ids::lowerRange_value_hoehe}}},
    {176, "03", NotPressure,
     {.toldOnly = true, .ends = {ids::upperRange_value_volumen, ids::lowerRange_value_volumen}}},
    {176, "04", NotPressure,
     {.toldOnly = true, .ends = {ids::upperRange_value_gewicht, ids::lowerRange_value_gewicht}}},
    {34, nullptr, {}, OnlyWhenTold},
    {6, nullptr, {}, OnlyWhenTold},
    {136, nullptr, WithoutPoints, {.points = true}},
    {136, nullptr, WithPoints, {.points = true, .ends = {348, 349}}},
    {138, "0001", {}, {.count = 64, .countedBy = 345, .points = true, .ends = {348, 349}}},
    {47},
};

// Pages name the id on the left and get the requests on the right: command_132_Id, listed by
// pressure_pointer, reads "00" to "04" for a level transmitter, and "05" if atcCompensation is 1.
// Level leaves the unknown variant out, unlike NotPressure in the transfers.
constexpr Refresh kRefreshes[] = {
    // All that pages show of a command
    {ids::command_132_Id, {{132, "00"}, {132, "01"}, {132, "02", Level, {.count = 3}},
             {132, "05", {AnyVariant, {{ids::atcCompensation, {1}}}}}}},
    {ids::command_9_Id, {{9, "00010506"}, {9, "020304"}}},
    {ids::refresh_table_check, {{150, "03"}}},

    // Read once a subscription
    {ids::refresh_pressure_pointers, {{132, "00"}}},
    {ids::refresh_temperature_pointers, {{132, "01"}}},
    {ids::refresh_height_pointers, {{132, "02"}}},
    {ids::refresh_volume_pointers, {{132, "03"}}},
    {ids::refresh_weight_pointers, {{132, "04"}}},
    {ids::refresh_atc_pointers, {{132, "05"}}},
    {ids::refresh_static_pressure_pointers, {{132, "06"}}},
};
// clang-format on

}  // namespace

// kUpload is constexpr at namespace scope and so lives as long as the program, which keeps the
// returned span valid; the same goes for the two functions below.
std::span<const Request> Upload() {
    return kUpload;
}

std::span<const Request> Download() {
    return kDownload;
}

std::span<const Refresh> Refreshes() {
    return kRefreshes;
}

}  // namespace level
