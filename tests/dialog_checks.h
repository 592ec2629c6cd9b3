/*
 * Finds controls that are cut off at the sides of a dialog or lie upon each other.
 * FindMisplacedControls builds the model of each page, checks each item against the width of the
 * dialog and then against the visible items accepted before it. Overlap decides by geometry, and
 * TakeTurns excuses rows that stand in for one another.
 */
#pragma once

// What a user would mind on the pages of a library, a line a fault.

#include <algorithm>
#include <string>
#include <vector>

#include "platform/window/controls.h"
#include "toolkit/include/LibraryPages.h"

// The type of a button is a number in the low bits of its style and not a flag, so the bits are
// masked and compared as a whole.
inline bool IsFrame(const DialogItem& item) {
    return std::string_view(item.className) == "Button" && (item.style & BS_TYPEMASK) == BS_GROUPBOX;
}

inline bool Overlap(const DialogItem& a, const DialogItem& b) {
    // The height of a combo box in a dialog template includes its dropped list; 12 stands for the
    // closed box.
    const auto height = [](const DialogItem& item) {
        return std::string_view(item.className) == "ComboBox" ? 12 : item.height;
    };
    // Edges that touch do not count: an item at x 0 with width 10 and one at x 10 are beside each
    // other.
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + height(b) && b.y < a.y + height(a);
}

// Of rows with a condition and the same place only one is there.
inline bool TakeTurns(const PageModel& page, int a, int b) {
    const auto rowOf = [&](int control) {
        return std::ranges::find_if(page.rows, [&](const pages::ControlRow& row) {
            return std::ranges::any_of(row.items, row.items + row.count,
                                       [&](const DialogItem& item) { return item.id == control; });
        });
    };
    const auto first = rowOf(a), second = rowOf(b);
    // Rows are compared by the place of their first item. Two controls of the same row are never
    // excused.
    return first != second && first->when && second->when && first->items[0].y == second->items[0].y &&
           first->items[0].x == second->items[0].x;
}

// Frames hold other controls; of pictures that lie upon each other only one is shown.
inline std::vector<std::string> FindMisplacedControls(const DtmProfile& profile,
                                                      std::span<const pages::PageEntry> entries) {
    std::vector<std::string> faults;
    for (const pages::PageEntry& entry : entries) {
        const PageModel page(profile, entry);
        std::vector<DialogItem> shown;
        for (const DialogItem& item : page.items) {
            // This comes before the filter below, so frames, pictures and hidden items must fit as
            // well.
            if (item.x < 0 || item.x + item.width > page.dialog.width)
                faults.push_back(page.progId + ": " + std::to_string(item.id) + " is cut off");
            if (IsFrame(item) || !(item.style & WS_VISIBLE) || (item.style & SS_TYPEMASK) == SS_BITMAP)
                continue;
            // Looking at earlier items alone reports a pair once.
            for (const DialogItem& other : shown)
                if (Overlap(item, other) && !TakeTurns(page, item.id, other.id))
                    faults.push_back(page.progId + ": " + std::to_string(item.id) + " lies upon " +
                                     std::to_string(other.id));
            shown.push_back(item);
        }
    }
    return faults;
}
