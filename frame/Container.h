/*
 * Declares the COM object that a DTM calls back into. Questions are answered through a last out
 * parameter, while events just bring their inputs. A systemTag names the instance a call is about;
 * an invokeId ties a call to something started earlier, such as the device reads and writes in
 * DataAccess.cpp. The object points to its Instance weakly, but has its own name and a share of
 * the transcript, so these two remain when the Instance is gone.
 */
#pragma once

// The frame as one DTM instance sees it: one object that answers every interface of fdt/frame.h.

#include "fdt/frame.h"
#include "frame/Transcript.h"

class Instance;

// Eight bases derive from IDispatch, so a plain cast to it is ambiguous and the map has to name
// one path. CComSingleThreadModel counts references without interlocked operations: calls and
// releases must stay on one thread.
class Container : public CComObjectRootEx<CComSingleThreadModel>,
                  public IDispatchImpl<IFdtContainer>,
                  public IDispatchImpl<IDtmEvents>,
                  public IDispatchImpl<IDtmStateEvents>,
                  public IDispatchImpl<IFdtActiveX>,
                  public IDispatchImpl<IFdtDialog>,
                  public IDispatchImpl<IDtmSingleDeviceDataAccessEvents>,
                  public IDispatchImpl<IDtmAuditTrailEvents>,
                  public IDispatchImpl<IFdtTopology> {
public:
    // Takes no ownership of the instance: the caller has to keep its shared_ptr alive. The
    // returned pointer holds a COM reference.
    static CComPtr<Container> Create(const std::shared_ptr<Instance>& instance);

    // The order counts. A blind entry is asked about whatever the entries above it did not answer,
    // so RefuseMissing also sees requests for the interfaces listed below it and must let the
    // search go on for those.
    BEGIN_COM_MAP(Container)
    COM_INTERFACE_ENTRY(IFdtContainer)
    COM_INTERFACE_ENTRY2(IDispatch, IFdtContainer)
    COM_INTERFACE_ENTRY_FUNC_BLIND(0, &RefuseMissing)
    COM_INTERFACE_ENTRY(IDtmEvents)
    COM_INTERFACE_ENTRY(IDtmStateEvents)
    COM_INTERFACE_ENTRY(IFdtActiveX)
    COM_INTERFACE_ENTRY(IFdtDialog)
    COM_INTERFACE_ENTRY(IDtmSingleDeviceDataAccessEvents)
    COM_INTERFACE_ENTRY(IDtmAuditTrailEvents)
    COM_INTERFACE_ENTRY(IFdtTopology)
    END_COM_MAP()

    // IFdtContainer
    HRESULT SaveRequest(BSTR systemTag) override;
    HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result) override;
    // By COM's rules the caller frees the string, so the answer has to be a fresh allocation.
    HRESULT GetXmlSchemaPath(BSTR* folder) override;
    // IDtmEvents
    HRESULT OnParameterChanged(BSTR systemTag, BSTR document) override;
    HRESULT OnErrorMessage(BSTR systemTag, BSTR text) override;
    HRESULT OnProgress(BSTR systemTag, BSTR text, SHORT percent, SHORT show) override;
    HRESULT OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) override;
    HRESULT OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) override;
    HRESULT OnApplicationClosed(BSTR invokeId) override;
    HRESULT OnFunctionChanged(BSTR systemTag) override;
    HRESULT OnChannelFunctionChanged(BSTR systemTag, BSTR text) override;
    HRESULT OnPrint(BSTR systemTag, BSTR text) override;
    HRESULT OnNavigation(BSTR systemTag) override;
    HRESULT OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) override;
    HRESULT OnPreparedToRelease(BSTR systemTag) override;
    HRESULT OnPreparedToReleaseCommunication(BSTR systemTag) override;
    HRESULT OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) override;
    // IDtmStateEvents
    HRESULT OnStateChanged(BSTR systemTag, BSTR transition) override;
    // IFdtActiveX
    HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result) override;
    HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result) override;
    // IFdtDialog
    HRESULT UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) override;
    // IDtmSingleDeviceDataAccessEvents
    HRESULT OnItemListResponse(BSTR invokeId, BSTR itemInformation) override;
    HRESULT OnItemListChanged(BSTR systemTag) override;
    HRESULT OnReadResponse(BSTR invokeId, BSTR itemList) override;
    HRESULT OnWriteResponse(BSTR invokeId, BSTR itemList) override;
    // IDtmAuditTrailEvents
    HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) override;
    HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* result) override;
    // IFdtTopology
    HRESULT GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) override;
    HRESULT GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) override;
    HRESULT ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* result) override;

private:
    template <class Out, class Work, class... Arguments>
    HRESULT Called(const char* method, Out out, Work work, const Arguments&... arguments);
    // Static, because the map holds a plain function pointer; the object arrives as a void
    // pointer.
    static HRESULT RefuseMissing(void* object, REFIID iid, void** out, DWORD_PTR);

    // Lock it in each call and expect null. A shared_ptr would let a DTM that holds this object
    // keep the Instance alive.
    std::weak_ptr<Instance> m_instance;  // a DTM that still calls after its end gets answers, no more
    std::string m_name;
    std::shared_ptr<Transcript> m_transcript;
};
