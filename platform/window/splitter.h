#pragma once

// Two panes with a bar between them that a person drags.

#include "platform/window/drawing.h"
#include "platform/window/owner.h"

// The owner of a window of class "WTL_SplitterWindow". Commands, notices and scroll requests of the panes go
// on to its parent. When the window is resized, the left (top) pane keeps its size.
class PLATFORM_API CSplitterWindow : public WindowOwner {
public:
    explicit CSplitterWindow(bool vertical) : m_vertical(vertical) {}

    HWND Create(HWND parent, const RECT& rect, DWORD style, DWORD exStyle = 0, UINT_PTR id = 0);

    void SetSplitterPanes(HWND leftOrTop, HWND rightOrBottom);
    void SetSplitterPos(int position);  // held to what the window allows
    int GetSplitterPos() const;
    void SetSplitterBar(int width);  // below 0: the panes overlap, so that one can have all the room
    // Takes the client area as the room for the panes.
    void SetSplitterRect();

    bool m_bFullDrag = true;  // else a drag shows an outline, and the panes follow at its end

    BEGIN_MSG_MAP(CSplitterWindow)
    MESSAGE_HANDLER(WM_SIZE, OnSize)
    MESSAGE_HANDLER(WM_LBUTTONDOWN, OnPress)
    MESSAGE_HANDLER(WM_MOUSEMOVE, OnMove)
    MESSAGE_HANDLER(WM_LBUTTONUP, OnRelease)
    MESSAGE_HANDLER(WM_CANCELMODE, OnCancel)
    MESSAGE_HANDLER(WM_GETDRAWING, OnDraw)
    MESSAGE_HANDLER(WM_COMMAND, Forward)
    MESSAGE_HANDLER(WM_NOTIFY, Forward)
    MESSAGE_HANDLER(WM_HSCROLL, Forward)
    MESSAGE_HANDLER(WM_VSCROLL, Forward)
    END_MSG_MAP()

private:
    LRESULT OnSize(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnPress(UINT, WPARAM, LPARAM lParam, BOOL&);
    LRESULT OnMove(UINT, WPARAM, LPARAM lParam, BOOL&);
    LRESULT OnRelease(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnCancel(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnDraw(UINT, WPARAM, LPARAM lParam, BOOL&);
    LRESULT Forward(UINT message, WPARAM wParam, LPARAM lParam, BOOL&);

    int Along(LPARAM point) const;  // the coordinate that counts
    int Held(int position) const;
    void PlacePanes();

    const bool m_vertical;
    HWND m_panes[2]{};
    RECT m_room{};
    int m_position = 0;
    int m_bar = 4;
    int m_grip = 0;      // where in the bar it was taken
    int m_outline = -1;  // of the bar that is being dragged
};
