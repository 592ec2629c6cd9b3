// Every button of the pages, with a device that obeys, refuses, stays silent, answers too late or is cut off.

#include "tests/level/page_fixture.h"
#include "tests/toolkit/fixtures/ButtonsOf.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/PageMessages.h"

using testing::Contains;
using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {

using Texts = std::vector<UINT>;

// The values index kSituations, so both lists must keep the same order.
enum Situation { Obeys, Refuses, Silent, TooLate, LineLost };
constexpr const char* kSituations[] = {"Obeys", "Refuses", "Silent", "TooLate", "LineLost"};

// One click and what it must lead to. The texts are message ids: the questions come first, then
// either done or failed.
struct Button {
    const char* page;
    int control;
    // Written as command, slash and data in hex, and compared as a beginning. An entry shows up at
    // its end: 0.1 becomes the float 3DCCCCCD, and 500 in the maintenance timer becomes 01F4.
    std::string_view request;  // the command that must reach the device, with its data
    Texts questions;           // before it
    Texts done, failed;
    // 0 means that nothing is typed before the click.
    int field = 0;  // takes an entry first
    const char* entry = "";
};

// clang-format off
const Button kBoth[] = {
    {"menu_s_Device_NodeAddress", 4317, "6/0501", {}, {}, {840}, 4309, "5"},
    {"menu_s_Device_request_respose", 4328, "59/07", {}, {815}, {840}, 4324, "7"},
    {"menu_s_Device_Nullpunkt", 4337, "52/00", {}, {817}, {816}},
    {"menu_s_Device_Lage", 4348, "128/0002", {}, {818}, {819}},
    {"menu_s_Device_untererAbgleich", 6018, "82/0001073DCCCCCD", {}, {820}, {821}, 6014, "0.1"},
    {"menu_s_Device_obererAbgleich", 6029, "82/0002073F666666", {}, {822}, {823}, 6027, "0.9"},
    {"menu_s_device_reset", 4362, "41", {829}, {831}, {830}},
    {"menu_s_device_reset", 4363, "42", {833}, {836}, {834}},
    {"menu_s_device_reset", 4364, "183", {837, 838}, {839}, {840}},
    {"menu_s_device_reset", 4365, "38", {}, {}, {840}},
    {"menu_s_geraetezustand", 6105, "48", {}, {}, {840}},
    {"menu_s_fehlerspeicher", 6121, "149", {}, {}, {840}},
    {"menu_s_drucksimulation", 4368, "79/0001073F000000", {}, {}, {840}, 6059, "0.5"},
    {"menu_s_stromsimulation", 4371, "66/002741400000", {}, {}, {840}, 6066, "12"},
    {"menu_s_wartungstimer", 6079, "169/003501F4", {}, {}, {840}, 6075, "500"},
    {"menu_s_wartungstimer", 6080, "169/0135", {}, {}, {840}},
    {"menu_s_Squawk", 4377, "72/01", {}, {814}, {840}},
    {"menu_s_pressure_pointer", 4475, "133/00", {}, {}, {926}},
    {"menu_s_pressure_pointer", 4501, "133/01", {}, {}, {1025}},
    {"menu_s_pressure_pointer", 4508, "133/05", {}, {}, {1029}},
};
// Added to the common buttons only when the level device is connected. The entry 2 appears in the
// requests as the float 40000000.
const Button kLevelOnly[] = {
    {"menu_s_simulation_height", 4369, "79/02012D40000000", {}, {}, {840}, 6180, "2"},
    {"menu_s_simulation_volume", 4370, "79/03012940000000", {}, {}, {840}, 6206, "2"},
    {"menu_s_simulation_weight", 4372, "79/04013D40000000", {}, {}, {840}, 6232, "2"},
    {"menu_s_pressure_pointer", 4480, "133/02", {}, {}, {1026}},
    {"menu_s_pressure_pointer", 4487, "133/03", {}, {}, {1027}},
    {"menu_s_pressure_pointer", 4494, "133/04", {}, {}, {1028}},
};
// clang-format on

class Commands : public LevelPageTest {
protected:
    Commands() { PlatformClock::SetSpeed(1000); }
    // The speed belongs to the clock and not to this object, so it has to be set back for the
    // tests that follow.
    ~Commands() override { PlatformClock::SetSpeed(1); }

    std::optional<std::string> Execute(int command, const std::string& data) override {
        const std::string request = std::to_string(command) + "/" + data;
        // An empty text would fit every request, so it stands for no refusal. The simulated device
        // does not get to see a refused request.
        if (!refused.empty() && request.starts_with(refused)) {
            channel->responseCodes[command] = 5;
            return "";
        }
        // An answer that has missed its time comes while the next one is awaited.
        if (m_late && m_situation == Obeys)
            channel->Answer(channel->waiting.back(), *std::exchange(m_late, {}));
        const bool isTheOne = command == m_troubled;
        // The line breaks before the device gets the command, so nothing is carried out. With
        // TooLate the device does carry it out and only the answer is held back.
        if (isTheOne && m_situation == LineLost) {
            channel->Abort();
            return {};
        }
        const auto answer = LevelTest::Execute(command, data);
        // The device has already acted, but the DTM has no answer yet. The function is taken out
        // before it is called, so requests that it causes itself do not start it again.
        if (react && request.starts_with(reactTo)) std::exchange(react, nullptr)();
        if (!isTheOne || m_situation != TooLate) return answer;
        // Only the first answer is held back. A repetition of the command is answered normally.
        m_troubled = -1;
        m_late = answer;
        return {};
    }
    // From now on, for the command of this button.
    void Disturb(const Button& button, Situation situation) {
        const std::string command(button.request.substr(0, button.request.find('/')));
        m_situation = situation;
        // Refusal and silence are left to the simulated device, which is told the command number,
        // for example "code 82 5" for the request 82/0001073DCCCCCD. Only the other two need
        // Execute.
        m_troubled = situation == TooLate || situation == LineLost ? std::stoi(command) : -1;
        if (situation == Refuses) Tell("code " + command + " 5");
        if (situation == Silent) Tell("silent " + command);
    }
    // Something that runs until it is ended.
    static bool Begins(const Button& button) {
        return std::ranges::any_of(std::initializer_list<std::string_view>{"66/", "72/", "79/"},
                                   [&](auto command) { return button.request.starts_with(command); });
    }
    void EndDisturbance() {
        m_situation = Obeys;
        m_troubled = -1;
        Tell("healthy");
    }
    // As a frame does after it has lost the line.
    void Reconnect() {
        // The order is fixed: the DTM has to report that it is prepared before the line is taken
        // away, and only then does it get the channel again.
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.dtm->PrepareToReleaseCommunication(&done);
        ASSERT_TRUE(done && frame->WaitFor("OnPreparedToReleaseCommunication"));
        ASSERT_TRUE(dtm.ReleaseCommunication());
        ASSERT_TRUE(dtm.SetCommunication(channel));
        const auto page = OpenOnline("menu_s_device_reset");  // reads when the device is checked
        Release(page);
    }
    bool IsOnline() {
        LONG state = 0;
        dtm.As<IqoFdtBaseDTM>()->GetDTMState(&state);
        return state == dsONLINE;
    }
    // What the device does that the user has not asked for, or has ended.
    std::string LeftBehind() {
        std::string left;
        if (Tell("show loop.fixed") != "nan") left += "fixed current ";
        std::istringstream cells(Tell("cells .simulated"));
        for (std::string line; std::getline(cells, line);)
            if (!line.ends_with(" 0")) left += line;
        return left;
    }

    // Those that write, without those of the cyclic update.
    std::vector<std::string> Currents() const {
        std::vector<std::string> sent;
        for (const std::string& request : requests)
            for (const char* command : {"40/", "66/", "67/", "68/"})
                if (request.starts_with(command)) sent.push_back(request);
        return sent;
    }

    std::string refused;          // how the request begins
    std::function<void()> react;  // once, while the DTM waits for the answer to this request
    // An empty text fits every request, so react should be set only together with a text here.
    std::string reactTo;

private:
    Situation m_situation = Obeys;
    // -1 fits no command and means that Execute disturbs nothing.
    int m_troubled = -1;  // command
    std::optional<std::string> m_late;
};

// The first value chooses the device, 0 for level and 1 for pressure, the second the situation.
// This gives names such as LevelSilent.
class Buttons : public Commands, public testing::WithParamInterface<std::tuple<int, Situation>> {};
INSTANTIATE_TEST_SUITE_P(, Buttons,
                         testing::Combine(testing::Values(0, 1),
                                          testing::Values(Obeys, Refuses, Silent, TooLate, LineLost)),
                         [](const auto& test) {
                             return std::string(std::get<0>(test.param) ? "Pressure" : "Level") +
                                    kSituations[std::get<1>(test.param)];
                         });

}  // namespace

TEST_P(Buttons, TellWhatTheDeviceHasDone) {
    const auto [device, situation] = GetParam();
    std::vector<Button> buttons(std::begin(kBoth), std::end(kBoth));
    if (device == kLevel) buttons.insert(buttons.end(), std::begin(kLevelOnly), std::end(kLevelOnly));
    Connect(device);
    for (const Button& button : buttons) {
        SCOPED_TRACE(std::string(button.page) + " " + std::to_string(button.control));
        const Page page = OpenOnline(button.page);
        if (button.field) page.Type(button.field, button.entry);
        // Opening the page and typing may leave notices and requests of their own. What is checked
        // below should come from the click.
        frame->Take();
        requests.clear();
        // Only now, because opening the page talks to the device as well.
        Disturb(button, situation);
        Click(page, button.control);
        Texts expected = button.questions;
        const bool mayRun = Begins(button) && (situation == Silent || situation == LineLost);
        // For the button 4362 this gives 829 and 831 if the device obeys, and 829 and 830 if it
        // refuses. For 79/ a silent device or a lost line gives kMayStillRun instead, while an
        // answer that is too late counts as failed.
        const Texts end = situation == Obeys ? button.done : mayRun ? Texts{kMayStillRun} : button.failed;
        expected.insert(expected.end(), end.begin(), end.end());
        EXPECT_THAT(TakeMessages(), ElementsAreArray(expected));
        EXPECT_THAT(requests, Contains(testing::StartsWith(button.request)));
        // The device must be well again before the page closes, so that whatever still runs can be
        // ended. LeftBehind checks this below.
        EndDisturbance();
        Release(page);
        if (situation == LineLost) Reconnect();
        EXPECT_EQ(LeftBehind(), "");
    }
}

TEST_F(Commands, TrimInTheUnitThatTheUserSees) {
    constexpr DWORD kPressureLimits = 10119;
    constexpr char kMillibar[] = "131 0008";
    Connect();
    Command(kMillibar);
    ASSERT_TRUE(ReadDevice(dtm.dtm, kPressureLimits, "00"));
    Tell("silent 80");  // it tells the unit as well
    const Page page = OpenOnline("menu_s_Device_obererAbgleich");
    EXPECT_EQ(page.Text(6028), "mbar");
    page.Type(6027, "500");
    Click(page, 6029);
    // 500 is the float 43FA0000. The byte before it is the 08 set by kMillibar, where the same
    // button in kBoth sends 07.
    EXPECT_THAT(requests, Contains("82/00020843FA0000"));
}

// The device goes on simulating, and the user has to know it.
TEST_F(Commands, SayThatASimulationGoesOn) {
    Connect();
    const struct {
        const char* page;
        int field, button;
        // Fits only the request that ends the simulation. The start, such as 79/0001, still
        // succeeds, so the device is really left running.
        const char* refused;
    } cases[] = {
        {"menu_s_drucksimulation", 6059, 4368, "79/0000"},
        {"menu_s_simulation_height", 6180, 4369, "79/0200"},
        {"menu_s_stromsimulation", 6066, 4371, "40/"},
    };
    for (const auto& each : cases) {
        const Page page = OpenOnline(each.page);
        page.Type(each.field, "5");
        frame->Take();
        refused = each.refused;
        Click(page, each.button);
        EXPECT_THAT(TakeMessages(), ElementsAre(kMayStillRun)) << each.page;
        // Has to be lifted before the page closes, or the end would be refused there too.
        refused.clear();
        Release(page);
    }
}

namespace {

// 6138 goes on, 6137 sends the measured current, 6139 cancels; 6130 explains, 6135 takes the current.
enum Trim { Explanation = 6130, Measured = 6135, Send = 6137, Next = 6138, Cancel = 6139 };
// The last eight digits are the current as a float: 40800000 is 4, 41A00000 is 20. Ending takes
// two requests, first 0 mA and then the release.
constexpr char kFix4[] = "66/002740800000", kFix20[] = "66/002741A00000";
constexpr char kFix0[] = "66/002700000000", kRelease[] = "40/00000000";

}  // namespace

TEST_F(Commands, TrimTheCurrentOutputStepByStep) {
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    const std::string start = page.Text(Explanation);
    Click(page, Next);
    // A comma is accepted as well as a point: 4,012 arrives as 4080624E, and 19.9 below as
    // 419F3333.
    page.Type(Measured, "4,012");
    Click(page, Send);
    Click(page, Next);
    Click(page, Next);
    page.Type(Measured, "");
    // Without a number there is nothing to send.
    EXPECT_FALSE(IsWindowEnabled(page.Control(Send)));
    page.Type(Measured, "19.9");
    Click(page, Send);
    Click(page, Next);
    Click(page, Next);
    EXPECT_THAT(Currents(),
                ElementsAre(kFix4, "67/00274080624E", kFix20, "68/0027419F3333", kFix0, kRelease));
    EXPECT_EQ(page.Text(Explanation), start);
    EXPECT_EQ(LeftBehind(), "");
}

// Whatever ends the trim: the output follows the measured value again, and the page begins anew.
TEST_F(Commands, ReleaseTheOutputWhenTheTrimEndsEarly) {
    const auto cancel = [&](const Page& page) { Click(page, Cancel); };
    const struct {
        const char* what;
        const char* refused;
        const char* during;  // this request `end` comes; otherwise after the last step
        // Clicks on Next: the first fixes 4 mA, the third 20 mA.
        int steps;
        // Empty where the refusal itself ends the trim.
        std::function<void(const Page&)> end;
    } cases[] = {
        {"4 mA refused", kFix4, "", 1, {}},
        {"20 mA refused", kFix20, "", 3, {}},
        {"cancelled", "", "", 1, cancel},
        {"cancelled while 4 mA are awaited", "", kFix4, 1, cancel},
        {"cancelled while 20 mA are awaited", "", kFix20, 3, cancel},
        {"hidden", "", "", 3, [](const Page& page) { page.object->Show(SW_HIDE); }},
        {"the DTM goes offline", "", "", 3,
         [&](const Page&) {
             VARIANT_BOOL done = VARIANT_FALSE;
             dtm.dtm->PrepareToReleaseCommunication(&done);
             EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
         }},
    };
    Connect();
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const Page page = OpenOnline("menu_s_transmitter_loop_test");
        const std::string start = page.Text(Explanation);
        requests.clear();
        refused = each.refused;
        reactTo = each.during;
        // Comes in the middle of the click that sends this request, before the DTM has its answer.
        if (!reactTo.empty()) react = [&] { each.end(page); };
        for (int i = 0; i < each.steps; ++i) Click(page, Next);
        if (reactTo.empty() && each.end) each.end(page);
        const auto sent = Currents();
        if (sent != std::vector<std::string>{kFix4}) {  // refused: there is nothing to release
            // At least 4 mA, 0 mA and the release. The last two must close the list, whatever was
            // sent before them.
            ASSERT_GE(sent.size(), 3u);
            EXPECT_EQ(sent[sent.size() - 2] + " " + sent.back(), std::string(kFix0) + " " + kRelease);
        }
        EXPECT_EQ(page.Text(Explanation), start);
        // The last case leaves the DTM offline, and then the trim must not be started again. A
        // case added after it would begin without a connection.
        EXPECT_EQ(IsWindowEnabled(page.Control(Next)) != FALSE, IsOnline());
        EXPECT_EQ(LeftBehind(), "");
        Release(page);
    }
}

// 0 mA stands for the end. What the device tells of its current in between must not take its place.
TEST_F(Commands, ReleaseTheOutputAlthoughItsCurrentIsRead) {
    constexpr DWORD kLoopCurrent = 856;
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    Click(page, Next);
    reactTo = kFix0;
    // Puts 4 mA into the data set while the answer to 0 mA is awaited, as a reading of the device
    // would. The release must still follow.
    react = [&] { SetOnlineValueFloat(parameters, 4, kLoopCurrent); };
    Click(page, Cancel);
    EXPECT_EQ(Currents().back(), kRelease);
    EXPECT_EQ(LeftBehind(), "");
}

using RunningCommands = ButtonsOf<LevelPageTest>;

TEST_F(RunningCommands, EndOnEveryWay) {
    Connect();
    // After the button come the cell of the simulated device to watch and its value at rest, which
    // is "nan" for the current and "0" for the others.
    constexpr RunningButton kRunning[] = {
        {{"menu_s_simulation_height", 4369, 6180, "2"}, "height.simulated", "0"},
        {{"menu_s_stromsimulation", 4371, 6066, "12"}, "loop.fixed", "nan"},
        {{"menu_s_Squawk", 4377}, "device.squawk", "0"},
    };
    EndOnEveryWay(kRunning, "Dq7-Level");
}

// Who may only look can still let the current go.
TEST_F(Commands, TrimNothingWithoutTheRightToWrite) {
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    Click(page, Next);
    EXPECT_TRUE(IsWindowEnabled(page.Control(Send)));
    // Mind the value: false takes the right to write away and true gives it back, although the
    // name suggests the opposite.
    page.Message(AXM_DATA_SET_LOCKED, CComVariant(false));
    EXPECT_FALSE(IsWindowEnabled(page.Control(Next)));
    EXPECT_FALSE(IsWindowEnabled(page.Control(Send)));
    Click(page, Cancel);
    EXPECT_EQ(LeftBehind(), "");
    // Cancel has put the page back to its start, where Next is normally free. The missing right
    // must still hold it back.
    EXPECT_FALSE(IsWindowEnabled(page.Control(Next)));
    page.Message(AXM_DATA_SET_LOCKED, CComVariant(true));
    EXPECT_TRUE(IsWindowEnabled(page.Control(Next)));
}
