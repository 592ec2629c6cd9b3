// How the chart looks: the titles of the value axes on top, their scales at the left, times below, and the
// curves between them. An axis has the colour of its curve.

#include <algorithm>
#include <cmath>

#include "displays/Numbers.h"
#include "displays/YtChart.h"

namespace {

constexpr int kSteps = 5;  // of each scale
constexpr LONG kScaleWidth = 56;
constexpr LONG kMargin = 8;

// Enough decimals to tell the steps of a scale apart.
int DecimalsFor(double range) {
    return static_cast<int>(std::clamp(std::ceil(2 - std::log10(range)), 0.0, 6.0));
}

// Nothing leaves the area of the curves.
LONG Part(LONG length, double part) {
    return static_cast<LONG>(std::lround(std::clamp(part, 0.0, 1.0) * length));
}

LONG StepOf(LONG from, LONG to, int step) {
    return from + (to - from) * step / kSteps;
}

}  // namespace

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
    const RECT plot{kMargin + scales, 28, client.right - 2 * kMargin, client.bottom - 38};
    if (plot.right <= plot.left || plot.bottom <= plot.top) return 0;

    DrawTitles(list, values, {kMargin, 4, client.right - kMargin, 20});
    for (LONG x = kMargin; const Axis* axis : values) {
        DrawScale(list, *axis, {x, plot.top, x + kScaleWidth, plot.bottom});
        x += kScaleWidth;
    }
    if (time) DrawTimes(list, *time, plot);

    list.push_back({DrawItem::Kind::Rectangle, plot, m_plot});
    DrawGrids(list, plot);
    PlatformClock::time_point end{};
    for (const Graph& graph : m_graphs)
        if (!graph.points.empty()) end = std::max(end, graph.points.back().time);
    for (const Graph& graph : m_graphs)
        if (graph.visible) DrawGraph(list, graph, plot, end);
    return 0;
}

void CYtChart::DrawTitles(DrawList& list, const Axes& axes, RECT row) const {
    if (axes.empty()) return;
    const LONG width = (row.right - row.left) / static_cast<LONG>(axes.size());
    for (const Axis* axis : axes) {
        row.right = row.left + width;
        list.push_back(
            {DrawItem::Kind::Text, row, axis->color, axis->title, TextPlace::Left, axis->titleSize});
        row.left = row.right;
    }
}

void CYtChart::DrawScale(DrawList& list, const Axis& axis, RECT column) const {
    const Range range = RangeOf(axis);
    const int decimals = DecimalsFor(range.maximum - range.minimum);
    const LONG line = column.right - 4;
    list.push_back({DrawItem::Kind::Line, {line, column.top, line, column.bottom}, axis.color});
    for (int step = 0; step <= kSteps; ++step) {
        const LONG y = StepOf(column.bottom, column.top, step);
        const double value = range.minimum + (range.maximum - range.minimum) * step / kSteps;
        list.push_back({DrawItem::Kind::Line, {line - 3, y, line, y}, axis.color});
        list.push_back({DrawItem::Kind::Text,
                        {column.left, y - 8, line - 5, y + 8},
                        axis.color,
                        NumberText(value, decimals),
                        TextPlace::Right,
                        axis.scaleSize});
    }
}

// In minutes before the newest value.
void CYtChart::DrawTimes(DrawList& list, const Axis& axis, const RECT& plot) const {
    const double minutes = std::chrono::duration<double, std::ratio<60>>(m_span).count();
    const int decimals = std::max(0, DecimalsFor(minutes) - 1);
    for (int step = 0; step <= kSteps; ++step) {
        const LONG x = StepOf(plot.left, plot.right, step);
        const double before = minutes * (kSteps - step) / kSteps;
        const std::u16string text =
            step == kSteps ? std::u16string(u"0") : NumberText(-before, decimals) + u" min";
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

void CYtChart::DrawGrids(DrawList& list, const RECT& plot) const {
    for (const Grid& grid : m_grids) {
        const auto axis = std::ranges::find(m_axes, grid.axis, &Axis::name);
        if (!grid.visible || axis == m_axes.end()) continue;
        for (int step = 0; step <= kSteps; ++step) {
            const LONG x = StepOf(plot.left, plot.right, step), y = StepOf(plot.bottom, plot.top, step);
            const RECT line = axis->kind == kTimeAxis ? RECT{x, plot.top, x, plot.bottom}
                                                      : RECT{plot.left, y, plot.right, y};
            list.push_back({DrawItem::Kind::Line, line, grid.color});
        }
    }
}

// A line to each point from the one before it, or from itself after a gap.
void CYtChart::DrawGraph(DrawList& list, const Graph& graph, const RECT& plot,
                         PlatformClock::time_point end) const {
    const auto axis = std::ranges::find(m_axes, graph.axis, &Axis::name);
    if (axis == m_axes.end()) return;
    const Range range = RangeOf(*axis);
    std::optional<POINT> before;
    for (const Point& point : graph.points) {
        if (!point.value) {
            before.reset();
            continue;
        }
        const double age = std::chrono::duration<double>(end - point.time) / m_span;
        const double height = (*point.value - range.minimum) / (range.maximum - range.minimum);
        const POINT here{plot.right - Part(plot.right - plot.left, age),
                         plot.bottom - Part(plot.bottom - plot.top, height)};
        const POINT from = before.value_or(here);
        list.push_back({DrawItem::Kind::Line, {from.x, from.y, here.x, here.y}, graph.color});
        before = here;
    }
}
