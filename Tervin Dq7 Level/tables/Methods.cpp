// What the buttons of the pages do with the Dq7 alone.

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"
#include "toolkit/include/TextIds.h"

namespace level {
namespace {

using namespace tables;

constexpr Method::Details Pointer{.readsAnyway = true, .acknowledges = true};

// clang-format off
constexpr Method kMethods[] = {
    // The device shows itself until the user has found it
    {"mth_Squawk", {{ids::var_squawk, 1, true}}, {{72}}, {}, 0, kTransactionFailed,
     {.shownMeanwhile = 814, .end = {{72, "00"}}}},
    {"mth_selbsttest", {}, {{41}}, {}, 831, 830, {.questions = {829}, .acknowledges = true, .waitText = 832}},
    // Corrects the error of the mounting position
    {"mth_CorrectLage", {{ids::Lagekorrektur_Modus, 2, true}}, {{128, "00"}}, {{129, "00"}}, 818, 819,
     {.acknowledges = true}},
    {"mth_CorrectZeroPoint", {{ids::device_variable_code, 0}}, {{52}}, {{80, "00"}}, 817, 816,
     {.acknowledges = true}},
    // The minimum and maximum begin anew
    {"pressure_pointer_reset", {{ids::command_133_request_data, 0}}, {{133}}, {{132, "00"}}, 0, 926, Pointer},
    {"temperature_pointer_reset", {{ids::command_133_request_data, 1}}, {{133}}, {{132, "01"}}, 0, 1025,
     Pointer},
    {"height_pointer_reset", {{ids::command_133_request_data, 2}}, {{133}}, {{132, "02"}}, 0, 1026, Pointer},
    {"volume_pointer_reset", {{ids::command_133_request_data, 3}}, {{133}}, {{132, "03"}}, 0, 1027, Pointer},
    {"weight_pointer_reset", {{ids::command_133_request_data, 4}}, {{133}}, {{132, "04"}}, 0, 1028, Pointer},
    {"atcTemperature_pointer_reset", {{ids::command_133_request_data, 5}}, {{133}}, {{132, "05"}}, 0, 1029,
     Pointer},
};
// clang-format on

}  // namespace

std::span<const Method> Methods() {
    return kMethods;
}

}  // namespace level
