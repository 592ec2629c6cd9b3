#include "toolkit/thread/Workers.h"

#include <mutex>

#include "toolkit/include/PageMessages.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

namespace {

// A pointer on its way to another thread; given back when nobody takes it there.
class TravellingPointer {
public:
    template <class Interface>
    bool Pack(IUnknown* object) {
        const CComQIPtr<Interface> pointer(object);
        return pointer &&
               SUCCEEDED(CoMarshalInterThreadInterfaceInStream(__uuidof(Interface), pointer, &m_stream));
    }
    template <class Interface>
    CComPtr<Interface> Unpack() {
        CComPtr<Interface> pointer;
        CoGetInterfaceAndReleaseStream(m_stream.Detach(), __uuidof(Interface),
                                       reinterpret_cast<void**>(&pointer));
        return pointer;
    }

private:
    CComPtr<IStream> m_stream;
};

}  // namespace

struct WorkerThread::Job {
    TravellingPointer frame;
    TravellingPointer dtm;
    std::unique_ptr<CWorker> worker;
};

// Where the thread finds its next job.
class WorkerThread::Desk {
public:
    explicit Desk(std::unique_ptr<Job> first) : m_next(std::move(first)) {}
    Desk(const Desk&) = delete;
    Desk& operator=(const Desk&) = delete;
    ~Desk() { CloseHandle(m_come); }

    // False when the thread is busy or has gone; `job` is as it was then.
    bool Take(std::unique_ptr<Job>& job) {
        const std::lock_guard lock(m_mutex);
        if (!m_idle || m_next) return false;
        m_next = std::move(job);
        SetEvent(m_come);
        return true;
    }
    void Close() {
        const std::lock_guard lock(m_mutex);
        m_closed = true;
        SetEvent(m_come);
    }

    static DWORD Run(void* parameter) {
        const std::unique_ptr<std::shared_ptr<Desk>> desk(static_cast<std::shared_ptr<Desk>*>(parameter));
        CoInitialize(nullptr);
        while (const std::unique_ptr<Job> job = (*desk)->Next()) (*desk)->Carry(*job);
        CoUninitialize();
        return 0;
    }

private:
    // Nothing when none came for a while: the thread ends.
    std::unique_ptr<Job> Next() {
        constexpr DWORD kPatience = 1000;
        if (!IsClosed()) WaitWithMessagePump(m_come, kPatience);
        const std::lock_guard lock(m_mutex);
        m_idle = false;
        return std::move(m_next);
    }
    bool IsClosed() {
        const std::lock_guard lock(m_mutex);
        return m_closed;
    }
    void Carry(Job& job) {
        {
            const auto frame = job.frame.Unpack<IFdtContainer>();
            const auto dtm = job.dtm.Unpack<IqoFdtBaseDTM>();
            Guarded([&] {
                if (frame && dtm) job.worker->Execute(frame, dtm);
                return S_OK;
            });
        }
        {
            const std::lock_guard lock(m_mutex);
            m_idle = true;
        }
        job.worker.reset();  // which may tell that the next one can come
    }

    std::mutex m_mutex;
    std::unique_ptr<Job> m_next;
    bool m_idle = false;    // waits for the next job
    bool m_closed = false;  // by the owner
    const HANDLE m_come = CreateEvent(nullptr, FALSE, TRUE, nullptr);
};

WorkerThread::~WorkerThread() {
    Leave();
}

void WorkerThread::Leave() {
    if (const auto desk = std::exchange(m_desk, nullptr)) desk->Close();
}

HRESULT WorkerThread::Execute(IUnknown* frame, IUnknown* dtm, std::unique_ptr<CWorker> worker) {
    if (!worker) return E_INVALIDARG;
    auto job = std::make_unique<Job>();
    job->worker = std::move(worker);
    if (!job->frame.Pack<IFdtContainer>(frame) || !job->dtm.Pack<IqoFdtBaseDTM>(dtm)) return E_FAIL;
    if (m_desk && m_desk->Take(job)) return S_OK;
    Leave();
    const auto desk = std::make_shared<Desk>(std::move(job));
    auto handedOver = std::make_unique<std::shared_ptr<Desk>>(desk);
    const HANDLE thread = CreateThread(nullptr, 0, &Desk::Run, handedOver.get(), 0, nullptr);
    if (!thread) return E_FAIL;
    handedOver.release();
    CloseHandle(thread);
    m_desk = desk;
    return S_OK;
}

HRESULT ExecuteWorkerThread(IUnknown* frame, IUnknown* dtm, std::unique_ptr<CWorker> worker) {
    return WorkerThread().Execute(frame, dtm, std::move(worker));
}

void CProgressMessageWorker::Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) {
    CComBSTR tag;
    const CComQIPtr<IDtmEvents> events(frame);
    const bool canTell = events && SUCCEEDED(dtm->GetSystemTag(&tag));
    for (auto next = std::exchange(m_first, std::nullopt); next; next = m_texts->Next())
        if (canTell) events->OnProgress(tag, next->text, next->percent, next->mode);
}

void COnStateChangedWorker::Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) {
    CComBSTR tag;
    const CComQIPtr<IDtmStateEvents> events(frame);
    if (!events || FAILED(dtm->GetSystemTag(&tag))) return;
    events->OnStateChanged(tag, m_document);
    if (m_done) SetEvent(m_done);
}

void CActiveXMessageWorker::Execute(IFdtContainer*, IqoFdtBaseDTM* dtm) {
    const CComVariant message(AXM_STATE_REACHED), state(m_value);
    CallAsWork(dtm, &IqoFdtActiveXContainer::FireActiveXMessage, message, state);
}

void CStateReachedWorker::Execute(IFdtContainer*, IqoFdtBaseDTM* dtm) {
    CallAsWork(dtm, &IqoFdtDtmEvents::OnDtmEvent, m_code, m_data);
}
