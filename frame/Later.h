#pragma once

// Work that the frame's thread does later, while it waits or is idle.

#include <functional>

#include "platform/automation/types.h"

// Runs `work` on this thread as soon as the time is over and the thread serves its timers.
void RunLater(DWORD milliseconds, std::function<void()> work);
