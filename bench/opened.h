/*
 * Hosts the ActiveX control with the DTM's pages in a popup window and steps through the pages.
 * The constructor has the ATL host window create the control, passes it the DTM and then handles
 * the messages that this left in the queue. Paging goes through messages to the tree, found by its
 * id. A step that fails while opening ends the program.
 */
#pragma once

// The window of a Dn7's pages on a configured DTM, opened as a frame opens it.

#include "bench/bench_frame.h"
#include "platform/window/controls.h"
#include "platform/window/hosting.h"
#include "toolkit/functions/FunctionMenu.h"

inline constexpr LONG kOffline = 2, kOnline = 3;
inline constexpr int kTree = 1205;

// Returns as soon as the queue is empty and does not wait for later messages.
inline void Serve() {
    MSG message;
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) HandleMessage(message);
}

// Searches depth first: a child's own id is compared before its descendants are, and null means
// that no window below the parent has the id.
inline HWND Find(HWND parent, int id) {
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (GetDlgCtrlID(child) == id) return child;
        if (const HWND found = Find(child, id)) return found;
    }
    return nullptr;
}

class Opened {
public:
    explicit Opened(DtmInstance& dtm, LONG function = kOffline) {
        static const bool registered = SUCCEEDED(RegisterLibrary(LIBRARY_FOLDER "/TervinDisplays.so"));
        if (!registered) std::abort();
        m_window = CreateWindowExA(WS_EX_CONTROLPARENT, "Window", "", WS_POPUP | WS_VISIBLE, 0, 0, 900, 700,
                                   nullptr, 0, nullptr, nullptr);
        const HWND host =
            CreateWindowExA(0, "AtlAxWin", "TervinDn7DTM.OnlineParameterize", WS_CHILD | WS_VISIBLE, 0, 0,
                            900, 700, m_window, 0, nullptr, nullptr);
        CComPtr<IUnknown> control;
        AtlAxGetControl(host, &control);
        m_control = CComQIPtr<IDtmActiveXControl>(control);
        VARIANT_BOOL done = VARIANT_FALSE;
        if (m_control) m_control->Init(CComBSTR(u"A1"), CreateFunctionCallDoc(function), dtm.dtm, &done);
        if (!done) std::abort();
        Serve();
    }
    ~Opened() {
        VARIANT_BOOL done = VARIANT_FALSE;
        // The control is told and released while its host window still exists, as DestroyWindow
        // takes the host down too.
        m_control->PrepareToRelease(&done);
        m_control.Release();
        DestroyWindow(m_window);
    }

    void ShowNextPage() {
        const HWND tree = Find(m_window, kTree);
        const auto next = [&](WPARAM relation, LRESULT item) {
            return SendMessageA(tree, TVM_GETNEXTITEM, relation, item);
        };
        LRESULT item = next(TVGN_CARET, 0);
        // Expanded first, so that the next visible item is the first child, if there is one. After
        // the last item the selection starts over at the first visible one.
        SendMessageA(tree, TVM_EXPAND, TVE_EXPAND, item);
        item = next(TVGN_NEXTVISIBLE, item);
        SendMessageA(tree, TVM_SELECTITEM, TVGN_CARET, item ? item : next(TVGN_FIRSTVISIBLE, 0));
        Serve();
    }

private:
    HWND m_window;
    CComPtr<IDtmActiveXControl> m_control;
};
