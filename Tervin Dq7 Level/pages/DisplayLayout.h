#pragma once

// The layout of the display on the device. It offers what this device can measure, and what it shows already.

#include "toolkit/include/DevicePage.h"

namespace level {

class DisplayLayout : public DevicePage {
protected:
    HRESULT DisplayParameterByIndex(size_t index, const VARIANT& value) override;
    void UpdatePageControls() override;

private:
    void Offer(size_t index, LONG shown);
};

}  // namespace level
