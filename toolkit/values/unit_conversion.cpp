#include "toolkit/values/qoFDT_UnitConversion.h"

#include <charconv>
#include <iterator>

namespace {

enum class Kind { Pressure, Volume, Length, Mass, Density };

// How many of a unit make one base unit of its kind.
struct Unit {
    DWORD code;
    Kind kind;
    double factor;
};

constexpr Unit kUnits[] = {
    // Base: millibar
    {1, Kind::Pressure, 0.4021855379489},       // inches of water, 68 °F
    {2, Kind::Pressure, 0.029530200513098},     // inches of mercury, 0 °C
    {3, Kind::Pressure, 0.033515461495742},     // feet of water, 68 °F
    {4, Kind::Pressure, 10.2155126639021},      // millimetres of water, 68 °F
    {5, Kind::Pressure, 0.75006709303268},      // millimetres of mercury, 0 °C
    {6, Kind::Pressure, 0.014503773773},        // pounds per square inch
    {7, Kind::Pressure, 0.001},                 // bar
    {8, Kind::Pressure, 1},                     // millibar
    {9, Kind::Pressure, 1.01971621298},         // grams per square centimetre
    {10, Kind::Pressure, 0.00101971621298},     // kilograms per square centimetre
    {11, Kind::Pressure, 100},                  // Pa
    {12, Kind::Pressure, 0.1},                  // kPa
    {13, Kind::Pressure, 0.750061682704},       // torr
    {14, Kind::Pressure, 0.000986923169314},    // atmospheres
    {174, Kind::Pressure, 1},                   // hPa
    {237, Kind::Pressure, 0.0001},              // MPa
    {240, Kind::Pressure, 0.0102155126639021},  // metres of water
    // Base: cubic metre
    {40, Kind::Volume, 264.1720523582},    // US gallons
    {41, Kind::Volume, 1000},              // litres
    {43, Kind::Volume, 1},                 // cubic metres
    {111, Kind::Volume, 1.3079506},        // cubic yards
    {112, Kind::Volume, 35.3146667215},    // cubic feet
    {113, Kind::Volume, 61023.744094732},  // cubic inches
    {236, Kind::Volume, 10},               // hectolitres
    // Base: metre
    {44, Kind::Length, 3.2808398950131},   // feet
    {45, Kind::Length, 1},                 // metres
    {47, Kind::Length, 39.3700787401575},  // inches
    {48, Kind::Length, 100},               // centimetres
    {49, Kind::Length, 1000},              // millimetres
    {246, Kind::Length, 1.0936132983377},  // yards
    // Base: metric ton
    {60, Kind::Mass, 1000000},      // grams
    {61, Kind::Mass, 1000},         // kilograms
    {62, Kind::Mass, 1},            // metric tons
    {63, Kind::Mass, 2204.622622},  // pounds
    // Base: grams per cubic centimetre
    {91, Kind::Density, 1},                 // grams per cubic centimetre
    {92, Kind::Density, 1000},              // kilograms per cubic metre
    {94, Kind::Density, 62.4279605761446},  // pounds per cubic foot
    {96, Kind::Density, 1},                 // kilograms per litre
    {98, Kind::Density, 0.036127292},       // pounds per cubic inch
    {247, Kind::Density, 1},                // metric tons per cubic metre
};

// Neighbouring decimal units, converted in one step: the way over the base unit loses the last digit.
struct DecimalStep {
    DWORD source;
    DWORD target;
    double multiplier;
    double divisor;
};

constexpr DecimalStep kDecimalSteps[] = {
    {11, 12, 1, 1000},  // Pa to kPa
    {41, 236, 1, 100},  // litres to hectolitres
    {236, 41, 100, 1},  // and back
    {48, 49, 10, 1},    // centimetres to millimetres
    {49, 48, 1, 10},    // and back
    {60, 61, 1, 1000},  // grams to kilograms
    {61, 60, 1000, 1},  // and back
};

const Unit* FindUnit(DWORD code) {
    for (const Unit& unit : kUnits) {
        if (unit.code == code) return &unit;
    }
    return nullptr;
}

enum TemperatureUnit : DWORD { Celsius = 32, Fahrenheit = 33, Rankine = 34, Kelvin = 35 };

bool ConvertTemperature(DWORD source, DWORD target, double x, double* result) {
    constexpr auto pair = [](DWORD from, DWORD to) { return from << 8 | to; };
    if (source > 0xFF || target > 0xFF) return false;
    switch (pair(source, target)) {
        case pair(Celsius, Fahrenheit):
            *result = x * 1.8 + 32;
            return true;
        case pair(Celsius, Rankine):
            *result = (x + 273.15) * 1.8;
            return true;
        case pair(Celsius, Kelvin):
            *result = x + 273.15;
            return true;
        case pair(Fahrenheit, Celsius):
            *result = (x - 32) / 1.8;
            return true;
        case pair(Fahrenheit, Rankine):
            *result = (x - 32) + 491.67;
            return true;
        case pair(Fahrenheit, Kelvin):
            *result = (x - 32) / 1.8 + 273.15;
            return true;
        case pair(Rankine, Celsius):
            *result = x / 1.8 - 273.15;
            return true;
        case pair(Rankine, Fahrenheit):
            *result = (x - 491.67) + 32;
            return true;
        case pair(Rankine, Kelvin):
            *result = x / 1.8;
            return true;
        case pair(Kelvin, Celsius):
            *result = x - 273.15;
            return true;
        case pair(Kelvin, Fahrenheit):
            *result = (x - 273.15) * 1.8 + 32;
            return true;
        case pair(Kelvin, Rankine):
            *result = x * 1.8;
            return true;
        default:
            return false;
    }
}

float Round(double number, int digits) {
    char text[32];
    const auto [end, error] = std::to_chars(text, std::end(text), number, std::chars_format::general, digits);
    std::from_chars(text, end, number);
    return static_cast<float>(number);
}

}  // namespace

bool IsKnownUnit(DWORD code) {
    return FindUnit(code) || (code >= Celsius && code <= Kelvin);
}

HRESULT ConvertUnit(DWORD sourceCode, DWORD targetCode, double value, double* result) {
    if (!result) return E_INVALIDARG;
    *result = value;
    if (sourceCode == targetCode || ConvertTemperature(sourceCode, targetCode, value, result)) return S_OK;

    for (const DecimalStep& step : kDecimalSteps) {
        if (step.source == sourceCode && step.target == targetCode) {
            *result = value * step.multiplier / step.divisor;
            return S_OK;
        }
    }
    const Unit* source = FindUnit(sourceCode);
    const Unit* target = FindUnit(targetCode);
    if (!source || !target || source->kind != target->kind) return E_FAIL;
    *result = value * target->factor / source->factor;
    return S_OK;
}

HRESULT ConvertUnit(DWORD sourceCode, DWORD targetCode, float value, float* result, bool isDifference) {
    constexpr int kDigits = 6;  // more are not the same for every float
    const auto convert = [&](DWORD source, DWORD target, float number) {
        double converted = 0, zero = 0;
        ConvertUnit(source, target, double{number}, &converted);
        if (isDifference) ConvertUnit(source, target, 0.0, &zero);
        return converted - zero;
    };
    double exact = 0;
    const HRESULT known = ConvertUnit(sourceCode, targetCode, double{value}, &exact);
    if (FAILED(known) || !result) return FAILED(known) ? known : E_INVALIDARG;
    exact = convert(sourceCode, targetCode, value);
    float round = 0;
    int digits = 0;
    while (static_cast<float>(convert(targetCode, sourceCode, round)) != value && ++digits <= kDigits)
        round = Round(exact, digits);
    *result = digits <= kDigits ? round : static_cast<float>(exact);
    return S_OK;
}
