// What parameters have to do with each other.

#include "Tervin Dn7/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dn7 {
namespace {

using namespace tables;

// clang-format off
constexpr Relation kRelations[] = {
    // The display module is there or not
    {211, Availability, {213, 216, 217, 218, 219, 220, 230, 231, 232}},
    {211, PageTree, {25, 26, 27}},

    // Points in use
    {345, Availability, {348, 412}, 32},
    {ids::varNoUserPoints_ShadowPres, Availability, {ids::varPerc1Pres, ids::varCurr1Pres}, 32},

    // The characteristic cannot be changed while it is in force
    {862, Editability, {345}},
    {862, Editability, {348, 412}, 32},
    {ids::transfer_function_press, Editability, {345}},
    {ids::transfer_function_press, Editability, {348, 412}, 32},

    // Sensor
    {263, PageTree, {39, 40}},
    {ids::atcCompensation, PageTree, {20}},
};

constexpr Rule kAvailable[] = {
    {{218}, {NotDv7.variants, {{211, {0}, false}}}},  // a Dv7 has no pressure to display
    {{213, {216, 5}, {230, 3}}, WithDisplay},
    {{{348, 32}}, {}, 345},
    {{{412, 32}}, {}, 345},
    {{277, 278}, {AnyVariant, {{ids::rangeSelector_10208, {0}}}}},
    {{ids::upperRange_height, ids::lowerRange_height}, {AnyVariant, {{ids::rangeSelector_10208, {2}}}}},
    {{ids::upperRange_volume, ids::lowerRange_volume}, {AnyVariant, {{ids::rangeSelector_10208, {3}}}}},
    {{ids::upperRange_weight, ids::lowerRange_weight}, {AnyVariant, {{ids::rangeSelector_10208, {4}}}}},
};

constexpr Rule kNamed[] = {
    {{{ids::height_decimal_point, 4}}, {NoVariant}},  // none measures a level
};

constexpr Rule kEditable[] = {
    {{345, {348, 32}, {412, 32}}, {AnyVariant, {{862, {0, 240}}}}},
};

constexpr SideEffect kSideEffects[] = {
    {862, ACTION_AFTER_SET, Effect::CopyStored, ids::transfer_function_press, 862},
};
// clang-format on

}  // namespace

std::span<const Relation> Relations() {
    return kRelations;
}

std::span<const SideEffect> SideEffects() {
    return kSideEffects;
}

std::span<const Rule> AvailableParameters() {
    return kAvailable;
}

std::span<const Rule> NamedParameters() {
    return kNamed;
}

std::span<const Rule> EditableParameters() {
    return kEditable;
}

}  // namespace dn7
