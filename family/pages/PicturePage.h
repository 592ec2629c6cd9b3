#pragma once

// The picture of the device in the middle of the page. Of several only the one for this device has a row.

#include "toolkit/include/DevicePage.h"

class PicturePage : public DevicePage {
public:
    HRESULT GetPageInfo(PROPPAGEINFO* info) override;
    HRESULT ResizePage() override;

protected:
    void UpdatePageControls() override { ResizePage(); }

private:
    HWND Picture() const;
};
