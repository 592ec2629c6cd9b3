#pragma once

// The one clock behind waits, timers, Sleep and GetTickCount, and the calendar time.

#include <chrono>

#include "platform/automation/variant.h"

// A steady clock. Tests make it run faster, so that a wait of a minute passes in a moment.
struct PLATFORM_API PlatformClock {
    using duration = std::chrono::nanoseconds;
    using rep = duration::rep;
    using period = duration::period;
    using time_point = std::chrono::time_point<PlatformClock>;
    static constexpr bool is_steady = true;

    static time_point now();

    // From now on `factor` seconds pass in one real second. Sleeping threads notice.
    static void SetSpeed(double factor);

    // The moment at which a real clock shows the given time, at the present speed.
    static std::chrono::steady_clock::time_point RealTime(time_point time);
};

// Milliseconds of the steady clock; starts again at 0 after 49.7 days.
PLATFORM_API DWORD GetTickCount();

struct SYSTEMTIME {
    WORD wYear;
    WORD wMonth;      // 1 to 12
    WORD wDayOfWeek;  // 0 is Sunday
    WORD wDay;
    WORD wHour;
    WORD wMinute;
    WORD wSecond;
    WORD wMilliseconds;
};

// Calendar time, all fields from one reading. The speed of PlatformClock does not change it.
PLATFORM_API void GetLocalTime(SYSTEMTIME* time);
PLATFORM_API void GetSystemTime(SYSTEMTIME* time);  // UTC

// TRUE on success. DATE carries whole seconds here: milliseconds are dropped, and the way back rounds to
// the nearest second.
PLATFORM_API BOOL SystemTimeToVariantTime(const SYSTEMTIME* time, DATE* date);
PLATFORM_API BOOL VariantTimeToSystemTime(DATE date, SYSTEMTIME* time);
