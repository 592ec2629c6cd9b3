#pragma once

// The core of a DTM object: its life cycle, what all other parts ask of "the DTM", and how it speaks to the
// frame.
//
// The frame leads the object through its states (DtmState) with the methods of IDtm. Every change of the
// state goes through UpdateDTMState and sets off, in this order: the refresh timer, the new state, the open
// user interfaces, the notice to the frame, the event that the state was reached.
//
// All of it runs on the frame's thread. Calls out let everything in, also the next call of the frame.

#include <map>
#include <optional>

#include "fdt/dtm.h"
#include "fdt/dtm_data.h"
#include "fdt/frame.h"
#include "toolkit/communication/qoFDT_GenericCommClientImpl.h"
#include "toolkit/dtm/qoFDT_PersistXXXImpl.h"
#include "toolkit/functions/qoFDT_FunctionContainerImpl.h"
#include "toolkit/parameters/ParamDictionary.h"
#include "toolkit/parameters/qoFDT_OnlineParameterImpl.h"
#include "toolkit/thread/Workers.h"
#include "toolkit/thread/qoFDT_ThreadManagerImpl.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

class CWorker;

class CqoFDT_BaseDTMImpl : public virtual DtmSession,
                           public virtual CqoFDTXMLHandlerImpl,
                           public IDispatchImpl<IqoFdtBaseDTM>,
                           public IDispatchImpl<IqoFdtDtmEvents>,
                           public IDispatchImpl<IDtm>,
                           public IDispatchImpl<IDtm2>,
                           public IDispatchImpl<IDtmInformation>,
                           public IDispatchImpl<IDtmInformation2>,
                           public IDispatchImpl<IDtmOnlineParameter>,
                           public IDispatchImpl<IDtmOnlineHold>,
                           public CqoFDT_PersistXXXImpl,
                           public CqoFDT_ThreadManagerImpl {
public:
    // IDtmOnlineParameter is the device class's entry.
    BEGIN_COM_MAP(CqoFDT_BaseDTMImpl)
    COM_INTERFACE_ENTRY(IqoFdtBaseDTM)
    COM_INTERFACE_ENTRY(IqoFdtDtmEvents)
    COM_INTERFACE_ENTRY(IDtm)
    COM_INTERFACE_ENTRY(IDtm2)
    COM_INTERFACE_ENTRY(IDtmInformation)
    COM_INTERFACE_ENTRY(IDtmInformation2)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_PersistXXXImpl)
    COM_INTERFACE_ENTRY(IDtmOnlineHold)
    COM_INTERFACE_ENTRY(IDtmWork)
    END_COM_MAP()

    // Language, parameters, state "up", translation. The device class calls it in its own.
    HRESULT FinalConstruct();

    // IDtm
    using CqoFDT_PersistXXXImpl::InitNew;
    HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) override;
    HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) override;
    HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) override;
    HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override;
    HRESULT ReleaseCommunication(VARIANT_BOOL* result) override;
    HRESULT PrepareToDelete(VARIANT_BOOL* result) override;
    HRESULT SetLanguage(LONG languageId, VARIANT_BOOL* result) override;
    HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) override;
    HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) override;
    HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) override;
    // IDtm2
    HRESULT Environment2(BSTR systemTag, IFdtContainer* container, BSTR frameVersion,
                         VARIANT_BOOL* result) override;
    HRESULT SystemGuiLabel(BSTR document, VARIANT_BOOL* result) override;
    // IDtmInformation, IDtmInformation2
    HRESULT GetInformation(BSTR* information) override;
    HRESULT GetDeviceIdentificationInformation(BSTR deviceType, BSTR protocolId,
                                               BSTR* identification) override;
    // IDtmOnlineParameter; the device class accepts the transfers
    HRESULT CancelAction(BSTR invokeId, VARIANT_BOOL* result) override;
    // IDtmOnlineHold
    HRESULT HoldOnline() override { return ChangeOnlineHolds(1); }
    HRESULT ReleaseOnline() override { return ChangeOnlineHolds(-1); }

    // IDtmWork
    HRESULT HaveWorkDone(std::shared_ptr<PieceOfWork> work) override;

    // IqoFdtDtmEvents
    HRESULT OnDtmEvent(VARIANT code, VARIANT data) override;

    // IqoFdtBaseDTM
    HRESULT UpdateDTMState(LONG state) override;
    HRESULT GetDTMState(LONG* state) override;
    HRESULT Broadcast(VARIANT id, VARIANT data) override;
    HRESULT GetCurLanguageId(LCID* languageId) override;
    HRESULT GetSystemTag(BSTR* systemTag) override;
    HRESULT VerifySupportedLanguages(BSTR information, BSTR* completed) override;
    HRESULT DtmDiagnosisVerify(VARIANT_BOOL* valid) override;
    HRESULT FlushDeferredErrorMessages() override;
    HRESULT SendProgress(BSTR text, SHORT percent, SHORT mode) override;
    HRESULT SetParameterUpdateList(BSTR clientId, std::span<const SParamUpdateInfo> entries) override;
    HRESULT SetValueById(DWORD paramId, VARIANT value) override;
    HRESULT GetDeviceTypes(BSTR information, BSTR* completed) override;
    HRESULT EnvPart1(BSTR systemTag, IFdtContainer* container) override;
    HRESULT EnvPart2(IFdtContainer* container) override;
    HRESULT GetString(TextOrResource source, BSTR* text) override;
    HRESULT SendStateTransition(LONG newState, LONG oldState) override;
    HRESULT SendDataSetState(VARIANT clientId) override;
    HRESULT UpdateParameterSubscription(VARIANT clientId, LONG kind) override;
    HRESULT ReportErrorText(VARIANT text) override;
    HRESULT PostApplicationClosed(VARIANT invokeId) override;
    HRESULT PostChannelFunctionChanged(VARIANT text) override;
    HRESULT SendProgressRecord(VARIANT record) override;
    HRESULT SendProgressArray(VARIANT array) override;
    HRESULT RequestUpload(VARIANT invokeId) override;
    HRESULT RequestDownload(VARIANT invokeId) override;
    HRESULT ApplyParameterArray(VARIANT pair) override;
    HRESULT EnableAuditTrailTransaction(VARIANT open) override;
    HRESULT SetUploadCancel(VARIANT cancelled) override;
    HRESULT UploadParameterList(VARIANT invokeId) override;
    HRESULT SendLockState() override;
    bool HasProtocolAddress(const ParInfo& parameter, BSTR protocolId) override;
    HRESULT SetDelaySave(VARIANT delay) override;
    HRESULT LockDataSet(LONG count) override;
    HRESULT UnlockDataSet() override;
    HRESULT ReleaseDataSet() override;
    void ReportError(const char* format, ...) override;
    bool CheckActiveConnections() override;
    HRESULT OnStateReached(LONG event) override;
    HRESULT InitNewDeviceData(VARIANT_BOOL* done) override { return NoDeviceData(done); }
    HRESULT LoadDeviceData(IStream*, VARIANT_BOOL* done) override { return NoDeviceData(done); }
    HRESULT SaveDeviceData(IStream*, VARIANT_BOOL* done) override { return NoDeviceData(done); }
    HRESULT TranslateBaseDtmMessage(LONG messageId, BSTR* text) override;
    LCID GetDefaultLanguageId() override { return kDefaultLanguage; }
    HRESULT WriteAuditTrail(const char* display, const char* descriptor) override;
    HRESULT AddDtmVariable(IXMLDOMDocument2* document, IXMLDOMNode* parent,
                           const ParInfo& parameter) override;
    HRESULT AddDtmValue(IXMLDOMDocument2* document, IXMLDOMNode* variable, const ParInfo& parameter) override;
    HRESULT AddDtmDisplay(IXMLDOMDocument2* document, IXMLDOMNode* value, const ParInfo& parameter) override;
    HRESULT GetFormatVersionString(BSTR* text) override;
    HRESULT AnalyzeFormatVersionString(BSTR text, DWORD* format, DWORD* dataVersion) override;
    HRESULT GetDataFormatVersion(DWORD* dataVersion) override;
    HRESULT FireSetDTMState() override;
    HRESULT CheckConfigVariables(VARIANT listId, BSTR* error, VARIANT_BOOL* equal) override;
    HRESULT CopyParameterList(VARIANT sourceName, VARIANT parentName, VARIANT targetName) override;
    HRESULT ReInitDevTypeParamCollection(LONG deviceTypeIndex) override;
    HRESULT InitializeDeviceType(BOOL fromStoredData) override;
    HRESULT ReleaseChannelsAndDevice() override;
    HRESULT UpdateOnlineStableEvent(LONG oldState, LONG newState) override;
    HRESULT PostStateReached(LONG oldState, LONG newState) override;
    HRESULT ReportOnlineState(LONG oldState, LONG newState) override;
    HRESULT UpdateRefreshTimer(LONG oldState, LONG newState) override;
    bool IsOwnDeviceType(IXMLDOMNode* deviceType) override;
    LONG GetDeviceTypeIndex(BSTR) override { return 0; }
    HRESULT GetDeviceTypeText(BSTR* deviceType) override;
    HRESULT InitializeChannels() override;
    HRESULT UnInitializeChannels() override;
    HRESULT GetIdentTemplatePathByNodeId(IXMLDOMNode* deviceType, BSTR protocolId, BSTR* path) override;
    HRESULT GetIdentTemplatePathByName(IXMLDOMNode* deviceType, BSTR protocolId, BSTR* path) override;
    HRESULT GetNodeXml(IXMLDOMNode* document, BSTR path, BSTR* xml) override;
    HRESULT OnDeviceTypeInitialized() override { return S_OK; }
    HRESULT OnDeviceReleased() override { return S_OK; }

    // DtmSession
    LONG State() const override { return m_eDtmState; }
    IFdtContainer* Frame() const override { return m_pFrame; }
    DWORD UserLevel() const override { return m_userLevel; }
    DWORD OperationPhase() const override { return m_operationPhase; }
    bool PrivateDialogsEnabled() const override { return m_privateDialogs; }
    bool IsDataSetLocked() const override { return m_dataSetLocked; }
    bool IsReleasing() const override { return m_releasing; }

protected:
    CqoFDT_BaseDTMImpl();
    ~CqoFDT_BaseDTMImpl();

    static constexpr LCID kDefaultLanguage = 1033;

    // --- What the device class brings ---

    // The parameters of a device type, made once per process.
    virtual const ParamDictionary& Dictionary(LONG deviceTypeIndex) = 0;
    // The same object's parts.
    CqoFDT_OnlineParameterImpl& ParameterHandler() override = 0;
    virtual CqoFDT_FunctionContainerImpl& FunctionContainer() = 0;
    virtual CqoFDT_GenericCommClientImpl& CommunicationClient() = 0;

    // Makes the parameters those of the device type that the frame chose; runs whenever the DTM is
    // configured.
    virtual void SetUpDataSet(bool isNew) { static_cast<void>(isNew); }

    // Whether the frame's question for a valid data set is about this parameter too.
    virtual bool CountsForVerify(const ParInfo& info) const {
        static_cast<void>(info);
        return true;
    }

    // --- What it can use ---

    HRESULT StartWorker(std::unique_ptr<CWorker> worker);
    HRESULT StartWork(DeviceTask task);  // which begins soon afterwards
    // Marks every stored value that breaks its limits. The first parameter that fails ends it.
    HRESULT ValidateAllParameters();
    // Sets the user level from FDT's name for it, and with it which parameters may be changed.
    HRESULT SetUserLevel(const VARIANT& name);
    // The frame calls from a notice of the state, which changes on only when that has returned: what would
    // wait for it is refused.
    bool IsAskedInsideNotice() const;
    // Has the DTM thread go online and waits for the end. False when it refuses.
    bool GoOnlineAndWait();
    // Has the DTM thread go offline. Who needs the device from now on waits until it is.
    HRESULT SendOffline();
    void ForgetVerification();
    static constexpr DWORD kGoingOnlineTimeout = 60000;  // ms
    // Between online and offline; false when that takes too long.
    bool WaitWhileStateChanges(DWORD longest = kGoingOnlineTimeout);
    // Afterwards nobody could end what still runs in the device.
    virtual void EndBeforeRelease() {}
    // Posts an upload (ETM_UPLOAD) or download to the DTM thread.
    HRESULT PostTransfer(DWORD code, BSTR invokeId, BSTR parameterPath);
    // The frame gets its channel back: that is decided, and nobody may connect from here on.
    virtual void OnCommunicationReleased() {}
    // The frame cancels a transfer, which may not have begun. False when none with this id waits here.
    virtual bool OnActionCancelled(BSTR) { return false; }

    void SetLockedElsewhere(bool locked) { m_lockedElsewhere = locked; }

    // ParameterOwner
    void ReportParameterError(const std::string& text) override { ReportError("%s", text.c_str()); }
    void AddAuditEvent(BSTR name, BSTR oldValue, BSTR newValue) override;
    void ShowProgress(BSTR text, SHORT percent, bool show) override;
    LCID GetLocale() override { return m_languageId; }

    // CqoFDTXMLHandlerImpl
    void ReportXmlProblem(const std::string& text) override { ReportError("%s", text.c_str()); }
    std::span<const char16_t* const> SchemaFiles() const override;

private:
    // CqoFDT_PersistXXXImpl
    void KeepDeviceType(const CComBSTR& deviceType) override { m_deviceType = deviceType; }
    HRESULT BeginDataSet(bool fromStream) override;

    static HRESULT NoDeviceData(VARIANT_BOOL* done) {
        *done = VARIANT_TRUE;
        return S_OK;
    }
    HRESULT ChangeOnlineHolds(int change);
    void LimitConnecting();
    void GiveUpConnecting();
    void ReleaseFrame();
    HRESULT GiveLockBack(const CComPtr<IFdtContainer>& frame);
    HRESULT MakeParameters(LONG deviceTypeIndex);
    void ClearDisplayValues();
    HRESULT CloseUserInterfaces();
    HRESULT CopyListsForDialogs();
    HRESULT TransferParamList(const VARIANT& list, BSTR invokeId, VARIANT_BOOL* success);

    LONG m_eDtmState = dsNOTHING;
    int m_connectAttempt = 0;    // counts them
    int m_stateNotices = 0;      // that hold up this thread until the frame returns from them
    int m_givesChannelBack = 0;  // the frame is being answered that it gets it
    LCID m_languageId = kDefaultLanguage;
    DWORD m_userLevel = 1;
    DWORD m_operationPhase = 0;
    bool m_privateDialogs = false;
    bool m_releasing = false;

    // The frame, from Environment to PrepareToRelease
    CComBSTR m_systemTag;
    CComPtr<IFdtContainer> m_pFrame;
    bool m_frame121 = false;  // speaks FDT 1.2.1

    CComBSTR m_deviceType;          // the fdt:DtmDeviceType element that the frame chose; empty: none yet
    bool m_parametersUsed = false;  // by an earlier data set
    bool m_loadedDataSet = false;   // the frame had stored it

    // The frame's lock on the data set
    LONG m_lockCount = 0;
    bool m_dataSetLocked = false;
    bool m_unlockPending = false;  // until the data set is stored
    bool m_lockedElsewhere = false;

    WorkerThread m_workers;

    const std::shared_ptr<ProgressTexts> m_progress = std::make_shared<ProgressTexts>();
    HANDLE m_hOnlineStable;  // neither going online nor offline

    // Errors before the DTM first runs, when the frame does not listen yet
    std::vector<CComBSTR> m_deferredErrors;
    bool m_deferErrors = true;

    // Live values by client: what each wants, and what the DTM thread has been told.
    struct Subscription {
        std::vector<SParamUpdateInfo> wanted, told;
    };
    std::optional<std::pair<DWORD, SParamUpdateInfo>> NextChange(const std::u16string& client);
    std::map<std::u16string, Subscription> m_subscriptions;
};
