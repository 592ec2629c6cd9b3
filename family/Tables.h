#pragma once

// The rows that the transmitters share. A library puts its own behind them in its DeviceTables and so adds or
// replaces rows. Parameters from 10000 on stand here by name (ParameterIds.h), never by number.

#include "family/ParameterIds.h"
#include "toolkit/include/DeviceTables.h"
#include "toolkit/include/DtmProfile.h"

namespace family {

std::span<const tables::Parameter> Parameters();
std::span<const tables::Command> Commands();
std::span<const tables::Command> CurrentCommands();  // beside them those that only the current devices know
std::span<const tables::Relation> CurrentRelations();
std::span<const tables::SideEffect> CurrentSideEffects();
std::span<const tables::SideEffect> SideEffects();
std::span<const tables::Method> Methods();

std::span<const tables::Function> Functions();
std::span<const ResourceString> Texts();
std::span<const tables::ResponseText> ResponseTexts();
std::string_view Documentation();
std::span<const ChannelDefinition> Channels();

inline constexpr tables::Signals kSignals{.points = 345,
                                          .shownPoints = ids::varNoUserPoints_Shadow,
                                          .pointsRead = ids::Array_Read_Count_Id,
                                          .stopPoints = ids::Array_Abort_Read_Id,
                                          .forgetReads = ids::clear_read_command_list,
                                          .methodRuns = ids::Modal_Flag_Id,
                                          .currentPage = ids::current_page};
inline constexpr tables::DeviceState kDeviceState{
    ids::DataAccess_DeviceState, 883, {{0x10, 4}, {0x20, 7}, {0x01, 1}, {0x08, 3}}};
inline constexpr std::initializer_list<DWORD> kTrimmedTexts = {842, 826, 845, 829, 258};

}  // namespace family
