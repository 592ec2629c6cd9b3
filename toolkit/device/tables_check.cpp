/*
 * Checks the tables of a device type against themselves and returns the contradictions as texts.
 * One pass first gathers the parameter ids and the commands; after that, everything that refers to
 * a parameter, command, page or text is looked up there. The addresses of the commands have to be
 * gone through before their selections, which ask whether a parameter has been given a place. A
 * fault does not end the check, so one run can report many. The tables are only read.
 */
#include <algorithm>
#include <cstring>
#include <map>
#include <set>

#include "toolkit/device/DeviceRules.h"
#include "toolkit/include/ToolkitMessages.h"

using namespace tables;

namespace {

// Whole bytes in capital letters: "0A1F" passes, while "0a", "A1F" and the empty text do not.
bool IsHex(std::string_view text) {
    return !text.empty() && text.size() % 2 == 0 &&
           text.find_first_not_of("0123456789ABCDEF") == std::string_view::npos;
}

std::string NameOf(const Command& command) {
    return "command " + std::to_string(command.number) + (command.service == Read ? " read" : " write");
}

// Made for one run over one set of tables. It keeps a reference and pointers into them, so they
// have to outlive it.
class Checker {
public:
    explicit Checker(const DeviceTables& tables) : m_tables(tables) {}

    // The order matters: the sets of ids and commands must be complete before the checks that
    // search them. The list of faults is moved out at the end, so a second call on the same object
    // would not start afresh.
    std::vector<std::string> Run() {
        for (const Parameter& row : m_tables.parameters) {
            // Each id of a run is entered separately, so overlapping runs are found too: 100 with
            // count 3 and a second row for 102 clash at 102.
            for (DWORD n = 0; n < row.details.count; ++n) {
                if (!m_ids.insert(row.id + n).second) Fault("parameter", row.id + n, "is defined twice");
            }
        }
        // A loop of its own, because a parameter may name another one further down the table as
        // its unit.
        for (const Parameter& row : m_tables.parameters) CheckParameter(row);

        for (const Command& command : m_tables.commands) {
            // Number and service together are the key, so command 3 may exist once for reading and
            // once for writing. Of two equal ones the first stays and is the one that later checks
            // look at.
            if (!m_commands.emplace(std::pair(command.number, command.service), &command).second) {
                Fault(NameOf(command) + " is defined twice");
            }
        }
        // Fills m_placed, which CheckSelections reads in the next line.
        CheckAddresses(m_tables.commands);
        for (const Command& command : m_tables.commands) CheckSelections(command);

        CheckRelations(m_tables.relations);
        for (const SideEffect& row : m_tables.sideEffects) {
            Expect({row.parameter}, "side effect");
            // The target is left unchecked for an effect that runs something, and the source
            // matters only to the effects that copy.
            if (row.effect != Effect::Run) Expect({row.target}, "side effect");
            if (row.effect == Effect::Copy || row.effect == Effect::CopyStored ||
                row.effect == Effect::CopyShown)
                Expect({row.source}, "side effect");
            CheckWhen(row.when, "side effect");
        }

        CheckRequests(m_tables.upload, Read, "upload");
        CheckRequests(m_tables.download, Write, "download");
        for (const Refresh& refresh : m_tables.refreshes) {
            // With false, the request data need not match a selection of the command; it must
            // still be hexadecimal and have a request parameter to go into.
            CheckRequests(refresh.requests, Read, "refresh " + std::to_string(refresh.id), false);
        }
        if (m_tables.deviceState.item)
            Expect({m_tables.deviceState.item, m_tables.deviceState.status}, "device state");

        for (const Method& row : m_tables.methods) CheckMethod(row);

        CheckPagesAndRules();
        for (const Variant& variant : m_tables.variants) CheckVariant(variant);
        return std::move(m_faults);
    }

private:
    void Fault(std::string text) { m_faults.push_back(std::move(text)); }
    void Fault(const std::string& what, DWORD id, const char* problem) {
        Fault(what + " " + std::to_string(id) + " " + problem);
    }

    void Expect(std::initializer_list<DWORD> ids, const std::string& where) {
        ForEachId(ids, [&](DWORD id) {
            if (!m_ids.count(id)) Fault(where + ": parameter", id, "does not exist");
        });
    }
    void Expect(std::initializer_list<Ids> list, const std::string& where) {
        ForEachId(list, [&](DWORD id) { Expect({id}, where); });
    }
    void ExpectText(UINT id, const std::string& where) {
        const auto isIt = [&](const ResourceString& text) { return text.id == id; };
        // A text may come from the tables of the device or from those that the toolkit brings
        // along; either will do.
        if (std::ranges::none_of(m_tables.texts, isIt) && std::ranges::none_of(EngineTexts(), isIt))
            Fault(where + ": text", id, "does not exist");
    }
    void CheckWhen(const When& when, const std::string& where) {
        for (const Condition& condition : when.conditions) Expect({condition.parameter}, where);
    }

    void CheckParameter(const Parameter& row) {
        const std::string where = "parameter " + std::to_string(row.id);
        const Parameter::Details& details = row.details;
        // A number other than 0 is the id of the parameter that holds the unit.
        if (details.unit.number != 0) Expect({static_cast<DWORD>(details.unit.number)}, where);
        // Up to 15 this is the number of decimals itself, above that the id of a parameter: 2 is
        // not looked up, 1200 has to exist.
        if (details.decimals > 15) Expect({details.decimals}, where);

        const bool isText = row.type == VT_BSTR || row.type == ByteArray;
        // A start value of 0 cannot be told from none, so a text parameter with a plain 0 passes.
        const bool hasStart = details.start.text || details.start.number != 0;
        if (hasStart && isText != (details.start.text != nullptr)) {
            Fault(where + ": start value of another type");
        }
        if (row.type == ByteArray && details.start.text && !IsHex(details.start.text)) {
            Fault(where + ": start value is no hexadecimal text");
        }
        // A row for several parameters needs a digit in its name, as otherwise they would all have
        // the same one.
        if (details.count > 1 && !std::strpbrk(row.name, "0123456789")) {
            Fault(where + ": no number in the name that could count up");
        }
        const auto [min, max] = details.limits;
        if (min > max) Fault(where + ": minimum above maximum");
        // Equal limits, such as 0 and 0, mean that there are none. With real ones a missing start
        // value counts as 0: limits of 1 to 10 without a start are a fault.
        if (!isText && min < max && (details.start.number < min || details.start.number > max)) {
            Fault(where + ": start value outside the limits");
        }
    }

    // Each parameter has one place in each direction, inside the data of its command.
    void CheckAddresses(std::span<const Command> commands) {
        // New for each call, so the addresses of a variant may move a parameter that the general
        // commands have placed already. Two places within one list are still a fault.
        std::set<std::pair<DWORD, Service>> placed;
        const auto place = [&](DWORD id, const Command& command) {
            Expect({id}, NameOf(command));
            if (!placed.emplace(id, command.service).second) {
                Fault(NameOf(command) + ": parameter", id, "has two addresses");
            }
        };
        for (const Command& row : commands) {
            // The rows of a variant carry only addresses of their own; the length of the data
            // comes from the general command with the same number and service, which therefore has
            // to exist.
            const auto found = m_commands.find({row.number, row.service});
            if (found == m_commands.end()) {
                Fault(NameOf(row) + " does not exist");
                continue;
            }
            const Command::Details& details = found->second->details;
            // The command may state its length in any of three ways, and the largest counts.
            const int length = std::max({found->second->triggerBytes, details.length, details.dataBytes});
            for (const BYTE unit : row.details.units)
                if (unit >= length) Fault(NameOf(row) + ": byte", unit, "is outside its data");
            if (row.trigger) place(row.trigger, row);
            for (const Field& field : row.fields) {
                // A field of bits may give 0 as its bytes but still takes up one: in data of 4
                // bytes, such a field at byte 4 ends at 5 and is outside.
                const int bytes = field.details.bits ? std::max<int>(field.bytes, 1) : field.bytes;
                if (field.byte + bytes > length) {
                    Fault(NameOf(row) + ": byte", field.byte, "is outside its data");
                }
                ForEachId(field.parameters, [&](DWORD id) { place(id, row); });
            }
        }
        // Collects the places from all calls for CheckSelections. When that runs, only the general
        // commands have been entered.
        m_placed.merge(placed);
    }

    void CheckSelections(const Command& command) {
        const std::string where = NameOf(command);
        const Command::Details& details = command.details;
        if (details.request) Expect({details.request}, where);
        if (details.always) Expect({details.always}, where);
        for (const FilledByte& filled : details.filled) {
            if (filled.parameter) Expect({filled.parameter}, where);
        }
        for (const KeptBytes& kept : details.kept) {
            const auto read = m_commands.find({kept.readCommand, Read});
            // The bytes to keep must lie within the answer of the read command: 4 bytes from byte
            // 2 on need at least 6.
            if (read == m_commands.end() || kept.from + kept.bytes > read->second->triggerBytes)
                Fault(where + ": no such bytes to keep in command", kept.readCommand, "");
        }
        for (const Selection& selection : command.selections) {
            // The answer's bytes alone choose a selection.
            if (selection.details.on.conditions.size() != 0) Fault(where + ": a selection has conditions");
            // The data of a selection must be hexadecimal, and the command must either have a
            // parameter for the request or have no trigger.
            if (selection.data && !(IsHex(selection.data) && (details.request || !command.trigger))) {
                Fault(where + ": no request data: " + selection.data);
            }
            for (const DWORD id : selection.parameters) {
                for (DWORD n = 0; n < selection.details.count; ++n) {
                    // The place must be in the same direction: an address in a read command does
                    // not help a selection of a write command.
                    if (!m_placed.count({id + n, command.service})) {
                        Fault(where + ": parameter", id + n, "has no address");
                    }
                }
            }
        }
    }

    void CheckRelations(std::span<const Relation> relations) {
        for (const Relation& row : relations) {
            const std::string where = "relation of " + std::to_string(row.source);
            Expect({row.source}, where);
            for (const DWORD target : row.targets) {
                // The targets of a page tree are page numbers; those of the other kinds are
                // parameters, in runs of the row's count.
                if (row.kind != PageTree) {
                    Expect({Ids(target, row.count)}, where);
                } else if (!FindMenuEntry(m_tables, PageNumber(target))) {
                    Fault(where + ": page", target, "does not exist");
                }
            }
        }
    }

    // Without the relation nobody would apply the rule when its source changes.
    void CheckRelated(const Rule& rule, RelationKind kind, DWORD source) {
        // A source of 0 stands for "none" and passes, so the caller can hand over countedBy
        // without asking first.
        ForEachId(rule.parameters, [&](DWORD id) {
            const auto tells = [&](const Relation& row) {
                return row.source == source && row.kind == kind && row.Has(id);
            };
            if (source && std::ranges::none_of(m_tables.relations, tells))
                Fault("rule: parameter", id, ("lacks a relation of " + std::to_string(source)).c_str());
        });
    }

    // chosen: the data must be those of a selection, where the command has any.
    void CheckRequests(std::span<const Request> requests, Service service, const std::string& where,
                       bool chosen = true) {
        for (const Request& row : requests) {
            CheckWhen(row.when, where);
            if (row.details.countedBy) Expect({row.details.countedBy}, where);
            Expect(row.details.ends, where);
            const auto found = m_commands.find({row.command, service});
            if (found == m_commands.end()) {
                Fault(where + ": command", row.command, "does not exist");
                continue;
            }
            const Command& command = *found->second;
            // A request without data needs no more than an existing command.
            if (!row.data) continue;
            const auto& selections = command.selections;
            // The first selection tells for the whole command whether its selections are chosen by
            // request data.
            const bool asked = selections.size() != 0 && selections.begin()->data;
            if (!IsHex(row.data) || !command.details.request ||
                (chosen && asked &&
                 std::none_of(selections.begin(), selections.end(), [&](const Selection& selection) {
                     return selection.data == std::string_view(row.data);
                 }))) {
                Fault(where + ": " + NameOf(command) + " does not know the request " + row.data);
            }
        }
    }

    void CheckPagesAndRules() {
        for (const MenuEntry& page : m_tables.menu) {
            const std::string where = "page " + std::to_string(page.id);
            // The search by id must come back to this very entry; if it finds another one, the id
            // is in use twice.
            if (FindMenuEntry(m_tables, page.id) != &page) Fault(where + " is defined twice");
            CheckWhen(page.offered, where);
            CheckRequests(page.reads, Read, where);
        }
        // Availability and editability rules are applied when a source changes, so besides the
        // parameters themselves, the relation from each condition and from the count is required.
        for (const RelationKind kind : {Availability, Editability}) {
            for (const Rule& rule : kind == Availability ? m_tables.available : m_tables.editable) {
                Expect(rule.parameters, "rule");
                CheckWhen(rule.when, "rule");
                if (rule.countedBy) Expect({rule.countedBy}, "rule");
                CheckRelated(rule, kind, rule.countedBy);
                for (const Condition& condition : rule.when.conditions)
                    CheckRelated(rule, kind, condition.parameter);
            }
        }
        // Here the parameters and conditions must exist, but no relation is asked for.
        for (const Rule& rule : m_tables.named) {
            Expect(rule.parameters, "rule");
            CheckWhen(rule.when, "rule");
        }
        Expect(m_tables.trimmedTexts, "trimmed texts");
        Expect(m_tables.refreshedFloats, "refreshed floats");
        Expect({m_tables.variantParameter}, "variants");
        // A single variant needs nothing to tell it apart.
        if (!m_tables.variantParameter && m_tables.variants.size() > 1) {
            Fault("variants: no parameter tells them apart");
        }
        for (const NamedChoices& row : m_tables.namedChoices) {
            Expect({row.parameter}, "named choices");
            CheckWhen(row.when, "named choices");
            for (const auto& [value, text] : row.choices) ExpectText(text, "named choices");
        }
    }

    void CheckMethod(const Method& row) {
        const std::string where = row.name;
        for (const Method::Preset& preset : row.presets) Expect({preset.parameter}, where);
        // A method that follows a page has no command of its own; any other must have exactly one.
        if (row.command.size() != (row.details.followsPage ? 0u : 1u)) Fault(where + ": its command");
        CheckRequests(row.command, Write, where);
        CheckRequests(row.reads, Read, where);
        CheckRequests(row.details.first, Read, where);
        // The end condition and the text shown until then belong together: both or neither.
        if ((row.details.end.size() != 0) != (row.details.shownMeanwhile != 0)) Fault(where + ": its end");
        CheckWhen(row.details.when, where);
        // The text for a failure is required, while the texts in the next loop may be 0 for none.
        ExpectText(row.failedText, where);
        for (const UINT text : {row.doneText, row.details.changedText, row.details.shownMeanwhile})
            if (text) ExpectText(text, where);
        for (const UINT text : row.details.questions) ExpectText(text, where);
        if (row.details.waitText) ExpectText(row.details.waitText, where);
    }

    void CheckVariant(const Variant& variant) {
        const std::string where = std::string("variant ") + variant.text;
        ExpectText(variant.wrongDeviceText, where);
        for (const Condition& condition : variant.identity) Expect({condition.parameter}, where);
        for (const Setup& row : variant.setup) {
            Expect({Ids(row.parameter, row.count)}, where);
            // Only a unit given as a number refers to a parameter; one given as text stands for
            // itself.
            if (row.column == Column::Unit && !row.value.text) {
                Expect({static_cast<DWORD>(row.value.number)}, where);
            }
        }
        CheckAddresses(variant.addresses);
        CheckRelations(variant.relations);
        for (const DocumentGroup& group : variant.documentation) {
            ExpectText(group.title, where);
            Expect(group.parameters, where);
            Expect(group.points, where);
            if (group.countedBy) Expect({group.countedBy}, where);
            CheckWhen(group.when, where);
            // Names may be missing altogether, but if there are some, each point needs one.
            if (group.names.size() && group.names.size() != group.points.size())
                Fault(where + ": some points of a heading have no names");
        }
    }

    const DeviceTables& m_tables;
    // Every single id, with the runs of the parameter rows written out.
    std::set<DWORD> m_ids;
    std::map<std::pair<BYTE, Service>, const Command*> m_commands;
    // The parameters that have an address, separately for reading and writing.
    std::set<std::pair<DWORD, Service>> m_placed;
    std::vector<std::string> m_faults;
};

}  // namespace

// An empty list means that none of the checks found anything. The texts are independent of the
// tables, which need to last only for the call.
std::vector<std::string> FaultsOf(const DeviceTables& tables) {
    return Checker(tables).Run();
}
