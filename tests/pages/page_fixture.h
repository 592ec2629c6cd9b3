#pragma once

// Pages of the Dn7 in a window, bound to a DTM.

#include "Tervin Dn7/interfaces.h"
#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/PagesOf.h"

// Parameters and fields of these pages.
inline constexpr DWORD kTag = 826, kPressureUnit = 286, kUpperRange = 10266, kLowerRange = 10267,
                       kDecimals = 221;
inline constexpr int kTagField = 4005, kUpperField = 4091, kUpperUnit = 4093;

class PageTest : public PagesOf<Dn7Test, IOnlineParameterize> {
protected:
    PageTest() : PagesOf(dn7::PageClasses()) {}
};
