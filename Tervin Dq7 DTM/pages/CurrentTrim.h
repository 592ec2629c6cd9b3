#pragma once

// After the trim of the current output the page stays, ready to begin again.

#include "family/pages/LoopTest.h"

class CurrentTrim : public LoopTest {
    void LeavePage() override {}
};
