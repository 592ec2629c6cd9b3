#pragma once

// All windows of one thread, with the focus, the keys and the input that waits. For the sources here only.

#include <array>
#include <deque>
#include <unordered_map>

#include "platform/threads/thread.h"
#include "platform/window/input.h"
#include "platform/window/log.h"
#include "platform/window/model.h"
#include "platform/window/pictures.h"

class Desktop final : public ThreadWindows {
public:
    static Desktop& Current();
    Desktop();
    ~Desktop();

    std::shared_ptr<Window> Find(HWND handle) const;

    // --- life (window.cpp) ---
    HWND Create(std::shared_ptr<Window> window, const std::string& className, DWORD exStyle, LPCSTR text,
                DWORD style, const RECT& place, Window* parent, UINT_PTR id, WindowOwner* owner);
    void Destroy(const std::shared_ptr<Window>& window);
    void Attach(Window& window, WindowOwner& owner);
    void Detach(Window& window);

    // --- state (place.cpp) ---
    void SetPlace(const std::shared_ptr<Window>& window, const RECT& place, UINT flags);
    void Show(const std::shared_ptr<Window>& window, bool show);
    void SetStyle(const std::shared_ptr<Window>& window, int index, DWORD value);
    void ScrollChildren(Window& window, int dx, int dy);
    void SetId(Window& window, UINT_PTR id);

    // --- focus (focus.cpp) ---
    HWND SetFocus(const std::shared_ptr<Window>& window);
    bool FocusWithin(HWND window) const;
    void Enable(const std::shared_ptr<Window>& window, bool enable);

    // --- input (input.cpp) ---
    struct Event {
        HWND window;  // keys: null, the focus decides when they are fetched
        UINT message;
        WPARAM wParam;
        LPARAM lParam;
        POINT point;  // mouse: in the window's client area
        unsigned modifiers;
        std::u16string text;  // keys: the characters they make
    };
    void Queue(Event event);
    bool NextInput(MSG& message, bool remove) override;
    BOOL Translate(const MSG& message) override;
    LRESULT Dispatch(const MSG& message) override;

    HWND focus = nullptr;
    HWND capture = nullptr;
    std::uint64_t revision = 0;
    std::vector<std::shared_ptr<Window>> topLevel;  // the one on top first
    std::array<bool, 256> keys{};                   // down, as of the message that is being handled
    std::u16string characters;                      // of the key that is being handled, until translated
    std::u16string clipboard;
    DWORD clipboardNumber = 0;
    int inputAtWork = 0;  // handled, but not done
    GraphicObjects objects;
    std::vector<LoggedMessage>* log = nullptr;

private:
    void DestroyTree(const std::shared_ptr<Window>& window);
    std::vector<std::shared_ptr<Window>>& Siblings(const Window& window);
    bool Resolve(const Event& event, MSG& message) const;
    void Remember(const Event& event);

    std::unordered_map<HWND, std::shared_ptr<Window>> m_windows;
    HWND m_toldFocus = nullptr;      // the window that heard that it has the focus
    std::uint64_t m_focusMoves = 0;  // tells whether a handler has moved the focus on
    std::deque<Event> m_input;
};
