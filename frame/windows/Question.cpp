/*
 * Shows a DTM's message in a popup and keeps the name of the button that answers it. The
 * constructor disables the window beneath, builds sign, text and buttons, and then starts to
 * filter keys; the destructor takes this back. `newest` and m_olderQuestion chain the open
 * questions into a stack, so they have to be destroyed in the reverse order of their creation.
 * Clicks, Escape and the close box meet in Press, which accepts one answer and sets the event that
 * Wait waits for.
 */
#include "frame/windows/Question.h"

#include <algorithm>

#include "frame/Documents.h"
#include "frame/windows/Marks.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"
#include "platform/window/model.h"

namespace {

// `name` is how messages and answers speak of a button. `text` and `german` are its labels;
// isKeyOf in ButtonNamed expects the marked letter to be the first one and a capital.
struct Button {
    int id;
    const char* name;
    const char* text;
    const char* german;
};
// No letter marks two different rows, in either language, so ButtonNamed can take the first match.
// A new row has to keep to that.
constexpr Button kButtons[] = {
    {IDOK, "buttonOk", "OK", "OK"},
    {IDCANCEL, "buttonCancel", "Cancel", "Abbrechen"},
    {IDABORT, "buttonAbort", "&Abort", "&Beenden"},
    {IDRETRY, "buttonRetry", "&Retry", "&Wiederholen"},
    {IDIGNORE, "buttonIgnore", "&Ignore", "&Ignorieren"},
    {IDYES, "buttonYes", "&Yes", "&Ja"},
    {IDNO, "buttonNo", "&No", "&Nein"},
};

// By messageButtons; 0 ends a set.
constexpr struct {
    const char* name;
    int ids[3];
} kSets[] = {
    {"buttonsOk", {IDOK}},
    {"buttonsOkCancel", {IDOK, IDCANCEL}},
    {"buttonsAbortRetryIgnore", {IDABORT, IDRETRY, IDIGNORE}},
    {"buttonsYesNoCancel", {IDYES, IDNO, IDCANCEL}},
    {"buttonsYesNo", {IDYES, IDNO}},
    {"buttonsRetryCancel", {IDRETRY, IDCANCEL}},
};

// A type that is missing here gets no sign: OnDraw then adds nothing.
constexpr struct {
    const char* messageType;
    const char16_t* sign;
    COLORREF colour;
} kSigns[] = {
    {"messageStop", u"\u00D7", RGB(200, 0, 0)},
    {"messageQuestion", u"?", RGB(0, 60, 180)},
    {"messageExclamation", u"!", RGB(200, 120, 0)},
    {"messageInformation", u"i", RGB(0, 60, 180)},
};

constexpr int kMargin = 12;
constexpr int kSignSize = 32;
// 12 + 32 + 12 = 56, which makes the whole window 56 + 320 + 12 = 388 wide.
constexpr int kTextLeft = kMargin + kSignSize + kMargin;
constexpr int kTextWidth = 320;
constexpr int kWidth = kTextLeft + kTextWidth + kMargin;
constexpr int kLineHeight = 13;
constexpr int kCharactersPerLine = kTextWidth / 7;  // wide ones
constexpr int kButtonWidth = 75;
constexpr int kButtonHeight = 23;

// The others wait beneath it, so an answer to one of them would change nothing yet.
HWND newest = nullptr;

// Who types in a field while questions open has not read them: Enter and Space answer only a moment after the
// last character. What belongs to a text never does.
constexpr DWORD kMoment = 1000;  // ms
// Shared by the questions, so that one opened on top of another goes on with the same pause.
bool typing = false;
DWORD lastTyped = 0;

// An estimate that prefers a line too many: with 45 characters to a line, 44 count as one line, 45
// as two and 100 as three. The added line break closes the last line, so an empty text counts as
// one.
int LinesOf(const std::string& text) {
    int lines = 0, length = 0;
    for (const char16_t c : ToUtf16(text) + u"\n") {
        if (c != u'\n' && ++length) continue;
        lines += 1 + length / kCharactersPerLine;
        length = 0;
    }
    return lines;
}

// An unknown or missing set falls back to the first one, a lone OK, so a question has a button in
// any case. The search for an id is dereferenced unchecked: an id in kSets needs its row in
// kButtons.
std::vector<Button> ButtonsOfSet(const std::string& name) {
    const auto set = std::ranges::find(kSets, name, [](const auto& each) { return std::string(each.name); });
    std::vector<Button> buttons;
    for (const int id : set == std::end(kSets) ? kSets[0].ids : set->ids)
        if (id) buttons.push_back(*std::ranges::find(kButtons, id, &Button::id));
    return buttons;
}

}  // namespace

std::vector<std::string> ButtonsOf(IXMLDOMNode* userMessage) {
    std::vector<std::string> names;
    for (const Button& button : ButtonsOfSet(SelectText(userMessage, u"//FDTUserMessage/@messageButtons")))
        names.push_back(button.name);
    return names;
}

// For buttonYes this takes "buttonYes", "yes", "ja", "y" and "j", in capitals or not. The length
// is tested first, so an empty word is not indexed.
std::string ButtonNamed(const std::string& word) {
    const auto isKeyOf = [&](const char* text) {
        return word.size() == 1 && *text == '&' && ToUpper(word)[0] == text[1];
    };
    for (const Button& button : kButtons)
        if (EqualIgnoringCase(word, button.name) || EqualIgnoringCase(word, WordOf(button.name)) ||
            EqualIgnoringCase(word, ReadMarks(button.german)) || isKeyOf(button.text) ||
            isKeyOf(button.german))
            return button.name;
    return {};
}

// Gives the English label whatever language the question is shown in, and an unknown name
// unchanged.
std::string WordOf(const std::string& button) {
    const auto row = std::ranges::find_if(kButtons, [&](const Button& each) { return button == each.name; });
    return row == std::end(kButtons) ? button : ReadMarks(row->text);
}

Question::Question(HWND main, const std::string& instance, IXMLDOMNode* userMessage, bool german)
    : m_disabled(newest ? newest : main), m_olderQuestion(newest), m_focusBefore(GetFocus()) {
    EnableWindow(m_disabled, FALSE);
    const auto attribute = [&](const char16_t* name) {
        return SelectText(userMessage, (std::u16string(u"//FDTUserMessage/@") + name).c_str());
    };
    std::string text;
    for (const auto& line : SelectNodes(userMessage, u"//TextLine"))
        text += (text.empty() ? "" : "\n") + SelectText(line, u"@fdt:string");

    // One or two lines, 13 or 26 high, still get the sign's 32, which puts the buttons at 12 + 32
    // + 12 = 56. From three lines on, 39 high, the text decides.
    const int textHeight = std::max(LinesOf(text) * kLineHeight, kSignSize);
    const int buttons = kMargin + textHeight + kMargin;
    const RECT place{120, 160, 120 + kWidth, 160 + buttons + kButtonHeight + kMargin};
    const std::string title = attribute(u"title");
    // The system's dialog class handles WM_NEXTDLGCTL, which AddButtons sends.
    Create("#32770", main, &place, (instance + (title.empty() ? "" : ": ") + title).c_str(), WS_POPUP,
           WS_EX_CONTROLPARENT);

    // Set before the sign's window exists, since OnDraw reads it.
    m_sign.messageType = attribute(u"messageType");
    const RECT sign{kMargin, kMargin, kMargin + kSignSize, kMargin + kSignSize};
    m_sign.Create("Window", m_hWnd, &sign, "", WS_CHILD | WS_VISIBLE);
    const DWORD beside = LinesOf(text) == 1 ? SS_CENTERIMAGE : 0;  // at half the sign's height
    CreateWindowExA(0, "Static", EscapeMarks(text).c_str(), WS_CHILD | WS_VISIBLE | beside, kTextLeft,
                    kMargin, kTextWidth, textHeight, m_hWnd, 0, nullptr, nullptr);
    AddButtons(attribute(u"messageButtons"), attribute(u"messageDefault"), buttons, german);
    ShowWindow(m_hWnd, SW_SHOW);
    newest = m_hWnd;
    const auto field = Window::Find(m_focusBefore);
    const bool isField = field && field->Kind() == WindowKind::Edit;
    // Typing in a field turns the pause on. A question on top of another finds the focus on a
    // button rather than the field, and so inherits the state.
    typing = isField || (typing && m_olderQuestion);
    // Opening counts as a keystroke: if it happens at tick 5000, Enter is swallowed at 5400 and
    // works from 6000 on.
    if (isField) lastTyped = GetTickCount();
    AddMessageFilter(*this, true);
}

// The window beneath is enabled before this one goes, or the system could activate some other
// window, and before SetFocus, since a disabled window cannot take the keyboard.
Question::~Question() {
    RemoveMessageFilter(*this);
    newest = m_olderQuestion;
    EnableWindow(m_disabled, TRUE);
    DestroyWindow(m_hWnd);
    SetFocus(m_focusBefore);
    CloseHandle(m_pressed);
}

void Question::AddButtons(const std::string& name, const std::string& byDefault, int y, bool german) {
    const std::vector<Button> buttons = ButtonsOfSet(name);
    // Centres the row; the last button has no margin behind it. Three buttons take 3 * 87 - 12 =
    // 249 of 388, so x starts at 69.
    int x = (kWidth - static_cast<int>(buttons.size()) * (kButtonWidth + kMargin) + kMargin) / 2;
    HWND first = nullptr;
    for (const Button& button : buttons) {
        const HWND made = CreateWindowExA(
            0, "Button", german ? button.german : button.text, WS_CHILD | WS_VISIBLE | WS_TABSTOP, x, y,
            kButtonWidth, kButtonHeight, m_hWnd, static_cast<UINT_PTR>(button.id), nullptr, nullptr);
        // The first button stands in when the message names no default or one that it does not
        // offer.
        if (!first || byDefault == button.name) first = made;
        x += kButtonWidth + kMargin;
    }
    // Moves the focus as the dialog's own keyboard handling would, default button included; TRUE
    // says that the parameter is a window.
    SendMessageA(m_hWnd, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(first), TRUE);
}

// Ignores an id without a button here, such as Escape on a Yes/No question, and whatever comes
// after the first answer.
void Question::Press(int id) {
    const auto button = std::ranges::find(kButtons, id, &Button::id);
    if (button == std::end(kButtons) || !GetDlgItem(m_hWnd, id) || !m_answer.empty()) return;
    m_answer = button->name;
    SetEvent(m_pressed);
}

LRESULT Question::OnPress(WORD, WORD id, HWND, BOOL&) {
    // Escape answers a message that has nothing but OK.
    const bool onlyOk = !GetDlgItem(m_hWnd, IDCANCEL) && GetDlgItem(m_hWnd, IDOK);
    Press(id == IDCANCEL && onlyOk ? IDOK : id);
    return 0;
}

// Handled here, so the default handling does not destroy the window; that is left to the
// destructor.
LRESULT Question::OnClose(UINT, WPARAM, LPARAM, BOOL& handled) {
    return OnPress(0, IDCANCEL, nullptr, handled);
}

bool Question::PreTranslateMessage(MSG& message) {
    if (!IsKeyMessage(message.message)) return false;
    if (message.message == WM_KEYDOWN) {  // without Alt
        // Enter, Escape, Tab, Space and the arrows have codes below '0'; digits and letters do
        // not. The latter are swallowed, so a marked letter answers together with Alt, which
        // arrives as a different message.
        const bool isText = message.wParam >= '0';
        if (isText) lastTyped = GetTickCount();
        if (isText || (typing && GetTickCount() - lastTyped < kMoment)) return true;
    }
    return IsDialogMessageA(m_hWnd, &message);
}

LRESULT Question::Sign::OnDraw(UINT, WPARAM, LPARAM list, BOOL&) {
    for (const auto& each : kSigns) {
        if (messageType != each.messageType) continue;
        reinterpret_cast<DrawList*>(list)->push_back({.kind = DrawItem::Kind::Text,
                                                      .place = {0, 0, kSignSize, kSignSize},
                                                      .colour = each.colour,
                                                      .text = each.sign,
                                                      .align = TextPlace::Center,
                                                      .height = kSignSize - 4,
                                                      .bold = true});
    }
    return 0;
}
