#pragma once

// The pages that have the device simulate a measured value until the user ends it.

#include "family/pages/PageCommands.h"
#include "toolkit/include/DevicePage.h"

class Simulation : public DevicePage {
public:
    HRESULT SetDTMState(LONG state) override;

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

    // Begins or ends the simulation.
    virtual CommandOutcome Simulate(const PageCommands& device, const Quantity& quantity,
                                    const EnteredValue& entered, bool on);

private:
    const Quantity& ThisQuantity() const;
    bool End(const PageCommands& device, const EnteredValue& simulated);
    std::u16string TextOf(const Quantity& quantity, const CComVariant& number) const;

    std::optional<EnteredValue> m_stillSimulated;  // the user has ended it, but the device could not be told
};
