#pragma once

// What the commands work on.

#include <functional>
#include <string>

#include "frame/Frame.h"

struct Session {
    Frame& frame;
    std::function<void(const std::string& text)> print;
    std::function<bool()> cancelAsked =
        nullptr;  // whether the user has pressed Ctrl-C since the last question

    std::string result;                  // of the last command that answered something
    std::vector<std::string> lookedFor;  // the words of that command when it only looks
    size_t newsFrom = 0;                 // the line of the transcript at which "wait" begins to look
    bool ended = false;                  // by "quit"
    std::vector<std::string> scripts;    // that are running, outermost first
};
