// Windows of several devices are used at the same time.

#include "Tervin Dn7/interfaces.h"
#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/WindowOf.h"

namespace {

constexpr int kDescriptorField = 4013, kClearErrorMemory = 6121;

// Keeps two complete sets of DTM, channel and window. The inherited helpers work on the fixture's
// own members, so one set is in place there and the other is parked in m_other; UseOther()
// exchanges them.
class TwoWindows : public WindowOf<Dn7Test> {
protected:
    TwoWindows() : WindowOf(CLSID_OnlineParameterize) {
        PlugInTransmitter("Dn7");
        m_other.dtm = DtmInstance(CLSID_Tervin_Dn7, frame, u"P2");
        m_other.channel = ScriptedChannel::Create();
        // Both channels get the same callback. The copy in m_answer is kept because Press() clears
        // the one in the channel.
        m_other.channel->answer = m_answer = channel->answer;
    }
    void TearDown() override {
        PlatformClock::SetSpeed(1);
        // The inherited clean-up handles only the set in place, so it runs once for each. After
        // the swap m_other holds the set that is already closed, and it is emptied last.
        WindowOf::TearDown();
        frame->Take();
        UseOther();
        WindowOf::TearDown();
        m_other = {};
    }

    // Everything in here is about one of them.
    void UseOther() {
        std::swap(dtm, m_other.dtm);
        std::swap(channel, m_other.channel);
        std::swap(window, m_other.window);
        std::swap(host, m_other.host);
        std::swap(control, m_other.control);
        // Not part of a Side: the interface belongs to the DTM and is fetched again from the one
        // now in place.
        parameters = dtm.As<IqoFdtParameterHandler4>();
    }
    void OpenWithChange() {
        ASSERT_TRUE(Open(kOnline));
        ShowPage("Identification", kDescriptorField);
        // Gives Apply something to write.
        Type(kDescriptorField, "CHANGED");
    }
    // Until the device has to answer.
    void Press(int id) {
        // Without a callback, requests pile up in channel->waiting. The click is posted, since a
        // sent message would return only after its handler, and here the handler's work depends on
        // answers that the test has yet to give.
        channel->answer = nullptr;
        PostMessageA(Find(id), BM_CLICK, 0, 0);
        EXPECT_TRUE(WaitUntil([&] { return !channel->waiting.empty(); }));
    }
    // Until so many of the windows are at work.
    void AnswerUntil(int atWork) {
        EXPECT_TRUE(WaitUntil([&] {
            // The list is taken out before it is walked, because an answer can lead to the next
            // request, which then lands in a fresh list. Only the channel in place is served,
            // while CountInputAtWork() covers both windows.
            for (const ScriptedChannel::Request& request : std::exchange(channel->waiting, {}))
                channel->Answer(request, *Execute(request.command, request.data));
            return CountInputAtWork() == atWork;
        }));
    }

    decltype(ScriptedChannel::answer) m_answer;  // as the transmitter does

private:
    struct Side {
        DtmInstance dtm;
        CComPtr<ScriptedChannel> channel;
        HWND window = nullptr, host = nullptr;
        CComPtr<IDtmActiveXControl> control;
    } m_other;
};

}  // namespace

// The first one has done its work while the second, which was asked later, still waits for its device.
TEST_F(TwoWindows, DoNotWaitForEachOther) {
    // Two passes with a swap after each, so the first device is in place again at the end.
    for (int i = 0; i < 2; ++i, UseOther()) Connect(kDn7);
    for (int i = 0; i < 2; ++i, UseOther()) OpenWithChange();
    PlatformClock::SetSpeed(0.1);  // a silent device is waited for
    Press(IDC_APPLY);
    UseOther();
    Press(IDC_APPLY);
    UseOther();
    // One left at work means that this window finished although the other, pressed later, has had
    // no answer yet.
    AnswerUntil(1);
    EXPECT_FALSE(IsWindowEnabled(Find(IDC_APPLY)));

    UseOther();
    // The second window still has its change to apply and its request open: answering the first
    // channel must not have touched it.
    EXPECT_TRUE(IsWindowEnabled(Find(IDC_APPLY)));
    EXPECT_FALSE(channel->waiting.empty());
    AnswerUntil(0);
    EXPECT_FALSE(IsWindowEnabled(Find(IDC_APPLY)));
}

// What they have begun ends without them, and without the device.
TEST_F(TwoWindows, MayGoWhileTheyWaitForTheDevice) {
    // The callbacks refer to the fixture's members, so they act on whatever window and channel are
    // in place when they run.
    const struct {
        const char* name;
        std::function<void()> happens;
    } cases[] = {{"the window is gone", [&] { CloseWindow(); }},
                 {"the line is lost", [&] { channel->Abort(); }},
                 {"the frame takes the line", [&] {
                      VARIANT_BOOL done = VARIANT_FALSE;
                      EXPECT_EQ(dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
                  }}};
    for (const int button : {IDC_APPLY, kClearErrorMemory}) {
        for (const auto& [name, happens] : cases) {
            SCOPED_TRACE(FormatText("%d: %s", button, name));
            channel->waiting.clear();
            requests.clear();
            // Connecting and opening the page need a device that answers; Press() of the previous
            // round has removed the callback.
            channel->answer = m_answer;
            Connect(kDn7);
            OpenWithChange();
            if (button == kClearErrorMemory) ShowPage("Error memory", button);
            Press(button);
            happens();
            // Raised only after the event, so that it strikes while the request is still open.
            // From then on any waiting for the silent device passes quickly.
            PlatformClock::SetSpeed(50);
            EXPECT_TRUE(WaitUntil([] { return CountInputAtWork() == 0; }));
            PlatformClock::SetSpeed(1);
            frame->dialogAnswer = u"buttonNo";
            // In the first case the window is already closed, and there is nothing left to
            // release.
            EXPECT_TRUE(!window || Release());
            // Each round cleans up by hand, as the next one connects within the same fixture. The
            // parameter interface is let go before the DTM it came from.
            WindowOf::TearDown();
            parameters.Release();
            dtm.dtm.Release();
            frame->Take();
        }
    }
}
