/*
 * Puts the message functions on top of the calling thread's Thread object. Fetching a message
 * first runs the calls that were sent to the thread; HandleMessage then takes the message through
 * filters, translation and dispatch. Only PostThreadMessageA reaches another thread, which it
 * finds by id.
 */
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
    Thread& thread = Thread::Current();
    for (;;) {
        thread.ServeCalls();
        // WM_QUIT is taken out of the queue like any other message; only the answer differs, and
        // it ends the caller's loop.
        if (thread.NextMessage(*message, window, first, last, true)) return message->message != WM_QUIT;
        // One may have come while another ran, and a wait in there may have used up its wake-up.
        if (!thread.ServeCall()) thread.Rest(PlatformClock::time_point::max(), Serve::Everything);
    }
}

BOOL TranslateMessage(const MSG* message) {
    ThreadWindows* windows = Thread::Current().Windows();
    return message->hwnd && windows ? windows->Translate(*message) : FALSE;
}

LRESULT DispatchMessageA(const MSG* message) {
    Thread& thread = Thread::Current();
    const Thread::Serving serving(thread);
    if (message->hwnd) return thread.Windows() ? thread.Windows()->Dispatch(*message) : 0;
    // The timer is looked up by id again, so one that was killed after its message was fetched
    // does nothing.
    if (message->message == WM_TIMER) thread.RunTimer(message->wParam);
    return 0;
}

void AddMessageFilter(MessageFilter& filter, bool first) {
    Thread::Current().AddFilter(filter, first);
}

void RemoveMessageFilter(MessageFilter& filter) {
    Thread::Current().RemoveFilter(filter);
}

void HandleMessage(MSG& message) {
    if (Thread::Current().Filter(message)) return;
    TranslateMessage(&message);
    DispatchMessageA(&message);
}

BOOL PostThreadMessageA(DWORD threadId, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto thread = Thread::Find(threadId);
    const MSG posted{.message = message, .wParam = wParam, .lParam = lParam, .time = GetTickCount()};
    // Fails in two ways: the id is not in the table, or the thread ended after it was found and
    // Post refuses.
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
    // Runs until no call, window message or due timer is left. Messages posted to the thread
    // itself stay queued for its own loop. The result is when to come back, time_point::max()
    // without timers.
    while (thread.ServeOne(Serve::Everything)) {
    }
    return thread.NextTimer();
}
