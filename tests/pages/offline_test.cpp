// Pages that show and change the data set.

#include "tests/pages/page_fixture.h"

using testing::Contains;
using testing::Not;

namespace {

constexpr int kNumberField = 4025, kUnitList = 4061, kTemperatureUnitList = 4065, kLowerField = 4087;
// Sent to a page with a boolean: false takes the lock of the data set away, true gives it back.
constexpr DWORD kDataSetIsOurs = 9993;

class OfflinePages : public PageTest {
protected:
    // Reads a stored value as a float whatever its own type is. What can't be converted gives -1,
    // which no test here expects, so it shows up as a failed comparison.
    float Number(DWORD id) {
        CComVariant value = Stored(id);
        return SUCCEEDED(value.ChangeType(VT_R4)) ? value.fltVal : -1;
    }
};

}  // namespace

TEST_F(OfflinePages, PutWhatIsTypedIntoTheDataSet) {
    Configure();
    Store(kTag, u"PT-101");
    const Page page = Open("menu_s_ident_info");
    EXPECT_EQ(page.Text(kTagField), "PT-101");
    page.Type(kTagField, "PT-7");
    EXPECT_TRUE(page.IsDirty());
    // Typing changes the page alone; the data set keeps the old tag until Apply.
    EXPECT_EQ(Stored(kTag), CComVariant(u"PT-101"));
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_FALSE(page.IsDirty());
    EXPECT_EQ(Stored(kTag), CComVariant(u"PT-7"));
}

TEST_F(OfflinePages, KeepWhatIsNoValue) {
    Configure();
    const Page page = Open("menu_s_ident_info");
    page.Type(kTagField, "PT-7");
    // One good and one bad entry together: Apply must refuse both, keep both texts and leave the
    // page dirty.
    page.Type(kNumberField, "12 pieces");
    EXPECT_EQ(page.object->Apply(), E_FAIL);
    EXPECT_TRUE(page.IsDirty());
    EXPECT_EQ(page.Text(kNumberField), "12 pieces");
    // Apply leads the person to the field that stopped it.
    EXPECT_EQ(GetFocus(), page.Control(kNumberField));
    EXPECT_NE(Stored(kTag), CComVariant(u"PT-7")) << "a page is stored as a whole";
}

TEST_F(OfflinePages, StoreNothingWithoutTheLockOfTheDataSet) {
    Configure();
    const Page page = Open("menu_s_ident_info");
    page.Type(kTagField, "PT-7");
    page.Message(kDataSetIsOurs, CComVariant(false));
    EXPECT_EQ(page.object->Apply(), E_FAIL);
    EXPECT_TRUE(page.IsDirty());
    EXPECT_EQ(page.Text(kTagField), "PT-7");
    EXPECT_NE(Stored(kTag), CComVariant(u"PT-7"));
    // Once the lock is back, the text kept on the page is stored without being typed again.
    page.Message(kDataSetIsOurs, CComVariant(true));
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_EQ(Stored(kTag), CComVariant(u"PT-7"));
}

TEST_F(OfflinePages, TakeNumbersAsPreciselyAsTheDeviceShowsThem) {
    Configure();
    // The number of decimals decides how finely the fields show a value, so with 5 the text
    // 0.12345 comes back unshortened.
    Store(kDecimals, LONG{5});
    const Page page = Open("menu_s_ident_messbereich");
    page.Type(kUpperField, "0.12345");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_FLOAT_EQ(Number(kUpperRange), 0.12345f);
    EXPECT_EQ(page.Text(kUpperField), "0.12345");
    // The sixth decimal is beyond what is shown, so after Apply the field reads 0.12345 again.
    page.Type(kUpperField, "0.123451");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_EQ(page.Text(kUpperField), "0.12345") << "what it is";
}

TEST_F(OfflinePages, ShowANewUnitEverywhereAndStoreItWithTheNumbers) {
    Configure();
    Store(kUpperRange, 1.0f);
    Store(kLowerRange, 0.0f);
    const Page units = Open("menu_s_ident_messung"), range = Open("menu_s_ident_messbereich");
    EXPECT_EQ(range.Text(kUpperField) + range.Text(kUpperUnit), "1.000bar");
    // Picking a unit converts what the other open page shows at once: 1 bar is 14.5038 psi, shown
    // as 14.504. The stored number stays 1 until Apply.
    units.Pick(kUnitList, "psi");
    EXPECT_EQ(range.Text(kUpperField) + range.Text(kUpperUnit), "14.504psi");
    // A number converted for display is not a change by the person, so this page has nothing of
    // its own to store.
    EXPECT_FALSE(range.IsDirty());
    EXPECT_EQ(Number(kUpperRange), 1);

    // Saves what was stored above and takes its notices away, so that the notice checked at the
    // end can come only from the new unit.
    ASSERT_FALSE(dtm.Save().empty());
    ASSERT_TRUE(frame->WaitFor("OnParameterChanged"));
    frame->Take();
    EXPECT_EQ(units.object->Apply(), S_OK);
    EXPECT_EQ(Number(kPressureUnit), 6);
    // Applying the unit rewrites the range as well, although the range stands on another page. A
    // unit stored alone would change what the number means.
    EXPECT_NEAR(Number(kUpperRange), 14.5038, 0.0001);
    EXPECT_EQ(range.Text(kUpperField) + range.Text(kUpperUnit), "14.504psi");
    EXPECT_FALSE(range.IsDirty());

    // Another DTM of this device hears of both, or it would take 1 bar for 1 psi.
    ASSERT_FALSE(dtm.Save().empty());
    ASSERT_TRUE(frame->WaitFor("OnParameterChanged"));
    EXPECT_THAT(frame->Take(), Contains(testing::AllOf(testing::HasSubstr("\"pressureUnits\""),
                                                       testing::HasSubstr("\"upperRange_value_press\""))));
}

// In whatever order the pages are stored.
TEST_F(OfflinePages, LeaveATypedNumberInTheUnitBesideIt) {
    Configure();
    for (const bool unitFirst : {true, false}) {
        // The round before leaves mbar and 2000 behind, so both are set anew.
        Store(kPressureUnit, LONG{7});
        Store(kUpperRange, 1.0f);
        const Page units = Open("menu_s_ident_messung"), range = Open("menu_s_ident_messbereich");
        // Typed while bar stands beside it, so it means 2 bar. Picking mbar later must neither
        // convert the text nor change the unit shown with it.
        range.Type(kUpperField, "2");
        units.Pick(kUnitList, "mbar");
        range.Type(kLowerField, "500");  // typed beside the new unit
        EXPECT_EQ(range.Text(kUpperField) + range.Text(kUpperUnit), "2bar");
        EXPECT_EQ((unitFirst ? units : range).object->Apply(), S_OK);
        EXPECT_EQ((unitFirst ? range : units).object->Apply(), S_OK);
        // 2 bar are 2000 mbar, while the 500 was typed as mbar and stays. Both orders of Apply
        // must give the same result.
        EXPECT_FLOAT_EQ(Number(kUpperRange), 2000) << unitFirst;
        EXPECT_FLOAT_EQ(Number(kLowerRange), 500) << unitFirst;
        EXPECT_EQ(range.Text(kUpperField) + range.Text(kUpperUnit), "2000.000mbar");
    }
}

TEST_F(OfflinePages, ConvertASpanAsADifference) {
    constexpr DWORD kSpan = 297;
    Configure(kDv7);
    const Page units = Open("menu_s_ident_messung");
    ASSERT_EQ(Number(kSpan), 25);
    SendMessageA(units.Control(kTemperatureUnitList), CB_SHOWDROPDOWN, 0, 0);
    units.Pick(kTemperatureUnitList, 1);
    EXPECT_EQ(units.object->Apply(), S_OK);
    // A difference of 25 °C is 45 °F, 25 times 1.8. Converted as a temperature, with the offset of
    // 32, it would become 77.
    EXPECT_FLOAT_EQ(Number(kSpan), 45);
}

TEST_F(OfflinePages, TakeDates) {
    constexpr DWORD kDate = 846;
    constexpr int kDateField = 4021;
    Configure();
    const Page page = Open("menu_s_ident_info");
    EXPECT_EQ(page.Text(kDateField), "01.01.1900");
    // Among these are days the month doesn't have, such as 29 February in a year that is no leap
    // year, and the years just outside 1900 to 2155, which is the range a single byte counted from
    // 1900 can hold.
    for (const char* wrong : {"32.01.2019", "31.02.2024", "29.02.2023", "12.13.2019", "12.05.1899",
                              "12.05.2156", "12.05", "12.05.20x9", ""}) {
        page.Type(kDateField, wrong);
        EXPECT_EQ(page.object->Apply(), E_FAIL) << wrong;
    }
    // A month of one digit is accepted and shown with two afterwards.
    page.Type(kDateField, "12.5.2019");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_EQ(page.Text(kDateField), "12.05.2019");
    // Day, month and year take one byte each: 12 is 0C, 5 is 05, and 2019 less 1900 is 119, or 77.
    EXPECT_EQ(ToUtf8(GetParamValueString(parameters, kDate).View()), "0C0577");
}

TEST_F(OfflinePages, GiveBackTheOldValueAtEscape) {
    Configure();
    Store(kTag, u"PT-101");
    const Page page = Open("menu_s_ident_info");
    SetFocus(page.Control(kTagField));
    page.Type(kTagField, "x");
    MSG escape{.hwnd = page.Control(kTagField), .message = WM_KEYDOWN, .wParam = VK_ESCAPE};
    // The key reaches the page as the frame would hand it on. S_OK says that the page has used it,
    // so the frame doesn't act on Escape as well.
    EXPECT_EQ(page.object->TranslateAccelerator(&escape), S_OK);
    EXPECT_EQ(page.Text(kTagField), "PT-101");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_EQ(Stored(kTag), CComVariant(u"PT-101"));
}

// The frame may close the page inside any notice.
TEST_F(OfflinePages, SurviveTheirReleaseInsideAHandler) {
    Configure();
    // The first round releases the page from a notice sent while typing, the second from one sent
    // during Apply. There the text is typed before react is set, so that typing doesn't set it
    // off.
    for (const bool applying : {false, true}) {
        const Page page = Open("menu_s_ident_info");
        if (applying) page.Type(kTagField, "PT-8");
        // The release arrives inside the page's own call to its site, so the handler that gave the
        // notice returns after its window has gone.
        page.site->react = [&](DWORD) {
            VARIANT_BOOL done = VARIANT_FALSE;
            page.site->react = nullptr;
            CComQIPtr<IqoFdtPropertyPageControl>(page.object)->PrepareToRelease(&done);
            page.object->Deactivate();
        };
        if (applying)
            page.object->Apply();
        else
            page.Type(kTagField, "PT-7");
        EXPECT_FALSE(IsWindow(page.Control(kTagField)));
    }
}

// Else the DTM would count it for good, and could never be released.
TEST_F(OfflinePages, LeaveNothingBehindWhenTheyCannotOpen) {
    Configure();
    const Page page = Open("menu_s_ident_info");
    const CComQIPtr<IqoFdtPropertyPageControl> control(page.object);
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(control->PrepareToRelease(&done), S_OK);
    // The same object is opened again, with a document that is broken XML. Init must report this
    // through both S_FALSE and done.
    EXPECT_EQ(control->Init(CComBSTR(u"<FDT"), dtm.dtm, &done), S_FALSE);
    EXPECT_FALSE(done);
    // The DTM agrees to its release only if the failed page is no longer counted.
    EXPECT_TRUE(dtm.PrepareToRelease());
}
