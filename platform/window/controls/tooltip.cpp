/*
 * Keeps a tip for one tool at a time and finds the tip of a given window. The TTM_ messages set
 * m_tool and the text; TipOf compares that tool with the window whose popups it searches.
 */
#include "platform/window/controls/tooltip.h"

#include "platform/system/text.h"

namespace {
const WindowClass tooltipClass{"tooltips_class32", [] { return std::make_shared<Tooltip>(); }};
}

LRESULT Tooltip::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const auto* tool = reinterpret_cast<const TOOLINFOA*>(lParam);
    switch (message) {
        case TTM_ADDTOOLA:
        case TTM_UPDATETIPTEXTA:
            // Adding replaces whatever tool was there, while an update must name the present one.
            if (!tool || (message == TTM_UPDATETIPTEXTA && tool->hwnd != m_tool)) return FALSE;
            m_tool = tool->hwnd;
            SetText(ToUtf16(tool->lpszText ? tool->lpszText : ""));
            return TRUE;
        case TTM_DELTOOLA:
            if (!tool || tool->hwnd != m_tool) return FALSE;
            m_tool = nullptr;
            SetText({});
            return TRUE;
        case TTM_SETMAXTIPWIDTH:
            // Answers the width that was set before, -1 at first.
            return std::exchange(m_width, static_cast<int>(lParam));
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}

std::u16string TipOf(HWND handle) {
    const auto window = Window::Find(handle);
    if (!window) return {};
    for (const HWND popup : window->Popups()) {
        const auto found = Window::Find(popup);
        // A popup may be a tooltip for some other window, so the tool has to match too.
        if (found && found->Kind() == WindowKind::Tooltip && static_cast<Tooltip&>(*found).Tool() == handle)
            return found->Text();
    }
    return {};
}
