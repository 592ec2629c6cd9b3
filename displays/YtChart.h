/*
 * Declares the chart as one COM object that takes values and settings through five interfaces and
 * draws itself on WM_GETDRAWING. Axes, grids and graphs lie in three vectors and refer to each
 * other by name, so they can be added in any order among themselves. Setters and AddValue change
 * this state and ask for a new picture; the drawing methods only read it.
 */
#pragma once

// Curves of the last minutes. The newest value of all curves stands at the right edge, so that the picture
// moves with the values and rests when none come.

#include <chrono>
#include <deque>
#include <optional>
#include <vector>

#include "platform/platform.h"
#include "platform/window/control.h"
#include "platform/window/drawing.h"
#include "toolkit/include/interfaces/Displays.h"

class CYtChart : public CComObjectRootEx<CComSingleThreadModel>,
                 public CComCoClass<CYtChart, &CLSID_YtChart>,
                 public IDispatchImpl<IqoYtChart>,
                 public IDispatchImpl<IqoYtChartSettings>,
                 public IDispatchImpl<IqoYtAxisSettings>,
                 public IDispatchImpl<IqoYtGridSettings>,
                 public IDispatchImpl<IqoYtGraphSettings>,
                 public CControl {
public:
    // Each of the five interfaces brings its own IDispatch, so the map must say which one is
    // meant. Who asks for IDispatch gets the chart's methods; the settings have to be asked for by
    // their own interfaces.
    BEGIN_COM_MAP(CYtChart)
    COM_INTERFACE_ENTRY(IqoYtChart)
    COM_INTERFACE_ENTRY2(IDispatch, IqoYtChart)
    COM_INTERFACE_ENTRY(IqoYtChartSettings)
    COM_INTERFACE_ENTRY(IqoYtAxisSettings)
    COM_INTERFACE_ENTRY(IqoYtGridSettings)
    COM_INTERFACE_ENTRY(IqoYtGraphSettings)
    COM_INTERFACE_ENTRY_CHAIN(CControl)
    END_COM_MAP()

    BEGIN_MSG_MAP(CYtChart)
    MESSAGE_HANDLER(WM_GETDRAWING, OnDraw)
    END_MSG_MAP()

    // IqoYtChart
    HRESULT AddGraph(BSTR graph, BSTR timeAxis, BSTR valueAxis, LONG) override;
    HRESULT GetGraph(BSTR graph, IUnknown** object) override;
    HRESULT GetChartSettings(IUnknown** object) override;
    HRESULT AddAxis(BSTR axis, LONG kind) override;
    HRESULT AddGrid(BSTR grid, BSTR axis) override;
    // IqoYtChartSettings
    HRESULT SetBackColor(ULONG color) override { return Set(&m_back, color); }
    HRESULT SetPlotColor(ULONG color) override { return Set(&m_plot, color); }
    HRESULT SetTimeSpan(DATE days) override;
    // IqoYtAxisSettings
    HRESULT SetAxisMaximum(BSTR axis, double value) override;
    HRESULT SetAxisMinimum(BSTR axis, double value) override;
    HRESULT SetAxisTitle(BSTR axis, BSTR title) override;
    HRESULT SetAxisColor(BSTR axis, ULONG color) override;
    HRESULT SetTitleSize(BSTR axis, LONG pixels) override;
    HRESULT SetScaleSize(BSTR axis, LONG pixels) override;
    // IqoYtGridSettings
    HRESULT ShowGrid(BSTR grid, LONG visible) override;
    HRESULT SetGridColor(BSTR grid, ULONG color) override;
    // IqoYtGraphSettings
    HRESULT ShowGraph(BSTR graph, LONG visible) override;
    HRESULT SetGraphColor(BSTR graph, ULONG color) override;

    // For the graph objects.
    HRESULT AddValue(const std::u16string& graph, const VARIANT& value);

private:
    struct Axis {
        std::u16string name;
        // OnDraw lays out kTimeAxis and kValueAxis; with several time axes the last one added is
        // used.
        LONG kind;
        std::u16string title = {};
        COLORREF color = 0;
        // Count only as a pair with the minimum below the maximum; otherwise the range follows the
        // values.
        std::optional<double> minimum = {}, maximum = {};
        int titleSize = 11, scaleSize = 11;
    };
    struct Grid {
        std::u16string name, axis;
        bool visible = true;
        COLORREF color = RGB(192, 192, 192);
    };
    struct Point {
        // Never earlier than the point before it, as far as the clock does not go back. Dropping
        // old points and finding the newest rely on that.
        PlatformClock::time_point time;
        std::optional<double> value;  // none: a gap
    };
    struct Graph {
        std::u16string name, axis;
        bool visible = true;
        COLORREF color = 0;
        // New points go to the back and old ones leave at the front.
        std::deque<Point> points = {};
    };
    struct Range {
        // The minimum has to be below the maximum, since positions are found by dividing by the
        // difference.
        double minimum, maximum;
    };
    using Axes = std::vector<const Axis*>;

    // The bodies of both are in YtChart.cpp, so new combinations of types can be used only there.
    template <class Member, class Value>
    HRESULT Set(Member* member, const Value& value);
    template <class Item, class Member, class Value>
    HRESULT Set(std::vector<Item>& items, BSTR name, Member Item::*member, const Value& value);

    void Redraw() { InvalidateRect(m_hWnd, nullptr, TRUE); }
    LRESULT OnDraw(UINT, WPARAM, LPARAM list, BOOL&);
    void DrawTitles(DrawList& list, const Axes& axes, RECT row) const;
    void DrawScale(DrawList& list, const Axis& axis, RECT column) const;
    void DrawTimes(DrawList& list, const Axis& axis, const RECT& plot) const;
    void DrawGrids(DrawList& list, const RECT& plot) const;
    void DrawGraph(DrawList& list, const Graph& graph, const RECT& plot, PlatformClock::time_point end) const;
    static bool IsAfterPause(const std::deque<Point>& points, PlatformClock::time_point now);
    // Worked out anew for each scale, grid and curve. Within one drawing the points do not change,
    // so all of them get the same range and fit together.
    Range RangeOf(const Axis& axis) const;
    // Where the value stands beside the curves.
    static LONG HeightOf(double value, const Range& range, const RECT& plot);

    std::vector<Axis> m_axes;
    std::vector<Grid> m_grids;
    // Drawn in this order, later ones over earlier ones.
    std::vector<Graph> m_graphs;
    // SetTimeSpan refuses zero and less, because times are divided by this. A longer span does not
    // bring back points that were dropped already.
    PlatformClock::duration m_span = std::chrono::minutes(10);
    COLORREF m_back = RGB(255, 255, 255);
    COLORREF m_plot = RGB(255, 255, 255);
};
