// A table of points is in force whole or not at all.

#include "tests/early/device_fixture.h"
#include "tests/toolkit/fixtures/TablesOf.h"

namespace {

class Tables : public TablesOf<Dq7Test> {
protected:
    Tables() : TablesOf(CLSID_OnlineParameterize) {}
};

constexpr TablePlaces kTable{"Characteristic curve", "Table", 3, 862, 8192, 8704, "percent", "current"};

}  // namespace

TEST_F(Tables, AreInForceWholeOrNotAtAll) {
    Connect();
    DisturbEachExchange(kTable);
}

TEST_F(Tables, GiveWayToWhatIsChosenWhileTheyWait) {
    Connect();
    ChooseAnotherMeanwhile(kTable);
}
