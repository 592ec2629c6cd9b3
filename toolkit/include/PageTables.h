#pragma once

// The types of the pages. A page is a record: one class, DevicePage, runs them all, and a page that does more
// names a class of its own, which derives it. From the same record come the registration of the page's class,
// the control's page list, the names for the translation and a check of the tables.
//
// Parameters are named (family/ParameterIds.h). Texts are UTF-8. All rows are constexpr.

#include <initializer_list>
#include <span>

#include "platform/window/dialog.h"
#include "toolkit/include/DeviceTables.h"

class DevicePage;

namespace pages {

// Whether the user can change the value on the page.
enum class Access : BYTE {
    AsReported,    // as the DTM reports it
    ReadOnly,      // never
    CommandInput,  // entered for a command: never makes the page dirty, never applied
    Fixed,         // its status never changes
};

// A parameter that a page shows or watches. Several rows may show one parameter; the first answers look-ups.
struct ParamRow {
    struct Details {
        Access access = Access::AsReported;
        int unit = 0;      // control that shows the unit's text
        DWORD unitOf = 0;  // the value is in the unit of this parameter; 0: in its own
        // Control shown and hidden together with the value. What is read in a cycle for a control is read
        // only while that is there.
        int label = 0;
        const char* name = nullptr;  // tells a hosted display what the value is for
        bool noIcon = false;         // no status icon; a row without control or of a display never has one
    };

    DWORD id;
    int control = 0;          // 0: none, the page only watches the parameter
    const char* format = "";  // of printf, for what the display tables do not name; "": as the type tells
    Details details = {};
};

struct ButtonRow {
    int control;
    const char* method = nullptr;  // a device method, such as "mth_Squawk"; null: the page's RunButtonCommand
};

// The name under which the translation file has a control's text.
struct ControlName {
    int control;
    const char* name;
};

// Controls of a dialog that stand together; the functions in PageControls.h make the usual ones.
struct ControlRow {
    DialogItem items[8];
    int count;
    // The row is there only while this holds, judged by the values that the page shows; null: always. Rows
    // with a condition close up: those that are there take the first places of all of them. Of rows with one
    // place only one may be there.
    const tables::When* when = nullptr;
};

struct PageDef {
    const char* word;   // "menu_s_ident_info": the class is "Cmenu_s_ident_info"
    UINT script;        // number of its registration; the dialog has the next one, the bitmap the one before
    UINT titleId;       // string of the title; help and documentation text follow
    const char* title;  // built in; people read the one of the translation file
    // Of its class, also its name in the translation file. Null: the word and " Ctrl".
    const char* description = nullptr;

    int width, height;  // of the dialog, in dialog units: they decide the page size and the scroll bars
    std::span<const ControlRow> dialog;
    int dialogId = 0;  // where it is not script + 1
    int bitmapId = 0;  // where it is not script - 1; -1: none, documents cannot hold the page

    std::span<const ParamRow> params;
    std::span<const ControlName> names;
    std::initializer_list<DWORD> dynamic;  // kept current by the cyclic update: marked while it runs
    std::initializer_list<DWORD> cyclic;  // read in a cycle while the page is shown; each has a row in params
    std::span<const ButtonRow> buttons;

    DevicePage* (*create)() = nullptr;  // null: DevicePage itself. See OwnClass in DevicePage.h
};

// What a library has otherwise on a page of the family. A list that is given stands in place of the page's
// own; an empty row in it, such as FamilyParams, stands for all rows of the page.
struct PageChanges {
    const char* title = nullptr;
    int width = 0, height = 0;  // of the dialog, where its rows need another size
    std::span<const ControlRow> dialog;
    std::span<const ParamRow> params;
    std::span<const ControlName> names = {};  // of controls that only this library has
    std::span<const ButtonRow> buttons;
    std::initializer_list<DWORD> dynamic, cyclic;
    DWORD menu = 0;  // its menu id, where that does not follow from the position
    DevicePage* (*create)() = nullptr;
};
inline constexpr ControlRow FamilyRows{};
inline constexpr ParamRow FamilyParams{};
inline constexpr ButtonRow FamilyButtons{};

// A page as a library has it.
struct PageEntry {
    const PageDef* page;
    const char* classId;      // GUID texts without braces
    const char* interfaceId;  // of the page's own, empty interface
    // Without version and the library's prefix: "menu_s_ident_de001". One with a point has its own prefix.
    const char* progId;
    // Page number in the control's list; -1: registered, never shown. Its menu id, also the code of its
    // online action, follows from it (DeviceTables::firstPage).
    int position = -1;
    const PageChanges* changes = nullptr;
    int secondPosition = -1;  // of a page that stands in the list twice

    constexpr const char* Title() const { return changes && changes->title ? changes->title : page->title; }
    constexpr int Width() const { return changes && changes->width ? changes->width : page->width; }
    constexpr int Height() const { return changes && changes->height ? changes->height : page->height; }
};

}  // namespace pages
