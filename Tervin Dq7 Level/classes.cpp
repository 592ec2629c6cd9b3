// The classes that work for the DTM, and what workers may call on it.

#include "Tervin Dq7 Level/Profile.h"
#include "Tervin Dq7 Level/interfaces.h"
#include "platform/com/marshal.h"
#include "toolkit/include/LibraryClasses.h"

using CDtmThread = LibraryThread<level::Profile, &CLSID_DtmThread>;
using CMyConnection = LibraryConnection<level::Profile, &CLSID_MyConnection, IMyConnection>;
using CHartProcessChannel = LibraryChannel<level::Profile, &CLSID_HartProcessChannel, IHartProcessChannel>;

// The macro needs the short alias: with the template written out, the preprocessor would split its
// arguments at the commas.
REGISTER_CLASS(CDtmThread, .progId = "TervinDq7LvlDTM.DtmThread", .description = "DtmThread Class");
REGISTER_CLASS(CMyConnection, .progId = "TervinDq7LvlDTM.MyConnection", .description = "MyConnection Class");
REGISTER_CLASS(CHartProcessChannel, .progId = "TervinDq7LvlDTM.HartProcessChannel",
               .description = "HartProcessChannel Class");

// Both methods are inherited, since ITervin_Dq7_Level adds none to IDtmDevice. A pointer to them
// has the type of the base that declares them, so the interface has to be named separately as the
// first argument.
MARSHAL_INTERFACE(ITervin_Dq7_Level, &ITervin_Dq7_Level::CheckDevice,
                  &ITervin_Dq7_Level::StartOnlineParamAction);
