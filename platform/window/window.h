#pragma once

// The calls through which programs handle windows.
//
// Windows are objects of the platform and need no display: a view mirrors them (model.h) and returns what a
// person does (input.h). They belong to the thread that made them; other threads find nothing behind their
// handles. A handle is never used again. Calls on a null or dead handle do nothing and answer 0.
//
// Rectangles are in pixels at 96 dpi. A child stands in the client area of its parent. Texts are kept as
// UTF-16; narrow texts are UTF-8.

#include <string>

#include "platform/window/constants.h"

struct RECT {
    LONG left;
    LONG top;
    LONG right;
    LONG bottom;
};
struct SIZE {
    LONG cx;
    LONG cy;
};

struct NMHDR {
    HWND hwndFrom;
    UINT_PTR idFrom;
    UINT code;
};
// WM_WINDOWPOSCHANGING: the handler may change where the window goes.
struct WINDOWPOS {
    HWND hwnd;
    HWND hwndInsertAfter;
    int x, y, cx, cy;
    UINT flags;
};
// WM_STYLECHANGING: the handler may change the new style.
struct STYLESTRUCT {
    DWORD styleOld;
    DWORD styleNew;
};

class WindowOwner;

// --- Life -------------------------------------------------------------------------------------------------

// The class name counts in any case; an unknown one gives null. The new window goes behind its siblings: the
// first child is on top and first in the tab order. WM_CREATE (lParam 0) and the first WM_SIZE arrive before
// this returns. CW_USEDEFAULT as x gives a child 0, 0, 0, 0. For a popup `parent` is the window that it goes
// with. `owner` gets the window's messages before its class, from the first on (owner.h).
PLATFORM_API HWND CreateWindowExA(DWORD exStyle, LPCSTR className, LPCSTR text, DWORD style, int x, int y,
                                  int width, int height, HWND parent, UINT_PTR id, HINSTANCE instance,
                                  WindowOwner* owner);
// WM_DESTROY to the window, then to its children. What held the focus gives it to the parent.
PLATFORM_API BOOL DestroyWindow(HWND window);
PLATFORM_API BOOL IsWindow(HWND window);

// --- Messages ---------------------------------------------------------------------------------------------

PLATFORM_API LRESULT SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
PLATFORM_API BOOL PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// --- Family -----------------------------------------------------------------------------------------------

PLATFORM_API HWND GetParent(HWND window);
PLATFORM_API HWND GetDlgItem(HWND parent, int id);  // direct children only, the first with this id
PLATFORM_API int GetDlgCtrlID(HWND window);
PLATFORM_API BOOL IsChild(HWND parent, HWND window);  // at any depth
inline constexpr UINT GW_HWNDNEXT = 2;
inline constexpr UINT GW_HWNDPREV = 3;
inline constexpr UINT GW_CHILD = 5;
PLATFORM_API HWND GetWindow(HWND window, UINT relation);

// --- State ------------------------------------------------------------------------------------------------

// GWL_STYLE, GWL_EXSTYLE, GWL_ID. A style change is announced by WM_STYLECHANGING.
PLATFORM_API LONG GetWindowLongA(HWND window, int index);
PLATFORM_API LONG SetWindowLongA(HWND window, int index, LONG value);  // answers the old value
PLATFORM_API int GetClassNameA(HWND window, LPSTR buffer, int size);

PLATFORM_API BOOL SetWindowTextA(HWND window, LPCSTR text);
// Texts of any length.
PLATFORM_API BOOL SetWindowTextW(HWND window, std::u16string_view text);
PLATFORM_API std::u16string WindowText(HWND window);

// WM_SHOWWINDOW is sent just before the window's own visible bit changes. Both answer the state before.
PLATFORM_API BOOL ShowWindow(HWND window, int command);
PLATFORM_API BOOL EnableWindow(HWND window, BOOL enable);  // TRUE: it was disabled
PLATFORM_API BOOL IsWindowVisible(HWND window);            // with all its ancestors
PLATFORM_API BOOL IsWindowEnabled(HWND window);            // its own state

// --- Place ------------------------------------------------------------------------------------------------

PLATFORM_API BOOL GetWindowRect(HWND window, RECT* rect);  // on the screen
PLATFORM_API BOOL GetClientRect(HWND window, RECT* rect);
PLATFORM_API BOOL ClientToScreen(HWND window, POINT* point);
PLATFORM_API BOOL ScreenToClient(HWND window, POINT* point);
// WM_WINDOWPOSCHANGING, then WM_SIZE when the client area has another size, before they return.
PLATFORM_API BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint);
// SetWindowPos leaves the order of the windows.
PLATFORM_API BOOL SetWindowPos(HWND window, HWND after, int x, int y, int width, int height, UINT flags);
// Moves all children, hidden ones too, without WM_SIZE.
PLATFORM_API BOOL ScrollWindow(HWND window, int dx, int dy, const RECT* area, const RECT* clip);

// --- Focus and keys ---------------------------------------------------------------------------------------

// The focus is set first; then the old window is told, then the new one, unless a handler has moved it on.
// Refused for a disabled window and inside one. Answers the window that had it.
PLATFORM_API HWND SetFocus(HWND window);
PLATFORM_API HWND GetFocus();

// As of the message that is being handled: negative while the key is down.
PLATFORM_API SHORT GetKeyState(int key);

// All mouse messages go to this window until it lets go, or is disabled, itself or with what holds it:
// WM_CANCELMODE.
PLATFORM_API HWND SetCapture(HWND window);
PLATFORM_API BOOL ReleaseCapture();

// --- Drawing ----------------------------------------------------------------------------------------------
// Drawing is the view's (drawing.h). These only tell it to look again.

PLATFORM_API BOOL InvalidateRect(HWND window, const RECT* area, BOOL erase);
