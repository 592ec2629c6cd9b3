#pragma once

// How an object takes part in a window: it gets each message before the window's class does.
//
//     class CPage : public WindowOwner {
//         BEGIN_MSG_MAP(CPage)
//             MESSAGE_HANDLER(WM_SIZE, OnSize)
//             COMMAND_HANDLER(IDOK, BN_CLICKED, OnOk)
//             COMMAND_CODE_HANDLER(EN_CHANGE, OnChange)    // from any control
//             NOTIFY_HANDLER(1205, TVN_SELCHANGED, OnPick)
//             CHAIN_MSG_MAP(CBase)                         // then the handlers of a base
//         END_MSG_MAP()
//     };
//
// Handlers are asked in written order. Each is called with `handled` TRUE; one that clears it lets the next
// one see the message, at last the window's class.

#include "platform/com/unknown.h"
#include "platform/window/window.h"

class PLATFORM_API WindowOwner {
public:
    WindowOwner() = default;
    WindowOwner(const WindowOwner&) = delete;
    WindowOwner& operator=(const WindowOwner&) = delete;
    virtual ~WindowOwner();  // lets go of the window, which stays

    // TRUE: handled, `result` is the answer. A map id other than 0 is never handled.
    virtual BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                      LRESULT& result, DWORD mapId = 0);
    // The window is gone.
    virtual void OnFinalMessage(HWND) {}
    // What must stay alive while a message is handled, so that a handler can close everything.
    virtual IUnknown* HeldWhileHandling() { return nullptr; }

    // Creates a window that belongs to this object. `rect` null: CW_USEDEFAULT.
    HWND Create(LPCSTR className, HWND parent, const RECT* rect, LPCSTR text, DWORD style, DWORD exStyle = 0,
                UINT_PTR id = 0);
    // Takes over an existing window that has no owner.
    BOOL SubclassWindow(HWND window);
    HWND UnsubclassWindow();

    HWND m_hWnd = nullptr;
};

// clang-format off
#define BEGIN_MSG_MAP(Class) \
    BOOL ProcessWindowMessage([[maybe_unused]] HWND window, [[maybe_unused]] UINT message, \
                              [[maybe_unused]] WPARAM wParam, [[maybe_unused]] LPARAM lParam, \
                              [[maybe_unused]] LRESULT& result, DWORD mapId = 0) override { \
        [[maybe_unused]] BOOL handled = TRUE; \
        if (mapId != 0) return FALSE;
#define HANDLE_WHEN(condition, call) \
        if (condition) { \
            handled = TRUE; \
            result = call; \
            if (handled) return TRUE; \
        }
#define MESSAGE_HANDLER(number, Function) \
        HANDLE_WHEN(message == (number), Function(message, wParam, lParam, handled))
// Handlers of commands: LRESULT Function(WORD code, WORD id, HWND control, BOOL& handled)
#define COMMAND_HANDLER(id, code, Function) \
        HANDLE_WHEN(message == WM_COMMAND && LOWORD(wParam) == (id) && HIWORD(wParam) == (code), \
                    Function(HIWORD(wParam), LOWORD(wParam), reinterpret_cast<HWND>(lParam), handled))
#define COMMAND_CODE_HANDLER(code, Function) \
        HANDLE_WHEN(message == WM_COMMAND && HIWORD(wParam) == (code), \
                    Function(HIWORD(wParam), LOWORD(wParam), reinterpret_cast<HWND>(lParam), handled))
// Handlers of notices: LRESULT Function(int id, NMHDR* notice, BOOL& handled)
#define NOTIFY_HANDLER(id, noticeCode, Function) \
        HANDLE_WHEN(message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lParam)->idFrom == (id) && \
                        reinterpret_cast<NMHDR*>(lParam)->code == static_cast<UINT>(noticeCode), \
                    Function(static_cast<int>(wParam), reinterpret_cast<NMHDR*>(lParam), handled))
#define CHAIN_MSG_MAP(Base) \
        if (Base::ProcessWindowMessage(window, message, wParam, lParam, result)) return TRUE;
#define END_MSG_MAP() \
        return FALSE; \
    }
// clang-format on
