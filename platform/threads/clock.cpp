#include "platform/threads/clock.h"

#include <atomic>
#include <cmath>
#include <ctime>

#include "platform/threads/fast_clock.h"
#include "platform/threads/thread.h"

using std::chrono::steady_clock;

// --- The steady clock -------------------------------------------------------------------------------------

// How far it is ahead of the real clock while both run at the same speed; only a fast clock changes that.
static std::atomic<PlatformClock::rep> ahead = 0;

PlatformClock::time_point PlatformClock::now() {
    if (const auto fast = fast_clock::Now()) return *fast;
    return time_point(steady_clock::now().time_since_epoch() + duration(ahead));
}

steady_clock::time_point PlatformClock::RealTime(time_point time) {
    if (time == time_point::max()) return steady_clock::time_point::max();
    if (const auto fast = fast_clock::RealTime(time)) return *fast;
    return steady_clock::time_point(time.time_since_epoch() - duration(ahead));
}

void PlatformClock::SetSpeed(double factor) {
    Thread::Current();  // the caller's is one of them
    const auto threads = Thread::All();
    static std::mutex mutex;
    {
        std::lock_guard lock(mutex);
        const auto shown = now();
        ahead = (shown.time_since_epoch() - steady_clock::now().time_since_epoch()).count();
        fast_clock::Start(shown, factor, threads);
    }
    for (const auto& thread : threads) thread->Wake();
}

DWORD GetTickCount() {
    using std::chrono::milliseconds;
    return static_cast<DWORD>(
        std::chrono::duration_cast<milliseconds>(PlatformClock::now().time_since_epoch()).count());
}

PlatformClock::time_point TimeAfter(DWORD milliseconds) {
    if (milliseconds == INFINITE) return PlatformClock::time_point::max();
    return PlatformClock::now() + std::chrono::milliseconds(milliseconds);
}

// --- Calendar time ----------------------------------------------------------------------------------------

namespace {

using std::chrono::days;
using std::chrono::sys_days;

constexpr sys_days kDayZero = std::chrono::year(1899) / 12 / 30;
constexpr int kSecondsOfDay = 24 * 60 * 60;

void ReadTime(SYSTEMTIME* out, std::tm* (*convert)(const std::time_t*, std::tm*)) {
    std::timespec now{};
    std::timespec_get(&now, TIME_UTC);
    std::tm parts{};
    convert(&now.tv_sec, &parts);
    *out = {static_cast<WORD>(parts.tm_year + 1900), static_cast<WORD>(parts.tm_mon + 1),
            static_cast<WORD>(parts.tm_wday),        static_cast<WORD>(parts.tm_mday),
            static_cast<WORD>(parts.tm_hour),        static_cast<WORD>(parts.tm_min),
            static_cast<WORD>(parts.tm_sec),         static_cast<WORD>(now.tv_nsec / 1'000'000)};
}

}  // namespace

void GetLocalTime(SYSTEMTIME* time) {
    ReadTime(time, localtime_r);
}

void GetSystemTime(SYSTEMTIME* time) {
    ReadTime(time, gmtime_r);
}

// Before day zero the day counts down and the time of day still up: -1.25 is 6:00 on 1899-12-29.
BOOL SystemTimeToVariantTime(const SYSTEMTIME* time, DATE* date) {
    const std::chrono::year_month_day day{std::chrono::year(time->wYear), std::chrono::month(time->wMonth),
                                          std::chrono::day(time->wDay)};
    if (!day.ok() || time->wYear < 100 || time->wYear > 9999) return FALSE;
    if (time->wHour > 23 || time->wMinute > 59 || time->wSecond > 59) return FALSE;
    const double whole = (sys_days(day) - kDayZero).count();
    const double part = (time->wHour * 3600 + time->wMinute * 60 + time->wSecond) / double{kSecondsOfDay};
    *date = whole < 0 ? whole - part : whole + part;
    return TRUE;
}

BOOL VariantTimeToSystemTime(DATE date, SYSTEMTIME* time) {
    if (!(date > -657435 && date < 2958466)) return FALSE;  // years 100 to 9999
    double whole = std::trunc(date);
    int seconds = static_cast<int>(std::lround(std::abs(date - whole) * kSecondsOfDay));
    if (seconds == kSecondsOfDay) {
        seconds = 0;
        ++whole;
    }
    const sys_days day = kDayZero + days(static_cast<int>(whole));
    const std::chrono::year_month_day parts(day);
    *time = {static_cast<WORD>(static_cast<int>(parts.year())),
             static_cast<WORD>(static_cast<unsigned>(parts.month())),
             static_cast<WORD>(std::chrono::weekday(day).c_encoding()),
             static_cast<WORD>(static_cast<unsigned>(parts.day())),
             static_cast<WORD>(seconds / 3600),
             static_cast<WORD>(seconds / 60 % 60),
             static_cast<WORD>(seconds % 60),
             0};
    return TRUE;
}
