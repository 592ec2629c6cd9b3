/*
 * Makes simulated devices by name. A constant table pairs each name with a function that builds
 * the device; looking a name up and listing the names both walk that table, so a new row serves
 * both. The table-driven devices share one template, which checks a device's table before it
 * builds on it.
 */
#include "frame/transmitters/Transmitter.h"

#include <stdexcept>

#include "frame/transmitters/ScriptedTransmitter.h"
#include "frame/transmitters/TableTransmitter.h"
#include "frame/transmitters/tables/Tables.h"

namespace {

using transmitters::DeviceTable;

std::unique_ptr<Transmitter> Scripted() {
    return std::make_unique<ScriptedTransmitter>();
}

template <const DeviceTable& (*table)()>
std::unique_ptr<Transmitter> Played() {
    // Checked at each making: the first fault found ends it with an exception, so no transmitter
    // is built on such a table.
    if (const auto faults = FaultsOf(table()); !faults.empty())
        throw std::invalid_argument("this device cannot be played, its table has a fault: " + faults.front());
    return std::make_unique<transmitters::TableTransmitter>(table());
}

// Every device that the frame can play.
constexpr struct {
    std::string_view name;
    std::unique_ptr<Transmitter> (*make)();
} kDevices[] = {
    {"Dn7", Played<transmitters::Dn7>},
    {"Dv7", Played<transmitters::Dv7>},
    {"Dq7", Played<transmitters::Dq7>},
    {"Dq7-Level", Played<transmitters::Dq7Level>},
    {"Dq7-Pressure", Played<transmitters::Dq7Pressure>},
    {"Scripted", Scripted},
};

}  // namespace

std::unique_ptr<Transmitter> MakeTransmitter(std::string_view name) {
    for (const auto& device : kDevices) {
        if (EqualIgnoringCase(device.name, name)) return device.make();
    }
    return nullptr;
}

std::vector<std::string> TransmitterNames() {
    std::vector<std::string> names;
    for (const auto& device : kDevices) names.emplace_back(device.name);
    return names;
}
