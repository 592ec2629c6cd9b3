// The state of the life cycle, and what a change of it sets off.

#include <algorithm>
#include <iterator>

#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/thread/PieceOfWork.h"
#include "toolkit/thread/Workers.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Dtm = CqoFDT_BaseDTMImpl;

namespace {

constexpr DWORD kRefreshInterval = 100;  // ms, while online
constexpr DWORD kNoticeTimeout = 10000;

// States that the DTM reports to itself when it has reached them, as events.
struct ReachedState {
    LONG state;
    LONG event;
};
constexpr ReachedState kReached[] = {
    {dsRUNNING, 64}, {dsCONFIGURED, 65}, {dsCOMMUNICATIONSET, 66}, {dsONLINE, 67}, {dsDESTROYED, 68}};

// Names in the document of a state transition; null for states that frames are not told of.
const char16_t* TransitionName(LONG state) {
    constexpr const char16_t* kNames[] = {u"communicationSet", u"goingOnline", u"goingOffline", u"online"};
    return state >= dsCOMMUNICATIONSET && state <= dsONLINE ? kNames[state - dsCOMMUNICATIONSET] : nullptr;
}

}  // namespace

HRESULT Dtm::GetDTMState(LONG* state) {
    if (!state) return E_INVALIDARG;
    *state = m_eDtmState;
    return S_OK;
}

HRESULT Dtm::UpdateDTMState(LONG state) {
    const LONG old = m_eDtmState;
    if (state == old) return S_OK;
    return Guarded([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        if (state == dsCONFIGURED && old < dsCONFIGURED) {
            if (m_loadedDataSet) Broadcast(CComVariant(AXM_CONFIGURED), CComVariant());
            SendThreadEvent(ETM_FRAMEEVENT_FUNCTIONCHANGED, CComVariant());
        }
        if (state == dsCOMMUNICATIONSET && old == dsCONFIGURED) ClearDisplayValues();
        // The frame may be asked much before its call returns, and what is queued must not connect meanwhile.
        if (state == dsGOINGOFFLINE && m_givesChannelBack) OnCommunicationReleased();
        m_eDtmState = state;
        UpdateRefreshTimer(old, state);
        FireSetDTMState();
        if (m_eDtmState == state) {  // others may have changed it again during the calls, and told so
            UpdateOnlineStableEvent(old, state);
            ReportOnlineState(old, state);
            if (state == dsGOINGONLINE) LimitConnecting();
        }
        PostStateReached(old, state);
        return S_OK;
    });
}

// What the last device had told is worth nothing with the next one.
void Dtm::ClearDisplayValues() {
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    for (LONG index = 0; const ParInfo* own = handler.Parameters().At(index); ++index)
        if (own->m_vDisplayValue->vt != VT_EMPTY)
            handler.SetParamAttributes(own->m_dwId, PA_DISPLAY_VALUE, {});
}

HRESULT Dtm::UpdateRefreshTimer(LONG oldState, LONG newState) {
    if ((oldState == dsONLINE) == (newState == dsONLINE)) return S_OK;
    return SetRefreshInterval(newState == dsONLINE ? kRefreshInterval : 0);
}

HRESULT Dtm::FireSetDTMState() {
    return FunctionContainer().FireSetDTMState(m_eDtmState);
}

HRESULT Dtm::UpdateOnlineStableEvent(LONG, LONG newState) {
    if (newState == dsCOMMUNICATIONSET || newState == dsONLINE) SetEvent(m_hOnlineStable);
    if (newState == dsGOINGONLINE || newState == dsGOINGOFFLINE) ResetEvent(m_hOnlineStable);
    return S_OK;
}

HRESULT Dtm::ReportOnlineState(LONG oldState, LONG newState) {
    if (m_frame121 && CComQIPtr<IDtmStateEvents>(m_pFrame)) return SendStateTransition(newState, oldState);
    if ((oldState == dsONLINE) == (newState == dsONLINE)) return S_OK;
    return SendThreadEvent(ETM_FRAMEEVENT_ONLINESTATECHANGED, CComVariant(DWORD{newState == dsONLINE}));
}

HRESULT Dtm::PostStateReached(LONG oldState, LONG newState) {
    const auto reached = std::ranges::find(kReached, newState, &ReachedState::state);
    if (reached == std::end(kReached)) return S_OK;
    if (newState == dsRUNNING) FlushDeferredErrorMessages();
    if (newState == dsCONFIGURED) ForgetVerification();
    return StartWorker(
        std::make_unique<CStateReachedWorker>(CComVariant(reached->event), CComVariant(oldState)));
}

// Right at the change: the worker that reports it may come after the next device has been verified.
void Dtm::ForgetVerification() {
    VARIANT_BOOL done = VARIANT_FALSE;
    CommunicationClient().SetDeviceVerificationStatus(CComVariant(LONG{VERIFICATION_UNKNOWN}), &done);
}

HRESULT Dtm::OnStateReached(LONG event) {
    if (std::ranges::find(kReached, event, &ReachedState::event) == std::end(kReached)) return E_INVALIDARG;
    if (event == EVENT_ONLINE_REACHED) {
        VARIANT_BOOL passed = VARIANT_FALSE;
        CommunicationClient().VerifyDevice(&passed);
        Broadcast(CComVariant(AXM_VERIFIED), CComVariant(passed));
    }
    return StartWorker(std::make_unique<CActiveXMessageWorker>(static_cast<DWORD>(event)));
}

HRESULT Dtm::StartWorker(std::unique_ptr<CWorker> worker) {
    return m_workers.Execute(m_pFrame, GetControllingUnknown(), std::move(worker));
}

HRESULT Dtm::StartWork(DeviceTask task) {
    return HaveWorkDone(std::make_shared<PieceOfWork>(std::move(task)));
}

HRESULT Dtm::HaveWorkDone(std::shared_ptr<PieceOfWork> work) {
    return StartWorker(std::make_unique<DeviceWorker>(std::move(work)));
}

// --- Notices to frames of FDT 1.2.1 ---------------------------------------------------------------------

HRESULT Dtm::SendStateTransition(LONG newState, LONG oldState) {
    if (!m_frame121 || !m_pFrame) return E_UNEXPECTED;
    const char16_t* before = TransitionName(oldState);
    const char16_t* after = TransitionName(newState);
    if (!before || !after) return S_FALSE;

    std::u16string error = u" ";
    if (const CComBSTR failure = CommunicationClient().LastConnectError(); failure.Length()) {
        CComVariant tag;
        const HRESULT result = ParameterHandler().GetParamValue(common::Tag, &tag);
        if (FAILED(result) || tag.vt != VT_BSTR) return FAILED(result) ? result : E_UNEXPECTED;
        error = u"<fdt:CommunicationError tag=\"";
        AppendXmlEscaped(error, ViewOf(tag.bstrVal));
        error += u"\" communicationError=\"noConnection\" descriptor=\"";
        AppendXmlEscaped(error, failure.View());
        error += u"\"/>";
    }
    const CComBSTR document(FormatText(
        u"<?xml version=\"1.0\"?>\n<FDT xmlns=\"x-schema:DTMStateSchema.xml\" "
        u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n<DtmStateTransition>"
        u"<PreviousState fdt:dtmStateMachine=\"%s\" />\n<CurrentState fdt:dtmStateMachine=\"%s\" />\n"
        u"%s</DtmStateTransition>\n</FDT>",
        before, after, error.c_str()));

    // Nothing follows on this one, and the frame may use the device inside it.
    if (newState == dsONLINE) return StartWorker(std::make_unique<COnStateChangedWorker>(document, nullptr));
    const HANDLE told = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    const ScopeExit closeEvent([&] { CloseHandle(told); });
    const HRESULT result = StartWorker(std::make_unique<COnStateChangedWorker>(document, told));
    if (FAILED(result)) return result;
    const int heldUp = PieceOfWork::Current() ? 0 : 1;
    m_stateNotices += heldUp;
    const ScopeExit goOn([&] { m_stateNotices -= heldUp; });
    WaitFor(told, kNoticeTimeout);
    return S_OK;
}
