// A table of points is in force whole or not at all.

#include "tests/level/device_fixture.h"
#include "tests/toolkit/fixtures/TablesOf.h"

namespace {

class Tables : public TablesOf<LevelTest> {
protected:
    Tables() : TablesOf(CLSID_OnlineParameterize) {}
};

// Both tables use the same controls, 6500 and 6600 upwards, but differ in the parameter that puts
// them in force: 862 here, 10433 for the pressure transmitter.
constexpr TablePlaces kTank{"Filling level", "Tank shape", 1, 862, 6500, 6600, "height", "volume", 1000};
constexpr TablePlaces kCurve{"Characteristic curve", "Table", 2, 10433, 6500, 6600, "percent", "current"};

}  // namespace

TEST_F(Tables, OfATankAreInForceWholeOrNotAtAll) {
    Connect(kLevel);
    DisturbEachExchange(kTank);
}

TEST_F(Tables, OfThePressureAreInForceWholeOrNotAtAll) {
    Connect(kPressure);
    DisturbEachExchange(kCurve);
}

// A function chosen while the table still waits to come into force has to win over the table.
TEST_F(Tables, OfATankGiveWayToWhatIsChosenWhileTheyWait) {
    Connect(kLevel);
    ChooseAnotherMeanwhile(kTank);
}

TEST_F(Tables, OfThePressureGiveWayToWhatIsChosenWhileTheyWait) {
    Connect(kPressure);
    ChooseAnotherMeanwhile(kCurve);
}
