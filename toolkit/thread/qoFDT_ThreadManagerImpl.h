#pragma once

// The DTM object's side of its DTM thread: starts it, sends it events, ends it. Called on the frame's thread
// only. Each wait here serves that thread's callers meanwhile. Inside a call of the DTM thread there is no
// wait: it does what was asked once that call has returned.

#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/interfaces/Threads.h"
#include "toolkit/thread/DtmThreadEvents.h"
#include "toolkit/values/qoFDT_Records.h"

class CqoFDT_ThreadManagerImpl : public virtual DtmThreadClient, public IDispatchImpl<IDtmWork> {
public:
    // IDtmWork
    HRESULT GoOnWithWork(ULONGLONG work) override;
    bool DoesThreadWaitForThis() override { return IsCalledBy(m_threadId); }

    // Starts the thread and gives it the DTM object. True when a thread runs afterwards, also an older one.
    bool ThreadMgr_StartThread();
    // Returns when the thread has ended.
    void ThreadMgr_StopThread();

    HRESULT SendThreadEvent(DWORD code, const VARIANT& data) override;
    HRESULT SendThreadEventRecord(DWORD code, SParamUpdateInfo record);
    // Hands over an interface pointer (ETM_POINTER_DTM2, ETM_POINTER_APP2), null to take it back, and returns
    // when the thread has stored it.
    HRESULT SendAndWait(DWORD code, IUnknown* object);

    // How often live values are looked at; 0 stops that. E_FAIL without a thread.
    HRESULT SetRefreshInterval(DWORD milliseconds);
    HRESULT SuspendRefresh(LONG mode);

protected:
    ~CqoFDT_ThreadManagerImpl() = default;

private:
    HANDLE m_hThread = nullptr;
    DWORD m_threadId = 0;
    CComPtr<IqoFdtDtmThread> m_pThread;
};
