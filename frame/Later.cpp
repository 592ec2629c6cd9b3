#include "frame/Later.h"

#include <map>

#include "platform/threads/messages.h"

namespace {

// By timer. Each thread has its own: a timer runs on the thread that set it.
thread_local std::map<UINT_PTR, std::function<void()>> waiting;

void RunNow(HWND, UINT, UINT_PTR id, DWORD) {
    KillTimer(nullptr, id);
    const auto found = waiting.extract(id);
    if (found) found.mapped()();
}

}  // namespace

void RunLater(DWORD milliseconds, std::function<void()> work) {
    waiting[SetTimer(nullptr, 0, milliseconds, &RunNow)] = std::move(work);
}
