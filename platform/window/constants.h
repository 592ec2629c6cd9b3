/*
 * Gives the window code its numbers for messages, keys and styles, with small helpers that sort
 * messages into groups and pack two 16-bit halves into one message parameter. The helpers work at
 * compile time and keep no state. The message groups are tested by range, so they depend on the
 * order of the numbers.
 */
#pragma once

// Numbers of window messages and styles. Handlers and pages compare them, so they are the real platform's.

#include "platform/threads/messages.h"

// --- Messages that a window gets --------------------------------------------------------------------------

inline constexpr UINT WM_CREATE = 0x0001;
inline constexpr UINT WM_DESTROY = 0x0002;
inline constexpr UINT WM_SIZE = 0x0005;
inline constexpr UINT WM_SETFOCUS = 0x0007;
inline constexpr UINT WM_KILLFOCUS = 0x0008;
inline constexpr UINT WM_CLOSE = 0x0010;
inline constexpr UINT WM_SHOWWINDOW = 0x0018;
inline constexpr UINT WM_CANCELMODE = 0x001F;  // the mouse was taken away from the window
inline constexpr UINT WM_SETCURSOR = 0x0020;
inline constexpr UINT WM_MOUSEACTIVATE = 0x0021;
inline constexpr UINT WM_NEXTDLGCTL = 0x0028;
inline constexpr UINT WM_DRAWITEM = 0x002B;
inline constexpr UINT WM_SETFONT = 0x0030;
inline constexpr UINT WM_WINDOWPOSCHANGING = 0x0046;
inline constexpr UINT WM_NOTIFY = 0x004E;
inline constexpr UINT WM_HELP = 0x0053;
inline constexpr UINT WM_STYLECHANGING = 0x007C;
inline constexpr UINT WM_GETDLGCODE = 0x0087;
inline constexpr UINT WM_KEYDOWN = 0x0100;
inline constexpr UINT WM_KEYUP = 0x0101;
inline constexpr UINT WM_CHAR = 0x0102;
inline constexpr UINT WM_SYSKEYDOWN = 0x0104;
inline constexpr UINT WM_SYSKEYUP = 0x0105;
inline constexpr UINT WM_SYSCHAR = 0x0106;
inline constexpr UINT WM_UNICHAR = 0x0109;
inline constexpr UINT WM_INITDIALOG = 0x0110;
inline constexpr UINT WM_COMMAND = 0x0111;
inline constexpr UINT WM_HSCROLL = 0x0114;
inline constexpr UINT WM_VSCROLL = 0x0115;
inline constexpr UINT WM_MOUSEMOVE = 0x0200;
inline constexpr UINT WM_LBUTTONDOWN = 0x0201;
inline constexpr UINT WM_LBUTTONUP = 0x0202;
inline constexpr UINT WM_LBUTTONDBLCLK = 0x0203;
inline constexpr UINT WM_RBUTTONDOWN = 0x0204;
inline constexpr UINT WM_RBUTTONUP = 0x0205;
inline constexpr UINT WM_MOUSEWHEEL = 0x020A;
inline constexpr UINT WM_XBUTTONDBLCLK = 0x020D;
// Comes from ATL, not from Windows itself: it hands a window a message that was fetched for
// another one.
inline constexpr UINT WM_FORWARDMSG = 0x037F;

// The ranges that are offered to accelerators.
constexpr bool IsKeyMessage(UINT message) {
    // Both ends count: 0x0100 to 0x0109, which takes in releases, characters and the WM_SYS forms.
    // WM_INITDIALOG, 0x0110, is already outside.
    return message >= WM_KEYDOWN && message <= WM_UNICHAR;
}
constexpr bool IsMouseMessage(UINT message) {
    // Runs from 0x0200 to 0x020D, so the wheel and plain moves are in it too; IsPress is the
    // narrower test.
    return message >= WM_MOUSEMOVE && message <= WM_XBUTTONDBLCLK;
}
constexpr bool IsPress(UINT message) {
    // The second press of a double click comes as WM_LBUTTONDBLCLK in place of another
    // WM_LBUTTONDOWN, so it has to be named here.
    return message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK || message == WM_RBUTTONDOWN;
}

inline constexpr LRESULT MA_ACTIVATE = 1;

// --- Keys -------------------------------------------------------------------------------------------------
// Digits and capital letters are their own characters.

inline constexpr int VK_CANCEL = 0x03;
inline constexpr int VK_BACK = 0x08;
inline constexpr int VK_TAB = 0x09;
inline constexpr int VK_RETURN = 0x0D;
inline constexpr int VK_SHIFT = 0x10;
inline constexpr int VK_CONTROL = 0x11;
inline constexpr int VK_MENU = 0x12;  // Alt
inline constexpr int VK_ESCAPE = 0x1B;
inline constexpr int VK_SPACE = 0x20;
inline constexpr int VK_PRIOR = 0x21;
inline constexpr int VK_NEXT = 0x22;
inline constexpr int VK_END = 0x23;
inline constexpr int VK_HOME = 0x24;
inline constexpr int VK_LEFT = 0x25;
inline constexpr int VK_UP = 0x26;
inline constexpr int VK_RIGHT = 0x27;
inline constexpr int VK_DOWN = 0x28;
inline constexpr int VK_DELETE = 0x2E;
inline constexpr int VK_F1 = 0x70;
inline constexpr int VK_F4 = 0x73;

// What a control wants to do itself with keys (WM_GETDLGCODE).
inline constexpr LRESULT DLGC_WANTARROWS = 0x0001;
// These answers are single bits and can be joined: arrows and Tab together are 0x0003. Test them
// with &, not with ==.
inline constexpr LRESULT DLGC_WANTTAB = 0x0002;
inline constexpr LRESULT DLGC_WANTMESSAGE = 0x0004;  // this very key, named in lParam
inline constexpr LRESULT DLGC_HASSETSEL = 0x0008;
inline constexpr LRESULT DLGC_DEFPUSHBUTTON = 0x0010;
inline constexpr LRESULT DLGC_UNDEFPUSHBUTTON = 0x0020;
inline constexpr LRESULT DLGC_RADIOBUTTON = 0x0040;
inline constexpr LRESULT DLGC_WANTCHARS = 0x0080;
inline constexpr LRESULT DLGC_STATIC = 0x0100;
inline constexpr LRESULT DLGC_BUTTON = 0x2000;

// --- Styles -----------------------------------------------------------------------------------------------

inline constexpr DWORD WS_POPUP = 0x80000000;
// Styles are single bits as well. CControl's window joins WS_CHILD, WS_VISIBLE, WS_CLIPSIBLINGS
// and WS_CLIPCHILDREN to 0x56000000.
inline constexpr DWORD WS_CHILD = 0x40000000;
inline constexpr DWORD WS_VISIBLE = 0x10000000;
inline constexpr DWORD WS_DISABLED = 0x08000000;
inline constexpr DWORD WS_CLIPSIBLINGS = 0x04000000;
inline constexpr DWORD WS_CLIPCHILDREN = 0x02000000;
inline constexpr DWORD WS_BORDER = 0x00800000;
inline constexpr DWORD WS_VSCROLL = 0x00200000;
inline constexpr DWORD WS_HSCROLL = 0x00100000;
inline constexpr DWORD WS_GROUP = 0x00020000;
inline constexpr DWORD WS_TABSTOP = 0x00010000;

// Extended styles are a set of their own and reuse the bits of the plain ones: WS_EX_CONTROLPARENT
// has the value of WS_TABSTOP. Test them against GWL_EXSTYLE, never against GWL_STYLE.
inline constexpr DWORD WS_EX_NOPARENTNOTIFY = 0x00000004;
inline constexpr DWORD WS_EX_TOPMOST = 0x00000008;
inline constexpr DWORD WS_EX_CLIENTEDGE = 0x00000200;
inline constexpr DWORD WS_EX_CONTROLPARENT = 0x00010000;  // the tab order goes on inside
inline constexpr DWORD WS_EX_STATICEDGE = 0x00020000;

// Lies in the low 16 bits, which the WS_ styles above leave free, so both fit into one style
// value.
inline constexpr DWORD DS_SETFONT = 0x0040;

inline constexpr int GWL_ID = -12;
inline constexpr int GWL_STYLE = -16;
inline constexpr int GWL_EXSTYLE = -20;

inline constexpr int SW_HIDE = 0;
inline constexpr int SW_SHOWNOACTIVATE = 4;
inline constexpr int SW_SHOW = 5;

// Bits to be joined: 0x0003 leaves both size and position as they are, whatever numbers are passed
// for them.
inline constexpr UINT SWP_NOSIZE = 0x0001;
inline constexpr UINT SWP_NOMOVE = 0x0002;
inline constexpr UINT SWP_NOZORDER = 0x0004;
inline constexpr UINT SWP_NOACTIVATE = 0x0010;
inline constexpr UINT SWP_SHOWWINDOW = 0x0040;
inline constexpr UINT SWP_HIDEWINDOW = 0x0080;

// 0x80000000 does not fit a signed int, hence the cast; it becomes the smallest int, -2147483648.
inline constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000);

constexpr WORD LOWORD(std::uintptr_t value) {
    return static_cast<WORD>(value);
}
constexpr WORD HIWORD(std::uintptr_t value) {
    // The cast drops what lies above bit 31 of a 64-bit value: 0x00050003 gives 5.
    return static_cast<WORD>(value >> 16);
}
constexpr WPARAM MAKEWPARAM(WORD low, WORD high) {
    // Widened before the shift: a WORD would become a signed int, and a high half from 0x8000 up
    // would run into its sign. Low 3 and high 5 give 0x00050003.
    return low | static_cast<WPARAM>(high) << 16;
}
constexpr LPARAM MAKELPARAM(int low, int high) {
    // Each half is cut to 16 bits first, or a negative low one would overwrite the high one. (-2,
    // 5) gives 0x0005FFFE.
    return static_cast<LPARAM>(MAKEWPARAM(static_cast<WORD>(low), static_cast<WORD>(high)));
}
// The signed halves of a mouse position.
constexpr int GET_X_LPARAM(LPARAM value) {
    // SHORT brings the sign back: the low half 0xFFFE is -2 here, where LOWORD alone gives 65534.
    // Positions left of or above the origin need this.
    return static_cast<SHORT>(LOWORD(static_cast<std::uintptr_t>(value)));
}
constexpr int GET_Y_LPARAM(LPARAM value) {
    return static_cast<SHORT>(HIWORD(static_cast<std::uintptr_t>(value)));
}
