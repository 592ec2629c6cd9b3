// What is typed for a button is what the device gets.

#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "tests/level/page_fixture.h"
#include "tests/toolkit/fixtures/InputsOf.h"

namespace {

// clang-format off
constexpr TypedInput kInputs[] = {
    {"menu_s_Device_NodeAddress", 4317, 4309, "15", "device.pollingAddress", "device.pollingAddress 14", 841},
    {"menu_s_Device_untererAbgleich", 6018, 6014, "0.015", "pressure.lowerTrim", "pressure.lowerRange 0.024", 877},
    {"menu_s_Device_obererAbgleich", 6029, 6027, "0.25", "pressure.upperTrim", "pressure.upperRange 0.3", 878},
    {"menu_s_drucksimulation", 4368, 6059, "0.25", "pressure.value"},
    {"menu_s_wartungstimer", 6079, 6075, "30", "timer.interval", "timer.interval 40", 253},
};
// Kept apart from kInputs because a height is simulated on the level transmitter alone; the test
// of the pressure transmitter does not run this row.
constexpr TypedInput kHeight[] = {
    {"menu_s_simulation_height", 4369, 6180, "0.5", "height.value"},
};
// clang-format on

using Inputs = InputsOf<LevelPageTest>;

// 286 is the pressure unit in the data set, under the same id for both device types, so both tests
// pass this one constant.
constexpr MeasuredQuantity kPressureUnit{"pressure.unit", 286, 7, 6};

}  // namespace

TEST_F(Inputs, OfALevelTransmitterReachItAsTheyWereTyped) {
    Connect(kLevel);
    // The rows for pressure run on the level transmitter too. The heights follow on the same
    // connection, with their own unit parameter 10126.
    TryEach(kInputs, "Dq7-Level", kPressureUnit, level::Tables());
    TryEach(kHeight, "Dq7-Level", {"height.unit", 10126, 45, 48}, level::Tables());
}

TEST_F(Inputs, OfAPressureTransmitterReachItAsTheyWereTyped) {
    Connect(kPressure);
    TryEach(kInputs, "Dq7-Pressure", kPressureUnit, level::Tables());
}
