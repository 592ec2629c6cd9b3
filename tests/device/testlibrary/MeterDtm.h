#pragma once

// The DTM of a flow meter that has nothing in common with the transmitters but HART: its own numbers and a
// single device type. What it can, its tables say.

#include "toolkit/include/TableDevice.h"

inline constexpr CLSID CLSID_MeterDtm = MakeGuid("3E0F7B52-6C1A-4D7E-8B94-52A1D0C7E801");
inline constexpr CLSID CLSID_MeterThread = MakeGuid("3E0F7B52-6C1A-4D7E-8B94-52A1D0C7E802");
inline constexpr CLSID CLSID_MeterConnection = MakeGuid("3E0F7B52-6C1A-4D7E-8B94-52A1D0C7E803");
inline constexpr CLSID CLSID_MeterChannel = MakeGuid("3E0F7B52-6C1A-4D7E-8B94-52A1D0C7E804");

struct IMeterDtm : IDtmDevice {};
DECLARE_UUID(IMeterDtm, "3E0F7B52-6C1A-4D7E-8B94-52A1D0C7E805");

enum MeterParameter : DWORD {
    METER_MAKER = 5001,
    METER_TYPE,
    METER_HAS_SENSOR,  // of the temperature
    METER_DAMPING,
    METER_TOTAL,
    METER_FLOW,
    METER_TEMPERATURE,
    METER_FACTOR,  // a count's worth
    METER_SENT_FACTOR,

    METER_IDENTITY = 5100,  // stand for commands
    METER_READ_SETUP,
    METER_WRITE_SETUP,
    METER_READ_VALUE,
    METER_VALUE_REQUEST,
    METER_READ_TOTAL,
    METER_RESET_TOTAL,

    METER_LIVE = 5200,  // what pages subscribe to; no parameter
};

const DtmProfile& MeterProfile();
const DeviceDescription& MeterDescription();

class MeterDtm : public TableDevice, public CComCoClass<MeterDtm, &CLSID_MeterDtm> {
public:
    MeterDtm() : TableDevice(MeterProfile()) {}

protected:
    const ParamDictionary& Dictionary(LONG) override;
};
