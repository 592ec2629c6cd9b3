#pragma once

// What the user of the frame sees: the open user interfaces of the DTMs, their progress, errors and
// questions. The windows need no display. Progress and errors go to the terminal too.

#include <functional>

#include "frame/FrameUser.h"
#include "frame/windows/MainWindow.h"

class Frame;
class Instance;

class Windows {
public:
    Windows(Frame& frame, FrameUser& terminal);

    // --- User interfaces ---

    // Opens the one of a function and binds it to the DTM. Throws Refused when that fails; then nothing is
    // open.
    void Open(Instance& instance, const std::string& functionCall);
    bool IsOpen(const Instance& instance, const std::string& functionCall) const;
    // Closes it as soon as the frame's thread is idle or waits; false when there is none with this id. Safe
    // inside the user interface's own handlers.
    bool CloseSoon(Instance& instance, const std::string& invokeId);
    // False when it wants to stay open.
    bool Close(HWND host);
    std::vector<HWND> HostsOf(const Instance& instance) const;
    // Closes all of the instance, whether they want it or not.
    void Abandon(const Instance& instance);

    // Its titles follow its language.
    void Translate(Instance& instance);

    // --- What DTMs tell ---

    // `shown` false: the work is over. DTMs do not always say so.
    void ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown);
    void ShowWaiting(const std::string& text) { m_terminal.ShowWaiting(text); }
    void ShowError(const std::string& instance, const std::string& text);
    // Whether the person at the terminal agrees; without one it is so.
    bool Confirm(const std::string& question) { return m_terminal.Confirm(question); }
    // The name of the button for a user message document, for example "buttonYes".
    std::string Ask(const std::string& instance, const std::string& messageDocument);

    MainWindow main;
    bool onDesktop = false;  // somebody sees the windows
    // Runs the next command of a script while a question waits for its click; false when there is none.
    std::function<bool()> runNextCommand;

private:
    enum class State { Opening, Open, Closing };
    struct OpenInterface {
        std::string instance;
        std::string invokeId;
        std::string functionCall;
        HWND host;
        State state;
    };
    OpenInterface* Find(HWND host);
    bool PrepareToRelease(const OpenInterface& entry);
    void CloseAll();  // until one refuses
    void Forget(HWND host);
    void ShowOf(const std::string& instance);  // what a question of it is about

    Frame& m_frame;
    FrameUser& m_terminal;
    std::vector<OpenInterface> m_open;
    std::string m_busy;  // the instance whose progress was shown last
};
