/*
 * Describes one simulated device as data: a pressure transmitter that also reports its
 * temperature. Cells lists the memory with its factory values, Commands the commands particular to
 * this device, and Dn7 joins both with shared parts into one table. The cell names link the two
 * halves: a command field names the cell it stands for, so a cell has to be renamed in both
 * places. The table is built on the first call and handed out by reference afterwards.
 */
#include "frame/transmitters/Actions.h"
#include "frame/transmitters/tables/Tables.h"

namespace transmitters {
namespace {

// clang-format off
std::vector<Cell> Cells() {
    // Factory values are text, to be read by the format beside them. HART packs four characters
    // into three bytes, so Packed(6) holds 8 characters, Packed(12) 16 and Packed(24) 32;
    // device.message uses all 32. The pressure range 0..16 lies within the limits 0..25 and is
    // wider than the minimum span of 0.25.
    return {
        {"device.type", U16, "32746", true},
        {"device.id", U24, "471108", true},
        {"device.tag", Packed(6), "PT-4711"},
        {"device.descriptor", Packed(12), "FEED WATER PUMP"},
        {"device.message", Packed(24), "CALIBRATED 2021-03 SEE SHEET 112"},
        {"device.longTag", Ascii(32), "Boiler house 2 feed water pump"},
        {"device.text", Packed(12), "KEMRA TERVIN DN7"},
        {"device.orderNumber", Packed(12), "DN7-G25-A1-H2", true},
        {"device.serialNumber", Packed(6), "10471108", true},
        {"device.sensorType", U8, "1", true},  // relative pressure
        {"device.nominalRange", Packed(12), "0.0..25.0 BAR", true},
        {"display.mainValue", U8, "1"},  // pressure

        {"pressure.class", U8, "65"},
        {"pressure.unit", Unit, "7"},
        {"pressure.displayUnit", Unit, "7"},
        {"pressure.measured", Quantity, "12.4", true},
        {"pressure.value", Quantity, "12.4"},
        {"pressure.status", U8, "192"},
        {"pressure.simulated", U8, "0"},
        {"pressure.min", Quantity, "0.013"},
        {"pressure.max", Quantity, "21.87"},
        {"pressure.upperLimit", Quantity, "25", true},
        {"pressure.lowerLimit", Quantity, "0", true},
        {"pressure.minimumSpan", Difference, "0.25", true},
        {"pressure.damping", Real, "0.5"},
        {"pressure.upperRange", Quantity, "16"},
        {"pressure.lowerRange", Quantity, "0"},
        {"pressure.upperTrim", Quantity, "25"},
        {"pressure.lowerTrim", Quantity, "0"},
        {"pressure.correction", U8, "0"},
        {"pressure.offset", Quantity, "0"},

        {"temperature.class", U8, "64"},
        {"temperature.unit", Unit, "32"},
        {"temperature.displayUnit", Unit, "32"},
        {"temperature.measured", Quantity, "24.6", true},
        {"temperature.value", Quantity, "24.6"},
        {"temperature.status", U8, "192"},
        {"temperature.simulated", U8, "0"},
        {"temperature.min", Quantity, "-8.2"},
        {"temperature.max", Quantity, "61.4"},
        {"temperature.upperLimit", Quantity, "85", true},
        {"temperature.lowerLimit", Quantity, "-40", true},
        {"temperature.minimumSpan", Difference, "1", true},
        {"temperature.damping", Real, "0"},
    };
}

// The number after the service counts the data bytes, and the fields have to stay within it:
// command 3 has 4 bytes of current, 1 of unit, 4 of pressure, 1 of unit and 4 of temperature, 14
// in all.
std::vector<Command> Commands() {
    using enum Service;
    const std::vector<Selector> pressure = {{{1}, "pressure"}};
    return {
        {3, Read, 14,
         {{0, "loop.current"}, {4, "pressure.unit"}, {5, "pressure.value"}, {9, "temperature.unit"},
          {10, "temperature.value"}}},
        {50, Read, 4, {{0, Fixed, 1}, {1, Fixed, 4}, {2, Fixed, 250}, {3, Fixed, 250}}},
        {129, Read, 7, {{1, ".correction"}, {3, ".offset"}}, pressure},
        {128, Write, 2, {}, pressure, {.act = CorrectPosition}},
        {195, Write, 5, {{1, ".damping"}}, pressure},
    };
}
// clang-format on

}  // namespace

const DeviceTable& Dn7() {
    const Selector output = {{1}, "pressure"};
    const std::vector<Selector> all = {output, {{4}, "temperature"}};
    // Pressure has code 1 in the commands but slot 0 in slots, temperature code 4 but slot 1. Only
    // pressure is in ranged, as Cells gives temperature no range. Characteristic and
    // CharacteristicCommands have to get the same number.
    static const DeviceTable table = {
        .cells = Joined(WithSharedCells(Cells()), Characteristic(32)),
        .commands = Joined(Commands(), CharacteristicCommands(32), OutputCommands(output, all),
                           SharedCommands({.ranged = {output},
                                           .all = all,
                                           .slots = {{{0}, "pressure"},
                                                     {{1}, "temperature"},
                                                     {{2}, "absent"},
                                                     {{3}, "absent"},
                                                     {{4}, "absent"},
                                                     {{5}, "absent"},
                                                     {{6}, "absent"}},
                                           .cpuModule = 4})),
        .sensors = {{"pressure", 0.4, 90}, {"temperature", 0.8, 600}},
    };
    return table;
}

}  // namespace transmitters
