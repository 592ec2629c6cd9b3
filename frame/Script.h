#pragma once

// Files and inputs with one command on each line.

#include <istream>

#include "frame/commands/Session.h"

// Runs the commands and shows each with its answer. Throws std::runtime_error, with the place in front, at
// the first that fails.
void RunScript(Session& session, std::istream& input, const std::string& name);
void RunScriptFile(Session& session, const std::string& path);
