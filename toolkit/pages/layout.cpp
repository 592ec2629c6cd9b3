// Rows of a page that are there only under a condition (ControlRow::when).

#include <algorithm>

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

using pages::ControlRow;

namespace {

std::span<const DialogItem> ItemsOf(const ControlRow& row) {
    return {row.items, static_cast<size_t>(row.count)};
}

}  // namespace

bool DevicePage::IsThere(int control) const {
    return std::ranges::find(m_leftOut, control) == m_leftOut.end();
}

// Judges by what the user sees: values that are typed and not yet applied count.
DataSetView DevicePage::ViewShownValues() {
    DataSetView values = ViewDataSet(m_model->profile.device(), m_dtm);
    values.number = [this, applied = std::move(values.number)](DWORD id, bool shown) {
        CComVariant typed;
        const size_t index = GetParamIndex(id);
        const bool isTyped = index != kNone && m_entries[index].IsTyped() &&
                             ReadParameterDisplayByIndex(index, &typed) == S_OK;
        return isTyped ? WholeNumberOf(typed) : applied(id, shown);
    };
    return values;
}

bool DevicePage::DecidesOnRows(DWORD id) const {
    return std::ranges::any_of(m_model->rows, [&](const ControlRow& row) {
        return row.when && std::ranges::find(row.when->conditions, id, &tables::Condition::parameter) !=
                               row.when->conditions.end();
    });
}

// When a choice on the page decides on them, a field may give way to another until the device has told it.
// Who has changed one has seen them.
bool DevicePage::AreRowsKnown() const {
    const auto isAwaited = [this](const Entry& entry) {
        return DecidesOnRows(entry.Id()) && IsThere(entry.row->control) && !IsCurrent(entry.Id());
    };
    return !m_onlineMode || m_bDirty || WasRead() || std::ranges::none_of(m_entries, isAwaited);
}

void DevicePage::PlaceRows() {
    const DataSetView values = ViewShownValues();
    std::vector<const DialogItem*> places;  // the upper left corners of rows
    std::vector<const ControlRow*> present;
    std::vector<int> leftOut;
    for (const ControlRow& row : m_model->rows) {
        if (!row.when) continue;
        if (std::ranges::none_of(places, [&](const DialogItem* place) {
                return place->x == row.items[0].x && place->y == row.items[0].y;
            }))
            places.push_back(row.items);
        if (Applies(*row.when, values, m_onlineMode))
            present.push_back(&row);
        else
            for (const DialogItem& item : ItemsOf(row)) leftOut.push_back(item.id);
    }
    if (places.empty()) return;
    // No gap is left among them.
    const auto isAbove = [](const DialogItem* a, const DialogItem* b) {
        return std::pair(a->y, a->x) < std::pair(b->y, b->x);
    };
    while (places.size() > present.size()) places.erase(std::ranges::max_element(places, isAbove));

    for (size_t i = 0; i < places.size(); ++i) {
        const DialogItem &from = present[i]->items[0], &to = *places[i];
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
        const Entry& entry = m_entries[index];
        const bool wasThere = std::ranges::find(before, entry.row->control) == before.end();
        // What is typed stays and can be applied; what is wrong nobody could put right.
        if (wasThere && !IsThere(entry.row->control) && entry.IsTyped() && entry.Has(PS_INVALID))
            EndTyped(entry.Id());
        if (IsThere(entry.row->control) != wasThere) SetParameterStatusByIndex(index, entry.status);
        PlaceStatusIcon(entry);
    }
}
