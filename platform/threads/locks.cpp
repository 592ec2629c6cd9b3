/*
 * Critical sections lock the mutex inside CRITICAL_SECTION and keep a count of held locks in step
 * with it; the Interlocked functions work on the caller's LONG in place through atomic_ref.
 */
#include <atomic>

#include "platform/threads/checks.h"
#include "platform/threads/threads.h"

void InitializeCriticalSection(CRITICAL_SECTION*) {}

BOOL InitializeCriticalSectionAndSpinCount(CRITICAL_SECTION*, DWORD) {
    return TRUE;
}

void EnterCriticalSection(CRITICAL_SECTION* section) {
    section->mutex.lock();
    CountHeldLock(1);
}

BOOL TryEnterCriticalSection(CRITICAL_SECTION* section) {
    const bool entered = section->mutex.try_lock();
    // A failed try must not count, since no LeaveCriticalSection will follow to take it back.
    if (entered) CountHeldLock(1);
    return entered;
}

void LeaveCriticalSection(CRITICAL_SECTION* section) {
    CountHeldLock(-1);
    section->mutex.unlock();
}

void DeleteCriticalSection(CRITICAL_SECTION*) {}

namespace {
std::atomic_ref<LONG> Atomic(volatile LONG* value) {
    return std::atomic_ref<LONG>(const_cast<LONG&>(*value));
}
}  // namespace

LONG InterlockedIncrement(volatile LONG* value) {
    return ++Atomic(value);
}

LONG InterlockedDecrement(volatile LONG* value) {
    return --Atomic(value);
}

LONG InterlockedExchange(volatile LONG* target, LONG value) {
    return Atomic(target).exchange(value);
}

LONG InterlockedCompareExchange(volatile LONG* target, LONG value, LONG expected) {
    // On failure this writes the value it found into `expected`; on success both are equal. So
    // `expected` ends as the old value: with 5 stored and 3 expected, 5 stays and is returned.
    Atomic(target).compare_exchange_strong(expected, value);
    return expected;
}
