// What was applied is what the device gets, whoever else speaks with it.

#include "tests/early/device_fixture.h"
#include "tests/toolkit/fixtures/CrossingsOf.h"

namespace {

class Crossings : public CrossingsOf<Dq7Test> {
protected:
    Crossings() : CrossingsOf(CLSID_OnlineParameterize) {}
};

}  // namespace

TEST_F(Crossings, LeaveTheDeviceWithWhatWasApplied) {
    Connect();
    CrossEachGap({"Measurement / Input", 4061, 5, 286, 864, "pressure", 7, 6});
}
