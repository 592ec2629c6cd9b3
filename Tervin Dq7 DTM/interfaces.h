#pragma once

// The interfaces of this library's own type library. Classes of the library name theirs first in the
// interface map: it is the object's identity.

#include "toolkit/include/interfaces/Device.h"

struct ITervin_Dq7 : IDtmDevice {};
DECLARE_UUID(ITervin_Dq7, "BC40005C-221C-476E-A8F8-A937A9623D6F");

struct IOnlineParameterize : IOnlineParameterizeControl {};
DECLARE_UUID(IOnlineParameterize, "B7F80DE8-11FE-4DDB-8C40-DAB3FF983134");

struct IMyConnection : IDispatch {};
DECLARE_UUID(IMyConnection, "9FACD932-A9CF-4EF8-9A99-99B921399A91");

struct IHartProcessChannel : IDispatch {};
DECLARE_UUID(IHartProcessChannel, "F1C32BBE-8F88-46F4-84E1-578384B60D37");
