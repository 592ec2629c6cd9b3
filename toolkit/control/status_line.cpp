// What stands above and below the pages: the device's identity, and the line that tells what is going on.

#include "platform/window/hosting.h"
#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_ValueLists.h"

using Control = ParameterizationControl;

namespace {

constexpr LONG kReading = 12345;  // of the progress field: the device is being read

// A failure shows only as a null pointer, which the callers test for. The returned pointer owns
// the reference that GetDlgControl hands out.
template <class Interface>
CComPtr<Interface> Hosted(HWND dialog, int id) {
    CComPtr<Interface> display;
    GetDlgControl(dialog, id, __uuidof(Interface), reinterpret_cast<void**>(&display));
    return display;
}

}  // namespace

// --- Both displays: a missing one is left out -------------------------------------------------------------

HRESULT Control::ConnectDisplays() {
    if (const auto status = Hosted<IqoFdtStatusControl>(m_hWnd, IDC_STATUS_LINE)) {
        constexpr LONG kProgressField = 7, kBlinks = 2, kBlinkTime = 250;
        status->AddField(kStatusProgress, kProgressField);
        status->SetBlinking(kStatusProgress, kBlinks, kBlinkTime, 0);
    }
    if (const auto display = Hosted<IqoFDTParamGroupDisplay>(m_hWnd, IDC_IDENTIFICATION)) {
        VARIANT_BOOL done = VARIANT_FALSE;
        LONG started = 0;
        display->StartBinding(&started);
        display->Connect(m_dtm, &done);
        display->AddParameter(common::DeviceName, CComBSTR(u"Device Id"), CComBSTR(u"%s"), &done);
        display->AddParameter(common::DeviceKind, CComBSTR(u"Device Category"), CComBSTR(u"%s"), &done);
    }
    ShowMode();
    // The state is known since Register, before the displays were connected, so it is passed on
    // now.
    SetDTMState(m_state);
    SetStatus(kStatusCyclicUpdate, 2);  // none yet
    // A dialog without displays must not end the opening, and Open goes on with S_OK alone.
    return S_OK;
}

HRESULT Control::DisconnectDisplays() {
    LONG done = 0;
    if (const auto display = Hosted<IqoFDTParamGroupDisplay>(m_hWnd, IDC_IDENTIFICATION))
        display->ReleaseConnection(&done);
    // The display's answer is ignored, since anything but S_OK would stop Close at this step.
    return S_OK;
}

// --- The device -------------------------------------------------------------------------------------------

void Control::ShowIdentification() {
    const auto display = Hosted<IqoFDTParamGroupDisplay>(m_hWnd, IDC_IDENTIFICATION);
    if (!display) return;
    for (const DWORD id : {common::DeviceName, common::DeviceKind}) {
        CComVariant value;
        // A value that cannot be read leaves what the display showed before.
        if (SUCCEEDED(m_dtm->GetParameterValue(CComVariant(id), &value))) display->ShowValue(id, value);
    }
}

// --- The status line --------------------------------------------------------------------------------------

void Control::SetStatus(LONG field, LONG value) {
    // Does nothing without a status line, so callers need not check for one.
    if (const auto status = Hosted<IqoFdtStatusControl>(m_hWnd, IDC_STATUS_LINE))
        status->SetStatus(field, value);
}

void Control::ShowMode() {
    constexpr LONG kOnAsked = 2;
    SetStatus(kStatusImmediateWrite, kOnAsked);
    const LONG mode = m_online ? 4 : 1, locked = m_online ? 8 : 2;
    SetStatus(kStatusMode, m_dataSetLocked ? mode : locked);
}

void Control::ShowReading(bool reading) {
    // 12345 lies outside the percentages that ShowTransfer puts in the same field, so the two
    // cannot be mixed up; the later call wins.
    SetStatus(kStatusProgress, reading ? kReading : 0);
}

// Of an upload or download, in percent; 0: none runs. Pages keep what is typed, and the buttons wait for its
// end.
void Control::ShowTransfer() {
    // Replaces what ShowReading has put there: at 40 percent the field gets 40, and without a
    // transfer 0, the same as after ShowReading(false).
    SetStatus(kStatusProgress, GetParamValueInt(m_dtm, common::Progress));
    EnableButtons();
}

// --- Language ---------------------------------------------------------------------------------------------

void Control::Translate() {
    const CComQIPtr<IqoFdtTranslation> translation(m_dtmObject);
    // Without this interface the buttons and the status line keep the texts they have.
    if (!translation) return;
    // The names are keys for the lookup and can differ from the identifiers: IDC_APPLY is looked
    // up as IDAPPLY.
    constexpr struct {
        int control;
        const char16_t* name;
    } kNames[] = {{IDOK, u"IDOK"}, {IDCANCEL, u"IDCANCEL"}, {IDC_APPLY, u"IDAPPLY"}};
    for (const auto& [control, name] : kNames) {
        CComBSTR text;
        VARIANT_BOOL found = VARIANT_FALSE;
        // For the first button the path ends in Control[@name="IDOK"]/Text. The class name, with
        // its space, is part of the key and has to match the stored texts.
        const CComBSTR path(
            FormatText(u"localization/ActiveXList/ActiveX[@classname=\"OnlineParameterize "
                       u"Ctrl\"]/Control[@name=\"%s\"]/Text",
                       name));
        // A call can succeed without finding a text; the old label then stays.
        if (SUCCEEDED(translation->Translate(path, &text, &found)) && found)
            SetWindowTextW(GetDlgItem(m_hWnd, control), text.View());
    }
    if (const auto display = Hosted<IqoFdtTranslationEvent>(m_hWnd, IDC_IDENTIFICATION))
        display->OnLanguageChanged(m_language);
    if (const auto status = Hosted<IqoFdtStatusControl>(m_hWnd, IDC_STATUS_LINE)) {
        constexpr UINT kReadingText = 101, kReadingTip = 102;
        // Ties the text to the value that ShowReading sets, so both must use kReading. The
        // messages are loaded on each call, so that they can follow a change of language.
        status->SetValueText(kStatusProgress, kReading, 0, 0, LoadUserMessage(m_dtmObject, kReadingText),
                             LoadUserMessage(m_dtmObject, kReadingTip));
        VARIANT_BOOL done = VARIANT_FALSE;
        status->Translate(translation, &done);
    }
}
