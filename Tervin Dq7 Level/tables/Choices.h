#pragma once

// Enumerations that only these transmitters have.

#include "family/Choices.h"

namespace level {

using tables::Choices;

// clang-format off
inline constexpr Choices DeviceTypes = {{32747, "TERVIN Dq7 LEVEL"}, {32748, "TERVIN Dq7 PRESSURE"}};
inline constexpr Choices DisplayLanguages = {
    {0, "German"}, {1, "English"}, {2, "Chinese"}, {3, "Polish"}, {4, "Turkish"}, {5, "Spanish"},
    {6, "French"}};
inline constexpr Choices PressureUnits = {
    {8, "mbar"}, {7, "bar"}, {11, "Pa"}, {174, "hPa"}, {12, "kPa"}, {237, "MPa"}, {9, "g/cm2"},
    {10, "kg/cm2"}, {6, "psi"}, {14, "atm"}, {4, "mmH2O"}, {240, "mH2O"}, {1, "inH2O"}, {3, "fH2O"},
    {13, "Torr"}, {5, "mmHg"}, {2, "inHg"}};
inline constexpr Choices DisplayLayouts = {
    {0, "Five values"}, {1, "Four values"}, {2, "Three values"}, {3, "Two values"}, {4, "Big display"},
    {5, "Level 4 values"}, {6, "Level 2 values"}};
inline constexpr Choices MainDisplayValues = {
    {10, "Fill height"}, {9, "Volume"}, {8, "Weight"}, {1, "Pressure"}, {2, "Current in %"},
    {3, "Current in mA"}};
inline constexpr Choices SensorTypes = {
    {0, "absolute pressure"}, {1, "relative pressure"}, {2, "differetial pressure"}, {3, "Level"},
    {4, "differetial pressure with Mr5 cell"}};
inline constexpr Choices TransferFunctions = {{0, "linear"}, {4, "table function"}};
inline constexpr Choices RangeQuantities = {{0, "Pressure"}, {2, "Height"}, {3, "Volume"}, {4, "Weight"}};
inline constexpr Choices PointCounts = {
    {0, "0"}, {2, "2"}, {3, "3"}, {4, "4"}, {5, "5"}, {6, "6"}, {7, "7"}, {8, "8"}, {9, "9"}, {10, "10"},
    {11, "11"}, {12, "12"}, {13, "13"}, {14, "14"}, {15, "15"}, {16, "16"}, {17, "17"}, {18, "18"},
    {19, "19"}, {20, "20"}, {21, "21"}, {22, "22"}, {23, "23"}, {24, "24"}, {25, "25"}, {26, "26"},
    {27, "27"}, {28, "28"}, {29, "29"}, {30, "30"}, {31, "31"}, {32, "32"}, {33, "33"}, {34, "34"},
    {35, "35"}, {36, "36"}, {37, "37"}, {38, "38"}, {39, "39"}, {40, "40"}, {41, "41"}, {42, "42"},
    {43, "43"}, {44, "44"}, {45, "45"}, {46, "46"}, {47, "47"}, {48, "48"}, {49, "49"}, {50, "50"},
    {51, "51"}, {52, "52"}, {53, "53"}, {54, "54"}, {55, "55"}, {56, "56"}, {57, "57"}, {58, "58"},
    {59, "59"}, {60, "60"}, {61, "61"}, {62, "62"}, {63, "63"}, {64, "64"}};
inline constexpr Choices ExtendedDeviceStatus = {
    {1, "Maintenance required"}, {2, "Pressure / temperature limits exceeded"}, {8, "Failure / error"},
    {16, "Out of specification"}, {32, "Function control"}};
inline constexpr Choices InitialisationStatus = {{4, "Software error"}, {8, "Output circuit failure"}};
inline constexpr Choices StoredInitialisationStatus = {{8, "Output circuit failure"}, {4, "Software error"}};
inline constexpr Choices ConverterStatus = {
    {128, "AD converter defective"}, {64, "AD converter timeout"}, {32, "Unexpected coldstart"},
    {16, "Modulrestart by watchdog (sensor module)"}, {8, "Unexpected reset"},
    {4, "Sensortemperature defective"}, {2, "Measuring bridge defective"}};
inline constexpr Choices ConnectionStatus = {
    {1, "fld_dev_stat3_1"}, {2, "fld_dev_stat3_2"}, {4, "fld_dev_stat3_3"}, {8, "fld_dev_stat3_4"},
    {16, "fld_dev_stat3_5"}, {32, "fld_dev_stat3_6"}, {64, "fld_dev_stat3_7"}, {128, "fld_dev_stat3_8"}};
inline constexpr Choices StoredConditionStatus = {
    {1, "Maintenance required"}, {2, "Pressure / temperature limits exceeded"}, {8, "Failure / error"},
    {16, "Out of specifikation"}, {32, "Function control"}};
inline constexpr Choices StoredConverterStatus = {
    {128, "AD converter defective"}, {64, "AD converter timeout"}, {32, "Unexpected coldstart"},
    {16, "Modul reset by watchdog (sensor module)"}, {8, "Unexpected reset"},
    {4, "Temperature sensor defective"}, {2, "Measuring bridge defective"}};
inline constexpr Choices UnitCodes = {
    {32, "degC"}, {33, "degF"}, {34, "degR"}, {35, "Kelvin"}, {1, "InH2O"}, {2, "InHg"}, {3, "FtH2O"},
    {4, "mmH2O"}, {5, "mmHg"}, {6, "psi"}, {7, "bar"}, {8, "mbar"}, {9, "g_SqCm"}, {10, "kg_SqCm"},
    {11, "PA"}, {12, "kPA"}, {13, "torr"}, {14, "ATM"}, {237, "mega_pascals"}, {15, "CuFt_min"},
    {16, "gal_min"}, {17, "l_min"}, {18, "ImpGal_min"}, {19, "CuMtr_hr"}, {22, "gal_s"},
    {23, "MillionGal_day"}, {24, "l_s"}, {25, "MilL_day"}, {26, "CuFt_s"}, {27, "CuFt_day"}, {28, "CuMtr_s"},
    {29, "CuMtr_day"}, {30, "ImpGal_hr"}, {31, "ImpGal_day"}, {121, "normal_cubic_meter_per_hour"},
    {122, "normal_liter_per_hour"}, {123, "standard_cubic_feet_per_minute"}, {130, "CuFt_hr"},
    {131, "CuMtr_min"}, {132, "bbl_s"}, {133, "bbl_min"}, {134, "bbl_hr"}, {135, "bbl_day"}, {136, "gal_hr"},
    {137, "ImpGal_s"}, {138, "l_hr"}, {235, "gallons_per_day"}, {20, "ft_s"}, {21, "mtr_s"}, {114, "in_s"},
    {115, "in_min"}, {116, "ft_min"}, {120, "mtr_hr"}, {40, "gal"}, {41, "liter"}, {42, "ImpGal"},
    {43, "CuMtr"}, {46, "bbl"}, {110, "bush"}, {111, "CuYd"}, {112, "CuFt"}, {113, "CuIn"}, {124, "bbl_liq"},
    {166, "normal_cubic_meter"}, {167, "normal_liter"}, {168, "standard_cubic_feet"}, {236, "hecto_liter"},
    {44, "ft"}, {45, "meter"}, {47, "in"}, {48, "cm"}, {49, "mm"}, {50, "min"}, {51, "sec"}, {52, "hr"},
    {53, "day"}, {60, "gram"}, {61, "kg"}, {62, "MetTon"}, {63, "lb"}, {64, "ShTon"}, {65, "LTon"},
    {125, "ounce"}, {70, "g_s"}, {71, "g_min"}, {72, "g_hr"}, {73, "kg_s"}, {74, "kg_min"}, {75, "kg_hr"},
    {76, "kg_day"}, {77, "MetTon_min"}, {78, "MetTon_hr"}, {79, "MetTon_day"}, {80, "lb_s"}, {81, "lb_min"},
    {82, "lb_hr"}, {83, "lb_day"}, {84, "ShTon_min"}, {85, "ShTon_hr"}, {86, "ShTon_day"}, {87, "LTon_hr"},
    {88, "LTon_day"}, {90, "SGU"}, {91, "g_CuCm"}, {92, "kg_CuMtr"}, {93, "lb_gal"}, {94, "lb_CuFt"},
    {95, "g_ml"}, {96, "kg_l"}, {97, "g_l"}, {98, "lb_CuIn"}, {99, "ShTon_CuYd"}, {100, "degTwad"},
    {102, "degBaum_hv"}, {103, "degBaum_lt"}, {104, "degAPI"}, {146, "ug_l"}, {147, "ug_m3"},
    {54, "centi_stokes"}, {55, "cpoise"}, {36, "mV"}, {58, "v"}, {39, "mA"}, {37, "Ohm"}, {163, "kOhm"},
    {69, "newton_meter"}, {89, "deka_therm"}, {126, "foot_pound_force"}, {128, "kilo_watt_hour"},
    {162, "mega_calorie"}, {164, "mega_joule"}, {165, "british_thermal_unit"}, {127, "kilo_watt"},
    {129, "horsepower"}, {140, "mega_calorie_per_hour"}, {141, "mega_joule_per_hour"},
    {142, "british_thermal_unit_per_hour"}, {117, "deg_s"}, {118, "rev_s"}, {119, "rpm"}, {38, "Hz"},
    {56, "uMho"}, {57, "Percent"}, {59, "pH"}, {66, "mSiemen_cm"}, {67, "uSiemen_cm"}, {68, "newton"},
    {101, "degBrix"}, {105, "Percent_sol_wt"}, {106, "Percent_sol_vol"}, {107, "degBall"}, {108, "proof_vol"},
    {109, "proof_mass"}, {139, "parts_per_million"}, {143, "degrees"}, {144, "radian"},
    {148, "percent_consistency"}, {149, "volume_percent"}, {150, "percent_StmQual"}, {151, "Ftin16"},
    {152, "CuFt_lb"}, {153, "pico_farads"}, {154, "ml_l"}, {155, "ul_l"}, {160, "Percent_plato"},
    {161, "percent_lel"}, {169, "ppb"}, {250, "not_used"}, {251, "none"}, {252, "unknown"}, {253, "special"}};
inline constexpr Choices PressureUnitCodes = {
    {1, "InH2O"}, {2, "InHg"}, {3, "FtH2O"}, {4, "mmH2O"}, {5, "mmHg"}, {6, "psi"}, {7, "bar"}, {8, "mbar"},
    {9, "g_SqCm"}, {10, "kg_SqCm"}, {11, "PA"}, {12, "kPA"}, {13, "torr"}, {14, "ATM"},
    {170, "cm_H20_4_degrees_C"}, {172, "cm_Hg_0_degrees_C"}, {173, "lb_SqFt"}, {174, "hPa"},
    {175, "lb_SqIn_abs"}, {176, "kg_Sqm"}, {177, "ft_H20_4_degrees_C"}, {178, "ft_H2O_60_degrees_F"},
    {179, "m_Hg_0_degrees_C"}, {237, "mega_pascals"}};
inline constexpr Choices TriggerUnitCodes = {
    {1, "InH2O"}, {2, "InHg"}, {3, "FtH2O"}, {4, "mmH2O"}, {5, "mmHg"}, {6, "psi"}, {7, "bar"}, {8, "mbar"},
    {9, "g_SqCm"}, {10, "kg_SqCm"}, {11, "PA"}, {12, "kPA"}, {13, "torr"}, {14, "ATM"}, {15, "CuFt_min"},
    {16, "gal_min"}, {17, "l_min"}, {18, "ImpGal_min"}, {19, "CuMtr_hr"}, {20, "ft_s"}, {21, "mtr_s"},
    {22, "gal_s"}, {23, "MillionGal_day"}, {24, "l_s"}, {25, "MilL_day"}, {26, "CuFt_s"}, {27, "CuFt_day"},
    {28, "CuMtr_s"}, {29, "CuMtr_day"}, {30, "ImpGal_hr"}, {31, "ImpGal_day"}, {32, "degC"}, {33, "degF"},
    {34, "degR"}, {35, "Kelvin"}, {36, "mV"}, {37, "Ohm"}, {38, "Hz"}, {39, "mA"}, {40, "gal"}, {41, "liter"},
    {42, "ImpGal"}, {43, "CuMtr"}, {44, "ft"}, {45, "meter"}, {46, "bbl"}, {47, "in"}, {48, "cm"}, {49, "mm"},
    {50, "min"}, {51, "sec"}, {52, "hr"}, {53, "day"}, {54, "centi_stokes"}, {55, "cpoise"}, {56, "uMho"},
    {57, "Percent"}, {58, "v"}, {59, "pH"}, {60, "gram"}, {61, "kg"}, {62, "MetTon"}, {63, "lb"},
    {64, "ShTon"}, {65, "LTon"}, {66, "mSiemen_cm"}, {67, "uSiemen_cm"}, {68, "newton"}, {69, "newton_meter"},
    {70, "g_s"}, {71, "g_min"}, {72, "g_hr"}, {73, "kg_s"}, {74, "kg_min"}, {75, "kg_hr"}, {76, "kg_day"},
    {77, "MetTon_min"}, {78, "MetTon_hr"}, {79, "MetTon_day"}, {80, "lb_s"}, {81, "lb_min"}, {82, "lb_hr"},
    {83, "lb_day"}, {84, "ShTon_min"}, {85, "ShTon_hr"}, {86, "ShTon_day"}, {87, "LTon_hr"}, {88, "LTon_day"},
    {89, "deka_therm"}, {90, "SGU"}, {91, "g_CuCm"}, {92, "kg_CuMtr"}, {93, "lb_gal"}, {94, "lb_CuFt"},
    {95, "g_ml"}, {96, "kg_l"}, {97, "g_l"}, {98, "lb_CuIn"}, {99, "ShTon_CuYd"}, {100, "degTwad"},
    {101, "degBrix"}, {102, "degBaum_hv"}, {103, "degBaum_lt"}, {104, "degAPI"}, {105, "Percent_sol_wt"},
    {106, "Percent_sol_vol"}, {107, "degBall"}, {108, "proof_vol"}, {109, "proof_mass"}, {110, "bush"},
    {111, "CuYd"}, {112, "CuFt"}, {113, "CuIn"}, {114, "in_s"}, {115, "in_min"}, {116, "ft_min"},
    {117, "deg_s"}, {118, "rev_s"}, {119, "rpm"}, {120, "mtr_hr"}, {121, "normal_cubic_meter_per_hour"},
    {122, "normal_liter_per_hour"}, {123, "standard_cubic_feet_per_minute"}, {124, "bbl_liq"},
    {130, "CuFt_hr"}, {131, "CuMtr_min"}, {132, "bbl_s"}, {133, "bbl_min"}, {134, "bbl_hr"}, {135, "bbl_day"},
    {136, "gal_hr"}, {137, "ImpGal_s"}, {138, "l_hr"}, {139, "parts_per_million"},
    {140, "mega_calorie_per_hour"}, {141, "mega_joule_per_hour"}, {142, "british_thermal_unit_per_hour"},
    {143, "degrees"}, {144, "radian"}, {146, "ug_l"}, {147, "ug_m3"}, {148, "percent_consistency"},
    {149, "volume_percent"}, {150, "percent_StmQual"}, {151, "Ftin16"}, {152, "CuFt_lb"},
    {153, "pico_farads"}, {154, "ml_l"}, {155, "ul_l"}, {160, "Percent_plato"}, {161, "percent_lel"},
    {162, "mega_calorie"}, {163, "kOhm"}, {164, "mega_joule"}, {165, "british_thermal_unit"},
    {166, "normal_cubic_meter"}, {167, "normal_liter"}, {168, "standard_cubic_feet"}, {169, "ppb"},
    {235, "gallons_per_day"}, {236, "hecto_liter"}, {237, "mega_pascals"}, {250, "not_used"}, {251, "none"},
    {252, "unknown"}, {253, "special"}};

// The same choices on the pressure transmitter
inline constexpr Choices PressureRangeQuantities = {{0, "Pressure"}};
inline constexpr Choices PressurePointCounts = {
    {2, "2"}, {3, "3"}, {4, "4"}, {5, "5"}, {6, "6"}, {7, "7"}, {8, "8"}, {9, "9"}, {10, "10"}, {11, "11"},
    {12, "12"}, {13, "13"}, {14, "14"}, {15, "15"}, {16, "16"}, {17, "17"}, {18, "18"}, {19, "19"},
    {20, "20"}, {21, "21"}, {22, "22"}, {23, "23"}, {24, "24"}, {25, "25"}, {26, "26"}, {27, "27"},
    {28, "28"}, {29, "29"}, {30, "30"}, {31, "31"}, {32, "32"}, {33, "33"}, {34, "34"}, {35, "35"},
    {36, "36"}, {37, "37"}, {38, "38"}, {39, "39"}, {40, "40"}, {41, "41"}, {42, "42"}, {43, "43"},
    {44, "44"}, {45, "45"}, {46, "46"}, {47, "47"}, {48, "48"}, {49, "49"}, {50, "50"}, {51, "51"},
    {52, "52"}, {53, "53"}, {54, "54"}, {55, "55"}, {56, "56"}, {57, "57"}, {58, "58"}, {59, "59"},
    {60, "60"}, {61, "61"}, {62, "62"}, {63, "63"}, {64, "64"}};
// clang-format on

}  // namespace level
