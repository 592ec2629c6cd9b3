/*
 * Sizes the page of curve points and puts its controls in place by pixels. Both methods use the
 * same line constants, so the last line always ends above the bottom margin.
 */
#include "Tervin Dq7 DTM/pages/PointTable.h"

#include <algorithm>

#include "platform/window/dialog.h"

using namespace dq7;

int PointTable::HeightOf(LONG points) const {
    // For 3 points this is 69 + 20 * 3 + 16 = 145 pixels, for all 64 it is 1365.
    return kFirstLine + kLineHeight * static_cast<int>(points) + kBelowLines;
}

// Dialog units are too coarse for lines that follow so closely.
void PointTable::UpdatePageControls() {
    for (const Entry& entry : Entries()) {
        const int point = static_cast<int>(TransactionOf(entry.Id()));
        // Points count from 1; an entry with a lower transaction belongs to no line and stays
        // where the dialog put it.
        if (point < 1) continue;
        for (const int control : {entry.row->control, entry.row->details.unit, entry.row->details.label}) {
            const auto item = std::ranges::find(Model().items, control, &DialogItem::id);
            // Only the vertical place changes: x still comes from the dialog model. Point 3 lands
            // at 69 + 20 * 2 = 109. The flags make the call ignore the null window and the zero
            // size.
            SetWindowPos(Control(control), nullptr, DialogX(item->x), kFirstLine + kLineHeight * (point - 1), 0,
                         0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
        }
    }
}
