// The window in which the pages of the Dn7 and the Dv7 are shown.

#include "Tervin Dn7/Profile.h"
#include "Tervin Dn7/tables/Dn7Tables.h"
#include "toolkit/include/ParameterizationControl.h"

class COnlineParameterize : public ParameterizationControl,
                            public CComCoClass<COnlineParameterize, &CLSID_OnlineParameterize> {
public:
    COnlineParameterize() : ParameterizationControl(dn7::Profile(), dn7::PageClasses()) {}
};

REGISTER_CLASS(COnlineParameterize, .progId = "TervinDn7DTM.OnlineParameterize",
               .description = "OnlineParameterize Ctrl", .toolboxBitmap = 201);
