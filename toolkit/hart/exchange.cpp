// Requests over the frame's channel, and how their answers find them.

#include <algorithm>

#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/values/qoFDT_InvokeId.h"

using Connection = CqoFDT_HartConnectionImpl;

namespace {
// How long Exchange waits for an answer before it gives the request up.
constexpr DWORD kTransactionTimeout = 5000;  // ms
constexpr size_t kMostUnanswered = 500;      // requests to which an answer may still come
}  // namespace

// Puts the request into m_PendingTransactions, hands it to the channel and returns without
// waiting. A transaction's answer comes back through OnTransactionResponse, which finds the
// request by its invoke id. If the channel refuses, the request leaves the list again; the
// channel's own code goes to the log, and the caller gets E_FAIL.
HRESULT Connection::Send(Call call, const RequestPtr& request, BSTR document) {
    // Holds a reference of its own, so that the channel outlives the call even if the member is
    // released meanwhile.
    const CComPtr<IFdtCommunication> channel = m_spExternalCommunication;
    if (!channel) return E_UNEXPECTED;
    // A request that already has an id keeps it, as an unsubscription does.
    if (request->invokeId.Length() == 0) {
        const HRESULT result = CreateInvokeId(&request->invokeId);
        if (FAILED(result)) return result;
    }
    // A line that stays silent for days must not fill the memory.
    const auto isForgettable = [](const RequestPtr& other) {
        return other->use == Use::Distribute && !other->ended;
    };
    // At 500 entries the oldest forgettable one goes before the new one is added, which leaves
    // 500. Requests that somebody waits for and those of jobs are not dropped, even if the list
    // then grows longer.
    if (m_PendingTransactions.size() >= kMostUnanswered)
        if (const auto oldest = std::ranges::find_if(m_PendingTransactions, isForgettable);
            oldest != m_PendingTransactions.end())
            m_PendingTransactions.erase(oldest);
    m_PendingTransactions.push_back(request);  // the answer may come before the call below returns

    struct Names {
        const char16_t* call;
        const char16_t* failure;
    };
    constexpr Names kNames[] = {{u"call ConnectRequest(%s):", u"ConnecRequest"},
                                {u"call DisconnectRequest(%s)", u"DisconnecRequest"},
                                {u"call TransactionRequest(%s)", u"TransactionRequest"}};
    // The table is indexed by the value of Call, so Connect, Disconnect and Transaction have to be
    // 0, 1 and 2 in this order.
    const Names& names = kNames[static_cast<int>(call)];
    if (IsLogEnabled()) {
        WriteLog(FormatText(names.call, request->invokeId.m_str).c_str());
        WriteLog((std::u16string(ViewOf(document)) + u"\r\n").c_str());
    }

    VARIANT_BOOL accepted = VARIANT_FALSE;
    HRESULT result = E_FAIL;
    switch (call) {
        case Call::Connect:
            result = channel->ConnectRequest(this, request->invokeId, m_pProtocol->GetProtocolId(), document,
                                             &accepted);
            break;
        case Call::Disconnect:
            result = channel->DisconnectRequest(request->invokeId, document, &accepted);
            break;
        case Call::Transaction:
            result = channel->TransactionRequest(request->invokeId, document, &accepted);
            break;
    }
    // Both are needed: a success code with FALSE is still a refusal.
    if (SUCCEEDED(result) && accepted) return S_OK;
    if (IsLogEnabled())
        WriteLog(FormatText(u"%s(%s) fails (it returns 0x%08X, %s)\r\n", names.failure,
                            request->invokeId.m_str, result, accepted ? u"TRUE" : u"FALSE")
                     .c_str());
    TakeRequest(request->invokeId);
    return E_FAIL;
}

HRESULT Connection::SendTransaction(const RequestPtr& request) {
    // Counted before the send, whether or not that succeeds. ReadNeighbours compares the count to
    // notice a write that came between its reads.
    if (!request->transaction.m_bRead) ++m_writesSent;
    return Send(Call::Transaction, request, request->transaction.ExportRequestDocument(m_bsCommRef));
}

// E_ABORT without answer in time. Values that are read later still reach the parameters; what was written
// then may be outdated.
HRESULT Connection::Exchange(const RequestPtr& request) {
    const auto alive = KeepAlive();
    // A manual-reset event stays set, so an answer that comes while SendTransaction is still
    // running is not missed by the wait below.
    request->ended = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    // The handle is taken out of the request before it is closed, so a late answer finds no event
    // to set.
    const ScopeExit close([&] { CloseHandle(std::exchange(request->ended, nullptr)); });
    const HRESULT sent = SendTransaction(request);
    if (FAILED(sent) || !WaitFor(request->ended, kTransactionTimeout)) {
        // A read that got no answer in time stays in the list, where a late answer still finds it.
        // A write is taken out, and its late answer is then unknown.
        if (!request->transaction.m_bRead) TakeRequest(request->invokeId);
        // Takes the same path as an answer, with none, so that the outcome is set for callers that
        // look at it, such as PerformTransactions.
        TakeAnswer(*request, nullptr);
        return FAILED(sent) ? sent : E_ABORT;
    }
    // Waits nest: answers to later requests may have come after this one's.
    if (request->use != Use::Keep && m_lastJudged != request.get())
        m_pProtocol->StoreResponseCode(request->outcome);
    return request->result;
}

void Connection::LogResponse(const char16_t* name, BSTR invokeId, BSTR response) const {
    if (!IsLogEnabled()) return;
    WriteLog(FormatText(u"%s(%s) received:", name, invokeId).c_str());
    WriteLog((std::u16string(ViewOf(response)) + u"\r\n").c_str());
}

// Finds a request by its id, without regard to case, and takes it out of the list. So a request is
// answered once: a second answer with the same id gets nullptr.
Connection::RequestPtr Connection::TakeRequest(BSTR invokeId) {
    const auto isThis = [&](const RequestPtr& request) {
        return EqualIgnoringCase(request->invokeId.View(), ViewOf(invokeId));
    };
    const auto position = std::ranges::find_if(m_PendingTransactions, isThis);
    if (position == m_PendingTransactions.end()) return nullptr;
    const RequestPtr request = *position;
    m_PendingTransactions.erase(position);
    return request;
}

// The result is stored before the event is set, because the waiting Exchange reads it right after.
// Without an event nobody waits.
void Connection::End(Request& request, HRESULT result) {
    request.result = result;
    if (request.ended) SetEvent(request.ended);
}

HRESULT Connection::OnTransactionResponse(BSTR invokeId, BSTR response) {
    return FromFrame([&] {
        const auto alive = KeepAlive();
        LogResponse(u"OnTransactionResponse", invokeId, response);
        const RequestPtr request = TakeRequest(invokeId);
        if (!request) {
            if (IsLogEnabled())
                WriteLog(
                    FormatText(u"OnTransactionResponse: InvokeId %s is not registred!:", invokeId).c_str());
            return S_OK;
        }
        // An answer that belongs to another connection fails the request; one that cannot be read is none.
        HARTTransactResponseInfo answer;
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(response);
        const bool usable = document && SUCCEEDED(answer.InitializeResponse(document)) &&
                            (answer.m_error || answer.m_bsCommReference == m_bsCommRef);
        // Runs after TakeAnswer, and also if that throws, so that a waiting Exchange need not sit
        // out its timeout. By then request->result holds what TakeAnswer found; if the response
        // could not be loaded as XML, E_ABORT replaces it.
        const ScopeExit ended([&] { End(*request, document ? request->result : E_ABORT); });
        TakeAnswer(*request, usable ? &answer : nullptr);
        return S_OK;
    });
}

// Works off an answer by the use of its request; response is nullptr if there is no usable one.
// Except for Keep, the request is noted in m_lastJudged, by which Exchange sees whether another
// one was judged since.
void Connection::TakeAnswer(Request& request, const HARTTransactResponseInfo* response) {
    if (request.use != Use::Keep) m_lastJudged = &request;
    switch (request.use) {
        case Use::Distribute:
            request.outcome =
                m_pProtocol->DistributeResponse(request.transaction, response, &request.received);
            request.result = request.outcome.Result();
            break;
        case Use::Extract:
            request.outcome =
                m_pProtocol->ExtractResponse(request.transaction, response, request.value.Out());
            request.result = request.outcome.Result();
            break;
        case Use::Keep:
            request.result = response && !response->m_error ? S_OK : E_FAIL;
            if (response) request.response = *response;
            break;
        case Use::Job:
            m_pProtocol->DistributeResponse(request.transaction, response, nullptr);
            // The request counts as done whether or not its answer was usable, so one failure does
            // not stop the job.
            ++request.job->next;
            if (m_TransactionQueue.empty() || m_TransactionQueue.front() != request.job)
                break;  // ended with its connection
            // The flag has to be down first, or SendNextOfJob would send nothing.
            m_jobBusy = false;
            SendNextOfJob();
            break;
        case Use::Connect:
        case Use::Disconnect:
            break;  // have answers of their own
    }
}
