#pragma once

// The DTM of the pressure transmitter Dn7 and the temperature transmitter Dv7.

#include "Tervin Dn7/Profile.h"
#include "toolkit/include/TableDevice.h"

class CTervin_Dn7 : public TableDevice, public CComCoClass<CTervin_Dn7, &CLSID_Tervin_Dn7> {
public:
    CTervin_Dn7() : TableDevice(dn7::Profile()) {}

protected:
    const ParamDictionary& Dictionary(LONG deviceTypeIndex) override;
};
