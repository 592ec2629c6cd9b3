#pragma once

// A DTM object that behaves as its device's tables say: what a library's device class derives.
//
// What needs the device online goes through one queue, the actions: reading the values of a page, an upload,
// a download. A worker takes the next one when the connected device has been checked. Everything here runs on
// the frame's thread; threads of the DTM come in through marshalled pointers. Every exchange with the device,
// every wait and every call to a page or the frame lets other calls in meanwhile.

#include <deque>
#include <memory>
#include <set>

#include "toolkit/include/DeviceDtm.h"
#include "toolkit/include/DeviceRequests.h"
#include "toolkit/include/qoFDT_DataAccessImpl.h"

class TableDevice : public DeviceDtm,
                    public CqoFDT_DataAccessImpl,
                    public IDispatchImpl<IDtmOnlineDiagnosis> {
public:
    BEGIN_COM_MAP(TableDevice)
    COM_INTERFACE_ENTRY_CHAIN(DeviceDtm)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_DataAccessImpl)
    COM_INTERFACE_ENTRY(IDtmOnlineDiagnosis)
    END_COM_MAP()

    // IDtm
    HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) override;
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override;
    HRESULT SetLanguage(LONG languageId, VARIANT_BOOL* result) override;
    // IDtmOnlineParameter
    HRESULT UploadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) override;
    HRESULT DownloadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) override;
    // IDtmOnlineDiagnosis
    using DeviceDtm::Compare;
    HRESULT Compare(BSTR* result) override;
    HRESULT GetDeviceStatus(BSTR* status) override;

    // IDtmDevice
    HRESULT CheckDevice() override;
    HRESULT StartConfigCheckThread() override;
    HRESULT StartOnlineParamAction() override;
    HRESULT StopOnlineParamAction(ULONG menu) override;

    // IqoFdtBaseDTM, IqoFdtDtmEvents, IqoFdtTranslation
    HRESULT UpdateDTMState(LONG state) override;
    HRESULT InternalGetDeviceStatus(LONG* status) override;
    HRESULT UploadParameterList(VARIANT invokeId) override;
    HRESULT CompareParListParameters(BSTR* error, VARIANT_BOOL* equal) override;
    HRESULT OnDtmEvent(VARIANT code, VARIANT data) override;
    HRESULT Translate(BSTR path, BSTR* text, VARIANT_BOOL* found) override;
    // IqoFdtParameterHandler4: how documents show values, what the tables' relations make of their targets
    HRESULT FormatParameterValue(VARIANT id, VARIANT value, BSTR* text) override;
    bool RelCheckValidity_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) override;
    BYTE RelCheckHandling_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) override;
    HRESULT RelCheckEnumeration_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* list) override;
    HRESULT RelCheckMaxValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckMinValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    // IqoFdtOnlineParameter2: called by the DTM thread for the transfers that were posted to it
    HRESULT DoReadParamListFromDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override;
    HRESULT DoWriteParamListToDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override;
    // IqoFdtActiveXManagement
    using DeviceDtm::SetActiveX;
    HRESULT SetActiveX(BSTR invokeId, IUnknown* control, LONG flags) override;
    HRESULT ReleaseActiveX(BSTR invokeId) override;

    void FinalRelease();

protected:
    explicit TableDevice(const DtmProfile& profile);
    ~TableDevice();

    // --- The data set as the tables see it ---

    const DeviceDescription& Device() const { return Profile().device(); }
    const tables::DeviceTables& Tables() const { return Device().Tables(); }
    DataSetView View();

    CComVariant StoredValue(DWORD id) const;
    CComVariant DisplayValue(DWORD id) const;
    // What pages show: the value last read from the device, if there is one.
    CComVariant ShownValue(DWORD id) const;
    HRESULT SetStored(DWORD id, const VARIANT& value) { return SetParameterValue(CComVariant(id), value); }

    // --- The device ---

    // Goes online when the DTM is not, and waits for the end of that; State() tells how it went. False when
    // it could not even be asked for.
    bool BringOnline();

    // Reads a command with its request data, unless it was read since the pages opened. again: in any case.
    // False when the device did not answer.
    bool AddPendingParameter(const Exchange& exchange, bool again = false);
    void AddPendingParameter(BYTE command);

    // Keeps the device online until the end of the scope.
    class OnlineHold {
    public:
        explicit OnlineHold(IDtmOnlineHold& dtm) : m_dtm(dtm), m_held(SUCCEEDED(dtm.HoldOnline())) {}
        OnlineHold(const OnlineHold&) = delete;
        OnlineHold& operator=(const OnlineHold&) = delete;
        ~OnlineHold() {
            if (m_held) m_dtm.ReleaseOnline();
        }

    private:
        IDtmOnlineHold& m_dtm;
        bool m_held;
    };

    // Whether the connected device is the right one; waits for the end of the check that follows a connect.
    bool WaitForCheck() override;

    // --- Hooks of the parts ---

    void SetUpDataSet(bool isNew) override;
    // Only what is exported as text: the values of commands and of the DTM itself have no limits to keep.
    bool CountsForVerify(const ParInfo& info) const override { return info.m_dwAccess == 1; }
    using CqoFDT_DtmDocumentsImpl::OnParameterChanged;
    HRESULT OnParameterChanged(DWORD id, const VARIANT& value, DWORD userChange) override;
    void OnActionCancelled(BSTR invokeId) override;
    HRESULT GetFunctionDocumentation(LONG functionId, BSTR* documentation) override;
    CqoFDT_OnlineParameterImpl& ParameterHandler() override { return *this; }
    bool PrepareDeviceAccess(bool writing) override;

private:
    // One entry of the queue: a page's menu id, or an action of the DTM itself.
    struct SOnlineParamAction {
        BYTE menu;
        CComBSTR invokeId;  // of a transfer that the frame asked for
        CComBSTR request;
        std::shared_ptr<OnlineHold> hold;  // a transfer's, until the DTM thread has it
        bool cancelled = false;
    };

    void LogAction(const char* format, BYTE menu) const;
    HRESULT StartActionWorker();
    HRESULT RequestTransfer(BYTE menu, BSTR invokeId, BSTR request, VARIANT_BOOL* result);
    void RunTransfer(const SOnlineParamAction& action);
    void RefuseTransfer(const SOnlineParamAction& action, const char* reason);
    void RunPageAction(BYTE menu);
    void ReadPage(const tables::MenuEntry& page);
    void ReadPoints(const tables::Request& row);

    const tables::Variant& ExpectedDevice();
    bool ReadIdentity(const tables::Variant& expected);
    void EnterCommunication();
    void LeaveCommunication();
    void EnableOnlineFunctions(bool enable);
    void GoOfflineLater();

    void NameChoices(const tables::NamedChoices& row);
    const tables::Variant* FindVariant();  // null before the DTM is configured
    void ApplySetup(const tables::Setup& row, DWORD id);

    void UpdateDependentParameters();
    void TrimTextParameters();
    template <class Work>
    HRESULT TransferWithProgress(DWORD runningFlag, Work transfer);
    bool CompareCommandResponse(const tables::Command& command, const VARIANT& answer);
    bool EqualsDataSet(DWORD id, const CComVariant& deviceValue) const;

    std::u16string DocumentVariables();
    bool AppendDocumentVariable(std::u16string& document, DWORD id, UINT nameText);

    std::deque<SOnlineParamAction> m_actions;
    bool m_startingAction = false;
    std::set<std::pair<DWORD, BYTE>> m_readCommands;  // trigger and tag

    HANDLE m_hChecked;
    DWORD m_connection = 0;      // counts them: a check may end when the next connection is there already
    bool m_waitForCheck = true;  // actions wait for the check of a new connection
    bool m_checkRuns = false;
    bool m_checkPassed = false;  // of this connection
    bool m_communicationReleased = false;
    bool m_onlineParameterizationOpen = false;
};
