#pragma once

// The table behind every HANDLE. Handles are numbers: never 0, below 2^32, never given out twice in a
// process, so a late call with a closed one meets nothing. They may travel as 32-bit numbers.

#include <memory>

#include "platform/automation/types.h"

// What a handle stands for. It lives until its handle is closed and the last user has let go.
class PLATFORM_API KernelObject {
public:
    KernelObject() = default;
    KernelObject(const KernelObject&) = delete;
    KernelObject& operator=(const KernelObject&) = delete;
    virtual ~KernelObject();
};

PLATFORM_API HANDLE OpenHandle(std::shared_ptr<KernelObject> object);

// Null, with ERROR_INVALID_HANDLE as last error, for a closed or unknown handle.
PLATFORM_API std::shared_ptr<KernelObject> ObjectOfHandle(HANDLE handle);

// The same for objects of one kind.
template <class T>
std::shared_ptr<T> ObjectOfHandle(HANDLE handle) {
    return std::dynamic_pointer_cast<T>(ObjectOfHandle(handle));
}

// FALSE, with ERROR_INVALID_HANDLE as last error, for a handle that is not open. Whoever waits for the
// object goes on waiting.
PLATFORM_API BOOL CloseHandle(HANDLE handle);

// Handles in 32-bit fields, such as a VT_UI4.
inline ULONG HandleToULong(HANDLE handle) {
    return static_cast<ULONG>(reinterpret_cast<UINT_PTR>(handle));
}
inline HANDLE ULongToHandle(ULONG number) {
    return reinterpret_cast<HANDLE>(static_cast<UINT_PTR>(number));
}
