/*
 * Maps handle numbers to shared objects in one table under one mutex. OpenHandle stores a
 * reference, ObjectOfHandle hands out another, and CloseHandle gives up only the table's own, so
 * an object in use outlives its handle.
 */
#include "platform/threads/handles.h"

#include <mutex>
#include <unordered_map>

#include "platform/system/debug.h"

namespace {

// Never destroyed: threads may run their last lines while the program ends.
struct Handles {
    std::mutex mutex;
    ULONG last = 0;
    std::unordered_map<ULONG, std::shared_ptr<KernelObject>> open;
};
Handles& AllHandles() {
    static Handles& handles = *new Handles;
    return handles;
}

}  // namespace

KernelObject::~KernelObject() = default;

HANDLE OpenHandle(std::shared_ptr<KernelObject> object) {
    Handles& all = AllHandles();
    std::lock_guard lock(all.mutex);
    if (all.last == 0xFFFFFFFE) {  // the next would look like INVALID_HANDLE_VALUE
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
        return nullptr;
    }
    // Counted up before use, so the first handle is 1 and null stays free to mean failure.
    all.open.emplace(++all.last, std::move(object));
    return ULongToHandle(all.last);
}

std::shared_ptr<KernelObject> ObjectOfHandle(HANDLE handle) {
    Handles& all = AllHandles();
    {
        std::lock_guard lock(all.mutex);
        const auto found = all.open.find(HandleToULong(handle));
        // The lookup sees only the low 32 bits, so the whole value is compared too: 0x100000005
        // finds entry 5 but is refused.
        if (found != all.open.end() && ULongToHandle(found->first) == handle) return found->second;
    }
    SetLastError(ERROR_INVALID_HANDLE);
    return nullptr;
}

BOOL CloseHandle(HANDLE handle) {
    std::shared_ptr<KernelObject> object;  // may end after the lock is released
    Handles& all = AllHandles();
    {
        std::lock_guard lock(all.mutex);
        const auto found = all.open.find(HandleToULong(handle));
        if (found != all.open.end() && ULongToHandle(found->first) == handle) {
            // Moved out before the erase, which would otherwise run the object's destructor under
            // the mutex.
            object = std::move(found->second);
            all.open.erase(found);
        }
    }
    if (object) return TRUE;
    SetLastError(ERROR_INVALID_HANDLE);
    return FALSE;
}
