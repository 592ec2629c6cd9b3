// The keyboard inside dialogs.

#include "platform/window/keyboard.h"

#include <algorithm>

#include "platform/system/text.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"

namespace {

// --- The tab order --------------------------------------------------------------------------------------

struct Stop {
    // Kept as a handle, so whoever uses the entry looks the window up again.
    HWND window;
    bool stops;  // else only a place to start from
};

// Judges a window by its own style bits alone. AddStops covers the containers in between, because
// it does not go into a hidden or disabled one.
bool Reachable(const Window& window) {
    return window.Visible() && window.Enabled();
}

// Lists windows in tab order, each container before its children. Windows that Tab skips are
// listed too, so that a search can start from a label. A container with WS_EX_CONTROLPARENT is
// never a stop itself: when reachable, its children follow right behind it. Children of other
// windows stay out.
void AddStops(const Window& parent, std::vector<Stop>& ring) {
    for (const auto& child : parent.Children()) {
        const bool passage = child->ExStyle() & WS_EX_CONTROLPARENT;
        const bool takesKeys = child->Kind() != WindowKind::Plain && (child->Style() & WS_TABSTOP);
        ring.push_back({child->Handle(), !passage && takesKeys && Reachable(*child)});
        if (passage && Reachable(*child)) AddStops(*child, ring);
    }
}

// Where the control stands in the ring, or the nearest window around it that does; the end when none does.
std::vector<Stop>::iterator FindPlace(std::vector<Stop>& ring, HWND control) {
    // A child of a control without WS_EX_CONTROLPARENT is missing from the ring, so the climb ends
    // at that control. A null control gives the end at once.
    for (; control; control = GetParent(control)) {
        const auto place = std::ranges::find(ring, control, &Stop::window);
        if (place != ring.end()) return place;
    }
    return ring.end();
}

// --- Buttons --------------------------------------------------------------------------------------------

LRESULT DialogCode(HWND control, const MSG* key = nullptr) {
    // With a key the control can claim just that one; without it the answer is about the control
    // in general.
    return SendMessageA(control, WM_GETDLGCODE, key ? key->wParam : 0, reinterpret_cast<LPARAM>(key));
}

bool IsPushButton(HWND control) {
    return DialogCode(control) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON);
}

// Asks the direct children only, and the first with the mark wins. Null when none has it.
HWND DefaultButton(const Window& dialog) {
    for (const auto& child : dialog.Children())
        if (DialogCode(child->Handle()) & DLGC_DEFPUSHBUTTON) return child->Handle();
    return nullptr;
}

// A push button of the dialog that gets the focus takes over the default mark.
void MoveDefaultMark(const Window& dialog, HWND button) {
    const HWND old = DefaultButton(dialog);
    // When the focus goes to an edit, or to a button inside a nested container, the mark stays
    // where it was, and Enter still finds it there.
    if (old == button || GetParent(button) != dialog.Handle() || !IsPushButton(button)) return;
    SendMessageA(old, BM_SETSTYLE, BS_PUSHBUTTON, TRUE);
    SendMessageA(button, BM_SETSTYLE, BS_DEFPUSHBUTTON, TRUE);
}

// A hidden button swallows the key: neither a click nor a command follows. Only when the dialog
// has no such button does it get the bare WM_COMMAND, so Escape reaches its IDCANCEL handler
// without a Cancel button.
void Press(HWND dialog, HWND button, int id) {
    if (button) {
        if (IsWindowVisible(button)) SendMessageA(button, BM_CLICK, 0, 0);
        return;
    }
    SendMessageA(dialog, WM_COMMAND, MAKEWPARAM(static_cast<WORD>(id), BN_CLICKED), 0);
}

void PressEnter(HWND dialog, const Window& window, HWND focus) {
    // The order is the focused push button, then the marked one, then the IDOK button, and at last
    // the bare IDOK command.
    const HWND pressed = IsPushButton(focus) ? focus : DefaultButton(window);
    Press(dialog, pressed ? pressed : GetDlgItem(dialog, IDOK), IDOK);
}

// --- Marked letters -------------------------------------------------------------------------------------

// "&x" marks the x; "&&" is a plain ampersand.
bool HasMark(std::u16string_view text, char16_t letter) {
    // Stops one short of the end, since a last ampersand has no letter to mark.
    for (std::size_t i = 0; i + 1 < text.size(); ++i) {
        if (text[i] != u'&') continue;
        // Steps over the character behind the ampersand, so a pair is used up together: in
        // "A&&B&c" only c is marked, not B.
        ++i;
        if (text[i] != u'&' && EqualIgnoringCase(text.substr(i, 1), {&letter, 1})) return true;
    }
    return false;
}

// Searches the whole ring, not just its stops, because labels and group boxes carry marks as well.
// The first match ends the search, so the ring is not used again after handlers have run.
bool FollowMark(HWND dialog, const Window& window, HWND focus, char16_t letter) {
    std::vector<Stop> ring;
    AddStops(window, ring);
    const auto place = FindPlace(ring, focus);
    // The present control becomes the last entry. Two controls with the same letter therefore take
    // turns.
    if (place != ring.end()) std::rotate(ring.begin(), place + 1, ring.end());  // what comes next wins
    for (const Stop& stop : ring) {
        const auto control = Window::Find(stop.window);
        const bool button = control->Kind() == WindowKind::Button;
        if ((!button && control->Kind() != WindowKind::Static) || !IsWindowVisible(stop.window) ||
            !control->EnabledWithAncestors() || !HasMark(control->Text(), letter))
            continue;
        // The focus moves before the click, so the click's handler already finds it on the button.
        // A group box is no target itself and leads on like a label.
        if (button && (control->Style() & BS_TYPEMASK) != BS_GROUPBOX) {
            FocusControl(dialog, stop.window);
            SendMessageA(stop.window, BM_CLICK, 0, 0);
        } else if (const HWND next = GetNextDlgTabItem(dialog, stop.window, FALSE)) {
            FocusControl(dialog, next);  // a label leads to its field
        }
        return true;
    }
    return false;
}

// --- Arrows: round the controls of a group --------------------------------------------------------------

void MoveInGroup(HWND dialog, HWND focus, bool back) {
    // The group runs from the nearest WS_GROUP sibling at or before the focus up to the next one
    // that has the bit. Without such a start it begins at the first child.
    const auto control = Window::Find(focus);
    const Window* parent = control ? control->Parent() : nullptr;
    if (!parent) return;
    const auto& siblings = parent->Children();
    const auto starts = [](const std::shared_ptr<Window>& one) { return (one->Style() & WS_GROUP) != 0; };
    const auto place = std::ranges::find(siblings, control);
    auto first = place;
    while (first != siblings.begin() && !starts(*first)) --first;
    auto last = std::find_if(place + 1, siblings.end(), starts);

    // The focused control is taken in unconditionally, so the group is never empty and the search
    // for the focus succeeds.
    std::vector<HWND> group;
    for (auto one = first; one != last; ++one)
        if (one == place || (Reachable(**one) && !(DialogCode((*one)->Handle()) & DLGC_STATIC)))
            group.push_back((*one)->Handle());
    const auto count = group.size();
    const auto at = static_cast<std::size_t>(std::ranges::find(group, focus) - group.begin());
    // Going back adds count - 1 instead of subtracting, which keeps the unsigned sum from passing
    // below zero: with three controls, back from 0 gives (0 + 2) % 3 = 2, and forward from 2 gives
    // 0.
    const HWND next = group[(at + (back ? count - 1 : 1)) % count];
    if (next == focus) return;
    FocusControl(dialog, next);
    // The low style bits mean something else in other classes, so the control must also say that
    // it is a radio button. The click then selects it along with the move.
    if ((GetWindowLongA(next, GWL_STYLE) & BS_TYPEMASK) == BS_AUTORADIOBUTTON &&
        (DialogCode(next) & DLGC_RADIOBUTTON))
        SendMessageA(next, BM_CLICK, 0, 0);
}

// --- Keys -----------------------------------------------------------------------------------------------

// True when the key was the dialog's own.
bool HandleKey(HWND dialog, const Window& window, const MSG& message) {
    const HWND focus = message.hwnd;
    const LRESULT code = DialogCode(focus, &message);
    // The control claims this very key, so it is dispatched like any other message. This comes
    // first: even Enter and Escape can be claimed.
    if (code & DLGC_WANTMESSAGE) return false;
    switch (message.wParam) {
        case VK_TAB:
            // A negative key state means that the key is down. Ctrl+Tab is left to the control.
            if ((code & DLGC_WANTTAB) || GetKeyState(VK_CONTROL) < 0) return false;
            if (const HWND next = GetNextDlgTabItem(dialog, focus, GetKeyState(VK_SHIFT) < 0))
                FocusControl(dialog, next);
            // Tab is used up even when there is nowhere to go.
            return true;
        case VK_LEFT:
        case VK_UP:
        case VK_RIGHT:
        case VK_DOWN:
            if (code & DLGC_WANTARROWS) return false;
            MoveInGroup(dialog, focus, message.wParam == VK_LEFT || message.wParam == VK_UP);
            return true;
        case VK_RETURN:
            PressEnter(dialog, window, focus);
            return true;
        case VK_CANCEL:
        case VK_ESCAPE:
            Press(dialog, GetDlgItem(dialog, IDCANCEL), IDCANCEL);
            return true;
        default:
            return false;
    }
}

}  // namespace

void FocusControl(HWND dialog, HWND control) {
    SetFocus(control);
    // SetFocus runs handlers, and selecting text or moving the mark for a control that has lost
    // the focus again would be wrong.
    if (GetFocus() != control) return;  // a handler has sent it on
    if (DialogCode(control) & DLGC_HASSETSEL) SendMessageA(control, EM_SETSEL, 0, -1);
    // Looked up only now, since those handlers may have closed the dialog.
    if (const auto window = Window::Find(dialog)) MoveDefaultMark(*window, control);
}

// Turns the ring so that the control comes last, then takes the first stop. From B in A B C D,
// forward searches C D A B and backward A D C B. A control that is the only stop is thus its own
// successor. An unknown control gives the first stop, or the last when going back.
HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous) {
    const auto window = Window::Find(dialog);
    if (!window) return nullptr;
    std::vector<Stop> ring;
    AddStops(*window, ring);
    const auto place = FindPlace(ring, control);
    if (previous) {
        if (place != ring.end()) std::rotate(ring.begin(), place, ring.end());
        std::ranges::reverse(ring);
    } else if (place != ring.end()) {
        std::rotate(ring.begin(), place + 1, ring.end());
    }
    const auto next = std::ranges::find(ring, true, &Stop::stops);
    return next == ring.end() ? nullptr : next->window;
}

BOOL IsDialogMessageA(HWND dialog, MSG* message) {
    // This reference keeps the window object alive while a handler closes the dialog.
    const auto window = Window::Find(dialog);
    if (!window || !message || (message->hwnd != dialog && !IsChild(dialog, message->hwnd))) return FALSE;
    bool done = false;
    // Commands are taken from key presses, marked letters from characters. Without Alt a letter
    // counts only where the control does not want characters: x clicks "&x" from a button but
    // stays text while typing.
    if (message->message == WM_KEYDOWN)
        done = HandleKey(dialog, *window, *message);
    else if (message->message == WM_SYSCHAR ||
             (message->message == WM_CHAR && !(DialogCode(message->hwnd) & DLGC_WANTCHARS)))
        done = FollowMark(dialog, *window, message->hwnd, static_cast<char16_t>(message->wParam));
    // A key that was used is not translated either, so a Tab that moved the focus types nothing.
    if (!done) {
        TranslateMessage(message);
        DispatchMessageA(message);
    }
    // TRUE also when the message was merely dispatched, so the caller must not dispatch it again.
    return TRUE;
}
