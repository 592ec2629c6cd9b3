#pragma once

// Windows as a person names and uses them.

#include <string>

#include "platform/window/model.h"

class MainWindow;

// What the user works with: an open question, else the shown user interface, else the main window.
HWND WindowInFront(const MainWindow& main);

// A visible control in that window, or else in the main one, by its number, its text (buttons), the label in
// front of it, or a part of its class. Throws Refused when there is none.
std::shared_ptr<Window> FindControl(const MainWindow& main, const std::string& name);

// The same; throws also when a person could not use it: it is disabled, or lies outside of what is seen.
std::shared_ptr<Window> FindUsable(const MainWindow& main, const std::string& name);

// What its window notices when a person tries to use a control that is grey. A user interface that has lost
// its line goes online again then, and the control can be used soon.
void PressIfGrey(const MainWindow& main, const std::string& name);

// The class of a part that stays empty since no registered library has it; empty when there is none.
std::string FindMissingPart(HWND window);
