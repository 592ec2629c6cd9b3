#pragma once

// The rows that the transmitters share. A library puts its own behind them in its DeviceTables and so adds or
// replaces rows. Parameters from 10000 on stand here by name (ParameterIds.h), never by number.

#include "toolkit/include/DeviceTables.h"
#include "toolkit/include/DtmProfile.h"

namespace family {

std::span<const tables::Parameter> Parameters();
std::span<const tables::Command> Commands();
std::span<const tables::Command> CurrentCommands();  // beside them those that only the current devices know
std::span<const tables::SideEffect> SideEffects();
std::span<const tables::Method> Methods();

std::span<const tables::Function> Functions();
std::span<const ResourceString> Texts();
std::span<const tables::ResponseText> ResponseTexts();
std::string_view Documentation();
std::span<const ChannelDefinition> Channels();

}  // namespace family
