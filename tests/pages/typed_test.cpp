// What a person has typed stays until that person applies it or gives it up.

#include "frame/transmitters/Transmitter.h"
#include "tests/pages/page_fixture.h"
#include "toolkit/include/DeviceCommand.h"

using testing::HasSubstr;

namespace {

// Types into fields of open pages, lets transfers, stores or the device change the value beneath,
// and checks whether the typed text or the new value shows. A field counts as dirty while its text
// is pending; Apply, Escape or the same value coming from the device ends that. The tests first
// configure, and connect where the device takes part, before they open a page.
class Typed : public PageTest {
protected:
    void ConnectTransmitter() {
        Configure();
        PlugInTransmitter("Dn7");
        GoOnline();
    }
    // Hands the key to the page as a host does for an in-place object, where S_OK means that the
    // page has used it. The focus is set first, as a real key goes to the focused window.
    static void Press(const Page& page, int field, WPARAM key) {
        SetFocus(page.Control(field));
        MSG message{.hwnd = page.Control(field), .message = WM_KEYDOWN, .wParam = key};
        EXPECT_EQ(page.object->TranslateAccelerator(&message), S_OK);
    }
    static bool CanType(const Page& page, int field) {
        return !(GetWindowLongA(page.Control(field), GWL_STYLE) & ES_READONLY);
    }
};

}  // namespace

TEST_F(Typed, StaysThroughTransfersAndNewConnections) {
    ConnectTransmitter();
    const Page online = OpenOnline("menu_s_ident_info"), offline = Open("menu_s_ident_info");
    for (const Page& page : {online, offline}) page.Type(kTagField, "PT-7");
    // The events run one after another on the same two pages without typing again, so the text has
    // to outlast all three together.
    const struct {
        const char* name;
        std::function<void()> happens;
    } events[] = {
        {"upload", [&] { EXPECT_TRUE(Upload()); }},
        {"download", [&] { EXPECT_TRUE(Download()); }},
        {"new connection",
         [&] {
             // The pause gives the page's side time to notice the break before the upload needs a
             // connection.
             channel->Abort();
             Pause(50);
             EXPECT_TRUE(Upload());  // the DTM goes online for it
         }},
    };
    for (const auto& [name, happens] : events) {
        SCOPED_TRACE(name);
        happens();
        for (const Page& page : {online, offline}) {
            EXPECT_EQ(page.Text(kTagField), "PT-7");
            EXPECT_TRUE(page.IsDirty());
        }
    }
    EXPECT_EQ(offline.object->Apply(), S_OK);
    EXPECT_EQ(Stored(kTag), CComVariant(u"PT-7"));
    EXPECT_FALSE(offline.IsDirty());
}

TEST_F(Typed, IsGivenUpForWhatTheFieldWouldShowNow) {
    Configure();
    Store(kTag, u"PT-101");
    const Page page = Open("menu_s_ident_info");
    SetFocus(page.Control(kTagField));
    page.Type(kTagField, "x");
    // The store happens while the field is dirty, so it must not show yet. Escape then brings
    // PT-102, not the PT-101 from before the typing, and the clean field follows later stores
    // again.
    Store(kTag, u"PT-102");  // by another window
    EXPECT_EQ(page.Text(kTagField), "x");
    Press(page, kTagField, VK_ESCAPE);
    EXPECT_EQ(page.Text(kTagField), "PT-102");
    EXPECT_FALSE(page.IsDirty());
    Store(kTag, u"PT-103");
    EXPECT_EQ(page.Text(kTagField), "PT-103");
}

// Such as a write whose answer was lost.
TEST_F(Typed, IsShownOnWhenTheDeviceHasItMeanwhile) {
    ConnectTransmitter();
    const Page page = OpenOnline("menu_s_ident_info");
    page.Type(kTagField, "PT-7");
    // The tag changes in the device behind the page's back; only the read brings it in. It equals
    // the typed text, so nothing is pending any more, without an Apply.
    Tell("set device.tag PT-7");
    ASSERT_TRUE(ReadDevice(parameters, kTag));
    EXPECT_FALSE(page.IsDirty());
    page.object->Apply();
    EXPECT_EQ(page.Text(kTagField), "PT-7");
}

// The data set says psi, the device measures in bar.
TEST_F(Typed, NeedsAUnitThatTheDeviceHasTold) {
    constexpr int kPsi = 6;
    Configure();
    // Both the stored and the online unit say psi before the connection, so either could be
    // mistaken for the device's answer.
    Store(kPressureUnit, LONG{kPsi});
    SetOnlineValueInt(parameters, kPsi, kPressureUnit);
    PlugInTransmitter("Dn7");
    GoOnline();
    PlatformClock::SetSpeed(100);
    silent = {151};
    const Page page = OpenOnline("menu_s_ident_messbereich");
    Pause(10000);
    EXPECT_NE(page.Text(kUpperUnit), "psi");
    // Two outcomes are accepted: no unit and a field that is read-only, or a unit told by the
    // device and a field that takes input.
    EXPECT_EQ(CanType(page, kUpperField), !page.Text(kUpperUnit).empty());
    silent.clear();
    page.object->Show(SW_HIDE);
    page.object->Show(SW_SHOW);
    WaitUntil([&] { return !page.Text(kUpperUnit).empty(); });
    EXPECT_EQ(page.Text(kUpperField) + page.Text(kUpperUnit), "16.000bar");
    EXPECT_TRUE(CanType(page, kUpperField));
    // The speed is set on the clock itself, not on this fixture, so it is put back here.
    PlatformClock::SetSpeed(1);
}

// The range begins at 0.4 bar, which is 0 without decimals.
TEST_F(Typed, NumberForAButtonCountsAlsoWhenItLooksLikeTheOneShown) {
    constexpr DWORD kSetPointParameter = 877;
    constexpr int kSetPoint = 6014, kTrim = 6018;
    ConnectTransmitter();
    Tell("set decimals.pressure 0");
    Tell("set pressure.lowerRange 0.4");
    // The decimals are read before the page opens, so that 0.4 is already shown as 0.
    ReadDevice(parameters, kDecimals);
    const Page page = OpenOnline("menu_s_Device_untererAbgleich");
    ReadDevice(parameters, kSetPointParameter);
    EXPECT_EQ(page.Text(kSetPoint), "0");
    // Nothing was typed, so the button sends the exact 0.4 and not the rounded text.
    Click(page, kTrim);
    EXPECT_EQ(Tell("show pressure.lowerTrim"), "0.4");
    // The text stays the same, but typing makes it an input: now 0 is sent.
    page.Type(kSetPoint, "0");
    Click(page, kTrim);
    EXPECT_EQ(Tell("show pressure.lowerTrim"), "0");
}
