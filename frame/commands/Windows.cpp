// The windows: user interfaces of the DTMs, and what a person does with mouse and keyboard.

#include <algorithm>

#include "frame/Documents.h"
#include "frame/commands/Command.h"
#include "frame/view/View.h"
#include "frame/windows/Marks.h"
#include "frame/windows/Search.h"
#include "platform/window/controls/combo_box.h"
#include "platform/window/controls/list_box.h"
#include "platform/window/controls/tree.h"
#include "platform/window/input.h"
#include "platform/window/log.h"

namespace {

// --- User interfaces --------------------------------------------------------------------------------------

std::string Open(Session& session, Words words) {
    Instance& instance = session.frame.Current();
    for (const Function& function : instance.Functions()) {
        if (function.id != words[0] && function.name != words[0]) continue;
        if (!function.enabled) instance.Refuse("the function \"" + function.name + "\" is disabled");
        session.frame.windows.Open(instance, ToUtf8(FunctionCallDocument(function.id).View()));
        return {};
    }
    instance.Refuse("the DTM has no function \"" + words[0] + "\"");
}

std::string Close(Session& session, Words) {
    const HWND shown = session.frame.windows.main.ShownHost();
    if (!shown) throw Refused("no user interface is open");
    if (!session.frame.windows.Close(shown)) throw Refused("the user interface stays open");
    return {};
}

std::string Resize(Session& session, Words words) {
    session.frame.windows.main.ResizeHosts(NumberOf(words[0]), NumberOf(words[1]));
    return {};
}

// --- Looking ----------------------------------------------------------------------------------------------

HWND Named(Session& session, Words words) {
    const MainWindow& main = session.frame.windows.main;
    if (words.empty()) return WindowInFront(main);
    return words[0] == "main" ? main.m_hWnd : FindControl(main, words[0])->Handle();
}

std::string Describe(Session& session, Words words) {
    std::string text = DescribeWindows(Named(session, words), false);
    if (text.ends_with('\n')) text.pop_back();
    return text;
}

std::string Text(Session& session, Words words) {
    const auto window = FindControl(session.frame.windows.main, words[0]);
    const std::string text = ToUtf8(window->Text());
    const bool marked = window->Kind() == WindowKind::Static || window->Kind() == WindowKind::Button;
    return marked ? ReadMarks(text) : text;
}

std::string Picture(Session& session, Words words) {
    if (!SavePicture(Named(session, words.subspan(1)), words[0]))
        throw Refused("the file \"" + words[0] + "\" cannot be written");
    return {};
}

std::string ShowDesktop(Session& session, Words) {
    Windows& windows = session.frame.windows;
    ShowWindow(windows.main.m_hWnd, SW_SHOW);
    windows.onDesktop = StartView();
    if (!windows.onDesktop) throw Refused("there is no display");
    return {};
}

// --- Mouse and keyboard -----------------------------------------------------------------------------------

// Until the windows have handled all input.
void Handle(Session& session) {
    constexpr DWORD kLongest = 2000;  // messages of no window stay
    const DWORD begin = GetTickCount();
    do {
        session.frame.Serve();
    } while (MsgWaitForMultipleObjects(0, nullptr, FALSE, 0, QS_ALLINPUT) == WAIT_OBJECT_0 &&
             GetTickCount() - begin < kLongest);
}

std::string Click(Session& session, Words words) {
    ClickWindow(FindUsable(session.frame.windows.main, words[0])->Handle());
    Handle(session);
    return {};
}

std::string Type(Session& session, Words words) {
    const auto field = FindUsable(session.frame.windows.main, words[0]);
    if (field->Style() & ES_READONLY && field->Kind() == WindowKind::Edit)
        throw Refused("\"" + words[0] + "\" can only be read");
    ClickWindow(field->Handle());
    PressKey('A', kControl);
    PressKey(VK_DELETE);
    TypeText(ToUtf16(words[1]));
    Handle(session);
    return {};
}

constexpr struct {
    std::string_view name;
    int key;
} kKeys[] = {
    {"Tab", VK_TAB},       {"Enter", VK_RETURN},   {"Escape", VK_ESCAPE}, {"Space", VK_SPACE},
    {"Up", VK_UP},         {"Down", VK_DOWN},      {"Left", VK_LEFT},     {"Right", VK_RIGHT},
    {"Home", VK_HOME},     {"End", VK_END},        {"PageUp", VK_PRIOR},  {"PageDown", VK_NEXT},
    {"Delete", VK_DELETE}, {"Backspace", VK_BACK}, {"F1", VK_F1},         {"F4", VK_F4},
};
constexpr struct {
    std::string_view name;
    unsigned bit;
} kModifiers[] = {{"Shift+", kShift}, {"Ctrl+", kControl}, {"Alt+", kAlt}};

void Press(const std::string& word) {
    std::string_view rest = word;
    unsigned modifiers = 0;
    for (bool found = true; found;) {
        found = false;
        for (const auto& modifier : kModifiers) {
            if (!rest.starts_with(modifier.name)) continue;
            rest.remove_prefix(modifier.name.size());
            modifiers |= modifier.bit;
            found = true;
        }
    }
    const auto key = std::ranges::find(kKeys, rest, [](const auto& each) { return each.name; });
    if (key != std::end(kKeys)) return PressKey(key->key, modifiers);
    const std::string character = modifiers ? ToUpper(std::string(rest)) : std::string(rest);
    if (ToUtf16(character).size() != 1) throw std::invalid_argument("there is no key \"" + word + "\"");
    if (modifiers & (kControl | kAlt))
        PressKey(character[0], modifiers);
    else
        TypeText(ToUtf16(character));
}

std::string PressKeys(Session& session, Words words) {
    for (const std::string& word : words) Press(word);
    Handle(session);
    return {};
}

// --- Lists and trees --------------------------------------------------------------------------------------

int IndexOf(const std::vector<ListItem>& items, const std::u16string& text) {
    const auto found = std::ranges::find(items, text, &ListItem::text);
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

const TreeItem* FindItem(const TreeItem& parent, const std::u16string& text) {
    for (const auto& child : parent.children) {
        if (child->text == text) return child.get();
        if (const TreeItem* found = FindItem(*child, text)) return found;
    }
    return nullptr;
}

void SendItem(HWND control, UINT message, const TreeItem* item) {
    InputControl(control, message, reinterpret_cast<WPARAM>(item));
}

void OpenAbove(const Tree& tree, const TreeItem* item) {
    const TreeItem* parent = item->parent;
    if (!parent || parent == &tree.Root()) return;
    OpenAbove(tree, parent);
    if (!parent->expanded) SendItem(tree.Handle(), INPUT_TOGGLE, parent);
}

bool PickItem(const Window& control, const std::u16string& text) {
    if (control.Kind() == WindowKind::Tree) {
        const auto& tree = static_cast<const Tree&>(control);
        const TreeItem* item = FindItem(tree.Root(), text);
        if (!item) return false;
        ClickWindow(control.Handle());
        OpenAbove(tree, item);
        SendItem(control.Handle(), INPUT_PICK, item);
        return true;
    }
    const bool combo = control.Kind() == WindowKind::ComboBox;
    if (!combo && control.Kind() != WindowKind::ListBox) return false;
    const int index = IndexOf(
        combo ? static_cast<const ComboBox&>(control).Items() : static_cast<const ListBox&>(control).Items(),
        text);
    if (index < 0) return false;
    ClickWindow(control.Handle());  // opens a closed list
    InputControl(control.Handle(), INPUT_PICK, static_cast<WPARAM>(index));
    return true;
}

std::string Pick(Session& session, Words words) {
    const auto control = FindUsable(session.frame.windows.main, words[0]);
    if (!PickItem(*control, ToUtf16(words[1])))
        throw Refused("\"" + words[0] + "\" has no item \"" + words[1] + "\"");
    Handle(session);
    return {};
}

constexpr Command kCommands[] = {
    {"open", "FUNCTION", "open the user interface of a function, by its number or name", Open},
    {"close", "", "close the user interface that is shown", Close},
    {"windows", "", "list the open user interfaces",
     [](Session& session, Words) { return session.frame.windows.main.Describe(); }},
    {"window", "[CONTROL]", "describe the window in front, one control of it, or the frame's \"main\" window",
     Describe},
    {"text", "CONTROL", "the text that it shows", Text},
    {"click", "CONTROL", "click a button by its text, a field by its label, or either by its number", Click},
    {"type", "CONTROL TEXT", "put this text into a field", Type},
    {"pick", "CONTROL ITEM", "pick an item of a list or tree", Pick},
    {"press", "KEY ...", "press keys where the focus is, for example a Tab Ctrl+C Alt+T", PressKeys},
    {"resize", "WIDTH HEIGHT", "give the user interfaces this size", Resize},
    {"picture", "FILE [CONTROL]", "write what \"window\" describes as a PNG file", Picture},
    {"desktop", "", "show the windows on the desktop", ShowDesktop},
};

}  // namespace

const CommandGroup kWindowCommands{"Windows", kCommands};
