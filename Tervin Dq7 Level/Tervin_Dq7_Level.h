#pragma once

// The DTM of the level transmitter Dq7 and of its sister that measures a pressure only.

#include "Tervin Dq7 Level/Profile.h"
#include "toolkit/include/TableDevice.h"

class CTervin_Dq7_Level : public TableDevice, public CComCoClass<CTervin_Dq7_Level, &CLSID_Tervin_Dq7_Level> {
public:
    CTervin_Dq7_Level() : TableDevice(level::Profile()) {}

protected:
    const ParamDictionary& Dictionary(LONG deviceTypeIndex) override;
};
