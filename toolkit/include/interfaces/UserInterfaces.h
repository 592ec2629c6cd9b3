#pragma once

// Between the DTM object and its open user interfaces: pages and the control that frames them. The rules of
// Dtm.h hold here too. A user interface may close itself inside any call.

#include "platform/com/unknown.h"

// Implemented by the DTM object, called by its parts and by user interfaces. An invoke id names an open user
// interface.
struct IqoFdtActiveXContainer : IDispatch {
    virtual HRESULT GetActiveXFunctionList(BSTR* entries) = 0;
    virtual HRESULT SetActiveX(BSTR invokeId, IUnknown* control) = 0;  // null: closed
    // The next three go to all open user interfaces.
    virtual HRESULT FireSetDTMState(LONG state) = 0;
    virtual HRESULT FireErrorDevParResponse(VARIANT paramId, BSTR error, VARIANT value) = 0;
    virtual HRESULT FireActiveXMessage(VARIANT id, VARIANT data) = 0;
    virtual HRESULT SendCloseActiveX(BSTR invokeId, VARIANT_BOOL* closed) = 0;
    virtual HRESULT SendOpenActiveX(LONG functionId, VARIANT_BOOL* opened) = 0;
    virtual HRESULT SetActiveXEnable(LONG functionId, LONG enable) = 0;
    // Asks the user through the frame. Style and answer are a message box's (MB_YESNO, IDYES); without a
    // frame the answer is the default button, with S_FALSE.
    virtual HRESULT UserMessage(BSTR text, BSTR title, VARIANT style, LONG* answer) = 0;
    virtual HRESULT Unused16() { return E_NOTIMPL; }
};
DECLARE_UUID(IqoFdtActiveXContainer, "5BB187F6-E852-452E-B82D-2A98B6549F78");

// Implemented by the DTM object, called by a user interface that opens or closes.
struct IqoFdtActiveXManagement : IDispatch {
    virtual HRESULT SetActiveX(BSTR invokeId, IUnknown* control, LONG flags) = 0;  // 1: inside another one
    virtual HRESULT ReleaseActiveX(BSTR invokeId) = 0;
};
DECLARE_UUID(IqoFdtActiveXManagement, "0599B4C8-561B-4D6A-9F95-A4FD233E0254");

// Implemented by every user interface, called by the DTM object.
struct IqoFdtActiveX4 : IDispatch {
    virtual HRESULT SetDTMState(LONG state) = 0;
    virtual HRESULT ErrorMsg(BSTR text) = 0;
    virtual HRESULT ErrorDevParResponse(VARIANT paramId, BSTR error, VARIANT value) = 0;
    virtual HRESULT ActiveXMessage(VARIANT id, VARIANT data) = 0;
    virtual HRESULT ActiveX_Initialize(IUnknown* dtm, VARIANT_BOOL* done) = 0;
    virtual HRESULT ActiveX_Release(VARIANT_BOOL* done) = 0;
};
DECLARE_UUID(IqoFdtActiveX4, "12E5FE80-4B26-43C5-8DC8-DCEED2916149");

// The kinds of information stand in PageInformation.h.
// Implemented by every user interface, called by the DTM object.
struct IqoFdtActiveXInfo : IDispatch {
    virtual HRESULT GetActiveXInformation(VARIANT kind, VARIANT* info) = 0;
    virtual HRESULT SetActiveXInformation(VARIANT kind, VARIANT info) = 0;
    virtual HRESULT SetContainer(IUnknown* container) = 0;  // the frame's
};
DECLARE_UUID(IqoFdtActiveXInfo, "1AADB901-C6A7-11D7-90C7-00105AD83182");

// Implemented by every page, called by the control that frames it.
struct IqoFdtPropertyPageControl : IDispatch {
    virtual HRESULT Init(BSTR functionCall, IUnknown* dtm, VARIANT_BOOL* done) = 0;
    virtual HRESULT PrepareToRelease(VARIANT_BOOL* done) = 0;
};
DECLARE_UUID(IqoFdtPropertyPageControl, "35EEB491-A12D-458E-9821-E4FAC87CD347");

// Implemented by every user interface, called by displays that show several parameters.
struct IqoFDTParamGroupDisplayEvent : IDispatch {
    virtual HRESULT OnDisplayEvent(LONG controlId, LONG event, VARIANT data) = 0;
};
DECLARE_UUID(IqoFDTParamGroupDisplayEvent, "877BA40F-8054-4F9C-B0B8-3BC7B5C55750");
