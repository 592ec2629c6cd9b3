// The focus, and what a disabled window means for it.

#include "platform/window/desktop.h"

bool Desktop::FocusWithin(HWND window) const {
    return focus && (focus == window || IsChild(window, focus));
}

// Returns the former focus, or null when the window cannot take it. The handlers called here may
// set the focus again, so state is updated before each message.
HWND Desktop::SetFocus(const std::shared_ptr<Window>& window) {
    const HWND before = focus;
    const HWND target = window ? window->m_handle : nullptr;
    if (target == before) return before;
    if (window && (!window->Alive() || !window->EnabledWithAncestors())) return nullptr;

    focus = target;
    ++revision;
    // A nested call raises m_focusMoves further; the outer call then sees a different number and
    // does not announce a focus that has moved on.
    const std::uint64_t move = ++m_focusMoves;
    // Cleared before the message goes out, so a nested call does not send WM_KILLFOCUS to the same
    // window twice.
    const HWND told = std::exchange(m_toldFocus, nullptr);
    if (const auto old = Find(told)) {
        old->Changed();
        old->Receive(WM_KILLFOCUS, reinterpret_cast<WPARAM>(target), 0);
    }
    if (move != m_focusMoves || !window || !window->Alive()) return before;
    m_toldFocus = target;
    window->Changed();
    window->Receive(WM_SETFOCUS, reinterpret_cast<WPARAM>(before), 0);
    return before;
}

void Desktop::Enable(const std::shared_ptr<Window>& window, bool enable) {
    if (window->Enabled() == enable) return;
    window->m_style ^= WS_DISABLED;
    window->Changed();
    if (enable) return;
    // The holder may be a descendant of the window just disabled, hence the look at its ancestors.
    if (const auto holder = Find(capture); holder && !holder->EnabledWithAncestors()) {
        capture = nullptr;
        holder->Receive(WM_CANCELMODE, 0, 0);
    }
    if (focus == window->m_handle) SetFocus(nullptr);
}

HWND SetFocus(HWND handle) {
    Desktop& desktop = Desktop::Current();
    const auto window = desktop.Find(handle);
    // A null handle clears the focus; a handle that names no window changes nothing.
    return handle && !window ? nullptr : desktop.SetFocus(window);
}

HWND GetFocus() {
    return Desktop::Current().focus;
}

BOOL EnableWindow(HWND handle, BOOL enable) {
    Desktop& desktop = Desktop::Current();
    const auto window = desktop.Find(handle);
    if (!window) return FALSE;
    const bool wasDisabled = !window->Enabled();
    desktop.Enable(window, enable);
    return wasDisabled;
}
