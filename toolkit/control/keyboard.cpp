// Keys reach the control on two ways: from its container while it is active, and from the message mediator
// before everybody else. Pages hand back what they do not use.

#include "platform/window/controls.h"
#include "toolkit/include/ControlValues.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/ScopeExit.h"

using Control = ParameterizationControl;

namespace {

// An open list, or a button.
bool TakesEnter(HWND focus, MSG* message) {
    constexpr LRESULT kTakes = DLGC_WANTMESSAGE | DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON;
    return SendMessageA(focus, WM_GETDLGCODE, VK_RETURN, reinterpret_cast<LPARAM>(message)) & kTakes;
}

}  // namespace

HRESULT Control::StartKeyboard() {
    if (FAILED(m_mediator.CoCreateInstance(CLSID_MessageMediator))) return S_OK;  // the other way remains
    AtlAdvise(m_mediator, HeldWhileHandling(), __uuidof(_IMessageMediatorEvents), &m_mediatorConnection);
    m_mediator->Start();
    return S_OK;
}

HRESULT Control::StopKeyboard() {
    const CComPtr<IMessageMediator> mediator = std::move(m_mediator);
    if (!mediator) return S_OK;
    mediator->Stop();
    AtlUnadvise(mediator, __uuidof(_IMessageMediatorEvents), m_mediatorConnection);
    return S_OK;
}

// A field takes what is typed as a whole or not at all: half a number is another number. Who has typed into a
// locked one may go on when it has opened, however late. So it refuses all keys until that person begins
// anew, by a click, Tab, Escape or Ctrl+A, or has ended the first try by Enter.
bool Control::RefusesTyping(const MSG& message) {
    constexpr WPARAM kSelectAll = 1, kPaste = 22;  // as characters
    const bool isKey = message.message == WM_KEYDOWN, isCharacter = message.message == WM_CHAR;
    const WPARAM key = message.wParam;
    if (IsPress(message.message) || (isKey && (key == VK_TAB || key == VK_ESCAPE || key == VK_RETURN)) ||
        (isCharacter && key == kSelectAll))
        m_refusing = nullptr;
    const bool changesText =
        (isKey && key == VK_DELETE) || (isCharacter && (key >= 0x20 || key == VK_BACK || key == kPaste));
    const HWND field = GetFocus();
    if (!changesText || !controls::IsEdit(field)) return false;
    if (m_toApply || GetWindowLongA(field, GWL_STYLE) & ES_READONLY) m_refusing = field;
    return field == m_refusing;
}

// Each key needs the device, except for typing: that goes on in a field that was entered before.
void Control::OnKeyHandled(const MSG& message) {
    if (message.message != WM_KEYDOWN) return;
    m_area.ShowFocus();
    if (message.wParam == VK_TAB || !controls::IsEdit(GetFocus())) GoOnlineAgain();
}

// --- From the container, and what pages leave -------------------------------------------------------------

HRESULT Control::TranslateAccelerator(MSG* message) {
    if (!message || (!IsKeyMessage(message->message) && !IsMouseMessage(message->message)) ||
        !IsChild(m_hWnd, GetFocus()))
        return S_FALSE;
    if (RefusesTyping(*message)) return S_OK;
    if (message->message == WM_KEYDOWN && message->wParam == VK_TAB) {
        SetDefaultButton();
        const HWND button = FirstButton(false);
        if (GetKeyState(VK_SHIFT) < 0)
            SetFocus(m_tree.Window());
        else
            SetFocus(button ? button : GetNextDlgTabItem(m_hWnd, m_area.Container(), FALSE));
        return S_OK;
    }
    if (message->message == WM_KEYDOWN && message->wParam == VK_RETURN && !TakesEnter(GetFocus(), message))
        return S_OK;  // nobody closes the window while typing
    if (message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE &&
        IsChild(m_area.Container(), GetFocus()) && PageHandles(message))
        return S_OK;  // what was typed is given up
    return DialogHandles(message);
}

HRESULT Control::DialogHandles(MSG* message) {
    const CComPtr<IUnknown> alive(HeldWhileHandling());
    const HRESULT result = IsDialogMessageA(m_hWnd, message) ? S_OK : S_FALSE;
    OnKeyHandled(*message);
    return result;
}

// --- From the mediator ------------------------------------------------------------------------------------

// What the page does not use comes back to TranslateAccelerator, and must not reach it again.
bool Control::PageHandles(MSG* message) {
    if (m_pageHasKey) return false;
    const ScopedValue hasKey(m_pageHasKey, true);
    const CComPtr<IPropertyPage> page(PageAt(m_shownPage));
    const bool handled = page && page->TranslateAccelerator(message) == S_OK;
    OnKeyHandled(*message);
    return handled;
}

HRESULT Control::PreTranslateMessage(MSG* message) {
    const HWND focus = GetFocus();
    if (!message || !IsKeyMessage(message->message) || message->message == WM_KEYUP ||
        !IsWindowEnabled(m_tree.Window()) || !IsChild(m_hWnd, focus))
        return S_FALSE;
    if (RefusesTyping(*message)) return S_OK;
    const bool inPage = IsChild(m_area.Container(), focus);
    if (GetKeyState(VK_MENU) < 0) return PageHandles(message) ? S_OK : DialogHandles(message);
    if (message->message != WM_KEYDOWN) return inPage && PageHandles(message) ? S_OK : DialogHandles(message);
    switch (message->wParam) {
        case VK_RETURN:
            if (inPage && TakesEnter(focus, message)) PageHandles(message);
            return S_OK;  // nobody closes the window while typing
        case VK_ESCAPE:
            if (!inPage || !PageHandles(message))
                SendMessageA(m_hWnd, WM_COMMAND, MAKEWPARAM(IDCANCEL, BN_CLICKED), 0);
            return S_OK;
        case VK_TAB:
            return HandleTab(message, GetKeyState(VK_SHIFT) < 0, GetKeyState(VK_CONTROL) < 0)
                       ? S_OK
                       : DialogHandles(message);
        default:
            return inPage && PageHandles(message) ? S_OK : DialogHandles(message);
    }
}

// The way round: tree, page, buttons. With Ctrl to the next page.
bool Control::HandleTab(MSG* message, bool back, bool control) {
    const HWND focus = GetFocus(), tree = m_tree.Window();
    if (control) {
        m_tree.SelectNeighbour(back);
        SetFocus(tree);
        return true;
    }
    if (!back && focus == FirstButton(true)) {
        SetDefaultButton();
        SetFocus(tree);
        return true;
    }
    if (back && focus == tree) {
        SetFocus(FirstButton(true));
        return true;
    }
    const bool intoPage =
        IsChild(m_area.Container(), focus) || (back ? focus == FirstButton(false) : focus == tree);
    return intoPage && PageHandles(message);
}
