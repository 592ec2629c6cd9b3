// The whole data set from and to a simulated device.

#include "tests/level/device_fixture.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/interfaces/Device.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class LevelTransfers : public LevelTest {
protected:
    // Reads the data set and not the online value; several tests below depend on the two being
    // different.
    float Stored(DWORD id) { return GetParamValueFloat(parameters, id); }
};

class BothDevices : public LevelTransfers, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, BothDevices, testing::Values(0, 1));

}  // namespace

// Others change the data set while a page reads the device.
TEST_F(LevelTransfers, LetChangesHaveTheirEffectsWhilePagesRead) {
    constexpr DWORD kTransferFunction = 862, kOfPressure = 10433;
    constexpr LONG kDevicePage = 8, kTable = 4;
    Connect(kPressure);
    bool hasChanged = false;
    channel->answer = [&](int command, const std::string& data) {
        // The exchange makes the change happen once, within the first request, so it falls in the
        // middle of the reading.
        if (!std::exchange(hasChanged, true)) SetParamValueInt(parameters, kTable, kOfPressure);
        return Answer(command, data);
    };
    // The page is read in the background, which is why the test has to wait for the first request
    // afterwards.
    dtm.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(EVENT_READ_PAGE), CComVariant(kDevicePage));
    while (!hasChanged) Pause(10);
    // Nothing set 862 directly: it follows 10433 through a rule, and that rule must work during a
    // transfer too.
    EXPECT_EQ(GetParamValueInt(parameters, kTransferFunction), kTable);
}

// Whatever the device is set to: its data set, saved and loaded again, gives it back unchanged.
TEST_P(BothDevices, TakeTheirOwnDataSetBack) {
    const bool isLevel = GetParam() == kLevel;
    Connect(GetParam());
    Tell("set device.sensorType 3");
    // These go straight to the device, past the DTM, so the upload has to fetch settings that the
    // data set has never seen.
    for (const char* request : {"131 0006", "131 0121", "145 002741A8000040733333", "153 0608", "59 07"})
        Command(request);
    if (isLevel) {
        for (const char* request :
             {"131 0230", "131 C85C", "141 0003", "164 30437A0000", "153 022F", "139 5C44480000"})
            Command(request);
    }
    ASSERT_TRUE(Upload());
    EXPECT_TRUE(IsEqual());
    const std::string before = Memory();

    Reopen();
    EXPECT_TRUE(IsEqual());
    // The reset puts the device back to its delivery state. The sensor type is set again so that
    // the saved data set still fits the device.
    Tell("factory");
    Tell("set device.sensorType 3");
    // Without a difference here, a download that wrote nothing would pass the comparison at the
    // end.
    EXPECT_NE(Memory(), before);
    ASSERT_TRUE(Download());
    EXPECT_TRUE(IsEqual());
    EXPECT_EQ(Memory(), before);
}

// Also points that the data set did not have in use before.
TEST_F(LevelTransfers, LeavePointsAloneThatTheDeviceDidNotTell) {
    Connect(kLevel);
    // Command 137, which reads a point, is answered too short, so the data set does not learn all
    // points. The download must not fill the gaps with values of its own.
    Tell("short 137 10");
    ASSERT_TRUE(Upload());
    Tell("healthy");
    const std::string before = Memory();
    ASSERT_TRUE(Download());
    EXPECT_EQ(Memory(), before);
}

TEST_P(BothDevices, TransferWhatTheSensorHas) {
    const bool isLevel = GetParam() == kLevel;
    Connect(GetParam());
    ASSERT_TRUE(Upload());
    // The exact count guards the whole upload: a command added, dropped or sent twice changes it.
    // The second count, after both options are set, is higher because the sensor then has more to
    // tell.
    EXPECT_EQ(requests.size(), isLevel ? 120u : 103u);

    Reopen();
    Tell("set device.atcCompensation 1");
    Tell("set device.sensorType 3");
    ASSERT_TRUE(Upload());
    EXPECT_EQ(requests.size(), isLevel ? 125u : 109u);
    EXPECT_THAT(Sent("151/0"), Contains("151/06"));
    ASSERT_TRUE(Download());
    EXPECT_THAT(Sent("153/06"), ElementsAre("153/0607"));
    EXPECT_THAT(Sent("131/05"), ElementsAre("131/0520"));

    // The sensor is changed while the DTM stays connected.
    constexpr DWORD kStaticPressureUnit = 10130;
    // The data set first learns of a sensor of type 1, then of type 3 again with another unit. The
    // second upload must take up that unit although the connection was never closed.
    Tell("set device.sensorType 1");
    ASSERT_TRUE(Upload());
    Tell("set device.sensorType 3");
    Tell("set staticPressure.unit 12");
    ASSERT_TRUE(Upload());
    EXPECT_EQ(Stored(kStaticPressureUnit), 12);
}

TEST_F(LevelTransfers, DownloadWritesHeightsInTheirUnit) {
    Connect();
    ASSERT_TRUE(Upload());
    SetParamValueInt(parameters, 48, 10126);  // centimetres
    SetParamValueFloat(parameters, 250, 10236);
    SetParamValueFloat(parameters, 125, 352);
    SetParamValueInt(parameters, 5, 345);
    ASSERT_TRUE(Download());
    // 30 is the unit code 48 in hex and 437A0000 is the float 250, so the number goes out as
    // entered, with its unit in front.
    EXPECT_THAT(Sent("164"), ElementsAre("164/30437A0000"));
    // 352 is the height of point 5, and 42FA0000 is 125 in the same unit.
    EXPECT_THAT(Sent("138/0005"), ElementsAre("138/00053042FA00002947C34F80"));
    // With five points in use, point 6 must not be sent.
    EXPECT_THAT(Sent("138/0006"), IsEmpty());
}

// The device told its range in bar, and has got another unit since then.
TEST_F(LevelTransfers, ARangeIsWrittenInTheUnitShownBesideIt) {
    constexpr DWORD kUnit = 286, kRange = 10274, kUpperRange = 10266;
    Connect(kPressure);
    // Brings the range into the online values together with the unit that the device has at this
    // moment.
    ASSERT_TRUE(ReadDevice(parameters, kRange, "00"));
    SetOnlineValueInt(parameters, 6, kUnit);
    ASSERT_TRUE(WriteDevice(parameters, kUnit));
    SetOnlineValueFloat(parameters, 10, kUpperRange);
    ASSERT_TRUE(WriteDevice(parameters, kUpperRange));
    // Had the 10 been sent with the unit read earlier, the device would have converted it and
    // would now show another number.
    EXPECT_EQ(Tell("show pressure.upperRange"), "10");
}

// The device takes no points while its table is in force, and a loop in service must not jump for nothing.
TEST_F(LevelTransfers, DownloadWritesOtherPointsWhileTheOutputIsLinear) {
    constexpr DWORD kSecondHeight = 349;
    const std::vector<std::string> none;
    // Picks out the requests that matter here: the function (47), command 136 and the writing of
    // point 2. The rest of the download is ignored.
    const auto sentOfTable = [&] {
        std::vector<std::string> sent;
        for (const std::string& request : requests)
            if (request.starts_with("47") || request.starts_with("136") || request.starts_with("138/0002"))
                sent.push_back(request);
        return sent;
    };
    Connect();
    Command("47 04");
    ASSERT_TRUE(Upload());
    PlatformClock::SetSpeed(100);
    ASSERT_TRUE(Download());
    // The data set matches the device, so the table stays in force and the output does not move.
    EXPECT_EQ(sentOfTable(), none);

    SetParamValueFloat(parameters, 2, kSecondHeight);
    ASSERT_TRUE(Download());
    // The output is made linear first, then point 2 is written with 40000000, the float 2, and the
    // table comes back into force last.
    EXPECT_THAT(sentOfTable(), ElementsAre("47/00", "136/0004", "138/00022D4000000029460CA000", "47/04"));
    EXPECT_EQ(Tell("show loop.transferFunction"), "4");
    EXPECT_EQ(Stored(kSecondHeight), 2);

    SetParamValueFloat(parameters, 3, kSecondHeight);
    // The device no longer answers when a point is written, so the download breaks off after the
    // output was made linear, and the user has to be told so.
    silent.insert(138);
    for (int n = 0; n < 2; ++n) {  // then it is linear from the start, as a new device is
        frame->Take();
        EXPECT_FALSE(Download());
        EXPECT_TRUE(IsTold("The current output is linear now"));
    }
    EXPECT_EQ(Tell("show loop.transferFunction"), "0");
    silent.clear();

    // The answer to command 15 is fixed from here on. Its second byte, 00, is the function, so the
    // device reads as linear whatever was written.
    answers[15] = "010007" + std::string(30, '0');  // the device finds its table useless and stays linear
    EXPECT_FALSE(Download());
    EXPECT_TRUE(IsTold("Not written to the device"));
    // The choice in the data set survives the failure, so a later download can try again.
    EXPECT_EQ(GetParamValueInt(parameters, 862), 4);
}

TEST_P(BothDevices, KeepTheirRangeAndTableWhenNobodyHasEnteredOne) {
    Connect(GetParam());
    // Taken from the device itself before the download. No upload came first, so range and table
    // in the data set are still starting values that must not overwrite the real ones.
    const std::string before = Tell("cells Range") + Tell("cells .point");
    ASSERT_TRUE(Download());
    EXPECT_TRUE(IsTold("The device keeps its own values"));
    EXPECT_EQ(Tell("cells Range") + Tell("cells .point"), before);
    EXPECT_TRUE(IsEqual());
}

TEST_F(LevelTransfers, DownloadNamesTheWholeTableThatItLeavesOut) {
    constexpr DWORD kPoints = 345, kFirstOutput = 412;
    Connect();
    // The number of points and the first output are entered, but no heights. A table known in part
    // is left out whole, and the message also names point 2, which was not entered.
    SetParamValueInt(parameters, 2, kPoints);
    SetParamValueFloat(parameters, 50, kFirstOutput);
    ASSERT_TRUE(Download());
    EXPECT_TRUE(IsTold("Table point 2 input, Number of table points, Table point 1 output"));
}

TEST_F(LevelTransfers, DownloadNamesWhatTheDeviceRefuses) {
    Connect();
    ASSERT_TRUE(Upload());
    SetParamValueString(parameters, u"LT-1", 826);
    SetParamValueInt(parameters, 7, 822);
    // Command 18 is refused with code 16. It carries tag, descriptor and date together, so all
    // three are named although just the tag was changed.
    Tell("code 18 16");
    EXPECT_FALSE(Download());
    EXPECT_TRUE(IsTold("Not written to the device: HART tag, Descriptor, Date (Access restricted)"));
    // One refused command does not stop the others: the 7 set above still reaches the device.
    EXPECT_EQ(Tell("show device.responsePreambles"), "7");
}

// A data set that was saved after a correction of the position can hold the order to do it again.
TEST_F(LevelTransfers, DownloadDoesNotCorrectThePosition) {
    Connect();
    ASSERT_TRUE(Upload());
    // 2 is the order to set the position. The method for the button sends it as 128/0002, but a
    // download must leave it out.
    SetParamValueInt(parameters, 2, 200);
    ASSERT_TRUE(Download());
    EXPECT_THAT(Sent("128"), IsEmpty());
}

TEST_F(LevelTransfers, OnlyPointsOfTheTableAreExchanged) {
    Connect();
    ASSERT_TRUE(Upload());
    // The answers name point 0 and point 65, hex 41, both outside 1 to 64, and carry 10 (41200000)
    // twice. Each is cut to 24 digits, twelve bytes.
    for (const char* answer : {"00002D4120000029412000000", "00412D4120000029412000000"}) {
        answers[137] = std::string(answer).substr(0, 24);
        ReadDevice(dtm.dtm, 10065, "0005");
    }
    for (DWORD id = 348; id < 476; ++id) EXPECT_NE(Stored(id), 10) << id;
    // Heights start at 348 and outputs at 412. Without a check, point 0 would land in 347 and 411,
    // and point 65 in 412 and 476.
    for (const DWORD neighbour : {347, 411, 476}) EXPECT_NE(Stored(neighbour), 10) << neighbour;

    requests.clear();
    // A missing number, 0 and 65 have to be turned down before anything goes out on the line.
    for (const char16_t* point : {u"", u"0000", u"0041"}) {
        SetBothValues(parameters, CComVariant(point), 10104);
        EXPECT_FALSE(WriteDevice(dtm.dtm, 10103));
    }
    EXPECT_THAT(requests, IsEmpty());
}

// The user has given the device another unit than the data set has.
TEST_F(LevelTransfers, APreparedTableStaysWhenTheDeviceTellsItsOwn) {
    constexpr DWORD kHeightUnit = 10126, kTransferFunction = 862, kSecondHeight = 349;
    Connect();
    ASSERT_TRUE(Upload());
    EXPECT_FLOAT_EQ(Stored(kSecondHeight), 1.5f);
    // The user prepares another height offline, while the device still has 1.5 m.
    SetParamValueFloat(parameters, 2.5f, kSecondHeight);
    SetOnlineValueInt(parameters, 44, kHeightUnit);
    ASSERT_TRUE(WriteDevice(parameters, kHeightUnit));
    PlatformClock::SetSpeed(100);
    SetOnlineValueInt(parameters, 4, kTransferFunction);
    EXPECT_TRUE(WriteDevice(parameters, kTransferFunction));
    PlatformClock::SetSpeed(1);
    // Coming into force makes the DTM read the table again, now in feet: 1.5 m is 4.921 ft. The
    // reading goes to the online values and leaves the prepared 2.5 alone.
    EXPECT_NEAR(GetOnlineValueFloat(parameters, kSecondHeight), 4.921, 0.001);
    EXPECT_FLOAT_EQ(Stored(kSecondHeight), 2.5f);
}

TEST_F(LevelTransfers, TellWhatTheDeviceFindsWrongWithItsTable) {
    Connect();
    ASSERT_TRUE(Upload());
    Tell("set table.error 3");
    Tell("set table.errorPosition 5");
    frame->Take();
    PlatformClock::SetSpeed(100);
    SetBothValues(parameters, LONG{4}, 862);
    EXPECT_TRUE(WriteDevice(dtm.dtm, 862));
    PlatformClock::SetSpeed(1);
    // The message must give the reason and the position, 5, and no % may be left over from its
    // template.
    EXPECT_THAT(frame->Take(),
                Contains(AllOf(testing::StartsWith("UserDialog"), HasSubstr("Table has less than 2 points"),
                               HasSubstr("5"), Not(HasSubstr("%")))));
}

TEST_P(BothDevices, RefuseEachOther) {
    Configure(GetParam());
    PlugIn(GetParam() == kLevel ? kPressure : kLevel);
    dtm.As<IDtmOnlineHold>()->HoldOnline();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    // The device is identified in the background after the channel is accepted, so the refusal
    // arrives as an event and not as a result of SetCommunication.
    ASSERT_TRUE(frame->WaitFor("OnErrorMessage"));
    EXPECT_THAT(frame->Take(), Contains(HasSubstr(GetParam() == kLevel ? "not a KEMRA Tervin Dq7 Level"
                                                                       : "not a KEMRA Tervin Dq7 Pressure")));
}

// What an earlier connection told does not count.
TEST_F(LevelTransfers, AreRefusedWhileTheDeviceDoesNotSayWhatItIs) {
    Connect();
    ASSERT_TRUE(Upload());
    VARIANT_BOOL done = VARIANT_FALSE;
    dtm.dtm->PrepareToReleaseCommunication(&done);
    // The connection ends in two steps: the DTM reports that it is prepared, and only then may the
    // channel be taken away.
    ASSERT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication") && dtm.ReleaseCommunication());
    // Command 0 identifies a HART device. Without its answer the upload must fail, even though the
    // same device was recognised on the connection before.
    Tell("silent 0");
    PlatformClock::SetSpeed(100);
    ASSERT_TRUE(dtm.SetCommunication(channel));
    EXPECT_FALSE(Upload());
    PlatformClock::SetSpeed(1);
}
