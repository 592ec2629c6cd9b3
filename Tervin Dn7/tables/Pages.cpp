// The pages of the online parameterization: where they stand in the tree, when they are offered and what they
// read from the device when they open.

#include "Tervin Dn7/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dn7 {
namespace {

using namespace tables;

// Gives the flag in the third column of conditions a readable name. Entries that write {} there,
// or stop before it, get false. An entry that has reads but no flag still needs the {}, or its
// reads would land in the place of the flag.
constexpr bool Online = true;

// Has neither variants nor values to restrict it, so the entry is offered to both devices.
constexpr When Always;
// NoVariant matches no device, so such an entry is never offered. The entries stay in the table to
// keep the numbers 2 to 63 without gaps and in step with the pages: entry 11 still answers to page
// 5, and 12 to page 6.
constexpr When Never{NoVariant};
// Combines two demands: the device is not a Dv7, and parameter 263, Sensor_type_define, holds 1, 2
// or 3. With the value 4, for example, a Dn7 loses the entries 45 and 46. It keeps the sensor
// trims 47 and 48, which ask for the variant alone. The result depends on a value that comes from
// the device, so it is not settled by the device type.
constexpr When WithZeroTrim{NotDv7.variants, {{263, {1, 2, 3}}}};

// clang-format off
constexpr MenuEntry kMenu[] = {
    // Actions of the DTM itself
    {2, "Offline Parameterization", Always},
    {3, "Online Parameterization", Always, Online,
     {{158}, {163}, {3}, {174}, {151, "01", Dn7}, {151, "04", Dn7}, {151, "0A", NotDn7}}},
    {4, "Upload", Always},
    {5, "Download", Always},

    // Device
    {6, "empty", Always},
    {7, "Device Parameter\\Info / Device\\Identification", Always, {}, {{13}, {20}, {12}, {16}}},
    {8, "Device Parameter\\Info / Device\\Device", Always, {}, {{0}, {15}, {161}, {173, "00"}, {173, "01"}}},
    {9, "Device parameter\\Representation device manager\\Units", Always, {},
     {{151, "01", Dn7}, {151, "04", Dn7}, {151, "0A", NotDn7}}},
    {10, "Device Parameter\\Representation device manager\\Decimal point", Always, {}, {{163}}},

    // Measurement and output
    {11, "Device Parameter\\Filling level", Never},
    {12, "Device Parameter\\Measurement / Output\\Pressure measurement", Dn7, {}, {{151, "01"}, {174}}},
    {13, "Device Parameter\\Measurement / Output\\Temperature measurement", Dv7, {}, {{151, "0A"}}},
    {14, "Device Parameter\\Measurement / Output\\Nominal range", Always, {},
     {{151, "01", Dn7}, {151, "0A", NotDn7}, {174}}},
    {15, "Device Parameter\\Measurement / Output\\Pressure measurement\\Measuring range", Always, {},
     {{144}, {175, "0A", Dv7}, {175, "01", NotDv7}}},
    {16, nullptr, Always, {}, {{175, "0A", Dv7}, {175, "01", NotDv7}, {135, "00"}}},
    {17, "Device Parameter\\Filling level\\Tank shape", Never},
    {18, nullptr, Dn7, {},
     {{175, "01"}, {135, "00"}, {137, "0001", Always,
                                 {.count = 32, .countedBy = ids::varNoUserPoints_Shadow}}}},

    // Adjustment
    {19, "Device Parameter\\Adjustment\\Pressure adjustment", Dn7, {}, {{191, "01"}, {129, "01"}}},
    {20, "Device Parameter\\Adjustment\\Temperature adjustment", Dv7, {}, {{191, "0A"}}},

    // Diagnosis
    {21, "Device Parameter\\Diagnosis\\Min- / Max-values filling height", Never},
    {22, "Device Parameter\\Diagnosis\\Min- / Max-values volume", Never},
    {23, "Device Parameter\\Diagnosis\\Min- / Max-values weight", Never},
    {24, "Device Parameter\\Diagnosis\\Min- / Max-values pressure", Dn7, {}, {{132, "01"}}},
    {25, "Device Parameter\\Diagnosis\\Min- / Max-values temperature", Always, {},
     {{132, "04", Dn7}, {132, "0A", NotDn7}}},
    {26, "Device Parameter\\Diagnosis\\Min- / Max-values ATC temperature", Never},
    {27, "Device Parameter\\Diagnosis\\Operation hours counter", Always, {}, {{168}}},
    {28, "Device Parameter\\Diagnosis\\Maintenance timer", Never},

    // Communication, display, modules
    {29, "Device Parameter\\Communication", Always, {}, {{0}, {7}, {146, "0000"}}},
    {30, "Device Parameter\\Display", Always, {}, {{171, "03"}, {156}}},
    {31, "Device Parameter\\Display\\Units for display", WithDisplay, {},
     {{154, "01", Dn7}, {154, "04", Dn7}, {154, "0A", NotDn7}, {156}}},
    {32, "Device Parameter\\Display\\Representation", WithDisplay, {}, {{156}}},
    {33, "Device Parameter\\Modul information\\Display modul", WithDisplay, {}, {{171, "03"}}},
    {34, "Device Parameter\\Modul information\\CPU modul", Always, {}, {{171, "04"}}},
    {35, "Device Parameter\\Modul information\\Sensor modul", Always, {}, {{171, "02"}}},

    // Live values
    {36, "Interactive Functions\\Measuring display\\Measuring values", Never},
    {37, "Interactive Functions\\Measuring display\\Pressure values", Dn7, Online,
     {{175, "01"}, {177, "01"}}},
    {38, "Interactive Functions\\Measuring display\\Temperature values", Always, Online,
     {{177, "04", Dn7}, {177, "0A", NotDn7}}},
    {39, "Interactive Functions\\Y t diagram\\Measuring values", Never},
    {40, "Interactive Functions\\Y t diagram\\Pressure values", Dn7, Online, {{177, "01"}, {175, "01"}}},
    {41, "Interactive Functions\\Y t diagram\\Temperature values", Always, Online,
     {{151, "04", Dn7}, {151, "0A", NotDn7}}},
    {42, "Interactive Functions\\Measuring display\\Min/max pointer", Always, Online,
     {{132, "01", Dn7}, {132, "04", Dn7}, {132, "0A", NotDn7}}},

    // HART communication
    {43, "Interactive Functions\\HART Communication\\Address transfer", Always, Online, {{7}}},
    {44, "Interactive Functions\\HART Communication\\Request/Response Preambles", Always, Online, {{0}}},

    // Trim
    {45, "Interactive Functions\\Press zero trim\\Zero point", WithZeroTrim, Online},
    {46, "Interactive Functions\\Press zero trim\\Location", WithZeroTrim, Online, {{129, "01"}}},
    {47, "Interactive Functions\\Press zero trim\\Lower Sensor Trim", Dn7, Online,
     {{146, "0004"}, {146, "0003"}, {191, "01"}}},
    {48, "Interactive Functions\\Press zero trim\\Upper Sensor Trim", Dn7, Online,
     {{146, "0004"}, {146, "0003"}, {191, "01"}}},
    {49, "Interactive Functions\\Temperature zero trim\\Lower Sensor Trim", Dv7, Online,
     {{146, "0004"}, {146, "0003"}, {191, "0A"}}},
    {50, "Interactive Functions\\temperature zero trim\\Upper Sensor Trim", Dv7, Online,
     {{146, "0004"}, {146, "0003"}, {191, "0A"}}},
    {51, "Interactive Functions\\Current trim", Always, Online},

    // Service
    {52, "Interactive Functions\\Device check / reboot", Always, Online, {{3}}},
    {53, "Interactive Functions\\Device status\\Current device status", Always, Online, {{48}, {161}}},
    {54, "Interactive Functions\\Device status\\Error memory", Always, Online, {{148}}},
    {55, "Interactive Functions\\Pressure Simulation", Dn7, Online, {{151, "01"}, {175, "01"}, {177, "01"}}},
    {56, "Interactive Functions\\Temperature Simulation", Dv7, Online,
     {{151, "0A"}, {175, "0A"}, {9, "00010506"}}},
    {57, "Interactive Functions\\Filling height simulation", Never},
    {58, "Interactive Functions\\Volume simulation", Never},
    {59, "Interactive Functions\\Weight simulation", Never},
    {60, "Interactive Functions\\Currrent Simulation", Always, Online, {{3}}},
    {61, "Interactive Functions\\Maintenance timer reset", Never},
    {62, "Interactive Functions\\Locate device (squawk)", Always, Online},
    {63, "Interactive Functions\\manual", Always, Online},
};

// Names the commands to read again after command 131 has changed a unit, since numbers read
// earlier still stand in the old one. The middle column selects by the variable concerned. With 1
// the six reads of the first row follow. The second row serves 4 and 10, which appear as "04" and
// "0A" in the hexadecimal request data: a Dn7 reads 3, 151 "04" and 132 "04", other devices 3, 151
// "0A" and 132 "0A". A page that shows further numbers in these units needs its command added
// here.
constexpr FollowUp kFollowUps[] = {
    // Unit of the pressure
    {131, {1}, {{3}, {15}, {151, "01"}, {129, "01"}, {132, "01"}, {146, "0001"}}},
    // Unit of the temperature
    {131, {4, 10}, {{3}, {151, "04", Dn7}, {151, "0A", NotDn7}, {132, "04", Dn7}, {132, "0A", NotDn7}}},
};

// Numbers in the unit of the pressure; a Dv7 measures temperatures with the same parameters.
constexpr std::initializer_list<Ids> kMeasured = {
    204, 207, 208, 277, 278, 284, 294, 296, 297, 303, 304, {306, 5}, {312, 3}, 864, 865, {877, 3},
    ids::trim_point_value,
    {ids::drucksollwert_begin_loc, 3}, ids::upperRange_value_press, ids::lowerRange_value_press,
    ids::temperatureUpperTrimPoint, ids::temperatureLowerTrimPoint};

// Ties numbers to the source of their decimals. An id in braces with a count means a run: {306, 5}
// is 306 to 310, and {348, 32} is 348 to 379. The two rows with kMeasured divide the three
// variants between them, so a measured number has one source: 221 for the first variant,
// temperature_decimal_point for the second and the unknown one. A row without variants applies to
// all. The rows for height and volume have empty lists and thus govern no number.
constexpr Decimals kDecimals[] = {
    {221, kMeasured, FirstVariant},
    {ids::temperature_decimal_point, kMeasured, SecondVariant | UnknownVariant},
    {ids::temperature_decimal_point,
     {209, 210, 329, 898, 899, ids::atcTemperature_min, ids::atcTemperature_max, ids::atcTemperatureValue}},
    {2, {{348, 32}}},
    {3, {{412, 32}}},
    {ids::height_decimal_point, {}},
    {ids::volume_decimal_point, {}},
    {ids::weight_decimal_point,
     {ids::weightUSL, ids::weightLSL, ids::upperRange_weight, ids::lowerRange_weight, ids::weight_min,
      ids::weight_max, ids::weightValue, ids::upperRange_value_gewicht, ids::lowerRange_value_gewicht}},
    {ids::staticPressure_decimal_point,
     {ids::staticPressure_min, ids::staticPressure_max, ids::staticPressureValue}},
    {ids::density_decimal_point, {ids::densityValue}},
};
// clang-format on

}  // namespace

// Delivers the rows for the member decimals of the device tables. The runs from 348 and 412 must
// match Parameters.cpp, where varPerc1 and varCurr1 are single parameters and varPerc2 and
// varCurr2 stand for 31 more each, which makes 32.
std::span<const Decimals> ShownDecimals() {
    // The view refers to a constant at namespace scope and copies nothing. The list kMeasured is a
    // named constant for the same reason: both rows that use it can refer to elements that exist
    // for the whole run of the program.
    return kDecimals;
}

// Entries 2 to 5 are actions of the DTM and have no page in PageClasses.cpp. From 6 on, the number
// less firstPage gives the page, as in 63 - 6 = 57 for the manual. The reads of an entry may carry
// their own variants, so an entry offered to both devices can still ask them for different data.
std::span<const MenuEntry> Menu() {
    // Entries 16 and 18 have a null path but do have conditions and reads, so code that walks the
    // menu must not take the path for granted. Entry 18 also repeats a read: command 137 is
    // counted by varNoUserPoints_Shadow with 32 as its bound, the number of points the
    // characteristic has room for.
    return kMenu;
}

// Hands out the reads that follow a change of unit. They are separate from the reads in kMenu,
// which belong to the opening of a page, so a new command for a unit may be needed in both tables.
std::span<const FollowUp> FollowUps() {
    return kFollowUps;
}

}  // namespace dn7
