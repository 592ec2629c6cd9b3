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
    // The next line of the prompt; nothing at the end of the input.
    std::optional<std::string> Read();

    // FrameUser
    void ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown) override;
    void ShowError(const std::string& instance, const std::string& text) override;
    std::string Ask(const std::string& instance, const std::string& messageDocument) override;
    bool OpenUserInterface(Instance& instance, const std::string& functionCall) override;
    bool CloseUserInterface(Instance& instance, const std::string& invokeId) override;

private:
    void ClearProgress();

    const bool m_terminal;
    bool m_progressShown = false;
};
