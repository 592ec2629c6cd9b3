#pragma once

// For the sources here only.

#include "platform/window/model.h"

// The focus goes to a control as by keyboard: the default mark follows it among the dialog's own push
// buttons, and an edit has its text selected.
void FocusControl(HWND dialog, HWND control);
