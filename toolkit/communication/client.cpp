// Requests, each passed on to the connection that serves it.

#include "toolkit/communication/qoFDT_GenericCommClientImpl.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Client = CqoFDT_GenericCommClientImpl;

namespace {

// Calls a method of a connection, which implements the client's own interface.
template <class Interface, class... Formal, class... Actual>
HRESULT PassOn(IUnknown* connection, HRESULT (Interface::*method)(Formal...), Actual&&... arguments) {
    // Two failures stay apart here: E_POINTER for an entry without an object, E_NOINTERFACE for a
    // connection that lacks the interface. Otherwise the connection's own result comes back
    // unchanged. The smart pointer holds a reference during the call, so the object survives
    // leaving the list meanwhile.
    if (!connection) return E_POINTER;
    const CComQIPtr<Interface> target(connection);
    return target ? (target.p->*method)(std::forward<Actual>(arguments)...) : E_NOINTERFACE;
}

}  // namespace

// --- One parameter --------------------------------------------------------------------------------------

HRESULT Client::SendReadRequest(VARIANT paramId, VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    return Guarded([&] {
        *started = VARIANT_FALSE;
        CComPtr<IUnknown> connection;
        // The flag is already false when the lookup starts, so a caller that gets an error from
        // here can still read it.
        const HRESULT result = GetParameterConnection(paramId, &connection);
        if (FAILED(result)) return result;
        return PassOn(connection, &IqoFdtCommunicationClient4::SendReadRequest, paramId, started);
    });
}

HRESULT Client::SendWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    return Guarded([&] {
        *started = VARIANT_FALSE;
        CComPtr<IUnknown> connection;
        const HRESULT result = GetParameterConnection(paramId, &connection);
        if (FAILED(result)) return result;
        return PassOn(connection, &IqoFdtCommunicationClient4::SendWriteRequest, paramId, value, started);
    });
}

HRESULT Client::SendBlockingReadRequest(VARIANT paramId, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    return Guarded([&] {
        *success = VARIANT_FALSE;
        CComPtr<IUnknown> connection;
        const HRESULT result = GetParameterConnection(paramId, &connection);
        if (FAILED(result)) return result;
        // Blocking requests sit on an interface of their own, so a connection may serve the plain
        // requests and still answer E_NOINTERFACE here.
        return PassOn(connection, &IqoFdtSyncCommunicationClient::SendBlockingReadRequest, paramId, success);
    });
}

HRESULT Client::SendBlockingWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    return Guarded([&] {
        *success = VARIANT_FALSE;
        CComPtr<IUnknown> connection;
        const HRESULT result = GetParameterConnection(paramId, &connection);
        if (FAILED(result)) return result;
        return PassOn(connection, &IqoFdtSyncCommunicationClient::SendBlockingWriteRequest, paramId, value,
                      success);
    });
}

HRESULT Client::DirectReadDeviceParameter(VARIANT paramId, VARIANT* value) {
    if (!value) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        // Direct access needs the DTM online, and this is checked before a connection is looked
        // up. On this failure, or that of the lookup, the caller's variant is left as it was.
        if (State() != dsONLINE) return E_FAIL;
        CComPtr<IUnknown> connection;
        const HRESULT result = GetParameterConnection(paramId, &connection);
        if (FAILED(result)) return result;
        return PassOn(connection, &IqoFdtDirectParameterAccess::DirectReadDeviceParameter, paramId, value);
    });
}

HRESULT Client::DirectWriteDeviceParameter(VARIANT paramId, VARIANT value) {
    return Guarded([&]() -> HRESULT {
        if (State() != dsONLINE) return E_FAIL;
        CComPtr<IUnknown> connection;
        const HRESULT result = GetParameterConnection(paramId, &connection);
        if (FAILED(result)) return result;
        return PassOn(connection, &IqoFdtDirectParameterAccess::DirectWriteDeviceParameter, paramId, value);
    });
}

// --- Lists ----------------------------------------------------------------------------------------------

HRESULT Client::ReadParameterListFromDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) {
    // The short forms have no invoke id and pass null on; the long forms hand the caller's id to
    // the connection.
    return ReadParameterListFromDevice(listId, nullptr, mode, success);
}

HRESULT Client::WriteParameterListToDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) {
    return WriteParameterListToDevice(listId, nullptr, mode, success);
}

HRESULT Client::ReadParameterListFromDevice(VARIANT listId, BSTR invokeId, LONG mode, VARIANT_BOOL* success) {
    // Reading and writing differ only in the method pointer. The checks and the choice of
    // connection are shared in TransferList, so a change there affects both directions.
    return TransferList(&IqoFDTCommClientTransferParamList2::ReadParameterListFromDevice, listId, invokeId,
                        mode, success);
}

HRESULT Client::WriteParameterListToDevice(VARIANT listId, BSTR invokeId, LONG mode, VARIANT_BOOL* success) {
    return TransferList(&IqoFDTCommClientTransferParamList2::WriteParameterListToDevice, listId, invokeId,
                        mode, success);
}

HRESULT Client::TransferList(ListTransfer transfer, const VARIANT& listId, BSTR invokeId, LONG mode,
                             VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *success = VARIANT_FALSE;
        // The order of checks decides the error: a DTM that is not online gives E_FAIL even when
        // the list is unknown or there is no connection at all.
        if (State() != dsONLINE) return E_FAIL;
        CComPtr<IUnknown> connection;
        const HRESULT result = GetParamListConnection(listId, &connection);
        if (FAILED(result)) return result;
        return PassOn(connection, transfer, listId, invokeId, mode, success);
    });
}

HRESULT Client::CancelAction(BSTR invokeId, VARIANT_BOOL* cancelled) {
    if (!cancelled) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *cancelled = VARIANT_FALSE;
        // The loop runs over a copy, so a connection that leaves m_connections during the call
        // neither breaks the iteration nor loses its object.
        for (const SConnectionEntry& entry : std::vector(m_connections)) {  // each knows its own
            // The result is ignored on purpose: a connection that fails or lacks the interface
            // counts as one that does not know the id, and the next is asked. With two connections
            // of which the second knows it, the first leaves the flag false and the second ends
            // the loop.
            PassOn(entry.object, &IqoFDTCommClientTransferParamList2::CancelAction, invokeId, cancelled);
            if (*cancelled) return S_OK;
        }
        return S_FALSE;
    });
}

HRESULT Client::GetListMembers(const VARIANT& listId, CComVariant* members) {
    const auto lists = Neighbour<IqoFDTParamList>();
    if (!lists) return E_NOINTERFACE;
    VARIANT_BOOL found = VARIANT_FALSE;
    // A list that is not found becomes E_FAIL, so callers need not look at a flag. S_OK may still
    // come with an empty variant, which both callers treat as a case of its own.
    const HRESULT result = lists->GetListMembers(listId, members->Out(), &found);
    if (FAILED(result)) return result;
    return found ? S_OK : E_FAIL;
}

HRESULT Client::QueueParameterListTransactions(VARIANT sinkId, BSTR job, VARIANT listId,
                                               VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *started = VARIANT_FALSE;
        if (State() != dsONLINE) return E_FAIL;
        CComPtr<IUnknown> connection;
        HRESULT result = GetParamListConnection(listId, &connection);
        if (FAILED(result)) return result;
        // The result is kept rather than returned at once, because the actions of the members
        // below have to run even when queueing failed.
        const HRESULT queued = PassOn(connection, &IqoFDTGenericCommService2::QueueParameterListTransactions,
                                      sinkId, job, listId, started);

        CComVariant members;
        result = GetListMembers(listId, &members);
        if (FAILED(result)) return result;
        // Without members there is nothing to run, and the outcome of queueing is the answer. An
        // array that is present but has no elements is an error instead.
        if (members.vt == VT_EMPTY) return queued;
        const ArrayElements<VARIANT> elements(members, VT_VARIANT);
        if (FAILED(elements.Result()) || elements.size() == 0) return E_UNEXPECTED;
        constexpr DWORD kNotSent = 7, kPostRead = 2;
        for (const VARIANT& element : elements) {
            CComVariant id;
            // RunParamAction takes a plain number, so each id is converted first. An id that
            // cannot be converted ends the loop with its error, when the members before it have
            // already had their actions.
            result = id.ChangeType(VT_UI4, &element);
            if (FAILED(result)) return result;
            // For members 10 and 11 of a list that was not started, the calls are (10, 7), (10,
            // 2), (11, 7), (11, 2). Once started, only (10, 2) and (11, 2) remain.
            if (!*started) RunParamAction(id.ulVal, kNotSent);
            RunParamAction(id.ulVal, kPostRead);
        }
        return queued;
    });
}

// --- Services -------------------------------------------------------------------------------------------

HRESULT Client::ServiceRequest(BSTR protocolId, VARIANT service, VARIANT data, VARIANT* result,
                               VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *success = VARIANT_FALSE;
        // A missing channel is not a failure: the caller gets S_FALSE with the flag false. Code
        // that tests only with FAILED must look at the flag too.
        if (!m_pCommunication) return S_FALSE;
        CComPtr<IUnknown> connection;
        const HRESULT found = GetConnection(protocolId, &connection);
        if (FAILED(found)) return found;
        return PassOn(connection, &IqoFDTGenericCommService::ServiceRequest, protocolId, service, data,
                      result, success);
    });
}

HRESULT Client::StartServiceRequest(BSTR protocolId, VARIANT sinkId, BSTR job, VARIANT service, VARIANT data,
                                    VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    return Guarded([&]() -> HRESULT {
        *started = VARIANT_FALSE;
        // Same rule as in ServiceRequest: no channel means S_FALSE and nothing started.
        if (!m_pCommunication) return S_FALSE;
        CComPtr<IUnknown> connection;
        const HRESULT found = GetConnection(protocolId, &connection);
        if (FAILED(found)) return found;
        return PassOn(connection, &IqoFDTGenericCommService::StartServiceRequest, protocolId, sinkId, job,
                      service, data, started);
    });
}

HRESULT Client::AdviseEventSink(IUnknown* sink, VARIANT* sinkId, VARIANT_BOOL* success) {
    if (!sink || !sinkId || !success) return E_INVALIDARG;
    return Guarded([&] {
        *success = VARIANT_FALSE;
        CComPtr<IUnknown> connection;
        // The null protocol selects the first connection that is not given up, whatever it speaks.
        // UnadviseEventSink chooses in the same way.
        const HRESULT found = GetConnection(nullptr, &connection);
        if (FAILED(found)) return found;
        return PassOn(connection, &IqoFDTGenericCommService::AdviseEventSink, sink, sinkId, success);
    });
}

HRESULT Client::UnadviseEventSink(VARIANT sinkId, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    return Guarded([&] {
        *success = VARIANT_FALSE;
        CComPtr<IUnknown> connection;
        const HRESULT found = GetConnection(nullptr, &connection);
        if (FAILED(found)) return found;
        return PassOn(connection, &IqoFDTGenericCommService::UnadviseEventSink, sinkId, success);
    });
}

HRESULT Client::Subscribe(BSTR protocolId, VARIANT item) {
    CComVariant unused;
    VARIANT_BOOL done = VARIANT_FALSE;
    const HRESULT result = ServiceRequest(protocolId, CComVariant(u"subscribe"), item, &unused, &done);
    // Success needs both a good result and the flag. Without a channel ServiceRequest returns
    // S_FALSE and leaves done false, which becomes E_FAIL here.
    return FAILED(result) ? result : done ? S_OK : E_FAIL;
}

HRESULT Client::Unsubscribe(BSTR protocolId, VARIANT item) {
    CComVariant unused;
    VARIANT_BOOL done = VARIANT_FALSE;
    const HRESULT result = ServiceRequest(protocolId, CComVariant(u"unsubscribe"), item, &unused, &done);
    return FAILED(result) ? result : done ? S_OK : E_FAIL;
}

// --- Which connection -----------------------------------------------------------------------------------

HRESULT Client::GetConnection(BSTR protocolId, IUnknown** connection) {
    // No connection at all is E_UNEXPECTED, while connections of which none fits give E_FAIL
    // below.
    if (m_connections.empty()) return E_UNEXPECTED;
    for (const SConnectionEntry& entry : m_connections) {
        if (entry.link == Link::GivenUp) continue;  // another one has taken its place
        // A null protocol fits every entry, and the first fit in list order wins. Its link is not
        // looked at beyond GivenUp, so the result may be a connection that is down.
        if (protocolId && !EqualIgnoringCase(entry.protocolId.View(), ViewOf(protocolId))) continue;
        // The caller receives a reference of its own. A fitting entry without an object ends the
        // search with E_POINTER; later entries are not tried.
        return entry.object ? entry.object.CopyTo(connection) : E_POINTER;
    }
    return E_FAIL;
}

HRESULT Client::GetParameterConnection(const VARIANT& paramId, IUnknown** connection) {
    if (m_connections.empty()) return E_UNEXPECTED;
    const auto parameters = Neighbour<IqoFdtParameterHandler4>();
    if (!parameters) return E_NOINTERFACE;
    CComVariant address;
    HRESULT result = parameters->GetParamAddress(paramId, &address);
    if (SUCCEEDED(result)) result = address.ChangeType(VT_BSTR);
    if (FAILED(result)) return result;
    // The address has to be XML text, so anything shorter than five characters or not starting
    // with an angle bracket is refused. This comes before the shortcut below, so a parameter
    // without an address fails even when there is just one connection.
    if (SysStringLen(address.bstrVal) < 5 || address.bstrVal[0] != u'<') return E_FAIL;
    // With a single connection there is nothing to choose, and the protocols named in the address
    // are not compared with it.
    if (m_connections.size() == 1) return GetConnection(nullptr, connection);

    CComPtr<IXMLDOMDocument2> document;
    if (!TryCreateXmlDocument(address.bstrVal, &document)) return E_POINTER;
    CComPtr<IXMLDOMNodeList> protocols;
    result = document->selectNodes(CComBSTR(u"AddressInformation/Protocol"), &protocols);
    if (FAILED(result)) return result;
    LONG count = 0;
    protocols->get_length(&count);
    if (count == 0) return E_UNEXPECTED;
    CComPtr<IXMLDOMNode> protocol;
    // Protocols are tried in document order. If the address names A and then B, and only B has a
    // connection, the lookup for A fails and that for B supplies the result.
    while (protocols->nextNode(&protocol) == S_OK) {
        CComBSTR id;
        if (FAILED(GetXmlNodeText(&id, protocol, u"@id"))) return E_POINTER;
        if (SUCCEEDED(GetConnection(id, connection))) return S_OK;
    }
    // None of the named protocols has a connection, so the first one not given up has to serve.
    return GetConnection(nullptr, connection);
}

// The first parameter of the list that belongs to the device decides.
HRESULT Client::GetParamListConnection(const VARIANT& listId, IUnknown** connection) {
    if (m_connections.empty()) return E_UNEXPECTED;
    CComVariant members;
    HRESULT result = GetListMembers(listId, &members);
    if (FAILED(result)) return result;
    // An empty variant skips the search and leads to the fallback at the end, whereas an array of
    // no elements is E_UNEXPECTED.
    if (members.vt != VT_EMPTY) {
        const auto parameters = Neighbour<IqoFdtParameterHandler4>();
        if (!parameters) return E_NOINTERFACE;
        LONG count = 0, first = 0;
        GetVariantArrayBounds(&count, &first, members);
        if (count == 0) return E_UNEXPECTED;
        // The array need not start at zero: with a lower bound of 1 and three elements, i takes 1,
        // 2 and 3.
        for (LONG i = first; i < first + count; ++i) {
            CComVariant id, kind;
            result = GetVariantArrayElement(&id, members, i);
            if (SUCCEEDED(result)) result = parameters->GetParameterMode(id, &kind);
            if (FAILED(result)) return result;
            if (kind.vt != VT_UI4) return E_UNEXPECTED;
            // With modes 2, 1, 1 the second member decides and the third is never examined. The
            // whole list then goes over that one connection.
            if (kind.ulVal == 1) return GetParameterConnection(id, connection);
        }
    }
    // Reached when the list has no members or none of mode 1.
    return GetConnection(nullptr, connection);
}
