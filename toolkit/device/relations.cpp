// What a change of one parameter makes of others, by the rules of the tables.

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/TableDevice.h"
#include "toolkit/include/qoFDT_ValueLists.h"

bool TableDevice::RelCheckValidity_Wrapper(ULONG, ULONG targetId, DWORD mode, BOOL* handled) {
    if (!handled) return false;
    const std::optional<bool> available =
        IsAvailable(Tables(), targetId, View(), (mode & EVALUATE_DISPLAY) != 0);
    *handled = available.has_value();
    return available.value_or(true);
}

// Bit 1 of the answer: may be changed.
BYTE TableDevice::RelCheckHandling_Wrapper(ULONG, ULONG targetId, DWORD mode, BOOL* handled) {
    constexpr BYTE kFixed = 1, kEditable = 3;
    if (!handled) return 0;
    *handled = TRUE;
    const std::optional<bool> editable =
        IsEditable(Tables(), targetId, View(), (mode & EVALUATE_DISPLAY) != 0);
    return editable.value_or(false) ? kEditable : kFixed;
}

HRESULT TableDevice::RelCheckEnumeration_Wrapper(ULONG, ULONG, DWORD, VARIANT* list) {
    if (!list) return E_INVALIDARG;
    constexpr const char* kNothingToChoose[] = {"0;"};
    return Guarded([&] { return CreateStringArrayVariant(kNothingToChoose).Detach(list); });
}

// No limit depends on another parameter.
HRESULT TableDevice::RelCheckMaxValue_Wrapper(ULONG, ULONG, DWORD mode, VARIANT* value) {
    if (mode & EVALUATE_DISPLAY) return E_ABORT;
    return value ? VariantClear(value) : E_INVALIDARG;
}

HRESULT TableDevice::RelCheckMinValue_Wrapper(ULONG source, ULONG target, DWORD mode, VARIANT* value) {
    return RelCheckMaxValue_Wrapper(source, target, mode, value);
}
