#include "frame/transmitters/Faults.h"

#include <charconv>
#include <stdexcept>

#include "frame/Hex.h"

namespace transmitters {
namespace {

unsigned Count(const std::string& word) {
    unsigned count = 0;
    const char* end = word.data() + word.size();
    const auto [stop, error] = std::from_chars(word.data(), end, count);
    if (error != std::errc() || stop != end)
        throw std::invalid_argument("\"" + word + "\" is not a whole number");
    return count;
}

}  // namespace

bool Faults::Configure(std::span<const std::string> words) {
    const std::string verb = words.empty() ? "" : words[0];
    const size_t numbers = words.size() - 1;
    if (verb == "silent" && numbers == 0) {
        m_silent = true;
    } else if (verb == "silent" && numbers == 1) {
        m_commands[ByteFromText(words[1])].silent = true;
    } else if (verb == "silent-at" && numbers == 1) {
        m_silentAt = Count(words[1]);
    } else if (verb == "code" && numbers == 2) {
        m_commands[ByteFromText(words[1])].code = ByteFromText(words[2]);
    } else if (verb == "short" && numbers == 2) {
        m_commands[ByteFromText(words[1])].length = ByteFromText(words[2]);
    } else if (verb == "answer" && numbers == 2) {
        m_commands[ByteFromText(words[1])].data = BytesFromHex(words[2]);
    } else if (verb == "slow" && numbers == 1) {
        m_slow = std::chrono::milliseconds(Count(words[1]));
    } else if (verb == "slow" && numbers == 2) {
        m_commands[ByteFromText(words[2])].slow = std::chrono::milliseconds(Count(words[1]));
    } else if (verb == "healthy" && numbers == 0) {
        *this = {};
    } else {
        return false;
    }
    return true;
}

std::optional<HartAnswer> Faults::Refusal(BYTE command) {
    const bool isTheOne = m_silentAt && --m_silentAt == 0;
    const auto found = m_commands.find(command);
    if (m_silent || isTheOne || (found != m_commands.end() && found->second.silent))
        return HartAnswer{.answered = false};
    if (found != m_commands.end() && found->second.code)
        return HartAnswer{.responseCode = found->second.code};
    return {};
}

void Faults::Spoil(BYTE command, HartAnswer& answer) const {
    answer.time += m_slow;
    const auto found = m_commands.find(command);
    if (found == m_commands.end()) return;
    const CommandFaults& faults = found->second;
    answer.time += faults.slow;
    if (faults.data && !answer.responseCode) answer.data = *faults.data;
    if (faults.length && answer.data.size() > *faults.length) answer.data.resize(*faults.length);
}

}  // namespace transmitters
