#include "platform/threads/fast_clock.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <map>
#include <mutex>
#include <set>

using std::chrono::steady_clock;
using time_point = PlatformClock::time_point;

namespace {

// A thread that works for longer waits for something that this clock doesn't know, such as input.
constexpr std::chrono::seconds kLongestWork{5};
// Between two looks of a resting thread while others work.
constexpr std::chrono::milliseconds kPause{1};

// Beyond this speed nobody can keep up, and the clock doesn't look after the threads.
constexpr double kFairest = 10000;

std::atomic<bool> runs = false;

struct Clock {
    std::mutex mutex;
    double factor = 1;
    steady_clock::time_point read;  // for the last time; it showed
    time_point shown;

    std::map<const Thread*, steady_clock::time_point> working;  // since when
    std::map<const Thread*, time_point> resting;                // until when
    std::set<std::pair<time_point, const Thread*>> awaited;     // the same, the earliest first

    // Before anything changes, and to read it.
    void Advance() {
        const auto real = steady_clock::now();
        std::erase_if(working, [&](const auto& one) { return real - one.second > kLongestWork; });
        const double passed = static_cast<double>((real - read).count());
        const double rate = working.empty() ? factor : std::min(factor, 1.0);
        time_point next = shown + PlatformClock::duration(static_cast<PlatformClock::rep>(passed * rate));
        if (!awaited.empty()) next = std::min(next, std::max(shown, awaited.begin()->first));
        shown = next;
        read = real;
    }
    bool EndRest(const Thread& thread) {
        const auto rest = resting.find(&thread);
        if (rest == resting.end()) return false;
        awaited.erase({rest->second, &thread});
        resting.erase(rest);
        return true;
    }
};

// Never destroyed: threads may run their last lines while the program ends.
Clock& TheClock() {
    static Clock& clock = *new Clock;
    return clock;
}

template <class Change>
void Tell(Change change) {
    if (!runs) return;
    Clock& clock = TheClock();
    std::lock_guard lock(clock.mutex);
    clock.Advance();
    change(clock);
}

// What a thread does.
template <class Change>
void Note(Change change) {
    Tell([&](Clock& clock) {
        if (clock.factor <= kFairest) change(clock);
    });
}

}  // namespace

namespace fast_clock {

void Start(time_point shown, double factor, const std::vector<std::shared_ptr<Thread>>& threads) {
    Clock& clock = TheClock();
    std::lock_guard lock(clock.mutex);
    clock.factor = factor;
    clock.read = steady_clock::now();
    clock.shown = shown;
    clock.working.clear();
    clock.resting.clear();
    clock.awaited.clear();
    if (factor <= kFairest)
        for (const auto& thread : threads) clock.working.emplace(thread.get(), clock.read);
    runs = factor != 1;
}

std::optional<time_point> Now() {
    std::optional<time_point> now;
    Tell([&](const Clock& clock) { now = clock.shown; });
    return now;
}

std::optional<steady_clock::time_point> RealTime(time_point time) {
    std::optional<steady_clock::time_point> real;
    Tell([&](const Clock& clock) {
        const double ahead = static_cast<double>((time - clock.shown).count()) / clock.factor;
        const auto pause = clock.working.empty() ? steady_clock::duration() : kPause;
        real = clock.read +
               std::max<steady_clock::duration>(
                   pause, PlatformClock::duration(static_cast<PlatformClock::rep>(std::ceil(ahead))));
    });
    return real;
}

void Works(const Thread& thread) {
    Note([&](Clock& clock) {
        clock.EndRest(thread);
        clock.working.emplace(&thread, clock.read);
    });
}

void Rests(const Thread& thread, time_point until) {
    Note([&](Clock& clock) {
        clock.working.erase(&thread);
        clock.EndRest(thread);
        clock.resting[&thread] = until;
        clock.awaited.emplace(until, &thread);
    });
}

void IsWoken(const Thread& thread) {
    Note([&](Clock& clock) {
        if (clock.EndRest(thread)) clock.working.emplace(&thread, clock.read);
    });
}

void HasEnded(const Thread& thread) {
    Note([&](Clock& clock) {
        clock.EndRest(thread);
        clock.working.erase(&thread);
    });
}

}  // namespace fast_clock
