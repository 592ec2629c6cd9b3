#pragma once

// Pages with a chart: what the device measures as curves over the last minutes, each on an axis of its own.
//
//     constexpr Curve curves[] = {{"pressure", pressureValue, 1021, kBlue, pressureLSL, pressureUSL}};
//     ... .create = &OwnClass<ChartPageOf<curves>>

#include "toolkit/include/DevicePage.h"

struct Curve {
    const char* name;  // of its graph, axis and grid
    DWORD value;       // the page has a row for it; while its number is not there, the curve is not either
    UINT title;        // text of the axis, before the unit
    COLORREF color;
    DWORD minimum, maximum;  // values of the device from which to which the axis reaches; with rows too
    BYTE variants = tables::AnyVariant;
};

class ChartPage : public DevicePage {
public:
    HRESULT ResizePage() override;

protected:
    HRESULT DisplayParameterByID(DWORD id, const VARIANT& value) override;
    void OnDisplayValueNotice(DWORD id, const VARIANT& value) override;
    HRESULT DisplayUnitByID(DWORD id) override;
    void UpdatePageControls() override;

private:
    struct Chart;

    virtual std::span<const Curve> Curves() const = 0;
    std::vector<Curve> PresentCurves() const;
    int ChartControl() const;
    Chart FindChart() const;
    void SetUp(const Chart& chart);
    void ShowTitle(const Chart& chart, const Curve& curve) const;
};

template <const auto& curves>
class ChartPageOf : public ChartPage {
    std::span<const Curve> Curves() const override { return curves; }
};
