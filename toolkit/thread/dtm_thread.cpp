// Events: how they arrive, and the message loop that carries them out.

#include "toolkit/include/qoFDT_DtmThreadImpl.h"

#include <algorithm>
#include <iterator>

#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/thread/DtmThreadEvents.h"
#include "toolkit/thread/Workers.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

namespace {

// The three numbers have to stay next to each other, because Run empties the queue by this range
// at its end.
constexpr UINT WM_DTMTHREAD_EVENT = WM_USER + 105;  // lParam: an EventBlock, which the receiver deletes
// Carries no block: its lParam is 0, and there is nothing to delete.
constexpr UINT WM_DTMTHREAD_NEXTREQUEST = WM_USER + 106;
constexpr UINT WM_DTMTHREAD_ONLINESTATE = WM_USER + 107;  // as WM_DTMTHREAD_EVENT, but comes first

// Calls the DTM thread from outside, which it serves also while its loop stands in an event.
class EventWorker : public CWorker {
public:
    // Runs on the sender's thread. An interface pointer may not simply cross into another
    // apartment, so it travels in a stream, from which Execute gets a pointer that is valid on the
    // worker's thread.
    EventWorker(IqoFdtDtmThread* thread, DWORD code, const VARIANT& data) : m_code(code), m_data(data) {
        CoMarshalInterThreadInterfaceInStream(__uuidof(IqoFdtDtmThread), thread, &m_thread);
    }
    void Execute(IFdtContainer*, IqoFdtBaseDTM*) override {
        CComPtr<IqoFdtDtmThread> thread;
        // The call releases the stream itself, hence the Detach: the smart pointer would otherwise
        // release it a second time.
        CoGetInterfaceAndReleaseStream(m_thread.Detach(), __uuidof(IqoFdtDtmThread),
                                       reinterpret_cast<void**>(&thread));
        if (thread) thread->HandleThreadMessage(m_code, m_data);
    }

private:
    CComPtr<IStream> m_thread;
    CComVariant m_code;
    CComVariant m_data;
};

// Holds its own copy of the data, since HandleEvent returns to the sender without waiting for the
// loop to get to the event.
struct SThreadEventBlock {
    DWORD code;
    CComVariant data;
};

// Takes whatever converts to an unsigned number: a VT_I4 of 3 and a string "3" both give 3. On
// failure `code` keeps its value.
HRESULT ToCode(const VARIANT& value, DWORD* code) {
    CComVariant number;
    const HRESULT result = number.ChangeType(VT_UI4, &value);
    if (SUCCEEDED(result)) *code = number.ulVal;
    return result;
}

void LogEvent(const char16_t* format, DWORD code) {
    // Answers to live values come several times a second and would fill the log.
    if (code != ETM_PARAMRESPONSE && IsLogEnabled())
        WriteLog(FormatText(format, EventCodeName(code).c_str()).c_str());
}

enum class Post { No, Yes, Checked };  // Checked: the sender learns when it could not be posted

}  // namespace

// A row splits the handling of an event: HandleEvent uses `accept` and `post`, HandleThreadMessage
// uses `carry`. Where `post` is No but `carry` is set, as with ETM_GO_ONLINE, HandleEvent does not
// post the event itself; `carry` runs when the code reaches HandleThreadMessage in another way.
struct CqoFDT_DtmThreadImpl::EventRow {
    using Handler = HRESULT (CqoFDT_DtmThreadImpl::*)(DWORD code, const VARIANT& data);
    DWORD code;
    Handler accept;  // at once, while the sender waits; null: nothing to check
    Post post;       // afterwards, to the message loop
    Handler carry;   // from the message loop
};

using Thread = CqoFDT_DtmThreadImpl;

// clang-format off
const Thread::EventRow Thread::kEvents[] = {
    {ETM_POINTER_DTM,                               &Thread::CheckPointer,       Post::Checked, &Thread::TakePointer},
    {ETM_POINTER_APP,                               &Thread::CheckPointer,       Post::Checked, &Thread::TakePointer},
    {ETM_UPLOAD,                                    &Thread::StartTransfer,      Post::No,      &Thread::ProcessNextRequest},
    {ETM_DOWNLOAD,                                  &Thread::StartTransfer,      Post::No,      &Thread::ProcessNextRequest},
    {ETM_CANCELUPDOWNLOAD,                          &Thread::CancelTransfer,     Post::No,      nullptr},
    {ETM_UPDATE_ADD,                                &Thread::ChangeLiveValues,   Post::No,      nullptr},
    {ETM_UPDATE_REMOVE,                             &Thread::ChangeLiveValues,   Post::No,      nullptr},
    {ETM_UPDATE_CHANGE,                             &Thread::ChangeLiveValues,   Post::No,      nullptr},
    {ETM_PARAMRESPONSE,                             &Thread::LiveValueAnswered,  Post::No,      nullptr},
    {ETM_GO_ONLINE,                                 &Thread::RequestOnlineState, Post::No,      &Thread::CarryGoOnline},
    {ETM_GO_OFFLINE,                                &Thread::RequestOnlineState, Post::No,      &Thread::CarryGoOffline},
    {ETM_FRAMEEVENT_FUNCTIONCHANGED,                nullptr,                     Post::Yes,     &Thread::NotifyFunctionChanged},
    {ETM_FRAMEEVENT_NAVIGATION,                     nullptr,                     Post::Yes,     &Thread::CallFrameEvent},
    {ETM_FRAMEEVENT_PREPAREDTORELEASE,              nullptr,                     Post::Yes,     &Thread::CallFrameEvent},
    {ETM_FRAMEEVENT_PREPAREDTORELEASECOMMUNICATION, nullptr,                     Post::Yes,     &Thread::NotifyCommunicationReleased},
    {ETM_FRAMEEVENT_PARAMETERCHANGED,               nullptr,                     Post::Yes,     &Thread::NotifyParameterChanged},
    {ETM_FRAMEEVENT_ERRORMESSAGE,                   nullptr,                     Post::Yes,     &Thread::CallFrameEventText},
    {ETM_FRAMEEVENT_CHANNELFUNCTIONCHANGED,         nullptr,                     Post::Yes,     &Thread::CallFrameEventText},
    {ETM_FRAMEEVENT_PRINT,                          nullptr,                     Post::Yes,     &Thread::CallFrameEventText},
    {ETM_FRAMEEVENT_PROGRESS,                       nullptr,                     Post::Yes,     &Thread::NotifyProgress},
    {ETM_FRAMEEVENT_ONLINESTATECHANGED,             nullptr,                     Post::Yes,     &Thread::NotifyOnlineState},
    {ETM_FRAMEEVENT_APPLICATIONCLOSED,              nullptr,                     Post::Yes,     &Thread::NotifyApplicationClosed},
    {ETM_DEVDATA_LIST,                              nullptr,                     Post::Yes,     &Thread::AccessDeviceData},
    {ETM_DEVDATA_READ,                              nullptr,                     Post::Yes,     &Thread::AccessDeviceData},
    {ETM_DEVDATA_WRITE,                             nullptr,                     Post::Yes,     &Thread::AccessDeviceData},
    {ETM_DEVDATA_CANCEL,                            &Thread::AccessDeviceData,   Post::No,      nullptr},
    {ETM_STATEREACHED_RUNNING,                      nullptr,                     Post::Yes,     &Thread::StateReached},
    {ETM_STATEREACHED_CONFIGURED,                   nullptr,                     Post::Yes,     &Thread::StateReached},
    {ETM_STATEREACHED_COMMUNICATIONSET,             nullptr,                     Post::Yes,     &Thread::StateReached},
    {ETM_STATEREACHED_ONLINE,                       nullptr,                     Post::Yes,     &Thread::StateReached},
    {ETM_STATEREACHED_DESTROYED,                    nullptr,                     Post::Yes,     &Thread::StateReached},
    {ETM_FRAMEEVENT_ONSTATECHANGED,                 nullptr,                     Post::Yes,     &Thread::NotifyStateChanged},
    {ETM_POINTER_DTM2,                              nullptr,                     Post::Checked, &Thread::TakePointerAndSignal},
    {ETM_POINTER_APP2,                              nullptr,                     Post::Checked, &Thread::TakePointerAndSignal},
    {ETM_ONLINEPARAMACTION,                         nullptr,                     Post::Checked, nullptr},  // only logged
};
// clang-format on

const Thread::EventRow* Thread::FindEvent(DWORD code) {
    // Null for a code without a row, for instance ETM_FRAMEEVENT_INVOKEDFUNCTIONFINISHED (23),
    // which HandleEvent then answers with S_FALSE.
    const auto row = std::ranges::find(kEvents, code, &EventRow::code);
    return row == std::end(kEvents) ? nullptr : row;
}

HRESULT Thread::HandleEvent(VARIANT code, VARIANT data, VARIANT*) {
    return Guarded([&] {
        DWORD event = 0;
        HRESULT result = ToCode(code, &event);
        if (FAILED(result)) return result;
        LogEvent(u"...HandleEvent(%s)", event);
        result = S_FALSE;
        if (const EventRow* row = FindEvent(event)) {
            result = row->accept ? (this->*row->accept)(event, data) : S_OK;
            // A failure of `accept` ends the event here. For ETM_POINTER_DTM, CheckPointer tests
            // the data, the event is posted, and the result of posting becomes the answer. For
            // ETM_FRAMEEVENT_PRINT, marked Yes, the sender gets S_OK even when posting fails.
            if (SUCCEEDED(result) && row->post != Post::No) {
                const HRESULT posted = PostThreadEvent(event, data);
                if (row->post == Post::Checked) result = posted;
            }
        }
        LogEvent(u"...end of HandleEvent(%s)", event);
        return result;
    });
}

// Reached from Run for posted events and from EventWorker for those that cannot wait for the loop.
// What the handler from the table returns goes no further.
HRESULT Thread::HandleThreadMessage(VARIANT code, VARIANT data) {
    return Guarded([&] {
        DWORD event = 0;
        const HRESULT result = ToCode(code, &event);
        if (FAILED(result)) return result;
        LogEvent(u"...HandleThreadMessage(%s)", event);
        BOOL handled = FALSE;
        // The hook comes first. If it fails or sets `handled`, the handler from the table is left
        // out.
        if (SUCCEEDED(HandleUserThreadMessage(code, data, &handled)) && !handled) {
            const EventRow* row = FindEvent(event);
            // Tells PostThreadEvent that the loop stands in a handler. It is a count and not a
            // flag, because a call served in the middle of one handler can come here again.
            const ScopedCount carrying(m_carrying);
            if (row && row->carry) (this->*row->carry)(event, data);
        }
        LogEvent(u"...end of HandleThreadMessage(%s)", event);
        return S_OK;
    });
}

// Leaves the flag as it came, FALSE, so that HandleThreadMessage goes on to the table.
HRESULT Thread::HandleUserThreadMessage(VARIANT, VARIANT, BOOL*) {
    return S_OK;
}

HRESULT Thread::Run() {
    m_threadId = GetCurrentThreadId();
    const auto carry = [this](const MSG& message) {
        // Takes over the block that PostThreadEvent released and frees it on the way out.
        const std::unique_ptr<SThreadEventBlock> block(reinterpret_cast<SThreadEventBlock*>(message.lParam));
        HandleThreadMessage(CComVariant(block->code), block->data);
    };
    // The frame may wait for the device inside the notice that comes next.
    const auto carryOnlineState = [&] {
        constexpr UINT kWanted = WM_DTMTHREAD_ONLINESTATE;
        MSG message;
        // PeekMessage can return WM_QUIT whatever the filter says. Looking without removing and
        // comparing the number leaves it in the queue for GetMessage, which ends the loop with it.
        while (PeekMessageA(&message, nullptr, kWanted, kWanted, PM_NOREMOVE) && message.message == kWanted) {
            PeekMessageA(&message, nullptr, kWanted, kWanted, PM_REMOVE);
            carry(message);
        }
    };
    MSG message{};
    while (GetMessageA(&message, nullptr, 0, 0)) {
        if (message.message == WM_DTMTHREAD_EVENT) {
            // Changes of the online state overtake events posted before them. With two events and
            // then an online state in the queue, the loop fetches the first event, carries out the
            // online state, then that event, then the second.
            carryOnlineState();
            carry(message);
        } else if (message.message == WM_DTMTHREAD_ONLINESTATE) {
            carry(message);
        } else if (message.message == WM_DTMTHREAD_NEXTREQUEST) {
            // Cleared here, on the loop's thread and before the next request is looked for;
            // OnServiceFinished merely posts the message.
            m_transferRunning = false;
            // This branch does not lead through HandleThreadMessage, so it has to count for
            // itself.
            const ScopedCount carrying(m_carrying);
            Guarded([&] { return ProcessNextRequest(0, CComVariant()); });
        } else {
            // Serves the windows of this thread, such as the hidden one by which COM brings calls
            // into a single-threaded apartment.
            DispatchMessageA(&message);
        }
    }
    // What nobody will carry out any more.
    while (PeekMessageA(&message, nullptr, WM_DTMTHREAD_EVENT, WM_DTMTHREAD_ONLINESTATE, PM_REMOVE))
        if (message.message == WM_DTMTHREAD_EVENT || message.message == WM_DTMTHREAD_ONLINESTATE)
            delete reinterpret_cast<SThreadEventBlock*>(message.lParam);
    return S_OK;
}

HRESULT Thread::PostThreadEvent(DWORD code, const VARIANT& data) {
    // These two get the message number that Run prefers. While a handler runs, the loop does not
    // read its queue, so a worker calls HandleThreadMessage from outside instead.
    const bool isFirst = code == ETM_GO_ONLINE || code == ETM_GO_OFFLINE;
    // The loop stands in a notice, in which the frame may wait for this.
    if (isFirst && m_carrying)
        return ExecuteWorkerThread(m_pFrame, m_pDtm, std::make_unique<EventWorker>(this, code, data));
    auto block = std::make_unique<SThreadEventBlock>(SThreadEventBlock{code, data});
    // Fails when the thread has ended or has no message queue; `block` still owns the data then
    // and deletes it on return.
    if (!PostThreadMessageA(m_threadId, isFirst ? WM_DTMTHREAD_ONLINESTATE : WM_DTMTHREAD_EVENT, 0,
                            reinterpret_cast<LPARAM>(block.get())))
        return E_FAIL;
    // After a successful post the loop owns the block and may have deleted it already, so this
    // gives up the pointer without touching what it points to.
    block.release();
    return S_OK;
}

HRESULT Thread::OnServiceFinished(BSTR, VARIANT, VARIANT) {
    // Posts instead of starting the next request here, so that it begins from the loop and not
    // inside this callback.
    PostThreadMessageA(m_threadId, WM_DTMTHREAD_NEXTREQUEST, 0, 0);
    return S_OK;
}

// --- The DTM object and the frame -----------------------------------------------------------------------

HRESULT Thread::CheckPointer(DWORD, const VARIANT& data) {
    // Tests the conversion while the sender waits, so that unsuitable data is refused at once.
    // TakePointer repeats it on the loop and keeps the pointer.
    CComVariant object;
    return object.ChangeType(VT_UNKNOWN, &data);
}

HRESULT Thread::TakePointer(DWORD code, const VARIANT& data) {
    CComVariant object;
    const HRESULT result = object.ChangeType(VT_UNKNOWN, &data);
    if (SUCCEEDED(result)) StorePointer(code, object.punkVal);
    return result;
}

HRESULT Thread::TakePointerAndSignal(DWORD code, const VARIANT& data) {
    const ArrayElements<VARIANT> elements(data, VT_VARIANT);
    if (FAILED(elements.Result()) || elements.size() < 2) return E_FAIL;
    CComVariant event;
    const HRESULT result = event.ChangeType(VT_UI4, &elements[0]);
    if (FAILED(result)) return result;
    // The type has to be VT_UNKNOWN as it stands, without conversion. A null pointer of that type
    // passes and clears the member.
    if (elements[1].vt != VT_UNKNOWN) return E_FAIL;
    StorePointer(code, elements[1].punkVal);
    // Comes after the pointer is stored, so that whoever waits for the event finds it in place.
    // With 0 there is no event to set. A 32-bit number is enough, since Windows handles have no
    // more significant bits.
    if (event.ulVal) SetEvent(reinterpret_cast<HANDLE>(std::uintptr_t{event.ulVal}));
    return S_OK;
}

void Thread::StorePointer(DWORD code, IUnknown* object) {
    // The other codes that lead here are ETM_POINTER_APP and ETM_POINTER_APP2. A null object, or
    // one without the wanted interface, leaves the member null.
    if (code == ETM_POINTER_DTM || code == ETM_POINTER_DTM2)
        m_pDtm = CComQIPtr<IqoFdtBaseDTM>(object);
    else
        m_pFrame = CComQIPtr<IFdtContainer>(object);
}

HRESULT Thread::GetState(LONG* state) {
    // The local reference keeps the object alive if m_pDtm is replaced during the call.
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    return dtm ? dtm->GetDTMState(state) : E_FAIL;
}

HRESULT Thread::RaiseDtmEvent(DWORD code, const VARIANT& data) {
    const CComQIPtr<IqoFdtDtmEvents> events(m_pDtm);
    return events ? events->OnDtmEvent(CComVariant(code), data) : E_FAIL;
}

HRESULT Thread::StateReached(DWORD code, const VARIANT& data) {
    // The numbers passed to OnDtmEvent lie 36 higher, in the same order: ETM_STATEREACHED_RUNNING,
    // 28, goes out as 64 and ETM_STATEREACHED_DESTROYED, 32, as 68. Renumbering the codes would
    // change what the DTM receives.
    CallAsWork(m_pDtm, &IqoFdtDtmEvents::OnDtmEvent, CComVariant(code + 36), CComVariant(data));
    return S_OK;
}

// Stands in both handler columns of the table: ETM_DEVDATA_CANCEL comes here at once, while the
// sender waits, and so does not queue behind other events; list, read and write come from the
// loop.
HRESULT Thread::AccessDeviceData(DWORD code, const VARIANT& data) {
    const CComQIPtr<IqoSdaHandler> handler(m_pDtm);
    if (!handler) return S_OK;
    if (code == ETM_DEVDATA_READ) return CallAsWork(m_pDtm, &IqoSdaHandler::ProcessReadRequest, data);
    if (code == ETM_DEVDATA_WRITE) return CallAsWork(m_pDtm, &IqoSdaHandler::ProcessWriteRequest, data);
    // List and cancel need just the invoke id. The variant owns the converted string until the
    // call below has returned.
    CComVariant invokeId;
    const HRESULT result = invokeId.ChangeType(VT_BSTR, &data);
    if (FAILED(result)) return result;
    return code == ETM_DEVDATA_LIST ? handler->ProcessItemListRequest(invokeId.bstrVal)
                                    : handler->ProcessCancelRequest(invokeId.bstrVal);
}
