#pragma once

// A window that shows a part of something larger, with scroll bars.

#include <functional>

#include "platform/window/owner.h"

class PLATFORM_API ScrollArea : public WindowOwner {
public:
    // The style is that of the container.
    void CreateIn(HWND parent, int containerId, DWORD exStyle);

    // The parent of what is scrolled.
    HWND Container() const { return m_container; }
    // What has to fit; a smaller area has scroll bars.
    void SetContentSize(SIZE size);
    // Scrolls until the field that has the focus can be seen.
    void ShowFocus();

    std::function<void()> onResized;

    BEGIN_MSG_MAP(ScrollArea)
    MESSAGE_HANDLER(WM_SIZE, OnSize)
    MESSAGE_HANDLER(WM_HSCROLL, OnScroll)
    MESSAGE_HANDLER(WM_VSCROLL, OnScroll)
    END_MSG_MAP()

private:
    // One direction: how far it is scrolled, and the bar that does it.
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
    int m_edge = 0;  // of the container, both sides together
    Scroll m_horizontal, m_vertical;
};
