#pragma once

// The terminal: prints answers, shows progress, and reads the prompt while the DTMs are served.

#include <histedit.h>

#include <optional>
#include <string>
#include <vector>

#include "frame/FrameUser.h"
#include "frame/Switches.h"

class Console : public FrameUser {
public:
    Console();
    ~Console();
    Console(const Console&) = delete;
    Console& operator=(const Console&) = delete;

    // Whether somebody sits in front of it.
    bool Interactive() const { return m_editor; }

    void Print(const std::string& text);
    // The next line of the input; nothing at its end or after Ctrl-C. The prompt is shown to people only, who
    // can edit their line; what they enter as a `command` comes back with the Up key.
    std::optional<std::string> Read(const std::string& prompt, bool command);

    // Whether the terminal has gone, and with it who sat there.
    bool IsGone() const;

    // Whether Ctrl-C was pressed to cancel what runs.
    bool TakeCancel() const;

    // FrameUser
    void ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown) override;
    void ShowWaiting(const std::string& text) override;
    void ShowError(const std::string& instance, const std::string& text) override;
    void ShowQuestion(const std::string& instance, IXMLDOMNode* message) override;
    bool Confirm(const std::string& question) override;
    std::string Ask(const std::string& instance, const std::string& messageDocument) override;

private:
    // The button that somebody chooses at the prompt.
    std::string Choose(const std::string& prompt, const std::vector<std::string>& buttons,
                       const std::string& byDefault, const std::string& asking);
    void ShowState(const std::string& text);
    void ClearState();
    void LetTextArrive() const;
    std::optional<std::string> ReadPlain();
    static int ReadKey(EditLine* editor, wchar_t* key);

    std::ostream* const m_screen;  // where somebody sees prompts at once; null: nowhere
    EditLine* m_editor = nullptr;  // null: nobody sits there
    History* m_history = nullptr;
    std::string m_progress;     // that is shown
    bool m_stateShown = false;  // progress or what is waited for, in a line that will go
    std::string m_prompt;       // that waits for its line
    bool m_discards = false;    // Ctrl-C throws away what was typed; without any it leaves
    std::string m_input;        // of a file or pipe, read but not yet taken
};
