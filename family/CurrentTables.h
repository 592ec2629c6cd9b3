#pragma once

// What the two current libraries have alike in their DeviceTables, beside the rows of Tables.h.

#include "family/Tables.h"

namespace family {

inline constexpr std::initializer_list<tables::UnitSignal> kCurrentUnitSignals = {
    {286, ids::press_unit_changed},
    {331, ids::temp_unit_changed},
    {ids::heightUnits, ids::height_unit_changed},
    {ids::volumeUnits, ids::volume_unit_changed},
    {ids::weightUnits, ids::weight_unit_changed},
    {ids::staticPressureUnits, ids::staticPressure_unit_changed}};

inline constexpr std::initializer_list<tables::Dependent> kCurrentDependents = {
    {158, ids::atcCompensation, ids::knownAtcCompensation}, {174, 263, ids::knownSensorType}};

// Set again when the decimals change. points: how many the characteristic or the tank table can have.
//
// clang-format off
template <DWORD points>
inline constexpr std::initializer_list<tables::Ids> kCurrentFloats = {
    // Pressure
    284, 294, 296, 297, 303, 304, ids::temperatureLowerTrimPoint, ids::temperatureUpperTrimPoint, {306, 5},
    312, 313, 314, 204, 207, 208, 277, 278, 877, ids::drucksollwert_begin_loc, 878,
    ids::drucksollwert_end_loc, ids::trim_point_value, 879, ids::xyz_druck_loc, 865, 864,
    ids::upperRange_value_press, ids::lowerRange_value_press,
    // Temperature
    329, ids::atcTemperatureValue, 210, 209, 899, 898, ids::atcTemperature_min, ids::atcTemperature_max,
    // Height, with one side of the points
    ids::heightLSL, ids::heightUSL, ids::upperRange_value_hoehe, ids::lowerRange_value_hoehe,
    ids::heightValue, ids::heightOffset_Id, ids::upperRange_height, ids::lowerRange_height, ids::height_min,
    ids::height_max, {348, points},
    // Volume, with the other side
    ids::volumeLSL, ids::volumeUSL, ids::upperRange_value_volumen, ids::lowerRange_value_volumen,
    ids::volumeValue, ids::upperRange_volume, ids::lowerRange_volume, ids::volume_min, ids::volume_max,
    {412, points},
    // Weight, density, static pressure
    ids::weightLSL, ids::weightUSL, ids::upperRange_value_gewicht, ids::lowerRange_value_gewicht,
    ids::weightValue, ids::upperRange_weight, ids::lowerRange_weight, ids::weight_min, ids::weight_max,
    ids::densityValue, ids::staticPressureValue, ids::staticPressure_min, ids::staticPressure_max};
// clang-format on

}  // namespace family
