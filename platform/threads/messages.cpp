#include "platform/threads/messages.h"

#include "platform/system/debug.h"
#include "platform/threads/checks.h"
#include "platform/threads/thread.h"

BOOL PeekMessageA(MSG* message, HWND window, UINT first, UINT last, UINT remove) {
    Thread& thread = Thread::Current();
    thread.ServeCalls();
    return thread.NextMessage(*message, window, first, last, remove & PM_REMOVE);
}

BOOL GetMessageA(MSG* message, HWND window, UINT first, UINT last) {
    CheckNoLockHeld("GetMessage");
    Thread& thread = Thread::Current();
    for (;;) {
        thread.ServeCalls();
        if (thread.NextMessage(*message, window, first, last, true)) return message->message != WM_QUIT;
        thread.Rest(PlatformClock::time_point::max(), Serve::Everything);
    }
}

BOOL TranslateMessage(const MSG*) {
    return FALSE;  // only keys are translated, and they belong to windows
}

LRESULT DispatchMessageA(const MSG* message) {
    if (!message->hwnd && message->message == WM_TIMER) Thread::Current().RunTimer(message->wParam);
    return 0;
}

BOOL PostThreadMessageA(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto thread = Thread::Find(threadId);
    const MSG posted{.message = message, .wParam = wParam, .lParam = lParam, .time = GetTickCount()};
    if (thread && thread->Post(posted)) return TRUE;
    SetLastError(ERROR_INVALID_THREAD_ID);
    return FALSE;
}

UINT_PTR SetTimer(HWND window, UINT_PTR, UINT milliseconds, TIMERPROC procedure) {
    if (window) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    return Thread::Current().AddTimer(milliseconds, procedure);
}

BOOL KillTimer(HWND window, UINT_PTR id) {
    return !window && Thread::Current().RemoveTimer(id);
}

void SetThreadWaiter(std::shared_ptr<ThreadWaiter> waiter) {
    Thread::Current().SetWaiter(std::move(waiter));
}

PlatformClock::time_point ServeThread() {
    Thread& thread = Thread::Current();
    while (thread.ServeOne(Serve::Everything)) {
    }
    return thread.NextTimer();
}
