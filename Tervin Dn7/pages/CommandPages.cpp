/*
 * Turns the actions of the trim and simulation pages into HART commands. Each method joins its
 * request data as hexadecimal text, two digits a byte, and passes it with a command id to the
 * page's device access. The layout has to agree with the lengths in the command table. A
 * simulation is begun by one write and ended by a second with the same unit and value but another
 * state. When a current trim ends, the control is sent back to the root of its tree.
 */
#include "Tervin Dn7/pages/CommandPages.h"

#include "family/ParameterIds.h"
#include "platform/system/format.h"

using namespace ids;

namespace dn7 {
namespace {

// The device variable that is measured in this unit
const char* VariableOf(DWORD unit) {
    // Any unit other than temperatureUnits falls back to 01. The 04 for the sensor temperature of
    // a Dn7 never results here.
    return unit == temperatureUnits ? "0A" : "01";
}

// The cast keeps the text at exactly two digits: 8 becomes 08 and 237 becomes ED. A code above 255
// would lose its upper bits, so 300 would become 2C.
std::string UnitByte(LONG code) {
    return FormatText("%02X", static_cast<BYTE>(code));
}

}  // namespace

// The two units differ in kind: point.unit is the id of a unit parameter and selects the device
// variable, while setpoint.unit is the code of the unit in which the value was entered.
CommandOutcome VariableTrim::Trim(const PageCommands& device, const Point& point,
                                  const EnteredValue& setpoint) {
    // Variable, point number, unit and value in this order fill the 7 bytes of command 193.
    // Pressure, point 1 and mbar (code 8) begin with 010108, and the four bytes of the value
    // follow.
    return device.Write(command_193, FormatText("%s%02X", VariableOf(point.unit), point.number) +
                                         UnitByte(setpoint.unit) + HexOfFloat(setpoint.value));
}

// The request is the variable's byte alone. The answer has its unit at byte 1, the lower point at
// byte 2 and the upper point at byte 6.
void VariableTrim::ReadTrimPoints(const PageCommands& device, const Point& point) {
    device.Read(command_191, VariableOf(point.unit));
}

CommandOutcome VariableSimulation::Begin(const PageCommands& device, const Quantity& quantity,
                                         const EnteredValue& entered) {
    // State 01 starts the simulation; EndOf repeats the same data with 00.
    return device.Write(command_190, DataOf(quantity, entered, "01"));
}

// Sends nothing itself but returns what has to be sent to end the simulation. The command goes out
// by its HART number 190 here, whereas Begin uses the id command_190.
RunningInDevice::End VariableSimulation::EndOf(const PageCommands&, const Quantity& quantity,
                                               const EnteredValue& entered) {
    return {190, DataOf(quantity, entered, "00")};
}

// state: "01" simulates, "00" measures.
std::string VariableSimulation::DataOf(const Quantity& quantity, const EnteredValue& entered,
                                       const char* state) {
    // One of the first two operands must be a std::string, since two C strings can't be added. The
    // result has the 8 bytes of command 190: variable, state, unit, four for the value and a fixed
    // 80. Simulating pressure in mbar thus begins with 010108.
    return VariableOf(quantity.unit) + std::string(state) + UnitByte(entered.unit) +
           HexOfFloat(entered.value) + "80";
}

void CurrentTrim::OnTrimEnded() {
    // Has to be empty before the query, because its address is handed out to receive the pointer.
    CComPtr<IOnlineParameterizeControl> control;
    // Without a page site there is nobody to ask. The result of the query needs no check, as a
    // failure leaves control null. The id asked for is that of IOnlineParameterize, which derives
    // from the type of control and adds nothing to it.
    if (m_pPageSite)
        m_pPageSite->QueryInterface(Model().profile.controlInterface, reinterpret_cast<void**>(&control));
    if (control) control->SetTreeRoot();
}

}  // namespace dn7
