/*
 * Runs a second thread with a COM object of its own and passes the DTM object's events to it. The
 * new thread creates the object, marshals its interface into a stream and signals; the starter
 * unmarshals it into m_pThread, through which later calls go, and hands over the DTM pointer.
 * Stopping goes the other way: timer off, pointer taken back, interface released, WM_QUIT posted.
 * Waits pump messages, so other calls can come in between and change the members.
 */
#include "toolkit/thread/qoFDT_ThreadManagerImpl.h"

#include <memory>

#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/thread/PieceOfWork.h"

namespace {

// The frame may call from inside a notice. The DTM thread then goes on when that call has returned, so nobody
// waits for it. The limit is for notices that other calls hide.
constexpr DWORD kThreadTimeout = 10000;

void WaitForThread(DWORD threadId, HANDLE signal) {
    DWORD caller = 0;
    // CoGetCallerTID fails when no COM call is being served, and waiting is then fine. If the
    // caller is the DTM thread itself, it is blocked until this call returns and could not signal
    // anything.
    if (FAILED(CoGetCallerTID(&caller)) || caller != threadId) WaitWithMessagePump(signal, kThreadTimeout);
}

// Shared by the starter and the new thread, so it lasts until the later of the two lets go.
struct SThreadStartInfo {
    CLSID threadClass;
    HANDLE started;
    IStream* thread = nullptr;  // set before `started`; its reader takes it over
};

DWORD MainThreadProc(void* parameter) {
    const std::unique_ptr<std::shared_ptr<SThreadStartInfo>> handedOver(
        static_cast<std::shared_ptr<SThreadStartInfo>*>(parameter));
    const std::shared_ptr<SThreadStartInfo> start = *handedOver;
    // Makes this a single-threaded apartment: calls from other threads need the marshalled
    // interface and arrive through this thread's message loop.
    CoInitialize(nullptr);
    {
        // The inner block releases this pointer before CoUninitialize closes the apartment.
        CComPtr<IqoFdtDtmThread> thread;
        if (SUCCEEDED(thread.CoCreateInstance(start->threadClass, nullptr, CLSCTX_INPROC_SERVER)))
            CoMarshalInterThreadInterfaceInStream(__uuidof(IqoFdtDtmThread), thread, &start->thread);
        // Read before signalling, because the stream belongs to the starter from then on.
        const bool usable = start->thread != nullptr;
        // Signalled after a failure too, since the starter waits without a limit.
        SetEvent(start->started);
        if (usable) thread->Run();
    }
    CoUninitialize();
    return 0;
}

}  // namespace

bool CqoFDT_ThreadManagerImpl::ThreadMgr_StartThread() {
    if (m_hThread) return true;
    const auto start = std::make_shared<SThreadStartInfo>(
        SThreadStartInfo{Profile().threadClass, CreateEvent(nullptr, TRUE, FALSE, nullptr)});
    const ScopeExit closeEvent([&] { CloseHandle(start->started); });
    auto handedOver = std::make_unique<std::shared_ptr<SThreadStartInfo>>(start);
    const HANDLE thread = CreateThread(nullptr, 0, &MainThreadProc, handedOver.get(), 0, &m_threadId);
    if (!thread) return false;
    // From here the new thread deletes the holder; had CreateThread failed, the unique_ptr would
    // have done so.
    handedOver.release();
    // Stored before the wait, so that a start request coming in meanwhile finds a thread and does
    // not create a second one.
    m_hThread = thread;

    CComPtr<IqoFdtDtmThread> object;
    if (!WaitWithMessagePump(start->started, INFINITE) || !start->thread ||
        FAILED(CoGetInterfaceAndReleaseStream(start->thread, __uuidof(IqoFdtDtmThread),
                                              reinterpret_cast<void**>(&object)))) {
        // A stream means that the thread goes into Run and needs WM_QUIT to leave it. Without one
        // it skips Run and returns.
        if (start->thread) PostThreadMessageA(m_threadId, WM_QUIT, 0, 0);
        CloseHandle(std::exchange(m_hThread, nullptr));  // the thread ends by itself
        return false;
    }
    m_pThread = object;
    // Needs m_pThread, through which SendThreadEvent reaches the thread.
    SendAndWait(ETM_POINTER_DTM2, GetControllingUnknown());
    return true;
}

void CqoFDT_ThreadManagerImpl::ThreadMgr_StopThread() {
    if (!m_hThread) return;
    // The timer goes first, so no new refresh starts while the DTM pointer is being taken back.
    SetRefreshInterval(0);
    SendAndWait(ETM_POINTER_DTM2, nullptr);
    // Another call may have stopped it during the waits.
    const HANDLE thread = std::exchange(m_hThread, nullptr);
    // Released while the thread still serves its messages, hence before WM_QUIT.
    m_pThread.Release();
    if (!thread) return;
    // Posting fails only when the thread has ended. One that does not end in time does so by itself.
    if (PostThreadMessageA(m_threadId, WM_QUIT, 0, 0)) WaitForThread(m_threadId, thread);
    CloseHandle(thread);
}

// The number is the address of a PieceOfWork, which must exist until GoOn returns. The extra
// reference keeps the DTM object alive for as long.
HRESULT CqoFDT_ThreadManagerImpl::GoOnWithWork(ULONGLONG work) {
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    reinterpret_cast<PieceOfWork*>(static_cast<std::uintptr_t>(work))->GoOn(alive);
    return S_OK;
}

HRESULT CqoFDT_ThreadManagerImpl::SendThreadEvent(DWORD code, const VARIANT& data) {
    // The call may let ThreadMgr_StopThread in, which releases m_pThread; this copy keeps the
    // interface valid until the call is back.
    const CComPtr<IqoFdtDtmThread> thread = m_pThread;
    if (!thread) return E_FAIL;
    CComVariant unused;
    return thread->HandleEvent(CComVariant(code), data, &unused);
}

HRESULT CqoFDT_ThreadManagerImpl::SendThreadEventRecord(DWORD code, SParamUpdateInfo record) {
    CComVariant data;
    return record.ToVariant(&data) ? SendThreadEvent(code, data) : E_FAIL;
}

HRESULT CqoFDT_ThreadManagerImpl::SendAndWait(DWORD code, IUnknown* object) {
    const HANDLE stored = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    const ScopeExit closeEvent([&] { CloseHandle(stored); });
    CComVariant data;
    data.parray = SafeArrayCreateVector(VT_VARIANT, 0, 2);
    if (!data.parray) return E_OUTOFMEMORY;
    // Set once the array exists. From here the variant frees it on each way out, and before that
    // it is still empty.
    data.vt = VT_ARRAY | VT_VARIANT;
    // Element 0 is the event and element 1 the interface pointer. Windows handles have 32
    // significant bits, so the event fits a DWORD.
    const CComVariant elements[] = {CComVariant(static_cast<DWORD>(reinterpret_cast<std::uintptr_t>(stored))),
                                    CComVariant(object)};
    for (LONG i = 0; i < 2; ++i) {
        const HRESULT result = SafeArrayPutElement(data.parray, &i, &elements[i]);
        if (FAILED(result)) return result;
    }
    const HRESULT result = SendThreadEvent(code, data);
    // An event that was refused would not be signalled, so there is nothing to wait for.
    if (SUCCEEDED(result)) WaitForThread(m_threadId, stored);
    return result;
}

HRESULT CqoFDT_ThreadManagerImpl::SetRefreshInterval(DWORD milliseconds) {
    const CComPtr<IqoFdtDtmThread> thread = m_pThread;
    return thread ? thread->SetTimerInterval(CComVariant(milliseconds)) : E_FAIL;
}

HRESULT CqoFDT_ThreadManagerImpl::SuspendRefresh(LONG mode) {
    const CComQIPtr<IDtmThread> thread(m_pThread);
    return thread ? thread->StopParamUpdate(mode) : E_FAIL;
}
