/*
 * Keeps a tree of items below a hidden root and answers the messages and keys that change, walk
 * and read it. Parents own their children, while m_items holds the address of each item below the
 * root, and Has is asked before a handle from outside is followed. Selecting, opening and closing
 * ask the parent window first and tell it afterwards, both through Tell. Its handlers may delete
 * items or the control itself, so Alive and Has are asked again after such calls. Rows gives the
 * order in which the keys move.
 */
#include "platform/window/controls/tree.h"

#include <algorithm>
#include <cstring>

#include "platform/system/text.h"

namespace {

const WindowClass treeClass{"SysTreeView32", [] { return std::make_shared<Tree>(); }};

// Goes depth first, so children follow right behind their parent, and whatever lies below a closed
// item is left out. The item passed in is not added, which keeps the root out of the rows.
void AddRows(const TreeItem& item, std::vector<TreeItem*>& rows) {
    for (const auto& child : item.children) {
        rows.push_back(child.get());
        if (child->expanded) AddRows(*child, rows);
    }
}

// An item counts as its own ancestor; a null item is contained in nothing.
bool Contains(const TreeItem* ancestor, const TreeItem* item) {
    for (; item; item = item->parent)
        if (item == ancestor) return true;
    return false;
}

// Not for the root, which has no siblings to be found among.
std::size_t IndexOf(const TreeItem& item) {
    const auto& siblings = item.parent->children;
    return static_cast<std::size_t>(std::ranges::find(siblings, &item, &std::unique_ptr<TreeItem>::get) -
                                    siblings.begin());
}

TreeItem* Sibling(const TreeItem& item, int step) {
    // A step of -1 from index 0 wraps to the largest size_t, so the one comparison below catches
    // both ends.
    const std::size_t index = IndexOf(item) + static_cast<std::size_t>(step);
    const auto& siblings = item.parent->children;
    return index < siblings.size() ? siblings[index].get() : nullptr;
}

UINT StateOf(const TreeItem& item, bool selected) {
    return (selected ? TVIS_SELECTED : 0) | (item.bold ? TVIS_BOLD : 0) | (item.expanded ? TVIS_EXPANDED : 0);
}

// Bits outside the mask stay as they are: state 0 with mask TVIS_BOLD clears bold and leaves the
// item open or closed. TVIS_SELECTED is ignored, and no notice is sent.
void SetState(TreeItem& item, UINT state, UINT mask) {
    if (mask & TVIS_BOLD) item.bold = state & TVIS_BOLD;
    if (mask & TVIS_EXPANDED) item.expanded = state & TVIS_EXPANDED;
}

void Fill(TreeItem& item, const TVITEMA& from) {
    if ((from.mask & TVIF_TEXT) && from.pszText) item.text = ToUtf16(from.pszText);
    if (from.mask & TVIF_PARAM) item.data = from.lParam;
    if (from.mask & TVIF_IMAGE) item.image = from.iImage;
    if (from.mask & TVIF_SELECTEDIMAGE) item.selectedImage = from.iSelectedImage;
    if (from.mask & TVIF_STATE) SetState(item, from.state, from.stateMask);
}

}  // namespace

std::vector<TreeItem*> Tree::Rows() const {
    std::vector<TreeItem*> rows;
    AddRows(m_root, rows);
    return rows;
}

std::string Tree::DescribeState() const {
    std::string text;
    for (const TreeItem* row : Rows()) {
        // Parents below the root are counted: a top item has depth 0, its grandchild depth 2 and
        // so four more blanks.
        int depth = 0;
        for (const TreeItem* parent = row->parent; parent != &m_root; parent = parent->parent) ++depth;
        text += "\n  " + std::string(static_cast<std::size_t>(2 * depth), ' ');
        text += row->children.empty() ? "  " : row->expanded ? "- " : "+ ";
        text += ToUtf8(row->text) + " image " + std::to_string(row->image);
        if (row->bold) text += " bold";
        if (row == m_selection) text += " selected";
    }
    return text;
}

// --- Items ----------------------------------------------------------------------------------------------

TreeItem* Tree::Insert(const TVINSERTSTRUCTA& request) {
    const bool top = !request.hParent || request.hParent == TVI_ROOT;
    if (!top && !Has(request.hParent)) return nullptr;
    TreeItem& parent = top ? m_root : *request.hParent;
    auto item = std::make_unique<TreeItem>();
    item->parent = &parent;
    Fill(*item, request.item);
    // The item stays at this address when its unique_ptr moves into the vector below, so the
    // address can serve as its handle.
    m_items.insert(item.get());
    auto& siblings = parent.children;
    // A handle that is not among the siblings, TVI_LAST for one, gives end() and so appends.
    // Behind the first of three siblings the place is index 1.
    const auto before = std::ranges::find(siblings, request.hInsertAfter, &std::unique_ptr<TreeItem>::get);
    const auto place = request.hInsertAfter == TVI_FIRST ? siblings.begin()
                       : before == siblings.end()        ? before
                                                         : before + 1;
    Changed();
    return siblings.insert(place, std::move(item))->get();
}

bool Tree::Delete(TreeItem* item) {
    const bool all = !item || item == TVI_ROOT;
    if (!all && !Has(item)) return false;
    // The selection moves away while the item still exists, because the notices carry the old item
    // as well as the new one.
    if (m_selection && (all || Contains(item, m_selection))) {
        TreeItem* heir = nullptr;
        // The next sibling inherits the selection, else the previous one, else the parent unless
        // that is the root. Deleting everything leaves no heir.
        if (!all) heir = Sibling(*item, 1) ? Sibling(*item, 1) : Sibling(*item, -1);
        if (!all && !heir && item->parent != &m_root) heir = item->parent;
        Select(heir);
        // The handlers of Select may have destroyed the control or already deleted this item.
        if (!Alive() || (!all && !Has(item))) return false;
        // Otherwise m_selection would point to an item that is freed below.
        if (m_selection && (all || Contains(item, m_selection))) m_selection = nullptr;  // it was refused
    }
    // Has to run before the erase below, since it walks the items that the erase frees. The lambda
    // gets itself as an argument in order to recurse.
    const auto forget = [this](const TreeItem& one, const auto& self) -> void {
        for (const auto& child : one.children) self(*child, self);
        m_items.erase(&one);
    };
    if (all) {
        // The root was never entered in m_items, so erasing its address there does nothing.
        forget(m_root, forget);
        m_root.children.clear();
    } else {
        forget(*item, forget);
        auto& siblings = item->parent->children;
        siblings.erase(siblings.begin() + static_cast<std::ptrdiff_t>(IndexOf(*item)));
    }
    Changed();
    return true;
}

bool Tree::Read(TVITEMA* out) const {
    if (!out || !Has(out->hItem)) return false;
    const TreeItem& item = *out->hItem;
    if ((out->mask & TVIF_TEXT) && out->pszText && out->cchTextMax > 0) {
        const std::string text = ToUtf8(item.text);
        // The closing zero needs a place of its own: with cchTextMax 6, "Folders" is cut to
        // "Folde".
        const std::size_t length = std::min(text.size(), static_cast<std::size_t>(out->cchTextMax) - 1);
        std::memcpy(out->pszText, text.data(), length);
        out->pszText[length] = 0;
    }
    if (out->mask & TVIF_PARAM) out->lParam = item.data;
    if (out->mask & TVIF_IMAGE) out->iImage = item.image;
    if (out->mask & TVIF_SELECTEDIMAGE) out->iSelectedImage = item.selectedImage;
    if (out->mask & TVIF_CHILDREN) out->cChildren = !item.children.empty();
    if (out->mask & TVIF_STATE) out->state = StateOf(item, &item == m_selection);
    return true;
}

bool Tree::Write(const TVITEMA* from) {
    if (!from || !Has(from->hItem)) return false;
    Fill(*from->hItem, *from);
    Changed();
    return true;
}

TreeItem* Tree::Next(WPARAM relation, TreeItem* item) const {
    if (relation == TVGN_CARET) return m_selection;
    // These relations need no valid item, so they are answered before Has is asked.
    if (relation == TVGN_ROOT || (relation == TVGN_CHILD && (!item || item == TVI_ROOT)))
        return m_root.children.empty() ? nullptr : m_root.children.front().get();
    const std::vector<TreeItem*> rows = Rows();
    if (relation == TVGN_FIRSTVISIBLE) return rows.empty() ? nullptr : rows.front();
    if (relation == TVGN_LASTVISIBLE) return rows.empty() ? nullptr : rows.back();
    if (!Has(item)) return nullptr;
    // An item under a closed parent is not among the rows; row is then end(), and the visible
    // neighbours below answer null.
    const auto row = std::ranges::find(rows, item);
    switch (relation) {
        case TVGN_CHILD:
            return item->children.empty() ? nullptr : item->children.front().get();
        case TVGN_NEXT:
            return Sibling(*item, 1);
        case TVGN_PREVIOUS:
            return Sibling(*item, -1);
        case TVGN_PARENT:
            return item->parent == &m_root ? nullptr : item->parent;
        case TVGN_NEXTVISIBLE:
            return row == rows.end() || row + 1 == rows.end() ? nullptr : row[1];
        case TVGN_PREVIOUSVISIBLE:
            return row == rows.end() || row == rows.begin() ? nullptr : row[-1];
        default:
            return nullptr;
    }
}

// --- Selecting, opening and closing ---------------------------------------------------------------------

LRESULT Tree::Tell(int code, UINT action, TreeItem* old, TreeItem* now) {
    // The state is taken at the moment of the call: in TVN_SELCHANGING the old item still counts
    // as selected, in TVN_SELCHANGED the new one does. A null item leaves handle, data and state
    // empty.
    const auto describe = [this](TreeItem* item) {
        TVITEMA told{.mask = TVIF_HANDLE | TVIF_PARAM | TVIF_STATE, .hItem = item};
        if (item) {
            told.lParam = item->data;
            told.state = StateOf(*item, item == m_selection);
        }
        return told;
    };
    NMTREEVIEWA notice{.action = action, .itemOld = describe(old), .itemNew = describe(now)};
    // For the two notices sent before a change, Select and SetExpanded take any answer but 0 as a
    // refusal.
    return NotifyParent(notice.hdr, code);
}

bool Tree::Select(TreeItem* item) {
    // Null is allowed and clears the selection.
    if (item && !Has(item)) return false;
    // Whoever selects an item wants to see it.
    std::vector<TreeItem*> closed;
    // The closed parents are collected before any is opened, since a handler may delete items and
    // break the chain of parents.
    for (TreeItem* one = item ? item->parent : nullptr; one && one != &m_root; one = one->parent)
        if (!one->expanded) closed.push_back(one);
    // Opens from the outside in: for C in B in A, closed holds B, A and is read backwards. A
    // parent that refuses to open does not stop the selection.
    for (auto one = closed.rbegin(); one != closed.rend(); ++one)
        if (Has(*one)) SetExpanded(*one, true);
    if (!Alive() || (item && !Has(item))) return false;
    if (item == m_selection) return true;

    TreeItem* const old = m_selection;
    if (Tell(TVN_SELCHANGING, 0, old, item) || !Alive()) return false;
    if (item && !Has(item)) return false;
    m_selection = item;
    Changed();
    // The handler of the first notice may have deleted the old item, so it is looked up again
    // before Tell reads it.
    Tell(TVN_SELCHANGED, 0, Has(old) ? old : nullptr, item);
    return true;
}

// True means that the state did change. A leaf, an item already in that state and a refusal all
// give false, which OnKey uses to decide whether to move on.
bool Tree::SetExpanded(TreeItem* item, bool expanded) {
    if (!Has(item) || item->children.empty() || item->expanded == expanded) return false;
    const UINT action = expanded ? TVE_EXPAND : TVE_COLLAPSE;
    if (Tell(TVN_ITEMEXPANDING, action, nullptr, item) || !Alive() || !Has(item)) return false;
    // Set before the selection moves: Select opens the parents of the item but not the item
    // itself, so it stays closed.
    item->expanded = expanded;
    Changed();
    // The selection stays where it can be seen.
    if (!expanded && m_selection != item && Contains(item, m_selection)) Select(item);
    // Moving the selection sends notices of its own, after which the control or the item may be
    // gone.
    if (Alive() && Has(item)) Tell(TVN_ITEMEXPANDED, action, nullptr, item);
    return true;
}

void Tree::OnKey(WPARAM key) {
    TreeItem* const item = m_selection;
    TreeItem* next = nullptr;
    switch (key) {
        case VK_UP:
            next = Next(TVGN_PREVIOUSVISIBLE, item);
            break;
        case VK_DOWN:
            // With nothing selected, the first row is taken.
            next = item ? Next(TVGN_NEXTVISIBLE, item) : Next(TVGN_FIRSTVISIBLE, nullptr);
            break;
        case VK_HOME:
            next = Next(TVGN_FIRSTVISIBLE, nullptr);
            break;
        case VK_END:
            next = Next(TVGN_LASTVISIBLE, nullptr);
            break;
        case VK_LEFT:
            // An open item closes and keeps the selection; from a closed one or a leaf the key
            // goes on to the parent.
            if (!item || SetExpanded(item, false)) return;
            next = Next(TVGN_PARENT, item);
            break;
        case VK_RIGHT:
            // The first press opens a closed item, the next one goes to its first child. On a leaf
            // there is no child and nothing happens.
            if (!item || SetExpanded(item, true)) return;
            next = Next(TVGN_CHILD, item);
            break;
        default:
            return;
    }
    if (next) Select(next);
}

// --- Messages -------------------------------------------------------------------------------------------

LRESULT Tree::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    // Used just by the messages that carry a handle in lParam; the INPUT_ messages bring theirs in
    // wParam.
    const auto item = reinterpret_cast<HTREEITEM>(lParam);
    switch (message) {
        case WM_GETDLGCODE:
            return DLGC_WANTCHARS | DLGC_WANTARROWS;
        case WM_LBUTTONDOWN:
            SetFocus(Handle());
            return 0;
        case WM_KEYDOWN:
            OnKey(wParam);
            // A handler may have destroyed the control during OnKey, and then the base class must
            // not go on with the key.
            return Alive() ? Window::OnMessage(message, wParam, lParam) : 0;
        case INPUT_PICK:
            Select(reinterpret_cast<HTREEITEM>(wParam));
            return 0;
        case INPUT_TOGGLE:
            if (const auto toggled = reinterpret_cast<HTREEITEM>(wParam); Has(toggled))
                SetExpanded(toggled, !toggled->expanded);
            return 0;
        case TVM_INSERTITEMA:
            return reinterpret_cast<LRESULT>(Insert(*reinterpret_cast<const TVINSERTSTRUCTA*>(lParam)));
        case TVM_DELETEITEM:
            return Delete(item);
        case TVM_EXPAND:
            if (!Has(item)) return FALSE;
            // Any action other than TVE_TOGGLE and TVE_EXPAND closes the item.
            return SetExpanded(item, wParam == TVE_TOGGLE ? !item->expanded : wParam == TVE_EXPAND);
        case TVM_GETCOUNT:
            // Counts items under closed parents too, unlike Rows.
            return static_cast<LRESULT>(m_items.size());
        case TVM_GETIMAGELIST:
            return reinterpret_cast<LRESULT>(m_images);
        case TVM_SETIMAGELIST:
            Changed();
            return reinterpret_cast<LRESULT>(std::exchange(m_images, reinterpret_cast<HIMAGELIST>(lParam)));
        case TVM_GETNEXTITEM:
            return reinterpret_cast<LRESULT>(Next(wParam, item));
        case TVM_SELECTITEM:
            // Any relation but TVGN_CARET answers 0 and changes nothing.
            return wParam == TVGN_CARET && Select(item);
        case TVM_GETITEMA:
            return Read(reinterpret_cast<TVITEMA*>(lParam));
        case TVM_SETITEMA:
            return Write(reinterpret_cast<const TVITEMA*>(lParam));
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}
