// Dialogs: templates, tab order, marked letters, Enter and Escape.

#include "platform/window/control.h"
#include "platform/window/hosting.h"
#include "tests/platform/window_fixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Builds dialogs from templates and works them by keyboard: Tab, marked letters, Enter and Escape.
// The window of the fixture plays the dialog in most tests; Type queues a key and PumpDialog
// offers the queued messages to IsDialogMessageA before they are handled as usual. One test checks
// page templates against layout rules without opening them. The last one registers HastyControl,
// which destroys its host while it is being shown, and checks that the host gets over it.
constexpr CLSID CLSID_HastyControl = {
    0x5d1c6a0e, 0x93b7, 0x4c52, {0xa8, 0x1f, 0x2e, 0x60, 0x7b, 0xd4, 0x19, 0xc3}};

// Closes the window that it is shown in.
class HastyControl : public CComObjectRootEx<CComSingleThreadModel>, public CControl {
public:
    // IUnknown is named by way of IOleObject, which picks one branch among the bases; the rest
    // comes from the map of CControl.
    BEGIN_COM_MAP(HastyControl)
    COM_INTERFACE_ENTRY2(IUnknown, IOleObject)
    COM_INTERFACE_ENTRY_CHAIN(CControl)
    END_COM_MAP()

protected:
    HWND CreateControlWindow(HWND parent, const RECT&) override {
        // Leaves the host with two surprises at once: its own window is gone, and there is no
        // control window either.
        DestroyWindow(parent);
        return nullptr;
    }
};

class Dialogs : public WindowTest {
protected:
    // Like a loop that offers everything to the dialog first.
    void Type(int key, unsigned modifiers = 0) {
        PressKey(key, modifiers);
        PumpDialog();
    }
    // A message that IsDialogMessageA has taken must not be handled again, or one key would act
    // twice.
    void PumpDialog() {
        MSG message;
        while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE))
            if (!IsDialogMessageA(m_hWnd, &message)) HandleMessage(message);
    }
};

TEST_F(Dialogs, ConvertTheirUnits) {
    static constexpr DialogItem items[] = {{"Button", 1, "OK", WS_VISIBLE, 140, 230, 40, 14},
                                           {"Edit", 4005, "", WS_VISIBLE, 130, 10, 100, 12}};
    static constexpr DialogTemplate dialogs[] = {{203, 518, 410, WS_CHILD, items}};
    // Its address alone is used, as the handle under which the dialogs are added and looked up.
    static int module;
    AddModuleDialogs(&module, dialogs);
    const HWND dialog = CreateDialogParamA(&module, 203, m_hWnd, nullptr, 0);
    // An id of 0 stands for the dialog itself.
    const auto place = [&](int id) {
        RECT rect{};
        GetWindowRect(id ? GetDlgItem(dialog, id) : dialog, &rect);
        return std::vector<LONG>{rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top};
    };
    // Widths grow by 3/2 and heights by 13/8, then are rounded: 518 gives 777, and 410 gives
    // 666.25 and so 666. For the button below, a top of 230 gives 373.75 and so 374.
    EXPECT_THAT(place(0), ElementsAre(0, 0, 777, 666));
    EXPECT_THAT(place(1), ElementsAre(210, 374, 60, 23));
    EXPECT_THAT(place(4005), ElementsAre(195, 16, 150, 20));
    // No template has this id, so no window is made.
    EXPECT_EQ(CreateDialogParamA(&module, 204, m_hWnd, nullptr, 0), nullptr);
}

TEST_F(Dialogs, KnowTheFaultsOfPages) {
    constexpr DWORD stop = WS_VISIBLE | WS_TABSTOP;
    constexpr DWORD list = stop | CBS_DROPDOWNLIST;
    // A page without faults: labels stand before their fields, the edit fields and the list are
    // tab stops, the list is unsorted, and the button has BS_NOTIFY. Nothing about dialog 226 may
    // be reported.
    const DialogItem good[] = {{"Static", 10, "&X", WS_VISIBLE, 20, 10, 35, 12},
                               {"Edit", 11, "", stop, 75, 10, 50, 12},
                               {"Static", -1, "mA", WS_VISIBLE, 130, 10, 20, 12},
                               {"Static", -1, "&Y", WS_VISIBLE, 180, 10, 35, 12},
                               {"ComboBox", 12, "", list, 235, 10, 50, 120},
                               {"Edit", 13, "", stop, 75, 30, 50, 12},
                               {"{9B125238-2F7E-468C-8737-EB4423374ED6}", 14, "", WS_VISIBLE, 20, 50, 90, 50},
                               {"Button", 15, "Go", stop | BS_NOTIFY, 20, 110, 50, 14}};
    // Six faults in six items. Item 11 comes before its label, then comes again and without a tab
    // stop; the list is sorted, the rich edit field is a tab stop, and the button lacks BS_NOTIFY.
    const DialogItem bad[] = {
        {"Edit", 11, "", stop, 75, 10, 50, 12},        {"Static", 10, "&X", WS_VISIBLE, 20, 10, 35, 12},
        {"Edit", 11, "", WS_VISIBLE, 75, 30, 50, 12},  {"ComboBox", 12, "", list | CBS_SORT, 75, 50, 50, 120},
        {"RichEdit20A", 13, "", stop, 75, 70, 50, 12}, {"Button", 15, "Go", stop, 20, 110, 50, 14}};
    const DialogTemplate pages[] = {{226, 322, 137, 0x40000040, good}, {236, 322, 137, 0x40000040, bad}};
    EXPECT_THAT(
        FindPageFaults(pages),
        ElementsAre("dialog 236: item 11 stands before its label", "dialog 236: item 11 is there twice",
                    "dialog 236: item 11 is no tab stop", "dialog 236: item 12 is no unsorted drop-down list",
                    "dialog 236: item 13 is a tab stop", "dialog 236: item 15 does not tell its focus"));
}

TEST_F(Dialogs, GoThroughControlParentsInTabOrder) {
    const HWND first = Add("Edit", 1);
    // Has WS_TABSTOP, yet the search goes into it because of WS_EX_CONTROLPARENT and stops at the
    // field inside.
    const HWND group = CreateWindowExA(WS_EX_CONTROLPARENT, "Static", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP,
                                       0, 0, 100, 100, m_hWnd, 2, nullptr, nullptr);
    const HWND inside = CreateWindowExA(0, "Edit", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 0, 10, 10,
                                        group, 3, nullptr, nullptr);
    // Lacks that style, so the field within it is never a stop, although it is visible and has
    // WS_TABSTOP.
    const HWND closed =
        CreateWindowExA(0, "Static", "", WS_CHILD | WS_VISIBLE, 0, 0, 100, 100, m_hWnd, 4, nullptr, nullptr);
    const HWND hidden = CreateWindowExA(0, "Edit", "", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 0, 10, 10,
                                        closed, 5, nullptr, nullptr);
    const HWND last = Add("Button", 6);
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, nullptr, FALSE), first);
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, first, FALSE), inside);
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, inside, FALSE), last);
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, last, FALSE), first);
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, first, TRUE), last);
    // The search goes on behind the window that holds the field.
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, hidden, FALSE), last);  // from outside of the order

    SetFocus(first);
    Type(VK_TAB);
    EXPECT_EQ(GetFocus(), inside);
    Type(VK_TAB, kShift);
    EXPECT_EQ(GetFocus(), first);
}

TEST_F(Dialogs, HaveNoNextStopWhenAllAreDisabled) {
    const HWND edit = Add("Edit", 1, WS_DISABLED);
    // The starting window is no answer either when it is disabled. The search has to end after one
    // round instead of looking for ever.
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, edit, FALSE), nullptr);
    EXPECT_EQ(GetNextDlgTabItem(m_hWnd, nullptr, TRUE), nullptr);
    SetFocus(m_hWnd);
    Type(VK_TAB);
    EXPECT_EQ(GetFocus(), m_hWnd);
}

TEST_F(Dialogs, TypeEachCharacterOnce) {
    const HWND edit = Add("Edit", 1);
    SetFocus(edit);
    TypeText(u"aB");
    PumpDialog();
    EXPECT_EQ(TextOf(edit), "aB");
}

TEST_F(Dialogs, FollowMarkedLetters) {
    const HWND tree = Add("SysTreeView32", 9);
    // A doubled ampersand is a plain character and marks nothing, so Alt+D leaves the focus on the
    // tree.
    Add("Static", -1, 0, "R&&D");
    // A label cannot take the focus, so its letter leads to the next control, the edit field.
    Add("Static", -1, 0, "&Tag");
    const HWND edit = Add("Edit", 4005);
    Add("Button", 6, 0, "&Reset");
    SetFocus(tree);
    Type('D', kAlt);
    EXPECT_EQ(GetFocus(), tree);
    Type('T', kAlt);
    EXPECT_EQ(GetFocus(), edit);
    Notices();
    // The letter of a button does more than move the focus: it clicks.
    Type('R', kAlt);
    EXPECT_THAT(Notices(), testing::Contains(Notice{6, BN_CLICKED}));
}

TEST_F(Dialogs, PressTheRightButtonByEnterAndEscape) {
    const HWND edit = Add("Edit", 9);
    const HWND ok = Add("Button", IDOK, BS_DEFPUSHBUTTON);
    const HWND other = Add("Button", 7);
    Add("Button", IDCANCEL);
    // Empties the list of notices, so each check sees the clicks since the one before. Other
    // codes, such as those about focus, are left out.
    const auto clicked = [&] {
        std::vector<int> ids;
        for (const Notice& notice : Notices())
            if (notice.code == BN_CLICKED) ids.push_back(notice.id);
        return ids;
    };
    SetFocus(edit);
    Type(VK_RETURN);
    EXPECT_THAT(clicked(), ElementsAre(IDOK));
    Type(VK_TAB);
    Type(VK_TAB);
    EXPECT_EQ(GetFocus(), other);
    // The focus is on another push button, which takes over as default, so the OK button has
    // become a plain one. Enter now presses the button with the focus.
    EXPECT_EQ(GetWindowLongA(ok, GWL_STYLE) & static_cast<LONG>(BS_TYPEMASK), 0);
    Type(VK_RETURN);
    EXPECT_THAT(clicked(), ElementsAre(7));
    // Escape goes to IDCANCEL wherever the focus is, and does nothing once that button is
    // disabled.
    Type(VK_ESCAPE);
    EXPECT_THAT(clicked(), ElementsAre(IDCANCEL));
    EnableWindow(GetDlgItem(m_hWnd, IDCANCEL), FALSE);
    Type(VK_ESCAPE);
    EXPECT_THAT(clicked(), IsEmpty());
}

TEST_F(Dialogs, TellMissingItemsFromPlainOnes) {
    Add("Static", 5);
    IUnknown* control = nullptr;
    // No item 6 exists, while item 5 exists but holds no control. The two cases give different
    // errors.
    EXPECT_EQ(GetDlgControl(m_hWnd, 6, IID_IUnknown, reinterpret_cast<void**>(&control)),
              MakeResult(0x8007058D));
    EXPECT_EQ(GetDlgControl(m_hWnd, 5, IID_IUnknown, reinterpret_cast<void**>(&control)), E_FAIL);
}

TEST_F(Dialogs, SurviveAControlThatClosesItsHost) {
    CoInitialize(nullptr);
    // Compared with the count before and not with 0, as other objects may hold locks.
    const LONG before = moduleLocks;
    CComClassFactory factory(&CreateComObject<HastyControl>, moduleLocks);
    DWORD cookie = 0;
    ASSERT_EQ(CoRegisterClassObject(CLSID_HastyControl, &factory, CLSCTX_INPROC_SERVER, 0, &cookie), S_OK);
    // The window text names the class to create. The control destroys this window during its
    // creation, so no handle comes back.
    EXPECT_EQ(Add("AtlAxWin", 7, 0, GuidToText(CLSID_HastyControl, true).c_str()), nullptr);
    EXPECT_EQ(GetDlgItem(m_hWnd, 7), nullptr);
    // The control must be released although it was never shown.
    EXPECT_EQ(moduleLocks, before);
    // The factory lives on the stack, so COM has to let go of it before the test returns.
    CoRevokeClassObject(cookie);
    CoUninitialize();
}
