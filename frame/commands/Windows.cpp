// The windows: user interfaces of the DTMs, and what a person does with mouse and keyboard.

#include <algorithm>
#include <filesystem>

#include "frame/Documents.h"
#include "frame/commands/Command.h"
#include "frame/view/View.h"
#include "frame/windows/Marks.h"
#include "frame/windows/PageTree.h"
#include "frame/windows/Patience.h"
#include "frame/windows/Search.h"
#include "platform/window/controls/button.h"
#include "platform/window/controls/combo_box.h"
#include "platform/window/controls/list_box.h"
#include "platform/window/input.h"
#include "platform/window/log.h"

namespace {

// --- User interfaces --------------------------------------------------------------------------------------

std::string Open(Session& session, Words words) {
    // Finds the function by number or name, then checks it before opening. Nothing is returned
    // behind the last Refuse, so the code counts on Refuse leaving the function by an exception.
    Instance& instance = session.frame.Current();
    for (const Function& function : instance.Functions()) {
        if (function.id != words[0] && function.name != words[0]) continue;
        const bool needsLine =
            function.application == "fdtOnlineParameterize" && !instance.HasCommunication();
        // The call document made from the function's id is the key of the window: IsOpen and Open
        // have to get the same text, or an open window would not be recognised.
        const std::string call = ToUtf8(FunctionCallDocument(function.id).View());
        // Asked before the plain "disabled" case, because a function can be disabled just because
        // its window is open, and this message tells more.
        if (!function.enabled && session.frame.windows.IsOpen(instance, call))
            instance.Refuse("\"" + function.name + "\" is open already");
        if (!function.enabled)
            instance.Refuse((needsLine ? "\"connect\" it first: the function \"" : "the function \"") +
                            function.name + "\" is disabled");
        session.frame.windows.Open(instance, call);
        // Missing parts are no failure: the window stays open, and the answer names the class
        // whose library has to be registered.
        const std::string missing = FindMissingPart(WindowInFront(session.frame.windows.main));
        if (missing.empty()) return {};
        return "parts of it are missing: \"register\" the library that has the class " + missing;
    }
    instance.Refuse("the DTM has no function \"" + words[0] + "\"; \"functions\" lists them");
}

std::string Close(Session& session, Words) {
    CloseShown(session.frame);
    return {};
}

std::string Resize(Session& session, Words words) {
    session.frame.windows.main.ResizeHosts(NumberOf(words[0]), NumberOf(words[1]));
    return {};
}

// --- Looking ----------------------------------------------------------------------------------------------

HWND Named(Session& session, Words words) {
    // Without a word this is the window in front. "main" is taken before any search, so a control
    // of that name cannot be reached by it.
    const MainWindow& main = session.frame.windows.main;
    if (words.empty()) return WindowInFront(main);
    return words[0] == "main" ? main.m_hWnd : FindControl(main, words[0])->Handle();
}

std::string Describe(Session& session, Words words) {
    std::string text = DescribeWindows(Named(session, words), false);
    if (text.ends_with('\n')) text.pop_back();
    return text;
}

// Check boxes and radio buttons.
bool IsMark(const Window& window) {
    // The kind is checked first because the cast to Button below is valid for buttons alone. Push
    // buttons and group boxes are no marks and are treated by their caption.
    if (window.Kind() != WindowKind::Button) return false;
    const DWORD type = static_cast<const Button&>(window).Type();
    return type == BS_CHECKBOX || type == BS_AUTOCHECKBOX || type == BS_AUTORADIOBUTTON;
}

std::string Text(Session& session, Words words) {
    const auto window = FindControl(session.frame.windows.main, words[0]);
    // A mark answers its state and not its caption, in the same words that TypeInto takes for it,
    // so an answer of "text" can be given back to "type".
    if (IsMark(*window)) return static_cast<const Button&>(*window).Checked() ? "on" : "off";
    const std::string text = ToUtf8(window->Text());
    // Only captions of labels and buttons go through ReadMarks. What stands in a field or list is
    // returned unchanged, since it is data.
    const bool marked = window->Kind() == WindowKind::Static || window->Kind() == WindowKind::Button;
    return marked ? ReadMarks(text) : text;
}

// "150%" as a factor.
double ScaleOf(const std::string& word) {
    // "150%" loses its last character and gives 150 / 100 = 1.5. A word without the percent sign
    // becomes 0, which the range check below refuses with the same message as 10% or 500%.
    const double scale = word.ends_with('%') ? RealNumberOf(word.substr(0, word.size() - 1)) / 100 : 0;
    if (scale < 0.5 || scale > 4)
        throw std::invalid_argument("\"" + word + "\" is not a scale from 50% to 400%");
    return scale;
}

void SaveOne(HWND window, const std::filesystem::path& file, double scale) {
    if (!SavePicture(window, file, scale))
        throw Refused("the file \"" + file.string() + "\" cannot be written");
}

std::string Picture(Session& session, Words words) {
    // The file name comes first, so a scale is looked for only behind it: a file called "50%"
    // alone is no scale.
    const bool scaled = words.size() > 1 && words.back().ends_with('%');
    // What lies between file and scale names the control. "a.png OK 200%" has 3 words, so 3 - 1 -
    // 1 = 1 is left, "OK"; "a.png 200%" leaves none, which means the window in front.
    const Words control = words.subspan(1, words.size() - 1 - scaled);
    SaveOne(Named(session, control), words[0], scaled ? ScaleOf(words.back()) : 1);
    return {};
}

std::string ShowDesktop(Session& session, Words) {
    Windows& windows = session.frame.windows;
    ShowWindow(windows.main.m_hWnd, SW_SHOW);
    // The result is kept before it is tested, so onDesktop tells the truth even when there is no
    // display and the command is refused. StopView in main ends the view.
    windows.onDesktop = StartView();
    if (!windows.onDesktop) throw Refused("there is no display");
    return {};
}

// --- Mouse and keyboard -----------------------------------------------------------------------------------

// Until the windows have done all that the input asks for.
void Handle(Session& session) {
    // Limits only the wait for left-over messages. Input that is still at work sets the clock back
    // each time round, so a slow reaction of a DTM is not cut off after two seconds.
    constexpr DWORD kLongest = 2000;  // messages of no window stay
    constexpr DWORD kPause = 10;
    // Input may already be at work when this is called from within other input. Only what comes on
    // top of that count is waited for; waiting for zero could then never end.
    const int before = CountInputAtWork();
    DWORD begin = GetTickCount();
    bool isAtWork = false;
    do {
        // The first round serves without a pause, so quick reactions cost no time. Later rounds
        // wait 10 ms each while the input is at work.
        session.frame.Serve(isAtWork ? kPause : 0);
        // A cancelled command stops waiting for its input, though messages already in the queue
        // are still served below.
        isAtWork = CountInputAtWork() > before && !session.frame.cancelled;
        if (isAtWork) begin = GetTickCount();
    } while (isAtWork || (MsgWaitForMultipleObjects(0, nullptr, FALSE, 0, QS_ALLINPUT) == WAIT_OBJECT_0 &&
                          GetTickCount() - begin < kLongest));
}

// What a person does to a control, as soon as it can be used.
template <class Work>
void Use(Session& session, const std::string& name, Work work) {
    // Finds the control anew in each attempt instead of keeping it, as windows may be replaced
    // while the frame waits. The work runs on the control that FindUsable returns, and Handle then
    // serves what it set off.
    const MainWindow& main = session.frame.windows.main;
    bool tried = false;
    WhenUsable(session.frame, [&] {
        // The flag is set in the first attempt, so PressIfGrey runs once however often WhenUsable
        // repeats this function.
        if (!std::exchange(tried, true)) PressIfGrey(main, name);
        work(*FindUsable(main, name));
    });
    Handle(session);
}

std::string Click(Session& session, Words words) {
    Use(session, words[0], [](const Window& control) { ClickWindow(control.Handle()); });
    return {};
}

// Names are compared exactly, with capitals: "Tab" is a key, while "tab" is refused as more than
// one character. Single characters need no row here.
constexpr struct {
    std::string_view name;
    int key;
} kKeys[] = {
    {"Tab", VK_TAB},       {"Enter", VK_RETURN},   {"Escape", VK_ESCAPE}, {"Space", VK_SPACE},
    {"Up", VK_UP},         {"Down", VK_DOWN},      {"Left", VK_LEFT},     {"Right", VK_RIGHT},
    {"Home", VK_HOME},     {"End", VK_END},        {"PageUp", VK_PRIOR},  {"PageDown", VK_NEXT},
    {"Delete", VK_DELETE}, {"Backspace", VK_BACK}, {"F1", VK_F1},         {"F4", VK_F4},
};
// Each name includes its plus sign, so that "Shift+" is cut off as a whole and the bits can be
// joined with "or".
constexpr struct {
    std::string_view name;
    unsigned bit;
} kModifiers[] = {{"Shift+", kShift}, {"Ctrl+", kControl}, {"Alt+", kAlt}};

void Press(const std::string& word) {
    std::string_view rest = word;
    unsigned modifiers = 0;
    // Takes modifiers off the front in any order until a pass finds none. "Ctrl+Shift+a" loses
    // "Ctrl+" in the first pass and "Shift+" in the second; the third finds nothing and leaves
    // "a".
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
    // Virtual-key codes of letters are their capitals in ASCII, so "Ctrl+c" has to press 'C'. For
    // "Shift+a" the capital itself is typed, as text input knows no modifiers.
    const std::string character = modifiers ? ToUpper(std::string(rest)) : std::string(rest);
    // Also refuses a modifier with nothing behind it: "Ctrl+" leaves an empty rest of size 0.
    if (ToUtf16(character).size() != 1) throw std::invalid_argument("there is no key \"" + word + "\"");
    if (modifiers & (kControl | kAlt))
        PressKey(character[0], modifiers);
    else
        TypeText(ToUtf16(character));
}

std::string PressKeys(Session& session, Words words) {
    // All keys are sent before Handle runs once, so a later key does not wait for the windows to
    // finish with an earlier one.
    for (const std::string& word : words) Press(word);
    Handle(session);
    return {};
}

// --- Lists and trees --------------------------------------------------------------------------------------

using Items = std::vector<std::u16string>;

Items ItemsOf(const Window& control) {
    // Stays empty for controls that are neither combo box nor list box; PickItem then refuses the
    // item without listing any.
    Items items;
    if (control.Kind() == WindowKind::ComboBox)
        std::ranges::transform(static_cast<const ComboBox&>(control).Items(), std::back_inserter(items),
                               &ListItem::text);
    else if (control.Kind() == WindowKind::ListBox)
        std::ranges::transform(static_cast<const ListBox&>(control).Items(), std::back_inserter(items),
                               &ListItem::text);
    return items;
}

void PickPage(const Tree& tree, const std::string& name) {
    // Looked up before the first click, so an unknown page leaves the focus and the shown page as
    // they are.
    const TreeItem* item = FindPage(tree, name);
    if (!item) throw Refused("there is no page \"" + name + "\"; \"pages\" lists them");
    ClickWindow(tree.Handle());
    ClickItem(tree, item);
}

void PickItem(const Window& control, const std::string& name, const std::string& text) {
    if (control.Kind() == WindowKind::Tree) return PickPage(static_cast<const Tree&>(control), text);
    // The order of this copy matters, because the position in it is what the control is told to
    // pick. Capitals are ignored, and of equal items the first one wins.
    const Items items = ItemsOf(control);
    const auto found = std::ranges::find_if(
        items, [&](const std::u16string& item) { return EqualIgnoringCase(ToUtf8(item), text); });
    if (found == items.end()) {
        // With the items "Bar" and "Psi" the message ends in "; it has: Bar, Psi"; with no items
        // nothing is added.
        std::string known;
        for (const std::u16string& item : items)
            known += (known.empty() ? "; it has: " : ", ") + ToUtf8(item);
        throw Refused("\"" + name + "\" has no item \"" + text + "\"" + known);
    }
    ClickWindow(control.Handle());  // opens a closed list
    // The position counts from 0, as the items of a Windows list do.
    InputControl(control.Handle(), INPUT_PICK, static_cast<WPARAM>(found - items.begin()));
}

std::string Pick(Session& session, Words words) {
    Use(session, words[0], [&](const Window& control) { PickItem(control, words[0], words[1]); });
    return {};
}

// What a person does to give a control this value.
void TypeInto(const Window& control, const std::string& name, const std::string& text) {
    if (IsMark(control)) {
        // A click toggles, so it is sent only when the state differs. Typing "on" to a box that is
        // already on does nothing.
        if (static_cast<const Button&>(control).Checked() != OnOrOff(text)) ClickWindow(control.Handle());
        return;
    }
    // Whatever is not a text field is taken for a list or tree, and its text for the name of an
    // item.
    if (control.Kind() != WindowKind::Edit && control.Kind() != WindowKind::RichEdit)
        return PickItem(control, name, text);
    if (control.Style() & ES_READONLY) throw Refused("\"" + name + "\" can only be read");
    ClickWindow(control.Handle());
    // Selects and deletes the old text first, since typed text would otherwise be inserted into
    // it. An empty text thus clears the field.
    PressKey('A', kControl);
    PressKey(VK_DELETE);
    TypeText(ToUtf16(text));
}

std::string Type(Session& session, Words words) {
    Use(session, words[0], [&](const Window& control) { TypeInto(control, words[0], words[1]); });
    return {};
}

// --- Pages ------------------------------------------------------------------------------------------------

std::shared_ptr<Tree> TreeOf(Session& session) {
    // The cast is not checked: it relies on the name "tree" finding a control of kind Tree.
    // ShowPage looks for the same name.
    return std::static_pointer_cast<Tree>(FindUsable(session.frame.windows.main, "tree"));
}

std::string Pages(Session& session, Words) {
    std::string list;
    const std::vector<TreePage> pages = PagesOf(*TreeOf(session));
    for (const TreePage& page : pages) list += page.path + "\n";
    return list + std::to_string(pages.size()) + " pages";
}

void ShowPage(Session& session, const std::string& name) {
    Use(session, "tree", [&](const Window& tree) { PickPage(static_cast<const Tree&>(tree), name); });
}

std::string Page(Session& session, Words words) {
    ShowPage(session, words[0]);
    return {};
}

// Numbered, so that the files stand in the order of the tree.
std::string Pictures(Session& session, Words words) {
    constexpr DWORD kQuiet = 3000, kLongest = 8000;  // milliseconds, for a page that reads its values
    // Read before the folder is made, so that a wrong scale leaves nothing behind.
    const double scale = words.size() > 1 ? ScaleOf(words[1]) : 1;
    const std::filesystem::path folder(words[0]);
    std::filesystem::create_directories(folder);
    int number = 0;
    // The list of pages is taken once, before the first of them is shown, so turning pages does
    // not disturb the loop.
    for (const TreePage& page : PagesOf(*TreeOf(session))) {
        ShowPage(session, page.path);
        // Handle has returned by now, but a page may still be reading values from the device; the
        // picture is to show them.
        session.frame.ServeUntilQuiet(kQuiet, kLongest);
        std::string name = page.path;
        // The path of a page has slashes between its levels, which the file system would take for
        // folders.
        std::ranges::replace(name, '/', '-');
        // Adding 100 and dropping the first digit keeps a leading zero: page 7 gives "107" and
        // then "07 ", so that names sort as numbers do.
        const std::string order = std::to_string(100 + ++number).substr(1) + " ";
        SaveOne(WindowInFront(session.frame.windows.main), folder / (order + name + ".png"), scale);
    }
    return std::to_string(number) + " pages";
}

// Each row has the name, the arguments, the help and the handler. Handlers index the words that
// stand without brackets without checking them, so the argument text has to agree with what its
// handler reads. The final true is on rows that only look and send no input.
constexpr Command kCommands[] = {
    {"open", "FUNCTION", "open the user interface of a function, by its number or name", Open},
    {"close", "", "close the user interface that is shown", Close},
    {"windows", "", "list the open user interfaces",
     [](Session& session, Words) { return session.frame.windows.main.Describe(); }, true},
    {"window", "[CONTROL]", "describe the window in front, one control of it, or the frame's \"main\" window",
     Describe, true},
    {"pages", "", "list the pages in its tree", Pages, true},
    {"page", "TITLE", "show a page, by its title or as \"pages\" lists it", Page},
    {"text", "CONTROL", "the text that it shows; on or off for a check box", Text, true},
    {"click", "CONTROL", "click a button by its text, a field by its label, or either by its number", Click},
    {"type", "CONTROL TEXT", "put this text into a field, pick it in a list, or switch a check box on or off",
     Type},
    {"pick", "CONTROL ITEM", "pick an item of a list or tree", Pick},
    {"press", "KEY ...", "press keys where the focus is, for example a Tab Ctrl+C Alt+T", PressKeys},
    {"resize", "WIDTH HEIGHT", "give the user interfaces this size", Resize},
    {"picture", "FILE [CONTROL] [SCALE%]", "write what \"window\" describes as a PNG file", Picture},
    {"pictures", "FOLDER [SCALE%]", "the same for each page in the tree", Pictures},
    {"desktop", "", "show the windows on the desktop", ShowDesktop},
};

}  // namespace

const CommandGroup kWindowCommands{"Windows", kCommands};
