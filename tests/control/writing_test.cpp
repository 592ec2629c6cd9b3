// What pages changed online goes to the device, and the user hears of what did not.

#include "Tervin Dn7/interfaces.h"
#include "tests/control/control_fixture.h"
#include "toolkit/include/TextIds.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr DWORD kMessage = 842, kAlarmCurrent = 858, kPressureUnit = 286;

class Writing : public ControlTest {
protected:
    void OpenOnline() {
        Connect();
        ASSERT_TRUE(Open(kOnline) && Pick("Tag"));
        // Opening online starts reading by itself. The test waits for the first request, lets the
        // rest run out in the pause and then empties both lists, so that later checks see only
        // what the test caused.
        ASSERT_TRUE(WaitUntil([&] { return HasRead(); }));
        Pause(10);
        requests.clear();
        frame->Take();
    }
    // The page holds these values; applied, it hands them to the control.
    struct Value {
        // With transaction -1 the command has no transaction number; otherwise the number leads
        // the data, as in "131/0107" for transaction 1 and value 7.
        LONG command, transaction;
        DWORD parameter;
        CComVariant value;
    };
    void Enter(std::vector<Value> values) {
        Change(1);
        // The values move into the function, because it runs only at a later click, when Enter has
        // long returned.
        scripts[1].apply = [values = std::move(values)] {
            const CComQIPtr<IOnlineParameterize> site(scripts[1].site);
            for (const Value& each : values) {
                // For each value the control first gets the new value itself and then hears which
                // command has to carry it to the device.
                CComQIPtr<IDeviceChanges>(site)->TakeChange(each.parameter, each.value, -1);
                site->ChangedDataset(each.command, each.transaction, static_cast<LONG>(each.parameter));
            }
            return S_OK;
        };
    }
    bool HasRead() const { return !requests.empty(); }
    bool IsToBeClosed() const { return frame->Has("CloseActiveXControlRequest"); }
};

}  // namespace

TEST_F(Writing, SendsEachChangeAndReadsWhatItChangedElsewhere) {
    OpenOnline();
    Enter({{17, -1, kMessage, CComVariant("HELLO")}, {131, 1, kPressureUnit, CComVariant(BYTE{7})}});
    Click(IDC_APPLY);
    // The two writes come first, in the order in which the page handed them over. The requests
    // after them read again what may depend on the new unit.
    EXPECT_THAT(requests, ElementsAre(testing::StartsWith("17/"), "131/0107", "3", "15", "151/01", "129/01",
                                      "132/01", "146/0001"));
    EXPECT_THAT(TakeMessages(), IsEmpty());

    requests.clear();
    Enter({{131, 1, kPressureUnit, CComVariant(BYTE{8})}});
    Click(IDOK);
    EXPECT_THAT(requests, ElementsAre("131/0108")) << "nobody sees the other values any more";
    EXPECT_TRUE(IsToBeClosed());
}

TEST_F(Writing, TellsOnceOfAllThatTheDeviceRefuses) {
    OpenOnline();
    // Commands 17 and 131 are refused and 143 is not, so the test can tell whether one refusal
    // stops the rest.
    channel->responseCodes[131] = channel->responseCodes[17] = 18;
    // Stands for the unit last read from the device. As the write of 8 is refused, this 7 must
    // still be there afterwards.
    SetOnlineValueInt(parameters, 7, kPressureUnit);
    Enter({{131, 1, kPressureUnit, CComVariant(BYTE{8})},
           {17, -1, kMessage, CComVariant("HELLO")},
           {143, -1, kAlarmCurrent, CComVariant(BYTE{1})}});
    Click(IDOK);
    EXPECT_EQ(GetOnlineValueInt(parameters, kPressureUnit), 7);
    EXPECT_TRUE(std::ranges::any_of(requests, [](const auto& each) { return each.starts_with("143/"); }))
        << "the others are written";
    const std::vector<std::string> notices = frame->Take();
    // Two refusals make one dialog, and none of them reaches the frame as OnError in addition.
    EXPECT_EQ(std::ranges::count_if(notices, [](const auto& each) { return each.starts_with("UserDialog"); }),
              1);
    EXPECT_FALSE(std::ranges::any_of(notices, [](const auto& each) { return each.starts_with("OnError"); }));
    EXPECT_FALSE(IsToBeClosed());
}

TEST_F(Writing, EndsWithTheLine) {
    OpenOnline();
    const auto answer = channel->answer;
    channel->answer = [&](int command, const std::string& data) -> std::optional<std::string> {
        // The usual answer is called for its effect, which notes the request, and its result is
        // dropped: the device stays silent and the line breaks at command 17.
        answer(command, data);
        if (command == 17) channel->Abort();
        return std::nullopt;
    };
    Enter({{17, -1, kMessage, CComVariant("HELLO")}, {131, 1, kPressureUnit, CComVariant(BYTE{8})}});
    // The clock runs faster so that waiting for the missing answer takes little real time; it is
    // set back right after the click.
    PlatformClock::SetSpeed(50);
    Click(IDOK);
    PlatformClock::SetSpeed(1);
    // Command 131 is not tried any more once the line is gone.
    EXPECT_EQ(requests.size(), 1u);
    EXPECT_THAT(TakeMessages(), ElementsAre(kTransactionFailed));
    EXPECT_FALSE(IsToBeClosed());

    // Without a line nothing is applied at all.
    scripts[1].calls.clear();
    Change(1);
    Click(IDOK);
    // The control checks the line before it asks a page to apply, so the change stays on the page
    // and can still be stored later.
    EXPECT_THAT(scripts[1].calls, IsEmpty());
    EXPECT_TRUE(scripts[1].dirty);
    EXPECT_THAT(TakeMessages(), ElementsAre(kTransactionFailed));
}

// While the device is written to, messages are served, and everybody may call.
TEST_F(Writing, IsNotDisturbedByTheUserOrTheFrame) {
    OpenOnline();
    const auto answer = channel->answer;
    // Starts as true, so a false at the end proves that PrepareToRelease wrote its refusal.
    VARIANT_BOOL released = VARIANT_TRUE;
    // During each write the user presses all three buttons and the frame wants to release the
    // control. None of this may start a second round, close the control or break off the first.
    channel->answer = [&](int command, const std::string& data) {
        Click(IDC_APPLY);
        Click(IDOK);
        Click(IDCANCEL);
        EXPECT_EQ(control->PrepareToRelease(&released), S_FALSE);
        return answer(command, data);
    };
    Enter({{17, -1, kMessage, CComVariant("HELLO")}, {143, -1, kAlarmCurrent, CComVariant(BYTE{1})}});
    Click(IDC_APPLY);
    EXPECT_FALSE(released);
    // Exactly the two commands of the page: the nested clicks have sent nothing twice.
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_TRUE(requests[1].starts_with("143/"));
    EXPECT_FALSE(IsToBeClosed());
}

// The device takes no points while the characteristic is in force.
TEST_F(Writing, PutsTheCharacteristicInForceAfterItsPoints) {
    constexpr DWORD kFunction = 862, kCount = 345, kSecondPoint = 349;
    OpenOnline();
    // The page names the characteristic first on purpose. The control has to sort it behind the
    // count (136) and the point (138), as the checks below expect.
    Enter({{167, 1, kFunction, CComVariant(BYTE{4})},
           {136, -1, kCount, CComVariant(BYTE{2})},
           {138, 2, kSecondPoint, CComVariant(25.0f)}});
    Click(IDC_APPLY);
    // Reading the point's other value is allowed but its place among the requests is not tested,
    // so it is taken out before the order is compared.
    std::erase(requests, "137/0002");  // the point's other value
    ASSERT_GE(requests.size(), 4u);
    EXPECT_EQ(requests[0], "175/01") << "whether one is in force";
    EXPECT_TRUE(requests[1].starts_with("136/"));
    EXPECT_TRUE(requests[2].starts_with("138/0002"));
    EXPECT_TRUE(requests[3].starts_with("167/"));
}

TEST_F(Writing, HoldsTheCharacteristicBackForAPageThatMayHavePointsOfIt) {
    OpenOnline();
    // Page 1 applies well, but page 2 refuses and might still hold points of the characteristic.
    // So 167 waits, while 17, which has nothing to do with it, is sent.
    Enter({{167, 1, 862, CComVariant(BYTE{4})}, {17, -1, kMessage, CComVariant("HELLO")}});
    Change(2);
    scripts[2].apply = [] { return E_FAIL; };
    Click(IDC_APPLY);
    EXPECT_THAT(requests, ElementsAre(testing::StartsWith("17/")));
    EXPECT_THAT(TakeMessages(), IsEmpty()) << "the page shows what is wrong";
}
