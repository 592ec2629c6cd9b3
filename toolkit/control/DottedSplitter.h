#pragma once

// The bar between page tree and pages.

#include <functional>

#include "platform/window/splitter.h"

// Dots show where to take hold of the bar.
class DottedSplitter : public CSplitterWindow {
public:
    DottedSplitter() : CSplitterWindow(true) {}

    std::function<void()> onPress;  // of the mouse, on whatever lies inside, also when that is disabled

    BEGIN_MSG_MAP(DottedSplitter)
    MESSAGE_HANDLER(WM_GETDRAWING, OnDrawDots)
    MESSAGE_HANDLER(WM_MOUSEACTIVATE, OnMouseActivate)
    CHAIN_MSG_MAP(CSplitterWindow)
    END_MSG_MAP()

private:
    LRESULT OnDrawDots(UINT, WPARAM, LPARAM list, BOOL& handled);
    LRESULT OnMouseActivate(UINT, WPARAM, LPARAM, BOOL& handled);
};
