// The Dq7 in its two kinds: the same electronics measure a level, or a pressure only.

#include "frame/transmitters/Actions.h"
#include "frame/transmitters/Units.h"
#include "frame/transmitters/tables/Tables.h"

namespace transmitters {
namespace {

// The number of points in the tank's table and in the characteristic. The factory value of
// table.size repeats it as text and has to change with it.
constexpr BYTE kPoints = 64;

// The liquid column above the sensor, in metres.
double HeightOfPressure(const Memory& memory) {
    const double density = ToBase(memory.UnitOf("density.value"), memory.Number("density.value"));
    const double pressure = ToBase(memory.UnitOf("pressure.value"), memory.Number("pressure.value"));
    const double offset = ToBase(memory.UnitOf("height.offset"), memory.Number("height.offset"));
    // From h = p / (density * g): 1 bar is 100000 Pa and 1 kg/l is 1000 kg/m³, which leaves the
    // factor 100. With the factory values, 0.35 bar at 1 kg/l gives 35 / 9.80665, about 3.569 m,
    // plus an offset of 0.
    return pressure * 100 / (density * 9.80665) + offset;
}

// What the tank holds up to there, in litres.
double VolumeOfHeight(const Memory& memory) {
    // Fewer than two points make no section to look a height up in, so the volume is given as 0.
    if (memory.Number("table.points") < 2) return 0;
    // The height goes in as stored, not converted to metres, and the result is in the unit of the
    // volume, hence the conversion after it. At the factory settings 3.569 m lies between points 2
    // and 3, that is between 9000 l and 36000 l.
    const double volume = AtTable(memory, "height.point", "volume.point", memory.Number("height.value"));
    return ToBase(memory.UnitOf("volume.value"), volume);
}

double WeightOfVolume(const Memory& memory) {
    // Litres times kilograms per litre are kilograms: 9000 l at 1 kg/l weigh 9000 kg.
    return ToBase(memory.UnitOf("volume.value"), memory.Number("volume.value")) *
           ToBase(memory.UnitOf("density.value"), memory.Number("density.value"));
}

// clang-format off
struct Measured {
    // One row holds the factory settings of one quantity, as text. A null value marks a quantity
    // that is worked out and not measured. In each row the range lies within the limits and is at
    // least as wide as span.
    const char *subject, *kind, *unit, *value, *min, *max, *lowerLimit, *upperLimit, *span, *lowerRange, *upperRange;
};

constexpr Measured kEverywhere[] = {
    {"pressure", "65", "7", "0.35", "-0.002", "0.513", "-1", "1", "0.1", "0", "0.6"},
    {"temperature", "64", "32", "18.5", "-4.1", "39.7", "-25", "85", "1", "-25", "85"},
    {"atcTemperature", "64", "32", "19.2", "2.3", "41.5", "-25", "85", "1", "-25", "85"},
    {"staticPressure", "65", "7", "1.2", "0.9", "1.6", "0", "10", "0.1", "0", "10"},
};

// Worked out of the pressure
constexpr Measured kLevelOnly[] = {
    {"height", "69", "45", nullptr, "0", "5.2", "0", "10", "0.1", "0", "6"},
    {"volume", "68", "41", nullptr, "0", "38000", "0", "99999", "10", "0", "45000"},
    {"weight", "71", "61", nullptr, "0", "38000", "0", "99999", "10", "0", "45000"},
};

// Turns each row into cells named by subject and part, such as pressure.min: 15 for a measured
// quantity, 14 for a derived one, which has no .measured cell and starts with a .value of 0.
template <size_t count>
std::vector<Cell> CellsOf(const Measured (&rows)[count]) {
    std::vector<Cell> cells;
    for (const Measured& row : rows) {
        const auto add = [&](const char* part, Format format, const char* factory, bool lifelong = false) {
            cells.push_back({std::string(row.subject) + part, format, factory, lifelong});
        };
        add(".class", U8, row.kind);
        add(".unit", Unit, row.unit);
        add(".displayUnit", Unit, row.unit);
        if (row.value) add(".measured", Quantity, row.value, true);
        add(".value", Quantity, row.value ? row.value : "0");
        add(".status", U8, "192");
        add(".simulated", U8, "0");
        add(".min", Quantity, row.min);
        add(".max", Quantity, row.max);
        add(".lowerLimit", Quantity, row.lowerLimit, true);
        add(".upperLimit", Quantity, row.upperLimit, true);
        add(".minimumSpan", Difference, row.span, true);
        add(".damping", Real, "0");
        add(".lowerRange", Quantity, row.lowerRange);
        add(".upperRange", Quantity, row.upperRange);
    }
    return cells;
}

std::vector<Cell> SharedDq7Cells() {
    return Joined(CellsOf(kEverywhere), std::vector<Cell>{
        {"pressure.lowerTrim", Quantity, "0"},
        {"pressure.upperTrim", Quantity, "1"},
        {"pressure.correction", U8, "0"},
        {"pressure.offset", Quantity, "0"},
        {"device.orderNumber", Packed(12), "DQ7-L010-C2-H2", true},
        {"device.sensorType", U8, "1", true},  // relative pressure
        {"device.nominalRange", Packed(12), "-1.0..1.0 BAR", true},
        {"table.size", U8, "64", true},
        {"decimals.density", U8, "5"},
    });
}

// The four points of the tank rise in height and volume: 6000 l per metre up to 1.5 m, 9000 up to
// 4.5 m and 6000 again up to 6 m. The last one, 6 m and 45000 l, is also the upper range of height
// and volume.
std::vector<Cell> LevelCells() {
    std::vector<Cell> cells = Joined(CellsOf(kLevelOnly), std::vector<Cell>{
        {"device.type", U16, "32747", true},
        {"device.id", U24, "720031", true},
        {"device.tag", Packed(6), "LT-0031"},
        {"device.descriptor", Packed(12), "RAIN WATER TANK"},
        {"device.message", Packed(24), "TANK CLEANED 2021-04"},
        {"device.longTag", Ascii(32), "Yard rain water tank 3"},
        {"device.text", Packed(12), "KEMRA TERVIN DQ7"},
        {"device.serialNumber", Packed(6), "10720031", true},
        {"display.mainValue", U8, "10"},  // height
        {"decimals.volume", U8, "1"},

        {"density.unit", Unit, "91"},
        {"density.displayUnit", Unit, "91"},
        {"density.value", Quantity, "1"},
        {"height.offset", Quantity, "0"},
        {"table.points", U8, "4"},
        {"table.error", U8, "0"},
        {"table.errorPosition", U8, "0"},

        // The shape of the tank
        {"height.point1", Quantity, "0"}, {"volume.point1", Quantity, "0"},
        {"height.point2", Quantity, "1.5"}, {"volume.point2", Quantity, "9000"},
        {"height.point3", Quantity, "4.5"}, {"volume.point3", Quantity, "36000"},
        {"height.point4", Quantity, "6"}, {"volume.point4", Quantity, "45000"},
    });
    // Points 5 to 64 need cells as well, since commands 137 and 138 take selectors for kPoints
    // points. table.points starts at 4, the number of points that describe the tank.
    for (int i = 5; i <= kPoints; ++i) {
        cells.push_back({"height.point" + std::to_string(i), Quantity, "999"});
        cells.push_back({"volume.point" + std::to_string(i), Quantity, "99999"});
    }
    return cells;
}

// The type number 32748 is also that of the older Dq7; the device id tells the two apart.
std::vector<Cell> PressureCells() {
    return {
        {"device.type", U16, "32748", true},
        {"device.id", U24, "720112", true},
        {"device.tag", Packed(6), "PT-0112"},
        {"device.descriptor", Packed(12), "FILTER OUTLET"},
        {"device.message", Packed(24), "CALIBRATED 2021-05"},
        {"device.longTag", Ascii(32), "Filter house 1 outlet pressure"},
        {"device.text", Packed(12), "KEMRA TERVIN DQ7"},
        {"device.serialNumber", Packed(6), "10720112", true},
        {"display.mainValue", U8, "1"},  // pressure
    };
}

// Command 65 shows the layout: the selector in byte 0, the unit in byte 1 as .unit says, the upper
// range from byte 2 and the lower from byte 6, 10 bytes in all. Command 139 has no selector byte,
// so its unit moves to byte 0. Command 141 lists only 0, 2, 3 and 4 for its second byte, the codes
// of the quantities that Dq7Level puts in ranged.
std::vector<Command> LevelCommands(const std::vector<Selector>& ranged) {
    using enum Service;
    // The selected point completes the names that end in a dot in command 137: point 2 stands for
    // height.point2 and volume.point2.
    const std::vector<Selector> density = {{{200}, "density"}}, points = PointSelectors(kPoints);
    return {
        {65, Write, 10, {{2, ".upperRange"}, {6, ".lowerRange"}}, ranged, {.unit = 1}},
        {131, Write, 2, {{1, ".unit"}}, density},
        {134, Read, 2, {{1, ".unit"}}, density},
        {136, Write, 2, {{0, Fixed, 0}, {1, "table.points"}}, {}, {.act = CheckPointCount}},
        {137, Read, 12, {{2, "height.unit"}, {3, "height."}, {7, "volume.unit"}, {8, "volume."}}, points},
        {138, Write, 12, {}, points, {.act = StoreTankPoint}},
        {139, Write, 5, {{1, ".value"}}, {{{}, "density"}}, {.unit = 0}},
        {140, Read, 5, {{0, "density.unit"}, {1, "density.value"}}},
        {141, Write, 2, {{1, "loop.quantity"}}, {{{0, 0}, ""}, {{0, 2}, ""}, {{0, 3}, ""}, {{0, 4}, ""}}},
        {142, Read, 2, {{1, "loop.quantity"}}, {{{0}, ""}}},
        {150, Read, 3, {{1, "table.error"}, {2, "table.errorPosition"}}, {{{3}, ""}}},
        {153, Write, 2, {{1, ".displayUnit"}}, density},
        {154, Read, 10, {{1, ".displayUnit"}}, density},
        {164, Write, 5, {{1, ".offset"}}, {{{}, "height"}}, {.unit = 0}},
        {165, Read, 5, {{0, "height.unit"}, {1, "height.offset"}}},
    };
}

// clang-format on

}  // namespace

// clang-format off
const std::vector<Field> kDq7DisplayUnits = {{6, "pressure.displayUnit"}, {7, "temperature.displayUnit"}};

// The quantities in all differ from device to device and reach commands 63 and 79 only; the others
// name their cells in full, are tied to pressure or need no quantity. Each quantity passed in
// needs the cells that RangeFields names.
std::vector<Command> Dq7Commands(const std::vector<Selector>& all) {
    using enum Service;
    // Code 0 stands for pressure here, where the Dn7 has 1 for the same commands 128 and 129.
    // Command 34 has an empty code instead, so its 4 bytes are the damping alone.
    const std::vector<Selector> pressure = {{{0}, "pressure"}};
    return {
        {3, Read, 19,
         {{0, "loop.current"}, {4, "pressure.unit"}, {5, "pressure.value"}, {9, "temperature.unit"},
          {10, "temperature.value"}}},
        {34, Write, 4, {{0, ".damping"}}, {{{}, "pressure"}}},
        {41, Operate, 0},
        {50, Read, 4, {{0, Fixed, 0}, {1, Fixed, 1}, {2, Fixed, 250}, {3, Fixed, 250}}},
        {52, Write, 1, {}, pressure, {.act = SetToZero}},
        {63, Read, 17, RangeFields(), all},
        {72, Operate, 1, {{0, "device.squawk"}}},
        {79, Operate, 8, {}, all, {.act = SimulateValue}},
        {82, Write, 7, {}, pressure, {.act = TrimSensor}},
        {128, Write, 2, {}, pressure, {.act = CorrectPosition}},
        {129, Read, 7, {{1, ".correction"}, {3, ".offset"}}, pressure},
    };
}

// clang-format on

std::vector<Cell> Dq7Cells(const std::vector<Cell>& own) {
    return WithSharedCells(Joined(SharedDq7Cells(), own));
}

const DeviceTable& Dq7Level() {
    const std::vector<Selector> all = {{{0}, "pressure"},      {{1}, "temperature"}, {{2}, "height"},
                                       {{3}, "volume"},        {{4}, "weight"},      {{5}, "atcTemperature"},
                                       {{6}, "staticPressure"}};
    // Taken by place in the list, not by code: the two agree only as long as all stays sorted by
    // code without gaps.
    const std::vector<Selector> ranged = {all[0], all[2], all[3], all[4]};
    // Height, volume and weight have a function in place of a measured value. Each reads the
    // .value of the one before it, and height that of the pressure, so in this order one pass from
    // the top can carry a new pressure through to the weight.
    static const DeviceTable table = {
        .cells = Dq7Cells(LevelCells()),
        .commands = Joined(LevelCommands(ranged), Dq7Commands(all),
                           SharedCommands({.ranged = ranged,
                                           .all = all,
                                           .slots = all,
                                           .cpuModule = 1,
                                           .displayUnits = kDq7DisplayUnits})),
        .sensors = {{"pressure", 0.05, 300},
                    {"temperature", 0.8, 600},
                    {"height", 0, 0, HeightOfPressure},
                    {"volume", 0, 0, VolumeOfHeight},
                    {"weight", 0, 0, WeightOfVolume},
                    {"atcTemperature", 0.5, 600},
                    {"staticPressure", 0.1, 200}},
    };
    return table;
}

const DeviceTable& Dq7Pressure() {
    // The last two keep the codes 5 and 6 of the level device, so that a code means the same
    // quantity in both. The codes 2 to 4, free here, become absent slots below.
    const std::vector<Selector> all = {
        {{0}, "pressure"}, {{1}, "temperature"}, {{5}, "atcTemperature"}, {{6}, "staticPressure"}};
    static const DeviceTable table = {
        .cells = Joined(Dq7Cells(PressureCells()), Characteristic(kPoints)),
        .commands = Joined(CharacteristicCommands(kPoints), Dq7Commands(all),
                           SharedCommands({.ranged = {all[0]},
                                           .all = all,
                                           .slots = Joined(all, std::vector<Selector>{{{2}, "absent"},
                                                                                      {{3}, "absent"},
                                                                                      {{4}, "absent"}}),
                                           .cpuModule = 1,
                                           .displayUnits = kDq7DisplayUnits})),
        .sensors = {{"pressure", 0.05, 120},
                    {"temperature", 0.8, 600},
                    {"atcTemperature", 0.5, 600},
                    {"staticPressure", 0.1, 200}},
    };
    return table;
}

}  // namespace transmitters
