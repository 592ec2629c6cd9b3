// The pages of the online parameterization: where they stand in the tree, when they are offered and what they
// read from the device when they open.

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/ParameterIds.h"

namespace level {
namespace {

using namespace tables;

// Names the fourth place of a menu entry. Entry 3 and the pages 34 to 58 set it. The initializers
// go by position, so a page without it that reads something must still write {} there, as page 25
// does before its read of 168.
constexpr bool Online = true;

// Sets no condition and rests on the defaults that When gives its members. It also fills the
// condition's place in a single read when something must follow it, as in the read of 137, where
// the count comes after it.
constexpr When Always;
// Holds in any variant while 263, the sensor type, is 3. Here it guards single reads and not whole
// pages: with type 1 the units page still opens and reads the other units, but leaves out 151
// "06". kNamed in Rules.cpp puts the same condition on the static pressure parameters, so the two
// must change together.
constexpr When WithStaticPressure{AnyVariant, {{263, {3}}}};
// Decides on page 24 as a whole, but on pages 39 and 40 only on the one read with "05". The
// PageTree relation of atcCompensation in Rules.cpp goes with it: it lists 18, which is page 24
// less the first page, 6.
constexpr When WithSealTemperature{AnyVariant, {{ids::atcCompensation, {1}}}};
// Any one of the listed values is enough. Type 3 therefore meets this condition and
// WithStaticPressure too, while type 0 takes away pages 43 and 44 and leaves the sensor trims on
// 45 and 46. The PageTree relation of 263 names the same two pages as 37 and 38, again counted
// from page 6.
constexpr When WithZeroTrim{AnyVariant, {{263, {1, 2, 3}}}};

// clang-format off
constexpr MenuEntry kMenu[] = {
    // Actions of the DTM itself
    {2, "Offline Parameterization", Always},
    {3, "Online Parameterization", Always, Online,
     {{158}, {163}, {3}, {174}, {151, "02", Level, {.count = 3}}, {134, "C8", Level}, {151, "00"},
      {151, "06", WithStaticPressure}, {151, "01"}}},
    {4, "Upload", Always},
    {5, "Download", Always},

    // Device
    {6, "empty", Always},
    {7, "Device Parameter\\Info / Device\\Identification", Always, {}, {{13}, {20}, {12}, {16}}},
    {8, "Device Parameter\\Info / Device\\Device", Always, {}, {{0}, {15}, {161}, {173, "00"}, {173, "01"}}},
    {9, "Device parameter\\Representation device manager\\Units", Always, {},
     {{151, "02", Level, {.count = 3}}, {134, "C8", Level}, {151, "00"}, {151, "06", WithStaticPressure},
      {151, "01"}}},
    {10, "Device Parameter\\Representation device manager\\Decimal point", Always, {}, {{163}}},

    // Measurement and output
    {11, "Device Parameter\\Filling level", NotPressure, {},
     {{15}, {135, "00"}, {140, nullptr, Level}, {165, nullptr, Level}}},
    {12, "Device Parameter\\Measurement / Output\\Pressure measurement", Always, {},
     {{15}, {151, "00"}, {174}, {181}}},
    {13, nullptr, Pressure},
    {14, "Device Parameter\\Filling level\\Tank shape", NotPressure, {},
     {{15}, {135, "00"}, {137, "0001", Always, {.count = 64, .countedBy = ids::varNoUserPoints_Shadow}}}},
    {15, nullptr, Pressure, {},
     {{15}, {135, "00"}, {137, "0001", Always, {.count = 64, .countedBy = ids::varNoUserPoints_Shadow}}}},
    {16, "Device Parameter\\Measurement / Output\\Nominal range", Always, {}, {{151, "00"}, {174}}},
    {17, "Device Parameter\\Measurement / Output\\Pressure measurement\\Measuring range", Always, {},
     {{142, nullptr, Level}, {175, "02", Level, {.count = 3}}, {175, "00"}, {144}, {15}}},

    // Adjustment
    {18, "Device Parameter\\Adjustment\\Pressure adjustment", Always, {}, {{80, "00"}, {129, "00"}}},

    // Diagnosis
    {19, "Device Parameter\\Diagnosis\\Min- / Max-values filling height", NotPressure, {}, {{132, "02"}}},
    {20, "Device Parameter\\Diagnosis\\Min- / Max-values volume", NotPressure, {}, {{132, "03"}}},
    {21, "Device Parameter\\Diagnosis\\Min- / Max-values weight", NotPressure, {}, {{132, "04"}}},
    {22, "Device Parameter\\Diagnosis\\Min- / Max-values pressure", Always, {}, {{132, "00"}}},
    {23, "Device Parameter\\Diagnosis\\Min- / Max-values temperature", Always, {}, {{132, "01"}}},
    {24, "Device Parameter\\Diagnosis\\Min- / Max-values ATC temperature", WithSealTemperature, {},
     {{132, "05"}}},
    {25, "Device Parameter\\Diagnosis\\Operation hours counter", Always, {}, {{168}}},
    {26, "Device Parameter\\Diagnosis\\Maintenance timer", Always, {}, {{170}}},

    // Communication, display, modules
    {27, "Device Parameter\\Communication", Always, {}, {{0}, {7}, {146, "0000"}}},
    {28, "Device Parameter\\Display", Always, {}, {{171, "03"}, {156}}},
    {29, "Device Parameter\\Display\\Units for display", WithDisplay, {},
     {{154, "02", Level, {.count = 3}}, {154, "06", WithStaticPressure}, {154, "C8", Level}, {156}}},
    {30, "Device Parameter\\Display\\Representation", WithDisplay, {}, {{174}, {156}}},
    {31, "Device Parameter\\Modul information\\Display modul", Always, {}, {{171, "03"}}},
    {32, "Device Parameter\\Modul information\\CPU modul", Always, {}, {{171, "01"}}},
    {33, "Device Parameter\\Modul information\\Sensor modul", Always, {}, {{171, "02"}}},

    // Live values
    {34, "Interactive Functions\\Measuring display\\Measuring values", NotPressure, Online,
     {{175, "02", Always, {.count = 3}}, {9, "020304"}}},
    {35, "Interactive Functions\\Measuring display\\Pressure values", Always, Online,
     {{175, "00"}, {9, "00010506"}}},
    {36, "Interactive Functions\\Measuring display\\Temperature values", Always, Online, {{9, "00010506"}}},
    {37, "Interactive Functions\\Y t diagram\\Measuring values", NotPressure, Online,
     {{175, "02", Always, {.count = 3}}}},
    {38, "Interactive Functions\\Y t diagram\\Pressure values", Always, Online,
     {{151, "00"}, {151, "06", WithStaticPressure}}},
    {39, "Interactive Functions\\Y t diagram\\Temperature values", Always, Online,
     {{151, "01"}, {151, "05", WithSealTemperature}}},
    {40, "Interactive Functions\\Measuring display\\Min/max pointer", Always, Online,
     {{132, "00"}, {132, "01"}, {132, "02", Level, {.count = 3}}, {132, "05", WithSealTemperature}}},

    // HART communication
    {41, "Interactive Functions\\HART Communication\\Address transfer", Always, Online, {{7}}},
    {42, "Interactive Functions\\HART Communication\\Request/Response Preambles", Always, Online, {{0}}},

    // Trim
    {43, "Interactive Functions\\Press zero trim\\Zero point", WithZeroTrim, Online,
     {{146, "0004"}, {146, "0003"}}},
    {44, "Interactive Functions\\Press zero trim\\Location", WithZeroTrim, Online,
     {{146, "0004"}, {146, "0003"}, {129, "00"}}},
    {45, "Interactive Functions\\Press zero trim\\Lower Sensor Trim", Always, Online,
     {{146, "0004"}, {146, "0003"}, {80, "00"}}},
    {46, "Interactive Functions\\Press zero trim\\Upper Sensor Trim", Always, Online,
     {{146, "0004"}, {146, "0003"}, {80, "00"}}},
    {47, "Interactive Functions\\Current trim", Always, Online},

    // Service
    {48, "Interactive Functions\\Device check / reboot", Always, Online},
    {49, "Interactive Functions\\Device status\\Current device status", Always, Online, {{48}, {161}}},
    {50, "Interactive Functions\\Device status\\Error memory", Always, Online, {{148}}},
    {51, "Interactive Functions\\Pressure Simulation", Always, Online,
     {{151, "00"}, {175, "00"}, {9, "00010506"}}},
    {52, "Interactive Functions\\Filling height simulation", NotPressure, Online,
     {{151, "02"}, {175, "02"}, {9, "020304"}}},
    {53, "Interactive Functions\\Volume simulation", NotPressure, Online,
     {{151, "03"}, {175, "03"}, {9, "020304"}}},
    {54, "Interactive Functions\\Weight simulation", NotPressure, Online,
     {{151, "04"}, {175, "04"}, {9, "020304"}}},
    {55, "Interactive Functions\\Currrent Simulation", Always, Online},
    {56, "Interactive Functions\\Maintenance timer reset", Always, Online, {{170}}},
    {57, "Interactive Functions\\Locate device (squawk)", Always, Online},
    {58, "Interactive Functions\\manual", Always, Online},
};

// A new unit changes all that the device tells in it.
constexpr FollowUp kFollowUps[] = {
    {131, {0, 1}, {{3}}},
    {131, {0}, {{15}, {151, "00"}, {80, "00"}, {129, "00"}, {132, "00"}, {146, "0000"}}},
    {131, {1}, {{151, "01"}, {132, "01"}}},
    {131, {2}, {{151, "02"}, {132, "02"}}},
    {131, {3}, {{151, "03"}, {132, "03"}}},
    {131, {4}, {{151, "04"}, {132, "04"}}},
    {131, {5}, {{151, "05"}, {132, "05"}}},
    {131, {6}, {{151, "06"}}},
};

// Each row gives the parameter that holds the decimals, then the values shown with them. A pair is
// a first number and a length: {306, 5} means 306 to 310, and {348, 64} means 348 to 411, which
// ends right before the volumes at 412. No value is named in two rows, so its decimals have one
// source. Where Parameters.cpp gives one of these values a .decimals of its own, it names the same
// parameter as the row here.
constexpr Decimals kDecimals[] = {
    {221, {204, 207, 208, 277, 278, 284, 294, 296, 297, 303, 304, {306, 5}, {312, 3}, 864, 865, {877, 3},
           ids::trim_point_value, {ids::drucksollwert_begin_loc, 3}, ids::upperRange_value_press,
           ids::lowerRange_value_press}},
    {ids::temperature_decimal_point,
     {209, 210, 329, 898, 899, ids::atcTemperature_min, ids::atcTemperature_max, ids::atcTemperatureValue}},
    {ids::height_decimal_point,
     {{348, 64}, ids::heightUSL, ids::heightLSL, ids::upperRange_height, ids::lowerRange_height,
      ids::height_min, ids::height_max, ids::heightOffset_Id, ids::heightValue, ids::xyz_height_loc,
      ids::upperRange_value_hoehe, ids::lowerRange_value_hoehe}},
    {ids::volume_decimal_point,
     {{412, 64}, ids::volumeUSL, ids::volumeLSL, ids::upperRange_volume, ids::lowerRange_volume,
      ids::volume_min, ids::volume_max, ids::volumeValue, ids::xyz_volume_loc, ids::upperRange_value_volumen,
      ids::lowerRange_value_volumen}},
    {ids::weight_decimal_point,
     {ids::weightUSL, ids::weightLSL, ids::upperRange_weight, ids::lowerRange_weight, ids::weight_min,
      ids::weight_max, ids::weightValue, ids::xyz_weight_loc, ids::upperRange_value_gewicht,
      ids::lowerRange_value_gewicht}},
    {ids::staticPressure_decimal_point,
     {ids::staticPressure_min, ids::staticPressure_max, ids::staticPressureValue}},
    {ids::density_decimal_point, {ids::densityValue}},
};
// clang-format on

}  // namespace

// The numbers run from 2 to 58 without a gap, and other tables rely on them: firstPage in
// LevelTables.cpp is 6, and the PageTree relations count from there. A page put in the middle
// would shift all that follow, so those tables would have to change with it. Entries 13 and 15
// have no path but keep their numbers.
std::span<const MenuEntry> Menu() {
    // A read with a count goes on from its first index: "02" with a count of 3 covers "02", "03"
    // and "04", which are height, volume and weight. For the points of the tank, 64 is the most,
    // from "0001" to "0040" in hexadecimal, and countedBy names the parameter with the number in
    // use. 135 stands before 137, as in ReadPoints of ReadTable.cpp, which reads 135 before it
    // takes the number of points.
    return kMenu;
}

// The second place of a row lists the quantities it is for, and all rows that fit must be taken,
// since 0 and 1 stand in two rows each. A new temperature unit thus reads 3 again from the first
// row, then 151 "01" and 132 "01" from its own.
std::span<const FollowUp> FollowUps() {
    // The indexes of the reads match the quantity: 2 to 5 fetch their unit and their minimum and
    // maximum, 6 its unit only. Pressure has the longest row because the ranges, the trim points
    // and the position correction are told in its unit too.
    return kFollowUps;
}

// Tables() takes this span as .decimals. Like the other tables here, kDecimals is a constant with
// static storage, so the span stays valid after the return and nobody has to copy or free it.
std::span<const Decimals> ShownDecimals() {
    return kDecimals;
}

}  // namespace level
