#include "frame/transmitters/Units.h"

namespace transmitters {
namespace {

// base = (value + shift) * factor
struct UnitRow {
    BYTE code;
    char kind;
    double factor;
    double shift = 0;
};

constexpr double kPascal = 1e-5;
constexpr double kWaterMetre = 998.2071 * 9.80665 * kPascal;  // at 20 °C

constexpr UnitRow kUnits[] = {
    {1, 'p', 0.0254 * kWaterMetre},   // inches of water
    {2, 'p', 3386.38864 * kPascal},   // inches of mercury
    {3, 'p', 0.3048 * kWaterMetre},   // feet of water
    {4, 'p', 0.001 * kWaterMetre},    // millimetres of water
    {5, 'p', 133.322387 * kPascal},   // millimetres of mercury
    {6, 'p', 6894.757293 * kPascal},  // pounds per square inch
    {7, 'p', 1},                      // bar
    {8, 'p', 0.001},                  // millibar
    {9, 'p', 98.0665 * kPascal},      // grams per square centimetre
    {10, 'p', 98066.5 * kPascal},     // kilograms per square centimetre
    {11, 'p', kPascal},               // pascal
    {12, 'p', 0.01},                  // kilopascal
    {13, 'p', 133.322368 * kPascal},  // torr
    {14, 'p', 1.01325},               // atmospheres
    {174, 'p', 0.001},                // hectopascal
    {237, 'p', 10},                   // megapascal
    {240, 'p', kWaterMetre},          // metres of water
    {32, 't', 1},                     // degrees Celsius
    {33, 't', 5 / 9.0, -32},          // degrees Fahrenheit
    {34, 't', 5 / 9.0, -491.67},      // degrees Rankine
    {35, 't', 1, -273.15},            // kelvin
};

const UnitRow* Find(BYTE code) {
    for (const UnitRow& unit : kUnits) {
        if (unit.code == code) return &unit;
    }
    return nullptr;
}

}  // namespace

bool SameKind(BYTE unit, BYTE other) {
    const UnitRow* one = Find(unit);
    const UnitRow* two = Find(other);
    return one && two && one->kind == two->kind;
}

double ToBase(BYTE unit, double value) {
    const UnitRow* row = Find(unit);
    return row ? (value + row->shift) * row->factor : value;
}

double FromBase(BYTE unit, double value) {
    const UnitRow* row = Find(unit);
    return row ? value / row->factor - row->shift : value;
}

}  // namespace transmitters
