#pragma once

// What the frame has told the DTM object so far, for the object's other parts. Its core keeps it.

#include "toolkit/dtm/DtmPart.h"
#include "toolkit/include/interfaces/Dtm.h"

struct IFdtContainer;

class DtmSession : public virtual DtmPart {
public:
    virtual LONG State() const = 0;  // a DtmState
    // Null before Environment and after PrepareToRelease. Hold a reference across calls to it.
    virtual IFdtContainer* Frame() const = 0;
    virtual DWORD UserLevel() const = 0;       // 1 observer, 2 operator, 4 maintenance, 8 planning
    virtual DWORD OperationPhase() const = 0;  // one bit, 0 when the frame has no phases
    virtual bool PrivateDialogsEnabled() const = 0;
    virtual bool IsDataSetLocked() const = 0;
    // PrepareToRelease has begun.
    virtual bool IsReleasing() const = 0;

protected:
    ~DtmSession() = default;

    // Whether the frame may call now what needs a configured DTM, and a user who may change things.
    bool IsConfigured() const { return State() >= dsCONFIGURED; }
    bool MayChange() const { return IsConfigured() && UserLevel() > 1; }
};
