#pragma once

// What a user would mind on the pages of a library, a line a fault.

#include <string>
#include <vector>

#include "platform/window/controls.h"
#include "toolkit/include/LibraryPages.h"

inline bool IsFrame(const DialogItem& item) {
    return std::string_view(item.className) == "Button" && (item.style & BS_TYPEMASK) == BS_GROUPBOX;
}

inline bool Overlap(const DialogItem& a, const DialogItem& b) {
    const auto height = [](const DialogItem& item) {
        return std::string_view(item.className) == "ComboBox" ? 12 : item.height;
    };
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + height(b) && b.y < a.y + height(a);
}

// Frames hold other controls; of pictures that lie upon each other only one is shown.
inline std::vector<std::string> FindMisplacedControls(const DtmProfile& profile,
                                                      std::span<const pages::PageEntry> entries) {
    std::vector<std::string> faults;
    for (const pages::PageEntry& entry : entries) {
        const PageModel page(profile, entry);
        std::vector<DialogItem> shown;
        for (const DialogItem& item : page.items) {
            if (item.x < 0 || item.x + item.width > page.dialog.width)
                faults.push_back(page.progId + ": " + std::to_string(item.id) + " is cut off");
            if (IsFrame(item) || !(item.style & WS_VISIBLE) || (item.style & SS_TYPEMASK) == SS_BITMAP) continue;
            for (const DialogItem& other : shown)
                if (Overlap(item, other))
                    faults.push_back(page.progId + ": " + std::to_string(item.id) + " lies upon " +
                                     std::to_string(other.id));
            shown.push_back(item);
        }
    }
    return faults;
}
