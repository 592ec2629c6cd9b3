// Parameters over the connection: single ones, and whole lists.

#include <algorithm>

#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_ValueLists.h"

using Connection = CqoFDT_HartConnectionImpl;

constexpr BYTE kNotImplemented = 64;  // HART's response code

// Makes a request without sending it: a read if value is null, otherwise a write. *request is set
// even if the protocol object then fails to fill it. Use::Extract lets the values that travel with
// a written one come from the data set.
HRESULT Connection::MakeRequest(const VARIANT& paramId, const VARIANT* value, Use use, RequestPtr* request) {
    *request = std::make_shared<Request>(Request{.use = use});
    HARTTransactRequestInfo& transaction = (*request)->transaction;
    return value ? m_pProtocol->WriteRequest(paramId, *value, use == Use::Extract, &transaction)
                 : m_pProtocol->ReadRequest(paramId, &transaction);
}

// A command writes other parameters together with a single value. Those that do not come from the data set
// are read right before; without them the value cannot be written. Once more when something else was written
// meanwhile, or the device has another unit.
HRESULT Connection::ReadNeighbours(const VARIANT& paramId, const VARIANT& value, Use use) {
    constexpr int kMostRounds = 8;
    // The first round may do nothing but read unknown units. These are noted with a negative
    // number, so AreStill refuses them, and the second round reads the neighbours themselves. If
    // nothing has to be read, the first round succeeds at once. If units or other writes keep
    // getting in between, it gives up after eight rounds.
    for (int round = 0; round < kMostRounds; ++round) {
        const auto neighbours = m_pProtocol->ReadsBeforeWriting(paramId, value, use == Use::Extract);
        // Each read waits, and other writes can go out during the wait. Then what was read before
        // them may be outdated.
        const size_t writes = m_writesSent;
        for (const HARTTransactRequestInfo& read : neighbours.reads) {
            const HRESULT result =
                Exchange(std::make_shared<Request>(Request{.use = Use::Distribute, .transaction = read}));
            // The error of the read is not passed on as it is, since the caller asked for a write,
            // and that has not been sent.
            if (FAILED(result)) return CommandOutcome().Result();
        }
        if (writes == m_writesSent && m_pProtocol->AreStill(neighbours.units)) return S_OK;
    }
    return CommandOutcome().Result();
}

// Sends and waits. A request that cannot even be made has not been answered either.
HRESULT Connection::Exchange(const VARIANT& paramId, const VARIANT* value, Use use, RequestPtr* request) {
    const auto alive = KeepAlive();
    // The neighbours come first, because MakeRequest builds the data of the write from what they
    // have answered.
    const HRESULT ready = value ? ReadNeighbours(paramId, *value, use) : S_OK;
    if (FAILED(ready)) return ready;
    const HRESULT made = MakeRequest(paramId, value, use, request);
    if (made == S_OK) return Exchange(*request);
    m_pProtocol->StoreResponseCode({});
    // S_FALSE from MakeRequest becomes E_FAIL, so that a success code here means a request that
    // was sent and answered.
    return FAILED(made) ? made : E_FAIL;
}

// Starts a read or a write without waiting for its answer, which OnTransactionResponse passes on
// to the parameters. A write still waits for the reads of its neighbours first. *started becomes
// true only when the channel has accepted the request itself.
HRESULT Connection::SendParameter(const VARIANT& paramId, const VARIANT* value, VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    *started = VARIANT_FALSE;
    return Guarded([&] {
        const auto alive = KeepAlive();
        RequestPtr request;
        HRESULT result = value ? ReadNeighbours(paramId, *value, Use::Distribute) : S_OK;
        if (FAILED(result)) return result;
        result = MakeRequest(paramId, value, Use::Distribute, &request);
        if (result != S_OK) return result;
        // The list of pending requests shares the request, which therefore lives on when this
        // method has returned.
        result = SendTransaction(request);
        if (FAILED(result)) return result;
        *started = VARIANT_TRUE;
        return S_OK;
    });
}

// The waiting counterpart of SendParameter: *success tells that the answer came in time and was no
// failure. Otherwise the code from Exchange goes to the caller.
HRESULT Connection::ExchangeParameter(const VARIANT& paramId, const VARIANT* value, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Guarded([&] {
        RequestPtr request;
        const HRESULT result = Exchange(paramId, value, Use::Distribute, &request);
        if (SUCCEEDED(result)) *success = VARIANT_TRUE;
        return result;
    });
}

HRESULT Connection::SendReadRequest(VARIANT paramId, VARIANT_BOOL* started) {
    return SendParameter(paramId, nullptr, started);
}

HRESULT Connection::SendWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* started) {
    return SendParameter(paramId, &value, started);
}

HRESULT Connection::SendBlockingReadRequest(VARIANT paramId, VARIANT_BOOL* success) {
    return ExchangeParameter(paramId, nullptr, success);
}

HRESULT Connection::SendBlockingWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* success) {
    return ExchangeParameter(paramId, &value, success);
}

HRESULT Connection::DirectReadDeviceParameter(VARIANT paramId, VARIANT* value) {
    if (!value) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        if (!m_spExternalCommunication) return E_UNEXPECTED;
        RequestPtr request;
        // Use::Extract puts the value into request->value, from where it is handed out below.
        const HRESULT result = Exchange(paramId, nullptr, Use::Extract, &request);
        if (FAILED(result)) return result;
        // An exchange can go well and still bring no value for this parameter.
        if (request->value.vt == VT_EMPTY) return E_FAIL;
        // The value moves to the caller, who has to clear it.
        return request->value.Detach(value);
    });
}

HRESULT Connection::DirectWriteDeviceParameter(VARIANT paramId, VARIANT value) {
    return Guarded([&]() -> HRESULT {
        if (!m_spExternalCommunication) return E_UNEXPECTED;
        RequestPtr request;
        // Unlike SendBlockingWriteRequest, this lets what travels with the value come from the
        // data set, as far as that holds a setting for it.
        return Exchange(paramId, &value, Use::Extract, &request);
    });
}

// --- Lists ----------------------------------------------------------------------------------------------

HRESULT Connection::ReadParameterListFromDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) {
    // Without an invoke id the transfer cannot be cancelled, since CancelAction passes over empty
    // ids.
    return TransferList(true, listId, nullptr, mode, success);
}

HRESULT Connection::WriteParameterListToDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) {
    return TransferList(false, listId, nullptr, mode, success);
}

HRESULT Connection::ReadParameterListFromDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                                VARIANT_BOOL* success) {
    return TransferList(true, listId, invokeId, mode, success);
}

HRESULT Connection::WriteParameterListToDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                               VARIANT_BOOL* success) {
    return TransferList(false, listId, invokeId, mode, success);
}

// A list that the DTM does not find is a failure, even if the call itself went well. A list
// without members is a success that leaves VT_EMPTY, which callers have to tell from an array.
HRESULT Connection::GetListMembers(const VARIANT& listId, CComVariant* members) {
    const CComQIPtr<IqoFDTParamList> lists(m_spDTM);
    if (!lists) return E_NOINTERFACE;
    VARIANT_BOOL found = VARIANT_FALSE;
    const HRESULT result = lists->GetListMembers(listId, members->Out(), &found);
    return SUCCEEDED(result) && !found ? E_FAIL : result;
}

// Reads or writes a whole list and waits for it. The requests are all made first, then
// PerformTransactions sends them one by one, and a read with a mode other than 0 ends by storing
// what came. *success becomes true for a list without members and for a transfer without failure.
HRESULT Connection::TransferList(bool read, const VARIANT& listId, BSTR invokeId, LONG mode,
                                 VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const auto alive = KeepAlive();
        // A write needs the connection even if its list is empty. A read of an empty list succeeds
        // offline too, so for reads this is asked further below.
        if (!read && m_bsCommRef.Length() == 0) return E_UNEXPECTED;
        CComVariant members;
        if (FAILED(GetListMembers(listId, &members))) return S_FALSE;
        if (members.vt == VT_EMPTY) {
            *success = VARIANT_TRUE;
            return S_OK;
        }
        if (members.vt != (VT_ARRAY | VT_VARIANT)) return E_FAIL;
        if (m_bsCommRef.Length() == 0) return S_FALSE;
        std::vector<HARTTransactRequestInfo> requests;
        const HRESULT prepared = read ? m_pProtocol->UploadRequests(listId, &requests)
                                      : m_pProtocol->DownloadRequests(listId, mode, &requests);
        if (FAILED(prepared)) return S_FALSE;

        // CancelAction finds the transfer in this list and raises its flag, while
        // PerformTransactions holds a reference to that flag. So the entry must keep its place in
        // memory when other transfers come and go.
        const auto transfer = m_CancelList.insert(m_CancelList.end(), {CComBSTR(ViewOf(invokeId))});
        const ScopeExit ended([&] { m_CancelList.erase(transfer); });
        std::vector<DWORD> received;
        // A read goes on after a failure, a write stops at the first one.
        const HRESULT result = PerformTransactions(requests, transfer->cancelled, read,
                                                   !IsPeriodicUpdateParList(listId), &received);
        // Comes before the result is looked at, so a cancelled transfer gives E_ABORT whatever its
        // requests returned, even if the flag was raised during the last one.
        if (transfer->cancelled) return E_ABORT;
        if (FAILED(result) || m_bAborted) return S_FALSE;
        // Reached only if no failure was reported, so an incomplete read does not get into the
        // data set.
        if (read && mode != 0 && !CopyToDataset(received)) return E_FAIL;
        *success = VARIANT_TRUE;
        return S_OK;
    });
}

// Raises the flag of the first transfer with this id and returns at once. The request that is out
// is still waited for; PerformTransactions looks at the flag before it sends the next.
HRESULT Connection::CancelAction(BSTR invokeId, VARIANT_BOOL* cancelled) {
    if (!cancelled) return E_INVALIDARG;
    *cancelled = VARIANT_FALSE;
    for (Transfer& transfer : m_CancelList) {
        if (!SysStringLen(invokeId) || transfer.invokeId.View() != ViewOf(invokeId)) continue;
        transfer.cancelled = true;
        *cancelled = VARIANT_TRUE;
        return S_OK;
    }
    return S_FALSE;
}

// The last failure is the answer, also when it went on after it.
HRESULT Connection::PerformTransactions(const std::vector<HARTTransactRequestInfo>& requests,
                                        const bool& cancelled, bool goOnAfterFailure, bool showProgress,
                                        std::vector<DWORD>* received) {
    CComBSTR text;
    VARIANT_BOOL found = VARIANT_FALSE;
    if (const CComQIPtr<IqoFdtTranslation> translation(m_spDTM); translation)
        translation->Translate(CComBSTR(u"localization/StringList/Communication_Progress"), &text, &found);
    // Without a translation a blank stands in for the text.
    if (text.Length() == 0) text = u" ";
    // Set up before the first progress is sent, so that each way out of the loop, an exception
    // included, takes the display away again.
    const ScopeExit hideProgress([&] {
        if (showProgress) SendProgress(CComBSTR(u""), 0, false);
    });
    if (showProgress) SendProgress(text, 0, true);

    HRESULT lastFailure = S_OK;
    SHORT lastPercent = 0;
    for (size_t i = 0; i < requests.size(); ++i) {
        if (!m_bOnline) return E_FAIL;  // a transfer that was not finished is none
        if (cancelled) return E_ABORT;
        // Whole percents, rounded down: with 250 requests the third gives 2 * 100 / 250 = 0 and
        // the fourth 1. An event goes out only when the number has grown. Without requests the
        // loop is not entered, so there is no division by zero.
        const auto percent = static_cast<SHORT>(i * 100 / requests.size());
        if (percent > lastPercent && showProgress) SendProgress(text, lastPercent = percent, true);
        const auto request =
            std::make_shared<Request>(Request{.use = Use::Distribute, .transaction = requests[i]});
        const HRESULT result = Exchange(request);
        // Taken over before the result is judged, so that what a failed request did receive counts
        // too.
        received->insert(received->end(), request->received.begin(), request->received.end());
        if (SUCCEEDED(result)) continue;
        const CommandOutcome outcome = CommandOutcome::Of(result);
        const bool isUnknown = outcome.kind == CommandOutcome::Refused && outcome.code == kNotImplemented;
        // This holds for reads alone; a write that the device does not know is a failure like any
        // other.
        if (requests[i].m_bRead && isUnknown) continue;  // an older device: it tells less
        lastFailure = result;
        // Who has not answered once would let each of the others wait in vain.
        if (!goOnAfterFailure || request->outcome.kind == CommandOutcome::Unanswered) break;
    }
    return lastFailure;
}

// A DTM without the events interface gets no progress, and the transfer goes on without it.
void Connection::SendProgress(BSTR text, SHORT percent, bool show) {
    SProgressEvent progress;
    progress.m_bsText = text;
    progress.m_nPercent = percent;
    progress.m_bShow = show;
    CComVariant packed;
    const CComQIPtr<IqoFdtDtmEvents> events(m_spDTM);
    if (events && progress.ToVariant(&packed)) events->OnDtmEvent(CComVariant(EVENT_PROGRESS_RECORD), packed);
}

// Lists that are read again and again show no progress.
bool Connection::IsPeriodicUpdateParList(const VARIANT& listId) {
    const CComQIPtr<IqoFDTParamList> lists(m_spDTM);
    CComVariant keys, values, cycle;
    VARIANT_BOOL done = VARIANT_FALSE;
    // The one key asked for is "cycle", so its value is element 0. A step that fails counts as no
    // cycle, and the progress is shown.
    return lists && SUCCEEDED(AppendVariantToArray(CComVariant(u"cycle"), &keys)) &&
           SUCCEEDED(lists->GetListAttributes(listId, keys, &values, &done)) && done &&
           SUCCEEDED(GetVariantArrayElement(&cycle, values, 0)) && cycle.vt != VT_EMPTY;
}

// What the device answered becomes the stored value, with a status that tells whether it is valid.
bool Connection::CopyToDataset(const std::vector<DWORD>& ids) {
    const CComQIPtr<IqoFdtParameterInfo> info(m_spDTM);
    const CComQIPtr<IqoFdtParameterValidation> validation(m_spDTM);
    if (!info || !validation) return false;
    m_pProtocol->StoreUnitsOf(ids);
    for (const DWORD id : ids) {
        const CComVariant paramId(id);
        CComVariant value;
        // A parameter without a display value keeps its stored value and its status.
        if (FAILED(info->GetParameterAttribute(paramId, CComVariant(PA_DISPLAY_VALUE), &value))) continue;
        m_spPH->SetParameterValue(paramId, value);  // which marks what has changed
        DWORD status = 0;
        validation->ValidateParameter(paramId, value, &status);
        // Has to come after SetParameterValue, which may mark the value as changed. This status
        // replaces the mark: the value now equals what the device has told, so neither of the two
        // bits may remain.
        info->PutParameterAttribute(paramId, CComVariant(PA_STATUS),
                                    CComVariant(status & ~(PS_MODIFIED | PS_NOT_TOLD)));
    }
    return true;
}
