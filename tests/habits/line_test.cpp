// What the frame's user reads when the line or the frame leaves something out.

#include "tests/habits/every_device_fixture.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/values/qoFDT_Records.h"

using testing::AllOf;
using testing::Contains;
using testing::ContainsRegex;
using testing::Each;
using testing::HasSubstr;
using testing::Not;

namespace {

// Tests what a DTM tells the frame and its user when the device, the channel or the frame refuses,
// stays silent or answers late, and what it then does with its data and connection. The tests bend
// the scripted channel, the device or the frame, start a transfer or a single access, and judge by
// the notices, the parameters and what the device has stored. Many steps run in other threads of
// the DTM, so results are waited for and not read at once. Errors gathers the error messages among
// the notices.
class Habits : public EveryDevice {
protected:
    std::vector<std::string> Errors() {
        std::vector<std::string> errors;
        std::ranges::copy_if(frame->Notices(), std::back_inserter(errors),
                             [](const auto& notice) { return notice.starts_with("OnErrorMessage"); });
        return errors;
    }
    // Once the line is released, the notices so far are taken away, so that Errors afterwards
    // counts only what the next connection brings.
    bool ReleaseLine() {
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.dtm->PrepareToReleaseCommunication(&done);
        const bool released =
            frame->WaitFor("OnPreparedToReleaseCommunication", 100000) && dtm.ReleaseCommunication();
        frame->Take();
        return released;
    }
};

}  // namespace

TEST_P(Habits, ASilentDeviceIsNoWrongDevice) {
    Connect();
    ASSERT_TRUE(Upload());
    channel->answer = [](int, const std::string&) { return std::nullopt; };  // unplugged
    PlatformClock::SetSpeed(20);
    EXPECT_FALSE(Upload());
    EXPECT_THAT(Errors(), testing::SizeIs(1));

    ASSERT_TRUE(ReleaseLine());
    ASSERT_TRUE(dtm.SetCommunication(channel));
    ASSERT_TRUE(frame->WaitFor("OnErrorMessage", 100000));
    // The pause leaves time for a second message, which the exact comparison below would not
    // allow.
    Pause(10000);
    EXPECT_THAT(Errors(), testing::ElementsAre(HasSubstr("The device does not answer")));
    PlatformClock::SetSpeed(1);
}

// The commands are those of all types, and carry more than each device has.
TEST_P(Habits, WhatTheDeviceRefusesIsNamed) {
    Connect();
    ASSERT_TRUE(Upload());
    // Each of these commands is answered with code 7 from now on, so the download meets many
    // refusals in one go.
    for (const int command : {6,   17,  18,  19,  22,  34,  35,  53,  59,  128, 131, 138, 139,
                              141, 143, 145, 153, 155, 160, 162, 164, 167, 169, 176, 180, 195})
        Tell("code " + std::to_string(command) + " 7");
    EXPECT_FALSE(Download());
    // This waits for the last refusal to be told; only then are the messages complete enough to be
    // judged.
    EXPECT_TRUE(IsTold("Polling address"));  // the last of them
    // No name for people has an underscore.
    const bool isLevel = GetParam().transmitter == std::string_view("Dq7-Level");
    // Quantities of a filling level must not be named to the user of a device that does not
    // measure one. For the level device only the underscore is forbidden, which would betray an
    // internal name.
    const char* others = isLevel ? "_" : "_|Filling height|Volume|Weight|Density";
    EXPECT_THAT(Errors(), AllOf(Contains(HasSubstr("HART tag, ")), Each(Not(ContainsRegex(others)))));
}

// Command 146 reads five values, one after the other.
TEST_P(Habits, TheUserReadsOnceInEachUploadWhatTheDeviceRefuses) {
    Connect();
    Tell("code 146 7");
    // The messages are gathered anew at each call, so it can serve as the condition of a wait.
    const auto countTold = [&] {
        return std::ranges::count_if(Errors(), [](const auto& error) {
            return error.find("Error on HART command 146") != error.npos;
        });
    };
    for (const char* upload : {"first", "second"}) {
        SCOPED_TRACE(upload);
        EXPECT_FALSE(Upload());
        EXPECT_TRUE(WaitUntil([&] { return countTold() > 0; }));  // by a thread of its own
        // Further messages for the other reads of the command get time to arrive, or the count of
        // one would be true too early.
        Pause(10);
        // The second upload must tell it again, and once only: a DTM that remembered the refusal
        // for good would stop at the wait above.
        EXPECT_EQ(countTold(), 1);
    }
}

TEST_P(Habits, AMalfunctionIsAnError) {
    Connect();
    const auto status = [&] {
        CComBSTR document;
        EXPECT_EQ(dtm.As<IDtmOnlineDiagnosis>()->GetDeviceStatus(&document), S_OK);
        return ToUtf8(document.View());
    };
    EXPECT_THAT(status(), HasSubstr("\"ok\""));
    // The highest bit of the HART device status reports a malfunction. The next bit, 0x40, is set
    // below and must leave the status at ok.
    channel->deviceStatus = 0x80;
    EXPECT_THAT(status(), HasSubstr("\"error\""));
    channel->deviceStatus = 0x40;  // its configuration was changed
    EXPECT_THAT(status(), HasSubstr("\"ok\""));
}

// The frame need not wait for the end of a transfer before it asks for the next one. Windows wait from the
// first request to the last end.
TEST_P(Habits, TransfersRunOneAfterTheOther) {
    Connect();
    VARIANT_BOOL accepted = VARIANT_FALSE;
    const auto transfers = dtm.As<IDtmOnlineParameter>();
    // The parameter is above zero as long as a transfer runs or waits, and windows go by it.
    const auto doWindowsWait = [&] { return GetParamValueInt(parameters, common::Progress) > 0; };
    EXPECT_FALSE(doWindowsWait());
    // All three uploads are accepted at once, though only one of them can run. The third is there
    // to be cancelled while it waits.
    for (const char16_t* id : {u"1", u"2", u"cancelled"}) {
        EXPECT_EQ(transfers->UploadRequest(CComBSTR(id), nullptr, &accepted), S_OK);
        EXPECT_TRUE(accepted);
        EXPECT_TRUE(doWindowsWait());
    }
    EXPECT_EQ(transfers->DownloadRequest(CComBSTR(u"3"), nullptr, &accepted), S_OK);
    EXPECT_EQ(transfers->CancelAction(CComBSTR(u"cancelled"), &accepted), S_OK);
    // The ends come in the order of the requests, and before each of them windows must still be
    // waiting. The cancelled upload is not among them, so the download follows the second upload.
    for (const char* end :
         {"OnUploadFinished(1, -1)", "OnUploadFinished(2, -1)", "OnDownloadFinished(3, -1)"}) {
        EXPECT_TRUE(doWindowsWait());
        EXPECT_TRUE(frame->WaitFor(end, 60000)) << end;
    }
    // The frame may read the last end a moment before the parameter is back at zero, so this is
    // waited for.
    EXPECT_TRUE(WaitUntil([&] { return !doWindowsWait(); }));
}

// The frame is told no, since nothing of it runs yet; and nothing will.
TEST_P(Habits, ATransferIsCancelledWhileTheDtmGoesOffline) {
    Connect();
    const auto transfers = dtm.As<IDtmOnlineParameter>();
    // The disconnect stays unanswered, which holds the DTM between online and offline until the
    // test answers it.
    channel->disconnect = ScriptedChannel::Connect::StaySilent;
    PlatformClock::SetSpeed(10);
    EXPECT_EQ(dtm.As<IDtmOnlineHold>()->ReleaseOnline(), S_OK);
    ASSERT_TRUE(WaitUntil([&] { return !channel->waiting.empty(); }));
    VARIANT_BOOL accepted = VARIANT_FALSE, cancelled = VARIANT_FALSE;
    EXPECT_EQ(transfers->DownloadRequest(CComBSTR(u"1"), nullptr, &accepted), S_OK);
    EXPECT_TRUE(accepted);
    // The request was accepted but has not begun, so the cancel reports S_FALSE and no success.
    EXPECT_EQ(transfers->CancelAction(CComBSTR(u"1"), &cancelled), S_FALSE);
    EXPECT_FALSE(cancelled);
    // Only now can the DTM finish going offline. The download that was waiting must then vanish
    // without an end being told.
    channel->AnswerDisconnect(channel->waiting.back());
    EXPECT_TRUE(WaitUntil([&] { return GetParamValueInt(parameters, common::Progress) == 0; }));
    EXPECT_THAT(requests, Each("0"));  // it may look who the device is
    EXPECT_FALSE(frame->Has("OnDownloadFinished"));
}

// A window that has closed loads what it has changed, and nobody waits for the end of that.
TEST_P(Habits, AFailedLoadIsToldWhoeverHasAskedForIt) {
    Connect();
    Tell("silent");
    PlatformClock::SetSpeed(100);
    // This is the event by which a window asks for an upload. No invoke id comes with it, so the
    // error message is the only sign of the failure.
    EXPECT_EQ(dtm.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(DWORD{EVENT_UPLOAD}), CComVariant(u"")),
              S_OK);
    EXPECT_TRUE(WaitUntil([&] { return IsTold("Upload parameters failed"); }));
    PlatformClock::SetSpeed(1);
}

TEST_P(Habits, WhatIsShownFollowsADownloadedUnit) {
    constexpr DWORD kUpperLimit = 294;
    constexpr LONG kPsi = 6, kFahrenheit = 33;
    Connect();
    ASSERT_TRUE(Upload());
    // UnitOf gives the number of the parameter that holds the unit, not the unit itself. It
    // differs between device types.
    const DWORD unit = UnitOf(dtm.As<IqoFdtParameterInfo>(), kUpperLimit);
    SetParamValueInt(parameters, GetParam().transmitter == std::string_view("Dv7") ? kFahrenheit : kPsi,
                     unit);
    ASSERT_TRUE(Download());
    // What is shown has to be read before ReadDevice, which replaces it with the device's own
    // number. Otherwise the value would be compared with itself.
    const float shown = GetOnlineValueFloat(parameters, kUpperLimit);
    ASSERT_TRUE(ReadDevice(parameters, kUpperLimit));
    EXPECT_NEAR(shown, GetOnlineValueFloat(parameters, kUpperLimit), 0.01);
}

TEST_P(Habits, ADisconnectAnsweredWithAnErrorDoesNotSpoilTheNextConnection) {
    Connect();
    channel->disconnect = ScriptedChannel::Connect::StaySilent;
    PlatformClock::SetSpeed(10);
    EXPECT_EQ(dtm.As<IDtmOnlineHold>()->ReleaseOnline(), S_OK);
    ASSERT_TRUE(WaitUntil([&] { return !channel->waiting.empty(); }));
    // The answer carries a wrong id. The DTM must still count as offline, and must not take the
    // leftover for an answer to its next connect.
    channel->AnswerDisconnect(channel->waiting.back(), "another");
    ASSERT_TRUE(frame->WaitFor("OnOnlineStateChanged(P1, 0)"));
    channel->disconnect = ScriptedChannel::Connect::Accept;
    // No connection is open any more, so the upload has to make a new one.
    EXPECT_TRUE(Upload());
    PlatformClock::SetSpeed(1);
}

// A new address counts from the moment that the device has taken it.
TEST_P(Habits, TheNextConnectionAsksForTheNewAddress) {
    // 121 is the address that the DTM uses to connect, 841 the one that the device holds. The
    // first has to follow the second, but only after the device has confirmed it.
    constexpr DWORD kOwnAddress = 121, kAddress = 841;
    Connect();
    VARIANT_BOOL done = VARIANT_FALSE;
    // Command 6 writes the polling address. It is answered with an error code here, so the address
    // for connecting must stay 0.
    answers[6] = "";
    channel->responseCodes[6] = 2;
    parameters->BlockingWriteDeviceParameter(CComVariant(kAddress), CComVariant(BYTE{9}), &done);
    EXPECT_EQ(GetParamValueInt(parameters, kOwnAddress), 0) << "refused";
    answers.clear();
    Tell("set device.pollingAddress 3");  // another master's doing
    // Reading is enough: the device has 3 by now, and the DTM takes that over for its own address.
    parameters->BlockingReadDeviceParameter(CComVariant(kAddress), &done);
    EXPECT_EQ(GetParamValueInt(parameters, kOwnAddress), 3);
    AddTwin();
    Pause(100);
    // Earlier notices are taken away, so that the count of save requests below belongs to this
    // write alone.
    frame->Take();
    EXPECT_EQ(parameters->BlockingWriteDeviceParameter(CComVariant(kAddress), CComVariant(BYTE{5}), &done),
              S_OK);
    EXPECT_EQ(Tell("show device.pollingAddress"), "5");
    EXPECT_EQ(GetParamValueInt(parameters, kOwnAddress), 5);
    // The new address has to be saved with the project, or the next session would ask for the old
    // one. One request is enough.
    EXPECT_EQ(Count(frame, "SaveRequest"), 1u);
    // The twin learns of the new address once the first DTM has been saved.
    ASSERT_FALSE(dtm.Save().empty());
    EXPECT_TRUE(
        WaitUntil([&] { return GetParamValueInt(twin.As<IqoFdtParameterHandler4>(), kOwnAddress) == 5; }));

    ASSERT_TRUE(ReleaseLine());
    ASSERT_TRUE(dtm.SetCommunication(channel));
    EXPECT_TRUE(
        WaitUntil([&] { return channel->connectRequest.find("shortAddress=\"5\"") != std::string::npos; }));
}

// One command writes it together with the tag, for which the device is not asked.
TEST_P(Habits, ASingleValueTakesItsNeighboursFromTheDataSet) {
    constexpr DWORD kDescriptor = 845;
    Connect();
    ASSERT_TRUE(Upload());
    const std::string tag = Tell("show device.tag");
    // Command 13 reads tag, descriptor and date. With it refused, the tag that is written beside
    // the descriptor can only come from the data set.
    Tell("code 13 5");
    const auto device = dtm.As<IqoFdtDirectParameterAccess>();
    EXPECT_EQ(device->DirectWriteDeviceParameter(CComVariant(kDescriptor), CComVariant(u"NEW PUMP")), S_OK);
    EXPECT_EQ(Tell("show device.descriptor"), "NEW PUMP");
    EXPECT_EQ(Tell("show device.tag"), tag);
}

// Also when the device has another unit, and what only the device has told goes back with the value.
TEST_P(Habits, ASingleValueGoesOutInTheUnitOfTheDataSet) {
    const std::string name = GetParam().transmitter;
    if (name == "Dv7") return;  // it measures no pressure
    constexpr DWORD kPressureUnit = 286;
    constexpr BYTE kMillibar = 8;
    const CComVariant upperRange(DWORD{name == "Dq7" ? 864u : 10266u});
    Connect();
    // There was no upload, so these types send back the lower range that the device has told, 100,
    // while the others write the 0 of the data set.
    const bool isLowerRangeUntold = name.starts_with("Dq7-");
    Tell("set pressure.unit 8");
    Tell("set pressure.lowerRange 100");
    const auto device = dtm.As<IqoFdtDirectParameterAccess>();
    // The data set is in bar and the device in mbar, so 0.5 bar has to reach the device as 500.
    EXPECT_EQ(device->DirectWriteDeviceParameter(upperRange, CComVariant(0.5f)), S_OK);
    EXPECT_EQ(Tell("show pressure.upperRange"), "500");
    EXPECT_EQ(Tell("show pressure.lowerRange"), isLowerRangeUntold ? "100" : "0");

    Tell("set pressure.unit 7");
    Tell("set pressure.lowerRange 0");
    ASSERT_TRUE(Upload());
    // Only the data set changes to mbar, the device stays at bar. 400 mbar must therefore arrive
    // as 0.4.
    dtm.As<IqoFdtParameterHandler4>()->SetParamValue(kPressureUnit, CComVariant(kMillibar));
    EXPECT_EQ(device->DirectWriteDeviceParameter(upperRange, CComVariant(400.0f)), S_OK);
    EXPECT_EQ(Tell("show pressure.upperRange"), "0.4");
}

// Whoever waits for a connection that fails must not try again once the frame was told that it gets its
// channel back.
TEST_P(Habits, NobodyConnectsBehindTheEndOfTheCommunication) {
    Configure();
    channel->connect = ScriptedChannel::Connect::StaySilent;
    ASSERT_TRUE(dtm.SetCommunication(channel));
    dtm.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(EVENT_GO_ONLINE), CComVariant(0));  // as windows ask
    PlatformClock::SetSpeed(100);
    VARIANT_BOOL done = VARIANT_FALSE;
    // Both uploads wait for the connection that the event above has begun.
    for (const char16_t* id : {u"1", u"2"})
        EXPECT_EQ(dtm.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(id), nullptr, &done), S_OK);
    EXPECT_TRUE(WaitUntil([&] { return !channel->waiting.empty(); }));
    EXPECT_EQ(dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
    EXPECT_TRUE(done);
    // From here on a connect would succeed, so a second attempt would show up in the channel or as
    // requests to the device.
    channel->connect = ScriptedChannel::Connect::Accept;
    EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication", 5000));
    // Just the first connect request has reached the channel; neither upload has started another.
    EXPECT_EQ(channel->waiting.size(), 1u);
    // Both ends are still told, with 0 for failure, so that the frame does not wait for them
    // forever.
    for (const char* end : {"OnUploadFinished(1, 0)", "OnUploadFinished(2, 0)"})
        EXPECT_TRUE(frame->WaitFor(end, 5000)) << end;
    EXPECT_THAT(requests, testing::IsEmpty());
    EXPECT_TRUE(dtm.ReleaseCommunication());
    PlatformClock::SetSpeed(1);
}

// The frame may take its channel back between a request for items and its turn.
TEST_P(Habits, ItemRequestsAreAnsweredWithoutChannelToo) {
    // The DTM is configured but gets no channel, which is the state after the frame has taken it
    // back.
    Configure();
    SqoFDT_InstanceDataRequest request;
    // The answer carries this id, and the wait below looks for it.
    request.m_bsInvokeId = u"1";
    request.m_bsItemList =
        u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmItemSelectionList>"
        u"<DtmItemSelection fdt:id=\"841\"/></DtmItemSelectionList></FDT>";
    CComVariant packed;
    ASSERT_TRUE(request.ToVariant(&packed));
    EXPECT_EQ(dtm.As<IqoSdaHandler>()->ProcessReadRequest(packed), S_OK);
    ASSERT_TRUE(frame->WaitFor("OnReadResponse(1, ", 5000));
    EXPECT_THAT(frame->Take().back(), HasSubstr("noConnection"));
}

TEST_P(Habits, TheUserReadsThatTheChannelHasNoHart) {
    Configure();
    channel->offersHart = false;
    // Setting the channel succeeds even so; the missing protocol shows only when a connection is
    // needed.
    ASSERT_TRUE(dtm.SetCommunication(channel));
    EXPECT_FALSE(Upload());
    EXPECT_TRUE(frame->WaitFor("OnErrorMessage", 5000));
    EXPECT_THAT(Errors(), testing::ElementsAre(HasSubstr("does not offer HART")));
}

TEST_P(Habits, TheUserReadsThatTheFrameHasNoSchemas) {
    // The folder is set before the DTM asks the frame for its environment.
    frame->schemaFolder = u"/nowhere";
    ASSERT_TRUE(dtm.Create() && dtm.InitNew());
    // The DTM may fail at the environment or at the choice of the device type; either will do.
    EXPECT_FALSE(dtm.Environment() && dtm.ChooseDeviceType(GetParam().place));
    EXPECT_TRUE(frame->WaitFor("OnErrorMessage", 5000));
    EXPECT_THAT(Errors(), testing::Contains(HasSubstr("\"/nowhere\" lacks schemas")));
}

FOR_EVERY_DEVICE(Habits);
