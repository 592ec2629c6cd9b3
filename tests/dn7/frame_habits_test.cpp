// Habits of frames that the contract allows: whatever a frame leaves out, and wherever it calls from, each
// request that was accepted ends with its notice, and no call waits for what only its caller can let happen.

#include "frame/Later.h"
#include "tests/dn7/device_fixture.h"
#include "toolkit/include/ScopeExit.h"

using testing::HasSubstr;

class FrameHabits : public Dn7Test {
protected:
    static constexpr DWORD kMessage = 829;  // a text of the data set

    // With a transmitter and a channel, but not online.
    void Plug() {
        Configure();
        PlugInTransmitter("Dn7");
        frame->Take();
        ASSERT_TRUE(dtm.SetCommunication(channel));
    }
    std::string Status() {
        CComBSTR status;
        dtm.As<IDtmOnlineDiagnosis>()->GetDeviceStatus(&status);
        return ToUtf8(status.View());
    }
    bool Request(const char16_t* id) {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        dtm.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(id), nullptr, &accepted);
        return accepted != VARIANT_FALSE;
    }
    bool PrepareToReleaseCommunication() {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        dtm.dtm->PrepareToReleaseCommunication(&accepted);
        return accepted != VARIANT_FALSE;
    }
    // Inside the first notice that begins so.
    void Inside(const std::string& start, std::function<void()> call) {
        frame->react = [this, start, call = std::move(call)](const std::string& notice) {
            if (!notice.starts_with(start)) return;
            const auto once = call;  // this function ends here
            frame->react = nullptr;
            once();
        };
    }
};

TEST_F(FrameHabits, SilentConnectEndsTheUpload) {
    channel->connect = ScriptedChannel::Connect::StaySilent;
    Plug();
    PlatformClock::SetSpeed(100);
    for (const char16_t* id : {u"1", u"2"}) {
        EXPECT_TRUE(Request(id));
        EXPECT_TRUE(frame->WaitFor("OnUploadFinished(" + ToUtf8(id) + ", 0)"));
    }
    PlatformClock::SetSpeed(1);
    channel->connect = ScriptedChannel::Connect::Accept;
    EXPECT_TRUE(Upload());
}

TEST_F(FrameHabits, RefusedDisconnectLetsTheDtmGo) {
    Plug();
    EXPECT_TRUE(Upload());
    channel->disconnect = ScriptedChannel::Connect::Refuse;
    EXPECT_TRUE(PrepareToReleaseCommunication());
    EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
    EXPECT_TRUE(dtm.ReleaseCommunication());
    // The next channel is used as if nothing had been.
    channel->disconnect = ScriptedChannel::Connect::Accept;
    EXPECT_TRUE(dtm.SetCommunication(channel));
    EXPECT_TRUE(Upload());
}

TEST_F(FrameHabits, AsksForTheStatusInsideNotices) {
    Configure();
    PlugInTransmitter("Dn7");
    frame->WaitFor("OnFunctionChanged");
    for (const char* notice : {"OnFunctionChanged", "OnParameterChanged", "OnErrorMessage", "OnProgress"}) {
        std::string status;
        DWORD time = 0;
        Inside(notice, [&] {
            const DWORD begin = GetTickCount();
            status = Status();
            time = GetTickCount() - begin;
        });
        ASSERT_TRUE(dtm.SetCommunication(channel));
        SetParamValueString(parameters, ToUtf16(notice).c_str(), kMessage);
        dtm.Save();
        dtm.As<IqoFdtBaseDTM>()->ReportError("%s", "something");
        EXPECT_TRUE(Upload()) << notice;
        EXPECT_TRUE(WaitUntil([&] { return !status.empty(); })) << notice;
        EXPECT_THAT(status, HasSubstr("\"ok\"")) << notice;
        EXPECT_LT(time, 9000u) << notice;
        EXPECT_TRUE(PrepareToReleaseCommunication());
        EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
        EXPECT_TRUE(dtm.ReleaseCommunication());
        frame->Take();
    }
}

// While an upload brings the DTM online. What the frame asks for afterwards is refused: it would need the
// device.
TEST_F(FrameHabits, TakesTheChannelBackInsideANotice) {
    channel->connect = ScriptedChannel::Connect::StaySilent;
    Plug();
    EXPECT_TRUE(Request(u"early"));
    while (channel->waiting.empty()) Pause(10);
    silent = {0};  // an upload that has reached the device would rightly keep the channel
    PlatformClock::SetSpeed(10);
    bool prepared = false, accepted = true;
    Inside("OnErrorMessage", [&] {
        RunLater(100, [&] { channel->AnswerConnect(channel->waiting.back()); });
        prepared = PrepareToReleaseCommunication();
        accepted = Request(u"late");
    });
    dtm.As<IqoFdtBaseDTM>()->ReportError("%s", "something");
    EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(early, 0)"));
    EXPECT_TRUE(prepared);
    EXPECT_FALSE(accepted);
}

// Between two uploads, while the frame serves its messages inside a notice that comes during its call.
TEST_F(FrameHabits, NothingConnectsWhileTheFrameTakesTheChannelBack) {
    Plug();
    bool isAsking = false, prepared = false;
    frame->react = [&](const std::string& notice) {
        if (isAsking && notice.starts_with("OnProgress")) Pause(500);
        if (!notice.starts_with("OnUploadFinished(1")) return;
        const ScopedValue asking(isAsking, true);
        channel->connectRequest.clear();
        dtm.As<IqoFdtBaseDTM>()->SendProgress(CComBSTR(u"text"), 5, VARIANT_TRUE);
        Sleep(50);  // its notice is on the way
        prepared = PrepareToReleaseCommunication();
    };
    for (const char16_t* id : {u"1", u"2", u"3"}) EXPECT_TRUE(Request(id));
    EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication", 5000));
    EXPECT_TRUE(prepared);
    EXPECT_EQ(channel->connectRequest, "");
    for (const char* end : {"OnUploadFinished(2, 0)", "OnUploadFinished(3, 0)"})
        EXPECT_TRUE(frame->WaitFor(end, 5000)) << end;
    EXPECT_TRUE(dtm.ReleaseCommunication());
}

// Frames of FDT 1.2.1 hear of each step of the way online. There is no answer before it has ended.
TEST_F(FrameHabits, AsksForTheStatusOnTheWayOnline) {
    for (const bool isOnline : {false, true}) {
        const std::string state = isOnline ? "online" : "goingOnline";
        SCOPED_TRACE(state);
        ASSERT_TRUE(dtm.Create() && dtm.InitNew() && dtm.Environment2() && dtm.ChooseDeviceType() &&
                    dtm.Config());
        PlugInTransmitter("Dn7");
        frame->WaitFor("OnFunctionChanged");
        const std::string reached = "<CurrentState fdt:dtmStateMachine=\"" + state + '"';
        std::optional<std::string> status;
        DWORD time = 0;
        frame->react = [&](const std::string& notice) {
            if (status || notice.find(reached) == notice.npos) return;
            status.emplace();
            const DWORD begin = GetTickCount();
            status = Status();
            time = GetTickCount() - begin;
        };
        ASSERT_TRUE(dtm.SetCommunication(channel));
        EXPECT_TRUE(Upload());
        ASSERT_TRUE(WaitUntil([&] { return status.has_value(); }));  // the notice may come after the upload
        EXPECT_EQ(status->find("\"ok\"") != std::string::npos, isOnline) << *status;
        EXPECT_LT(time, 9000u);
        frame->react = nullptr;
        EXPECT_TRUE(PrepareToReleaseCommunication());
        EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
        EXPECT_TRUE(dtm.ReleaseCommunication() && dtm.PrepareToRelease());
    }
}
