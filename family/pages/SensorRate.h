#pragma once

// The page with the rate at which the sensor measures. A code that has no text is shown as it is.

#include "toolkit/include/DevicePage.h"

class SensorRate : public DevicePage {
protected:
    HRESULT DisplayParameterByIndex(size_t index, const VARIANT& value) override;
    // The shown rate is none that can be chosen.
    virtual void OnUnnamedRate(const VARIANT& /*rate*/) {}
};
