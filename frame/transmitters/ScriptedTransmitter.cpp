#include "frame/transmitters/ScriptedTransmitter.h"

#include <stdexcept>

#include "frame/Hex.h"

namespace {

constexpr BYTE kCommandNotImplemented = 64;

constexpr char kHelp[] =
    "answer COMMAND BYTES            answer every request of the command with these bytes\n"
    "answer COMMAND REQUEST BYTES    answer only the request with this data\n"
    "code COMMAND CODE               answer without data and with this response code\n"
    "silent COMMAND                  do not answer the command\n"
    "forget                          forget all answers\n";

}  // namespace

HartAnswer ScriptedTransmitter::Execute(BYTE command, std::span<const BYTE> request) {
    auto found = m_answers.find({command, {request.begin(), request.end()}});
    if (found == m_answers.end()) found = m_answers.find({command, {}});
    if (found == m_answers.end()) return {.responseCode = kCommandNotImplemented};
    return found->second;
}

std::string ScriptedTransmitter::Configure(std::span<const std::string> words) {
    const std::string verb = words.empty() ? "" : words[0];
    if (verb == "answer" && (words.size() == 3 || words.size() == 4)) {
        std::vector<BYTE> request;
        if (words.size() == 4) request = BytesFromHex(words[2]);
        m_answers[{ByteFromText(words[1]), request}] = {.data = BytesFromHex(words.back())};
    } else if (verb == "code" && words.size() == 3) {
        m_answers[{ByteFromText(words[1]), {}}] = {.responseCode = ByteFromText(words[2])};
    } else if (verb == "silent" && words.size() == 2) {
        m_answers[{ByteFromText(words[1]), {}}] = {.answered = false};
    } else if (verb == "forget" && words.size() == 1) {
        m_answers.clear();
    } else if (verb == "help") {
        return kHelp;
    } else {
        throw std::invalid_argument("the scripted device does not know this; it knows:\n" +
                                    std::string(kHelp));
    }
    return {};
}
