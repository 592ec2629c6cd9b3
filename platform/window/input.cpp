/*
 * Carries keys, mouse events and control messages through a queue to the windows. The input
 * functions only append to the current Desktop's queue; NextInput later picks the target, by the
 * focus or capture of that moment, and drops what nobody can take. Taking an event out updates the
 * key states and the pending characters, which GetKeyState and Translate then read, so a key must
 * be fetched with removal before it is translated. Dispatch checks the window again, as it may
 * have been destroyed or disabled in between.
 */
#include "platform/window/input.h"

#include "platform/window/controls.h"
#include "platform/window/desktop.h"

namespace {

constexpr LPARAM kAltHeld = 1 << 29;

// What keys type that are alike in every layout.
std::u16string CharactersOf(int key, unsigned modifiers) {
    const bool letter = key >= 'A' && key <= 'Z';
    // Control with C gives 'C' - 'A' + 1 = 3. The modifiers must match exactly, so Control with
    // Shift types nothing here.
    if (letter && modifiers == kControl) return std::u16string(1, static_cast<char16_t>(key - 'A' + 1));
    // Setting bit 0x20 makes the letter small: Alt with F gives 'f'.
    if (letter && modifiers == kAlt) return std::u16string(1, static_cast<char16_t>(key | 0x20));
    switch (key) {
        case VK_BACK:
        case VK_TAB:
        case VK_RETURN:
        case VK_ESCAPE:
        case VK_SPACE:
            return std::u16string(1, static_cast<char16_t>(key));
        default:
            return {};
    }
}

bool IsKeyUp(UINT message) {
    return message == WM_KEYUP || message == WM_SYSKEYUP;
}

// Labels and frames let the mouse through to what lies behind them.
bool TakesMouse(const Window& window) {
    if (window.Kind() == WindowKind::Static) return window.Style() & SS_NOTIFY;
    if (window.Kind() == WindowKind::Button) return (window.Style() & BS_TYPEMASK) != BS_GROUPBOX;
    return true;
}

// The deepest visible window at a point of the client area, which becomes one of that window's.
Window* WindowAt(Window& window, POINT& point) {
    // The first child that contains the point and accepts the mouse wins, so the order of the
    // children matters. The right and bottom borders are outside.
    for (const auto& child : window.Children()) {
        const RECT& place = child->Place();
        if (!child->Visible() || point.x < place.left || point.x >= place.right || point.y < place.top ||
            point.y >= place.bottom)
            continue;
        const LONG edge = child->Edge();
        // Into the child's client area: with the child at (10, 20) and an edge of 2, the point
        // (15, 30) becomes (3, 8).
        POINT inside{point.x - place.left - edge, point.y - place.top - edge};
        Window* found = WindowAt(*child, inside);
        // Passes over a label or frame only when nothing inside it was hit; the search then goes
        // on with the next sibling.
        if (found == child.get() && !TakesMouse(*child)) continue;
        // Written only once a child is accepted, so a rejected one leaves the point as it was for
        // the next.
        point = inside;
        return found;
    }
    return &window;
}

// Nobody hears of input for others, not even those who see all messages.
bool TakesInput(HWND handle) {
    const auto window = Window::Find(handle);
    return window && window->EnabledWithAncestors() && IsWindowVisible(handle);
}

}  // namespace

void InputKey(int key, bool down, unsigned modifiers, std::u16string_view text) {
    // Alt together with Control makes an ordinary key message, not a system one.
    const bool system = (modifiers & kAlt) && !(modifiers & kControl);
    Desktop::Event event{
        .message = down ? (system ? WM_SYSKEYDOWN : WM_KEYDOWN) : (system ? WM_SYSKEYUP : WM_KEYUP),
        .wParam = static_cast<WPARAM>(key),
        .lParam = system ? kAltHeld : 0,
        .modifiers = modifiers};
    // Only presses carry characters; text given by the caller takes precedence over what the key
    // itself would make.
    if (down) event.text = text.empty() ? CharactersOf(key, modifiers) : std::u16string(text);
    Desktop::Current().Queue(std::move(event));
}

void PressKey(int key, unsigned modifiers) {
    InputKey(key, true, modifiers);
    InputKey(key, false, modifiers);
}

void TypeText(std::u16string_view text) {
    for (const char16_t character : text) {
        const bool letter = (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
        const bool digit = character >= '0' && character <= '9';
        // Letters use the code of their capital: 'a' is 0x61 and becomes 0x41. Characters other
        // than letters, digits and the space share the key 0xE7 and are told apart by the text
        // passed along.
        const int key = letter ? character & ~0x20 : digit || character == ' ' ? character : 0xE7;
        // Bit 0x20 is clear in capitals, so 'A' is sent with Shift and 'a' without.
        const unsigned modifiers = letter && !(character & 0x20) ? kShift : 0;
        InputKey(key, true, modifiers, {&character, 1});
        InputKey(key, false, modifiers);
    }
}

void InputMouse(HWND window, UINT message, POINT point, unsigned modifiers, int wheel) {
    Desktop::Current().Queue({.window = window,
                              .message = message,
                              .wParam = MAKEWPARAM(0, static_cast<WORD>(120 * wheel)),
                              .point = point,
                              .modifiers = modifiers});
}

void ClickWindow(HWND window) {
    RECT client;
    if (!GetClientRect(window, &client)) return;
    const POINT middle{client.right / 2, client.bottom / 2};
    InputMouse(window, WM_LBUTTONDOWN, middle);
    InputMouse(window, WM_LBUTTONUP, middle);
}

void InputControl(HWND control, UINT message, WPARAM value, LPARAM more) {
    Desktop::Current().Queue({.window = control, .message = message, .wParam = value, .lParam = more});
}

InputAtWork::InputAtWork() {
    ++Desktop::Current().inputAtWork;
}

InputAtWork::~InputAtWork() {
    --Desktop::Current().inputAtWork;
}

int CountInputAtWork() {
    return Desktop::Current().inputAtWork;
}

// --- From the queue to the windows ----------------------------------------------------------------------

void Desktop::Queue(Event event) {
    // Only the last place of the mouse counts.
    if (event.message == WM_MOUSEMOVE && !m_input.empty() && m_input.back().message == WM_MOUSEMOVE)
        m_input.back() = std::move(event);
    else
        m_input.push_back(std::move(event));
    // Wakes the thread in case it is waiting for messages.
    Thread::Current().Wake();
}

// False when nobody is there to get it.
bool Desktop::Resolve(const Event& event, MSG& message) const {
    message = {
        .message = event.message, .wParam = event.wParam, .lParam = event.lParam, .time = GetTickCount()};
    if (IsKeyMessage(event.message)) {
        message.hwnd = focus;
        return TakesInput(focus);
    }
    const auto window = Find(event.window);
    if (!window) return false;
    // Input for a control goes to the very window it was queued for, without regard to focus or
    // capture.
    if (!IsMouseMessage(event.message)) {
        message.hwnd = event.window;
        return TakesInput(event.window);
    }

    message.pt = event.point;
    // Goes through screen coordinates, because the window that gets the message may differ from
    // the one the event names.
    ClientToScreen(event.window, &message.pt);
    // The capture takes precedence over the place of the mouse; if its window no longer exists,
    // the search below decides.
    Window* target = capture ? Find(capture).get() : nullptr;
    if (!target) {
        // Starts from the outermost parent, so a window lying over the named one can be found too.
        Window* top = window.get();
        while (Window* parent = top->Parent()) top = parent;
        POINT point = message.pt;
        ScreenToClient(top->Handle(), &point);
        target = WindowAt(*top, point);
        // What is disabled leaves the mouse to what holds it.
        for (Window* one = target; one; one = one->Parent())
            if (!one->Enabled()) target = one->Parent();
        // Happens when the outermost window is itself disabled: nothing is left to take the event.
        if (!target) return false;
    }
    POINT point = message.pt;
    ScreenToClient(target->Handle(), &point);
    message.hwnd = target->Handle();
    // Relative to the target's client area, while message.pt stays in screen coordinates.
    message.lParam = MAKELPARAM(point.x, point.y);
    return true;
}

// Without `remove` a deliverable event stays in front and the key states stay as they are. Events
// that reach nobody are thrown away in either case, but still count for the key states, so that a
// release is not missed.
bool Desktop::NextInput(MSG& message, bool remove) {
    while (!m_input.empty()) {
        const bool reaches = Resolve(m_input.front(), message);
        if (reaches && !remove) return true;
        const Event event = std::move(m_input.front());
        m_input.pop_front();
        Remember(event);
        if (reaches) return true;
    }
    return false;
}

// The keys as of this event, for whoever handles it.
void Desktop::Remember(const Event& event) {
    if (!IsKeyMessage(event.message) && !IsMouseMessage(event.message)) return;
    // Modifiers are set first and the key itself last: pressing Shift with no modifiers given
    // still leaves VK_SHIFT down.
    keys[VK_SHIFT] = event.modifiers & kShift;
    keys[VK_CONTROL] = event.modifiers & kControl;
    keys[VK_MENU] = event.modifiers & kAlt;
    // A mouse event refreshes the modifiers only; characters waiting for translation stay.
    if (!IsKeyMessage(event.message)) return;
    keys[event.wParam & 0xFF] = !IsKeyUp(event.message);
    // A release has no text, so it also clears characters that were never translated.
    characters = event.text;
}

SHORT GetKeyState(int key) {
    // The high bit makes the result negative while the key is down. The low bit for toggled keys
    // is never set.
    return Desktop::Current().keys[key & 0xFF] ? static_cast<SHORT>(0x8000) : 0;
}

BOOL Desktop::Translate(const MSG& message) {
    if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN) return FALSE;
    // Taken: a key that is translated twice types once.
    const std::u16string typed = std::exchange(characters, {});
    const UINT number = message.message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR;
    // Posted, not sent, so the characters arrive after the key message at hand. A character
    // outside the basic plane takes two messages, one for each half.
    for (const char16_t character : typed) PostMessageA(message.hwnd, number, character, message.lParam);
    return !typed.empty();
}

LRESULT Desktop::Dispatch(const MSG& message) {
    const auto window = Find(message.hwnd);
    if (!window) return 0;
    const bool mouse = IsMouseMessage(message.message);
    // Only input is withheld from a disabled window; other messages still reach it.
    if ((mouse || IsKeyMessage(message.message) || IsControlInput(message.message)) &&
        !window->EnabledWithAncestors())
        return 0;
    if (mouse) {
        const LPARAM what = MAKELPARAM(1, static_cast<int>(message.message));
        if (IsPress(message.message))
            window->Receive(WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(message.hwnd), what);
        // The handler of the message before may have destroyed the window, so it is checked after
        // each one.
        if (window->Alive()) window->Receive(WM_SETCURSOR, reinterpret_cast<WPARAM>(message.hwnd), what);
        if (!window->Alive()) return 0;
    }
    return window->Receive(message.message, message.wParam, message.lParam);
}

// --- Capture ----------------------------------------------------------------------------------------------

HWND SetCapture(HWND window) {
    // Answers with the former holder. A handle that is no window leaves the capture unchanged and
    // gives null.
    return IsWindow(window) ? std::exchange(Desktop::Current().capture, window) : nullptr;
}

BOOL ReleaseCapture() {
    Desktop::Current().capture = nullptr;
    return TRUE;
}

// --- Clipboard --------------------------------------------------------------------------------------------

void SetClipboardText(std::u16string text) {
    Desktop::Current().clipboard = std::move(text);
    // Goes up even when the text is the same as before, so each call counts as a change.
    ++Desktop::Current().clipboardNumber;
}

std::u16string ClipboardText() {
    return Desktop::Current().clipboard;
}

DWORD GetClipboardSequenceNumber() {
    return Desktop::Current().clipboardNumber;
}
