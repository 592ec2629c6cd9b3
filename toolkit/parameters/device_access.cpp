// Reading and writing single parameters on the device. A process channel has no device of its own: there the
// same methods behave as on a DTM that is not online.

#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

namespace {

// Both must hold: the kind is 1 and the status has at least one bit of access. The & binds tighter
// than &&, so the bits are masked before the two are joined.
bool IsDeviceParameter(const ParInfo& info, DWORD access) {
    return info.m_dwKind == 1 && info.m_dwStatus & access;
}

}  // namespace

// Without a base DTM beside it the handler counts as not online and the result is still S_OK, so
// callers take their offline path instead of failing. A failure comes back only from GetDTMState,
// and online is false then.
HRESULT CqoFDT_ParameterHandlerImpl::GetOnline(bool* online) {
    *online = false;
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    if (!dtm) return S_OK;
    LONG state = dsNOTHING;
    const HRESULT result = dtm->GetDTMState(&state);
    if (SUCCEEDED(result)) *online = state == dsONLINE;
    return result;
}

// --- Reading --------------------------------------------------------------------------------------------

template <class Client>
HRESULT CqoFDT_ParameterHandlerImpl::ReadFromDevice(const VARIANT& id, VARIANT_BOOL* success,
                                                    HRESULT (Client::*read)(VARIANT, VARIANT_BOOL*)) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    // Both public read methods end here. The member pointer they pass decides which client
    // interface is asked for, since Client is deduced from it.
    return ForParameter(id, [&](DWORD number) {
        bool online = false;
        HRESULT result = GetOnline(&online);
        // Not being online is no error: the caller gets S_OK while success stays VARIANT_FALSE,
        // and neither of the two actions runs.
        if (FAILED(result) || !online) return result;
        result = RunParamAction(number, ACTION_BEFORE_READ);
        if (FAILED(result)) return result;
        // The status is fetched after the action before reading, so a change that this action
        // makes to it already counts in the test below.
        ParInfo info;
        result = m_parameters.GetParamAttributes(number, PA_KIND | PA_STATUS, &info);
        if (FAILED(result)) return result;
        // A parameter that is not on the device, or is not readable there, skips the request but
        // still gets both actions. Success stays VARIANT_FALSE for it.
        if (IsDeviceParameter(info, PS_READABLE)) {
            const auto client = Neighbour<Client>();
            if (!client) return E_FAIL;
            result = (client->*read)(CFdtVariant(number), success);
            if (FAILED(result)) return result;
        }
        // Runs whenever the client's call did not fail, even if the client left success at
        // VARIANT_FALSE. Other success codes of the action are flattened to S_OK in the next line.
        result = RunParamAction(number, ACTION_AFTER_READ);
        return FAILED(result) ? result : S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::ReadDeviceParameter(VARIANT id, VARIANT_BOOL* success) {
    return ReadFromDevice(id, success, &IqoFdtCommunicationClient4::SendReadRequest);
}

HRESULT CqoFDT_ParameterHandlerImpl::BlockingReadDeviceParameter(VARIANT id, VARIANT_BOOL* success) {
    return ReadFromDevice(id, success, &IqoFdtSyncCommunicationClient::SendBlockingReadRequest);
}

void CqoFDT_ParameterHandlerImpl::ForgetWhatIsCurrent() {
    LONG count = 0;
    m_parameters.Count(&count);
    // The record passed is a default one, but PA_CURRENT selects just that column, so values and
    // status of the parameters stay as they are.
    for (LONG index = 0; index < count; ++index)
        m_parameters.SetParamAttributes(m_parameters.At(index)->m_dwId, PA_CURRENT, {});
}

// --- Writing --------------------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::StoreInsteadOfWriting(DWORD id, const VARIANT& value, bool writeLater) {
    // The value takes the validating path of a local entry. A value turned down without a failing
    // HRESULT leaves stored false and becomes E_FAIL here. PS_MODIFIED then tells whether the
    // device still has to get the value: WriteDeviceParameter passes true when offline and false
    // for a parameter that is not written to the device.
    VARIANT_BOOL stored = VARIANT_FALSE;
    const HRESULT result = SetValidateParameter(CFdtVariant(id), value, &stored);
    if (FAILED(result)) return result;
    return stored ? PutStatusBit(id, PS_MODIFIED, writeLater) : E_FAIL;
}

HRESULT CqoFDT_ParameterHandlerImpl::WriteDeviceParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    // There are three ways out: a parameter that is not writable on the device is stored without
    // PS_MODIFIED, one that is but has no online DTM is stored with it, and otherwise the client
    // sends the request. The kind is tested first, so a purely local parameter needs no answer
    // about the online state.
    return ForParameter(id, [&](DWORD number) {
        ParInfo info;
        HRESULT result = m_parameters.GetParamAttributes(number, PA_KIND | PA_STATUS, &info);
        if (FAILED(result)) return result;
        if (!IsDeviceParameter(info, PS_WRITABLE)) return StoreInsteadOfWriting(number, value, false);
        bool online = false;
        result = GetOnline(&online);
        if (FAILED(result)) return result;
        if (!online) return StoreInsteadOfWriting(number, value, true);
        const auto client = Neighbour<IqoFdtCommunicationClient4>();
        if (!client) return E_FAIL;
        // The client says whether the request went out.
        result = client->SendWriteRequest(CFdtVariant(number), value, success);
        return FAILED(result) ? result : S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::BlockingWriteDeviceParameter(VARIANT id, VARIANT value,
                                                                  VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return ForParameter(id, [&](DWORD number) {
        bool online = false;
        HRESULT result = GetOnline(&online);
        if (FAILED(result)) return result;
        if (!online) {
            *success = VARIANT_TRUE;
            return S_OK;
        }
        // As with reading, the action comes before the status is fetched, so the choice between
        // sending and storing uses the status the action leaves behind.
        result = RunParamAction(number, ACTION_BEFORE_WRITE);
        if (FAILED(result)) return result;
        ParInfo info;
        result = m_parameters.GetParamAttributes(number, PA_KIND | PA_STATUS, &info);
        if (FAILED(result)) return result;
        // Starts true for the branch that stores locally, where a result that did not fail is
        // enough. The branch that sends sets it to false first, so there the client has to confirm
        // the write.
        VARIANT_BOOL written = VARIANT_TRUE;
        if (IsDeviceParameter(info, PS_WRITABLE)) {
            const auto client = Neighbour<IqoFdtSyncCommunicationClient>();
            if (!client) return E_FAIL;
            written = VARIANT_FALSE;
            result = client->SendBlockingWriteRequest(CFdtVariant(number), value, &written);
        } else {
            result = StoreInsteadOfWriting(number, value, false);
        }
        // The action after writing is left out when sending or storing failed. Success is handed
        // out last, so a failure of this action also leaves it at VARIANT_FALSE.
        if (SUCCEEDED(result)) result = RunParamAction(number, ACTION_AFTER_WRITE);
        if (FAILED(result)) return result;
        *success = written;
        return S_OK;
    });
}

// --- The answer -----------------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::OnDevParResponse(VARIANT_BOOL success, VARIANT id, VARIANT value,
                                                      BSTR error) {
    // An answer goes through fixed steps: first the event, then either status, current mark and
    // display value, or the error message to the pages. The stored value column is not assigned
    // directly here; the answer goes to SetDisplayValue.
    return ForParameter(id, [&](DWORD number) {
        const CFdtVariant key(number);
        if (const auto events = Neighbour<IqoFdtDtmEvents>()) {
            // A failing event ends the handling, so neither the status nor the display value
            // changes in that case.
            const HRESULT result = events->OnDtmEvent(CFdtVariant(EVENT_VALUE_ANSWERED), key);
            if (FAILED(result)) return result;
        }
        if (success) {
            // After a good answer the parameter is neither unread nor waiting to be written. The
            // result is kept while the current mark is set, and the display value follows only if
            // the status could be changed.
            const HRESULT result = ChangeStatus(number, PS_NOT_READ | PS_MODIFIED, 0);
            ParInfo info;
            info.m_bCurrent = TRUE;
            // Marked before the display value is set. PutParameterAttribute, for one, keeps a mark
            // that is already there, even if the value answered equals the old one.
            m_parameters.SetParamAttributes(number, PA_CURRENT, info);
            return SUCCEEDED(result) ? SetDisplayValue(number, value) : result;
        }
        if (const auto pages = Neighbour<IqoFdtActiveXContainer>()) {
            const HRESULT result = pages->FireErrorDevParResponse(key, error, value);
            if (FAILED(result)) return result;
        }
        // SysStringLen gives 0 for a null BSTR as well as for an empty one, so an answer without
        // error text reports nothing.
        if (SysStringLen(error)) ReportParameterError(ToUtf8(ViewOf(error)));
        return S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::CancelRequestDeviceParameter(VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    // Nothing is stopped at this point: the method just sets the flag, and it answers true whether
    // or not a transfer is running.
    m_transferCancelled = true;
    *done = VARIANT_TRUE;
    return S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::UploadDeviceParameter(BSTR request, VARIANT_BOOL* success) {
    const auto transfers = Neighbour<IqoFdtOnlineParameter>();
    // Without a neighbour for transfers the result is E_POINTER, and success is not written.
    return transfers ? transfers->DoReadParamListFromDevice(request, nullptr, success) : E_POINTER;
}

HRESULT CqoFDT_ParameterHandlerImpl::DownloadDeviceParameter(BSTR request, VARIANT_BOOL* success) {
    const auto transfers = Neighbour<IqoFdtOnlineParameter>();
    return transfers ? transfers->DoWriteParamListToDevice(request, nullptr, success) : E_POINTER;
}
