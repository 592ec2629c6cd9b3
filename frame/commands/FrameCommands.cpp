// How the frame behaves, and what it tells of its work.

#include <iostream>

#include "frame/commands/Command.h"
#include "frame/windows/Question.h"

namespace {

constexpr struct {
    std::string_view name;
    bool Switches::*value;
} kSwitches[] = {
    {"lock", &Switches::locksDataSets},   {"unlock", &Switches::unlocksDataSets},
    {"save", &Switches::savesOnRequest},  {"progress", &Switches::acceptsProgress},
    {"streams", &Switches::keepsStreams}, {"mediator", &Switches::hasMediator},
};

std::string Switch(Session& session, Words words) {
    for (const auto& each : kSwitches) {
        if (each.name != words[0]) continue;
        session.frame.switches.*each.value = OnOrOff(words[1]);
        return {};
    }
    std::string known = "the frame has these switches:";
    for (const auto& each : kSwitches) known += " " + std::string(each.name);
    throw std::invalid_argument(known);
}

std::string Version(Session& session, Words words) {
    if (words[0] != "1.2" && words[0] != "1.2.1") throw std::invalid_argument("there are FDT 1.2 and 1.2.1");
    session.frame.switches.newerFrame = words[0] == "1.2.1";
    return {};
}

const struct {
    std::string_view name;
    IID id;
} kInterfaces[] = {
    {"IDtmEvents", __uuidof(IDtmEvents)},
    {"IDtmStateEvents", __uuidof(IDtmStateEvents)},
    {"IFdtActiveX", __uuidof(IFdtActiveX)},
    {"IFdtDialog", __uuidof(IFdtDialog)},
    {"IDtmSingleDeviceDataAccessEvents", __uuidof(IDtmSingleDeviceDataAccessEvents)},
    {"IDtmAuditTrailEvents", __uuidof(IDtmAuditTrailEvents)},
    {"IFdtTopology", __uuidof(IFdtTopology)},
};

std::string Missing(Session& session, Words words) {
    std::vector<IID> missing;
    for (const std::string& word : words) {
        const size_t before = missing.size();
        for (const auto& each : kInterfaces) {
            if (each.name == word) missing.push_back(each.id);
        }
        if (missing.size() == before)
            throw std::invalid_argument("the frame has no interface \"" + word + "\"");
    }
    session.frame.switches.missing = missing;
    return {};
}

std::string AnswerQuestions(Session& session, Words words) {
    std::string& answer = session.frame.switches.dialogAnswer;
    if (words.empty() || words[0] == kAnswerLater) {
        answer = words.empty() ? "" : words[0];
        return {};
    }
    const std::string button = ButtonNamed(words[0]);
    if (button.empty())
        throw std::invalid_argument("no question has a button \"" + words[0] +
                                    "\"; there are Yes, No, OK, Cancel, Abort, Retry and Ignore");
    answer = button;
    return {};
}

// Documents are long: the screen shows how a line begins, the file has all of it.
std::string Shortened(std::string line) {
    size_t length = 200;
    if (line.size() <= length) return line;
    while ((line[length] & 0xC0) == 0x80) --length;  // not inside a character
    return line.substr(0, length) + " ...";
}

std::string ShowTranscript(Session& session, Words words) {
    Transcript& transcript = *session.frame.transcript;
    if (words[0] == "on") {
        transcript.ShowWith([print = session.print](const std::string& line) { print(Shortened(line)); });
    } else if (words[0] == "off") {
        transcript.ShowWith(nullptr);
        transcript.WriteTo("");
    } else if (!transcript.WriteTo(words[0], session.print)) {
        throw Refused("the file \"" + words[0] + "\" cannot be written");
    }
    return {};
}

constexpr Command kCommands[] = {
    {"fdt", "VERSION", "be a frame of FDT 1.2 or 1.2.1 for the DTMs that follow", Version},
    {"switch", "NAME on|off",
     "grant locks (lock, unlock), save when asked (save), take progress, store in streams, have the message "
     "mediator",
     Switch},
    {"missing", "[INTERFACE ...]", "be a frame without these interfaces", Missing},
    {"answer", "[BUTTON|later]",
     "answer every question with this button, for example No, or let the next commands press one; alone: ask "
     "again",
     AnswerQuestions},
    {"transcript", "on|off|FILE", "show every call and every exchange, or write them to a file",
     ShowTranscript},
    {"debug", "on|off",
     "show what the libraries tell a debugger: misuse of threads, and logs when they are on",
     [](Session&, Words words) {
         // Any thread may tell something: one write for each text.
         const auto show = [](std::string_view text) { std::cerr << "debug: " + std::string(text) + "\n"; };
         SetDebugOutput(OnOrOff(words[0]) ? DebugOutput(show) : nullptr);
         return std::string();
     }},
    {"speed", "FACTOR", "let the clock run faster: waits and timers end sooner",
     [](Session&, Words words) {
         const double factor = RealNumberOf(words[0]);
         if (factor == 0) throw std::invalid_argument("the clock does not stop");
         PlatformClock::SetSpeed(factor);
         return std::string();
     }},
};

}  // namespace

const CommandGroup kFrameCommands{"Frame", kCommands};
