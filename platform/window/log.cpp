#include "platform/window/log.h"

#include "platform/system/text.h"
#include "platform/window/controls.h"
#include "platform/window/desktop.h"

void LogWindowMessages(std::vector<LoggedMessage>* log) {
    Desktop::Current().log = log;
}

namespace {

void Describe(const Window& window, int depth, std::string& text) {
    const RECT& place = window.Place();
    text.append(static_cast<std::size_t>(2 * depth), ' ');
    text += window.ClassName() + " " + std::to_string(static_cast<int>(window.Id())) + " (" +
            std::to_string(place.left) + ", " + std::to_string(place.top) + ", " +
            std::to_string(place.right - place.left) + ", " + std::to_string(place.bottom - place.top) + ")";
    if (!window.Text().empty()) text += " \"" + ToUtf8(window.Text()) + "\"";
    if (!window.Visible()) text += " hidden";
    if (!window.Enabled()) text += " disabled";
    if (window.Handle() == GetFocus()) text += " focus";
    text += window.DescribeState();
    if (const std::u16string tip = TipOf(window.Handle()); !tip.empty())
        text += " tip \"" + ToUtf8(tip) + "\"";
    text += "\n";
    for (const auto& child : window.Children()) Describe(*child, depth + 1, text);
}

}  // namespace

std::string DescribeWindows(HWND root) {
    std::string text;
    if (const auto window = Window::Find(root)) Describe(*window, 0, text);
    return text;
}
