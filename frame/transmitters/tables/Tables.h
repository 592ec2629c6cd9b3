#pragma once

// The devices that the frame can play.

#include "frame/transmitters/DeviceTable.h"

namespace transmitters {

const DeviceTable& Dn7();          // pressure transmitter, 0 to 25 bar
const DeviceTable& Dv7();          // temperature transmitter, -50 to 400 °C
const DeviceTable& Dq7Level();     // level transmitter on a tank of 6 m
const DeviceTable& Dq7Pressure();  // the same device as a pressure transmitter, -1 to 1 bar
const DeviceTable& Dq7();          // its predecessor, -1 to 1 bar

// What all are made of. A device's own cells take the place of shared ones.
std::vector<Cell> WithSharedCells(std::vector<Cell> own);

struct Variables {
    std::vector<Selector> ranged;     // those that can drive the loop; the first does so at the factory
    std::vector<Selector> all;        // by the codes of the device's own commands
    std::vector<Selector> slots;      // by the codes of command 9
    BYTE cpuModule;                   // its number in command 171
    std::vector<Field> displayUnits;  // where the display's settings have units
};
std::vector<Command> SharedCommands(const Variables& variables);
std::vector<Field> RangeFields();  // what commands 63 and 175 tell of the output

// Values measured, simulated and trimmed by commands that the Dn7 and the Dv7 have for it.
std::vector<Command> OutputCommands(const Selector& output, const std::vector<Selector>& all);

// A characteristic from percent of the range to the loop current: a straight line, whose end the points
// beyond the second repeat.
std::vector<Cell> Characteristic(BYTE points);
std::vector<Command> CharacteristicCommands(BYTE points);
std::vector<Selector> PointSelectors(BYTE points);

// The electronics of all Dq7
std::vector<Cell> Dq7Cells(const std::vector<Cell>& own);
std::vector<Command> Dq7Commands(const std::vector<Selector>& all);
extern const std::vector<Field> kDq7DisplayUnits;

template <class Row, class... More>
std::vector<Row> Joined(std::vector<Row> rows, const More&... more) {
    (rows.insert(rows.end(), more.begin(), more.end()), ...);
    return rows;
}

}  // namespace transmitters
