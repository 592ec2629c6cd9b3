#include "frame/transmitters/Transmitter.h"

#include "frame/transmitters/ScriptedTransmitter.h"

namespace {

template <class Device>
std::unique_ptr<Transmitter> Make() {
    return std::make_unique<Device>();
}

// Every device that the frame can play.
constexpr struct {
    std::string_view name;
    std::unique_ptr<Transmitter> (*make)();
} kDevices[] = {
    {"Scripted", Make<ScriptedTransmitter>},
};

}  // namespace

std::unique_ptr<Transmitter> MakeTransmitter(std::string_view name) {
    for (const auto& device : kDevices) {
        if (device.name == name) return device.make();
    }
    return nullptr;
}

std::vector<std::string> TransmitterNames() {
    std::vector<std::string> names;
    for (const auto& device : kDevices) names.emplace_back(device.name);
    return names;
}
