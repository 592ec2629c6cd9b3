#pragma once

#include "platform/window/controls.h"
#include "platform/window/model.h"

class PLATFORM_API ScrollBar final : public Window {
public:
    ScrollBar() : Window(WindowKind::ScrollBar) {}

    bool Vertical() const { return Style() & SBS_VERT; }
    const SCROLLINFO& Info() const { return m_info; }
    int Last() const;  // the last position that the range allows

    int Set(const SCROLLINFO& info);
    void Request(WORD request, int position);  // by a person: the parent decides

    std::string DescribeState() const override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    SCROLLINFO m_info{.cbSize = sizeof(SCROLLINFO), .fMask = SIF_ALL, .nMax = 100};
};
