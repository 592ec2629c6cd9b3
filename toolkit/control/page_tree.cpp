/*
 * Keeps a tree view in step with a list of pages whose titles are paths cut at backslashes, the
 * parts before the last being folders. Show rebuilds m_items from the list, reuses the old tree
 * items that still fit and deletes the rest at the end. In m_items a folder stands before what
 * lies in it, which lets ShowStates pass states upwards in one backward run. What the user has
 * unfolded is kept apart in m_opened and so outlives a rebuild. CreateIn has to come first, as the
 * other methods send their messages to its window.
 */
#include <algorithm>

#include "toolkit/control/PageTree.h"

#include "platform/platform.h"
#include "platform/window/drawing.h"
#include "toolkit/control/Dialog.h"
#include "toolkit/include/ScopeExit.h"

namespace {

constexpr int kOpenFolder = 3;  // picture of one without changes

void SetItem(HWND tree, const TVITEMA& item) {
    SendMessageA(tree, TVM_SETITEMA, 0, reinterpret_cast<LPARAM>(&item));
}

void SetItemState(HWND tree, HTREEITEM item, UINT state, bool on) {
    SetItem(tree, {.mask = TVIF_STATE, .hItem = item, .state = on ? state : 0, .stateMask = state});
}

}  // namespace

PageTree::~PageTree() {
    ImageList_Destroy(m_pictures);
}

void PageTree::CreateIn(HWND parent, HINSTANCE module) {
    m_window = CreateWindowExA(WS_EX_CLIENTEDGE, "SysTreeView32", "",
                               WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_TABSTOP |
                                   TVS_HASBUTTONS | TVS_HASLINES | TVS_LINESATROOT,
                               CW_USEDEFAULT, 0, 0, 0, parent, IDC_PAGE_TREE, nullptr, nullptr);
    // The position is the image index, so the fourth icon must stay at kOpenFolder, 3.
    constexpr WORD kIcons[] = {211, 207, 206, 211};  // by State, then that of an open folder
    m_pictures = ImageList_Create(16, 16, ILC_COLOR4 | ILC_MASK, std::size(kIcons), 0);
    for (const WORD id : kIcons) {
        const HICON icon = LoadIconA(module, MAKEINTRESOURCEA(id));
        // Without one of the icons the tree has no pictures at all, since the list is attached
        // only at the end.
        if (!icon) return;
        ImageList_AddIcon(m_pictures, icon);
        DestroyIcon(icon);
    }
    SendMessageA(m_window, TVM_SETIMAGELIST, TVSIL_NORMAL, reinterpret_cast<LPARAM>(m_pictures));
}

// --- Building ---------------------------------------------------------------------------------------------

void PageTree::Show(const std::vector<Entry>& entries) {
    if (entries == m_entries) return;
    m_entries = entries;
    // Deleting the selected item makes the tree select another; the control's OnSelected ignores
    // such notices while this is set.
    const ScopedValue isBuilding(m_building, true);
    Building building{.before = std::exchange(m_items, {})};
    for (const Entry& entry : entries) Insert(entry, building);
    // At last, so that no new item gets the handle of an old one.
    for (const Item& old : building.before)
        if (std::ranges::find(m_items, old.handle, &Item::handle) == m_items.end())
            SendMessageA(m_window, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(old.handle));
    // Folders are recognised by page and depth, not by path, so one stays unfolded even if its
    // title has changed.
    for (const Item& item : m_items)
        if (std::ranges::any_of(item.pages, [&](const auto& page) { return m_opened.contains(page); }))
            SetItemState(m_window, item.handle, TVIS_EXPANDED, true);
}

// The old item, if it stands behind those that are placed already, or a new one.
HTREEITEM PageTree::Place(HTREEITEM parent, const std::u16string& path, Building& building) const {
    Building::Last& last = building.last[parent];
    const auto old = std::ranges::find(building.before, path, &Item::path);
    const auto oldPlace = static_cast<size_t>(old - building.before.begin());
    // Kept items must follow each other in the old order under the same parent. With A, B, C
    // before and B, A, C now, B is kept from place 1 and last.oldPlace becomes 2; A from place 0
    // is inserted anew behind B, and C from place 2 is kept. The parent is compared because an
    // item cannot stay when its folder was made anew.
    const bool stays =
        old != building.before.end() && oldPlace >= last.oldPlace && Next(TVGN_PARENT, old->handle) == parent;
    if (stays) {
        // The item may have belonged to a page before and be a mere folder now; Insert sets the
        // page again where a title ends.
        SetItem(m_window, {.mask = TVIF_PARAM, .hItem = old->handle, .lParam = kNoPage});
        last = {old->handle, oldPlace + 1};
        return old->handle;
    }
    // For A\B this is B. Without a backslash rfind gives npos, and npos + 1 is 0, which takes the
    // whole path.
    std::string text = ToUtf8(path.substr(path.rfind(u'\\') + 1));
    const TVINSERTSTRUCTA request{
        .hParent = parent,
        .hInsertAfter = last.handle,
        .item = {.mask = TVIF_TEXT | TVIF_PARAM, .pszText = text.data(), .lParam = kNoPage}};
    last.handle = reinterpret_cast<HTREEITEM>(
        SendMessageA(m_window, TVM_INSERTITEMA, 0, reinterpret_cast<LPARAM>(&request)));
    return last.handle;
}

// Of two pages with the same title the later one has the item.
void PageTree::Insert(const Entry& entry, Building& building) {
    HTREEITEM parent = nullptr;
    size_t parentPlace = 0;
    int level = 0;
    for (size_t start = 0;; ++level) {
        // With A\B the first round has the path A, and the second starts at 2 and has the whole
        // title. At the last part find gives npos, which min turns into the length.
        const size_t end = std::min(entry.title.find(u'\\', start), entry.title.size());
        const std::u16string path = entry.title.substr(0, end);
        const auto [known, isNew] = building.places.try_emplace(path, m_items.size());
        // A top-level item becomes its own parent: before it is added, m_items.size() is its own
        // index.
        if (isNew)
            m_items.push_back(
                {Place(parent, path, building), path, parent ? parentPlace : m_items.size(), kNoPage, {}});
        Item& item = m_items[known->second];
        if (end == entry.title.size()) {
            item.page = entry.page;
            SetItem(m_window, {.mask = TVIF_PARAM, .hItem = item.handle, .lParam = entry.page});
            return;
        }
        // For page 5 with the title A\B\C, folder A gets (5, 0) and folder A\B gets (5, 1), so
        // that each is remembered as unfolded on its own.
        item.pages.emplace_back(entry.page, level);
        parent = item.handle;
        parentPlace = known->second;
        start = end + 1;
    }
}

// --- Selection --------------------------------------------------------------------------------------------

HTREEITEM PageTree::Next(WPARAM relation, HTREEITEM item) const {
    return reinterpret_cast<HTREEITEM>(
        SendMessageA(m_window, TVM_GETNEXTITEM, relation, reinterpret_cast<LPARAM>(item)));
}

void PageTree::SelectItem(HTREEITEM item) const {
    SendMessageA(m_window, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(item));
}

bool PageTree::Select(int page) {
    const auto item = std::ranges::find(m_items, page, &Item::page);
    if (item == m_items.end()) return false;
    SelectItem(item->handle);
    return true;
}

void PageTree::SelectFirst() {
    SelectItem(Next(TVGN_ROOT));
}

void PageTree::SelectNeighbour(bool previous) {
    const HTREEITEM now = Next(TVGN_CARET);
    if (!now) return;
    const HTREEITEM next = Next(previous ? TVGN_PREVIOUSVISIBLE : TVGN_NEXTVISIBLE, now);
    SelectItem(next ? next : Next(previous ? TVGN_LASTVISIBLE : TVGN_FIRSTVISIBLE));
}

// A folder and a missing selection both give kNoPage.
int PageTree::SelectedPage() const {
    const auto item = std::ranges::find(m_items, Next(TVGN_CARET), &Item::handle);
    return item == m_items.end() ? kNoPage : item->page;
}

// Comes before the change for the item that is left and after it for the new one, so that the bold
// type moves along. The handle is null when nothing was selected before.
void PageTree::OnSelection(const NMTREEVIEWA& notice, bool selected) {
    const HTREEITEM item = selected ? notice.itemNew.hItem : notice.itemOld.hItem;
    if (item) SetItemState(m_window, item, TVIS_BOLD, selected);
}

void PageTree::OnExpanded(const NMTREEVIEWA& notice) {
    const auto folder = std::ranges::find(m_items, notice.itemNew.hItem, &Item::handle);
    if (folder == m_items.end()) return;
    for (const auto& page : folder->pages) {
        if (notice.itemNew.state & TVIS_EXPANDED)
            m_opened.insert(page);
        else
            m_opened.erase(page);
    }
}

// --- States -----------------------------------------------------------------------------------------------

void PageTree::ShowStates(const std::function<State(int page)>& stateOf) {
    std::vector<int> states(m_items.size(), Unchanged);
    // Backwards, because a folder has a lower index than its children: a state is final before it
    // is handed up. A top-level item hands it to itself, which changes nothing.
    for (size_t i = m_items.size(); i-- > 0;) {
        const Item& item = m_items[i];
        // Invalid is the highest state, so an item that has it from below need not ask its own
        // page.
        if (states[i] < Invalid && item.page != kNoPage)
            states[i] = std::max<int>(states[i], stateOf(item.page));
        states[item.parent] = std::max(states[item.parent], states[i]);
    }
    for (size_t i = 0; i < m_items.size(); ++i) {
        TVITEMA item{.mask = TVIF_STATE | TVIF_CHILDREN | TVIF_IMAGE, .hItem = m_items[i].handle};
        SendMessageA(m_window, TVM_GETITEMA, 0, reinterpret_cast<LPARAM>(&item));
        const bool open = item.cChildren && item.state & TVIS_EXPANDED;
        // Only an unchanged item shows the open folder; any other keeps the picture of its state
        // even when unfolded.
        const int picture = states[i] == Unchanged && open ? kOpenFolder : states[i];
        if (item.iImage == picture) continue;
        SetItem(m_window, {.mask = TVIF_IMAGE | TVIF_SELECTEDIMAGE,
                           .hItem = m_items[i].handle,
                           .iImage = picture,
                           .iSelectedImage = picture});
    }
}
