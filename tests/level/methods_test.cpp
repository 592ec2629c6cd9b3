// What the buttons of the pages send to a Dq7.

#include "tests/level/device_fixture.h"
#include "toolkit/device/DeviceMethods.h"
#include "toolkit/include/DeviceCommand.h"

using testing::ElementsAre;
using testing::ElementsAreArray;

using LevelMethods = LevelTest;

TEST_F(LevelMethods, SendTheCommandsOfThisDevice) {
    Connect();
    // Requests are written as the command number, a slash and the data in hex. An empty list of
    // messages means that the method must tell the user nothing.
    const struct {
        const char* name;
        std::vector<std::string> requests;
        std::vector<UINT> messages;
    } cases[] = {
        {"mth_Squawk", {"72/01", "72/00"}, {814}},
        {"mth_CorrectLage", {"128/0002", "129/00"}, {818}},
        {"mth_CorrectZeroPoint", {"52/00", "80/00"}, {817}},
        {"mth_selbsttest", {"41"}, {829, 831}},
        {"height_pointer_reset", {"133/02", "132/02"}, {}},
        {"atcTemperature_pointer_reset", {"133/05", "132/05"}, {}},
    };
    for (const auto& each : cases) {
        // Requests and frame events pile up, so both are emptied before each method; otherwise the
        // traffic of the row before would be compared as well.
        requests.clear();
        frame->Take();
        EXPECT_EQ(RunDeviceMethod(level::Description(), parameters, each.name), S_OK) << each.name;
        EXPECT_THAT(requests, ElementsAreArray(each.requests)) << each.name;
        EXPECT_THAT(TakeMessages(), ElementsAreArray(each.messages)) << each.name;
    }
    // The order to correct the position went out as 128/0002, but that 2 must not stay in the data
    // set.
    EXPECT_NE(GetParamValueInt(parameters, 200), 2);
    EXPECT_EQ(Tell("show pressure.value"), "0");
}

// Two bits each of one status byte
TEST_F(LevelMethods, ReadBitsOfTheStatusOnTheirOwn) {
    Connect();
    Tell("set status.additional 0000508000000000000000000000");
    ASSERT_TRUE(ReadDevice(dtm.dtm, 10020));
    // The two results differ, so neither swapped fields nor a byte read as a whole could pass.
    EXPECT_EQ(GetOnlineValueInt(parameters, 10297), 2);
    EXPECT_EQ(GetOnlineValueInt(parameters, 10298), 1);
}

// The device checks its table when it is to use it, and the DTM reads it again: once, whatever writes the
// function.
TEST_F(LevelMethods, ReadTheTableOnceWhenItComesIntoForce) {
    constexpr DWORD kFunction = 862, kWriteFunction = 10019;
    // The DTM waits while the device checks its table; the faster clock shortens that wait and is
    // put back at the end.
    PlatformClock::SetSpeed(100);
    Connect();
    Tell("set table.points 2");
    for (const DWORD written : {kFunction, kWriteFunction}) {
        SetBothValues(parameters, LONG{4}, kFunction);
        requests.clear();
        EXPECT_TRUE(WriteDevice(parameters, written));
        // ElementsAre wants the exact sequence, so a second reading of the table would fail. With
        // two points in use, points 1 and 2 are read.
        EXPECT_THAT(requests, ElementsAre("47/04", "150/03", "135/00", "137/0001", "137/0002")) << written;
    }
    PlatformClock::SetSpeed(1);
}
