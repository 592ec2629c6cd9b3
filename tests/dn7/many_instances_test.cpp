// A plant has hundreds of devices open in one frame.

#include <malloc.h>

#include "tests/dn7/device_fixture.h"

using ManyInstances = Dn7Test;

namespace {

struct Device {
    DtmInstance dtm;
    CComPtr<ScriptedChannel> channel;

    bool Connect(const CComPtr<ScriptedFrame>& frame, const char16_t* tag, auto answer) {
        dtm = DtmInstance(CLSID_Tervin_Dn7, frame, tag);
        channel = ScriptedChannel::Create();
        channel->answer = answer;
        return dtm.CreateConfigured() && dtm.As<IDtmOnlineHold>()->HoldOnline() == S_OK &&
               dtm.SetCommunication(channel);
    }
    void Disconnect(ScriptedFrame& frame) {
        dtm.As<IDtmOnlineHold>()->ReleaseOnline();
        VARIANT_BOOL done = VARIANT_FALSE;
        frame.Take();
        ASSERT_EQ(dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
        ASSERT_TRUE(frame.WaitFor("OnPreparedToReleaseCommunication"));
        ASSERT_TRUE(dtm.ReleaseCommunication() && dtm.PrepareToRelease());
    }
};

// The thread sanitizer takes half a second for each.
#ifdef __SANITIZE_THREAD__
constexpr int kMany = 100;
#else
constexpr int kMany = 500;
#endif

// What the program has allocated and not freed; 0 where a sanitizer keeps that account.
double AllocatedBytes() {
    return static_cast<double>(mallinfo2().uordblks);
}

}  // namespace

TEST_F(ManyInstances, GoOnlineTogetherAndLeaveNothingBehind) {
    const auto live = [&](int count) {
        std::vector<Device> devices(static_cast<size_t>(count));
        for (Device& device : devices) {
            ASSERT_TRUE(device.Connect(frame, u"P", channel->answer));
        }
        for (Device& device : devices) {
            LONG state = dsNOTHING;
            device.dtm.As<IqoFdtBaseDTM>()->GetDTMState(&state);
            EXPECT_EQ(state, dsONLINE);
            device.Disconnect(*frame);
        }
        frame->Take();
        requests = {};
    };
    identity = "FE7FEA0507010108000000010505000700007F007F01";

    live(kMany);
    EXPECT_TRUE(IsNothingLeft());
    // What is made once or kept for reuse is there now.
    constexpr int kFew = 100;
    constexpr double kBytesEach = 100;
    const double before = AllocatedBytes();
    live(kFew);
    EXPECT_TRUE(IsNothingLeft());
    EXPECT_LT((AllocatedBytes() - before) / kFew, kBytesEach);
}

// Whichever device answers, its upload goes on: neither the one that began before nor the one that began
// after holds it up, and no more does a call of the frame.
TEST_F(ManyInstances, UploadWithoutWaitingForEachOther) {
    PlugInTransmitter("Dn7");
    std::array<Device, 3> devices;
    const std::array tags{u"P1", u"P2", u"P3"};
    for (size_t i = 0; i < devices.size(); ++i)
        ASSERT_TRUE(devices[i].Connect(frame, tags[i], channel->answer));
    Pause(1000);                   // the device checks
    PlatformClock::SetSpeed(0.1);  // a silent device is waited for
    const auto awaited = [](const Device& device) { return device.channel->waiting.size(); };
    for (size_t i = 0; i < devices.size(); ++i) {
        devices[i].channel->answer = nullptr;
        VARIANT_BOOL accepted = VARIANT_FALSE;
        devices[i].dtm.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(tags[i]), nullptr, &accepted);
        EXPECT_TRUE(accepted);
        while (!awaited(devices[i])) Pause(1);
    }

    const auto answerUntilFinished = [&](size_t i) {
        ScriptedChannel& line = *devices[i].channel;
        const std::string finished = "OnUploadFinished(" + ToUtf8(tags[i]) + ", -1)";
        while (!frame->Has(finished) && !HasFailure()) {
            for (const ScriptedChannel::Request& request : std::exchange(line.waiting, {}))
                line.Answer(request, *Execute(request.command, request.data));
            Pause(1);
        }
    };
    answerUntilFinished(1);
    EXPECT_EQ(awaited(devices[0]), 1u);
    EXPECT_EQ(awaited(devices[2]), 1u);
    devices[1].channel->answer = channel->answer;
    CComBSTR status;
    EXPECT_EQ(devices[1].dtm.As<IDtmOnlineDiagnosis>()->GetDeviceStatus(&status), S_OK);
    EXPECT_NE(status.View().find(u"\"ok\""), status.View().npos);
    EXPECT_EQ(awaited(devices[0]), 1u);
    answerUntilFinished(0);
    EXPECT_EQ(awaited(devices[2]), 1u);
    answerUntilFinished(2);

    PlatformClock::SetSpeed(1);
    for (Device& device : devices) {
        device.channel->answer = channel->answer;
        device.Disconnect(*frame);
    }
}
