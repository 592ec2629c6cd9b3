#pragma once

// The page that starts the device's maintenance timer and switches it off.

#include "family/pages/PageCommands.h"
#include "toolkit/include/DevicePage.h"

class MaintenanceTimer : public DevicePage {
    HRESULT RunButtonCommand(int control) override;
};
