#pragma once

// The person in front of the frame: what they see of a DTM's work, and what they answer. The prompt and the
// windows each have their own.

#include <string>

class Instance;

class FrameUser {
public:
    virtual ~FrameUser() = default;

    // `shown` false: the work is over.
    virtual void ShowProgress(const std::string& instance, const std::string& text, int percent,
                              bool shown) = 0;
    virtual void ShowError(const std::string& instance, const std::string& text) = 0;
    // The name of the button for a user message document, for example "buttonYes".
    virtual std::string Ask(const std::string& instance, const std::string& messageDocument) = 0;
    // Opens the user interface of a function, or closes the one with this invoke id. False when there is
    // none.
    virtual bool OpenUserInterface(Instance& instance, const std::string& functionCall) = 0;
    virtual bool CloseUserInterface(Instance& instance, const std::string& invokeId) = 0;
};
