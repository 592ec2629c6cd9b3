#pragma once

// What tests and the frame's commands look at: the tree of windows as text, and the messages that windows
// get.

#include <vector>

#include "platform/window/window.h"

struct LoggedMessage {
    HWND window;
    UINT_PTR id;  // the window's
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
};

// From now on each message that a window of this thread gets is added, before it is handled; null ends it.
PLATFORM_API void LogWindowMessages(std::vector<LoggedMessage>* log);

// One line a window, children indented under their parent: class, id, rectangle, text and state (hidden,
// disabled, read-only, checked, selection, focus, tip and what else its class has). `withHidden` false leaves
// out what lies in hidden windows.
PLATFORM_API std::string DescribeWindows(HWND root, bool withHidden = true);
