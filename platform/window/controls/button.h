/*
 * Declares the button window, whose state is two flags that change only through SetCheck and
 * SetPressed, so that each real change is reported once.
 */
#pragma once

#include "platform/window/controls.h"
#include "platform/window/model.h"

class PLATFORM_API Button final : public Window {
public:
    Button() : Window(WindowKind::Button) {}

    /* Read from the style each time, so BM_SETSTYLE takes effect at once. */
    DWORD Type() const { return Style() & BS_TYPEMASK; }
    bool Checked() const { return m_checked; }
    bool Pressed() const { return m_pressed; }

    std::string DescribeState() const override;
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    LRESULT DialogCode() const;
    void SetCheck(bool checked);
    void SetPressed(bool pressed);
    void Click();
    void UncheckOthers();

    bool m_checked = false;
    bool m_pressed = false;
};
