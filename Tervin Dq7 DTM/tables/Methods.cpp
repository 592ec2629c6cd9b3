// What the buttons of the pages do with this transmitter alone.

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/ParameterIds.h"
#include "toolkit/include/TextIds.h"

namespace dq7 {
namespace {

using namespace tables;

constexpr Method::Details Acknowledged{.acknowledges = true};
constexpr Method::Details Range{.changesSettings = true};
constexpr Method::Details Pointer{.readsAnyway = true, .acknowledges = true};

// clang-format off
constexpr Method kMethods[] = {
    // The device shows itself until the user has found it
    {"mth_Squawk", {{ids::var_squawk, 1, true}}, {{72}}, {}, 0, kTransactionFailed,
     {.shownMeanwhile = 814, .end = {{72, "00"}}}},
    {"mth_selbsttest", {}, {{41}}, {}, 831, 830, {.questions = {829}, .acknowledges = true, .waitText = 832}},
    {"mth_CorrectZeroPoint", {{ids::device_variable_code, 0}}, {{52}}, {}, 817, 816, Acknowledged},
    // Corrects the error of the mounting position
    {"mth_CorrectLage", {{ids::Lagekorrektur_Modus, 2, true}}, {{128, "00"}}, {{129, "00"}}, 818, 819,
     Acknowledged},
    // The pressure that is applied becomes an end of the range
    {"mth_lbl_messbereich_begin", {}, {{37}}, {{146, "0003"}, {146, "0004"}, {15}, {63, "00"}}, 0,
     kTransactionFailed, Range},
    {"mth_lbl_messbereich_end", {}, {{36}}, {{146, "0003"}, {146, "0004"}, {15}, {63, "00"}}, 0,
     kTransactionFailed, Range},
    // The minimum and maximum begin anew
    {"pressure_pointer_reset", {{ids::reset_auswahl_druck, 0}}, {{133}}, {{132, "00"}}, 0, 926, Pointer},
    {"sens_temp_pointer_reset", {{ids::reset_auswahl_druck, 1}}, {{133}}, {{132, "01"}}, 0, 1025, Pointer},
};
// clang-format on

}  // namespace

std::span<const Method> Methods() {
    return kMethods;
}

}  // namespace dq7
