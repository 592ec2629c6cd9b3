#pragma once

// The way to the device. The rules of Dtm.h hold here too.
//
// The DTM object's communication client and each of its connections offer mostly the same interfaces: the
// client finds the connection that serves the parameter, list or protocol, and passes the call on. Out flags
// are FALSE unless the call succeeded.

#include "platform/com/unknown.h"

// Implemented by client and connections, called by the DTM object's parts.
struct IqoFdtCommunicationClient4 : IDispatch {
    virtual HRESULT SetExternalCommunication(IUnknown* communication) = 0;  // the frame's; null ends it
    virtual HRESULT SendReadRequest(VARIANT paramId, VARIANT_BOOL* started) = 0;
    virtual HRESULT SendWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* started) = 0;
    virtual HRESULT SendConnectRequest(VARIANT request, VARIANT_BOOL* started) = 0;  // connections only
    virtual HRESULT Unused11() { return E_NOTIMPL; }
    virtual HRESULT Unused12() { return E_NOTIMPL; }
    virtual HRESULT Unused13() { return E_NOTIMPL; }
};
DECLARE_UUID(IqoFdtCommunicationClient4, "8189128D-655C-439E-B888-88389F213DE8");

// Return when the device has answered; everything may happen meanwhile.
// Implemented by client and connections, called by the parameter handler.
struct IqoFdtSyncCommunicationClient : IDispatch {
    virtual HRESULT SendBlockingReadRequest(VARIANT paramId, VARIANT_BOOL* success) = 0;
    virtual HRESULT SendBlockingWriteRequest(VARIANT paramId, VARIANT value, VARIANT_BOOL* success) = 0;
};
DECLARE_UUID(IqoFdtSyncCommunicationClient, "5BB187FF-E852-452E-B82D-2A98B6549F78");

// Past the data set, straight to and from the device. Return when it has answered.
// Implemented by client and connections, called by the DTM object's parts.
struct IqoFdtDirectParameterAccess : IDispatch {
    virtual HRESULT DirectReadDeviceParameter(VARIANT paramId, VARIANT* value) = 0;
    virtual HRESULT DirectWriteDeviceParameter(VARIANT paramId, VARIANT value) = 0;
};
DECLARE_UUID(IqoFdtDirectParameterAccess, "5C9064AE-C854-4FD0-9BBE-4FC5E1CCD653");

// Implemented by client and connections, called by the DTM thread (client) and the client (connections).
struct IqoFdtCommClientOnlineState : IDispatch {
    virtual HRESULT GoOnline(VARIANT_BOOL* connected) = 0;
    virtual HRESULT GoOffline(VARIANT_BOOL* done) = 0;
};
DECLARE_UUID(IqoFdtCommClientOnlineState, "5BB187FC-E852-452E-B82D-2A98B6549F78");

// The device's address on the bus, as it stands in the frame's parameter document.
// Implemented by the client, called by the DTM object's parts.
struct IqoFdtCommClientParameterProtocol : IDispatch {
    virtual HRESULT GetBusInformation(BSTR* element, VARIANT_BOOL* found) = 0;
    virtual HRESULT SetBusInformation(IUnknown* document, VARIANT_BOOL* accepted) = 0;
    virtual HRESULT GetParameterAddressInformation(VARIANT paramId, BSTR* element) = 0;
};
DECLARE_UUID(IqoFdtCommClientParameterProtocol, "5BB187FD-E852-452E-B82D-2A98B6549F78");

// Implemented by the client, called by pages.
struct IqoFdtCommClientInfo : IDispatch {
    virtual HRESULT GetCommClientInfo(VARIANT key, VARIANT argument, VARIANT* info) = 0;
    virtual HRESULT SetCommClientInfo(VARIANT key, VARIANT argument, VARIANT info) = 0;
};
DECLARE_UUID(IqoFdtCommClientInfo, "D632F79B-E638-4039-BAF9-B45E2BD8E891");

// The end of a queued job.
// Implemented by the DTM thread's object, called by the connections through a proxy.
struct IqoFDTGenericCommServiceEvents : IDispatch {
    virtual HRESULT OnServiceFinished(BSTR job, VARIANT result, VARIANT data) = 0;
};
DECLARE_UUID(IqoFDTGenericCommServiceEvents, "F83A4FA5-FDA1-45C6-A061-2BE2C9584A71");

// Services by name, "subscribe" and "unsubscribe" among them, and sinks for what ends later.
// Implemented by client and connections, called by the DTM object's parts and the DTM thread.
struct IqoFDTGenericCommService : IDispatch {
    virtual HRESULT ServiceRequest(BSTR protocolId, VARIANT service, VARIANT data, VARIANT* result,
                                   VARIANT_BOOL* success) = 0;
    virtual HRESULT StartServiceRequest(BSTR protocolId, VARIANT sinkId, BSTR job, VARIANT service,
                                        VARIANT data, VARIANT_BOOL* started) = 0;
    // The sink answers IqoFDTGenericCommServiceEvents.
    virtual HRESULT AdviseEventSink(IUnknown* sink, VARIANT* sinkId, VARIANT_BOOL* success) = 0;
    virtual HRESULT UnadviseEventSink(VARIANT sinkId, VARIANT_BOOL* success) = 0;
};
DECLARE_UUID(IqoFDTGenericCommService, "F83A4FA4-FDA1-45C6-A061-2BE2C9584A71");

// Reads a list in the background; the sink hears of the end.
// Implemented by client and connections, called by the DTM object's parts.
struct IqoFDTGenericCommService2 : IDispatch {
    virtual HRESULT QueueParameterListTransactions(VARIANT sinkId, BSTR job, VARIANT listId,
                                                   VARIANT_BOOL* started) = 0;
};
DECLARE_UUID(IqoFDTGenericCommService2, "38417861-7984-42DE-8A6E-16DB2BA6B3C1");

// Whole lists, request after request. Reading with a mode other than 0 copies the answers into the data set;
// writing with mode -1 sends the data set's values.
// Implemented by client and connections, called by the DTM object's parts.
struct IqoFDTCommClientTransferParamList : IDispatch {
    virtual HRESULT ReadParameterListFromDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) = 0;
    virtual HRESULT WriteParameterListToDevice(VARIANT listId, LONG mode, VARIANT_BOOL* success) = 0;
};
DECLARE_UUID(IqoFDTCommClientTransferParamList, "BEBAF517-4D00-42C2-A028-CFA320528F80");

// The same, to be cancelled by their invoke id: then they return E_ABORT. CancelAction looks like that of
// IDtmOnlineParameter: a class that overrides it and derives both would answer both.
// Implemented by client and connections, called by the DTM object's parts.
struct IqoFDTCommClientTransferParamList2 : IDispatch {
    virtual HRESULT ReadParameterListFromDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                                VARIANT_BOOL* success) = 0;
    virtual HRESULT WriteParameterListToDevice(VARIANT listId, BSTR invokeId, LONG mode,
                                               VARIANT_BOOL* success) = 0;
    virtual HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* cancelled) = 0;
};
DECLARE_UUID(IqoFDTCommClientTransferParamList2, "BE102FC2-C3BE-4CAE-A731-D064FF5D22CB");

// Implemented by the client, called by the DTM object's parts. Names are the connections' own ids; lists of
// names are VT_ARRAY|VT_VARIANT of VT_BSTR.
struct IqoFdtConnectionManagement : IDispatch {
    virtual HRESULT GetConnectionCount(LONG* count) = 0;
    virtual HRESULT GetConnectionByIndex(LONG index, IUnknown** connection) = 0;
    virtual HRESULT GetConnectionByName(BSTR name, IUnknown** connection) = 0;
    virtual HRESULT GetConnectionNames(BSTR protocolId, VARIANT* names) = 0;
    virtual HRESULT GetConnectedConnectionNames(VARIANT* names) = 0;
    virtual HRESULT CreateConnection(BSTR protocolId, BSTR* name) = 0;
    virtual HRESULT ReleaseConnection(BSTR name) = 0;  // a connected one disconnects first and goes later
};
DECLARE_UUID(IqoFdtConnectionManagement, "9A40905D-61C0-47E8-B5DF-B1A4A199A122");

// Implemented by each connection, called by the client that created it.
struct IqoFDTConnectionObject : IDispatch {
    virtual HRESULT InitConnection(BSTR protocolId, IUnknown* dtm, IUnknown* communication, BSTR schemaPath,
                                   BSTR* name) = 0;
    virtual HRESULT GetConnectionInformation(BSTR* name, BSTR* protocolId, VARIANT_BOOL* online) = 0;
};
DECLARE_UUID(IqoFDTConnectionObject, "F0534082-DC1A-4C42-8159-B2FBC3299D92");

// What happened to a connection. The client may drop the connection inside these calls.
// Implemented by the client, called by its connections.
struct IqoFdtConnectionObjectCallback : IDispatch {
    virtual HRESULT OnConnectionReleased(BSTR name) = 0;
    virtual HRESULT OnConnectResponse(BSTR name, VARIANT_BOOL connected, VARIANT context, BSTR error) = 0;
    virtual HRESULT OnDisconnectResponse(BSTR name, VARIANT_BOOL disconnected, VARIANT context,
                                         BSTR error) = 0;
};
DECLARE_UUID(IqoFdtConnectionObjectCallback, "B3448FF2-0C88-4552-9F77-11CC038F16FE");

// Implemented by the client, called by pages.
struct IqoFdtSubscriptions : IDispatch {
    virtual HRESULT Subscribe(BSTR protocolId, VARIANT item) = 0;
    virtual HRESULT Unsubscribe(BSTR protocolId, VARIANT item) = 0;
};
DECLARE_UUID(IqoFdtSubscriptions, "3E9659AD-63A5-4836-9838-D71BEE51E773");

// Is it the device that the data set describes? Status: 0 not known, 1 failed, 2 passed, 3 running.
// Implemented by the client, called by the DTM object's parts.
struct IqoFdtDeviceVerification : IDispatch {
    virtual HRESULT VerifyDevice(VARIANT_BOOL* passed) = 0;  // S_FALSE: another device
    virtual HRESULT GetDeviceVerificationStatus(VARIANT* status, VARIANT_BOOL* success) = 0;
    virtual HRESULT SetDeviceVerificationStatus(VARIANT status, VARIANT_BOOL* success) = 0;
};
DECLARE_UUID(IqoFdtDeviceVerification, "D6B3A4F2-F8F1-4557-9EAF-D35AE6069DA6");

// Single HART commands, each waited for. Failures answer S_FALSE and a text; data is hexadecimal text.
// Implemented by each HART connection, called by outside tools.
struct IqoFdtHartServiceInterface : IDispatch {
    virtual HRESULT Connect(BYTE shortAddress, BSTR* error) = 0;
    virtual HRESULT ConnectLong(BYTE manufacturerId, BYTE deviceTypeId, BYTE address1, BYTE address2,
                                BYTE address3, BSTR* error) = 0;
    virtual HRESULT Disconnect(BSTR* error) = 0;
    virtual HRESULT Abort(BSTR* error) = 0;
    virtual HRESULT Transaction(BYTE command, BSTR requestData, BYTE* deviceStatus, BYTE* responseCode,
                                BSTR* responseData, BSTR* error) = 0;
};
DECLARE_UUID(IqoFdtHartServiceInterface, "D8F98291-E88A-448A-A566-EC49284A5EF7");
