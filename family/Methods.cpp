// What the buttons of the pages do with every transmitter.

#include "family/ParameterIds.h"
#include "family/Tables.h"
#include "toolkit/include/TextIds.h"

namespace family {
namespace {

using namespace tables;

constexpr Method::Details Range{.followsPage = true};

// clang-format off
constexpr Method kMethods[] = {
    // Clears the error memory
    {"mth_fehlerspeicher_loeschen", {{ids::Clear_Failure_Memory, 0}}, {{149}}, {{148}}, 0, kTransactionFailed},
    // Acknowledges the device status: what was read is written back
    {"mth_geraetezustand_quitieren", {}, {{48}}, {}, 0, kTransactionFailed, {.first = {{48}}}},
    // Reads the range again after the page has changed one of its ends
    {"mth_lbl_messbereich_begin", {}, {}, {{146, "0003"}, {146, "0004"}, {15}}, 0, kTransactionFailed, Range},
    {"mth_lbl_messbereich_end", {}, {}, {{146, "0003"}, {146, "0004"}, {15}}, 0, kTransactionFailed, Range},
    // Restart
    {"mth_warmstart", {}, {{42}}, {}, 836, 834, {.questions = {833}, .restarts = true, .acknowledges = true}},
    // Back to the factory's settings
    {"mth_werkdatenreset", {{ids::VAR_RestoreConfigurationData, 0}}, {{183}}, {}, 839, kTransactionFailed,
     {.questions = {837, 838}, .restarts = true, .acknowledges = true, .changesSettings = true}},
    // The device forgets that its configuration was changed, unless that happened after its counter was read
    {"mth_configuration_flag_reset", {}, {{38}}, {}, 0, kTransactionFailed,
     {.first = {{0}}, .changedText = 841, .acknowledges = true}},
};
// clang-format on

}  // namespace

std::span<const Method> Methods() {
    return kMethods;
}

}  // namespace family
