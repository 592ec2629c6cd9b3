#pragma once

// The usual controls of a page, for the rows of PageDef::dialog. Places and sizes in dialog units.

#include "platform/window/controls.h"
#include "toolkit/include/PageTables.h"

namespace pages {

// Label, value and unit in one line, as most pages have them.
constexpr ControlRow ValueRow(int y, int label, const char* text, int value, int unit = 0) {
    return {{{"Static", label, text, WS_VISIBLE | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE, 20, y, 90, 12},
             {"Edit", value, "", WS_VISIBLE | WS_BORDER | WS_TABSTOP | ES_AUTOHSCROLL, 130, y, 100, 12},
             {"Static", unit, "", WS_VISIBLE | SS_LEFTNOWORDWRAP, 242, y, 40, 12}},
            unit ? 3 : 2};
}

}  // namespace pages
