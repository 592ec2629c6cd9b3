/*
 * Pairs the codes that the device sends with the texts shown for them. The codes are fixed by the
 * device, so a text may be reworded but a number may not. Several lists are in an order for
 * reading rather than by number, so a code is no index into its list. In the status lists each
 * code is a single bit.
 */
#pragma once

// Enumerations of this transmitter. Values are what the device sends, texts what the user reads.

#include "family/Choices.h"

namespace dq7 {

using namespace tables;

// clang-format off
inline constexpr Choices DisplayLanguages = {{0, "Germany"}, {1, "English"}};
// Has the same 17 codes in the same order as PressureUnits; only the texts differ, as the water
// and mercury columns name their reference temperature here.
inline constexpr Choices DisplayPressureUnits = {
    {8, "mbar"}, {7, "bar"}, {11, "Pa"}, {174, "hPa"}, {12, "kPa"}, {237, "MPa"}, {9, "g/cm²"},
    {10, "kg/cm²"}, {6, "psi"}, {14, "atm"}, {4, "mmH2O (20°C)"}, {240, "mH2O (20°C)"}, {1, "inH2O (20°C)"},
    {3, "ftH20 (68°F)"}, {13, "Torr"}, {5, "mmHg (0°C)"}, {2, "inHg (0°C)"}};
// The code is the number of places after the point, so 2 gives XXX.XX; 255 stands apart and leaves
// the choice open.
inline constexpr Choices DisplayDecimals = {
    {255, "Auto"}, {0, "XXXXX"}, {1, "XXXX.X"}, {2, "XXX.XX"}, {3, "XX.XXX"}, {4, "X.XXXX"}};
inline constexpr Choices DecimalCounts = {
    {0, "0"}, {1, "1"}, {2, "2"}, {3, "3"}, {4, "4"}, {5, "5"}, {6, "6"}, {7, "7"}};
// The codes run against the count: 0 has four further values, 3 has one. Code 4 is a layout of its
// own.
inline constexpr Choices DisplayLayouts = {
    {0, "Main value+4"}, {1, "Main value+3"}, {2, "Main value+2"}, {3, "Main value+1"}, {4, "Two values"}};
inline constexpr Choices MainDisplayValues = {
    {1, "Pressure"}, {2, "Pressure in %"}, {3, "Pressure in mA"}, {4, "Temperature"}};
// Codes 1 to 4 mean the same as in MainDisplayValues. The empty choice and codes 5 to 7 exist only
// here, so the main value cannot be left blank.
inline constexpr Choices DisplayValues = {
    {0, "<empty>"}, {1, "Pressure"}, {2, "Pressure in %"}, {3, "Pressure in mA"}, {4, "Temperature"},
    {5, "Device ID"}, {6, "HART-TAG"}, {7, "HART-Descriptor"}};
// The menu tests these codes in WithZeroTrim, which leaves out 0, the absolute sensor.
inline constexpr Choices SensorTypes = {
    {0, "absolute pressure"}, {1, "relative pressure"}, {2, "differetial pressure"}, {3, "Level"}};
inline constexpr Choices PressureUnits = {
    {8, "mbar"}, {7, "bar"}, {11, "Pa"}, {174, "hPa"}, {12, "kPa"}, {237, "MPa"}, {9, "g/cm²"},
    {10, "kg/cm²"}, {6, "psi"}, {14, "atm"}, {4, "mmH2O"}, {240, "mH2O"}, {1, "inH2O"}, {3, "ftH20"},
    {13, "Torr"}, {5, "mmHg"}, {2, "inHg"}};
inline constexpr Choices PressureClass = {{65, "pressure_classification"}};
inline constexpr Choices TemperatureClass = {{0, "device_variable_not_classified"}};
inline constexpr Choices Manufacturers = {{127, "Kemra"}};
// 32748 is 127 * 256 + 236: the code in Manufacturers as the high byte, and the 236 of the device
// type in Documents.cpp as the low one.
inline constexpr Choices DeviceTypes = {{32748, "Tervin Dq7"}};
inline constexpr Choices OutputStatus = {{8, "Output level broken"}, {2, "Software error"}};
// More than one bit can be set at a time: 34 is 32 + 2, an unexpected coldstart together with a
// defect of the measuring bridge. Bit 1 has no text.
inline constexpr Choices SensorStatus = {
    {128, "AD-converter defect"}, {64, "AD-converter timeout"}, {32, "Unexpected coldstart"},
    {16, "Modulrestart by watchdog (Sensor module)"}, {8, "Unexpected reset"},
    {4, "Sensortemperature defect"}, {2, "Measuring bridge defect"}};
inline constexpr Choices FieldStatus2 = {
    {1, "fld_dev_stat2_1"}, {2, "fld_dev_stat2_2"}, {4, "fld_dev_stat2_3"}, {8, "fld_dev_stat2_4"},
    {16, "fld_dev_stat2_5"}, {32, "fld_dev_stat2_6"}, {64, "fld_dev_stat2_7"}, {128, "fld_dev_stat2_8"}};
inline constexpr Choices TransferFunctions = {
    {0, "linear"}, {240, "inverse"}, {1, "square root"}, {4, "table function"}};
// All eight bits have a text. The lowest is no defect by itself: it tells that the value is
// simulated or substituted.
inline constexpr Choices ElectronicsState = {
    {128, "Writeprotection is active"}, {64, "Electronics defect"},
    {32, "Electronic temperature too high or too low"}, {16, "Low voltage"},
    {8, "Device restart by watchdog (CPU module)"}, {4, "RAM memory fail"}, {2, "Program memory fail"},
    {1, "Simulation or substitute value"}};
// clang-format on

}  // namespace dq7
