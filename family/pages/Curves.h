/*
 * Supplies ready-made Curve entries and axis text numbers for the tables handed to ChartPageOf.
 * Everything is constexpr, so such a table can be a compile-time constant, as the template
 * argument requires.
 */
#pragma once

// Curves that occur in several transmitters' charts, which span them differently.

#include "family/ParameterIds.h"
#include "family/pages/ChartPage.h"
#include "platform/window/drawing.h"

namespace pages {

inline constexpr COLORREF kBlue = RGB(0, 0, 255), kRed = RGB(255, 0, 0), kGreen = RGB(0, 128, 0);

// Texts of the axes
inline constexpr UINT kHeightText = 1018, kVolumeText = 1019, kWeightText = 1020, kPressureText = 1021,
                      kStaticPressureText = 1022, kTemperatureText = 1023, kAtcTemperatureText = 1024;

// Pressure and temperature are both blue; the static pressure and ATC curves are red and stand out
// beside them.
constexpr Curve PressureCurve(DWORD minimum, DWORD maximum) {
    return {"pressure", ids::pressureValue, kPressureText, kBlue, minimum, maximum};
}
// Variants narrows the curve to some device variants; left out, it applies to any.
constexpr Curve TemperatureCurve(DWORD minimum, DWORD maximum, BYTE variants = tables::AnyVariant) {
    return {"temperature", ids::temperatureValue, kTemperatureText, kBlue, minimum, maximum, variants};
}
// The limits are fixed here, unlike in the functions above, where the caller chooses them.
inline constexpr Curve staticPressureCurve{"staticPressure",       ids::staticPressureValue,
                                           kStaticPressureText,    kRed,
                                           ids::staticPressureLSL, ids::staticPressureUSL};
inline constexpr Curve atcTemperatureCurve{"atcTemperature",       ids::atcTemperatureValue,
                                           kAtcTemperatureText,    kRed,
                                           ids::atcTemperatureLSL, ids::atcTemperatureUSL};

}  // namespace pages
