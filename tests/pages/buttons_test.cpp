// Every button that commands the device, with one that obeys, refuses, loses its answers or the line. What
// the user is told must be true, and the device must measure again when the page looks idle.

#include "tests/pages/page_fixture.h"

namespace {

constexpr UINT kTransactionFailed = 840;

struct DeviceButton {
    const char* page;
    int button;
    int field = 0;  // to be filled before
    const char* entered = "";
    UINT done = 0, failed = kTransactionFailed;  // messages
};

constexpr DeviceButton kCurrentSimulation{"menu_s_stromsimulation", 4371, 6066, "12"},
    kPressureSimulation{"menu_s_drucksimulation", 4368, 6059, "1"},
    kTemperatureSimulation{"menu_s_temperatursimulation", 4368, 6059, "20"};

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
    {"menu_s_Squawk", 4377},
};
constexpr DeviceButton kDn7Alone[] = {
    {"menu_s_pressure_pointer", 4475, 0, "", 0, 926},
    {"menu_s_Device_Nullpunkt", 4337, 0, "", 817, 816},
    {"menu_s_Device_Lage", 4348, 0, "", 818, 819},
    {"menu_s_Device_untererAbgleich", 6018, 6014, "0.5", 820, 821},
    {"menu_s_Device_obererAbgleich", 6029, 6027, "10", 822, 823},
    kPressureSimulation,
};
constexpr DeviceButton kDv7Alone[] = {
    {"menu_s_Device_untererAbgleich_temp", 6018, 6014, "0.5", 820, 821},
    {"menu_s_Device_obererAbgleich_temp", 6029, 6027, "100", 822, 823},
    kTemperatureSimulation,
};
// clang-format on

enum Situation { Obeys, Refuses, AnswersAreLost, AnswersTooLate, LineIsLost };
constexpr const char* kSituations[] = {"obeys", "refuses", "answers are lost", "answers too late",
                                       "line is lost"};

class Buttons : public PageTest, public testing::WithParamInterface<int> {
protected:
    Buttons() {
        PlatformClock::SetSpeed(100);
        channel->answer = [this](int command, const std::string& data) { return AskDevice(command, data); };
    }
    ~Buttons() override { PlatformClock::SetSpeed(1); }

    bool IsOnline() {
        LONG state = 0;
        dtm.As<IqoFdtBaseDTM>()->GetDTMState(&state);
        return state == dsONLINE;
    }
    // Neither a value nor the output current is simulated.
    bool Measures() {
        return Tell({"show", "loop.fixed"}) == "nan" &&
               Tell({"show", IsDn7() ? "pressure.simulated" : "temperature.simulated"}) == "0";
    }
    bool IsDn7() const { return GetParam() == kDn7; }

    std::optional<std::string> AskDevice(int command, const std::string& data) {
        if (!transmitter) return Answer(command, data);
        auto told = Answer(command, data);
        if (!m_clicked || m_situation == Obeys || m_situation == Refuses) return told;
        if (m_situation == AnswersTooLate) {
            for (const ScriptedChannel::Request& request : std::exchange(channel->waiting, {})) {
                const auto& [answer, since] = m_late[request.command];
                if (GetTickCount() - since > kTimeout)
                    channel->Answer(request, answer);
                else
                    channel->waiting.push_back(request);
            }
            m_late[command] = {told.value_or(""), GetTickCount()};
        }
        if (m_situation == LineIsLost) LoseLine();
        return {};
    }
    void LoseLine() {
        channel->connect = ScriptedChannel::Connect::Refuse;
        channel->Abort();
    }
    std::vector<UINT> ClickIn(const DeviceButton& row, Situation situation) {
        const Page page = OpenOnline(row.page);
        if (row.field) page.Type(row.field, row.entered);
        if (situation == Refuses)
            for (const char* command :
                 {"6", "38", "42", "48", "59", "66", "128", "133", "149", "152", "183", "190", "193"})
                Tell({"code", command, "7"});
        m_situation = situation;
        m_clicked = true;
        Click(page, row.button);
        std::vector<UINT> messages = TakeMessages();
        constexpr int kExplanation = 6130;  // of the trim of the current, which tells it there
        if (page.Text(kExplanation) == ToUtf8(LoadUserMessage(dtm.dtm, kTransactionFailed).View()))
            messages.push_back(kTransactionFailed);
        m_clicked = false;
        Tell({"healthy"});
        channel->waiting.clear();
        channel->connect = ScriptedChannel::Connect::Accept;
        if (!IsOnline()) {
            Pause(10000);  // it may restart
            if (dtm.ReleaseCommunication()) dtm.SetCommunication(channel);
        }
        for (int i = 0; i < 10000 && !IsOnline(); ++i) Pause(100);
        EXPECT_TRUE(IsOnline());
        page.object->Show(SW_HIDE);
        return messages;
    }

private:
    static constexpr DWORD kTimeout = 5000;  // of the DTM

    Situation m_situation = Obeys;
    bool m_clicked = false;
    std::map<int, std::pair<std::string, DWORD>> m_late;  // answers, and when they were asked for
};

}  // namespace

TEST_P(Buttons, TellTheTruthAndLeaveNothingSimulated) {
    Connect(GetParam());
    std::vector<DeviceButton> rows(std::begin(kBothDevices), std::end(kBothDevices));
    if (IsDn7())
        rows.insert(rows.end(), std::begin(kDn7Alone), std::end(kDn7Alone));
    else
        rows.insert(rows.end(), std::begin(kDv7Alone), std::end(kDv7Alone));
    for (const DeviceButton& row : rows) {
        for (const Situation situation : {Obeys, Refuses, AnswersAreLost, AnswersTooLate, LineIsLost}) {
            SCOPED_TRACE(FormatText("%s %d: %s", row.page, row.button, kSituations[situation]));
            transmitter = MakeTransmitter(IsDn7() ? "Dn7" : "Dv7");
            const std::vector<UINT> messages = ClickIn(row, situation);
            const auto isTold = [&](UINT text) { return std::ranges::count(messages, text) > 0; };
            EXPECT_EQ(isTold(row.failed), situation != Obeys);
            EXPECT_EQ(isTold(row.done), row.done && situation == Obeys);
            EXPECT_TRUE(Measures());
        }
    }
}

TEST_P(Buttons, EndWhatTheLostLineHasLeftRunning) {
    Connect(GetParam());
    for (const DeviceButton& row :
         {kCurrentSimulation, IsDn7() ? kPressureSimulation : kTemperatureSimulation}) {
        transmitter = MakeTransmitter(IsDn7() ? "Dn7" : "Dv7");
        bool wasRunning = false;
        // The user reads what is simulated.
        frame->react = [&](const std::string& notice) {
            if (!notice.starts_with("UserDialog") || wasRunning) return;
            wasRunning = !Measures();
            LoseLine();
        };
        EXPECT_THAT(ClickIn(row, Obeys), testing::Contains(row.failed)) << row.page;
        EXPECT_TRUE(wasRunning && Measures()) << row.page;
        frame->react = nullptr;
    }
}

INSTANTIATE_TEST_SUITE_P(Device, Buttons, testing::Values(0, 1),
                         [](const auto& device) { return device.param ? "Dv7" : "Dn7"; });
