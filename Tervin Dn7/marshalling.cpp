// What workers may call on the DTM object of this library.

#include "Tervin Dn7/interfaces.h"
#include "platform/com/marshal.h"

MARSHAL_INTERFACE(ITervin_Dn7, &ITervin_Dn7::CheckDevice, &ITervin_Dn7::StartOnlineParamAction);
