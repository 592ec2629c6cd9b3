#pragma once

// Rules of the device tables: what is available, editable or offered, judged by the values of parameters.

#include <functional>
#include <optional>
#include <string>

#include "toolkit/include/DeviceDescription.h"

// How rules see a data set. Values are stored ones, or shown ones: what pages show online.
struct DataSetView {
    tables::Variants variant = tables::UnknownVariant;
    // The parameter's value; -1 when it has none that is a whole number.
    std::function<LONG(DWORD parameter, bool shown)> number = [](DWORD, bool) { return -1; };
};

// The data set of a DTM object, which must outlive the view.
DataSetView ViewDataSet(const DeviceDescription& device, IqoFdtParameterHandler4* handler);

bool Applies(const tables::When& when, const DataSetView& view, bool shown);

// Nothing when no rule knows the parameter.
std::optional<bool> IsAvailable(const tables::DeviceTables& tables, DWORD parameter, const DataSetView& view,
                                bool shown);
std::optional<bool> IsEditable(const tables::DeviceTables& tables, DWORD parameter, const DataSetView& view,
                               bool shown);
// Whether texts for people tell of the stored parameter.
bool IsNamed(const tables::DeviceTables& tables, DWORD parameter, const DataSetView& view);

// With how many decimals people read the number: up to 15 it is the count itself, else the parameter that
// tells it. Nothing when no row knows the parameter.
std::optional<DWORD> DecimalsFor(const tables::DeviceTables& tables, DWORD parameter,
                                 tables::Variants variant);

// Null when there is none.
const tables::MenuEntry* FindMenuEntry(const tables::DeviceTables& tables, tables::MenuId id);
const tables::MenuEntry* FindMenuEntry(const tables::DeviceTables& tables, tables::PageNumber page);

bool ReadsAtEachShowing(const tables::DeviceTables& tables, tables::MenuId page);

// A page that no row tells of is offered.
bool IsMenuAvailableForDeviceType(const tables::DeviceTables& tables, tables::PageNumber page,
                                  const DataSetView& view, bool online);

// The levels of a menu entry, separated by "\"; "DialogID " and the number for an entry without a path.
std::string GetMenuPathText(const tables::DeviceTables& tables, tables::MenuId menu);
