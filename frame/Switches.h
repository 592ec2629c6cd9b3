#pragma once

// What a frame may do differently from others. Tests and scripts switch it.

#include <string>
#include <vector>

#include "platform/platform.h"

// In place of a button: the script will press one.
inline constexpr char kAnswerLater[] = "later";

struct Switches {
    bool newerFrame = true;       // FDT 1.2.1, else 1.2
    bool locksDataSets = true;    // grants the lock of a data set
    bool unlocksDataSets = true;  // takes it back
    bool savesOnRequest = true;   // saves the data set when the DTM asks for it
    bool acceptsProgress = true;  // else the DTM hears of a failure
    bool keepsStreams = false;    // stores data sets through IPersistStreamInit, not the property bag
    bool hasMediator = true;      // user interfaces find the message mediator, when it is registered
    std::string dialogAnswer;     // the button for every question that has it; empty: the user's choice
    std::vector<IID> missing;     // interfaces that this frame does not have
};
