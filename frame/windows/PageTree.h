#pragma once

// The tree beside the pages of a user interface. A page is named by its title, or by its path in the tree:
// "Diagnosis / Status".

#include "platform/window/controls/tree.h"

struct TreePage {
    const TreeItem* item;
    std::string path;
};

// From top to bottom. Trees mark items that only hold others together by the data -1.
std::vector<TreePage> PagesOf(const Tree& tree);
// Also an item that only holds others together. Null when there is none.
const TreeItem* FindPage(const Tree& tree, const std::string& name);
// Clicks the item, once those above it are open.
void ClickItem(const Tree& tree, const TreeItem* item);
