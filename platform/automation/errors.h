#pragma once

// Failures inside a library travel as exceptions that carry the HRESULT; Guarded() turns them back into
// one at the interface.

#include <exception>

#include "platform/automation/types.h"

// Thrown by the text and value classes. Catching it catches _com_error too.
class PLATFORM_API CAtlException : public std::exception {
public:
    explicit CAtlException(HRESULT result = E_FAIL) : m_hr(result) {}
    operator HRESULT() const noexcept { return m_hr; }
    const char* what() const noexcept override;

    HRESULT m_hr;
};

// Thrown where an interface call or a conversion failed.
class PLATFORM_API _com_error : public CAtlException {
public:
    explicit _com_error(HRESULT result) : CAtlException(result) {}
    HRESULT Error() const noexcept { return m_hr; }
};

[[noreturn]] PLATFORM_API void AtlThrow(HRESULT result);
[[noreturn]] PLATFORM_API void _com_issue_error(HRESULT result);

// Inside a catch block: the HRESULT of the exception; E_OUTOFMEMORY for std::bad_alloc, E_FAIL for others.
PLATFORM_API HRESULT ResultOfException() noexcept;

// The body of an interface method: returns the body's HRESULT, or that of an exception which left it.
template <class Body>
HRESULT Guarded(Body&& body) noexcept {
    try {
        return body();
    } catch (...) {
        return ResultOfException();
    }
}
