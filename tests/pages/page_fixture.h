#pragma once

// Pages of the Dn7 in a window, bound to a DTM.

#include "Tervin Dn7/interfaces.h"
#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/PagesOf.h"

class PageTest : public PagesOf<Dn7Test, IOnlineParameterize> {
protected:
    PageTest() : PagesOf(dn7::PageClasses()) {}
};
