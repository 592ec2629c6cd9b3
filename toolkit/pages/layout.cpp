// Rows of a page that are there only under a condition (ControlRow::when).

#include <algorithm>

#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DeviceRules.h"
#include "toolkit/include/ScopeExit.h"

using pages::ControlRow;

namespace {

std::span<const DialogItem> ItemsOf(const ControlRow& row) {
    return {row.items, static_cast<size_t>(row.count)};
}

}  // namespace

bool DevicePage::IsThere(int control) const {
    return std::ranges::find(m_leftOut, control) == m_leftOut.end();
}

void DevicePage::PlaceRows() {
    const DataSetView values = ViewDataSet(m_model->profile.device(), m_dtm);
    std::vector<const ControlRow*> places, present;
    std::vector<int> leftOut;
    for (const ControlRow& row : m_model->rows) {
        if (!row.when) continue;
        places.push_back(&row);
        if (Applies(*row.when, values, m_onlineMode))
            present.push_back(&row);
        else
            for (const DialogItem& item : ItemsOf(row)) leftOut.push_back(item.id);
    }
    if (places.empty()) return;

    for (size_t i = 0; i < present.size(); ++i) {
        const DialogItem &from = present[i]->items[0], &to = places[i]->items[0];
        for (const DialogItem& item : ItemsOf(*present[i])) {
            SetWindowPos(Control(item.id), nullptr, DialogX(item.x + to.x - from.x),
                         DialogY(item.y + to.y - from.y), 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
            if (item.style & WS_VISIBLE && !IsThere(item.id)) ShowWindow(Control(item.id), SW_SHOWNOACTIVATE);
        }
    }
    for (const int control : leftOut) ShowWindow(Control(control), SW_HIDE);

    const std::vector<int> before = std::exchange(m_leftOut, leftOut);
    const ScopedValue displaying(m_displaying, true);
    for (size_t index = 0; index < m_entries.size(); ++index) {
        const int control = m_entries[index].row->control;
        const bool wasThere = std::ranges::find(before, control) == before.end();
        if (IsThere(control) != wasThere) {
            if (wasThere)
                SetParameterStatusByIndex(index, 0);
            else
                InitDisplayFromDataSet(index);
        }
        PlaceStatusIcon(m_entries[index]);
    }
}
