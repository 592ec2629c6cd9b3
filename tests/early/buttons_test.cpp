// Every button that commands the device, in each situation.

#include "tests/early/page_fixture.h"
#include "tests/toolkit/fixtures/ButtonsOf.h"

namespace {

// clang-format off
constexpr DeviceButton kButtons[] = {
    {"menu_s_Device_NodeAddress", 4317, 4309, "0"},
    {"menu_s_Device_request_respose", 4328, 4324, "7", 815},
    {"menu_s_messbereich_begin", 6148},
    {"menu_s_messbereich_end", 6149},
    {"menu_s_Device_Nullpunkt", 4337, 0, "", 817, 816},
    {"menu_s_Device_Lage", 4348, 0, "", 818, 819},
    {"menu_s_Device_untererAbgleich", 6018, 6014, "0.1", 820, 821},
    {"menu_s_Device_obererAbgleich", 6029, 6027, "0.6", 822, 823},
    {"menu_s_transmitter_loop_test", 6138},
    {"menu_s_pressure_pointer", 4475, 0, "", 0, 926},
    {"menu_s_sens_temp_pointer", 4486, 0, "", 0, 1025},
    {"menu_s_device_reset", 4362, 0, "", 831, 830},
    {"menu_s_device_reset", 4363, 0, "", 836, 834},
    {"menu_s_device_reset", 4364, 0, "", 839},
    {"menu_s_device_reset", 4365},
    {"menu_s_geraetezustand", 6105},
    {"menu_s_fehlerspeicher", 6121},
    {"menu_s_drucksimulation", 4368, 6059, "0.5"},
    {"menu_s_stromsimulation", 4371, 6066, "12"},
    {"menu_s_wartungstimer", 6079, 6075, "30"},
    {"menu_s_wartungstimer", 6080},
    {"menu_s_Squawk", 4377},
};
// clang-format on

using Dq7Buttons = ButtonsOf<Dq7Pages>;

}  // namespace

// A button can need its neighbours told apart: menu_s_device_reset stands four times in the table,
// each time with another button. All rows run within one connection, so what one row leaves behind
// in the device is there for the next.
TEST_F(Dq7Buttons, TellTheTruthAndLeaveNothingSimulated) {
    Connect();
    TryEach(kButtons, "Dq7", "pressure");
}

TEST_F(Dq7Buttons, EndWhatRunsOnEveryWay) {
    Connect();
    // Each row pairs a button with a value of the simulated device and the text that value has
    // when nothing runs any more. For loop.fixed this is nan and not 0, since that value holds a
    // current, 12.5 for example, and no flag.
    constexpr RunningButton kRunning[] = {
        {{"menu_s_drucksimulation", 4368, 6059, "0.5"}, "pressure.simulated", "0"},
        {{"menu_s_stromsimulation", 4371, 6066, "12"}, "loop.fixed", "nan"},
        {{"menu_s_Squawk", 4377}, "device.squawk", "0"},
    };
    EndOnEveryWay(kRunning, "Dq7");
}
