// From creation to release: the steps in which the frame prepares the object and takes leave of it.

#include "platform/window/dialog.h"
#include "toolkit/dtm/FdtMethod.h"
#include "toolkit/dtm/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Dtm = CqoFDT_BaseDTMImpl;

namespace {

// One row pairs a level's text with its number; SetUserLevel looks for an exact, case-sensitive
// match.
struct UserLevelName {
    std::u16string_view name;
    DWORD level;
};
// The numbers must rise with the rights they grant, because SetUserLevel compares them with >= and
// not bit by bit.
constexpr UserLevelName kUserLevels[] = {
    {u"observer", 1}, {u"operator", 2}, {u"maintenance", 4}, {u"planningEngineer", 8}};

}  // namespace

// A manual-reset event that starts unset: once signalled, it lets waiters through until somebody
// resets it.
Dtm::CqoFDT_BaseDTMImpl() : m_hOnlineStable(CreateEvent(nullptr, TRUE, FALSE, nullptr)) {}

Dtm::~CqoFDT_BaseDTMImpl() {
    CloseHandle(m_hOnlineStable);
}

// The schemas of the documents that every DTM meets.
std::span<const char16_t* const> Dtm::SchemaFiles() const {
    // Static, because the returned span only points at the array and has to stay valid after the
    // call.
    static constexpr const char16_t* kFiles[] = {
        u"DTMInformationSchema.xml",      u"DTMInitSchema.xml",
        u"DTMParameterSchema.xml",        u"FDTDataTypesSchema.xml",
        u"FDTApplicationIdSchema.xml",    u"DTMFunctionsSchema.xml",
        u"DTMFunctionCallSchema.xml",     u"FDTOperationPhaseSchema.xml",
        u"FDTUserInformationSchema.xml",  u"FDTUserMessageSchema.xml",
        u"FDTHARTCommunicationSchema.xml"};
    return kFiles;
}

// A failure up to the state change ends the construction. The translation comes last and is
// optional: neither its result nor its flag is looked at.
HRESULT Dtm::FinalConstruct() {
    return Guarded([&] {
        HRESULT result = Broadcast(CComVariant(AXM_LANGUAGE), CComVariant(static_cast<LONG>(m_languageId)));
        if (FAILED(result)) return result;
        ParameterHandler().AddDefinitions(Dictionary(0));
        // The persistence methods InitNew and Load accept a data set only in dsUP or dsZOMBIE, so
        // this step opens the way for them.
        result = UpdateDTMState(dsUP);
        if (FAILED(result)) return result;
        constexpr INITCOMMONCONTROLSEX kControls{sizeof kControls, 0x9FF};  // all that pages may show
        InitCommonControlsEx(&kControls);
        VARIANT_BOOL done = VARIANT_FALSE;
        if (const auto translation = Neighbour<IqoFdtDtmTranslation>(); translation)
            translation->InitializeTranslation(&done);
        return S_OK;
    });
}

// The object may have served another data set before, or have read half of a damaged one.
HRESULT Dtm::BeginDataSet(bool fromStream) {
    // The first data set needs no rebuilding. For a later one the parameters are made afresh and
    // the data-set state returns to its default.
    if (m_parametersUsed) {
        const HRESULT result = MakeParameters(0);
        if (FAILED(result)) return result;
        ParameterHandler().SetDataSetState(DATASET_DEFAULT);
    }
    // Set before anything is read, so that a load that breaks off halfway still makes the next
    // call rebuild the parameters.
    m_parametersUsed = true;
    m_lockCount = 0;
    m_dataSetLocked = m_unlockPending = m_lockedElsewhere = false;
    EnableAuditTrailTransaction(CComVariant(false));
    // PrepareToRelease leaves this set, and an object that starts again from dsZOMBIE must be able
    // to work.
    m_releasing = false;
    // Config reads this later to tell SetUpDataSet whether the data set is a new one.
    m_loadedDataSet = fromStream;
    return S_OK;
}

// --- Environment ----------------------------------------------------------------------------------------

HRESULT Dtm::Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) {
    return FdtMethod(*this, result, {E_INVALIDARG}, [&] {
        if (!systemTag || !container) return E_INVALIDARG;
        // This call brings no frame version, so the frame counts as one without release 1.
        m_frame121 = false;
        return SUCCEEDED(EnvPart1(systemTag, container)) && SUCCEEDED(EnvPart2(container)) ? S_OK : S_FALSE;
    });
}

HRESULT Dtm::Environment2(BSTR systemTag, IFdtContainer* container, BSTR frameVersion, VARIANT_BOOL* result) {
    return FdtMethod(*this, result, {E_INVALIDARG}, [&] {
        if (!systemTag || !frameVersion || !container) return E_INVALIDARG;
        // Checked before the guard below exists, so that a call refused for the wrong state does
        // not take away a frame that is already held.
        if (FAILED(EnvPart1(systemTag, container))) return S_FALSE;
        bool ready = false;
        // EnvPart1 has stored the frame by now, so each early return from here on must let go of
        // it again.
        const ScopeExit giveUp([&] {
            if (!ready) ReleaseFrame();
        });
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(frameVersion);
        if (!document || SysStringLen(systemTag) == 0) return S_FALSE;
        const auto number = [&](const char16_t* name) {
            // Starts at -1, a value that the checks below refuse for major, minor and release
            // alike.
            LONG value = -1;
            GetXmlNodeInt(&value, document,
                          (std::u16string(u"FDT/FrameVersion/fdtvers:FDTVersion/@") + name).c_str());
            return value;
        };
        const LONG release = number(u"release");
        // Accepts 1.2.0 and 1.2.1. With release 1 m_frame121 becomes true, with release 0 it stays
        // false, and 1.2.2 or 1.1.0 ends in S_FALSE with the frame released.
        if (number(u"major") != 1 || number(u"minor") != 2 || release < 0 || release > 1) return S_FALSE;
        m_frame121 = release == 1;
        const auto channels = Neighbour<IqoFdtChannelContainer4>();
        // The channels hear of release 1 before EnvPart2 starts the thread and moves the state on;
        // for release 0 they are told nothing.
        if (m_frame121 && channels) channels->Broadcast(CComVariant(AXM_FRAME_VERSION), CComVariant(LONG{1}));
        ready = SUCCEEDED(EnvPart2(container));
        return ready ? S_OK : S_FALSE;
    });
}

// Works only after InitNew or Load of the persistence part has set one of these two states. On
// success m_pFrame holds the frame and the schemas are loaded.
HRESULT Dtm::EnvPart1(BSTR systemTag, IFdtContainer* container) {
    if (m_eDtmState != dsNEWCREATED && m_eDtmState != dsEXISTINGCREATED) return E_FAIL;
    return Guarded([&]() -> HRESULT {
        // Asked before anything is stored, so this refusal leaves no trace in the object.
        if (!CComQIPtr<IDtmEvents>(container)) return E_NOINTERFACE;
        m_systemTag = CComBSTR(ViewOf(systemTag));
        m_pFrame = container;
        CComBSTR schemaFolder;
        HRESULT result = container->GetXmlSchemaPath(&schemaFolder);
        if (SUCCEEDED(result)) {
            result = InitializeSchemaCache(schemaFolder);
            if (FAILED(result))
                ReportError("InitializeSchemaCache returned 0x%X, maybe there is a problem with MSXML.",
                            result);
        }
        // Without schemas the frame is not kept, so a failed first part needs no cleaning up by
        // its callers.
        if (FAILED(result)) ReleaseFrame();
        return result;
    });
}

// Second half of both Environment calls. A stored data set already names its device type, so that
// is initialized here and the state goes from dsEXISTINGCREATED to dsRUNNING. A new one goes from
// dsNEWCREATED to dsNEWENABLED and gets its device type from InitNew.
HRESULT Dtm::EnvPart2(IFdtContainer* container) {
    return Guarded([&] {
        const bool stored = m_eDtmState == dsEXISTINGCREATED;
        HRESULT result = stored ? InitializeDeviceType(TRUE) : S_OK;
        if (FAILED(result))
            ReportError("Could not initialize according to device type: 0x%08X!", result);
        else
            result = ThreadMgr_StartThread() ? SendAndWait(ETM_POINTER_APP2, container) : E_FAIL;
        if (FAILED(result)) {
            // Also reached when the device type failed and the thread was never started, so
            // stopping has to cope with that.
            ThreadMgr_StopThread();
            ReleaseFrame();
            return result;
        }
        return UpdateDTMState(stored ? dsRUNNING : dsNEWENABLED);
    });
}

// The version flag belongs to the frame and goes with it. A second call changes nothing, which
// matters because Environment2 may release again after EnvPart2 has done so.
void Dtm::ReleaseFrame() {
    m_pFrame.Release();
    m_frame121 = false;
}

// Leads a new data set from dsNEWENABLED to dsRUNNING. Only the device type element is kept as
// text, without the document around it.
HRESULT Dtm::InitNew(BSTR deviceType, VARIANT_BOOL* result) {
    return FdtMethod(*this, result, {E_POINTER, StatesOf({dsNEWENABLED})}, [&] {
        // Errors may be held back while the object is set up; they are sent on each way out, on
        // success too.
        const ScopeExit tellWhy([&] { FlushDeferredErrorMessages(); });
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(deviceType);
        CComPtr<IXMLDOMNode> element;
        CComBSTR xml;
        // Compared with S_OK because selectSingleNode answers S_FALSE when nothing matches, and
        // element would then be null in the next call.
        if (!document || document->selectSingleNode(CComBSTR(u"FDT/fdt:DtmDeviceType"), &element) != S_OK ||
            FAILED(element->get_xml(&xml)) || xml.Length() == 0 || !IsOwnDeviceType(element))
            return S_FALSE;
        m_deviceType = xml;
        // A type that cannot be initialized is forgotten again, and the state is not moved on, so
        // the frame can try another one.
        if (FAILED(InitializeDeviceType(FALSE))) {
            m_deviceType.Empty();
            return S_FALSE;
        }
        UpdateDTMState(dsRUNNING);
        return S_OK;
    });
}

// --- Configuration --------------------------------------------------------------------------------------

// Refuses with S_OK: only the flag tells.
HRESULT Dtm::Config(BSTR userInformation, VARIANT_BOOL* result) {
    const HRESULT answer = FdtMethod(*this, result, {E_INVALIDARG, StatesOf({dsRUNNING})}, [&] {
        // The user level is settled before the state changes, so a document without a usable level
        // leaves the object in dsRUNNING.
        const CComPtr<IXMLDOMDocument2> document = LoadXMLDocument(userInformation);
        CComBSTR level;
        if (!document || FAILED(GetXmlNodeText(&level, document, u"*/FDTUserInformation/@userLevel")) ||
            FAILED(SetUserLevel(CComVariant(level))))
            return S_FALSE;
        // True for a data set made by InitNew, false for one read from a stream or property bag.
        SetUpDataSet(!m_loadedDataSet);
        UpdateDTMState(dsCONFIGURED);
        {
            DelaySaveRequests(true);
            const ScopeExit endDelay([&] { DelaySaveRequests(false); });
            // Declared after endDelay and therefore undone before it: the count falls first, then
            // the save requests are let go.
            const ScopedCount readsOff(ParameterHandler().m_deviceReadsOff);
            ParameterHandler().RelationCheckForAllParams(EVALUATE_STORED);
        }
        // Runs outside the block, when the save delay and the count have both ended.
        ParameterHandler().m_memberReferences.RunAllMemberRefServices();
        return ValidateAllParameters();
    });
    return answer == S_FALSE ? S_OK : answer;
}

// Turns the text into a number, then adjusts which parameters may be modified. A text that is not
// in the table leaves the previous level in force.
HRESULT Dtm::SetUserLevel(const VARIANT& name) {
    if (name.vt != VT_BSTR) return E_INVALIDARG;
    for (const UserLevelName& known : kUserLevels)
        if (known.name == ViewOf(name.bstrVal)) m_userLevel = known.level;

    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    for (LONG index = 0; const ParInfo* own = handler.Parameters().At(index); ++index) {
        if (own->m_dwAux1 <= 1) continue;  // for everybody, as far as its definition allows
        // With m_dwAux1 at 4, an operator (2) loses PS_MODIFIABLE, while maintenance (4) and
        // planningEngineer (8) get it. The other status bits stay as they are.
        const bool allowed = m_userLevel >= own->m_dwAux1;
        ParInfo info;
        info.m_dwStatus = allowed ? own->m_dwStatus | PS_MODIFIABLE : own->m_dwStatus & ~PS_MODIFIABLE;
        const HRESULT result = handler.SetParamAttributes(own->m_dwId, PA_STATUS, info);
        if (FAILED(result)) return result;
    }
    // Sent after the loop, so that channels and pages that look at the parameters now find the new
    // rights.
    Broadcast(CComVariant(AXM_USER_LEVEL), CComVariant(m_userLevel));
    return S_OK;
}

// Reports that something is invalid, once.
HRESULT Dtm::DtmDiagnosisVerify(VARIANT_BOOL* valid) {
    // A parameter that fails its check only clears the flag and is logged, and the loop goes on; a
    // validation that cannot be carried out ends it with its error.
    if (!valid) return E_INVALIDARG;
    return Guarded([&] {
        *valid = VARIANT_TRUE;
        CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
        for (LONG index = 0; const ParInfo* own = handler.Parameters().At(index); ++index) {
            if (!CountsForVerify(*own)) continue;
            const CComVariant id(own->m_dwId), value(own->m_vValue);
            DWORD status = 0;
            const HRESULT result = handler.ValidateParameter(id, value, &status);
            if (FAILED(result)) return result;
            if (!(status & PS_INVALID)) continue;
            *valid = VARIANT_FALSE;
            WriteLogA(FormatText("IDtmDiagnosis::Verify: parameter %s (%d) is invalid",
                                 ToUtf8(own->m_bsName.View()).c_str(), static_cast<int>(own->m_dwId))
                          .c_str());
        }
        // The log names each invalid parameter, the user gets one message. The text is passed
        // through %ls so that a percent sign in it is not read as a format.
        if (!*valid) ReportError("%ls", GetToolkitMessage(GetControllingUnknown(), 2002).m_str);
        return S_OK;
    });
}

HRESULT Dtm::ValidateAllParameters() {
    CqoFDT_ParameterHandlerImpl& handler = ParameterHandler();
    for (LONG index = 0; const ParInfo* own = handler.Parameters().At(index); ++index) {
        const HRESULT result = handler.SetParameterStatus(own->m_dwId, PS_INVALID);
        if (FAILED(result)) return result;
    }
    return S_OK;
}

// --- The end --------------------------------------------------------------------------------------------

HRESULT Dtm::PrepareToDelete(VARIANT_BOOL* result) {
    // Unlike PrepareToRelease this does not try to close open pages; it refuses while there are
    // some.
    return FdtMethod(*this, result, {E_POINTER, StatesOf({dsCONFIGURED})}, [&] {
        if (FunctionContainer().GetActiveXCount() != 0) return S_FALSE;
        UpdateDTMState(dsDESTROYED);
        return S_OK;
    });
}

// Undoes what the Environment calls set up: pages, channels and device go first, then the lock,
// the thread's frame pointer, the thread and at last the frame. A refusal comes before the state
// is touched, so the frame can ask again.
HRESULT Dtm::PrepareToRelease(VARIANT_BOOL* result) {
    const DtmStates allowed = StatesOf({dsDESTROYED, dsNEWENABLED, dsCONFIGURED});
    return FdtMethod(*this, result, {E_INVALIDARG, allowed}, [&] {
        // Bit n of allowed stands for state number n. The state is tested a second time because
        // closing the pages asks the user and waits, and it may have changed meanwhile.
        if (CloseUserInterfaces() != S_OK || !(allowed >> m_eDtmState & 1)) return S_FALSE;
        m_releasing = true;  // from here on nothing new may begin
        // In dsNEWENABLED no device type has been initialized, so there is no device to release.
        if (m_eDtmState != dsNEWENABLED && FAILED(ReleaseChannelsAndDevice())) {
            m_releasing = false;
            return S_FALSE;
        }
        CommunicationClient().SetExternalCommunication(nullptr);
        // Held for changes that the frame did not save: they end here. Inside the notice that comes next the
        // frame may forget the DTM.
        if (const CComPtr<IFdtContainer> frame = m_pFrame; frame && m_dataSetLocked) GiveLockBack(frame);
        // Needs the thread, so it has to come before the thread is stopped.
        SendThreadEvent(ETM_FRAMEEVENT_PREPAREDTORELEASE, CComVariant());
        UpdateDTMState(dsZOMBIE);
        // Takes back the pointer that EnvPart2 gave the thread and waits for that, so that the
        // thread has let go before it ends and the frame is released.
        SendAndWait(ETM_POINTER_APP2, nullptr);
        ThreadMgr_StopThread();
        ReleaseFrame();
        return S_OK;
    });
}

// Asks the user, then the frame, and gives the frame time to do it.
HRESULT Dtm::CloseUserInterfaces() {
    // 300 pauses of 100 ms allow about 30 seconds for the pages to close.
    constexpr int kAttempts = 300;
    constexpr DWORD kPause = 100;  // ms
    CqoFDT_FunctionContainerImpl& functions = FunctionContainer();
    if (functions.GetActiveXCount() == 0) return S_OK;
    LONG answer = 0;
    // A question that cannot be shown counts like a No: the pages stay open and the release is
    // refused.
    if (FAILED(functions.UserMessage(GetToolkitMessage(GetControllingUnknown(), 6001),
                                     GetToolkitMessage(GetControllingUnknown(), 6002),
                                     CComVariant(MB_YESNO | MB_ICONQUESTION), &answer)) ||
        answer == IDNO)
        return S_FALSE;
    VARIANT_BOOL closed = VARIANT_FALSE;
    if (FAILED(functions.CloseAllActiveX(&closed)) || !closed) return S_FALSE;
    // The flag only says that the request was accepted; the pages may go later, so the count
    // decides, here and in the result.
    for (int i = 0; i < kAttempts && functions.GetActiveXCount() != 0; ++i) Pause(kPause);
    return functions.GetActiveXCount() == 0 ? S_OK : S_FALSE;
}

// The device is released only after the channels; if they fail, it is left alone and
// PrepareToRelease can be repeated.
HRESULT Dtm::ReleaseChannelsAndDevice() {
    const HRESULT result = UnInitializeChannels();
    return FAILED(result) ? result : OnDeviceReleased();
}

HRESULT Dtm::InitializeChannels() {
    const auto channels = Neighbour<IqoFdtChannelContainer4>();
    if (!channels) return S_OK;
    VARIANT_BOOL done = VARIANT_FALSE;
    const HRESULT result = channels->CreateChannels(&done);
    // Success needs the flag as well: S_OK with VARIANT_FALSE becomes E_UNEXPECTED, S_OK with
    // VARIANT_TRUE stays S_OK.
    return FAILED(result) || done ? result : E_UNEXPECTED;
}

// An object without channels has nothing to release and reports success, so it does not hold up
// PrepareToRelease.
HRESULT Dtm::UnInitializeChannels() {
    const auto channels = Neighbour<IqoFdtChannelContainer4>();
    if (!channels) return S_OK;
    VARIANT_BOOL released = VARIANT_FALSE;
    const HRESULT result = channels->ReleaseChannels(&released);
    return FAILED(result) || released ? result : E_UNEXPECTED;
}
