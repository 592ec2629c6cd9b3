// What is read in a cycle while a page shows it.

#include "tests/early/device_fixture.h"

using testing::Contains;
using testing::Ge;
using testing::Not;

TEST_F(Dq7Test, KeepsBothRangesFreshAndThePointersThatAreShown) {
    constexpr DWORD kRanges = 10025, kPointers = 10062, kPage = 10115;
    constexpr DWORD kPressureRange = 277, kTemperatureRange = 882;
    Connect();
    const auto subscribe = [&](std::vector<SParamUpdateInfo> wishes, size_t count) {
        // Requests from connecting or from an earlier list would count towards the number waited
        // for.
        requests.clear();
        EXPECT_EQ(dtm.As<IqoFdtBaseDTM>()->SetParameterUpdateList(CComBSTR(u"page"), wishes), S_OK);
        WaitUntil([&] { return requests.size() >= count; });
    };
    // This value decides which pointers count as shown: with 25, 132/01 is read and 132/00 is not.
    // It is set before the list is given.
    SetParamValueInt(parameters, 25, kPage);
    // Twelve requests leave room for each of the three expected ones to come at least twice, which
    // shows a cycle and not a single read.
    subscribe({{kRanges, 50}, {kPointers, 50}}, 12);
    for (const char* request : {"63/00", "63/01", "132/01"})
        EXPECT_THAT(requests, Contains(request).Times(Ge(2)));
    EXPECT_THAT(requests, Not(Contains("132/00")));
    EXPECT_EQ(GetOnlineValueFloat(parameters, kPressureRange), 0.6f);
    EXPECT_EQ(GetOnlineValueFloat(parameters, kTemperatureRange), 85);
    // An empty list ends the cycle; a count of 0 is reached at once.
    subscribe({}, 0);
}
