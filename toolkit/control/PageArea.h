#pragma once

// Where the pages stand: a window that shows one of them, with scroll bars when the page is larger.

#include <functional>

#include "platform/window/splitter.h"

class PageArea : public WindowOwner {
public:
    void CreateIn(HWND parent);

    // The parent of all pages.
    HWND Container() const { return m_container; }
    // The size of the page that is shown.
    void SetContentSize(SIZE size);
    // Scrolls until the field that has the focus can be seen.
    void ShowFocus();

    std::function<void()> onResized;

    BEGIN_MSG_MAP(PageArea)
    MESSAGE_HANDLER(WM_SIZE, OnSize)
    MESSAGE_HANDLER(WM_HSCROLL, OnScroll)
    MESSAGE_HANDLER(WM_VSCROLL, OnScroll)
    END_MSG_MAP()

private:
    // One direction: how far the page is scrolled, and the bar that does it.
    struct Scroll {
        HWND bar = nullptr;
        int position = 0;
        int content = 0;
        int room = 0;
    };

    LRESULT OnSize(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnScroll(UINT, WPARAM request, LPARAM bar, BOOL&);
    void Layout();
    void ScrollTo(int x, int y);

    HWND m_container = nullptr;
    Scroll m_horizontal, m_vertical;
};

// Between page tree and pages; dots show where to take hold of the bar.
class DottedSplitter : public CSplitterWindow {
public:
    DottedSplitter() : CSplitterWindow(true) {}

    BEGIN_MSG_MAP(DottedSplitter)
    MESSAGE_HANDLER(WM_GETDRAWING, OnDrawDots)
    CHAIN_MSG_MAP(CSplitterWindow)
    END_MSG_MAP()

private:
    LRESULT OnDrawDots(UINT, WPARAM, LPARAM list, BOOL& handled);
};
