#pragma once

// How the window classes of a dialog show a value and give it back.

#include <optional>

#include "platform/window/controls.h"
#include "toolkit/include/ValueText.h"

namespace controls {

bool IsClass(HWND control, std::string_view className);  // in any case
bool IsEdit(HWND control);                               // also a rich edit

// Gives a list the choices of a parameter; others are left alone. The empty set of bits is no choice.
void Fill(HWND control, const VARIANT& choices, bool bits);

// Lists and buttons. False, or nothing: the control shows a text. VT_EMPTY: nothing is chosen.
bool ShowChoice(HWND control, const VARIANT& value, const TextForm& form);
std::optional<CComVariant> ReadChoice(HWND control, const TextForm& form);

}  // namespace controls
