// The classes that work for the DTM, and what workers may call on it.

#include "Tervin Dn7/Profile.h"
#include "Tervin Dn7/interfaces.h"
#include "platform/com/marshal.h"
#include "toolkit/include/LibraryClasses.h"

using CDtmThread = LibraryThread<dn7::Profile, &CLSID_DtmThread>;
using CMyConnection = LibraryConnection<dn7::Profile, &CLSID_MyConnection, IMyConnection>;
using CHartProcessChannel = LibraryChannel<dn7::Profile, &CLSID_HartProcessChannel, IHartProcessChannel>;

// The macro gets an alias because the preprocessor would split the template arguments at their
// commas.
REGISTER_CLASS(CDtmThread, .progId = "TervinDn7DTM.DtmThread", .description = "DtmThread Class");
// The progId is a public name by which COM clients can create the class, so renaming it breaks
// them.
REGISTER_CLASS(CMyConnection, .progId = "TervinDn7DTM.MyConnection", .description = "MyConnection Class");
REGISTER_CLASS(CHartProcessChannel, .progId = "TervinDn7DTM.HartProcessChannel",
               .description = "HartProcessChannel Class");

// ITervin_Dn7 declares no methods itself, so both pointers name methods inherited through
// IDtmDevice. A further method that workers are to call has to be listed here.
MARSHAL_INTERFACE(ITervin_Dn7, &ITervin_Dn7::CheckDevice, &ITervin_Dn7::StartOnlineParamAction);
