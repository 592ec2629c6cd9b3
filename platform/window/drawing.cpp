#include "platform/window/drawing.h"

#include "platform/window/controls.h"
#include "platform/window/model.h"

DrawList DrawingOf(HWND window) {
    DrawList list;
    SendMessageA(window, WM_GETDRAWING, 0, reinterpret_cast<LPARAM>(&list));
    return list;
}

HBRUSH GroundBrushOf(HWND handle) {
    const auto window = Window::Find(handle);
    if (!window) return nullptr;
    const auto ask = [&](HWND answerer, UINT message) {
        return reinterpret_cast<HBRUSH>(SendMessageA(
            answerer, message, reinterpret_cast<WPARAM>(GetDC(handle)), reinterpret_cast<LPARAM>(handle)));
    };
    const HWND parent = GetParent(handle);
    switch (window->Kind()) {
        case WindowKind::Dialog:
            return ask(handle, WM_CTLCOLORDLG);
        case WindowKind::Edit:
            // One that cannot be edited counts as a label.
            return ask(parent, window->Enabled() && !(window->Style() & ES_READONLY) ? WM_CTLCOLOREDIT
                                                                                     : WM_CTLCOLORSTATIC);
        case WindowKind::ListBox:
            return ask(parent, WM_CTLCOLORLISTBOX);
        case WindowKind::Static:
            return ask(parent, WM_CTLCOLORSTATIC);
        default:
            return nullptr;
    }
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
