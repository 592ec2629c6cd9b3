#pragma once

// What the buttons of the pages do with the device: locate it, trim it, reset it and so on.

#include <string_view>

#include "toolkit/include/DeviceDescription.h"

// Runs a method of the device description by its name, such as "mth_Squawk", and returns when it is over. The
// user is told of failures, and of success where nothing else shows it. E_INVALIDARG for a name that the
// device does not have, E_POINTER when the user cannot be asked. `changedSettings` tells whether the device
// has other settings than the data set now.
HRESULT RunDeviceMethod(const DeviceDescription& device, IqoFdtParameterHandler4* dtm, std::string_view name,
                        bool* changedSettings = nullptr);
