// A plant has hundreds of devices open in one frame.

#include <malloc.h>

#include "tests/dn7/device_fixture.h"

using ManyInstances = Dn7Test;

namespace {

struct Device {
    DtmInstance dtm;
    CComPtr<ScriptedChannel> channel;
};

// What the program has allocated and not freed; 0 where a sanitizer keeps that account.
double AllocatedBytes() {
    return static_cast<double>(mallinfo2().uordblks);
}

}  // namespace

TEST_F(ManyInstances, GoOnlineTogetherAndLeaveNothingBehind) {
    const auto live = [&](int count) {
        std::vector<Device> devices(static_cast<size_t>(count));
        for (Device& device : devices) {
            device.dtm = DtmInstance(CLSID_Tervin_Dn7, frame, u"P");
            device.channel = ScriptedChannel::Create();
            device.channel->answer = channel->answer;
            ASSERT_TRUE(device.dtm.CreateConfigured());
            ASSERT_EQ(device.dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
            ASSERT_TRUE(device.dtm.SetCommunication(device.channel));
        }
        for (Device& device : devices) {
            LONG state = dsNOTHING;
            device.dtm.As<IqoFdtBaseDTM>()->GetDTMState(&state);
            EXPECT_EQ(state, dsONLINE);
            device.dtm.As<IDtmOnlineHold>()->ReleaseOnline();
            VARIANT_BOOL done = VARIANT_FALSE;
            frame->Take();
            ASSERT_EQ(device.dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
            ASSERT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
            ASSERT_TRUE(device.dtm.ReleaseCommunication() && device.dtm.PrepareToRelease());
        }
        frame->Take();
        requests = {};
    };
    identity = "FE7FEA0507010108000000010505000700007F007F01";

    live(500);
    EXPECT_TRUE(IsNothingLeft());
    // What is made once or kept for reuse is there now.
    constexpr int kFew = 100;
    constexpr double kBytesEach = 100;
    const double before = AllocatedBytes();
    live(kFew);
    EXPECT_TRUE(IsNothingLeft());
    EXPECT_LT((AllocatedBytes() - before) / kFew, kBytesEach);
}
