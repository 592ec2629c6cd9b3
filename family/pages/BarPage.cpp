#include "family/pages/BarPage.h"

#include <algorithm>

#include "platform/window/controls.h"
#include "toolkit/include/qoFDT_Text.h"

// The ends stay with this page. Those parameters are the same on all pages with bars, so a value stored there
// would change the bars of the others.
HRESULT BarPage::DisplayParameterByID(DWORD id, const VARIANT& value) {
    const HRESULT result = DevicePage::DisplayParameterByID(id, value);
    for (const BarEnd& row : Ends())
        if (row.value == id && row.variants & Variant() && value.vt != VT_EMPTY)
            DevicePage::DisplayParameterByID(row.end, value);
    const bool isDecimals = std::ranges::find(Tables().decimals, id, &tables::Decimals::decimals) !=
                            std::ranges::end(Tables().decimals);
    if (isDecimals) SetUpBars();
    return result;
}

void BarPage::UpdatePageControls() {
    SetUpBars();
}

COLORREF BarPage::ColorOf(DWORD) const {
    return RGB(0, 0, 255);
}

// A bar writes its ends like its value, which the first of its rows is for.
void BarPage::SetUpBars() {
    for (const Entry& entry : Entries()) {
        const pages::ParamRow& row = *entry.row;
        const auto display = DisplayIn(row.control);
        if (!display) continue;
        const DWORD shown = Entries()[GetIndexOfControl(row.control)].Id();
        const int decimals = DecimalsOf(shown);
        VARIANT_BOOL done = VARIANT_FALSE;
        const std::string format = decimals < 0 ? row.format : FormatText("%%.%df", decimals);
        display->AddParameter(row.id, ToBstr(row.details.name ? row.details.name : ""),
                              ToBstr(format.c_str()), &done);
        if (const CComQIPtr<IqoFdtBarColors> colors(display); colors) {
            colors->SetBarColor(ColorOf(shown));
            colors->SetFrameColor(ColorOf(shown));
        }
    }
}

// Frames and bars keep their left margin on the right too.
HRESULT BarPage::ResizePage() {
    const SIZE page = FillArea();
    for (const DialogItem& item : Model().items) {
        const bool isFrame = std::string_view(item.className) == "Button" && item.style & BS_GROUPBOX;
        if (isFrame || DisplayIn(item.id))
            SetWindowPos(Control(item.id), nullptr, 0, 0, page.cx - 2 * DialogX(item.x), DialogY(item.height),
                         SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    }
    return S_OK;
}
