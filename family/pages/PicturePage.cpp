#include "family/pages/PicturePage.h"

HWND PicturePage::Picture() const {
    for (const DialogItem& item : Model().items)
        if (IsThere(item.id)) return Control(item.id);
    return nullptr;
}

HRESULT PicturePage::GetPageInfo(PROPPAGEINFO* info) {
    constexpr SIZE kWithoutPicture{880, 560};
    const HRESULT result = DevicePage::GetPageInfo(info);
    if (FAILED(result)) return result;
    RECT picture{0, 0, kWithoutPicture.cx, kWithoutPicture.cy};
    if (const HWND window = Picture(); window) GetClientRect(window, &picture);
    info->size = {picture.right, picture.bottom};
    return S_OK;
}

HRESULT PicturePage::ResizePage() {
    const HWND window = Picture();
    if (!window) return S_OK;
    const SIZE page = FillArea();
    RECT picture{};
    GetClientRect(window, &picture);
    SetWindowPos(window, nullptr, (page.cx - picture.right) / 2, (page.cy - picture.bottom) / 2, 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    return S_OK;
}
