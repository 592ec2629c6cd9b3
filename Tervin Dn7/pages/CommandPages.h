#pragma once

// How these transmitters are trimmed and simulate: the pages of the family, with other commands.

#include "family/pages/CurrentSimulation.h"
#include "family/pages/LoopTest.h"
#include "family/pages/SensorTrim.h"
#include "family/pages/Simulation.h"

namespace dn7 {

class VariableTrim : public SensorTrim {
    CommandOutcome Trim(const PageCommands& device, const Point& point,
                        const EnteredValue& setpoint) override;
    void ReadTrimPoints(const PageCommands& device, const Point& point) override;
};

class VariableSimulation : public Simulation {
    CommandOutcome Simulate(const PageCommands& device, const Quantity& quantity, const EnteredValue& entered,
                            bool on) override;
};

// The output follows the measured value again when it is fixed at "no number".
CommandOutcome FixCurrentAtNothing(const PageCommands& device);

class FixedCurrentSimulation : public CurrentSimulation {
    CommandOutcome ReleaseCurrent(const PageCommands& device) override { return FixCurrentAtNothing(device); }
};

class FixedCurrentLoopTest : public LoopTest {
    bool ReleaseCurrent(const PageCommands& device) override {
        return static_cast<bool>(FixCurrentAtNothing(device));
    }
};

}  // namespace dn7
