#pragma once

// The devices that the frame can play.

#include "frame/transmitters/DeviceTable.h"

namespace transmitters {

const DeviceTable& Dn7();  // pressure transmitter, 0 to 25 bar
const DeviceTable& Dv7();  // temperature transmitter, -50 to 400 °C

// What both are made of.
std::vector<Cell> SharedCells();

struct Variables {
    Selector output;              // the one at the loop; it has a range and trim points
    std::vector<Selector> all;    // by the codes of the device's own commands
    std::vector<Selector> slots;  // by the codes of command 9
};
std::vector<Command> SharedCommands(const Variables& variables);

template <class Row>
std::vector<Row> Joined(std::vector<Row> rows, const std::vector<Row>& more) {
    rows.insert(rows.end(), more.begin(), more.end());
    return rows;
}

}  // namespace transmitters
