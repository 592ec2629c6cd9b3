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
constexpr BYTE kRoot = 1, kTable = 4, kInverse = 240;

// In the additional status: "simulation or substitute value" and "function control"
constexpr size_t kSimulationByte = 8, kControlByte = 6;
constexpr BYTE kSimulationBit = 0x01, kControlBit = 0x20;

}  // namespace

double AtTable(const Memory& memory, const std::string& x, const std::string& y, double value) {
    const auto at = [&](const std::string& axis, int number) {
        return memory.Number(axis + std::to_string(number));
    };
    const int points = static_cast<int>(memory.Number("table.points"));
    for (int i = 2; i <= points && memory.Has(x + std::to_string(i)); ++i) {
        const double from = at(x, i - 1), to = at(x, i);
        if (value > to && i < points && memory.Has(x + std::to_string(i + 1))) continue;
        return to == from ? at(y, i)
                          : at(y, i - 1) + (value - from) / (to - from) * (at(y, i) - at(y, i - 1));
    }
    return std::numeric_limits<double>::quiet_NaN();
}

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
    if (sensor.derived) return FromBase(m_memory.UnitOf(sensor.subject), sensor.derived(m_memory));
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

bool Process::HasQuantityAtLoop() const {
    return m_memory.Number("loop.quantity") < static_cast<double>(m_table.sensors.size()) &&
           m_memory.Has(SubjectAtLoop() + ".upperRange");
}

const std::string& Process::SubjectAtLoop() const {
    return m_table.sensors.at(static_cast<size_t>(m_memory.Number("loop.quantity"))).subject;
}

void Process::MeasureLoop() {
    const std::string& subject = SubjectAtLoop();
    const double lower = m_memory.Number(subject + ".lowerRange");
    const double span = m_memory.Number(subject + ".upperRange") - lower;
    const double percent = span ? 100 * (m_memory.Number(subject + ".value") - lower) / span : 0;
    m_memory.SetNumber("loop.percent", percent);

    const auto function = static_cast<BYTE>(m_memory.Number("loop.transferFunction"));
    const double driving = function == kInverse ? 100 - percent
                           : function == kRoot  ? 10 * std::sqrt(std::max(percent, 0.0))
                                                : percent;
    double current = 4 + 0.16 * driving;
    if (function == kTable && m_memory.Has("percent.point1") && m_memory.Number("table.points") > 1)
        current = AtTable(m_memory, "percent.point", "current.point", percent);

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
    const std::string& subject = SubjectAtLoop();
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
