// The points of the characteristic: read one by one, typed and applied.

#include "platform/window/property_page.h"
#include "tests/pages/page_fixture.h"

using testing::Contains;
using testing::ElementsAre;

namespace {

// The parameters of the points follow one another: X of point n is 347 + n and Y is 411 + n, so
// the fourth Y is 415.
constexpr DWORD kPoints = 345, kSecondX = 349, kSecondY = 413;
// Fields count from zero and points from one, so kX + 1 is the X of the second point.
constexpr int kPointList = 4113, kX = 6500, kY = 6600;
constexpr char kTable[] = "menu_s_output_table_pressure";

// Adds the two measures these tests need: how tall the page is, which grows with its points, and
// how many points the device was asked for.
class PointTable : public PageTest {
protected:
    static LONG Height(const Page& page) {
        PROPPAGEINFO info{};
        page.object->GetPageInfo(&info);
        // Frees what GetPageInfo allocated. The size is held in the structure itself and can still
        // be read afterwards.
        FreePageInfo(info);
        return info.size.cy;
    }
    // Each point is read with a 137 of its own, so counting them shows whether one was read twice.
    size_t PointsAsked() const {
        return static_cast<size_t>(
            std::ranges::count_if(requests, [](const auto& request) { return request.starts_with("137/"); }));
    }
};

}  // namespace

TEST_F(PointTable, GoesIntoTheDataSetAsItIsTyped) {
    Configure();
    const Page page = Open(kTable);
    const LONG before = Height(page);
    // The table starts with fewer than three points, so the row of the third is hidden.
    EXPECT_FALSE(IsWindowVisible(page.Control(kX + 2)));
    page.Pick(kPointList, "4");
    EXPECT_GT(Height(page), before);
    // Four points fill the rows 0 to 3; row 4 belongs to a fifth.
    EXPECT_TRUE(IsWindowVisible(page.Control(kX + 3)));
    EXPECT_FALSE(IsWindowVisible(page.Control(kX + 4)));
    page.Type(kX + 1, "35.5");
    page.Type(kY + 1, "10.25");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_EQ(Stored(kPoints), CComVariant(BYTE{4}));
    EXPECT_EQ(Stored(kSecondX), CComVariant(35.5F));
    EXPECT_EQ(Stored(kSecondY), CComVariant(10.25F));
}

TEST_F(PointTable, IsReadOnWhereItStoppedAndWrittenPointByPoint) {
    Connect();
    // Command 135 tells the number of points, here four.
    answers[135] = "0004";
    const auto answer = channel->answer;
    Page page;
    bool isHidden = false;
    channel->answer = [&](int command, const std::string& data) {
        auto told = answer(command, data);
        if (command == 137) *told = data + "39420C00002741200000";  // 35 %, 10 mA
        // Hides the page while the second point is being answered. Commands that arrive while Open
        // is still running find page.object empty, and isHidden keeps this to a single time.
        if (command == 137 && data == "0002" && !isHidden && page.object) {
            isHidden = true;
            page.object->Show(SW_HIDE);
        }
        return told;
    };
    page = Open(kTable, true);
    WaitUntilRead(page);
    EXPECT_EQ(PointsAsked(), 2) << "hidden meanwhile";
    page.object->Show(SW_SHOW);
    WaitUntilRead(page);
    // Four requests altogether: after the page is shown again, points 3 and 4 are read and the
    // first two are not repeated.
    EXPECT_EQ(PointsAsked(), 4);
    EXPECT_EQ(page.Text(kX + 3) + " " + page.Text(kY + 3), "35.00 10.000");

    requests.clear();
    // One coordinate each of points 2 and 4. Each changed point makes a write with its number as
    // the index, and the points between are left out.
    page.Type(kX + 1, "40");
    page.Type(kY + 3, "12");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_THAT(page.site->writes, ElementsAre("138/2 349", "138/4 415"));
    SendChanges(page);
    requests.clear();

    // Going from four to six points reads the two new ones. The four already known are not asked
    // for again.
    page.Pick(kPointList, "6");
    WaitUntilRead(page);
    EXPECT_THAT(requests, ElementsAre("137/0005", "137/0006"));
    EXPECT_EQ(page.object->Apply(), S_OK);
    // The number of points is a change of its own, written with command 136.
    EXPECT_THAT(page.site->writes, Contains("136/-1 345"));
}

// Side by side: the data set gets a third point, the device has four and then uses them.
TEST_F(PointTable, IsThatOfTheDataSetOrThatOfTheDevice) {
    constexpr DWORD kFunction = 862, kThirdX = 350;
    PlugInTransmitter("Dn7");
    Tell("set table.points 4");
    Connect();
    const Page ofDataSet = Open(kTable), ofDevice = OpenOnline(kTable);
    // Typing needs a visible field that is not read-only, so both are looked at.
    const auto canType = [](const Page& page, int field) {
        const HWND control = page.Control(field);
        return IsWindowVisible(control) && !(GetWindowLongA(control, GWL_STYLE) & ES_READONLY);
    };
    // Each page keeps its own number of points, three in the data set and four in the device, and
    // shows its rows accordingly.
    ofDataSet.Pick(kPointList, "3");
    EXPECT_TRUE(canType(ofDataSet, kX + 2) && !IsWindowVisible(ofDataSet.Control(kX + 3)));
    EXPECT_TRUE(canType(ofDevice, kX + 3) && !IsWindowVisible(ofDevice.Control(kX + 4)));

    // 1000 is out of range for both, so neither page may be applied and the frame gets no change
    // to send.
    ofDataSet.Type(kX + 2, "1000");
    ofDevice.Type(kX + 3, "1000");
    EXPECT_NE(ofDataSet.object->Apply(), S_OK);
    EXPECT_NE(ofDevice.object->Apply(), S_OK);
    EXPECT_THAT(ofDevice.site->changes, testing::IsEmpty());

    Tell("set loop.transferFunction 4");
    // The transfer function was set at the device itself, so the DTM has to read it before the
    // pages can follow.
    EXPECT_TRUE(ReadDevice(parameters, kFunction));
    // While the device uses the table, its points are locked on the device's page. Those of the
    // data set can still be typed and stored.
    EXPECT_FALSE(canType(ofDevice, kX + 1));
    EXPECT_TRUE(canType(ofDataSet, kX + 1));
    ofDataSet.Type(kX + 2, "60");
    EXPECT_EQ(ofDataSet.object->Apply(), S_OK);
    EXPECT_EQ(Stored(kThirdX), CComVariant(60.0F));
}

TEST_F(PointTable, StaysTypedWhateverBecomesOfTheDeviceAndItsDataSet) {
    constexpr DWORD kFunction = 862;
    PlugInTransmitter("Dn7");
    Connect();
    const Page page = OpenOnline(kTable);
    page.Pick(kPointList, "4");
    WaitUntilRead(page);
    page.Type(kY + 3, "12");
    // The data set now has two points, while the fourth row of the device's page holds typed text.
    // That row must not close.
    Store(kPoints, CComVariant(BYTE{2}));  // as an upload does
    Tell("set loop.transferFunction 4");
    EXPECT_TRUE(ReadDevice(parameters, kFunction));
    EXPECT_TRUE(IsWindowVisible(page.Control(kY + 3)) && page.IsDirty());
    // The field that was typed in stays open for typing, while its neighbour in row 2 becomes
    // read-only with the new transfer function.
    EXPECT_EQ(GetWindowLongA(page.Control(kY + 3), GWL_STYLE) & ES_READONLY, 0);
    EXPECT_NE(GetWindowLongA(page.Control(kY + 2), GWL_STYLE) & ES_READONLY, 0);
    EXPECT_EQ(page.object->Apply(), S_OK);
    // The number of points picked goes out before the point itself, and neither is lost to the
    // changes in between.
    EXPECT_THAT(page.site->writes, ElementsAre("136/-1 345", "138/4 415"));
    EXPECT_EQ(page.Text(kY + 3), "12");
}
