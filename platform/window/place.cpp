// Where windows are and how they look: place, styles, texts.

#include <algorithm>
#include <cstring>

#include "platform/system/text.h"
#include "platform/window/desktop.h"

// --- Place ------------------------------------------------------------------------------------------------

namespace {

RECT ClientOf(const Window& window) {
    const RECT& place = window.Place();
    const LONG edges = 2 * window.Edge();
    return {0, 0, std::max(place.right - place.left - edges, 0),
            std::max(place.bottom - place.top - edges, 0)};
}

// The top left corner of the client area on the screen.
POINT ClientOrigin(const Window* window) {
    POINT origin{0, 0};
    for (; window; window = window->Parent()) {
        origin.x += window->Place().left + window->Edge();
        origin.y += window->Place().top + window->Edge();
    }
    return origin;
}

}  // namespace

BOOL GetClientRect(HWND handle, RECT* rect) {
    const auto window = Window::Find(handle);
    if (!window || !rect) return FALSE;
    *rect = ClientOf(*window);
    return TRUE;
}

BOOL GetWindowRect(HWND handle, RECT* rect) {
    const auto window = Window::Find(handle);
    if (!window || !rect) return FALSE;
    const POINT origin = ClientOrigin(window->Parent());
    const RECT& place = window->Place();
    *rect = {place.left + origin.x, place.top + origin.y, place.right + origin.x, place.bottom + origin.y};
    return TRUE;
}

BOOL ClientToScreen(HWND handle, POINT* point) {
    const auto window = Window::Find(handle);
    if (!window || !point) return FALSE;
    const POINT origin = ClientOrigin(window.get());
    *point = {point->x + origin.x, point->y + origin.y};
    return TRUE;
}

BOOL ScreenToClient(HWND handle, POINT* point) {
    const auto window = Window::Find(handle);
    if (!window || !point) return FALSE;
    const POINT origin = ClientOrigin(window.get());
    *point = {point->x - origin.x, point->y - origin.y};
    return TRUE;
}

void Desktop::SetPlace(const std::shared_ptr<Window>& window, const RECT& place, UINT flags) {
    WINDOWPOS position{.hwnd = window->m_handle,
                       .hwndInsertAfter = nullptr,
                       .x = place.left,
                       .y = place.top,
                       .cx = place.right - place.left,
                       .cy = place.bottom - place.top,
                       .flags = flags};
    window->Receive(WM_WINDOWPOSCHANGING, 0, reinterpret_cast<LPARAM>(&position));
    if (!window->Alive()) return;

    const RECT oldClient = ClientOf(*window);
    const RECT newPlace{position.x, position.y, position.x + std::max(position.cx, 0),
                        position.y + std::max(position.cy, 0)};
    if (std::memcmp(&newPlace, &window->m_place, sizeof newPlace) != 0) {
        window->m_place = newPlace;
        window->Changed();
    }
    const RECT client = ClientOf(*window);
    if (client.right != oldClient.right || client.bottom != oldClient.bottom)
        window->Receive(WM_SIZE, 0, MAKELPARAM(client.right, client.bottom));
}

BOOL SetWindowPos(HWND handle, HWND, int x, int y, int width, int height, UINT flags) {
    Desktop& desktop = Desktop::Current();
    const auto window = desktop.Find(handle);
    if (!window) return FALSE;
    RECT place = window->Place();
    if (flags & SWP_NOSIZE) {
        width = place.right - place.left;
        height = place.bottom - place.top;
    }
    if (flags & SWP_NOMOVE) {
        x = place.left;
        y = place.top;
    }
    if ((flags & (SWP_NOSIZE | SWP_NOMOVE)) != (SWP_NOSIZE | SWP_NOMOVE))
        desktop.SetPlace(window, {x, y, x + std::max(width, 0), y + std::max(height, 0)}, flags);
    if (flags & (SWP_SHOWWINDOW | SWP_HIDEWINDOW)) desktop.Show(window, flags & SWP_SHOWWINDOW);
    return TRUE;
}

BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL) {
    return SetWindowPos(window, nullptr, x, y, width, height, SWP_NOZORDER | SWP_NOACTIVATE);
}

void Desktop::ScrollChildren(Window& window, int dx, int dy) {
    for (const auto& child : window.m_children) {
        RECT& place = child->m_place;
        place = {place.left + dx, place.top + dy, place.right + dx, place.bottom + dy};
        child->Changed();
    }
}

BOOL ScrollWindow(HWND handle, int dx, int dy, const RECT*, const RECT*) {
    const auto window = Window::Find(handle);
    if (!window) return FALSE;
    if (dx || dy) Desktop::Current().ScrollChildren(*window, dx, dy);
    return TRUE;
}

// --- Visibility and styles --------------------------------------------------------------------------------

void Desktop::Show(const std::shared_ptr<Window>& window, bool show) {
    if (window->Visible() == show) return;
    window->Receive(WM_SHOWWINDOW, show, 0);
    if (!window->Alive() || window->Visible() == show) return;
    window->m_style ^= WS_VISIBLE;
    window->Changed();
    // The keyboard stays where somebody can see it.
    if (!show && FocusWithin(window->m_handle)) SetFocus(Find(window->m_parent));
}

BOOL ShowWindow(HWND handle, int command) {
    Desktop& desktop = Desktop::Current();
    const auto window = desktop.Find(handle);
    if (!window) return FALSE;
    const bool before = window->Visible();
    desktop.Show(window, command != SW_HIDE);
    return before;
}

BOOL IsWindowVisible(HWND handle) {
    const auto window = Window::Find(handle);
    if (!window) return FALSE;
    for (const Window* one = window.get(); one; one = one->Parent())
        if (!one->Visible()) return FALSE;
    return TRUE;
}

BOOL IsWindowEnabled(HWND handle) {
    const auto window = Window::Find(handle);
    return window && window->Enabled();
}

void Desktop::SetStyle(const std::shared_ptr<Window>& window, int index, DWORD value) {
    DWORD& style = index == GWL_STYLE ? window->m_style : window->m_exStyle;
    STYLESTRUCT change{style, value};
    window->Receive(WM_STYLECHANGING, static_cast<WPARAM>(index), reinterpret_cast<LPARAM>(&change));
    if (!window->Alive() || style == change.styleNew) return;
    style = change.styleNew;
    window->Changed();
}

LONG GetWindowLongA(HWND handle, int index) {
    const auto window = Window::Find(handle);
    if (!window) return 0;
    switch (index) {
        case GWL_STYLE:
            return static_cast<LONG>(window->Style());
        case GWL_EXSTYLE:
            return static_cast<LONG>(window->ExStyle());
        case GWL_ID:
            return static_cast<LONG>(window->Id());
        default:
            return 0;
    }
}

LONG SetWindowLongA(HWND handle, int index, LONG value) {
    Desktop& desktop = Desktop::Current();
    const auto window = desktop.Find(handle);
    if (!window) return 0;
    const LONG before = GetWindowLongA(handle, index);
    if (index == GWL_ID)
        desktop.SetId(*window, static_cast<DWORD>(value));
    else if (index == GWL_STYLE || index == GWL_EXSTYLE)
        desktop.SetStyle(window, index, static_cast<DWORD>(value));
    return before;
}

void Desktop::SetId(Window& window, UINT_PTR id) {
    window.m_id = id;
}

// --- Texts ------------------------------------------------------------------------------------------------

namespace {

int CopyText(std::string_view text, LPSTR buffer, int size) {
    if (!buffer || size <= 0) return 0;
    std::size_t length = std::min(text.size(), static_cast<std::size_t>(size) - 1);
    while (length < text.size() && length > 0 && (text[length] & 0xC0) == 0x80) --length;  // whole characters
    std::memcpy(buffer, text.data(), length);
    buffer[length] = 0;
    return static_cast<int>(length);
}

}  // namespace

int GetClassNameA(HWND handle, LPSTR buffer, int size) {
    const auto window = Window::Find(handle);
    return CopyText(window ? window->ClassName() : std::string(), buffer, size);
}

BOOL SetWindowTextW(HWND handle, std::u16string_view text) {
    const auto window = Window::Find(handle);
    if (window) window->SetText(std::u16string(text));
    return window != nullptr;
}

BOOL SetWindowTextA(HWND window, LPCSTR text) {
    return SetWindowTextW(window, ToUtf16(text ? text : ""));
}

std::u16string WindowText(HWND handle) {
    const auto window = Window::Find(handle);
    return window ? window->Text() : std::u16string();
}

// --- Drawing ----------------------------------------------------------------------------------------------

BOOL InvalidateRect(HWND handle, const RECT*, BOOL) {
    const auto window = Window::Find(handle);
    if (window) window->Changed();
    return window != nullptr;
}
