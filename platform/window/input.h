#pragma once

// What a person does to windows. Views, tests and the frame's commands report it here, from the windows'
// thread. It is queued and handled by the message loop or the next wait that serves, never inside these
// calls.

#include <string>

#include "platform/window/window.h"

inline constexpr unsigned kShift = 1;
inline constexpr unsigned kControl = 2;
inline constexpr unsigned kAlt = 4;

// A key goes down or up. `text` is what it types; Enter, Tab, Escape, Backspace, Space and letters with Ctrl
// or Alt need none. The window that has the focus when the key is fetched gets it.
PLATFORM_API void InputKey(int key, bool down, unsigned modifiers = 0, std::u16string_view text = {});
// The same, down and up.
PLATFORM_API void PressKey(int key, unsigned modifiers = 0);
// A key for each character.
PLATFORM_API void TypeText(std::u16string_view text);

// WM_MOUSEMOVE, WM_LBUTTONDOWN and so on at a point of the window's client area; the deepest child there that
// takes it gets the message. `wheel` counts notches, up is positive.
PLATFORM_API void InputMouse(HWND window, UINT message, POINT point, unsigned modifiers = 0, int wheel = 0);
// Press and release in the middle of the window.
PLATFORM_API void ClickWindow(HWND window);

// What only a view can tell, because it knows where the parts of a control are drawn: the input messages of
// controls.h.
PLATFORM_API void InputControl(HWND control, UINT message, WPARAM value, LPARAM more = 0);

// What a person's input has begun may go on after its handler has returned. It counts as long as this lives.
class PLATFORM_API InputAtWork {
public:
    InputAtWork();
    InputAtWork(const InputAtWork&) = delete;
    InputAtWork& operator=(const InputAtWork&) = delete;
    ~InputAtWork();
};
PLATFORM_API int CountInputAtWork();  // of this thread

// What edits copy and paste. A view exchanges it with its display's.
PLATFORM_API void SetClipboardText(std::u16string text);
PLATFORM_API std::u16string ClipboardText();
PLATFORM_API DWORD GetClipboardSequenceNumber();  // grows with each text that is set, also with an equal one
