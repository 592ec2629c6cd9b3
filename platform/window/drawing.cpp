#include "platform/window/drawing.h"

#include "platform/window/model.h"

DrawList DrawingOf(HWND window) {
    DrawList list;
    SendMessageA(window, WM_GETDRAWING, 0, reinterpret_cast<LPARAM>(&list));
    return list;
}

COLORREF GetSysColor(int index) {
    return index == COLOR_WINDOW ? RGB(255, 255, 255) : RGB(240, 240, 240);
}

// One context for all: it has nothing of its own.
HDC GetDC(HWND) {
    static char context;
    return reinterpret_cast<HDC>(&context);
}

int ReleaseDC(HWND, HDC context) {
    return context != nullptr;
}

BOOL GetTextMetricsA(HDC context, TEXTMETRICA* metrics) {
    if (!context || !metrics) return FALSE;
    *metrics = {.tmHeight = 16, .tmAscent = 13, .tmDescent = 3, .tmAveCharWidth = 7};
    return TRUE;
}
