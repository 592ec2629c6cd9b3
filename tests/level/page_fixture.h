#pragma once

// Pages of the Level library in a window, bound to a DTM.

#include "Tervin Dq7 Level/interfaces.h"
#include "tests/level/device_fixture.h"
#include "tests/toolkit/fixtures/PagesOf.h"

class LevelPageTest : public PagesOf<LevelTest, IOnlineParameterize> {
protected:
    LevelPageTest() : PagesOf(level::PageClasses()) {}
};
