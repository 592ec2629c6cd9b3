/*
 * Holds the test control's dialogs and pictures as constant tables and hands them to the module.
 * Each item list becomes part of one template in kDialogs, and the control and its pages find
 * their template by its IDD number. SetTestResources must therefore run before the first of these
 * windows is created; the constructor of CTestControl sees to that.
 */
#include "tests/frame/testcontrol/Dialogs.h"

#include "platform/platform.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"
#include "platform/window/drawing.h"

namespace {

constexpr DWORD kVisible = WS_VISIBLE;
constexpr DWORD kStop = WS_VISIBLE | WS_TABSTOP;
constexpr DWORD kPage = 0x40000040;

// OnSize places these buttons anew, so the positions here hold only until then. Apply starts
// disabled, and OnStatusChange enables it when a page reports a change.
constexpr DialogItem kFrame[] = {
    {"Button", IDOK, "OK", kStop | BS_DEFPUSHBUTTON | BS_NOTIFY, 140, 230, 50, 14},
    {"Button", IDCANCEL, "Cancel", kStop | BS_NOTIFY, 200, 230, 50, 14},
    {"Button", IDC_APPLY, "Apply", kStop | BS_NOTIFY | WS_DISABLED, 260, 230, 50, 14},
};

// The order of the items is also the tab order, and the mnemonic of a label moves to the next item
// that can take the focus, so each label must stand right before its field. WS_GROUP on the first
// radio button and on the button after the second encloses the pair, so that choosing one clears
// only the other.
constexpr DialogItem kFields[] = {
    {"Button", -1, "Identification", kVisible | BS_GROUPBOX, 7, 7, 250, 96},
    {"Static", -1, "&Tag", kVisible | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE, 14, 20, 90, 12},
    {"Edit", IDC_TAG, "PT-101", kStop | ES_AUTOHSCROLL, 120, 20, 100, 12, WS_EX_CLIENTEDGE},
    {"Static", -1, "Serial number (read only)", kVisible | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE, 14, 40, 100,
     12},
    {"Edit", IDC_SERIAL, "4711", kStop | ES_READONLY, 120, 40, 100, 12, WS_EX_CLIENTEDGE},
    {"Static", -1, "Locked", kVisible | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE | WS_DISABLED, 14, 60, 90, 12},
    {"Edit", IDC_LOCKED, "0.000", kStop | WS_DISABLED, 120, 60, 100, 12, WS_EX_CLIENTEDGE},
    {"Static", -1, "Pressure &unit", kVisible | SS_LEFTNOWORDWRAP | SS_CENTERIMAGE, 14, 80, 90, 12},
    {"ComboBox", IDC_UNIT, "", kStop | CBS_DROPDOWNLIST | WS_VSCROLL, 120, 80, 100, 120},
    {"Button", IDC_CHECK, "&Write protection", kStop | BS_AUTOCHECKBOX, 7, 112, 120, 12},
    {"Button", IDC_RADIO_1, "&Linear", kStop | WS_GROUP | BS_AUTORADIOBUTTON, 7, 128, 60, 12},
    {"Button", IDC_RADIO_2, "&Square root", kVisible | BS_AUTORADIOBUTTON, 70, 128, 80, 12},
    {"Button", IDC_ASK, "&Reset...", kStop | WS_GROUP | BS_NOTIFY, 207, 126, 50, 14},
};

// The two static items and the scroll bar have no WS_TABSTOP, and neither has the report, so the
// Tab key goes only to the list box and the combo box.
constexpr DialogItem kLists[] = {
    {"RichEdit20A", IDC_REPORT, "", kVisible | ES_MULTILINE | ES_READONLY | WS_VSCROLL, 7, 7, 150, 60,
     WS_EX_CLIENTEDGE},
    {"ListBox", IDC_CHOICES, "", kStop | LBS_NOTIFY | LBS_MULTIPLESEL, 170, 7, 90, 60, WS_EX_CLIENTEDGE},
    {"ComboBox", IDC_FREE_CHOICE, "", kStop | CBS_DROPDOWN, 170, 75, 90, 80},
    {"Static", IDC_PICTURE, "", kVisible | SS_BITMAP, 7, 75, 20, 20},
    {"ScrollBar", IDC_SCROLL, "", kVisible | SBS_HORZ, 7, 110, 150, 10},
    {"Static", IDC_SCROLLED, "0", kVisible, 170, 110, 60, 10},
};

// The class is a CLSID instead of a window class, so the dialog hosts an ActiveX control here, and
// its library must be registered for the item to appear.
constexpr DialogItem kDisplay[] = {
    {"{9B125238-2F7E-468C-8737-EB4423374ED6}", IDC_BAR, "", kVisible, 10, 10, 240, 50},
};

// AddPage gives every page a place of 264 by 150 dialog units; IDD_LISTS is 300 high, twice that.
constexpr DialogTemplate kDialogs[] = {
    {IDD_FRAME, 400, 260, WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | DS_SETFONT, kFrame},
    {IDD_FIELDS, 264, 150, kPage, kFields, "", WS_EX_CONTROLPARENT},
    {IDD_LISTS, 264, 300, kPage, kLists, "", WS_EX_CONTROLPARENT},
    {IDD_DISPLAY, 264, 150, kPage, kDisplay, "", WS_EX_CONTROLPARENT},
};

// Pictures are drawn as text, one row per line, so the rows of one picture must stay equally long.
constexpr ResourceData kPictures[] = {
    {RT_ICON, 206,
     "................\n"
     "......RRRR......\n"
     "......RRRR......\n"
     "......RRRR......\n"
     "......RRRR......\n"
     "......RRRR......\n"
     "......RRRR......\n"
     ".......RR.......\n"
     ".......RR.......\n"
     ".......RR.......\n"
     "................\n"
     ".......RR.......\n"
     "......RRRR......\n"
     "......RRRR......\n"
     ".......RR.......\n"
     "................\n"},
    {RT_BITMAP, 300,
     "KKKKKKKKKKKKKKKKKKKKKKKKKKKKKKKK\n"
     "KllllllllllllllllllllllllllllllK\n"
     "KlBBBBBBBBBBllllllllllllllllGGlK\n"
     "KlBBBBBBBBBBllllllllllllllllGGlK\n"
     "KllllllllllllllllllllllllllllllK\n"
     "KlRRRRRRRRRRRRRRRRRRRRllllllYYlK\n"
     "KlRRRRRRRRRRRRRRRRRRRRllllllYYlK\n"
     "KllllllllllllllllllllllllllllllK\n"
     "KKKKKKKKKKKKKKKKKKKKKKKKKKKKKKKK\n"},
};

}  // namespace

// Runs once for every control constructed, with the same tables each time. They have static
// storage and so outlive any control.
void SetTestResources() {
    AddModuleDialogs(ThisModule().Instance(), kDialogs);
    AddModuleResources(ThisModule().Instance(), {}, kPictures);
}
