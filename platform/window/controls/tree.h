/*
 * Declares a tree control whose items form an ownership tree: each parent holds its children
 * through unique_ptr, while parent links and the selection are plain pointers that own nothing.
 * Messages enter through OnMessage, and the class keeps a set of item addresses beside the tree so
 * that a pointer can be checked without following it.
 */
#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "platform/window/controls.h"
#include "platform/window/drawing.h"
#include "platform/window/model.h"

struct TreeItem {
    TreeItem* parent = nullptr;  // the root for items at the top
    std::vector<std::unique_ptr<TreeItem>> children;
    std::u16string text;
    LPARAM data = 0;
    int image = 0;
    int selectedImage = 0;
    bool bold = false;
    bool expanded = false;
};

class PLATFORM_API Tree final : public Window {
public:
    Tree() : Window(WindowKind::Tree) {}

    const TreeItem& Root() const { return m_root; }
    const TreeItem* Selection() const { return m_selection; }
    HIMAGELIST Images() const { return m_images; }
    // From top to bottom, what lies in closed items left out.
    std::vector<TreeItem*> Rows() const;

    std::string DescribeState() const override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    // Compares the address only and never reads the item, so even a pointer to an item that is
    // gone can be asked about.
    bool Has(const TreeItem* item) const { return m_items.contains(item); }
    TreeItem* Insert(const TVINSERTSTRUCTA& request);
    bool Delete(TreeItem* item);
    bool Read(TVITEMA* item) const;
    bool Write(const TVITEMA* item);
    TreeItem* Next(WPARAM relation, TreeItem* item) const;
    // Each tells the parent, which may refuse by a true answer.
    bool Select(TreeItem* item);
    bool SetExpanded(TreeItem* item, bool expanded);
    LRESULT Tell(int code, UINT action, TreeItem* old, TreeItem* now);
    void OnKey(WPARAM key);

    TreeItem m_root;
    TreeItem* m_selection = nullptr;
    HIMAGELIST m_images = nullptr;
    std::unordered_set<const TreeItem*> m_items;
};
