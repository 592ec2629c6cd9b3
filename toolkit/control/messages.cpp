// What DTM and pages tell the control, and what it tells the DTM.

#include <algorithm>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/LibraryPages.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Log.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

using Control = ParameterizationControl;

namespace {

constexpr LONG kOn = 1, kOff = 2;  // fields of the status line

}  // namespace

// --- From the DTM -----------------------------------------------------------------------------------------

HRESULT Control::SetDTMState(LONG state) {
    return Guarded([&] {
        // The new state is stored before anything else happens, so that what is called below
        // already finds it. The old one only tells whether a reading may have been cut off.
        const bool wasOnline = std::exchange(m_state, state) == dsONLINE;
        const LONG shown = state == dsGOINGONLINE    ? 1
                           : state == dsONLINE       ? 2
                           : state == dsGOINGOFFLINE ? 3
                                                     : 4;
        SetStatus(kStatusDtmState, shown);
        if (state != dsONLINE) {
            SetStatus(kStatusCyclicUpdate, kOff);
            if (wasOnline) ShowReading(false);  // what was being read is not answered any more
            // Arms one reading for the next time the DTM is online. AskForReading uses it up, so
            // dsONLINE reported twice sends one event. If the control is not ready yet, the wish
            // stays.
            m_readingWanted = true;
        } else if (m_ready) {
            AskForReading();
        }
        return S_OK;
    });
}

// The line may have been lost since the window was opened; who uses it needs the device again. Nobody waits:
// the pages read their values as soon as the DTM is online. Posted, because input is handled while the DTM is
// asked: the next key must find what this click or key does, such as the focus in another field, done.
void Control::GoOnlineAgain() {
    // Only dsCOMMUNICATIONSET counts: once the DTM reports that it is going online, further clicks
    // and keys post nothing.
    if (m_online && m_ready && m_state == dsCOMMUNICATIONSET) PostMessageA(m_hWnd, kGoOnline, 0, 0);
}

LRESULT Control::OnGoOnline(UINT, WPARAM, LPARAM, BOOL&) {
    // Asked again, because the control may have changed between posting and handling.
    if (m_ready) SendEvent(EVENT_GO_ONLINE, CComVariant(LONG{0}));
    return 0;
}

void Control::AskForReading() {
    // The order matters: m_online is tested first, so an offline window leaves the wish as it is.
    if (m_online && std::exchange(m_readingWanted, false))
        SendEvent(EVENT_READ_PAGE, CComVariant(m_function));
}

// The number of the message may come in any type that converts to VT_UI4, but flags must be
// VT_BOOL. A lock message with VT_I4, for instance, gives E_INVALIDARG and leaves m_dataSetLocked
// alone. Unknown numbers give S_FALSE.
HRESULT Control::ActiveXMessage(VARIANT id, VARIANT data) {
    return Guarded([&]() -> HRESULT {
        CComVariant number;
        const HRESULT result = number.ChangeType(VT_UI4, &id);
        if (FAILED(result)) return result;
        const bool isFlag = data.vt == VT_BOOL, flag = isFlag && data.boolVal;
        switch (number.ulVal) {
            case AXM_LANGUAGE: {
                CComVariant language;
                if (FAILED(language.ChangeType(VT_I4, &data))) return E_INVALIDARG;
                return OnLanguageChanged(static_cast<LCID>(language.lVal));
            }
            case AXM_DATA_SET_LOCKED:
                if (!isFlag) return E_INVALIDARG;
                // Store refuses to write as long as this is false.
                m_dataSetLocked = flag;
                ShowMode();
                return S_OK;
            case AXM_VALUE_CHANGED:
                return OnParameterMessage(data, true);
            case AXM_DISPLAY_VALUE_CHANGED:
                return OnParameterMessage(data, false);
            case AXM_DATA_SET_STATE:
                if (data.vt != VT_UI2) return E_INVALIDARG;
                if (data.uiVal <= 3) SetStatus(kStatusDataSet, data.uiVal);
                return S_OK;
            case AXM_DATA_SET_SAVED:
                if (!isFlag) return E_INVALIDARG;
                SetStatus(5, flag ? kOn : kOff);
                return S_OK;
            case AXM_PAGE_TREE_CHANGED:
                if (m_ready) ShowTree();
                return S_OK;
            case AXM_PAGE_WAS_READ:
                RefreshStates();
                return S_OK;
            default:
                return S_FALSE;
        }
    });
}

// The data are an array of variants: the parameter's id at 0, its value at 1. The flag tells a
// stored value from one that is only displayed, and the two lead to different steps below.
HRESULT Control::OnParameterMessage(const VARIANT& data, bool stored) {
    CComVariant id, value;
    HRESULT result = data.vt == (VT_ARRAY | VT_VARIANT) ? S_OK : E_UNEXPECTED;
    if (SUCCEEDED(result)) result = GetVariantArrayElement(&id, data, 0);
    if (SUCCEEDED(result)) result = GetVariantArrayElement(&value, data, 1);
    if (FAILED(result)) return result;
    const DWORD parameter = id.ulVal;
    // Noted before m_ready is looked at, so that changes during the start are kept too. A
    // parameter stands in the list once, however often it changes.
    if (!stored && std::ranges::find(m_changedValues, parameter) == m_changedValues.end())
        m_changedValues.push_back(parameter);
    // Somebody has put it in force at the device, or another one.
    if (!stored && m_outOfForce && parameter == m_outOfForce->function.changes[0].parameter &&
        WholeNumberOf(value) > 0)
        EndOutOfForce();
    if (!m_ready) return S_OK;
    if (parameter == common::DeviceName || parameter == common::DeviceKind) {
        ShowIdentification();
    } else if (stored && parameter == common::Progress) {
        ShowTransfer();
    } else if (stored && parameter == Tables().signals.methodRuns && value.lVal <= 1) {
        // 0 enables the tree, 1 disables it, and 2 or more changes nothing. A disabled tree also
        // makes PreTranslateMessage leave all keys alone.
        EnableWindow(m_tree.Window(), value.lVal == 0);  // a method runs that speaks with the user
    }
    return S_OK;
}

HRESULT Control::OnLanguageChanged(LCID language) {
    // Kept even when nothing is shown yet; only the renewal of the texts depends on m_ready.
    m_language = language;
    if (!m_ready) return S_OK;
    ShowTree();
    ShowIdentification();
    Translate();
    return S_OK;
}

// --- From the pages ---------------------------------------------------------------------------------------

HRESULT Control::OnStatusChange(DWORD flags) {
    return Guarded([&] {
        // The PN_ codes are compared as whole numbers and return at once. Only what is none of
        // them is read as PROPPAGESTATUS bits, of which several may be set.
        switch (flags) {
            case PN_SIZE_CHANGED:
                TakeContentSize();
                return S_OK;
            case PN_READING_BEGAN:
            case PN_READING_ENDED:
                ShowReading(flags == PN_READING_BEGAN);
                return S_OK;
            case PN_CYCLIC_UPDATE_BEGAN:
                // A notice that arrives after the line has gone must not undo the "off" that
                // SetDTMState has set.
                if (m_state == dsONLINE) SetStatus(kStatusCyclicUpdate, kOn);
                return S_OK;
            case PN_CYCLIC_UPDATE_ENDED:
                SetStatus(kStatusCyclicUpdate, kOff);
                return S_OK;
            case PN_WROTE_TO_DEVICE:
                // Makes MayLeaveDifferences offer an upload. When the data set has been changed as
                // well, the upload still goes first.
                m_changedInDevice = true;
                return S_OK;
            case PN_WROTE_TO_DATA_SET:
                m_changedInDataSet = true;
                return S_OK;
            case PN_STATE_CHANGED:
                RefreshStates();
                return S_OK;
            default:
                break;
        }
        if (flags & PROPPAGESTATUS_DIRTY) {
            m_closing = false;  // more than the user has been asked about
            EnableButtons();
            TellDataSetState(true);
        }
        // One clean page is not enough: ApplyPages stores page after page, and later ones may
        // still hold changes.
        if (flags & PROPPAGESTATUS_CLEAN && !HasChanges()) {
            EnableButtons();
            TellDataSetState(false);
        }
        return S_OK;
    });
}

HRESULT Control::GetLocaleID(LCID* locale) {
    if (!locale) return E_POINTER;
    *locale = GetUserDefaultLCID();
    // This is the locale of the Windows user, not m_language, which the DTM sets. Zero counts as
    // failure.
    return *locale ? S_OK : E_FAIL;
}

// --- To the DTM -------------------------------------------------------------------------------------------

HRESULT Control::SendEvent(DWORD event, const CComVariant& data) {
    const CComQIPtr<IqoFdtDtmEvents> events(m_dtmObject);
    // ApplyPages relies on the failure code: if the transaction cannot be announced, no page is
    // applied.
    return events ? events->OnDtmEvent(CComVariant(event), data) : E_FAIL;
}

CComPtr<IDtmDevice> Control::Device() const {
    CComPtr<IDtmDevice> device;
    // The profile names the interface to ask for, and the answer is used as IDtmDevice, so that
    // interface must have the same layout. Callers have to expect null, as Store does.
    if (m_dtmObject)
        m_dtmObject->QueryInterface(m_profile.deviceInterface, reinterpret_cast<void**>(&device));
    return device;
}

LONG Control::Ask(const CComBSTR& text, const CComBSTR& title, UINT style) {
    const CComQIPtr<IqoFdtActiveXContainer> container(m_dtmObject);
    // Stays 0 when nobody can ask the user. That is neither IDYES nor IDCANCEL, so MayLoseChanges
    // then goes on as after "No".
    LONG answer = 0;
    if (container) container->UserMessage(text, title, CComVariant(style), &answer);
    return answer;
}

// Once for all that has failed, with what the device says of it.
void Control::TellTransactionError() {
    CComBSTR text = LoadUserMessage(m_dtmObject, kTransactionFailed);
    // Taking the list empties it, so the next failure starts anew. Refusals of 0 have no text and
    // get no separator: 0, 12, 15 become ": " with the text of 12, then ", " with that of 15.
    for (const char16_t* between = u": "; const UINT refusal : std::exchange(m_refusals, {})) {
        if (!refusal) continue;
        (text += between) += LoadUserMessage(m_dtmObject, refusal).View();
        between = u", ";
    }
    Ask(text, {}, MB_OK);
}

void Control::TellDataSetState(bool changed) {
    const LONG state = changed ? 2 : 1;
    // Compared first, so that a row of dirty notices writes the parameter once.
    if (m_dtm && GetParamValueInt(m_dtm, common::DataSetState) != state)
        SetParamValueInt(m_dtm, state, common::DataSetState);
}

void Control::WriteLogLine(const char* text) const {
    if (IsLogEnabled())
        WriteLogA((std::string(m_online ? "OnlineParameterization: " : "OfflineParameterization: ") + text)
                      .c_str());
}

// Has the form that ATL expects of a function in an interface map, with the control as a bare
// pointer. What it returns belongs to the DTM, so further queries on it reach the DTM and not the
// control.
HRESULT Control::AnswerTranslation(void* object, REFIID iid, void** out, DWORD_PTR) {
    const CComPtr<IUnknown> dtm(static_cast<Control*>(object)->m_dtmObject);
    return dtm ? dtm->QueryInterface(iid, out) : E_NOINTERFACE;
}

// --- What the DTM asks ------------------------------------------------------------------------------------

HRESULT Control::GetActiveXInformation(VARIANT kind, VARIANT* info) {
    if (!info) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        CComVariant number;
        const HRESULT result = number.ChangeType(VT_UI4, &kind);
        if (FAILED(result)) return result;
        if (number.ulVal == kFunctionCall) return CComVariant(m_functionCall).Detach(info);
        // For other kinds the caller's variant is left untouched.
        return number.ulVal == kParameterIds ? ListParameters(info) : S_FALSE;
    });
}

// Its own and those of all pages, which need not be open for that.
HRESULT Control::ListParameters(VARIANT* list) const {
    std::vector<ULONG> ids{common::DeviceName, common::DeviceKind, Tables().signals.methodRuns};
    for (const CLSID& id : PageClasses()) {
        CComPtr<IqoFdtActiveXInfo> page;
        CComVariant members;
        // The page is created just to be asked and released at the end of the round. One that
        // cannot be created or gives no list is passed over, and the rest are still listed.
        if (FAILED(page.CoCreateInstance(id)) ||
            FAILED(page->GetActiveXInformation(CComVariant(kParameterIds), &members)))
            continue;
        const ArrayElements<ULONG> elements(members, VT_UI4);
        // Ids that several pages name stay in the list several times.
        ids.insert(ids.end(), elements.begin(), elements.end());
    }
    CComVariant all;
    all.parray = SafeArrayCreateVector(VT_UI4, 0, static_cast<ULONG>(ids.size()));
    if (!all.parray) return E_FAIL;
    // The type is set only when the array exists, so that the variant never claims one that it
    // lacks.
    all.vt = VT_ARRAY | VT_UI4;
    for (LONG i = 0; i < static_cast<LONG>(ids.size()); ++i)
        SafeArrayPutElement(all.parray, &i, &ids[static_cast<size_t>(i)]);
    // Hands the array over to the caller, who has to clear it.
    return all.Detach(list);
}
