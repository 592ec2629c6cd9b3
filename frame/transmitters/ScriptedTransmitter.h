#pragma once

// A device without a memory: it answers the bytes that a script gave it.

#include <map>

#include "frame/transmitters/Transmitter.h"

class ScriptedTransmitter : public Transmitter {
public:
    HartAnswer Execute(BYTE command, std::span<const BYTE> request) override;
    std::string Configure(std::span<const std::string> words) override;

private:
    // By command and request data. The answer for an empty request serves all requests without their own.
    std::map<std::pair<BYTE, std::vector<BYTE>>, HartAnswer> m_answers;
};
