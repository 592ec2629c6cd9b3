// The object on the DTM thread.

#include "Tervin Dq7 DTM/Profile.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"

// Behaviour comes from CqoFDT_DtmThreadImpl; this class adds the CLSID to create it by and the
// profile of the Dq7.
class CDtmThread : public CqoFDT_DtmThreadImpl, public CComCoClass<CDtmThread, &CLSID_DtmThread> {
protected:
    const DtmProfile& Profile() const override { return dq7::Profile(); }
};

REGISTER_CLASS(CDtmThread, .progId = "TervinDq7DTM.DtmThread", .description = "DtmThread Class");
