// The dictionary describes the level transmitter. This is what a data set is given when it is configured,
// above all what makes it one of the pressure transmitter.

#include "Tervin Dq7 Level/tables/Choices.h"
#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"

namespace level {
namespace {

using namespace tables;
using enum Column;

// How the devices name themselves
constexpr int kManufacturer = 127;
// Used twice below: the setup writes it to 753 and the identity expects it there. Both have to
// stay the same number, or a data set configured as Level would not match its own identity.
constexpr int kLevel = 0x7FEB;
constexpr int kPressure = 0x7FEC;

// As an int it fits the number column of a Setup row.
constexpr int kLocked = Locked;

// clang-format off
constexpr Setup kLevelSetup[] = {
    {753, Value, kLevel},
    {ids::heightUnits, ShowStored}, {ids::volumeUnits, ShowStored}, {ids::weightUnits, ShowStored},
    {ids::densityUnits, ShowStored},
    {ids::deviceType, Value, "Level"},
    {864, FirstValue, 0}, {878, FirstValue, 0},  // nobody has entered a range

    {286, ShowStored}, {331, ShowStored}, {ids::atcTemperatureUnits, ShowStored},
    {ids::staticPressureUnits, ShowStored},
    {879, ClearStatus, 0x400}, {880, ClearStatus, 0x400},

    {ids::status_66_1, Connected, 39}, {ids::Cmd169_Byte1, Connected, 53}, {252, Connected, 52},
    {ids::command_131_request_data, Connected, 1},
};

// A number at the end of a row counts the parameters from the given one on. The 64 percent values
// start at 348, the 64 currents at 348 + 64 = 412, so the first point is set by itself and the
// other 63 from 349 and 413. The first point is 0 % at 4 mA, the others 100 % at 20 mA. The limits
// lie on the same line: 4 + 16 * -0.0125 = 3.8 and 4 + 16 * 1.0625 = 21.
constexpr Setup kPressureSetup[] = {
    {753, Value, kPressure},
    {ids::deviceType, Value, "Pressure"},
    {864, FirstValue, 0}, {878, FirstValue, 0},  // nobody has entered a range
    {991, Column::Choices, {}, DeviceKinds},

    // The output follows the pressure.
    {ids::rangeSelector_10208, Column::Choices, {}, PressureRangeQuantities},
    {ids::rangeSelector_10208, Default, 0}, {ids::rangeSelector_10208, Value, 0},
    {ids::upperRange_value_hoehe, Status, kLocked, {}, 6},

    // The table is a characteristic from percent to milliampere: a straight line, and further points at its end.
    {345, Column::Choices, {}, PressurePointCounts},
    {862, Column::Choices, {}, PressureTransferFunctions},
    {348, Minimum, -1.25, {}, 64}, {348, Maximum, 106.25, {}, 64}, {348, Unit, "%", {}, 64},
    {348, FirstValue, 0}, {348, Default, 0}, {349, FirstValue, 100, {}, 63}, {349, Default, 100, {}, 63},
    {412, Minimum, 3.8, {}, 64}, {412, Maximum, 21, {}, 64}, {412, Unit, "mA", {}, 64},
    {412, FirstValue, 4}, {412, Default, 4}, {413, FirstValue, 20, {}, 63}, {413, Default, 20, {}, 63},
    {ids::Array_Perc_Value_Id, Unit, "%"}, {ids::Array_Curr_Value_Id, Unit, 695},
    {ids::height_decimal_point, FirstValue, 2}, {ids::volume_decimal_point, FirstValue, 3},

    {224, FirstValue, 2}, {224, Default, 2},

    {286, ShowStored}, {331, ShowStored}, {ids::atcTemperatureUnits, ShowStored},
    {ids::staticPressureUnits, ShowStored},
    {879, ClearStatus, 0x400}, {880, ClearStatus, 0x400},

    {ids::status_66_1, Connected, 39}, {ids::Cmd169_Byte1, Connected, 53}, {252, Connected, 52},
    {ids::command_131_request_data, Connected, 1},
};

// Heights, volumes and weights have no values that could follow them.
constexpr Relation kPressureRelations[] = {
    {ids::heightUnits, UnitChange, {}}, {ids::volumeUnits, UnitChange, {}},
    {ids::weightUnits, UnitChange, {}},
};

// The opposite of WithDisplay in Tables.h, so group 919 applies once: with four parameters if 211
// is not 0, otherwise with 211 alone.
constexpr When WithoutDisplay{AnyVariant, {{211, {0}}}};

// Which quantity the output follows
constexpr When OfPressure{AnyVariant, {{ids::rangeSelector_10208, {0}}}};
// Group 906 stands four times in the level documentation, and the selector picks one: at 2, the
// group with lowerRange_value_hoehe and upperRange_value_hoehe. The numbers have to agree with
// ForHeight and its neighbours in SettingsPages.cpp.
constexpr When OfHeight{AnyVariant, {{ids::rangeSelector_10208, {2}}}};
constexpr When OfVolume{AnyVariant, {{ids::rangeSelector_10208, {3}}}};
constexpr When OfWeight{AnyVariant, {{ids::rangeSelector_10208, {4}}}};

// What the device does not measure has no minimum and maximum.
constexpr When WithStaticPressure{AnyVariant, {{263, {3}}}};
// Transfers.cpp has conditions of the same names that test knownAtcCompensation and
// knownSensorType. Both pairs lie in unnamed namespaces, so they do not clash, and a change to one
// leaves the other as it is.
constexpr When WithSealTemperature{AnyVariant, {{ids::atcCompensation, {1}}}};

// Of values that the device tells in several commands, those that uploads read.
constexpr DocumentGroup kLevelDocumentation[] = {
    {900, 0},
    {901, 1, {826, 829, 845, 842, 846, 847}},
    {902, 1, {750, 753, 256, 258, 261, 825, 754}},
    {962, 0},
    {903, 1, {ids::heightUnits, ids::volumeUnits, ids::weightUnits, ids::densityUnits, 286,
              ids::staticPressureUnits, 331}},
    {925, 1, {ids::height_decimal_point, ids::volume_decimal_point, ids::weight_decimal_point,
              ids::density_decimal_point, 221, ids::staticPressure_decimal_point,
              ids::temperature_decimal_point}},
    {908, 0, {ids::densityValue, ids::heightOffset_Id, 862}},
    {909, 1, {345}, {}, {348, 412}, 345},
    {963, 0},
    {904, 1, {263, 897, 265, 298}},
    {905, 2, {897, 296, 294, 297}},
    {906, 1, {ids::rangeSelector_10208, ids::lowerRange_value_press, ids::upperRange_value_press,
              ids::lowerLimit_point, ids::upperLimit_point, 858}, OfPressure},
    {906, 1, {ids::rangeSelector_10208, ids::lowerRange_value_hoehe, ids::upperRange_value_hoehe,
              ids::lowerLimit_point, ids::upperLimit_point, 858}, OfHeight},
    {906, 1, {ids::rangeSelector_10208, ids::lowerRange_value_volumen, ids::upperRange_value_volumen,
              ids::lowerLimit_point, ids::upperLimit_point, 858}, OfVolume},
    {906, 1, {ids::rangeSelector_10208, ids::lowerRange_value_gewicht, ids::upperRange_value_gewicht,
              ids::lowerLimit_point, ids::upperLimit_point, 858}, OfWeight},
    {911, 0},
    {912, 1, {303, 304, 200, 204}},
    {913, 0},
    {994, 1, {ids::height_min, ids::height_max}},
    {995, 1, {ids::volume_min, ids::volume_max}},
    {996, 1, {ids::weight_min, ids::weight_max}},
    {914, 1, {207, 208}},
    {997, 1, {ids::staticPressure_min, ids::staticPressure_max}, WithStaticPressure},
    {915, 1, {210, 209}},
    {998, 1, {ids::atcTemperature_min, ids::atcTemperature_max}, WithSealTemperature},
    {916, 1, {247}},
    {917, 1, {249, 253, 254}},
    {918, 0, {817, 818, 841, 757, 279, 822}},
    {919, 0, {211, 213, 216, 217}, WithDisplay},
    {999, 1, {ids::heightDisplayUnit, ids::volumeDisplayUnit, ids::weightDisplayUnit, ids::densityDisplayUnit,
              218, ids::staticPressureDisplayUnit, 219}, WithDisplay},
    {920, 1, {224, 225, 220, 226, 227, 228, 229}, WithDisplay},
    {919, 0, {211}, WithoutDisplay},
    {921, 0},
    {922, 1, {211, 230, 231, 232}},
    {923, 1, {236, 237, 238}},
    {924, 1, {242, 243, 244}},
};

// Built like the level documentation, without heights, volumes and weights. Group 906 needs no
// condition, as the setup puts the selector on 0. Group 1031 with transfer_function_press takes
// the place of 908. In 909, 345 gives the number of points, and 348 and 412 are where the percent
// values and the currents start.
constexpr DocumentGroup kPressureDocumentation[] = {
    {900, 0},
    {901, 1, {826, 829, 845, 842, 846, 847}},
    {902, 1, {750, 753, 256, 258, 261, 825, 754}},
    {962, 0},
    {903, 1, {286, ids::staticPressureUnits, 331}},
    {925, 1, {221, ids::staticPressure_decimal_point, ids::temperature_decimal_point}},
    {963, 0},
    {1031, 1, {ids::transfer_function_press}},
    {909, 2, {345}, {}, {348, 412}, 345, {6300, 6400}},
    {904, 1, {263, 897, 265, 298}},
    {905, 2, {897, 296, 294, 297}},
    {906, 1, {ids::rangeSelector_10208, ids::lowerRange_value_press, ids::upperRange_value_press,
              ids::lowerLimit_point, ids::upperLimit_point, 858}},
    {911, 0},
    {912, 1, {303, 304, 200, 204}},
    {913, 0},
    {914, 1, {207, 208}},
    {997, 1, {ids::staticPressure_min, ids::staticPressure_max}, WithStaticPressure},
    {915, 1, {210, 209}},
    {998, 1, {ids::atcTemperature_min, ids::atcTemperature_max}, WithSealTemperature},
    {916, 1, {247}},
    {917, 1, {249, 253, 254}},
    {918, 0, {817, 818, 841, 757, 279, 822}},
    {919, 0, {211, 213, 216, 217}, WithDisplay},
    {999, 1, {218, ids::staticPressureDisplayUnit, 219}, WithDisplay},
    {920, 1, {224, 225, 220, 226, 227, 228, 229}, WithDisplay},
    {919, 0, {211}, WithoutDisplay},
    {921, 0},
    {922, 1, {211, 230, 231, 232}},
    {923, 1, {236, 237, 238}},
    {924, 1, {242, 243, 244}},
};

// The order counts: Tables.h calls the first variant Level and the second Pressure, and the
// conditions in these tables rest on that. The identities agree in 750 and 818, so 753 alone tells
// the two devices apart. Only Pressure has relations, which give the three unit changes an empty
// list. The texts 105 and 133 stand in Texts.cpp and name the device that was expected.
constexpr Variant kVariants[] = {
    {.text = "Level",
     .identity = {{750, {kManufacturer}}, {753, {kLevel}}, {818, {1}}},
     .wrongDeviceText = 105,
     .setup = kLevelSetup,
     .documentation = kLevelDocumentation},
    {.text = "Pressure",
     .deviceType = "TERVIN Dq7",
     .identity = {{750, {kManufacturer}}, {753, {kPressure}}, {818, {1}}},
     .wrongDeviceText = 133,
     .setup = kPressureSetup,
     .relations = kPressureRelations,
     .documentation = kPressureDocumentation},
};
// clang-format on

}  // namespace

// The rows refer to the setup, relation and documentation arrays above. Like kVariants, these are
// constexpr at namespace scope, so what the span leads to lives as long as the program.
std::span<const Variant> Variants() {
    return kVariants;
}

}  // namespace level
