#pragma once

// The usual controls of a page, for the rows of PageDef::dialog. Places and sizes in dialog units.

#include <initializer_list>

#include "platform/window/controls.h"
#include "toolkit/include/PageTables.h"

namespace pages {

// --- Single controls ------------------------------------------------------------------------------------

inline constexpr int kRowHeight = 12, kButtonHeight = 14;

constexpr DialogItem Label(int id, const char* text, int x, int y, int width = 90) {
    return {"Static", id, text, WS_VISIBLE | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE, x, y, width, kRowHeight};
}
constexpr DialogItem Value(int id, int x, int y, int width = 100) {
    return {"Edit", id, "", WS_VISIBLE | WS_BORDER | WS_TABSTOP | ES_AUTOHSCROLL, x, y, width, kRowHeight};
}
constexpr DialogItem Choice(int id, int x, int y, int width = 100, int openHeight = 120) {
    return {"ComboBox", id, "",    WS_VISIBLE | WS_VSCROLL | WS_TABSTOP | CBS_DROPDOWNLIST,
            x,          y,  width, openHeight};
}
constexpr DialogItem Unit(int id, int x, int y, int width = 40) {
    return Label(id, "", x, y, width);
}
constexpr DialogItem Button(int id, const char* text, int x, int y, int width) {
    return {"Button", id, text, WS_VISIBLE | WS_TABSTOP | BS_NOTIFY, x, y, width, kButtonHeight};
}
constexpr DialogItem Frame(int id, const char* text, int x, int y, int width, int height) {
    return {"Button", id, text, WS_VISIBLE | BS_GROUPBOX, x, y, width, height};
}
constexpr DialogItem List(int id, int x, int y, int width, int height) {
    return {"ListBox", id, "",    WS_VISIBLE | WS_BORDER | WS_VSCROLL | WS_TABSTOP | LBS_NOTIFY,
            x,         y,  width, height};
}
// Runs over several lines; for longer texts and such that change there is Explanation.
constexpr DialogItem Text(int id, const char* text, int x, int y, int width, int height) {
    return {"Static", id, text, WS_VISIBLE, x, y, width, height};
}
constexpr DialogItem Explanation(int id, int x, int y, int width, int height) {
    return {"RichEdit20A", id, "", WS_VISIBLE | ES_MULTILINE | ES_READONLY, x, y, width, height};
}
constexpr DialogItem Display(const char* classId, int id, int x, int y, int width, int height) {
    return {classId, id, "", WS_VISIBLE, x, y, width, height};
}

constexpr DialogItem Hidden(DialogItem item) {  // until the page shows it
    item.style &= ~WS_VISIBLE;
    return item;
}
constexpr DialogItem ReadOnly(DialogItem item) {
    item.style |= ES_READONLY;
    return item;
}

inline constexpr char kBarDisplay[] = "{9B125238-2F7E-468C-8737-EB4423374ED6}";
inline constexpr char kStatusDisplay[] = "{79DF37CD-F384-4A18-BB1A-4962132E6011}";
inline constexpr char kChart[] = "{0FB00C42-41BD-4C75-AA3A-CA7C0CAEF887}";

// --- Rows -----------------------------------------------------------------------------------------------

constexpr ControlRow Row(std::initializer_list<DialogItem> items) {
    ControlRow row{};
    for (const DialogItem& item : items) row.items[row.count++] = item;
    return row;
}

// The row is there only while the condition holds. With Always it is there, but moves up when others are not.
constexpr ControlRow If(const tables::When& when, ControlRow row) {
    row.when = &when;
    return row;
}
inline constexpr tables::When Always;

// Label, value and unit in one line, as most pages have them.
constexpr ControlRow ValueRow(int y, int label, const char* text, int value, int unit = 0) {
    return unit ? Row({Label(label, text, 20, y), Value(value, 130, y), Unit(unit, 242, y)})
                : Row({Label(label, text, 20, y), Value(value, 130, y)});
}
// The same with a list to choose from.
constexpr ControlRow ChoiceRow(int y, int label, const char* text, int value, int openHeight = 120) {
    return Row({Label(label, text, 20, y), Choice(value, 130, y, 100, openHeight)});
}
constexpr ControlRow CommandRow(int y, int button, const char* text, int width = 240) {
    return Row({Button(button, text, 20, y, width)});
}
// The text on top that tells what the page is for.
constexpr ControlRow ExplanationRow(int id, int width, int height) {
    return Row({Explanation(id, 20, 10, width, height)});
}

}  // namespace pages
