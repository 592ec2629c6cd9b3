// The shape of the tank: 64 points, read one by one, typed and written.

#include "tests/level/page_fixture.h"
#include "toolkit/include/DeviceCommand.h"

using testing::ElementsAre;

namespace {

// The controls of point n are kX + n - 1 and kY + n - 1, so kX + 4 belongs to point 5.
constexpr int kPointList = 4113, kX = 6500, kY = 6600;

class TankShape : public LevelPageTest {
protected:
    // Which points the DTM has asked for
    std::string PointsRead() const {
        std::string points;
        // A request such as 137/0014 loses its first six characters and leaves "14", the low byte
        // of the point number in hex, as PointsFrom writes it.
        for (const std::string& request : requests)
            if (request.starts_with("137/")) points += request.substr(6) + " ";
        return points;
    }
    static std::string PointsFrom(int first, int last) {
        std::string points;
        for (int i = first; i <= last; ++i) points += FormatText("%02X ", i);
        return points;
    }
};

}  // namespace

TEST_F(TankShape, IsReadOnWhereItStoppedAndWrittenAsItIsTyped) {
    Connect();
    Tell("set table.points 64");
    Page page;
    channel->answer = [&](int command, const std::string& data) {
        // Hides the page while point 20, hex 14, is being asked for. Its answer still arrives, so
        // reading stops after 20 and must go on with 21.
        if (command == 137 && data == "0014") page.object->Show(SW_HIDE);
        return Answer(command, data);
    };
    page = Open("menu_s_output_table", true);
    WaitUntilRead(page);
    EXPECT_EQ(PointsRead(), PointsFrom(1, 20));
    page.object->Show(SW_SHOW);
    WaitUntilRead(page);
    EXPECT_EQ(PointsRead(), PointsFrom(1, 64));
    EXPECT_EQ(page.Text(kPointList), "64");
    EXPECT_EQ(page.Text(kX + 63) + " " + page.Text(kY + 2), "999.000 36000.0");

    page.Type(kX + 4, "1.234");
    EXPECT_EQ(page.object->Apply(), S_OK);
    // Point 5 is parameter 352, since the heights begin at 348.
    EXPECT_THAT(page.site->writes, ElementsAre("138/5 352"));
    requests.clear();
    SendChanges(page);
    // The data are point 0005, unit 2D, 1.234 as the float 3F9DF3B6, then unit 29 and the
    // untouched output 47C34F80, which is 99999.
    EXPECT_EQ(requests.back(), "138/00052D3F9DF3B62947C34F80");
    EXPECT_EQ(Tell("show height.point5"), "1.234");
}
