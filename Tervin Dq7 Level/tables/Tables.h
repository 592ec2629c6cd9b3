#pragma once

// What the table files of this folder share. Everybody else includes LevelTables.h.

#include "toolkit/include/DeviceTables.h"

namespace level {

inline constexpr tables::When Level{tables::FirstVariant};
inline constexpr tables::When Pressure{tables::SecondVariant};
// With a data set that is not configured yet
inline constexpr tables::When NotPressure{tables::FirstVariant | tables::UnknownVariant};
inline constexpr tables::When NotLevel{tables::SecondVariant | tables::UnknownVariant};

inline constexpr LONG kPoints = 64;  // of the table

inline constexpr tables::When WithDisplay{tables::AnyVariant, {{211, {0}, false}}};

// After a write of the transfer function: tells the user what the device finds wrong with its table, and
// reads the table back.
HRESULT ReadTable(IqoFdtParameterHandler4* dtm);

std::span<const tables::Parameter> Parameters();
std::span<const tables::Relation> Relations();
std::span<const tables::SideEffect> SideEffects();
std::span<const tables::Command> Commands();

std::span<const tables::Request> Upload();
std::span<const tables::Request> Download();
std::span<const tables::Refresh> Refreshes();

std::span<const tables::MenuEntry> Menu();
std::span<const tables::FollowUp> FollowUps();
std::span<const tables::Decimals> ShownDecimals();
std::span<const tables::Rule> AvailableParameters();
std::span<const tables::Rule> NamedParameters();
std::span<const tables::Rule> EditableParameters();

std::span<const tables::Variant> Variants();
std::span<const tables::Method> Methods();

std::span<const ResourceString> Texts();
std::span<const ResourceData> Documents();

}  // namespace level
