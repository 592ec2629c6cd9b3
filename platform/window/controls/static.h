/*
 * Declares a control that can hold one image, handed over by message and read back through
 * Image().
 */
#pragma once

#include "platform/window/controls.h"
#include "platform/window/drawing.h"
#include "platform/window/model.h"

class PLATFORM_API Static final : public Window {
public:
    Static() : Window(WindowKind::Static) {}
    ~Static() override;

    HGDIOBJ Image() const { return m_image; }

    std::string DescribeState() const override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    void SetImage(UINT type, HGDIOBJ image);

    HGDIOBJ m_image = nullptr;
    /* True for bitmaps; the next image or the destructor then deletes m_image. */
    bool m_ownsImage = false;
};
