// What was applied is what the device gets, whoever else speaks with it.

#include "tests/level/device_fixture.h"
#include "tests/toolkit/fixtures/CrossingsOf.h"

namespace {

class Crossings : public CrossingsOf<LevelTest> {
protected:
    Crossings() : CrossingsOf(CLSID_OnlineParameterize) {}
};

}  // namespace

TEST_F(Crossings, LeaveALevelTransmitterWithWhatWasApplied) {
    Connect(kLevel);
    CrossEachGap({"Units", 4061, 5, 286, 10266, "pressure", 7, 6});
}

TEST_F(Crossings, LeaveAPressureTransmitterWithWhatWasApplied) {
    Connect(kPressure);
    CrossEachGap({"Units", 4061, 5, 286, 10266, "pressure", 7, 6});
}
