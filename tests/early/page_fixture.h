#pragma once

// Pages of the earlier Dq7 DTM in a window, bound to a DTM.

#include "Tervin Dq7 DTM/interfaces.h"
#include "tests/early/device_fixture.h"
#include "tests/toolkit/fixtures/PagesOf.h"

class Dq7Pages : public PagesOf<Dq7Test, IOnlineParameterize> {
protected:
    Dq7Pages() : PagesOf(dq7::PageClasses()) {}
};
