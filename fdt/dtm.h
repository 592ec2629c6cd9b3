#pragma once

// What a DTM offers its frame: life cycle, description, functions.
//
// Every call arrives on the frame's thread. A refused call answers S_FALSE and FALSE in its out flag, a
// successful one S_OK and TRUE: look at both. Texts passed in stay the caller's; texts passed out are the
// caller's to free. Documents are XML of the schemas in schemas/.

#include "platform/com/unknown.h"

struct IFdtCommunication;
struct IFdtContainer;

// Life cycle of one device instance.
// Implemented by the DTM, called by the frame.
struct IDtm : IDispatch {
    virtual HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) = 0;
    virtual HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) = 0;
    virtual HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) = 0;
    virtual HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToRelease(VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) = 0;
    virtual HRESULT ReleaseCommunication(VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToDelete(VARIANT_BOOL* result) = 0;
    virtual HRESULT SetLanguage(LONG languageId, VARIANT_BOOL* result) = 0;
    virtual HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) = 0;
    virtual HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtm, "036D1481-387B-11D4-86E1-00E0987270B9");

// Implemented by the DTM, called by frames of FDT 1.2.1 in place of or beside IDtm.
struct IDtm2 : IDispatch {
    virtual HRESULT Environment2(BSTR systemTag, IFdtContainer* container, BSTR frameVersion,
                                 VARIANT_BOOL* result) = 0;
    virtual HRESULT SystemGuiLabel(BSTR document, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtm2, "51E1F44B-D6A1-423D-B11F-AD38EDE78047");

// Implemented by the DTM, called by the frame before it chooses a device type.
struct IDtmInformation : IDispatch {
    virtual HRESULT GetInformation(BSTR* information) = 0;
};
DECLARE_UUID(IDtmInformation, "036D147F-387B-11D4-86E1-00E0987270B9");

// Implemented by the DTM, called by frames of FDT 1.2.1.
struct IDtmInformation2 : IDispatch {
    virtual HRESULT GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId,
                                                       BSTR* identification) = 0;
};
DECLARE_UUID(IDtmInformation2, "C2934CC6-B72D-4611-890F-1C6531D1F8EB");

// Which control shows a function of the DTM.
// Implemented by the DTM, called by the frame before it opens a user interface.
struct IDtmActiveXInformation : IDispatch {
    virtual HRESULT GetActiveXGuid(BSTR functionCall, BSTR* classId) = 0;
    virtual HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) = 0;
};
DECLARE_UUID(IDtmActiveXInformation, "036D1480-387B-11D4-86E1-00E0987270B9");

// Implemented by the DTM, called by the frame to print a function.
struct IDtmDocumentation : IDispatch {
    virtual HRESULT GetDocumentation(BSTR functionCall, BSTR* documentation) = 0;
};
DECLARE_UUID(IDtmDocumentation, "036D147C-387B-11D4-86E1-00E0987270B9");

// Implemented by a DTM's user interface, called by the frame that hosts it.
struct IDtmActiveXControl : IDispatch {
    virtual HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) = 0;
    virtual HRESULT PrepareToRelease(VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IDtmActiveXControl, "036D1486-387B-11D4-86E1-00E0987270B9");

// News of other instances that the frame passes on.
// Implemented by the DTM, called by the frame.
struct IFdtEvents : IDispatch {
    virtual HRESULT OnChildParameterChanged(BSTR systemTag) = 0;
    virtual HRESULT OnParameterChanged(BSTR systemTag, BSTR document) = 0;
    virtual HRESULT OnLockDataSet(BSTR systemTag, BSTR userName, VARIANT_BOOL* result) = 0;
    virtual HRESULT OnUnlockDataSet(BSTR systemTag, BSTR userName, VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IFdtEvents, "036D1478-387B-11D4-86E1-00E0987270B9");
