#pragma once

// Fibers: several stacks for one thread, of which one runs at a time. A fiber belongs to the thread that made
// it, and goes on only when another fiber of that thread switches to it.

#include "platform/automation/types.h"

// Makes the calling thread's own stack a fiber, which others can switch back to. Null when it is one already.
PLATFORM_API LPVOID ConvertThreadToFiber(LPVOID parameter);
PLATFORM_API BOOL IsThreadAFiber();
// Only for a thread that is a fiber.
PLATFORM_API LPVOID GetCurrentFiber();

// The fiber begins when somebody switches to it. It must never return, but switch to another fiber at its
// end. Its stack takes only the memory that it has used; size 0: as large as a thread's. Null without memory.
using LPFIBER_START_ROUTINE = void (*)(LPVOID parameter);
PLATFORM_API LPVOID CreateFiber(std::size_t stackSize, LPFIBER_START_ROUTINE start, LPVOID parameter);
// Not the running one. What lives on its stack is not destroyed.
PLATFORM_API void DeleteFiber(LPVOID fiber);

// Returns when somebody switches back.
PLATFORM_API void SwitchToFiber(LPVOID fiber);
