#pragma once

// The pages that have the device simulate a measured value until the user ends it.

#include "family/pages/PageCommands.h"
#include "toolkit/include/DevicePage.h"

class Simulation : public DevicePage {
protected:
    struct Quantity {
        const pages::PageDef& page;
        BYTE variable;   // its code in the command
        DWORD entered;   // as the user wants it
        DWORD unit;      // parameter with the unit's code
        DWORD decimals;  // parameter that tells them
        UINT running;    // text while the device simulates
    };

    HRESULT RunButtonCommand(int control) override;

    virtual CommandOutcome Begin(const PageCommands& device, const Quantity& quantity,
                                 const EnteredValue& entered);
    virtual RunningInDevice::End EndOf(const PageCommands& device, const Quantity& quantity,
                                       const EnteredValue& entered);
    // Whether the device's status is acknowledged also when nothing has failed.
    virtual bool AcknowledgesEnd() const { return true; }

private:
    const Quantity& ThisQuantity() const;
    std::u16string TextOf(const Quantity& quantity, const CComVariant& number) const;
};
