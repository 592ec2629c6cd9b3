// The y-t chart, set up as pages do.

#include "tests/displays/display_fixture.h"

using testing::AnyOf;
using testing::Contains;
using testing::ElementsAre;

// Sets up one chart with a time axis, a pressure axis and a blue graph. The tests add values and
// read the result from the list of drawn items, where the blue lines are the curve.
class YtChart : public DisplayTest {
protected:
    static constexpr int kWidth = 580, kHeight = 400;

    void SetUp() override {
        DisplayTest::SetUp();
        host = Show(CLSID_YtChart, kWidth, kHeight);
        chart = In<IqoYtChart>(host);
        CComPtr<IUnknown> settings;
        ASSERT_EQ(chart->GetChartSettings(&settings), S_OK);
        axes = CComQIPtr<IqoYtAxisSettings>(settings);
        const CComQIPtr<IqoYtGraphSettings> graphs(settings);
        // The span is in days: 10 of the 1440 minutes of a day.
        CComQIPtr<IqoYtChartSettings>(settings)->SetTimeSpan(10.0 / 1440);

        for (int i = 0; i < 2; ++i) {  // a second time changes nothing
            chart->AddAxis(Text(u"axis_time"), kTimeAxis);
            chart->AddAxis(Text(u"axis_pressure"), kValueAxis);
            chart->AddGraph(Text(u"graph_pressure"), Text(u"axis_time"), Text(u"axis_pressure"), 0);
        }
        axes->SetAxisTitle(Text(u"axis_pressure"), Text(u"Pressure (bar)"));
        graphs->SetGraphColor(Text(u"graph_pressure"), kBlue);
        graphs->ShowGraph(Text(u"graph_pressure"), 1);
        graph = Graph(u"graph_pressure");
        ASSERT_TRUE(graph);
    }
    // The clock's speed outlasts a test, so it is set back. The interfaces are released before the
    // base class asks whether the library can be unloaded.
    void TearDown() override {
        PlatformClock::SetSpeed(1);
        graph.Release();
        axes.Release();
        chart.Release();
        DisplayTest::TearDown();
    }

    static CComBSTR Text(const char16_t* text) { return CComBSTR(text); }
    // Gives null for a name the chart does not know, since the query then starts from an empty
    // pointer.
    CComPtr<IqoYtGraph> Graph(const char16_t* name) {
        CComPtr<IUnknown> object;
        chart->GetGraph(Text(name), &object);
        return CComQIPtr<IqoYtGraph>(object);
    }
    void SetEnds(double minimum, double maximum) {
        axes->SetAxisMinimum(Text(u"axis_pressure"), minimum);
        axes->SetAxisMaximum(Text(u"axis_pressure"), maximum);
    }
    void Add(const CComVariant& value) { EXPECT_EQ(graph->AddValue(value), S_OK); }
    // One line leads to each point.
    std::vector<RECT> Curve() {
        // A line runs from left and top to right and bottom, so the point of a value is read from
        // right and bottom.
        std::vector<RECT> lines;
        for (const DrawItem& item : Drawn(host))
            if (item.kind == DrawItem::Kind::Line && item.colour == kBlue) lines.push_back(item.place);
        return lines;
    }
    // The area of the curves is drawn after the ground.
    RECT Area() { return Filled(host, RGB(255, 255, 255)).back(); }

    HWND host = nullptr;
    CComPtr<IqoYtChart> chart;
    CComPtr<IqoYtAxisSettings> axes;
    CComPtr<IqoYtGraph> graph;
};

TEST_F(YtChart, KeepsTheLastTenMinutes) {
    constexpr std::chrono::seconds kStep{2}, kSpan{600};
    // 600 values 2 s apart cover 1200 s of the chart's time, twice its span, so about half of them
    // must have gone by the end.
    PlatformClock::SetSpeed(1000);
    std::vector<PlatformClock::time_point> times;
    // The next time grows by a fixed step and not from the current time, so small delays do not
    // add up.
    for (auto next = PlatformClock::now(); times.size() < 600; next += kStep) {
        const auto now = PlatformClock::now();
        if (now < next) Sleep(static_cast<DWORD>((next - now) / std::chrono::milliseconds(1)));
        times.push_back(PlatformClock::now());
        Add(5.0f);
    }
    // 300 or 301 of them, unless the machine has held this thread up.
    const auto oldest = std::ranges::lower_bound(times, times.back() - kSpan);
    // The times were taken just before the values were added, so the chart's own times differ a
    // little. That can move one value across the edge of the span.
    const auto young = times.end() - oldest;
    EXPECT_THAT(Curve().size(), AnyOf(young - 1, young, young + 1));
    const RECT area = Area();
    EXPECT_EQ(Curve().back().right, area.right);
    // The age as a part of the span: 0 lies at the right edge of the area and 1 at the left, so
    // 0.5 would be in the middle.
    const double age = (times.back() - *oldest) / std::chrono::duration<double>(kSpan);
    EXPECT_NEAR(Curve().front().left, area.right - age * (area.right - area.left), 10);
}

TEST_F(YtChart, DrawsValuesOnTheirAxis) {
    SetEnds(0, 10);
    Add(5.0f);
    const RECT area = Area();
    // On an axis from 0 to 10 the value 5 lies halfway.
    EXPECT_NEAR(Curve().back().bottom, (area.top + area.bottom) / 2, 1);
    Add(1000.0f);  // beyond the end
    // The point is held at the edge of the area. Top is the maximum, as y grows downwards.
    EXPECT_EQ(Curve().back().bottom, area.top);

    // These maxima are equal to the minimum, below it and infinite. The chart then has to find
    // ends that leave room above the 1000 and below the 5.
    for (const double maximum : {0.0, -1.0, std::numeric_limits<double>::infinity()}) {
        SetEnds(0, maximum);  // no scale: it follows the values
        EXPECT_GT(Curve().back().bottom, area.top);
        EXPECT_LT(Curve().front().bottom, area.bottom);
    }
}

TEST_F(YtChart, LeavesGapsForWhatIsNoNumber) {
    Add(1.0f);
    Add(2.0f);
    // An empty value, a text and a NaN. The text is a gap although it reads like a number.
    for (const CComVariant& gap :
         {CComVariant(), CComVariant(u"3"), CComVariant(std::bit_cast<float>(0x7FA00000))}) {
        Add(gap);
        Add(2.0f);
    }
    const std::vector<RECT> lines = Curve();
    // Two lines for the first two values and one for the 2.0 after each of the three gaps; the
    // gaps themselves draw none.
    ASSERT_EQ(lines.size(), 5u);
    EXPECT_NE(lines[1].top, lines[1].bottom);
    // After a gap the line starts at its own point and has no width, so nothing bridges the gap.
    for (std::size_t i = 2; i < lines.size(); ++i) EXPECT_EQ(lines[i].left, lines[i].right);
}

TEST_F(YtChart, LeavesGapsWhereNobodyHasRead) {
    // The waits add up to 240 s, which take about 2.4 s at this speed.
    PlatformClock::SetSpeed(100);
    Add(5.0f);
    // Waits, adds a value and tells whether the curve began anew there, which shows as a line
    // without width.
    const auto isGapAfter = [&](DWORD seconds) {
        Sleep(seconds * 1000);
        Add(5.0f);
        return Curve().back().left == Curve().back().right;
    };
    // Pauses of 5 and 15 s must stay joined, while 30 and 120 s must break the curve.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(isGapAfter(5));
    EXPECT_TRUE(isGapAfter(30));
    for (int i = 0; i < 5; ++i) EXPECT_FALSE(isGapAfter(15));  // a slow line
    EXPECT_TRUE(isGapAfter(120));
}

TEST_F(YtChart, ForgetsWhatWasMeasuredInAnotherUnit) {
    Add(1.0f);
    // The title changes its language but keeps the unit in brackets, so the curve stays and has
    // two points. With psi the old values would be on the wrong scale, and the new one stands
    // alone.
    axes->SetAxisTitle(Text(u"axis_pressure"), Text(u"Druck (bar)"));
    Add(1.0f);
    EXPECT_EQ(Curve().size(), 2u);
    axes->SetAxisTitle(Text(u"axis_pressure"), Text(u"Druck (psi)"));
    Add(14.5f);
    EXPECT_EQ(Curve().size(), 1u);
}

TEST_F(YtChart, IgnoresUnknownNames) {
    const std::vector<std::string> before = Texts(host);
    EXPECT_THAT(before, Contains("Pressure (bar)"));
    // An unknown axis is accepted with S_OK and without effect, so a caller need not know which
    // axes a chart has.
    EXPECT_EQ(axes->SetAxisTitle(Text(u"axis_staticPressure"), Text(u"Stat. pressure (bar)")), S_OK);
    EXPECT_EQ(axes->SetAxisMaximum(Text(u"axis_staticPressure"), 10), S_OK);
    EXPECT_EQ(Texts(host), before);
    EXPECT_FALSE(Graph(u"graph_staticPressure"));
}
