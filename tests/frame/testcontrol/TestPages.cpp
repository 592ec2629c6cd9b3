/*
 * Fills the controls of the pages when their dialogs open and answers edits, clicks and scrolling
 * after that. An edit ends in SetDirty, which tells the site once; Apply drops the mark, so the
 * next edit is told again. The scroll handler keeps no position of its own but reads it from the
 * bar and writes it back.
 */
#include "tests/frame/testcontrol/TestPages.h"

#include "platform/window/drawing.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

void TestPage::SetDirty() {
    // Without a site the mark stays clear, so the first edit after a site is there is still told.
    if (m_bDirty || !m_pPageSite) return;
    // Set before the call, so that an edit made inside OnStatusChange returns above instead of
    // telling the site again.
    m_bDirty = true;
    m_pPageSite->OnStatusChange(PROPPAGESTATUS_DIRTY);
}

HRESULT TestPage::Apply() {
    m_bDirty = false;
    return S_OK;
}

namespace {

// CB_ADDSTRING and LB_ADDSTRING both take the text in lParam, so the message alone decides between
// combo box and list box.
void AddItems(HWND list, UINT message, std::initializer_list<const char*> texts) {
    for (const char* text : texts) SendMessageA(list, message, 0, reinterpret_cast<LPARAM>(text));
}

void SetTip(HWND control, const char* text) {
    const HWND tip = CreateWindowExA(WS_EX_TOPMOST, "tooltips_class32", nullptr, 0x80000003, CW_USEDEFAULT, 0,
                                     0, 0, control, 0, nullptr, nullptr);
    // A tip shows its text on a single line until it has a maximum width.
    SendMessageA(tip, TTM_SETMAXTIPWIDTH, 0, 300);
    TOOLINFOA tool{
        .cbSize = sizeof tool, .uFlags = TTF_SUBCLASS, .hwnd = control, .lpszText = const_cast<LPSTR>(text)};
    SendMessageA(tip, TTM_ADDTOOLA, 0, reinterpret_cast<LPARAM>(&tool));
}

}  // namespace

// --- Fields ---------------------------------------------------------------------------------------------

LRESULT FieldsPage::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    const HWND unit = GetDlgItem(m_hWnd, IDC_UNIT);
    AddItems(unit, CB_ADDSTRING, {"mbar", "bar", "kPa", "psi", "mmH2O"});
    // The index counts from 0. Selecting by message raises no CBN_SELCHANGE, so the page does not
    // begin dirty.
    SendMessageA(unit, CB_SETCURSEL, 1, 0);
    SetTip(GetDlgItem(m_hWnd, IDC_TAG), "The name of the measuring point, at most 8 characters");

    // The icon is 16 wide and begins 21 before DialogX(120), so it ends 5 before it.
    const HWND icon = CreateWindowExA(0, "Static", "", 0x40000103, DialogX(120) - 21, DialogY(20) + 2, 16, 16,
                                      m_hWnd, IDC_TAG_ICON, nullptr, nullptr);
    // LoadIconA returns a shared icon, which must not be destroyed.
    const HICON picture = LoadIconA(Module(), MAKEINTRESOURCEA(206));
    SendMessageA(icon, STM_SETIMAGE, IMAGE_ICON, reinterpret_cast<LPARAM>(picture));
    ShowWindow(icon, SW_SHOW);
    return TRUE;
}

LRESULT FieldsPage::OnChange(WORD, WORD, HWND, BOOL&) {
    SetDirty();
    return 0;
}

LRESULT FieldsPage::OnAsk(WORD, WORD, HWND, BOOL&) {
    constexpr UINT kYesNoQuestion = 0x24;
    // Null when there is no object or the first one lacks the interface; then answer stays 0,
    // which is not IDYES, and the field says "kept".
    const CComQIPtr<IqoFdtActiveXContainer> dtm(m_objects.empty() ? nullptr : m_objects.front().p);
    LONG answer = 0;
    if (dtm)
        dtm->UserMessage(CComBSTR(u"Reset all counters?"), CComBSTR(u"Question"), CComVariant(kYesNoQuestion),
                         &answer);
    SetWindowTextA(GetDlgItem(m_hWnd, IDC_TAG), answer == IDYES ? "reset" : "kept");
    return 0;
}

// --- Lists ----------------------------------------------------------------------------------------------

LRESULT ListsPage::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    SetWindowTextA(
        GetDlgItem(m_hWnd, IDC_REPORT),
        "The device has worked for 4711 hours.\r\n\r\nNo failure is stored. The last change of the "
        "configuration was made at the commissioning of the plant.\r\nSensor: piezoresistive\r\n"
        "Filling: silicone oil\r\nCalibrated: 2024-05-17");
    AddItems(GetDlgItem(m_hWnd, IDC_CHOICES), LB_ADDSTRING, {"Overload", "Underload", "Sensor failure"});
    // LB_SETSEL takes the state first and the index second, and works on list boxes with multiple
    // selection.
    SendMessageA(GetDlgItem(m_hWnd, IDC_CHOICES), LB_SETSEL, TRUE, 1);
    AddItems(GetDlgItem(m_hWnd, IDC_FREE_CHOICE), CB_ADDSTRING, {"Water", "Oil"});
    const HGDIOBJ picture = LoadImageA(Module(), MAKEINTRESOURCEA(300), IMAGE_BITMAP, 0, 0, 0);
    SendMessageA(GetDlgItem(m_hWnd, IDC_PICTURE), STM_SETIMAGE, IMAGE_BITMAP,
                 reinterpret_cast<LPARAM>(picture));
    // The last position is nMax - nPage + 1, here 100 - 11 + 1 = 90.
    const SCROLLINFO range{.cbSize = sizeof range, .fMask = SIF_ALL, .nMin = 0, .nMax = 100, .nPage = 11};
    SetScrollInfo(GetDlgItem(m_hWnd, IDC_SCROLL), SB_CTL, &range, TRUE);
    return TRUE;
}

LRESULT ListsPage::OnScroll(UINT, WPARAM request, LPARAM lParam, BOOL&) {
    // WM_HSCROLL carries the handle of a scroll bar control in lParam.
    const HWND bar = reinterpret_cast<HWND>(lParam);
    SCROLLINFO info{.cbSize = sizeof info, .fMask = SIF_ALL};
    GetScrollInfo(bar, SB_CTL, &info);
    // Range and page stay as they are; only the position goes back.
    info.fMask = SIF_POS;
    if (LOWORD(request) == SB_LINEUP) --info.nPos;
    if (LOWORD(request) == SB_LINEDOWN) ++info.nPos;
    if (LOWORD(request) == SB_PAGEUP) info.nPos -= 10;
    if (LOWORD(request) == SB_PAGEDOWN) info.nPos += 10;
    if (LOWORD(request) == SB_THUMBTRACK) info.nPos = HIWORD(request);
    // SetScrollInfo keeps the position within the range and returns what it set, so nothing is
    // checked above: a page down from 85 asks for 95 and gets 90, a page up from 4 gets 0.
    const int position = SetScrollInfo(bar, SB_CTL, &info, TRUE);
    SetWindowTextA(GetDlgItem(m_hWnd, IDC_SCROLLED), std::to_string(position).c_str());
    return 0;
}
