#pragma once

// How these transmitters are trimmed and simulate: the pages of the family, with other commands.

#include "family/pages/LoopTest.h"
#include "family/pages/SensorTrim.h"
#include "family/pages/Simulation.h"

namespace dn7 {

class VariableTrim : public SensorTrim {
    CommandOutcome Trim(const PageCommands& device, const Point& point,
                        const EnteredValue& setpoint) override;
    void ReadTrimPoints(const PageCommands& device, const Point& point) override;
    bool AcknowledgesFailure(const Point& point) const override { return point.number == 1; }
};

class VariableSimulation : public Simulation {
    CommandOutcome Begin(const PageCommands& device, const Quantity& quantity,
                         const EnteredValue& entered) override;
    RunningInDevice::End EndOf(const PageCommands& device, const Quantity& quantity,
                               const EnteredValue& entered) override;
    bool AcknowledgesEnd() const override { return false; }
    static std::string DataOf(const Quantity& quantity, const EnteredValue& entered, const char* state);
};

// The trim of the current output ends on the first page.
class CurrentTrim : public LoopTest {
    void OnTrimEnded() override;
};

}  // namespace dn7
