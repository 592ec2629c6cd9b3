// Pages that show and change the data set.

#include "tests/pages/page_fixture.h"

using OfflinePages = PageTest;

TEST_F(OfflinePages, PutWhatIsTypedIntoTheDataSet) {
    Configure();
    Store(826, u"PT-101");
    const Page page = Open("menu_s_ident_info");
    EXPECT_EQ(page.Text(4005), "PT-101");
    page.Type(4005, "PT-7");
    EXPECT_TRUE(page.IsDirty());
    EXPECT_EQ(Stored(826), CComVariant(u"PT-101"));
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_FALSE(page.IsDirty());
    EXPECT_EQ(Stored(826), CComVariant(u"PT-7"));
}
