/*
 * Plays the communication side of a HART line towards a DTM. A request is checked and given a true
 * result, then WhenDone runs the work that calls back, either inside the request or after a delay.
 * An exchange goes from TransactionRequest through Answer, which asks the device and builds the
 * document, to Respond, which delivers it. m_connecting holds connect requests not yet answered,
 * m_connections the live connections; the callback is looked up there at delivery, so answers for
 * a connection that has ended by then are dropped. Callbacks can call the channel again or release
 * it, hence the order of state changes and the CComPtr copies.
 */
#include "frame/channel/Channel.h"

#include "frame/Documents.h"
#include "frame/Hex.h"
#include "frame/Incoming.h"
#include "frame/Later.h"

namespace {

constexpr DWORD kLongestHold = 1000;  // milliseconds that an answer waits for the next one

std::string CommunicationError(const char* error) {
    return std::string("<fdt:CommunicationError communicationError=\"") + error + "\" tag=\"\"/>";
}

std::string StatusElement(const HartAnswer& answer) {
    return "<Status deviceStatus=\"" + std::to_string(answer.deviceStatus) + "\"><CommandResponse value=\"" +
           std::to_string(answer.responseCode) + "\"/></Status>";
}

}  // namespace

CComPtr<Channel> Channel::Create(std::string name, std::shared_ptr<Transcript> transcript,
                                 FindDevice device) {
    // CreateInstance gives an object with a reference count of zero; the CComPtr that is returned
    // takes the first reference.
    CComObject<Channel>* channel = nullptr;
    if (FAILED(CComObject<Channel>::CreateInstance(&channel))) return nullptr;
    channel->m_name = std::move(name);
    channel->m_transcript = std::move(transcript);
    channel->m_device = std::move(device);
    return channel;
}

// --- Faults -----------------------------------------------------------------------------------------------

void Channel::SetFault(LineFault fault, unsigned exchange) {
    // Stored as an absolute number: after 7 exchanges, 1 becomes 8. Since exchanges are numbered
    // from 1, 0 is free to mean all.
    m_faults[fault] = exchange ? m_exchanges + exchange : 0;
}

// Leaves an interruption in force until Resume, and the count of exchanges as it is.
void Channel::ClearFaults() {
    m_faults.clear();
    connect = disconnect = LineAnswer::Accept;
    timePerExchange = 0;
    answersLater = false;
}

bool Channel::Strikes(LineFault fault, unsigned exchange) const {
    const auto found = m_faults.find(fault);
    return found != m_faults.end() && (found->second == 0 || found->second == exchange);
}

// --- Connections ------------------------------------------------------------------------------------------

CComPtr<IFdtCommunicationEvents> Channel::CallbackOf(const std::string& reference) const {
    const auto found = m_connections.find(reference);
    return found == m_connections.end() ? nullptr : found->second.callback;
}

std::shared_ptr<Transmitter> Channel::DeviceOf(const std::string& reference) {
    const auto device = m_device();
    const auto connection = m_connections.find(reference);
    if (!device || connection == m_connections.end()) return nullptr;
    Connection& asked = connection->second;
    // The polling address matters until the device has been found once. From then on the same
    // object is accepted even if its address changes, while another object in its place has to
    // match again.
    if (asked.found.lock() != device && device->PollingAddress() != asked.address) return nullptr;
    asked.found = device;
    return device;
}

void Channel::Lose(const std::string& reference) {
    // Taken out before the callback, so that a DTM calling from OnAbort finds the connection gone.
    const auto connection = m_connections.extract(reference);
    m_awaited.clear();  // before the DTM hears of it, and asks for something new
    if (connection)
        CallDtm(*m_transcript, m_name, connection.mapped().callback,
                DTM_METHOD(IFdtCommunicationEvents, OnAbort), CComBSTR(reference));
}

void Channel::AbortAll() {
    // A DTM may release its last reference during a callback; this one keeps the object until the
    // loop is over.
    const CComPtr<Channel> alive(this);
    while (!m_connections.empty()) Lose(m_connections.begin()->first);
    RefuseConnections();
    m_awaited.clear();
}

void Channel::RefuseConnections() {
    const CComPtr<Channel> alive(this);
    while (!m_connecting.empty()) Connect(m_connecting.begin()->first, false);
}

void Channel::Interrupt() {
    // Set first: a DTM that asks for a new connection from OnAbort is then refused, and the loop
    // in AbortAll does not meet a new one.
    m_interrupted = true;
    AbortAll();
}

void Channel::Close() {
    // Requests still waiting are dropped without an answer, where AbortAll alone would refuse them
    // with a callback.
    m_connecting.clear();
    AbortAll();
    connect = LineAnswer::Refuse;
    m_device = [] { return nullptr; };
}

HRESULT Channel::Abort(BSTR abort) {
    return Receive(
        *m_transcript, m_name, "IFdtCommunication.Abort", kNoOut,
        [&] {
            const auto document = ParseDocument(abort, "the abort document");
            // No callback here, as the DTM itself ends the connection. A late answer finds no
            // callback and is dropped.
            m_connections.erase(SelectText(document, u"FDT/Abort/@communicationReference"));
            return S_OK;
        },
        abort);
}

HRESULT Channel::ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId,
                                BSTR request, VARIANT_BOOL* result) {
    return Receive(
        *m_transcript, m_name, "IFdtCommunication.ConnectRequest", result,
        [&] {
            if (!callback) return E_POINTER;
            // A refusal is S_OK with the result left alone, not an error code.
            if (m_interrupted || connect == LineAnswer::Refuse ||
                !EqualIgnoringCase(ToUtf8(ViewOf(protocolId)), kHartProtocol))
                return S_OK;
            *result = VARIANT_TRUE;
            m_awaited = "a connection";
            const std::string id = ToUtf8(ViewOf(invokeId));
            const std::string address = SelectText(ParseDocument(request, "the connect request"),
                                                   u"FDT/ConnectRequest/ShortAddress/@shortAddress");
            m_connecting[id] = {callback, static_cast<BYTE>(std::atoi(address.c_str())), {}};
            // The request stays in m_connecting, so RefuseConnections can still answer it.
            if (connect == LineAnswer::Silence) return S_OK;
            WhenDone([alive = CComPtr<Channel>(this), id] {
                // connect is read when the work runs, so a change during the delay counts. Accept
                // succeeds; anything else, such as Error, gives noConnection.
                alive->Connect(id, alive->connect == LineAnswer::Accept);
            });
            return S_OK;
        },
        invokeId, protocolId, request);
}

void Channel::Connect(const std::string& invokeId, bool accepted) {
    // When RefuseConnections came first, the delayed call finds nothing here and returns, so the
    // DTM gets one answer.
    const auto connecting = m_connecting.extract(invokeId);
    if (!connecting) return;
    const CComPtr<IFdtCommunicationEvents> callback = connecting.mapped().callback;
    m_awaited.clear();
    CComBSTR response = HartDocument(CommunicationError("noConnection"));
    if (accepted) {
        const std::string reference = std::to_string(++m_references);
        // Entered before the callback, because the DTM may send its first request from inside it.
        m_connections[reference] = connecting.mapped();
        response = HartDocument(
            "<ConnectResponse fdt:tag=\"\" preambleCount=\"5\" primaryMaster=\"1\" "
            "communicationReference=\"" +
            reference + "\"><ShortAddress shortAddress=\"" + std::to_string(connecting.mapped().address) +
            "\"/></ConnectResponse>");
    }
    if (newerFrame && CComQIPtr<IFdtCommunicationEvents2>(callback))
        CallDtm(*m_transcript, m_name, callback, DTM_METHOD(IFdtCommunicationEvents2, OnConnectResponse2),
                CComBSTR(invokeId), ParentVersionDocument(), response);
    else
        CallDtm(*m_transcript, m_name, callback, DTM_METHOD(IFdtCommunicationEvents, OnConnectResponse),
                CComBSTR(invokeId), response);
}

HRESULT Channel::DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) {
    return Receive(
        *m_transcript, m_name, "IFdtCommunication.DisconnectRequest", result,
        [&] {
            const std::string reference = SelectText(ParseDocument(request, "the disconnect request"),
                                                     u"FDT/DisconnectRequest/@communicationReference");
            if (disconnect == LineAnswer::Refuse || !CallbackOf(reference)) return S_OK;
            *result = VARIANT_TRUE;
            m_awaited = "the end of its connection";
            if (disconnect == LineAnswer::Silence) return S_OK;
            // The invoke id is copied, since the work may run after the caller has freed its
            // string.
            WhenDone([alive = CComPtr<Channel>(this), reference, id = CComBSTR(ViewOf(invokeId))] {
                alive->Disconnect(reference, id);
            });
            return S_OK;
        },
        invokeId, request);
}

void Channel::Disconnect(const std::string& reference, const CComBSTR& invokeId) {
    // Fetched before the connection is erased, as the answer still needs it. Unless disconnect is
    // Accept, the connection stays and the DTM gets an error.
    const CComPtr<IFdtCommunicationEvents> callback = CallbackOf(reference);
    m_awaited.clear();
    const bool ends = disconnect == LineAnswer::Accept;
    if (ends) m_connections.erase(reference);
    if (callback)
        CallDtm(*m_transcript, m_name, callback, DTM_METHOD(IFdtCommunicationEvents, OnDisconnectResponse),
                invokeId,
                HartDocument(ends ? "<DisconnectResponse communicationReference=\"" + reference + "\"/>"
                                  : CommunicationError("noConnection")));
}

HRESULT Channel::GetSupportedProtocols(BSTR* protocols) {
    return Receive(*m_transcript, m_name, "IFdtCommunication.GetSupportedProtocols", protocols, [&] {
        *protocols = ProtocolsDocument(kHartProtocol).Detach();
        return S_OK;
    });
}

// --- Exchanges --------------------------------------------------------------------------------------------

HRESULT Channel::TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) {
    return Receive(
        *m_transcript, m_name, "IFdtCommunication.TransactionRequest", result,
        [&] {
            const auto document = ParseDocument(request, "the request");
            const auto text = [&](const char16_t* query) { return SelectText(document, query); };
            const Exchange exchange{
                .invokeId = CComBSTR(ViewOf(invokeId)),
                .reference = text(u"FDT/DataExchangeRequest/@communicationReference"),
                .command = ByteFromText(text(u"FDT/DataExchangeRequest/@commandNumber")),
                .request = BytesFromHex(text(u"FDT/DataExchangeRequest/fdt:CommunicationData/@byteArray")),
                .number = ++m_exchanges,
            };
            // The number is already used up here, so refused requests count too when SetFault
            // names an exchange.
            if (Strikes(LineFault::Refuse, exchange.number) || !CallbackOf(exchange.reference)) return S_OK;
            *result = VARIANT_TRUE;
            m_awaited = "an answer to command " + std::to_string(exchange.command);
            WhenDone([alive = CComPtr<Channel>(this), exchange] { alive->Answer(exchange); });
            return S_OK;
        },
        invokeId, request);
}

void Channel::WhenDone(std::function<void()> work) {
    if (timePerExchange == 0 && !answersLater) return work();
    // The line carries one exchange at a time.
    const auto now = PlatformClock::now();
    // An idle line starts from now, a busy one after its last work: with 100 ms each, two requests
    // at the same moment end after 100 and 200 ms. Connecting and disconnecting queue here as
    // well.
    m_busyUntil = std::max(m_busyUntil, now) + std::chrono::milliseconds(timePerExchange);
    RunLater(static_cast<DWORD>(std::chrono::ceil<std::chrono::milliseconds>(m_busyUntil - now).count()),
             std::move(work));
}

void Channel::Answer(const Exchange& exchange) {
    // The device executes the command before any of the faults below is applied, so a write can
    // take effect even when its answer is dropped or garbled.
    const auto device = DeviceOf(exchange.reference);
    const HartAnswer answer =
        device ? device->Execute(exchange.command, exchange.request) : HartAnswer{false};
    const std::string data = HexFromBytes(answer.data);
    m_transcript->Add(
        '*', m_name + " HART " + std::to_string(exchange.command) + " " + HexFromBytes(exchange.request),
        answer.answered ? "code " + std::to_string(answer.responseCode) + " status " +
                              HexFromBytes({&answer.deviceStatus, 1}) + " " + data
                        : "silence");
    if (Strikes(LineFault::Abort, exchange.number)) return Lose(exchange.reference);
    // This leaves m_awaited set, since the DTM goes on waiting.
    if (Strikes(LineFault::Drop, exchange.number)) return;

    CComBSTR response = HartDocument(CommunicationError("timeout"));
    if (answer.answered) {
        const bool wrong = Strikes(LineFault::WrongReference, exchange.number);
        response = HartDocument("<DataExchangeResponse commandNumber=\"" + std::to_string(exchange.command) +
                                "\" communicationReference=\"" + (wrong ? "other" : exchange.reference) +
                                "\" burstFrame=\"0\">" +
                                (data.empty() ? "" : "<fdt:CommunicationData byteArray=\"" + data + "\"/>") +
                                StatusElement(answer) + "</DataExchangeResponse>");
    }
    // Replaces a timeout document as well as an answer.
    if (Strikes(LineFault::Garble, exchange.number)) response = CComBSTR(u"<FDT");

    const auto respond = [this, alive = CComPtr<Channel>(this), exchange, response] {
        Respond(exchange, response);
    };
    if (answer.time.count() > 0) return RunLater(static_cast<DWORD>(answer.time.count()), respond);
    respond();
}

void Channel::Respond(const Exchange& exchange, const CComBSTR& response) {
    const auto send = [this, alive = CComPtr<Channel>(this), exchange, response] {
        // Looked up when sending, not when the answer was made. The pointer then holds the
        // callback, so a second sending goes out even if the first one ends the connection.
        const CComPtr<IFdtCommunicationEvents> callback = CallbackOf(exchange.reference);
        const int times = Strikes(LineFault::Twice, exchange.number) ? 2 : 1;
        m_awaited.clear();
        for (int i = 0; callback && i < times; ++i)
            CallDtm(*m_transcript, m_name, callback,
                    DTM_METHOD(IFdtCommunicationEvents, OnTransactionResponse), exchange.invokeId, response);
    };
    // Example with the fault on all exchanges: answer 1 is held, answer 2 finds the place taken,
    // goes out and is followed by 1; then 3 is held for 4.
    if (Strikes(LineFault::Reverse, exchange.number) && !m_heldBack) {
        m_heldBack = send;
        // When no other exchange follows, its time comes all the same.
        return RunLater(kLongestHold, [this, alive = CComPtr<Channel>(this)] {
            if (const auto held = std::exchange(m_heldBack, nullptr)) held();
        });
    }
    send();
    // Emptied before the call, so that an answer sent from within it does not release the same one
    // again.
    if (const auto held = std::exchange(m_heldBack, nullptr)) held();
}
