// The life of the control: what it opens it gives back, however it ends.

#include "tests/control/control_fixture.h"

using testing::ElementsAre;

namespace {

// Parameters in which an open online control leaves its trace: the first goes up by one while it
// is open, the second is 1.
constexpr DWORD kOnlineHolds = 10, kOnlineOpened = 893;

class Opening : public ControlTest {
protected:
    bool IsOffered(int function) {
        CComBSTR list;
        dtm.As<IqoFdtActiveXContainer>()->GetActiveXFunctionList(&list);
        CComPtr<IXMLDOMDocument2> document;
        // The list uses the prefixes fdt and appId without being a document of its own. The outer
        // element declares them and gives the parser a single root.
        const std::u16string entries =
            u"<a xmlns:fdt='f' xmlns:appId='a'>" + std::u16string(list.View()) + u"</a>";
        EXPECT_TRUE(TryCreateXmlDocument(CComBSTR(entries), &document));
        // Stays -1 if the function is not in the list, which then counts as not offered.
        LONG enabled = -1;
        GetXmlNodeInt(&enabled, document,
                      FormatText(u"//*[@functionId=%d]/Status/@enabled", function).c_str());
        return enabled == 1;
    }
};

}  // namespace

TEST_F(Opening, ShowsThePagesInATreeAndLetsGoOfTheDtm) {
    Configure();
    ASSERT_TRUE(Open());
    EXPECT_FALSE(IsOffered(kOffline)) << "it is open";
    EXPECT_THAT(scripts[0].calls, ElementsAre("show"));
    // Only the first page has been shown, yet all three are bound: the control opens its pages at
    // the start and not when they are picked.
    for (const PageScript& page : scripts) EXPECT_TRUE(page.bound && !page.online) << page.title;

    EXPECT_TRUE(Pick("Tag"));
    EXPECT_THAT(scripts[0].calls, ElementsAre("show", "hide"));
    EXPECT_THAT(scripts[1].calls, ElementsAre("show"));
    ASSERT_TRUE(Release());
    for (const PageScript& page : scripts) EXPECT_TRUE(!page.bound && !page.site) << page.title;
    EXPECT_THAT(scripts[1].calls, ElementsAre("show", "hide")) << "it may have something to end";
    EXPECT_TRUE(IsOffered(kOffline));
    EXPECT_TRUE(dtm.PrepareToRelease());
}

// The DTM would count the dead one, and could not be released any more.
TEST_F(Opening, LeavesNothingBehindWhenItFails) {
    Configure();
    for (PageScript& page : scripts) page.opens = false;
    EXPECT_FALSE(Open(kOnline));
    // A failed opening has to take back what it had already counted in the DTM.
    EXPECT_EQ(GetParamValueInt(parameters, kOnlineHolds), 0);
    EXPECT_EQ(GetParamValueInt(parameters, kOnlineOpened), 0);
    // The window of the failed attempt goes before the next Open makes a new one.
    CloseWindow();

    scripts[2].opens = true;
    EXPECT_TRUE(Open()) << "one page is enough";
    EXPECT_TRUE(Release());
    EXPECT_TRUE(dtm.PrepareToRelease());
}

TEST_F(Opening, KeepsEverythingWhenTheUserWantsToStay) {
    Connect();
    // The connection may hold the line itself, so the control is measured against this number and
    // not against zero.
    const LONG holds = GetParamValueInt(parameters, kOnlineHolds);
    ASSERT_TRUE(Open(kOnline) && Pick("Tag"));
    Change(1);
    frame->dialogAnswer = u"buttonCancel";
    EXPECT_FALSE(Release());
    EXPECT_TRUE(scripts[1].bound && scripts[1].dirty);
    // The refused release must leave the control fully open: its hold still counts, and the
    // function is still not offered a second time.
    EXPECT_EQ(GetParamValueInt(parameters, kOnlineHolds), holds + 1);
    EXPECT_EQ(GetParamValueInt(parameters, kOnlineOpened), 1);
    EXPECT_FALSE(IsOffered(kOnline));

    frame->dialogAnswer = u"buttonNo";
    EXPECT_TRUE(Release());
    EXPECT_THAT(scripts[1].calls, testing::Not(testing::Contains("apply")));
    EXPECT_EQ(GetParamValueInt(parameters, kOnlineHolds), holds);
    EXPECT_TRUE(IsOffered(kOnline));
}

// A frame that is closed by force does not ask, and may not wait until the control is open.
TEST_F(Opening, LetsGoWhenItsWindowIsTakenAway) {
    Configure();
    ASSERT_TRUE(Open());
    // The window goes without a Release before it, as when a frame is closed by force.
    CloseWindow();
    // The second time the window disappears in the middle of opening, inside the call for the
    // lock. Open has to notice this when the call returns, fail, and leave no page bound.
    frame->react = [&](const std::string& call) {
        if (call.starts_with("LockDataSet")) CloseWindow();
    };
    EXPECT_FALSE(Open());
    for (const PageScript& page : scripts) EXPECT_FALSE(page.bound) << page.title;
    EXPECT_TRUE(dtm.PrepareToRelease());
}

// Pages act when they are shown, so the tree must not show them again when only its texts change.
TEST_F(Opening, FollowsTheLanguageWithoutShowingThePageAgain) {
    Configure();
    ASSERT_TRUE(Open());
    ASSERT_TRUE(Pick("Units"));
    // Both titles change together with their branch, so the texts of the whole Settings branch are
    // new when SetLanguage makes the control ask again.
    scripts[2].title = "Einstellungen\\Einheiten";
    scripts[1].title = "Einstellungen\\Messstelle";
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(dtm.dtm->SetLanguage(1031, &done), S_OK);
    Serve();
    // The single "show" comes from Pick; a second one would mean that the new texts had selected
    // the page again.
    EXPECT_THAT(scripts[2].calls, ElementsAre("show"));
    const std::string tree = DescribeWindows(Tree(), false);
    EXPECT_THAT(tree, testing::HasSubstr("- Einstellungen image 3")) << "still open";
    EXPECT_THAT(tree, testing::HasSubstr("Einheiten image 0 bold selected"));
    EXPECT_TRUE(Release());
}

// The tree changes while a click is on its way.
TEST_F(Opening, ShowsThePageThatWasClicked) {
    Configure();
    ASSERT_TRUE(Open());
    // The item is looked up before the titles change, so the click refers to the tree as it was.
    InputControl(Tree(), INPUT_PICK, reinterpret_cast<WPARAM>(Item("Units")));
    // Tag moves to another branch, which changes the tree around Units before the click is served.
    // The click must still lead to Units.
    scripts[1].title = "Another\\Place";
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(dtm.dtm->SetLanguage(1031, &done), S_OK);
    Serve();
    EXPECT_THAT(scripts[2].calls, ElementsAre("show"));
}

TEST_F(Opening, MarksChangedAndInvalidPagesInTheTree) {
    Configure();
    ASSERT_TRUE(Open());
    scripts[1].state = PageTree::Invalid;
    scripts[2].state = PageTree::Modified;
    scripts[1].site->OnStatusChange(0xFFFFFFFF);
    Serve();
    // A closed branch shows the worst state below it: Tag is invalid and Units modified, which
    // gives image 2. Once Tag is unchanged, only the modified page remains and the branch shows
    // image 1.
    EXPECT_THAT(DescribeWindows(Tree(), false), testing::HasSubstr("+ Settings image 2"));
    // Set without a notice to the site; turning to the page has to be enough to bring the marks up
    // to date.
    scripts[1].state = PageTree::Unchanged;
    ASSERT_TRUE(Pick("Tag"));
    EXPECT_THAT(DescribeWindows(Tree(), false), testing::HasSubstr("- Settings image 1"));
    EXPECT_TRUE(Release());
}
