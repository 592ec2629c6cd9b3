/*
 * Flattens a tree depth first into items with their paths; listing the pages and finding one by
 * name both start from that list. A click opens the ancestors and then picks the item, both as
 * input messages to the tree's window.
 */
#include "frame/windows/PageTree.h"

#include "platform/window/input.h"

namespace {

void SendItem(const Tree& tree, UINT message, const TreeItem* item) {
    InputControl(tree.Handle(), message, reinterpret_cast<WPARAM>(item));
}

// The recursion comes first, so the outermost ancestor opens first. An expanded one is skipped, as
// a toggle would shut it.
void OpenAbove(const Tree& tree, const TreeItem* item) {
    const TreeItem* parent = item->parent;
    if (!parent || parent == &tree.Root()) return;
    OpenAbove(tree, parent);
    if (!parent->expanded) SendItem(tree, INPUT_TOGGLE, parent);
}

void AddBelow(const TreeItem& parent, const std::string& path, std::vector<TreePage>& all) {
    for (const auto& child : parent.children) {
        all.push_back({child.get(), path + ToUtf8(child->text)});
        AddBelow(*child, all.back().path + " / ", all);
    }
}

std::vector<TreePage> ItemsOf(const Tree& tree) {
    std::vector<TreePage> all;
    AddBelow(tree.Root(), "", all);
    return all;
}

}  // namespace

std::vector<TreePage> PagesOf(const Tree& tree) {
    constexpr LPARAM kNoPage = -1;
    auto pages = ItemsOf(tree);
    // An item with data -1 but no children stays in the list.
    std::erase_if(pages, [](const TreePage& each) {
        return !each.item->children.empty() && each.item->data == kNoPage;
    });
    return pages;
}

const TreeItem* FindPage(const Tree& tree, const std::string& name) {
    const auto items = ItemsOf(tree);
    // Full paths go first: a top-level "Status" wins over "Diagnosis / Status", even when it
    // stands further down.
    for (const TreePage& each : items)
        if (EqualIgnoringCase(each.path, name)) return each.item;
    // Its title, or with as many headings before it as somebody has written.
    const std::string end = " / " + name;
    // The separator in `end` admits whole titles alone: "tatus" does not find "Diagnosis /
    // Status".
    for (const TreePage& each : items)
        if (each.path.size() > end.size() &&
            EqualIgnoringCase(each.path.substr(each.path.size() - end.size()), end))
            return each.item;
    return nullptr;
}

void ClickItem(const Tree& tree, const TreeItem* item) {
    OpenAbove(tree, item);
    SendItem(tree, INPUT_PICK, item);
}
