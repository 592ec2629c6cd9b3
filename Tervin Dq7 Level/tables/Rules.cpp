// What parameters have to do with each other.

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"

namespace level {
namespace {

using namespace tables;

// clang-format off
constexpr Relation kRelations[] = {
    // The display module is there or not
    {211, Availability,
     {213, 216, 217, 218, 219, 220, 230, 231, 232, ids::heightDisplayUnit, ids::volumeDisplayUnit,
      ids::weightDisplayUnit, ids::densityDisplayUnit, ids::staticPressureDisplayUnit}},
    {211, PageTree, {23, 24}},

    // Units
    {ids::heightUnits, UnitChange,
     {ids::heightUSL, ids::heightLSL, ids::heightMinimumSpan, ids::height_min, ids::height_max,
      ids::heightOffset_Id, ids::upperRange_value_hoehe, ids::lowerRange_value_hoehe}},
    {ids::heightUnits, UnitChange, {348}, 64},
    {ids::heightUnits, UnitChange, {ids::Array_Perc_Value_Id}},
    {ids::volumeUnits, UnitChange,
     {ids::volumeUSL, ids::volumeLSL, ids::volumeMinimumSpan, ids::volume_min, ids::volume_max,
      ids::upperRange_value_volumen, ids::lowerRange_value_volumen}},
    {ids::volumeUnits, UnitChange, {412}, 64},
    {ids::volumeUnits, UnitChange, {ids::Array_Curr_Value_Id}},

    // Points in use
    {345, Availability, {348, 412}, 64},
    {ids::varNoUserPoints_ShadowPres, Availability, {ids::varPerc1Pres, ids::varCurr1Pres}, 64},

    // The table cannot be changed while it is in force
    {862, Editability, {345}},
    {862, Editability, {348, 412}, 64},
    {ids::transfer_function_press, Editability, {345}},
    {ids::transfer_function_press, Editability, {348, 412}, 64},

    // Sensor
    {263, PageTree, {37, 38}},
    {ids::atcCompensation, PageTree, {18}},
};

constexpr Rule kAvailable[] = {
    {{213, {216, 5}, {230, 3}, {ids::heightDisplayUnit, 3}, ids::densityDisplayUnit,
      ids::staticPressureDisplayUnit},
     WithDisplay},
    {{{348, 64}}, {}, 345},
    {{{412, 64}}, {}, 345},
    {{277, 278}, {AnyVariant, {{ids::rangeSelector_10208, {0}}}}},
    {{ids::upperRange_height, ids::lowerRange_height}, {AnyVariant, {{ids::rangeSelector_10208, {2}}}}},
    {{ids::upperRange_volume, ids::lowerRange_volume}, {AnyVariant, {{ids::rangeSelector_10208, {3}}}}},
    {{ids::upperRange_weight, ids::lowerRange_weight}, {AnyVariant, {{ids::rangeSelector_10208, {4}}}}},
};

constexpr Rule kNamed[] = {
    {{ids::staticPressureUnits, ids::staticPressureDisplayUnit, ids::staticPressure_decimal_point},
     {AnyVariant, {{263, {3}}}}},
    {{{ids::height_decimal_point, 4}}, NotPressure},
};

constexpr Rule kEditable[] = {
    {{345, {348, 64}, {412, 64}}, {AnyVariant, {{862, {0, 1, 240}, true, NotPressure.variants},
                                                {ids::transfer_function_press, {0, 1, 240}, true,
                                                 Pressure.variants}}}},
};

constexpr SideEffect kSideEffects[] = {
    // Most of the DTM looks at the first of them only.
    {ids::transfer_function_press, ACTION_AFTER_SET, Effect::Copy, 862, ids::transfer_function_press,
     Pressure},

    // A range goes with the unit that is shown beside it, not with the one that the device told last.
    {ids::command_176, ACTION_BEFORE_WRITE, Effect::Copy, ids::dummy_byte_175_4_0, 286},
    {ids::command_176, ACTION_BEFORE_WRITE, Effect::Copy, ids::dummy_byte_175_4_2, ids::heightUnits},
    {ids::command_176, ACTION_BEFORE_WRITE, Effect::Copy, ids::dummy_byte_175_4_3, ids::volumeUnits},
    {ids::command_176, ACTION_BEFORE_WRITE, Effect::Copy, ids::dummy_byte_175_4_4, ids::weightUnits},

    // The device checks its table when it is to use it.
    {ids::command_47, ACTION_AFTER_WRITE, Effect::Run, {}, {}, {}, ReadTable},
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

}  // namespace level
