#include "toolkit/include/Workers.h"

#include "toolkit/include/interfaces/UserInterfaces.h"

namespace {

constexpr DWORD kMessageStateReached = 10003;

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

struct SWorkerStartInfo {
    TravellingPointer frame;
    TravellingPointer dtm;
    std::unique_ptr<CWorker> worker;
};

DWORD WorkerThreadProc(void* parameter) {
    CoInitialize(nullptr);
    {
        const std::unique_ptr<SWorkerStartInfo> start(static_cast<SWorkerStartInfo*>(parameter));
        const auto frame = start->frame.Unpack<IFdtContainer>();
        const auto dtm = start->dtm.Unpack<IqoFdtBaseDTM>();
        Guarded([&] {
            if (frame && dtm) start->worker->Execute(frame, dtm);
            return S_OK;
        });
        start->worker.reset();
    }
    CoUninitialize();
    return 0;
}

}  // namespace

HRESULT ExecuteWorkerThread(IUnknown* frame, IUnknown* dtm, std::unique_ptr<CWorker> worker) {
    if (!worker) return E_INVALIDARG;
    auto start = std::make_unique<SWorkerStartInfo>();
    start->worker = std::move(worker);
    if (!start->frame.Pack<IFdtContainer>(frame) || !start->dtm.Pack<IqoFdtBaseDTM>(dtm)) return E_FAIL;
    const HANDLE thread = CreateThread(nullptr, 0, &WorkerThreadProc, start.get(), 0, nullptr);
    if (!thread) return E_FAIL;
    start.release();
    CloseHandle(thread);
    return S_OK;
}

void CProgressMessageWorker::Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) {
    CComBSTR tag;
    const CComQIPtr<IDtmEvents> events(frame);
    if (events && SUCCEEDED(dtm->GetSystemTag(&tag))) events->OnProgress(tag, m_text, m_percent, m_mode);
}

void COnStateChangedWorker::Execute(IFdtContainer* frame, IqoFdtBaseDTM* dtm) {
    CComBSTR tag;
    const CComQIPtr<IDtmStateEvents> events(frame);
    if (!events || FAILED(dtm->GetSystemTag(&tag))) return;
    events->OnStateChanged(tag, m_document);
    if (m_done) SetEvent(m_done);
}

void CActiveXMessageWorker::Execute(IFdtContainer*, IqoFdtBaseDTM* dtm) {
    const CComQIPtr<IqoFdtActiveXContainer> pages(dtm);
    if (pages) pages->FireActiveXMessage(CComVariant(kMessageStateReached), CComVariant(m_value));
}

void CStateReachedWorker::Execute(IFdtContainer*, IqoFdtBaseDTM* dtm) {
    const CComQIPtr<IqoFdtDtmEvents> events(dtm);
    if (events) events->OnDtmEvent(m_code, m_data);
}
