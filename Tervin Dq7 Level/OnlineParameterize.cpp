// The window in which the pages of the Dq7 are shown.

#include "Tervin Dq7 Level/Profile.h"
#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "toolkit/include/ParameterizationControl.h"

class COnlineParameterize : public ParameterizationControl,
                            public CComCoClass<COnlineParameterize, &CLSID_OnlineParameterize> {
public:
    COnlineParameterize() : ParameterizationControl(level::Profile(), level::PageClasses()) {}
};

REGISTER_CLASS(COnlineParameterize, .progId = "TervinDq7LvlDTM.OnlineParameterize",
               .description = "OnlineParameterize Ctrl", .toolboxBitmap = 201);
