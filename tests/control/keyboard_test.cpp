// Everything can be reached by keyboard, from the start.

#include "tests/control/control_fixture.h"

namespace {

class Keyboard : public ControlTest {
protected:
    // The messages are served before the focus is read, so the result is the id of the control
    // that has the focus after the key took effect.
    int Press(int key, unsigned modifiers = 0) {
        PressKey(key, modifiers);
        Serve();
        return GetDlgCtrlID(GetFocus());
    }
};

}  // namespace

TEST_F(Keyboard, GoesRoundThroughTreePageAndButtons) {
    Configure();
    ASSERT_TRUE(Open());
    EXPECT_EQ(GetDlgCtrlID(GetFocus()), IDOK);
    EXPECT_EQ(Press(VK_TAB), IDCANCEL);
    EXPECT_EQ(Press(VK_TAB), IDC_PAGE_TREE) << "there is nothing to apply";
    EXPECT_EQ(Press(VK_TAB), IDC_FIELD);
    EXPECT_EQ(Press(VK_TAB), IDOK);
    // Backwards the same stops come in reverse order, and Apply is passed over again while it is
    // disabled.
    EXPECT_EQ(Press(VK_TAB, kShift), IDC_FIELD);
    EXPECT_EQ(Press(VK_TAB, kShift), IDC_PAGE_TREE);
    EXPECT_EQ(Press(VK_TAB, kShift), IDCANCEL);

    EXPECT_EQ(Press(VK_TAB, kControl), IDC_PAGE_TREE);
    EXPECT_EQ(Press(VK_RIGHT), IDC_PAGE_TREE);
    Press(VK_DOWN);
    EXPECT_EQ(scripts[1].calls.back(), "show");
    // Three steps back from Tag pass the start of the tree and come out at its end, on Units.
    Press(VK_TAB, kControl | kShift);
    Press(VK_TAB, kControl | kShift);
    Press(VK_TAB, kControl | kShift);
    EXPECT_EQ(scripts[2].calls.back(), "show") << "round again";
    EXPECT_TRUE(Release());
}

TEST_F(Keyboard, EscapeCancelsAndEnterClosesNothing) {
    Configure();
    ASSERT_TRUE(Open());
    // Two Tabs lead from OK over Cancel to the tree, so Enter does not meet a focused button.
    Press(VK_TAB);
    Press(VK_TAB);
    Press(VK_RETURN);
    EXPECT_FALSE(frame->Has("CloseActiveXControlRequest"));
    Press(VK_ESCAPE);
    EXPECT_TRUE(frame->Has("CloseActiveXControlRequest"));
    EXPECT_TRUE(Release());
}

// A small window still shows the field that has the focus.
TEST_F(Keyboard, ScrollsToTheField) {
    Configure();
    ASSERT_TRUE(Open());
    MoveWindow(host, 0, 0, 500, 220, TRUE);
    // The page is found by window order: the sibling after the tree holds the container, and the
    // container's first child is the page.
    const HWND page = ::GetWindow(GetDlgItem(::GetWindow(Tree(), GW_HWNDNEXT), IDC_PAGE_CONTAINER), GW_CHILD);
    // The field now ends at 290 + 20 = 310, below a window only 220 high, so it can be seen only
    // if the page scrolls.
    MoveWindow(GetDlgItem(page, IDC_FIELD), 10, 290, 100, 20, TRUE);
    Press(VK_TAB);
    Press(VK_TAB);
    ASSERT_EQ(Press(VK_TAB), IDC_FIELD);
    RECT field{}, area{};
    GetWindowRect(GetFocus(), &field);
    // Both rectangles are in screen coordinates, so the edges of field and container compare
    // directly.
    GetWindowRect(GetParent(page), &area);
    EXPECT_GE(field.top, area.top);
    EXPECT_LE(field.bottom, area.bottom);
    EXPECT_TRUE(Release());
}
