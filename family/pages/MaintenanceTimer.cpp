#include "family/pages/MaintenanceTimer.h"

#include "family/ParameterIds.h"

using namespace ids;

HRESULT MaintenanceTimer::RunButtonCommand(int control) {
    constexpr int kStart = 6079;
    constexpr BYTE kOn = 0, kOff = 1;
    const PageCommands device(Dtm());
    CComVariant interval;
    HRESULT result = SelectInvalidParam();
    if (SUCCEEDED(result) && control == kStart)
        result = ReadParameterDisplayByID(wartungsintervall, &interval);
    if (result != S_OK) return result;

    device.SetShown(Timer_aktiv, CComVariant(control == kStart ? kOn : kOff));
    if (control == kStart)
        device.SetShown(wartungsintervall, interval);
    else
        device.SetShown(restzeit, CComVariant(USHORT{0}));
    if (!device.Write(command_169) || !device.Read(command_170))
        device.ReportFailure(kTransactionFailed);
    else if (control != kStart)
        device.AcknowledgeStatus();
    return S_OK;
}
