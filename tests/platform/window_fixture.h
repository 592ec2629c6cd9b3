/*
 * Gives window tests a popup dialog to fill with controls and records what those controls report.
 * SetUp creates the dialog and TearDown destroys it; in between, a test adds children, queues
 * input and calls Pump to have it handled on the test's own thread. WM_COMMAND and WM_NOTIFY
 * arrive in ProcessWindowMessage, which stores a Notice and then calls onNotice, so a test can act
 * from inside a handler. Notices returns the record and empties it, so calling it first drops what
 * the preparation caused.
 */
#pragma once

// A dialog to try controls in, and the notices that it gets.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/system/text.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"
#include "platform/window/input.h"

// Handles everything that waits, as the frame's loop does.
inline void Pump() {
    MSG message;
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) HandleMessage(message);
}

inline std::string TextOf(HWND window) {
    return ToUtf8(WindowText(window));
}

class WindowTest : public testing::Test, public WindowOwner {
protected:
    struct Notice {
        int id;
        int code;  // of WM_COMMAND or WM_NOTIFY
        bool operator==(const Notice&) const = default;
        friend void PrintTo(const Notice& notice, std::ostream* out) {
            *out << notice.id << ":" << notice.code;
        }
    };

    void SetUp() override {
        const RECT place{0, 0, 400, 300};
        Create("#32770", nullptr, &place, "Test", WS_POPUP | WS_VISIBLE);
    }
    void TearDown() override { DestroyWindow(m_hWnd); }

    // The place is given by its edges and turned into a size: the default is 100 wide and 20 high.
    HWND Add(LPCSTR className, int id, DWORD style = 0, LPCSTR text = "", RECT place = {10, 10, 110, 30}) {
        return CreateWindowExA(0, className, text, WS_CHILD | WS_VISIBLE | WS_TABSTOP | style, place.left,
                               place.top, place.right - place.left, place.bottom - place.top, m_hWnd,
                               static_cast<UINT_PTR>(id), nullptr, nullptr);
    }

    BOOL ProcessWindowMessage(HWND, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD) override {
        result = 0;
        if (message == WM_COMMAND)
            notices.push_back({LOWORD(wParam), HIWORD(wParam)});
        else if (message == WM_NOTIFY)
            notices.push_back(
                {static_cast<int>(wParam), static_cast<int>(reinterpret_cast<NMHDR*>(lParam)->code)});
        else
            return FALSE;
        // The notice is stored before the callback runs, so notices that the callback itself
        // causes come after it in the record.
        if (onNotice) onNotice(notices.back());
        return TRUE;
    }

    // Those since the last call.
    std::vector<Notice> Notices() { return std::exchange(notices, {}); }

    std::vector<Notice> notices;
    std::function<void(Notice)> onNotice;
};
