// Getting the frame's channel, going online over it, giving it back.

#include "fdt/communication.h"
#include "fdt/channels.h"
#include "platform/window/dialog.h"
#include "toolkit/dtm/FdtMethod.h"
#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/thread/PieceOfWork.h"

using Dtm = CqoFDT_BaseDTMImpl;

namespace {

// Takes the frame's channel, brings the DTM online or offline over it and hands it back. Requests
// go to the DTM thread as events, and callers wait on handles or on m_hOnlineStable, which is
// signalled while no change of the online state is under way. The frame is expected to call
// SetCommunication, then PrepareToReleaseCommunication, then ReleaseCommunication; FdtMethod
// refuses calls in other states. Transfers and their cancelling use the same thread events.
constexpr DWORD kDisconnectTimeout = 60000;
constexpr DWORD kLastAnswerTimeout = 1000;  // of a line that works, so that it is disconnected in order

}  // namespace

HRESULT Dtm::SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) {
    return FdtMethod(*this, result, {E_INVALIDARG, StatesOf({dsCONFIGURED})}, [&] {
        if (!communication || m_releasing ||
            FAILED(CommunicationClient().SetExternalCommunication(communication)))
            return S_FALSE;
        UpdateDTMState(dsCOMMUNICATIONSET);
        CComVariant holds;
        ParameterHandler().GetParamValue(common::OnlineHolds, &holds);
        // Holds that are still counted from before bring the DTM online again with the new
        // channel. The outcome is not looked at: the channel stays accepted even if going online
        // fails.
        if (holds.vt == VT_UI4 && holds.ulVal != 0) GoOnlineAndWait();
        return S_OK;
    });
}

// True when the caller runs during a state notice and outside a piece of work. Such a caller must
// not wait for the next state change, so GoOnlineAndWait refuses and WaitWhileStateChanges only
// looks.
bool Dtm::IsAskedInsideNotice() const {
    return m_stateNotices > 0 && !PieceOfWork::Current();
}

bool Dtm::GoOnlineAndWait() {
    if (IsAskedInsideNotice()) return false;
    // The DTM thread may signal it later than this waits: a closed handle is never given out again.
    const HANDLE ended = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    const ScopeExit closeEvent([&] { CloseHandle(ended); });
    if (FAILED(SendThreadEvent(ETM_GO_ONLINE, CComVariant(HandleToULong(ended))))) return false;
    WaitFor(ended, kGoingOnlineTimeout);
    // True means that the request was sent, not that the DTM is online; the state tells that after
    // the wait.
    return true;
}

// A connect request that the frame never answers must not keep the DTM for good: the attempt has failed then,
// and the next one begins afresh.
void Dtm::LimitConnecting() {
    StartWork([this, attempt = ++m_connectAttempt](IUnknown*) {
        WaitWhileStateChanges();
        // The number ties this work to its own attempt. If attempt 4 has ended and 5 is connecting
        // when the wait is over, 4 differs from 5 and the newer attempt is left alone.
        if (m_eDtmState == dsGOINGONLINE && m_connectAttempt == attempt) GiveUpConnecting();
        return S_OK;
    });
}

void Dtm::GiveUpConnecting() {
    CommunicationClient().GiveUpConnecting();
    UpdateDTMState(dsCOMMUNICATIONSET);
}

HRESULT Dtm::SendOffline() {
    // Reset before the request, so that a signal given while it is being sent is not wiped out.
    ResetEvent(m_hOnlineStable);
    const HRESULT result = SendThreadEvent(ETM_GO_OFFLINE, CComVariant());
    // In these two states nothing is changing. A failed request that left the DTM online would
    // otherwise let later waits run to their full time.
    if (m_eDtmState == dsONLINE || m_eDtmState == dsCOMMUNICATIONSET) SetEvent(m_hOnlineStable);
    return result;
}

bool Dtm::WaitWhileStateChanges(DWORD longest) {
    return WaitFor(m_hOnlineStable, IsAskedInsideNotice() ? 0 : longest);
}

// One call, so that nobody's change is lost between reading and writing.
HRESULT Dtm::ChangeOnlineHolds(int change) {
    return Guarded([&]() -> HRESULT {
        CComVariant holds;
        HRESULT result = ParameterHandler().GetParamValue(common::OnlineHolds, &holds);
        if (SUCCEEDED(result)) result = holds.ChangeType(VT_UI4);
        if (FAILED(result)) return result;
        // The count is unsigned: lowering 0 by one would wrap to 4294967295 and look like a great
        // many holds.
        if (change < 0 && holds.ulVal == 0) return E_UNEXPECTED;
        return ParameterHandler().SetParameterValue(CComVariant(common::OnlineHolds),
                                                    CComVariant(holds.ulVal + change));
    });
}

// --- Giving the channel back ----------------------------------------------------------------------------

HRESULT Dtm::PrepareToReleaseCommunication(VARIANT_BOOL* result) {
    const DtmStates allowed = StatesFrom(dsCOMMUNICATIONSET, dsONLINE);
    return FdtMethod(*this, result, {E_INVALIDARG, allowed}, [&] {
        EndBeforeRelease();
        // A connect still under way gets only the short time, because it is given up below if it
        // has not finished. Other changes may take the full time.
        WaitWhileStateChanges(m_eDtmState == dsGOINGONLINE ? kLastAnswerTimeout : kGoingOnlineTimeout);
        if (!CheckActiveConnections()) return S_FALSE;
        const ScopedCount givesBack(m_givesChannelBack);
        // The state is read again because the line may have gone down by itself although the
        // request failed; only a DTM that is still online refuses.
        if (m_eDtmState == dsONLINE && FAILED(SendOffline()) && m_eDtmState == dsONLINE) return S_FALSE;
        OnCommunicationReleased();
        if (m_eDtmState == dsGOINGONLINE) GiveUpConnecting();
        SendThreadEvent(ETM_FRAMEEVENT_PREPAREDTORELEASECOMMUNICATION, CComVariant());
        return S_OK;
    });
}

HRESULT Dtm::ReleaseCommunication(VARIANT_BOOL* result) {
    return FdtMethod(*this, result, {E_POINTER, StatesOf({dsCOMMUNICATIONSET})}, [&]() -> HRESULT {
        if (const auto channels = Neighbour<IqoFdtChannelContainer4>(); channels) {
            VARIANT_BOOL mayEnd = VARIANT_FALSE;
            const HRESULT asked = channels->DisableCommunication(&mayEnd);
            if (FAILED(asked)) return asked;
            // The frame sees S_OK with FALSE: the call worked, but the channels still need the
            // communication, and the state stays as it was.
            if (!mayEnd) return kDoneButFalse;
        }
        CommunicationClient().SetExternalCommunication(nullptr);
        UpdateDTMState(dsCONFIGURED);
        return S_OK;
    });
}

bool Dtm::CheckActiveConnections() {
    const auto owner = Neighbour<IDtmChannel>();
    CComPtr<IUnknown> list;
    if (!owner || FAILED(owner->GetChannels(&list))) return true;
    const CComQIPtr<IFdtChannelCollection> collection(list);
    LONG count = 0;
    if (!collection || FAILED(collection->GetCount(&count))) return true;

    std::vector<CComPtr<IqoFdtBaseChannel>> active;
    // The collection counts from 1. Channels that cannot be fetched or do not tell their state are
    // taken as having no connections.
    for (LONG i = 1; i <= count; ++i) {
        CComPtr<IUnknown> object;
        CComVariant connections;
        if (FAILED(collection->GetItem(CComVariant(i), &object))) continue;
        const CComQIPtr<IqoFdtBaseChannel> channel(object);
        if (channel && SUCCEEDED(channel->GetChannelState(&connections)) &&
            SUCCEEDED(connections.ChangeType(VT_UI4)) && connections.ulVal != 0)
            active.push_back(channel);
    }
    if (active.empty()) return true;

    LONG answer = 0;
    FunctionContainer().UserMessage(GetToolkitMessage(GetControllingUnknown(), 3001),
                                    GetToolkitMessage(GetControllingUnknown(), 3002),
                                    CComVariant(MB_YESNO | MB_ICONEXCLAMATION), &answer);
    // The answer starts as 0, so a question that brings no answer counts as a no.
    if (answer != IDYES) return false;
    // Each channel is waited for in turn, so three that never answer take 3 x 60000. A wait that
    // runs out does not stop the release.
    for (const CComPtr<IqoFdtBaseChannel>& channel : active) {
        const HANDLE ended = CreateEvent(nullptr, TRUE, FALSE, nullptr);
        const ScopeExit closeEvent([&] { CloseHandle(ended); });
        if (SUCCEEDED(channel->ChannelRequest(CComVariant(AXM_TERMINATE_CONNECTIONS),
                                              CComVariant(HandleToULong(ended)))))
            WaitFor(ended, kDisconnectTimeout);
    }
    return true;
}

// --- Transfers that the frame asks for ------------------------------------------------------------------

HRESULT Dtm::PostTransfer(DWORD code, BSTR invokeId, BSTR parameterPath) {
    SOnlineParamData request;
    request.m_bsInvokeId = CComBSTR(ViewOf(invokeId));
    request.m_bsRequest = CComBSTR(ViewOf(parameterPath));
    CComVariant packed;
    if (!request.ToVariant(&packed)) return E_FAIL;
    const HRESULT result = SendThreadEvent(code, packed);
    // Other success codes become S_OK, since S_FALSE would read as a refusal.
    return FAILED(result) ? result : S_OK;
}

HRESULT Dtm::CancelAction(BSTR invokeId, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    if (IsLogEnabled()) WriteLog(FormatText(u"CancelAction(%s)", invokeId).c_str());
    const DtmStates allowed = StatesFrom(dsCOMMUNICATIONSET, dsONLINE);
    return FdtMethod(*this, result, {E_POINTER, allowed, 2}, [&]() -> HRESULT {
        // Read before the calls below, which may change the state.
        const bool isGoingOffline = m_eDtmState == dsGOINGOFFLINE;
        const bool found = OnActionCancelled(invokeId);
        const HRESULT sent = SendThreadEvent(ETM_CANCELUPDOWNLOAD, CComVariant(CComBSTR(ViewOf(invokeId))));
        if (isGoingOffline) return S_FALSE;  // nothing of it runs, and nothing will
        // An action found here counts as cancelled once the event is sent. Otherwise the result of
        // sending decides.
        return FAILED(sent) || !found ? sent : S_OK;
    });
}
