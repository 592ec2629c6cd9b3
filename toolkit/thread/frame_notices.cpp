// Notices from the DTM thread to the frame.

#include "fdt/dtm.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"
#include "toolkit/thread/DtmThreadEvents.h"

using Thread = CqoFDT_DtmThreadImpl;

// Asks for the tag first and the frame second, so a DTM that is gone fails before the frame is
// touched. On success the caller owns both results. When just the frame is missing, the tag is
// already filled in, and the caller must free it even on E_FAIL; the callers here pass a CComBSTR,
// which does that.
HRESULT Thread::GetTagAndFrame(BSTR* systemTag, IDtmEvents** frame) {
    // A reference of its own keeps the DTM object alive through the call below, even if m_pDtm is
    // replaced meanwhile.
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    if (!dtm) return E_FAIL;
    const HRESULT result = dtm->GetSystemTag(systemTag);
    if (FAILED(result)) return result;
    *frame = CComQIPtr<IDtmEvents>(m_pFrame).Detach();
    return *frame ? S_OK : E_FAIL;
}

HRESULT Thread::CallFrameEvent(DWORD code, const VARIANT&) {
    CComBSTR tag;
    CComPtr<IDtmEvents> frame;
    const HRESULT result = GetTagAndFrame(&tag, &frame);
    if (FAILED(result)) return result;
    switch (code) {
        case ETM_FRAMEEVENT_FUNCTIONCHANGED:
            return frame->OnFunctionChanged(tag);
        case ETM_FRAMEEVENT_PREPAREDTORELEASE:
            return frame->OnPreparedToRelease(tag);
        case ETM_FRAMEEVENT_PREPAREDTORELEASECOMMUNICATION:
            return frame->OnPreparedToReleaseCommunication(tag);
        default:
            // A code without a case of its own ends up as a navigation notice, so a new code
            // routed to this method needs its case first.
            return frame->OnNavigation(tag);
    }
}

// Converts the data before it asks for the tag and the frame, so data that cannot become text
// fails without a call to either. The text stays owned by the local variant, and the frame gets it
// for the length of the call.
HRESULT Thread::CallFrameEventText(DWORD code, const VARIANT& data) {
    CComVariant text;
    HRESULT result = text.ChangeType(VT_BSTR, &data);
    if (FAILED(result)) return result;
    CComBSTR tag;
    CComPtr<IDtmEvents> frame;
    result = GetTagAndFrame(&tag, &frame);
    if (FAILED(result)) return result;
    switch (code) {
        case ETM_FRAMEEVENT_ERRORMESSAGE:
            return frame->OnErrorMessage(tag, text.bstrVal);
        case ETM_FRAMEEVENT_CHANNELFUNCTIONCHANGED:
            return frame->OnChannelFunctionChanged(tag, text.bstrVal);
        default:
            // As in CallFrameEvent, the default is a real notice: each code not named above is
            // printed.
            return frame->OnPrint(tag, text.bstrVal);
    }
}

// The frame is told only when the functions document differs from the one that it was told of last.
HRESULT Thread::NotifyFunctionChanged(DWORD code, const VARIANT& data) {
    const CComQIPtr<IDtm> dtm(m_pDtm);
    if (!dtm) return E_POINTER;
    const CComBSTR phase(
        u"<?xml version=\"1.0\" ?><FDT xmlns=\"x-schema:FDTOperationPhaseSchema.xml\"\t\t"
        u"operationPhase=\"notSupported\"/>");
    CComBSTR functions;
    HRESULT result = dtm->GetFunctions(phase, &functions);
    if (FAILED(result)) return result;
    if (functions == m_bsFunctions) return S_OK;
    m_bsFunctions = functions;
    LONG state = dsNOTHING;
    result = GetState(&state);
    // Below dsRUNNING the frame is not called, and the caller gets the result of GetState, which
    // is a success code if the state could be read.
    return SUCCEEDED(result) && state >= dsRUNNING ? CallFrameEvent(code, data) : result;
}

// The DTM is usually still going offline when this is asked for, which takes a while when the channel stays
// silent. A frame that has taken its channel back without waiting for the notice gets it too, and may use the
// next connection already.
HRESULT Thread::NotifyCommunicationReleased(DWORD code, const VARIANT& data) {
    constexpr int kAttempts = 30;
    constexpr DWORD kPause = 500;
    // Nobody signals this event. It gives WaitWithMessagePump something to wait for, so that each
    // round lasts its full pause while messages are still served.
    const HANDLE never = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    const ScopeExit close([&] { CloseHandle(never); });
    LONG state = dsNOTHING;
    HRESULT result = GetState(&state);
    // The state is read before the first pause, so a DTM that is not going offline is reported at
    // once. Otherwise there are at most 30 pauses of 500 ms, about 15 seconds, with a fresh look
    // at the state after each one.
    for (int i = 0; i < kAttempts && SUCCEEDED(result) && state == dsGOINGOFFLINE; ++i) {
        WaitWithMessagePump(never, kPause);  // the DTM object's events must not wait behind this
        result = GetState(&state);
    }
    if (FAILED(result)) return result;
    // S_FALSE passes SUCCEEDED, so a caller that must know whether the frame was told has to
    // compare with S_OK. Any state other than dsGOINGOFFLINE leads to the notice, also one that
    // belongs to a new connection.
    return state == dsGOINGOFFLINE ? S_FALSE : CallFrameEvent(code, data);
}

// Passes the document on unless the state lies strictly between dsZOMBIE and dsRUNNING; there it
// returns S_FALSE and the frame hears nothing. dsZOMBIE itself and dsRUNNING are outside that gap,
// so both still lead to a notice.
HRESULT Thread::NotifyParameterChanged(DWORD, const VARIANT& data) {
    CComVariant document;
    HRESULT result = document.ChangeType(VT_BSTR, &data);
    if (FAILED(result)) return result;
    LONG state = dsNOTHING;
    result = GetState(&state);
    if (FAILED(result)) return result;
    // What was stored counts also when the DTM was released right after it.
    if (state > dsZOMBIE && state < dsRUNNING) return S_FALSE;
    CComBSTR tag;
    CComPtr<IDtmEvents> frame;
    result = GetTagAndFrame(&tag, &frame);
    if (FAILED(result)) return result;
    // The frame's own result is dropped: S_OK means that the frame was called, not that it
    // accepted the document.
    frame->OnParameterChanged(tag, document.bstrVal);
    return S_OK;
}

HRESULT Thread::NotifyProgress(DWORD, const VARIANT& data) {
    CComBSTR tag;
    CComPtr<IDtmEvents> frame;
    const HRESULT result = GetTagAndFrame(&tag, &frame);
    if (FAILED(result)) return result;
    SqoFDT_ProgressMsgInfo progress;
    progress.FromVariant(data);  // fields that are missing stay empty
    return frame->OnProgress(tag, progress.m_bsText, static_cast<SHORT>(progress.m_nPercent),
                             progress.m_nMode);
}

// Takes whatever converts to an unsigned number and reduces it to the two values that a
// VARIANT_BOOL may have: 0 gives VARIANT_FALSE, and 1 or 5 gives VARIANT_TRUE, which is -1 and not
// 1.
HRESULT Thread::NotifyOnlineState(DWORD, const VARIANT& data) {
    CComVariant online;
    HRESULT result = online.ChangeType(VT_UI4, &data);
    if (FAILED(result)) return result;
    CComBSTR tag;
    CComPtr<IDtmEvents> frame;
    result = GetTagAndFrame(&tag, &frame);
    if (FAILED(result)) return result;
    frame->OnOnlineStateChanged(tag, online.ulVal ? VARIANT_TRUE : VARIANT_FALSE);
    return S_OK;
}

// Needs no system tag, because the invoke id alone is passed on. It therefore does without
// GetTagAndFrame and still works when the DTM pointer has been taken back.
HRESULT Thread::NotifyApplicationClosed(DWORD, const VARIANT& data) {
    CComVariant invokeId;
    const HRESULT result = invokeId.ChangeType(VT_BSTR, &data);
    if (FAILED(result)) return result;
    const CComQIPtr<IDtmEvents> frame(m_pFrame);
    if (!frame) return E_FAIL;
    frame->OnApplicationClosed(invokeId.bstrVal);
    return S_OK;
}

HRESULT Thread::NotifyStateChanged(DWORD, const VARIANT& data) {
    const CComPtr<IqoFdtBaseDTM> dtm = m_pDtm;
    if (!dtm) return E_FAIL;
    CComVariant document;
    HRESULT result = document.ChangeType(VT_BSTR, &data);
    if (FAILED(result)) return result;
    CComBSTR tag;
    result = dtm->GetSystemTag(&tag);
    if (FAILED(result)) return result;
    // State notices go through a separate interface, which is why GetTagAndFrame does not fit
    // here. A frame without it yields E_NOINTERFACE, while a missing DTM yields E_FAIL above.
    const CComQIPtr<IDtmStateEvents> frame(m_pFrame);
    if (!frame) return E_NOINTERFACE;
    frame->OnStateChanged(tag, document.bstrVal);
    return S_OK;
}
