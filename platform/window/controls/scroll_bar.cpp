/*
 * Holds the range, page and position of a scroll bar and passes a person's scrolling on to the
 * parent. INPUT_SCROLL leads to Request, which sends WM_VSCROLL or WM_HSCROLL but leaves nPos
 * alone. The bar moves when SetScrollInfo reaches Set.
 */
#include "platform/window/controls/scroll_bar.h"

#include <algorithm>

namespace {

const WindowClass scrollBarClass{"ScrollBar", [] { return std::make_shared<ScrollBar>(); }};

std::shared_ptr<ScrollBar> FindBar(HWND handle) {
    const auto window = Window::Find(handle);
    if (!window || window->Kind() != WindowKind::ScrollBar) return nullptr;
    return std::static_pointer_cast<ScrollBar>(window);
}

}  // namespace

std::string ScrollBar::DescribeState() const {
    return " at " + std::to_string(m_info.nPos) + " of " + std::to_string(m_info.nMin) + " to " +
           std::to_string(Last());
}

// A range of 0 to 100 with a page of 10 ends at 91, where the page covers 91 to 100. A page larger
// than the range gives nMin.
int ScrollBar::Last() const {
    const int page = static_cast<int>(m_info.nPage);
    return std::max(page > 0 ? m_info.nMax - page + 1 : m_info.nMax, m_info.nMin);
}

int ScrollBar::Set(const SCROLLINFO& info) {
    if (info.fMask & SIF_RANGE) {
        m_info.nMin = info.nMin;
        m_info.nMax = std::max(info.nMax, info.nMin);
    }
    if (info.fMask & SIF_PAGE) m_info.nPage = info.nPage;
    if (info.fMask & SIF_POS) m_info.nPos = info.nPos;
    // Done whatever the mask says, after range and page are stored, because new limits can leave
    // the old position outside.
    m_info.nPos = std::clamp(m_info.nPos, m_info.nMin, Last());
    m_info.nTrackPos = m_info.nPos;
    Changed();
    return m_info.nPos;
}

void ScrollBar::Request(WORD request, int position) {
    Window* parent = Parent();
    if (!parent) return;
    // The message has room for 16 bits of the position; the full value can be read from nTrackPos
    // through GetScrollInfo.
    if (request == SB_THUMBTRACK) m_info.nTrackPos = position;
    parent->Receive(Vertical() ? WM_VSCROLL : WM_HSCROLL, MAKEWPARAM(request, static_cast<WORD>(position)),
                    reinterpret_cast<LPARAM>(Handle()));
}

LRESULT ScrollBar::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != INPUT_SCROLL) return Window::OnMessage(message, wParam, lParam);
    Request(static_cast<WORD>(wParam), static_cast<int>(lParam));
    return 0;
}

int SetScrollInfo(HWND handle, int, const SCROLLINFO* info, BOOL) {
    const auto bar = FindBar(handle);
    return bar && info ? bar->Set(*info) : 0;
}

BOOL GetScrollInfo(HWND handle, int, SCROLLINFO* info) {
    const auto bar = FindBar(handle);
    if (!bar || !info) return FALSE;
    // All fields are filled whatever the mask asks for, but the caller gets its own mask back.
    const UINT mask = info->fMask;
    *info = bar->Info();
    info->fMask = mask;
    return TRUE;
}
