#pragma once

// The Dq7 as its earlier DTM knows it, as data.

#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/PageTables.h"

namespace dq7 {

const tables::DeviceTables& Tables();

// The tables prepared for lookups; made at the first call, for the whole process.
const DeviceDescription& Description();

// The classes of the pages: first those of the parameterization control in their order, then those that are
// only registered.
std::span<const pages::PageEntry> PageClasses();

}  // namespace dq7
