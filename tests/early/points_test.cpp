// A table of points is in force whole or not at all.

#include "tests/early/device_fixture.h"
#include "tests/toolkit/fixtures/TablesOf.h"

namespace {

class Tables : public TablesOf<Dq7Test> {
protected:
    Tables() : TablesOf(CLSID_OnlineParameterize) {}
};

}  // namespace

TEST_F(Tables, AreInForceWholeOrNotAtAll) {
    Connect();
    DisturbEachExchange({"Characteristic curve", "Table", 3, 862, 8192, 8704, "percent", "current"});
}
