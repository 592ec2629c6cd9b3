// One value read from the device or written to it, which leaves everything else there as it is.

#include "tests/dn7/device_fixture.h"
#include "toolkit/include/DeviceCommand.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr DWORD kPressureUnit = 286, kTemperatureUnit = 331, kLastResponse = 814;

// Write and Read clear the recorded requests first, so what a test finds there belongs to its last
// call. Cell asks the played transmitter itself and not the parameters, so it shows what has
// arrived at the device.
class SingleValues : public Dn7Test {
protected:
    SingleValues() { transmitter = MakeTransmitter("Dn7"); }

    std::string Cell(const std::string& name) { return Tell("show " + name); }
    // The exchange wants a pointer to a variant that it may change, hence the local copy of the
    // value. WriteAndWait makes the outcome known on return, so a test can look at the requests
    // and cells right after it.
    CommandOutcome Write(DWORD id, const CComVariant& value) {
        requests.clear();
        CComVariant content(value);
        return CommandOutcome::Of(
            dtm.As<IDtmCommands>()->ExchangeWithDevice(id, IDtmCommands::WriteAndWait, nullptr, &content));
    }
    CommandOutcome Read(DWORD id) {
        requests.clear();
        return ReadDevice(parameters, id);
    }
};

}  // namespace

TEST_F(SingleValues, LeaveTheirNeighboursAsTheDeviceHasThem) {
    Connect();
    // The neighbours are cells that a write of the value could change along with it, such as tag
    // and date, which go out in one command with the descriptor.
    const struct {
        DWORD id;
        CComVariant value;
        const char* cell;
        std::vector<std::string> neighbours;
    } cases[] = {
        {845, CComVariant(u"NEW TEXT"), "device.descriptor", {"device.tag", "device.date"}},
        {10266, CComVariant(10.0f), "pressure.upperRange", {"pressure.lowerRange", "pressure.unit"}},
        {249, CComVariant(BYTE{0}), "timer.state", {"timer.interval"}},
        {841, CComVariant(BYTE{0}), "device.pollingAddress", {"loop.mode"}},
        {213,
         CComVariant(BYTE{0}),
         "display.language",
         {"display.layout", "display.line1", "display.decimals"}},
        {221, CComVariant(BYTE{4}), "decimals.pressure", {"decimals.temperature", "decimals.density"}},
    };
    // These are set at the device after Connect. Neighbours that were filled in from older values
    // instead of the device's present ones would therefore differ after the write.
    Tell("set pressure.lowerRange 0.5");
    Tell("set timer.interval 180");
    Tell("set loop.mode 0");
    for (const auto& [id, value, cell, neighbours] : cases) {
        SCOPED_TRACE(cell);
        // The neighbours are compared with their own state before the write, so the table needs no
        // expected values for them.
        std::vector<std::string> before, after;
        for (const std::string& neighbour : neighbours) before.push_back(Cell(neighbour));
        EXPECT_TRUE(Write(id, value));
        for (const std::string& neighbour : neighbours) after.push_back(Cell(neighbour));
        EXPECT_EQ(after, before);
    }
}

// The device fills texts up with blanks, which nobody has typed.
TEST_F(SingleValues, AreShownWithoutTheBlanksOfTheDevice) {
    Connect();
    EXPECT_TRUE(Write(826, CComVariant(u"PT-9")));
    EXPECT_EQ(GetOnlineValueString(parameters, 826), u"PT-9");
    EXPECT_TRUE(Write(258, CComVariant(u"BOILER")));
    EXPECT_EQ(GetOnlineValueString(parameters, 258), u"BOILER");
    // The 15 characters keep the blanks between the words; what goes is the filling at the end.
    EXPECT_TRUE(Read(845));
    EXPECT_EQ(GetOnlineValueString(parameters, 845), u"FEED WATER PUMP");
}

// The device's own keys and other masters may have changed them since they were read last.
TEST_F(SingleValues, ReadTheirNeighboursRightBefore) {
    Connect();
    // The tag changes at the device in both rounds, and the second one shows that an earlier
    // answer is not used again: with PT-8 kept from the first round, the write would put it back
    // over PT-9.
    for (const char* tag : {"PT-8", "PT-9"}) {
        Tell(std::string("set device.tag ") + tag);
        EXPECT_TRUE(Write(845, CComVariant(u"NEW TEXT")));
        // 13 fetches the tag, descriptor and date, and 18 sends them back together with the new
        // descriptor.
        EXPECT_THAT(requests, ElementsAre("13", testing::StartsWith("18/")));
        EXPECT_EQ(Cell("device.tag"), tag);
    }
}

TEST_F(SingleValues, AreNotWrittenBesideUnknownNeighbours) {
    Connect();
    // A silent device is waited for, so the clock runs faster here. The speed is set by a static
    // call and does not end with the fixture, hence the 1 at the end.
    PlatformClock::SetSpeed(100);
    // One fault gives no answer at all, the other an answer with response code 5. Both have to
    // stop the write after the 13, because an 18 without known neighbours would overwrite them.
    for (const char* fault : {"silent 13", "code 13 5"}) {
        Tell(fault);
        EXPECT_EQ(Write(845, CComVariant(u"NEW")).kind, CommandOutcome::Unanswered);
        EXPECT_THAT(requests, ElementsAre("13"));
        EXPECT_NE(GetParamValueInt(parameters, kLastResponse), 0);
        Tell("healthy");
    }
    PlatformClock::SetSpeed(1);
}

TEST_F(SingleValues, GoOutWithTheDevicesUnitAndTheirOwnSelector) {
    // 65/0006412000003F800000 reads as selector 00, unit 06, upper value 41200000, which is 10.0,
    // and lower value 3F800000, which is 1.0. Writing 278 sets the lower one and has to send the
    // 10.0 that the case before it left in the device. So the order of these two cases matters.
    const struct {
        DWORD id;
        CComVariant value;
        std::vector<std::string> requests;
    } cases[] = {
        {277, CComVariant(10.0f), {"151/01", "63/00", "151/01", "65/00064120000000000000"}},
        {278, CComVariant(1.0f), {"63/00", "151/01", "65/0006412000003F800000"}},
        {10204, CComVariant(1.0f), {"134/C8", "139/5B3F800000"}},
        {200, CComVariant(BYTE{1}), {"128/0101"}},
        {856, CComVariant(12.0f), {"66/002741400000"}},  // not the value of 880, which has the same bytes
    };
    Connect();
    // The 06 in the 65 requests is this unit, which is asked for with 151/01 before the write.
    Tell("set pressure.unit 6");
    // This has to be a copy: the new function calls it, and would call itself without end if it
    // went through the channel.
    const auto answer = channel->answer;
    channel->answer = [&](int command, const std::string& data) {
        const auto told = answer(command, data);
        if (command != 134 && command != 139) return told;
        // The code is set after the original has been asked, so whatever that left for these two
        // commands is overwritten. The 5B in the answer to 134 is the unit that the write with 139
        // has to repeat.
        channel->responseCodes[command] = 0;  // of a sister with a density
        return std::optional<std::string>(command == 134 ? "C85B" : data);
    };
    // 4.0 would go out as 40800000, so the 41400000 expected for 856, which is 12.0, tells the two
    // apart.
    SetOnlineValueFloat(parameters, 4, 880);
    for (const auto& [id, value, expected] : cases) {
        EXPECT_TRUE(Write(id, value)) << id;
        EXPECT_EQ(requests, expected);
    }
}

// Somebody has changed it at the device, and a value tells.
TEST_F(SingleValues, BringTheirUnitAlong) {
    constexpr DWORD kPressure = 284, kUpperRange = 10266;
    Connect();
    EXPECT_TRUE(Read(kUpperRange));
    Tell("set pressure.unit 8");
    // Only the pressure is read after the change, yet the unit and the upper range have to follow:
    // 16 bar is shown as 16000.
    EXPECT_TRUE(Read(kPressure));
    EXPECT_EQ(GetOnlineValueInt(parameters, kPressureUnit), 8);
    EXPECT_EQ(GetOnlineValueString(parameters, kUpperRange), CComBSTR(u"16000"));
}

TEST_F(SingleValues, AreReadWithTheirOwnRequestData) {
    const struct {
        DWORD id;
        const char* request;
        const char* shown;
    } cases[] = {
        {kPressureUnit, "151/01", "7"}, {284, "177/01", ""}, {345, "135/00", "2"},  {200, "129/01", "0"},
        {350, "137/0003", "100"},       {261, "173/01", ""}, {304, "191/01", "25"},
    };
    Connect();
    // This leaves 04 as request data, and the read of 286 must still ask with its own 01.
    EXPECT_TRUE(ReadDevice(parameters, 10119, "04"));  // as the last reader left it
    for (const auto& [id, request, shown] : cases) {
        EXPECT_TRUE(Read(id)) << id;
        EXPECT_THAT(requests, ElementsAre(request));
        // An empty text stands for a value that is not compared; its request has been checked by
        // then.
        if (!*shown) continue;
        EXPECT_EQ(ToUtf8(GetOnlineValueString(parameters, id).View()), shown) << id;
    }
    // The reads above have used their own data without leaving it here.
    EXPECT_EQ(GetParamValueString(parameters, 10120), u"04");
    EXPECT_EQ(GetOnlineValueInt(parameters, kTemperatureUnit), 32);
    EXPECT_FALSE(Read(10462)) << "the trim point of a temperature, answered in bar";

    // Another variable's answer is none.
    const auto answer = channel->answer;
    // Each request is now answered as if 04 had been asked for. Taking that answer would put the
    // temperature unit 32 into 286.
    channel->answer = [&](int command, const std::string&) { return answer(command, "04"); };
    EXPECT_FALSE(Read(kPressureUnit));
    EXPECT_EQ(GetOnlineValueInt(parameters, kPressureUnit), 7);
}

// Both variables of the device count, each with what the data set has of it.
TEST_F(SingleValues, AreComparedWithTheDataSet) {
    Connect();
    PlatformClock::SetSpeed(100);
    VARIANT_BOOL accepted = VARIANT_FALSE;
    dtm.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(u"U"), CComBSTR(u""), &accepted);
    // Without a finished upload there is no data set to compare with, so the test ends here on
    // failure.
    ASSERT_TRUE(frame->WaitFor("OnUploadFinished(U, -1)"));
    const auto compare = [&] {
        CComBSTR result;
        EXPECT_EQ(dtm.As<IDtmOnlineDiagnosis>()->Compare(&result), S_OK);
        return ToUtf8(result.View());
    };
    EXPECT_THAT(compare(), testing::HasSubstr("\"equal\""));
    // A row holds a cell, a value that differs and the one it had. The last is put back so that
    // the next row shows nothing but its own difference.
    for (const auto& [cell, other, same] : {std::array<std::string, 3>{"pressure.damping", "3", "0.5"},
                                            {"pressure.displayUnit", "6", "7"},
                                            {"temperature.unit", "33", "32"}}) {
        Tell("set " + cell + " " + other);
        EXPECT_THAT(compare(), testing::HasSubstr("notEqual")) << cell;
        Tell("set " + cell + " " + same);
    }
    // What the device has measured since then is no difference, nor is the last digit of a converted value.
    Tell("set temperature.max 70");
    constexpr DWORD kUpperRange = 10266;
    // For an upper range of 16 this gives about 16.000015, which a float can tell from 16 but the
    // comparison has to accept.
    SetParamValueFloat(parameters, GetParamValueFloat(parameters, kUpperRange) * 1.000001F, kUpperRange);
    EXPECT_THAT(compare(), testing::HasSubstr("\"equal\""));
    PlatformClock::SetSpeed(1);
}
