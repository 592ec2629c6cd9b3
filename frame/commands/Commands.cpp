#include <charconv>
#include <stdexcept>

#include "frame/commands/Command.h"
#include "frame/commands/RunningCommand.h"

std::span<const CommandGroup* const> CommandGroups() {
    static constexpr const CommandGroup* kGroups[] = {
        &kLibraryCommands, &kProjectCommands, &kDeviceCommands, &kParameterCommands, &kWindowCommands,
        &kLineCommands,    &kFrameCommands,   &kScriptCommands, &kMethodCommands,
    };
    return kGroups;
}

bool Agrees(const Session& session, const std::string& what, const std::string& question) {
    Windows& windows = session.frame.windows;
    session.print(what);
    return windows.runNextCommand || windows.Confirm(question);
}

std::vector<std::string> SplitWords(std::string_view line) {
    std::vector<std::string> words;
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";  // some editors begin a file with it
    if (line.starts_with(kByteOrderMark)) line.remove_prefix(kByteOrderMark.size());
    bool quoted = false, open = false;
    for (char c : line) {
        if (c == '"') {
            quoted = !quoted;
            if (!open) words.emplace_back();
            open = true;
        } else if (!quoted && c == '#' && !open) {
            break;
        } else if (!quoted && (c == ' ' || c == '\t' || c == '\r')) {
            open = false;
        } else {
            if (!open) words.emplace_back();
            open = true;
            words.back() += c;
        }
    }
    if (quoted) throw std::invalid_argument("a quote is not closed");
    return words;
}

namespace {

template <class Number>
Number Parse(const std::string& word) {
    Number number{};
    const char* end = word.data() + word.size();
    const auto [stop, error] = std::from_chars(word.data(), end, number);
    if (error != std::errc() || stop != end)
        throw std::invalid_argument("\"" + word + "\" is not a valid number");
    return number;
}

}  // namespace

LONG NumberOf(const std::string& word) {
    return Parse<LONG>(word);
}
DWORD CountOf(const std::string& word) {
    return Parse<DWORD>(word);
}

double RealNumberOf(const std::string& word) {
    const double number = Parse<double>(word);
    if (!(number >= 0 && number < 1e6)) throw std::invalid_argument("\"" + word + "\" is not a valid number");
    return number;
}

bool OnOrOff(const std::string& word) {
    if (word != "on" && word != "off") throw std::invalid_argument("\"" + word + "\" is neither on nor off");
    return word == "on";
}

namespace {

void CheckNumber(const Command& command, size_t given) {
    size_t least = 0, most = 0;
    for (const std::string& word : SplitWords(command.arguments)) {
        const bool anyNumber = word.starts_with("...");
        if (!anyNumber && word[0] != '[') ++least;
        most = anyNumber || most == SIZE_MAX ? SIZE_MAX : most + 1;
    }
    if (given < least || given > most) {
        std::string usage = "usage: " + std::string(command.name) + " " + std::string(command.arguments);
        if (given > most) usage += "; what has blanks stands in \"quotes\"";
        throw std::invalid_argument(usage);
    }
}

// Commands wait, and in a wait anybody may release an instance.
std::string RunHoldingInstances(Session& session, const Command& command, Words arguments) {
    const auto held = session.frame.Instances();
    return command.run(session, arguments);
}

}  // namespace

std::string RunCommand(Session& session, Words words) {
    if (words.empty()) return {};
    for (const CommandGroup* group : CommandGroups()) {
        for (const Command& command : group->commands) {
            if (command.name != words[0]) continue;
            CheckNumber(command, words.size() - 1);
            const RunningCommand running(session);
            if (group == &kScriptCommands) return command.run(session, words.subspan(1));
            session.newsFrom = session.frame.transcript->Count();
            session.lookedFor.clear();
            try {
                session.result = RunHoldingInstances(session, command, words.subspan(1));
            } catch (...) {
                running.TakeRest();
                throw;
            }
            running.TakeRest();
            if (command.onlyLooks) session.lookedFor.assign(words.begin(), words.end());
            return session.result;
        }
    }
    throw std::invalid_argument("unknown command \"" + words[0] + "\"; \"help\" lists them all");
}

std::string RunCommand(Session& session, const std::string& line) {
    return RunCommand(session, SplitWords(line));
}
