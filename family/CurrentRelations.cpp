// What parameters of the two current libraries have to do with each other.

#include "family/ParameterIds.h"
#include "family/Tables.h"

namespace family {
namespace {

using namespace tables;

// clang-format off
constexpr Relation kRelations[] = {
    // Units
    {252, UnitChange, {253, 254}},
    {286, UnitChange, {204, 207, 208, 277, 278, 284, 294, 296, 297, 303, 304, 306, 307, 308, 309, 310, 864,
                       865, 877, 878, ids::upperRange_value_press, ids::lowerRange_value_press,
                       ids::trim_point_value}},
    {331, UnitChange, {337, 338, 339, 209, 210, 329, ids::temperatureLowerTrimPoint,
                       ids::temperatureUpperTrimPoint}},
    {ids::weightUnits, UnitChange,
     {ids::weightUSL, ids::weightLSL, ids::weightMinimumSpan, ids::weight_min, ids::weight_max,
      ids::upperRange_value_gewicht, ids::lowerRange_value_gewicht}},
    {ids::atcTemperatureUnits, UnitChange,
     {ids::atcTemperatureUSL, ids::atcTemperatureLSL, ids::atcTemperatureMinimumSpan, ids::atcTemperature_min,
      ids::atcTemperature_max, ids::atcTemperatureValue}},
    {ids::staticPressureUnits, UnitChange,
     {ids::staticPressureUSL, ids::staticPressureLSL, ids::staticPressureMinimumSpan, ids::staticPressure_min,
      ids::staticPressure_max, ids::staticPressureValue}},
    {ids::densityUnits, UnitChange, {ids::densityValue}},

    // Quantity at the output
    {ids::rangeSelector_10208, Availability,
     {ids::lowerRange_height, ids::upperRange_height, ids::lowerRange_volume, ids::upperRange_volume,
      ids::lowerRange_weight, ids::upperRange_weight, 278, 277}},
};

// What the device tells under several names has one value in the data set, too.
constexpr SideEffect kSideEffects[] = {
    {ids::upperRange_value_press, ACTION_AFTER_SET, Effect::CopyStored, 864, ids::upperRange_value_press},
    {ids::lowerRange_value_press, ACTION_AFTER_SET, Effect::CopyStored, 865, ids::lowerRange_value_press},
    {ids::upperLimit_point, ACTION_AFTER_SET, Effect::CopyStored, 268, ids::upperLimit_point},
    {ids::lowerLimit_point, ACTION_AFTER_SET, Effect::CopyStored, 271, ids::lowerLimit_point},
};
// clang-format on

}  // namespace

// The view stays valid for the whole run, since the table is constexpr at namespace scope. In each
// row the first id is the parameter that decides and the list holds those that depend on it. The
// last row ties the selector that commands 141 and 142 carry to exactly the eight range ends that
// command 65 writes, so a further quantity there needs its two ends here as well.
std::span<const Relation> CurrentRelations() {
    return kRelations;
}

// In each row the parameter that was set is also the source, the last id, and the one before it
// receives the copy: setting upperLimit_point fills 268, which command 70 reads from the device,
// while command 144 reads upperLimit_point itself. No row here copies the other way. SideEffects()
// has rows of the same form for 864 and 865, the targets of the first two.
std::span<const SideEffect> CurrentSideEffects() {
    return kSideEffects;
}

}  // namespace family
