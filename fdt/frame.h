#pragma once

// What a frame offers its DTMs.
//
// One container object answers all of these through QueryInterface. A DTM asks anew at each use and gets
// along without the ones it does not find, IFdtContainer and IDtmEvents excepted. All calls arrive on the
// frame's thread, at any time that it waits or serves messages; those of the DTM's own threads through
// proxies. The system tag is the name that the frame gave the instance.

#include "platform/com/unknown.h"

// Implemented by the frame, called by the DTM.
struct IFdtContainer : IDispatch {
    virtual HRESULT SaveRequest(BSTR systemTag) = 0;  // the frame may save now or later
    virtual HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetXmlSchemaPath(BSTR* folder) = 0;
};
DECLARE_UUID(IFdtContainer, "036D1487-387B-11D4-86E1-00E0987270B9");

// News of a DTM, and the ends of what the frame asked for.
// Implemented by the frame, called mostly by the DTM's own thread.
struct IDtmEvents : IDispatch {
    virtual HRESULT OnParameterChanged(BSTR systemTag, BSTR document) = 0;
    virtual HRESULT OnErrorMessage(BSTR systemTag, BSTR text) = 0;
    virtual HRESULT OnProgress(BSTR systemTag, BSTR text, SHORT percent, SHORT show) = 0;
    virtual HRESULT OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) = 0;
    virtual HRESULT OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) = 0;
    virtual HRESULT OnApplicationClosed(BSTR invokeId) = 0;
    virtual HRESULT OnFunctionChanged(BSTR systemTag) = 0;
    virtual HRESULT OnChannelFunctionChanged(BSTR systemTag, BSTR text) = 0;
    virtual HRESULT OnPrint(BSTR systemTag, BSTR text) = 0;
    virtual HRESULT OnNavigation(BSTR systemTag) = 0;
    virtual HRESULT OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) = 0;
    virtual HRESULT OnPreparedToRelease(BSTR systemTag) = 0;  // the frame may release the DTM in here
    virtual HRESULT OnPreparedToReleaseCommunication(BSTR systemTag) = 0;
    virtual HRESULT OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) = 0;
};
DECLARE_UUID(IDtmEvents, "F15BA42E-BBF1-42ED-8009-7F664A002CFB");

// Each state change as a document. A DTM that finds this in a frame of FDT 1.2.1 stays silent on
// IDtmEvents::OnOnlineStateChanged.
// Implemented by the frame, called by a worker thread of the DTM.
struct IDtmStateEvents : IDispatch {
    virtual HRESULT OnStateChanged(BSTR systemTag, BSTR transition) = 0;
};
DECLARE_UUID(IDtmStateEvents, "494FFD2B-6E58-4E42-80DB-85EBDF6E2CF5");

// Windows for the DTM's functions.
// Implemented by the frame, called by the DTM.
struct IFdtActiveX : IDispatch {
    virtual HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result) = 0;
    virtual HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IFdtActiveX, "5959F485-2C51-4A55-80A7-DD3C45D8BAF2");

// Questions to the user; the answer document carries `resultMessage`.
// Implemented by the frame, called by the DTM, which waits for the answer.
struct IFdtDialog : IDispatch {
    virtual HRESULT UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) = 0;
};
DECLARE_UUID(IFdtDialog, "15C19931-6161-11D4-A0A9-005004011A04");

// Answers to IDtmSingleDeviceDataAccess.
// Implemented by the frame, called by worker threads of the DTM.
struct IDtmSingleDeviceDataAccessEvents : IDispatch {
    virtual HRESULT OnItemListResponse(BSTR invokeId, BSTR itemInformation) = 0;
    virtual HRESULT OnItemListChanged(BSTR systemTag) = 0;  // no DTM of this house calls it
    virtual HRESULT OnReadResponse(BSTR invokeId, BSTR itemList) = 0;
    virtual HRESULT OnWriteResponse(BSTR invokeId, BSTR itemList) = 0;
};
DECLARE_UUID(IDtmSingleDeviceDataAccessEvents, "2357691C-E69A-4E0A-A8AA-EB7F1D080CEF");

// What the user changed. Events between start and end belong together.
// Implemented by the frame, called by the DTM.
struct IDtmAuditTrailEvents : IDispatch {
    virtual HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* result) = 0;
    virtual HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) = 0;
    virtual HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtmAuditTrailEvents, "036D1479-387B-11D4-86E1-00E0987270B9");

// The project's tree of devices. The methods without a name keep the places of tree editing, which no DTM
// of this house does.
// Implemented by the frame, called by the DTM.
struct IFdtTopology : IDispatch {
    virtual HRESULT Unused7() { return E_NOTIMPL; }
    // The DTMs below one channel, as a document.
    virtual HRESULT GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) = 0;
    virtual HRESULT Unused9() { return E_NOTIMPL; }
    virtual HRESULT Unused10() { return E_NOTIMPL; }
    // Each DTM taken here is given back with ReleaseDtmForSystemTag.
    virtual HRESULT GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) = 0;
    virtual HRESULT Unused12() { return E_NOTIMPL; }
    virtual HRESULT Unused13() { return E_NOTIMPL; }
    virtual HRESULT ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IFdtTopology, "036D147A-387B-11D4-86E1-00E0987270B9");
