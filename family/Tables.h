#pragma once

// The rows that the transmitters share. A library puts its own behind them in its DeviceTables and so adds or
// replaces rows. Parameters from 10000 on stand here by name (ParameterIds.h), never by number.

#include "toolkit/include/DeviceTables.h"

namespace family {

std::span<const tables::Parameter> Parameters();
std::span<const tables::Command> Commands();

}  // namespace family
