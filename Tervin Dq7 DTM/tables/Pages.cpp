// The pages of the online parameterization: where they stand in the tree, when they are offered and what they
// read from the device when they open.

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/ParameterIds.h"

namespace dq7 {
namespace {

using namespace tables;

// Gives a name to the fourth field of a menu entry. Entries that leave it out or write {} there
// have false: page 7 does so, while page 28 is marked Online. Page 40 is Online and has no
// requests, so the mark does not depend on reading something at opening.
constexpr bool Online = true;

// Has no conditions, so it holds for each variant and each state of the parameters. Requests take
// a condition too, which is why it also stands inside the entries of pages 14 and 28, ahead of the
// options.
constexpr When Always;
// Parameter 211 is compared with the single value 0, and the false makes that the value which
// rules the page out. Page 23 alone uses it; the other pages on the display module are offered
// without a condition.
constexpr When WithDisplay{AnyVariant, {{211, {0}, false}}};
// Parameter 263 is the sensor type, the first byte in the answer to command 174. Relative (1),
// differential (2) and level (3) sensors get pages 36 and 37; with 0, absolute pressure, the two
// are not offered. An absolute sensor open to the air reads about one atmosphere, so that state is
// no zero for it. The sensor trims on pages 38 and 39 stay available for each type.
constexpr When WithZeroTrim{AnyVariant, {{263, {1, 2, 3}}}};

// clang-format off
constexpr MenuEntry kMenu[] = {
    // Actions of the DTM itself
    {2, "Offline Parameterization", Always},
    {3, "Online Parameterization", Always, Online, {{163}, {3}, {174}}},
    {4, "Upload", Always},
    {5, "Download", Always},

    // Device
    {6, "empty", Always},
    {7, "Device Parameter\\Info / Device\\Identification", Always, {}, {{13}, {20}, {12}, {16}}},
    {8, "Device Parameter\\Info / Device\\Device", Always, {}, {{0}, {15}, {161}, {173, "00"}, {173, "01"}}},

    // Measurement and output
    {9, "Device Parameter\\Measurement / Input", Always, {}, {{3}, {15}}},
    {10, "Device Parameter\\Measurement / Input\\Pressure measurement", Always, {}, {{174}, {181}, {15}}},
    {11, "Device Parameter\\Measurement / Input\\Pressure measurement\\Nominal range", Always, {}, {{14}}},
    {12, "Device Parameter\\Measurement / Input\\Pressure measurement\\Measuring range", Always, {}, {{15}}},
    {13, "Device Parameter\\Current output\\Characteristic curve", Always, {}, {{15}, {70, "00"}}},
    {14, "Device Parameter\\Current output\\Characteristic curve\\Table", Always, {},
     {{15}, {135, "00"}, {137, "0001", Always, {.count = 64, .countedBy = ids::varNoUserPoints_Shadow}}}},
    {15, "Device Parameter\\Current output\\Alarm current", Always, {}, {{15}}},

    // Adjustment
    {16, "Device Parameter\\Matching\\Pressure measurement", Always, {}, {{80, "00"}, {129, "00"}}},

    // Diagnosis
    {17, "Device Parameter\\Diagnose\\Min- / Max-values Pressure", Always, {}, {{132, "00"}}},
    {18, "Device Parameter\\Diagnose\\Min- / Max-values Temperature", Always, {}, {{132, "01"}}},
    {19, "Device Parameter\\Diagnose\\Operation hours counter", Always, {}, {{168}}},
    {20, "Device Parameter\\Diagnose\\Maint. timer", Always, {}, {{170}}},

    // Communication, display, modules
    {21, "Device Parameter\\Communikation", Always, {}, {{0}, {7}, {146, "0000"}}},
    {22, "Device Parameter\\Display modul", Always, {}, {{171, "03"}, {156}}},
    {23, "Device Parameter\\Display modul\\Representation", WithDisplay, {}, {{156}}},
    {24, "Device Parameter\\Modul information\\Display modul", Always, {}, {{171, "03"}}},
    {25, "Device Parameter\\Modul information\\CPU modul", Always, {}, {{171, "01"}}},
    {26, "Device Parameter\\Modul information\\Sensor modul", Always, {}, {{171, "02"}}},
    {27, "Device Parameter\\Display- and userinterface", Always, {}, {{163}}},

    // Live values
    {28, "Interactive Functions\\Measuring Values\\Display", Always, Online,
     {{63, "00"}, {63, "01"}, {9, "00010203", Always, {.prepareOnly = true}}}},
    {29, "Interactive Functions\\Measuring Values\\Y t diagram", Always, Online, {{63, "00"}, {63, "01"}}},
    {30, "Interactive Functions\\Measuring Values\\Min/max pointer\\Pressure pointer", Always, Online,
     {{132, "00"}}},
    {31, "Interactive Functions\\Measuring Values\\Min/max pointer\\Sensor temperature pointer", Always,
     Online,
     {{132, "01"}}},

    // HART communication
    {32, "Interactive Functions\\HART Communication\\Address transfer", Always, Online, {{7}}},
    {33, "Interactive Functions\\HART Communication\\Request/Response Preambles", Always, Online, {{0}}},

    // Range and trim
    {34, "Interactive Functions\\Teach measuring range\\Lower range value", Always, Online,
     {{146, "0003"}, {146, "0004"}}},
    {35, "Interactive Functions\\Teach measuring range\\Upper range value", Always, Online,
     {{146, "0003"}, {146, "0004"}}},
    {36, "Interactive Functions\\Press zero trim\\Zero point", WithZeroTrim, Online,
     {{146, "0004"}, {146, "0003"}}},
    {37, "Interactive Functions\\Press zero trim\\Location", WithZeroTrim, Online,
     {{146, "0004"}, {146, "0003"}, {129, "00"}}},
    {38, "Interactive Functions\\Press zero trim\\Lower Sensor Trim", Always, Online,
     {{146, "0004"}, {146, "0003"}, {80, "00"}}},
    {39, "Interactive Functions\\Press zero trim\\Upper Sensor Trim", Always, Online,
     {{146, "0004"}, {146, "0003"}, {80, "00"}}},
    {40, "Interactive Functions\\Current trim", Always, Online},

    // Service
    {41, "Interactive Functions\\Device check / reboot", Always, Online},
    {42, "Interactive Functions\\Device status\\Current device status", Always, Online, {{48}, {161}}},
    {43, "Interactive Functions\\Device status\\Error memory", Always, Online, {{148}}},
    {44, "Interactive Functions\\Pressure Simulation", Always, Online, {{14}, {63, "00"}, {9, "00010203"}}},
    {45, "Interactive Functions\\Currrent Simulation", Always, Online},
    {46, "Interactive Functions\\Maintenance timer reset", Always, Online, {{170}}},
    {47, "Interactive Functions\\Locate device (squawk)", Always, Online},
};

// A new unit changes all that the device tells in it.
constexpr FollowUp kFollowUps[] = {
    {35, {}, {{63, "00"}}},
    {53, {0, 1}, {{3}}},
    {53, {0}, {{14}, {15}, {63, "00"}, {80, "00"}, {129, "00"}, {132, "00"}, {146, "0000"}}},
    {53, {1}, {{132, "01"}}},
};

// Parameter 221, which command 162 writes and 163 reads, sets the decimals of the parameters
// listed behind it. A pair is a first id and a count: {877, 3} means 877, 878 and 879, which
// refreshedFloats in Dq7Tables.cpp lists one by one. A new pressure value that should follow the
// setting has to be added here.
constexpr Decimals kDecimals[] = {
    {221, {204, 207, 208, 277, 278, 284, 294, 296, 297, 303, 304, {306, 5}, {312, 3}, 864, 865, {877, 3},
           ids::trim_point_value,
           {ids::drucksollwert_begin_loc, 3}}},
};
// clang-format on

}  // namespace

// A backslash in a path begins a new level of the tree, while the slash in "Info / Device" is part
// of a name. The numbers run from 2 to 47 without a gap, and other tables may refer to them, so a
// new page should not shift them. On page 14 the request 137 is repeated from "0001" on, once for
// each point that varNoUserPoints_Shadow counts and 64 times at most.
std::span<const MenuEntry> Menu() {
    return kMenu;
}

// Several rows can apply to one command. Writing a pressure unit with command 53 matches the rows
// {0, 1} and {0}, so command 3 is read again and then 14, 15 and the rest; a temperature unit
// leads to command 3 and to 132 with "01". The row of command 35 has an empty list and is bound to
// no variable. A new command that answers in one of these units needs a place here, or its values
// would stay in the old unit.
std::span<const FollowUp> FollowUps() {
    return kFollowUps;
}

// Like the two functions above, returns a view of a constant array, so the result stays valid for
// the whole process.
std::span<const Decimals> ShownDecimals() {
    return kDecimals;
}

}  // namespace dq7
