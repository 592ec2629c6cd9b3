/*
 * Finds windows by what a person calls them, going depth first through visible children from the
 * strictest kind of match to the loosest. FindControl looks in the window in front and then in the
 * main one, and throws Refused when both fail. FindUsable adds the conditions for real use, while
 * PressIfGrey wants the opposite: a control that is in sight but locked.
 */
#include "frame/windows/Search.h"

#include <functional>

#include "frame/Instance.h"
#include "frame/windows/MainWindow.h"
#include "frame/windows/Marks.h"
#include "platform/platform.h"
#include "platform/window/controls.h"
#include "platform/window/hosting.h"

namespace {

using Test = std::function<bool(const Window&)>;

// A hidden window hides its whole branch, and a parent that fits comes before its children.
std::shared_ptr<Window> FindBelow(const Window& parent, const Test& fits) {
    for (const auto& child : parent.Children()) {
        if (!child->Visible()) continue;
        if (fits(*child)) return child;
        if (auto found = FindBelow(*child, fits)) return found;
    }
    return nullptr;
}

// Group boxes share the class of buttons; the type bits of the style tell them apart.
bool IsGroup(const Window& window) {
    return window.Kind() == WindowKind::Button && (window.Style() & BS_TYPEMASK) == BS_GROUPBOX;
}

// Marks are taken out of the window's text but not out of the one asked for: "apply" finds
// "&Apply".
bool HasText(const Window& window, const std::string& text) {
    return ToUpper(ReadMarks(ToUtf8(window.Text()))) == ToUpper(text);
}

// The control behind the label with this text.
std::shared_ptr<Window> FindLabelled(const Window& root, const std::string& text) {
    const auto label = FindBelow(
        root, [&](const Window& one) { return one.Kind() == WindowKind::Static && HasText(one, text); });
    if (!label) return nullptr;
    // Further labels and hidden windows between are passed over: behind "Range", "from" and an
    // edit field, the field is found. With nothing behind it, the label itself is the result.
    bool behind = false;
    for (const auto& sibling : label->Parent()->Children()) {
        if (behind && sibling->Visible() && sibling->Kind() != WindowKind::Static) return sibling;
        behind = behind || sibling == label;
    }
    return label;
}

// The order settles clashes: "12" is the control with that number before it is a button with that
// text. A part of a class, such as "edit", comes last because it fits so easily.
std::shared_ptr<Window> FindIn(const Window& root, const std::string& name) {
    const auto tests = {
        Test([&](const Window& one) { return std::to_string(static_cast<int>(one.Id())) == name; }),
        Test([&](const Window& one) {
            return one.Kind() == WindowKind::Button && !IsGroup(one) && HasText(one, name);
        })};
    for (const Test& test : tests)
        if (auto found = FindBelow(root, test)) return found;
    if (auto found = FindLabelled(root, name)) return found;
    return FindBelow(
        root, [&](const Window& one) { return ToUpper(one.ClassName()).find(ToUpper(name)) != name.npos; });
}

// Whether its middle can be seen.
bool InSight(const Window& window) {
    RECT place;
    GetWindowRect(window.Handle(), &place);
    const LONG x = (place.left + place.right) / 2, y = (place.top + place.bottom) / 2;
    // The middle has to lie within the window itself and its ancestors up to the top. A control
    // from 90 to 130 in a parent that ends at 100 has its middle at 110 and is out of sight; so is
    // one without any size. Windows that cover it are not considered.
    for (const Window* one = &window; one; one = one->Parent()) {
        GetWindowRect(one->Handle(), &place);
        if (x < place.left || x >= place.right || y < place.top || y >= place.bottom) return false;
    }
    return true;
}

}  // namespace

HWND WindowInFront(const MainWindow& main) {
    for (const auto& window : TopLevelWindows())
        if (window->Visible() && window->Handle() != main.m_hWnd) return window->Handle();
    const HWND shown = main.ShownHost();
    return shown ? shown : main.m_hWnd;
}

std::shared_ptr<Window> FindControl(const MainWindow& main, const std::string& name) {
    for (const HWND root : {WindowInFront(main), main.m_hWnd})
        if (auto found = FindIn(*Window::Find(root), name)) return found;
    throw Refused("there is no \"" + name + "\" to be seen");
}

std::shared_ptr<Window> FindUsable(const MainWindow& main, const std::string& name) {
    auto found = FindControl(main, name);
    // Refused, as in FindControl, is what WhenUsable retries, so a caller can wait there for the
    // control.
    if (!found->EnabledWithAncestors()) throw Refused("\"" + name + "\" is disabled");
    if (!InSight(*found))
        throw Refused("\"" + name + "\" lies outside of what can be seen: scroll or resize");
    return found;
}

void PressIfGrey(const MainWindow& main, const std::string& name) {
    const auto control = FindControl(main, name);
    // A read-only field is enabled as far as the system knows, but as locked for a person as a
    // grey one.
    const bool isLocked = control->Kind() == WindowKind::Edit && control->Style() & ES_READONLY;
    // Sends the notice that precedes a click, and no click: the control itself is not operated.
    if ((isLocked || !control->EnabledWithAncestors()) && InSight(*control))
        SendMessageA(control->Handle(), WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(control->Handle()),
                     MAKELPARAM(1, WM_LBUTTONDOWN));
}

// An AtlAxWin window exists even when its control could not be created. Its text names what it was
// to host.
std::string FindMissingPart(HWND window) {
    const auto part = FindBelow(*Window::Find(window), [](const Window& one) {
        CComPtr<IUnknown> control;
        return one.ClassName() == "AtlAxWin" && FAILED(AtlAxGetControl(one.Handle(), &control));
    });
    return part ? ToUtf8(part->Text()) : "";
}
