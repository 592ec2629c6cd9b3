/*
 * Edits a pugixml tree, turns it into text, and keeps the objects that stand for its nodes
 * attached while nodes move. A move runs in a fixed order: test whether the place allows the node,
 * declare on it the namespaces it would lose, move or copy it, hand holders over to a copy, and
 * drop declarations that have become repeats. Copying and writing use the same search for missing
 * prefixes. Moves and holders share the map in XmlTree from the address of a node or attribute to
 * its holder, which has to change whenever such an address does.
 */
#include "platform/xml/tree.h"

#include <algorithm>
#include <cstring>

#include "platform/xml/dom.h"

namespace {

// parse_default leaves out texts of blanks alone, the XML declaration and the document type;
// comments and processing instructions have to be asked for.
constexpr unsigned int kParseOptions = pugi::parse_default | pugi::parse_comments | pugi::parse_pi;

// The prefix that an attribute declares ("" for the default namespace); nothing for other attributes.
std::optional<std::string_view> DeclaredPrefix(pugi::xml_attribute attribute) {
    // An empty prefix and no prefix are different answers: "xmlns" gives "", "xmlns:a" gives "a",
    // and "href" gives nullopt, which equals no prefix, not even "".
    const std::string_view name = attribute.name();
    if (name == "xmlns") return "";
    if (name.starts_with("xmlns:")) return name.substr(6);
    return std::nullopt;
}

// `declared` serves as a stack: an element pushes its own declarations, those below it see them,
// and the resize at the end takes them off before the next sibling is read. For an element a:x
// that declares b and holds b:y and a:z, `missing` ends as just "a".
void CollectMissing(pugi::xml_node node, std::vector<std::string_view>& declared,
                    std::vector<std::string_view>& missing) {
    if (node.type() != pugi::node_element) return;
    const std::size_t outside = declared.size();
    // Declarations are gathered before any name is looked at, as an attribute may use a prefix
    // that a later attribute of the same element declares.
    for (const pugi::xml_attribute attribute : node.attributes()) {
        if (const auto prefix = DeclaredPrefix(attribute)) declared.push_back(*prefix);
    }
    const auto use = [&](std::string_view prefix) {
        // The namespace standard binds these two itself, so they need no declaration.
        if (prefix == "xml" || prefix == "xmlns") return;
        if (std::ranges::find(declared, prefix) != declared.end()) return;
        if (std::ranges::find(missing, prefix) == missing.end()) missing.push_back(prefix);
    };
    use(PrefixOf(node.name()));
    // An attribute without prefix has no namespace; the default one counts for element names only.
    for (const pugi::xml_attribute attribute : node.attributes()) {
        if (const auto prefix = PrefixOf(attribute.name()); !prefix.empty()) use(prefix);
    }
    for (const pugi::xml_node child : node.children()) CollectMissing(child, declared, missing);
    declared.resize(outside);
}

std::string DeclarationName(std::string_view prefix) {
    return prefix.empty() ? "xmlns" : "xmlns:" + std::string(prefix);
}

void Declare(pugi::xml_node node, std::string_view prefix, const char* uri) {
    // pugixml copies the name and the value, so `uri` may point into another tree.
    node.prepend_attribute(DeclarationName(prefix).c_str()).set_value(uri);
}

// Declares on the node what it takes from its present place and would not find, or find otherwise, in the
// new.
void CarryNamespaces(pugi::xml_node node, pugi::xml_node newParent) {
    // Has to run while the node still stands in its old place, since `here` is read through its
    // parent.
    for (const std::string_view prefix : MissingPrefixes(node)) {
        const char* here = NamespaceOf(node.parent(), prefix);
        const char* there = NamespaceOf(newParent, prefix);
        if (here && std::strcmp(here, there ? there : "") != 0) Declare(node, prefix, here);
    }
}

// Takes away the declarations that only repeat what holds in the place where the node now stands.
void DropRepeatedNamespaces(const XmlTree& tree, pugi::xml_node node) {
    for (pugi::xml_attribute attribute = node.first_attribute(); attribute;) {
        // Taken before the removal, which frees the attribute.
        const pugi::xml_attribute next = attribute.next_attribute();
        const auto prefix = DeclaredPrefix(attribute);
        // The search starts at the parent, so that a declaration is not compared with itself. One
        // that has a holder stays even as a repeat, because the holder would be left with a freed
        // attribute.
        const char* around = prefix ? NamespaceOf(node.parent(), *prefix) : nullptr;
        if (around && std::strcmp(around, attribute.value()) == 0 && !tree.HolderOf({node, attribute})) {
            node.remove_attribute(attribute);
        }
        attribute = next;
    }
}

// Lets the objects that stand for `old` and all below it stand for its copy.
void Follow(const XmlTree& from, pugi::xml_node old, const std::shared_ptr<XmlTree>& to,
            pugi::xml_node copy) {
    // Old and copy are walked in step, so both must still have the same attributes and children in
    // the same order. This has to run before DropRepeatedNamespaces changes the copy.
    if (XmlHolder* holder = from.HolderOf({old, {}})) holder->Place(to, {copy, {}});
    for (auto a = old.first_attribute(), b = copy.first_attribute(); a && b;
         a = a.next_attribute(), b = b.next_attribute()) {
        if (XmlHolder* holder = from.HolderOf({old, a})) holder->Place(to, {copy, b});
    }
    for (auto a = old.first_child(), b = copy.first_child(); a && b;
         a = a.next_sibling(), b = b.next_sibling()) {
        Follow(from, a, to, b);
    }
}

bool CanStandIn(pugi::xml_node node, XmlTree& tree, pugi::xml_node parent) {
    if (node.type() == pugi::node_document) return false;
    if (parent.type() == pugi::node_element) {
        // A node cannot go under itself or under anything below it, which would cut the branch off
        // from its tree.
        for (pugi::xml_node above = parent; above; above = above.parent()) {
            if (above == node) return false;
        }
        return true;
    }
    // Besides elements, only the top of the tree takes children; a text or a comment as parent is
    // refused here.
    if (parent != tree.Root()) return false;
    if (tree.IsLoose()) return true;
    // Straight under a document there is no text and at most one element. root == node lets the
    // document element itself change places with the comments around it.
    if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) return false;
    const pugi::xml_node root = tree.DocumentElement();
    return node.type() != pugi::node_element || !root || root == node;
}

void AppendNode(std::string& out, pugi::xml_node node, const std::vector<std::string_view>& missing);

void AppendAttribute(std::string& out, std::string_view name, std::string_view value) {
    out.append(name).append("=\"");
    AppendEscaped(out, value, true);
    out += '"';
}

// `missing` is filled only for the topmost node written; its declarations hold for everything
// below, which gets an empty list. None of these prefixes is declared on the node itself, or
// CollectMissing would have found it, so no declaration is written twice.
void AppendElement(std::string& out, pugi::xml_node node, const std::vector<std::string_view>& missing) {
    out.append("<").append(node.name());
    for (const std::string_view prefix : missing) {
        const char* uri = NamespaceOf(node.parent(), prefix);
        // At the top of the output an empty namespace means the same as no declaration.
        if (!uri || !*uri) continue;
        out += ' ';
        AppendAttribute(out, DeclarationName(prefix), uri);
    }
    for (const pugi::xml_attribute attribute : node.attributes()) {
        out += ' ';
        AppendAttribute(out, attribute.name(), attribute.value());
    }
    if (!node.first_child()) {
        out += "/>";
        return;
    }
    out += '>';
    for (const pugi::xml_node child : node.children()) AppendNode(out, child, {});
    out.append("</").append(node.name()).append(">");
}

// A text of blanks alone is taken for layout when it is loaded, unless they are references.
void AppendText(std::string& out, std::string_view text) {
    if (text.find_first_not_of(" \t\r\n") != text.npos) return AppendEscaped(out, text, false);
    // A line feed and a space become the references to 10 and 32; an empty text writes nothing.
    for (const char blank : text) out.append("&#").append(std::to_string(int{blank})).append(";");
}

void AppendNode(std::string& out, pugi::xml_node node, const std::vector<std::string_view>& missing) {
    switch (node.type()) {
        case pugi::node_element:
            AppendElement(out, node, missing);
            break;
        case pugi::node_pcdata:
            AppendText(out, node.value());
            break;
        case pugi::node_cdata:
            out.append("<![CDATA[").append(node.value()).append("]]>");
            break;
        case pugi::node_comment:
            out.append("<!--").append(node.value()).append("-->");
            break;
        case pugi::node_pi:
            out.append("<?").append(node.name());
            if (*node.value()) out.append(" ").append(node.value());
            out += "?>";
            break;
        // A document node has nothing above it from which its children could take a prefix, so
        // they get an empty list too.
        default:
            for (const pugi::xml_node child : node.children()) AppendNode(out, child, {});
    }
}

// Collects in document order, and comments and processing instructions add nothing: "1", a child
// element with "2", then "3" give "123".
void AppendText(std::string& out, pugi::xml_node node) {
    if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) out += node.value();
    for (const pugi::xml_node child : node.children()) AppendText(out, child);
}

}  // namespace

XmlHolder::~XmlHolder() {
    // m_tree has kept the tree alive until here. A holder that was never placed has no entry to
    // take out.
    if (m_tree) m_tree->m_holders.erase(m_position.Key());
}

void XmlHolder::Place(std::shared_ptr<XmlTree> tree, const XmlPosition& position) {
    const XmlPosition place = position;  // may be this holder's own
    // The new entry comes first, since making it can throw, and the holder then still stands where
    // it stood. The old entry must go before m_tree is assigned, as that may release the last
    // reference to the old tree and its map.
    tree->m_holders.emplace(place.Key(), this);
    if (m_tree) m_tree->m_holders.erase(m_position.Key());
    m_tree = std::move(tree);
    m_position = place;
}

std::optional<XmlError> XmlTree::Load(std::string text) {
    // The parser works inside m_text, and names and values are pointers into it, so the string
    // must be in its final place before parsing. Asking for UTF-8 keeps pugixml from converting
    // into a buffer of its own, which PlaceInText relies on.
    m_text = std::move(text);
    const pugi::xml_parse_result result =
        m_document.load_buffer_inplace(m_text.data(), m_text.size(), kParseOptions, pugi::encoding_utf8);
    if (result) return std::nullopt;
    // Running out of memory says nothing about the text, so it is thrown and not reported as an
    // XmlError.
    if (result.status == pugi::status_out_of_memory) throw std::bad_alloc();
    return XmlError{XML_E_NOT_WELL_FORMED, static_cast<std::size_t>(result.offset), result.description()};
}

XmlHolder* XmlTree::HolderOf(const XmlPosition& position) const {
    const auto found = m_holders.find(position.Key());
    return found == m_holders.end() ? nullptr : found->second;
}

// `from` is held by value: Follow may take the last holder out of that tree, and the node still
// has to be removed from it afterwards. `next`, when given, must be a child of `parent`.
bool MoveNode(std::shared_ptr<XmlTree> from, pugi::xml_node node, std::shared_ptr<XmlTree> to,
              pugi::xml_node parent, pugi::xml_node next) {
    if (!CanStandIn(node, *to, parent)) return false;
    // pugixml refuses to move a node before itself; its next sibling names the same place.
    if (next == node) next = node.next_sibling();
    CarryNamespaces(node, parent);
    pugi::xml_node moved;
    if (from == to) {
        // Within one tree the node keeps its address, so the keys of the holders stay right and
        // Follow is not needed.
        moved = next ? parent.insert_move_before(node, next) : parent.append_move(node);
    } else {
        moved = next ? parent.insert_copy_before(node, next) : parent.append_copy(node);
        if (!moved) throw std::bad_alloc();
        Follow(*from, node, to, moved);
        node.parent().remove_child(node);
    }
    DropRepeatedNamespaces(*to, moved);
    return true;
}

// After the call only holders keep the new tree alive: when none stands for the node or something
// in it, the node is gone.
bool DetachNode(std::shared_ptr<XmlTree> from, pugi::xml_node node) {
    auto loose = std::make_shared<XmlTree>(XmlTree::kLoose);
    // Read before the call, since arguments are evaluated in no fixed order and one of them moves
    // `loose` away.
    const pugi::xml_node root = loose->Root();
    return MoveNode(std::move(from), node, std::move(loose), root);
}

std::shared_ptr<XmlTree> CopyNode(pugi::xml_node node, bool deep) {
    auto loose = std::make_shared<XmlTree>(XmlTree::kLoose);
    pugi::xml_node copy = loose->Root().append_copy(node);
    if (!copy) throw std::bad_alloc();
    if (!deep) copy.remove_children();
    // Asked after the children are gone, so a shallow copy declares only what the element and its
    // attributes use. The values come from the original's parent, as the copy has no surroundings
    // yet.
    for (const std::string_view prefix : MissingPrefixes(copy)) {
        if (const char* uri = NamespaceOf(node.parent(), prefix)) Declare(copy, prefix, uri);
    }
    return loose;
}

// `source` is a value because Place overwrites the position in the holder while the source is
// still needed for the removal.
void MoveAttribute(std::shared_ptr<XmlTree> from, XmlPosition source, std::shared_ptr<XmlTree> to,
                   pugi::xml_node element) {
    const pugi::xml_attribute old = element.attribute(source.attribute.name());
    if (old && old == source.attribute) return;
    // The copy goes in front of the old attribute, so it takes over that place in the order.
    const XmlPosition moved{element, old ? element.insert_copy_before(source.attribute, old)
                                         : element.append_copy(source.attribute)};
    if (!moved.attribute) throw std::bad_alloc();
    const std::string_view prefix = PrefixOf(source.attribute.name());
    const char* uri = prefix.empty() ? nullptr : NamespaceOf(source.node, prefix);
    if (uri && !NamespaceOf(element, prefix)) Declare(element, prefix, uri);
    if (XmlHolder* holder = to->HolderOf({element, old})) {
        auto loose = std::make_shared<XmlTree>(XmlTree::kLoose);
        pugi::xml_node bearer = loose->Root().append_child("attribute");
        const pugi::xml_attribute kept = bearer.append_copy(old);
        holder->Place(std::move(loose), {bearer, kept});
    }
    if (old) element.remove_attribute(old);
    if (XmlHolder* holder = from->HolderOf(source)) holder->Place(std::move(to), moved);
    source.node.remove_attribute(source.attribute);
}

// Walks outwards, so the nearest declaration wins. An xmlns="" answers an empty string, not null.
// The result points into the tree and holds only while that attribute is unchanged.
const char* NamespaceOf(pugi::xml_node node, std::string_view prefix) {
    for (; node; node = node.parent()) {
        for (const pugi::xml_attribute attribute : node.attributes()) {
            if (DeclaredPrefix(attribute) == prefix) return attribute.value();
        }
    }
    return nullptr;
}

std::vector<std::string_view> MissingPrefixes(pugi::xml_node node) {
    std::vector<std::string_view> declared, missing;
    CollectMissing(node, declared, missing);
    return missing;
}

std::string TextOf(const XmlPosition& position) {
    if (position.attribute) return position.attribute.value();
    std::string text;
    AppendText(text, position.node);
    return text;
}

std::string XmlOf(const XmlPosition& position) {
    std::string xml;
    if (position.attribute) {
        AppendAttribute(xml, position.attribute.name(), position.attribute.value());
    } else {
        AppendNode(xml, position.node, MissingPrefixes(position.node));
    }
    return xml;
}

void AppendEscaped(std::string& out, std::string_view value, bool inAttribute) {
    // Loading turns plain tabs and line feeds in an attribute into spaces, and a plain carriage
    // return into a line feed anywhere, so these are written as references to come back unchanged.
    const auto escaped = [inAttribute](char c) -> const char* {
        switch (c) {
            case '&':
                return "&amp;";
            case '<':
                return "&lt;";
            case '>':
                return "&gt;";
            case '\r':
                return "&#13;";
            case '"':
                return inAttribute ? "&quot;" : nullptr;
            case '\t':
                return inAttribute ? "&#9;" : nullptr;
            case '\n':
                return inAttribute ? "&#10;" : nullptr;
            // No document can hold other control characters, not even as a reference.
            default:
                // Without the cast, the bytes of a UTF-8 sequence (0x80 and up) would be negative
                // where char is signed, and would be replaced here.
                return static_cast<unsigned char>(c) < 0x20 ? "\uFFFD" : nullptr;
        }
    };
    // `written` is the index behind the last escaped character, so plain runs are copied in one
    // piece. For "a&b", i = 1 appends "a" and the reference, `written` becomes 2, and the last
    // line adds "b".
    std::size_t written = 0;
    for (std::size_t i = 0; i < value.size(); ++i) {
        if (const char* text = escaped(value[i])) {
            out.append(value.substr(written, i - written)).append(text);
            written = i + 1;
        }
    }
    out.append(value.substr(written));
}
