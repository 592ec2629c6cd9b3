// A table of points is in force whole or not at all.

#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/TablesOf.h"

namespace {

class Tables : public TablesOf<Dn7Test> {
protected:
    Tables() : TablesOf(CLSID_OnlineParameterize) {}
};

constexpr TablePlaces kTable{"Characteristic curve", "Table", 2, 862, 6500, 6600, "percent", "current"};

}  // namespace

TEST_F(Tables, AreInForceWholeOrNotAtAll) {
    PlugInTransmitter("Dn7");
    Connect(kDn7);
    DisturbEachExchange(kTable);
}

TEST_F(Tables, GiveWayToWhatIsChosenWhileTheyWait) {
    PlugInTransmitter("Dn7");
    Connect(kDn7);
    ChooseAnotherMeanwhile(kTable);
}
