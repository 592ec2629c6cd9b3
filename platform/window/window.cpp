/*
 * Keeps the windows of each thread in a Desktop and offers them to programs by handle. Classes
 * register factories in one table for the process; CreateWindowExA picks a factory there and
 * Desktop::Create links the new window into its family before it sends the first messages. The
 * other calls look the handle up with Desktop::Find and work on the window it gives. Destruction
 * goes through Destroy and DestroyTree, which unlink a window only after its children and popups
 * are gone.
 */
#include "platform/window/window.h"

#include <algorithm>
#include <atomic>
#include <map>

#include "platform/system/debug.h"
#include "platform/system/text.h"
#include "platform/window/desktop.h"

namespace {

struct NoCase {
    bool operator()(const std::string& a, const std::string& b) const { return ToUpper(a) < ToUpper(b); }
};
using Classes = std::map<std::string, std::function<std::shared_ptr<Window>()>, NoCase>;
Classes& AllClasses() {
    // Made on first use, because WindowClass objects register while statics are still being
    // initialized, in no fixed order between source files. It is never deleted, so it outlives
    // them too.
    static Classes& classes = *new Classes;
    return classes;
}

const WindowClass plain{"Window", [] { return std::make_shared<Window>(WindowKind::Plain); }};

HWND NewHandle() {
    // One counter serves all threads, hence the atomic. Handles are numbers and not addresses, the
    // first being 0x10001, so a handle of one thread can't match a window of another.
    static std::atomic<std::uintptr_t> last{0x10000};
    return reinterpret_cast<HWND>(++last);
}

constexpr DWORD ERROR_TLW_WITH_WSCHILD = 1406;
constexpr DWORD ERROR_CANNOT_FIND_WND_CLASS = 1407;

}  // namespace

WindowClass::WindowClass(const char* name, std::function<std::shared_ptr<Window>()> create) {
    // A second registration under the same name replaces the factory but keeps the first spelling
    // of the name.
    AllClasses()[name] = std::move(create);
}

Desktop& Desktop::Current() {
    thread_local Desktop desktop;
    return desktop;
}

Desktop::Desktop() {
    Thread::Current().SetWindows(this);
}

// The thread ends: nobody is left to be told.
Desktop::~Desktop() {
    Thread::Current().SetWindows(nullptr);
    // Owners can outlive the desktop. Clearing their handles makes later calls through them
    // harmless; they get neither WM_DESTROY nor OnFinalMessage here.
    for (const auto& [handle, window] : m_windows)
        if (window->m_owner) window->m_owner->m_hWnd = nullptr;
    topLevel.clear();
    m_windows.clear();  // they still give back their pictures
}

std::shared_ptr<Window> Desktop::Find(HWND handle) const {
    // The caller gets a share in the window, which keeps the object in memory even if a handler
    // destroys the window meanwhile.
    const auto found = m_windows.find(handle);
    return found == m_windows.end() ? nullptr : found->second;
}

std::vector<std::shared_ptr<Window>>& Desktop::Siblings(const Window& window) {
    // Answers the list itself and not a copy, so that DestroyTree can erase from it. Popups have
    // no m_parent and therefore stand in topLevel.
    Window* parent = window.Parent();
    return parent ? parent->m_children : topLevel;
}

// --- Life -------------------------------------------------------------------------------------------------

HWND Desktop::Create(std::shared_ptr<Window> window, const std::string& className, DWORD exStyle, LPCSTR text,
                     DWORD style, const RECT& place, Window* parent, UINT_PTR id, WindowOwner* owner) {
    const HWND handle = NewHandle();
    window->m_handle = handle;
    window->m_className = className;
    window->m_id = id;
    window->m_style = style;
    window->m_exStyle = exStyle;
    window->m_place = place;
    if (text) window->m_text = ToUtf16(text);
    // From here on handlers can find the window by its handle, so this and the family links come
    // before the first message.
    m_windows[handle] = window;
    if (style & WS_CHILD) {
        // WS_CHILD needs a parent that is not null; CreateWindowExA has checked that.
        window->m_parent = parent->Handle();
        parent->m_children.push_back(window);
        parent->Changed();
    } else {
        if (parent) parent->m_popups.push_back(handle);
        // A new top-level window goes to the front of its list, while a child goes to the end of
        // its parent's.
        topLevel.insert(topLevel.begin(), window);
    }
    window->Changed();
    if (owner) Attach(*window, *owner);

    // An answer of -1 refuses the window. It still goes through the full destruction, with
    // WM_DESTROY and OnFinalMessage.
    if (window->Receive(WM_CREATE, 0, 0) == -1) {
        Destroy(window);
        return nullptr;
    }
    RECT client;
    // If a WM_CREATE handler destroyed the window, the handle is dead and GetClientRect fails, so
    // no WM_SIZE follows. The WM_SIZE handler may destroy it as well, hence the last test.
    if (GetClientRect(handle, &client)) window->Receive(WM_SIZE, 0, MAKELPARAM(client.right, client.bottom));
    return window->Alive() ? handle : nullptr;
}

void Desktop::Attach(Window& window, WindowOwner& owner) {
    // The two point at each other without owning each other, so both links have to be set and
    // cleared together.
    window.m_owner = &owner;
    owner.m_hWnd = window.m_handle;
}

void Desktop::Detach(Window& window) {
    if (window.m_owner) window.m_owner->m_hWnd = nullptr;
    window.m_owner = nullptr;
}

void Desktop::Destroy(const std::shared_ptr<Window>& window) {
    if (window->m_destroying) return;
    const HWND parent = window->m_parent;
    // Both the parent and the focus are read beforehand, because DestroyTree clears the links they
    // depend on. If a handler has set another focus by then, that one stays.
    const bool hadFocus = FocusWithin(window->m_handle);
    DestroyTree(window);
    // Whoever uses the keyboard goes on where the window was. The dead one is not told.
    if (const auto heir = Find(parent); hadFocus && !focus && heir && heir->Alive()) SetFocus(heir);
}

void Desktop::DestroyTree(const std::shared_ptr<Window>& window) {
    if (window->m_destroying) return;
    const HWND handle = window->m_handle;
    // Set before WM_DESTROY, so that a handler which destroys the same window again returns at
    // once.
    window->m_destroying = true;
    window->Receive(WM_DESTROY, 0, 0);
    // These loops run over copies, since each destroyed child erases itself from m_children. A
    // popup may have gone already in the meantime, so it is looked up again.
    for (const auto children = window->m_children; const auto& child : children) DestroyTree(child);
    for (const auto popups = window->m_popups; const HWND popup : popups)
        if (const auto found = Find(popup)) DestroyTree(found);

    if (focus == handle) focus = nullptr;
    if (m_toldFocus == handle) m_toldFocus = nullptr;
    if (capture == handle) capture = nullptr;
    // The caller must pass a pointer of its own and not the element of this list, or the reference
    // would dangle after the erase. The parent can still be found, as it leaves m_windows after
    // its children.
    std::erase(Siblings(*window), window);
    if (Window* parent = window->Parent()) parent->Changed();
    ++revision;
    m_windows.erase(handle);
    window->m_handle = nullptr;
    if (WindowOwner* owner = std::exchange(window->m_owner, nullptr)) {
        // The reference is held to the end of the block, past OnFinalMessage, which may give up
        // the owner's last other one. The owner has no handle by then and gets the old one as an
        // argument.
        const CComPtr<IUnknown> held = owner->HeldWhileHandling();
        owner->m_hWnd = nullptr;
        owner->OnFinalMessage(handle);
    }
}

HWND CreateWindowExA(DWORD exStyle, LPCSTR className, LPCSTR text, DWORD style, int x, int y, int width,
                     int height, HWND parent, UINT_PTR id, HINSTANCE, WindowOwner* owner) {
    const auto found = className ? AllClasses().find(className) : AllClasses().end();
    if (found == AllClasses().end()) {
        SetLastError(ERROR_CANNOT_FIND_WND_CLASS);
        return nullptr;
    }
    Desktop& desktop = Desktop::Current();
    // A parent that belongs to another thread is not found and counts as none: a child is refused,
    // a popup is made without it.
    const auto family = desktop.Find(parent);
    if ((style & WS_CHILD) && !family) {
        SetLastError(ERROR_TLW_WITH_WSCHILD);
        return nullptr;
    }
    if (x == CW_USEDEFAULT) x = y = width = height = 0;
    // A negative size becomes 0: x 10 with width -5 gives left 10 and right 10.
    const RECT place{x, y, x + std::max(width, 0), y + std::max(height, 0)};
    // The window gets the class name as it was registered, not as the caller spelled it.
    return desktop.Create(found->second(), found->first, exStyle, text, style, place, family.get(), id,
                          owner);
}

BOOL DestroyWindow(HWND handle) {
    Desktop& desktop = Desktop::Current();
    const auto window = desktop.Find(handle);
    if (window) desktop.Destroy(window);
    // Also TRUE for a window that is just being destroyed, which is still in the table.
    return window != nullptr;
}

BOOL IsWindow(HWND window) {
    return Desktop::Current().Find(window) != nullptr;
}

// --- Messages ---------------------------------------------------------------------------------------------

LRESULT SendMessageA(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    const auto window = Desktop::Current().Find(handle);
    return window ? window->Receive(message, wParam, lParam) : 0;
}

BOOL PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // The window belongs to this thread if it is found at all, so the thread's own queue is the
    // right one.
    if (!IsWindow(window)) return FALSE;
    return Thread::Current().Post(
        {.hwnd = window, .message = message, .wParam = wParam, .lParam = lParam, .time = GetTickCount()});
}

// --- Family -----------------------------------------------------------------------------------------------

HWND GetParent(HWND handle) {
    const auto window = Desktop::Current().Find(handle);
    const Window* parent = window ? window->Parent() : nullptr;
    return parent ? parent->Handle() : nullptr;
}

HWND GetDlgItem(HWND handle, int id) {
    const auto parent = Desktop::Current().Find(handle);
    if (!parent) return nullptr;
    for (const auto& child : parent->Children())
        if (static_cast<int>(child->Id()) == id) return child->Handle();
    return nullptr;
}

int GetDlgCtrlID(HWND handle) {
    const auto window = Desktop::Current().Find(handle);
    return window ? static_cast<int>(window->Id()) : 0;
}

BOOL IsChild(HWND parent, HWND handle) {
    if (!parent) return FALSE;
    const auto window = Desktop::Current().Find(handle);
    // The walk starts at the parent, so a window is not its own child.
    for (const Window* one = window ? window->Parent() : nullptr; one; one = one->Parent())
        if (one->Handle() == parent) return TRUE;
    return FALSE;
}

HWND GetWindow(HWND handle, UINT relation) {
    const auto window = Desktop::Current().Find(handle);
    if (!window) return nullptr;
    if (relation == GW_CHILD)
        return window->Children().empty() ? nullptr : window->Children().front()->Handle();
    const Window* parent = window->Parent();
    const auto siblings = parent ? parent->Children() : TopLevelWindows();
    const auto place = std::ranges::find(siblings, window);
    if (place == siblings.end()) return nullptr;
    if (relation == GW_HWNDNEXT) return place + 1 == siblings.end() ? nullptr : place[1]->Handle();
    if (relation == GW_HWNDPREV) return place == siblings.begin() ? nullptr : place[-1]->Handle();
    return nullptr;
}
