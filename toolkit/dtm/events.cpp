// Events from pages, connections, channels and the DTM's threads, and the services that they ask for.

#include <algorithm>

#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Dtm = CqoFDT_BaseDTMImpl;

namespace {

constexpr LONG kUnsubscribe = 2;

// A page's list of live values: an array of packed records.
HRESULT UnpackLiveValues(const VARIANT& list, std::vector<SParamUpdateInfo>* entries) {
    if (list.vt == VT_EMPTY) return S_OK;
    const ArrayElements<VARIANT> elements(list, VT_VARIANT);
    if (FAILED(elements.Result())) return elements.Result();
    for (const VARIANT& element : elements)
        if (!entries->emplace_back().FromVariant(element)) return E_FAIL;
    return S_OK;
}

HRESULT ToText(const VARIANT& value, CComVariant* text) {
    return text->ChangeType(VT_BSTR, &value);
}

HRESULT ToFlag(const VARIANT& value, bool* flag) {
    CComVariant number;
    if (FAILED(number.ChangeType(VT_BOOL, &value))) return E_FAIL;
    *flag = number.boolVal != VARIANT_FALSE;
    return S_OK;
}

}  // namespace

HRESULT Dtm::OnDtmEvent(VARIANT code, VARIANT data) {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        CComVariant number;
        const HRESULT result = number.ChangeType(VT_UI4, &code);
        if (FAILED(result)) return result;
        const DWORD event = number.ulVal;
        // The DTM thread hears only of what it asks for again and again: an upload has hundreds of answers.
        const auto isLive = [&](const auto& client) {
            CComVariant id;
            id.ChangeType(VT_UI4, &data);
            const std::vector<SParamUpdateInfo>& told = client.second.told;
            return std::ranges::find(told, id.ulVal, &SParamUpdateInfo::m_dwParamId) != told.end();
        };
        switch (event) {
            case EVENT_OPENED:
                return SendDataSetState(data);
            case EVENT_CLOSED:
            case EVENT_LIVE_VALUES_CHANGED:
                return UpdateParameterSubscription(data, static_cast<LONG>(event));
            case EVENT_LOCK_STATE:
                return SendLockState();
            case EVENT_VALUE_ANSWERED:
                return std::ranges::any_of(m_subscriptions, isLive) ? SendThreadEvent(event, data) : S_OK;
            case EVENT_PROGRESS:
                return SendThreadEvent(event, data);
            case EVENT_ERROR:
                return ReportErrorText(data);
            case EVENT_PROGRESS_RECORD:
                return SendProgressRecord(data);
            case EVENT_CANCELLED:
                return SetUploadCancel(data);
            case EVENT_UPLOAD:
                return RequestUpload(data);
            case EVENT_DOWNLOAD:
                return RequestDownload(data);
            case EVENT_AUDIT_TRANSACTION:
                return EnableAuditTrailTransaction(data);
            case EVENT_UPLOAD_LIST:
                return UploadParameterList(data);
            case EVENT_ERROR_TEXT:
                return data.vt == VT_BSTR ? ReportErrorText(data) : E_UNEXPECTED;
            case EVENT_SAVE_DELAY:
                return SetDelaySave(data);
            default:
                return event >= EVENT_STATE_REACHED && event < EVENT_STATE_REACHED + 5
                           ? OnStateReached(static_cast<LONG>(event))
                           : S_FALSE;
        }
    });
}

// --- Live values ----------------------------------------------------------------------------------------

HRESULT Dtm::SendDataSetState(VARIANT clientId) {
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    handler.SendActiveXMessage(AXM_DATA_SET_STATE, CComVariant(handler.GetDataSetState()));
    return UpdateParameterSubscription(clientId, EVENT_OPENED);
}

HRESULT Dtm::UpdateParameterSubscription(VARIANT clientId, LONG kind) {
    return Guarded([&] {
        CComVariant client;
        HRESULT result = ToText(clientId, &client);
        if (FAILED(result)) return result;
        std::vector<SParamUpdateInfo> entries;
        if (kind != kUnsubscribe) {
            CComVariant list;
            result = FunctionContainer().GetActiveXInformationByInvokeId(client.bstrVal, kLiveValues, &list);
            if (SUCCEEDED(result)) result = UnpackLiveValues(list, &entries);
            if (FAILED(result)) return result;
        }
        return SetParameterUpdateList(client.bstrVal, entries);
    });
}

// Each event to the DTM thread lets calls in that may change the list again, so the next difference is looked
// for anew.
HRESULT Dtm::SetParameterUpdateList(BSTR clientId, std::span<const SParamUpdateInfo> entries) {
    return Guarded([&] {
        const CComPtr<IUnknown> alive(GetControllingUnknown());
        const std::u16string client(ViewOf(clientId));
        m_subscriptions[client].wanted.assign(entries.begin(), entries.end());
        while (const auto change = NextChange(client)) SendThreadEventRecord(change->first, change->second);
        const auto subscription = m_subscriptions.find(client);
        if (subscription != m_subscriptions.end() && subscription->second.wanted.empty())
            m_subscriptions.erase(subscription);
        return S_OK;
    });
}

std::optional<std::pair<DWORD, SParamUpdateInfo>> Dtm::NextChange(const std::u16string& client) {
    const auto found = m_subscriptions.find(client);
    if (found == m_subscriptions.end()) return {};
    auto& [wanted, told] = found->second;
    const auto find = [](std::vector<SParamUpdateInfo>& list, DWORD id) {
        return std::ranges::find(list, id, &SParamUpdateInfo::m_dwParamId);
    };
    for (const SParamUpdateInfo& entry : wanted) {
        const auto known = find(told, entry.m_dwParamId);
        if (known == told.end()) {
            told.push_back(entry);
            return std::pair(DWORD{ETM_UPDATE_ADD}, entry);
        }
        // Of an id that is listed twice the first entry counts.
        if (known->m_dwInterval != entry.m_dwInterval && &*find(wanted, entry.m_dwParamId) == &entry) {
            known->m_dwInterval = entry.m_dwInterval;
            return std::pair(DWORD{ETM_UPDATE_CHANGE}, entry);
        }
    }
    for (auto entry = told.begin(); entry != told.end(); ++entry) {
        if (find(wanted, entry->m_dwParamId) != wanted.end()) continue;
        const SParamUpdateInfo removed = *entry;
        told.erase(entry);
        return std::pair(DWORD{ETM_UPDATE_REMOVE}, removed);
    }
    return {};
}

// --- Towards the frame ----------------------------------------------------------------------------------

HRESULT Dtm::ReportErrorText(VARIANT text) {
    CComVariant converted;
    const HRESULT result = ToText(text, &converted);
    if (SUCCEEDED(result)) ReportError("%ls", converted.bstrVal);
    return result;
}

HRESULT Dtm::PostApplicationClosed(VARIANT invokeId) {
    CComVariant text;
    const HRESULT result = ToText(invokeId, &text);
    return FAILED(result) ? result : SendThreadEvent(ETM_FRAMEEVENT_APPLICATIONCLOSED, text);
}

HRESULT Dtm::PostChannelFunctionChanged(VARIANT channel) {
    CComVariant text;
    const HRESULT result = ToText(channel, &text);
    return FAILED(result) ? result : SendThreadEvent(ETM_FRAMEEVENT_CHANNELFUNCTIONCHANGED, text);
}

HRESULT Dtm::SendProgressRecord(VARIANT record) {
    SProgressEvent progress;
    if (!progress.FromVariant(record)) return E_FAIL;
    return SendProgress(progress.m_bsText, static_cast<SHORT>(progress.m_nPercent),
                        progress.m_bShow ? VARIANT_TRUE : VARIANT_FALSE);
}

HRESULT Dtm::SendProgressArray(VARIANT array) {
    const ArrayElements<VARIANT> elements(array, VT_VARIANT);
    if (elements.size() < 3 || elements[0].vt != VT_I2 || elements[1].vt != VT_BSTR ||
        elements[2].vt != VT_BOOL)
        return E_UNEXPECTED;
    const CComBSTR text(ViewOf(elements[1].bstrVal));
    return SendProgress(text, elements[0].iVal, elements[2].boolVal);
}

HRESULT Dtm::SendLockState() {
    if (m_dataSetLocked) return S_OK;
    return ParameterHandler().SendActiveXMessage(AXM_DATA_SET_LOCKED, CComVariant(false));
}

HRESULT Dtm::EnableAuditTrailTransaction(VARIANT open) {
    bool flag = false;
    const HRESULT result = ToFlag(open, &flag);
    const auto audit = Neighbour<IqoFdtAuditTrail>();
    if (FAILED(result) || !audit) return result;
    VARIANT_BOOL done = VARIANT_FALSE;
    return audit->EnableTransaction(flag ? VARIANT_TRUE : VARIANT_FALSE, &done);
}

// --- Parameters and transfers ---------------------------------------------------------------------------

HRESULT Dtm::SetValueById(DWORD paramId, VARIANT value) {
    return ParameterHandler().SetParameterValue(CComVariant(paramId), value);
}

HRESULT Dtm::SetDelaySave(VARIANT delay) {
    bool flag = false;
    const HRESULT result = ToFlag(delay, &flag);
    return FAILED(result) ? result : SetDelaySaveRequest(flag);
}

HRESULT Dtm::SetUploadCancel(VARIANT cancelled) {
    return ToFlag(cancelled, &ParameterHandler().m_transferCancelled);
}

HRESULT Dtm::RequestUpload(VARIANT invokeId) {
    const auto transfers = Neighbour<IDtmOnlineParameter>();
    CComVariant id;
    const HRESULT result = ToText(invokeId, &id);
    if (FAILED(result) || !transfers) return FAILED(result) ? result : E_NOINTERFACE;
    VARIANT_BOOL accepted = VARIANT_FALSE;
    return transfers->UploadRequest(id.bstrVal, CComBSTR(u"/FDT"), &accepted);
}

HRESULT Dtm::RequestDownload(VARIANT invokeId) {
    const auto transfers = Neighbour<IDtmOnlineParameter>();
    CComVariant id;
    const HRESULT result = ToText(invokeId, &id);
    if (FAILED(result) || !transfers) return FAILED(result) ? result : E_NOINTERFACE;
    VARIANT_BOOL accepted = VARIANT_FALSE;
    return transfers->DownloadRequest(id.bstrVal, CComBSTR(u"/FDT"), &accepted);
}

HRESULT Dtm::UploadParameterList(VARIANT invokeId) {
    return Guarded([&]() -> HRESULT {
        CqoFDT_OnlineParameterImpl& handler = ParameterHandler();
        if (handler.m_transferCancelled) return E_ABORT;
        if (m_eDtmState != dsONLINE) return E_FAIL;
        CComVariant id, list;
        HRESULT result = ToText(invokeId, &id);
        if (SUCCEEDED(result)) result = handler.GetUploadList(&list);
        if (FAILED(result)) return result;

        const bool counted = SUCCEEDED(LockDataSet(TRUE));
        const ScopeExit unlock([&] {
            if (counted) UnlockDataSet();
        });
        if (!m_dataSetLocked) {
            ReportError("%ls", GetToolkitMessage(GetControllingUnknown(), kLockFailed).m_str);
            return E_FAIL;
        }
        DelaySaveRequests(true);
        const ScopeExit endDelay([&] { DelaySaveRequests(false); });
        VARIANT_BOOL success = VARIANT_FALSE;
        result = handler.ProcessParamIdList(list, id.bstrVal, 1, &success);
        handler.ShowProgressPercentValue(0, 100, nullptr);
        if (result == E_ABORT) return result;
        return success ? S_OK : E_FAIL;
    });
}

HRESULT Dtm::ApplyParameterArray(VARIANT pair) {
    const ArrayElements<VARIANT> elements(pair, VT_VARIANT);
    if (elements.size() < 2 || elements[0].vt != VT_BSTR) return E_INVALIDARG;
    const CComBSTR text(ViewOf(elements[0].bstrVal));
    const CComVariant list(elements[1]);
    ParameterHandler().m_transferCancelled = false;
    VARIANT_BOOL success = VARIANT_FALSE;
    return TransferParamList(list, text, &success);
}

// A list from the device into the data set, while the frame has it locked for us.
HRESULT Dtm::TransferParamList(const VARIANT& list, BSTR invokeId, VARIANT_BOOL* success) {
    return Guarded([&]() -> HRESULT {
        CqoFDT_OnlineParameterImpl& handler = ParameterHandler();
        if (handler.m_transferCancelled) return E_ABORT;
        if (m_eDtmState != dsONLINE) return E_FAIL;
        HRESULT result = S_FALSE;
        {
            const bool counted = SUCCEEDED(LockDataSet(TRUE));
            const ScopeExit unlock([&] {
                if (counted) UnlockDataSet();
            });
            if (!m_dataSetLocked) return S_FALSE;
            DelaySaveRequests(true);
            const ScopeExit endDelay([&] { DelaySaveRequests(false); });
            result = handler.ProcessParamIdList(list, invokeId, 1, success);
        }
        handler.ShowProgressPercentValue(0, 100, nullptr);
        const ScopedCount readsOff(handler.m_deviceReadsOff);
        handler.RelationCheckForAllParams(EVALUATE_DISPLAY);
        return FAILED(result) ? result : S_OK;
    });
}

bool Dtm::HasProtocolAddress(const ParInfo& parameter, BSTR protocolId) {
    const CComVariant address = parameter.m_vAddress;
    CComPtr<IXMLDOMDocument2> document;
    CComPtr<IXMLDOMNodeList> protocols;
    if (address.vt != VT_BSTR || !TryCreateXmlDocument(address.bstrVal, &document) ||
        FAILED(document->selectNodes(CComBSTR(u"AddressInformation/Protocol"), &protocols)))
        return false;
    CComPtr<IXMLDOMNode> protocol;
    while (protocols->nextNode(&protocol) == S_OK) {
        CComBSTR id;
        if (SUCCEEDED(GetXmlNodeText(&id, protocol, u"@id")) && id.View() == ViewOf(protocolId)) return true;
    }
    return false;
}
