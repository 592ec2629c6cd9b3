// The displays of parameters, driven as pages drive them.

#include <cmath>

#include "tests/displays/display_fixture.h"
#include "tests/toolkit/fixtures/ParameterObject.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using testing::UnorderedElementsAreArray;

namespace {

constexpr ULONG kValue = 284, kMinimum = 10290, kMaximum = 10291, kDevice = 990, kKind = 991, kStatus = 850;
constexpr ULONG kInvalid = 4, kNotAvailable = 8, kInsecure = 0x400;

CComVariant Choices(std::initializer_list<const char*> texts) {
    return CreateStringArrayVariant(std::span(texts.begin(), texts.size()));
}

}  // namespace

// Connects a display to a simulated DTM with six parameters and drives it through the calls of a
// page: Open creates it, Enter connects it and adds a parameter, Put shows a value and Bind adds
// the parameters again with another format. The results are read from what the display has drawn.
class ParameterDisplays : public DisplayTest {
protected:
    void SetUp() override {
        DisplayTest::SetUp();
        dtm = NewObject<ParameterObject>();
        for (const ULONG id : {kValue, kMinimum, kMaximum, kDevice, kKind, kStatus}) {
            ParInfo info;
            info.m_dwId = id;
            dtm->AddParameter(info);
        }
        // The choices are attributes of a parameter, so the parameters have to be there first.
        SetChoices(kKind, {"0;Pressure transmitter"});
        SetChoices(kStatus, {"2;Initialisation failed", "4;Software error", "8;Output circuit failure",
                             "32;Parameters exceed range", "64;No table"});
    }
    void TearDown() override {
        // The display goes first, as the base class checks that none is alive. After that the
        // count of the DTM must be back to the fixture's own reference.
        display.Release();
        DisplayTest::TearDown();
        EXPECT_EQ(dtm->m_dwRef, 1) << "a display still holds the DTM";
    }

    void SetChoices(ULONG id, std::initializer_list<const char*> texts) {
        // Each choice is a number and its text, parted by a semicolon. The value type marks the
        // parameter as an enumeration, so that 0 can be shown as "Pressure transmitter".
        dtm->PutParameterAttribute(CComVariant(id), CComVariant(LONG{PA_ENUM_RANGE}), Choices(texts));
        dtm->PutParameterAttribute(CComVariant(id), CComVariant(LONG{PA_VALUE_TYPE}),
                                   CComVariant(USHORT{VALTYPE_ENUMERATION}));
    }
    void Open(const CLSID& clsid, int width, int height) {
        host = Show(clsid, width, height);
        display = In<IqoFDTParamGroupDisplay>(host);
        ASSERT_TRUE(display);
    }
    // What a page does for each of its entries.
    void Enter(ULONG id, const char16_t* name, const char16_t* format) {
        VARIANT_BOOL done[3]{};
        // Connect and AttachPage are repeated for each parameter, so a display must accept them
        // when it is already connected.
        EXPECT_EQ(display->Connect(dtm, &done[0]), S_OK);
        EXPECT_EQ(display->AttachPage(100, static_cast<IqoFdtBaseDTM*>(dtm.p), &done[1]), S_OK);
        EXPECT_EQ(display->AddParameter(id, CComBSTR(name), CComBSTR(format), &done[2]), S_OK);
        EXPECT_THAT(done, ElementsAre(VARIANT_TRUE, VARIANT_TRUE, VARIANT_TRUE));
    }
    void Put(ULONG id, const CComVariant& value) { EXPECT_EQ(display->ShowValue(id, value), S_OK); }
    // What a page with bars does again and again.
    void Bind(const char16_t* format) {
        LONG done = 0;
        VARIANT_BOOL added = VARIANT_FALSE;
        EXPECT_EQ(display->StartBinding(&done), S_OK);
        // The LONG carries VARIANT_TRUE, which is -1.
        EXPECT_EQ(done, -1);
        // The names differ from those in OpenBar but the ids are the same. Values shown before are
        // expected to be there still, as Bind puts none.
        display->AddParameter(kValue, CComBSTR(u"pressureValue"), CComBSTR(format), &added);
        display->AddParameter(kMinimum, CComBSTR(u"pressureValue_min"), CComBSTR(format), &added);
        display->AddParameter(kMaximum, CComBSTR(u"pressureValue_max"), CComBSTR(format), &added);
        EXPECT_EQ(added, VARIANT_TRUE);
    }
    void OpenBar() {
        Open(CLSID_BarDisplay, 360, 81);
        VARIANT_BOOL done = VARIANT_FALSE;
        EXPECT_EQ(display->Request(kSetUpBar, CComVariant(1u), &done), S_OK);
        EXPECT_EQ(done, VARIANT_TRUE);
        const CComQIPtr<IqoFdtBarColors> colours(display);
        // Two different colours let BarPart tell the filled bar from its track.
        colours->SetBarColor(kBlue);
        colours->SetFrameColor(kGrey);
        Enter(kValue, u"pressureValue", u"%.3f");
        Enter(kMinimum, u"press_bar_min", u"%.3f");
        Enter(kMaximum, u"press_bar_max", u"%.3f");
    }
    // Which part of the track is filled.
    double BarPart() {
        const std::vector<RECT> track = Filled(host, kGrey), bar = Filled(host, kBlue);
        // NAN says that there is no single track with a single bar, which differs from a bar of
        // length 0.
        if (track.size() != 1 || bar.size() != 1) return NAN;
        // The 2 is the frame, a pixel on either side. In a track 302 wide a bar of 75 gives 75 /
        // 300 = 0.25.
        return static_cast<double>(bar[0].right - bar[0].left) / (track[0].right - track[0].left - 2);
    }

    CComPtr<CComObject<ParameterObject>> dtm;
    HWND host = nullptr;
    CComPtr<IqoFDTParamGroupDisplay> display;
};

TEST_F(ParameterDisplays, BarShowsValueOnItsScale) {
    OpenBar();
    EXPECT_THAT(Texts(host), IsEmpty());
    EXPECT_EQ(Filled(host, kGrey).size(), 1u);  // the empty track
    Put(kMinimum, 0.0f);
    Put(kMaximum, 10.0f);
    Put(kValue, 2.5f);
    // The second format is not one for a number. It must not reach a printf as it is, and the
    // values keep their three decimals.
    for (const char16_t* format : {u"%.3f", u"%s%n"}) {
        Bind(format);
        // Bars end on whole pixels, so the part can be slightly off 0.25.
        EXPECT_NEAR(BarPart(), 0.25, 0.003);
        EXPECT_THAT(Texts(host), UnorderedElementsAre("0.000", "2.500", "10.000"));
    }
    Bind(u"%.1f");
    EXPECT_THAT(Texts(host), UnorderedElementsAre("0.0", "2.5", "10.0"));
    // German writes a decimal comma. The texts follow at the next drawing, with no new value or
    // binding, and the locale is set back because it outlasts the test.
    SetDefaultLocale(1031);
    EXPECT_THAT(Texts(host), UnorderedElementsAre("0,0", "2,5", "10,0"));
    SetDefaultLocale(1033);
}

TEST_F(ParameterDisplays, BarSaysNothingThatItDoesNotKnow) {
    constexpr float kNotANumber = std::numeric_limits<float>::quiet_NaN();
    // Beyond an end the bar is full or empty and an arrow is added. Ends that are reversed, equal,
    // missing or NaN make no scale, so the value stands alone. Without a usable number as value
    // the two ends remain, and a text such as "2.5" is not converted.
    const struct {
        CComVariant minimum, maximum, value;
        double part;  // below 0: no bar
        std::vector<std::string> texts;
    } rows[] = {
        {0.0f, 10.0f, 12.0f, 1, {"0.0", "10.0", "12.0", ">"}},
        {0.0f, 10.0f, -1.0f, 0, {"-1.0", "0.0", "10.0", "<"}},
        {10.0f, 0.0f, 2.5f, -1, {"2.5"}},
        {5.0f, 5.0f, 5.0f, -1, {"5.0"}},
        {CComVariant(), 10.0f, 2.5f, -1, {"2.5"}},
        {0.0f, kNotANumber, 2.5f, -1, {"2.5"}},
        {0.0f, 10.0f, kNotANumber, -1, {"0.0", "10.0"}},
        {0.0f, 10.0f, CComVariant(u"2.5"), -1, {"0.0", "10.0"}},
    };
    OpenBar();
    Bind(u"%.1f");
    // The display stays open from row to row, so a text or bar left over from the row before would
    // be noticed.
    for (const auto& row : rows) {
        Put(kMinimum, row.minimum);
        Put(kMaximum, row.maximum);
        Put(kValue, row.value);
        const double part = BarPart();
        // NaN is not equal even to itself, so a missing bar is compared as -1.
        EXPECT_EQ(std::isnan(part) ? -1 : part, row.part) << testing::PrintToString(row.texts);
        EXPECT_THAT(Texts(host), UnorderedElementsAreArray(row.texts));
    }
}

TEST_F(ParameterDisplays, FollowTheStatus) {
    OpenBar();
    Put(kMinimum, 0.0f);
    Put(kMaximum, 10.0f);
    Put(kValue, 2.5f);
    VARIANT_BOOL invalid = VARIANT_TRUE;
    // The request answers whether this parameter is invalid. It starts from VARIANT_TRUE here, so
    // the display has to write the answer itself.
    EXPECT_EQ(display->Request(kFocusInvalidParameter, CComVariant(kValue), &invalid), S_OK);
    EXPECT_EQ(invalid, VARIANT_FALSE);
    display->SetParameterStatus(kValue, kInvalid);
    EXPECT_EQ(display->Request(kFocusInvalidParameter, CComVariant(kValue), &invalid), S_OK);
    EXPECT_EQ(invalid, VARIANT_TRUE);
    // With an invalid parameter the request also moves the focus to a window inside the host.
    EXPECT_TRUE(IsChild(host, GetFocus()));

    display->SetParameterStatus(kValue, kInsecure);
    // An insecure value loses its bar; one that is not available leaves nothing drawn at all.
    EXPECT_THAT(Filled(host, kBlue), IsEmpty());
    display->SetParameterStatus(kValue, kNotAvailable);
    EXPECT_THAT(Drawn(host), IsEmpty());
}

TEST_F(ParameterDisplays, GiveValuesBackAsTheyCame) {
    Open(CLSID_IdentificationDisplay, 777, 75);
    CComVariant value;
    // GetValue fails as long as no value was shown, and a status alone does not change that.
    EXPECT_EQ(display->GetValue(kKind, &value), E_FAIL);
    display->SetParameterStatus(kKind, 0);
    EXPECT_EQ(display->GetValue(kKind, &value), E_FAIL);
    Put(kKind, BYTE{0});
    LONG done = 0;
    // Starting a new binding must not lose the value. It comes back as the BYTE that was put in,
    // not as the text of its choice.
    display->StartBinding(&done);
    EXPECT_EQ(display->GetValue(kKind, &value), S_OK);
    EXPECT_EQ(value, CComVariant(BYTE{0}));
}

TEST_F(ParameterDisplays, IdentificationFollowsItsList) {
    Open(CLSID_IdentificationDisplay, 777, 75);
    Enter(kDevice, u"Device Id", u"%s");
    Enter(kKind, u"Device Category", u"%s");
    // The percent signs belong to the value and must be shown as they are, not be read as a
    // format.
    Put(kDevice, u"TERVIN %s%n");
    Put(kKind, BYTE{0});
    EXPECT_THAT(Texts(host), ElementsAre("TERVIN %s%n", "Pressure transmitter"));
    // The same value 0 gets a new text, so the display must ask the DTM for the list again and not
    // keep the one from Enter.
    SetChoices(kKind, {"0;Temperature transmitter"});
    Put(kKind, BYTE{0});
    EXPECT_THAT(Texts(host), ElementsAre("TERVIN %s%n", "Temperature transmitter"));
}

TEST_F(ParameterDisplays, StatusBitsAreRedWhenTheyAreSet) {
    Open(CLSID_StatusDisplay, 360, 110);
    Enter(kStatus, u"not set", u"");
    const auto red = [&] {
        std::vector<std::string> texts;
        const DrawList list = Drawn(host);
        // Relies on the order of drawing: the text of a status comes right after its red item.
        // Writing i + 1 on the left keeps an empty list from wrapping around to a huge size.
        for (std::size_t i = 0; i + 1 < list.size(); ++i)
            if (list[i].colour == kRed) texts.push_back(ToUtf8(list[i + 1].text));
        return texts;
    };
    // All five choices are listed before a value has come.
    EXPECT_EQ(Texts(host).size(), 5u);
    // 0x44 is 64 + 4, so two of the five lines turn red and the others stay.
    Put(kStatus, BYTE{0x44});
    EXPECT_EQ(Texts(host).size(), 5u);
    EXPECT_THAT(red(), ElementsAre("Software error", "No table"));
    // 0x12 is 16 + 2. No choice has the number 16, so that bit gets a line of its own.
    Put(kStatus, BYTE{0x12});
    EXPECT_THAT(red(), ElementsAre("Initialisation failed", "Unknown status 0x10"));

    // In a low window all lines still have their place.
    MoveWindow(host, 0, 0, 360, 50, TRUE);
    for (const DrawItem& item : Drawn(host)) EXPECT_LE(item.place.bottom, 50);
}

// The page, the window and the DTM hold each other; the fixture counts what is left.
TEST_F(ParameterDisplays, LetGoAtTheEnd) {
    OpenBar();
    Put(kValue, 2.5f);
    EXPECT_GT(dtm->m_dwRef, 1);
    LONG done = 0;
    // Besides the DTM the display gives up its values, so GetValue fails as if none had been
    // shown.
    EXPECT_EQ(display->ReleaseConnection(&done), S_OK);
    EXPECT_EQ(dtm->m_dwRef, 1);
    CComVariant value;
    EXPECT_EQ(display->GetValue(kValue, &value), E_FAIL);

    // A display that has let go can be connected again.
    Enter(kValue, u"pressureValue", u"%.3f");
    // The end of the window is enough to release the DTM, although the fixture still holds the
    // display. A page may send a late value after that, which must do no harm and returns S_OK.
    DestroyWindow(host);  // while the page still has the display
    EXPECT_EQ(dtm->m_dwRef, 1);
    EXPECT_EQ(display->ShowValue(kValue, CComVariant(1.0f)), S_OK);
}
