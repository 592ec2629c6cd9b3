#pragma once

// The tree beside the pages of a user interface. A page is named by its title, or by its path in the tree:
// "Diagnosis / Status".

#include "platform/window/controls/tree.h"

struct TreePage {
    const TreeItem* item;
    std::string path;
};

// The items without others below them, from top to bottom.
std::vector<TreePage> PagesOf(const Tree& tree);
// Also one that has others below it. Null when there is none.
const TreeItem* FindPage(const Tree& tree, const std::string& name);
// Clicks the item, once those above it are open.
void ClickItem(const Tree& tree, const TreeItem* item);
