#include "family/pages/MaintenanceTimer.h"

#include "family/ParameterIds.h"

using namespace ids;

HRESULT MaintenanceTimer::RunButtonCommand(int control) {
    constexpr int kStart = 6079;
    constexpr BYTE kOn = 0, kOff = 1;
    const PageCommands device(Dtm());
    const std::optional<EnteredValue> interval = ReadEntered(wartungsintervall);
    if (!interval) return S_OK;

    device.SetShown(Timer_aktiv, CComVariant(control == kStart ? kOn : kOff));
    if (control == kStart)
        device.SetShown(wartungsintervall, interval->value);
    else
        device.SetShown(restzeit, CComVariant(USHORT{0}));
    const CommandOutcome written = device.Write(command_169);
    if (written && control == kStart) EndEntered(wartungsintervall, *interval);
    if (!written || !device.Read(command_170))
        device.ReportFailure(kTransactionFailed);
    else if (control != kStart)
        device.AcknowledgeStatus();
    return S_OK;
}
