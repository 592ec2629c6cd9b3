#include "platform/threads/checks.h"

#include <string>

#include "platform/system/debug.h"
#include "platform/threads/threads.h"

void ReportMisuse(const char* what, const char* where) {
    OutputDebugStringA((std::string("misuse: ") + what + " (" + where + ")").c_str());
}

#ifndef NDEBUG
ThreadCheck::ThreadCheck() : m_home(GetCurrentThreadId()) {}

void ThreadCheck::Check(const char* use) const {
    if (GetCurrentThreadId() != m_home) ReportMisuse("an object is used outside its apartment", use);
}
#endif
