#pragma once

// The object on the DTM thread. Each DTM object has one such thread, an apartment of its own, which does what
// must not be done inside a call of the frame: notices to the frame, transfers, going online and offline, and
// the reading of live values.
//
// The DTM object sends it events (HandleEvent), which run here as marshalled calls, also while the thread
// waits in a call of its own. What takes time is posted to the thread's message loop and carried out there,
// one event after the other. So one thread alone meets all of the members, and none needs a lock.
//
// LibraryClasses.h makes it a class of the library.

#include <deque>
#include <memory>

#include "fdt/frame.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Threads.h"
#include "toolkit/thread/RefreshTable.h"

class CqoFDT_DtmThreadImpl : public CComObjectRootEx<CComSingleThreadModel>,
                             public IDispatchImpl<IDtmThread, DtmThreadNames>,
                             public IDispatchImpl<IqoFdtDtmThread>,
                             public IDispatchImpl<IqoFDTGenericCommServiceEvents> {
public:
    BEGIN_COM_MAP(CqoFDT_DtmThreadImpl)
    COM_INTERFACE_ENTRY(IDtmThread)
    COM_INTERFACE_ENTRY2(IDispatch, IDtmThread)
    COM_INTERFACE_ENTRY(IqoFdtDtmThread)
    COM_INTERFACE_ENTRY(IqoFDTGenericCommServiceEvents)
    END_COM_MAP()

    // IqoFdtDtmThread
    HRESULT HandleEvent(VARIANT code, VARIANT data, VARIANT* unused) override;
    HRESULT Run() override;
    HRESULT SetTimerInterval(VARIANT milliseconds) override;
    HRESULT HandleThreadMessage(VARIANT code, VARIANT data) override;
    HRESULT HandleUserThreadMessage(VARIANT code, VARIANT data, BOOL* handled) override;
    HRESULT Download(BSTR invokeId, BSTR request) override;
    HRESULT Upload(BSTR invokeId, BSTR request) override;
    HRESULT GoOnline() override;
    HRESULT GoOffline() override;
    // IDtmThread
    HRESULT StopParamUpdate(LONG lMode) override;
    // IqoFDTGenericCommServiceEvents
    HRESULT OnServiceFinished(BSTR job, VARIANT result, VARIANT data) override;

protected:
    virtual const DtmProfile& Profile() const = 0;

private:
    // An upload or download, from when it is asked for until it has ended.
    struct Transfer {
        DWORD code;         // ETM_UPLOAD or ETM_DOWNLOAD
        CComBSTR invokeId;  // empty: the DTM's own, of which nobody hears, and which nobody cancels
        CComBSTR request;
        bool isWanted = true;  // neither told as finished nor cancelled
    };

    // What is done with an event, by its code.
    struct EventRow;
    static const EventRow kEvents[];
    static const EventRow* FindEvent(DWORD code);
    HRESULT PostThreadEvent(DWORD code, const VARIANT& data);

    HRESULT CheckPointer(DWORD code, const VARIANT& data);
    HRESULT TakePointer(DWORD code, const VARIANT& data);
    HRESULT TakePointerAndSignal(DWORD code, const VARIANT& data);
    void StorePointer(DWORD code, IUnknown* object);

    // Notices to the frame; E_FAIL while the thread has no DTM, or when the frame lacks the interface.
    HRESULT GetTagAndFrame(BSTR* systemTag, IDtmEvents** frame);
    HRESULT CallFrameEvent(DWORD code, const VARIANT& data);
    HRESULT CallFrameEventText(DWORD code, const VARIANT& data);
    HRESULT NotifyFunctionChanged(DWORD code, const VARIANT& data);
    HRESULT NotifyCommunicationReleased(DWORD code, const VARIANT& data);
    HRESULT NotifyParameterChanged(DWORD code, const VARIANT& data);
    HRESULT NotifyProgress(DWORD code, const VARIANT& data);
    HRESULT NotifyOnlineState(DWORD code, const VARIANT& data);
    HRESULT NotifyApplicationClosed(DWORD code, const VARIANT& data);
    HRESULT NotifyStateChanged(DWORD code, const VARIANT& data);

    // Calls to the DTM object.
    HRESULT GetState(LONG* state);
    HRESULT RaiseDtmEvent(DWORD code, const VARIANT& data);
    HRESULT StateReached(DWORD code, const VARIANT& data);
    HRESULT AccessDeviceData(DWORD code, const VARIANT& data);

    HRESULT RequestOnlineState(DWORD code, const VARIANT& data);
    HRESULT CarryGoOnline(DWORD code, const VARIANT& data);
    HRESULT CarryGoOffline(DWORD code, const VARIANT& data);
    void EndTransition(LONG transition, LONG end);
    void EndServiceNotices();

    // Transfers run one at a time, in the order in which they were asked for.
    HRESULT StartTransfer(DWORD code, const VARIANT& data);
    HRESULT CancelTransfer(DWORD code, const VARIANT& data);
    HRESULT ProcessNextRequest(DWORD code, const VARIANT& data);
    struct TransferKind;
    static const TransferKind kUpload;
    static const TransferKind kDownload;
    HRESULT RunTransfer(Transfer& transfer);
    std::shared_ptr<Transfer> TransferOfFrame() const;  // at most one is wanted

    // Live values.
    HRESULT ChangeLiveValues(DWORD code, const VARIANT& data);
    HRESULT LiveValueAnswered(DWORD code, const VARIANT& data);
    void OnTimer(DWORD elapsed);
    void ReadLiveValue(DWORD id);
    static void TimerProcedure(HWND window, UINT message, UINT_PTR id, DWORD time);

    CComPtr<IqoFdtBaseDTM> m_pDtm;
    CComPtr<IFdtContainer> m_pFrame;
    DWORD m_threadId = 0;
    int m_carrying = 0;        // the loop stands in an event
    CComBSTR m_bsFunctions;    // the functions document that the frame knows
    CComVariant m_vServiceId;  // our registration with the communication; empty when offline

    std::deque<std::shared_ptr<Transfer>> m_transfers;
    bool m_transferRunning = false;  // the first one

    RefreshTable m_ParamUpdateTable;
    bool m_refreshSuspended = false;
    DWORD m_refreshInterval = 0;  // ms, 0: stopped
    UINT_PTR m_timer = 0;
    DWORD m_lastTick = 0;
};
