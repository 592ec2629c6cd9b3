#pragma once

// What can go wrong with a simulated device, switched on and off by words.

#include <map>
#include <optional>
#include <span>

#include "frame/transmitters/Transmitter.h"

namespace transmitters {

class Faults {
public:
    static constexpr char kHelp[] =
        "silent [COMMAND]            answer nothing, or not this command\n"
        "silent-at COUNT             leave the COUNTth command from now without an answer\n"
        "code COMMAND CODE           refuse the command with this response code\n"
        "short COMMAND LENGTH        cut the command's answer to this many bytes\n"
        "answer COMMAND BYTES        answer the command with these data\n"
        "slow MILLISECONDS [COMMAND] take this much longer for every answer, or for this command's\n"
        "healthy                     switch all faults off\n";

    // False when the words name no fault; throws std::invalid_argument when their numbers make no sense.
    bool Configure(std::span<const std::string> words);

    // The answer that a fault gives in place of the device, which then knows nothing of the command.
    std::optional<HartAnswer> Refusal(BYTE command);
    void Spoil(BYTE command, HartAnswer& answer) const;

private:
    bool m_silent = false;
    unsigned m_silentAt = 0;  // counts down to 1
    std::chrono::milliseconds m_slow{0};

    struct CommandFaults {
        bool silent = false;
        BYTE code = 0;
        std::optional<size_t> length;
        std::optional<std::vector<BYTE>> data;
        std::chrono::milliseconds slow{0};
    };
    std::map<BYTE, CommandFaults> m_commands;
};

}  // namespace transmitters
