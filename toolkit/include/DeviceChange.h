#pragma once

// What somebody has applied and the device has not yet accepted. A change travels from the page over the
// control and the DTM object to the request that is made of it; what the device tells meanwhile touches
// neither it nor what is typed.

#include <span>
#include <vector>

#include "platform/platform.h"

struct DeviceChange {
    DWORD parameter = 0;
    CComVariant value;  // VT_EMPTY: as the device told it last
    LONG unit = -1;     // the code of the unit in which the number is meant; -1: the one that the device has
};

// As the value of a call that writes. Any other value is a single change of the parameter that is written.
// Whoever sends packed changes tells the user of a failure, and nobody else does.
CComVariant PackChanges(std::span<const DeviceChange> changes);
inline bool IsPackedChanges(const VARIANT& value) {
    return value.vt == (VT_ARRAY | VT_VARIANT);
}
std::vector<DeviceChange> UnpackChanges(DWORD parameter, const VARIANT& value);

// Implemented by the control that frames the pages, called by them when they are applied: first the change,
// then the write command that carries it (IOnlineParameterizeControl::ChangedDataset). What became of it the
// page hears by AXM_CHANGE_ENDED.
struct IDeviceChanges : IDispatch {
    virtual HRESULT TakeChange(ULONG parameter, VARIANT value, LONG unit) = 0;
    // What was typed will not get to the device.
    virtual HRESULT GiveUpChange(ULONG parameter) = 0;
};
DECLARE_UUID(IDeviceChanges, "C1E6A3F2-7B0D-4E55-9A86-2D4B7F1C9E30");
