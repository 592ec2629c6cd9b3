#include "toolkit/device/DeviceRules.h"

#include <algorithm>

#include "toolkit/include/EDD/EDD_Functions.h"

using namespace tables;

namespace {

// The parameter's place among the ids, from 1; 0 when it is none of them.
DWORD PlaceIn(const Ids& ids, DWORD parameter) {
    return parameter >= ids.first && parameter < ids.first + ids.count ? parameter - ids.first + 1 : 0;
}

std::optional<bool> Judge(std::span<const Rule> rules, DWORD parameter, const DataSetView& view, bool shown) {
    for (const Rule& rule : rules) {
        for (const Ids& ids : rule.parameters) {
            const DWORD place = PlaceIn(ids, parameter);
            if (place == 0) continue;
            return Applies(rule.when, view, shown) &&
                   (!rule.countedBy || view.number(rule.countedBy, shown) >= static_cast<LONG>(place));
        }
    }
    return std::nullopt;
}

}  // namespace

DataSetView ViewDataSet(const DeviceDescription& device, IqoFdtParameterHandler4* handler) {
    const DWORD parameter = device.Tables().variantParameter;
    const CComBSTR variant = parameter ? GetParamValueString(handler, parameter) : CComBSTR();
    return {device.VariantOf(variant.View()), [handler](DWORD id, bool shown) {
                return shown ? GetOnlineValueInt(handler, id) : GetParamValueInt(handler, id);
            }};
}

bool Applies(const When& when, const DataSetView& view, bool shown) {
    return (when.variants & view.variant) &&
           std::all_of(when.conditions.begin(), when.conditions.end(), [&](const Condition& condition) {
               if (!(condition.on & view.variant)) return true;
               const LONG value = view.number(condition.parameter, shown);
               const bool listed = std::count(condition.values.begin(), condition.values.end(), value) > 0;
               return listed == condition.holds;
           });
}

std::optional<bool> IsAvailable(const DeviceTables& tables, DWORD parameter, const DataSetView& view,
                                bool shown) {
    return Judge(tables.available, parameter, view, shown);
}

std::optional<bool> IsEditable(const DeviceTables& tables, DWORD parameter, const DataSetView& view,
                               bool shown) {
    return Judge(tables.editable, parameter, view, shown);
}

bool IsNamed(const DeviceTables& tables, DWORD parameter, const DataSetView& view) {
    return IsAvailable(tables, parameter, view, false).value_or(true) &&
           Judge(tables.named, parameter, view, false).value_or(true);
}

std::optional<DWORD> DecimalsFor(const DeviceTables& tables, DWORD parameter, Variants variant) {
    for (const Decimals& row : tables.decimals)
        if (Contains(row.shown, parameter) && row.variants & variant) return row.decimals;
    return {};
}

const MenuEntry* FindMenuEntry(const DeviceTables& tables, MenuId id) {
    const auto found =
        std::ranges::find(tables.menu, id.value, [](const MenuEntry& row) { return row.id.value; });
    return found != tables.menu.end() ? &*found : nullptr;
}

const MenuEntry* FindMenuEntry(const DeviceTables& tables, PageNumber page) {
    return FindMenuEntry(tables, MenuId(page.value + tables.firstPage));
}

bool ReadsAtEachShowing(const DeviceTables& tables, MenuId page) {
    return std::ranges::find(tables.repeatingPages, page.value) != tables.repeatingPages.end();
}

bool IsMenuAvailableForDeviceType(const DeviceTables& tables, PageNumber page, const DataSetView& view,
                                  bool online) {
    const MenuEntry* row = FindMenuEntry(tables, page);
    return !row || ((online || !row->onlineOnly) && Applies(row->offered, view, online));
}

std::string GetMenuPathText(const DeviceTables& tables, MenuId menu) {
    const MenuEntry* row = FindMenuEntry(tables, menu);
    return row && row->path ? row->path : "DialogID " + std::to_string(static_cast<LONG>(menu.value));
}
