#pragma once

// The frame's main window: one of the hosted user interfaces at a time, a row of tabs to choose it, and what
// the DTMs report.

#include <functional>
#include <string>
#include <vector>

#include "platform/threads/messages.h"
#include "platform/window/scroll_area.h"

class MainWindow : public WindowOwner, private MessageFilter {
public:
    MainWindow();
    ~MainWindow() override;

    // A user has closed the window: it only tells, and stays.
    std::function<void()> onClose;

    // A host with the control inside, shown in place of the one before. The first one gives the window its
    // size.
    HWND AddHost(const std::string& title, const std::string& progId);
    void RemoveHost(HWND host);  // with its control
    void Show(HWND host);
    void SetTitle(HWND host, const std::string& title);
    // Keeps what has the keyboard in sight. Controls that open take the keys first, so this follows each.
    void FollowFocus();
    HWND ShownHost() const;  // null when there is none
    // The title of each, the shown one marked.
    std::string Describe() const;

    // Gives the hosts this much room; the window goes with it.
    void ResizeHosts(int width, int height);

    void ShowProgress(const std::string& text) const;
    void AddMessage(const std::string& text) const;

    BEGIN_MSG_MAP(MainWindow)
    MESSAGE_HANDLER(WM_SIZE, OnSize)
    MESSAGE_HANDLER(WM_CLOSE, OnClose)
    MESSAGE_HANDLER(kFollowFocus, OnFollowFocus)
    COMMAND_CODE_HANDLER(0, OnChoose)
    END_MSG_MAP()

private:
    static constexpr UINT kFollowFocus = WM_USER + 1;

    bool PreTranslateMessage(MSG& message) override;
    LRESULT OnFollowFocus(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnSize(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnClose(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnChoose(WORD, WORD, HWND button, BOOL&);
    RECT Room() const;
    void Layout();
    void FitHosts();

    struct Hosted {
        HWND host;
        HWND tab;
        SIZE least;  // of the control
    };
    ScrollArea m_area;
    std::vector<Hosted> m_hosted;
    HWND m_messages = nullptr;
    HWND m_progress = nullptr;
    bool m_hasSize = false;  // from now on it is the user's matter
};
