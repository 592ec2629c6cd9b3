/*
 * Carries messages through the windows and keeps track of their changes. Receive offers a message
 * to the window's owner and then to its class, whose default passes some kinds up to the parent's
 * Receive; notifications enter the parent the same way. Handles, capture, log and revision counter
 * live in the thread's Desktop. An owner and a window are tied one to one by Attach and loosened
 * by Detach.
 */
#include "platform/window/model.h"

#include "platform/system/text.h"
#include "platform/window/controls.h"
#include "platform/window/desktop.h"

Window::~Window() = default;

std::shared_ptr<Window> Window::Find(HWND handle) {
    return Desktop::Current().Find(handle);
}

Window* Window::Parent() const {
    // The pointer does not hold the parent; it is good only until something may destroy that
    // window.
    return m_parent ? Desktop::Current().Find(m_parent).get() : nullptr;
}

bool Window::EnabledWithAncestors() const {
    for (const Window* one = this; one; one = one->Parent())
        if (!one->Enabled()) return false;
    return true;
}

int Window::Edge() const {
    // The client edge wins when both bits are set.
    return m_exStyle & WS_EX_CLIENTEDGE ? 2 : m_exStyle & WS_EX_STATICEDGE ? 1 : 0;
}

void Window::Changed() {
    // The counter is the thread's, so one window's numbers may jump: two windows changed in turn
    // get 8 and 9.
    m_revision = ++Desktop::Current().revision;
}

void Window::ChangeStyle(DWORD mask, DWORD value) {
    // Bits outside the mask stay: style 1010 with mask 0011 and value 0101 becomes 1001.
    const DWORD style = (m_style & ~mask) | (value & mask);
    if (style == m_style) return;
    m_style = style;
    Changed();
}

void Window::SetText(std::u16string text) {
    if (text == m_text) return;
    m_text = std::move(text);
    Changed();
}

LRESULT Window::Receive(UINT message, WPARAM wParam, LPARAM lParam) {
    const auto held = shared_from_this();  // a handler may close the window
    if (auto* log = Desktop::Current().log) log->push_back({m_handle, m_id, message, wParam, lParam});
    // Holds the object that the owner names until the message is done, as a handler may drop the
    // last other reference.
    const CComPtr<IUnknown> object(m_owner ? m_owner->HeldWhileHandling() : nullptr);
    LRESULT result = 0;
    if (m_owner && m_owner->ProcessWindowMessage(m_handle, message, wParam, lParam, result)) return result;
    // A null handle means that the owner's handler has ended the window, so its class must not act
    // any more.
    return m_handle ? OnMessage(message, wParam, lParam) : 0;
}

LRESULT Window::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    Window* parent = Parent();
    switch (message) {
        case WM_MOUSEACTIVATE:
            return parent ? parent->Receive(message, wParam, lParam) : MA_ACTIVATE;
        case WM_SETCURSOR:
        case WM_HELP:
        case WM_MOUSEWHEEL:
            return parent ? parent->Receive(message, wParam, lParam) : 0;
        case WM_KEYDOWN:
            // Goes through Receive, not straight up, so this window's own owner sees the help
            // request first.
            return wParam == VK_F1 ? Receive(WM_HELP, 0, 0) : 0;
        case INPUT_RESIZE:
            // The top left corner stays; the message brings width and height.
            return MoveWindow(m_handle, m_place.left, m_place.top, static_cast<int>(wParam),
                              static_cast<int>(lParam), TRUE);
        default:
            return 0;
    }
}

LRESULT Window::NotifyParent(WORD code) {
    Window* parent = Parent();
    if (!parent) return 0;
    // The id is cut to 16 bits here, while WM_NOTIFY carries it whole.
    return parent->Receive(WM_COMMAND, MAKEWPARAM(static_cast<WORD>(m_id), code),
                           reinterpret_cast<LPARAM>(m_handle));
}

LRESULT Window::NotifyParent(NMHDR& notice, int code) {
    Window* parent = Parent();
    if (!parent) return 0;
    // Overwrites the header, which may be the start of a larger structure; the fields behind it
    // stay as the class filled them.
    notice = {m_handle, m_id, static_cast<UINT>(code)};
    return parent->Receive(WM_NOTIFY, m_id, reinterpret_cast<LPARAM>(&notice));
}

std::vector<std::shared_ptr<Window>> TopLevelWindows() {
    // Returns a copy, so a caller can go through it while windows open and close.
    return Desktop::Current().topLevel;
}

std::uint64_t WindowsRevision() {
    return Desktop::Current().revision;
}

HWND GetCapture() {
    return Desktop::Current().capture;
}

// --- Owners -----------------------------------------------------------------------------------------------

WindowOwner::~WindowOwner() {
    // Without this the window would keep a pointer to a dead owner.
    UnsubclassWindow();
}

BOOL WindowOwner::ProcessWindowMessage(HWND, UINT, WPARAM, LPARAM, LRESULT&, DWORD) {
    return FALSE;
}

HWND WindowOwner::Create(LPCSTR className, HWND parent, const RECT* rect, LPCSTR text, DWORD style,
                         DWORD exStyle, UINT_PTR id) {
    // Without a rectangle the left is CW_USEDEFAULT, and width and height come out as 0.
    const RECT place = rect ? *rect : RECT{CW_USEDEFAULT, 0, CW_USEDEFAULT, 0};
    return CreateWindowExA(exStyle, className, text, style, place.left, place.top, place.right - place.left,
                           place.bottom - place.top, parent, id, nullptr, this);
}

BOOL WindowOwner::SubclassWindow(HWND handle) {
    const auto window = Window::Find(handle);
    // Refuses a window that has an owner and an owner that has a window.
    if (!window || window->m_owner || m_hWnd) return FALSE;
    Desktop::Current().Attach(*window, *this);
    return TRUE;
}

HWND WindowOwner::UnsubclassWindow() {
    const HWND handle = m_hWnd;
    if (const auto window = handle ? Window::Find(handle) : nullptr) Desktop::Current().Detach(*window);
    // Cleared even when the window is already gone, so a second call returns null.
    m_hWnd = nullptr;
    return handle;
}
