// What parameters have to do with each other.

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dq7 {
namespace {

using namespace tables;

constexpr When WithDisplay{AnyVariant, {{211, {0}, false}}};

// clang-format off
constexpr Relation kRelations[] = {
    // The display module is there or not
    {211, Availability, {213, 216, 217, 218, 219, 220, 230, 231, 232}},
    {211, PageTree, {17}},

    // Units
    {252, UnitChange, {253, 254}},
    {286, UnitChange, {204, 207, 208, 277, 278, 284, 294, 296, 297, 303, 304, 306, 307, 308, 309, 310, 864,
                       865, 877, 878, 879, ids::trim_point_value}},
    {331, UnitChange, {337, 338, 339, 209, 210, 329, 881, 882}},

    // Points in use
    {345, Availability, {348, 412}, 64},

    // The characteristic cannot be changed while it is in force
    {862, Editability, {345}},
    {862, Editability, {348, 412}, 64},

    // Sensor
    {263, PageTree, {30, 31}},
};

constexpr Rule kAvailable[] = {
    {{213, {216, 5}, {230, 3}}, WithDisplay},
    {{{348, 64}}, {}, 345},
    {{{412, 64}}, {}, 345},
};

constexpr Rule kEditable[] = {
    {{345, {348, 64}, {412, 64}}, {AnyVariant, {{862, {0, 1, 240}}}}},
};

constexpr SideEffect kSideEffects[] = {
    {286, ACTION_AFTER_SET, Effect::Copy, ids::command_35_unit, 286},

    // The device tells its range once more by a command of its own, and pages of live values show that.
    {ids::command_35, ACTION_AFTER_WRITE, Effect::CopyShown, ids::upperRange_pressure, 864},
    {ids::command_35, ACTION_AFTER_WRITE, Effect::CopyShown, ids::lowerRange_pressure, 865},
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

std::span<const Rule> EditableParameters() {
    return kEditable;
}

}  // namespace dq7
