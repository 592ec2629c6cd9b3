// Pages that only this library has so.

#include "platform/window/property_page.h"
#include "tests/level/page_fixture.h"
#include "toolkit/device/DeviceRules.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

// Opens real pages and reads their controls back, so the tests see what a user would see after the
// rules for the device type have been applied.
class OwnPages : public LevelPageTest {
protected:
    // What the tree shows: pages with the same title would have one place.
    std::set<std::string> OfferedTitles(bool online) {
        const DeviceDescription& device = level::Description();
        std::set<std::string> titles;
        for (const pages::PageEntry& entry : level::PageClasses()) {
            const tables::PageNumber number(static_cast<DWORD>(entry.position));
            // A negative position marks an entry without a place in the tree. The rest are judged
            // by the same rules as the menu, against the current data set, online or offline.
            if (entry.position < 0 || !IsMenuAvailableForDeviceType(device.Tables(), number,
                                                                    ViewDataSet(device, parameters), online))
                continue;
            const Page page = Open(entry.page->word, online);
            PROPPAGEINFO info{};
            page.object->GetPageInfo(&info);
            // The title is copied into the set before FreePageInfo gives its memory back, and the
            // page is released before the next one opens.
            titles.insert(ToUtf8(info.pszTitle));
            FreePageInfo(info);
            Release(page);
        }
        return titles;
    }

    // Returns the entries of a combo box in the order shown. CB_GETLBTEXT takes no buffer size, so
    // entries must be shorter than 100 characters.
    static std::vector<std::string> Choices(const Page& page, int control) {
        const HWND list = page.Control(control);
        std::vector<std::string> texts;
        for (LRESULT i = 0; i < SendMessageA(list, CB_GETCOUNT, 0, 0); ++i) {
            char text[100] = {};
            SendMessageA(list, CB_GETLBTEXT, static_cast<WPARAM>(i), reinterpret_cast<LPARAM>(text));
            texts.push_back(text);
        }
        return texts;
    }
};

// The parameters are the device type, then the number of titles online, then offline.
class OfferedPages : public OwnPages, public testing::WithParamInterface<std::tuple<int, size_t, size_t>> {};
INSTANTIATE_TEST_SUITE_P(, OfferedPages, testing::Values(std::tuple(0, 51, 26), std::tuple(1, 43, 23)));

}  // namespace

TEST_P(OfferedPages, AreThoseOfTheDevice) {
    const auto [device, online, offline] = GetParam();
    Connect(device);
    // Both options are set on the device before the upload, because the pages offered depend on
    // what the data set has learned about the sensor.
    Tell("set device.atcCompensation 1");
    Tell("set device.sensorType 3");
    ASSERT_TRUE(Upload());
    EXPECT_EQ(OfferedTitles(true).size(), online);
    EXPECT_EQ(OfferedTitles(false).size(), offline);
}

// Without static pressure nothing stands between pressure and temperature.
TEST_F(OwnPages, CloseUpWhereARowIsMissing) {
    Configure();
    const Page page = Open("menu_s_ident_messung");
    const auto top = [&](int control) {
        RECT place{};
        GetWindowRect(page.Control(control), &place);
        return place.top;
    };
    // These are ids of controls. Inside this test kPressure hides the device type of the same name
    // from the fixture.
    constexpr int kDensity = 4075, kPressure = 4061, kTemperature = 4065;
    // The step from density to pressure serves as the measure of one row. Had the missing row kept
    // its place, the next step would be about twice as large; one pixel is allowed for rounding.
    EXPECT_NEAR(top(kTemperature) - top(kPressure), top(kPressure) - top(kDensity), 1);
}

TEST_F(OwnPages, OfferOnlyWhatTheDeviceMeasuresAndWhatItShows) {
    constexpr DWORD kFirstLine = 226;
    constexpr int kLine = 4235;
    constexpr BYTE kFillHeight = 10, kPressureValue = 1;
    Configure(kPressure);
    // Starts from a value this device type offers, so the list holds the regular choices and
    // nothing extra.
    Store(kFirstLine, CComVariant(kPressureValue));
    const Page page = Open("menu_s_ident_darstellung");
    EXPECT_THAT(Choices(page, kLine),
                ElementsAre("Pressure", "Current in %", "Current in mA", "Sensor temperature", "Device ID",
                            "HART tag", "HART descriptor", "<empty>"));
    // A pressure transmitter does not offer the filling height, yet a stored 10 must still be
    // shown by name instead of leaving the field blank.
    Store(kFirstLine, CComVariant(kFillHeight));
    EXPECT_EQ(page.Text(kLine), "Filling height");
    page.Pick(kLine, "HART tag");
    EXPECT_THAT(Choices(page, kLine), Contains("Filling height")) << "until another one is applied";
    // Picking changes just the page. Apply stores 6, the value of "HART tag", and only then does
    // the entry that is not offered lose its place in the list.
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_EQ(Stored(kFirstLine), CComVariant(BYTE{6}));
    EXPECT_THAT(Choices(page, kLine), Not(Contains("Filling height")));
}

TEST_F(OwnPages, ShowARateThatCannotBeChosen) {
    constexpr DWORD kRate = 265;
    constexpr int kList = 4075;
    Configure();
    const Page page = Open("menu_s_ident_druckmessung_1");
    EXPECT_THAT(Choices(page, kList), ElementsAre("20 Hz", "100 Hz"));
    // 3 has no name among the choices, so the list shows the bare number alone and offers nothing
    // to pick until a known rate is stored again.
    Store(kRate, CComVariant(BYTE{3}));
    EXPECT_THAT(Choices(page, kList), ElementsAre("3"));
    Store(kRate, CComVariant(BYTE{1}));
    EXPECT_EQ(page.Text(kList), "20 Hz");
    EXPECT_THAT(Choices(page, kList), ElementsAre("20 Hz", "100 Hz"));
}

TEST_F(OwnPages, SayThatTheDeviceCorrectsItsPosition) {
    constexpr DWORD kMode = 200;
    constexpr int kField = 4340;
    Connect();
    const Page page = OpenOnline("menu_s_Device_Lage");
    // The online value is set directly, without asking the device. 7 stands for a value outside
    // the enumeration, which must show as out of range and not as the text before it.
    for (const auto& [mode, text] :
         {std::pair(1, "on"), {2, "being set"}, {0, "off"}, {7, "<Out of Range>"}}) {
        SetOnlineValueInt(parameters, mode, kMode);
        EXPECT_EQ(page.Text(kField), text);
    }
}
