#pragma once

// The interfaces of this library's own type library. Classes of the library name theirs first in the
// interface map: it is the object's identity.

#include "toolkit/include/interfaces/Device.h"

struct ITervin_Dn7 : IDtmDevice {};
DECLARE_UUID(ITervin_Dn7, "A7207BA6-CB68-4322-BA30-810C733E5C5D");

struct IOnlineParameterize : IOnlineParameterizeControl {};
DECLARE_UUID(IOnlineParameterize, "677D41DA-686F-4313-B433-ED4520C2B103");

struct IMyConnection : IDispatch {};
DECLARE_UUID(IMyConnection, "34110CC6-EAFB-46BB-997A-2B572BC6D511");

struct IHartProcessChannel : IDispatch {};
DECLARE_UUID(IHartProcessChannel, "0201A159-39A5-4332-9960-664E23D85EE1");
