/*
 * Pairs the codes that the device uses with the texts shown for them. Some lists are plain
 * enumerations, in which one code applies at a time; the status lists name single bits, several of
 * which can be set together. Lists beginning with Dv7 replace their namesakes on the temperature
 * transmitter, mostly by leaving out what it doesn't have. The code identifies an entry, not its
 * position, so entries need not be sorted or without gaps.
 */
#pragma once

// Enumerations that only these transmitters have.

#include "family/Choices.h"

namespace dn7 {

using tables::Choices;

// clang-format off
inline constexpr Choices DisplayLanguages = {{0, "German"}, {1, "English"}, {2, "Chinese"}};
// The codes fit into one byte, as the commands send a unit: MPa, 237, goes out as ED.
inline constexpr Choices PressureUnits = {
    {8, "mbar"}, {7, "bar"}, {11, "Pa"}, {174, "hPa"}, {12, "kPa"}, {237, "MPa"}, {9, "g/cm2"},
    {10, "kg/cm2"}, {6, "psi"}, {14, "atm"}, {4, "mmH2O"}, {240, "mH2O"}, {1, "inH2O"}, {3, "ftH2O"},
    {13, "Torr"}, {5, "mmHg"}, {2, "inHg"}};
// The code isn't the number of values: 1 stands for four of them and 3 for two.
inline constexpr Choices DisplayLayouts = {
    {1, "Four values"}, {2, "Three values"}, {3, "Two values"}, {4, "Big display"}};
// The codes 1 to 3 mean the same here as in DisplayLines.
inline constexpr Choices MainDisplayValues = {{1, "Pressure"}, {2, "Current in %"}, {3, "Current in mA"}};
inline constexpr Choices DisplayLines = {
    {1, "Pressure"}, {2, "Current in %"}, {3, "Current in mA"}, {4, "Sensor Temperature"}, {5, "Device ID"},
    {17, "Bargraph"}, {6, "HART-TAG"}, {7, "HART-Descriptor"}, {0, "<empty>"}};
inline constexpr Choices SensorTypes = {
    {0, "absolute pressure"}, {1, "relative pressure"}, {2, "differetial pressure"}};
// Ends at 32, the length of the parameter runs from 348 and 412 that commands 137 and 138 carry
// point by point. A higher count would need longer runs there too.
inline constexpr Choices PointCounts = {
    {2, "2"}, {3, "3"}, {4, "4"}, {5, "5"}, {6, "6"}, {7, "7"}, {8, "8"}, {9, "9"}, {10, "10"}, {11, "11"},
    {12, "12"}, {13, "13"}, {14, "14"}, {15, "15"}, {16, "16"}, {17, "17"}, {18, "18"}, {19, "19"},
    {20, "20"}, {21, "21"}, {22, "22"}, {23, "23"}, {24, "24"}, {25, "25"}, {26, "26"}, {27, "27"},
    {28, "28"}, {29, "29"}, {30, "30"}, {31, "31"}, {32, "32"}};
// A named array, because a string literal can't be a template argument. The spelling is that of
// code 13 in PressureUnits.
inline constexpr char kTorr[] = "Torr";
inline constexpr Choices UnitCodes = tables::UnitCodesWith<kTorr>;
inline constexpr Choices PressureUnitCodes = tables::PressureUnitCodesWith<kTorr>;
// These codes don't fit into one byte, unlike those of the other lists.
inline constexpr Choices DeviceTypes = {{32746, "TERVIN Dn7"}, {32745, "Dv7"}};
// Each code is one bit: a status of 10 means 2 and 8, so both limits exceeded and failure.
inline constexpr Choices ExtendedDeviceStatus = {
    {2, "Pressure / temperature limits exceeded"}, {8, "Failure / error"}, {16, "Out of specification"},
    {32, "Function control"}};
inline constexpr Choices TriggerUnitCodes = tables::TriggerUnitCodesWith<kTorr>;
// Bits from two bytes of the device: MergedStatus keeps 2, 4 and 8 from one and adds 32 and 64
// from the other.
inline constexpr Choices InitialisationStatus = {
    {2, "Geräteinitialisierung fehlgeschlagen"}, {4, "Software error"}, {8, "Output circuit failure"},
    {64, "Klemmenmodul defekt"}, {32, "Verbindung zum Sensor unterbrochen"}};
inline constexpr Choices ConverterStatus = {
    {128, "AD converter defective"}, {64, "AD converter timeout"}, {4, "Sensortemperature defective"},
    {2, "Measuring bridge defective"}};
// Just the two bits that MergedStatus takes from the second byte.
inline constexpr Choices ConnectionStatus = {
    {64, "Klemmenmodul defekt"}, {32, "Verbindung zum Sensor unterbrochen"}};
inline constexpr Choices TransferFunctions = {{0, "linear"}, {240, "inverse"}, {4, "table function"}};
inline constexpr Choices StoredConditionStatus = {
    {2, "Pressure / temperature limits exceeded"}, {8, "Failure / error"}, {16, "Out of specifikation"},
    {32, "Function control"}};
// The same bits as ConverterStatus, with another text for 4.
inline constexpr Choices StoredConverterStatus = {
    {128, "AD converter defective"}, {64, "AD converter timeout"}, {4, "Temperature sensor defective"},
    {2, "Measuring bridge defective"}};
inline constexpr Choices RangeQuantities = {{0, "Pressure"}};

// The same choices on a temperature transmitter
inline constexpr Choices Dv7SensorTypes = {{10, "PT100 (385)"}};
// Code 4, the table function, isn't offered on a Dv7.
inline constexpr Choices Dv7TransferFunctions = {{0, "linear"}, {240, "inverse"}};
// Code 16 takes the place that 1, the pressure, has on the Dn7.
inline constexpr Choices Dv7MainDisplayValues = {
    {16, "Temperature"}, {2, "Current in %"}, {3, "Current in mA"}};
// Temperature has the code 16 here; 1 and 4, pressure and sensor temperature, are left out.
inline constexpr Choices Dv7DisplayLines = {
    {16, "Temperature"}, {2, "Current in %"}, {3, "Current in mA"}, {5, "Device ID"}, {17, "Bargraph"},
    {6, "HART-TAG"}, {7, "HART-Descriptor"}, {0, "<empty>"}};
// Without bit 4, the sensor temperature, which ConverterStatus has.
inline constexpr Choices Dv7ConverterStatus = {
    {128, "AD converter defective"}, {64, "AD converter timeout"}, {2, "Measuring bridge defective"}};
// clang-format on

}  // namespace dn7
