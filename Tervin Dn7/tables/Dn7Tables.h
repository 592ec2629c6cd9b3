#pragma once

// The pressure transmitter Dn7 and the temperature transmitter Dv7 as data.

#include "toolkit/include/DeviceDescription.h"

namespace dn7 {

const tables::DeviceTables& Tables();

// The tables prepared for lookups; made at the first call, for the whole process.
const DeviceDescription& Description();

}  // namespace dn7
