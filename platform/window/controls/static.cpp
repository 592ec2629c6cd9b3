/*
 * Holds the image of a static control and tells the parent of clicks if SS_NOTIFY is set.
 * STM_SETIMAGE leads to SetImage, which lets go of the old image, keeps the new one and may fit
 * the window to it. The destructor follows the same rule of ownership.
 */
#include "platform/window/controls/static.h"

namespace {
const WindowClass staticClass{"Static", [] { return std::make_shared<Static>(); }};
}

Static::~Static() {
    if (m_ownsImage) DeleteObject(m_image);
}

std::string Static::DescribeState() const {
    const Picture* picture = PictureOf(m_image);
    if (!picture) return {};
    return " image " + std::to_string(picture->width) + " x " + std::to_string(picture->height);
}

// A bitmap belongs to its control from now on; icons are shared.
void Static::SetImage(UINT type, HGDIOBJ image) {
    // Without this, setting the same bitmap twice would delete it and then keep its dead handle.
    if (image == m_image) return;
    if (m_ownsImage) DeleteObject(m_image);
    m_image = image;
    m_ownsImage = type == IMAGE_BITMAP;
    Changed();
    const Picture* picture = PictureOf(image);
    if ((Style() & SS_TYPEMASK) == SS_BITMAP && picture)
        SetWindowPos(Handle(), nullptr, 0, 0, picture->width + 2 * Edge(), picture->height + 2 * Edge(),
                     SWP_NOMOVE | SWP_NOZORDER);
}

LRESULT Static::OnMessage(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_GETDLGCODE:
            return DLGC_STATIC;
        case STM_SETIMAGE:
            SetImage(static_cast<UINT>(wParam), reinterpret_cast<HGDIOBJ>(lParam));
            return 0;
        case STM_GETIMAGE:
            return reinterpret_cast<LRESULT>(m_image);
        case WM_LBUTTONDOWN:
            if (Style() & SS_NOTIFY) NotifyParent(STN_CLICKED);
            return 0;
        default:
            return Window::OnMessage(message, wParam, lParam);
    }
}
