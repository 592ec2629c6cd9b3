// What workers may call on the DTM object of this library.

#include "Tervin Dq7 Level/interfaces.h"
#include "platform/com/marshal.h"

MARSHAL_INTERFACE(ITervin_Dq7_Level, &ITervin_Dq7_Level::CheckDevice,
                  &ITervin_Dq7_Level::StartOnlineParamAction);
