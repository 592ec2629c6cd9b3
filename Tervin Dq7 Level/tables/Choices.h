/*
 * Pairs the numbers that the device uses with the texts a user sees. The numbers are the contract
 * with the device and with the rest of the library: DisplayLayout removes some choices by number
 * and the command table uses the same quantities. Texts can change without touching that logic,
 * numbers cannot.
 */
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
// The order is not that of the codes: mbar, the first entry, has 8 while inH2O has 1. Look a unit
// up by its code, not by its position.
inline constexpr Choices PressureUnits = {
    {8, "mbar"}, {7, "bar"}, {11, "Pa"}, {174, "hPa"}, {12, "kPa"}, {237, "MPa"}, {9, "g/cm2"},
    {10, "kg/cm2"}, {6, "psi"}, {14, "atm"}, {4, "mmH2O"}, {240, "mH2O"}, {1, "inH2O"}, {3, "fH2O"},
    {13, "Torr"}, {5, "mmHg"}, {2, "inHg"}};
// DisplayLayout names 5 and 6 by number and drops them on devices without level.
inline constexpr Choices DisplayLayouts = {
    {0, "Five values"}, {1, "Four values"}, {2, "Three values"}, {3, "Two values"}, {4, "Big display"},
    {5, "Level 4 values"}, {6, "Level 2 values"}};
// The codes 8, 9 and 10 are dropped in the same way; 4 to 7 have no entry.
inline constexpr Choices MainDisplayValues = {
    {10, "Fill height"}, {9, "Volume"}, {8, "Weight"}, {1, "Pressure"}, {2, "Current in %"},
    {3, "Current in mA"}};
inline constexpr Choices SensorTypes = {
    {0, "absolute pressure"}, {1, "relative pressure"}, {2, "differetial pressure"}, {3, "Level"},
    {4, "differetial pressure with Mr5 cell"}};
inline constexpr Choices TransferFunctions = {{0, "linear"}, {4, "table function"}};
// The codes equal the device variables of the command table: 0 pressure, 2 height, 3 volume, 4
// weight. Temperature, 1, is left out, as commands 175 and 176 have no range for it.
inline constexpr Choices RangeQuantities = {{0, "Pressure"}, {2, "Height"}, {3, "Volume"}, {4, "Weight"}};
// Either no points or 2 to 64. One is missing because a single point does not make a line, and 64
// is the length of the point arrays in the command table.
inline constexpr Choices PointCounts = {
    {0, "0"}, {2, "2"}, {3, "3"}, {4, "4"}, {5, "5"}, {6, "6"}, {7, "7"}, {8, "8"}, {9, "9"}, {10, "10"},
    {11, "11"}, {12, "12"}, {13, "13"}, {14, "14"}, {15, "15"}, {16, "16"}, {17, "17"}, {18, "18"},
    {19, "19"}, {20, "20"}, {21, "21"}, {22, "22"}, {23, "23"}, {24, "24"}, {25, "25"}, {26, "26"},
    {27, "27"}, {28, "28"}, {29, "29"}, {30, "30"}, {31, "31"}, {32, "32"}, {33, "33"}, {34, "34"},
    {35, "35"}, {36, "36"}, {37, "37"}, {38, "38"}, {39, "39"}, {40, "40"}, {41, "41"}, {42, "42"},
    {43, "43"}, {44, "44"}, {45, "45"}, {46, "46"}, {47, "47"}, {48, "48"}, {49, "49"}, {50, "50"},
    {51, "51"}, {52, "52"}, {53, "53"}, {54, "54"}, {55, "55"}, {56, "56"}, {57, "57"}, {58, "58"},
    {59, "59"}, {60, "60"}, {61, "61"}, {62, "62"}, {63, "63"}, {64, "64"}};
// Each code is one bit, so several can be set together: 9 is 8 + 1, a failure and required
// maintenance. Bit 4 has no text.
inline constexpr Choices ExtendedDeviceStatus = {
    {1, "Maintenance required"}, {2, "Pressure / temperature limits exceeded"}, {8, "Failure / error"},
    {16, "Out of specification"}, {32, "Function control"}};
inline constexpr Choices InitialisationStatus = {{4, "Software error"}, {8, "Output circuit failure"}};
// The same two bits as in InitialisationStatus, listed the other way round.
inline constexpr Choices StoredInitialisationStatus = {{8, "Output circuit failure"}, {4, "Software error"}};
// One bit per code, from 128 down to 2; for example 130 is 128 + 2, a defective converter and a
// defective bridge. Bit 1 has no text.
inline constexpr Choices ConverterStatus = {
    {128, "AD converter defective"}, {64, "AD converter timeout"}, {32, "Unexpected coldstart"},
    {16, "Modulrestart by watchdog (sensor module)"}, {8, "Unexpected reset"},
    {4, "Sensortemperature defective"}, {2, "Measuring bridge defective"}};
// Has the codes of ExtendedDeviceStatus, but the text of 16 is spelt differently, so merging the
// two would change what is shown.
inline constexpr Choices StoredConditionStatus = {
    {1, "Maintenance required"}, {2, "Pressure / temperature limits exceeded"}, {8, "Failure / error"},
    {16, "Out of specifikation"}, {32, "Function control"}};
// The texts of 16 and 4 differ from those in ConverterStatus, so this is a table of its own
// although the codes agree.
inline constexpr Choices StoredConverterStatus = {
    {128, "AD converter defective"}, {64, "AD converter timeout"}, {32, "Unexpected coldstart"},
    {16, "Modul reset by watchdog (sensor module)"}, {8, "Unexpected reset"},
    {4, "Temperature sensor defective"}, {2, "Measuring bridge defective"}};

// The same choices on the pressure transmitter
inline constexpr Choices PressureRangeQuantities = {{0, "Pressure"}};
// clang-format on

}  // namespace level
