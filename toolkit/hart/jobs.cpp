// Background work of a connection: queued reads of lists, services by name, subscriptions.

#include <algorithm>

#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_InvokeId.h"

using Connection = CqoFDT_HartConnectionImpl;

// --- Sinks ----------------------------------------------------------------------------------------------

// Called by the DTM thread on its way online. Asking its object back would let in what waits for this thread,
// the device check above all, and the DTM thread would be held up until that has ended. So the sink is asked
// for its interface only when there is something to tell.
HRESULT Connection::AdviseEventSink(IUnknown* sink, VARIANT* sinkId, VARIANT_BOOL* success) {
    if (!sink || !sinkId || !success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        CComBSTR id;
        // A sink id is made like an invoke id. Without one the sink could not be found again, so
        // it is not added.
        if (FAILED(CreateInvokeId(&id))) return S_FALSE;
        m_EventSinks.push_back({CComVariant(id), sink});
        // The caller gets a copy of the id; the one in the list is kept for comparing.
        CComVariant(id).Detach(sinkId);
        *success = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Connection::UnadviseEventSink(VARIANT sinkId, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const auto sink = std::ranges::find_if(
            m_EventSinks, [&](const Sink& entry) { return VariantValuesEqual(entry.id, sinkId); });
        // An id that is unknown, or was removed before, gives S_FALSE.
        if (sink == m_EventSinks.end()) return S_FALSE;
        const Sink removed = *sink;  // released when the list is whole again
        m_EventSinks.erase(sink);
        *success = VARIANT_TRUE;
        return S_OK;
    });
}

// Returns a reference of its own, so the sink stays alive for the caller even if it leaves the
// list meanwhile. An unknown id gives nullptr.
CComPtr<IUnknown> Connection::FindSink(const VARIANT& sinkId) {
    for (const Sink& sink : m_EventSinks)
        if (VariantValuesEqual(sink.id, sinkId)) return sink.object;
    return nullptr;
}

// --- Jobs -----------------------------------------------------------------------------------------------

HRESULT Connection::QueueParameterListTransactions(VARIANT sinkId, BSTR job, VARIANT listId,
                                                   VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    *started = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const auto alive = KeepAlive();
        CComVariant members;
        HRESULT result = GetListMembers(listId, &members);
        if (FAILED(result)) return result;
        // A list without members is no error, but nothing is started either. The same goes below
        // for a list that needs no requests.
        if (members.vt == VT_EMPTY) return S_FALSE;
        if (members.vt != (VT_ARRAY | VT_VARIANT)) return E_FAIL;
        // Sink id and text are copied, because the job outlives this call. The sink itself is
        // looked up when the job has ended; if it is gone by then, nobody is told.
        const auto fresh = std::make_shared<Job>(Job{CComVariant(sinkId), CComBSTR(ViewOf(job)), {}, 0});
        result = m_pProtocol->UploadRequests(listId, &fresh->requests);
        if (FAILED(result)) return result;
        if (fresh->requests.empty()) return S_FALSE;
        m_TransactionQueue.push_back(fresh);
        // Sends nothing while another job has a request out; the new job then follows in its turn.
        SendNextOfJob();
        *started = VARIANT_TRUE;
        return S_OK;
    });
}

// One request at a time. One that the frame refuses counts as done.
void Connection::SendNextOfJob() {
    // m_jobBusy means that a request is out, whose answer comes back here through TakeAnswer. The
    // first job in the queue is worked until next reaches the number of its requests: with three
    // of them next is 0, 1 and 2, and at 3 the job is finished.
    while (!m_jobBusy && !m_TransactionQueue.empty()) {
        const JobPtr job = m_TransactionQueue.front();
        if (job->next == job->requests.size()) {
            // Taken off before the sink is told, so that a sink which queues another job from its
            // handler does not find the finished one in front.
            m_TransactionQueue.pop_front();
            if (const CComQIPtr<IqoFDTGenericCommServiceEvents> sink(FindSink(job->sinkId)); sink)
                sink->OnServiceFinished(job->text, CComVariant(), CComVariant());
            continue;
        }
        m_jobBusy = true;
        const auto request = std::make_shared<Request>(
            Request{.use = Use::Job, .transaction = job->requests[job->next], .job = job});
        // From here the answer carries on. It may even have come, and sent the next request,
        // before this call returns.
        if (SUCCEEDED(SendTransaction(request))) return;
        ++job->next;
        // During the send the queue may have changed. If another job is in front by now, the flag
        // belongs to that one and stays as it is.
        if (m_TransactionQueue.empty() || m_TransactionQueue.front() == job) m_jobBusy = false;
    }
}

// --- Services by name -----------------------------------------------------------------------------------

HRESULT Connection::ServiceRequest(BSTR protocolId, VARIANT service, VARIANT data, VARIANT*,
                                   VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const bool ours = EqualIgnoringCase(ViewOf(protocolId), ViewOf(m_pProtocol->GetProtocolId()));
        // The protocol id is compared without regard to case, the names of the services below
        // exactly.
        if (!m_spExternalCommunication || m_bsCommRef.Length() == 0 || service.vt != VT_BSTR || !ours)
            return S_FALSE;
        if (ViewOf(service.bstrVal) == u"subscribe") return Subscribe(data, success);
        if (ViewOf(service.bstrVal) == u"unsubscribe") return Unsubscribe(data, success);
        return S_FALSE;  // HART has no other service
    });
}

HRESULT Connection::StartServiceRequest(BSTR, VARIANT sinkId, BSTR, VARIANT, VARIANT, VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    *started = VARIANT_FALSE;
    // These come before E_NOTIMPL: without a connection or a known sink the answer is S_FALSE.
    if (!m_spExternalCommunication || m_bsCommRef.Length() == 0 || !FindSink(sinkId)) return S_FALSE;
    return E_NOTIMPL;  // HART has no service that ends later
}

// The item is the key under which the subscription is remembered; it does not travel in the
// request. A second subscription for an equal item is refused with S_FALSE.
HRESULT Connection::Subscribe(const VARIANT& item, VARIANT_BOOL* success) {
    const auto isThis = [&](const Subscription& entry) { return entry.item == CComVariant(item); };
    if (std::ranges::any_of(m_Subscribers, isThis)) return S_FALSE;
    const auto request = std::make_shared<Request>(
        Request{.use = Use::Keep, .transaction = {.m_service = HartService::Subscribe}});
    // A successful exchange is not enough: the answer must be one to a subscription.
    if (FAILED(Exchange(request)) || request->response.m_service != HartService::Subscribe) return S_FALSE;
    // Send has given the request its id, which Unsubscribe needs later.
    m_Subscribers.push_back({CComVariant(item), request->invokeId});
    *success = VARIANT_TRUE;
    return S_OK;
}

// Travels under the invoke id of the subscription.
HRESULT Connection::Unsubscribe(const VARIANT& item, VARIANT_BOOL* success) {
    const auto isThis = [&](const Subscription& entry) { return entry.item == CComVariant(item); };
    const auto subscription = std::ranges::find_if(m_Subscribers, isThis);
    if (subscription == m_Subscribers.end()) return S_FALSE;
    const auto request =
        std::make_shared<Request>(Request{.use = Use::Keep,
                                          .transaction = {.m_service = HartService::Unsubscribe},
                                          .invokeId = subscription->id});
    if (FAILED(Exchange(request)) || request->response.m_service != HartService::Unsubscribe) return S_FALSE;
    // Looked for again by id, because the list may have changed during the wait and the position
    // found above may no longer hold. After a failed exchange the subscription stays in the list,
    // so the caller can try again.
    std::erase_if(m_Subscribers, [&](const Subscription& entry) { return entry.id == request->invokeId; });
    *success = VARIANT_TRUE;
    return S_OK;
}
