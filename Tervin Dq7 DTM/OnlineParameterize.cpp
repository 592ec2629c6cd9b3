// The window in which the pages of the Dq7 are shown.

#include "Tervin Dq7 DTM/Profile.h"
#include "Tervin Dq7 DTM/tables/Dq7Tables.h"
#include "toolkit/include/ParameterizationControl.h"

class COnlineParameterize : public ParameterizationControl,
                            public CComCoClass<COnlineParameterize, &CLSID_OnlineParameterize> {
public:
    COnlineParameterize() : ParameterizationControl(dq7::Profile(), dq7::PageClasses()) {}

    // Its interface has ChangedDataset alone: no page sends the user elsewhere.
    HRESULT GetIDsOfNames(REFIID, LPOLESTR* names, UINT count, LCID, DISPID* ids) override {
        static constexpr DispatchName kNames[] = {{u"ChangedDataset", 1}};
        return FindDispatchIds(kNames, names, count, ids);
    }
    HRESULT SetTreeRoot() override { return E_NOTIMPL; }
};

REGISTER_CLASS(COnlineParameterize, .progId = "TervinDq7DTM.OnlineParameterize",
               .description = "OnlineParameterize Ctrl", .toolboxBitmap = 201);
