#pragma once

// Misuse of threads that debug builds report through OutputDebugStringA, each line starting with "misuse: ":
// a plain pointer used outside its apartment, an apartment that blocks without serving its callers. Nothing
// is prevented; other builds check nothing.

#include "platform/automation/types.h"

#ifdef NDEBUG
inline constexpr bool kThreadChecks = false;
#else
inline constexpr bool kThreadChecks = true;
#endif

PLATFORM_API void ReportMisuse(const char* what, const char* where);

// Sits in an object and remembers the thread that made it.
#ifdef NDEBUG
class ThreadCheck {
public:
    void Check(const char*) const {}
};
#else
class PLATFORM_API ThreadCheck {
public:
    ThreadCheck();
    // Reports when another thread than the maker's calls.
    void Check(const char* use) const;

private:
    DWORD m_home;
};
#endif
