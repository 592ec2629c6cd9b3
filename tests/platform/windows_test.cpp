// Windows: life, place, focus, input.

#include "platform/window/log.h"
#include "tests/platform/window_fixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

class Windows : public WindowTest {};

TEST_F(Windows, AreMovedWithOneSizeMessageForEachNewSize) {
    const HWND child = Add("Static", 5);
    std::vector<LoggedMessage> log;
    // Logging starts after Add, so messages from the creation of the child stay out of the log.
    LogWindowMessages(&log);
    // The child was 100 by 20, so this changes its size. The second call changes only the position
    // and the third nothing, which leaves one WM_SIZE.
    MoveWindow(child, 0, 0, 50, 60, TRUE);
    MoveWindow(child, 7, 7, 50, 60, TRUE);
    MoveWindow(child, 7, 7, 50, 60, TRUE);
    // The log is a local variable, so logging must stop before it goes out of scope.
    LogWindowMessages(nullptr);
    std::vector<LPARAM> sizes;
    for (const LoggedMessage& one : log)
        if (one.message == WM_SIZE) sizes.push_back(one.lParam);
    EXPECT_THAT(sizes, ElementsAre(MAKELPARAM(50, 60)));
}

TEST_F(Windows, PlaceChildrenInsideTheirEdges) {
    // The client edge takes 2 pixels on each side, so 100 by 80 leaves a client area of 96 by 76.
    const HWND outer = CreateWindowExA(WS_EX_CLIENTEDGE, "Static", "", WS_CHILD | WS_VISIBLE, 10, 20, 100, 80,
                                       m_hWnd, 0, nullptr, nullptr);
    // Children are placed from the client area: 10 + 2 + 5 gives 17 on the left and 20 + 2 + 5
    // gives 27 at the top. The height of -3 counts as 0, so the bottom is 27 too.
    const HWND inner = CreateWindowExA(0, "Static", "", WS_CHILD, 5, 5, 10, -3, outer, 0, nullptr, nullptr);
    RECT rect;
    GetClientRect(outer, &rect);
    EXPECT_EQ(rect.right, 96);
    EXPECT_EQ(rect.bottom, 76);
    GetWindowRect(inner, &rect);
    EXPECT_EQ(rect.left, 17);
    EXPECT_EQ(rect.top, 27);
    EXPECT_EQ(rect.bottom, 27);
}

TEST_F(Windows, TellTheFocusOnceWhenAHandlerSendsItOn) {
    const HWND a = Add("Edit", 1), b = Add("Edit", 2), c = Add("Edit", 3);
    SetFocus(a);
    // Drops the notices from giving a the focus, so the next check sees the change alone.
    Notices();
    // The focus has already moved when either notice arrives, even the one that tells the old
    // control of its loss.
    onNotice = [&](Notice notice) { EXPECT_EQ(GetFocus(), b) << notice.id; };
    SetFocus(b);
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, EN_KILLFOCUS}, Notice{2, EN_SETFOCUS}));

    onNotice = nullptr;
    SetFocus(a);
    Notices();
    // The handler moves the focus on while SetFocus(b) is still under way. By the time it returns
    // b no longer has the focus, so b must not be told that it got it, and the outer call must not
    // take it back from c.
    onNotice = [&](Notice notice) {
        if (notice == Notice{1, EN_KILLFOCUS}) SetFocus(c);
    };
    SetFocus(b);
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, EN_KILLFOCUS}, Notice{3, EN_SETFOCUS}));
    EXPECT_EQ(GetFocus(), c);
}

TEST_F(Windows, LoseTheFocusWhenDisabledOrHidden) {
    const HWND edit = Add("Edit", 1), other = Add("Edit", 2);
    SetFocus(edit);
    Notices();
    EnableWindow(edit, FALSE);
    EXPECT_EQ(GetFocus(), nullptr);
    EXPECT_THAT(Notices(), ElementsAre(Notice{1, EN_KILLFOCUS}));
    // A disabled window can't take the focus, so the call returns null and changes nothing.
    EXPECT_EQ(SetFocus(edit), nullptr);
    EXPECT_EQ(GetFocus(), nullptr);

    SetFocus(other);
    Notices();
    ShowWindow(other, SW_HIDE);
    // Hiding passes the focus to the parent, whereas disabling above left it nowhere.
    EXPECT_EQ(GetFocus(), m_hWnd);
    EXPECT_THAT(Notices(), ElementsAre(Notice{2, EN_KILLFOCUS}));
}

TEST_F(Windows, TakeNoInputInsideADisabledOne) {
    // An accelerator would press the buttons of a dialog that is closed to its user.
    struct Accelerator : MessageFilter {
        bool PreTranslateMessage(MSG& message) override {
            // Counts key messages and lets them go on, so the filter itself can't be why the edit
            // stays empty.
            keys += IsKeyMessage(message.message);
            return false;
        }
        int keys = 0;
    } accelerator;
    const HWND edit = Add("Edit", 1), button = Add("Button", 2, 0, "", {10, 40, 110, 60});
    SetFocus(edit);
    // The dialog is disabled and not the controls, which shows that a disabled parent blocks its
    // children as well.
    EnableWindow(m_hWnd, FALSE);
    TypeText(u"a");
    ClickWindow(button);
    Notices();
    AddMessageFilter(accelerator, true);
    Pump();
    // The filter lives on this test's stack, so it has to be removed before the test ends.
    RemoveMessageFilter(accelerator);
    EXPECT_EQ(accelerator.keys, 0);
    EXPECT_EQ(TextOf(edit), "");
    EXPECT_THAT(Notices(), IsEmpty());

    EnableWindow(m_hWnd, TRUE);
    TypeText(u"b");
    Pump();
    // Just "b" shows that the earlier key was dropped and not held back until the dialog was
    // enabled. The edit gets it without a new SetFocus.
    EXPECT_EQ(TextOf(edit), "b");
}

// A device that leaves the line disables a button while the user holds it down.
TEST_F(Windows, LetGoOfTheMouseWhenDisabled) {
    const HWND held = Add("Button", 1), other = Add("Button", 2, 0, "", {10, 40, 110, 60});
    // The first round disables the pressed button itself, the second the dialog around it.
    for (const HWND disabled : {held, m_hWnd}) {
        InputMouse(held, WM_LBUTTONDOWN, {5, 5});
        Pump();
        EnableWindow(disabled, FALSE);
        InputMouse(held, WM_LBUTTONUP, {5, 5});
        Pump();
        EnableWindow(disabled, TRUE);
        // If the disabled button still held the mouse, this click would go to it. The one notice
        // from button 2 shows that the mouse was let go and that the broken press didn't count as
        // a click.
        ClickWindow(other);
        Pump();
        EXPECT_THAT(Notices(), ElementsAre(Notice{2, BN_CLICKED}));
    }
}

TEST_F(Windows, LetTheMouseThroughLabelsAndFrames) {
    // The label, the frame and the button share one rectangle, so a click on the button also lies
    // on the other two.
    const RECT place{10, 10, 100, 40};
    Add("Static", 1, 0, "label", place);
    Add("Button", 2, BS_GROUPBOX, "frame", place);
    const HWND button = Add("Button", 3, 0, "press", place);
    const HWND disabled = Add("Button", 4, WS_DISABLED, "no", {10, 50, 100, 80});
    ClickWindow(button);
    Pump();
    EXPECT_THAT(Notices(), ElementsAre(Notice{3, BN_CLICKED}));
    // The click must vanish altogether, without a notice from the disabled button or from anything
    // else.
    ClickWindow(disabled);
    Pump();
    EXPECT_THAT(Notices(), IsEmpty());
}

TEST_F(Windows, MayBeClosedInsideTheirOwnHandlers) {
    const HWND button = Add("Button", 1);
    const HWND tree = Add("SysTreeView32", 2);
    TVINSERTSTRUCTA item{.item = {.mask = TVIF_TEXT, .pszText = const_cast<LPSTR>("x")}};
    const LRESULT handle = SendMessageA(tree, TVM_INSERTITEMA, 0, reinterpret_cast<LPARAM>(&item));
    // Kept apart because m_hWnd is null once the dialog is destroyed.
    const HWND dialog = m_hWnd;

    onNotice = [&](Notice notice) {
        // The tree is destroyed while it waits for the answer to its own notice, so it must not
        // touch its data when the handler returns.
        if (notice.code == TVN_SELCHANGING) DestroyWindow(tree);
    };
    InputControl(tree, INPUT_PICK, static_cast<WPARAM>(handle));
    Pump();
    EXPECT_FALSE(IsWindow(tree));

    // The first notice destroys the dialog while more input is still queued for its children. The
    // pump has to cope with messages whose window is gone.
    onNotice = [&](Notice) { DestroyWindow(dialog); };
    ClickWindow(button);
    TypeText(u"x");
    Pump();
    EXPECT_FALSE(IsWindow(dialog));
    EXPECT_EQ(m_hWnd, nullptr);
    EXPECT_EQ(SendMessageA(button, BM_CLICK, 0, 0), 0);
}

TEST_F(Windows, ServeInputInAWaitAndLeaveTheThreadsOwnMessages) {
    const HWND edit = Add("Edit", 1);
    SetFocus(edit);
    const HANDLE event = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    onNotice = [&](Notice notice) {
        if (notice.code == EN_CHANGE) SetEvent(event);
    };
    // This message belongs to no window and is queued before the typed text. The wait has to pass
    // over it to reach the input and leave it for the loop outside.
    PostThreadMessageA(GetCurrentThreadId(), WM_USER + 5, 0, 0);
    TypeText(u"7");
    // The event is set by EN_CHANGE, so the wait succeeds only if it handles the typed key itself.
    // After two seconds it gives up and the test fails instead of hanging.
    EXPECT_TRUE(WaitWithMessagePump(event, 2000));
    EXPECT_EQ(TextOf(edit), "7");
    MSG message;
    EXPECT_TRUE(PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.message, WM_USER + 5);
    CloseHandle(event);
}

// A page's focus, remembered at the last press, is where the keyboard goes on.
TEST_F(Windows, HearOfAPressBeforeTheFocusMoves) {
    struct Press : WindowOwner {
        BEGIN_MSG_MAP(Press)
        MESSAGE_HANDLER(WM_SETCURSOR, OnSetCursor)
        END_MSG_MAP()
        LRESULT OnSetCursor(UINT, WPARAM, LPARAM, BOOL&) {
            // Records who has the focus when the page hears of the press. The button takes the
            // focus during the same press, so a later message would show the button and not the
            // edit.
            focus = GetFocus();
            return 0;
        }
        HWND focus = nullptr;
    } page;
    const RECT place{0, 0, 200, 200};
    page.Create("#32770", m_hWnd, &place, "", WS_CHILD | WS_VISIBLE);
    const HWND edit =
        CreateWindowExA(0, "Edit", "", WS_CHILD | WS_VISIBLE, 0, 0, 50, 20, page.m_hWnd, 1, nullptr, nullptr);
    const HWND button = CreateWindowExA(0, "Button", "", WS_CHILD | WS_VISIBLE, 0, 50, 50, 20, page.m_hWnd, 2,
                                        nullptr, nullptr);
    SetFocus(edit);
    InputMouse(button, WM_LBUTTONDOWN, {5, 5});
    Pump();
    EXPECT_EQ(page.focus, edit);
    EXPECT_EQ(GetFocus(), button);
}
