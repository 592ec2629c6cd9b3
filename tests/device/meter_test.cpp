// A device that is described by tables alone, on the line: nothing in the engines knows its numbers.

#include "tests/device/testlibrary/MeterDtm.h"
#include "tests/toolkit/fixtures/LibraryTest.h"
#include "toolkit/device/DeviceMethods.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;

class Meter : public LibraryTest {
protected:
    Meter() : LibraryTest("MeterDtm.so", CLSID_MeterDtm, MeterDescription().Tables().texts) {}

    void PlugIn(int) override {}
    // Plays the device: takes a command with its data as hex digits and returns the data of the
    // answer, or nothing for a command it does not know.
    std::optional<std::string> Execute(int command, const std::string& data) override {
        switch (command) {
            case 0:
                return "FE0007050701010800000B010505000700002A002A01";
            case 200:
                return setup;
            case 201:
                // The first two digits, the sensor, stay and the damping behind them is replaced:
                // "0009" with data "0C" becomes "000C".
                setup = setup.substr(0, 2) + data;
                return data;
            case 202:
                // The answer repeats the number of the value asked for: "01" gives "0164", a flow
                // of 100, and "02" gives "0215", a temperature of 21.
                return data + (data == "01" ? "64" : "15");
            case 203:
                return total;
            case 204:
                total = "00000000";
                return data;
        }
        return std::nullopt;
    }
    bool Transfer(bool upload) {
        const auto online = dtm.As<IDtmOnlineParameter>();
        const CComBSTR id(u"T"), path(u"");
        VARIANT_BOOL accepted = VARIANT_FALSE;
        (upload ? online->UploadRequest(id, path, &accepted) : online->DownloadRequest(id, path, &accepted));
        // The -1 in the notice is VARIANT_TRUE, so a transfer that ended without success does not
        // match.
        return accepted && frame->WaitFor(upload ? "OnUploadFinished(T, -1)" : "OnDownloadFinished(T, -1)");
    }

    std::string setup = "0009";  // no temperature sensor, damping 9
    std::string total = "00000064";
};

TEST_F(Meter, IsReadAndWritten) {
    Connect();
    EXPECT_TRUE(Transfer(true));
    EXPECT_THAT(requests, ElementsAre("0", "200", "203"));
    EXPECT_EQ(GetParamValueInt(parameters, METER_DAMPING), 9);
    EXPECT_EQ(GetParamValueInt(parameters, METER_TOTAL), 100);

    requests.clear();
    SetParamValueInt(parameters, 12, METER_DAMPING);
    EXPECT_TRUE(Transfer(false));
    // 12 is 0C in hex. Only the command that writes the damping is sent.
    EXPECT_THAT(requests, ElementsAre("201/0C"));
}

TEST_F(Meter, TellsLiveValuesThatItHas) {
    Connect();
    const SParamUpdateInfo wish(METER_LIVE, 50);
    const auto subscribe = [&](std::span<const SParamUpdateInfo> wishes) {
        requests.clear();
        EXPECT_EQ(dtm.As<IqoFdtBaseDTM>()->SetParameterUpdateList(CComBSTR(u"page"), wishes), S_OK);
        // Six requests are enough to see the values repeat. An empty list ends the updates, so
        // there is nothing to wait for.
        WaitUntil([&] { return requests.size() >= 6 || wishes.empty(); });
    };
    subscribe({&wish, 1});
    EXPECT_THAT(requests, Contains("202/01").Times(testing::Ge(2)));
    EXPECT_THAT(requests, Not(Contains("202/02")));
    EXPECT_EQ(GetOnlineValueInt(parameters, METER_FLOW), 100);

    // With a sensor the same wish covers a second value, so 202 is now sent for "02" as well.
    SetParamValueInt(parameters, 1, METER_HAS_SENSOR);
    subscribe({&wish, 1});
    EXPECT_THAT(requests, IsSupersetOf({"202/01", "202/02"}));
    EXPECT_EQ(GetOnlineValueInt(parameters, METER_TEMPERATURE), 21);
    subscribe({});
}

TEST_F(Meter, DoesWhatAMethodSays) {
    Connect();
    EXPECT_EQ(RunDeviceMethod(MeterDescription(), parameters, "reset"), S_OK);
    EXPECT_THAT(requests, ElementsAre("204/3FC00000", "203"));
    // The method reads the total again with 203 after the reset, which is how the zero arrives
    // here.
    EXPECT_EQ(GetOnlineValueInt(parameters, METER_TOTAL), 0);
    EXPECT_THAT(TakeMessages(), ElementsAre(2));

    // Now the device does not answer the reset. The method still returns S_OK, and the user learns
    // of the failure by message 3 instead of 2.
    silent = {204};
    PlatformClock::SetSpeed(100);
    EXPECT_EQ(RunDeviceMethod(MeterDescription(), parameters, "reset"), S_OK);
    EXPECT_THAT(TakeMessages(), ElementsAre(3));
    PlatformClock::SetSpeed(1);
}
