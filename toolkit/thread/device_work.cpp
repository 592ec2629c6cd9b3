#include "toolkit/include/DeviceWork.h"

#include "platform/window/input.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/thread/PieceOfWork.h"

namespace {

thread_local PieceOfWork* innermost = nullptr;  // that runs on this thread
thread_local PieceOfWork* latest = nullptr;     // the same, also inside a call of the frame

bool IsSignalled(HANDLE handle) {
    return WaitForSingleObject(handle, 0) == WAIT_OBJECT_0;
}

}  // namespace

// --- On the frame's thread --------------------------------------------------------------------------------

void PieceOfWork::GoOn(IUnknown* dtm) {
    m_dtm = dtm;
    const ScopedValue isInnermost(innermost, this);
    m_outer = latest;
    const ScopedValue isLatest(latest, this);
    m_depth = GetServingDepth();
    if (!IsThreadAFiber()) ConvertThreadToFiber(nullptr);
    m_caller = GetCurrentFiber();
    if (!m_fiber) m_fiber = CreateFiber(0, &Run, this);
    if (!m_fiber) {  // without memory for a stack it waits here, as everybody else does
        innermost = nullptr;
        return DoTask();
    }
    SwitchToFiber(m_fiber);
    if (m_hasEnded) DeleteFiber(m_fiber);
}

void PieceOfWork::Run(void* parameter) {
    PieceOfWork* const work = static_cast<PieceOfWork*>(parameter);
    work->DoTask();
    SwitchToFiber(work->m_caller);
}

void PieceOfWork::DoTask() {
    // What the task holds belongs to this thread.
    const DeviceTask task = std::exchange(m_task, nullptr);
    m_result = Guarded([&] { return task(m_dtm); });
    m_hasEnded = true;
}

// What is served in the middle of the work, a call or a user's click, is no part of it: it must have returned
// before the work can leave.
PieceOfWork* PieceOfWork::Current() {
    return innermost && innermost->m_depth == GetServingDepth() ? innermost : nullptr;
}

bool PieceOfWork::IsInterrupted(IUnknown* dtm) {
    const PieceOfWork* work = latest;
    while (work && !CComPtr<IUnknown>(work->m_dtm).IsEqualObject(dtm)) work = work->m_outer;
    return work;
}

OutsideWork::OutsideWork() : m_interrupted(std::exchange(innermost, nullptr)) {}

OutsideWork::~OutsideWork() {
    innermost = m_interrupted;
}

// Work leaves this thread when it waits. Everything else returns to its caller.
bool DoesWorkWaitForThis(IUnknown* dtm) {
    const CComQIPtr<IDtmWork> object(dtm);
    return !PieceOfWork::Current() &&
           (PieceOfWork::IsInterrupted(dtm) || (object && object->DoesThreadWaitForThis()));
}

bool PieceOfWork::Wait(HANDLE handle, DWORD milliseconds) {
    if (IsSignalled(handle)) return true;
    // When this thread was too busy to take an answer in, the time counts once more.
    for (int attempt = 0; attempt < 2; ++attempt) {
        const DWORD begin = GetTickCount();
        m_handle = handle;
        m_milliseconds = milliseconds;
        SwitchToFiber(m_caller);
        if (m_signalled || IsSignalled(handle)) return true;
        const DWORD late = GetTickCount() - begin - milliseconds;
        if (late <= milliseconds / 10) break;
    }
    return false;
}

bool WaitFor(HANDLE handle, DWORD milliseconds) {
    PieceOfWork* const work = PieceOfWork::Current();
    return work ? work->Wait(handle, milliseconds) : WaitWithMessagePump(handle, milliseconds);
}

void Pause(DWORD milliseconds) {
    const HANDLE never = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    const ScopeExit close([&] { CloseHandle(never); });
    WaitFor(never, milliseconds);
}

void BeginWork(IUnknown* dtm, DeviceTask task) {
    const CComQIPtr<IDtmWork> object(dtm);
    const auto work = std::make_shared<PieceOfWork>([task = std::move(task)](IUnknown* unknown) {
        const InputAtWork isAtWork;
        return task(unknown);
    });
    for (;;) {
        work->GoOn(dtm);
        if (work->HasEnded() || (object && SUCCEEDED(object->HaveWorkDone(work)))) return;
        work->WaitInItsPlace();  // there is no thread for it
    }
}

// --- On the thread that has it done -----------------------------------------------------------------------

void PieceOfWork::WaitInItsPlace() {
    DWORD index = 0;
    m_signalled = CoWaitForMultipleHandles(0, m_milliseconds, 1, &m_handle, &index) == S_OK;
}

HRESULT RunWork(IUnknown* dtm, DeviceTask task) {
    return RunWork(dtm, std::make_shared<PieceOfWork>(std::move(task)));
}

HRESULT RunWork(IUnknown* dtm, const std::shared_ptr<PieceOfWork>& work) {
    const CComQIPtr<IDtmWork> object(dtm);
    if (!object) return E_NOINTERFACE;
    while (!work->HasEnded()) {
        if (work->HasBegun()) work->WaitInItsPlace();
        const HRESULT result = object->GoOnWithWork(reinterpret_cast<std::uintptr_t>(work.get()));
        if (SUCCEEDED(result)) continue;
        // The frame's thread has ended. What stands on the work's stack will never run, but refers to this.
        if (work->HasBegun()) new std::shared_ptr(work);
        return result;
    }
    return work->Result();
}
