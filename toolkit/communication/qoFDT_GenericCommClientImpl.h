#pragma once

// The part of the DTM object through which everything in it reaches the device.
//
// It does no protocol work. It keeps connections, objects that each speak one protocol over the frame's
// channel, and passes every request on to the one that serves the parameter, list or protocol that it is
// about. The connections tell it when they are connected and gone, and from that the DTM's online state
// follows. A connection may go during any call to one.

#include <vector>

#include "fdt/communication.h"
#include "toolkit/dtm/DtmSession.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/thread/DtmThreadEvents.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

enum DeviceVerificationStatus : DWORD {
    VERIFICATION_UNKNOWN = 0,
    VERIFICATION_FAILED = 1,
    VERIFICATION_PASSED = 2,
    VERIFICATION_RUNNING = 3,
};

class CqoFDT_GenericCommClientImpl : public virtual DtmSession,
                                     public virtual DtmThreadClient,
                                     public virtual CqoFDTXMLHandlerImpl,
                                     public IDispatchImpl<IqoFdtCommunicationClient4>,
                                     public IDispatchImpl<IqoFdtSyncCommunicationClient>,
                                     public IDispatchImpl<IqoFdtCommClientOnlineState>,
                                     public IDispatchImpl<IqoFdtCommClientParameterProtocol>,
                                     public IDispatchImpl<IqoFdtCommClientInfo>,
                                     public IDispatchImpl<IqoFDTGenericCommService>,
                                     public IDispatchImpl<IqoFDTGenericCommService2>,
                                     public IDispatchImpl<IqoFDTCommClientTransferParamList>,
                                     public IDispatchImpl<IqoFDTCommClientTransferParamList2>,
                                     public IDispatchImpl<IqoFdtConnectionManagement>,
                                     public IDispatchImpl<IqoFdtConnectionObjectCallback>,
                                     public IDispatchImpl<IqoFdtDirectParameterAccess>,
                                     public IDispatchImpl<IFdtCommunicationEvents>,
                                     public IDispatchImpl<IFdtCommunicationEvents2>,
                                     public IDispatchImpl<IqoFdtSubscriptions>,
                                     public IDispatchImpl<IqoFdtDeviceVerification> {
public:
    BEGIN_COM_MAP(CqoFDT_GenericCommClientImpl)
    COM_INTERFACE_ENTRY(IqoFdtCommunicationClient4)
    COM_INTERFACE_ENTRY(IqoFdtSyncCommunicationClient)
    COM_INTERFACE_ENTRY(IqoFdtCommClientOnlineState)
    COM_INTERFACE_ENTRY(IqoFdtCommClientParameterProtocol)
    COM_INTERFACE_ENTRY(IqoFdtCommClientInfo)
    COM_INTERFACE_ENTRY(IqoFDTGenericCommService)
    COM_INTERFACE_ENTRY(IqoFDTGenericCommService2)
    COM_INTERFACE_ENTRY(IqoFDTCommClientTransferParamList)
    COM_INTERFACE_ENTRY(IqoFDTCommClientTransferParamList2)
    COM_INTERFACE_ENTRY(IqoFdtConnectionManagement)
    COM_INTERFACE_ENTRY(IqoFdtConnectionObjectCallback)
    COM_INTERFACE_ENTRY(IqoFdtDirectParameterAccess)
    COM_INTERFACE_ENTRY(IFdtCommunicationEvents)
    COM_INTERFACE_ENTRY(IFdtCommunicationEvents2)
    COM_INTERFACE_ENTRY(IqoFdtSubscriptions)
    COM_INTERFACE_ENTRY(IqoFdtDeviceVerification)
    END_COM_MAP()

    // IqoFdtCommunicationClient4
    HRESULT SetExternalCommunication(IUnknown* communication) override;
    HRESULT SendReadRequest(VARIANT paramId, VARIANT_BOOL* started) override;
    HRESULT SendWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* started) override;
    HRESULT SendConnectRequest(VARIANT, VARIANT_BOOL*) override { return E_NOTIMPL; }
    // IqoFdtSyncCommunicationClient
    HRESULT SendBlockingReadRequest(VARIANT paramId, VARIANT_BOOL* success) override;
    HRESULT SendBlockingWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* success) override;
    // IqoFdtDirectParameterAccess
    HRESULT DirectReadDeviceParameter(VARIANT paramId, VARIANT* value) override;
    HRESULT DirectWriteDeviceParameter(VARIANT paramId, VARIANT value) override;
    // IqoFdtCommClientOnlineState
    HRESULT GoOnline(VARIANT_BOOL* connected) override;
    HRESULT GoOffline(VARIANT_BOOL* done) override;
    // IqoFdtCommClientParameterProtocol
    HRESULT GetBusInformation(BSTR* element, VARIANT_BOOL* found) override;
    HRESULT SetBusInformation(IUnknown* document, VARIANT_BOOL* accepted) override;
    HRESULT GetParameterAddressInformation(VARIANT paramId, BSTR* text) override;
    // IqoFdtCommClientInfo
    HRESULT GetCommClientInfo(VARIANT key, VARIANT argument, VARIANT* result) override;
    HRESULT SetCommClientInfo(VARIANT key, VARIANT argument, VARIANT value) override;
    // IqoFDTGenericCommService, IqoFDTGenericCommService2
    HRESULT ServiceRequest(BSTR protocolId, VARIANT service, VARIANT data, VARIANT* result,
                           VARIANT_BOOL* success) override;
    HRESULT StartServiceRequest(BSTR protocolId, VARIANT sinkId, BSTR job, VARIANT service, VARIANT data,
                                VARIANT_BOOL* started) override;
    HRESULT AdviseEventSink(IUnknown* sink, VARIANT* sinkId, VARIANT_BOOL* success) override;
    HRESULT UnadviseEventSink(VARIANT sinkId, VARIANT_BOOL* success) override;
    HRESULT QueueParameterListTransactions(VARIANT sinkId, BSTR job, VARIANT listId,
                                           VARIANT_BOOL* started) override;
    // IqoFDTCommClientTransferParamList, IqoFDTCommClientTransferParamList2
    HRESULT ReadParameterListFromDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) override;
    HRESULT WriteParameterListToDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) override;
    HRESULT ReadParameterListFromDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                        VARIANT_BOOL* success) override;
    HRESULT WriteParameterListToDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                       VARIANT_BOOL* success) override;
    HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* cancelled) override;
    // IqoFdtConnectionManagement
    HRESULT GetConnectionCount(LONG* count) override;
    HRESULT GetConnectionByIndex(LONG index, IUnknown** connection) override;
    HRESULT GetConnectionByName(BSTR name, IUnknown** connection) override;
    HRESULT GetConnectionNames(BSTR protocolId, VARIANT* names) override;
    HRESULT GetConnectedConnectionNames(VARIANT* names) override;
    HRESULT CreateConnection(BSTR protocolId, BSTR* name) override;
    HRESULT ReleaseConnection(BSTR name) override;
    // IqoFdtConnectionObjectCallback
    HRESULT OnConnectionReleased(BSTR name) override;
    HRESULT OnConnectResponse(BSTR name, VARIANT_BOOL connected, VARIANT context, BSTR error) override;
    HRESULT OnDisconnectResponse(BSTR name, VARIANT_BOOL disconnected, VARIANT context, BSTR error) override;
    // IqoFdtSubscriptions
    HRESULT Subscribe(BSTR protocolId, VARIANT item) override;
    HRESULT Unsubscribe(BSTR protocolId, VARIANT item) override;
    // IFdtCommunicationEvents, IFdtCommunicationEvents2: the connections get the frame's answers themselves.
    HRESULT OnAbort(BSTR) override { return S_OK; }
    HRESULT OnConnectResponse(BSTR, BSTR) override { return S_OK; }
    HRESULT OnDisconnectResponse(BSTR, BSTR) override { return S_OK; }
    HRESULT OnTransactionResponse(BSTR, BSTR) override { return S_OK; }
    HRESULT OnConnectResponse2(BSTR, BSTR, BSTR) override { return S_OK; }
    // IqoFdtDeviceVerification
    HRESULT VerifyDevice(VARIANT_BOOL* passed) override;
    HRESULT GetDeviceVerificationStatus(VARIANT* status, VARIANT_BOOL* success) override;
    HRESULT SetDeviceVerificationStatus(VARIANT status, VARIANT_BOOL* success) override;

    // No connect request counts any longer: what the frame still connects is disconnected at once.
    void GiveUpConnecting();
    // After the parameters' addresses have changed.
    HRESULT UpdateParameterAddressLists();
    // What the last attempt to connect failed with; null when it succeeded.
    const CComBSTR& LastConnectError() const { return m_connectError; }

protected:
    CqoFDT_GenericCommClientImpl();
    ~CqoFDT_GenericCommClientImpl();

    // What the DTM object knows of HART.
    virtual CqoFDT_HartProtocolImpl& HartProtocol() = 0;
    // The parameter handler's.
    virtual HRESULT RunParamAction(DWORD id, DWORD kind) = 0;

    // For the device class.
    virtual void OnConnected() {}
    virtual void OnDisconnected() {}
    virtual void OnConnectionRemoved() {}
    // The connection that serves something. A null protocol id means the first one.
    HRESULT GetConnection(BSTR protocolId, IUnknown** connection);

private:
    enum class Link { Down, Connecting, Up, GivenUp };
    struct SConnectionEntry {
        CComPtr<IUnknown> object;
        CComBSTR protocolId;
        CComBSTR name;  // its own id
        Link link = Link::Down;
        bool leaving = false;  // goes offline for good; else it can connect again after a disconnect

        bool IsUp() const { return link == Link::Up; }
    };

    HRESULT ReadFrameProtocols(std::vector<CComBSTR>* protocolIds);
    HRESULT ConnectOverFrameProtocols(VARIANT_BOOL* connected);
    HRESULT CreateConnectionObject(SConnectionEntry* created);
    SConnectionEntry* FindConnection(BSTR name);
    HRESULT SetConnectionState(BSTR name, bool connected);
    HRESULT RemoveConnection(BSTR name);
    HRESULT TakeOffline(const CComBSTR& name, VARIANT_BOOL* done);
    static void EndUse(const SConnectionEntry& connection);
    CComVariant NamesOf(bool (*wanted)(const SConnectionEntry&, BSTR), BSTR argument) const;

    HRESULT GetParameterConnection(const VARIANT& paramId, IUnknown** connection);
    HRESULT GetParamListConnection(const VARIANT& listId, IUnknown** connection);
    HRESULT GetListMembers(const VARIANT& listId, CComVariant* members);

    using ListTransfer = HRESULT (IqoFDTCommClientTransferParamList2::*)(VARIANT, BSTR, LONG, VARIANT_BOOL*);
    HRESULT TransferList(ListTransfer transfer, const VARIANT& listId, BSTR invokeId, LONG mode,
                         VARIANT_BOOL* success);

    HRESULT DoDeviceVerification();
    HRESULT VerifyByParameterList();
    HRESULT CompareDeviceParameters(const VARIANT& ids, IqoFdtDirectParameterAccess* device);
    HRESULT AskToDisconnect(BSTR text);

    CComPtr<IFdtCommunication> m_pCommunication;  // the frame's channel
    std::vector<SConnectionEntry> m_connections;
    CComBSTR m_connectError;

    DWORD m_eDeviceVerificationStatus = VERIFICATION_UNKNOWN;
    HANDLE m_hVerified;  // set at the end of each verification, for another that waits for it
};
