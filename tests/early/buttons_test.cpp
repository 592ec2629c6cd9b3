// Every button that commands the device, with one that obeys, refuses, loses its answers or the line. What
// the user is told must be true, and the device must measure again when the page looks idle.

#include "tests/early/page_fixture.h"

namespace {

struct DeviceButton {
    const char* page;
    int button;
    UINT done = 0, failed = 840;  // messages
    int field = 0;                // to be filled before
    const char* entered = "";
};

// clang-format off
constexpr DeviceButton kButtons[] = {
    {"menu_s_Device_NodeAddress", 4317, 0, 840, 4309, "0"},
    {"menu_s_Device_request_respose", 4328, 815, 840, 4324, "7"},
    {"menu_s_messbereich_begin", 6148},
    {"menu_s_messbereich_end", 6149},
    {"menu_s_Device_Nullpunkt", 4337, 817, 816},
    {"menu_s_Device_Lage", 4348, 818, 819},
    {"menu_s_Device_untererAbgleich", 6018, 820, 821, 6014, "0.1"},
    {"menu_s_Device_obererAbgleich", 6029, 822, 823, 6027, "0.6"},
    {"menu_s_transmitter_loop_test", 6138},
    {"menu_s_pressure_pointer", 4475, 0, 926},
    {"menu_s_sens_temp_pointer", 4486, 0, 1025},
    {"menu_s_device_reset", 4362, 831, 830},
    {"menu_s_device_reset", 4363, 836, 834},
    {"menu_s_device_reset", 4364, 839},
    {"menu_s_device_reset", 4365},
    {"menu_s_geraetezustand", 6105},
    {"menu_s_fehlerspeicher", 6121},
    {"menu_s_drucksimulation", 4368, 0, 840, 6059, "0.5"},
    {"menu_s_stromsimulation", 4371, 0, 840, 6066, "12"},
    {"menu_s_wartungstimer", 6079, 0, 840, 6075, "30"},
    {"menu_s_wartungstimer", 6080},
    {"menu_s_Squawk", 4377},
};
// clang-format on

enum Situation { Obeys, Refuses, AnswersAreLost, AnswersTooLate, LineIsLost };
constexpr const char* kSituations[] = {"obeys", "refuses", "answers are lost", "answers too late",
                                       "line is lost"};

class Dq7Buttons : public Dq7Pages {
protected:
    Dq7Buttons() {
        PlatformClock::SetSpeed(100);
        channel->answer = [this](int command, const std::string& data) { return AskDevice(command, data); };
    }
    ~Dq7Buttons() override { PlatformClock::SetSpeed(1); }

    bool IsOnline() {
        LONG state = 0;
        dtm.As<IqoFdtBaseDTM>()->GetDTMState(&state);
        return state == dsONLINE;
    }

    std::optional<std::string> AskDevice(int command, const std::string& data) {
        auto told = Answer(command, data);
        if (!m_clicked || m_situation == Obeys || m_situation == Refuses) return told;
        if (m_situation == AnswersTooLate) {
            for (const ScriptedChannel::Request& request : std::exchange(channel->waiting, {}))
                channel->Answer(request, m_late[request.command]);
            m_late[command] = told.value_or("");
        }
        if (m_situation == LineIsLost) {
            channel->connect = ScriptedChannel::Connect::Refuse;
            channel->Abort();
        }
        return {};
    }
    std::vector<UINT> ClickIn(const DeviceButton& row, Situation situation) {
        const Page page = OpenOnline(row.page);
        if (row.field) page.Type(row.field, row.entered);
        if (situation == Refuses)
            for (const char* command : {"6", "36", "37", "38", "41", "42", "48", "52", "59", "66", "72", "79",
                                        "82", "128", "133", "149", "169", "183"})
                Tell(std::string("code ") + command + " 7");
        m_situation = situation;
        m_clicked = true;
        Click(page, row.button);
        std::vector<UINT> messages = TakeMessages();
        if (page.Text(6130) == "Error during HART transaction") messages.push_back(840);  // told on the page
        m_clicked = false;
        Tell("healthy");
        channel->waiting.clear();
        channel->connect = ScriptedChannel::Connect::Accept;
        for (int i = 0; i < 100 && !IsOnline(); ++i) {  // as a frame does when the line is there again
            dtm.ReleaseCommunication();
            dtm.SetCommunication(channel);
            Pause(100);
        }
        EXPECT_TRUE(IsOnline());
        page.object->Show(SW_HIDE);
        return messages;
    }

private:
    Situation m_situation = Obeys;
    bool m_clicked = false;
    std::map<int, std::string> m_late;
};

}  // namespace

TEST_F(Dq7Buttons, TellTheTruthAndLeaveNothingSimulated) {
    Connect();
    for (const DeviceButton& row : kButtons) {
        for (const Situation situation : {Obeys, Refuses, AnswersAreLost, AnswersTooLate, LineIsLost}) {
            SCOPED_TRACE(FormatText("%s %d: %s", row.page, row.button, kSituations[situation]));
            PlugIn(0);
            const std::vector<UINT> messages = ClickIn(row, situation);
            const auto isTold = [&](UINT text) { return std::ranges::count(messages, text) > 0; };
            EXPECT_EQ(isTold(row.failed), situation != Obeys);
            EXPECT_EQ(isTold(row.done), row.done && situation == Obeys);
            if (situation == LineIsLost) continue;  // nothing can be ended any more
            EXPECT_EQ(Tell("show loop.fixed"), "nan");
            EXPECT_EQ(Tell("show pressure.simulated"), "0");
        }
    }
}
