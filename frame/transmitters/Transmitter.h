#pragma once

// A field device as the frame's channel sees it: HART commands go in, answers come out.
//
// A transmitter is one physical device with a memory of its own. It outlives the DTMs that talk to it and
// can be exchanged between two connects. It is called on the frame's thread only.

#include <chrono>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/automation/types.h"

struct HartAnswer {
    bool answered = true;  // false: the device stayed silent, the rest means nothing
    BYTE responseCode = 0;
    BYTE deviceStatus = 0;
    std::vector<BYTE> data;             // without response code and device status
    std::chrono::milliseconds time{0};  // what a slow device takes beyond the time of the line
};

class Transmitter {
public:
    virtual ~Transmitter() = default;

    // `request` holds the data bytes of the command, without address and length.
    virtual HartAnswer Execute(BYTE command, std::span<const BYTE> request) = 0;

    // The short address under which it hears until its master knows its long one.
    virtual BYTE PollingAddress() const { return 0; }

    // The words behind "device" at the frame's prompt, for example {"silent", "3"}: switches a fault on or
    // off, sets or shows a value. Returns a text to print, which may be empty; throws std::invalid_argument
    // with a text for the user when the words make no sense. {"help"} returns one line for each command.
    virtual std::string Configure(std::span<const std::string> words) = 0;
};

// A new device in factory state; null when no device has that name.
std::unique_ptr<Transmitter> MakeTransmitter(std::string_view name);
std::vector<std::string> TransmitterNames();
