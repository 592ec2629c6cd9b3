/*
 * Sends the entered current to the device with command_66 and keeps it fixed through
 * RunWhileShown; afterwards the field is filled again from a fresh reading.
 */
#include "family/pages/CurrentSimulation.h"

#include "family/ParameterIds.h"
#include "family/pages/PageCommands.h"

using namespace ids;

// The user starts from the present current.
void CurrentSimulation::OnShowWindow(bool shown) {
    if (shown && Dtm()) PageCommands(Dtm()).SetShown(xyz_Strom_loc2_Id, ValidValue(loopCurrent));
    DevicePage::OnShowWindow(shown);
}

HRESULT CurrentSimulation::RunButtonCommand(int) {
    const PageCommands device(Dtm());
    const std::optional<EnteredValue> current = ReadEntered(xyz_Strom_loc2_Id);
    if (!current) return S_OK;

    RunWhileShown(device.Dtm(), FixedCurrent(device, Tables(), current->value.fltVal), [&] {
        device.Set(xyz_Strom_loc2_Id, current->value);
        const CommandOutcome fixed = device.Write(command_66_Id);
        // A refused current leaves the entry open.
        if (fixed) EndEntered(xyz_Strom_loc2_Id, *current);
        return fixed;
    });
    device.AcknowledgeStatus();
    // Must precede the next line, which copies loopCurrent into the entry field.
    device.Read(command_3);
    device.SetShown(xyz_Strom_loc2_Id, device.Shown(loopCurrent));
    return S_OK;
}
