#pragma once

// The frame's end of a HART line: DTMs connect here and exchange commands with the transmitter behind it.
// The line can be made to behave badly.

#include <map>

#include "fdt/communication.h"
#include "frame/Call.h"
#include "frame/transmitters/Transmitter.h"

// The one protocol that the line speaks.
inline constexpr char kHartProtocol[] = "036D1498-387B-11D4-86E1-00E0987270B9";

// What may happen to an exchange.
enum class LineFault {
    Refuse,          // the request is refused at once
    Drop,            // the answer never comes
    Twice,           // it comes twice
    Reverse,         // it comes after that of the next exchange
    WrongReference,  // it names another connection
    Garble,          // it is no well formed document
    Abort,           // the line is lost in place of an answer
};

// What happens to a request to connect or to disconnect.
enum class LineAnswer { Accept, Refuse, Error, Silence };

class Channel : public CComObjectRootEx<CComSingleThreadModel>, public IDispatchImpl<IFdtCommunication> {
public:
    // `name` stands in the transcript. The device behind the channel is asked for anew for each exchange;
    // null: nobody answers.
    using FindDevice = std::function<std::shared_ptr<Transmitter>()>;
    static CComPtr<Channel> Create(std::string name, std::shared_ptr<Transcript> transcript,
                                   FindDevice device);

    bool newerFrame = true;     // connect responses are those of FDT 1.2.1
    DWORD timePerExchange = 0;  // milliseconds; without it answers come inside the request
    bool answersLater = false;  // answers come after the request has returned, also without time
    LineAnswer connect = LineAnswer::Accept;
    LineAnswer disconnect = LineAnswer::Accept;

    // Strikes the `exchange`-th exchange from now on; 0: all of them.
    void SetFault(LineFault fault, unsigned exchange = 0);
    void ClearFault(LineFault fault) { m_faults.erase(fault); }
    void ClearFaults();

    // What the DTM waits for; empty: for nothing.
    const std::string& Awaited() const { return m_awaited; }

    // The line is lost: every connection hears of it, and who waits for one gets none.
    void AbortAll();
    void RefuseConnections();
    // Loses the line until Resume, however often the DTM tries again.
    void Interrupt();
    void Resume() { m_interrupted = false; }
    // For good: a DTM that still calls reaches nobody.
    void Close();

    BEGIN_COM_MAP(Channel)
    COM_INTERFACE_ENTRY(IFdtCommunication)
    COM_INTERFACE_ENTRY(IDispatch)
    END_COM_MAP()

    HRESULT Abort(BSTR abort) override;
    HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId, BSTR request,
                           VARIANT_BOOL* result) override;
    HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override;
    HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) override;
    HRESULT GetSupportedProtocols(BSTR* protocols) override;

private:
    struct Exchange {
        CComBSTR invokeId;
        std::string reference;
        BYTE command;
        std::vector<BYTE> request;
        unsigned number;
    };
    bool Strikes(LineFault fault, unsigned exchange) const;
    // Runs `work` inside the request, or when the line's time for one exchange is over.
    void WhenDone(std::function<void()> work);
    void Connect(const std::string& invokeId, bool accepted);
    void Disconnect(const std::string& reference, const CComBSTR& invokeId);
    void Answer(const Exchange& exchange);
    void Respond(const Exchange& exchange, const CComBSTR& response);
    CComPtr<IFdtCommunicationEvents> CallbackOf(const std::string& reference) const;
    // The device that hears what this connection sends; null: none.
    std::shared_ptr<Transmitter> DeviceOf(const std::string& reference);
    void Lose(const std::string& reference);

    std::string m_name;
    std::shared_ptr<Transcript> m_transcript;
    FindDevice m_device;
    struct Connection {
        CComPtr<IFdtCommunicationEvents> callback;
        BYTE address = 0;                  // polling address that was asked for
        std::weak_ptr<Transmitter> found;  // there, and known by its long address since
    };
    std::map<std::string, Connection> m_connecting;   // by invoke id
    std::map<std::string, Connection> m_connections;  // by communication reference
    std::map<LineFault, unsigned> m_faults;           // number of the exchange, 0: all
    std::function<void()> m_heldBack;                 // an answer that waits for the next
    std::string m_awaited;
    bool m_interrupted = false;
    unsigned m_exchanges = 0;
    unsigned m_references = 0;
    PlatformClock::time_point m_busyUntil{};
};
