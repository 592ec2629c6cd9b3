#pragma once

// The tree of the pages' titles. "\" in a title separates the levels; what stands before the last one are
// folders, which belong to no page.

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "platform/window/controls.h"
#include "platform/window/drawing.h"

class PageTree {
public:
    static constexpr int kNoPage = -1;

    struct Entry {
        int page;
        std::u16string title;

        bool operator==(const Entry&) const = default;
    };
    // What the pages' data are like; a folder shows the worst below it.
    enum State { Unchanged, Modified, Invalid };

    PageTree() = default;
    ~PageTree();
    PageTree(const PageTree&) = delete;
    PageTree& operator=(const PageTree&) = delete;

    void CreateIn(HWND parent, HINSTANCE pictures);
    HWND Window() const { return m_window; }

    // Selects nothing. Folders that the user has opened are open again. Items that stay keep their handles,
    // since a click on one may be on its way.
    void Show(const std::vector<Entry>& entries);
    bool IsBuilding() const { return m_building; }

    // False when no item stands for the page.
    bool Select(int page);
    void SelectFirst();
    // The next or previous item that can be seen, and round again.
    void SelectNeighbour(bool previous);
    int SelectedPage() const;  // kNoPage: none, or a folder

    void ShowStates(const std::function<State(int page)>& stateOf);

    // Notices of the tree window
    void OnSelection(const NMTREEVIEWA& notice, bool selected);
    void OnExpanded(const NMTREEVIEWA& notice);

private:
    struct Item {
        HTREEITEM handle;
        std::u16string path;  // titles from the top on
        size_t parent;        // place in m_items; its own at the top
        int page;
        std::vector<std::pair<int, int>> pages;  // of a folder: all pages below it, with its level
    };
    // While the tree is built
    struct Building {
        std::vector<Item> before;                 // the items of the old one
        std::map<std::u16string, size_t> places;  // in m_items, by path
        struct Last {
            HTREEITEM handle = TVI_FIRST;
            size_t oldPlace = 0;  // behind that of the last one that stayed
        };
        std::map<HTREEITEM, Last> last;  // child so far, by parent
    };
    void Insert(const Entry& entry, Building& building);
    HTREEITEM Place(HTREEITEM parent, const std::u16string& path, Building& building) const;
    void SelectItem(HTREEITEM item) const;
    HTREEITEM Next(WPARAM relation, HTREEITEM item = nullptr) const;

    HWND m_window = nullptr;
    HIMAGELIST m_pictures = nullptr;
    std::vector<Entry> m_entries;
    std::vector<Item> m_items;  // parents first
    // Pages whose folder of that level is open: titles change with the language, pages stay.
    std::set<std::pair<int, int>> m_opened;
    bool m_building = false;
};
