#pragma once

// The pressure transmitter Dn7 and the temperature transmitter Dv7 as data.

#include "toolkit/include/DeviceDescription.h"
#include "toolkit/include/PageTables.h"

namespace dn7 {

const tables::DeviceTables& Tables();

// The tables prepared for lookups; made at the first call, for the whole process.
const DeviceDescription& Description();

// The classes of the pages: first those of the parameterization control in their order, then those that are
// only registered.
std::span<const pages::PageEntry> PageClasses();

}  // namespace dn7
