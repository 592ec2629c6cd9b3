// The Dq7 of the generation before: other commands for its range and its units, and fewer values.

#include <algorithm>

#include "frame/transmitters/Actions.h"
#include "frame/transmitters/tables/Tables.h"

namespace transmitters {
namespace {

// Goes to both the cells and the commands of the characteristic, so that the two agree on the
// number of points.
constexpr BYTE kPoints = 64;

// What only its successors know
constexpr BYTE kLaterCommands[] = {131, 144, 151, 153, 154, 158, 175, 176};

// clang-format off
std::vector<Cell> Cells() {
    // Only what is particular to this device: the cells of pressure and temperature, with their
    // limits and ranges, come in through Dq7Cells. That call also brings atcTemperature and
    // staticPressure, which the selectors in Dq7 leave out.
    return {
        {"device.type", U16, "32748", true},
        {"device.id", U24, "520047", true},
        {"device.software", U8, "1", true},
        {"device.variables", U8, "2"},
        {"device.tag", Packed(6), "PT-0047"},
        {"device.descriptor", Packed(12), "FEED WATER"},
        {"device.message", Packed(24), "CALIBRATED 2014-11"},
        {"device.longTag", Ascii(32), "Boiler house 2 feed water"},
        {"device.text", Packed(12), "KEMRA TERVIN DQ7"},
        {"device.serialNumber", Packed(6), "10520047", true},
        {"device.sensorSerial", U24, "470052", true},
        {"display.mainValue", U8, "1"},  // pressure
    };
}

std::vector<Command> Commands(const std::vector<Selector>& all) {
    using enum Service;
    // The empty code means that these requests spend no byte on choosing the quantity: command 35
    // has its unit at byte 0 and its two values at 1 and 5, 9 bytes in all.
    const std::vector<Selector> pressure = {{{}, "pressure"}};
    return {
        {8, Read, 4, {{0, "pressure.class"}, {1, "temperature.class"}, {2, Fixed, 250}, {3, Fixed, 250}}},
        {14, Read, 16,
         {{0, "device.sensorSerial"}, {3, ".unit"}, {4, ".upperLimit"}, {8, ".lowerLimit"}, {12, ".minimumSpan"}},
         pressure},
        {35, Write, 9, {{1, ".upperRange"}, {5, ".lowerRange"}}, pressure, {.unit = 0}},
        {36, Write, 0, {}, pressure, {.act = TeachUpperRange}},
        {37, Write, 0, {}, pressure, {.act = TeachLowerRange}},
        {53, Write, 2, {{1, ".unit"}}, all},
        {60, Read, 10, {{1, Fixed, 39}, {2, "loop.current"}, {6, "loop.percent"}}, {{{0}, ""}}},
        {63, Read, 17,
         {{1, "loop.alarm"}, {2, "loop.transferFunction"}, {3, ".unit"}, {4, ".upperRange"}, {8, ".lowerRange"},
          {12, ".damping"}},
         all},
        {95, Read, 6},
        {145, Write, 10, {{0, Fixed, 0}, {2, "loop.upperLimit"}, {6, "loop.lowerLimit"}}},
        {162, Write, 1, {{0, "decimals.pressure"}}},
        {163, Read, 1, {{0, "decimals.pressure"}}},
    };
}
// clang-format on

}  // namespace

const DeviceTable& Dq7() {
    const std::vector<Selector> all = {{{0}, "pressure"}, {{1}, "temperature"}};
    // Filters the shared commands only; the device's own list, the characteristic's and
    // Dq7Commands go into the table whole. It works on its own copy and drops each command whose
    // number is in kLaterCommands.
    const auto known = [](std::vector<Command> commands) {
        std::erase_if(commands, [](const Command& command) {
            return std::ranges::find(kLaterCommands, command.number) != std::end(kLaterCommands);
        });
        return commands;
    };
    // Built on the first call and then kept, as the transmitters hold a reference to it. That call
    // must not come before main: kDq7DisplayUnits is a vector of another translation unit and may
    // not be filled yet.
    static const DeviceTable table = {
        .cells = Joined(Dq7Cells(Cells()), Characteristic(kPoints)),
        .commands = Joined(Commands(all), CharacteristicCommands(kPoints), Dq7Commands(all),
                           known(SharedCommands(
                               {.ranged = {all[0]},
                                .all = all,
                                .slots = Joined(all, std::vector<Selector>{{{2}, "absent"}, {{3}, "absent"}}),
                                .cpuModule = 1,
                                .displayUnits = kDq7DisplayUnits}))),
        .sensors = {{"pressure", 0.05, 120}, {"temperature", 0.8, 600}},
    };
    return table;
}

}  // namespace transmitters
