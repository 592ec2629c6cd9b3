// Pages that this library has otherwise than its successors.

#include "family/ParameterIds.h"
#include "platform/window/drawing.h"
#include "platform/window/property_page.h"
#include "tests/dialog_checks.h"
#include "tests/early/page_fixture.h"
#include "tests/toolkit/fixtures/TranslationChecks.h"
#include "toolkit/include/DeviceCommand.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The clock is shared by the whole process, so its speed is set back to 1 for the tests that
// follow.
class Dq7PageTest : public Dq7Pages {
protected:
    Dq7PageTest() { PlatformClock::SetSpeed(100); }
    ~Dq7PageTest() override { PlatformClock::SetSpeed(1); }

    static LONG Height(const Page& page) {
        // The page allocates the strings in this structure and the caller must free them. The size
        // is a plain number and stays readable afterwards.
        PROPPAGEINFO info{};
        page.object->GetPageInfo(&info);
        FreePageInfo(info);
        return info.size.cy;
    }
    // What was sent that changes the device; the status is acknowledged after most commands.
    std::vector<std::string> Writes() const {
        // Compares beginnings, and the slash matters: "6/" must not catch 63/00, which only reads.
        // Commands such as 36 and 37 are sent without data and so stand without a slash. No entry
        // is the beginning of another, so a request is listed once at most, in the order of
        // sending.
        std::vector<std::string> writes;
        for (const std::string& request : requests)
            for (const char* command :
                 {"6/",  "36",  "37",  "38",  "40/", "41",   "42",   "52/", "59/",  "66/",
                  "67/", "68/", "72/", "79/", "82/", "128/", "133/", "149", "169/", "183/"})
                if (request.starts_with(command)) writes.push_back(request);
        return writes;
    }
};

}  // namespace

// Needs no DTM and no device: the page classes are compared with the profile alone.
TEST(Dq7PageTables, AreSound) {
    EXPECT_THAT(FaultsOf(dq7::Profile(), dq7::PageClasses()), IsEmpty());
    EXPECT_THAT(FindMisplacedControls(dq7::Profile(), dq7::PageClasses()), IsEmpty());
}

TEST_F(Dq7PageTest, AreTranslated) {
    // Names on the pages and the choices of the parameters are looked up separately, as either may
    // lack a translation while the other is complete.
    const TranslationFile file(LIBRARY_FOLDER "/TervinDq7_Translation.xml");
    EXPECT_THAT(FindUntranslatedPages(file, dq7::Profile(), dq7::PageClasses()), IsEmpty());
    EXPECT_THAT(FindUntranslatedChoices(file, dq7::Description()), IsEmpty());
}

// In the unit that stands beside the entry
TEST_F(Dq7PageTest, CommandTheDevice) {
    Connect();
    // The unit is changed in the device directly, past the DTM, which learns of it by the read
    // that follows. Therefore the trims and the pressure simulation below have to carry 06.
    Command("53 0006");  // psi
    ASSERT_TRUE(ReadDevice(parameters, ids::command_3));
    // The writes are the whole list in order. An address of 300 must send nothing, and 0.5 goes
    // out as 3F000000, its single precision form. Simulations and the squawk list their ending
    // too, such as 72/00 after 72/01. A field of 0 means that nothing is typed.
    const struct {
        const char* page;
        int button, field;
        const char* entered;
        std::vector<std::string> writes;
    } cases[] = {
        {"menu_s_Device_NodeAddress", 4317, 4309, "5", {"6/0501"}},
        {"menu_s_Device_NodeAddress", 4317, 4309, "300", {}},
        {"menu_s_Device_untererAbgleich", 6018, 6014, "0.5", {"82/0001063F000000"}},
        {"menu_s_Device_obererAbgleich", 6029, 6027, "0.5", {"82/0002063F000000"}},
        {"menu_s_drucksimulation", 4368, 6059, "0.5", {"79/0001063F000000C0", "79/0000063F000000C0"}},
        {"menu_s_stromsimulation", 4371, 6066, "12", {"66/002741400000", "66/002700000000", "40/00000000"}},
        {"menu_s_wartungstimer", 6079, 6075, "30", {"169/0035001E"}},
        {"menu_s_wartungstimer", 6080, 0, "", {"169/0135001E"}},
        {"menu_s_messbereich_begin", 6148, 0, "", {"37"}},
        {"menu_s_messbereich_end", 6149, 0, "", {"36"}},
        {"menu_s_Device_Lage", 4348, 0, "", {"128/0002"}},
        {"menu_s_Device_Nullpunkt", 4337, 0, "", {"52/00"}},
        {"menu_s_pressure_pointer", 4475, 0, "", {"133/00"}},
        {"menu_s_sens_temp_pointer", 4486, 0, "", {"133/01"}},
        {"menu_s_Squawk", 4377, 0, "", {"72/01", "72/00"}},
    };
    for (const auto& each : cases) {
        const Page page = OpenOnline(each.page);
        if (each.field) page.Type(each.field, each.entered);
        // Opening the page and typing may have sent requests of their own; only those of the click
        // are compared.
        requests.clear();
        Click(page, each.button);
        EXPECT_EQ(Writes(), each.writes) << each.page;
        page.object->Show(SW_HIDE);
    }
    EXPECT_NE(Stored(ids::Lagekorrektur_Modus), CComVariant(BYTE{2})) << "a download would correct it again";
}

// Somebody else has changed it since the page was read.
TEST_F(Dq7PageTest, SwitchTheTimerOffAndLeaveItsInterval) {
    constexpr int kSwitchOff = 6080;
    Connect();
    const Page page = OpenOnline("menu_s_wartungstimer");
    // The device is changed after the page was opened, so the page still holds the former
    // interval. Sending that one along with the switch would overwrite the 100.
    Tell("set timer.state 0");
    Tell("set timer.interval 100");
    Click(page, kSwitchOff);
    // State 1 is the timer switched off; it was set to 0 above so that the click has something to
    // change.
    EXPECT_EQ(Tell("show timer.state"), "1");
    EXPECT_EQ(Tell("show timer.interval"), "100");
}

TEST_F(Dq7PageTest, ShowTheUnitThatCameWithTheValue) {
    constexpr int kErrorTimeUnit = 6108;
    Connect();
    // Only the wrong unit is excluded; which one the simulated device names is left open.
    EXPECT_NE(OpenOnline("menu_s_fehlerspeicher").Text(kErrorTimeUnit), "min");
}

TEST_F(Dq7PageTest, ProposeThePresentCurrentForASimulation) {
    constexpr int kMeasured = 6065, kSimulated = 6066;
    Connect();
    // The page is opened after this read, so that a measured current is there to be proposed.
    ASSERT_TRUE(ReadDevice(parameters, ids::command_3));
    const Page page = OpenOnline("menu_s_stromsimulation");
    // If both fields merely showed 4.000, the comparison below would hold without anything having
    // been measured.
    EXPECT_NE(page.Text(kMeasured), "4.000");
    EXPECT_EQ(page.Text(kSimulated), page.Text(kMeasured));
}

TEST_F(Dq7PageTest, WriteEachPointOfTheTableThatWasChanged) {
    // The entries count up from 8192 for x and from 8704 for y, so point 5 has 8196 and 8708.
    constexpr int kPoints = 4113, kX5 = 8196, kX7 = 8198, kX8 = 8199, kY5 = 8708;
    Connect();
    Tell("set table.points 7");
    const Page page = OpenOnline("menu_s_output_table");
    EXPECT_EQ(page.Text(kPoints), "7");
    // Each point in use takes a row of 20 and the rest of the page 85, which makes 225 for 7
    // points. The page must shrink with the rows it hides.
    EXPECT_EQ(Height(page), 7 * 20 + 85);
    EXPECT_TRUE(IsWindowVisible(page.Control(kX7)));
    EXPECT_FALSE(IsWindowVisible(page.Control(kX8)));
    page.Type(kX5, "40");
    page.Type(kY5, "10");
    page.Type(kX7, "60");
    EXPECT_EQ(page.object->Apply(), S_OK);
    // All x values go before the y values, not in the order of typing. The number after 138 is the
    // point, the last one the parameter: 348 + 4 = 352 and 412 + 4 = 416 both belong to point 5.
    // Points that were not touched must not appear.
    EXPECT_THAT(page.site->writes, ElementsAre("138/5 352", "138/7 354", "138/5 416"));
}

// By a download or a frame, too. The range is told once more by another command.
TEST_F(Dq7PageTest, ShowLiveValuesInTheUnitAndRangeThatWereWritten) {
    constexpr int kBar = 6085, kChart = 6128;
    // The display draws in a child window of the control, so its texts are gathered from what that
    // window paints and not from a window text.
    const auto texts = [](const Page& page, int display) {
        std::vector<std::string> all;
        for (const DrawItem& item : DrawingOf(GetWindow(page.Control(display), GW_CHILD)))
            if (item.kind == DrawItem::Kind::Text) all.push_back(ToUtf8(item.text));
        return all;
    };
    Connect();
    ASSERT_TRUE(Upload());
    // Both pages stay open to the end. Each new value has to reach a window that is already shown,
    // since nothing here opens it again.
    const Page bars = OpenOnline("menu_s_pressure_display_2"), curves = OpenOnline("menu_s_yt");
    EXPECT_THAT(texts(bars, kBar), Contains("0.600"));
    Store(864, CComVariant(0.8f));
    ASSERT_TRUE(Download());
    EXPECT_THAT(texts(bars, kBar), Contains("0.800"));
    VARIANT_BOOL done = VARIANT_FALSE;
    // The second way past the page: a single parameter is written at once, without storing it and
    // downloading the set.
    parameters->BlockingWriteDeviceParameter(CComVariant(DWORD{864}), CComVariant(0.9f), &done);
    EXPECT_THAT(texts(bars, kBar), Contains("0.900"));
    parameters->BlockingWriteDeviceParameter(CComVariant(DWORD{286}), CComVariant(BYTE{6}), &done);
    // After the unit was written, command 3 brings the pressure in psi, and the title of the chart
    // has to follow.
    ASSERT_TRUE(ReadDevice(parameters, ids::command_3));
    EXPECT_THAT(texts(curves, kChart), Contains("Pressure (psi)"));
}

// As many decimals as the device tells are shown and taken. While it has told none, those of the data set
// hold.
TEST_F(Dq7PageTest, KeepTheDecimalsOfAPressure) {
    constexpr int kUpperRange = 4091;
    Configure();
    // Set before the page is opened, as it decides how the field is written: 1.00000 with five
    // decimals.
    Store(ids::process_decimal_point, CComVariant(BYTE{5}));
    const Page page = Open("menu_s_ident_messbereich");
    EXPECT_EQ(page.Text(kUpperRange), "1.00000");
    // Five decimals are typed because fewer would hide a loss: cut to three, the stored value
    // would be 0.123 and fail the exact comparison below.
    page.Type(kUpperRange, "0.12345");
    EXPECT_EQ(page.object->Apply(), S_OK);
    EXPECT_EQ(Stored(ids::upperRange_value), CComVariant(0.12345F));
    GoOnline();
    EXPECT_EQ(Open("menu_s_ident_messbereich", true).Text(kUpperRange), "0.12345");
}

// The bar and the curve of the temperature show it in this range.
TEST_F(Dq7PageTest, KeepTheRangeOfTheTemperatureInItsUnit) {
    constexpr int kTemperatureUnit = 4065, kFahrenheit = 1;
    Connect();
    // Reads the range of the temperature first, so that there are limits to convert when the unit
    // changes.
    ASSERT_TRUE(ReadDevice(parameters, ids::command_63, "01"));
    const Page page = OpenOnline("menu_s_ident_messung");
    page.Pick(kTemperatureUnit, kFahrenheit);
    EXPECT_EQ(page.object->Apply(), S_OK);
    // Apply only hands the changes to the site of the page; this passes them on to the device.
    SendChanges(page);
    // The limits are converted and not just relabelled: -25 becomes -25 * 1.8 + 32 = -13, and 85
    // becomes 185.
    EXPECT_EQ(GetOnlineValueFloat(parameters, ids::lowerRange_temperature), -13);
    EXPECT_EQ(GetOnlineValueFloat(parameters, ids::upperRange_temperature), 185);
}
