#pragma once

// The page with the rate at which the sensor measures. Some sensors have a rate of their own, which cannot be
// chosen.

#include "family/pages/SensorRate.h"

namespace level {

class MeasuringRate : public SensorRate {
protected:
    void OnUnnamedRate(const VARIANT& rate) override;
    HRESULT SetParameterStatusByIndex(size_t index, DWORD status) override;
    void UpdatePageControls() override;

private:
    bool IsFixed();
};

}  // namespace level
