#pragma once

// The interfaces of this library's own type library. Classes of the library name theirs first in the
// interface map: it is the object's identity.

#include "toolkit/include/interfaces/Device.h"

struct ITervin_Dq7_Level : IDtmDevice {};
DECLARE_UUID(ITervin_Dq7_Level, "372947C6-7881-4E83-8FB3-859D02BF3715");

struct IOnlineParameterize : IOnlineParameterizeControl {};
DECLARE_UUID(IOnlineParameterize, "CB4F2C2B-37FC-4E97-9892-4E036167B19F");

struct IMyConnection : IDispatch {};
DECLARE_UUID(IMyConnection, "6B8F4A2B-6EBC-47AD-B242-5AFA82AD0E43");

struct IHartProcessChannel : IDispatch {};
DECLARE_UUID(IHartProcessChannel, "2A8B3756-BC52-49AB-AED2-17FF3D5F368B");
