#pragma once

// The page with the rate at which the sensor measures. Some sensors have a rate of their own, which cannot be
// chosen.

#include "toolkit/include/DevicePage.h"

namespace level {

class MeasuringRate : public DevicePage {
protected:
    HRESULT DisplayParameterByIndex(size_t index, const VARIANT& value) override;
    HRESULT SetParameterStatusByIndex(size_t index, DWORD status) override;
    void UpdatePageControls() override;

private:
    bool IsFixed();
};

}  // namespace level
