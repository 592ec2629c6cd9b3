#include "family/pages/LoopTest.h"

#include "family/ParameterIds.h"
#include "platform/window/controls.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ValueText.h"

using namespace ids;

namespace {

enum Control {
    Begin = 4355,
    Explanation = 6130,
    Entered = 6135,
    Send = 6137,
    Continue = 6138,
    Cancel = 6139
};
constexpr int kSetPoint = 6132;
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
    ShowStart(kStartText);
    return S_OK;
}

HRESULT LoopTest::SetDTMState(LONG state) {
    const CComPtr<IPropertyPage> alive(this);
    const HRESULT result = DevicePage::SetDTMState(state);
    const bool isOnline = state == dsONLINE;
    const bool wasLeftFixed = m_fixed && m_step == Step::Start && !m_waits;  // the line was lost
    if (!isOnline || wasLeftFixed) End(isOnline);
    return result;
}

void LoopTest::OnShowWindow(bool shown) {
    const CComPtr<IPropertyPage> alive(this);
    if (!shown) {
        End(true);
        if (m_fixed) PageCommands(Dtm()).Tell(kTransactionFailed);  // nobody reads the page any more
    }
    DevicePage::OnShowWindow(shown);
}

bool LoopTest::OnControlNotice(int control, WORD code) {
    if (control == Entered && code == EN_CHANGE) {
        EnableWindow(Control(Send), !m_waits && EnteredCurrent().vt == VT_R4);
        return true;
    }
    if (code != BN_CLICKED) return false;
    if (control == Cancel) End(false);
    if (control == Begin) ShowStart(kStartText);
    if (control == Continue && !m_waits) Next();
    if (control == Send && !m_waits) {
        if (m_step == Step::At4) Transfer(kLower);
        if (m_step == Step::At20) Transfer(kUpper);
    }
    return control == Cancel || control == Begin || control == Continue || control == Send;
}

// --- Steps ----------------------------------------------------------------------------------------------

void LoopTest::Next() {
    if (!Dtm() || !IsDtmOnline()) return;
    const CComPtr<IPropertyPage> alive(this);
    const ScopedValue waits(m_waits, true);
    EnableWindow(Control(Continue), FALSE);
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
            return End(false);
    }
}

void LoopTest::Fix(const Point& point) {
    const PageCommands device(Dtm());
    const int run = m_run;
    ShowControl(Cancel, true);
    m_fixed = true;
    device.Set(loopCurrent, CComVariant(point.current));
    device.Set(xyz_Strom_loc2_Id, CComVariant(point.current));
    const CommandOutcome fixed = device.Write(command_66_Id);
    if (run != m_run) return;
    if (!fixed) {
        device.Tell(kTransactionFailed);
        if (run == m_run) End(false);
        return;
    }
    ShowText(point.fixedText);
    device.Read(command_146, point.request);
    if (run != m_run) return;
    const std::u16string own = TextOfValue(device.Shown(point.ownValue), kCurrentForm);
    SetText(kSetPoint, own);
    SetText(Entered, own);
    ShowValues(true);
    m_step = point.step;
    EnableWindow(Control(Continue), TRUE);
}

void LoopTest::Leave(const Point& point, Step next) {
    const int run = m_run;
    if (point.step == Step::At4) PageCommands(Dtm()).Read(command_3);
    if (run != m_run) return;
    ShowText(point.afterText);
    ShowValues(false);
    m_step = next;
    EnableWindow(Control(Continue), TRUE);
}

void LoopTest::Transfer(const Point& point) {
    const CComVariant measured = EnteredCurrent();
    if (measured.vt != VT_R4 || !Dtm()) return;
    const CComPtr<IPropertyPage> alive(this);
    const PageCommands device(Dtm());
    const int run = m_run;
    {
        const ScopedValue waits(m_waits, true);
        EnableWindow(Control(Send), FALSE);
        EnableWindow(Control(Continue), FALSE);
        device.Set(point.unit, CComVariant(kMilliampere));
        device.Set(point.measured, measured);
        const CommandOutcome trimmed = device.Write(point.command);
        if (run != m_run) return;
        if (!trimmed) device.Tell(kTransactionFailed);
        if (run != m_run) return;
    }
    EnableWindow(Control(Send), EnteredCurrent().vt == VT_R4);
    EnableWindow(Control(Continue), TRUE);
}

void LoopTest::End(bool leaving) {
    if (!m_fixed && m_step == Step::Start) return;
    const CComPtr<IPropertyPage> alive(this);
    ++m_run;
    m_step = Step::Start;
    const bool wasFixed = std::exchange(m_fixed, false);
    const PageCommands device(Dtm());
    for (const int control : {Explanation, Continue, Cancel}) ShowControl(control, false);
    ShowValues(false);
    const bool released = !wasFixed || ReleaseCurrent(device);
    m_fixed = !released;
    device.AcknowledgeStatus();
    // The user must know that the output may still hold a current.
    ShowStart(released ? kStartText : kTransactionFailed);
    if (released && !leaving) LeavePage();
}

void LoopTest::LeavePage() {
    CComPtr<IOnlineParameterizeControl> control;
    if (m_pPageSite)
        m_pPageSite->QueryInterface(Model().profile.controlInterface, reinterpret_cast<void**>(&control));
    if (control) control->SetTreeRoot();
}

bool LoopTest::ReleaseCurrent(const PageCommands& device) {
    const CComVariant nothing(0.0f);
    const CommandOutcome fixed = device.WriteLast(command_66_Id, xyz_Strom_loc2_Id, nothing);
    const CommandOutcome released = device.WriteLast(command_40, loopCurrent, nothing);
    return fixed || released;
}

// --- What the user sees ---------------------------------------------------------------------------------

void LoopTest::ShowStart(UINT text) {
    ShowControl(Begin, false);
    ShowControl(Explanation, true);
    ShowControl(Continue, true);
    ShowControl(Cancel, false);
    ShowValues(false);
    EnableWindow(Control(Continue), TRUE);
    ShowText(text);
}

void LoopTest::ShowValues(bool show) {
    for (const int control : kValues) ShowControl(control, show);
    EnableWindow(Control(Send), show && EnteredCurrent().vt == VT_R4);
}

void LoopTest::ShowText(UINT text) {
    SetText(Explanation, PageCommands(Dtm()).Text(text));
}

void LoopTest::ShowControl(int control, bool show) {
    ShowWindow(Control(control), show ? SW_SHOW : SW_HIDE);
}

CComVariant LoopTest::EnteredCurrent() {
    return ValueOfText(WindowText(Control(Entered)), kCurrentForm).value_or(CComVariant());
}
