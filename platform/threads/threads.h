#pragma once

// Threads, events and waits.

#include "platform/threads/handles.h"

inline constexpr DWORD INFINITE = 0xFFFFFFFF;

// --- Events and threads ---------------------------------------------------------------------------------

// A manual-reset event stays signalled until ResetEvent, an auto-reset one until one wait has ended on it.
// Security and name are ignored.
PLATFORM_API HANDLE CreateEvent(void* security, BOOL manualReset, BOOL initialState, LPCSTR name);
PLATFORM_API BOOL SetEvent(HANDLE event);  // FALSE for a handle that is no open event
PLATFORM_API BOOL ResetEvent(HANDLE event);

using LPTHREAD_START_ROUTINE = DWORD (*)(LPVOID parameter);

// The thread runs at once; its handle is signalled when it has ended. Closing the handle does not end it.
// Messages can be posted to `id` as soon as this returns. Null on failure.
PLATFORM_API HANDLE CreateThread(void* security, std::size_t stackSize, LPTHREAD_START_ROUTINE start,
                                 LPVOID parameter, DWORD flags, DWORD* id);
PLATFORM_API DWORD GetCurrentThreadId();  // never 0, never used twice in a process

// --- Waits ----------------------------------------------------------------------------------------------

inline constexpr DWORD WAIT_OBJECT_0 = 0;
inline constexpr DWORD WAIT_TIMEOUT = 258;
inline constexpr DWORD WAIT_FAILED = 0xFFFFFFFF;

// Waits for a handle while the thread's callers, timers and window messages are served, nested to any depth.
// WM_QUIT and messages that belong to no window stay in the queue for the thread's own loop.
//
// True when the handle was signalled. The handle is tested after each thing served, also with a time
// of 0. After something was served the wait has its whole time again, so that an answer which comes late
// under load still counts, but it never lasts longer than twice that time, however much there is to serve.
PLATFORM_API bool WaitWithMessagePump(HANDLE handle, DWORD milliseconds);

// How many calls and messages the calling thread is serving at the moment, one inside the other.
PLATFORM_API DWORD GetServingDepth();

// Waits for one of the handles while the thread's callers are served, and nothing else, as during a call to
// another apartment. S_OK and the handle's index, or RPC_S_CALLPENDING when the time is over. Flags are
// ignored.
PLATFORM_API HRESULT CoWaitForMultipleHandles(DWORD flags, DWORD milliseconds, ULONG count,
                                              const HANDLE* handles, DWORD* index);

// Waits without serving anybody: for events that need nothing from this thread.
PLATFORM_API DWORD WaitForSingleObject(HANDLE handle, DWORD milliseconds);
PLATFORM_API void Sleep(DWORD milliseconds);

// Waits for one of the handles or for something to serve: a call, a timer, a message, also one that was seen
// before. Answers WAIT_OBJECT_0 + index, WAIT_OBJECT_0 + count for input, WAIT_TIMEOUT or WAIT_FAILED. It
// serves nothing itself: PeekMessageA does. Only any handle and any input can be waited for.
inline constexpr DWORD QS_ALLINPUT = 0x04FF;
inline constexpr DWORD MWMO_INPUTAVAILABLE = 0x0004;
PLATFORM_API DWORD MsgWaitForMultipleObjects(DWORD count, const HANDLE* handles, BOOL waitAll,
                                             DWORD milliseconds, DWORD wakeMask);
PLATFORM_API DWORD MsgWaitForMultipleObjectsEx(DWORD count, const HANDLE* handles, DWORD milliseconds,
                                               DWORD wakeMask, DWORD flags);
