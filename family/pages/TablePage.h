#pragma once

// The points of the characteristic curve. The page is as high as the points in use need. The DTM reads them
// one by one, which takes a while: it stops when the page is hidden, and goes on where it was at the next
// showing.

#include "toolkit/include/DevicePage.h"

class TablePage : public DevicePage {
public:
    HRESULT GetPageInfo(PROPPAGEINFO* info) override;
    HRESULT ResizePage() override;

protected:
    HRESULT DisplayParameterByID(DWORD id, const VARIANT& value) override;
    void OnShowWindow(bool shown) override;
    bool OnControlNotice(int control, WORD code) override;
    LONG TransactionOf(DWORD id) const override;
    DataSetView ViewShownValues() override;
    // Of the page, in pixels.
    virtual int HeightOf(LONG points) const;

private:
    void UsePoints(LONG count);
    bool IsTypedIn();

    static constexpr DWORD kMostPoints = 64;

    LONG m_points = -1;  // until the page is filled
};
