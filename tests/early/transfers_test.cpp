// The whole data set from and to a simulated device.

#include "tests/early/device_fixture.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/thread/DtmThreadEvents.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class Dq7Transfers : public Dq7Test {
protected:
    CommandOutcome Write(DWORD id, const CComVariant& value) {
        requests.clear();
        CComVariant content(value);
        return CommandOutcome::Of(
            dtm.As<IDtmCommands>()->ExchangeWithDevice(id, IDtmCommands::WriteAndWait, nullptr, &content));
    }
};

}  // namespace

// Whatever the device is set to: its data set, saved and loaded again, gives it back unchanged.
TEST_F(Dq7Transfers, GiveTheDeviceItsOwnDataSetBack) {
    Connect();
    for (const char* request : {"53 0006", "53 0121", "35 0641680000C0A00000", "145 000641A8000040733333",
                                "59 07", "34 40200000", "162 05", "136 0003", "138 0002394248000027414CCCCD"})
        Command(request);
    ASSERT_TRUE(Upload());
    EXPECT_EQ(requests.size(), 96u);
    EXPECT_TRUE(IsEqual());
    const std::string before = Memory();

    Reopen();
    EXPECT_TRUE(IsEqual());
    SetParamValueString(parameters, u"PT-1", 826);
    EXPECT_FALSE(IsEqual());
    SetParamValueString(parameters, u"PT-0047", 826);

    Tell("factory");
    EXPECT_NE(Memory(), before);
    ASSERT_TRUE(Download());
    EXPECT_TRUE(IsEqual());
    EXPECT_EQ(Memory(), before);
}

TEST_F(Dq7Transfers, AreSoundForANewDataSet) {
    Connect();
    ASSERT_TRUE(Download());
    EXPECT_THAT(Sent("35/"), ElementsAre("35/073F80000000000000"));
    EXPECT_THAT(Sent("53/"), ElementsAre("53/0007", "53/0120"));
    EXPECT_THAT(Sent("169/"), ElementsAre("169/01350000"));
}

// An order to correct the position, which an old data set may hold, is none for now.
TEST_F(Dq7Transfers, LeaveOutWhatTheDeviceMustNotBeTold) {
    Connect();
    SetParamValueInt(parameters, 2, 200);
    ASSERT_TRUE(Download());
    EXPECT_THAT(Sent("128/"), IsEmpty());
}

TEST_F(Dq7Transfers, TakeWhatAShortAnswerHas) {
    constexpr DWORD kUpperEnd = 268, kLowerTrim = 303, kUpperTrim = 304;
    Connect();
    Command("145 000741A8000040733333");
    Tell("set pressure.lowerTrim 0.125");
    Tell("short 70 10");
    Tell("short 80 6");
    ASSERT_TRUE(Upload());
    EXPECT_EQ(GetParamValueFloat(parameters, kUpperEnd), 20.8f);
    EXPECT_EQ(GetParamValueFloat(parameters, kLowerTrim), 0.125f);
    EXPECT_EQ(GetParamValueFloat(parameters, kUpperTrim), 1);
}

// A unit or a point says itself which one it is, whatever was exchanged before.
TEST_F(Dq7Transfers, WriteSingleValuesUnderTheirOwnSelector) {
    Connect();
    ASSERT_TRUE(Upload());
    ASSERT_TRUE(Download());
    EXPECT_TRUE(Write(286, CComVariant(BYTE{8})));
    EXPECT_THAT(requests, Contains("53/0008"));
    EXPECT_TRUE(Write(331, CComVariant(BYTE{33})));
    EXPECT_THAT(requests, Contains("53/0121"));
    EXPECT_TRUE(Write(352, CComVariant(50.f)));
    EXPECT_THAT(Sent("138/"), ElementsAre("138/0005394248000027"
                                          "41A00000"));

    for (const char16_t* point : {u"", u"0000", u"0041"}) {
        SetBothValues(parameters, CComVariant(point), 10103);
        requests.clear();
        EXPECT_FALSE(WriteDevice(dtm.dtm, 10102));
        EXPECT_THAT(requests, IsEmpty());
    }
}

// The range is written in the unit that the device has, not in that of the data set.
TEST_F(Dq7Transfers, WriteTheRangeInTheUnitThatIsShown) {
    Connect();
    Command("53 0008");
    EXPECT_TRUE(Write(864, CComVariant(400.f)));
    EXPECT_THAT(Sent("35/"), ElementsAre("35/0843C8000000000000"));
    EXPECT_EQ(Tell("show pressure.upperRange"), "400");
}

// Whoever changes the unit: the range that is written beside a new value stays the same pressure.
TEST_F(Dq7Transfers, WriteTheRangeAfterItsUnitHasChanged) {
    constexpr DWORD kUnit = 286, kLower = 865, kUnitAndValues = 10004, kRange = 10011;
    const auto upperRange = [&] { return std::stof(Tell("show pressure.upperRange")); };
    Connect();
    ASSERT_TRUE(Upload());
    EXPECT_FLOAT_EQ(upperRange(), 0.6f);
    EXPECT_TRUE(Write(kUnit, CComVariant(BYTE{6})));
    EXPECT_TRUE(Write(kLower, CComVariant(1.f)));
    EXPECT_FLOAT_EQ(upperRange(), 8.702265f);  // psi

    Command("53 0008");  // somebody else; the DTM hears of the range before its unit
    EXPECT_TRUE(ReadDevice(parameters, kRange) && ReadDevice(parameters, kUnitAndValues));
    EXPECT_TRUE(Write(kLower, CComVariant(100.f)));
    EXPECT_FLOAT_EQ(upperRange(), 600);  // mbar

    Command("53 0007");  // it only hears of the unit
    EXPECT_TRUE(ReadDevice(parameters, kUnitAndValues));
    EXPECT_TRUE(Write(kLower, CComVariant(0.1f)));
    EXPECT_FLOAT_EQ(upperRange(), 0.6f);
}

// A device that was reset, or has taken a data set, has other values than those that were read before.
TEST_F(Dq7Transfers, WriteTheRangeBesideWhatTheDeviceHasNow) {
    Connect();
    Command("35 0741000000BF800000");
    ASSERT_TRUE(Upload());
    Tell("factory");
    SetParamValueInt(parameters, 1, dq7::Tables().signals.forgetReads);
    EXPECT_TRUE(Write(864, CComVariant(0.5f)));
    EXPECT_THAT(Sent("35/"), ElementsAre("35/073F00000000000000"));

    Tell("short 35 0");
    ASSERT_TRUE(Download());
    EXPECT_TRUE(Write(864, CComVariant(0.5f)));
    EXPECT_THAT(Sent("35/"), ElementsAre("35/073F000000BF800000"));
}

TEST_F(Dq7Transfers, RefuseAnotherDeviceEachTime) {
    Configure();
    Tell("set device.type 32746");
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    ASSERT_TRUE(dtm.SetCommunication(channel));
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(frame->WaitFor("OnErrorMessage")) << round;
        EXPECT_THAT(frame->Take(), Contains(HasSubstr("not a Kemra Tervin Dq7")));
        ASSERT_TRUE(WaitUntil([&] {
            LONG state = dsONLINE;
            dtm.As<IqoFdtBaseDTM>()->GetDTMState(&state);
            return state == dsCOMMUNICATIONSET;
        }));
        dtm.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(LONG{ETM_GO_ONLINE}), CComVariant());
    }
}

// The stored values are those that the device should tell, so silence must not pass for an answer.
TEST_F(Dq7Transfers, RefuseADeviceThatDoesNotTellWhatItIs) {
    Configure();
    silent.insert(0);
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    ASSERT_TRUE(dtm.SetCommunication(channel));
    PlatformClock::SetSpeed(100);
    EXPECT_FALSE(Upload());
    PlatformClock::SetSpeed(1);
    EXPECT_THAT(Sent("3"), IsEmpty());
}

// No check of the device follows then, for which an accepted transfer would wait.
TEST_F(Dq7Transfers, EndWhenTheLineDoesNotConnect) {
    channel->offersHart = false;
    Configure();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    EXPECT_FALSE(Upload());
    EXPECT_TRUE(frame->Has("OnUploadFinished(7, 0)"));
    EXPECT_FALSE(Download());
    EXPECT_TRUE(frame->Has("OnDownloadFinished(7, 0)"));
}

TEST_F(Dq7Transfers, KeepTheMarkOfAnEditWhenTheyAreCancelled) {
    Connect();
    SetParamValueFloat(parameters, 0.25f, 864);
    const auto transfers = dtm.As<IDtmOnlineParameter>();
    VARIANT_BOOL accepted = VARIANT_FALSE, cancelled = VARIANT_FALSE;
    channel->answer = [&](int command, const std::string& data) {
        if (command == 13) transfers->CancelAction(CComBSTR(u"7"), &cancelled);
        return Answer(command, data);
    };
    transfers->UploadRequest(CComBSTR(u"7"), nullptr, &accepted);
    EXPECT_TRUE(WaitUntil([&] { return cancelled && !GetParamValueInt(parameters, common::UploadRuns); }));
    channel->answer = [this](int command, const std::string& data) { return Answer(command, data); };
    EXPECT_THAT(Sent("174"), IsEmpty());

    EXPECT_EQ(dtm.As<IPersistStreamInit>()->IsDirty(), S_OK);
    CComBSTR document;
    ASSERT_EQ(dtm.As<IDtmParameter>()->GetParameters(CComBSTR(u""), &document), S_OK);
    EXPECT_THAT(ToUtf8(document.View()), Not(HasSubstr("allDataLoaded")));
    ASSERT_TRUE(Upload());
    document.Empty();
    dtm.As<IDtmParameter>()->GetParameters(CComBSTR(u""), &document);
    EXPECT_THAT(ToUtf8(document.View()), HasSubstr("allDataLoaded"));
}

// Older devices tell less. What nobody knows stays in the device until somebody enters it.
TEST_F(Dq7Transfers, LeaveAloneWhatTheDeviceDidNotTell) {
    constexpr DWORD kDamping = 298, kLowerEnd = 271, kLighting = 216, kLanguage = 213;
    Connect();
    Command("34 40200000");
    Command("145 000741A8000040733333");
    Tell("short 15 2");
    Tell("short 70 14");
    Tell("short 156 10");
    ASSERT_TRUE(Upload());
    EXPECT_TRUE(IsTold("did not tell"));
    const std::string before = Memory();
    Reopen();
    ASSERT_TRUE(Download());
    EXPECT_TRUE(IsEqual());
    EXPECT_EQ(Memory(), before);

    SetParamValueFloat(parameters, 5, kDamping);
    ASSERT_TRUE(Download());
    EXPECT_THAT(Sent("34/"), ElementsAre("34/40A00000"));

    // The command that carries the new value would write over the others.
    SetParamValueInt(parameters, 0, kLanguage);
    EXPECT_FALSE(Download());
    Tell("healthy");
    ASSERT_TRUE(Download());
    EXPECT_EQ(Tell("show display.lighting"), "1");
    EXPECT_EQ(Tell("show loop.lowerLimit"), "3.8");
    (void)kLowerEnd, (void)kLighting;
}
