#include "Tervin Dn7/pages/CommandPages.h"

#include <bit>

#include "family/ParameterIds.h"
#include "platform/system/format.h"

using namespace ids;

namespace dn7 {
namespace {

// The device variable that is measured in this unit
const char* VariableOf(DWORD unit) {
    return unit == temperatureUnits ? "0A" : "01";
}

std::string UnitByte(LONG code) {
    return FormatText("%02X", static_cast<BYTE>(code));
}

}  // namespace

CommandOutcome VariableTrim::Trim(const PageCommands& device, const Point& point,
                                  const EnteredValue& setpoint) {
    return device.Write(command_193, FormatText("%s%02X", VariableOf(point.unit), point.number) +
                                         UnitByte(setpoint.unit) + HexOfFloat(setpoint.value));
}

void VariableTrim::ReadTrimPoints(const PageCommands& device, const Point& point) {
    device.Read(command_191, VariableOf(point.unit));
}

CommandOutcome VariableSimulation::Simulate(const PageCommands& device, const Quantity& quantity,
                                            const EnteredValue& entered, bool on) {
    if (quantity.variable != 0) return Simulation::Simulate(device, quantity, entered, on);
    return device.Write(command_190, VariableOf(quantity.unit) + std::string(on ? "01" : "00") +
                                         UnitByte(entered.unit) + HexOfFloat(entered.value) + "80");
}

// A signalling not-a-number: only a copy keeps its bits.
CommandOutcome FixCurrentAtNothing(const PageCommands& device) {
    const CComVariant nothing(std::bit_cast<float>(0x7FA00000));
    device.Set(loopCurrent, nothing);
    return device.WriteLast(command_66_Id, xyz_Strom_loc2_Id, nothing);
}

}  // namespace dn7
