// The device on the line, and what goes wrong between it and the DTM.

#include <algorithm>

#include "frame/commands/Command.h"

namespace {

constexpr struct {
    std::string_view name;
    LineFault fault;
    std::string_view help;
} kFaults[] = {
    {"refuse", LineFault::Refuse, "the request is refused"},
    {"drop", LineFault::Drop, "the answer never comes"},
    {"twice", LineFault::Twice, "the answer comes twice"},
    {"reverse", LineFault::Reverse, "the answer comes after the next one"},
    {"wrong-reference", LineFault::WrongReference, "the answer names another connection"},
    {"garble", LineFault::Garble, "the answer is no document"},
    {"abort", LineFault::Abort, "the line is lost in place of an answer"},
};

LineFault FaultNamed(const std::string& name) {
    std::string known = "the line knows these faults:";
    for (const auto& each : kFaults) {
        if (each.name == name) return each.fault;
        known += "\n  " + std::string(each.name) + ": " + std::string(each.help);
    }
    throw std::invalid_argument(known);
}

LineAnswer AnswerNamed(const std::string& name) {
    constexpr std::string_view kNames[] = {"accept", "refuse", "error", "silence"};  // as in LineAnswer
    const auto found = std::ranges::find(kNames, name);
    if (found != std::end(kNames)) return static_cast<LineAnswer>(found - kNames);
    throw std::invalid_argument("\"" + name + "\" is none of accept, refuse, error and silence");
}

std::string Fault(Session& session, Words words) {
    Channel& channel = *session.frame.Current().channel;
    const LineFault fault = FaultNamed(words[0]);
    if (words.size() == 1)
        channel.SetFault(fault);
    else if (words[1] == "off")
        channel.ClearFault(fault);
    else
        channel.SetFault(fault, CountOf(words[1]));
    return {};
}

std::string PlugDevice(Session& session, Words words) {
    std::string known = "there are: ";
    for (const std::string& name : TransmitterNames()) known += name + ", ";
    known += "none";
    if (words.empty()) return known;
    std::shared_ptr<Transmitter> device = MakeTransmitter(words[0]);
    if (!device && words[0] != "none")
        throw std::invalid_argument("there is no device \"" + words[0] + "\"; " + known);
    session.frame.Plug(session.frame.Current().systemTag, std::move(device));
    return session.frame.Current().AddressAdvice();
}

std::string TellDevice(Session& session, Words words) {
    const auto device = session.frame.DeviceOf(session.frame.Current().systemTag);
    if (!device) throw Refused("there is no device on the line");
    std::string answer = device->Configure(words);
    while (answer.ends_with('\n')) answer.pop_back();
    return answer;
}

constexpr Command kCommands[] = {
    {"plug", "[DEVICE]", "put a new simulated device on the line, or none; alone it says which there are",
     PlugDevice},
    {"device", "WORD ...", "tell the device something; \"device help\" lists what it knows", TellDevice},
    {"fault", "FAULT [NUMBER|off]", "let something go wrong with every exchange, or the NUMBERth from now",
     Fault},
    {"line-time", "MILLISECONDS", "the time that an exchange takes; a real line needs 400",
     [](Session& session, Words words) {
         session.frame.Current().channel->timePerExchange = CountOf(words[0]);
         return std::string();
     }},
    {"line-later", "on|off", "answer only after the request has returned",
     [](Session& session, Words words) {
         session.frame.Current().channel->answersLater = OnOrOff(words[0]);
         return std::string();
     }},
    {"line-connect", "ANSWER", "accept, refuse, error or silence for those who connect",
     [](Session& session, Words words) {
         session.frame.Current().channel->connect = AnswerNamed(words[0]);
         return std::string();
     }},
    {"line-disconnect", "ANSWER", "the same for those who disconnect",
     [](Session& session, Words words) {
         session.frame.Current().channel->disconnect = AnswerNamed(words[0]);
         return std::string();
     }},
    {"line-abort", "", "lose the line now",
     [](Session& session, Words) {
         session.frame.Current().channel->AbortAll();
         return std::string();
     }},
    {"line-sound", "", "end all faults of the line",
     [](Session& session, Words) {
         session.frame.Current().channel->ClearFaults();
         return std::string();
     }},
};

}  // namespace

const CommandGroup kLineCommands{"Line and device", kCommands};
