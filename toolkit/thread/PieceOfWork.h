#pragma once

// One piece of work with its fiber (toolkit/include/DeviceWork.h). Two threads meet it, never at a time: the
// frame's, which runs it, and the one that has it done, which waits in between.

#include "toolkit/include/DeviceWork.h"

class PieceOfWork {
public:
    explicit PieceOfWork(DeviceTask task) : m_task(std::move(task)) {}
    PieceOfWork(const PieceOfWork&) = delete;
    PieceOfWork& operator=(const PieceOfWork&) = delete;

    // The work that the calling code is part of; null when it is part of none.
    static PieceOfWork* Current();
    // Whether one of this DTM stands beneath the calling code.
    static bool IsInterrupted(IUnknown* dtm);

    // Until it waits or has ended. `dtm` stays valid until the end.
    void GoOn(IUnknown* dtm);
    // Inside the work: leaves the thread until somebody has it go on.
    bool Wait(HANDLE handle, DWORD milliseconds);

    void WaitInItsPlace();
    bool HasBegun() const { return m_fiber != nullptr; }
    bool HasEnded() const { return m_hasEnded; }
    HRESULT Result() const { return m_result; }

private:
    static void Run(void* work);
    void DoTask();

    DeviceTask m_task;
    IUnknown* m_dtm = nullptr;
    LPVOID m_fiber = nullptr;
    LPVOID m_caller = nullptr;       // who has it go on; it returns there
    DWORD m_depth = 0;               // of what the thread serves, as the work goes on
    PieceOfWork* m_outer = nullptr;  // in the middle of which it goes on

    HANDLE m_handle = nullptr;  // what it waits for
    DWORD m_milliseconds = 0;
    bool m_signalled = false;

    bool m_hasEnded = false;
    HRESULT m_result = E_FAIL;
};

// As in DeviceWork.h, but the work may have begun.
HRESULT RunWork(IUnknown* dtm, const std::shared_ptr<PieceOfWork>& work);
