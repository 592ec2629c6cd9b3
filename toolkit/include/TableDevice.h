#pragma once

// A whole DTM object, made of the toolkit's parts, that behaves as its device's tables say. A library's
// device class derives it and adds its ids and its tables:
//
//     class CTervin_Dn7 : public TableDevice, public CComCoClass<CTervin_Dn7, &CLSID_Tervin_Dn7> {
//     public:
//         CTervin_Dn7() : TableDevice(dn7::Profile()) {}
//     protected:
//         const ParamDictionary& Dictionary(LONG deviceTypeIndex) override;
//     };
//
// To add a part: derive its class here and chain its map, both in the order of the lists below, and bind what
// it asks of the object (its pure functions) under "What the parts ask of each other".
//
// Everything here runs on the frame's thread; threads of the DTM come in through marshalled pointers. Every
// exchange with the device, every wait and every call to a page or the frame lets other calls in meanwhile.

#include <map>
#include <set>

#include "toolkit/channels/qoFDT_ChannelContainerImpl.h"
#include "toolkit/communication/qoFDT_GenericCommClientImpl.h"
#include "toolkit/communication/qoFDT_ParameterListImpl.h"
#include "toolkit/device/ActionQueue.h"
#include "toolkit/device/DeviceCheck.h"
#include "toolkit/device/DeviceRequests.h"
#include "toolkit/documents/qoFDT_AuditTrailImpl.h"
#include "toolkit/documents/qoFDT_DataAccessImpl.h"
#include "toolkit/documents/qoFDT_DtmDocumentsImpl.h"
#include "toolkit/documents/qoFDT_ExtDocumentMgr.h"
#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/RunningInDevice.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/parameters/qoFDT_ParameterDocumentsImpl.h"
#include "toolkit/texts/qoFDT_DtmTranslationImpl.h"

class TableDevice : public IDispatchImpl<IDtmDevice, DtmDeviceNames>,
                    public CqoFDT_GenericCommClientImpl,
                    public CqoFDT_ParameterListImpl,
                    public CqoFDT_BaseDTMImpl,
                    public CqoFDT_DtmDocumentsImpl,
                    public CqoFDT_OnlineParameterImpl,
                    public CqoFDT_ParameterDocumentsImpl,
                    public CqoFDT_ExtDocumentMgr,
                    public CqoFDT_AuditTrailImpl,
                    public CqoFDT_FunctionContainerImpl,
                    public CqoFDT_DtmTranslationImpl,
                    public CqoFDT_ChannelContainerImpl,
                    public CqoFDT_DataAccessImpl,
                    public IDispatchImpl<IDtmCommands>,
                    public IDispatchImpl<IDtmRunning>,
                    public IDispatchImpl<IDtmOnlineDiagnosis>,
                    public CComObjectRootEx<CComSingleThreadModel> {
public:
    BEGIN_COM_MAP(TableDevice)
    COM_INTERFACE_ENTRY_FUNC_BLIND(0, &AnswerDevice)  // the identity, under the library's own id
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_BaseDTMImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_DtmDocumentsImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_OnlineParameterImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ExtDocumentMgr)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ParameterListImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_FunctionContainerImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_AuditTrailImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_GenericCommClientImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_DtmTranslationImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ChannelContainerImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_DataAccessImpl)
    COM_INTERFACE_ENTRY(IDtmOnlineParameter)
    COM_INTERFACE_ENTRY(IDtmOnlineDiagnosis)
    COM_INTERFACE_ENTRY(IDtmDocumentation)
    COM_INTERFACE_ENTRY(IDtmImportExport)
    COM_INTERFACE_ENTRY(IDtmCommands)
    COM_INTERFACE_ENTRY(IDtmRunning)
    END_COM_MAP()

    // Starts the log, then the toolkit's parts.
    HRESULT FinalConstruct();
    void FinalRelease();

    // DtmPart
    IUnknown* GetControllingUnknown() override;
    const DtmProfile& Profile() const override { return m_profile; }

    // IDtm
    HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) override;
    HRESULT SetLanguage(LONG languageId, VARIANT_BOOL* result) override;
    // IDtmOnlineParameter
    HRESULT UploadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) override;
    HRESULT DownloadRequest(BSTR invokeId, BSTR parameterPath, VARIANT_BOOL* result) override;
    // IDtmOnlineDiagnosis
    using CqoFDT_DtmDocumentsImpl::Compare;
    HRESULT Compare(BSTR* result) override;
    HRESULT GetDeviceStatus(BSTR* status) override;

    // IDtmDevice
    // Brackets many changes at once: relations run when the last one is made, then the frame is asked to
    // save. Not across a wait: what others change meanwhile has its effect at once.
    HRESULT CallSetDelaySaveRequest(LONG delay) override;
    HRESULT StopParamUpdate(LONG mode) override;
    HRESULT CheckDevice() override;
    HRESULT StartConfigCheckThread() override;
    HRESULT StartOnlineParamAction() override;
    HRESULT StopOnlineParamAction(ULONG menu) override;

    // IDtmCommands
    HRESULT ExchangeWithDevice(ULONG parameter, LONG way, BSTR request, VARIANT* value) override;
    HRESULT ConnectDevice() override;

    // IDtmRunning
    CommandOutcome Begin(const RunningInDevice& running, const BeginCommand& begin) override;
    HRESULT EndAll(BSTR* text) override;
    HRESULT Describe(BSTR* text) override;
    HRESULT OnDeviceRestarted() override;

    // IqoFdtCommClientOnlineState: ends what runs before the device is disconnected
    HRESULT GoOffline(VARIANT_BOOL* done) override;
    // IqoFdtBaseDTM, IqoFdtDtmEvents, IqoFdtTranslation
    HRESULT SendProgress(BSTR text, SHORT percent, SHORT mode) override;
    HRESULT OnDeviceReleased() override {
        EndCompare();
        return S_OK;
    }
    HRESULT UpdateDTMState(LONG state) override;
    HRESULT InternalGetDeviceStatus(LONG* status) override;
    HRESULT UploadParameterList(VARIANT invokeId) override;
    HRESULT CompareParListParameters(BSTR* error, VARIANT_BOOL* equal) override;
    HRESULT OnDtmEvent(VARIANT code, VARIANT data) override;
    HRESULT Translate(BSTR path, BSTR* text, VARIANT_BOOL* found) override;
    // IqoFdtTranslationEvent
    HRESULT OnLanguageChanged(LCID languageId) override;
    // IqoFdtParameterHandler4: how documents show values, what the tables' relations make of their targets
    HRESULT FormatParameterValue(VARIANT id, VARIANT value, BSTR* text) override;
    HRESULT OnDevParResponse(VARIANT_BOOL success, VARIANT id, VARIANT value, BSTR error) override;
    bool RelCheckValidity_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) override;
    BYTE RelCheckHandling_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, BOOL* handled) override;
    HRESULT RelCheckEnumeration_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* list) override;
    HRESULT RelCheckMaxValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    HRESULT RelCheckMinValue_Wrapper(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value) override;
    // IqoFdtOnlineParameter2: called by the DTM thread for the transfers that were posted to it
    HRESULT DoReadParamListFromDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override;
    HRESULT DoWriteParamListToDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override;
    // IqoFdtActiveXManagement
    using CqoFDT_FunctionContainerImpl::SetActiveX;
    HRESULT SetActiveX(BSTR invokeId, IUnknown* control, LONG flags) override;
    HRESULT ReleaseActiveX(BSTR invokeId) override;

protected:
    explicit TableDevice(const DtmProfile& profile);
    ~TableDevice();

    // --- The data set as the tables see it ---

    const DeviceDescription& Device() const { return Profile().device(); }
    const tables::DeviceTables& Tables() const { return Device().Tables(); }
    DataSetView View();

    CComVariant StoredValue(DWORD id) const;
    CComVariant DisplayValue(DWORD id) const;
    // What pages show online: the display value, or the stored one until the device has told it.
    CComVariant ShownValue(DWORD id) const;
    HRESULT SetStored(DWORD id, const VARIANT& value) { return SetParameterValue(CComVariant(id), value); }

    // --- The device ---

    bool BringOnline() override;

    // Reads a command with its request data, unless it was read since the pages opened. again: in any case.
    // False when the device did not answer.
    bool AddPendingParameter(const Exchange& exchange, bool again = false);
    void AddPendingParameter(BYTE command);

    // Whether the connected device is the right one; waits for the end of the check that follows a connect.
    bool WaitForCheck() override;

    // --- What the parts ask of each other ---

    CqoFDT_OnlineParameterImpl& ParameterHandler() override { return *this; }
    CqoFDT_FunctionContainerImpl& FunctionContainer() override { return *this; }
    CqoFDT_GenericCommClientImpl& CommunicationClient() override { return *this; }
    CqoFDT_HartProtocolImpl& HartProtocol() override { return m_protocol; }
    HRESULT RunParamAction(DWORD id, DWORD kind) override {
        return CqoFDT_OnlineParameterImpl::RunParamAction(id, kind);
    }
    HRESULT ApplyParameterDocument(IXMLDOMNode* document) override { return ApplyDocument(document); }
    void SetLockedElsewhere(bool locked) override { CqoFDT_BaseDTMImpl::SetLockedElsewhere(locked); }
    bool HasRunningFunction() const override { return GetActiveXCount() > 0; }
    CComBSTR GetTranslationFolder() override { return GetTranslationPath(); }

    void SetUpDataSet(bool isNew) override;
    // Only what is exported as text: the values of commands and of the DTM itself have no limits to keep.
    bool CountsForVerify(const ParInfo& info) const override { return info.m_dwAccess == 1; }
    using CqoFDT_DtmDocumentsImpl::OnParameterChanged;
    HRESULT OnParameterChanged(DWORD id, const VARIANT& value, DWORD userChange) override;
    HRESULT ValidateValue(const ParInfo& info, const VARIANT& value, bool* valid) override;
    void OnCommunicationReleased() override;
    bool OnActionCancelled(BSTR invokeId) override;
    HRESULT GetFunctionDocumentation(LONG functionId, BSTR* documentation) override;

private:
    void CreateTransferList(const char16_t* name, tables::Service service);
    static HRESULT AnswerDevice(void* object, REFIID iid, void** out, DWORD_PTR);

    void LogAction(const char* format, BYTE menu) const;
    HRESULT StartActionWorker();
    HRESULT RequestTransfer(BYTE menu, BSTR invokeId, BSTR request, VARIANT_BOOL* result);
    void RunTransfer(OnlineAction& action);
    void RefuseTransfer(OnlineAction& action, const char* reason);
    void RunPageAction(BYTE menu);
    void ReadPage(const tables::MenuEntry& page);
    void ReadPoints(const tables::Request& row);

    const tables::Variant& ExpectedDevice();
    enum class Identity { Expected, Other, Untold };
    Identity ReadIdentity(const tables::Variant& expected);
    // Once, until it is connected or somebody else needs it: an open window tries again whenever it is used.
    void ReportNotConnected(const std::u16string& reason);
    void EnterCommunication();
    void LeaveCommunication();
    // The device may have other values now: pages read them again, and so does a write that carries them.
    void ForgetReads();
    void EnableOnlineFunctions(bool enable);
    void GoOfflineLater();

    std::u16string DeviceTypeName();
    void NameChoices();

    void NameChoices(const tables::NamedChoices& row);
    const tables::Variant* FindVariant();  // null before the DTM is configured
    void ApplySetup(const tables::Setup& row, DWORD id);

    // What runs in the device (running.cpp)
    struct Running;
    using RunningPtr = std::shared_ptr<Running>;
    void ForgetRunning(const std::function<bool(const Running&)>& isForgotten);
    bool SendEnd(const std::vector<RunningInDevice::End>& end);
    CComBSTR TextOf(const std::vector<RunningPtr>& running);
    HRESULT EndRunning(ULONG last, BSTR* text);  // what was begun up to this one
    void EndWithoutPage(ULONG last);
    void HoldForWhatRuns();
    void ConnectForWhatRuns();  // once, and without waiting
    void EndBeforeRelease() override;

    bool ReadsIdentity();
    void EnterWhatStandsBeside(DWORD id);
    bool UpdateDependentParameters();  // whether one has changed
    void TrimTextParameters(bool uploaded);
    void MarkWhatWasNotTold();
    // Windows wait for a transfer from the moment it is asked for until it has ended.
    class ComingTransfer {
    public:
        explicit ComingTransfer(TableDevice& device) : m_device(device) { m_device.CountTransfers(1); }
        ComingTransfer(const ComingTransfer&) = delete;
        ComingTransfer& operator=(const ComingTransfer&) = delete;
        ~ComingTransfer() { m_device.CountTransfers(-1); }

    private:
        TableDevice& m_device;
    };
    struct RequestedTransfer : OnlineHold {
        explicit RequestedTransfer(TableDevice& device) : OnlineHold(device), windowsWait(device) {}
        const ComingTransfer windowsWait;
    };
    void CountTransfers(int change);
    void WaitForWindows();
    template <class Work>
    HRESULT TransferWithProgress(DWORD runningFlag, Work transfer);

    // One write of a download, as the data set stands.
    struct DownloadStep {
        const tables::Request* row;
        Exchange exchange;
        std::vector<DWORD> settings;  // what it carries of the data set
        std::vector<DWORD> untold;    // and what the data set does not know, so that the device keeps its own
    };
    class Download;
    std::vector<DownloadStep> DownloadSteps();
    bool IsEntered(const DownloadStep& step) const;  // false while the ends of its range are equal
    HRESULT WriteDataSet(BSTR invokeId) override;
    std::u16string NamesOf(std::span<const DWORD> ids);
    // Tells the user this text with the names; nothing without any.
    void ReportParameters(UINT text, const std::u16string& names);

    // Answers of the device by command and request data, so that each is asked for once.
    using DeviceAnswers = std::map<std::pair<BYTE, std::string>, CComVariant>;
    // VT_EMPTY when the device's answer does not tell the value.
    CommandOutcome ReadDeviceValue(DWORD id, DeviceAnswers& answers, CComVariant* value);
    struct Comparison {
        CommandOutcome outcome{CommandOutcome::Accepted, 0};  // of the reads
        bool isEqual = true;
    };
    Comparison CompareWithDevice(const DownloadStep& step, DeviceAnswers& answers);
    bool EqualsDataSet(DWORD id, const CComVariant& deviceValue) const;

    std::u16string DocumentVariables();
    bool AppendDocumentVariable(std::u16string& document, DWORD id, UINT nameText);

    const DtmProfile& m_profile;
    CqoFDT_HartProtocolImpl m_protocol;
    DeviceCheck m_check;
    ActionQueue m_actions;
    std::set<std::pair<DWORD, BYTE>> m_readCommands;  // trigger and tag
    std::vector<RunningPtr> m_running;
    ULONG m_lastRunning = 0;
    ULONG m_leftRunning = 0;  // the last one of the connections before this one
    std::set<DWORD> m_told;   // by the device, to the last upload
    int m_notesTold = 0;      // more than 0 while it runs
    // While much is read or written at once the user hears of each error once.
    std::set<std::u16string> m_errors;
    int m_notesErrors = 0;
    std::u16string m_notConnected;  // the reason that the user has heard
    bool m_communicationReleased = false;
    bool m_onlineParameterizationOpen = false;
    int m_applyingWindows = 0;
    int m_comingTransfers = 0;                 // with those that run
    std::optional<OnlineAction> m_handedOver;  // a transfer that the DTM thread has and has not begun
};
