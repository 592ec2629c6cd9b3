// What parameters have to do with each other.

#include "Tervin Dq7 Level/tables/Tables.h"

namespace level {
namespace {

using namespace tables;

// clang-format off
constexpr Relation kRelations[] = {
    // The display module is there or not
    {211, Availability, {213, 216, 217, 218, 219, 220, 230, 231, 232}},
    {211, PageTree, {23, 24}},

    // Units
    {252, UnitChange, {253, 254}},
    {286, UnitChange, {204, 207, 208, 277, 278, 284, 294, 296, 297, 303, 304, 306, 307, 308, 309, 310, 864,
                       865, 877, 878, 10266, 10267, 10081}},
    {331, UnitChange, {337, 338, 339, 209, 210, 329}},
    {10126, UnitChange, {10131, 10132, 10133, 10180, 10181, 10236, 10268, 10269}},
    {10126, UnitChange, {348}, 64},
    {10126, UnitChange, {10069}},
    {10127, UnitChange, {10135, 10136, 10137, 10183, 10184, 10270, 10271}},
    {10127, UnitChange, {412}, 64},
    {10127, UnitChange, {10070}},
    {10128, UnitChange, {10139, 10140, 10141, 10186, 10187, 10272, 10273}},
    {10129, UnitChange, {10143, 10144, 10145, 10189, 10190, 10264}},
    {10130, UnitChange, {10147, 10148, 10149, 10192, 10193, 10265}},
    {10177, UnitChange, {10204}},

    // Points in use
    {10073, Availability, {348, 412}, 64},
    {10304, Availability, {10305, 10369}, 64},

    // The table cannot be changed while it is in force
    {862, Editability, {345}},
    {862, Editability, {348, 412}, 64},
    {10433, Editability, {345}},
    {10433, Editability, {348, 412}, 64},

    // Quantity at the output
    {10208, Availability, {10160, 10159, 10163, 10162, 10166, 10165, 278, 277}},

    // Sensor
    {263, PageTree, {37, 38}},
    {10226, PageTree, {18}},
};

constexpr Rule kAvailable[] = {
    {{213, {216, 5}, {230, 3}}, WithDisplay},
    {{{348, 64}}, {}, 10073},
    {{{412, 64}}, {}, 10073},
    {{277, 278}, {AnyVariant, {{10208, {0}}}}, {}, true},
    {{10159, 10160}, {AnyVariant, {{10208, {2}}}}},
    {{10162, 10163}, {AnyVariant, {{10208, {3}}}}},
    {{10165, 10166}, {AnyVariant, {{10208, {4}}}}},
};

constexpr Rule kEditable[] = {
    {{345, {348, 64}, {412, 64}}, {AnyVariant, {{862, {0, 1, 240}, true, NotPressure.variants},
                                                {10433, {0, 1, 240}, true, Pressure.variants}}}},
};

constexpr SideEffect kSideEffects[] = {
    // Most of the DTM looks at the first of them only.
    {10433, ACTION_AFTER_SET, Effect::Copy, 862, 10433, Pressure},

    // A range goes with the unit that is shown beside it, not with the one that the device told last.
    {10283, ACTION_BEFORE_WRITE, Effect::Copy, 10285, 286},
    {10283, ACTION_BEFORE_WRITE, Effect::Copy, 10286, 10126},
    {10283, ACTION_BEFORE_WRITE, Effect::Copy, 10287, 10127},
    {10283, ACTION_BEFORE_WRITE, Effect::Copy, 10288, 10128},

    // The device checks its table when it is to use it.
    {10019, ACTION_AFTER_WRITE, Effect::Run, {}, {}, {}, ReadTable},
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

}  // namespace level
