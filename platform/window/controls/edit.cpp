/*
 * Keeps the text, selection and one step of undo of a single-line edit field, and the few messages
 * a rich edit answers itself. Keys move the caret through MoveCaret and Select; typing, deleting,
 * cutting and pasting all end in Replace, which refuses read-only fields, saves the text for undo
 * and notifies the parent. SetText and TakeBack change the text without Replace but send the same
 * notices. The selection runs between m_anchor and m_caret, in either order.
 */
#include "platform/window/controls/edit.h"

#include <algorithm>

#include "platform/window/input.h"

namespace {
const WindowClass editClass{"Edit", [] { return std::make_shared<Edit>(); }};
const WindowClass richEditClass{"RichEdit20A", [] { return std::make_shared<RichEdit>(); }};
}  // namespace

// --- Edit -------------------------------------------------------------------------------------------------

std::string Edit::DescribeState() const {
    std::string text = ReadOnly() ? " read-only" : "";
    if (m_anchor != m_caret)
        text += " selected " + std::to_string(SelectionStart()) + " to " + std::to_string(SelectionEnd());
    return text;
}

// Pages rely on the notices of equal texts, too.
void Edit::SetText(std::u16string text) {
    m_text = std::move(text);
    m_anchor = m_caret = 0;
    // The saved text belongs to the former content, so undo cannot reach back past a text set by
    // program.
    m_before.reset();
    m_editing = false;
    Notify();
}

void Edit::Notify() {
    Changed();
    NotifyParent(EN_UPDATE);
    // The handler of EN_UPDATE may have destroyed the window.
    if (Alive()) NotifyParent(EN_CHANGE);
}

// Places past the end are cut to the length of the text, which callers rely on. Clearing m_editing
// ends the run of edits, so the next one saves a new text for undo.
void Edit::Select(std::size_t anchor, std::size_t caret) {
    m_anchor = std::min(anchor, m_text.size());
    m_caret = std::min(caret, m_text.size());
    m_editing = false;
    Changed();
}

void Edit::MoveCaret(std::size_t caret, bool select) {
    Select(select ? m_anchor : caret, caret);
}

// Expects from <= to, with both within the text.
void Edit::Replace(std::size_t from, std::size_t to, std::u16string_view text) {
    if (ReadOnly() || (from == to && text.empty())) return;
    // Only the first edit of a run saves the text. Typing "a" and "b" behind "x" saves "x" once;
    // TakeBack then shows "x" and keeps "xab", which a second call brings back.
    if (!std::exchange(m_editing, true)) m_before = m_text;
    m_text.replace(from, to - from, text);
    m_anchor = m_caret = from + text.size();
    Notify();
}

// A second time it comes again.
void Edit::TakeBack() {
    if (ReadOnly() || !m_before) return;
    std::swap(m_text, *m_before);
    m_editing = false;
    m_anchor = m_caret = m_text.size();
    Notify();
}

// Looks for blanks before place and from place on, so a place right behind a word still belongs to
// it. In "one two", place 3 gives 0 to 3 and place 5 gives 4 to 7. A missing blank means the start
// or the end of the text.
std::pair<std::size_t, std::size_t> Edit::WordAt(std::size_t place) const {
    const std::size_t blank = place > 0 ? m_text.rfind(u' ', place - 1) : m_text.npos;
    return {blank == m_text.npos ? 0 : blank + 1, std::min(m_text.find(u' ', place), m_text.size())};
}

std::size_t Edit::NextWord() const {
    return std::min(m_text.find_first_not_of(u' ', WordAt(m_caret).second), m_text.size());
}

std::size_t Edit::PreviousWord() const {
    // Skips the blanks before the caret first. In "one two" with the caret at 4, the last letter
    // found is at 2, and its word starts at 0.
    const std::size_t end = m_caret > 0 ? m_text.find_last_not_of(u' ', m_caret - 1) : m_text.npos;
    return end == m_text.npos ? 0 : WordAt(end).first;
}

void Edit::OnKey(WPARAM key) {
    const bool select = GetKeyState(VK_SHIFT) < 0;
    const bool selected = m_anchor != m_caret;
    const bool word = GetKeyState(VK_CONTROL) < 0;
    switch (key) {
        case VK_LEFT:
        case VK_UP:
            if (word) return MoveCaret(PreviousWord(), select);
            // Without Shift a selection collapses to its near edge instead of moving by one. The
            // subtraction takes nothing at 0, where the unsigned caret would wrap around.
            return MoveCaret(selected && !select ? SelectionStart() : m_caret - (m_caret > 0), select);
        case VK_RIGHT:
        case VK_DOWN:
            if (word) return MoveCaret(NextWord(), select);
            // May be one past the end; Select cuts it back.
            return MoveCaret(selected && !select ? SelectionEnd() : m_caret + 1, select);
        case VK_HOME:
            return MoveCaret(0, select);
        case VK_END:
            return MoveCaret(m_text.size(), select);
        case VK_DELETE:
            if (selected) return Replace(SelectionStart(), SelectionEnd(), {});
            if (m_caret < m_text.size()) Replace(m_caret, m_caret + 1, {});
            return;
        default:
            return;
    }
}

void Edit::OnCharacter(char16_t character) {
    // Ctrl with a letter arrives as the letter's number in the alphabet: Ctrl+A is 1, Ctrl+V is
    // 22.
    constexpr char16_t kAll = 1, kCopy = 3, kPaste = 22, kCut = 24, kUndo = 26;
    const std::size_t start = SelectionStart();
    const std::size_t end = SelectionEnd();
    if (character >= 0x20 && character != 0x7F) return Replace(start, end, {&character, 1});
    switch (character) {
        case kAll:
            return Select(0, m_text.size());
        case kCopy:
        case kCut:
            if (start == end) return;
            // In a read-only field a cut still copies, as only Replace refuses.
            SetClipboardText(m_text.substr(start, end - start));
            if (character == kCut) Replace(start, end, {});
            return;
        case kPaste: {
            std::u16string text = ClipboardText();
            text.resize(std::min(text.find_first_of(u"\r\n"), text.size()));  // there is only one line
            if (text.empty()) return;  // something else than text was copied
            return Replace(start, end, text);
        }
        case kUndo:
            return TakeBack();
        case VK_BACK:
            if (start != end) return Replace(start, end, {});
            if (start > 0) Replace(start - 1, start, {});
            return;
        default:
            return;
    }
}

LRESULT Edit::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_CREATE:  // the border of a field is sunken
            if (Style() & WS_BORDER)
                SetWindowLongA(Handle(), GWL_EXSTYLE, static_cast<LONG>(ExStyle() | WS_EX_CLIENTEDGE));
            return 0;
        case WM_GETDLGCODE:
            return DLGC_WANTCHARS | DLGC_HASSETSEL | DLGC_WANTARROWS;
        case WM_SETFOCUS:
            NotifyParent(EN_SETFOCUS);
            return 0;
        case WM_KILLFOCUS:
            NotifyParent(EN_KILLFOCUS);
            return 0;
        case WM_LBUTTONDOWN:
            // Only takes the focus; the place of the caret comes with INPUT_SELECT.
            SetFocus(Handle());
            return 0;
        case WM_KEYDOWN:
            OnKey(wParam);
            return Window::OnMessage(message, wParam, lParam);
        case WM_CHAR:
            OnCharacter(static_cast<char16_t>(wParam));
            return 0;
        case INPUT_SELECT:
            Select(wParam, static_cast<std::size_t>(lParam));
            return 0;
        case EM_SETSEL:
            // A negative start drops the selection and leaves the caret; a negative end stands for
            // the end of the text.
            if (static_cast<int>(wParam) < 0)
                Select(m_caret, m_caret);
            else
                Select(wParam,
                       static_cast<int>(lParam) < 0 ? m_text.size() : static_cast<std::size_t>(lParam));
            return 0;
        case EM_GETSEL:
            // Each place has 16 bits: a selection from 2 to 5 answers 0x00050002.
            return MAKELPARAM(static_cast<int>(SelectionStart()), static_cast<int>(SelectionEnd()));
        case EM_SETREADONLY:
            ChangeStyle(ES_READONLY, wParam ? ES_READONLY : 0);
            return TRUE;
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}

// --- Rich edit --------------------------------------------------------------------------------------------

LRESULT RichEdit::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_GETDLGCODE:
            return DLGC_WANTCHARS | DLGC_HASSETSEL | DLGC_WANTARROWS;
        case WM_LBUTTONDOWN:
            SetFocus(Handle());
            return 0;
        case EM_SETREADONLY:
            ChangeStyle(ES_READONLY, wParam ? ES_READONLY : 0);
            return TRUE;
        case EM_SETBKGNDCOLOR: {
            const DWORD before = m_background;
            // A nonzero wParam means white, whatever colour lParam holds.
            m_background = wParam ? 0x00FFFFFF : static_cast<DWORD>(lParam);
            Changed();
            return static_cast<LRESULT>(before);
        }
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}
