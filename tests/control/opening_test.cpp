#include "tests/control/control_fixture.h"

using Opening = ControlTest;

TEST_F(Opening, ShowsThePagesInATreeAndLetsGoOfTheDtm) {
    Configure();
    ASSERT_TRUE(Open());
    std::cout << DescribeWindows(window, true) << std::endl;
    ASSERT_TRUE(Release());
    EXPECT_TRUE(dtm.PrepareToRelease());
}
