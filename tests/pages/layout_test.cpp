// Where controls stand, and which rows are there.

#include <gmock/gmock.h>

#include "Tervin Dn7/Profile.h"
#include "tests/dialog_checks.h"
#include "tests/pages/page_fixture.h"

using testing::IsEmpty;

TEST(PageLayout, HasControlsSideBySideWithinTheirWidth) {
    // The matcher prints what was found, so a failure names the misplaced controls.
    EXPECT_THAT(FindMisplacedControls(dn7::Profile(), dn7::PageClasses()), IsEmpty());
}

// A Dv7 measures no pressure.
TEST_F(PageTest, ClosesUpRowsWhoseConditionDoesNotHold) {
    Configure(kDv7);
    const Page page = Open("menu_s_ident_messung");
    const HWND pressure = page.Control(4061), temperature = page.Control(4065);
    RECT left{}, taken{};
    // A hidden window keeps its rectangle, so the pressure row still tells where it stood. The
    // temperature row must have moved up to the same top edge.
    GetWindowRect(pressure, &left);
    GetWindowRect(temperature, &taken);
    EXPECT_FALSE(IsWindowVisible(pressure));
    EXPECT_TRUE(IsWindowVisible(temperature));
    EXPECT_EQ(taken.top, left.top);
}
