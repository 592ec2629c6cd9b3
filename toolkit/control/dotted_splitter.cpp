/*
 * Draws grey dots on the splitter bar and tells the owner of mouse presses, while both messages
 * still go on to the base class.
 */
#include "toolkit/control/DottedSplitter.h"

#include "platform/platform.h"
#include "platform/window/drawing.h"

LRESULT DottedSplitter::OnDrawDots(UINT, WPARAM, LPARAM list, BOOL& handled) {
    constexpr int kDot = 3, kStep = 6, kMostDots = 5;
    RECT client{};
    GetClientRect(m_hWnd, &client);
    const int x = GetSplitterPos() + 1;
    // With a client height of 203 the middle is 100, and the dots begin at 88, 94, 100, 106 and
    // 112.
    const int middle = (client.bottom - kDot) / 2;
    for (int dot = -(kMostDots / 2); dot <= kMostDots / 2; ++dot) {
        const int y = middle + dot * kStep;
        reinterpret_cast<DrawList*>(list)->push_back(
            {DrawItem::Kind::Rectangle, {x, y, x + kDot, y + kDot}, RGB(128, 128, 128)});
    }
    handled = FALSE;
    return 0;
}

LRESULT DottedSplitter::OnMouseActivate(UINT, WPARAM, LPARAM, BOOL& handled) {
    if (onPress) onPress();
    handled = FALSE;
    return 0;
}
