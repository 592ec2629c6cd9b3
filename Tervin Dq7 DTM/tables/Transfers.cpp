// What is read and written when the whole data set is transferred, and what pages keep fresh.

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dq7 {
namespace {

using namespace tables;

// Not the order to correct the position now, which a data set may have kept
constexpr When WithoutCorrection{AnyVariant, {{200, {2}, false}}};

// Which pointers the page shows
constexpr When OnPressurePage{AnyVariant, {{ids::current_page, {24}}}};
constexpr When OnTemperaturePage{AnyVariant, {{ids::current_page, {25}}}};
constexpr When OnOtherPage{AnyVariant, {{ids::current_page, {24, 25}, false}}};

constexpr Request::Details OnlyWhenTold{.toldOnly = true};
constexpr Request::Details MaintenanceTimer{.starts = true};

// clang-format off
constexpr Request kUpload[] = {
    {163}, {0}, {3}, {7}, {12}, {13}, {14}, {15}, {16}, {20},
    {70, "00"}, {80, "00"}, {129, "00"},
    {132, "00"}, {132, "01"},
    {135, "00"}, {137, "0001", {}, {.count = 64}},
    {146, "0000", {}, {.count = 5}},
    {156}, {161}, {168}, {170},
    {171, "01", {}, {.count = 3}},
    {173, "00"}, {173, "01"},
    {174}, {181},
};

constexpr Request kDownload[] = {
    {53, "00"}, {53, "01"},
    {162}, {17}, {18}, {19}, {22}, {34},
    {35, nullptr, {}, {.ends = {864, 865}}},
    {59},
    {128, nullptr, WithoutCorrection},
    {143}, {145}, {155}, {160}, {169, nullptr, {}, MaintenanceTimer}, {180},
    {6, nullptr, {}, OnlyWhenTold},
    {136, nullptr, {}, {.points = true, .ends = {348, 349}}},
    {138, "0001", {}, {.count = 64, .countedBy = 345, .points = true, .ends = {348, 349}}},
    {47},
};

constexpr Refresh kRefreshes[] = {
    {ids::command_63, {{63, "00"}, {63, "01"}}},
    {ids::command_132_Id, {{132, "00", OnPressurePage}, {132, "01", OnTemperaturePage},
                           {132, nullptr, OnOtherPage}}},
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

}  // namespace dq7
