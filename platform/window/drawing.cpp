/*
 * Fetches a window's drawing by message and supplies one fixed system colour.
 */
#include "platform/window/drawing.h"

DrawList DrawingOf(HWND window) {
    DrawList list;
    SendMessageA(window, WM_GETDRAWING, 0, reinterpret_cast<LPARAM>(&list));
    return list;
}

COLORREF GetSysColor(int) {
    return RGB(240, 240, 240);
}
