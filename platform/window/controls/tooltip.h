/*
 * Declares a tooltip window that remembers which window it serves and how wide it may get; the tip
 * is its own window text.
 */
#pragma once

#include "platform/window/controls.h"
#include "platform/window/model.h"

// The tip of one control.
class PLATFORM_API Tooltip final : public Window {
public:
    Tooltip() : Window(WindowKind::Tooltip) {}

    HWND Tool() const { return m_tool; }
    int MaximumWidth() const { return m_width; }  // -1: never wrapped
    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    HWND m_tool = nullptr;
    int m_width = -1;
};
