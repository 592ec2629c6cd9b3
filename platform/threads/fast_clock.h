#pragma once

// PlatformClock while it runs faster than real time, as tests have it.
//
// It is fair to threads that get their turn late because the machine is busy. Time runs fast only while all
// threads rest, and it passes nobody by: it stands at the moment for which a thread rests until that thread
// has woken. For the sources of threads/ only.

#include <memory>
#include <optional>
#include <vector>

#include "platform/threads/clock.h"

class Thread;

namespace fast_clock {

// From now on it counts from `shown`. All these threads work until they say otherwise. A factor of 1 ends it.
void Start(PlatformClock::time_point shown, double factor,
           const std::vector<std::shared_ptr<Thread>>& threads);
std::optional<PlatformClock::time_point> Now();  // nothing when it does not run

// The earliest moment at which it can show `time`; nothing when it does not run.
std::optional<std::chrono::steady_clock::time_point> RealTime(PlatformClock::time_point time);

// What threads do.
void Works(const Thread& thread);
void Rests(const Thread& thread, PlatformClock::time_point until);
void IsWoken(const Thread& thread);  // by another one: it works, as soon as it gets its turn
void HasEnded(const Thread& thread);

}  // namespace fast_clock
