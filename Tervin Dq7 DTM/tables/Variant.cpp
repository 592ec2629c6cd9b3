// How a data set is set up, how the device names itself, and what the printed documentation lists.

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dq7 {
namespace {

using namespace tables;
using enum Column;

// clang-format off
constexpr Setup kSetup[] = {
    {286, ShowStored}, {331, ShowStored},
    {879, ClearStatus, 0x400}, {880, ClearStatus, 0x400},

    {ids::status_66_1, Connected, 39}, {ids::Cmd169_Byte1, Connected, 53}, {252, Connected, 52},
    {ids::status_55_0, Connected, 1},
};

// Names parameter 211 with the value 0 and the flag false, and is tied to no variant. Of the
// groups below, 920 is the one that carries it; 211 itself is printed in groups 919 and 922.
constexpr When WithDisplay{AnyVariant, {{211, {0}, false}}};

// The groups run upwards from 900 to 925. Those without a list (900, 907, 911, 913, 921) carry
// just their number and 0. Group 909 is the special one: it names 345 both as its parameter and in
// its last field, with the pair 348 and 412 between them. Keep these in step when one changes.
constexpr DocumentGroup kDocumentation[] = {
    {900, 0},
    {901, 1, {826, 829, 845, 842, 846, 847}},
    {902, 1, {750, 753, 256, 258, 261, 825, 754}},
    {903, 0, {286, 331}},
    {904, 1, {263, 897, 265, 298}},
    {905, 2, {296, 294, 297}},
    {906, 2, {865, 864}},
    {907, 0},
    {908, 1, {862, 271, 268}},
    {909, 2, {345}, {}, {348, 412}, 345},
    {910, 1, {858}},
    {911, 0},
    {912, 1, {303, 304, 200, 204}},
    {913, 0},
    {914, 1, {207, 208}},
    {915, 1, {210, 209}},
    {916, 1, {247}},
    {917, 1, {249, 253, 254}},
    {918, 0, {817, 818, 841, 757, 279, 822}},
    {919, 0, {211, 213, 216, 217, 218, 219, 220}},
    {920, 1, {224, 225, 226, 227, 228, 229}, WithDisplay},
    {921, 0},
    {922, 1, {211, 230, 231, 232}},
    {923, 1, {236, 237, 238}},
    {924, 1, {242, 243, 244}},
    {925, 0, {221}},
};

// There is a single variant, so its identity settles whether a device fits: 127 for parameter 750
// and 32748 for 753. The level library lists 32748 in DeviceTypes as the pressure transmitter.
constexpr Variant kVariants[] = {
    {.text = "",
     .identity = {{750, {127}}, {753, {32748}}},
     .wrongDeviceText = 105,
     .setup = kSetup,
     .documentation = kDocumentation},
};
// clang-format on

}  // namespace

// The span looks straight at the constant table, so nothing is copied and it stays valid for as
// long as the library is loaded.
std::span<const Variant> Variants() {
    return kVariants;
}

}  // namespace dq7
