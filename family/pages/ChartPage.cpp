/*
 * Plots device values over time in a chart control on the page and keeps the axes in step with the
 * values' limits and units. UpdatePageControls has SetUp create axes, grids and graphs; after that
 * DisplayParameterByID moves limits and renews titles, and OnDisplayValueNotice appends points.
 * These methods share no stored chart state: each looks up the control and the present curves
 * again, and they meet only through the names made from Curve::name. When the control or one of
 * its interfaces can't be had, the chart work is skipped and the base page carries on.
 */
#include "family/pages/ChartPage.h"

#include <algorithm>

#include "platform/window/hosting.h"
#include "toolkit/include/PageControls.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

namespace {

// Built like the names from AxisOf, so a curve called "time" would clash with this axis and its
// grid.
constexpr char kTimeAxisName[] = "axis_time";
constexpr char kTimeGrid[] = "grid_time";

// Later calls find a curve's objects again only by these names, for example "graph_pressure" and
// "axis_pressure" for "pressure". Curves on one page therefore need different names.
CComBSTR Named(const char* what, const Curve& curve) {
    return ToBstr((std::string(what) + curve.name).c_str());
}
CComBSTR GraphOf(const Curve& curve) {
    return Named("graph_", curve);
}
CComBSTR AxisOf(const Curve& curve) {
    return Named("axis_", curve);
}
CComBSTR GridOf(const Curve& curve) {
    return Named("grid_", curve);
}

}  // namespace

// Asked for at each use: a page whose chart cannot be had still shows its numbers.
struct ChartPage::Chart {
    CComPtr<IqoYtChart> chart;
    CComQIPtr<IqoYtChartSettings> settings;
    CComQIPtr<IqoYtAxisSettings> axes;
    CComQIPtr<IqoYtGridSettings> grids;
    CComQIPtr<IqoYtGraphSettings> graphs;

    // Demands all five interfaces, so code behind this test can use each of them without a check
    // of its own.
    explicit operator bool() const { return chart && settings && axes && grids && graphs; }
};

// Takes the first chart in the dialog's items, so a second one on the page would be ignored; 0
// means there is none.
int ChartPage::ChartControl() const {
    for (const DialogItem& item : Model().items)
        if (item.className == std::string_view(pages::kChart)) return item.id;
    return 0;
}

ChartPage::Chart ChartPage::FindChart() const {
    Chart found;
    // All four settings interfaces are queried from this one object. If it stays null, the queries
    // give null pointers and the result tests false, which is why no HRESULT is examined here.
    CComPtr<IUnknown> settings;
    GetDlgControl(m_hWnd, ChartControl(), __uuidof(IqoYtChart), reinterpret_cast<void**>(&found.chart));
    if (found.chart) found.chart->GetChartSettings(&settings);
    found.settings = CComQIPtr<IqoYtChartSettings>(settings);
    found.axes = CComQIPtr<IqoYtAxisSettings>(settings);
    found.grids = CComQIPtr<IqoYtGridSettings>(settings);
    found.graphs = CComQIPtr<IqoYtGraphSettings>(settings);
    return found;
}

// A curve counts only if its variant bits match and at least one row for its value has its control
// there. The answer can change while the page lives, so callers ask again instead of keeping it.
std::vector<Curve> ChartPage::PresentCurves() const {
    std::vector<Curve> curves;
    const auto isShown = [&](const Curve& curve) {
        return curve.variants & Variant() &&
               std::ranges::any_of(Model().params, [&](const pages::ParamRow& row) {
                   return row.id == curve.value && IsThere(row.control);
               });
    };
    std::ranges::copy_if(Curves(), std::back_inserter(curves), isShown);
    return curves;
}

// --- Set-up -----------------------------------------------------------------------------------------------

// Not before the first showing, so that the chart has no points of the data set; and again later, when the
// device may have told that it measures more.
void ChartPage::UpdatePageControls() {
    if (const Chart chart = FindChart(); chart) SetUp(chart);
}

// The order matters: a grid names its axis and a graph names both of its axes, so the time axis
// comes first and each graph follows its value axis.
void ChartPage::SetUp(const Chart& chart) {
    constexpr COLORREF kGridColor = RGB(0x66, 0x66, 0x66), kWhite = RGB(255, 255, 255);
    // A DATE counts in days, so ten minutes are 10 / 1440, about 0.0069.
    constexpr DATE kTenMinutes = 10.0 / (24 * 60);
    constexpr LONG kTitleSize = 13, kScaleSize = 9, kVisible = 1;
    const auto addAxis = [&](const CComBSTR& axis, LONG kind, COLORREF color, const CComBSTR& grid) {
        chart.chart->AddAxis(axis, kind);
        chart.axes->SetAxisColor(axis, color);
        chart.axes->SetTitleSize(axis, kTitleSize);
        chart.axes->SetScaleSize(axis, kScaleSize);
        chart.chart->AddGrid(grid, axis);
        chart.grids->SetGridColor(grid, kGridColor);
        chart.grids->ShowGrid(grid, kVisible);
    };
    constexpr UINT kTimeText = 927;
    const CComBSTR time = ToBstr(kTimeAxisName);
    chart.settings->SetBackColor(kWhite);
    chart.settings->SetPlotColor(kWhite);
    chart.settings->SetTimeSpan(kTenMinutes);
    addAxis(time, kTimeAxis, 0, ToBstr(kTimeGrid));
    chart.axes->SetAxisTitle(time, LoadUserMessage(Dtm(), kTimeText));

    for (const Curve& curve : PresentCurves()) {
        const CComBSTR graph = GraphOf(curve), axis = AxisOf(curve);
        addAxis(axis, kValueAxis, curve.color, GridOf(curve));
        chart.chart->AddGraph(graph, time, axis, 0);
        chart.graphs->SetGraphColor(graph, curve.color);
        chart.graphs->ShowGraph(graph, kVisible);
        ShowTitle(chart, curve);
        // Limits may have arrived before this axis existed, so they are shown once more now to
        // reach it. A limit without a value leaves the axis range alone.
        for (const DWORD end : {curve.minimum, curve.maximum}) DisplayParameterByID(end, ValidValue(end));
    }
}

// Gives, for text 1021 and a unit of bar, "Pressure (bar)".
void ChartPage::ShowTitle(const Chart& chart, const Curve& curve) const {
    std::u16string title(LoadUserMessage(Dtm(), curve.title).View());
    title.append(u" (").append(GetUnitTextByID(curve.value).View()).append(u")");
    chart.axes->SetAxisTitle(AxisOf(curve), CComBSTR(title));
}

// --- Values -----------------------------------------------------------------------------------------------

HRESULT ChartPage::DisplayParameterByID(DWORD id, const VARIANT& value) {
    const HRESULT result = DevicePage::DisplayParameterByID(id, value);
    const Chart chart = FindChart();
    if (!chart) return result;
    const auto& signals = Tables().unitSignals;
    // A signal counts only with the value 1. It isn't matched to a particular curve, so all
    // present titles are renewed.
    const bool unitChanged =
        std::ranges::find(signals, id, &tables::UnitSignal::signal) != std::ranges::end(signals) &&
        WholeNumberOf(value) == 1;
    CComVariant number;
    // An empty variant would convert to 0 without an error and pull the axis limit to 0, hence the
    // separate test.
    const bool isNumber = value.vt != VT_EMPTY && SUCCEEDED(number.ChangeType(VT_R4, &value));
    for (const Curve& curve : PresentCurves()) {
        if (unitChanged) ShowTitle(chart, curve);
        if (isNumber && id == curve.minimum) chart.axes->SetAxisMinimum(AxisOf(curve), number.fltVal);
        if (isNumber && id == curve.maximum) chart.axes->SetAxisMaximum(AxisOf(curve), number.fltVal);
    }
    return result;
}

// What is only shown again was not measured now.
void ChartPage::OnDisplayValueNotice(DWORD id, const VARIANT& value) {
    // The iterator found below points into this vector, so it has to stay alive to the end of the
    // method.
    const std::vector<Curve> curves = PresentCurves();
    const auto curve = std::ranges::find(curves, id, &Curve::value);
    const Chart chart = FindChart();
    CComVariant shown;
    GetParameterOnlineValue(id, &shown);
    if (curve == curves.end() || !chart || ExactTextOf(value) != ExactTextOf(shown)) return;
    CComPtr<IUnknown> object;
    chart.chart->GetGraph(GraphOf(*curve), &object);
    if (const CComQIPtr<IqoYtGraph> graph(object); graph) graph->AddValue(value);
}

HRESULT ChartPage::DisplayUnitByID(DWORD id) {
    // The unit is part of the axis title, which would otherwise go on naming the old one.
    if (const Chart chart = FindChart(); chart)
        for (const Curve& curve : PresentCurves())
            if (id == curve.value) ShowTitle(chart, curve);
    return DevicePage::DisplayUnitByID(id);
}

// --- Place ------------------------------------------------------------------------------------------------

// Down to the lower edge of the page.
HRESULT ChartPage::ResizePage() {
    constexpr int kMargin = 10, kBothSides = 16;
    const SIZE page = FillArea();
    const HWND chart = Control(ChartControl());
    if (!chart) return S_OK;
    RECT place{};
    GetWindowRect(chart, &place);
    // GetWindowRect gives screen coordinates, but MoveWindow places a child in those of its
    // parent. On a page of 400 by 300 with the chart's top at 50, the chart becomes 384 wide and
    // 300 - 50 - 10 = 240 high.
    POINT corner{place.left, place.top};
    ScreenToClient(m_hWnd, &corner);
    MoveWindow(chart, kMargin, corner.y, page.cx - kBothSides, page.cy - corner.y - kMargin, TRUE);
    return S_OK;
}
