// Several questions at a time. The one that was asked last runs on top of the others, which get their answers
// only when it has gone.

#include <gmock/gmock.h>

#include "frame/Frame.h"
#include "frame/windows/Search.h"
#include "platform/window/controls.h"
#include "platform/window/dialog.h"
#include "platform/window/input.h"
#include "platform/window/model.h"

namespace {

// The fixture is the frame's user as well: ShowQuestion runs the script that a test has put into
// whenAsked for the instance, while AskInWindow still waits for the answer.
class Questions : public testing::Test, public FrameUser {
protected:
    Questions() {
        CoInitialize(nullptr);
        frame.switches.dialogAnswer.clear();
        frame.windows.onDesktop = true;
    }
    ~Questions() override { CoUninitialize(); }

    void ShowProgress(const std::string&, const std::string&, int, bool) override {}
    void ShowError(const std::string&, const std::string&) override {}
    std::string Ask(const std::string&, const std::string&) override { return {}; }
    // An instance without an entry gets an empty function here, and calling that throws, so a test
    // fills whenAsked before it asks.
    void ShowQuestion(const std::string& instance, IXMLDOMNode*) override { whenAsked[instance](); }

    std::string AskInWindow(const std::string& instance) {
        return frame.windows.Ask(instance,
                                 "<FDT xmlns=\"x-schema:FDTUserMessageSchema.xml\"><FDTUserMessage "
                                 "messageButtons=\"buttonsYesNo\"/></FDT>");
    }
    HWND ButtonInFront(int id) { return GetDlgItem(WindowInFront(frame.windows.main), id); }

    std::map<std::string, std::function<void()>> whenAsked;
    Frame frame{*this};
};

}  // namespace

TEST_F(Questions, AreAnsweredFromTheNewestToTheOldest) {
    std::string newest;
    whenAsked["P1"] = [&] {
        const HWND no = ButtonInFront(IDNO);
        // P1's button is caught before P2 opens. The click on it comes while P2 lies on top and
        // must do nothing: P2 ends with No, and only then the Return key gives P1 its Yes.
        whenAsked["P2"] = [&, no] {
            ClickWindow(no);
            ClickWindow(ButtonInFront(IDNO));
        };
        newest = AskInWindow("P2");
        PressKey(VK_RETURN);
    };
    EXPECT_EQ(AskInWindow("P1"), "buttonYes");
    EXPECT_EQ(newest, "buttonNo");
    EXPECT_TRUE(IsWindowEnabled(frame.windows.main.m_hWnd));
}

// Who types in a field has not read what opens meanwhile.
TEST_F(Questions, AreNotAnsweredByWhoTypes) {
    const HWND field = CreateWindowExA(0, "Edit", "", WS_CHILD | WS_VISIBLE, 0, 0, 100, 20,
                                       frame.windows.main.m_hWnd, 0, nullptr, nullptr);
    ShowWindow(frame.windows.main.m_hWnd, SW_SHOW);
    SetFocus(field);
    const auto typeOn = [&] {
        // Neither the letters nor the Return key may answer or reach the field behind; the answer
        // has to be the No that is clicked last.
        TypeText(u"y k");  // "New York"
        PressKey(VK_RETURN);
        ServeThread();
        ClickWindow(ButtonInFront(IDNO));
    };
    const auto pause = [] {
        PlatformClock::SetSpeed(100);
        Sleep(1500);
        PlatformClock::SetSpeed(1);
    };
    whenAsked["P2"] = typeOn;
    whenAsked["P1"] = [&] {
        EXPECT_EQ(AskInWindow("P2"), "buttonNo");
        // A pause alone does not let typed text through: the letters that follow hold off the
        // Return key again. Further down, Return after a pause and without letters answers Yes.
        pause();
        typeOn();
    };
    EXPECT_EQ(AskInWindow("P1"), "buttonNo");
    EXPECT_EQ(Window::Find(field)->Text(), u"");

    whenAsked["P1"] = [&] {
        pause();
        PressKey(VK_RETURN);
    };
    EXPECT_EQ(AskInWindow("P1"), "buttonYes");
    whenAsked["P1"] = [] { PressKey('Y', kAlt); };
    EXPECT_EQ(AskInWindow("P1"), "buttonYes");
}

TEST_F(Questions, AreAnsweredAtOnceByWhoDoesNotType) {
    whenAsked["P1"] = [] {
        // The bare letter answers nothing, else this would be a Yes; Tab moves on to No and Return
        // presses it without a pause.
        TypeText(u"y");
        PressKey(VK_TAB);
        PressKey(VK_RETURN);
    };
    EXPECT_EQ(AskInWindow("P1"), "buttonNo");
}
