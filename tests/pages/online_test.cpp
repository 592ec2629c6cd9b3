// Pages that show the device.

#include "tests/pages/page_fixture.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr DWORD kTag = 826;
constexpr int kTagField = 4005;
constexpr DWORD kStateChanged = 0xFFFFFFFF, kReadingEnded = 0x9FFFFFFF, kReadingBegan = 0xAFFFFFFF;

class OnlinePages : public PageTest {
protected:
    void WaitFor(const Page& page, DWORD notice) {
        for (int i = 0; i < 500 && std::ranges::find(page.site->notices, notice) == page.site->notices.end();
             ++i)
            Pause(10);
        EXPECT_THAT(page.site->notices, Contains(notice));
    }
    std::string Shown(DWORD id) { return ToUtf8(GetOnlineValueString(parameters, id).View()); }
};

}  // namespace

TEST_F(OnlinePages, ReadFirstAndLeaveTheWritingToTheirFrame) {
    Connect();
    Store(kTag, u"STORED");
    SetOnlineValueString(parameters, u"DEVICE", kTag);
    const Page page = Open("menu_s_ident_info", true);
    EXPECT_THAT(page.site->notices, Contains(kReadingBegan));
    EXPECT_TRUE(GetWindowLongA(page.Control(kTagField), GWL_STYLE) & ES_READONLY)
        << "until the values are there";
    WaitFor(page, kReadingEnded);
    EXPECT_FALSE(GetWindowLongA(page.Control(kTagField), GWL_STYLE) & ES_READONLY);

    requests.clear();
    page.Type(kTagField, "PT-7");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_THAT(page.site->writes, ElementsAre("18/-1 826"));
    EXPECT_EQ(Shown(kTag), "PT-7");
    EXPECT_EQ(Stored(kTag), CComVariant(u"STORED"));
    EXPECT_THAT(requests, IsEmpty());
}

TEST_F(OnlinePages, KeepTypedTextThroughALostLine) {
    Connect();
    const Page page = Open("menu_s_ident_info", true);
    WaitFor(page, kReadingEnded);
    page.Type(kTagField, "PT-7");
    SetOnlineValueString(parameters, u"OTHER", kTag);
    EXPECT_EQ(page.Text(kTagField), "PT-7");
    const CComQIPtr<IqoFdtActiveX4> events(page.object);
    events->SetDTMState(dsCOMMUNICATIONSET);
    EXPECT_EQ(page.Text(kTagField), "PT-7");
    EXPECT_EQ(page.object->Apply(), E_FAIL);
    EXPECT_THAT(page.site->writes, IsEmpty());
    EXPECT_TRUE(page.IsDirty());
}
