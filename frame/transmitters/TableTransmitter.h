#pragma once

// A simulated field device: it remembers what it is told and answers by its table.

#include "frame/transmitters/Actions.h"
#include "frame/transmitters/Faults.h"
#include "frame/transmitters/Transmitter.h"

namespace transmitters {

class TableTransmitter : public Transmitter {
public:
    explicit TableTransmitter(const DeviceTable& table) : m_table(table) {}

    HartAnswer Execute(BYTE command, std::span<const BYTE> request) override;
    BYTE PollingAddress() const override {
        return static_cast<BYTE>(m_memory.Number("device.pollingAddress"));
    }
    std::string Configure(std::span<const std::string> words) override;

private:
    HartAnswer Serve(BYTE command, std::span<const BYTE> request);
    HartAnswer Read(const Command& command, std::span<const BYTE> request) const;
    // The response code.
    BYTE Write(const Command& command, const Selector& selector, std::span<const BYTE> request);

    const DeviceTable& m_table;
    Memory m_memory{m_table.cells};
    Process m_process{m_table, m_memory};
    Faults m_faults;
    std::optional<PlatformClock::time_point> m_awakeAt;  // until then it restarts and hears nothing
};

}  // namespace transmitters
