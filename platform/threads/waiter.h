#pragma once

// How a thread sleeps until there is something to do, and how it is woken. A thread whose events come from
// elsewhere, such as a window toolkit's event loop, replaces it; everything that waits then waits there.

#include <memory>

#include "platform/threads/clock.h"

class PLATFORM_API ThreadWaiter {
public:
    virtual ~ThreadWaiter();

    // Returns at the latest at `until`, and at once when Wake was called since the last Wait. May return
    // earlier for no reason. Runs on the thread itself. With `serving`, window events may be handled
    // meanwhile; without it nothing else may run.
    virtual void Wait(PlatformClock::time_point until, bool serving) = 0;

    // Ends the present or the next Wait. Comes from any thread and must neither block nor call back.
    virtual void Wake() = 0;
};

// Replaces the calling thread's waiter; null brings back the one that every thread starts with.
PLATFORM_API void SetThreadWaiter(std::shared_ptr<ThreadWaiter> waiter);

// For a foreign event loop when its waiter is woken outside of a Wait: serves all calls, window messages
// and due timers of the calling thread. Answers when it has to be called again at the latest.
PLATFORM_API PlatformClock::time_point ServeThread();
