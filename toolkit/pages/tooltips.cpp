/*
 * Keeps one topmost tooltip window per control in m_windows: Set creates it at the first text that
 * is not empty and changes the text afterwards, Clear destroys the windows and forgets them.
 */
#include "toolkit/pages/Tooltips.h"

#include "platform/system/text.h"
#include "platform/window/controls.h"

void Tooltips::Set(HWND control, const std::u16string& text) {
    constexpr DWORD kStyle = WS_POPUP | TTS_NOPREFIX | TTS_ALWAYSTIP;
    constexpr LPARAM kWidth = 300;
    if (!IsWindow(control)) return;
    HWND& tip = m_windows[control];
    // A new map entry holds null, which is no window; a tip that went with its owner is made anew
    // as well.
    const bool isNew = !IsWindow(tip);
    if (isNew) {
        if (text.empty()) return;
        tip = CreateWindowExA(WS_EX_TOPMOST, "tooltips_class32", nullptr, kStyle, CW_USEDEFAULT, 0, 0, 0,
                              control, 0, nullptr, nullptr);
        SendMessageA(tip, TTM_SETMAXTIPWIDTH, 0, kWidth);
    }
    std::string narrow = ToUtf8(text);
    TOOLINFOA tool{.cbSize = sizeof tool, .uFlags = TTF_SUBCLASS, .hwnd = control, .lpszText = narrow.data()};
    SendMessageA(tip, isNew ? TTM_ADDTOOLA : TTM_UPDATETIPTEXTA, 0, reinterpret_cast<LPARAM>(&tool));
}

void Tooltips::Clear() {
    for (const auto& [control, tip] : std::exchange(m_windows, {})) {
        TOOLINFOA tool{.cbSize = sizeof tool, .hwnd = control};
        SendMessageA(tip, TTM_DELTOOLA, 0, reinterpret_cast<LPARAM>(&tool));
        DestroyWindow(tip);
    }
}
