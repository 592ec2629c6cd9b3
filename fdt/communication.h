#pragma once

// The frame's channel to the device, and its answers.
//
// A request that answers TRUE is under way. Its response comes through the callback of the connect request,
// with the same invoke id: inside the request call, later, out of order, twice or never. The communication
// reference in the connect response names the connection in all later documents.

#include "platform/com/unknown.h"

// Implemented by each connection of the DTM, called by the frame on its own thread.
struct IFdtCommunicationEvents : IDispatch {
    virtual HRESULT OnAbort(BSTR communicationReference) = 0;
    virtual HRESULT OnConnectResponse(BSTR invokeId, BSTR response) = 0;
    virtual HRESULT OnDisconnectResponse(BSTR invokeId, BSTR response) = 0;
    virtual HRESULT OnTransactionResponse(BSTR invokeId, BSTR response) = 0;
};
DECLARE_UUID(IFdtCommunicationEvents, "036D1485-387B-11D4-86E1-00E0987270B9");

// Frames of FDT 1.2.1 ask the callback for this and then call it in place of OnConnectResponse.
// Implemented by each connection of the DTM, called by the frame on its own thread.
struct IFdtCommunicationEvents2 : IDispatch {
    virtual HRESULT OnConnectResponse2(BSTR invokeId, BSTR parentInformation, BSTR response) = 0;
};
DECLARE_UUID(IFdtCommunicationEvents2, "7A0AEF6A-A9E7-4673-8F45-01B8AC28F55D");

// Implemented by the frame's channel, called by the DTM's connections on the frame's thread.
struct IFdtCommunication : IDispatch {
    virtual HRESULT Abort(BSTR abort) = 0;
    virtual HRESULT ConnectRequest(IFdtCommunicationEvents* callback, BSTR invokeId, BSTR protocolId,
                                   BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT DisconnectRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT TransactionRequest(BSTR invokeId, BSTR request, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetSupportedProtocols(BSTR* protocols) = 0;
};
DECLARE_UUID(IFdtCommunication, "039ECFC4-9CA8-44E6-944D-B37F288A34D8");
