#pragma once

// Whether the device that answers is the one that the data set describes. Each connection is checked once,
// and what needs the device waits for that. Belongs to the frame's thread.

#include "platform/platform.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/ScopeExit.h"

class DeviceCheck {
public:
    DeviceCheck() : m_ended(CreateEvent(nullptr, TRUE, FALSE, nullptr)) {}
    DeviceCheck(const DeviceCheck&) = delete;
    DeviceCheck& operator=(const DeviceCheck&) = delete;
    ~DeviceCheck() { CloseHandle(m_ended); }

    // A new connection begins.
    void Expect() {
        ++m_connection;
        m_isAwaited = true;
        m_hasPassed = false;
        ResetEvent(m_ended);
    }
    // There will be no check: what waits for it can go on, and finds that none has passed.
    void GiveUp() {
        m_isAwaited = false;
        SetEvent(m_ended);
    }

    bool IsAwaited() const { return m_isAwaited; }
    // The caller stands in the check itself, which cannot end before it returns.
    bool IsRunningHere() const { return m_fiber && m_fiber == GetCurrentFiber(); }
    bool HasPassed() const { return m_hasPassed; }

    // Serves calls until the check has ended, but not for ever.
    void Wait() const {
        constexpr DWORD kTimeout = 30000;
        if (m_isAwaited) WaitFor(m_ended, kTimeout);
    }

    // identify: asks the device, and may take its time. False when the connection was lost meanwhile and
    // another one is there, which has a check of its own.
    template <class Identify>
    bool Run(Identify identify) {
        const DWORD connection = m_connection;
        const LPVOID fiber = m_fiber = GetCurrentFiber();
        const ScopeExit ended([&] {
            if (m_fiber == fiber) m_fiber = nullptr;
        });
        const bool passed = identify();
        if (connection != m_connection) return false;
        m_hasPassed = passed;
        m_isAwaited = false;
        SetEvent(m_ended);
        return true;
    }

private:
    const HANDLE m_ended;
    DWORD m_connection = 0;  // counts them
    bool m_isAwaited = true;
    LPVOID m_fiber = nullptr;  // on which one runs
    bool m_hasPassed = false;
};
