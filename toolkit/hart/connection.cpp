// A HART connection's life: bound, connected, disconnected, aborted.

#include "fdt/dtm.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/values/qoFDT_InvokeId.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Connection = CqoFDT_HartConnectionImpl;

namespace {

// Limits the wait in GoOffline only; BlockingDisconnect waits without a limit.
constexpr DWORD kDisconnectTimeout = 5000;  // ms
// Numbers of toolkit messages: this one for a connect request that could not be sent, the next for
// an answer that brought no connection.
constexpr LONG kConnectRefused = 7007;
constexpr LONG kNotConnected = 7008;

}  // namespace

Connection::CqoFDT_HartConnectionImpl(std::unique_ptr<CqoFDT_HartProtocolImpl> protocol)
    : m_pProtocol(std::move(protocol)) {}

Connection::~CqoFDT_HartConnectionImpl() = default;

std::span<const char16_t* const> Connection::SchemaFiles() const {
    // Static because the returned span only points at the array, which must outlive the call.
    static constexpr const char16_t* kFiles[] = {u"FDTDataTypesSchema.xml"};
    return kFiles;
}

// Frames of FDT 1.2.1 call the newer interface; it is there only for DTMs that know them.
HRESULT Connection::AnswerEvents2(void* object, REFIID, void** out, DWORD_PTR) {
    // The signature is that of a function entry in an ATL interface map, which passes the object
    // as a bare pointer.
    auto* self = static_cast<Connection*>(object);
    if (!CComQIPtr<IDtm2>(self->m_spDTM)) return E_NOINTERFACE;
    // Detach hands the reference to the caller, who has to release it.
    CComPtr<IFdtCommunicationEvents2> events(self);
    *out = events.Detach();
    return S_OK;
}

HRESULT Connection::InitConnection(BSTR protocolId, IUnknown* dtm, IUnknown* communication, BSTR schemaPath,
                                   BSTR* name) {
    if (!dtm || !communication || !name) return E_INVALIDARG;
    // The communication pointer doubles as the mark of a bound connection, so a second binding is
    // refused while it is set.
    if (m_spExternalCommunication) return E_UNEXPECTED;
    return Guarded([&]() -> HRESULT {
        HRESULT result = InitializeSchemaCache(schemaPath);
        if (FAILED(result)) return result;
        if (!m_pProtocol->SetCommClientInfo(dtm)) return E_UNEXPECTED;
        // The protocol is fixed when the connection is constructed; here the caller's id is only
        // compared with it, regardless of case.
        if (!EqualIgnoringCase(ViewOf(protocolId), ViewOf(m_pProtocol->GetProtocolId()))) return E_FAIL;
        // This id names the connection to its owner in the callbacks. It is not the communication
        // reference, which the frame assigns in its connect answer.
        result = CreateInvokeId(&m_bsConnectionID);
        if (FAILED(result)) return result;
        m_spCallback = CComQIPtr<IqoFdtConnectionObjectCallback>(dtm);
        m_spDTM = CComQIPtr<IqoFdtBaseDTM>(dtm);
        m_spPH = CComQIPtr<IqoFdtParameterHandler4>(dtm);
        m_spExternalCommunication = CComQIPtr<IFdtCommunication>(communication);
        // All four interfaces are required. The methods below rely on this, for instance when
        // m_spPH is used without a check in OnConnectResponse.
        if (!m_spCallback || !m_spDTM || !m_spPH || !m_spExternalCommunication) return E_NOINTERFACE;
        *name = m_bsConnectionID.Copy();
        return S_OK;
    });
}

HRESULT Connection::GetConnectionInformation(BSTR* name, BSTR* protocolId, VARIANT_BOOL* online) {
    // Online here means that a communication reference is held: OnConnectResponse sets it and
    // EndConnection empties it. Both strings are copies that the caller must free.
    if (!name || !protocolId || !online) return E_INVALIDARG;
    *name = m_bsConnectionID.Copy();
    *protocolId = SysAllocString(m_pProtocol->GetProtocolId());
    *online = m_bsCommRef.Length() ? VARIANT_TRUE : VARIANT_FALSE;
    return S_OK;
}

HRESULT Connection::SetExternalCommunication(IUnknown* communication) {
    // The old pointer goes first, so a failed query leaves the connection without communication,
    // just as null does. StartConnect then returns E_UNEXPECTED.
    m_spExternalCommunication.Release();
    return communication ? communication->QueryInterface(&m_spExternalCommunication.p) : S_OK;
}

// No DTM and a failed query both read as dsNOTHING, which makes GoOnline refuse.
LONG Connection::GetDtmState() {
    LONG state = dsNOTHING;
    return m_spDTM && SUCCEEDED(m_spDTM->GetDTMState(&state)) ? state : LONG{dsNOTHING};
}

void Connection::ReportError(const std::string& text, DtmEvent event) {
    // A DTM without this interface gets no report, and the caller is not told.
    if (const CComQIPtr<IqoFdtDtmEvents> events(m_spDTM); events)
        events->OnDtmEvent(CComVariant(DWORD{event}), CComVariant(std::string_view(text)));
}

// --- Connect --------------------------------------------------------------------------------------------

HRESULT Connection::GoOnline(VARIANT_BOOL* connected) {
    if (!connected) return E_INVALIDARG;
    *connected = VARIANT_FALSE;
    if (!m_spDTM) return E_ACCESSDENIED;
    // The DTM must have entered dsGOINGONLINE before it calls; in any other state nothing is sent.
    if (GetDtmState() != dsGOINGONLINE) return E_FAIL;
    return Guarded([&] {
        const auto alive = KeepAlive();
        HARTConnectRequestInfo info;
        if (m_pProtocol->PrepareConnectRequest(&info) != S_OK) return S_FALSE;
        // The request has no event because nobody waits for it. True in connected therefore means
        // only that the request is on its way; the outcome reaches the owner through
        // OnConnectResponse.
        const auto request = std::make_shared<Request>(Request{.use = Use::Connect});
        if (StartConnect(info, request) != S_OK) return S_FALSE;
        *connected = VARIANT_TRUE;
        return S_OK;
    });
}

// Does the same as GoOnline with connection data packed by the caller, but does not look at the
// state of the DTM.
HRESULT Connection::SendConnectRequest(VARIANT packed, VARIANT_BOOL* started) {
    if (!started) return E_INVALIDARG;
    *started = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const auto alive = KeepAlive();
        HARTConnectRequestInfo info;
        if (!info.FromVariant(packed)) return E_FAIL;
        const HRESULT result = StartConnect(info, std::make_shared<Request>(Request{.use = Use::Connect}));
        if (result == S_OK) *started = VARIANT_TRUE;
        return result;
    });
}

// S_FALSE when the frame refuses. That goes through the device check too, which finds the DTM not online and
// tells the user.
HRESULT Connection::StartConnect(const HARTConnectRequestInfo& info, const RequestPtr& request) {
    if (!m_spExternalCommunication) return E_UNEXPECTED;
    HARTConnectRequestInfo copy = info;
    // The packed connection data travels with the request, and OnConnectResponse hands it back to
    // the owner as context.
    copy.ToVariant(&request->context);
    // Must be set before Send, as the answer may arrive while Send is still running, and
    // OnConnectResponse reads the flag.
    m_bCheckDeviceOnConnect = true;
    if (SUCCEEDED(Send(Call::Connect, request, info.ExportRequestDocument()))) return S_OK;
    // No answer will come to use up the flag, so it is cleared here and the check is started
    // directly.
    m_bCheckDeviceOnConnect = false;
    ReportError(ToUtf8(GetToolkitMessage(m_spDTM, kConnectRefused).View()), EVENT_NOT_CONNECTED);
    const HRESULT checking = StartDeviceCheck();
    return FAILED(checking) ? checking : S_FALSE;
}

HRESULT Connection::StartDeviceCheck() {
    CComPtr<IDtmDevice> device;
    // The profile names the interface to ask for, and the result is used as an IDtmDevice, so that
    // interface must be IDtmDevice or derive from it. A failed query shows as a null pointer.
    if (m_spDTM) m_spDTM->QueryInterface(Profile().deviceInterface, reinterpret_cast<void**>(&device));
    return device ? device->StartConfigCheckThread() : E_POINTER;
}

HRESULT Connection::BlockingConnect(const HARTConnectRequestInfo& info) {
    // A second call that comes in while the first is still waiting is refused.
    if (m_bConnectInProgress) return E_ACCESSDENIED;
    const ScopedValue inProgress(m_bConnectInProgress, true);
    const auto alive = KeepAlive();
    // The event is manual-reset and stays signalled, so an answer that arrives before the wait
    // begins still ends it.
    const auto request = std::make_shared<Request>(
        Request{.use = Use::Connect, .ended = CreateEvent(nullptr, TRUE, FALSE, nullptr)});
    // The request is shared and can outlive this call. Setting the handle to null before closing
    // it means that a late answer finds no event instead of a closed one.
    const ScopeExit close([&] { CloseHandle(std::exchange(request->ended, nullptr)); });
    // S_FALSE, a refusal by the frame, must not lead to the wait either, because no answer would
    // ever end it.
    if (StartConnect(info, request) != S_OK) return E_FAIL;
    return WaitFor(request->ended, INFINITE) ? request->result : E_ABORT;
}

HRESULT Connection::OnConnectResponse(BSTR invokeId, BSTR response) {
    if (!m_spDTM) return E_ACCESSDENIED;
    return FromFrame([&]() -> HRESULT {
        // The owner and the DTM are called below and may let go of the connection, so it is held
        // until the body is done.
        const auto alive = KeepAlive();
        LogResponse(u"OnConnectResponse", invokeId, response);
        // The invoke id ties the answer to its request. Taking the request off the list means that
        // a second answer with the same id ends in E_FAIL before it changes anything.
        const RequestPtr request = TakeRequest(invokeId);
        if (!request) return E_FAIL;
        // Whatever the answer is, nobody waits for it any longer.
        const ScopeExit ended([&] { End(*request, request->result); });
        // The guard above reads the result only when it fires, so failure stands on every way out
        // unless S_OK replaces it below.
        request->result = E_FAIL;
        // An answer must not overwrite the reference of a connection that is already up.
        if (m_bsCommRef.Length() || !m_spExternalCommunication) return E_UNEXPECTED;

        bool connected = false;
        CComBSTR reference, error;
        CComPtr<IXMLDOMDocument2> document;
        if (!TryCreateXmlDocument(response, &document)) {
            error = u"Error loading ConnectResponse Xml Document";
        } else if (const auto failure = GetCommunicationError(document)) {
            error = u"Error: ";
            error += failure->m_bsDescriptor.View();
        } else {
            HARTConnectResponseInfo info;
            connected = SUCCEEDED(info.InitializeResponse(document));
            if (connected)
                reference = info.m_bsCommReference;
            else
                error = u"Error: invalid ConnectResponse Document";
        }
        // Stored before the owner is called, so that a query from within the callback already sees
        // the new state. After a failure the reference is empty and the flag is false.
        m_bsCommRef = reference;
        m_bOnline = connected;
        // The local pointer keeps the owner alive through the call, even if m_spCallback is
        // released during it.
        const CComPtr<IqoFdtConnectionObjectCallback> owner = m_spCallback;
        if (owner)
            owner->OnConnectResponse(m_bsConnectionID, connected ? VARIANT_TRUE : VARIANT_FALSE,
                                     request->context, error);
        if (connected)
            request->result = S_OK;
        else
            ReportError(ToUtf8(GetToolkitMessage(m_spDTM, kNotConnected).View()), EVENT_NOT_CONNECTED);
        // Written after a failure too, when the empty reference replaces an earlier value of the
        // parameter.
        m_spPH->SetParameterValue(CComVariant(common::Connection), CComVariant(m_bsCommRef));
        // The exchange makes the check run once for each connect request. It also runs when the
        // answer was an error.
        return std::exchange(m_bCheckDeviceOnConnect, false) ? StartDeviceCheck() : S_OK;
    });
}

HRESULT Connection::OnConnectResponse2(BSTR invokeId, BSTR parentInformation, BSTR response) {
    return FromFrame([&]() -> HRESULT {
        const auto alive = KeepAlive();
        // The result is dropped on purpose of the return value: the HRESULT here tells only
        // whether the frame's version is a known one. 1.2.0 and 1.2.1 give S_OK; 1.2.2 or a
        // missing version gives S_FALSE.
        OnConnectResponse(invokeId, response);
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(parentInformation);
        if (!document) return S_FALSE;
        // Release 0 is a valid version, so 0 could not stand for a number that was not found.
        LONG version[3] = {-1, -1, -1};
        GetXmlNodeInt(&version[0], document, u"FDT/ParentVersion/fdtvers:FDTVersion/@major");
        GetXmlNodeInt(&version[1], document, u"FDT/ParentVersion/fdtvers:FDTVersion/@minor");
        GetXmlNodeInt(&version[2], document, u"FDT/ParentVersion/fdtvers:FDTVersion/@release");
        const bool known = version[0] == 1 && version[1] == 2 && (version[2] == 0 || version[2] == 1);
        return known ? S_OK : S_FALSE;
    });
}

// --- Disconnect -----------------------------------------------------------------------------------------

HRESULT Connection::GoOffline(VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    if (!m_spDTM) return E_ACCESSDENIED;
    return Guarded([&] {
        const auto alive = KeepAlive();
        // Without a reference there is nothing to end, and the call succeeds at once.
        if (m_bsCommRef.Length()) {
            const auto request = std::make_shared<Request>(
                Request{.use = Use::Disconnect, .ended = CreateEvent(nullptr, TRUE, FALSE, nullptr)});
            const ScopeExit close([&] { CloseHandle(std::exchange(request->ended, nullptr)); });
            m_bCheckDeviceOnConnect = false;
            // When the time is up, TakeRequest settles who finishes. If it yields the request, a
            // late answer can no longer claim it and the connection is ended here. If it yields
            // nothing, OnDisconnectResponse has already taken the request and tells the owner
            // itself.
            const HRESULT sent = Send(Call::Disconnect, request, ExportDisconnectRequest(m_bsCommRef));
            // A frame that refuses or stays silent has given the device up; going online again must stay
            // possible.
            if (FAILED(sent) ||
                (!WaitFor(request->ended, kDisconnectTimeout) && TakeRequest(request->invokeId))) {
                // The owner is told that the disconnect succeeded, with an empty context and no
                // error, because no answer from the frame will do so.
                EndConnection();
                if (m_spCallback)
                    m_spCallback->OnDisconnectResponse(m_bsConnectionID, VARIANT_TRUE, CComVariant(),
                                                       nullptr);
            }
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Connection::BlockingDisconnect() {
    // Unlike GoOffline, this call waits without a limit and passes on the outcome of the answer.
    // If the frame refuses the request, the connection is left as it is and the caller gets
    // E_FAIL.
    if (m_bDisconnectInProgress) return E_ACCESSDENIED;
    const ScopedValue inProgress(m_bDisconnectInProgress, true);
    const auto alive = KeepAlive();
    const auto request = std::make_shared<Request>(
        Request{.use = Use::Disconnect, .ended = CreateEvent(nullptr, TRUE, FALSE, nullptr)});
    const ScopeExit close([&] { CloseHandle(std::exchange(request->ended, nullptr)); });
    m_bCheckDeviceOnConnect = false;
    if (FAILED(Send(Call::Disconnect, request, ExportDisconnectRequest(m_bsCommRef)))) return E_FAIL;
    return WaitFor(request->ended, INFINITE) ? request->result : E_ABORT;
}

HRESULT Connection::OnDisconnectResponse(BSTR invokeId, BSTR response) {
    if (!m_spDTM) return E_ACCESSDENIED;
    return FromFrame([&]() -> HRESULT {
        const auto alive = KeepAlive();
        LogResponse(u"OnDisconnectResponse", invokeId, response);
        const RequestPtr request = TakeRequest(invokeId);
        if (!request) return E_FAIL;
        const ScopeExit ended([&] { End(*request, request->result); });
        // As with connecting, the waiting caller gets E_FAIL unless the answer passes all the
        // tests below.
        request->result = E_FAIL;

        // Becomes true only if the document loads, reports no communication error, can be read as
        // a disconnect answer and names the reference of this connection.
        bool disconnected = false;
        CComBSTR reference, error;
        CComPtr<IXMLDOMDocument2> document;
        if (!TryCreateXmlDocument(response, &document)) {
            error = u"Error loading ConnectResponse Xml Document";
        } else if (const auto failure = GetCommunicationError(document)) {
            error = u"Error: ";
            error += failure->m_bsDescriptor.View();
        } else if (FAILED(ReadDisconnectResponse(document, &reference))) {
            error = u"Error: invalid DisconnectResponse document";
        } else if (!(reference == m_bsCommRef)) {
            error = u"Error: communicationreference does not match";
        } else {
            disconnected = true;
        }
        // Has to follow the comparison above, since it empties m_bsCommRef. The reference and the
        // queue are dropped even when the answer is an error.
        EndConnection();
        m_bOnline = !disconnected;
        if (disconnected) request->result = S_OK;
        const CComPtr<IqoFdtConnectionObjectCallback> owner = m_spCallback;
        if (owner)
            owner->OnDisconnectResponse(m_bsConnectionID, disconnected ? VARIANT_TRUE : VARIANT_FALSE,
                                        request->context, error);
        return S_OK;
    });
}

// What was asked of the device is over; queued jobs end without notice.
void Connection::EndConnection() {
    m_bsCommRef.Empty();
    m_bOnline = false;
    // Only jobs still in the queue are dropped. Requests already sent stay in
    // m_PendingTransactions until an answer, a timeout or OnAbort takes them out.
    m_TransactionQueue.clear();
    // Cleared along with the queue, so that a job cut short does not leave the mark set for the
    // next connection.
    m_jobBusy = false;
}

// In any state of the DTM: a connection that the frame no longer knows could never be ended.
HRESULT Connection::OnAbort(BSTR communicationReference) {
    if (!m_spDTM) return E_ACCESSDENIED;
    return FromFrame([&]() -> HRESULT {
        const auto alive = KeepAlive();
        // The length is tested first because an empty reference from the frame would otherwise
        // match a connection that is not up.
        const bool isOurs = m_bsCommRef.Length() && m_bsCommRef.View() == ViewOf(communicationReference);
        if (!isOurs) return E_FAIL;
        EndConnection();
        m_bAborted = true;
        // The list is emptied before anyone is called, so that calls coming back from the owner or
        // a request cannot change the list being walked, and a late answer finds no request.
        const std::vector<RequestPtr> waiting = std::exchange(m_PendingTransactions, {});
        const CComPtr<IqoFdtConnectionObjectCallback> owner = m_spCallback;
        if (owner) owner->OnConnectionReleased(m_bsConnectionID);
        for (const RequestPtr& request : waiting) {
            const bool isTransaction = request->use != Use::Connect && request->use != Use::Disconnect;
            // A transaction that someone waits for gets a null answer first, because End lets the
            // waiting caller go on. Connect and disconnect requests carry no such answer and end
            // with E_FAIL instead of E_ABORT.
            if (request->ended && isTransaction) TakeAnswer(*request, nullptr);
            End(*request, isTransaction ? E_ABORT : E_FAIL);
        }
        return S_OK;
    });
}
