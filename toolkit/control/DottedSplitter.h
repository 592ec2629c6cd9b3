#pragma once

// The bar between page tree and pages.

#include "platform/window/splitter.h"

// Dots show where to take hold of the bar.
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
