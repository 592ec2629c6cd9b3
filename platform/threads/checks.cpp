#include "platform/threads/checks.h"

#include <string>

#include "platform/system/debug.h"
#include "platform/threads/threads.h"

namespace {
thread_local int heldLocks = 0;
}

void ReportMisuse(const char* what, const char* where) {
    OutputDebugStringA((std::string("misuse: ") + what + " (" + where + ")").c_str());
}

void CountHeldLock(int change) {
    heldLocks += change;
}

void CheckNoLockHeld(const char* where) {
    if (kThreadChecks && heldLocks > 0) ReportMisuse("a lock is held across a call out or a wait", where);
}

#ifndef NDEBUG
ThreadCheck::ThreadCheck() : m_home(GetCurrentThreadId()) {}

void ThreadCheck::Check(const char* use) const {
    if (GetCurrentThreadId() != m_home) ReportMisuse("an object is used outside its apartment", use);
}
#endif
