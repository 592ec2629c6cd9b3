// Pages that show the device.

#include "tests/pages/page_fixture.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/values/qoFDT_Records.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

// Adds what is needed to tell three things apart: what the page shows, what the DTM holds as the
// device's value (Shown) and what the data set holds (Stored).
class OnlinePages : public PageTest {
protected:
    // Counts notices since the list was last cleared, so one that came before the call ends the
    // wait at once. To await a second reading, clear the list first.
    void WaitFor(const Page& page, DWORD notice) {
        EXPECT_TRUE(WaitUntil([&] { return std::ranges::count(page.site->notices, notice) > 0; }));
    }
    // What the DTM is to read again and again.
    std::vector<DWORD> LiveValues(const Page& page) {
        // Asks the page through the interface its host uses. Records that can't be read as an
        // SParamUpdateInfo are skipped.
        constexpr LONG kCyclicUpdate = 32;
        CComVariant list;
        CComQIPtr<IqoFdtActiveXInfo>(page.object)->GetActiveXInformation(CComVariant(kCyclicUpdate), &list);
        std::vector<DWORD> ids;
        const ArrayElements<VARIANT> records(list, VT_VARIANT);
        for (const VARIANT& record : records) {
            SParamUpdateInfo info;
            if (info.FromVariant(record)) ids.push_back(info.m_dwParamId);
        }
        return ids;
    }
    // What the tree marks.
    static CComVariant DataState(const Page& page) {
        CComVariant state;
        CComQIPtr<IqoFdtActiveXInfo>(page.object)->GetActiveXInformation(CComVariant(kDataState), &state);
        return state;
    }
    std::string Shown(DWORD id) { return ToUtf8(GetOnlineValueString(parameters, id).View()); }
};

}  // namespace

TEST_F(OnlinePages, ReadFirstAndLeaveTheWritingToTheirFrame) {
    Connect();
    // The data set and the device get different tags, so that the checks can tell which of them
    // was changed.
    Store(kTag, u"STORED");
    SetOnlineValueString(parameters, u"DEVICE", kTag);
    const Page page = Open("menu_s_ident_info", true);
    EXPECT_THAT(page.site->notices, Contains(PN_READING_BEGAN));
    // Typed before the reading has ended, so what the device tells afterwards must not replace it.
    page.Type(kTagField, "PT-7");
    WaitFor(page, PN_READING_ENDED);

    requests.clear();
    EXPECT_EQ(page.object->Apply(), S_OK);
    // A write is named by command, index and parameter: command 18 for the tag 826, with -1 where
    // the commands of the point table carry the number of a point.
    EXPECT_THAT(page.site->writes, ElementsAre("18/-1 826"));
    // Apply hands the changes to the frame and sends nothing itself. The device gets them in
    // SendChanges.
    EXPECT_THAT(requests, IsEmpty());
    EXPECT_NE(Shown(kTag), "PT-7") << "the device does not have it yet";
    EXPECT_TRUE(page.IsDirty());

    SendChanges(page);
    EXPECT_EQ(Shown(kTag), "PT-7");
    // A write to the device leaves the data set alone.
    EXPECT_EQ(Stored(kTag), CComVariant(u"STORED"));
    EXPECT_FALSE(page.IsDirty());
}

// A value belongs to whoever typed it until the device has accepted it.
TEST_F(OnlinePages, KeepWhatTheDeviceDoesNotTakeAndWhatIsTypedMeanwhile) {
    constexpr int kMessage = 4017, kDescriptor = 4013;
    Connect();
    const Page page = Open("menu_s_ident_info", true);
    WaitFor(page, PN_READING_ENDED);
    page.Type(kMessage, "REFUSED");
    page.Type(kDescriptor, "TAKEN");
    EXPECT_EQ(page.object->Apply(), S_OK);
    // Command 17 carries the message, so one of the two changes is refused while the other is
    // accepted.
    channel->responseCodes[17] = 7;  // write-protected
    SendChanges(page);
    EXPECT_EQ(page.Text(kMessage) + ", " + page.Text(kDescriptor), "REFUSED, TAKEN");
    EXPECT_TRUE(page.IsDirty());

    channel->responseCodes[17] = 0;
    EXPECT_EQ(page.object->Apply(), S_OK);
    ASSERT_EQ(page.site->changes.size(), 1u) << "the other one is the device's now";
    // Typed after Apply has handed over "REFUSED" but before it is sent. The device accepts the
    // older text, which must not clear the newer one or its mark as changed.
    page.Type(kMessage, "LATER");
    SendChanges(page);
    EXPECT_EQ(page.Text(kMessage), "LATER");
    EXPECT_TRUE(page.IsDirty());
    EXPECT_EQ(page.object->Apply(), S_OK);
    SendChanges(page);
    EXPECT_EQ(Shown(842), "LATER");
    EXPECT_FALSE(page.IsDirty());
}

TEST_F(OnlinePages, KeepTypedTextThroughALostLine) {
    Connect();
    const Page page = Open("menu_s_ident_info", true);
    WaitFor(page, PN_READING_ENDED);
    page.Type(kTagField, "PT-7");
    // The device reports another tag while the field holds typed text, and the text stays.
    SetOnlineValueString(parameters, u"OTHER", kTag);
    EXPECT_EQ(page.Text(kTagField), "PT-7");
    const CComQIPtr<IqoFdtActiveX4> events(page.object);
    events->SetDTMState(dsCOMMUNICATIONSET);
    EXPECT_EQ(page.Text(kTagField), "PT-7");
    // Without a connection Apply must fail and hand nothing to the frame, or the text would count
    // as being on its way.
    EXPECT_EQ(page.object->Apply(), E_FAIL);
    EXPECT_THAT(page.site->writes, IsEmpty());
    EXPECT_TRUE(page.IsDirty());

    // What the device tells when it is there again comes while the page is still locked.
    SetOnlineValueString(parameters, u"THIRD", kTag);
    // Clears the notice of the first reading, which would otherwise end the next wait before the
    // page has been read again.
    page.site->notices.clear();
    events->SetDTMState(dsONLINE);
    WaitFor(page, PN_READING_ENDED);
    EXPECT_EQ(page.Text(kTagField), "PT-7");
    EXPECT_EQ(page.object->Apply(), S_OK);
    SendChanges(page);
    EXPECT_EQ(Shown(kTag), "PT-7");
}

// Whichever goes first, the range or the unit.
TEST_F(OnlinePages, SendTheNumbersInTheUnitThatGoesWithThem) {
    constexpr DWORD kUnit = 286, kUnitWritten = 10499;
    constexpr int kUnitList = 4061, kUpperField = 4091, kLowerField = 4087, kUpperUnit = 4093;
    PlugInTransmitter("Dn7");
    Connect();
    const Page units = Open("menu_s_ident_messung", true), range = Open("menu_s_ident_messbereich", true);
    WaitFor(units, PN_READING_ENDED);
    WaitFor(range, PN_READING_ENDED);
    units.Pick(kUnitList, "psi");
    // Unlike the pages of the data set, an online page goes on showing the old unit, because the
    // device still works with it.
    EXPECT_EQ(range.Text(kUpperField) + range.Text(kUpperUnit), "16.000bar") << "not yet";
    // Typed beside bar, so it has to arrive as 0.5 bar even though the device will count in psi by
    // then.
    range.Type(kLowerField, "0.5");
    EXPECT_EQ(units.object->Apply(), S_OK);
    EXPECT_THAT(units.site->writes, ElementsAre("131/1 286"));
    EXPECT_EQ(range.object->Apply(), S_OK);
    SendChanges(units);
    SendChanges(range);
    // 0.5 bar are 7.2518 psi, and the untouched 16 bar are 232.06 psi. Without the conversion the
    // device would take the 0.5 as psi.
    EXPECT_EQ(Tell("show pressure.lowerRange").substr(0, 6), "7.2518");
    EXPECT_EQ(Tell("show pressure.upperRange").substr(0, 6), "232.06");
    // Tells the range page that the unit has been written. After that it shows the numbers in psi.
    range.Message(kUnitWritten, CComVariant(kUnit));
    EXPECT_EQ(range.Text(kUpperField) + range.Text(kUpperUnit), "232.060psi");
}

// A page is empty until the device has answered. What a person types may be wrong at once.
TEST_F(OnlinePages, AreInvalidForWhatIsTypedNotForWhatTheDeviceIsStillToTell) {
    constexpr int kLowerCurrent = 4095;
    constexpr DWORD kUnchanged = 0, kModified = 1, kInvalid = 2;
    PlugInTransmitter("Dn7");
    Connect();
    const Page page = Open("menu_s_ident_messbereich", true);
    CComVariant notTold;
    // A pair whose second part is empty reports that the upper range has no value yet.
    PackVariantPair(CComVariant(kUpperRange), CComVariant(), &notTold);
    page.Message(AXM_DISPLAY_VALUE_CHANGED, notTold);
    EXPECT_EQ(page.Text(kUpperField), "");
    EXPECT_EQ(DataState(page), CComVariant(kUnchanged));
    // The same page turns invalid as soon as a person types something that is no number.
    page.Type(kLowerCurrent, "x");
    EXPECT_EQ(DataState(page), CComVariant(kInvalid));
    // The typed number is good again, and the upper range, still empty, doesn't hold the page at
    // invalid.
    page.Type(kLowerCurrent, "3.9");
    EXPECT_EQ(DataState(page), CComVariant(kModified));
}

TEST_F(OnlinePages, HaveLiveValuesOnlyWhileTheyAreShown) {
    constexpr DWORD kZeroPointValues = 10248;
    Connect();
    const Page page = Open("menu_s_Device_Nullpunkt", true);
    WaitFor(page, PN_READING_ENDED);
    EXPECT_THAT(LiveValues(page), ElementsAre(kZeroPointValues));
    // A hidden page must ask for nothing, or the DTM would go on reading values that nobody sees.
    page.object->Show(SW_HIDE);
    EXPECT_THAT(LiveValues(page), IsEmpty());
    page.object->Show(SW_SHOW);
    EXPECT_THAT(LiveValues(page), ElementsAre(kZeroPointValues));
}

TEST_F(OnlinePages, MayCloseWhileAButtonWaitsForTheDevice) {
    constexpr int kLocate = 4377;
    Connect();
    const Page page = Open("menu_s_Squawk", true);
    WaitFor(page, PN_READING_ENDED);
    int clicks = 0;
    // Kept before the handler is replaced, since the new one passes its commands on to it.
    const auto answer = channel->answer;
    channel->answer = [&](int command, const std::string& data) {
        // Counts the 152 commands, so that the second click and the release happen inside the
        // first one alone and not again in the command that ends it.
        if (command == 152 && ++clicks == 1) {
            ClickWindow(page.Control(kLocate));  // a second time
            Serve();
            Release(page);
        }
        return answer(command, data);
    };
    requests.clear();
    ClickWindow(page.Control(kLocate));
    Serve();
    // The second click came while the first was waiting and must not have sent a command of its
    // own.
    EXPECT_EQ(std::ranges::count(requests, "152/01"), 1);
    // The button's action is still ended with 152/00, although the page was released in between.
    EXPECT_EQ(requests.back(), "152/00");
    EXPECT_FALSE(IsWindow(page.Control(kLocate)));
}
