#pragma once

// The page that fixes the output current until the user ends it.

#include "family/pages/PageCommands.h"
#include "toolkit/include/DevicePage.h"

class CurrentSimulation : public DevicePage {
public:
    HRESULT SetDTMState(LONG state) override;

protected:
    void OnShowWindow(bool shown) override;
    HRESULT RunButtonCommand(int control) override;

    // The output follows the measured value again.
    virtual CommandOutcome ReleaseCurrent(const PageCommands& device);

private:
    bool m_stillFixed = false;  // the user has ended it, but the device could not be told
};
