/*
 * Keeps a list of text items with a selected flag on each, and answers the LB_ messages that fill,
 * search and mark it. Messages from the program go to the items, or to SelectOne and Mark, which
 * set the flags without telling the parent. Input by a person goes through Pick, which uses the
 * same two and then sends LBN_SELCHANGE. The selection lives in the flags alone, so it goes with
 * an item that is removed.
 */
#include "platform/window/controls/list_box.h"

#include <algorithm>

namespace {
const WindowClass listBoxClass{"ListBox", [] { return std::make_shared<ListBox>(); }};
}

// Three items with the first and last marked read " items 3 selected 0 2"; with no mark, nothing
// follows "selected".
std::string ListBox::DescribeState() const {
    std::string text = " items " + std::to_string(m_items.Count()) + " selected";
    for (int i = 0; i < m_items.Count(); ++i)
        if (m_items.At(i).selected) text += " " + std::to_string(i);
    return text;
}

int ListBox::Selection() const {
    const auto found = std::ranges::find(Items(), true, &ListItem::selected);
    return found == Items().end() ? -1 : static_cast<int>(found - Items().begin());
}

// An index that names no item, such as -1, clears all marks and answers LB_ERR, so that answer
// does not mean that nothing changed.
LRESULT ListBox::SelectOne(LONG index) {
    for (int i = 0; i < m_items.Count(); ++i) m_items.At(i).selected = i == index;
    Changed();
    return m_items.Has(index) ? index : LB_ERR;
}

// Works with LBS_MULTIPLESEL only; -1 marks or clears all items at once.
LRESULT ListBox::Mark(bool on, LONG index) {
    if (!Multiple() || (index != -1 && !m_items.Has(index))) return LB_ERR;
    for (int i = 0; i < m_items.Count(); ++i)
        if (index == -1 || index == i) m_items.At(i).selected = on;
    Changed();
    return 0;
}

// By a person.
void ListBox::Pick(LONG index) {
    if (!m_items.Has(index)) return;
    if (Multiple())
        Mark(!m_items.At(index).selected, index);
    else
        SelectOne(index);
    // Sent even if the pick leaves the same item selected.
    NotifyParent(LBN_SELCHANGE);
}

LRESULT ListBox::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    const LONG index = static_cast<LONG>(wParam);
    const auto text = reinterpret_cast<LPCSTR>(lParam);
    switch (message) {
        case WM_GETDLGCODE:
            return DLGC_WANTCHARS | DLGC_WANTARROWS;
        case WM_SETFOCUS:
            NotifyParent(LBN_SETFOCUS);
            return 0;
        case WM_KILLFOCUS:
            NotifyParent(LBN_KILLFOCUS);
            return 0;
        case WM_LBUTTONDOWN:
            SetFocus(Handle());
            return 0;
        case WM_KEYDOWN:
            // With nothing selected, Selection() is -1, so down picks item 0 and up asks for -2,
            // which Pick ignores. Pick stops a step beyond the last item in the same way.
            if (!Multiple() && (wParam == VK_UP || wParam == VK_DOWN))
                Pick(wParam == VK_UP ? Selection() - 1 : Selection() + 1);
            return Window::OnMessage(message, wParam, lParam);
        case INPUT_PICK:
        case INPUT_TOGGLE:
            Pick(index);
            return 0;
        case LB_ADDSTRING:
            Changed();
            return m_items.Add(text);
        case LB_DELETESTRING:
            if (!m_items.Has(index)) return LB_ERR;
            m_items.Remove(index);
            Changed();
            return m_items.Count();
        case LB_RESETCONTENT:
            m_items.Clear();
            Changed();
            return 0;
        case LB_GETCOUNT:
            return m_items.Count();
        case LB_SETSEL:
            // Here the index comes in lParam, while wParam says on or off.
            return Mark(wParam != 0, static_cast<LONG>(lParam));
        case LB_GETSEL:
            return m_items.Has(index) ? m_items.At(index).selected : LB_ERR;
        case LB_SETCURSEL:
            return Multiple() ? LB_ERR : SelectOne(index);
        case LB_GETCURSEL:
            return Selection();
        case LB_GETTEXT:
            return m_items.CopyText(index, reinterpret_cast<LPSTR>(lParam));
        case LB_GETTEXTLEN:
            return m_items.TextLength(index);
        case LB_GETITEMDATA:
            return m_items.Has(index) ? m_items.At(index).data : LB_ERR;
        case LB_SETITEMDATA:
            if (!m_items.Has(index)) return LB_ERR;
            m_items.At(index).data = static_cast<LONG>(lParam);
            return 0;
        case LB_FINDSTRING:
            return m_items.Find(index, text, false);
        case LB_FINDSTRINGEXACT:
            return m_items.Find(index, text, true);
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}
