/*
 * Divides a client area into two panes with a bar between them and moves the bar with the mouse.
 * The stored position is held to the current room whenever it is read, and PlacePanes turns it
 * into two rectangles after a change of position, bar, room or panes. A drag runs from OnPress
 * through OnMove to OnRelease or OnCancel, and m_outline is 0 or more just while it lasts.
 */
#include "platform/window/splitter.h"

#include <algorithm>

#include "platform/window/model.h"

namespace {
const WindowClass splitterClass{"WTL_SplitterWindow",
                                [] { return std::make_shared<Window>(WindowKind::Plain); }};
}

HWND CSplitterWindow::Create(HWND parent, const RECT& rect, DWORD style, DWORD exStyle, UINT_PTR id) {
    return WindowOwner::Create("WTL_SplitterWindow", parent, &rect, "", style, exStyle, id);
}

// --- Panes ----------------------------------------------------------------------------------------------

int CSplitterWindow::Held(int position) const {
    const int size = m_vertical ? m_room.right - m_room.left : m_room.bottom - m_room.top;
    // In a room of 100 a bar of 4 allows 0 to 96. A bar of -2 allows 102, where the second pane
    // starts at 100 and has no room left. The inner max keeps the upper bound from falling below
    // 0, which clamp requires.
    return std::clamp(position, 0, std::max(size - m_bar, 0));
}

int CSplitterWindow::GetSplitterPos() const {
    // Clamping here leaves m_position alone, so a window that shrinks and grows again gets its old
    // division back.
    return Held(m_position);
}

void CSplitterWindow::PlacePanes() {
    const int first = GetSplitterPos();
    const int second = first + m_bar;
    const int width = m_room.right, height = m_room.bottom;
    if (m_vertical) {
        // A pane that is still null is no obstacle, since MoveWindow ignores a null handle.
        MoveWindow(m_panes[0], 0, 0, first, height, TRUE);
        MoveWindow(m_panes[1], second, 0, std::max(width - second, 0), height, TRUE);
    } else {
        MoveWindow(m_panes[0], 0, 0, width, first, TRUE);
        MoveWindow(m_panes[1], 0, second, width, std::max(height - second, 0), TRUE);
    }
    InvalidateRect(m_hWnd, nullptr, TRUE);
}

void CSplitterWindow::SetSplitterPanes(HWND leftOrTop, HWND rightOrBottom) {
    m_panes[0] = leftOrTop;
    m_panes[1] = rightOrBottom;
    PlacePanes();
}

void CSplitterWindow::SetSplitterPos(int position) {
    // While the room is empty this stores 0, so the room has to be known first.
    m_position = Held(position);
    PlacePanes();
}

void CSplitterWindow::SetSplitterBar(int width) {
    m_bar = width;
    PlacePanes();
}

void CSplitterWindow::SetSplitterRect() {
    GetClientRect(m_hWnd, &m_room);
    PlacePanes();
}

// --- Messages -------------------------------------------------------------------------------------------

LRESULT CSplitterWindow::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    SetSplitterRect();
    return 0;
}

int CSplitterWindow::Along(LPARAM point) const {
    return m_vertical ? GET_X_LPARAM(point) : GET_Y_LPARAM(point);
}

LRESULT CSplitterWindow::OnPress(UINT, WPARAM, LPARAM lParam, BOOL&) {
    const int grip = Along(lParam) - GetSplitterPos();
    // A bar of 0 or less can't be taken, because no grip passes both tests.
    if (grip < 0 || grip >= m_bar) return 0;
    m_grip = grip;
    m_outline = GetSplitterPos();
    SetCapture(m_hWnd);
    return 0;
}

LRESULT CSplitterWindow::OnMove(UINT, WPARAM, LPARAM lParam, BOOL&) {
    if (m_outline < 0) return 0;
    // Subtracting the grip keeps the bar from jumping to the pointer: taken at 2 and moved to 50,
    // it starts at 48.
    m_outline = Held(Along(lParam) - m_grip);
    if (m_bFullDrag) SetSplitterPos(m_outline);
    InvalidateRect(m_hWnd, nullptr, TRUE);
    return 0;
}

LRESULT CSplitterWindow::OnRelease(UINT, WPARAM, LPARAM lParam, BOOL&) {
    if (m_outline < 0) return 0;
    m_outline = -1;
    ReleaseCapture();
    SetSplitterPos(Along(lParam) - m_grip);
    return 0;
}

LRESULT CSplitterWindow::OnCancel(UINT, WPARAM, LPARAM, BOOL&) {
    // The position stays as it is: an outline drag is dropped, a full drag stops where it last
    // was.
    m_outline = -1;
    InvalidateRect(m_hWnd, nullptr, TRUE);
    return 0;
}

// Only the outline of a dragged bar; the bar itself is the ground.
LRESULT CSplitterWindow::OnDraw(UINT, WPARAM, LPARAM lParam, BOOL&) {
    if (m_outline < 0 || m_bFullDrag) return 0;
    const int end = m_outline + m_bar;
    const RECT bar =
        m_vertical ? RECT{m_outline, 0, end, m_room.bottom} : RECT{0, m_outline, m_room.right, end};
    reinterpret_cast<DrawList*>(lParam)->push_back({DrawItem::Kind::Rectangle, bar, RGB(128, 128, 128)});
    return 0;
}

LRESULT CSplitterWindow::Forward(UINT message, WPARAM wParam, LPARAM lParam, BOOL&) {
    return SendMessageA(GetParent(m_hWnd), message, wParam, lParam);
}
