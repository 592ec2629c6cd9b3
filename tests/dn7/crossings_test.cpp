// What was applied is what the device gets, whoever else speaks with it.

#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/CrossingsOf.h"

namespace {

class Crossings : public CrossingsOf<Dn7Test> {
protected:
    Crossings() : CrossingsOf(CLSID_OnlineParameterize) {}
};

}  // namespace

TEST_F(Crossings, LeaveADn7WithWhatWasApplied) {
    PlugInTransmitter("Dn7");
    Connect(kDn7);
    CrossEachGap({"Units", 4061, 5, 286, 10266, "pressure", 7, 6});
}

TEST_F(Crossings, LeaveADv7WithWhatWasApplied) {
    PlugInTransmitter("Dv7");
    Connect(kDv7);
    CrossEachGap({"Units", 4065, 1, 331, 10266, "temperature", 32, 33});
}
