/*
 * Leads the user through a trim of the loop current at 4 and then at 20 mA. Continue moves m_step
 * from Start over At4, After4, At20 and After20 back to Start; Send transfers the entered current
 * and leaves the step as it is. Cancel, hiding the page or losing the connection can break in
 * while a step waits for the device. For that, m_run is raised whenever a run ends, and a step
 * that finds it changed after a device call returns without touching the page.
 */
#include "family/pages/LoopTest.h"

#include "family/ParameterIds.h"
#include "platform/window/controls.h"
#include "toolkit/include/ValueText.h"

using namespace ids;

namespace {

enum Control { Explanation = 6130, Entered = 6135, Send = 6137, Continue = 6138, Cancel = 6139 };
constexpr int kSetPoint = 6132;
// Shown together only while a current is fixed, and hidden in the steps between.
constexpr int kValues[] = {6131, 6134, kSetPoint, Entered, 6133, 6136, Send};
constexpr UINT kStartText = 824;
constexpr LONG kMilliampere = 39;

const TextForm kCurrentForm{.type = VT_R4, .format = u"%.3f"};

}  // namespace

const LoopTest::Point LoopTest::kLower{
    4, "0001", stromsollwert_4, command_67, loopCurrentUnit_67, loopCurrentSet_67, Step::At4, 825, 826};
const LoopTest::Point LoopTest::kUpper{
    20, "0002", stromsollwert_20, command_68, loopCurrentUnit_68, loopCurrentSet_68, Step::At20, 827, 828};

HRESULT LoopTest::ActiveX_Initialize(IUnknown* dtm, VARIANT_BOOL* done) {
    const HRESULT result = DevicePage::ActiveX_Initialize(dtm, done);
    if (FAILED(result)) return result;
    if (!*done) return E_FAIL;
    ShowStart();
    return S_OK;
}

// The DTM ends what runs before it disconnects, and when it is connected again.
HRESULT LoopTest::SetDTMState(LONG state) {
    // Holds a reference so that the page can't be destroyed before this method is through;
    // OnShowWindow and Finish do the same.
    const CComPtr<IPropertyPage> alive(this);
    const HRESULT result = DevicePage::SetDTMState(state);
    if (!IsDtmOnline()) {
        // Makes a step that is still waiting drop out. The device can't be reached now, so only
        // the page's own state is reset.
        ++m_run;
        m_step = Step::Start;
    }
    UpdatePageControls();
    return result;
}

void LoopTest::OnShowWindow(bool shown) {
    const CComPtr<IPropertyPage> alive(this);
    if (!shown) End();
    DevicePage::OnShowWindow(shown);
}

void LoopTest::UpdatePageControls() {
    // In the middle of a run a refresh must not replace the step's text with the start text.
    if (m_step == Step::Start) ShowStart();
}

bool LoopTest::OnControlNotice(int control, WORD code) {
    if (control == Entered && code == EN_CHANGE) UpdateButtons();
    if (control == Cancel && code == BN_CLICKED) Finish();  // also while another button runs
    return false;
}

bool LoopTest::IsButtonUsable(int control) {
    return control != Send || EnteredCurrent().vt == VT_R4;
}

HRESULT LoopTest::RunButtonCommand(int control) {
    if (control == Continue)
        Next();
    else
        Transfer(m_step == Step::At4 ? kLower : kUpper);
    // Send is visible only at the two fixed points, so a step other than At4 means the upper one.
    return S_OK;
}

// --- Steps ----------------------------------------------------------------------------------------------

void LoopTest::Next() {
    switch (m_step) {
        case Step::Start:
            return Fix(kLower);
        case Step::At4:
            return Leave(kLower, Step::After4);
        case Step::After4:
            return Fix(kUpper);
        case Step::At20:
            return Leave(kUpper, Step::After20);
        case Step::After20:
            return Finish();
    }
}

void LoopTest::Fix(const Point& point) {
    const PageCommands device(Dtm());
    const int run = m_run;
    // Set before the device is asked: End does nothing in Step::Start, so a Cancel during the wait
    // would otherwise have no effect.
    m_step = point.step;
    ShowControl(Cancel, true);
    const CommandOutcome fixed =
        BeginInDevice(device.Dtm(), FixedCurrent(device, Tables(), point.current), [&] {
            device.Set(loopCurrent, CComVariant(point.current));
            device.Set(xyz_Strom_loc2_Id, CComVariant(point.current));
            return device.Write(command_66_Id);
        });
    // Whoever ended the run has already restored the start view, which the lines below would
    // overwrite.
    if (run != m_run) return;
    if (!fixed) {
        if (EndWhatRuns(device.Dtm())) device.Tell(kTransactionFailed);
        // Ending and telling may themselves let the run change, so it is compared once more.
        if (run == m_run) Finish();
        return;
    }
    ShowText(point.fixedText);
    device.Read(command_146, point.request);
    if (run != m_run) return;
    // Both fields start from the device's own value with three decimals, such as "4.000"; the user
    // then overwrites the entered one.
    const std::u16string own = TextOfValue(device.Shown(point.ownValue), kCurrentForm);
    SetText(kSetPoint, own);
    SetText(Entered, own);
    ShowValues(true);
}

void LoopTest::Leave(const Point& point, Step next) {
    const int run = m_run;
    if (point.step == Step::At4) PageCommands(Dtm()).Read(command_3);
    if (run != m_run) return;
    ShowText(point.afterText);
    ShowValues(false);
    // Comes after the check, so a run ended during the reading stays at Start.
    m_step = next;
}

void LoopTest::Transfer(const Point& point) {
    const PageCommands device(Dtm());
    const int run = m_run;
    device.Set(point.unit, CComVariant(kMilliampere));
    device.Set(point.measured, EnteredCurrent());
    const CommandOutcome trimmed = device.Write(point.command);
    // The step remains, so the user can correct the value and send again.
    if (!trimmed && run == m_run) device.Tell(kTransactionFailed);
}

bool LoopTest::End() {
    if (m_step == Step::Start) return true;
    // Counter and step change before the device is called, so a second End arriving meanwhile
    // returns at once.
    ++m_run;
    m_step = Step::Start;
    const PageCommands device(Dtm());
    // Takes the buttons away while the device is busy ending; ShowStart brings back the
    // explanation and Continue.
    for (const int control : {Explanation, Continue, Cancel}) ShowControl(control, false);
    ShowValues(false);
    const bool ended = EndWhatRuns(device.Dtm());
    device.AcknowledgeStatus();
    ShowStart();
    return ended;
}

void LoopTest::Finish() {
    const CComPtr<IPropertyPage> alive(this);
    // If something couldn't be ended, the page stays on the start view, which then names what
    // still runs.
    if (End()) OnTrimEnded();
}

// --- What the user sees ---------------------------------------------------------------------------------

// What could not be ended stands in place of the explanation.
void LoopTest::ShowStart() {
    const std::u16string running = TextOfWhatRuns(Dtm());
    ShowControl(Explanation, true);
    ShowControl(Continue, true);
    ShowControl(Cancel, false);
    ShowValues(false);
    SetText(Explanation, running.empty() ? PageCommands(Dtm()).Text(kStartText) : running);
    if (GetFocus() == m_hWnd) SetFocus(Control(Continue));  // it was on a control that is hidden now
}

void LoopTest::ShowValues(bool show) {
    for (const int control : kValues) ShowControl(control, show);
    // Whether Send is usable depends on the entered text, so it is judged again after each change
    // of visibility.
    UpdateButtons();
}

void LoopTest::ShowText(UINT text) {
    SetText(Explanation, PageCommands(Dtm()).Text(text));
}

void LoopTest::ShowControl(int control, bool show) {
    ShowWindow(Control(control), show ? SW_SHOW : SW_HIDE);
}

// Text that isn't a number gives an empty variant, which IsButtonUsable recognises by its type and
// so keeps Send disabled.
CComVariant LoopTest::EnteredCurrent() {
    return ValueOfText(WindowText(Control(Entered)), kCurrentForm).value_or(CComVariant());
}
