/*
 * Runs the main window: tabs on top, below them a scrolling area with the hosted controls, then a
 * box of messages and a line of progress. m_hosted ties each host to its tab and to the least size
 * it is given; which one is shown is read from the visible style of the hosts themselves. Show
 * switches between them, Layout places the parts when the window or the number of tabs changes,
 * and FitHosts stretches the hosts to the area.
 */
#include "frame/windows/MainWindow.h"

#include <algorithm>

#include "frame/windows/Marks.h"
#include "platform/platform.h"
#include "platform/window/controls.h"
#include "platform/window/hosting.h"

namespace {

constexpr int kTabsHeight = 22;
constexpr int kMessagesHeight = 46;
constexpr int kProgressHeight = 18;
constexpr int kBelow = kMessagesHeight + kProgressHeight;
constexpr int kWidestTab = 260;
constexpr SIZE kUsual{1040, 690};       // a control may show more than its natural size has room for
constexpr SIZE kLeast{400, 300};        // that a control has to get along with; in less room it is scrolled
constexpr size_t kMessagesKept = 4000;  // characters

HWND Child(HWND parent, LPCSTR className, const std::string& text, DWORD style, DWORD exStyle = 0) {
    return CreateWindowExA(exStyle, className, text.c_str(), WS_CHILD | style, CW_USEDEFAULT, 0, 0, 0, parent,
                           0, nullptr, nullptr);
}

SIZE NaturalSize(HWND host) {
    CComPtr<IUnknown> control;
    AtlAxGetControl(host, &control);
    const CComQIPtr<IOleObject> object(control);
    // Stays zero when the control is missing or is no OLE object; its least size is then zero too,
    // and the host just fills the area.
    SIZEL size{};
    if (object) object->GetExtent(DVASPECT_CONTENT, &size);
    return {HimetricToPixels(size.cx), HimetricToPixels(size.cy)};
}

}  // namespace

MainWindow::MainWindow() {
    const RECT place{40, 40, 640, 480};
    Create("Window", nullptr, &place, "Tervin frame", WS_POPUP, WS_EX_CONTROLPARENT);
    m_messages = Child(m_hWnd, "RichEdit20A", "", WS_VISIBLE | ES_MULTILINE | ES_READONLY | WS_VSCROLL,
                       WS_EX_CLIENTEDGE);
    m_progress = Child(m_hWnd, "Static", "", WS_VISIBLE | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE);
    m_area.CreateIn(m_hWnd, 0, 0);
    m_area.onResized = [this] { FitHosts(); };
    Layout();
    AddMessageFilter(*this, true);
}

void MainWindow::FollowFocus() {
    RemoveMessageFilter(*this);
    // Added anew, the filter takes the place that a new one gets, relative to those added since.
    AddMessageFilter(*this, true);
}

MainWindow::~MainWindow() {
    // Taken out before the window goes, as the filter refers to this object.
    RemoveMessageFilter(*this);
    DestroyWindow(m_hWnd);
}

// --- Hosts ------------------------------------------------------------------------------------------------

HWND MainWindow::AddHost(const std::string& title, const std::string& progId) {
    const RECT room = Room();
    // AtlAxWin makes the control named by its window text. The host starts hidden; Show below
    // makes it visible.
    const HWND host = CreateWindowExA(WS_EX_CONTROLPARENT, "AtlAxWin", progId.c_str(), WS_CHILD, 0, 0,
                                      room.right - room.left, room.bottom - room.top, m_area.Container(), 0,
                                      nullptr, nullptr);
    const HWND tab = Child(m_hWnd, "Button", EscapeMarks(title),
                           WS_VISIBLE | WS_TABSTOP | BS_AUTORADIOBUTTON | BS_PUSHLIKE);
    const SIZE natural = NaturalSize(host);
    // A natural size of 1200 by 200 gives a least size of 400 by 200: small controls are not
    // forced to be larger.
    m_hosted.push_back({host, tab, {std::min(natural.cx, kLeast.cx), std::min(natural.cy, kLeast.cy)}});
    Layout();
    // Only the first host sizes the window, and only if ResizeHosts has not done so before. A
    // natural size of 800 by 900 makes room for 1040 by 900.
    if (!std::exchange(m_hasSize, true))
        ResizeHosts(std::max(natural.cx, kUsual.cx), std::max(natural.cy, kUsual.cy));
    Show(host);
    ShowWindow(m_hWnd, SW_SHOW);
    return host;
}

void MainWindow::RemoveHost(HWND host) {
    const auto found = std::ranges::find(m_hosted, host, &Hosted::host);
    if (found == m_hosted.end()) return;
    // Copied because erasing makes `found` invalid. The entry goes before the windows do, so
    // whatever their end sets off no longer finds the host in the list.
    const HWND tab = found->tab;
    m_hosted.erase(found);
    DestroyWindow(host);
    DestroyWindow(tab);
    // No host is visible when the removed one was shown; the one added last takes its place.
    if (!ShownHost() && !m_hosted.empty()) Show(m_hosted.back().host);
    Layout();
}

HWND MainWindow::ShownHost() const {
    // Reads the host's own style bit, which is set even while the main window is still hidden;
    // IsWindowVisible would look at the parents too.
    for (const Hosted& each : m_hosted)
        if (GetWindowLongA(each.host, GWL_STYLE) & WS_VISIBLE) return each.host;
    return nullptr;
}

void MainWindow::Show(HWND host) {
    // Runs over a copy, because the messages sent here reach other windows, whose answers might
    // change m_hosted.
    for (const Hosted& each : std::vector(m_hosted)) {
        SendMessageA(each.tab, BM_SETCHECK, each.host == host, 0);
        ShowWindow(each.host, each.host == host ? SW_SHOW : SW_HIDE);
        // The area scrolls as soon as it is smaller than the least size of the host now shown.
        if (each.host == host) m_area.SetContentSize(each.least);
    }
    FitHosts();
}

void MainWindow::SetTitle(HWND host, const std::string& title) {
    const auto found = std::ranges::find(m_hosted, host, &Hosted::host);
    if (found != m_hosted.end()) SetWindowTextA(found->tab, EscapeMarks(title).c_str());
}

std::string MainWindow::Describe() const {
    std::string text;
    for (const Hosted& each : m_hosted) {
        text += text.empty() ? "" : "\n";
        text += ReadMarks(ToUtf8(WindowText(each.tab))) + (each.host == ShownHost() ? "  shown" : "");
    }
    return text;
}

// --- Place ------------------------------------------------------------------------------------------------

RECT MainWindow::Room() const {
    RECT client{};
    GetClientRect(m_hWnd, &client);
    // Leaves 22 pixels above and 64 below: a client height of 776 gives a room from 22 to 712. In
    // a very low window the bottom stops at 22, so the height does not become negative.
    return {0, kTabsHeight, client.right, std::max<LONG>(client.bottom - kBelow, kTabsHeight)};
}

void MainWindow::ResizeHosts(int width, int height) {
    m_hasSize = true;
    // Width and height are those of the room for hosts; the tabs and the parts below are added, so
    // 690 makes a window 776 high.
    SetWindowPos(m_hWnd, nullptr, 0, 0, width, height + kTabsHeight + kBelow, SWP_NOMOVE | SWP_NOZORDER);
}

void MainWindow::Layout() {
    const RECT room = Room();
    const int width = room.right;
    // Tabs share the width up to 260 each: at 1040, eight get 130, while three would get 346 and
    // are held to 260. The check for an empty list avoids dividing by zero.
    const int each = m_hosted.empty() ? 0 : std::min(width / static_cast<int>(m_hosted.size()), kWidestTab);
    int x = 0;
    for (const Hosted& one : std::vector(m_hosted)) {
        MoveWindow(one.tab, x, 0, each, kTabsHeight, TRUE);
        x += each;
    }
    MoveWindow(m_area.m_hWnd, room.left, room.top, width, room.bottom - room.top, TRUE);
    MoveWindow(m_messages, 0, room.bottom, width, kMessagesHeight, TRUE);
    MoveWindow(m_progress, 4, room.bottom + kMessagesHeight, width - 8, kProgressHeight, TRUE);
}

void MainWindow::FitHosts() {
    RECT room{};
    GetClientRect(m_area.Container(), &room);
    for (const Hosted& one : std::vector(m_hosted))
        SetWindowPos(one.host, nullptr, 0, 0, std::max(room.right, one.least.cx),
                     std::max(room.bottom, one.least.cy), SWP_NOMOVE | SWP_NOZORDER);
}

LRESULT MainWindow::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    Layout();
    return 0;
}

// --- What happens -----------------------------------------------------------------------------------------

LRESULT MainWindow::OnClose(UINT, WPARAM, LPARAM, BOOL&) {
    // Closing only tells the owner, if it has set onClose; the window stays until the destructor
    // destroys it.
    if (onClose) onClose();
    return 0;
}

// Keys may move the focus to what is scrolled away.
bool MainWindow::PreTranslateMessage(MSG& message) {
    if (message.message == WM_KEYDOWN && IsChild(m_area.Container(), message.hwnd))
        PostMessageA(m_hWnd, kFollowFocus, 0, 0);
    // The key was only watched; false lets it go on to its control.
    return false;
}

LRESULT MainWindow::OnFollowFocus(UINT, WPARAM, LPARAM, BOOL&) {
    m_area.ShowFocus();
    return 0;
}

LRESULT MainWindow::OnChoose(WORD, WORD, HWND button, BOOL&) {
    const auto found = std::ranges::find(m_hosted, button, &Hosted::tab);
    if (found != m_hosted.end()) Show(found->host);
    return 0;
}

void MainWindow::ShowProgress(const std::string& text) const {
    SetWindowTextA(m_progress, EscapeMarks(text).c_str());
}

// The newest stands on top.
void MainWindow::AddMessage(const std::string& text) const {
    std::u16string all = ToUtf16(text) + u"\r\n" + WindowText(m_messages);
    // Drops the oldest text at a line's end: if the last line break up to index 4000 is at 3950,
    // the first 3951 characters stay.
    if (all.size() > kMessagesKept) all.resize(all.rfind(u'\n', kMessagesKept) + 1);
    SetWindowTextW(m_messages, all);
}
