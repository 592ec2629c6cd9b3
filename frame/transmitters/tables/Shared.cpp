// What the transmitters have in common.

#include <algorithm>

#include "frame/transmitters/Actions.h"
#include "frame/transmitters/tables/Tables.h"

namespace transmitters {

// clang-format off
static std::vector<Cell> SharedCells() {
    // A cell has a name, a type that fixes its width in a command's data, and its value as text.
    // Commands find cells by name, in full or in two parts: the subject "sensorModule" and the
    // field ".serial" give "sensorModule.serial". Renaming a cell therefore means changing the
    // fields and subjects that spell it. Widths must fit the field offsets: in command 171 an
    // Ascii(8) from byte 2 ends before 10, a Packed(9) from there before 19, and a Date takes
    // bytes 19 to 21. SharedCommands also uses names that are absent here, such as device.type,
    // device.id and device.tag, so a device has to add those cells.
    return {
        // Identity
        {"device.requestPreambles", U8, "5"},
        {"device.universalRevision", U8, "7"},
        {"device.revision", U8, "1", true},
        {"device.software", U8, "3", true},
        {"device.hardware", U8, "8", true},  // revision 1; the lowest three bits are the signalling
        {"device.flags", U8, "0"},
        {"device.responsePreambles", U8, "5"},
        {"device.variables", U8, "4"},
        {"device.manufacturer", U16, "127", true},
        {"device.label", U16, "127", true},
        {"device.profile", U8, "1"},
        {"device.mode", U8, "0"},
        {"device.atcCompensation", U8, "0"},
        {"device.pollingAddress", U8, "0"},
        {"device.squawk", U8, "0"},
        {"device.operatingHours", U32, "8123", true},
        {"device.rate", U8, "1"},
        {"device.assemblyNumber", U24, "115208"},
        {"device.date", Date, "2021-03-15"},
        {"timer.state", U8, "1"},
        {"timer.interval", U16, "365"},
        {"timer.remaining", U16, "365"},

        // Status. "additional" is what command 48 tells; "acknowledged" what a master has seen of it.
        {"status.device", U8, "0", true},
        {"status.changes", U16, "17", true},
        {"status.additional", Bytes(14), "0000000000000000000000000000"},
        {"status.acknowledged", Bytes(14), "0000000000000000000000000000"},
        {"errors.unit", U8, "52"},  // hours
        {"errors.time", U32, "412", true},
        {"errors.status", Bytes(14), "0000000000000200100000000000", true},

        // Loop
        {"loop.mode", U8, "1"},
        {"loop.alarm", U8, "1"},
        {"loop.transferFunction", U8, "0"},
        {"loop.upperLimit", Real, "20.5"},
        {"loop.lowerLimit", Real, "3.8"},
        {"loop.multidrop", Real, "4"},
        {"loop.at4", Real, "4"},
        {"loop.at20", Real, "20"},
        {"loop.current", Real, "4"},
        {"loop.percent", Real, "0"},
        {"loop.saturated", U8, "0"},
        {"loop.fixed", Real, "nan"},  // a number: the current stays at it
        {"loop.quantity", U8, "0"},  // which of the device's sensors it follows
        {"table.points", U8, "2"},
        {"table.size", U8, "32", true},

        // Local display
        {"display.layout", U8, "2"},
        {"display.line1", U8, "2"},
        {"display.line2", U8, "3"},
        {"display.line3", U8, "6"},
        {"display.line4", U8, "0"},
        {"display.decimals", U8, "255"},
        {"display.language", U8, "1"},
        {"display.lighting", U8, "1"},
        {"display.configuration", U8, "1"},
        {"decimals.pressure", U8, "3"},
        {"decimals.temperature", U8, "1"},
        {"decimals.height", U8, "2"},
        {"decimals.volume", U8, "3"},
        {"decimals.weight", U8, "1"},
        {"decimals.density", U8, "2"},  // a Dv7 has those of its temperature there

        // Modules
        {"sensorModule.present", U8, "1", true},
        {"sensorModule.serial", Ascii(8), "13e04711", true},
        {"sensorModule.software", Packed(9), "2.1.0", true},
        {"sensorModule.softwareDate", Date, "2020-11-02", true},
        {"sensorModule.hardware", Packed(9), "1.4", true},
        {"sensorModule.hardwareDate", Date, "2019-06-24", true},
        {"displayModule.present", U8, "1", true},
        {"displayModule.serial", Ascii(8), "13d00382", true},
        {"displayModule.software", Packed(9), "1.3.2", true},
        {"displayModule.softwareDate", Date, "2018-09-17", true},
        {"displayModule.hardware", Packed(9), "1.1", true},
        {"displayModule.hardwareDate", Date, "2017-02-08", true},
        {"cpuModule.present", U8, "1", true},
        {"cpuModule.serial", Ascii(8), "13k11520", true},
        {"cpuModule.software", Packed(9), "3.0.7", true},
        {"cpuModule.softwareDate", Date, "2021-01-19", true},
        {"cpuModule.hardware", Packed(9), "2.0", true},
        {"cpuModule.hardwareDate", Date, "2020-04-30", true},

        // Stands for a variable that the device does not measure
        {"absent.class", U8, "0"},
        {"absent.unit", U8, "250"},
        {"absent.value", Real, "nan"},
        {"absent.status", U8, "48"},
    };
}

// Takes the device's cells by value, so that a caller can move them in. Names are compared in full
// and with case; a name that stands twice in `own` stays there twice.
std::vector<Cell> WithSharedCells(std::vector<Cell> own) {
    std::vector<Cell> shared = SharedCells();
    // Drops the whole shared cell, not just its value, so an own cell must also state type and
    // flag as it needs them. If `own` has "loop.at4", the shared one goes and "loop.at20" stays.
    std::erase_if(shared, [&](const Cell& cell) {
        return std::any_of(own.begin(), own.end(), [&](const Cell& mine) { return mine.name == cell.name; });
    });
    // Own cells come first, then the shared ones that are left. `own` is moved from here, so the
    // comparison above has to be finished by now.
    return Joined(std::move(own), shared);
}

std::vector<Field> RangeFields() {
    // Three single bytes at 1 to 3, then three Real values of four bytes at 4, 8 and 12, which end
    // before byte 16. Names with a leading dot need a selector whose subject goes before them.
    // Command 15 has the same order one byte lower, from 0, and does not use this list, so a
    // change here does not reach it.
    return {{1, "loop.alarm"},  {2, "loop.transferFunction"}, {3, ".unit"}, {4, ".upperRange"},
            {8, ".lowerRange"}, {12, ".damping"}};
}

// The dotted fields get their subjects from `variables`: `always` and `channel0` bind them to the
// first ranged variable, while `ranged`, `all` and `slots` bring one selector for each code that
// the device knows. A subject needs cells for all dotted fields of the commands it is used with.
std::vector<Command> SharedCommands(const Variables& variables) {
    using enum Service;
    // Throws std::out_of_range when `ranged` is empty, so a device must name at least one variable
    // that can drive the loop.
    const std::string& subject = variables.ranged.at(0).subject;
    // No code bytes: the request selects nothing, and the subject only completes the dotted names.
    const std::vector<Selector> always = {{{}, subject}};
    // The same variable, but for commands whose request carries the code 0.
    const std::vector<Selector> channel0 = {{{0}, subject}};
    // One list for both reading (156) and writing (155), so the two layouts cannot drift apart.
    // The shared part leaves bytes 6 and 7 free and ends with byte 11, the last of 12; the
    // device's unit fields are appended and must not overlap the others. "display.mainValue" has
    // no shared cell, so the device adds it.
    const std::vector<Field> display = Joined(
        std::vector<Field>{{0, "display.layout"}, {1, "display.mainValue"}, {2, "display.line1"},
                           {3, "display.line2"}, {4, "display.line3"}, {5, "display.line4"},
                           {8, "display.decimals"}, {9, "display.language"}, {10, "display.lighting"},
                           {11, "display.configuration"}},
        variables.displayUnits);

    // An entry has number, service, data length and fields by offset, then selectors and options
    // where needed. In command 13 the tag fills bytes 0 to 5, the descriptor 6 to 17 and the date
    // 18 to 20, which makes 21. Entries that share number and service differ in their codes: 173
    // in one byte, 146 in the second of two. Command 169 has interval and remaining time both at
    // byte 2, so one value sets both and the time left starts at the full interval. Command 9
    // repeats its block every 8 bytes: a second slot has its class at 10.
    return {
        // Identity
        {0, Read, 22,
         {{0, Fixed, 0xFE}, {1, "device.type"}, {3, "device.requestPreambles"}, {4, "device.universalRevision"},
          {5, "device.revision"}, {6, "device.software"}, {7, "device.hardware"}, {8, "device.flags"},
          {9, "device.id"}, {12, "device.responsePreambles"}, {13, "device.variables"}, {14, "status.changes"},
          {17, "device.manufacturer"}, {19, "device.label"}, {21, "device.profile"}}},
        {59, Write, 1, {{0, "device.responsePreambles"}}},
        {158, Read, 5, {{0, "device.mode"}, {1, "device.atcCompensation"}}},
        {171, Read, 34,
         {{1, ".present"}, {2, ".serial"}, {10, ".software"}, {19, ".softwareDate"}, {22, ".hardware"},
          {31, ".hardwareDate"}},
         {{{2}, "sensorModule"}, {{3}, "displayModule"}, {{variables.cpuModule}, "cpuModule"}}},
        {173, Read, 13, {{1, "device.orderNumber"}}, {{{0}, ""}}},
        {173, Read, 13, {{1, "device.serialNumber"}}, {{{1}, ""}}},
        {174, Read, 13, {{0, "device.sensorType"}, {1, "device.nominalRange"}}},

        // Address on the line
        {6, Write, 2, {{0, "device.pollingAddress"}, {1, "loop.mode"}}},
        {7, Read, 2, {{0, "device.pollingAddress"}, {1, "loop.mode"}}},

        // Texts
        {12, Read, 24, {{0, "device.message"}}},
        {17, Write, 24, {{0, "device.message"}}},
        {13, Read, 21, {{0, "device.tag"}, {6, "device.descriptor"}, {18, "device.date"}}},
        {18, Write, 21, {{0, "device.tag"}, {6, "device.descriptor"}, {18, "device.date"}}},
        {16, Read, 3, {{0, "device.assemblyNumber"}}},
        {19, Write, 3, {{0, "device.assemblyNumber"}}},
        {20, Read, 32, {{0, "device.longTag"}}},
        {22, Write, 32, {{0, "device.longTag"}}},
        {161, Read, 12, {{0, "device.text"}}},
        {160, Write, 12, {{0, "device.text"}}},

        // Measured values
        {1, Read, 5, {{0, ".unit"}, {1, ".value"}}, always},
        {2, Read, 8, {{0, "loop.current"}, {4, "loop.percent"}}},
        {9, Read, 1, {{2, ".class"}, {3, ".unit"}, {4, ".value"}, {8, ".status"}}, variables.slots,
         {.echo = 1, .repeat = 8}},
        {132, Read, 10, {{1, ".unit"}, {2, ".max"}, {6, ".min"}}, variables.all},
        {133, Operate, 1, {}, variables.all, {.act = ResetPointers}},

        // Units and limits of the measured values
        {131, Write, 2, {{1, ".unit"}}, variables.all},
        {151, Read, 27,
         {{4, ".unit"}, {5, ".upperLimit"}, {9, ".lowerLimit"}, {13, ".damping"}, {17, ".minimumSpan"}},
         variables.all},
        {154, Read, 10, {{1, ".displayUnit"}}, variables.all},
        {153, Write, 2, {{1, ".displayUnit"}}, variables.all},

        // Trim
        {80, Read, 10, {{1, ".unit"}, {2, ".lowerTrim"}, {6, ".upperTrim"}}, channel0},

        // Loop current
        {15, Read, 18,
         {{0, "loop.alarm"}, {1, "loop.transferFunction"}, {2, ".unit"}, {3, ".upperRange"}, {7, ".lowerRange"},
          {11, ".damping"}, {16, Fixed, 250}},
         always},
        {63, Read, 17, RangeFields(), always},
        {175, Read, 17, RangeFields(), variables.ranged},
        {176, Write, 10, {{2, ".upperRange"}, {6, ".lowerRange"}}, variables.ranged, {.unit = 1}},
        {47, Write, 1, {{0, "loop.transferFunction"}}},
        {143, Write, 2, {{0, Fixed, 0}, {1, "loop.alarm"}}},
        {70, Read, 18, {{1, ".unit"}, {10, "loop.upperLimit"}, {14, "loop.lowerLimit"}}, channel0},
        {144, Read, 18, {{10, "loop.upperLimit"}, {14, "loop.lowerLimit"}}, {{{0}, ""}}},
        {145, Write, 10, {{0, Fixed, 0}, {1, Fixed, 39}, {2, "loop.upperLimit"}, {6, "loop.lowerLimit"}}},
        {146, Read, 7, {{2, Fixed, 39}, {3, "loop.multidrop"}}, {{{0, 0}, ""}}},
        {146, Read, 7, {{2, Fixed, 39}, {3, "loop.at4"}}, {{{0, 1}, ""}}},
        {146, Read, 7, {{2, Fixed, 39}, {3, "loop.at20"}}, {{{0, 2}, ""}}},
        {146, Read, 7, {{2, ".unit"}, {3, ".lowerRange"}}, {{{0, 3}, subject}}},
        {146, Read, 7, {{2, ".unit"}, {3, ".upperRange"}}, {{{0, 4}, subject}}},
        {135, Read, 2, {{1, "table.points"}}},
        {40, Operate, 1, {}, {}, {.act = FixLoopCurrent}},
        {66, Operate, 6, {{0, Fixed, 0}, {1, Fixed, 39}}, {}, {.act = FixCurrent}},
        {67, Write, 6, {{0, Fixed, 0}, {1, Fixed, 39}}, {}, {.act = TrimCurrentAt4}},
        {68, Write, 6, {{0, Fixed, 0}, {1, Fixed, 39}}, {}, {.act = TrimCurrentAt20}},

        // Local display
        {156, Read, 12, display},
        {155, Write, 12, display},
        {163, Read, 6,
         {{0, "decimals.pressure"}, {1, "decimals.temperature"}, {2, "decimals.height"}, {3, "decimals.volume"},
          {4, "decimals.weight"}, {5, "decimals.density"}}},
        {162, Write, 6,
         {{0, "decimals.pressure"}, {1, "decimals.temperature"}, {2, "decimals.height"}, {3, "decimals.volume"},
          {4, "decimals.weight"}, {5, "decimals.density"}}},

        // Status and service
        {38, Operate, 2, {}, {}, {.act = ResetConfigurationFlag}},
        {42, Operate, 0, {}, {}, {.act = Restart}},
        {48, Operate, 14, {}, {}, {.act = AcknowledgeStatus}},
        {48, Read, 14, {{0, "status.additional"}}},
        {148, Read, 19, {{0, "errors.unit"}, {1, "errors.time"}, {5, "errors.status"}}},
        {149, Operate, 0, {}, {}, {.act = ClearErrorMemory}},
        {168, Read, 5, {{1, "device.operatingHours"}}},
        {170, Read, 6, {{0, "timer.state"}, {2, "timer.remaining"}, {4, "timer.interval"}}},
        {169, Write, 4, {{0, "timer.state"}, {2, "timer.interval"}, {2, "timer.remaining"}}},
        {181, Read, 1, {{0, "device.rate"}}},
        {180, Write, 1, {{0, "device.rate"}}},
        {183, Write, 1, {{0, Fixed, 0}}, {}, {.act = RestoreFactorySettings}},
    };
}

// `output` is reached in two ways: by its own code in commands 190, 191 and 193, and by code 0 in
// 65 and 79. Both lead to the same subject and thus to the same cells. `all` serves command 177
// only.
std::vector<Command> OutputCommands(const Selector& output, const std::vector<Selector>& all) {
    using enum Service;
    // Keeps the subject of `output` but replaces its code.
    const std::vector<Selector> channel0 = {{{0}, output.subject}};
    // Command 191 has the layout of the shared command 80, and 65 that of 176, so changes to one
    // usually concern the other. Command 177 has the fields of command 9 but no repeat: it tells
    // of one variable, and its fields end with byte 8 of 29.
    return {
        {65, Write, 10, {{2, ".upperRange"}, {6, ".lowerRange"}}, channel0, {.unit = 1}},
        {79, Operate, 8, {}, channel0, {.act = SimulateValue}},
        {152, Operate, 1, {{0, "device.squawk"}}},
        {167, Write, 2, {{0, Fixed, 0}, {1, "loop.transferFunction"}}},
        {177, Read, 29, {{2, ".class"}, {3, ".unit"}, {4, ".value"}, {8, ".status"}}, all, {.echo = 1}},
        {190, Operate, 8, {}, {output}, {.act = SimulateValue}},
        {191, Read, 10, {{1, ".unit"}, {2, ".lowerTrim"}, {6, ".upperTrim"}}, {output}},
        {193, Write, 7, {}, {output}, {.act = TrimSensor}},
    };
}

std::vector<Command> CharacteristicCommands(BYTE points) {
    using enum Service;
    // `points` must be the number given to Characteristic, or the selectors name points that have
    // no cells.
    const std::vector<Selector> each = PointSelectors(points);
    // Here the field holds the first part of the name and the subject the second: "percent." and
    // "point3" give "percent.point3". The two code bytes come first, then a fixed byte and a Real,
    // twice: 2 and 3 to 6, 7 and 8 to 11, which makes 12. Reading and writing share this layout,
    // so what was read can be written back unchanged.
    return {
        {136, Write, 2, {{0, Fixed, 0}, {1, "table.points"}}, {}, {.act = CheckPointCount}},
        {137, Read, 12, {{2, Fixed, 57}, {3, "percent."}, {7, Fixed, 39}, {8, "current."}}, each},
        {138, Write, 12, {{2, Fixed, 57}, {3, "percent."}, {7, Fixed, 39}, {8, "current."}}, each},
    };
}
// clang-format on

std::vector<Cell> Characteristic(BYTE points) {
    // The start of the line, 0 percent at a current of 4. It is there even when `points` is 0.
    std::vector<Cell> cells = {{"percent.point1", Real, "0"}, {"current.point1", Real, "4"}};
    // With three points, points 2 and 3 both become 100 percent at 20. Repeating the end keeps the
    // line straight however many of the points are in use, from two upwards.
    for (int i = 2; i <= points; ++i) {
        cells.push_back({"percent.point" + std::to_string(i), Real, "100"});
        cells.push_back({"current.point" + std::to_string(i), Real, "20"});
    }
    return cells;
}

std::vector<Selector> PointSelectors(BYTE points) {
    std::vector<Selector> selectors;
    // Codes count from 1, as the names do: point 3 has the code bytes 0 and 3 and the subject
    // "point3". For 0 points the list is empty.
    for (BYTE i = 1; i <= points; ++i) selectors.push_back({{0, i}, "point" + std::to_string(i)});
    return selectors;
}

}  // namespace transmitters
