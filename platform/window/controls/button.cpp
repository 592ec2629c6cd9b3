/*
 * Turns mouse, keyboard and program messages into presses, checks and BN_CLICKED. A press only
 * sets m_pressed; the release clears it and then calls Click, which changes the check first and
 * tells the parent last. BM_CLICK goes straight to Click, while BM_SETCHECK goes to SetCheck and
 * sends no notice. Losing the focus or WM_CANCELMODE clears m_pressed, so a release that comes
 * later does nothing.
 */
#include "platform/window/controls/button.h"

#include <algorithm>

namespace {
const WindowClass buttonClass{"Button", [] { return std::make_shared<Button>(); }};
}

std::string Button::DescribeState() const {
    return std::string(m_checked ? " checked" : "") + (Type() == BS_DEFPUSHBUTTON ? " default" : "");
}

LRESULT Button::DialogCode() const {
    switch (Type()) {
        case BS_PUSHBUTTON:
            return DLGC_BUTTON | DLGC_UNDEFPUSHBUTTON;
        case BS_DEFPUSHBUTTON:
            return DLGC_BUTTON | DLGC_DEFPUSHBUTTON;
        case BS_AUTORADIOBUTTON:
            return DLGC_BUTTON | DLGC_RADIOBUTTON;
        case BS_GROUPBOX:
            return DLGC_STATIC;
        default:
            return DLGC_BUTTON;
    }
}

void Button::SetCheck(bool checked) {
    if (checked == m_checked) return;
    m_checked = checked;
    Changed();
}

void Button::SetPressed(bool pressed) {
    if (pressed == m_pressed) return;
    m_pressed = pressed;
    Changed();
}

// The other radio buttons between two WS_GROUP marks.
void Button::UncheckOthers() {
    const Window* parent = Parent();
    if (!parent) return;
    const auto& siblings = parent->Children();
    const auto starts = [](const std::shared_ptr<Window>& one) { return (one->Style() & WS_GROUP) != 0; };
    const auto self = std::ranges::find(siblings, this, &std::shared_ptr<Window>::get);
    auto first = self;
    while (first != siblings.begin() && !starts(*first)) --first;
    // The button's own WS_GROUP mark must not end the walk, hence one <= self. With siblings A
    // (mark), B, C, D (mark) and C clicked, first goes back to A, A and B are unchecked, C is
    // skipped and D ends the loop.
    for (auto one = first; one != siblings.end() && (one <= self || !starts(*one)); ++one) {
        if (one == self || (*one)->Kind() != WindowKind::Button) continue;
        auto& button = static_cast<Button&>(**one);
        if (button.Type() == BS_AUTORADIOBUTTON) button.SetCheck(false);
    }
}

// A radio button that is already checked still notifies, and a plain BS_CHECKBOX notifies without
// changing its check. The notice comes last: the parent then reads the new check, and may destroy
// the button.
void Button::Click() {
    if (!EnabledWithAncestors() || Type() == BS_GROUPBOX) return;
    if (Type() == BS_AUTOCHECKBOX) SetCheck(!m_checked);
    if (Type() == BS_AUTORADIOBUTTON) {
        UncheckOthers();
        SetCheck(true);
    }
    NotifyParent(BN_CLICKED);
}

LRESULT Button::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_GETDLGCODE:
            return DialogCode();
        case WM_SETFOCUS:
            if (Style() & BS_NOTIFY) NotifyParent(BN_SETFOCUS);
            return 0;
        case WM_KILLFOCUS:
            SetPressed(false);
            if (Style() & BS_NOTIFY) NotifyParent(BN_KILLFOCUS);
            return 0;
        case WM_LBUTTONDBLCLK:
            // The second press of a double click is no second command.
            if (Type() == BS_PUSHBUTTON || Type() == BS_DEFPUSHBUTTON) return 0;
            [[fallthrough]];
        case WM_LBUTTONDOWN:
            // Whoever loses the focus may refuse, or disable this button.
            SetFocus(Handle());
            if (!Alive() || GetFocus() != Handle()) return 0;
            // With the capture the release arrives here even when the mouse has left the button.
            SetCapture(Handle());
            SetPressed(true);
            return 0;
        case WM_LBUTTONUP: {
            if (GetCapture() == Handle()) ReleaseCapture();
            if (!m_pressed) return 0;
            SetPressed(false);
            RECT client;
            GetClientRect(Handle(), &client);
            const int x = GET_X_LPARAM(lParam), y = GET_Y_LPARAM(lParam);
            // Captured coordinates can be negative or beyond the edge, and a release there gives
            // up the click. In a client area 75 wide, x = 74 clicks and x = 75 does not.
            if (x >= 0 && y >= 0 && x < client.right && y < client.bottom) Click();
            return 0;
        }
        case WM_CANCELMODE:
            SetPressed(false);
            return 0;
        case WM_KEYDOWN:
            if (wParam == VK_SPACE) SetPressed(true);
            return Window::OnMessage(message, wParam, lParam);
        case WM_KEYUP:
            if (wParam != VK_SPACE || !m_pressed) return 0;
            SetPressed(false);
            Click();
            return 0;
        case BM_CLICK:
            Click();
            return 0;
        case BM_GETCHECK:
            return m_checked;
        case BM_SETCHECK:
            SetCheck(wParam != 0);
            return 0;
        case BM_SETSTYLE:
            ChangeStyle(BS_TYPEMASK, static_cast<DWORD>(wParam));
            return 0;
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}
