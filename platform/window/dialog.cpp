/*
 * Keeps the dialog templates of each module in one locked table and builds windows from them. A
 * module registers its templates first; creation then looks one up, makes the frame and its items,
 * and only after that attaches the owner and sends WM_INITDIALOG. The dialog's own window class
 * moves the focus on WM_NEXTDLGCTL and leaves other messages to Window.
 */
#include "platform/window/dialog.h"

#include <map>
#include <mutex>

#include "platform/system/debug.h"
#include "platform/window/controls.h"
#include "platform/window/desktop.h"
#include "platform/window/keyboard.h"

namespace {

struct Templates {
    std::mutex lock;
    // Keyed by module and id together, so two modules may use the same id. Holds pointers to the
    // templates, not copies.
    std::map<std::pair<HMODULE, int>, const DialogTemplate*> known;
};
Templates& AllTemplates() {
    // Allocated once and never freed, so the table and its mutex stay usable while other static
    // objects are being destroyed.
    static Templates& templates = *new Templates;
    return templates;
}

class Dialog final : public Window {
public:
    Dialog() : Window(WindowKind::Dialog) {}

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message != WM_NEXTDLGCTL) return Window::OnMessage(message, wParam, lParam);
        // The low word of lParam decides how wParam is read: as a window handle, or as the
        // direction of a step from the current focus.
        const HWND next = LOWORD(static_cast<std::uintptr_t>(lParam))
                              ? reinterpret_cast<HWND>(wParam)
                              : GetNextDlgTabItem(Handle(), GetFocus(), wParam != 0);
        if (next) FocusControl(Handle(), next);
        return 0;
    }
};
const WindowClass dialogClass{"#32770", [] { return std::make_shared<Dialog>(); }};

constexpr DWORD kChildOfDialog = 0x40000040;  // a page: hidden, without focus

void CreateItem(HMODULE module, HWND dialog, const DialogItem& item) {
    // A class id in braces stands for a host with that control inside.
    const bool hosted = item.className[0] == '{';
    const HWND control = CreateWindowExA(
        item.exStyle, hosted ? "AtlAxWin" : item.className, hosted ? item.className : item.text,
        item.style | WS_CHILD, DialogX(item.x), DialogY(item.y), DialogX(item.width), DialogY(item.height),
        dialog, static_cast<UINT_PTR>(item.id), module, nullptr);
    SendMessageA(control, WM_SETFONT, 0, 0);
}

}  // namespace

void AddModuleDialogs(HMODULE module, std::span<const DialogTemplate> templates) {
    Templates& all = AllTemplates();
    std::lock_guard lock(all.lock);
    for (const DialogTemplate& dialog : templates) all.known[{module, dialog.id}] = &dialog;
}

const DialogTemplate* FindDialog(HMODULE module, int id) {
    Templates& all = AllTemplates();
    std::lock_guard lock(all.lock);
    const auto found = all.known.find({module, id});
    return found == all.known.end() ? nullptr : found->second;
}

HWND CreateDialogParamA(HINSTANCE module, int templateId, HWND parent, WindowOwner* owner, LPARAM parameter) {
    const DialogTemplate* dialog = FindDialog(module, templateId);
    if (!dialog) {
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return nullptr;
    }
    const HWND handle =
        CreateWindowExA(dialog->exStyle, "#32770", dialog->title, dialog->style, 0, 0, DialogX(dialog->width),
                        DialogY(dialog->height), parent, 0, module, nullptr);
    if (!handle) return nullptr;
    SendMessageA(handle, WM_SETFONT, 0, 0);
    for (const DialogItem& item : dialog->items) CreateItem(module, handle, item);

    if (owner) owner->SubclassWindow(handle);
    // Both bits must be set: a style with only 0x40000000 gives 0x40000000 after the mask, which
    // is not equal, and counts as an ordinary dialog.
    const bool page = (dialog->style & kChildOfDialog) == kChildOfDialog;
    const HWND first = page ? nullptr : GetNextDlgTabItem(handle, nullptr, FALSE);
    const LRESULT takeFocus = SendMessageA(handle, WM_INITDIALOG, reinterpret_cast<WPARAM>(first), parameter);
    // A handler that has already set the focus itself keeps its choice.
    if (takeFocus && first && !GetFocus()) FocusControl(handle, first);
    // The WM_INITDIALOG handler may have destroyed the window, so the handle is checked before it
    // is returned.
    return IsWindow(handle) ? handle : nullptr;
}
