#pragma once

// The items of combo boxes and list boxes.

#include <string>
#include <vector>

#include "platform/automation/types.h"

struct ListItem {
    std::u16string text;
    LONG data = 0;
    bool selected = false;  // lists with multiple selection
};

class ListItems {
public:
    const std::vector<ListItem>& All() const { return m_items; }
    int Count() const { return static_cast<int>(m_items.size()); }
    bool Has(LONG index) const { return index >= 0 && index < Count(); }
    ListItem& At(LONG index) { return m_items[static_cast<std::size_t>(index)]; }
    const ListItem& At(LONG index) const { return m_items[static_cast<std::size_t>(index)]; }

    int Add(LPCSTR utf8);  // answers its index
    void Remove(LONG index) { m_items.erase(m_items.begin() + index); }
    void Clear() { m_items.clear(); }
    // In any case, from the item behind `after`, round to the start. -1: none.
    int Find(LONG after, LPCSTR utf8, bool whole) const;
    // Narrow, with a closing zero; answers the length. The caller has asked for it before.
    LRESULT CopyText(LONG index, LPSTR buffer) const;
    LRESULT TextLength(LONG index) const;

private:
    std::vector<ListItem> m_items;
};
