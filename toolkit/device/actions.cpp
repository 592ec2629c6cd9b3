// The queue of what needs the device online: pages that read their values, uploads and downloads.

#include <algorithm>

#include "toolkit/dtm/FdtMethod.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/thread/Workers.h"

using namespace tables;

namespace {

// These ids share one byte with the menu ids of pages. In StartOnlineParamAction 4 and 5 lead to
// RunTransfer and everything else to RunPageAction, where 2 takes its turn in the queue but reads
// nothing.
constexpr BYTE kOfflinePages = 2, kUpload = 4, kDownload = 5;  // menu ids of actions without a page

constexpr UINT kReadingPointsText = 960;

}  // namespace

// The format needs exactly one %s, which takes the menu path. The path is only put together when
// the log is on.
void TableDevice::LogAction(const char* format, BYTE menu) const {
    if (IsLogEnabled()) WriteLogA(FormatText(format, GetMenuPathText(Tables(), menu).c_str()).c_str());
}

HRESULT TableDevice::StartActionWorker() {
    return StartWork([this](IUnknown*) { return StartOnlineParamAction(); });
}

HRESULT TableDevice::OnDtmEvent(VARIANT code, VARIANT data) {
    return Guarded([&]() -> HRESULT {
        CComVariant number;
        HRESULT result = number.ChangeType(VT_UI4, &code);
        if (FAILED(result)) return result;
        switch (number.ulVal) {
            case EVENT_READ_PAGE: {
                CComVariant menu;
                result = menu.ChangeType(VT_UI4, &data);
                if (FAILED(result)) return result;
                LogAction("put OnlineParamAction(%s) into list and start a thread to start it", menu.bVal);
                // Without a hold the entry does not count as a transfer in HasTransfer, and
                // without an invoke id Cancel never matches it.
                m_actions.Add({.menu = menu.bVal, .invokeId = {}, .request = {}, .hold = {}});
                StartActionWorker();
                return S_OK;
            }
            case EVENT_GO_ONLINE:
                SendThreadEvent(number.ulVal, data);
                return S_OK;
            case EVENT_NOT_CONNECTED: {
                CComVariant reason;
                result = reason.ChangeType(VT_BSTR, &data);
                if (SUCCEEDED(result)) ReportNotConnected(std::u16string(ViewOf(reason.bstrVal)));
                return result;
            }
            case EVENT_GO_OFFLINE:  // unless somebody has begun to need the device since this was decided
                if (WholeNumberOf(StoredValue(common::OnlineHolds)) == 0) SendOffline();
                return S_OK;
            case EVENT_UNIT_PICKED:
            case EVENT_UNIT_WRITTEN:
                CqoFDT_BaseDTMImpl::Broadcast(code, data);
                return S_OK;
            default:
                return CqoFDT_BaseDTMImpl::OnDtmEvent(code, data);
        }
    });
}

// --- Transfers that the frame asks for ------------------------------------------------------------------

HRESULT TableDevice::UploadRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) {
    if (IsLogEnabled()) WriteLog(FormatText(u"UploadRequest(%s)", invokeId).c_str());
    return RequestTransfer(kUpload, invokeId, request, result);
}

HRESULT TableDevice::DownloadRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) {
    if (IsLogEnabled()) WriteLog(FormatText(u"DownloadRequest(%s)", invokeId).c_str());
    return RequestTransfer(kDownload, invokeId, request, result);
}

// Accepted at once: what else may stand in the way is told by the notice at the end.
HRESULT TableDevice::RequestTransfer(BYTE menu, BSTR invokeId, BSTR request, VARIANT_BOOL* result) {
    const DtmStates allowed = StatesFrom(dsCOMMUNICATIONSET, dsONLINE);
    return FdtMethod(*this, result, {E_POINTER, allowed, 2}, [&] {
        // Nothing is queued then, so no notice will follow either.
        if (m_communicationReleased) return S_FALSE;
        const CComBSTR id(ViewOf(invokeId)), document(ViewOf(request));
        LogAction("put OnlineParamAction(%s) into list and start a thread to start it", menu);
        // The entry has to be in the queue before the worker starts, or the worker could find
        // nothing to do. Its hold is also what lets StartOnlineParamAction go on while the device
        // check is still awaited.
        m_actions.Add({menu, id, document, std::make_shared<RequestedTransfer>(*this)});
        if (SUCCEEDED(StartActionWorker())) return S_OK;
        // Remove searches from the back, so with equal ids it takes the newest entry. If it was
        // still there, nobody will run it and the frame must learn that at once.
        return m_actions.Remove(menu, id) ? kDoneButFalse : S_OK;  // else another worker has taken it
    });
}

bool TableDevice::OnActionCancelled(BSTR invokeId) {
    // What was handed over is a copy that has left the queue, so Cancel cannot reach it and it is
    // dropped here. Cancel only marks the waiting and the running ones.
    if (m_handedOver && m_handedOver->invokeId.View() == ViewOf(invokeId))
        m_handedOver.reset();  // the DTM thread will not begin it
    return m_actions.Cancel(invokeId);
}

// --- Working the queue off ------------------------------------------------------------------------------

HRESULT TableDevice::StartOnlineParamAction() {
    // Pages stay queued until the check is over. A queued transfer must get past this, because
    // RunTransfer is what calls BringOnline; with pages alone this returns without starting
    // another worker.
    if (m_check.IsAwaited() && !m_actions.HasTransfer()) {  // which brings the DTM online
        WriteLogA("  StartOnlineParamAction: wait for the device check result");
        return S_OK;
    }
    // Nothing is stranded by leaving here: the worker that is running starts another one at its
    // end if the queue still has entries.
    if (m_actions.IsBusy()) return S_OK;
    // An action can wait for long and let calls in, and the queue is used again after it. The
    // reference keeps the object until then.
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    const HRESULT result = Guarded([&] {
        m_actions.RunNext([&](OnlineAction& action) {
            LogAction("  StartOnlineParamAction: remove OnlineParamAction(%s) from list", action.menu);
            if (action.menu == kUpload || action.menu == kDownload) {
                RunTransfer(action);
            } else {
                RunPageAction(action.menu);
            }
        });
        return S_OK;
    });
    // Each worker runs one action at most and leaves the rest to a successor.
    if (m_actions.IsEmpty()) {
        WriteLogA("  StartOnlineParamAction: no more pending OnlineParamActions");
    } else {
        WriteLogA("  StartOnlineParamAction: handle the next OnlineParamActions");
        StartActionWorker();
    }
    return result;
}

HRESULT TableDevice::StopOnlineParamAction(ULONG menu) {
    // Without an id Remove matches only entries that have none, so a transfer with an invoke id
    // stays. A read that is already running has left the queue and goes on.
    if (m_actions.Remove(static_cast<BYTE>(menu)))
        LogAction("  StopOnlineParamAction: remove OnlineParamAction(%s) request", static_cast<BYTE>(menu));
    return S_OK;
}

// Whatever becomes of it, the frame is told exactly once; of a cancelled one only when the communication
// goes.
void TableDevice::RunTransfer(OnlineAction& action) {
    if (!action.cancelled) BringOnline();
    // The check belongs to the connection, so it is awaited after BringOnline. Both may take time,
    // so the flags and the state are looked at only afterwards.
    const bool isChecked = !action.cancelled && WaitForCheck();
    // The action's own flag stays set even if the DTM has a communication again by now, so an old
    // request is not carried out over a new connection.
    const bool released = m_communicationReleased || action.released;
    if (action.cancelled) {
        LogAction("  StartOnlineParamAction: action (%s) is already canceled", action.menu);
        if (released) RefuseTransfer(action, "Communication is released");
        return;
    }
    if (released) return RefuseTransfer(action, "Communication is released");
    if (State() != dsONLINE) return RefuseTransfer(action, "Device is not online");
    if (!isChecked) return RefuseTransfer(action, "Device check failed");
    LogAction("  StartOnlineParamAction: call ExecuteOnlineParamAction(%s)", action.menu);
    // The DTM thread takes the next one when it has ended the one before.
    constexpr DWORD kInterval = 100;  // ms
    const DWORD transfer = action.menu == kUpload ? ETM_UPLOAD : ETM_DOWNLOAD;
    for (;;) {
        // There is one place for a handed-over transfer. While it is taken, this loop keeps the
        // action as the running one, so no other action starts.
        if (!m_handedOver) {
            // Filled before posting, since the DTM thread may begin at once. The copy shares the
            // hold, which therefore outlives this action when RunNext returns.
            m_handedOver = action;
            if (SUCCEEDED(PostTransfer(transfer, action.invokeId, action.request))) return;
            // This also gives up the copy's share of the hold; otherwise RefuseTransfer could not
            // end it. The next round tries again.
            m_handedOver.reset();
        }
        Pause(kInterval);
        if (m_communicationReleased || action.released)
            return RefuseTransfer(action, "Communication is released");
        if (action.cancelled) return;
        if (State() != dsONLINE) return RefuseTransfer(action, "Device is not online");
    }
}

void TableDevice::RefuseTransfer(OnlineAction& action, const char* reason) {
    WriteLogA(
        FormatText("  StartOnlineParamAction: %s, send OnUploadFinished/OnDownloadFinished", reason).c_str());
    action.hold.reset();  // inside the notice it has ended
    const CComQIPtr<IDtmEvents> events(Frame());
    if (!events) return;
    if (action.menu == kUpload) {
        events->OnUploadFinished(action.invokeId, VARIANT_FALSE);
    } else {
        events->OnDownloadFinished(action.invokeId, VARIANT_FALSE);
    }
}

// --- Pages ----------------------------------------------------------------------------------------------

// One that is dropped here comes back: pages ask again when the DTM is online.
void TableDevice::RunPageAction(BYTE menu) {
    // The state is read after this wait, since the connection may be lost during it.
    if (!WaitForCheck()) return WriteLogA("  StartOnlineParamAction: Device is not checked yet");
    if (State() != dsONLINE) return WriteLogA("  StartOnlineParamAction: wait for online state");
    LogAction("  StartOnlineParamAction: call ExecuteOnlineParamAction(%s)", menu);
    if (menu == kOfflinePages) return;
    LogAction("  ExecuteOnlineParamAction: start OnlineParameterAction(%s)", menu);
    {
        // The block ends the delay before the pages are told below, and ScopeExit does so even if
        // reading throws.
        DelaySaveRequests(true);
        const ScopeExit endDelay([&] { DelaySaveRequests(false); });
        if (const MenuEntry* page = FindMenuEntry(Tables(), MenuId(menu))) ReadPage(*page);
    }
    SendActiveXMessage(AXM_PAGE_WAS_READ, CComVariant(DWORD{menu}));
}

void TableDevice::ReadPage(const MenuEntry& page) {
    const bool again = ReadsAtEachShowing(Tables(), page.id);
    for (const Request& row : page.reads) {
        if (row.details.countedBy) {
            ReadPoints(row);
            continue;
        }
        // Worked out row by row, so conditions of a later row can see values that an earlier one
        // has just read.
        for (const Exchange& exchange : ExchangesOf(Device(), row, tables::Read, View(), true)) {
            if (!row.details.prepareOnly) {
                // The result is not needed here: a failed read is not kept in m_readCommands, so
                // the next request for the page tries again.
                AddPendingParameter(exchange, again);
            } else if (exchange.data) {
                HartProtocol().SetRequestData(*exchange.command, *exchange.data);
            }
        }
    }
}

// The points of the characteristic one by one, from the first that was not yet read; pages can stop it.
void TableDevice::ReadPoints(const Request& row) {
    const Signals& signals = Tables().signals;
    const std::vector<Exchange> points = ExchangesOf(Device(), row, tables::Read, View(), false);
    // The stored count is also the index of the next point. A negative number has to become 0
    // before the cast, or it would turn into a huge index.
    const auto first = static_cast<size_t>(std::max<LONG>(WholeNumberOf(StoredValue(signals.pointsRead)), 0));
    const CComBSTR text = LoadUserMessage(GetControllingUnknown(), kReadingPointsText);
    m_errors.clear();
    const ScopedCount noted(m_notesErrors);
    bool complete = true;  // a point that the device did not tell is asked for again next time
    for (size_t n = first; n < points.size() && State() == dsONLINE; ++n) {
        // Progress covers only what was left. With 20 points and 5 already read, n = 5 shows 0, n
        // = 6 shows 100 / 15 = 6 and n = 19 shows 93. The divisor cannot be 0, since the loop runs
        // only while first is below the size.
        SendProgress(text, static_cast<SHORT>((n - first) * 100 / (points.size() - first)), VARIANT_TRUE);
        complete &= AddPendingParameter(points[n]);
        // The count stops at the first gap. If the point at index 7 fails, 7 stays stored while
        // later points are still read; the next run begins at 7 and passes over those noted in
        // m_readCommands.
        if (complete) SetStored(signals.pointsRead, CComVariant(static_cast<LONG>(n + 1)));
        // Asked after the count was stored, so a stopped run resumes with the following point.
        if (WholeNumberOf(StoredValue(signals.stopPoints)) > 0) break;
    }
    SendProgress(nullptr, 0, VARIANT_FALSE);
}

bool TableDevice::AddPendingParameter(const Exchange& exchange, bool again) {
    const std::pair key(exchange.command->trigger, exchange.tag);
    // The insertion comes first in the condition, so the key is noted even when the read is
    // repeated. True for a known key means that it needs no further read.
    if (!m_readCommands.insert(key).second && !again) return true;
    if (ReadDevice(GetControllingUnknown(), exchange.command->trigger, exchange.data.value_or("")))
        return true;
    // Forgotten also when a repeated read fails, although an earlier one had succeeded.
    m_readCommands.erase(key);
    return false;
}

void TableDevice::AddPendingParameter(BYTE command) {
    const Command* read = Device().FindCommand(command, tables::Read);
    // Tag 0 shares its key with any other exchange of this trigger that has tag 0, so the two are
    // read once. A command that the device cannot read is passed over.
    if (read) AddPendingParameter(Exchange{read, std::nullopt, 0});
}
