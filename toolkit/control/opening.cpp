// Opening and closing: one list of steps, forwards and backwards.

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Control = ParameterizationControl;

namespace {

constexpr LONG kOnlineParameterization = 3;  // function id

// What the pages edit, as the status line has it
constexpr DWORD kOfflineMode = 2, kOnlineMode = 4;

}  // namespace

// The order matters in both directions. ReadFunction checks the state that comes with Register and
// sets m_function and m_online, on which the displays, the function's enabling, the device and the
// pages depend. Closing runs from the bottom up, so the pages are gone before the device is let
// go, and Unregister comes last.
const Control::Step Control::kSteps[] = {
    {&Control::Register, &Control::Unregister},
    {&Control::ReadFunction, &Control::Nothing},
    {&Control::ConnectDisplays, &Control::DisconnectDisplays},
    {&Control::StartKeyboard, &Control::StopKeyboard},
    {&Control::DisableFunction, &Control::EnableFunction},
    {&Control::HoldDevice, &Control::LetGoOfDevice},
    {&Control::CreatePages, &Control::ReleasePages},
    {&Control::ShowFirstPage, &Control::HideLastPage},
};

Control::ParameterizationControl(const DtmProfile& profile, std::span<const pages::PageEntry> pages)
    : m_profile(profile), m_pageList(pages) {
    AddModuleDialogs(ThisModule().Instance(), {&kParameterizationDialog, 1});
    constexpr int kBeyondTemplate = 25;
    m_sizeExtent = {PixelsToHimetric(DialogX(kParameterizationDialog.width)),
                    PixelsToHimetric(DialogY(kParameterizationDialog.height) + kBeyondTemplate)};
}

// The profile names the control's interface at run time, so it is compared here. The three ids get
// the same IOnlineParameterizeControl pointer, with a reference that the caller owns.
HRESULT Control::AnswerIdentity(void* object, REFIID iid, void** out, DWORD_PTR) {
    auto* control = static_cast<Control*>(object);
    if (iid != IID_IUnknown && iid != IID_IDispatch && iid != control->m_profile.controlInterface)
        return S_FALSE;
    return CComPtr<IOnlineParameterizeControl>(control).CopyTo(
        reinterpret_cast<IOnlineParameterizeControl**>(out));
}

// --- What the frame calls ---------------------------------------------------------------------------------

HRESULT Control::Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    // An invoke id that is already set means that an earlier Init has got this far, so a second
    // call is refused.
    if (!dtm || SysStringLen(functionCall) == 0 || SysStringLen(invokeId) == 0 || m_invokeId.Length())
        return S_FALSE;
    const HRESULT answer = FromFrame([&] {
        m_invokeId = CComBSTR(ViewOf(invokeId));
        m_functionCall = CComBSTR(ViewOf(functionCall));
        m_dtmObject = CComQIPtr<IUnknown>(dtm);
        return Open();
    });
    if (answer != S_OK) return answer;
    *result = VARIANT_TRUE;
    return S_OK;
}

// Any answer but S_OK ends the loop, S_FALSE included. If the third step fails, m_openSteps is 3
// and Close runs DisconnectDisplays, Nothing and Unregister.
HRESULT Control::Open() {
    const CComPtr<IUnknown> alive(HeldWhileHandling());
    // PrepareToRelease refuses while this count is up, so a call that comes in during a step
    // cannot close under it.
    const ScopedCount busy(m_busy);
    HRESULT result = S_OK;
    while (result == S_OK && m_openSteps < std::size(kSteps)) {
        const Step& step = kSteps[m_openSteps++];  // is closed too when it ends half-way
        result = Guarded([&] { return (this->*step.open)(); });
        // Close clears m_dtmObject after the last step of its way back, so nothing is left to undo
        // here.
        if (!m_dtmObject) return S_FALSE;  // the frame took the window away meanwhile
    }
    m_ready = result == S_OK;
    if (m_ready) return S_OK;
    Close();
    // Init refuses as long as an id is set; clearing it lets the frame try again.
    m_invokeId.Empty();
    return result;
}

HRESULT Control::PrepareToRelease(VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    if (m_busy) return S_FALSE;
    if (!IsOpen()) return E_FAIL;
    const CComPtr<IUnknown> alive(HeldWhileHandling());
    const HRESULT answer = FromFrame([&] {
        const ScopedCount busy(m_busy);
        // With m_closing set, MayLoseChanges is skipped but MayLeaveDifferences is not. A refusal
        // resets the flag, so that it does not carry over to a later attempt.
        if ((!m_closing && !MayLoseChanges()) || !MayLeaveDifferences()) {
            m_closing = false;
            return S_FALSE;
        }
        return Close();
    });
    if (answer != S_OK) return answer;
    *result = VARIANT_TRUE;
    return S_OK;
}

// Stops at a step that cannot be closed now; the next call goes on from there.
HRESULT Control::Close() {
    m_ready = false;
    while (m_openSteps > 0) {
        // The count goes down only after success. With m_openSteps at 7 it is the turn of
        // ReleasePages; if that does not answer S_OK, the count stays 7 and the next Close calls
        // it again.
        const HRESULT result = Guarded([&] { return (this->*kSteps[m_openSteps - 1].close)(); });
        if (result != S_OK) return S_FALSE;
        // The step may have led to a nested Close that has already counted down to zero.
        if (m_openSteps > 0) --m_openSteps;
    }
    // Released after the last step, since LetGoOfDevice needs m_dtm and Unregister needs
    // m_dtmObject.
    m_dtm.Release();
    m_dtmObject.Release();
    return S_OK;
}

void Control::OnFinalMessage(HWND) {
    const OutsideWork outside;
    if (m_openSteps > 0) Close();
}

// --- The steps --------------------------------------------------------------------------------------------

// The DTM answers with its state, the user's level and language.
HRESULT Control::Register() {
    m_dtm = CComQIPtr<IqoFdtParameterHandler4>(m_dtmObject);
    const CComQIPtr<IqoFdtActiveXManagement> management(m_dtmObject);
    if (!m_dtm || !management) return S_FALSE;
    return management->SetActiveX(m_invokeId, HeldWhileHandling(), 0) == S_OK ? S_OK : S_FALSE;
}

HRESULT Control::Unregister() {
    const CComQIPtr<IqoFdtActiveXManagement> management(m_dtmObject);
    // Without this interface there is nothing to release, and S_OK lets Close finish.
    return management ? management->ReleaseActiveX(m_invokeId) : S_OK;
}

HRESULT Control::ReadFunction() {
    CComPtr<IXMLDOMDocument2> call;
    if (!TryCreateXmlDocument(m_functionCall, &call) ||
        FAILED(GetXmlNodeInt(&m_function, call, u"FDT/FDTFunctionCall/@func:functionId")))
        return S_FALSE;
    if (m_state < dsRUNNING) return E_FAIL;  // the DTM has no functions yet
    // Function 3 gives online mode 4, any other id offline mode 2.
    m_online = m_function == kOnlineParameterization;
    m_mode = m_online ? kOnlineMode : kOfflineMode;
    WriteLogLine("is opened");
    return S_OK;
}

HRESULT Control::DisableFunction() {
    const CComQIPtr<IqoFdtActiveXContainer> container(m_dtmObject);
    if (container) container->SetActiveXEnable(m_function, 0);
    return S_OK;
}

// Without communication the online functions stay disabled.
HRESULT Control::EnableFunction() {
    const CComQIPtr<IqoFdtActiveXContainer> container(m_dtmObject);
    if (container && (!m_online || m_state >= dsCOMMUNICATIONSET)) container->SetActiveXEnable(m_function, 1);
    WriteLogLine("is closed");
    return S_OK;
}

HRESULT Control::HoldDevice() {
    if (!m_online) return S_OK;
    const CComQIPtr<IDtmOnlineHold> hold(m_dtmObject);
    // Remembers whether the hold succeeded, so that LetGoOfDevice gives back just what was taken.
    m_deviceHeld = hold && SUCCEEDED(hold->HoldOnline());
    SetParamValueInt(m_dtm, 1, common::OnlinePagesOpen);
    if (m_state != dsCOMMUNICATIONSET && m_state != dsGOINGOFFLINE) return S_OK;
    const HRESULT result = SendEvent(EVENT_GO_ONLINE, CComVariant(LONG{0}));
    // A success code such as S_FALSE becomes S_OK, or Open would stop here and close again.
    return FAILED(result) ? result : S_OK;
}

HRESULT Control::LetGoOfDevice() {
    if (!m_online) return S_OK;
    const CComQIPtr<IDtmOnlineHold> hold(m_dtmObject);
    // Clearing the flag along with the test keeps a repeated call from releasing twice.
    if (hold && std::exchange(m_deviceHeld, false)) hold->ReleaseOnline();
    SetParamValueInt(m_dtm, 0, common::OnlinePagesOpen);
    return S_OK;
}
