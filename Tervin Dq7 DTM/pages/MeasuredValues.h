#pragma once

// Pressure and sensor temperature as bars over their ranges, in the colours that their curves have.

#include "family/ParameterIds.h"
#include "family/pages/BarPage.h"
#include "platform/window/drawing.h"

namespace dq7 {

inline constexpr BarEnd measuredBars[] = {
    {ids::lowerRange_pressure, ids::press_bar_min},
    {ids::upperRange_pressure, ids::press_bar_max},
    {ids::lowerRange_temperature, ids::temp_bar_min},
    {ids::upperRange_temperature, ids::temp_bar_max},
};

}  // namespace dq7

class MeasuredValues : public BarPageOf<dq7::measuredBars> {
    COLORREF ColorOf(DWORD value) const override {
        return value == ids::temperatureValue ? RGB(255, 0, 0) : RGB(0, 0, 255);
    }
};
