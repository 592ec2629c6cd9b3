// Where controls stand, and which rows are there.

#include <gmock/gmock.h>

#include "Tervin Dn7/Profile.h"
#include "tests/dialog_checks.h"
#include "tests/pages/page_fixture.h"

using testing::IsEmpty;

TEST(PageLayout, HasControlsSideBySideWithinTheirWidth) {
    EXPECT_THAT(FindMisplacedControls(dn7::Profile(), dn7::PageClasses()), IsEmpty());
}

class ConditionalRows : public PageTest {
protected:
    static RECT PlaceOf(HWND control) {
        RECT place{};
        GetWindowRect(control, &place);
        return place;
    }
};

TEST_F(ConditionalRows, CloseUp) {
    constexpr int kPressure = 4061, kTemperature = 4065;
    Configure(kDn7);
    const Page both = Open("menu_s_ident_messung");
    EXPECT_TRUE(IsWindowVisible(both.Control(kPressure)));
    const RECT first = PlaceOf(both.Control(kPressure));
    EXPECT_GT(PlaceOf(both.Control(kTemperature)).top, first.bottom);

    Configure(kDv7);
    const Page temperature = Open("menu_s_ident_messung");
    EXPECT_FALSE(IsWindowVisible(temperature.Control(kPressure)));
    EXPECT_TRUE(IsWindowVisible(temperature.Control(kTemperature)));
    EXPECT_EQ(PlaceOf(temperature.Control(kTemperature)).top, first.top);
}
