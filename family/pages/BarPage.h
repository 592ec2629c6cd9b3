#pragma once

// Pages that show values as bars, as wide as the page. Each bar spans from one value of the device to
// another:
//
//     constexpr BarEnd bars[] = {{pressureLSL, firstBarMinimum}, {pressureUSL, firstBarMaximum}};
//     ... .create = &OwnClass<BarPageOf<bars>>

#include "toolkit/include/DevicePage.h"

struct BarEnd {
    DWORD value;  // of the device; the page has a row for it
    DWORD end;    // as the page's rows tell the bar: firstBarMinimum, ...
    BYTE variants = tables::AnyVariant;
};

class BarPage : public DevicePage {
public:
    HRESULT ResizePage() override;

protected:
    HRESULT DisplayParameterByID(DWORD id, const VARIANT& value) override;
    void UpdatePageControls() override;
    // Of the bar that shows this value.
    virtual COLORREF ColorOf(DWORD value) const;

private:
    virtual std::span<const BarEnd> Ends() const = 0;
    void SetUpBars();
};

template <const auto& ends>
class BarPageOf : public BarPage {
    std::span<const BarEnd> Ends() const override { return ends; }
};
