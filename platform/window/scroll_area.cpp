#include "platform/window/scroll_area.h"

#include <algorithm>

#include "platform/platform.h"
#include "platform/window/controls.h"

namespace {

constexpr int kBar = 16;    // thickness of a scroll bar
constexpr int kMargin = 4;  // beside a field that is scrolled into view

HWND MakeBar(HWND parent, DWORD direction) {
    return CreateWindowExA(0, "ScrollBar", "", WS_CHILD | direction, CW_USEDEFAULT, 0, 0, 0, parent, 0,
                           nullptr, nullptr);
}

}  // namespace

void ScrollArea::CreateIn(HWND parent, int containerId, DWORD exStyle) {
    m_edge = exStyle & WS_EX_CLIENTEDGE ? 4 : 0;
    Create("Window", parent, nullptr, "", WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN,
           WS_EX_CONTROLPARENT);
    m_container = CreateWindowExA(exStyle | WS_EX_CONTROLPARENT, "Static", "",
                                  WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN, CW_USEDEFAULT, 0,
                                  0, 0, m_hWnd, static_cast<UINT_PTR>(containerId), nullptr, nullptr);
    m_horizontal.bar = MakeBar(m_hWnd, SBS_HORZ);
    m_vertical.bar = MakeBar(m_hWnd, SBS_VERT);
}

void ScrollArea::SetContentSize(SIZE size) {
    m_horizontal.content = size.cx;
    m_vertical.content = size.cy;
    Layout();
}

// --- Place ------------------------------------------------------------------------------------------------

LRESULT ScrollArea::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    Layout();
    if (onResized) onResized();
    return 0;
}

// A bar takes room from the other direction, which may then need its own.
void ScrollArea::Layout() {
    RECT area{};
    GetClientRect(m_hWnd, &area);
    int width = area.right, height = area.bottom;
    bool across = false, down = false;
    for (int round = 0; round < 2; ++round) {
        across = width - m_edge < m_horizontal.content;
        height = area.bottom - (across ? kBar : 0);
        down = height - m_edge < m_vertical.content;
        width = area.right - (down ? kBar : 0);
    }
    const bool room = width >= m_edge && height >= m_edge;
    MoveWindow(m_container, 0, 0, std::max(width, 0), std::max(height, 0), TRUE);
    MoveWindow(m_horizontal.bar, 0, height, width, kBar, TRUE);
    MoveWindow(m_vertical.bar, width, 0, kBar, height, TRUE);
    ShowWindow(m_horizontal.bar, across && room ? SW_SHOW : SW_HIDE);
    ShowWindow(m_vertical.bar, down && room ? SW_SHOW : SW_HIDE);

    GetClientRect(m_container, &area);
    m_horizontal.room = area.right;
    m_vertical.room = area.bottom;
    ScrollTo(m_horizontal.position, m_vertical.position);
}

// --- Scrolling --------------------------------------------------------------------------------------------

void ScrollArea::ScrollTo(int x, int y) {
    const auto move = [](Scroll& scroll, int position) {
        const int before = scroll.position;
        scroll.position = std::clamp(position, 0, std::max(scroll.content - scroll.room, 0));
        const SCROLLINFO info{.cbSize = sizeof info,
                              .fMask = SIF_RANGE | SIF_PAGE | SIF_POS,
                              .nMin = 0,
                              .nMax = scroll.content,
                              .nPage = static_cast<UINT>(scroll.room + 1),
                              .nPos = scroll.position};
        SetScrollInfo(scroll.bar, SB_CTL, &info, TRUE);
        return before - scroll.position;
    };
    const int dx = move(m_horizontal, x), dy = move(m_vertical, y);
    if (dx || dy) ScrollWindow(m_container, dx, dy, nullptr, nullptr);
}

LRESULT ScrollArea::OnScroll(UINT, WPARAM request, LPARAM bar, BOOL& handled) {
    const bool across = reinterpret_cast<HWND>(bar) == m_horizontal.bar;
    if (!across && reinterpret_cast<HWND>(bar) != m_vertical.bar) {
        handled = FALSE;  // one of a page
        return 0;
    }
    const Scroll& scroll = across ? m_horizontal : m_vertical;
    constexpr int kLine = 13;
    int position = scroll.position;
    switch (LOWORD(request)) {
        case SB_LINEUP:
            position -= kLine;
            break;
        case SB_LINEDOWN:
            position += kLine;
            break;
        case SB_PAGEUP:
            position -= scroll.room - kMargin;
            break;
        case SB_PAGEDOWN:
            position += scroll.room - kMargin;
            break;
        case SB_THUMBTRACK:
            position = HIWORD(request);
            break;
        default:
            return 0;
    }
    ScrollTo(across ? position : m_horizontal.position, across ? m_vertical.position : position);
    return 0;
}

void ScrollArea::ShowFocus() {
    const HWND focus = GetFocus();
    if (!IsChild(m_container, focus)) return;
    RECT field{}, page{};
    GetWindowRect(focus, &field);
    GetWindowRect(m_container, &page);
    const auto follow = [](const Scroll& scroll, LONG first, LONG last) {
        if (first < 0) return scroll.position + static_cast<int>(first) - kMargin;
        if (last > scroll.room) return scroll.position + static_cast<int>(last) - scroll.room + kMargin;
        return scroll.position;
    };
    ScrollTo(follow(m_horizontal, field.left - page.left, field.right - page.left),
             follow(m_vertical, field.top - page.top, field.bottom - page.top));
}
