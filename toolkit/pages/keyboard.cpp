// Keys: inside the page like in any dialog, and across its borders together with the frame.

#include "platform/window/input.h"
#include "toolkit/include/ControlValues.h"
#include "toolkit/include/DevicePage.h"

namespace {

bool IsToggle(HWND button) {
    const DWORD type = static_cast<DWORD>(GetWindowLongA(button, GWL_STYLE)) & BS_TYPEMASK;
    return type == BS_AUTORADIOBUTTON || type == BS_AUTOCHECKBOX;
}

// The letter behind the "&"; 0 when none is marked.
char16_t MarkedLetter(HWND window) {
    const std::u16string text = WindowText(window);
    for (size_t at = text.find(u'&'); at != text.npos && at + 1 < text.size(); at = text.find(u'&', at + 2))
        if (text[at + 1] != u'&')
            return text[at + 1] >= u'a' && text[at + 1] <= u'z' ? text[at + 1] - 0x20 : text[at + 1];
    return 0;
}

}  // namespace

// The button that Return presses is drawn so while it has the focus.
void DevicePage::SetDefaultButton(HWND button, bool isDefault) {
    const DWORD type = static_cast<DWORD>(GetWindowLongA(button, GWL_STYLE)) & BS_TYPEMASK;
    if (type != BS_PUSHBUTTON && type != BS_DEFPUSHBUTTON) return;
    SendMessageA(button, BM_SETSTYLE, isDefault ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON, TRUE);
}

HRESULT DevicePage::TranslateAccelerator(MSG* message) {
    if (!message) return E_POINTER;
    return Guarded([&] {
        const CComPtr<IPropertyPage> alive(this);
        if (PreTranslateAccelerator(message)) return S_OK;
        const CComPtr<IPropertyPageSite> site(m_pPageSite);
        return site && site->TranslateAccelerator(message) == S_OK ? S_OK : S_FALSE;
    });
}

// The direct child of the page that has the focus, itself or inside; null when the focus is elsewhere.
HWND DevicePage::ChildWithFocus() const {
    HWND child = GetFocus();
    while (child && GetParent(child) != m_hWnd) child = GetParent(child);
    return child;
}

// True: the page has used the message.
bool DevicePage::PreTranslateAccelerator(MSG* message) {
    if (!m_hWnd || !IsKeyMessage(message->message)) return false;
    if (message->message == WM_SYSKEYDOWN && !ChildWithFocus()) return FollowMnemonic(message);
    if (message->message != WM_KEYDOWN) return ChildWithFocus() && IsPageDialogMessage(message);

    const bool back = GetKeyState(VK_SHIFT) < 0;
    const HWND focus = GetFocus();
    const HWND first = GetNextDlgTabItem(m_hWnd, nullptr, FALSE),
               last = GetNextDlgTabItem(m_hWnd, nullptr, TRUE);
    m_enteredByKeyboard = false;
    if (!ChildWithFocus()) {
        if (message->wParam == VK_ESCAPE && focus == m_hWnd)
            return true;  // its field has given way to another
        if (message->wParam != VK_TAB || !first) return false;
        m_enteredByKeyboard = true;
        SendMessageA(m_hWnd, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(back ? last : first), TRUE);
        return true;
    }
    const LRESULT wants =
        SendMessageA(focus, WM_GETDLGCODE, message->wParam, reinterpret_cast<LPARAM>(message));
    const bool isButton = controls::IsClass(focus, "Button");
    switch (message->wParam) {
        case VK_CANCEL:
        case VK_ESCAPE:
            if (SendMessageA(focus, CB_GETDROPPEDSTATE, 0, 0) && controls::IsClass(focus, "ComboBox"))
                return IsPageDialogMessage(message);
            GiveUpTyped(focus);
            DispatchMessageA(message);  // the next letter begins another name in a list
            return true;
        case VK_TAB:
            if (!(wants & DLGC_WANTTAB) && focus == (back ? first : last)) return false;  // on to the frame
            m_enteredByKeyboard = true;
            return IsPageDialogMessage(message);
        case VK_RETURN: {
            const bool isOpenList = wants & DLGC_WANTMESSAGE;
            return (isOpenList || (isButton && !IsToggle(focus))) && IsPageDialogMessage(message);
        }
        default:
            return IsPageDialogMessage(message);
    }
}

// What a control hosts may want the message before the dialog does.
bool DevicePage::IsPageDialogMessage(MSG* message) {
    const HWND child = ChildWithFocus();
    if (child && SendMessageA(child, WM_FORWARDMSG, 0, reinterpret_cast<LPARAM>(message)) == 1) return true;
    return IsDialogMessageA(m_hWnd, message);
}

// Alt and a marked letter lead into the page from outside.
bool DevicePage::FollowMnemonic(MSG* message) {
    for (HWND child = GetWindow(m_hWnd, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (!IsWindowVisible(child) || !IsWindowEnabled(child) || MarkedLetter(child) != message->wParam)
            continue;
        const bool isStop = static_cast<DWORD>(GetWindowLongA(child, GWL_STYLE)) & WS_TABSTOP;
        const HWND target = isStop ? child : GetNextDlgTabItem(m_hWnd, child, FALSE);
        if (!target) return false;
        SetFocus(target);
        if (controls::IsClass(target, "Button")) SendMessageA(target, BM_CLICK, 0, 0);
        return true;
    }
    return false;
}
