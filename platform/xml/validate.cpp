/*
 * Checks a loaded tree against the schemas that its "x-schema:" namespaces name, and fills in
 * default attributes on the way. Validator walks the elements from the outside in, with the
 * namespace declarations in force on a stack, and looks up the type of each element whose
 * namespace is a schema. Attributes come first, then ContentCheck matches the child elements
 * against the content model, then the children are visited. The first fault is thrown from where
 * it is found and becomes the result of Run. Positions are computed from name pointers, so the
 * names must still be those that Load left in the text.
 */
#include <algorithm>

#include "platform/xml/dom.h"
#include "platform/xml/schema.h"

namespace {

bool IsSchemaNamespace(std::string_view uri) {
    return uri.starts_with("x-schema:");
}

// An element among its siblings, as the content of its parent sees it.
struct Child {
    std::string_view uri;
    pugi::xml_node node;
};

// Matches a list of children against nested parts: a call takes the index to start at and answers
// the index behind what it took. Parts take all they can and give nothing back, so a repeated item
// followed by a single item fits no list of items alone. The children, `home` and the names in the
// schema are only referred to and have to outlive the check. Use one for each element, as the
// furthest attempt is kept between calls.
class ContentCheck {
public:
    // `home` is the namespace of the schema that lists the content.
    ContentCheck(const std::vector<Child>& children, std::string_view home)
        : m_children(children), m_home(home) {}

    // Matches as much as fits, and answers the position behind it; nothing when the part does not fit there.
    std::optional<std::size_t> Match(const ContentPart& part, std::size_t at) {
        std::optional<std::size_t> end = MatchOnce(part, at);
        // An optional part that is absent takes nothing and succeeds at the same place.
        if (!end) return part.isOptional ? std::optional(at) : std::nullopt;
        // For a repeated item and the children item, item, note, `end` goes from 1 to 2, and the
        // failed try at 2 leaves 2 as the answer.
        while (part.isRepeated && *end < m_children.size()) {
            const auto next = MatchOnce(part, *end);
            // A group can fit without taking a child, and repeating that would never end.
            if (!next || *next == *end) break;
            end = next;
        }
        return end;
    }

    // The name that was wanted where the furthest attempt ended, for the report.
    std::size_t Furthest() const { return m_furthest; }
    std::string_view Wanted() const { return m_wanted; }

private:
    std::optional<std::size_t> MatchOnce(const ContentPart& part, std::size_t at) {
        // A part with an element name is a leaf, one without is a group. The last kind of group
        // cannot fail: it steps on until no part takes a child, and may answer `at` unchanged.
        if (!part.element.name.empty()) return MatchElement(part.element, at);
        if (part.order == Order::kSequence) return MatchSequence(part, at);
        if (part.order == Order::kOne) return MatchOne(part, at);
        while (const auto next = MatchAny(part, at)) at = *next;
        return at;
    }

    std::optional<std::size_t> MatchElement(const SchemaName& wanted, std::size_t at) {
        if (at < m_children.size()) {
            const Child& child = m_children[at];
            // An element listed without a namespace belongs to the schema that lists it.
            const std::string_view uri = wanted.uri.empty() ? m_home : std::string_view(wanted.uri);
            if (child.uri == uri && BaseName(child.node.name()) == wanted.name) return at + 1;
        }
        // Only a position further on replaces the record, so of several names tried at one place
        // the first is reported. The test for an empty name lets a failure at 0 count. Failed
        // tries of optional parts are recorded as well.
        if (at > m_furthest || m_wanted.empty()) {
            m_furthest = at;
            m_wanted = wanted.name;
        }
        return std::nullopt;
    }

    std::optional<std::size_t> MatchSequence(const ContentPart& group, std::size_t at) {
        for (const ContentPart& part : group.parts) {
            // Each part starts where the one before it ended. A group without parts fits and takes
            // nothing.
            const auto next = Match(part, at);
            if (!next) return std::nullopt;
            at = *next;
        }
        return at;
    }

    // The first part that takes a child wins. A part that fits with nothing is only remembered, so
    // that a later one gets its chance: for a choice of optional a or b and the single child b, a
    // stays at 0 and b answers 1. Without children the answer is 0.
    std::optional<std::size_t> MatchOne(const ContentPart& group, std::size_t at) {
        bool mayBeEmpty = group.parts.empty();
        for (const ContentPart& part : group.parts) {
            const auto next = Match(part, at);
            if (next && *next > at) return next;
            mayBeEmpty = mayBeEmpty || next;
        }
        return mayBeEmpty ? std::optional(at) : std::nullopt;
    }

    // One step of a group whose parts stand in any order and number.
    std::optional<std::size_t> MatchAny(const ContentPart& group, std::size_t at) {
        for (const ContentPart& part : group.parts) {
            const auto next = Match(part, at);
            // A part that fits with nothing does not count as a step, or the loop in MatchOnce
            // would not end.
            if (next && *next > at) return next;
        }
        return std::nullopt;
    }

    const std::vector<Child>& m_children;
    const std::string_view m_home;
    std::size_t m_furthest = 0;
    std::string_view m_wanted;
};

class Validator {
public:
    Validator(XmlTree& tree, const SchemaMap& schemas) : m_tree(tree), m_schemas(schemas) {}

    std::optional<XmlError> Run() {
        // Only XmlError is turned into a result; std::bad_alloc, for one, passes through. A throw
        // leaves m_scope filled as it was at the fault, so a Validator serves for one run.
        try {
            Element(m_tree.DocumentElement());
            return std::nullopt;
        } catch (XmlError& error) {
            return std::move(error);
        }
    }

private:
    struct Declaration {
        std::string_view prefix;
        std::string_view uri;
    };

    // `place` must be a name from the loaded text, as its distance from the start of that text is
    // the reported position.
    [[noreturn]] void Fail(const char* place, std::string reason, HRESULT code = XML_E_INVALID) {
        throw XmlError{code, m_tree.PlaceInText(place), std::move(reason)};
    }

    std::string_view NamespaceOf(std::string_view prefix) const {
        // Searched from the back, where the innermost declarations are, so that they hide outer
        // ones of the same prefix. An undeclared prefix answers an empty namespace, which is not a
        // schema's.
        const auto found = std::find_if(m_scope.rbegin(), m_scope.rend(), [prefix](const Declaration& known) {
            return known.prefix == prefix;
        });
        return found == m_scope.rend() ? std::string_view() : found->uri;
    }

    // `place` is the name that led to the schema and gets the blame when the map does not have it.
    // This fault has a code of its own, apart from those of a document that breaks its schema.
    const Schema& SchemaOf(std::string_view uri, const char* place) {
        const auto found = m_schemas.find(uri);
        if (found == m_schemas.end())
            Fail(place, "The schema " + Quoted(uri) + " was not found.", XML_E_RESOURCE_NOT_FOUND);
        return *found->second;
    }

    void Element(pugi::xml_node node) {
        // Whatever this element pushes is taken off again at the end, so its siblings do not see
        // it.
        const std::size_t outside = m_scope.size();
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view name = attribute.name();
            if (name == "xmlns") m_scope.push_back({"", attribute.value()});
            if (name.starts_with("xmlns:")) m_scope.push_back({name.substr(6), attribute.value()});
        }
        // The element's own declarations are already on the stack, because it may use a prefix
        // that it declares itself.
        const std::string_view uri = NamespaceOf(PrefixOf(node.name()));
        if (IsSchemaNamespace(uri)) {
            const Schema& schema = SchemaOf(uri, node.name());
            const auto type = schema.elements.find(BaseName(node.name()));
            if (type == schema.elements.end()) {
                Fail(node.name(),
                     "The element " + Quoted(node.name()) + " is not declared in " + Quoted(uri) + ".");
            }
            Attributes(node, type->second, schema, uri);
            Content(node, type->second, uri);
        } else {
            ForeignAttributes(node);
        }
        // Children are visited under foreign elements too, so an element of a schema is checked
        // even when its parent belongs to none.
        for (const pugi::xml_node child : node.children()) {
            if (child.type() == pugi::node_element) Element(child);
        }
        m_scope.resize(outside);
    }

    const AttributeType& TypeOf(const AttributeUse& use, const Schema& home, const char* place) {
        // A type declared for this use alone comes first. Otherwise the name is looked up in the
        // schema that the use names, or in the element's own when it names none.
        if (use.own) return *use.own;
        return TypeOf(use.type.name, use.type.uri.empty() ? home : SchemaOf(use.type.uri, place), place);
    }

    const AttributeType& TypeOf(std::string_view name, const Schema& schema, const char* place) {
        const auto found = schema.attributes.find(name);
        if (found == schema.attributes.end())
            Fail(place, "The attribute " + Quoted(name) + " is not declared.");
        return *found->second;
    }

    void Attributes(pugi::xml_node node, const ElementType& type, const Schema& home,
                    std::string_view homeUri) {
        std::vector<const AttributeUse*> present;
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view name = attribute.name(), prefix = PrefixOf(name);
            if (name == "xmlns" || prefix == "xmlns") continue;
            // An attribute of the element's own schema stands without prefix, one of another with its.
            const std::string_view uri = prefix.empty() ? std::string_view() : NamespaceOf(prefix);
            // A prefixed attribute outside the schema namespaces is none of their business and
            // passes on any element.
            if (!prefix.empty() && !IsSchemaNamespace(uri)) continue;
            const auto use = std::ranges::find_if(type.attributes, [&](const AttributeUse& candidate) {
                return candidate.type.name == BaseName(name) &&
                       (candidate.type.uri == uri || (uri.empty() && candidate.type.uri == homeUri));
            });
            if (use != type.attributes.end()) {
                const AttributeType& attributeType = TypeOf(*use, home, attribute.name());
                CheckValue(attribute.name(), attribute.value(), attributeType.check, attributeType.values);
                // Kept as the address of the entry in type.attributes, which the loop over the
                // missing ones compares, not the name.
                present.push_back(&*use);
            } else if (!type.isOpen) {
                // An open type lets an attribute that it does not list pass without looking at its
                // value.
                Fail(attribute.name(),
                     "The attribute " + Quoted(name) + " is not allowed on " + Quoted(node.name()) + ".");
            }
        }
        // Runs after the loop over what is there, so the defaults that it appends are not checked
        // as if the document had given them.
        for (const AttributeUse& use : type.attributes) {
            if (std::ranges::find(present, &use) == present.end())
                AddMissing(node, use, TypeOf(use, home, node.name()));
        }
    }

    void AddMissing(pugi::xml_node node, const AttributeUse& use, const AttributeType& type) {
        // What the use says about being required goes before what the type says: a use set to
        // false makes an attribute optional although its type requires it. The default value below
        // follows the same order.
        if (use.isRequired.value_or(type.isRequired)) {
            Fail(node.name(),
                 "The attribute " + Quoted(use.type.name) + " of " + Quoted(node.name()) + " is missing.");
        }
        const auto& value = use.defaultValue ? use.defaultValue : type.defaultValue;
        if (!value) return;
        std::string name = use.type.name;
        if (!use.type.uri.empty()) {
            const auto known = std::ranges::find(m_scope, use.type.uri, &Declaration::uri);
            if (known == m_scope.end()) return;  // the document has no name for it
            name = std::string(known->prefix) + ":" + name;
        }
        // This changes the tree, and the addition stays when a later element fails. The new name
        // does not lie in the loaded text, so it must not be handed to Fail as a place.
        node.append_attribute(name.c_str()).set_value(value->c_str());
    }

    // An element that no schema knows may still carry attributes that one does.
    void ForeignAttributes(pugi::xml_node node) {
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view prefix = PrefixOf(attribute.name());
            // An attribute without prefix has no namespace, so on a foreign element it is skipped.
            const std::string_view uri = prefix.empty() ? prefix : NamespaceOf(prefix);
            if (!IsSchemaNamespace(uri)) continue;
            // No element type lists the attribute here, so its type is looked up by name in the
            // schema's own table, and a name that is not there is a fault.
            const AttributeType& type =
                TypeOf(BaseName(attribute.name()), SchemaOf(uri, attribute.name()), attribute.name());
            CheckValue(attribute.name(), attribute.value(), type.check, type.values);
        }
    }

    void CheckValue(const char* name, const std::string& value, XmlTypeCheck check,
                    const std::vector<std::string>& values) {
        // An empty list allows every value, and a null `check` does too; when both are set, the
        // value has to pass both. Listed values are compared exactly, including case.
        const bool isListed = values.empty() || std::ranges::find(values, value) != values.end();
        if (!isListed || (check && !check(value))) {
            Fail(name, "The value " + Quoted(value) + " is not allowed for " + Quoted(name) + ".");
        }
    }

    // The namespace of a child, which may declare its prefix itself.
    std::string_view NamespaceOfChild(pugi::xml_node child) const {
        const std::string_view prefix = PrefixOf(child.name());
        const std::string declaration = prefix.empty() ? "xmlns" : "xmlns:" + std::string(prefix);
        // The child's declarations are not on m_scope yet, as Element pushes them only when it
        // gets there. An own declaration with an empty value counts as well and takes the child
        // out of the default namespace.
        const pugi::xml_attribute own = child.attribute(declaration.c_str());
        return own ? own.value() : NamespaceOf(prefix);
    }

    void Content(pugi::xml_node node, const ElementType& type, std::string_view homeUri) {
        std::vector<Child> children;
        for (const pugi::xml_node child : node.children()) {
            if (child.type() == pugi::node_element) {
                const std::string_view uri = NamespaceOfChild(child);
                // Elements of other namespaces are left out of the match, wherever they stand and
                // whatever the type.
                if (IsSchemaNamespace(uri)) children.push_back({uri, child});
            } else if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata) {
                // Blanks between elements do not get here, since the parse options of
                // XmlTree::Load drop texts made of blanks alone.
                if (!type.hasText)
                    Fail(node.name(), "The element " + Quoted(node.name()) + " cannot hold a text.");
            }
        }
        if (type.isOpen) {
            // In an open type unlisted elements may stand anywhere, so they go before the match.
            // The listed ones still have to come in the order and number that the content asks
            // for.
            std::erase_if(children,
                          [&](const Child& child) { return !IsListed(type.content, child, homeUri); });
        }
        // TextOf joins the texts of the elements below as well, so the value checked is the whole
        // text of the element.
        if (type.check || !type.values.empty())
            CheckValue(node.name(), TextOf({node, {}}), type.check, type.values);
        if (!type.hasElements && !children.empty()) {
            Fail(children[0].node.name(), "The element " + Quoted(node.name()) + " cannot hold elements.");
        }
        ContentCheck check(children, homeUri);
        const auto end = check.Match(type.content, 0);
        // A match that ends early is a fault too: every child left in the list has to be taken.
        if (end == children.size()) return;
        const std::string wanted = check.Wanted().empty() ? "" : " Expected: " + Quoted(check.Wanted()) + ".";
        // For a sequence of a and b, the children a, c fail at 1, so c is reported with b
        // expected. The child a alone also fails at 1, which is behind the last child, so the
        // element itself is reported as not complete. For a single a and the children a, b, the
        // match ends at 1 without a failed try, and b is reported.
        const std::size_t at = std::max(end.value_or(0), check.Furthest());
        if (at < children.size()) {
            const char* name = children[at].node.name();
            Fail(name, "The element " + Quoted(name) + " cannot stand here in " + Quoted(node.name()) + "." +
                           wanted);
        }
        Fail(node.name(), "The content of " + Quoted(node.name()) + " is not complete." + wanted);
    }

    // Looks through nested groups for the name alone; order, number and optional parts play no
    // role.
    static bool IsListed(const ContentPart& part, const Child& child, std::string_view homeUri) {
        if (part.element.name.empty()) {
            return std::ranges::any_of(
                part.parts, [&](const ContentPart& inner) { return IsListed(inner, child, homeUri); });
        }
        return part.element.name == BaseName(child.node.name()) &&
               child.uri == (part.element.uri.empty() ? homeUri : std::string_view(part.element.uri));
    }

    XmlTree& m_tree;
    const SchemaMap& m_schemas;
    // Declarations in force, outermost first. The views point at names and values in the tree,
    // which therefore have to stay unchanged during the walk.
    std::vector<Declaration> m_scope;
};

}  // namespace

std::optional<XmlError> ValidateTree(XmlTree& tree, const SchemaMap& schemas) {
    return Validator(tree, schemas).Run();
}
