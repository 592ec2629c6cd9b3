// The windows of the control and their places.

#include <algorithm>

#include "platform/window/controls.h"
#include "toolkit/include/ParameterizationControl.h"

using Control = ParameterizationControl;

namespace {

constexpr DWORD kButton = WS_VISIBLE | WS_TABSTOP | BS_NOTIFY;

// The places are in dialog units and last only until OnInitDialog calls OnSize, which moves all
// five windows in pixels. Apply starts disabled, since nothing has been changed yet.
constexpr DialogItem kItems[] = {
    {"Button", IDOK, "OK", kButton | BS_DEFPUSHBUTTON, 140, 230, 40, 14},
    {"Button", IDCANCEL, "Cancel", kButton, 190, 230, 40, 14},
    {"Button", IDC_APPLY, "Apply", kButton | WS_DISABLED, 240, 230, 40, 14},
    {"{793DE791-E17D-47C1-8D08-88CA6F8E168D}", IDC_IDENTIFICATION, "", WS_VISIBLE, 0, 0, 517, 40},
    {"{0B53A1FA-A4F0-41E2-87CA-D310C439F236}", IDC_STATUS_LINE, "", WS_VISIBLE, 1, 394, 516, 15},
};

constexpr int kTreeWidth = 260;  // for the longest titles, beside a scroll bar
constexpr int kIdentificationHeight = 75, kStatusHeight = 24;
// A step is the width of a button and a gap of 16.
constexpr int kButtonWidth = 75, kButtonHeight = 23, kButtonStep = 91;
constexpr int kPagesTop = 77;

}  // namespace

constinit const DialogTemplate kParameterizationDialog{
    IDD_PARAMETERIZATION, 518, 410, WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | DS_SETFONT, kItems};

// The splitter comes first because tree and page area are its children. OnSize runs before
// SetSplitterPos, so that the bar is placed in a splitter that already has its real width.
LRESULT Control::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    RECT client{};
    GetClientRect(m_hWnd, &client);
    m_splitter.Create(m_hWnd, client, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN,
                      WS_EX_CONTROLPARENT);
    m_tree.CreateIn(m_splitter.m_hWnd, ThisModule().Instance());
    m_area.CreateIn(m_splitter.m_hWnd, IDC_PAGE_CONTAINER, WS_EX_CLIENTEDGE);
    // Without WS_EX_CONTROLPARENT the dialog's own Tab search does not descend into these windows.
    // Tree and pages are then reached through HandleTab and TranslateAccelerator.
    if (!Tables().pagesInTabOrder) {
        for (const HWND window : {m_splitter.m_hWnd, m_area.m_hWnd, m_area.Container()})
            SetWindowLongA(window, GWL_EXSTYLE,
                           GetWindowLongA(window, GWL_EXSTYLE) & ~LONG{WS_EX_CONTROLPARENT});
    }
    m_area.onResized = [this] {
        const CComQIPtr<IDevicePage> page(PageAt(m_shownPage));
        if (page) page->ResizePage();
    };
    m_splitter.onPress = [this] { GoOnlineAgain(); };
    m_splitter.SetSplitterPanes(m_tree.Window(), m_area.m_hWnd);
    m_splitter.SetSplitterBar(5);
    m_splitter.m_bFullDrag = false;
    BOOL handled = TRUE;
    OnSize(WM_SIZE, 0, 0, handled);
    m_splitter.SetSplitterPos(kTreeWidth);
    return TRUE;
}

// Reads the client area itself, so OnInitDialog can call it with empty arguments. At 600 x 500 the
// buttons stand at x = 336, 427 and 518 and y = 436, and the splitter reaches from 77 to 420.
LRESULT Control::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    constexpr int kLeastHeight = 101, kLeastWidth = 500;
    RECT client{};
    GetClientRect(m_hWnd, &client);
    const int width = client.right, height = std::max<int>(client.bottom, kLeastHeight);
    MoveWindow(GetDlgItem(m_hWnd, IDC_STATUS_LINE), 0, height - kStatusHeight, width, kStatusHeight, TRUE);
    MoveWindow(GetDlgItem(m_hWnd, IDC_IDENTIFICATION), 0, 0, std::max(width, kLeastWidth),
               kIdentificationHeight, TRUE);

    const int top = height - 64;
    int x = std::max(width - 3 * kButtonStep + 9, 7);
    for (const int id : {IDOK, IDCANCEL, IDC_APPLY}) {
        const HWND button = GetDlgItem(m_hWnd, id);
        // Below a height of 141 the buttons would cover the identification. Hidden ones fail
        // IsUsable, so they are neither the default button nor a stop for Tab.
        ShowWindow(button, top < kPagesTop ? SW_HIDE : SW_SHOW);
        MoveWindow(button, x, top, kButtonWidth, kButtonHeight, TRUE);
        x += kButtonStep;
    }
    MoveWindow(m_splitter.m_hWnd, 2, kPagesTop, width - 4, std::max(height - 157, 0), TRUE);
    return 0;
}

// A click anywhere in the control makes it UI active, so that its container passes keys to
// TranslateAccelerator. The message then goes on to the usual handling.
LRESULT Control::OnMouseActivate(UINT, WPARAM, LPARAM, BOOL& handled) {
    if (InUserMode()) DoVerb(OLEIVERB_UIACTIVATE, nullptr, m_spClientSite, 0, GetParent(m_hWnd), nullptr);
    handled = FALSE;
    return 0;
}
