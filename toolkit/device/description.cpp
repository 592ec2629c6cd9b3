/*
 * Turns the tables of a device into a sorted list of parameters with the XML text of their
 * addresses and relations, and tells where a value sits in which command. The constructor expands
 * the parameter rows first, because addresses are kept by a parameter's position in that list. It
 * then fills m_layouts[0] from the common commands and adds one layout per variant, each made from
 * a copy of the first. Lookups go from id to position with IndexOf and from variant to layout with
 * LayoutOf, so the list must keep its order afterwards.
 */
#include "toolkit/include/DeviceDescription.h"

#include <algorithm>
#include <set>

using namespace tables;

namespace {

// The name of the n-th parameter of a counted row: its last number counts up.
std::string CountedName(std::string name, DWORD n) {
    if (n == 0) return name;
    // Without a digit, npos + 1 wraps to 0 and stoul throws on the empty part, so the name of a
    // counted row needs a number.
    const size_t end = name.find_last_of("0123456789") + 1;
    size_t begin = end;
    while (begin > 0 && name[begin - 1] >= '0' && name[begin - 1] <= '9') --begin;
    // With n = 2, "T1 Point 9 X" becomes "T1 Point 11 X". Leading zeros are not kept: "X01" with n
    // = 1 gives "X2".
    const auto number = std::stoul(name.substr(begin, end - begin)) + n;
    return name.replace(begin, end - begin, std::to_string(number));
}

std::string Attribute(const char* name, const std::string& value) {
    return std::string(" ") + name + "=\"" + value + "\"";
}

std::string AddressElement(const char* service, const DeviceDescription::Address& address) {
    const Command& command = *address.command;
    const std::string transaction =
        address.transaction ? Attribute("transaction", address.transaction) : std::string();
    const std::string length = command.service == Write
                                   ? Attribute("commandLength", std::to_string(address.commandLength))
                                   : std::string();

    std::string position = Attribute("byteOffset", std::to_string(address.byte));
    // The byte length is left out only for a pure bit field: bytes 0 and bits 4 give just
    // bitLength="4", while bytes 0 and bits 0 still give byteLength="0".
    if (address.bytes || !address.bits) position += Attribute("byteLength", std::to_string(address.bytes));
    if (address.bit) position += Attribute("bitOffset", std::to_string(address.bit));
    if (address.bits) position += Attribute("bitLength", std::to_string(address.bits));

    return "<HARTAddress" + Attribute("service", service) +
           Attribute("command", std::to_string(command.number)) +
           (command.details.lengthFirst ? length + transaction : transaction + length) + "><PduPosition" +
           position + "/></HARTAddress>";
}

std::u16string AddressText(const DeviceDescription::Address& read, const DeviceDescription::Address& write) {
    // AddressElement dereferences the command, so a side without one must be left out. With
    // neither side the text is empty, not an element without content.
    if (!read.command && !write.command) return {};
    return ToUtf16("<AddressInformation><Protocol id=\"036D1498-387B-11D4-86E1-00E0987270B9\">" +
                   (read.command ? AddressElement("read", read) : std::string()) +
                   (write.command ? AddressElement("write", write) : std::string()) +
                   "</Protocol></AddressInformation>");
}

// The text of all rows of one source; empty when there is none.
std::u16string RelationText(std::span<const Relation> relations, DWORD source) {
    std::string text;
    for (const Relation& row : relations) {
        if (row.source != source) continue;
        // The bracket opens before the targets are looked at, so a source whose targets are all
        // skipped gives "relation()" and not an empty text.
        if (text.empty()) text = "relation(";
        for (DWORD n = 0; n < row.count; ++n) {
            // The targets of one step stay together: kind 3, targets 10 and 20 and count 2 give
            // "relation(3,10,3,20,3,11,3,21)".
            for (const DWORD target : row.targets) {
                if (!target && row.kind != PageTree) continue;
                if (text.back() != '(') text += ',';
                text += std::to_string(row.kind) + ',' + std::to_string(target + n);
            }
        }
    }
    return text.empty() ? std::u16string() : ToUtf16(text + ")");
}

// What tells the rows of a table apart; 0: of a parameter that this library does not have
DWORD KeyOf(const tables::Parameter& row) {
    return row.id;
}
DWORD KeyOf(const Relation& row) {
    return row.source;
}
DWORD KeyOf(const SideEffect& row) {
    // There is room for eight moments per parameter: parameter 5 with moment 3 gives 43. A moment
    // of 8 would run into the keys of parameter 6.
    return row.parameter ? row.parameter * 8 + row.moment : 0;
}
DWORD KeyOf(const Command& row) {
    // The leading 1 keeps command 0 from getting the key 0, with which Joined would drop it.
    return 1 + row.number * 2 + row.service;
}
DWORD KeyOf(const ResourceString& row) {
    return row.id;
}
std::string_view KeyOf(const Method& row) {
    return row.name;
}

}  // namespace

template <class Row>
Joined<Row>::Joined(std::initializer_list<std::span<const Row>> tables) {
    using Key = decltype(KeyOf(std::declval<Row>()));
    for (const std::span<const Row> table : tables) {
        std::set<Key> keys;
        for (const Row& row : table) keys.insert(KeyOf(row));
        std::erase_if(m_rows, [&](const Row& row) { return keys.count(KeyOf(row)) != 0; });
        // Old rows are erased before these are added, so rows that share a key within one table
        // all stay. Two relations of source 7 are both kept, but a single one in a later table
        // replaces them both.
        std::copy_if(table.begin(), table.end(), std::back_inserter(m_rows),
                     [](const Row& row) { return KeyOf(row) != Key(); });
    }
}

// The constructor and the KeyOf overloads are defined in this source, so a further row type needs
// an overload above and an instantiation here.
template class tables::Joined<tables::Parameter>;
template class tables::Joined<Relation>;
template class tables::Joined<SideEffect>;
template class tables::Joined<Command>;
template class tables::Joined<ResourceString>;
template class tables::Joined<Method>;

DeviceDescription::DeviceDescription(const DeviceTables& tables) : m_tables(tables) {
    AddParameters();

    // Entry i of a layout belongs to m_parameters[i], hence the size.
    m_layouts.push_back({std::vector<Addresses>(m_parameters.size()), {}});
    AddAddresses(m_layouts[0], tables.commands);
    for (size_t i = 0; i < m_parameters.size(); ++i) {
        const Addresses& addresses = m_layouts[0].addresses[i];
        m_parameters[i].address = AddressText(addresses.read, addresses.write);
        m_parameters[i].relations = RelationText(tables.relations, m_parameters[i].id);
    }

    // Variant i lands at position i + 1, which LayoutOf counts on.
    for (const Variant& variant : tables.variants) m_layouts.push_back(MakeLayout(variant));
}

void DeviceDescription::AddParameters() {
    for (const tables::Parameter& row : m_tables.parameters) {
        // Id 100 with count 3 gives the parameters 100, 101 and 102, which all point to the same
        // row, so the table must outlive them. A count of 0 gives none.
        for (DWORD n = 0; n < row.details.count; ++n) {
            m_parameters.push_back({row.id + n, &row, ToUtf16(CountedName(row.name, n)), {}, {}});
        }
    }
    // The binary search in IndexOf needs this order, and ids that are unique over all rows.
    std::sort(m_parameters.begin(), m_parameters.end(),
              [](const Parameter& a, const Parameter& b) { return a.id < b.id; });
}

void DeviceDescription::AddAddresses(Layout& layout, std::span<const Command> commands) {
    for (const Command& row : commands) {
        // The address points to the row of the common table even when the command comes from a
        // variant. Without a counterpart there it has no command and counts as no address.
        const Command* command = FindCommand(row.number, row.service);
        const auto put = [&](DWORD id, Address address) {
            address.command = command;
            Addresses& addresses = layout.addresses[IndexOf(id)];
            (row.service == Read ? addresses.read : addresses.write) = address;
        };

        if (row.trigger) {
            put(row.trigger, {.transaction = row.details.transaction,
                              .commandLength = row.details.length,
                              .bytes = row.triggerBytes});
        }
        for (const Field& field : row.fields) {
            const Field::Details& details = field.details;
            const Address address{.transaction = details.transaction,
                                  .commandLength = details.length ? details.length : row.details.length,
                                  .byte = field.byte,
                                  .bytes = field.bytes,
                                  .bit = details.bit,
                                  .bits = details.bits};
            // The last field for an id and direction wins. The ids must be known parameters, since
            // put uses the position from IndexOf as it is.
            ForEachId(field.parameters, [&](DWORD id) { put(id, address); });
        }
    }
}

DeviceDescription::Layout DeviceDescription::MakeLayout(const Variant& variant) {
    Layout layout = m_layouts[0];

    // A parameter that has an address of its own here loses those of the dictionary.
    std::set<size_t> replaced;
    // Triggers are not collected: one in a variant overwrites the address of its own direction and
    // gets no replaced text.
    for (const Command& command : variant.addresses) {
        for (const Field& field : command.fields) {
            ForEachId(field.parameters, [&](DWORD id) { replaced.insert(IndexOf(id)); });
        }
    }
    // Both directions are cleared, so a variant that gives only a read address leaves no write
    // address. This has to come before AddAddresses, or the new ones would be lost.
    for (const size_t index : replaced) layout.addresses[index] = {};
    AddAddresses(layout, variant.addresses);
    for (const size_t index : replaced) {
        const Addresses& addresses = layout.addresses[index];
        layout.replaced.addresses.push_back(
            {m_parameters[index].id, AddressText(addresses.read, addresses.write)});
    }

    std::set<DWORD> sources;
    for (const Relation& row : variant.relations) sources.insert(row.source);
    for (const DWORD source : sources) {
        layout.replaced.relations.push_back({source, RelationText(variant.relations, source)});
    }
    return layout;
}

Variants DeviceDescription::VariantOf(std::u16string_view text) const {
    // With a single variant and no parameter to tell it, the text does not matter.
    if (!m_tables.variantParameter && m_tables.variants.size() == 1) return FirstVariant;
    for (size_t i = 0; i < m_tables.variants.size(); ++i) {
        if (ToUtf16(m_tables.variants[i].text) == text) return i == 0 ? FirstVariant : SecondVariant;
    }
    return UnknownVariant;
}

const Variant* DeviceDescription::RowOf(Variants variant) const {
    const size_t index = variant == FirstVariant    ? 0
                         : variant == SecondVariant ? 1
                                                    : m_tables.variants.size();
    return index < m_tables.variants.size() ? &m_tables.variants[index] : nullptr;
}

size_t DeviceDescription::IndexOf(DWORD id) const {
    const auto found =
        std::lower_bound(m_parameters.begin(), m_parameters.end(), id,
                         [](const Parameter& parameter, DWORD id) { return parameter.id < id; });
    // The search stops at the first id that is not smaller: among 10 and 20, 15 finds 20, so
    // equality must be checked. The size of the list means not found.
    if (found == m_parameters.end() || found->id != id) return m_parameters.size();
    return static_cast<size_t>(found - m_parameters.begin());
}

const DeviceDescription::Parameter* DeviceDescription::Find(DWORD id) const {
    const size_t index = IndexOf(id);
    return index < m_parameters.size() ? &m_parameters[index] : nullptr;
}

const DeviceDescription::Layout& DeviceDescription::LayoutOf(Variants variant) const {
    const size_t index = variant == FirstVariant ? 1 : variant == SecondVariant ? 2 : 0;
    // An unknown variant, or one the device does not have, gets the common layout, whose replaced
    // texts are empty.
    return m_layouts[index < m_layouts.size() ? index : 0];
}

const DeviceDescription::ReplacedTexts& DeviceDescription::ReplacedBy(Variants variant) const {
    return LayoutOf(variant).replaced;
}

const DeviceDescription::Address& DeviceDescription::AddressOf(DWORD id, Service service,
                                                               Variants variant) const {
    static const Address none;
    const size_t index = IndexOf(id);
    if (index == m_parameters.size()) return none;
    const Addresses& addresses = LayoutOf(variant).addresses[index];
    return service == Read ? addresses.read : addresses.write;
}

std::optional<BYTE> DeviceDescription::Address::UnitByte() const {
    std::optional<BYTE> last;
    // The last unit in list order that lies before the value counts, so units should be listed in
    // rising order. With units at 0 and 5, a value at byte 6 gets 5, one at byte 3 gets 0 and one
    // at byte 0 gets none.
    if (command)
        for (const BYTE unit : command->details.units)
            if (unit < byte) last = unit;
    return last;
}

const Command* DeviceDescription::FindCommand(BYTE number, Service service) const {
    for (const Command& command : m_tables.commands) {
        if (command.number == number && command.service == service) return &command;
    }
    return nullptr;
}
