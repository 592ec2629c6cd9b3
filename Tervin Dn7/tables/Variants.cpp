// The dictionary describes the Dn7. This is what a data set is given when it is configured, above all what
// makes it one of a Dv7.

#include "Tervin Dn7/tables/Choices.h"
#include "Tervin Dn7/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dn7 {
namespace {

using namespace tables;
using enum Column;

// How the devices name themselves
constexpr int kManufacturer = 127;
// 32746, one above the number of the Dv7. kDn7Setup stores it in parameter 753 and the identity in
// kVariants compares 753 with the same constant, so both stay in step when it changes here.
constexpr int kDn7 = 0x7FEA;
constexpr int kDv7 = 0x7FE9;

// An int like the numbers in other Setup rows; kDv7Setup uses it for the Status of 286, 218 and
// 221.
constexpr int kLocked = Locked;

// clang-format off
constexpr Setup kDn7Setup[] = {
    {753, Value, kDn7},
    {ids::heightUnits, ShowStored}, {ids::volumeUnits, ShowStored}, {ids::weightUnits, ShowStored},
    {ids::densityUnits, ShowStored},
    {ids::deviceType, Value, "Dn7"},
    {864, FirstValue, 0}, {878, FirstValue, 0},  // nobody has entered a range

    {286, ShowStored}, {331, ShowStored}, {ids::atcTemperatureUnits, ShowStored},
    {ids::staticPressureUnits, ShowStored},
    {879, ClearStatus, 0x400}, {880, ClearStatus, 0x400},

    {ids::status_66_1, Connected, 39}, {ids::Cmd169_Byte1, Connected, 53}, {252, Connected, 52},
    {ids::command_131_request_data, Connected, 1},
};

// Some rows have to agree with each other: 296 and 294 start at -50 and 200, as the text of 897
// says, and 864 and 878 start at 150 like upperRange_value_press. Where a parameter has both
// Default and FirstValue, the two are equal, as 10 for 263, so a change touches two rows.
constexpr Setup kDv7Setup[] = {
    {753, Value, kDv7},
    {ids::deviceType, Value, "Dv7"},
    {258, FirstValue, "KEMRA Dv7"},
    {1, FirstValue, "Dv7"},
    {826, FirstValue, "Dv7"},
    {897, FirstValue, "-50 .. 200 DEGC"},
    {242, FirstValue, "13b00000"},
    {990, Value, "Dv7"},

    // The measured value is a temperature, and so is all that goes with it.
    {296, FirstValue, -50}, {296, Unit, 331},
    {294, FirstValue, 200}, {294, Unit, 331},
    {297, FirstValue, 25}, {297, Unit, 331},
    {ids::upperRange_value_press, FirstValue, 150}, {ids::upperRange_value_press, Unit, 331},
    {864, FirstValue, 150}, {878, FirstValue, 150},
    {ids::lowerRange_value_press, Unit, 331},
    {284, Unit, 331}, {303, Unit, 331}, {304, Unit, 331}, {864, Unit, 331}, {865, Unit, 331},
    {877, Unit, 331}, {878, Unit, 331},
    {ids::xyz_druck_loc, Unit, 331},
    {ids::temperature_decimal_point, FirstValue, 2}, {ids::temperature_decimal_point, Default, 2},
    {ids::temperatureUpperTrimPoint, FirstValue, 150}, {ids::temperatureUpperTrimPoint, Default, 150},

    // Choices
    {263, Column::Choices, {}, Dv7SensorTypes}, {263, Default, 10}, {263, FirstValue, 10},
    {862, Column::Choices, {}, Dv7TransferFunctions},
    {327, Column::Choices, {}, TemperatureUnits}, {327, Default, 32}, {327, FirstValue, 32},
    {225, Column::Choices, {}, Dv7MainDisplayValues}, {225, Default, 16}, {225, FirstValue, 16},
    {226, Column::Choices, {}, Dv7DisplayLines, 3},
    {888, Column::Choices, {}, Dv7ConverterStatus},
    {851, Column::Choices, {}, Dv7ConverterStatus},

    // No pressure to show
    {286, Status, kLocked}, {218, Status, kLocked}, {221, Status, kLocked},

    {286, ShowStored}, {331, ShowStored}, {ids::atcTemperatureUnits, ShowStored},
    {ids::staticPressureUnits, ShowStored},
    {879, ClearStatus, 0x400}, {880, ClearStatus, 0x400},

    {ids::status_66_1, Connected, 39}, {ids::Cmd169_Byte1, Connected, 53}, {252, Connected, 52},
    {ids::command_131_request_data, Connected, 10},
};

// Commands come in pairs, one reading what the other writes: 151 and 131, 175 and 176, 154 and
// 153, 163 and 162. Positions can differ within a pair: the range limits, four bytes each, are
// read at 4 and 8 but written at 2 and 6, so a row cannot simply be copied from its partner.
constexpr Command kDv7Addresses[] = {
    {151, Read, 0, 0, {}, {{4, 1, {331}}}},
    {131, Write, 0, 0, {.length = 2}, {{1, 1, {331}, {.transaction = "10"}}}},
    {175, Read, 0, 0, {}, {{4, 4, {ids::upperRange_value_press}}, {8, 4, {ids::lowerRange_value_press}}}},
    {176, Write, 0, 0, {.length = 14},
     {{2, 4, {ids::upperRange_value_press}, {.transaction = "10"}},
      {6, 4, {ids::lowerRange_value_press}, {.transaction = "10"}}}},
    {154, Read, 0, 0, {}, {{1, 1, {219}}}},
    {153, Write, 0, 0, {.length = 12}, {{1, 1, {219}, {.transaction = "10"}}}},
    {163, Read, 0, 0, {}, {{5, 1, {ids::temperature_decimal_point, 221}}}},
    {162, Write, 0, 0, {.length = 1}, {{5, 1, {ids::temperature_decimal_point, 221}}}},
};

// Takes in each parameter that kDv7Setup gives 331 as its Unit, and more, such as the trim points,
// which have no Unit row there. A new value measured in 331 needs an entry in both tables.
constexpr Relation kDv7Relations[] = {
    {331, UnitChange, {337, 338, 339, 209, 210, 329, ids::temperatureLowerTrimPoint,
                       ids::temperatureUpperTrimPoint,
                       296, 294, 297, ids::lowerRange_value_press, ids::upperRange_value_press, 284, 303, 304,
                       864, 865, 877, 878, ids::xyz_druck_loc}},
};

// The reverse of {211, {0}, false}, where false turns the test round. Group 919 stands twice in
// the documentation because of it: with four parameters under WithDisplay, and with 211 alone when
// that is 0.
constexpr When WithoutDisplay{AnyVariant, {{211, {0}}}};

// Of values that the device tells in several commands, those that uploads read.
constexpr DocumentGroup kDn7Documentation[] = {
    {900, 0},
    {901, 1, {826, 829, 845, 842, 846, 847}},
    {902, 1, {750, 753, 256, 258, 261, 825}},
    {962, 0},
    {903, 1, {286, 331}},
    {925, 1, {221, ids::temperature_decimal_point}},
    {963, 0},
    {904, 1, {263, 298}},
    {905, 2, {897, 296, 294, 297}},
    {906, 1, {ids::rangeSelector_10208, ids::lowerRange_value_press, ids::upperRange_value_press,
              ids::lowerLimit_point, ids::upperLimit_point, 858}},
    {1031, 1, {862}},
    {909, 2, {345}, {}, {348, 412}, 345},
    {911, 0},
    {912, 1, {303, 304, 200, 204}},
    {913, 0},
    {914, 1, {207, 208}},
    {915, 1, {210, 209}},
    {916, 1, {247}},
    {917, 1, {249, 253, 254}},
    {918, 0, {817, 818, 841, 757, 279, 822}},
    {919, 0, {211, 213, 216, 217}, WithDisplay},
    {999, 1, {218, 219}, WithDisplay},
    {920, 1, {224, 225, 220, 226, 227, 228}, WithDisplay},
    {919, 0, {211}, WithoutDisplay},
    {921, 0},
    {922, 1, {211, 230, 231, 232}},
    {923, 1, {236, 237, 238}},
    {924, 1, {242, 243, 244}},
};

// The identities differ in 753 only: 127, 32746 and 1 make a Dn7, 127, 32745 and 1 a Dv7. The
// numbers 105 and 133 must match the entries in Texts.cpp that name the same device.
constexpr Variant kVariants[] = {
    {.text = "Dn7",
     .identity = {{750, {kManufacturer}}, {753, {kDn7}}, {818, {1}}},
     .wrongDeviceText = 105,
     .setup = kDn7Setup,
     .documentation = kDn7Documentation},
    {.text = "Dv7",
     .deviceType = "Dv7",
     .identity = {{750, {kManufacturer}}, {753, {kDv7}}, {818, {1}}},
     .wrongDeviceText = 133,
     .picture = "Dv7730.jpg",
     .setup = kDv7Setup,
     .addresses = kDv7Addresses,
     .relations = kDv7Relations},
};
// clang-format on

}  // namespace

// The span views a static array, so it stays valid for the whole run and the caller frees nothing.
std::span<const Variant> Variants() {
    return kVariants;
}

}  // namespace dn7
