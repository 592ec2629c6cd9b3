// The dialogs of the pages.

#include <gmock/gmock.h>

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "platform/window/controls.h"

using testing::IsEmpty;

namespace {

// Joins the rows into one list, so that controls of different rows can be compared too.
std::vector<DialogItem> ItemsOf(const pages::PageDef& page) {
    std::vector<DialogItem> items;
    for (const pages::ControlRow& row : page.dialog)
        items.insert(items.end(), row.items, row.items + row.count);
    return items;
}

// The type of a button is a number in the low bits and not a flag, so it has to be cut out with
// the mask and compared whole.
bool IsFrame(const DialogItem& item) {
    return std::string_view(item.className) == "Button" && (item.style & BS_TYPEMASK) == BS_GROUPBOX;
}

// Edges that touch are no overlap: a control at x 10 with width 20 ends at 30, and its neighbour
// may begin at 30.
bool Overlap(const DialogItem& a, const DialogItem& b) {
    const auto height = [](const DialogItem& item) {
        // The height given for a combo box includes its opened list; beside other controls only
        // the closed box counts.
        return std::string_view(item.className) == "ComboBox" ? 12 : item.height;
    };
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + height(b) && b.y < a.y + height(a);
}

}  // namespace

// Faults of all pages are gathered before the check, so one run names every one of them.
TEST(Dn7Pages, HaveSoundDialogs) {
    std::vector<std::string> faults;
    for (const pages::PageEntry& entry : dn7::PageClasses()) {
        const std::vector<DialogItem> items = ItemsOf(*entry.page);
        const DialogTemplate dialog{.width = entry.page->width, .height = entry.page->height, .items = items};
        for (const std::string& fault : FindPageFaults({&dialog, 1}))
            faults.push_back(std::string(entry.page->word) + ": " + fault);
    }
    EXPECT_THAT(faults, IsEmpty());
}

// Pictures lie upon each other, and only one is shown; frames hold other controls.
TEST(Dn7Pages, HaveControlsSideBySideWithinTheirWidth) {
    std::vector<std::string> faults;
    for (const pages::PageEntry& entry : dn7::PageClasses()) {
        const std::vector<DialogItem> items = ItemsOf(*entry.page);
        const std::string word = entry.page->word;
        for (size_t i = 0; i < items.size(); ++i) {
            const DialogItem& item = items[i];
            // Stands before the exceptions below, so frames, pictures and hidden controls must
            // keep within the width as well.
            if (item.x < 0 || item.x + item.width > entry.page->width)
                faults.push_back(word + ": " + std::to_string(item.id) + " is cut off");
            if (IsFrame(item) || !(item.style & WS_VISIBLE) || (item.style & SS_TYPEMASK) == SS_BITMAP)
                continue;
            // Starting after i compares each pair once and no control with itself.
            for (size_t k = i + 1; k < items.size(); ++k)
                if (!IsFrame(items[k]) && (items[k].style & WS_VISIBLE) && Overlap(item, items[k]))
                    faults.push_back(word + ": " + std::to_string(item.id) + " lies upon " +
                                     std::to_string(items[k].id));
        }
    }
    EXPECT_THAT(faults, IsEmpty());
}
