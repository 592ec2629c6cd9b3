#pragma once

// The DTM thread's object. It lives on that thread; the DTM object holds a proxy.

#include "platform/com/object.h"

// Implemented by the DTM thread's object, called by the DTM object; from slot 10 on by the thread itself.
struct IqoFdtDtmThread : IDispatch {
    virtual HRESULT HandleEvent(VARIANT code, VARIANT data, VARIANT* unused) = 0;
    virtual HRESULT Run() = 0;                                   // the message loop
    virtual HRESULT SetTimerInterval(VARIANT milliseconds) = 0;  // 0 stops the cyclic refresh

    virtual HRESULT HandleThreadMessage(VARIANT code, VARIANT data) = 0;
    virtual HRESULT HandleUserThreadMessage(VARIANT code, VARIANT data, BOOL* handled) = 0;
    virtual HRESULT Download(BSTR invokeId, BSTR request) = 0;
    virtual HRESULT Upload(BSTR invokeId, BSTR request) = 0;
    virtual HRESULT GoOnline() = 0;
    virtual HRESULT GoOffline() = 0;
};
DECLARE_UUID(IqoFdtDtmThread, "AA18E16F-74E8-4E04-8881-4D03C4934931");

// Implemented by the DTM thread's object, called by the DTM object for its pages.
struct IDtmThread : IDispatch {
    virtual HRESULT StopParamUpdate(LONG lMode) = 0;  // above 0 suspends the cyclic refresh, else resumes it
};
DECLARE_UUID(IDtmThread, "A7F2E8CA-4CC4-4123-83F8-60F7F239D4C1");
struct DtmThreadNames {
    static constexpr DispatchName table[] = {{u"StopParamUpdate", 1}};
};
