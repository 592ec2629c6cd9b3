#pragma once

// The terminal: prints answers, shows progress, and reads the prompt while the DTMs are served.

#include <optional>
#include <string>

#include "frame/FrameUser.h"
#include "frame/Switches.h"

class Console : public FrameUser {
public:
    Console();

    void Print(const std::string& text);
    // The next line of the input; nothing at its end. The prompt is shown to people only.
    std::optional<std::string> Read(const std::string& prompt);

    // FrameUser
    void ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown) override;
    void ShowError(const std::string& instance, const std::string& text) override;
    std::string Ask(const std::string& instance, const std::string& messageDocument) override;

private:
    void ClearProgress();

    const bool m_terminal;
    const bool m_interactive;  // somebody sits in front of it
    bool m_progressShown = false;
    std::string m_prompt;  // that waits for its line
};
