#include "frame/transmitters/Process.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "frame/transmitters/Units.h"

namespace transmitters {
namespace {

// Bits of the device status
constexpr BYTE kOutOfLimits = 0x01, kLoopSaturated = 0x04, kLoopFixed = 0x08, kMoreStatus = 0x10;

// Transfer functions
constexpr BYTE kTable = 4, kInverse = 240;

// In the additional status: "simulation or substitute value" and "function control"
constexpr size_t kSimulationByte = 8, kControlByte = 6;
constexpr BYTE kSimulationBit = 0x01, kControlBit = 0x20;

// The current of the characteristic; its last segment goes on beyond its end.
double AtTable(const Memory& memory, double percent) {
    const auto name = [](int number, const char* value) { return "point" + std::to_string(number) + value; };
    const auto exists = [&](int number) { return memory.Has(name(number, ".percent")); };
    const double points = memory.Number("table.points");
    for (int i = 2; exists(i); ++i) {
        const double from = memory.Number(name(i - 1, ".percent")), to = memory.Number(name(i, ".percent"));
        if (percent > to && i < points && exists(i + 1)) continue;
        const double start = memory.Number(name(i - 1, ".current"));
        const double end = memory.Number(name(i, ".current"));
        return to == from ? end : start + (percent - from) / (to - from) * (end - start);
    }
    return 4;
}

}  // namespace

Process::Process(const DeviceTable& table, Memory& memory) : m_table(table), m_memory(memory) {
    SetMoving(true);
}

void Process::SetMoving(bool moving) {
    m_moving = moving;
    for (const Sensor& sensor : m_table.sensors) m_swingsSince[sensor.subject] = PlatformClock::now();
}

void Process::Settle(const std::string& subject, double value) {
    m_memory.SetNumber(subject + ".measured", value);
    m_swingsSince[subject] = PlatformClock::now();
}

void Process::EndSimulations() {
    for (const Sensor& sensor : m_table.sensors) {
        m_memory.SetNumber(sensor.subject + ".simulated", 0);
        m_memory.SetNumber(sensor.subject + ".status", kGoodValue);
    }
    m_memory.SetNumber("loop.fixed", std::numeric_limits<double>::quiet_NaN());
}

double Process::Sensed(const Sensor& sensor) const {
    const std::string measured = sensor.subject + ".measured";
    const double value = m_memory.Number(measured);
    if (!m_moving) return value;
    const std::chrono::duration<double> time = PlatformClock::now() - m_swingsSince.at(sensor.subject);
    const double swing = sensor.swing * std::sin(2 * std::numbers::pi * time.count() / sensor.seconds);
    const BYTE unit = m_memory.UnitOf(measured);
    return FromBase(unit, ToBase(unit, value) + swing);
}

void Process::Measure() {
    for (const Sensor& sensor : m_table.sensors) {
        const std::string& subject = sensor.subject;
        if (!m_memory.Number(subject + ".simulated")) {
            double value = Sensed(sensor);
            if (m_memory.Has(subject + ".correction") && m_memory.Number(subject + ".correction"))
                value -= m_memory.Number(subject + ".offset");
            m_memory.SetNumber(subject + ".value", value);
        }
        const double value = m_memory.Number(subject + ".value");
        if (value < m_memory.Number(subject + ".min")) m_memory.SetNumber(subject + ".min", value);
        if (value > m_memory.Number(subject + ".max")) m_memory.SetNumber(subject + ".max", value);
    }
    MeasureLoop();
    ShowSimulation();
}

void Process::MeasureLoop() {
    const std::string& subject = m_table.sensors.front().subject;
    const double lower = m_memory.Number(subject + ".lowerRange");
    const double span = m_memory.Number(subject + ".upperRange") - lower;
    const double percent = span ? 100 * (m_memory.Number(subject + ".value") - lower) / span : 0;
    m_memory.SetNumber("loop.percent", percent);

    const auto function = static_cast<BYTE>(m_memory.Number("loop.transferFunction"));
    double current = 4 + 0.16 * (function == kInverse ? 100 - percent : percent);
    if (function == kTable && m_memory.Has("point1.percent")) current = AtTable(m_memory, percent);

    const double limited =
        std::min(std::max(current, m_memory.Number("loop.lowerLimit")), m_memory.Number("loop.upperLimit"));
    m_memory.SetNumber("loop.saturated", limited != current);
    const double fixed = m_memory.Number("loop.fixed");
    const bool follows = m_memory.Number("loop.mode") != 0;
    m_memory.SetNumber("loop.current", !std::isnan(fixed) ? fixed : follows ? limited : 4);
}

void Process::ShowSimulation() {
    const bool simulates =
        std::any_of(m_table.sensors.begin(), m_table.sensors.end(),
                    [this](const auto& each) { return m_memory.Number(each.subject + ".simulated") != 0; });
    const bool fixes = !std::isnan(m_memory.Number("loop.fixed"));
    std::vector<BYTE> status = m_memory.Read("status.additional");
    const auto show = [&](size_t byte, BYTE bit, bool on) {
        status[byte] = static_cast<BYTE>(on ? status[byte] | bit : status[byte] & ~bit);
    };
    show(kSimulationByte, kSimulationBit, simulates);
    show(kControlByte, kControlBit, simulates || fixes);
    m_memory.Write("status.additional", status);
}

BYTE Process::DeviceStatus() const {
    auto status = static_cast<BYTE>(m_memory.Number("status.device"));
    const std::string& subject = m_table.sensors.front().subject;
    const double value = m_memory.Number(subject + ".value");
    if (value < m_memory.Number(subject + ".lowerLimit") || value > m_memory.Number(subject + ".upperLimit"))
        status |= kOutOfLimits;
    const bool fixed = !std::isnan(m_memory.Number("loop.fixed")) || m_memory.Number("loop.mode") == 0;
    if (fixed)
        status |= kLoopFixed;
    else if (m_memory.Number("loop.saturated"))
        status |= kLoopSaturated;
    if (m_memory.Read("status.additional") != m_memory.Read("status.acknowledged")) status |= kMoreStatus;
    return status;
}

}  // namespace transmitters
