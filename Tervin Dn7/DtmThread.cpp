// The object on the DTM thread.

#include "Tervin Dn7/Profile.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"

// The base class does the work of the thread object; this class adds only its CLSID and the
// profile.
class CDtmThread : public CqoFDT_DtmThreadImpl, public CComCoClass<CDtmThread, &CLSID_DtmThread> {
protected:
    // Hands out the one shared profile by reference, so the thread object and the DTM read the
    // same data.
    const DtmProfile& Profile() const override { return dn7::Profile(); }
};

REGISTER_CLASS(CDtmThread, .progId = "TervinDn7DTM.DtmThread", .description = "DtmThread Class");
