#include "frame/transmitters/TableTransmitter.h"

#include <algorithm>
#include <stdexcept>

#include "frame/transmitters/Units.h"

namespace transmitters {
namespace {

constexpr std::chrono::seconds kRestartTime{5};

// Bits of the device status
constexpr BYTE kColdStart = 0x20, kConfigurationChanged = 0x40;

constexpr char kHelp[] =
    "set CELL VALUE              change what the device remembers, for example its revision\n"
    "show CELL                   one value\n"
    "cells [PART]                every value, or those with PART in their names\n"
    "constant, moving            hold the measured values, or let them move again\n"
    "factory                     a new device: all values as they left the factory\n";

std::string Help() {
    std::string help = kHelp;
    help += Faults::kHelp;
    return help;
}

// What the selector at the start of `request` names; null when the command doesn't know it.
const Selector* Find(const Command& command, std::span<const BYTE> request) {
    static const Selector kEverything;
    if (command.selectors.empty()) return &kEverything;
    for (const Selector& selector : command.selectors) {
        const auto& bytes = selector.request;
        if (request.size() >= bytes.size() && std::equal(bytes.begin(), bytes.end(), request.begin()))
            return &selector;
    }
    return nullptr;
}

size_t LeastRequest(const Command& command) {
    if (command.service != Service::Read) return command.length;
    return command.selectors.empty() ? 0 : command.selectors[0].request.size();
}

}  // namespace

HartAnswer TableTransmitter::Execute(BYTE command, std::span<const BYTE> request) {
    const bool restarted = m_awakeAt.has_value();
    if (restarted && PlatformClock::now() < *m_awakeAt) return {.answered = false};
    std::optional<HartAnswer> refusal = m_faults.Refusal(command);
    if (refusal && !refusal->answered) return *refusal;
    m_awakeAt.reset();

    m_process.Measure();
    HartAnswer answer = refusal ? *refusal : Serve(command, request);
    answer.deviceStatus = m_process.DeviceStatus();
    if (restarted) answer.deviceStatus |= kColdStart;
    m_faults.Spoil(command, answer);
    return answer;
}

HartAnswer TableTransmitter::Serve(BYTE number, std::span<const BYTE> request) {
    BYTE code = kNotImplemented;
    for (const Command& command : m_table.commands) {
        if (command.number != number) continue;
        if (request.size() < LeastRequest(command)) {
            code = kTooFewBytes;
            if (!request.empty()) break;
            continue;  // a command that writes and reads is a read when it comes without data
        }
        const Selector* selector = Find(command, request);
        if (!selector) {
            code = kInvalidSelection;
            continue;
        }
        if (command.service == Service::Read) return Read(command, request);
        code = Write(command, *selector, request);
        if (code != kSuccess) break;
        return {.data = {request.begin(), request.end()}};
    }
    return {.responseCode = code};
}

HartAnswer TableTransmitter::Read(const Command& command, std::span<const BYTE> request) const {
    const size_t repeats = command.details.repeat ? request.size() : 1;
    HartAnswer answer;
    answer.data.resize(command.length + command.details.repeat * repeats);
    for (size_t i = 0; i < repeats; ++i) {
        const Selector* selector = Find(command, request.subspan(command.details.repeat ? i : 0));
        if (!selector) return {.responseCode = kInvalidSelection};
        const auto start = answer.data.begin() + static_cast<ptrdiff_t>(i * command.details.repeat);
        std::copy(selector->request.begin(), selector->request.end(), start + command.details.echo);
        for (const Field& field : command.fields) {
            const std::vector<BYTE> bytes =
                field.cell ? m_memory.Read(CellOf(field, *selector)) : std::vector<BYTE>{field.fixed};
            std::copy(bytes.begin(), bytes.end(), start + field.offset);
        }
    }
    return answer;
}

BYTE TableTransmitter::Write(const Command& command, const Selector& selector,
                             std::span<const BYTE> request) {
    const BYTE presentUnit = m_memory.UnitOf(selector.subject);
    const BYTE place = command.details.unit;
    const BYTE unit = place == kSubjectsUnit ? presentUnit : request[place];
    if (unit != presentUnit && !SameKind(unit, presentUnit)) return kInvalidSelection;
    for (const Field& field : command.fields) {
        const BYTE byte = request[field.offset];
        if (!field.cell ? byte != field.fixed : !m_memory.Takes(CellOf(field, selector), byte))
            return kInvalidSelection;
    }
    if (command.details.act) {
        Call call{m_memory, m_process, selector.subject, request};
        const BYTE code = command.details.act(call);
        if (code != kSuccess) return code;
        if (call.restart) m_awakeAt = PlatformClock::now() + kRestartTime;
    }
    for (const Field& field : command.fields) {
        if (!field.cell) continue;
        const std::string name = CellOf(field, selector);
        m_memory.Write(name, request.subspan(field.offset, m_memory.LengthOf(name)), unit);
    }
    if (command.service == Service::Write) {
        const auto changes = static_cast<WORD>(m_memory.Number("status.changes") + 1);
        m_memory.SetNumber("status.changes", changes);
        const auto status = static_cast<BYTE>(m_memory.Number("status.device"));
        m_memory.SetNumber("status.device", status | kConfigurationChanged);
    }
    return kSuccess;
}

std::string TableTransmitter::Configure(std::span<const std::string> words) {
    const std::string verb = words.empty() ? "" : words[0];
    if (verb == "set" && words.size() > 2) {
        std::string text = words[2];
        for (const std::string& word : words.subspan(3)) text += " " + word;
        const Memory before = m_memory;
        m_memory.SetText(words[1], text);
        if (!m_process.HasQuantityAtLoop()) {
            m_memory = before;
            throw std::invalid_argument("the device has no quantity " + text + " that its loop could follow");
        }
    } else if (verb == "show" && words.size() == 2) {
        m_process.Measure();
        return m_memory.Text(words[1]);
    } else if (verb == "cells" && words.size() <= 2) {
        m_process.Measure();
        return m_memory.List(words.size() == 2 ? words[1] : "");
    } else if ((verb == "constant" || verb == "moving") && words.size() == 1) {
        m_process.SetMoving(verb == "moving");
    } else if (verb == "factory" && words.size() == 1) {
        m_memory.Restore(true);
    } else if (verb == "help") {
        return Help();
    } else if (!m_faults.Configure(words)) {
        throw std::invalid_argument("the device does not know this; it knows:\n" + Help());
    }
    return {};
}

}  // namespace transmitters
