#pragma once

// Schemas in the XML-Data format, as tables that a document is checked against.

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/xml/datatypes.h"
#include "platform/xml/tree.h"

// A name in a schema: a type of the schema itself, or with `uri` one of the schema of that namespace.
struct SchemaName {
    std::string uri;
    std::string name;
};

struct AttributeType {
    XmlTypeCheck check = nullptr;
    std::vector<std::string> values;  // of an enumeration
    bool isRequired = false;
    std::optional<std::string> defaultValue;
};

// An attribute that an element can have. What is not said here is as its type says.
struct AttributeUse {
    SchemaName type;
    std::shared_ptr<const AttributeType> own;  // declared inside the element type
    std::optional<bool> isRequired;
    std::optional<std::string> defaultValue;
};

enum class Order { kSequence, kOne, kMany };

// A part of an element's content: an element by name or, without a name, a group of parts.
struct ContentPart {
    SchemaName element;
    Order order = Order::kSequence;
    std::vector<ContentPart> parts;
    bool isOptional = false;
    bool isRepeated = false;
};

struct ElementType {
    bool isOpen = true;  // other elements and attributes may stand among those listed
    bool hasText = true;
    bool hasElements = true;
    XmlTypeCheck check = nullptr;
    std::vector<std::string> values;
    std::vector<AttributeUse> attributes;
    ContentPart content;
};

struct NameHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
};
template <class Value>
using NameMap = std::unordered_map<std::string, Value, NameHash, std::equal_to<>>;

struct Schema {
    NameMap<ElementType> elements;
    NameMap<std::shared_ptr<const AttributeType>> attributes;
};

// Reads a schema file. Files that many objects load are kept as one table, as long as any uses it.
std::optional<XmlError> LoadSchema(const std::filesystem::path& path, std::shared_ptr<const Schema>& schema);

// Schemas by namespace.
using SchemaMap = std::map<std::string, std::shared_ptr<const Schema>, std::less<>>;

// Checks a loaded document and adds the attributes that its schemas give a default. Elements and attributes
// of other than "x-schema:" namespaces are passed over. A schema that is missing is XML_E_RESOURCE_NOT_FOUND
// with its namespace in the reason.
std::optional<XmlError> ValidateTree(XmlTree& tree, const SchemaMap& schemas);
