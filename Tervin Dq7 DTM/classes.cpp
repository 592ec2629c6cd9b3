// The classes that work for the DTM, and what workers may call on it.

#include "Tervin Dq7 DTM/Profile.h"
#include "Tervin Dq7 DTM/interfaces.h"
#include "platform/com/marshal.h"
#include "toolkit/include/LibraryClasses.h"

using CDtmThread = LibraryThread<dq7::Profile, &CLSID_DtmThread>;
using CMyConnection = LibraryConnection<dq7::Profile, &CLSID_MyConnection, IMyConnection>;
using CHartProcessChannel = LibraryChannel<dq7::Profile, &CLSID_HartProcessChannel, IHartProcessChannel>;

// LibraryThread is given the function dq7::Profile itself, not its result, so the class fetches
// the profile when it runs. The profile names the same CLSID as its threadClass.
REGISTER_CLASS(CDtmThread, .progId = "TervinDq7DTM.DtmThread", .description = "DtmThread Class");
REGISTER_CLASS(CMyConnection, .progId = "TervinDq7DTM.MyConnection", .description = "MyConnection Class");
// The profile names this CLSID as channelClass.
REGISTER_CLASS(CHartProcessChannel, .progId = "TervinDq7DTM.HartProcessChannel",
               .description = "HartProcessChannel Class");

// A further method that workers are to call on the DTM object has to be added to this list.
MARSHAL_INTERFACE(ITervin_Dq7, &ITervin_Dq7::CheckDevice, &ITervin_Dq7::StartOnlineParamAction);
