/*
 * Turns a window tree into text by walking it from a root, parents before children, and sets the
 * thread's message log. The log itself is filled by Window::Receive through the pointer kept in
 * Desktop, so the vector must live until another pointer or null replaces it.
 */
#include "platform/window/log.h"

#include "platform/system/text.h"
#include "platform/window/controls.h"
#include "platform/window/desktop.h"

void LogWindowMessages(std::vector<LoggedMessage>* log) {
    Desktop::Current().log = log;
}

namespace {

std::string Quoted(const std::u16string& text) {
    std::string quoted = " \"";
    // Line ends are written as a visible \n and carriage returns dropped, which keeps a text on
    // its window's line.
    for (const char c : ToUtf8(text)) {
        if (c == '\n')
            quoted += "\\n";
        else if (c != '\r')
            quoted += c;
    }
    return quoted + "\"";
}

void Describe(const Window& window, bool withHidden, const std::string& indent, std::string& text) {
    const RECT& place = window.Place();
    text += indent + window.ClassName() + " " + std::to_string(static_cast<int>(window.Id())) + " (" +
            std::to_string(place.left) + ", " + std::to_string(place.top) + ", " +
            std::to_string(place.right - place.left) + ", " + std::to_string(place.bottom - place.top) + ")";
    if (!window.Text().empty()) text += Quoted(window.Text());
    if (!window.Visible()) text += " hidden";
    if (!window.Enabled()) text += " disabled";
    if (window.Handle() == GetFocus()) text += " focus";
    for (const char c : window.DescribeState()) text += c == '\n' ? "\n" + indent : std::string(1, c);
    if (const std::u16string tip = TipOf(window.Handle()); !tip.empty()) text += " tip" + Quoted(tip);
    text += "\n";
    // A hidden window still gets its own line; only its children are left out. This holds for the
    // root too.
    if (!window.Visible() && !withHidden) return;
    for (const auto& child : window.Children()) Describe(*child, withHidden, indent + "  ", text);
}

}  // namespace

std::string DescribeWindows(HWND root, bool withHidden) {
    std::string text;
    if (const auto window = Window::Find(root)) Describe(*window, withHidden, "", text);
    return text;
}
