// Going online and offline on the DTM thread.

#include <algorithm>

#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"
#include "toolkit/thread/DtmThreadEvents.h"

using Thread = CqoFDT_DtmThreadImpl;

// The DTM is "going" before the sender's call returns, so that a second request is refused.
HRESULT Thread::RequestOnlineState(DWORD code, const VARIANT& data) {
    // Any code but ETM_GO_ONLINE counts as a request to go offline.
    const bool online = code == ETM_GO_ONLINE;
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    if (!dtm) return E_FAIL;
    LONG state = dsNOTHING;
    HRESULT result = dtm->GetDTMState(&state);
    if (FAILED(result)) return result;
    const auto isWanted = [](const auto& transfer) { return transfer->isWanted; };
    // A transfer that is still wanted blocks going offline, but not going online.
    if (!online && std::ranges::any_of(m_transfers, isWanted)) return E_FAIL;
    // Asking twice to go offline succeeds without a second event. Asking twice to go online fails
    // at the next check, since the state is then dsGOINGONLINE and no longer dsCOMMUNICATIONSET.
    if (!online && state == dsGOINGOFFLINE) return S_OK;
    if (state != (online ? dsCOMMUNICATIONSET : dsONLINE)) return E_FAIL;
    // Set before posting, because GoOnline and GoOffline do nothing and return S_FALSE unless they
    // find the DTM in this state.
    result = dtm->UpdateDTMState(online ? dsGOINGONLINE : dsGOINGOFFLINE);
    if (FAILED(result)) return result;
    result = PostThreadEvent(code, data);
    // With no event on its way nothing would end the transition, so the state read above is put
    // back.
    if (FAILED(result)) dtm->UpdateDTMState(state);
    return result;
}

// The data is an event handle as a number, or 0 when nobody waits. The event is set whatever
// GoOnline achieved, so the waiting side must look at the DTM's state to learn the outcome.
HRESULT Thread::CarryGoOnline(DWORD, const VARIANT& data) {
    CComVariant event;
    const HRESULT result = event.ChangeType(VT_UI4, &data);
    if (FAILED(result)) return result;
    GoOnline();
    if (event.ulVal) SetEvent(reinterpret_cast<HANDLE>(std::uintptr_t{event.ulVal}));
    return S_OK;
}

HRESULT Thread::CarryGoOffline(DWORD, const VARIANT&) {
    return GoOffline();
}

// Ends the transition, unless the frame or the device's answer was quicker: a DTM that has given its channel
// back meanwhile, or is connected, must not be told otherwise.
void Thread::EndTransition(LONG transition, LONG end) {
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    LONG state = dsNOTHING;
    if (SUCCEEDED(GetState(&state)) && state == transition) dtm->UpdateDTMState(end);
}

// An empty m_vServiceId means that no notices are subscribed, so repeated calls do no harm. The id
// is cleared even if the service is gone or refuses, which lets the next GoOnline subscribe
// afresh.
void Thread::EndServiceNotices() {
    if (m_vServiceId.vt == VT_EMPTY) return;
    VARIANT_BOOL done = VARIANT_FALSE;
    if (const CComQIPtr<IqoFDTGenericCommService> service(m_pDtm); service)
        service->UnadviseEventSink(m_vServiceId, &done);
    m_vServiceId.Clear();
}

// Connects the client, subscribes to the service's notices and then enables the channels; a DTM
// object lacking one of these interfaces skips that step. Success leaves the state at
// dsGOINGONLINE, as nothing here sets dsONLINE.
HRESULT Thread::GoOnline() {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
        LONG state = dsNOTHING;
        const HRESULT result = GetState(&state);
        if (FAILED(result)) return result;
        if (state != dsGOINGONLINE) return S_FALSE;

        if (const CComQIPtr<IqoFdtCommClientOnlineState> client(dtm); client) {
            VARIANT_BOOL connected = VARIANT_FALSE;
            // A call that succeeds without a connection counts as a failure too. The state falls
            // back to dsCOMMUNICATIONSET, from which going online can be requested again.
            if (FAILED(CallAsWork(dtm, &IqoFdtCommClientOnlineState::GoOnline, &connected)) || !connected) {
                EndTransition(dsGOINGONLINE, dsCOMMUNICATIONSET);
                return S_FALSE;
            }
        }
        EndServiceNotices();  // of an attempt that the device never answered, on the same connection
        // Subscribed before communication is enabled, so that no early notice is missed.
        if (const CComQIPtr<IqoFDTGenericCommService> service(dtm); service) {
            VARIANT_BOOL done = VARIANT_FALSE;
            service->AdviseEventSink(static_cast<IDtmThread*>(this), m_vServiceId.Out(), &done);
        }
        if (const CComQIPtr<IqoFdtChannelContainer4> channels(dtm); channels) {
            if (FAILED(CallAsWork(dtm, &IqoFdtChannelContainer4::EnableCommunication)))
                EndTransition(dsGOINGONLINE, dsCOMMUNICATIONSET);
        }
        return S_OK;
    });
}

// Runs the steps of GoOnline with the notices ended first, so this object no longer hears the
// service while the connection is taken down.
HRESULT Thread::GoOffline() {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
        LONG state = dsNOTHING;
        const HRESULT result = GetState(&state);
        if (FAILED(result)) return result;
        if (state != dsGOINGOFFLINE) return S_FALSE;

        EndServiceNotices();
        if (const CComQIPtr<IqoFdtCommClientOnlineState> client(dtm); client) {
            VARIANT_BOOL done = VARIANT_FALSE;
            if (FAILED(CallAsWork(dtm, &IqoFdtCommClientOnlineState::GoOffline, &done))) {
                EndTransition(dsGOINGOFFLINE, dsONLINE);
                return S_FALSE;
            }
        }
        if (const CComQIPtr<IqoFdtChannelContainer4> channels(dtm); channels) {
            // Both the call and this flag must report success: a call that succeeds but leaves the
            // flag false puts the DTM back to dsONLINE.
            VARIANT_BOOL ended = VARIANT_FALSE;
            const bool offline =
                SUCCEEDED(CallAsWork(dtm, &IqoFdtChannelContainer4::DisableCommunication, &ended)) && ended;
            // A channel that refuses keeps the DTM online, unless the device is already disconnected.
            EndTransition(dsGOINGOFFLINE, offline ? dsCOMMUNICATIONSET : dsONLINE);
        }
        return S_OK;
    });
}
