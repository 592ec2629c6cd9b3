// Every button that commands the device, with one that obeys, refuses, loses its answers or the line. What
// the user is told must be true, and the device must measure again when the page looks idle.

#include "tests/pages/page_fixture.h"
#include "tests/toolkit/fixtures/ButtonsOf.h"

namespace {

// Named on their own because the tables below and the later tests share them. The simulations of
// pressure and temperature have the same control ids on different pages.
constexpr DeviceButton kCurrentSimulation{"menu_s_stromsimulation", 4371, 6066, "12"},
    kPressureSimulation{"menu_s_drucksimulation", 4368, 6059, "1"},
    kTemperatureSimulation{"menu_s_temperatursimulation", 4368, 6059, "20"}, kLocate{"menu_s_Squawk", 4377};

// clang-format off
constexpr DeviceButton kBothDevices[] = {
    {"menu_s_Device_NodeAddress", 4317, 4309, "0"},
    {"menu_s_Device_request_respose", 4328, 4324, "7", 815},
    {"menu_s_pressure_pointer", 4501, 0, "", 0, 1025},
    {"menu_s_device_reset", 4363, 0, "", 836, 834},
    {"menu_s_device_reset", 4364, 0, "", 839},
    {"menu_s_device_reset", 4365},
    {"menu_s_geraetezustand", 6105},
    {"menu_s_fehlerspeicher", 6121},
    kCurrentSimulation,
    {"menu_s_transmitter_loop_test", 6138},
    kLocate,
};
// The order matters: the test of the status takes the lower trim from place 3 and the upper trim
// from place 4.
constexpr DeviceButton kDn7Alone[] = {
    {"menu_s_pressure_pointer", 4475, 0, "", 0, 926},
    {"menu_s_Device_Nullpunkt", 4337, 0, "", 817, 816},
    {"menu_s_Device_Lage", 4348, 0, "", 818, 819},
    {"menu_s_Device_untererAbgleich", 6018, 6014, "0.5", 820, 821},
    {"menu_s_Device_obererAbgleich", 6029, 6027, "10", 822, 823},
    kPressureSimulation,
};
// The same test takes the trims of this device from places 0 and 1.
constexpr DeviceButton kDv7Alone[] = {
    {"menu_s_Device_untererAbgleich_temp", 6018, 6014, "0.5", 820, 821},
    {"menu_s_Device_obererAbgleich_temp", 6029, 6027, "100", 822, 823},
    kTemperatureSimulation,
};
// clang-format on

class Buttons : public ButtonsOf<PageTest>, public testing::WithParamInterface<int> {
protected:
    // The test parameter is the device type; the three helpers turn it into the name and quantity
    // that the simulated transmitter understands.
    bool IsDn7() const { return GetParam() == kDn7; }
    const char* Name() const { return IsDn7() ? "Dn7" : "Dv7"; }
    const char* Quantity() const { return IsDn7() ? "pressure" : "temperature"; }
};

}  // namespace

TEST_P(Buttons, TellTheTruthAndLeaveNothingSimulated) {
    Connect(GetParam());
    TryEach(kBothDevices, Name(), Quantity());
    if (IsDn7())
        TryEach(kDn7Alone, Name(), Quantity());
    else
        TryEach(kDv7Alone, Name(), Quantity());
}

TEST_P(Buttons, EndWhatRunsOnEveryWay) {
    Connect(GetParam());
    // Each row pairs a button with a value of the simulated device and what it reads when nothing
    // runs any more: a loop that is not fixed shows nan, the others 0.
    const RunningButton rows[] = {
        {kCurrentSimulation, "loop.fixed", "nan"},
        {kLocate, "device.squawk", "0"},
        IsDn7() ? RunningButton{kPressureSimulation, "pressure.simulated", "0"}
                : RunningButton{kTemperatureSimulation, "temperature.simulated", "0"},
    };
    EndOnEveryWay(rows, Name());
}

// Another master may not have seen yet what the device reports of itself.
TEST_P(Buttons, AcknowledgeTheStatusOnlyWhereAFailureLeavesOne) {
    Connect(GetParam());
    const DeviceButton lowerTrim = IsDn7() ? kDn7Alone[3] : kDv7Alone[0];
    const DeviceButton upperTrim = IsDn7() ? kDn7Alone[4] : kDv7Alone[1];
    const DeviceButton simulation = IsDn7() ? kPressureSimulation : kTemperatureSimulation;
    // The buttons are held by reference, so the three copies above must outlive this list.
    const struct {
        const DeviceButton& button;
        Situation situation;
        bool acknowledges;
    } cases[] = {
        {simulation, Obeys, false}, {simulation, Refuses, true}, {lowerTrim, Obeys, false},
        {lowerTrim, Refuses, true}, {upperTrim, Obeys, false},   {upperTrim, Refuses, false},
    };
    for (const auto& [button, situation, acknowledges] : cases) {
        SCOPED_TRACE(FormatText("%s %d", button.page, situation));
        // A fresh transmitter for each case, since a status left by a refusal would otherwise
        // carry over into the next one.
        transmitter = MakeTransmitter(Name());
        requests.clear();
        ClickIn(button, situation);
        // 48 without data is the request looked for; how often it is sent does not matter.
        EXPECT_EQ(std::ranges::count(requests, "48") > 0, acknowledges);
    }
}

// What is simulated has a unit, but is nobody's setting.
TEST_P(Buttons, LeaveAUnitThatNobodyHasToldToTheDevice) {
    constexpr DWORD kTemperatureUnit = 331;
    const DWORD unit = IsDn7() ? kPressureUnit : kTemperatureUnit;
    Connect(GetParam());
    transmitter = MakeTransmitter(Name());
    ParInfo info;
    // The attributes are read first and the flag is added to them, so the other status bits of the
    // unit are kept.
    parameters->GetParamAttributes(unit, PA_STATUS, &info);
    info.m_dwStatus |= PS_NOT_TOLD;
    parameters->SetParamAttributes(unit, PA_STATUS, info);
    ClickIn(IsDn7() ? kPressureSimulation : kTemperatureSimulation, Obeys);
    parameters->GetParamAttributes(unit, PA_STATUS, &info);
    // The simulated value is sent with this unit. If that cleared the flag, a unit nobody chose
    // would from then on pass for a setting.
    EXPECT_TRUE(info.m_dwStatus & PS_NOT_TOLD);
}

TEST_P(Buttons, SayWhenThePageGoesAndTheOutputIsStillFixed) {
    Connect(GetParam());
    transmitter = MakeTransmitter(Name());
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    Click(page, 6138);
    // The output is fixed by now. The device falls silent and the line is lost, so hiding the page
    // cannot end the test, and the user must get exactly one warning.
    transmitter->Configure(std::vector<std::string>{"silent"});
    LoseLine();
    // Drops what the lost line itself has reported, so that the comparison below sees just the
    // messages caused by hiding the page.
    TakeMessages();
    page.object->Show(SW_HIDE);
    EXPECT_FALSE(Measures(Quantity()));
    EXPECT_THAT(TakeMessages(), testing::ElementsAre(kMayStillRun));
}

// Each test runs for both device types and carries the device name instead of a number: 0 becomes
// Dn7 and 1 becomes Dv7.
INSTANTIATE_TEST_SUITE_P(Device, Buttons, testing::Values(0, 1),
                         [](const auto& device) { return device.param ? "Dv7" : "Dn7"; });
