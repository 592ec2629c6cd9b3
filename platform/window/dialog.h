#pragma once

// Dialogs: windows made from a table, and the keyboard inside them.

#include <span>
#include <string>
#include <vector>

#include "platform/system/resources.h"
#include "platform/window/owner.h"

// Positions and sizes in dialog units of "MS Sans Serif" 8: x * 6 / 4 and y * 13 / 8 pixels, each number by
// itself, halves up. A class that is a class id in braces becomes a host with that control inside
// (hosting.h).
struct DialogItem {
    const char* className;
    int id;
    const char* text;
    DWORD style;  // WS_CHILD comes by itself; WS_VISIBLE does not
    int x, y, width, height;
    DWORD exStyle = 0;
};
struct DialogTemplate {
    int id;
    int width, height;
    DWORD style;
    std::span<const DialogItem> items;
    const char* title = "";
    DWORD exStyle = 0;
};

constexpr int DialogX(int units) {
    return (units * 6 + 2) / 4;
}
constexpr int DialogY(int units) {
    return (units * 13 + 4) / 8;
}

// A combo box's height in its template is that of its open list; closed it is this high.
inline constexpr int kClosedComboHeight = 21;

// The templates of a library; they must outlive its last use. Calls add; of two templates with the same id
// the later one counts.
PLATFORM_API void AddModuleDialogs(HMODULE module, std::span<const DialogTemplate> templates);
PLATFORM_API const DialogTemplate* FindDialog(HMODULE module, int id);
// Pages rely on more than the templates say: ids are unique (0 and -1 name nothing), push buttons tell their
// focus (BS_NOTIFY), what takes input is a tab stop, rich edits and hosts are none, combo boxes are unsorted
// drop-down lists, and a label stands before its field, because Alt and its letter lead to the next stop. A
// line for each fault; for tests and the start of debug builds.
PLATFORM_API std::vector<std::string> FindPageFaults(std::span<const DialogTemplate> pages);

// The window, WM_SETFONT, the items in their order with hosted controls, then WM_INITDIALOG, which is the
// first message that `owner` gets. Child dialogs are created as their style tells and take no focus; others
// give it to their first tab stop unless WM_INITDIALOG answers FALSE. Null when there is no such template.
// The host of a control that cannot be made stays empty.
PLATFORM_API HWND CreateDialogParamA(HINSTANCE module, int templateId, HWND parent, WindowOwner* owner,
                                     LPARAM parameter);

// --- Keyboard -------------------------------------------------------------------------------------------

// The next (or previous) visible and enabled window with WS_TABSTOP, in child order, through what has
// WS_EX_CONTROLPARENT and round again. From a window that is no stop: the first stop behind (before) it.
// Null when there is none.
PLATFORM_API HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous);

// Handles Tab, arrows, Enter, Escape and marked letters; translates and dispatches all else itself. TRUE: the
// message is done, do not dispatch it. FALSE only for a message that is not the dialog's.
PLATFORM_API BOOL IsDialogMessageA(HWND dialog, MSG* message);

// WM_NEXTDLGCTL to a dialog: with lParam TRUE the focus goes to the window in wParam, else to the next stop
// (wParam 0) or the previous one. The default button follows, and the text of an edit is selected.

inline constexpr int IDOK = 1;
inline constexpr int IDCANCEL = 2;
inline constexpr int IDABORT = 3;
inline constexpr int IDRETRY = 4;
inline constexpr int IDIGNORE = 5;
inline constexpr int IDYES = 6;
inline constexpr int IDNO = 7;

// Styles of a message box: its buttons, its picture, which button is the default one.
inline constexpr UINT MB_OK = 0x0;
inline constexpr UINT MB_OKCANCEL = 0x1;
inline constexpr UINT MB_YESNOCANCEL = 0x3;
inline constexpr UINT MB_YESNO = 0x4;
inline constexpr UINT MB_ICONSTOP = 0x10;
inline constexpr UINT MB_ICONQUESTION = 0x20;
inline constexpr UINT MB_ICONEXCLAMATION = 0x30;
inline constexpr UINT MB_ICONINFORMATION = 0x40;
inline constexpr UINT MB_DEFBUTTON2 = 0x100;
inline constexpr UINT MB_TYPEMASK = 0xF;
inline constexpr UINT MB_ICONMASK = 0xF0;
