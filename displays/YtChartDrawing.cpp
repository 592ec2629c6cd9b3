// How the chart looks: the titles of the value axes on top, their scales at the left, times below, and the
// curves between them. An axis has the colour of its curve.

#include <algorithm>
#include <cmath>

#include "displays/Numbers.h"
#include "displays/YtChart.h"

namespace {

// For each value axis: with two of them the curves begin at 8 + 112 = 120.
constexpr LONG kScaleWidth = 56;
constexpr LONG kMargin = 8;

// Nothing leaves the area of the curves.
LONG Part(LONG length, double part) {
    // A value outside fixed limits is drawn along the edge: of 200 pixels a part of 0.25 gives 50
    // and 1.3 gives 200.
    return static_cast<LONG>(std::lround(std::clamp(part, 0.0, 1.0) * length));
}

double MinutesOf(PlatformClock::duration time) {
    return std::chrono::duration<double, std::ratio<60>>(time).count();
}

}  // namespace

// The order of the items matters: the filled area of the curves has to come before grids and
// curves, or it would cover them.
LRESULT CYtChart::OnDraw(UINT, WPARAM, LPARAM parameter, BOOL&) {
    DrawList& list = *reinterpret_cast<DrawList*>(parameter);
    RECT client{};
    GetClientRect(m_hWnd, &client);
    list.push_back({DrawItem::Kind::Rectangle, client, m_back});

    Axes values;
    const Axis* time = nullptr;
    for (const Axis& axis : m_axes) {
        if (axis.kind == kTimeAxis) time = &axis;
        if (axis.kind == kValueAxis) values.push_back(&axis);
    }
    const LONG scales = kScaleWidth * static_cast<LONG>(values.size());
    // The 28 pixels on top hold the row of titles, the 38 below hold the times and the title of
    // the time axis. A window of 600 by 300 with two value axes leaves 120 to 584 across and 28 to
    // 262 down.
    const RECT plot{kMargin + scales, 28, client.right - 2 * kMargin, client.bottom - 38};
    // In a window too small for curves only the background is drawn; the lengths below would be
    // negative.
    if (plot.right <= plot.left || plot.bottom <= plot.top) return 0;

    DrawTitles(list, values, {kMargin, 4, client.right - kMargin, 20});
    for (LONG x = kMargin; const Axis* axis : values) {
        DrawScale(list, *axis, {x, plot.top, x + kScaleWidth, plot.bottom});
        x += kScaleWidth;
    }
    if (time) DrawTimes(list, *time, plot);

    list.push_back({DrawItem::Kind::Rectangle, plot, m_plot});
    DrawGrids(list, plot);
    // One end for all graphs, hidden ones included, so that curves keep their distance in time
    // from each other. A graph without new values moves left while others go on.
    PlatformClock::time_point end{};
    for (const Graph& graph : m_graphs)
        if (!graph.points.empty()) end = std::max(end, graph.points.back().time);
    for (const Graph& graph : m_graphs)
        if (graph.visible) DrawGraph(list, graph, plot, end);
    return 0;
}

void CYtChart::DrawTitles(DrawList& list, const Axes& axes, RECT row) const {
    if (axes.empty()) return;
    // The titles share the whole width evenly and do not stand above their scales, which are too
    // narrow for them.
    const LONG width = (row.right - row.left) / static_cast<LONG>(axes.size());
    for (const Axis* axis : axes) {
        row.right = row.left + width;
        list.push_back(
            {DrawItem::Kind::Text, row, axis->color, axis->title, TextPlace::Left, axis->titleSize});
        row.left = row.right;
    }
}

LONG CYtChart::HeightOf(double value, const Range& range, const RECT& plot) {
    const double part = (value - range.minimum) / (range.maximum - range.minimum);
    // Subtracted from the bottom because y grows downwards. In a range of 0 to 10, between 28 and
    // 228, the value 7.5 is 150 above the bottom, at 78.
    return plot.bottom - Part(plot.bottom - plot.top, part);
}

// The column must have the top and bottom of the curves' area; only then do its marks stand level
// with the curves and grid lines.
void CYtChart::DrawScale(DrawList& list, const Axis& axis, RECT column) const {
    const Range range = RangeOf(axis);
    const Marks marks = MarksOf(range.minimum, range.maximum);
    const LONG line = column.right - 4;
    list.push_back({DrawItem::Kind::Line, {line, column.top, line, column.bottom}, axis.color});
    for (const double value : marks.numbers) {
        const LONG y = HeightOf(value, range, column);
        list.push_back({DrawItem::Kind::Line, {line - 3, y, line, y}, axis.color});
        list.push_back({DrawItem::Kind::Text,
                        {column.left, y - 8, line - 5, y + 8},
                        axis.color,
                        NumberText(value, marks.decimals),
                        TextPlace::Right,
                        axis.scaleSize});
    }
}

// In minutes before the newest value.
void CYtChart::DrawTimes(DrawList& list, const Axis& axis, const RECT& plot) const {
    const double minutes = MinutesOf(m_span);
    // Times are negative here, from minus the span up to 0 at the right edge.
    const Marks marks = MarksOf(-minutes, 0);
    list.push_back({DrawItem::Kind::Line, {plot.left, plot.bottom, plot.right, plot.bottom}, axis.color});
    for (const double time : marks.numbers) {
        // With a span of 10 minutes, -5 gives a part of 0.5 and stands in the middle.
        const LONG x = plot.right - Part(plot.right - plot.left, -time / minutes);
        const std::u16string text =
            time == 0 ? std::u16string(u"0") : NumberText(time, marks.decimals) + u" min";
        list.push_back({DrawItem::Kind::Line, {x, plot.bottom, x, plot.bottom + 3}, axis.color});
        list.push_back({DrawItem::Kind::Text,
                        {x - 30, plot.bottom + 4, x + 30, plot.bottom + 20},
                        axis.color,
                        text,
                        TextPlace::Center,
                        axis.scaleSize});
    }
    list.push_back({DrawItem::Kind::Text,
                    {plot.left, plot.bottom + 20, plot.right, plot.bottom + 36},
                    axis.color,
                    axis.title,
                    TextPlace::Center,
                    axis.titleSize});
}

// A line at each mark of its axis.
void CYtChart::DrawGrids(DrawList& list, const RECT& plot) const {
    for (const Grid& grid : m_grids) {
        const auto axis = std::ranges::find(m_axes, grid.axis, &Axis::name);
        // A grid may name an axis that has not been added; it is passed over until the axis is
        // there.
        if (!grid.visible || axis == m_axes.end()) continue;
        const bool times = axis->kind == kTimeAxis;
        // The same range as in DrawTimes or DrawScale, so the lines meet the marks of the axis.
        const Range range = times ? Range{-MinutesOf(m_span), 0} : RangeOf(*axis);
        for (const double mark : MarksOf(range.minimum, range.maximum).numbers) {
            // Used for a time axis only, as y is for a value axis. Both numbers are negative then:
            // -5 of -10 gives 0.5, the same place as in DrawTimes.
            const LONG x = plot.right - Part(plot.right - plot.left, mark / range.minimum);
            const LONG y = HeightOf(mark, range, plot);
            list.push_back({DrawItem::Kind::Line,
                            times ? RECT{x, plot.top, x, plot.bottom} : RECT{plot.left, y, plot.right, y},
                            grid.color});
        }
    }
}

// A line to each point from the one before it, or from itself after a gap.
void CYtChart::DrawGraph(DrawList& list, const Graph& graph, const RECT& plot,
                         PlatformClock::time_point end) const {
    const auto axis = std::ranges::find(m_axes, graph.axis, &Axis::name);
    // Without its axis a graph has no range and can not be placed.
    if (axis == m_axes.end()) return;
    const Range range = RangeOf(*axis);
    std::optional<POINT> before;
    for (const Point& point : graph.points) {
        if (!point.value) {
            // Forgets the last place, so that no line crosses the time in which nobody has read.
            before.reset();
            continue;
        }
        // The age as a part of the span: 150 seconds of 10 minutes are 0.25, a quarter of the
        // width from the right. Points older than a span just shortened stay at the left edge
        // until the next value drops them.
        const double age = std::chrono::duration<double>(end - point.time) / m_span;
        const POINT here{plot.right - Part(plot.right - plot.left, age), HeightOf(*point.value, range, plot)};
        const POINT from = before.value_or(here);
        list.push_back({DrawItem::Kind::Line, {from.x, from.y, here.x, here.y}, graph.color});
        before = here;
    }
}
