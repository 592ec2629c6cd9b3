#pragma once

// The window that shows a control: class "AtlAxWin", its text names the control by ProgID or class id. The
// control is created and activated with the window, sized with it, and closed with it. Once it is active for
// the user, it sees each key and mouse message of the thread before these are dispatched.

#include "platform/window/ole.h"

// The control in a host window; E_FAIL when there is none, ERROR_INVALID_WINDOW_HANDLE for no window.
PLATFORM_API HRESULT AtlAxGetControl(HWND host, IUnknown** control);

// The control that a dialog item hosts. 8007058D: no such item; E_FAIL: the item hosts none.
PLATFORM_API HRESULT GetDlgControl(HWND dialog, int id, REFIID iid, void** out);
