// Pages whose buttons command the device, with one that obeys, refuses or stays silent.

#include "family/pages/PageCommands.h"
#include "frame/Hex.h"
#include "frame/transmitters/Transmitter.h"
#include "tests/pages/page_fixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Texts = std::vector<UINT>;
using Requests = std::vector<std::string>;

// Stands in place of a response code: Refuse takes -1 as no answer at all, a positive number as
// the code to answer with, and 0 as a device that obeys.
constexpr int kSilent = -1;
// The 27 is the unit mA. The last four bytes are a NaN when read as an IEEE float, so this request
// names no current.
constexpr char kEndOfFixedCurrent[] = "66/00277FA00000";

// Joins the channel to a Dn7 made by MakeTransmitter. What the DTM sends is noted in requests,
// shown to react, then executed by the device, whose answer goes back. A test sets a fault with
// Refuse, works the page and compares Writes with what should have been sent.
class CommandPages : public PageTest {
protected:
    CommandPages() {
        // The speed is shared by the whole process, so the destructor sets it back to 1 for the
        // tests that follow.
        PlatformClock::SetSpeed(100);
        channel->answer = [this](int command, const std::string& data) -> std::optional<std::string> {
            // Noted before the device executes it, so a request that stays unanswered is listed
            // too. Without data the number stands alone, with no slash, and Writes passes over it.
            requests.push_back(std::to_string(command) + (data.empty() ? "" : "/" + data));
            // Runs while the sender is still waiting, which lets a test click or hide something in
            // the middle of a command.
            if (react) react(command);
            const HartAnswer answer = device->Execute(static_cast<BYTE>(command), BytesFromHex(data));
            channel->responseCodes[command] = answer.responseCode;
            // An empty optional means that no answer came. A refusal is still an answer: its code
            // goes through responseCodes and its data is returned.
            return answer.answered ? std::optional(HexFromBytes(answer.data)) : std::nullopt;
        };
    }
    ~CommandPages() override { PlatformClock::SetSpeed(1); }

    // Starts from "healthy" and then sets at most one fault, so Refuse(0, 0) just makes the device
    // obey again.
    void Refuse(int command, int code) {
        device->Configure(std::vector<std::string>{"healthy"});
        const std::string number = std::to_string(command);
        if (code == kSilent) device->Configure(std::vector<std::string>{"silent", number});
        if (code > 0) device->Configure(std::vector<std::string>{"code", number, std::to_string(code)});
    }
    // The commands that write, without those of the cyclic update.
    Requests Writes() {
        Requests writes;
        // The slash closes the number: "6/" matches "6/0501" but not "66/002741400000".
        for (const std::string& request : requests)
            for (const char* command : {"6/", "59/", "66/", "67/", "68/", "190/", "193/"})
                if (request.starts_with(command)) writes.push_back(request);
        return writes;
    }

    std::unique_ptr<Transmitter> device = MakeTransmitter("Dn7");
    // Gets the number of the command before the device does. While it is empty, nothing steps in.
    std::function<void(int)> react;
};

}  // namespace

TEST_F(CommandPages, TellTheTruthAboutWhatTheDeviceDid) {
    Connect();
    // The text entered goes into field and button is clicked, while the device answers command
    // with code. Both writes and messages are compared whole and in order, so an empty list means
    // that nothing may be sent or said.
    struct Case {
        const char* page;
        int field;
        const char* entered;
        int button;
        int command, code;
        Requests writes;
        Texts messages;
    };
    // Values travel as IEEE floats with the high byte first: 0.5 is 3F000000, 1 is 3F800000 and 12
    // is 41400000. Text that is no value or out of range, such as "x", "300" or "nan", sends
    // nothing. A refused start needs no end, but after a lost answer the end is sent three times
    // before kMayStillRun is shown.
    const Case cases[] = {
        {"menu_s_Device_NodeAddress", 4309, "5", 4317, 0, 0, {"6/0501"}, {}},
        {"menu_s_Device_NodeAddress", 4309, "100", 4317, 0, 0, {}, {}},
        {"menu_s_Device_NodeAddress", 4309, "x", 4317, 0, 0, {}, {}},
        {"menu_s_Device_request_respose", 4324, "7", 4328, 0, 0, {"59/07"}, {815}},
        {"menu_s_Device_request_respose", 4324, "7", 4328, 59, 5, {"59/07"}, {840}},
        {"menu_s_Device_request_respose", 4324, "300", 4328, 0, 0, {}, {}},
        {"menu_s_Device_untererAbgleich", 6014, "0.5", 6018, 0, 0, {"193/0101073F000000"}, {820}},
        {"menu_s_Device_untererAbgleich", 6014, "0.5", 6018, 193, 5, {"193/0101073F000000"}, {821}},
        {"menu_s_Device_untererAbgleich", 6014, "0.5", 6018, 193, kSilent, {"193/0101073F000000"}, {821}},
        {"menu_s_drucksimulation",
         6059,
         "1",
         4368,
         0,
         0,
         {"190/0101073F80000080", "190/0100073F80000080"},
         {}},
        {"menu_s_drucksimulation", 6059, "1", 4368, 190, 5, {"190/0101073F80000080"}, {840}},
        // It may simulate although its answer was lost.
        {"menu_s_drucksimulation",
         6059,
         "1",
         4368,
         190,
         kSilent,
         {"190/0101073F80000080", "190/0100073F80000080", "190/0100073F80000080", "190/0100073F80000080"},
         {kMayStillRun}},
        {"menu_s_stromsimulation", 6066, "12", 4371, 0, 0, {"66/002741400000", kEndOfFixedCurrent}, {}},
        {"menu_s_stromsimulation", 6066, "12", 4371, 66, 5, {"66/002741400000"}, {840}},
        {"menu_s_stromsimulation", 6066, "nan", 4371, 0, 0, {}, {}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(std::string(each.page) + " " + each.entered + ", command " +
                     std::to_string(each.command) + " answered with " + std::to_string(each.code));
        // The page has to open against a device that obeys. The fault is set after typing, so that
        // it meets the button's command and not the reading before it.
        Refuse(0, 0);
        const Page page = OpenOnline(each.page);
        page.Type(each.field, each.entered);
        Refuse(each.command, each.code);
        // Writes is compared as a whole below, so nothing from opening the page may be left in it.
        Forget();
        Click(page, each.button);
        EXPECT_EQ(Writes(), each.writes);
        Texts messages;
        for (const UINT id : TakeMessages()) messages.push_back(id);
        EXPECT_EQ(messages, each.messages);
        // Hiding a page can itself send a command, as the loop test shows, so the device must obey
        // again first.
        Refuse(0, 0);
        page.object->Show(SW_HIDE);
    }
}

// 6138 goes on, 6137 sends the measured current, 6139 cancels.
TEST_F(CommandPages, TrimTheCurrentOutputAndLetItGo) {
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    // The first step fixes the output at 4 mA: 40800000 is 4.0 as a float, after the unit 27.
    Click(page, 6138);
    EXPECT_THAT(Writes(), ElementsAre("66/002740800000"));
    page.Type(6135, "4.012");
    Click(page, 6137);
    // 4080624E is 4.012, the current typed as measured, sent with command 67 instead of 66.
    EXPECT_EQ(Writes().back(), "67/00274080624E");
    // This text can be read as a float but is not finite, so the button that would send it is
    // switched off.
    page.Type(6135, "inf");
    EXPECT_FALSE(IsWindowEnabled(page.Control(6137)));
    // Two more steps lead on to the upper point, 20 mA, which is 41A00000.
    Click(page, 6138);
    Click(page, 6138);
    EXPECT_EQ(Writes().back(), "66/002741A00000");
    // Nobody has cancelled, so hiding must release the output, or it would stay at 20 mA.
    page.object->Show(SW_HIDE);
    EXPECT_EQ(Writes().back(), kEndOfFixedCurrent);
}

TEST_F(CommandPages, LetTheCurrentGoBeforeTheFrameDisconnects) {
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    Click(page, 6138);
    VARIANT_BOOL done = VARIANT_FALSE;
    // The call returns before the release is finished. The frame hears of the end through
    // OnPreparedToReleaseCommunication, and the current must have been let go by then, while
    // commands can still be sent.
    EXPECT_EQ(dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
    EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
    EXPECT_EQ(Writes().back(), kEndOfFixedCurrent);
}

TEST_F(CommandPages, LetTheCurrentGoWhenTheirWindowIsTakenAway) {
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    Click(page, 6138);
    EXPECT_EQ(Writes().back(), "66/002740800000");
    // The window goes first here, without the page being hidden or deactivated, so the end of the
    // fixed current can't depend on either of those calls.
    DestroyWindow(page.window);
    Release(page);
    EXPECT_EQ(Writes().back(), kEndOfFixedCurrent);
}

TEST_F(CommandPages, SayWhatIsSimulated) {
    // Texts fill the places in order. A place with no text left stays as it is, and the doubled
    // percent sign becomes a single one.
    EXPECT_EQ(FillPlaces(u"%s %s, 100 %%, %s", {u"1.50", u"bar"}), u"1.50 bar, 100 %, %s");
    // A number goes into the first place made for one, in the format given there: 12 with %.2f
    // becomes 12.00. The second such place stays.
    EXPECT_EQ(FillPlaces(u"set to  %.2f mA %f", {}, 12), u"set to  12.00 mA %f");
    Connect();
    const Page page = OpenOnline("menu_s_drucksimulation");
    page.Type(6059, "1");
    Click(page, 4368);
    EXPECT_THAT(frame->Take(), testing::Contains(testing::HasSubstr("Pressure is set to 1.000 bar.")));
}

TEST_F(CommandPages, EndTheTrimAtOnceWhileAStepWaits) {
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    // Cancels inside the first 66, before the device has executed it, so that the step is still
    // waiting when the trim is ended.
    react = [&](int command) {
        if (command != 66) return;
        react = nullptr;
        Click(page, 6139);
    };
    Click(page, 6138);
    // The end must be the last write: a step that went on after the cancel would fix the current
    // again.
    EXPECT_EQ(Writes().back(), kEndOfFixedCurrent);
    EXPECT_FALSE(IsWindowVisible(page.Control(6135)));
    // The page is back at its start, and the trim can be begun anew.
    EXPECT_TRUE(IsWindowEnabled(page.Control(6138)));
}

TEST_F(CommandPages, SayThatTheCurrentMayStillBeFixed) {
    Connect();
    const Page page = OpenOnline("menu_s_transmitter_loop_test");
    Click(page, 6138);
    // From here on 66 goes unanswered, so the page can't learn whether the cancel reached the
    // device.
    Refuse(66, kSilent);
    Click(page, 6139);
    // The text must go on naming the 4 mA, since nothing has confirmed that they ended.
    EXPECT_THAT(page.Text(6130), testing::HasSubstr("Current is set to 4.00 mA."));
    EXPECT_THAT(TakeMessages(), ElementsAre(kMayStillRun));
}
