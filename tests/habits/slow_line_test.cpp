// What a frame finds, and what becomes of its calls, while the device takes its time.

#include "frame/Later.h"
#include "tests/habits/every_device_fixture.h"
#include "tests/toolkit/fixtures/WindowOf.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/parameters/ParamCollection.h"

using testing::Contains, testing::HasSubstr, testing::Not, testing::StartsWith;

namespace {

// The first line holds ids of parameters in the data set, the second ids of controls on a page.
// The two kinds are not interchangeable.
constexpr DWORD kDescriptor = 829, kDisplayModule = 211, kDisplayLanguage = 213;
constexpr int kDescriptorField = 4013, kMessageField = 4017;

class SlowLine : public WindowOf<EveryDevice> {
protected:
    SlowLine() : WindowOf(*GuidFromText(GetParam().control)) {}
    void TearDown() override {
        // Each answer still under way holds a pointer to this object and uses its channel. The
        // base may take things down only when the last one has run.
        WaitUntil([&] { return m_underWay == 0; });
        WindowOf::TearDown();
    }

    // From now on each answer takes so long.
    void SlowDown(DWORD milliseconds) {
        // The hook gives no answer itself. It leaves the request in channel->waiting and sets a
        // timer that answers later. The delay is copied into the hook, so a later SlowDown changes
        // only new requests and those under way keep their time.
        channel->answer = [this, milliseconds](int, const std::string&) {
            ++m_underWay;
            RunLater(milliseconds, [this] {
                --m_underWay;
                if (channel->waiting.empty()) return;  // the connection has ended
                // Each timer serves the oldest request, whichever request started it. It is copied
                // because the erase destroys the element, and its command and data are needed
                // afterwards.
                const ScriptedChannel::Request request = channel->waiting.front();
                channel->waiting.erase(channel->waiting.begin());
                const auto data = Answer(request.command, request.data);
                if (data) channel->Answer(request, *data, channel->responseCodes[request.command]);
            });
            return std::nullopt;
        };
    }
    // True means only that the DTM has taken the order. How the transfer ends comes later, as
    // OnUploadFinished with the same id. The flag starts as false, so a call that fails without
    // setting it counts as refused.
    bool Request(const char16_t* id) {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        dtm.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(id), nullptr, &accepted);
        return accepted != VARIANT_FALSE;
    }
    std::string Status() {
        CComBSTR status;
        dtm.As<IDtmOnlineDiagnosis>()->GetDeviceStatus(&status);
        return ToUtf8(status.View());
    }
    std::string Descriptor() { return ToUtf8(GetParamValueString(parameters, kDescriptor).View()); }

private:
    // Timers started by SlowDown that have not run yet. TearDown waits until there are none.
    int m_underWay = 0;
};

// The value goes into the XML as it is, so it must not contain a quote, an ampersand or a
// less-than sign.
CComBSTR TextItem(DWORD id, const std::string& value) {
    return CComBSTR(
        "<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        "xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmItemList><DtmItem fdt:id=\"" +
        std::to_string(id) + "\"><fdt:Variant dataType=\"ascii\"><fdt:StringData string=\"" + value +
        "\"/></fdt:Variant></DtmItem></DtmItemList></FDT>");
}

}  // namespace

// Its handler may belong to a view that its loop closes meanwhile.
TEST_P(SlowLine, NoHandlerOfTheFrameIsLeftInTheMiddle) {
    // Each case starts work that makes the DTM call the frame with a line beginning with the
    // notice. The first needs a refused connection to end with 0. The handler then switches the
    // channel to Accept, which the later cases rely on.
    const struct {
        const char* notice;
        std::function<void()> begin;
    } cases[] = {
        {"OnUploadFinished(1, 0)",
         [&] {
             channel->connect = ScriptedChannel::Connect::Refuse;
             ASSERT_TRUE(dtm.SetCommunication(channel));
             EXPECT_TRUE(Request(u"1"));
         }},
        {"OnWriteResponse",
         [&] {
             dtm.As<IDtmSingleDeviceDataAccess>()->WriteRequest(CComBSTR(u"1"), TextItem(kDescriptor, "NEW"));
         }},
        {"LockDataSet", [&] { EXPECT_TRUE(Request(u"2")); }},
        {"SaveRequest", [&] { EXPECT_TRUE(Request(u"3")); }},
    };
    Configure();
    for (const auto& [notice, begin] : cases) {
        SCOPED_TRACE(notice);
        bool isInside = false, wasLeft = false;
        std::string status;
        frame->react = [&](const std::string& line) {
            // The handler does its work once for each case. It ignores other lines, lines that
            // arrive while Status() is still waiting, and those after a status has been fetched.
            if (!line.starts_with(notice) || isInside || !status.empty()) return;
            isInside = true;
            channel->connect = ScriptedChannel::Connect::Accept;
            status = Status();
            isInside = false;
        };
        SlowDown(5);
        begin();
        EXPECT_TRUE(WaitUntil([&] {
            // This condition runs in the outer loop. If it ever sees isInside set, that loop went
            // on while the handler was still waiting for the device, so the handler was left in
            // the middle.
            wasLeft |= isInside;
            return !status.empty();
        }));
        EXPECT_FALSE(wasLeft);
        EXPECT_THAT(status, HasSubstr("\"ok\""));
        // The handler refers to variables of this round, so it has to go before they do. The wait
        // below lets the transfer end before the next case starts.
        frame->react = nullptr;
        EXPECT_TRUE(WaitUntil([&] { return GetParamValueInt(parameters, common::Progress) == 0; }));
    }
}

TEST_P(SlowLine, WhatMayBeEnteredFollowsAChangeAtOnce) {
    // Without the module the language must be locked, with it free. For 0 a set PS_LOCKED gives
    // false on both sides, for 1 a clear one gives true. Nothing waits between setting and asking,
    // so the lock has to follow within the call. The module is left at 1.
    const auto isFollowed = [&] {
        for (const LONG isThere : {0, 1}) {
            SetParamValueInt(parameters, isThere, kDisplayModule);
            ParInfo language;
            parameters->GetParamAttributes(kDisplayLanguage, PA_STATUS, &language);
            if (!(language.m_dwStatus & PS_LOCKED) != (isThere != 0)) return false;
        }
        return true;
    };
    Connect();
    SlowDown(20);
    ASSERT_TRUE(Open(kOnline));
    requests.clear();
    EXPECT_TRUE(WaitUntil([&] { return !requests.empty(); }));
    EXPECT_TRUE(isFollowed()) << "while a page is read";

    ShowPage("Identification", kDescriptorField);
    Type(kDescriptorField, "CHANGED");
    requests.clear();
    ClickWindow(GetDlgItem(Dialog(), IDC_APPLY));
    EXPECT_TRUE(WaitUntil([&] { return !requests.empty(); }));
    // Proves that Apply is still at work, otherwise the next check would say nothing about a write
    // in progress.
    EXPECT_GT(CountInputAtWork(), 0);
    EXPECT_TRUE(isFollowed()) << "while a change is written";
    Serve(0);
    frame->dialogAnswer = u"buttonNo";  // device and data set may differ
    EXPECT_TRUE(Release());
}

// Somebody types in another field while Apply connects again.
TEST_P(SlowLine, ApplyTakesNothingThatIsHalfTyped) {
    Connect();
    ASSERT_TRUE(Upload());  // the page shows what the device has, also before it is read
    ASSERT_TRUE(Open(kOnline));
    ShowPage("Identification", kDescriptorField);
    Type(kDescriptorField, "CHANGED");
    const std::u16string message = WindowText(Find(kMessageField));
    channel->Abort();
    requests.clear();
    SlowDown(100);
    // This runs after 50 ms, while an answer takes 100 ms, so it falls into the time in which
    // Apply is still connecting. SlowDown(1) at its end shortens only the answers that follow.
    RunLater(50, [&] {
        EXPECT_THAT(requests, testing::IsEmpty()) << "not connected yet";
        ClickWindow(Find(kMessageField));
        TypeText(u"HA");
        SlowDown(1);
    });
    Click(IDC_APPLY);
    EXPECT_TRUE(WaitUntil([&] { return CountInputAtWork() == 0; }));
    TypeText(u"LF");
    Serve(0);
    EXPECT_THAT(requests, Contains(StartsWith("18/")));  // the descriptor
    EXPECT_THAT(requests, Not(Contains(StartsWith("17/"))));
    // The field shows its old text again. Neither the HA typed during Apply nor the LF typed after
    // it has stayed.
    EXPECT_EQ(WindowText(Find(kMessageField)), message);
    frame->dialogAnswer = u"buttonNo";  // device and data set may differ
    EXPECT_TRUE(Release());
}

TEST_P(SlowLine, TransfersGoOnWhenTheFrameDoesNotGetItsLine) {
    Connect();
    SlowDown(4);
    for (const char16_t* id : {u"1", u"2"}) EXPECT_TRUE(Request(id));
    EXPECT_TRUE(WaitUntil([&] { return requests.size() > 3; }));
    for (int tries = 0; tries < 5; ++tries) {
        Sleep(150);  // the frame is busy, and others wait for it
        // Starts as true, so a call that does not set it fails the test as well.
        VARIANT_BOOL released = VARIANT_TRUE;
        dtm.dtm->PrepareToReleaseCommunication(&released);
        EXPECT_FALSE(released);
        Pause(1);
    }
    // Both transfers must end with success, although the frame asked for the line five times in
    // between.
    for (const char* end : {"OnUploadFinished(1, -1)", "OnUploadFinished(2, -1)"})
        EXPECT_TRUE(frame->WaitFor(end)) << end;
}

// The transfer would go over it, or take half of it along. Inside the notice of its end it has ended.
TEST_P(SlowLine, NothingIsEnteredWhileATransferRuns) {
    Configure();
    CComBSTR document, answer;
    ASSERT_EQ(dtm.As<IDtmParameter>()->GetParameters(nullptr, &document), S_OK);
    const auto isTaken = [&](const std::string& value) {
        VARIANT_BOOL done = VARIANT_FALSE;
        // The order matters. The document still holds the old descriptor and, if taken, puts it
        // back, so the value written next is really new. The other way round it would wipe out the
        // value just written.
        dtm.As<IDtmParameter>()->SetParameters(nullptr, document, &done);
        answer.Empty();
        EXPECT_EQ(dtm.As<IDtmSingleInstanceDataAccess>()->Write(TextItem(kDescriptor, value), &answer), S_OK);
        const bool isWritten = Descriptor() == value;
        // Both ways in must be open or closed together. This also catches a value left from an
        // earlier call, which would look written although both were refused.
        EXPECT_EQ(isWritten, done != VARIANT_FALSE);
        return isWritten;
    };
    bool isTakenInside = false;
    frame->react = [&](const std::string& notice) {
        if (notice.starts_with("OnUploadFinished")) isTakenInside = isTaken("NEW PUMP");
    };
    SlowDown(2);
    channel->connect = ScriptedChannel::Connect::Refuse;
    ASSERT_TRUE(dtm.SetCommunication(channel));
    // The first round is refused a connection and ends with 0, the second gets one and ends with
    // -1. Entering must fail right after the request in both, and in the second once more in the
    // middle of the reading.
    for (const char* end : {"OnUploadFinished(1, 0)", "OnUploadFinished(1, -1)"}) {
        ASSERT_TRUE(Request(u"1"));
        EXPECT_FALSE(isTaken("TOO EARLY"));
        EXPECT_THAT(ToUtf8(answer.View()), HasSubstr("\"busy\""));
        if (channel->connect == ScriptedChannel::Connect::Accept) {
            EXPECT_TRUE(WaitUntil([&] { return requests.size() > 3; }));
            EXPECT_FALSE(isTaken("TOO EARLY"));
        }
        EXPECT_TRUE(frame->WaitFor(end)) << end;
        EXPECT_TRUE(isTakenInside) << end;
        isTakenInside = false;
        channel->connect = ScriptedChannel::Connect::Accept;
    }
    EXPECT_EQ(Descriptor(), "NEW PUMP");
}

// The DTM thread still reads something else for the frame.
TEST_P(SlowLine, ATransferThatWaitsIsGivenUpByItsOwnCancelAlone) {
    Connect();
    // Without the hook requests stay in channel->waiting, so the read below keeps the DTM thread
    // occupied and the transfers have to queue behind it.
    const auto answer = std::exchange(channel->answer, nullptr);
    const CComBSTR item(
        u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmItemSelectionList><DtmItemSelection "
        u"fdt:id=\"845\"/></DtmItemSelectionList></FDT>");
    ASSERT_EQ(dtm.As<IDtmSingleDeviceDataAccess>()->ReadRequest(CComBSTR(u"R"), item), S_OK);
    ASSERT_TRUE(WaitUntil([&] { return !channel->waiting.empty(); }));
    const auto isBusyWithout = [&](const char16_t* id) {
        VARIANT_BOOL done = VARIANT_FALSE;
        Pause(150);  // the DTM thread has been offered what was asked for
        dtm.As<IDtmOnlineParameter>()->CancelAction(CComBSTR(id), &done);
        Pause(150);
        return GetParamValueInt(parameters, common::Progress) > 0;
    };
    EXPECT_TRUE(Request(u"1"));
    EXPECT_TRUE(isBusyWithout(u"other"));
    EXPECT_TRUE(Request(u"2"));
    EXPECT_TRUE(isBusyWithout(u"2"));
    // The result is not used, because the progress may need longer to fall to 0. The wait below
    // decides.
    isBusyWithout(u"1");
    EXPECT_TRUE(WaitUntil([&] { return GetParamValueInt(parameters, common::Progress) == 0; }));
    EXPECT_TRUE(Request(u"3"));
    channel->answer = answer;
    const ScriptedChannel::Request asked = channel->waiting.front();
    // This request was sent while there was no hook, so nobody else would answer it. The ones
    // after it go through the restored hook.
    channel->Answer(asked, *Answer(asked.command, asked.data));
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(3, -1)"));
}

TEST_P(SlowLine, LiveValuesRestUntilTheLastWindowIsApplied) {
    Connect();
    CComPtr<IDispatch> identity;
    dtm.dtm->QueryInterface(IID_IDispatch, reinterpret_cast<void**>(&identity));
    // A borrowed pointer: identity holds the reference and has to outlive its use.
    auto* const device = static_cast<IDtmDevice*>(identity.p);
    const std::vector<SParamUpdateInfo> wishes{{kDescriptor, 50}};
    ASSERT_EQ(dtm.As<IqoFdtBaseDTM>()->SetParameterUpdateList(CComBSTR(u"page"), wishes), S_OK);
    const auto areLive = [&](DWORD milliseconds) {
        // Lets requests already on their way arrive before the list is cleared, so that only new
        // ones count as live.
        Pause(20);
        requests.clear();
        Pause(milliseconds);
        return !requests.empty();
    };
    EXPECT_TRUE(areLive(500));
    // The stops are counted: TRUE, TRUE, FALSE leaves one open, so the values still rest. Only the
    // FALSE after the loop ends the last one.
    for (const LONG mode : {TRUE, TRUE, FALSE}) {
        device->StopParamUpdate(mode);
        EXPECT_FALSE(areLive(300));
    }
    device->StopParamUpdate(FALSE);
    EXPECT_TRUE(areLive(500));
}

FOR_EVERY_DEVICE(SlowLine);
