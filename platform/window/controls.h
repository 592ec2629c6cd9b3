#pragma once

// Styles, messages and notices of the control classes. "Silent" controls notify only what a person does.

#include "platform/window/window.h"

// --- What only a view can tell --------------------------------------------------------------------------
// It knows where the parts of a control are drawn. Sent by InputControl (input.h), handled like other input.

inline constexpr UINT INPUT_SELECT = 0xBF00;  // edits: selection from `value` to `more`, where the caret is
inline constexpr UINT INPUT_OPEN = 0xBF01;    // combo box: open (value 1) or close (0) the list
inline constexpr UINT INPUT_PICK = 0xBF02;    // list, combo box: item `value`; tree: the HTREEITEM
inline constexpr UINT INPUT_TOGGLE = 0xBF03;  // tree: plus or minus of the HTREEITEM; list: item `value`
inline constexpr UINT INPUT_SCROLL =
    0xBF04;  // scroll bar: request `value` (SB_LINEUP...) and position `more`
inline constexpr UINT INPUT_RESIZE = 0xBF05;  // a top-level window: now `value` wide and `more` high
inline constexpr UINT INPUT_MARK = 0xBF06;    // open list of a combo box: the mouse is at item `value`
constexpr bool IsControlInput(UINT message) {
    return message >= INPUT_SELECT && message <= INPUT_MARK;
}

// --- Static ("Static") ----------------------------------------------------------------------------------

inline constexpr DWORD SS_ICON = 0x0003;
inline constexpr DWORD SS_LEFTNOWORDWRAP = 0x000C;
inline constexpr DWORD SS_BITMAP = 0x000E;
inline constexpr DWORD SS_TYPEMASK = 0x001F;
inline constexpr DWORD SS_NOTIFY = 0x0100;
inline constexpr DWORD SS_CENTERIMAGE = 0x0200;
inline constexpr UINT STM_SETIMAGE = 0x0172;  // wParam IMAGE_BITMAP or IMAGE_ICON, lParam the picture
inline constexpr UINT STM_GETIMAGE = 0x0173;
inline constexpr WORD STN_CLICKED = 0;

// --- Edit ("Edit") and rich edit ("RichEdit20A") --------------------------------------------------------

inline constexpr DWORD ES_MULTILINE = 0x0004;
inline constexpr DWORD ES_AUTOHSCROLL = 0x0080;
inline constexpr DWORD ES_READONLY = 0x0800;
inline constexpr UINT EM_GETSEL = 0x00B0;  // answers the start in the low and the end in the high word
inline constexpr UINT EM_SETSEL = 0x00B1;  // 0, -1: all
inline constexpr UINT EM_SETREADONLY = 0x00CF;
inline constexpr UINT EM_SETBKGNDCOLOR = 0x0443;  // rich edit: wParam 0 and a COLORREF
// EN_UPDATE, then EN_CHANGE come at every change and at each setting of the text by program, also of an equal
// one.
inline constexpr WORD EN_SETFOCUS = 0x0100;
inline constexpr WORD EN_KILLFOCUS = 0x0200;
inline constexpr WORD EN_CHANGE = 0x0300;
inline constexpr WORD EN_UPDATE = 0x0400;

// --- Button ("Button") ----------------------------------------------------------------------------------

inline constexpr DWORD BS_PUSHBUTTON = 0x0;
inline constexpr DWORD BS_DEFPUSHBUTTON = 0x1;
inline constexpr DWORD BS_CHECKBOX = 0x2;
inline constexpr DWORD BS_AUTOCHECKBOX = 0x3;
inline constexpr DWORD BS_GROUPBOX = 0x7;
inline constexpr DWORD BS_AUTORADIOBUTTON = 0x9;
inline constexpr DWORD BS_OWNERDRAW = 0xB;
inline constexpr DWORD BS_TYPEMASK = 0xF;
inline constexpr DWORD BS_PUSHLIKE = 0x1000;  // radio buttons that stand as tabs above what they choose
inline constexpr DWORD BS_NOTIFY = 0x4000;    // focus notices too
inline constexpr UINT BM_GETCHECK = 0x00F0;
inline constexpr UINT BM_SETCHECK = 0x00F1;
inline constexpr UINT BM_SETSTYLE = 0x00F4;  // the type bits
inline constexpr UINT BM_CLICK = 0x00F5;
inline constexpr WORD BN_CLICKED = 0;
inline constexpr WORD BN_SETFOCUS = 6;
inline constexpr WORD BN_KILLFOCUS = 7;

// --- Combo box ("ComboBox") -----------------------------------------------------------------------------

inline constexpr DWORD CBS_DROPDOWN = 0x0002;  // with an edit field
inline constexpr DWORD CBS_DROPDOWNLIST = 0x0003;
inline constexpr DWORD CBS_SORT = 0x0100;     // no list here is sorted
inline constexpr UINT CB_ADDSTRING = 0x0143;  // lParam narrow text
inline constexpr UINT CB_DELETESTRING = 0x0144;
inline constexpr UINT CB_GETCOUNT = 0x0146;
inline constexpr UINT CB_GETCURSEL = 0x0147;
inline constexpr UINT CB_GETLBTEXT = 0x0148;
inline constexpr UINT CB_GETLBTEXTLEN = 0x0149;
inline constexpr UINT CB_RESETCONTENT = 0x014B;
inline constexpr UINT CB_FINDSTRING = 0x014C;  // the start of an item's text, behind item wParam
inline constexpr UINT CB_SETCURSEL = 0x014E;
inline constexpr UINT CB_SHOWDROPDOWN = 0x014F;
inline constexpr UINT CB_GETITEMDATA = 0x0150;
inline constexpr UINT CB_SETITEMDATA = 0x0151;
inline constexpr UINT CB_GETDROPPEDSTATE = 0x0157;
inline constexpr UINT CB_FINDSTRINGEXACT = 0x0158;
inline constexpr LRESULT CB_ERR = -1;
inline constexpr WORD CBN_SELCHANGE = 1;
inline constexpr WORD CBN_SETFOCUS = 3;
inline constexpr WORD CBN_KILLFOCUS = 4;
inline constexpr WORD CBN_EDITCHANGE = 5;
inline constexpr WORD CBN_DROPDOWN = 7;
inline constexpr WORD CBN_CLOSEUP = 8;
inline constexpr WORD CBN_SELENDOK = 9;
inline constexpr WORD CBN_SELENDCANCEL = 10;

// --- List box ("ListBox") -------------------------------------------------------------------------------

inline constexpr DWORD LBS_NOTIFY = 0x0001;
inline constexpr DWORD LBS_MULTIPLESEL = 0x0008;
inline constexpr UINT LB_ADDSTRING = 0x0180;
inline constexpr UINT LB_DELETESTRING = 0x0182;
inline constexpr UINT LB_RESETCONTENT = 0x0184;
inline constexpr UINT LB_SETSEL = 0x0185;  // wParam on or off, lParam the item, -1 all
inline constexpr UINT LB_SETCURSEL = 0x0186;
inline constexpr UINT LB_GETSEL = 0x0187;
inline constexpr UINT LB_GETCURSEL = 0x0188;
inline constexpr UINT LB_GETTEXT = 0x0189;
inline constexpr UINT LB_GETTEXTLEN = 0x018A;
inline constexpr UINT LB_GETCOUNT = 0x018B;
inline constexpr UINT LB_FINDSTRING = 0x018F;
inline constexpr UINT LB_GETITEMDATA = 0x0199;
inline constexpr UINT LB_SETITEMDATA = 0x019A;
inline constexpr UINT LB_FINDSTRINGEXACT = 0x01A2;
inline constexpr LRESULT LB_ERR = -1;
inline constexpr WORD LBN_SELCHANGE = 1;
inline constexpr WORD LBN_SETFOCUS = 4;
inline constexpr WORD LBN_KILLFOCUS = 5;

// --- Scroll bar ("ScrollBar") ---------------------------------------------------------------------------

inline constexpr DWORD SBS_HORZ = 0x0000;
inline constexpr DWORD SBS_VERT = 0x0001;
inline constexpr int SB_CTL = 2;
inline constexpr UINT SIF_RANGE = 0x0001;
inline constexpr UINT SIF_PAGE = 0x0002;
inline constexpr UINT SIF_POS = 0x0004;
inline constexpr UINT SIF_ALL = 0x0017;
struct SCROLLINFO {
    UINT cbSize;
    UINT fMask;
    int nMin;
    int nMax;
    UINT nPage;
    int nPos;
    int nTrackPos;
};
// The position is held to nMax - nPage + 1. Answers the position.
PLATFORM_API int SetScrollInfo(HWND bar, int kind, const SCROLLINFO* info, BOOL redraw);
PLATFORM_API BOOL GetScrollInfo(HWND bar, int kind, SCROLLINFO* info);
// Requests of WM_HSCROLL and WM_VSCROLL to the parent: low word; the 16-bit position in the high word; lParam
// the bar.
inline constexpr WORD SB_LINEUP = 0;
inline constexpr WORD SB_LINEDOWN = 1;
inline constexpr WORD SB_PAGEUP = 2;
inline constexpr WORD SB_PAGEDOWN = 3;
inline constexpr WORD SB_THUMBPOSITION = 4;
inline constexpr WORD SB_THUMBTRACK = 5;
inline constexpr WORD SB_ENDSCROLL = 8;

// --- Tree ("SysTreeView32") -----------------------------------------------------------------------------

using HTREEITEM = struct TreeItem*;
inline const HTREEITEM TVI_ROOT = reinterpret_cast<HTREEITEM>(static_cast<std::uintptr_t>(0xFFFF0000));
inline const HTREEITEM TVI_FIRST = reinterpret_cast<HTREEITEM>(static_cast<std::uintptr_t>(0xFFFF0001));
inline const HTREEITEM TVI_LAST = reinterpret_cast<HTREEITEM>(static_cast<std::uintptr_t>(0xFFFF0002));

inline constexpr DWORD TVS_HASBUTTONS = 0x0001;
inline constexpr DWORD TVS_HASLINES = 0x0002;
inline constexpr DWORD TVS_LINESATROOT = 0x0004;
inline constexpr UINT TVIF_TEXT = 0x0001;
inline constexpr UINT TVIF_IMAGE = 0x0002;
inline constexpr UINT TVIF_PARAM = 0x0004;
inline constexpr UINT TVIF_STATE = 0x0008;
inline constexpr UINT TVIF_HANDLE = 0x0010;
inline constexpr UINT TVIF_SELECTEDIMAGE = 0x0020;
inline constexpr UINT TVIF_CHILDREN = 0x0040;  // reading: whether it has children
inline constexpr UINT TVIS_SELECTED = 0x0002;
inline constexpr UINT TVIS_BOLD = 0x0010;
inline constexpr UINT TVIS_EXPANDED = 0x0020;
struct TVITEMA {
    UINT mask;
    HTREEITEM hItem;
    UINT state;
    UINT stateMask;
    LPSTR pszText;
    int cchTextMax;
    int iImage;
    int iSelectedImage;
    int cChildren;
    LPARAM lParam;
};
struct TVINSERTSTRUCTA {
    HTREEITEM hParent;       // null or TVI_ROOT: at the top
    HTREEITEM hInsertAfter;  // an item of the same parent, TVI_FIRST or TVI_LAST
    TVITEMA item;
};
struct NMTREEVIEWA {
    NMHDR hdr;
    UINT action;
    TVITEMA itemOld;  // handle, state and lParam
    TVITEMA itemNew;
    POINT ptDrag;
};
inline constexpr UINT TVM_INSERTITEMA = 0x1100;
inline constexpr UINT TVM_DELETEITEM = 0x1101;  // TVI_ROOT: all
inline constexpr UINT TVM_EXPAND = 0x1102;
inline constexpr WPARAM TVE_COLLAPSE = 1;
inline constexpr WPARAM TVE_EXPAND = 2;
inline constexpr WPARAM TVE_TOGGLE = 3;
inline constexpr UINT TVM_GETCOUNT = 0x1105;
inline constexpr UINT TVM_GETIMAGELIST = 0x1108;
inline constexpr UINT TVM_SETIMAGELIST = 0x1109;
inline constexpr WPARAM TVSIL_NORMAL = 0;
inline constexpr UINT TVM_GETNEXTITEM = 0x110A;
inline constexpr WPARAM TVGN_ROOT = 0;
inline constexpr WPARAM TVGN_NEXT = 1;
inline constexpr WPARAM TVGN_PREVIOUS = 2;
inline constexpr WPARAM TVGN_PARENT = 3;
inline constexpr WPARAM TVGN_CHILD = 4;
inline constexpr WPARAM TVGN_FIRSTVISIBLE = 5;
inline constexpr WPARAM TVGN_NEXTVISIBLE = 6;
inline constexpr WPARAM TVGN_PREVIOUSVISIBLE = 7;
inline constexpr WPARAM TVGN_CARET = 9;
inline constexpr WPARAM TVGN_LASTVISIBLE = 10;
inline constexpr UINT TVM_SELECTITEM = 0x110B;
inline constexpr UINT TVM_GETITEMA = 0x110C;
inline constexpr UINT TVM_SETITEMA = 0x110D;
inline constexpr int TVN_SELCHANGING = -401;
inline constexpr int TVN_SELCHANGED = -402;
inline constexpr int TVN_ITEMEXPANDING = -405;
inline constexpr int TVN_ITEMEXPANDED = -406;

// --- Tooltip ("tooltips_class32") -----------------------------------------------------------------------

inline constexpr DWORD TTS_ALWAYSTIP = 0x01;
inline constexpr DWORD TTS_NOPREFIX = 0x02;
inline constexpr UINT TTF_SUBCLASS = 0x0010;
struct TOOLINFOA {
    UINT cbSize;
    UINT uFlags;
    HWND hwnd;
    UINT_PTR uId;
    RECT rect;
    HINSTANCE hinst;
    LPSTR lpszText;
};
inline constexpr UINT TTM_ADDTOOLA = 0x0404;
inline constexpr UINT TTM_DELTOOLA = 0x0405;
inline constexpr UINT TTM_UPDATETIPTEXTA = 0x040C;
inline constexpr UINT TTM_SETMAXTIPWIDTH = 0x0418;
// The tip that a person sees over the window; empty without one.
PLATFORM_API std::u16string TipOf(HWND window);
