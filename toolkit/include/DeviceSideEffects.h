#pragma once

// What else changes when a parameter is exchanged with the device, as the table of side effects says.

#include <array>

#include "toolkit/include/DeviceDescription.h"

// Whether the row runs at this parameter. What follows a command follows each single value that it carries
// too; what is to be prepared for a command, the protocol prepares for a single value.
bool Concerns(const tables::SideEffect& row, const DeviceDescription& device, DWORD id,
              tables::Variants variant);

// Never fails: an exchange does not depend on it.
void RunSideEffects(const DeviceDescription& device, IqoFdtParameterHandler4* handler, DWORD id,
                    ParamActionKind moment);

template <const DeviceDescription& (*device)(), ParamActionKind moment>
HRESULT SideEffectsAt(IqoFdtParameterHandler4* handler, DWORD id) {
    return Guarded([&] {
        RunSideEffects(device(), handler, id, moment);
        return S_OK;
    });
}

// The actions that BuildParameterDictionary gives to the parameters of this device.
template <const DeviceDescription& (*device)()>
constexpr std::array<ParamAction, 6> SideEffectsOf() {
    return {&SideEffectsAt<device, ACTION_BEFORE_READ>,  &SideEffectsAt<device, ACTION_AFTER_READ>,
            &SideEffectsAt<device, ACTION_BEFORE_WRITE>, &SideEffectsAt<device, ACTION_AFTER_WRITE>,
            &SideEffectsAt<device, ACTION_BEFORE_SET>,   &SideEffectsAt<device, ACTION_AFTER_SET>};
}

// Sets the floating-point values again, so that pages show them with changed decimals. online: those that
// they show, else the stored ones.
void RefreshFloatParameters(const tables::DeviceTables& tables, IqoFdtParameterHandler4* handler,
                            bool online);
