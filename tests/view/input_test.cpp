/*
 * Drives Win32 controls through the Qt widget that shows them and checks what arrives on the other
 * side. Input goes in as Qt mouse, wheel and key events at widget pixels, and the outcome is read
 * back with window messages, from the clipboard or from the widget itself. Click and Wheel end
 * with Turn, which pumps until the input has been handled; tests that use QTest directly have to
 * call Turn before they read a control. The last test needs no input and checks that a waiting
 * message loop is woken by another thread and by a timer.
 */
#include <QClipboard>
#include <thread>

#include "platform/threads/threads.h"
#include "tests/view/view_fixture.h"

namespace {

// Works for combo and list boxes alike, since the caller names the message. The temporary text
// lives until SendMessageA returns, and a sent message is handled by then.
void AddItems(HWND control, UINT message, int count) {
    for (int i = 0; i < count; ++i)
        SendMessageA(control, message, 0, reinterpret_cast<LPARAM>(("Item " + std::to_string(i)).c_str()));
}

using ViewInputTest = ViewTest;

TEST_F(ViewInputTest, PicksAnItemOfAnOpenList) {
    const HWND box = Add("ComboBox", 5, CBS_DROPDOWNLIST, "", {10, 10, 110, 130});
    AddItems(box, CB_ADDSTRING, 4);
    Turn();
    Click({50, 20});
    ASSERT_TRUE(SendMessageA(box, CB_GETDROPPEDSTATE, 0, 0));
    // The list starts at 31 with a border of 1 and rows of 13, so row 2 begins at 32 + 26 = 58,
    // and 6 more lands inside it at 64.
    Click({50, 31 + 1 + 2 * 13 + 6});
    EXPECT_EQ(SendMessageA(box, CB_GETCURSEL, 0, 0), 2);
    EXPECT_THAT(Notices(), testing::ElementsAre(Notice{5, CBN_SETFOCUS}, Notice{5, CBN_DROPDOWN},
                                                Notice{5, CBN_SELENDOK}, Notice{5, CBN_CLOSEUP},
                                                Notice{5, CBN_SELCHANGE}));
    // The same with the button held down.
    QTest::mousePress(Widget(), Qt::LeftButton, {}, {50, 20});
    Turn();
    // The button is still down from the press that opened the list, so the release at 51, inside
    // row 1, makes the choice.
    QTest::mouseMove(Widget(), {50, 31 + 1 + 13 + 6});
    QTest::mouseRelease(Widget(), Qt::LeftButton, {}, {50, 31 + 1 + 13 + 6});
    Turn();
    EXPECT_EQ(SendMessageA(box, CB_GETCURSEL, 0, 0), 1);
    EXPECT_FALSE(SendMessageA(box, CB_GETDROPPEDSTATE, 0, 0));
    // A click beside the list closes it.
    Click({50, 20});
    // This point lies outside both the box and its list, so the list closes and the earlier choice
    // of 1 stays.
    Click({300, 250});
    EXPECT_FALSE(SendMessageA(box, CB_GETDROPPEDSTATE, 0, 0));
    EXPECT_EQ(SendMessageA(box, CB_GETCURSEL, 0, 0), 1);
}

TEST_F(ViewInputTest, TheWheelScrollsThePageAndLeavesTheValue) {
    struct Page : WindowOwner {
        BEGIN_MSG_MAP(Page)
        MESSAGE_HANDLER(WM_VSCROLL, OnScroll)
        END_MSG_MAP()
        LRESULT OnScroll(UINT, WPARAM wParam, LPARAM, BOOL&) {
            // The low word holds the kind of scrolling and the high word the position, which is
            // only valid for thumb messages.
            if (LOWORD(wParam) == SB_THUMBTRACK) position = HIWORD(wParam);
            return 0;
        }
        int position = 0;
    } page;
    // Subclassing puts the message map in front of the page's window procedure, so OnScroll sees
    // what the page is told about its scroll bar.
    page.SubclassWindow(
        CreateWindowExA(0, "#32770", "", WS_CHILD | WS_VISIBLE, 0, 0, 400, 300, m_hWnd, 1, nullptr, nullptr));
    const HWND box = CreateWindowExA(0, "ComboBox", "", WS_CHILD | WS_VISIBLE | CBS_DROPDOWNLIST, 10, 10, 100,
                                     100, page.m_hWnd, 2, nullptr, nullptr);
    CreateWindowExA(0, "ScrollBar", "", WS_CHILD | WS_VISIBLE | SBS_VERT, 380, 0, 16, 300, page.m_hWnd, 3,
                    nullptr, nullptr);
    AddItems(box, CB_ADDSTRING, 4);
    SendMessageA(box, CB_SETCURSEL, 1, 0);
    // With the focus, a combo box would normally take the wheel as a change of its selection. This
    // makes the check for an unchanged 1 meaningful.
    SetFocus(box);
    Turn();
    Wheel({50, 20}, -1);
    EXPECT_GT(page.position, 0);
    EXPECT_EQ(SendMessageA(box, CB_GETCURSEL, 0, 0), 1);
}

TEST_F(ViewInputTest, PicksTheRowThatIsSeen) {
    // A height of 65 holds five rows of 13, so most of the 40 items are reached by scrolling.
    const HWND list = Add("ListBox", 5, LBS_NOTIFY, "", {0, 0, 100, 65});
    AddItems(list, LB_ADDSTRING, 40);
    Turn();
    Click({20, 6});
    EXPECT_EQ(SendMessageA(list, LB_GETCURSEL, 0, 0), 0);
    // Two notches move three rows each, so the row at the top, where the next click lands, is 6.
    Wheel({20, 20}, -2);
    Click({20, 6});
    EXPECT_EQ(SendMessageA(list, LB_GETCURSEL, 0, 0), 6);
    Click({92, 60});  // the bar's arrow
    Click({20, 6});
    EXPECT_EQ(SendMessageA(list, LB_GETCURSEL, 0, 0), 7);
}

TEST_F(ViewInputTest, KeysAreTheWindowsOwn) {
    const HWND first = Add("Edit", 1);
    const HWND second = Add("Edit", 2, 0, "12", {10, 40, 110, 60});
    Turn();
    Click({50, 20});
    EXPECT_EQ(GetFocus(), first);
    QTest::keyClicks(Widget(), "a\"B");
    // The caret moves from the end to before the B, and Delete then removes the B, leaving the
    // first two characters.
    QTest::keyClick(Widget(), Qt::Key_Left);
    QTest::keyClick(Widget(), Qt::Key_Delete);
    Turn();
    EXPECT_EQ(TextOf(first), "a\"");
    // What is copied here can be pasted elsewhere, and the other way round.
    QTest::keyClick(Widget(), 'A', Qt::ControlModifier);
    QTest::keyClick(Widget(), 'C', Qt::ControlModifier);
    Turn();
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "a\"");
    QGuiApplication::clipboard()->setText("bar");
    Click({50, 50});
    // Home puts the caret before 12, so the pasted text comes first and nothing is replaced.
    QTest::keyClick(Widget(), Qt::Key_Home);
    QTest::keyClick(Widget(), 'V', Qt::ControlModifier);
    Turn();
    EXPECT_EQ(TextOf(second), "bar12");
}

TEST_F(ViewInputTest, SharesTextWithTheDesktop) {
    QClipboard& desktop = *QGuiApplication::clipboard();
    const HWND edit = Add("Edit", 1, 0, "16 bar");
    const auto press = [](std::initializer_list<int> keys) {
        for (const int key : keys) QTest::keyClick(Widget(), static_cast<Qt::Key>(key), Qt::ControlModifier);
        Turn();
    };
    SetFocus(edit);
    press({'A', 'C'});
    desktop.setText("another");
    // The selection has not changed since the first copy, but the desktop holds other text by now,
    // so the copy has to reach it again.
    press({'C'});  // the same text again
    EXPECT_EQ(desktop.text(), "16 bar");

    QImage picture(2, 2, QImage::Format_RGB32);
    picture.fill(Qt::red);
    desktop.setImage(picture);
    // All of the text is still selected. A paste without any text on the clipboard must neither
    // delete it nor disturb the picture.
    press({'V'});
    EXPECT_EQ(TextOf(edit), "16 bar");
    EXPECT_EQ(desktop.image().size(), picture.size());
}

TEST_F(ViewInputTest, DeadKeysWaitForTheirLetter) {
    const HWND edit = Add("Edit", 1);
    SetFocus(edit);
    Turn();
    // The event is built by hand so that each key code comes with exactly the text given here.
    const auto type = [](int key, const QString& text) {
        QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier, text);
        QApplication::sendEvent(Widget(), &event);
    };
    // Three cases follow: an accent that joins its letter, one that a space turns into the bare
    // sign, and one that has no joined form with k, so both characters appear.
    type(Qt::Key_Dead_Acute, "\u00B4");
    type(Qt::Key_E, "e");
    type(Qt::Key_Dead_Circumflex, "^");
    type(Qt::Key_Space, " ");
    type(Qt::Key_Dead_Grave, "`");
    type(Qt::Key_K, "k");
    Turn();
    EXPECT_EQ(TextOf(edit), "é^`k");
}

TEST_F(ViewInputTest, ADoubleClickSelectsAWord) {
    const HWND edit = Add("Edit", 1, 0, "FEED WATER");
    Turn();
    QTest::mouseDClick(Widget(), Qt::LeftButton, {}, {20, 20});
    Turn();
    // EM_GETSEL returns the start in the low word and the end in the high word; 0 to 4 is FEED
    // without the space after it.
    EXPECT_EQ(SendMessageA(edit, EM_GETSEL, 0, 0), MAKELPARAM(0, 4));
    QTest::mouseMove(Widget(), {30, 20});
    EXPECT_EQ(Widget()->cursor().shape(), Qt::IBeamCursor);
    QTest::mouseMove(Widget(), {300, 200});
    EXPECT_EQ(Widget()->cursor().shape(), Qt::ArrowCursor);
}

TEST_F(ViewInputTest, AWindowMayCloseInsideItsOwnClick) {
    Add("Button", 1, BS_PUSHBUTTON, "Close");
    Turn();
    // The window is destroyed while its click is still being delivered, and the nested Turn
    // handles messages before that delivery has returned.
    onNotice = [this](Notice notice) {
        if (notice.code != BN_CLICKED) return;
        DestroyWindow(m_hWnd);
        Turn();  // a handler may wait
    };
    Click({50, 20});
    EXPECT_EQ(m_hWnd, nullptr);
    EXPECT_EQ(Widget(), nullptr);
}

TEST_F(ViewInputTest, TheUserAsksForCloseAndSize) {
    struct Closing : MessageFilter {
        bool PreTranslateMessage(MSG& message) override {
            // Counts the request and returns false, so the message still goes on to its window.
            count += message.message == WM_CLOSE;
            return false;
        }
        int count = 0;
    } closing;
    AddMessageFilter(closing, true);
    Widget()->close();
    Turn();
    EXPECT_EQ(closing.count, 1);
    // Closing the widget only asks the window, which has not destroyed itself, so the widget must
    // remain visible.
    EXPECT_TRUE(Widget()->isVisible());
    EnableWindow(m_hWnd, FALSE);  // as below a message box
    Widget()->close();
    Turn();
    EXPECT_EQ(closing.count, 1);
    // The filter is a local object and must be taken out before it goes out of scope.
    RemoveMessageFilter(closing);

    EnableWindow(m_hWnd, TRUE);
    Widget()->resize(500, 350);
    RECT client{};
    // The new size may take several rounds to reach the window, so this waits for it, but gives up
    // after 1000 rounds.
    for (int i = 0; i < 1000 && client.right != 500; ++i) {
        Turn();
        GetClientRect(m_hWnd, &client);
    }
    EXPECT_EQ(client.right, 500);
    EXPECT_EQ(client.bottom, 350);
    MoveWindow(m_hWnd, 0, 0, 450, 320, TRUE);
    Turn();
    EXPECT_EQ(Widget()->size(), QSize(450, 320));
}

TEST_F(ViewInputTest, OtherThreadsAndTimersEndAWait) {
    const DWORD id = GetCurrentThreadId();
    std::thread other([id] {
        for (int i = 0; i < 100; ++i) PostThreadMessageA(id, WM_USER, 0, 0);
    });
    SetTimer(nullptr, 0, 20, nullptr);
    int posted = 0;
    for (MSG message; GetMessageA(&message, nullptr, 0, 0);) {
        posted += message.message == WM_USER;
        // The timer repeats, so a tick that comes before all 100 messages are counted is passed
        // over and a later one ends the loop.
        if (message.message != WM_TIMER || posted < 100) continue;
        KillTimer(nullptr, message.wParam);
        break;
    }
    EXPECT_EQ(posted, 100);
    other.join();
}

}  // namespace
