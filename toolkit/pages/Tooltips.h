#pragma once

// The tooltips of a page's controls.

#include <map>

#include "platform/window/window.h"

class Tooltips {
public:
    Tooltips() = default;
    Tooltips(const Tooltips&) = delete;
    Tooltips& operator=(const Tooltips&) = delete;
    ~Tooltips() { Clear(); }

    void Set(HWND control, const std::u16string& text);
    void Clear();

private:
    std::map<HWND, HWND> m_windows;  // by control
};
