#pragma once

// The message queue that every thread has, and its timers.

#include "platform/threads/threads.h"

inline constexpr UINT WM_NULL = 0x0000;
inline constexpr UINT WM_QUIT = 0x0012;
inline constexpr UINT WM_TIMER = 0x0113;
inline constexpr UINT WM_USER = 0x0400;

struct POINT {
    LONG x;
    LONG y;
};

struct MSG {
    HWND hwnd;  // null: belongs to the thread, not to a window
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
    DWORD time;
    POINT pt;
};

inline constexpr UINT PM_NOREMOVE = 0;
inline constexpr UINT PM_REMOVE = 1;

// Both serve the thread's callers first. Messages come in the order in which they were posted, then due
// timers. `first` and `last` limit the message numbers unless both are 0; WM_QUIT always comes through.
PLATFORM_API BOOL PeekMessageA(MSG* message, HWND window, UINT first, UINT last, UINT remove);
// Waits for a message. 0 for WM_QUIT, else 1; after WM_QUIT the queue can still be read.
PLATFORM_API BOOL GetMessageA(MSG* message, HWND window, UINT first, UINT last);

// Posts the characters that a key types; TRUE when there are some.
PLATFORM_API BOOL TranslateMessage(const MSG* message);
// Runs the procedure of a timer's or window's message; a message that belongs to no window does nothing.
PLATFORM_API LRESULT DispatchMessageA(const MSG* message);

// Sees each message of its thread before it is dispatched.
class MessageFilter {
public:
    virtual bool PreTranslateMessage(MSG& message) = 0;  // true: done, nobody else gets it

protected:
    ~MessageFilter() = default;
};
// For the calling thread. `first`: asked before those that are there already.
PLATFORM_API void AddMessageFilter(MessageFilter& filter, bool first);
PLATFORM_API void RemoveMessageFilter(MessageFilter& filter);

// What every loop does with a message that it has fetched, and every wait that serves: the filters, then
// TranslateMessage and DispatchMessageA.
PLATFORM_API void HandleMessage(MSG& message);

// FALSE, with ERROR_INVALID_THREAD_ID as last error, once the thread has ended.
PLATFORM_API BOOL PostThreadMessageA(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam);

using TIMERPROC = void (*)(HWND window, UINT message, UINT_PTR id, DWORD time);

// A timer of the calling thread, without window: `window` is null and `id` 0. Answers its id, unique in the
// process. The procedure runs on this thread, in DispatchMessageA or in a wait that serves. Ticks that are
// due together come as one.
PLATFORM_API UINT_PTR SetTimer(HWND window, UINT_PTR id, UINT milliseconds, TIMERPROC procedure);
PLATFORM_API BOOL KillTimer(HWND window, UINT_PTR id);
