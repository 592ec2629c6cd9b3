#pragma once

// The person at the terminal: what they see of a DTM's work, and what they answer. What the frame shows in
// windows stands in windows/.

#include <string>

#include "platform/platform.h"

class FrameUser {
public:
    virtual ~FrameUser() = default;

    // `shown` false: the work is over.
    virtual void ShowProgress(const std::string& instance, const std::string& text, int percent,
                              bool shown) = 0;
    // What a command has been waiting for; empty: something has happened.
    virtual void ShowWaiting(const std::string&) {}
    virtual void ShowError(const std::string& instance, const std::string& text) = 0;
    // One stands in a window, which has to be answered first.
    virtual void ShowQuestion(const std::string&, IXMLDOMNode*) {}
    // A question of the frame itself.
    virtual bool Confirm(const std::string&) { return true; }
    // The name of the button for a user message document, for example "buttonYes".
    virtual std::string Ask(const std::string& instance, const std::string& messageDocument) = 0;
};
