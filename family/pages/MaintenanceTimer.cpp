#include "family/pages/MaintenanceTimer.h"

#include "family/ParameterIds.h"

using namespace ids;

HRESULT MaintenanceTimer::RunButtonCommand(int control) {
    constexpr int kStart = 6079;
    constexpr BYTE kOn = 0, kOff = 1;
    const PageCommands device(Dtm());
    const std::optional<EnteredValue> interval = ReadEntered(wartungsintervall);
    if (!interval) return S_OK;

    // Switched off, the device keeps the interval that it has.
    std::vector<DeviceChange> changes{{Timer_aktiv, CComVariant(control == kStart ? kOn : kOff)}};
    if (control == kStart) changes.push_back({wartungsintervall, interval->value});
    const CommandOutcome written = WriteChanges(device.Dtm(), changes, {});
    if (written && control == kStart) EndEntered(wartungsintervall, *interval);
    if (written) TellSite(PN_WROTE_TO_DEVICE);
    if (!written || !device.Read(command_170))
        device.ReportFailure(kTransactionFailed);
    else if (control != kStart)
        device.AcknowledgeStatus();
    return S_OK;
}
