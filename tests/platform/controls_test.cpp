// What the control classes notify, and when.

#include "platform/window/controls/tree.h"
#include "platform/window/splitter.h"
#include "tests/platform/window_fixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Drives edit fields, buttons, combo boxes, a tree, a splitter and a scroll bar, and compares what
// the parent window was told with what the controls then hold. Send acts at once, while keys,
// typed text and mouse input wait in the queue until the test pumps messages. Notices hands over
// what was told since its last call, so a bare call to it drops what came before the step of
// interest. Where the state at the moment of a notice matters, onNotice looks at the control from
// within it.
class Controls : public WindowTest {
protected:
    static LRESULT Send(HWND window, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
        return SendMessageA(window, message, wParam, lParam);
    }
    static LPARAM Text(const char* text) { return reinterpret_cast<LPARAM>(text); }
};

TEST_F(Controls, EditTellsEveryChangeAndEqualTextsSetByProgram) {
    const HWND edit = Add("Edit", 1);
    SetWindowTextA(edit, "12");
    // The text is the same as before and is still told, so two calls make four notices.
    SetWindowTextA(edit, "12");
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, EN_UPDATE}, Notice{1, EN_CHANGE}, Notice{1, EN_UPDATE},
                                       Notice{1, EN_CHANGE}));
    SetFocus(edit);
    // Drops what came before, so that the next check sees the typing alone.
    Notices();
    // Puts the caret behind "12", so that the 7 makes "127". Moving it is no change: one pair of
    // notices follows, from the typed character.
    PressKey(VK_END);
    TypeText(u"7");
    Pump();
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, EN_UPDATE}, Notice{1, EN_CHANGE}));
    EXPECT_EQ(TextOf(edit), "127");
}

TEST_F(Controls, EditIsEditedByKeys) {
    const HWND edit = Add("Edit", 1, 0, "abcdef");
    SetFocus(edit);
    // The steps: "ab" is selected and cut, leaving "cdef"; pasted at the end it gives "cdefab";
    // Backspace makes "cdefa"; Left and Delete take the "a" away.
    PressKey(VK_HOME);
    PressKey(VK_RIGHT, kShift);
    PressKey(VK_RIGHT, kShift);
    PressKey('X', kControl);
    PressKey(VK_END);
    PressKey('V', kControl);
    PressKey(VK_BACK);
    PressKey(VK_LEFT);
    PressKey(VK_DELETE);
    Pump();
    EXPECT_EQ(TextOf(edit), "cdef");
    PressKey('A', kControl);
    TypeText(u"ä5");
    Pump();
    EXPECT_EQ(TextOf(edit), "ä5");

    // Read-only stops typed characters and Backspace alike.
    Send(edit, EM_SETREADONLY, TRUE);
    TypeText(u"x");
    PressKey(VK_BACK);
    Pump();
    EXPECT_EQ(TextOf(edit), "ä5");
}

TEST_F(Controls, EditKnowsWordsAndTakesBack) {
    const HWND edit = Add("Edit", 1, 0, "FEED WATER  PUMP");
    SetFocus(edit);
    // The first jump goes to the W. The second selects up to the P, both blanks included, so
    // cutting leaves one blank between FEED and PUMP.
    PressKey(VK_RIGHT, kControl);
    PressKey(VK_RIGHT, kControl | kShift);
    PressKey('X', kControl);
    Pump();
    EXPECT_EQ(TextOf(edit), "FEED PUMP");
    PressKey('Z', kControl);
    Pump();
    EXPECT_EQ(TextOf(edit), "FEED WATER  PUMP");
    // The caret comes to stand before PUMP. Backspace takes back the blank typed after the 7,
    // which leaves "7PUMP".
    PressKey(VK_LEFT, kControl);
    TypeText(u"7 ");
    PressKey(VK_BACK);
    Pump();
    EXPECT_EQ(TextOf(edit), "FEED WATER  7PUMP");
    PressKey('Z', kControl);  // all of it
    Pump();
    EXPECT_EQ(TextOf(edit), "FEED WATER  PUMP");

    // A text set by the program cannot be undone: Ctrl+Z must not bring back what the user had
    // before.
    SetWindowTextA(edit, "the device's");
    PressKey('Z', kControl);
    SetClipboardText(u"");  // a picture was copied
    // Everything is selected, so a paste that took the empty clipboard for a text would wipe the
    // field.
    PressKey('A', kControl);
    PressKey('V', kControl);
    Pump();
    EXPECT_EQ(TextOf(edit), "the device's");
}

TEST_F(Controls, DoubleClickIsOneCommand) {
    // The second press arrives as WM_LBUTTONDBLCLK. The push button ignores it and is clicked
    // once; the check box takes it as another click.
    const HWND button = Add("Button", 1, BS_PUSHBUTTON);
    const HWND check = Add("Button", 2, BS_AUTOCHECKBOX, "", {10, 50, 110, 70});
    for (const HWND each : {button, check})
        for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_LBUTTONUP})
            InputMouse(each, message, {5, 5});
    Pump();
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, BN_CLICKED}, Notice{2, BN_CLICKED}, Notice{2, BN_CLICKED}));
}

TEST_F(Controls, ComboBoxFindsKeepsAndLosesItsSelection) {
    // The 195 includes the opened list; the closed box has a fixed height of its own.
    const HWND combo = Add("ComboBox", 1, CBS_DROPDOWNLIST, "", {0, 0, 100, 195});
    RECT rect;
    GetClientRect(combo, &rect);
    EXPECT_EQ(rect.bottom, kClosedComboHeight);
    for (const char* text : {"Pressure", "Pressure 2", "Volume"}) Send(combo, CB_ADDSTRING, 0, Text(text));
    // The search starts behind the given index and ignores case, so from 0 it finds "Pressure 2"
    // at 1 before "Pressure".
    EXPECT_EQ(Send(combo, CB_FINDSTRING, 0, Text("press")), 1);
    // From 0 it passes 1 and 2 and comes round to 0 itself. The exact search below wants the whole
    // text, so "press" finds nothing.
    EXPECT_EQ(Send(combo, CB_FINDSTRINGEXACT, 0, Text("PRESSURE")), 0);
    EXPECT_EQ(Send(combo, CB_FINDSTRINGEXACT, static_cast<WPARAM>(-1), Text("press")), CB_ERR);
    Send(combo, CB_SETCURSEL, 2);
    // Removing an item above the selected one moves the selection from 2 to 1, and it is still
    // "Volume".
    Send(combo, CB_DELETESTRING, 0);
    EXPECT_EQ(Send(combo, CB_GETCURSEL), 1);
    EXPECT_EQ(TextOf(combo), "Volume");
    // An index beyond the end reports an error and also clears the selection.
    EXPECT_EQ(Send(combo, CB_SETCURSEL, 9), CB_ERR);
    EXPECT_EQ(TextOf(combo), "");
    // What the program itself changes in a combo box is not told to the parent.
    EXPECT_THAT(Notices(), IsEmpty());
}

TEST_F(Controls, ComboBoxTellsAPickWithItsTextAlreadyChanged) {
    const HWND combo = Add("ComboBox", 1, CBS_DROPDOWNLIST, "", {0, 0, 100, 195});
    for (const char* text : {"10", "20"}) Send(combo, CB_ADDSTRING, 0, Text(text));
    Send(combo, CB_SETCURSEL, 0);
    SetFocus(combo);
    Notices();
    std::string seen;
    // Reads the text from inside the notice, as a handler would; the old "10" here would mean that
    // the notice came too early.
    onNotice = [&](Notice notice) {
        if (notice.code == CBN_SELCHANGE) seen = TextOf(combo);
    };
    InputControl(combo, INPUT_OPEN, 1);
    InputControl(combo, INPUT_PICK, 1);
    Pump();
    EXPECT_EQ(seen, "20");
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, CBN_DROPDOWN}, Notice{1, CBN_SELENDOK},
                                       Notice{1, CBN_CLOSEUP}, Notice{1, CBN_SELCHANGE}));
    // The list still closes, but without CBN_SELCHANGE, as the selection stays the same.
    InputControl(combo, INPUT_PICK, 1);  // the same item
    Pump();
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, CBN_SELENDOK}, Notice{1, CBN_CLOSEUP}));
}

TEST_F(Controls, WhoTypesTheNameOfAnItemGetsIt) {
    const HWND combo = Add("ComboBox", 1, CBS_DROPDOWNLIST, "", {0, 0, 100, 195});
    // Many names begin alike, and "m" stands behind "mm" and "mbar". A search that took the first
    // fitting beginning could never reach "m".
    const std::vector<std::string> names{"mm", "mbar", "m", "bar", "MPa", "mmHg (0 °C)", "kPa", "Füllhöhe"};
    for (const std::string& name : names) Send(combo, CB_ADDSTRING, 0, Text(name.c_str()));
    const auto type = [&](const std::string& text, bool open = false) {
        // Taking the focus away and giving it back ends what was typed before, so calls do not run
        // into one another.
        SetFocus(nullptr);
        SetFocus(combo);
        if (open) PressKey(VK_DOWN, kAlt);
        TypeText(ToUtf16(text));
        if (open) PressKey(VK_RETURN);
        Pump();
        return TextOf(combo);
    };
    // Goes from each of the 8 items to each of the 8, closed and open, since the selection at the
    // start must not change the result.
    for (const bool open : {false, true})
        for (WPARAM before = 0; before < names.size(); ++before)
            for (const std::string& name : names) {
                Send(combo, CB_SETCURSEL, before);
                EXPECT_EQ(type(name, open), name) << "from " << names[before];
            }

    // These start from "kPa". A full name beats a longer one, so "M" gives "m". In "mx\bbar"
    // Backspace removes the x. For "mmm" no name fits, and "mbar" is the next after "mm" that
    // begins with m.
    constexpr struct {
        const char *typed, *item;
    } kCases[] = {
        {"M", "m"},
        {"mp", "MPa"},
        {"mmh", "mmHg (0 °C)"},
        {"FÜLLH", "Füllhöhe"},
        {"mx\bbar", "mbar"},
        // One letter again and again goes through those that begin with it.
        {"mmm", "mbar"},
        // There is none: it stays as it was.
        {"xbar", "kPa"},
        {"kgf", "kPa"},
    };
    for (const auto& [typed, item] : kCases) {
        Send(combo, CB_SETCURSEL, 6);
        EXPECT_EQ(type(typed), item) << typed;
    }

    // What was typed before a pause or another key does not count.
    type("m");
    // The clock is sped up for this pause alone and set back to 1 at once, so that the typing
    // below is timed as usual.
    PlatformClock::SetSpeed(100);
    Sleep(1500);
    PlatformClock::SetSpeed(1);
    // If the earlier "m" still counted, this would select "mbar".
    TypeText(u"bar");
    Pump();
    EXPECT_EQ(TextOf(combo), "bar");
    type("m");
    PressKey(VK_DOWN);
    TypeText(u"bar");
    Pump();
    EXPECT_EQ(TextOf(combo), "bar");
}

TEST_F(Controls, EnterPicksInAnOpenComboBoxAndPressesNoButton) {
    const HWND combo = Add("ComboBox", 1, CBS_DROPDOWNLIST, "", {0, 0, 100, 195});
    Add("Button", IDOK, BS_DEFPUSHBUTTON);
    for (const char* text : {"a", "b"}) Send(combo, CB_ADDSTRING, 0, Text(text));
    SetFocus(combo);
    MSG message;
    // The keys queue up as Alt+Down, Down and Enter: open the list, go to the first item, pick it.
    // Nothing is handled before the loop below.
    for (const int key : {VK_DOWN, VK_RETURN}) {
        if (key == VK_DOWN) PressKey(key, kAlt);
        PressKey(key);
    }
    while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) IsDialogMessageA(m_hWnd, &message);
    EXPECT_EQ(TextOf(combo), "a");
    // IsDialogMessageA would otherwise turn Enter into a click on the default button.
    EXPECT_THAT(Notices(), testing::Not(testing::Contains(Notice{IDOK, BN_CLICKED})));
}

TEST_F(Controls, ButtonsCheckThemselvesBeforeTheyTell) {
    const HWND check = Add("Button", 1, BS_AUTOCHECKBOX);
    // WS_GROUP starts a group, so the first two radio buttons belong together and the third stands
    // alone.
    const HWND first = Add("Button", 2, BS_AUTORADIOBUTTON | WS_GROUP);
    const HWND second = Add("Button", 3, BS_AUTORADIOBUTTON);
    const HWND other = Add("Button", 4, BS_AUTORADIOBUTTON | WS_GROUP);
    Send(first, BM_SETCHECK, 1);
    Send(other, BM_SETCHECK, 1);
    EXPECT_THAT(Notices(), IsEmpty());
    LRESULT seen = 0;
    // Notes the state of the check box while the notice is under way; it must already be checked
    // then.
    onNotice = [&](Notice) { seen = Send(check, BM_GETCHECK); };
    Send(check, BM_CLICK);
    EXPECT_EQ(seen, 1);
    Send(second, BM_CLICK);
    // The click on the second button cleared the first, but not the one in the next group.
    EXPECT_EQ(Send(first, BM_GETCHECK), 0);
    EXPECT_EQ(Send(other, BM_GETCHECK), 1);
    EnableWindow(check, FALSE);
    // A disabled button ignores the click; otherwise the check box would go back to 0.
    Send(check, BM_CLICK);
    EXPECT_EQ(Send(check, BM_GETCHECK), 1);
}

// Starts each test with one root, A, and its children B and C. Items are inserted as expanded, so
// the children are in sight from the start.
class TreeControl : public Controls {
protected:
    void SetUp() override {
        Controls::SetUp();
        tree = Add("SysTreeView32", 9);
        a = AddItem(nullptr, "A");
        b = AddItem(a, "B");
        c = AddItem(a, "C");
    }
    HTREEITEM AddItem(HTREEITEM parent, const char* text, HTREEITEM after = TVI_LAST) {
        TVINSERTSTRUCTA item{.hParent = parent,
                             .hInsertAfter = after,
                             .item = {.mask = TVIF_TEXT | TVIF_STATE,
                                      .state = TVIS_EXPANDED,
                                      .stateMask = TVIS_EXPANDED,
                                      .pszText = const_cast<LPSTR>(text)}};
        return reinterpret_cast<HTREEITEM>(Send(tree, TVM_INSERTITEMA, 0, reinterpret_cast<LPARAM>(&item)));
    }
    HTREEITEM Selected() { return reinterpret_cast<HTREEITEM>(Send(tree, TVM_GETNEXTITEM, TVGN_CARET)); }
    void Select(HTREEITEM item) { Send(tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(item)); }
    // Takes the notices out of the list, like Notices, and keeps their codes alone, as the tree is
    // the one control here.
    std::vector<int> Codes() {
        std::vector<int> codes;
        for (const Notice& notice : Notices()) codes.push_back(notice.code);
        return codes;
    }

    HWND tree;
    HTREEITEM a, b, c;
};

TEST_F(TreeControl, KeepsTheSelectionInSight) {
    Select(c);
    EXPECT_THAT(Codes(), ElementsAre(TVN_SELCHANGING, TVN_SELCHANGED));
    // Closing A would hide the selected C, so the selection moves to A, between the two notices
    // about the closing.
    Send(tree, TVM_EXPAND, TVE_COLLAPSE, reinterpret_cast<LPARAM>(a));
    EXPECT_THAT(Codes(), ElementsAre(TVN_ITEMEXPANDING, TVN_SELCHANGING, TVN_SELCHANGED, TVN_ITEMEXPANDED));
    EXPECT_EQ(Selected(), a);
    // The other way round: A is opened first, and then C is selected. Selecting it once more tells
    // nothing.
    Select(c);
    EXPECT_THAT(Codes(), ElementsAre(TVN_ITEMEXPANDING, TVN_ITEMEXPANDED, TVN_SELCHANGING, TVN_SELCHANGED));
    Select(c);
    EXPECT_THAT(Codes(), IsEmpty());
}

TEST_F(TreeControl, IsWalkedByKeys) {
    Select(a);
    SetFocus(tree);
    PressKey(VK_DOWN);
    PressKey(VK_DOWN);
    Pump();
    EXPECT_EQ(Selected(), c);
    PressKey(VK_LEFT);  // to the parent
    PressKey(VK_LEFT);  // closes it
    // End goes to the last row in sight. With A closed that is A; if Left had not closed it, it
    // would be C.
    PressKey(VK_END);
    Pump();
    EXPECT_EQ(Selected(), a);
}

TEST_F(TreeControl, TakesItemsBetweenOthers) {
    // B and C are there already. This one goes right behind B, the next before B, and the last
    // behind C.
    AddItem(a, "after B", b);
    AddItem(a, "first", TVI_FIRST);
    AddItem(a, "last", TVI_LAST);
    std::string order;
    for (const TreeItem* row : std::static_pointer_cast<Tree>(Window::Find(tree))->Rows())
        order += ToUtf8(row->text) + ",";
    EXPECT_EQ(order, "A,first,B,after B,C,last,");
}

TEST_F(TreeControl, ForgetsDeletedItems) {
    Select(c);
    Send(tree, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(TVI_ROOT));
    EXPECT_EQ(Selected(), nullptr);
    // The handle of B is still at hand, but its item went with the root. The tree must notice this
    // instead of following it.
    TVITEMA item{.mask = TVIF_PARAM, .hItem = b};
    EXPECT_FALSE(Send(tree, TVM_GETITEMA, 0, reinterpret_cast<LPARAM>(&item)));
}

TEST_F(Controls, SplitterMovesItsPanesAtTheEndOfADrag) {
    CSplitterWindow splitter(true);
    // Without full drag the panes keep their size while the mouse moves and change when the button
    // is let go.
    splitter.m_bFullDrag = false;
    splitter.Create(m_hWnd, {2, 77, 775, 611}, WS_CHILD | WS_VISIBLE);
    const HWND left = CreateWindowExA(0, "Static", "", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, splitter.m_hWnd, 0,
                                      nullptr, nullptr);
    const HWND right = CreateWindowExA(0, "Static", "", WS_CHILD | WS_VISIBLE, 0, 0, 0, 0, splitter.m_hWnd, 0,
                                       nullptr, nullptr);
    splitter.SetSplitterPanes(left, right);
    splitter.SetSplitterPos(230);
    splitter.SetSplitterBar(5);
    const auto width = [](HWND window) {
        RECT rect;
        GetClientRect(window, &rect);
        return rect.right;
    };
    // The bar covers 230 to 234, so 232 grabs it 2 behind its edge. Letting go at 302 therefore
    // sets the position to 300.
    InputMouse(splitter.m_hWnd, WM_LBUTTONDOWN, {232, 50});
    InputMouse(splitter.m_hWnd, WM_MOUSEMOVE, {302, 50});
    Pump();
    EXPECT_EQ(width(left), 230);
    InputMouse(splitter.m_hWnd, WM_LBUTTONUP, {302, 50});
    Pump();
    EXPECT_EQ(width(left), 300);
    // The window is 775 - 2 = 773 wide; without 300 for the left pane and 5 for the bar, 468
    // remain.
    EXPECT_EQ(width(right), 468);
    // The left pane keeps its width, and the right one takes the rest: 873 - 300 - 5 = 568.
    MoveWindow(splitter.m_hWnd, 2, 77, 873, 534, TRUE);
    EXPECT_EQ(width(left), 300);
    EXPECT_EQ(width(right), 568);
}

TEST_F(Controls, ScrollBarHoldsItsPositionAndAsksTheParent) {
    const HWND bar = Add("ScrollBar", 1, SBS_VERT);
    SCROLLINFO info{
        .cbSize = sizeof info, .fMask = SIF_ALL, .nMin = 0, .nMax = 223, .nPage = 181, .nPos = 500};
    // A page of 181 must fit below the end of the range, so the position goes up to 223 - 181 + 1
    // = 43, and the 500 is cut to that.
    EXPECT_EQ(SetScrollInfo(bar, SB_CTL, &info, TRUE), 43);
}
