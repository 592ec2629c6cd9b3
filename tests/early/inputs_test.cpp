// What is typed for a button is what the device gets.

#include "Tervin Dq7 DTM/tables/Dq7Tables.h"
#include "tests/early/page_fixture.h"
#include "tests/toolkit/fixtures/InputsOf.h"

namespace {

// clang-format off
constexpr TypedInput kInputs[] = {
    {"menu_s_Device_NodeAddress", 4317, 4309, "15", "device.pollingAddress", "device.pollingAddress 14", 841},
    {"menu_s_Device_request_respose", 4328, 4324, "9", "device.responsePreambles",
     "device.responsePreambles 6", 822},
    {"menu_s_Device_untererAbgleich", 6018, 6014, "0.015", "pressure.lowerTrim", "pressure.lowerRange 0.024", 877},
    {"menu_s_Device_obererAbgleich", 6029, 6027, "0.25", "pressure.upperTrim", "pressure.upperRange 0.3", 878},
    {"menu_s_drucksimulation", 4368, 6059, "0.25", "pressure.value"},
    {"menu_s_stromsimulation", 4371, 6066, "12.5", "loop.fixed", "loop.at4 4", 856},
    {"menu_s_wartungstimer", 6079, 6075, "30", "timer.interval", "timer.interval 40", 253},
};
// clang-format on

using Dq7Inputs = InputsOf<Dq7Pages>;

}  // namespace

// Where a row names a second setting, its number differs from the typed one, such as 15 and 14 for
// the address or 30 and 40 for the timer, so the two cannot be mistaken for each other.
TEST_F(Dq7Inputs, ReachTheDeviceAsTheyWereTyped) {
    Connect();
    // Parameter 286 goes along with two of its units, 7 and 6, because a typed pressure of 0.25 is
    // another pressure in each.
    TryEach(kInputs, "Dq7", {"pressure.unit", 286, 7, 6}, dq7::Tables());
}
