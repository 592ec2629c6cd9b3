// What can be wrong with the templates of pages.

#include <set>

#include "platform/system/text.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"

namespace {

constexpr int kRowHeight = 12;  // the height of a combo box is that of its open list

// Static controls that show a bitmap or an icon have no text to label anything and do not count.
bool IsLabel(const DialogItem& item) {
    return ToUpper(item.className) == "STATIC" && (item.style & SS_TYPEMASK) != SS_BITMAP &&
           (item.style & SS_TYPEMASK) != SS_ICON;
}

// The nearest text on the left.
const DialogItem* LabelOf(const DialogItem& field, std::span<const DialogItem> items) {
    // A label qualifies when it starts further left and its height overlaps the field's first row.
    // For a field at x 80, y 20 the row spans 20 to 32, so a label at y 22 with height 8 fits. Of
    // labels at x 5 and x 40 the one at 40 wins; at equal x the earlier item stays.
    const DialogItem* label = nullptr;
    for (const DialogItem& item : items)
        if (IsLabel(item) && item.x < field.x && item.y < field.y + kRowHeight &&
            field.y < item.y + item.height && (!label || label->x < item.x))
            label = &item;
    return label;
}

// `item` must be an element of `items`, because its address is compared with that of its label.
std::vector<const char*> FaultsOf(const DialogItem& item, std::span<const DialogItem> items) {
    const std::string name = ToUpper(item.className);
    const DWORD buttonType = item.style & BS_TYPEMASK;
    const bool button = name == "BUTTON" && buttonType != BS_GROUPBOX;
    const bool field = name == "EDIT" || name == "COMBOBOX" || name == "LISTBOX";
    const bool stop = item.style & WS_TABSTOP;
    std::vector<const char*> faults;
    if (button && buttonType <= BS_DEFPUSHBUTTON && !(item.style & BS_NOTIFY))
        faults.push_back("does not tell its focus");
    // Radio buttons are exempt, as a group of them usually has only one stop.
    if ((field || (button && buttonType != BS_AUTORADIOBUTTON)) && !stop) faults.push_back("is no tab stop");
    if ((name == "RICHEDIT20A" || name[0] == '{') && stop) faults.push_back("is a tab stop");
    // Masking both flags tests two things at once: the type must be the drop-down list and the
    // sort bit must be clear.
    if (name == "COMBOBOX" && (item.style & (CBS_DROPDOWNLIST | CBS_SORT)) != CBS_DROPDOWNLIST)
        faults.push_back("is no unsorted drop-down list");
    // Both lie in the same array, so a greater address means a later place in the template.
    if (const DialogItem* label = field ? LabelOf(item, items) : nullptr; label > &item)
        faults.push_back("stands before its label");
    return faults;
}

}  // namespace

std::vector<std::string> FindPageFaults(std::span<const DialogTemplate> pages) {
    std::vector<std::string> faults;
    for (const DialogTemplate& page : pages) {
        // Started anew for each page: the same id on two pages is no fault.
        std::set<int> ids;
        for (const DialogItem& item : page.items) {
            const std::string where =
                "dialog " + std::to_string(page.id) + ": item " + std::to_string(item.id) + " ";
            // insert reports false for an id already seen, so one that is used three times gives
            // two lines.
            if (item.id != 0 && item.id != -1 && !ids.insert(item.id).second)
                faults.push_back(where + "is there twice");
            for (const char* fault : FaultsOf(item, page.items)) faults.push_back(where + fault);
        }
    }
    return faults;
}
