// Pages that show live values as bars and curves.

#include "platform/window/drawing.h"
#include "platform/window/hosting.h"
#include "tests/pages/page_fixture.h"
#include "toolkit/include/interfaces/Displays.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

// Sets online values as if the device had answered and reads back what the hosted bars and charts
// draw. A page is opened first, the values follow through Answer, and Drawn or a count of lines
// looks into the display's window. Plain fields of the same pages are checked through their text.
constexpr DWORD kPressure = 284, kTemperature = 329;
constexpr DWORD kPressureLsl = 296, kPressureUsl = 294;

class ValuePages : public PageTest {
protected:
    // Takes the id first, the reverse of SetOnlineValueFloat.
    void Answer(DWORD id, float value) { SetOnlineValueFloat(parameters, value, id); }

    // What a hosted display writes.
    static std::vector<std::string> Drawn(const Page& page, int control) {
        std::vector<std::string> texts;
        // The display is the child window inside the page's control. Texts keep the order of
        // drawing, on which the ElementsAre checks rely: value, lower end, upper end.
        for (const DrawItem& item : DrawingOf(GetWindow(page.Control(control), GW_CHILD)))
            if (item.kind == DrawItem::Kind::Text) texts.push_back(ToUtf8(item.text));
        return texts;
    }
};

}  // namespace

TEST_F(ValuePages, DrawABarBetweenItsOwnEnds) {
    constexpr int kPressureBar = 6085, kTemperatureBar = 4683;
    Connect();
    const Page pressure = Open("menu_s_pressure_display_2", true);
    const Page temperature = Open("menu_s_temperature_display", true);
    Answer(kPressure, 2.5);
    Answer(kLowerRange, 0);
    Answer(kUpperRange, 10);
    Answer(kTemperature, 21);
    // 338 is the lower and 337 the upper end of the temperature bar; the pressure bar must keep to
    // 0 and 10 although both pages are open.
    Answer(338, -40);
    Answer(337, 85);
    EXPECT_THAT(Drawn(pressure, kPressureBar), ElementsAre("2.500 bar", "0.000", "10.000"));
    EXPECT_THAT(Drawn(temperature, kTemperatureBar), ElementsAre("21.0 °C", "-40.0", "85.0"));
    // Only the decimals change. The bar has to write its last value and both ends anew, from 2.500
    // to 2.5, without a new measurement.
    SetOnlineValueInt(parameters, 1, kDecimals);
    EXPECT_THAT(Drawn(pressure, kPressureBar), ElementsAre("2.5 bar", "0.0", "10.0"));
}

// Its sensor's limits arrive as those of the pressure.
TEST_F(ValuePages, ShowTheTemperaturesOfADv7BetweenItsLimits) {
    constexpr int kBar = 4683, kChart = 6244;
    Connect(kDv7);
    const Page bars = Open("menu_s_temperature_display", true), chart = Open("menu_s_yt_temperature", true);
    Answer(kTemperature, 21);
    // On this device the temperature bar takes its ends from the two pressure limits, and writes
    // two decimals where the other device has one.
    Answer(kPressureLsl, -50);
    Answer(kPressureUsl, 400);
    EXPECT_THAT(Drawn(bars, kBar), ElementsAre("21.00 °C", "-50.00", "400.00"));
    EXPECT_THAT(Drawn(chart, kChart), Contains("400"));
}

TEST_F(ValuePages, DrawWhatTheDeviceMeasuresAsACurve) {
    constexpr int kChart = 6243, kField = 4703;
    Connect();
    const Page page = Open("menu_s_yt_pressure", true);
    // Counts blue lines only, so that lines in other colours do not disturb the count of the
    // curve's pieces.
    const auto lines = [&] {
        int count = 0;
        for (const DrawItem& item : DrawingOf(GetWindow(page.Control(kChart), GW_CHILD)))
            count += item.colour == RGB(0, 0, 255) && item.kind == DrawItem::Kind::Line;
        return count;
    };
    Answer(kLowerRange, 0);
    Answer(kUpperRange, 10);
    Answer(kPressure, 2.5);
    // Only the difference is checked: the step from 2.5 to 2.6 must add exactly one line, whatever
    // was drawn before.
    const int before = lines();
    Answer(kPressure, 2.6F);
    EXPECT_EQ(page.Text(kField), "2.600");
    EXPECT_EQ(lines(), before + 1);
    EXPECT_THAT(Drawn(page, kChart), Contains("Pressure (bar)"));
    EXPECT_THAT(Drawn(page, kChart), Not(Contains("Stat. pressure (bar)")));
    SetOnlineValueInt(parameters, 3, 263);  // the sensor measures it too
    // The second curve's label is expected only after 263 has its new value and the page has got
    // this message.
    page.Message(10497, CComVariant(40));
    EXPECT_THAT(Drawn(page, kChart), Contains("Stat. pressure (bar)"));
}

TEST_F(ValuePages, ShowNumbersWithoutTheirDisplay) {
    Connect();
    const Page chart = Open("menu_s_yt_pressure", true), bars = Open("menu_s_pressure_display_2", true);
    // Destroys the controls that hold the displays. New values and ResizePage must then cope with
    // a missing window, and the text fields must still be filled.
    DestroyWindow(chart.Control(6243));
    DestroyWindow(bars.Control(6085));
    Answer(kPressure, 2.5);
    Answer(kUpperRange, 10);
    CComQIPtr<IDevicePage>(chart.object)->ResizePage();
    CComQIPtr<IDevicePage>(bars.object)->ResizePage();
    EXPECT_EQ(chart.Text(4703), "2.500");
    EXPECT_EQ(bars.Text(6083), "2.500");
}
