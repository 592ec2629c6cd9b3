/*
 * Keeps the axes, grids and graphs of the chart with their settings, and collects the values of
 * each graph. A page adds them by name first, because a setting for an unknown name is passed over
 * without an error. It then gets an object from GetGraph, whose AddValue leads back to the chart:
 * there the value gets its time, a gap is put before it after a pause, and points older than the
 * time span are dropped. RangeOf derives from these points the range that scales, grids and curves
 * are drawn with.
 */
#include "displays/YtChart.h"

#include <algorithm>
#include <cmath>

#include "displays/Numbers.h"

REGISTER_CLASS(CYtChart, .progId = "TervinDisplays.YtChart", .description = "YtChart Ctrl");

namespace {

// The pointer leads into the vector and is void after the next push_back. Names must match
// exactly, also in case.
template <class Item>
Item* FindNamed(std::vector<Item>& items, std::u16string_view name) {
    const auto found = std::ranges::find(items, name, &Item::name);
    return found == items.end() ? nullptr : &*found;
}

// What a page holds of a graph. The chart does not hold it back.
class YtGraph : public CComObjectRootEx<CComSingleThreadModel>, public IDispatchImpl<IqoYtGraph> {
public:
    BEGIN_COM_MAP(YtGraph)
    COM_INTERFACE_ENTRY(IqoYtGraph)
    COM_INTERFACE_ENTRY(IDispatch)
    END_COM_MAP()

    HRESULT AddValue(VARIANT value) override { return m_chart->AddValue(m_name, value); }

    // Keeps the chart alive for as long as a page holds the graph.
    CComPtr<CYtChart> m_chart;
    // A name and not a pointer to the graph, since m_graphs moves its items when it grows.
    std::u16string m_name;
};

}  // namespace

// --- Axes, grids and graphs -------------------------------------------------------------------------------

HRESULT CYtChart::AddAxis(BSTR axis, LONG kind) {
    return Guarded([&] {
        // Adding a known name again changes nothing: the first kind and all settings stay.
        if (!FindNamed(m_axes, ViewOf(axis))) m_axes.push_back({std::u16string(ViewOf(axis)), kind});
        Redraw();
        return S_OK;
    });
}

HRESULT CYtChart::AddGrid(BSTR grid, BSTR axis) {
    return Guarded([&] {
        if (!FindNamed(m_grids, ViewOf(grid)))
            m_grids.push_back({std::u16string(ViewOf(grid)), std::u16string(ViewOf(axis))});
        Redraw();
        return S_OK;
    });
}

HRESULT CYtChart::AddGraph(BSTR graph, BSTR, BSTR valueAxis, LONG) {
    return Guarded([&] {
        // A graph added twice keeps its points. Its value axis may be added later, as the name is
        // looked up only when needed.
        if (!FindNamed(m_graphs, ViewOf(graph)))
            m_graphs.push_back({std::u16string(ViewOf(graph)), std::u16string(ViewOf(valueAxis))});
        Redraw();
        return S_OK;
    });
}

HRESULT CYtChart::GetGraph(BSTR graph, IUnknown** object) {
    if (!object) return E_POINTER;
    *object = nullptr;
    return Guarded([&] {
        // This counts as success although the object is null, so the caller has to look at the
        // pointer too.
        if (!FindNamed(m_graphs, ViewOf(graph))) return S_FALSE;
        CComObject<YtGraph>* made = nullptr;
        const HRESULT result = CComObject<YtGraph>::CreateInstance(&made);
        if (FAILED(result)) return result;
        // A new object starts without a reference. This one frees it if QueryInterface fails;
        // otherwise the page's own reference remains.
        const CComPtr<CComObject<YtGraph>> held(made);
        made->m_chart = this;
        made->m_name = ViewOf(graph);
        return held.QueryInterface(object);
    });
}

HRESULT CYtChart::GetChartSettings(IUnknown** object) {
    // The chart is its own settings object; the page asks it for the interface it needs.
    return object ? QueryInterface(IID_IUnknown, reinterpret_cast<void**>(object)) : E_POINTER;
}

// --- Settings ---------------------------------------------------------------------------------------------

template <class Member, class Value>
HRESULT CYtChart::Set(Member* member, const Value& value) {
    return Guarded([&] {
        *member = value;
        Redraw();
        return S_OK;
    });
}

template <class Item, class Member, class Value>
HRESULT CYtChart::Set(std::vector<Item>& items, BSTR name, Member Item::*member, const Value& value) {
    Item* item = FindNamed(items, ViewOf(name));
    return item ? Set(&(item->*member), value) : S_OK;
}

HRESULT CYtChart::SetTimeSpan(DATE days) {
    constexpr double kLongest = 1;
    // Written as a negation so that a NaN is refused as well. The span is in days: 0.5 is twelve
    // hours.
    if (!(days > 0 && days <= kLongest)) return E_INVALIDARG;
    return Set(&m_span, std::chrono::duration_cast<PlatformClock::duration>(
                            std::chrono::duration<double, std::ratio<86400>>(days)));
}

// Takes effect only together with a minimum below it; until then RangeOf goes by the values.
HRESULT CYtChart::SetAxisMaximum(BSTR axis, double value) {
    return Set(m_axes, axis, &Axis::maximum, NumberOf(CComVariant(value)));
}
HRESULT CYtChart::SetAxisMinimum(BSTR axis, double value) {
    return Set(m_axes, axis, &Axis::minimum, NumberOf(CComVariant(value)));
}
// "Pressure (bar)". What was measured in another unit does not belong beside the axis any more.
HRESULT CYtChart::SetAxisTitle(BSTR axis, BSTR title) {
    // From the last bracket on: "(bar)" for "Pressure (bar)", and empty for a title without one,
    // where rfind finds nothing and the size stands in.
    const auto unitIn = [](std::u16string_view text) {
        return text.substr(std::min(text.rfind(u'('), text.size()));
    };
    const Axis* found = FindNamed(m_axes, ViewOf(axis));
    // Must be compared before Set overwrites the old title. A translated title with the same unit
    // keeps the points.
    if (found && unitIn(found->title) != unitIn(ViewOf(title)))
        for (Graph& graph : m_graphs)
            if (graph.axis == found->name) graph.points.clear();
    return Set(m_axes, axis, &Axis::title, ViewOf(title));
}
HRESULT CYtChart::SetAxisColor(BSTR axis, ULONG color) {
    return Set(m_axes, axis, &Axis::color, color);
}
// Letters smaller than those of the dialogs could not be read.
HRESULT CYtChart::SetTitleSize(BSTR axis, LONG pixels) {
    return Set(m_axes, axis, &Axis::titleSize, std::clamp(pixels, 11, 20));
}
HRESULT CYtChart::SetScaleSize(BSTR axis, LONG pixels) {
    return Set(m_axes, axis, &Axis::scaleSize, std::clamp(pixels, 11, 20));
}
HRESULT CYtChart::ShowGrid(BSTR grid, LONG visible) {
    return Set(m_grids, grid, &Grid::visible, visible != 0);
}
HRESULT CYtChart::SetGridColor(BSTR grid, ULONG color) {
    return Set(m_grids, grid, &Grid::color, color);
}
HRESULT CYtChart::ShowGraph(BSTR graph, LONG visible) {
    return Set(m_graphs, graph, &Graph::visible, visible != 0);
}
HRESULT CYtChart::SetGraphColor(BSTR graph, ULONG color) {
    return Set(m_graphs, graph, &Graph::color, color);
}

// --- Values -----------------------------------------------------------------------------------------------

HRESULT CYtChart::AddValue(const std::u16string& name, const VARIANT& value) {
    return Guarded([&] {
        const auto now = PlatformClock::now();
        // The name is known here: GetGraph makes objects for existing graphs only, and no graph is
        // ever removed.
        std::deque<Point>& points = FindNamed(m_graphs, name)->points;
        if (IsAfterPause(points, now)) points.push_back({now, {}});
        points.push_back({now, NumberOf(value)});
        // Goes through all graphs, so that one which gets no more values loses its old points too.
        for (Graph& graph : m_graphs) {
            while (!graph.points.empty() && graph.points.front().time < now - m_span)
                graph.points.pop_front();
        }
        Redraw();
        return S_OK;
    });
}

// Values come every two seconds, and less often on a slow line. What is much longer than the usual distance
// of the last ones is time in which nobody has read.
bool CYtChart::IsAfterPause(const std::deque<Point>& points, PlatformClock::time_point now) {
    constexpr PlatformClock::duration kShortest = std::chrono::seconds(10);
    constexpr std::size_t kLast = 5;
    constexpr int kMuchLonger = 4;
    std::vector<PlatformClock::duration> distances;
    for (std::size_t i = points.size(); i-- > 1 && distances.size() < kLast;)
        distances.push_back(points[i].time - points[i - 1].time);
    // The middle one is taken, so a single long pause among the last distances does not count as
    // usual: 0, 2, 2, 2 and 60 seconds give 2.
    std::ranges::sort(distances);
    const auto usual = distances.empty() ? kShortest / kMuchLonger : distances[distances.size() / 2];
    // At two seconds the limit is 10, as four times 2 is less; at five seconds it is 20. A single
    // point has no distance yet and gets about 10.
    return !points.empty() && now - points.back().time > std::max(kShortest, kMuchLonger * usual);
}

CYtChart::Range CYtChart::RangeOf(const Axis& axis) const {
    if (axis.minimum && axis.maximum && *axis.minimum < *axis.maximum) return {*axis.minimum, *axis.maximum};
    std::optional<Range> found;
    // Hidden graphs count as well, so the scale does not jump when one is shown or hidden.
    for (const Graph& graph : m_graphs) {
        if (graph.axis != axis.name) continue;
        for (const Point& point : graph.points) {
            if (!point.value) continue;
            if (!found) found = Range{*point.value, *point.value};
            found->minimum = std::min(found->minimum, *point.value);
            found->maximum = std::max(found->maximum, *point.value);
        }
    }
    // Never an empty range, because HeightOf divides by its width.
    if (!found) return {0, 1};
    // Some room above and below, also around a steady value, up to the next round number.
    const double room = found->maximum > found->minimum ? (found->maximum - found->minimum) / 10
                                                        : std::max(std::abs(found->maximum) / 10, 0.001);
    // Values from 10 to 20 give 9 to 21, a steady 50 gives 45 to 55. The 0.001 serves a steady 0,
    // whose tenth would be no room at all.
    const Range wide{found->minimum - room, found->maximum + room};
    const double step = MarksOf(wide.minimum, wide.maximum).step;
    // Outward to whole steps: with a step of 5, 9 to 21 would become 5 to 25.
    return {std::floor(wide.minimum / step) * step, std::ceil(wide.maximum / step) * step};
}
