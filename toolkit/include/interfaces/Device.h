#pragma once

// What a library's own type library describes. The methods are the same in all libraries, the ids are not:
// each library derives its interfaces from these and gives them its ids.

#include "platform/com/object.h"

// The identity of a DTM object. The toolkit asks for it by DtmProfile::deviceInterface.
// Implemented by the device class, called by its workers, connections and pages.
struct IDtmDevice : IDispatch {
    virtual HRESULT CallSetDelaySaveRequest(LONG bDelay) = 0;
    virtual HRESULT CheckDevice() = 0;             // is it the right one? then starts what is queued
    virtual HRESULT StartConfigCheckThread() = 0;  // has a worker call CheckDevice
    virtual HRESULT StartOnlineParamAction() = 0;  // runs the next queued action
    virtual HRESULT StopOnlineParamAction(ULONG dwDialogId) = 0;
    virtual HRESULT StopParamUpdate(LONG lMode) = 0;
};
struct DtmDeviceNames {
    static constexpr DispatchName table[] = {
        {u"CallSetDelaySaveRequest", 1}, {u"CheckDevice", 2},           {u"StartConfigCheckThread", 3},
        {u"StartOnlineParamAction", 4},  {u"StopOnlineParamAction", 5}, {u"StopParamUpdate", 6},
    };
};

// Implemented by every page of a device, called by the control that frames it.
struct IDevicePage : IDispatch {
    virtual HRESULT SetOnlineMode(LONG online) = 0;
    virtual HRESULT ResizePage() = 0;  // the page area has another size
};
DECLARE_UUID(IDevicePage, "69566B11-321D-4B5D-99A9-0531B3CBA9D3");

// The online parameterisation, the control in which a library's pages are shown.
// Implemented by that control, called by its pages.
struct IOnlineParameterizeControl : IDispatch {
    // A page changed a parameter that this write command carries; transaction -1 when it has none.
    virtual HRESULT ChangedDataset(LONG lIndex, LONG lTransaction, LONG lMember) = 0;
    virtual HRESULT SetTreeRoot() = 0;
};
struct OnlineParameterizeNames {
    static constexpr DispatchName table[] = {{u"ChangedDataset", 1}, {u"SetTreeRoot", 2}};
};
