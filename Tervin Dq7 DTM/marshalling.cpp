// What workers may call on the DTM object of this library.

#include "Tervin Dq7 DTM/interfaces.h"
#include "platform/com/marshal.h"

MARSHAL_INTERFACE(ITervin_Dq7, &ITervin_Dq7::CheckDevice, &ITervin_Dq7::StartOnlineParamAction);
