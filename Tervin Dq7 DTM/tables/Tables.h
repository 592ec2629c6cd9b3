/*
 * Declares one accessor for each constant table of the device, so that table files can keep their
 * arrays private and hand out only read-only views. A span does not own its rows; the tables
 * behind it must therefore have static storage.
 */
#pragma once

// What the table files of this folder share. Everybody else includes Dq7Tables.h.

#include "toolkit/include/DeviceTables.h"

namespace dq7 {

std::span<const tables::Parameter> Parameters();
// Same row type as Parameters(), with numbers that do not overlap with that table's.
std::span<const tables::Parameter> TransactionGroups();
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
std::span<const tables::Rule> EditableParameters();

std::span<const tables::Variant> Variants();
std::span<const tables::Method> Methods();

std::span<const ResourceString> Texts();
std::span<const ResourceData> Documents();

}  // namespace dq7
