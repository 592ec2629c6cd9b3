#include "family/pages/CurrentSimulation.h"

#include "family/ParameterIds.h"

using namespace ids;

// The user starts from the present current.
void CurrentSimulation::OnShowWindow(bool shown) {
    if (shown && Dtm()) PageCommands(Dtm()).SetShown(xyz_Strom_loc2_Id, ValidValue(loopCurrent));
    DevicePage::OnShowWindow(shown);
}

HRESULT CurrentSimulation::SetDTMState(LONG state) {
    const CComPtr<IPropertyPage> alive(this);
    const HRESULT result = DevicePage::SetDTMState(state);
    if (state == dsONLINE && std::exchange(m_stillFixed, false))
        m_stillFixed = !ReleaseCurrent(PageCommands(Dtm()));
    return result;
}

HRESULT CurrentSimulation::RunButtonCommand(int) {
    constexpr UINT kRunning = 843;
    const PageCommands device(Dtm());
    const std::optional<EnteredValue> current = ReadEntered(xyz_Strom_loc2_Id);
    if (!current) return S_OK;

    device.Set(xyz_Strom_loc2_Id, current->value);
    if (!device.Write(command_66_Id)) {
        device.Tell(kTransactionFailed);
        m_stillFixed = !ReleaseCurrent(device);
        device.Set(loopCurrent, CComVariant(0.0f));
        device.AcknowledgeStatus();
        return S_OK;
    }
    EndEntered(xyz_Strom_loc2_Id, *current);
    device.Tell(FillPlaces(device.Text(kRunning), {}, current->value.fltVal));

    bool released = static_cast<bool>(ReleaseCurrent(device));
    device.AcknowledgeStatus();
    device.Read(command_3);
    const CComVariant measured = device.Shown(loopCurrent);
    released |= static_cast<bool>(ReleaseCurrent(device));
    device.AcknowledgeStatus();
    m_stillFixed = !released;
    if (!released) device.Tell(kTransactionFailed);
    device.SetShown(loopCurrent, measured);
    device.SetShown(xyz_Strom_loc2_Id, measured);
    return S_OK;
}

CommandOutcome CurrentSimulation::ReleaseCurrent(const PageCommands& device) {
    device.Set(loopCurrent, CComVariant(0.0f));
    return device.Write(command_40);
}
