/*
 * Describes a temperature transmitter as data, with one quantity and one output. Its memory cells
 * and its two own commands are joined with the shared ones into a table that the first call builds
 * and later calls return. Since temperature is the only quantity, one selector with code 10 serves
 * as the output, as the ranged quantity and as the whole list of quantities.
 */
#include "frame/transmitters/tables/Tables.h"

namespace transmitters {
namespace {

// clang-format off
std::vector<Cell> Cells() {
    // Range and trim stay within the limits: 0..150 and 0..400 inside -50..400, and the 150
    // degrees of the range exceed the minimum span of 10.
    return {
        {"device.type", U16, "32745", true},
        {"device.id", U24, "380226", true},
        {"device.tag", Packed(6), "TT-0815"},
        {"device.descriptor", Packed(12), "FLUE GAS STACK 1"},
        {"device.message", Packed(24), "PROBE CHANGED 2020-08"},
        {"device.longTag", Ascii(32), "Boiler house 1 flue gas"},
        {"device.text", Packed(12), "KEMRA DV7"},
        {"device.orderNumber", Packed(12), "DV7-P100-B3-H2", true},
        {"device.serialNumber", Packed(6), "10380226", true},
        {"device.sensorType", U8, "10", true},  // PT100
        {"device.nominalRange", Packed(12), "-50..400 DEGC", true},
        {"display.mainValue", U8, "16"},  // temperature

        {"temperature.class", U8, "64"},
        {"temperature.unit", Unit, "32"},
        {"temperature.displayUnit", Unit, "32"},
        {"temperature.measured", Quantity, "82.5", true},
        {"temperature.value", Quantity, "82.5"},
        {"temperature.status", U8, "192"},
        {"temperature.simulated", U8, "0"},
        {"temperature.min", Quantity, "11.3"},
        {"temperature.max", Quantity, "131.8"},
        {"temperature.upperLimit", Quantity, "400", true},
        {"temperature.lowerLimit", Quantity, "-50", true},
        {"temperature.minimumSpan", Difference, "10", true},
        {"temperature.damping", Real, "2"},
        {"temperature.upperRange", Quantity, "150"},
        {"temperature.lowerRange", Quantity, "0"},
        {"temperature.upperTrim", Quantity, "400"},
        {"temperature.lowerTrim", Quantity, "0"},
    };
}

std::vector<Command> Commands() {
    using enum Service;
    // Command 3 has 9 bytes: 4 of current, 1 of unit and 4 of temperature. The 10 in command 50 is
    // the code of the temperature selector in Dv7 and has to change with it.
    return {
        {3, Read, 9, {{0, "loop.current"}, {4, "temperature.unit"}, {5, "temperature.value"}}},
        {50, Read, 4, {{0, Fixed, 10}, {1, Fixed, 250}, {2, Fixed, 250}, {3, Fixed, 250}}},
    };
}
// clang-format on

}  // namespace

const DeviceTable& Dv7() {
    const Selector output = {{10}, "temperature"};
    // Static, as the transmitters keep a reference to the table and not a copy. Temperature fills
    // slot 0 although its code is 10; slots 1 to 6 are absent.
    static const DeviceTable table = {
        .cells = WithSharedCells(Cells()),
        .commands = Joined(Commands(), OutputCommands(output, {output}),
                           SharedCommands({.ranged = {output},
                                           .all = {output},
                                           .slots = {{{0}, "temperature"},
                                                     {{1}, "absent"},
                                                     {{2}, "absent"},
                                                     {{3}, "absent"},
                                                     {{4}, "absent"},
                                                     {{5}, "absent"},
                                                     {{6}, "absent"}},
                                           .cpuModule = 4})),
        .sensors = {{"temperature", 1.5, 240}},
    };
    return table;
}

}  // namespace transmitters
