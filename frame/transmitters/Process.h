#pragma once

// The plant behind a simulated device: values that move slowly, and the loop current that follows them.

#include <map>

#include "frame/transmitters/Memory.h"
#include "platform/threads/clock.h"

namespace transmitters {

constexpr BYTE kGoodValue = 0xC0;  // status of a measured value

// The value on the line through the points: cells `x` and `y` with the numbers 1 to "table.points" behind
// their names. The last segment goes on beyond its end.
double AtTable(const Memory& memory, const std::string& x, const std::string& y, double value);

class Process {
public:
    Process(const DeviceTable& table, Memory& memory);

    // Brings the cells of measured values, of the loop and of the additional status up to date.
    void Measure();

    // The sensor shows `value` now, in the present unit, and moves on from there.
    void Settle(const std::string& subject, double value);

    void SetMoving(bool moving);

    // Whether the device has a measured value of the number in "loop.quantity", with a range for the loop.
    bool HasQuantityAtLoop() const;

    // Measured values and the loop current are the sensor's again.
    void EndSimulations();

    BYTE DeviceStatus() const;

private:
    double Sensed(const Sensor& sensor) const;
    const std::string& SubjectAtLoop() const;
    void MeasureLoop();
    void ShowSimulation();

    const DeviceTable& m_table;
    Memory& m_memory;
    bool m_moving = true;
    std::map<std::string, PlatformClock::time_point> m_swingsSince;  // by subject
};

}  // namespace transmitters
