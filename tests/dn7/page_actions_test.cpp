// What pages have read from the device when they open.

#include "Tervin Dn7/interfaces.h"
#include "tests/dn7/device_fixture.h"
#include "toolkit/thread/DtmThreadEvents.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Pages are opened one after another on the same DTM, so each test shows what the DTM remembers of
// earlier reads.
class PageActions : public Dn7Test {
protected:
    // A page opens; answers what the device is asked then.
    std::vector<std::string> Open(LONG menu) {
        requests.clear();
        EXPECT_EQ(dtm.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(LONG{ETM_ONLINEPARAMACTION}),
                                                        CComVariant(menu)),
                  S_OK);
        // The list is copied as soon as this returns, so the reading has to be finished by then.
        dtm.As<ITervin_Dn7>()->StartOnlineParamAction();
        return requests;
    }
};

}  // namespace

TEST_F(PageActions, ReadWhatWasNotReadBefore) {
    Connect();
    EXPECT_THAT(Open(9), ElementsAre("151/01", "151/04"));
    // Page 41 needs 151/04, which page 9 has just read.
    EXPECT_THAT(Open(41), IsEmpty());

    // A refused command does not stop the others, and it does not count as read: the second
    // opening asks for 13 again and for nothing else.
    channel->responseCodes[13] = 6;
    EXPECT_THAT(Open(7), ElementsAre("13", "20", "12", "16"));
    EXPECT_THAT(Open(7), ElementsAre("13")) << "the device has not told it yet";

    SetParamValueInt(parameters, 1, dn7::Tables().signals.forgetReads);
    EXPECT_THAT(Open(41), ElementsAre("151/04"));
}

TEST_F(PageActions, ReadTheMissingPointsOfTheCharacteristic) {
    const tables::Signals& signals = dn7::Tables().signals;
    constexpr DWORD kSecondPoint = 349;
    Connect();
    // Four points are shown, hence the requests 137/0001 to 137/0004.
    SetParamValueInt(parameters, 4, signals.shownPoints);
    std::string refused = "0002";
    const auto answer = channel->answer;
    channel->answer = [&](int command, const std::string& data) {
        auto told = answer(command, data);
        if (command == 137) {
            // The code is set anew for each point; otherwise the refusal of 0002 would also hit
            // 0003 and 0004.
            channel->responseCodes[137] = data == refused ? 6 : 0;
            *told = data + "39420C00002741200000";  // 35 %, 10 mA
        }
        return told;
    };
    EXPECT_THAT(Open(18), ElementsAre("175/01", "135/00", "137/0001", "137/0002", "137/0003", "137/0004"));
    // Points count up to the first gap: 1, 3 and 4 are read, but 2 is missing. Once 2 is there,
    // the count goes from 1 straight to 4.
    EXPECT_EQ(GetParamValueInt(parameters, signals.pointsRead), 1);
    refused.clear();
    EXPECT_THAT(Open(18), ElementsAre("137/0002"));
    EXPECT_EQ(GetOnlineValueFloat(parameters, kSecondPoint), 35);
    EXPECT_EQ(GetParamValueInt(parameters, signals.pointsRead), 4);

    // The page closed in the middle.
    SetParamValueInt(parameters, 0, signals.pointsRead);
    SetParamValueInt(parameters, 1, signals.forgetReads);
    // With this set before the opening, the reading ends after the first point.
    SetParamValueInt(parameters, 1, signals.stopPoints);
    EXPECT_THAT(Open(18), ElementsAre("175/01", "135/00", "137/0001"));
}
