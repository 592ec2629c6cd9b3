// What the user reads where no translation is given.

#include "family/Tables.h"

namespace family {
namespace {

using tables::ResponseText;

// clang-format off
constexpr ResourceString kTexts[] = {
    // Response codes of the device
    {107, "No specific error"},
    {108, "Field device specific error"},
    {109, "Invalid selection"},
    {110, "Too few data bytes received"},
    {112, "Access restricted"},
    {113, "Set to nearest possible value"},
    {114, "Lower range value too high"},
    {115, "Lower range value too low"},
    {116, "Upper range value too high"},
    {117, "Upper range value too low"},
    {118, "Lower range value and upper range value out of limits"},
    {119, "Span too small"},
    {120, "Invalid unit"},
    {121, "Invalid span"},
    {122, "Busy"},
    {123, "Update In progress"},
    {124, "Update fail"},
    {125, "Dynamic Variables returned for Device Variables"},
    {126, "Command Response Truncated"},
    {128, "Delayed response initiated"},
    {129, "Delayed response running"},
    {130, "Delayed response dead"},
    {131, "Delayed response conflict"},
    {132, "Status bytes mismatch"},
    {930, "Invalid poll address selection"},
    {931, "Value was too high"},
    {932, "Value was too low"},
    {933, "Configuration Change Counter Mismatch"},
    {934, "Not in analog output mode"},
    {935, "Unable to squawk"},
    {936, "Applied process too high"},
    {937, "Invalid write device variable code"},
    {938, "Applied process too low"},
    {939, "In multidrop mode"},
    {940, "Invalid field device variable code"},
    {942, "Invalid mode selection"},
    {943, "Computational error, values unchanged"},
    {944, "New lower range value pushed upper range value over upper sensor limit"},
    {945, "Invalid analog output number code"},
    {946, "Device variable not allowed"},
    {953, "Device family status bit not set"},
    {954, "Incorrect loop current mode"},
    {955, "Loop current not active"},
    {956, "Trim error"},
    {957, "Invalid transfer function code"},
    {958, "Requested value OK but rate not OK"},
    {959, "Invalid range unit code"},
    {961, "warning_mapping_vol_mass_with_tableoff"},
    {6864, "The tank shape table could not be activated."},
    {6865, "The selected language is not supported."},

    // Device methods
    {814, "The unit now displays 'Device locate Active' on the display and the display..."},
    {816, "Zero point trim failed."},
    {817, "Zero point trim set well."},
    {818, "Location error trim set well."},
    {819, "Location error trim failed."},
    {833, "Warmstart..."},
    {834, "Warmstart failed!"},
    {836, "Device reset successful."},
    {837, "Factory reset..."},
    {838, "Factory reset 2..."},
    {839, "Factory reset successful."},
    {841, "Data in device and parameter table are different."},
    {926, "IDS_pressure_pointer_reset_failed"},
    {1025, "IDS_temperature_pointer_reset_failed"},

    // Pages
    {815, "The number of preambles is changed well."},
    {820, "Location error trim set well."},
    {821, "Location error trim failed."},
    {822, "Upper sensor trim set well."},
    {823, "Upper sensor trim failed."},
    {824, "Warning: Automatic control..."},
    {825, "The output current..."},
    {826, "The output current..."},
    {827, "The output current..."},
    {828, "The current output..."},
    {842, "Pressure is set to  %s %s.\n\nOK finishes the pressure simulation."},
    {843, "Currrent is set to  %.2f mA.\n\nOK finishes the current simulation."},
    {862, "Filling height is set to  %s %s.\n\nOK finishes the filling height simulation."},
    {863, "Volume is set to  %s %s.\n\nOK finishes the volume simulation."},
    {864, "Weight is set to  %s %s.\n\nOK finishes the weight simulation."},
    {6873, ""},
    {927, "Time"},
    {1018, "Height"},
    {1019, "Volume"},
    {1020, "Weight"},
    {1021, "Pressure"},
    {1022, "Stat. pressure"},
    {1023, "Temperature"},
    {1024, "ATC temperature"},

    // Headings of the documentation
    {900, "Info / Device"},
    {901, "Identification"},
    {902, "Device"},
    {903, "Measurement / Input"},
    {904, "Pressure measurement"},
    {905, "Nominal range"},
    {906, "Measuring range"},
    {909, "Table"},
    {911, "Matching"},
    {912, "Pressure measurement"},
    {913, "Diagnosis"},
    {914, "Min- / Max-values pressure"},
    {915, "Min- / Max-values temperature"},
    {916, "Operation hours counter"},
    {917, "Maint. timer"},
    {918, "Communikation"},
    {919, "Display modul"},
    {920, "Representation"},
    {921, "Modul information"},
    {922, "Display modul"},
    {923, "CPU modul"},
    {924, "Sensor modul"},
    {925, "Display- and userinterface"},
    {962, "Representation device manager"},
    {963, "Measurement / Output"},
    {999, "Units for display"},
    {1031, "transfer function"},
};

// What a response code means. Codes of 8 to 14 depend on the command.
constexpr ResponseText kResponseTexts[] = {
    {0, {}, 107},
    {2, {6}, 930}, {2, {}, 109},
    {3, {}, 931}, {4, {}, 932}, {5, {}, 110}, {6, {}, 108}, {7, {}, 111},
    {8, {1, 2, 3, 9, 33, 43, 60, 136}, 124}, {8, {48}, 123}, {8, {79}, 953}, {8, {}, 113},
    {9, {18, 38}, 933}, {9, {36, 37, 43, 52, 82, 128}, 936}, {9, {45, 46}, 954}, {9, {48}, 123},
    {9, {67, 68}, 934}, {9, {72}, 935}, {9, {}, 114},
    {10, {36, 37, 43, 52, 82, 128}, 938}, {10, {48}, 123}, {10, {79}, 937}, {10, {}, 115},
    {11, {40, 45, 46}, 955}, {11, {48}, 123}, {11, {66, 67, 68}, 939}, {11, {82}, 956},
    {11, {131, 142}, 940}, {11, {}, 116},
    {12, {6}, 942}, {12, {48}, 123}, {12, {66, 67, 68}, 120}, {12, {}, 117},
    {13, {48}, 123}, {13, {69}, 957}, {13, {82}, 943}, {13, {}, 118},
    {14, {9}, 125}, {14, {37}, 944}, {14, {48}, 132}, {14, {79}, 958}, {14, {}, 119},
    {15, {}, 945}, {16, {}, 112}, {17, {}, 940}, {18, {}, 120}, {19, {}, 946}, {28, {}, 959}, {29, {}, 121},
    {30, {}, 126}, {32, {}, 122}, {33, {}, 128}, {34, {}, 129}, {35, {}, 130}, {36, {}, 131}, {112, {}, 961},
    {113, {}, 6864}, {114, {}, 6865},
};
// clang-format on

}  // namespace

// The span refers to a constant array of static storage, so callers may keep it, and the pointers
// to its texts, for as long as the program runs. The numbers aren't in ascending order: 961 is
// followed by 6864 and then, in the next group, by 814, so a lookup has to go through the rows and
// can't halve the range. Equal wording doesn't mean equal number: 819 and 821 read the same but
// are separate entries. Some rows are printf formats whose arguments must fit: 842 takes two
// strings, 843 one floating-point number. Entry 6873 is present but empty.
std::span<const ResourceString> Texts() {
    return kTexts;
}

// Each row gives a response code, the commands it holds for, and the number of the text. An empty
// command list is the general meaning and stands last among the rows of its code, so a search that
// takes the first fitting row finds the special meaning first. Code 8 after command 79 gives 953,
// after command 48 it gives 123, and after command 35 it falls through to 113. Within a code no
// command occurs twice. Don't mix the columns: code 16 leads to text 112, while code 112 leads to
// text 961.
std::span<const ResponseText> ResponseTexts() {
    return kResponseTexts;
}

}  // namespace family
