#pragma once

// The view: what people see of the windows (platform/window/). All calls belong to the thread that has them,
// which must be the program's first one.

#include <filesystem>

#include "platform/window/window.h"

// From now on every visible top-level window of the thread stands on the desktop, with its text as title, and
// takes mouse and keyboard. A user who closes one posts WM_CLOSE to it. Every wait of the thread that serves
// turns the desktop's events. False when there is no display: all works the same, but nobody sees it.
bool StartView();

// Takes the windows off the desktop; they themselves stay. Call it before the program ends when StartView or
// SavePicture has been called.
void StopView();

// Writes a PNG of the window as a person sees it, hidden or not, without caret, on a screen of this scale.
// Needs neither StartView nor a display. False when there is no such window or the file cannot be written.
bool SavePicture(HWND window, const std::filesystem::path& file, double scale = 1);
