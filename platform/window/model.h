#pragma once

// The windows themselves, for their classes and for views. Programs use window.h.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/window/owner.h"

// How a view shows a window.
enum class WindowKind {
    Plain,  // a ground for its children; it may draw itself (drawing.h)
    Dialog,
    Static,
    Edit,
    RichEdit,
    ComboBox,
    ListBox,
    Button,
    ScrollBar,
    Tree,
    Tooltip,
};

class PLATFORM_API Window : public std::enable_shared_from_this<Window> {
public:
    explicit Window(WindowKind kind) : m_kind(kind) {}
    virtual ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // Null for a dead handle and on another thread.
    static std::shared_ptr<Window> Find(HWND handle);

    // --- what a view reads ---
    WindowKind Kind() const { return m_kind; }
    HWND Handle() const { return m_handle; }
    const std::string& ClassName() const { return m_className; }
    UINT_PTR Id() const { return m_id; }
    DWORD Style() const { return m_style; }
    DWORD ExStyle() const { return m_exStyle; }
    bool Visible() const { return m_style & WS_VISIBLE; }
    bool Enabled() const { return !(m_style & WS_DISABLED); }
    bool EnabledWithAncestors() const;
    const std::u16string& Text() const { return m_text; }
    // In the parent's client area, or on the screen for a window without parent.
    const RECT& Place() const { return m_place; }
    int Edge() const;  // thickness of the frame around the client area
    Window* Parent() const;
    // First child on top.
    const std::vector<std::shared_ptr<Window>>& Children() const { return m_children; }
    // Windows without place among the children that go with this one: tips.
    const std::vector<HWND>& Popups() const { return m_popups; }
    // Grows with each change of this window, its children's order included: a view compares it with the
    // one that it has shown.
    std::uint64_t Revision() const { return m_revision; }

    // --- what calls do ---
    LRESULT Receive(UINT message, WPARAM wParam, LPARAM lParam);  // the owner first, then OnMessage
    // Changes the text as a program does; what it notifies is the class's matter.
    virtual void SetText(std::u16string text);

    // What DescribeWindows (log.h) tells about the class's own state: " checked", " read-only".
    virtual std::string DescribeState() const { return {}; }

    // --- for window classes ---
    // What the class does with a message that the owner left.
    virtual LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam);
    // Tells the parent, before the causing call returns. The window may be dead afterwards.
    LRESULT NotifyParent(WORD code);                // WM_COMMAND
    LRESULT NotifyParent(NMHDR& notice, int code);  // WM_NOTIFY; fills the header
    void Changed();                                 // the view has to look again
    bool Alive() const { return m_handle != nullptr && !m_destroying; }

protected:
    // Style bits that the class itself changes; nobody is asked.
    void ChangeStyle(DWORD mask, DWORD value);

    std::u16string m_text;

private:
    friend class Desktop;
    friend class WindowOwner;

    const WindowKind m_kind;
    HWND m_handle = nullptr;
    std::string m_className;
    UINT_PTR m_id = 0;
    DWORD m_style = 0;
    DWORD m_exStyle = 0;
    RECT m_place{};
    HWND m_parent = nullptr;
    std::vector<std::shared_ptr<Window>> m_children;
    std::vector<HWND> m_popups;  // windows that go with this one
    WindowOwner* m_owner = nullptr;
    std::uint64_t m_revision = 0;
    bool m_destroying = false;
};

// A window class. Each is listed once, by a static object in its own source.
struct PLATFORM_API WindowClass {
    WindowClass(const char* name, std::function<std::shared_ptr<Window>()> create);
};

// --- What a view asks about the whole thread --------------------------------------------------------------

PLATFORM_API std::vector<std::shared_ptr<Window>> TopLevelWindows();  // the one on top first
PLATFORM_API std::uint64_t WindowsRevision();                         // that of the last change of any window
PLATFORM_API HWND GetCapture();
