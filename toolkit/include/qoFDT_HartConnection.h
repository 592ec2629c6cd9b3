#pragma once

// A HART connection: the DTM's end of one channel of the frame.
//
// It turns what the DTM wants into documents, sends them over the channel and finds the request that an
// answer belongs to by its invoke id. What a command means for the parameters knows its protocol object.
//
// All of it runs on the frame's thread. Whoever waits here serves the frame meanwhile, so other requests
// start, answers arrive in any order, and the channel may go away. Each request is a record of its own, which
// its sender holds; no wait relies on the state that it left behind.

#include <deque>
#include <list>
#include <memory>

#include "fdt/communication.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

class CqoFDT_HartConnectionImpl : public CComObjectRootEx<CComSingleThreadModel>,
                                  public virtual CqoFDTXMLHandlerImpl,
                                  public IDispatchImpl<IqoFdtCommunicationClient4>,
                                  public IDispatchImpl<IqoFdtSyncCommunicationClient>,
                                  public IDispatchImpl<IqoFDTGenericCommService>,
                                  public IDispatchImpl<IqoFDTGenericCommService2>,
                                  public IDispatchImpl<IqoFdtCommClientOnlineState>,
                                  public IDispatchImpl<IqoFDTConnectionObject>,
                                  public IDispatchImpl<IqoFDTCommClientTransferParamList>,
                                  public IDispatchImpl<IqoFDTCommClientTransferParamList2>,
                                  public IDispatchImpl<IqoFdtDirectParameterAccess>,
                                  public IDispatchImpl<IFdtCommunicationEvents>,
                                  public IDispatchImpl<IFdtCommunicationEvents2>,
                                  public IDispatchImpl<IqoFdtHartServiceInterface> {
public:
    BEGIN_COM_MAP(CqoFDT_HartConnectionImpl)
    COM_INTERFACE_ENTRY(IqoFdtCommunicationClient4)
    COM_INTERFACE_ENTRY(IqoFdtSyncCommunicationClient)
    COM_INTERFACE_ENTRY(IqoFDTGenericCommService)
    COM_INTERFACE_ENTRY(IqoFDTGenericCommService2)
    COM_INTERFACE_ENTRY(IqoFdtCommClientOnlineState)
    COM_INTERFACE_ENTRY(IqoFDTConnectionObject)
    COM_INTERFACE_ENTRY(IqoFDTCommClientTransferParamList)
    COM_INTERFACE_ENTRY(IqoFDTCommClientTransferParamList2)
    COM_INTERFACE_ENTRY(IqoFdtDirectParameterAccess)
    COM_INTERFACE_ENTRY(IFdtCommunicationEvents)
    COM_INTERFACE_ENTRY_FUNC(__uuidof(IFdtCommunicationEvents2), 0, &AnswerEvents2)
    COM_INTERFACE_ENTRY(IqoFdtHartServiceInterface)
    END_COM_MAP()

    // IqoFDTConnectionObject
    HRESULT InitConnection(BSTR protocolId, IUnknown* dtm, IUnknown* communication, BSTR schemaPath,
                           BSTR* name) override;
    HRESULT GetConnectionInformation(BSTR* name, BSTR* protocolId, VARIANT_BOOL* online) override;
    // IqoFdtCommunicationClient4, IqoFdtSyncCommunicationClient, IqoFdtDirectParameterAccess
    HRESULT SetExternalCommunication(IUnknown* communication) override;
    HRESULT SendReadRequest(VARIANT paramId, VARIANT_BOOL* started) override;
    HRESULT SendWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* started) override;
    HRESULT SendConnectRequest(VARIANT request, VARIANT_BOOL* started) override;
    HRESULT SendBlockingReadRequest(VARIANT paramId, VARIANT_BOOL* success) override;
    HRESULT SendBlockingWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* success) override;
    HRESULT DirectReadDeviceParameter(VARIANT paramId, VARIANT* value) override;
    HRESULT DirectWriteDeviceParameter(VARIANT paramId, VARIANT value) override;
    // IqoFdtCommClientOnlineState
    HRESULT GoOnline(VARIANT_BOOL* connected) override;
    HRESULT GoOffline(VARIANT_BOOL* done) override;
    // IqoFDTCommClientTransferParamList, IqoFDTCommClientTransferParamList2
    HRESULT ReadParameterListFromDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) override;
    HRESULT WriteParameterListToDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) override;
    HRESULT ReadParameterListFromDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                        VARIANT_BOOL* success) override;
    HRESULT WriteParameterListToDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                       VARIANT_BOOL* success) override;
    HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* cancelled) override;
    // IqoFDTGenericCommService, IqoFDTGenericCommService2
    HRESULT ServiceRequest(BSTR protocolId, VARIANT service, VARIANT data, VARIANT* result,
                           VARIANT_BOOL* success) override;
    HRESULT StartServiceRequest(BSTR protocolId, VARIANT sinkId, BSTR job, VARIANT service, VARIANT data,
                                VARIANT_BOOL* started) override;
    HRESULT AdviseEventSink(IUnknown* sink, VARIANT* sinkId, VARIANT_BOOL* success) override;
    HRESULT UnadviseEventSink(VARIANT sinkId, VARIANT_BOOL* success) override;
    HRESULT QueueParameterListTransactions(VARIANT sinkId, BSTR job, VARIANT listId,
                                           VARIANT_BOOL* started) override;
    // IFdtCommunicationEvents, IFdtCommunicationEvents2
    HRESULT OnAbort(BSTR communicationReference) override;
    HRESULT OnConnectResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentInformation, BSTR response) override;
    // IqoFdtHartServiceInterface
    HRESULT Connect(BYTE shortAddress, BSTR* error) override;
    HRESULT ConnectLong(BYTE manufacturerId, BYTE deviceTypeId, BYTE address1, BYTE address2, BYTE address3,
                        BSTR* error) override;
    HRESULT Disconnect(BSTR* error) override;
    HRESULT Abort(BSTR* error) override;
    HRESULT Transaction(BYTE command, BSTR requestData, BYTE* deviceStatus, BYTE* responseCode,
                        BSTR* responseData, BSTR* error) override;

protected:
    explicit CqoFDT_HartConnectionImpl(std::unique_ptr<CqoFDT_HartProtocolImpl> protocol);
    ~CqoFDT_HartConnectionImpl();

    virtual const DtmProfile& Profile() const = 0;

    void ReportXmlProblem(const std::string& text) override { ReportError(text); }
    std::span<const char16_t* const> SchemaFiles() const override;

private:
    // What is done with an answer.
    enum class Use {
        Distribute,  // into the parameters
        Extract,     // one value for the sender
        Keep,        // the sender reads it itself
        Job,         // into the parameters, then the next request of the job
        Connect,
        Disconnect,
    };
    // A list that is read in the background, one request after the other.
    struct Job {
        CComVariant sinkId;
        CComBSTR text;
        std::vector<HARTTransactRequestInfo> requests;
        size_t next = 0;
    };
    using JobPtr = std::shared_ptr<Job>;

    struct Request {
        Use use;
        HARTTransactRequestInfo transaction;
        CComVariant context;  // of a connect request, for the owner
        JobPtr job;
        CComBSTR invokeId;

        // The end, for a sender who waits
        HANDLE ended = nullptr;
        HRESULT result = E_ABORT;
        CommandOutcome outcome;
        CComVariant value;
        std::vector<DWORD> received;
        HARTTransactResponseInfo response;
    };
    using RequestPtr = std::shared_ptr<Request>;

    static HRESULT AnswerEvents2(void* object, REFIID iid, void** out, DWORD_PTR data);
    CComPtr<IUnknown> KeepAlive() { return static_cast<IqoFDTConnectionObject*>(this); }
    LONG GetDtmState();
    void ReportError(const std::string& text, DtmEvent event = EVENT_ERROR);
    void SendProgress(BSTR text, SHORT percent, bool show);

    // The channel
    enum class Call { Connect, Disconnect, Transaction };
    HRESULT Send(Call call, const RequestPtr& request, BSTR document);
    HRESULT SendTransaction(const RequestPtr& request);
    HRESULT Exchange(const RequestPtr& request);  // sends and waits
    void LogResponse(const char16_t* name, BSTR invokeId, BSTR response) const;
    RequestPtr TakeRequest(BSTR invokeId);
    void TakeAnswer(Request& request, const HARTTransactResponseInfo* response);
    static void End(Request& request, HRESULT result);

    HRESULT StartConnect(const HARTConnectRequestInfo& info, const RequestPtr& request);
    HRESULT BlockingConnect(const HARTConnectRequestInfo& info);
    HRESULT BlockingDisconnect();
    void EndConnection();
    HRESULT StartDeviceCheck();

    // Parameters
    HRESULT ReadNeighbours(const VARIANT& paramId, const VARIANT& value, Use use);
    HRESULT MakeRequest(const VARIANT& paramId, const VARIANT* value, Use use, RequestPtr* request);
    HRESULT Exchange(const VARIANT& paramId, const VARIANT* value, Use use, RequestPtr* request);
    HRESULT SendParameter(const VARIANT& paramId, const VARIANT* value, VARIANT_BOOL* started);
    HRESULT ExchangeParameter(const VARIANT& paramId, const VARIANT* value, VARIANT_BOOL* success);
    HRESULT GetListMembers(const VARIANT& listId, CComVariant* members);
    bool IsPeriodicUpdateParList(const VARIANT& listId);
    HRESULT TransferList(bool read, const VARIANT& listId, BSTR invokeId, LONG mode, VARIANT_BOOL* success);
    HRESULT PerformTransactions(const std::vector<HARTTransactRequestInfo>& requests, const bool& cancelled,
                                bool goOnAfterFailure, bool showProgress, std::vector<DWORD>* received);
    bool CopyToDataset(const std::vector<DWORD>& ids);

    void SendNextOfJob();
    CComPtr<IUnknown> FindSink(const VARIANT& sinkId);

    HRESULT Subscribe(const VARIANT& item, VARIANT_BOOL* success);
    HRESULT Unsubscribe(const VARIANT& item, VARIANT_BOOL* success);

    const std::unique_ptr<CqoFDT_HartProtocolImpl> m_pProtocol;
    CComPtr<IqoFdtBaseDTM> m_spDTM;
    CComPtr<IqoFdtParameterHandler4> m_spPH;
    CComPtr<IqoFdtConnectionObjectCallback> m_spCallback;
    CComPtr<IFdtCommunication> m_spExternalCommunication;
    CComBSTR m_bsConnectionID;
    CComBSTR m_bsCommRef;  // the channel's name for the connection to the device; empty: not connected
    bool m_bOnline = false;
    bool m_bAborted = false;  // the frame ended it; this object is not used again
    bool m_bConnectInProgress = false;
    bool m_bDisconnectInProgress = false;
    bool m_bCheckDeviceOnConnect = false;

    std::vector<RequestPtr> m_PendingTransactions;  // sent and not answered
    size_t m_writesSent = 0;
    const Request* m_lastJudged = nullptr;  // whose response code the parameters show; not to be followed
    struct Transfer {
        CComBSTR invokeId;
        bool cancelled = false;
    };
    std::list<Transfer> m_CancelList;  // running ones that can be cancelled

    struct Sink {
        CComVariant id;
        CComPtr<IUnknown> object;
    };
    std::vector<Sink> m_EventSinks;
    std::deque<JobPtr> m_TransactionQueue;  // the first one is in progress
    bool m_jobBusy = false;                 // and has a request out
    struct Subscription {
        CComVariant item;
        CComBSTR id;
    };
    std::vector<Subscription> m_Subscribers;
};
