#pragma once

// Opening a document with the program that the user has for it.

#include <functional>
#include <string>

#include "platform/automation/types.h"

inline constexpr int SW_SHOWNORMAL = 1;
inline constexpr int ERROR_NO_ASSOCIATION = 31;

// Only the verb "open" on an existing regular file. Above 32: started, it does not wait; 2: no such file; 31:
// nothing opens it. The path is one argument of the opener, no shell reads it.
PLATFORM_API HINSTANCE ShellExecuteA(HWND owner, LPCSTR verb, LPCSTR path, LPCSTR parameters, LPCSTR folder,
                                     int show);

// For tests: takes the place of the opener; null brings it back. Answers whether it started.
PLATFORM_API void SetShellOpener(std::function<bool(const std::string& path)> opener);
