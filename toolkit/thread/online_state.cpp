// Going online and offline on the DTM thread.

#include "toolkit/include/DtmThreadEvents.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"

using Thread = CqoFDT_DtmThreadImpl;

// The DTM is "going" before the sender's call returns, so that a second request is refused.
HRESULT Thread::RequestOnlineState(DWORD code, const VARIANT& data) {
    const bool online = code == ETM_GO_ONLINE;
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    if (!dtm) return E_FAIL;
    LONG state = dsNOTHING;
    HRESULT result = dtm->GetDTMState(&state);
    if (FAILED(result)) return result;
    if (!online && m_current) return E_FAIL;
    if (!online && state == dsGOINGOFFLINE) return S_OK;
    if (state != (online ? dsCOMMUNICATIONSET : dsONLINE)) return E_FAIL;
    result = dtm->UpdateDTMState(online ? dsGOINGONLINE : dsGOINGOFFLINE);
    if (FAILED(result)) return result;
    result = PostThreadEvent(code, data);
    if (FAILED(result)) dtm->UpdateDTMState(state);
    return result;
}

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

HRESULT Thread::GoOnline() {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
        LONG state = dsNOTHING;
        const HRESULT result = GetState(&state);
        if (FAILED(result)) return result;
        if (state != dsGOINGONLINE) return S_FALSE;

        if (const CComQIPtr<IqoFdtCommClientOnlineState> client(dtm); client) {
            VARIANT_BOOL connected = VARIANT_FALSE;
            if (FAILED(client->GoOnline(&connected)) || !connected) {
                dtm->UpdateDTMState(dsCOMMUNICATIONSET);
                return S_FALSE;
            }
        }
        if (const CComQIPtr<IqoFDTGenericCommService> service(dtm); service) {
            VARIANT_BOOL done = VARIANT_FALSE;
            service->AdviseEventSink(static_cast<IDtmThread*>(this), m_vServiceId.Out(), &done);
        }
        if (const CComQIPtr<IqoFdtChannelContainer4> channels(dtm); channels) {
            if (FAILED(channels->EnableCommunication())) return dtm->UpdateDTMState(dsCOMMUNICATIONSET);
        }
        return S_OK;
    });
}

HRESULT Thread::GoOffline() {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
        LONG state = dsNOTHING;
        const HRESULT result = GetState(&state);
        if (FAILED(result)) return result;
        if (state != dsGOINGOFFLINE) return S_FALSE;

        if (m_vServiceId.vt != VT_EMPTY) {
            VARIANT_BOOL done = VARIANT_FALSE;
            if (const CComQIPtr<IqoFDTGenericCommService> service(dtm); service)
                service->UnadviseEventSink(m_vServiceId, &done);
            m_vServiceId.Clear();
        }
        // Once the device is disconnected the next call may already take the DTM online again.
        const auto endIn = [&](LONG end) {
            if (SUCCEEDED(GetState(&state)) && state == dsGOINGOFFLINE) dtm->UpdateDTMState(end);
        };
        if (const CComQIPtr<IqoFdtCommClientOnlineState> client(dtm); client) {
            VARIANT_BOOL done = VARIANT_FALSE;
            if (FAILED(client->GoOffline(&done))) {
                endIn(dsONLINE);
                return S_FALSE;
            }
        }
        if (const CComQIPtr<IqoFdtChannelContainer4> channels(dtm); channels) {
            VARIANT_BOOL ended = VARIANT_FALSE;
            const bool offline = SUCCEEDED(channels->DisableCommunication(&ended)) && ended;
            // A channel that refuses keeps the DTM online, unless the device is already disconnected.
            endIn(offline ? dsCOMMUNICATIONSET : dsONLINE);
        }
        m_transferRunning = false;
        return S_OK;
    });
}
