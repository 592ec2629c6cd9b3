// What the buttons of the pages do with the Dn7 and the Dv7 alone.

#include "Tervin Dn7/tables/Tables.h"
#include "family/ParameterIds.h"
#include "toolkit/include/TextIds.h"

namespace dn7 {
namespace {

using namespace tables;

// clang-format off
constexpr Method kMethods[] = {
    // The device shows itself until the user has found it
    {"mth_Squawk", {{ids::var_squawk, 1, true}}, {{152}}, {}, 0, kTransactionFailed,
     {.shownMeanwhile = 814, .end = {{152, "00"}}}},
    // Corrects the error of the mounting position
    {"mth_CorrectLage", {{ids::Lagekorrektur_Modus, 2, true}}, {{128, "01"}}, {{129, "01"}}, 818, 819,
     {.acknowledges = true}},
    {"mth_CorrectZeroPoint", {{ids::device_variable_code, 0}}, {{193, "01010700000000"}}, {}, 817, 816,
     {.acknowledges = true}},
    // The minimum and maximum begin anew
    {"pressure_pointer_reset", {{ids::command_133_request_data, 1}}, {{133}}, {{132, "01"}}, 0, 926,
     {.readsAnyway = true, .acknowledges = true}},
    {"temperature_pointer_reset", {{ids::command_133_request_data, 4}}, {{133}}, {{132, "04"}}, 0, 1025,
     {.when = NotDv7, .readsAnyway = true, .acknowledges = true}},
    {"temperature_pointer_reset", {{ids::command_133_request_data, 10}}, {{133}}, {{132, "0A"}}, 0, 1025,
     {.when = Dv7, .readsAnyway = true, .acknowledges = true}},
};
// clang-format on

}  // namespace

std::span<const Method> Methods() {
    return kMethods;
}

}  // namespace dn7
