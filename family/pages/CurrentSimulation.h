#pragma once

// The page that fixes the output current until the user ends it.

#include "toolkit/include/DevicePage.h"

class CurrentSimulation : public DevicePage {
protected:
    void OnShowWindow(bool shown) override;
    HRESULT RunButtonCommand(int control) override;
};
