#pragma once

// The pages that set how the device is reached on the line.

#include "family/pages/PageCommands.h"
#include "toolkit/include/DevicePage.h"

// A page whose button sends the entered whole numbers with one command.
class DeviceNumberPage : public DevicePage {
protected:
    // False: an entry is wrong, or the device has not taken them; the user knows.
    bool Send(std::initializer_list<DWORD> numbers, DWORD command, DWORD readBack);
};

class AddressPage : public DeviceNumberPage {
    HRESULT RunButtonCommand(int control) override;
};

class PreamblesPage : public DeviceNumberPage {
    HRESULT RunButtonCommand(int control) override;
};
