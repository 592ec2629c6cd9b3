#pragma once

// Inside the platform: names on a case-sensitive file system, found as if case did not count.

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/debug.h"

// The name in this folder as it is written there: the exact one, else the first in alphabetical order that
// differs only in case. Empty when there is none.
std::string FindIgnoringCase(const std::filesystem::path& folder, const std::string& name);

// The folder with these parts behind it: as far as they exist, as they are written there; the rest as given.
std::filesystem::path JoinIgnoringCase(std::filesystem::path folder, const std::vector<std::string>& parts);

// Empty parts are left out.
std::vector<std::string> SplitPath(std::string_view path, char separator);

// The error number for a value of errno.
DWORD ErrorFromErrno(int error);
