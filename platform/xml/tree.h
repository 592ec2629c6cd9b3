#pragma once

// The node tree behind the document objects, and what is done to it. A tree holds a whole document or one
// loose node: one that was created or removed and stands nowhere yet. Nodes move between trees by copying;
// the objects that stand for them move along.

#include <pugixml.hpp>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/xml/syntax.h"

// A node or, when `attribute` is set, an attribute of that node.
struct XmlPosition {
    pugi::xml_node node;
    pugi::xml_attribute attribute;

    const void* Key() const {
        return attribute ? static_cast<const void*>(attribute.internal_object()) : node.internal_object();
    }
};

class XmlTree;

// The part of a node object that the tree knows. There is at most one for each node, so that whoever holds it
// sees what others change, wherever the node is moved.
class XmlHolder {
public:
    // Stands for nothing until it is first placed.
    XmlHolder() = default;
    XmlHolder(const XmlHolder&) = delete;
    XmlHolder& operator=(const XmlHolder&) = delete;

    void Place(std::shared_ptr<XmlTree> tree, const XmlPosition& position);

    const std::shared_ptr<XmlTree>& Tree() const { return m_tree; }
    const XmlPosition& Position() const { return m_position; }

protected:
    ~XmlHolder();

private:
    std::shared_ptr<XmlTree> m_tree;
    XmlPosition m_position;
};

class XmlTree : public std::enable_shared_from_this<XmlTree> {
public:
    enum Kind { kDocument, kLoose };

    explicit XmlTree(Kind kind) : m_kind(kind) {}
    XmlTree(const XmlTree&) = delete;
    XmlTree& operator=(const XmlTree&) = delete;

    // Fills an empty tree from a well-formed text (UTF-8). Positions of its nodes in that text stay known.
    std::optional<XmlError> Load(std::string text);

    pugi::xml_node Root() { return m_document; }
    pugi::xml_node DocumentElement() const { return m_document.document_element(); }
    bool IsLoose() const { return m_kind == kLoose; }

    XmlHolder* HolderOf(const XmlPosition& position) const;

    // Where a name that a loaded node or attribute gives stands in the text that was loaded.
    std::size_t PlaceInText(const char* name) const { return static_cast<std::size_t>(name - m_text.data()); }

private:
    friend class XmlHolder;

    const Kind m_kind;
    std::string m_text;  // names and values point into it
    pugi::xml_document m_document;
    std::unordered_map<const void*, XmlHolder*> m_holders;
};

// Moves a node with all below it under `parent`: before `next`, or to the end without one. The namespaces
// that it relies on come along. False when it cannot stand there: then nothing has changed.
bool MoveNode(std::shared_ptr<XmlTree> from, pugi::xml_node node, std::shared_ptr<XmlTree> to,
              pugi::xml_node parent, pugi::xml_node next = {});

// Takes a node out of its place into a tree of its own.
bool DetachNode(std::shared_ptr<XmlTree> from, pugi::xml_node node);

// A copy in a tree of its own; without children when `deep` is not set.
std::shared_ptr<XmlTree> CopyNode(pugi::xml_node node, bool deep);

// Puts an attribute on an element, from wherever it stands. One of the same name gives its place to it; an
// object that stands for the old one keeps the old value.
void MoveAttribute(std::shared_ptr<XmlTree> from, XmlPosition attribute, std::shared_ptr<XmlTree> to,
                   pugi::xml_node element);

// The namespace of a prefix ("" for the default one) as the node sees it; null when it has none.
const char* NamespaceOf(pugi::xml_node node, std::string_view prefix);

// The prefixes that the node and those below it use and do not declare themselves.
std::vector<std::string_view> MissingPrefixes(pugi::xml_node node);

// The texts of the node and of all below it, joined.
std::string TextOf(const XmlPosition& position);

// The node as text, with declarations for the prefixes that it takes from outside.
std::string XmlOf(const XmlPosition& position);

// A value as it stands in a document, between double quotes or as a text.
void AppendEscaped(std::string& out, std::string_view value, bool inAttribute);
