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
constexpr double kInch = 0.0254, kGallon = 3.785411784, kPound = 0.45359237;

constexpr UnitRow kUnits[] = {
    {1, 'p', 0.0254 * kWaterMetre},              // inches of water
    {2, 'p', 3386.38864 * kPascal},              // inches of mercury
    {3, 'p', 0.3048 * kWaterMetre},              // feet of water
    {4, 'p', 0.001 * kWaterMetre},               // millimetres of water
    {5, 'p', 133.322387 * kPascal},              // millimetres of mercury
    {6, 'p', 6894.757293 * kPascal},             // pounds per square inch
    {7, 'p', 1},                                 // bar
    {8, 'p', 0.001},                             // millibar
    {9, 'p', 98.0665 * kPascal},                 // grams per square centimetre
    {10, 'p', 98066.5 * kPascal},                // kilograms per square centimetre
    {11, 'p', kPascal},                          // pascal
    {12, 'p', 0.01},                             // kilopascal
    {13, 'p', 133.322368 * kPascal},             // torr
    {14, 'p', 1.01325},                          // atmospheres
    {174, 'p', 0.001},                           // hectopascal
    {237, 'p', 10},                              // megapascal
    {240, 'p', kWaterMetre},                     // metres of water
    {32, 't', 1},                                // degrees Celsius
    {33, 't', 5 / 9.0, -32},                     // degrees Fahrenheit
    {34, 't', 5 / 9.0, -491.67},                 // degrees Rankine
    {35, 't', 1, -273.15},                       // kelvin
    {44, 'l', 12 * kInch},                       // feet
    {45, 'l', 1},                                // metres
    {47, 'l', kInch},                            // inches
    {48, 'l', 0.01},                             // centimetres
    {49, 'l', 0.001},                            // millimetres
    {246, 'l', 36 * kInch},                      // yards
    {40, 'v', kGallon},                          // gallons
    {41, 'v', 1},                                // litres
    {43, 'v', 1000},                             // cubic metres
    {111, 'v', kGallon * 46656 / 231},           // cubic yards
    {112, 'v', kGallon * 1728 / 231},            // cubic feet
    {113, 'v', kGallon / 231},                   // cubic inches
    {236, 'v', 100},                             // hectolitres
    {60, 'm', 0.001},                            // grams
    {61, 'm', 1},                                // kilograms
    {62, 'm', 1000},                             // metric tons
    {63, 'm', kPound},                           // pounds
    {91, 'd', 1},                                // grams per cubic centimetre
    {92, 'd', 0.001},                            // kilograms per cubic metre
    {94, 'd', kPound * 231 / (kGallon * 1728)},  // pounds per cubic foot
    {96, 'd', 1},                                // kilograms per litre
    {98, 'd', kPound * 231 / kGallon},           // pounds per cubic inch
    {247, 'd', 1},                               // metric tons per cubic metre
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
