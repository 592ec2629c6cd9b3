/*
 * Runs a combo box: a list of items, one selection, and a mark that moves through the open list
 * before anything is picked. Messages from a program go to Select and Delete, which send the
 * parent no notices; what a person does goes through SetOpen, Pick and Mark, and Pick reuses
 * Select before it notifies. With CBS_DROPDOWN a child edit field holds the text, and its notices
 * come back through WM_COMMAND to be passed on as those of the combo box. m_silent cuts that path
 * while Select fills the field.
 */
#include "platform/window/controls/combo_box.h"

#include <algorithm>

#include "platform/system/text.h"
#include "platform/threads/clock.h"
#include "platform/window/dialog.h"

namespace {

const WindowClass comboBoxClass{"ComboBox", [] { return std::make_shared<ComboBox>(); }};

constexpr UINT_PTR kEditField = 1001;
constexpr int kButtonWidth = 17;

}  // namespace

std::string ComboBox::DescribeState() const {
    std::string text = " item " + std::to_string(m_selection) + " of " + std::to_string(m_items.Count());
    return text + (m_open ? " open" : "");
}

// --- By program: silent ---------------------------------------------------------------------------------

LRESULT ComboBox::Select(LONG index) {
    m_selection = m_items.Has(index) ? index : -1;
    if (!m_open || m_selection < 0) m_marked = m_selection;  // who goes through the open list stays there
    std::u16string text = m_selection < 0 ? std::u16string() : m_items.At(m_selection).text;
    if (Editable() && !Children().empty()) {
        // The edit field sends EN_CHANGE for a text set by program too. Without the flag the
        // parent would get CBN_EDITCHANGE for a selection that nobody typed.
        m_silent = true;
        SetWindowTextW(Children().front()->Handle(), text);
        m_silent = false;
    }
    m_text = std::move(text);
    Changed();
    return m_selection;
}

// Items behind the deleted one move up, so the selection follows its item: with item 3 selected,
// deleting item 1 makes it 2. Deleting the selected item itself leaves no selection and an empty
// text.
LRESULT ComboBox::Delete(LONG index) {
    if (!m_items.Has(index)) return CB_ERR;
    m_items.Remove(index);
    if (index == m_selection)
        Select(-1);
    else if (index < m_selection)
        m_marked = --m_selection;
    Changed();
    return m_items.Count();
}

// --- By a person ----------------------------------------------------------------------------------------

void ComboBox::SetOpen(bool open) {
    m_typed.clear();  // also when the focus leaves
    if (open == m_open) return;
    m_open = open;
    m_marked = m_selection;
    Changed();
    if (open) NotifyParent(CBN_DROPDOWN);
}

void ComboBox::Pick(int index) {
    if (!m_items.Has(index)) return;
    // Must be compared before Select overwrites m_selection.
    const bool another = index != m_selection;
    // The typed letters are dropped only if the list was open. In a closed box each letter picks
    // at once, and the next one has to extend the same name.
    if (std::exchange(m_open, false)) m_typed.clear();
    Select(index);
    // The parent may destroy the window while it handles a notice, so Alive is asked before each
    // one.
    for (const WORD code : {CBN_SELENDOK, CBN_CLOSEUP})
        if (Alive()) NotifyParent(code);
    if (another && Alive()) NotifyParent(CBN_SELCHANGE);
}

void ComboBox::Mark(int index) {
    if (!m_open || !m_items.Has(index) || index == m_marked) return;
    m_marked = index;
    Changed();
}

void ComboBox::OnKey(WPARAM key) {
    // Keys move the mark in an open list and the selection in a closed one. Without either, at is
    // -1, and both Up and Down lead to item 0. Down on the last item gives an index that Has
    // refuses, so nothing moves.
    const int at = m_open ? m_marked : m_selection;
    int to = at;
    switch (key) {
        case VK_UP:
            to = std::max(at - 1, 0);
            break;
        case VK_DOWN:
            to = at + 1;
            break;
        case VK_HOME:
            to = 0;
            break;
        case VK_END:
            to = m_items.Count() - 1;
            break;
        case VK_RETURN:
            if (m_open) Pick(m_marked);
            return;
        case VK_ESCAPE:
            return SetOpen(false);
        default:
            return;
    }
    m_typed.clear();
    if (to == at || !m_items.Has(to)) return;
    if (!m_open) return Pick(to);
    Mark(to);
}

void ComboBox::OnCharacter(char16_t character) {
    constexpr DWORD kPause = 1000;
    if (Editable()) return;
    const DWORD now = GetTickCount();
    // The unsigned difference stays right when the tick count wraps: from 0xFFFFFF00 to 0x00000100
    // are 512 ms, still within the pause.
    if (now - std::exchange(m_lastTyped, now) > kPause) m_typed.clear();
    // Backspace shortens the typed text but is itself below 0x20, so the next line returns without
    // a new search.
    if (character == VK_BACK && !m_typed.empty()) m_typed.pop_back();
    if (character < 0x20) return;
    m_typed += character;
    const int found = FindTyped();
    if (!m_open) return Pick(found);
    Mark(found);
}

// A whole name wins, then the next item that begins as typed. One letter again and again goes through all
// that begin with it.
int ComboBox::FindTyped() const {
    const std::string typed = ToUtf8(m_typed), letter = ToUtf8(m_typed.substr(0, 1));
    const bool again = m_typed.find_first_not_of(m_typed[0]) == m_typed.npos;
    const int at = m_open ? m_marked : m_selection;
    int found = m_items.Find(-1, typed.c_str(), true);
    // A search begins behind the index given. For "be" it starts at at - 1, so the current item
    // may match again and stays while its name is being typed. For "b" or "bb" it starts behind
    // the current item and moves on.
    if (found < 0) found = m_items.Find(again ? at : at - 1, typed.c_str(), false);
    if (found < 0 && again) found = m_items.Find(at, letter.c_str(), false);
    return found;
}

// --- With an edit field ---------------------------------------------------------------------------------

void ComboBox::MakeEditField() {
    RECT client;
    GetClientRect(Handle(), &client);
    // Leaves a border of 2 and the button at the right: a client width of 120 gives a field of 120
    // - 4 - 17 = 99. A box too narrow for that gets a width of 0, not a negative one.
    CreateWindowExA(0, "Edit", "", WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, 2, 2,
                    std::max(client.right - 4 - kButtonWidth, 0), kClosedComboHeight - 4, Handle(),
                    kEditField, nullptr, nullptr);
}

void ComboBox::OnEditField(WORD code) {
    if (m_silent) return;
    if (code == EN_CHANGE) {
        // The text is taken over before the parent hears of it, so a handler that asks the combo
        // box reads the new one. The selection stays as it was.
        m_text = Children().front()->Text();
        NotifyParent(CBN_EDITCHANGE);
    } else if (code == EN_SETFOCUS) {
        NotifyParent(CBN_SETFOCUS);
    } else if (code == EN_KILLFOCUS) {
        NotifyParent(CBN_KILLFOCUS);
    }
}

// --- Messages -------------------------------------------------------------------------------------------

LRESULT ComboBox::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const LONG index = static_cast<LONG>(wParam);
    const auto text = reinterpret_cast<LPCSTR>(lParam);
    switch (message) {
        case WM_CREATE: {
            const RECT place = Place();
            // The height given at creation is that of the open list. It is kept before the window
            // shrinks to its closed height.
            m_listHeight = place.bottom - place.top;
            SetWindowPos(Handle(), nullptr, 0, 0, place.right - place.left, kClosedComboHeight,
                         SWP_NOMOVE | SWP_NOZORDER);
            if (Editable()) MakeEditField();
            return 0;
        }
        case WM_WINDOWPOSCHANGING: {
            // A greater height is that of the open list; the closed one stays.
            auto& position = *reinterpret_cast<WINDOWPOS*>(lParam);
            if (position.cy > kClosedComboHeight) m_listHeight = position.cy;
            position.cy = kClosedComboHeight;
            return 0;
        }
        case WM_GETDLGCODE: {
            const auto* key = reinterpret_cast<const MSG*>(lParam);
            // While the list is open, Enter and Escape belong to it; otherwise a dialog would use
            // them for its default button or to cancel.
            const bool own = m_open && key && (key->wParam == VK_RETURN || key->wParam == VK_ESCAPE);
            return DLGC_WANTCHARS | DLGC_WANTARROWS | (own ? DLGC_WANTMESSAGE : 0);
        }
        case WM_COMMAND:
            if (LOWORD(wParam) == kEditField) OnEditField(HIWORD(wParam));
            return 0;
        case WM_SETFOCUS:
            // The field answers with EN_SETFOCUS, which OnEditField passes on. Notifying here as
            // well would tell the parent twice.
            if (Editable())
                ::SetFocus(Children().front()->Handle());
            else
                NotifyParent(CBN_SETFOCUS);
            return 0;
        case WM_KILLFOCUS:
            SetOpen(false);
            if (!Editable()) NotifyParent(CBN_KILLFOCUS);
            return 0;
        case WM_LBUTTONDOWN:
        case WM_LBUTTONDBLCLK:
            SetFocus(Handle());
            // In an editable box the focus has moved on to the field, so the test for the own
            // handle would fail there.
            if (Alive() && (GetFocus() == Handle() || Editable())) SetOpen(!m_open);
            return 0;
        case WM_SYSKEYDOWN:
            if (wParam == VK_DOWN) SetOpen(true);
            return 0;
        case WM_KEYDOWN:
            OnKey(wParam);
            return Window::OnMessage(message, wParam, lParam);
        case WM_CHAR:
            OnCharacter(static_cast<char16_t>(wParam));
            return 0;
        case INPUT_OPEN:
            SetOpen(wParam != 0);
            return 0;
        case INPUT_PICK:
            Pick(index);
            return 0;
        case INPUT_MARK:
            Mark(index);
            return 0;
        case CB_ADDSTRING:
            Changed();
            return m_items.Add(text);
        case CB_DELETESTRING:
            return Delete(index);
        case CB_RESETCONTENT:
            m_items.Clear();
            Select(-1);
            return 0;
        case CB_GETCOUNT:
            return m_items.Count();
        case CB_GETCURSEL:
            return m_selection;
        case CB_SETCURSEL:
            return Select(index);
        case CB_GETLBTEXT:
            return m_items.CopyText(index, reinterpret_cast<LPSTR>(lParam));
        case CB_GETLBTEXTLEN:
            return m_items.TextLength(index);
        case CB_GETITEMDATA:
            return m_items.Has(index) ? m_items.At(index).data : CB_ERR;
        case CB_SETITEMDATA:
            if (!m_items.Has(index)) return CB_ERR;
            m_items.At(index).data = static_cast<LONG>(lParam);
            return 0;
        case CB_FINDSTRING:
            return m_items.Find(index, text, false);
        case CB_FINDSTRINGEXACT:
            return m_items.Find(index, text, true);
        case CB_SHOWDROPDOWN:
            // Set directly instead of through SetOpen, so a program that opens the list causes no
            // CBN_DROPDOWN.
            m_open = wParam != 0;
            m_marked = m_selection;
            Changed();
            return TRUE;
        case CB_GETDROPPEDSTATE:
            return m_open;
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}
