/*
 * Reads schema files in the XML-Data format into tables and shares the tables that are in use.
 * LoadSchema looks a path up in a map and, when the file has changed or its table is gone, lets
 * ReadSchema read, check and parse the text before SchemaReader turns the tree into a Schema.
 * Errors met in the tree are thrown as XmlError and caught in ReadSchema, so callers get them as
 * return values. The tables copy the strings they need, because the tree ends with ReadSchema.
 */
#include "platform/xml/schema.h"

#include <sys/stat.h>

#include <algorithm>
#include <mutex>
#include <tuple>

#include "platform/xml/dom.h"
#include "platform/xml/source.h"

namespace {

// Schema files may write their own names with a prefix.
bool IsNamed(pugi::xml_node node, std::string_view name) {
    return BaseName(node.name()) == name;
}

// Runs of blanks count as one separator, and blanks at either end add no empty word: " a  b "
// gives "a" and "b".
std::vector<std::string> Words(std::string_view text) {
    std::vector<std::string> words;
    while (true) {
        const std::size_t start = text.find_first_not_of(" \t\r\n");
        if (start == std::string_view::npos) return words;
        text.remove_prefix(start);
        // The last word may have no blank after it. The search then gives npos, which is cut to
        // the length that is left, as remove_prefix must not go past the end.
        const std::size_t end = std::min(text.find_first_of(" \t\r\n"), text.size());
        words.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
    }
}

class SchemaReader {
public:
    explicit SchemaReader(XmlTree& tree) : m_tree(tree) {}

    std::shared_ptr<const Schema> Read() {
        const pugi::xml_node root = m_tree.DocumentElement();
        if (!IsNamed(root, "Schema")) Fail(root, "A schema begins with the element 'Schema'.");
        auto schema = std::make_shared<Schema>();
        for (const pugi::xml_node node : root.children()) {
            if (IsNamed(node, "AttributeType")) {
                // When a name is declared twice, the later declaration replaces the earlier one.
                schema->attributes[NameOf(node)] = ReadAttributeType(node);
            } else if (IsNamed(node, "ElementType")) {
                schema->elements[NameOf(node)] = ReadElementType(node);
            }
        }
        return schema;
    }

private:
    [[noreturn]] void Fail(pugi::xml_node node, std::string reason) const {
        throw XmlError{XML_E_INVALID, m_tree.PlaceInText(node.name()), std::move(reason)};
    }

    std::string NameOf(pugi::xml_node node) const {
        const std::string name = node.attribute("name").value();
        if (!IsXmlName(name)) Fail(node, "The type has no name.");
        return name;
    }

    // Splits a type name at its first colon. "item" gives an empty URI, which means this schema;
    // "p:item" gives "item" with the URI that p stands for at this node, so the same prefix may
    // differ between nodes.
    SchemaName Reference(pugi::xml_node node) const {
        const std::string_view type = node.attribute("type").value();
        const std::size_t colon = type.find(':');
        if (type.empty()) Fail(node, "The attribute 'type' is missing.");
        if (colon == std::string_view::npos) return {"", std::string(type)};
        const char* uri = NamespaceOf(node, type.substr(0, colon));
        if (!uri) Fail(node, "The prefix of '" + std::string(type) + "' is not declared.");
        return {uri, std::string(type.substr(colon + 1))};
    }

    // The data type stands on the node itself or on a "datatype" element in it.
    template <class Type>
    void ReadDataType(pugi::xml_node node, Type& type) const {
        // The node comes first and the "datatype" element second, so what the element says wins.
        // Without such an element the second source is a null node, which has no attributes.
        for (const pugi::xml_node source :
             {node, node.find_child([](pugi::xml_node child) { return IsNamed(child, "datatype"); })}) {
            for (const pugi::xml_attribute attribute : source.attributes()) {
                const std::string_view name = attribute.name();
                // Only a name with a prefix, such as "dt:type", speaks of the data type. The
                // prefix itself is not compared.
                if (name.find(':') == std::string_view::npos) continue;
                if (BaseName(name) == "type") type.check = FindXmlType(attribute.value());
                if (BaseName(name) == "values") type.values = Words(attribute.value());
            }
        }
    }

    std::shared_ptr<const AttributeType> ReadAttributeType(pugi::xml_node node) const {
        AttributeType type;
        ReadDataType(node, type);
        type.isRequired = ChoiceOf(node, "required", {"no", "yes"}) == 1;
        type.defaultValue = DefaultOf(node);
        return std::make_shared<const AttributeType>(std::move(type));
    }

    // Keeps a missing default apart from an empty one: default="" gives an empty string, no
    // attribute gives nullopt.
    static std::optional<std::string> DefaultOf(pugi::xml_node node) {
        const pugi::xml_attribute attribute = node.attribute("default");
        return attribute ? std::optional<std::string>(attribute.value()) : std::nullopt;
    }

    // The position of an attribute's value in a list; the first when the attribute is missing.
    std::size_t ChoiceOf(pugi::xml_node node, const char* name,
                         std::initializer_list<std::string_view> values) const {
        const pugi::xml_attribute attribute = node.attribute(name);
        if (!attribute) return 0;
        const auto found = std::ranges::find(values, attribute.value());
        // An attribute that is present must hold one of the listed values exactly; even an empty
        // value fails.
        if (found == values.end()) Fail(node, "The value of '" + std::string(name) + "' is not allowed.");
        return static_cast<std::size_t>(found - values.begin());
    }

    ElementType ReadElementType(pugi::xml_node node) const {
        ElementType type;
        ReadDataType(node, type);
        // The positions are mixed 0, eltOnly 1, textOnly 2 and empty 3, and the two flags below
        // are computed from them. A change to this list must change those tests too.
        const std::size_t content = ChoiceOf(node, "content", {"mixed", "eltOnly", "textOnly", "empty"});
        type.hasText = content == 0 || content == 2;
        type.hasElements = content <= 1;
        type.isOpen = ChoiceOf(node, "model", {"open", "closed"}) == 0;
        type.content = ReadGroup(node);
        // This comes after ReadGroup, so a wrong "order" is still reported although its value is
        // replaced here.
        if (content == 0) type.content.order = Order::kMany;  // among texts any order will do
        // The inner types are collected in a pass of their own, so that an "attribute" may stand
        // before the "AttributeType" it refers to.
        NameMap<std::shared_ptr<const AttributeType>> own;
        for (const pugi::xml_node child : node.children()) {
            if (IsNamed(child, "AttributeType")) own[NameOf(child)] = ReadAttributeType(child);
        }
        for (const pugi::xml_node child : node.children()) {
            if (!IsNamed(child, "attribute")) continue;
            AttributeUse use{Reference(child), nullptr, std::nullopt, DefaultOf(child)};
            // Left unset when the schema does not say, so that the type's own setting counts. A
            // plain "no" is stored as false and is not the same.
            if (child.attribute("required")) use.isRequired = ChoiceOf(child, "required", {"no", "yes"}) == 1;
            // Only a name without a namespace can mean an inner type. When none is found, `own`
            // stays null and the name alone is kept.
            if (const auto found = own.find(use.type.name); use.type.uri.empty() && found != own.end()) {
                use.own = found->second;
            }
            type.attributes.push_back(std::move(use));
        }
        return type;
    }

    // The content that an element type or a group lists.
    ContentPart ReadGroup(pugi::xml_node node) const {
        ContentPart group;
        // The cast relies on the list standing in the order of the enum: seq is kSequence, one is
        // kOne, many is kMany.
        group.order = static_cast<Order>(ChoiceOf(node, "order", {"seq", "one", "many"}));
        for (const pugi::xml_node child : node.children()) {
            const bool isElement = IsNamed(child, "element");
            if (!isElement && !IsNamed(child, "group")) continue;
            ContentPart part = isElement ? ContentPart{Reference(child)} : ReadGroup(child);
            // The first value is the one for a missing attribute, so a part without minOccurs and
            // maxOccurs must appear exactly once.
            part.isOptional = ChoiceOf(child, "minOccurs", {"1", "0"}) == 1;
            part.isRepeated = ChoiceOf(child, "maxOccurs", {"1", "*"}) == 1;
            group.parts.push_back(std::move(part));
        }
        return group;
    }

    XmlTree& m_tree;
};

std::optional<XmlError> ReadSchema(const std::filesystem::path& path, std::shared_ptr<const Schema>& schema) {
    std::string text;
    // The order matters: the parser gets only text that passed the syntax check, which also limits
    // the nesting and with it the recursion of ReadGroup.
    if (auto error = ReadXmlFile(path, text)) return error;
    if (auto error = CheckXmlSyntax(text)) return error;
    XmlTree tree(XmlTree::kDocument);
    if (auto error = tree.Load(std::move(text))) return error;
    try {
        schema = SchemaReader(tree).Read();
        return std::nullopt;
    } catch (XmlError& error) {
        return std::move(error);
    }
}

// What tells whether a file is still the one that was read.
using FileState = std::tuple<dev_t, ino_t, off_t, time_t, long>;

// A file that cannot be examined gives all zeros, the same as the state of a new entry. That does
// no harm, as such an entry has no table to hand out.
FileState StateOf(const std::filesystem::path& path) {
    struct stat status {};
    if (stat(path.c_str(), &status) != 0) return {};
    return {status.st_dev, status.st_ino, status.st_size, status.st_mtim.tv_sec, status.st_mtim.tv_nsec};
}

}  // namespace

// The lock is held while a file is read, so threads that ask for the same file at once do not each
// build a table.
std::optional<XmlError> LoadSchema(const std::filesystem::path& path, std::shared_ptr<const Schema>& schema) {
    struct Entry {
        FileState state;
        std::weak_ptr<const Schema> schema;
    };
    static std::mutex lock;
    // Never deleted, so the map can still be used while static objects are destroyed at exit.
    static auto* loaded = new std::map<std::filesystem::path, Entry>;

    std::lock_guard guard(lock);
    // Taken before the file is read. If the file changes in between, the older state is stored and
    // the next call reads it again.
    const FileState state = StateOf(path);
    Entry& entry = (*loaded)[path];
    // The map holds only weak pointers, so a table lives as long as its users and lock() gives
    // null after the last one.
    schema = entry.state == state ? entry.schema.lock() : nullptr;
    if (schema) return std::nullopt;
    auto error = ReadSchema(path, schema);
    // After an error the stored pointer is empty, so a failure is not remembered and the next call
    // tries again.
    entry = {state, schema};
    return error;
}
