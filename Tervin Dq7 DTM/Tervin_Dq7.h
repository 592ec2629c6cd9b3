#pragma once

// The earlier DTM of the pressure transmitter Dq7.

#include "Tervin Dq7 DTM/Profile.h"
#include "toolkit/include/TableDevice.h"

class CTervin_Dq7 : public TableDevice, public CComCoClass<CTervin_Dq7, &CLSID_Tervin_Dq7> {
public:
    CTervin_Dq7() : TableDevice(dq7::Profile()) {}

protected:
    const ParamDictionary& Dictionary(LONG deviceTypeIndex) override;
};
