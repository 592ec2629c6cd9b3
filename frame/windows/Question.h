#pragma once

// A DTM's message to the user as a window with buttons. While it exists, the windows of `main`
// are disabled, and so are the questions before it.

#include <string>
#include <vector>

#include "platform/platform.h"
#include "platform/window/drawing.h"
#include "platform/window/owner.h"

// The names of the buttons that a message offers, for example "buttonYes".
std::vector<std::string> ButtonsOf(IXMLDOMNode* userMessage);
// The one that a person means, for example by "yes"; empty when there is none.
std::string ButtonNamed(const std::string& word);
// "Yes" for "buttonYes"
std::string WordOf(const std::string& button);

class Question : public WindowOwner, private MessageFilter {
public:
    Question(HWND main, const std::string& instance, IXMLDOMNode* userMessage, bool german = false);
    ~Question() override;

    // Serves everybody until a button is pressed.
    void Wait() const { WaitWithMessagePump(m_pressed, INFINITE); }
    // The name of the button, for example "buttonYes"; empty: none is pressed yet.
    const std::string& Answer() const { return m_answer; }

    BEGIN_MSG_MAP(Question)
    COMMAND_CODE_HANDLER(0, OnPress)
    MESSAGE_HANDLER(WM_CLOSE, OnClose)
    END_MSG_MAP()

private:
    bool PreTranslateMessage(MSG& message) override;
    LRESULT OnPress(WORD, WORD id, HWND, BOOL&);
    LRESULT OnClose(UINT, WPARAM, LPARAM, BOOL&);
    void AddButtons(const std::string& set, const std::string& byDefault, int y, bool german);
    void Press(int id);

    // The sign beside the text.
    struct Sign : WindowOwner {
        BEGIN_MSG_MAP(Sign)
        MESSAGE_HANDLER(WM_GETDRAWING, OnDraw)
        END_MSG_MAP()
        LRESULT OnDraw(UINT, WPARAM, LPARAM list, BOOL&);
        std::string messageType;
    };

    const HWND m_disabled;  // the question before this one, or the main window
    const HWND m_olderQuestion;
    const HWND m_focusBefore;
    const HANDLE m_pressed = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    Sign m_sign;
    std::string m_answer;
};
