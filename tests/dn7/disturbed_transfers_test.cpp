// Uploads and downloads of a whole DTM with a device on the line, disturbed at any moment.

#include <cmath>
#include <random>

#include "frame/Later.h"
#include "tests/dn7/device_fixture.h"
#include "toolkit/thread/DtmThreadEvents.h"

namespace {

// Lets a simulated transmitter answer the DTM and strikes once in the middle of a transfer. A test
// sets disturb and countdown, starts a transfer with Request, and judges the outcome by the
// notices that the frame has collected since the last Take.
class DisturbedTransfers : public Dn7Test {
protected:
    DisturbedTransfers() {
        PlatformClock::SetSpeed(50);
        transmitter = MakeTransmitter("Dn7");
        channel->answer = [this](int command, const std::string& data) { return AskDevice(command, data); };
    }
    // The clock is shared by all tests of the process, so its speed is put back even if the test
    // has failed.
    ~DisturbedTransfers() override { PlatformClock::SetSpeed(1); }

    std::optional<std::string> AskDevice(int command, const std::string& data) {
        // With a countdown of 2, two commands pass and the third is hit. The exchange empties
        // disturb before the old function runs, so commands that this function sets off cannot
        // trigger it again. If it returns false, the command is still answered as usual.
        if (disturb && countdown-- == 0 && std::exchange(disturb, nullptr)()) return {};
        return Execute(command, data);
    }
    // True when the DTM has taken the request on, which says nothing about how the transfer ends.
    bool Request(bool upload, const char16_t* invokeId) {
        const auto online = dtm.As<IDtmOnlineParameter>();
        const CComBSTR id(invokeId), path(u"");
        VARIANT_BOOL accepted = VARIANT_FALSE;
        return (upload ? online->UploadRequest(id, path, &accepted)
                       : online->DownloadRequest(id, path, &accepted)) == S_OK &&
               accepted;
    }
    size_t Count(std::string_view start) const {
        return std::ranges::count_if(frame->Notices(),
                                     [&](const auto& line) { return line.starts_with(start); });
    }

    std::function<bool()> disturb;  // true: the command gets no answer
    int countdown = 0;              // commands until then
};

}  // namespace

TEST_F(DisturbedTransfers, EndTruthfullyAndLeaveTheDtmUsable) {
    Configure();
    // Keeps the DTM online between the rounds.
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    ASSERT_TRUE(dtm.SetCommunication(channel));
    // A fixed seed, so a round that fails will meet the same countdown in the next run.
    std::mt19937 random(7);
    const auto cancel = [&] {
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.As<IDtmOnlineParameter>()->CancelAction(CComBSTR(u"T"), &done);
        return done != VARIANT_FALSE;
    };
    // Even rounds upload and odd ones download. Two rounds share a kind of disturbance, so 24
    // rounds go through the eight combinations three times.
    for (int round = 0; round < 24; ++round) {
        const bool upload = round % 2 == 0;
        const std::string finished = upload ? "OnUploadFinished(T, " : "OnDownloadFinished(T, ";
        bool cancelled = false;
        const struct {
            const char* what;
            std::function<bool()> act;
        } kinds[] = {
            {"silence", [] { return true; }},
            {"cancel",
             [&] {
                 // The command is answered all the same: the transfer must stop because of the
                 // cancel and not because the device is silent.
                 cancelled = cancel();
                 return false;
             }},
            {"lost line",
             [&] {
                 channel->Abort();
                 return true;
             }},
            {"another transfer",
             [&] {
                 // What becomes of the second request is left open. The first must still end with
                 // exactly one notice.
                 Request(upload, u"other");
                 return true;
             }},
        };
        // Round 5, for example, gives 5 / 2 % 4 = 2, a lost line during a download.
        const auto& [what, act] = kinds[round / 2 % 4];
        // From 0 to 19. The transfer must be longer than that, since one that is not hit would end
        // with -1 and fail the test.
        countdown = static_cast<int>(random() % 20);
        disturb = act;
        SCOPED_TRACE(
            FormatText("%s before command %d of %s", what, countdown, upload ? "an upload" : "a download"));
        frame->Take();
        ASSERT_TRUE(Request(upload, u"T"));
        // A cancelled transfer sends no notice that could be waited for, so the loop ends with the
        // cancel as well.
        for (int i = 0; i < 400 && !cancelled && !Count(finished); ++i) Pause(100);
        EXPECT_EQ(Count(finished + "-1"), 0u) << "success of a transfer that was broken off";
        // The frame hears of the end exactly once, or not at all if its cancel was accepted.
        EXPECT_EQ(Count(finished), cancelled ? 0u : 1u);

        // Once the line is sound again, so is the DTM.
        disturb = nullptr;
        frame->Take();
        ASSERT_TRUE(Request(true, u"next"));
        EXPECT_TRUE(frame->WaitFor("OnUploadFinished(next, -1)"));
    }
    VARIANT_BOOL done = VARIANT_FALSE;
    dtm.dtm->PrepareToReleaseCommunication(&done);
    EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
    EXPECT_TRUE(dtm.ReleaseCommunication() && dtm.PrepareToRelease());
}

// The device must not change, nor the data set, once the frame has heard that the cancel counts.
TEST_F(DisturbedTransfers, CancelledWhileTheDtmGoesOnlineDoNotRun) {
    std::vector<int> commands;
    channel->answer = [&](int command, const std::string& data) {
        commands.push_back(command);
        return AskDevice(command, data);
    };
    for (const bool upload : {true, false}) {
        Configure();
        // The request to connect gets no answer, which holds the DTM in the middle of going online
        // until the test answers.
        channel->connect = ScriptedChannel::Connect::StaySilent;
        ASSERT_TRUE(dtm.SetCommunication(channel));
        frame->Take();
        commands.clear();
        // Runs again every 1000 until the DTM has asked for the connection. It refers to itself,
        // so it must live as long as a call can be pending, which the long pause below sees to.
        const std::function<void()> cancel = [&] {
            if (channel->waiting.empty()) return RunLater(1000, cancel);  // the DTM has not asked yet
            VARIANT_BOOL cancelled = VARIANT_FALSE;
            dtm.As<IDtmOnlineParameter>()->CancelAction(CComBSTR(u"T"), &cancelled);
            EXPECT_TRUE(cancelled);
            // The connection is granted after the cancel, so the DTM does get online and could
            // start the transfer.
            channel->AnswerConnect(channel->waiting.back());
            // The next round tells by this list whether the DTM has asked, so nothing old may stay
            // in it.
            channel->waiting.clear();
        };
        RunLater(1000, cancel);
        EXPECT_TRUE(Request(upload, u"T"));
        // Long enough for a transfer to show itself, as there is no notice to wait for.
        Pause(30000);
        // Asking for the identity is part of going online. Any other command would belong to the
        // transfer.
        EXPECT_THAT(commands, testing::Each(0));
        EXPECT_EQ(Count("OnUploadFinished") + Count("OnDownloadFinished"), 0u);
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.dtm->PrepareToReleaseCommunication(&done);
        ASSERT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication") && dtm.ReleaseCommunication());
    }
}

// It goes offline by itself when nobody needs the device, at whatever moment the frame asks again.
TEST_F(DisturbedTransfers, MeetADtmThatIsGoingOffline) {
    Configure();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    for (int round = 0; round < 10; ++round) {
        frame->Take();
        ASSERT_TRUE(Request(true, u"T"));
        ASSERT_TRUE(frame->WaitFor("OnUploadFinished(T, "));
        EXPECT_EQ(Count("OnUploadFinished(T, -1"), 1u);
        LONG state = dsONLINE;
        // Nobody holds the DTM here, so the event can take it offline. The loop ends as soon as
        // the state changes, and the next upload is requested while the DTM may still be on its
        // way.
        while (state == dsONLINE) {  // which it stays until the transfer has let go of the device
            Pause(10);
            dtm.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(LONG{ETM_GO_OFFLINE}), CComVariant());
            dtm.As<IqoFdtBaseDTM>()->GetDTMState(&state);
        }
    }
}

TEST_F(DisturbedTransfers, FailOnceWhenTheChannelHasNoHart) {
    channel->offersHart = false;
    Configure();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    for (const bool upload : {true, false}) {
        frame->Take();
        EXPECT_TRUE(Request(upload, u"T"));
        EXPECT_TRUE(frame->WaitFor(upload ? "OnUploadFinished(T, 0)" : "OnDownloadFinished(T, 0)", 60000));
        // Gives a second notice the time to arrive, which the count would then reveal.
        Pause(1000);
        EXPECT_EQ(Count("OnUploadFinished") + Count("OnDownloadFinished"), 1u);
    }
}

// Devices send "not a number" for what they cannot measure.
TEST_F(DisturbedTransfers, TakeValuesThatTheDeviceDoesNotKnow) {
    channel->answer = [this](int command, const std::string& data) {
        // The transmitter still carries out command 191. Its answer alone is replaced, by one in
        // which both floats are not a number.
        const auto told = AskDevice(command, data);
        return command == 191 ? "01077FA000007FA00000" : told;
    };
    Configure();
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    ASSERT_TRUE(dtm.SetCommunication(channel));
    ASSERT_TRUE(Request(true, u"T"));
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(T, -1)"));
    EXPECT_EQ(Count("SaveRequest"), 1u);
    // NaN equals nothing, not even itself, so it takes isnan to find it.
    EXPECT_TRUE(std::isnan(GetParamValueFloat(parameters, 303)));

    CComBSTR result;
    // For the same reason a plain comparison of the values would report a difference between data
    // set and device.
    EXPECT_EQ(dtm.As<IDtmOnlineDiagnosis>()->Compare(&result), S_OK);
    EXPECT_THAT(ToUtf8(result.View()), testing::HasSubstr("\"equal\""));
}

// A download that was kept would write the old values when the frame asks for an upload.
TEST_F(DisturbedTransfers, AreNotKeptForTheNextCommunication) {
    Configure();
    channel->connect = ScriptedChannel::Connect::StaySilent;
    ASSERT_TRUE(dtm.SetCommunication(channel));
    bool released = false;
    // Takes the communication away while the upload below still waits for the connection.
    RunLater(1000, [&] {
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.dtm->PrepareToReleaseCommunication(&done);
        released = frame->WaitFor("OnPreparedToReleaseCommunication") && dtm.ReleaseCommunication();
    });
    EXPECT_TRUE(Request(true, u"T"));
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(T, 0)"));
    while (!released && !HasFailure()) Pause(100);
    channel->connect = ScriptedChannel::Connect::Accept;
    // Drops the notice of the failed upload, so that the count at the end sees what came after the
    // new connection.
    frame->Take();
    EXPECT_TRUE(dtm.SetCommunication(channel));
    EXPECT_TRUE(Request(true, u"next"));
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(next, -1)"));
    // One end for one request: the upload that failed must not run again.
    EXPECT_EQ(Count("OnUploadFinished"), 1u);
}
