// The object on the DTM thread.

#include "Tervin Dq7 Level/Profile.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"

class CDtmThread : public CqoFDT_DtmThreadImpl, public CComCoClass<CDtmThread, &CLSID_DtmThread> {
protected:
    // The qualifier is needed: a bare Profile() would find this method first and call itself
    // without end.
    const DtmProfile& Profile() const override { return level::Profile(); }
};

REGISTER_CLASS(CDtmThread, .progId = "TervinDq7LvlDTM.DtmThread", .description = "DtmThread Class");
