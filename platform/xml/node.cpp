/*
 * Puts COM objects in front of a pugixml tree. A position is either a node alone or an element
 * together with one of its attributes, and GiveNode turns it into an object, reusing the one the
 * tree already knows for it. Incoming interfaces go the other way through XmlNodeOf, which finds
 * the XmlNode behind them. Changes to the structure are checked here and then left to MoveNode,
 * DetachNode and CopyNode, which work on trees. New nodes, and copies of attributes, start in a
 * loose tree of their own until they are inserted somewhere.
 */
#include "platform/xml/node.h"

#include <algorithm>

#include "platform/automation/owners.h"
#include "platform/system/text.h"
#include "platform/xml/list.h"

namespace {

constexpr LCID kPointNotComma = 1033;  // numbers in documents do not depend on the user's settings

// GiveNode picks this class for whatever is neither attribute nor element, such as text and
// comments; XmlNode::Type tells these kinds apart.
class CDomNode : public CComObjectRootEx<CComSingleThreadModel>, public NodeMethods<IXMLDOMNode> {
public:
    BEGIN_COM_MAP(CDomNode)
    COM_INTERFACE_ENTRY(IXMLDOMNode)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMNode)
    COM_INTERFACE_ENTRY(IXmlNodeAccess)
    END_COM_MAP()
};

class CDomAttribute : public CComObjectRootEx<CComSingleThreadModel>, public NodeMethods<IXMLDOMAttribute> {
public:
    BEGIN_COM_MAP(CDomAttribute)
    COM_INTERFACE_ENTRY(IXMLDOMAttribute)
    COM_INTERFACE_ENTRY2(IXMLDOMNode, IXMLDOMAttribute)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMAttribute)
    COM_INTERFACE_ENTRY(IXmlNodeAccess)
    END_COM_MAP()

    HRESULT get_name(BSTR* attributeName) override { return get_nodeName(attributeName); }
    HRESULT get_value(VARIANT* attributeValue) override { return get_nodeValue(attributeValue); }
    HRESULT put_value(VARIANT attributeValue) override { return put_nodeValue(attributeValue); }
};

class CDomElement : public CComObjectRootEx<CComSingleThreadModel>, public NodeMethods<IXMLDOMElement> {
public:
    BEGIN_COM_MAP(CDomElement)
    COM_INTERFACE_ENTRY(IXMLDOMElement)
    COM_INTERFACE_ENTRY2(IXMLDOMNode, IXMLDOMElement)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMElement)
    COM_INTERFACE_ENTRY(IXmlNodeAccess)
    END_COM_MAP()

    HRESULT get_tagName(BSTR* tagName) override { return get_nodeName(tagName); }
    HRESULT getAttribute(BSTR name, VARIANT* value) override {
        return Guarded([&] {
            if (!value) return E_POINTER;
            const auto attribute = Position().node.attribute(ToXmlText(ViewOf(name)).c_str());
            // An attribute that is present but empty gives S_OK and an empty string, so callers
            // can tell it from a missing one.
            if (attribute) return GiveText(attribute.value(), value);
            value->vt = VT_NULL;
            return S_FALSE;
        });
    }
    HRESULT setAttribute(BSTR name, VARIANT value) override {
        return Guarded([&] {
            // Name and value are both converted before the element is touched, so a bad name or an
            // inconvertible value changes nothing. An existing attribute keeps its place, a new
            // one goes to the end. VT_EMPTY and VT_NULL set an empty value; they do not remove the
            // attribute.
            const std::string key = ToXmlText(ViewOf(name));
            if (!IsXmlName(key)) return E_INVALIDARG;
            const std::string text = ToXmlText(value);
            pugi::xml_node element = Position().node;
            auto attribute = element.attribute(key.c_str());
            if (!attribute) attribute = element.append_attribute(key.c_str());
            return attribute.set_value(text.c_str()) ? S_OK : E_OUTOFMEMORY;
        });
    }
};

template <class Class>
CComPtr<IXMLDOMNode> MakeNode(const std::shared_ptr<XmlTree>& tree, const XmlPosition& position) {
    CComObject<Class>* object;
    if (const HRESULT result = CComObject<Class>::CreateInstance(&object); FAILED(result)) AtlThrow(result);
    // The reference is taken before Place, so that the object is released if Place throws.
    const CComPtr<IXMLDOMNode> node(object);
    object->Place(tree, position);
    return node;
}

// XPath needs the owning element along with an attribute, or steps such as ".." would lead
// nowhere.
pugi::xpath_node ContextOf(const XmlPosition& position) {
    return position.attribute ? pugi::xpath_node(position.attribute, position.node)
                              : pugi::xpath_node(position.node);
}

// For an attribute, node() of a pugixml result is empty and parent() is the owning element; for a
// node, parent() would be one level too high. An empty result becomes an empty position, which
// GiveNode answers with S_FALSE.
XmlPosition PositionOf(const pugi::xpath_node& found) {
    return found.attribute() ? XmlPosition{found.parent(), found.attribute()} : XmlPosition{found.node(), {}};
}

}  // namespace

// Null for a null pointer or an object that does not offer IXmlNodeAccess. The result carries no
// reference, so the caller must keep the object alive while using it.
XmlNode* XmlNodeOf(IUnknown* object) {
    const CComQIPtr<IXmlNodeAccess> access(object);
    return access ? access->GetXmlNode() : nullptr;
}

HRESULT GiveNode(const std::shared_ptr<XmlTree>& tree, const XmlPosition& position, IXMLDOMNode** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (!position.node) return S_FALSE;
    // One object per position while it lives: Replace relies on this when it compares interface
    // pointers. The cast requires that each holder registered with a tree is an XmlNode.
    if (XmlHolder* holder = tree->HolderOf(position)) {
        return CComPtr<IXMLDOMNode>(static_cast<XmlNode*>(holder)->Interface()).CopyTo(out);
    }
    // Attributes come first, since their position also holds an element and would pass the next
    // test.
    if (position.attribute) return MakeNode<CDomAttribute>(tree, position).CopyTo(out);
    if (position.node.type() == pugi::node_element) return MakeNode<CDomElement>(tree, position).CopyTo(out);
    return MakeNode<CDomNode>(tree, position).CopyTo(out);
}

std::string ToXmlText(std::u16string_view text) {
    // Results are passed on as C strings, which would end at an embedded null character: "a",
    // null, "b" would be stored as "a". The replacement character keeps the rest.
    if (text.find(u'\0') == std::u16string_view::npos) return ToUtf8(text);
    std::u16string clean(text);
    std::ranges::replace(clean, u'\0', u'\uFFFD');
    return ToUtf8(clean);
}

std::string ToXmlText(const VARIANT& value) {
    if (value.vt == VT_BSTR) return ToXmlText(ViewOf(value.bstrVal));
    if (value.vt == VT_EMPTY || value.vt == VT_NULL) return {};
    CComVariant text;
    // The fixed locale writes 1.5 as "1.5" even where the user's settings would give "1,5". A
    // value that cannot become text throws.
    const HRESULT result = VariantChangeTypeEx(&text, &value, kPointNotComma, 0, VT_BSTR);
    if (FAILED(result)) AtlThrow(result);
    return ToXmlText(ViewOf(text.bstrVal));
}

HRESULT GiveText(std::string_view text, BSTR* out) {
    if (!out) return E_POINTER;
    *out = CComBSTR(text).Detach();
    return S_OK;
}

HRESULT GiveText(std::string_view text, VARIANT* out) {
    if (!out) return E_POINTER;
    // The type is set last, so a failed allocation leaves the variant as it was. Old contents are
    // overwritten, not cleared.
    out->bstrVal = CComBSTR(text).Detach();
    out->vt = VT_BSTR;
    return S_OK;
}

HRESULT CreateLooseNode(BSTR name, std::u16string_view uri, bool isAttribute, IXMLDOMNode** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    const std::string key = ToXmlText(ViewOf(name));
    if (!IsXmlName(key)) return E_INVALIDARG;
    auto tree = std::make_shared<XmlTree>(XmlTree::kLoose);
    // pugixml attributes exist only on elements, so a loose attribute gets a carrier element with
    // a fixed name.
    pugi::xml_node node = tree->Root().append_child(isAttribute ? "attribute" : key.c_str());
    const std::size_t colon = key.find(':');
    // "fdt:x" has its colon at 3 and yields "xmlns:fdt"; an element "x" yields "xmlns". An
    // attribute without prefix gets no declaration, because a default namespace does not apply to
    // attributes.
    if (!uri.empty() && (colon != std::string::npos || !isAttribute)) {
        const std::string declaration =
            colon == std::string::npos ? "xmlns" : "xmlns:" + key.substr(0, colon);
        node.append_attribute(declaration.c_str()).set_value(ToXmlText(uri).c_str());
    }
    const auto attribute = isAttribute ? node.append_attribute(key.c_str()) : pugi::xml_attribute();
    return GiveNode(tree, {node, attribute}, out);
}

DOMNodeType XmlNode::Type() const {
    // Must be asked first: the node of an attribute's position is its element, which would be
    // reported instead.
    if (Position().attribute) return NODE_ATTRIBUTE;
    switch (Position().node.type()) {
        case pugi::node_element:
            return NODE_ELEMENT;
        case pugi::node_pcdata:
            return NODE_TEXT;
        case pugi::node_cdata:
            return NODE_CDATA_SECTION;
        case pugi::node_comment:
            return NODE_COMMENT;
        case pugi::node_pi:
            return NODE_PROCESSING_INSTRUCTION;
        default:
            return NODE_DOCUMENT;
    }
}

// The view may point into the tree's own memory, so copy it before renaming or removing the node.
std::string_view XmlNode::Name() const {
    switch (Type()) {
        case NODE_ATTRIBUTE:
            return Position().attribute.name();
        case NODE_TEXT:
            return "#text";
        case NODE_CDATA_SECTION:
            return "#cdata-section";
        case NODE_COMMENT:
            return "#comment";
        case NODE_DOCUMENT:
            return "#document";
        default:
            return Position().node.name();
    }
}

HRESULT XmlNode::GetParent(IXMLDOMNode** out) const {
    // Attributes report no parent, although their position knows the element. The root of a loose
    // tree is only a container and is hidden too, so a node not yet inserted answers S_FALSE.
    const pugi::xml_node parent = Position().attribute ? pugi::xml_node() : Position().node.parent();
    const bool isLoose = parent == Tree()->Root() && Tree()->IsLoose();
    return GiveNode(Tree(), {isLoose ? pugi::xml_node() : parent, {}}, out);
}

HRESULT XmlNode::GetChildren(IXMLDOMNodeList** out) const {
    NodeVector nodes;
    if (!Position().attribute) {
        for (const pugi::xml_node child : Position().node.children()) {
            GiveNode(Tree(), {child, {}}, &nodes.emplace_back());
        }
    }
    return GiveNodeList(std::move(nodes), out);
}

HRESULT XmlNode::GetAttributes(IXMLDOMNamedNodeMap** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    return Type() == NODE_ELEMENT ? GiveAttributeMap(this, out) : S_FALSE;
}

HRESULT XmlNode::SetValue(const VARIANT& value) {
    // Converted first, so a failure leaves the old value. Of the other kinds only text is
    // accepted; CDATA, comments and the rest are refused.
    const std::string text = ToXmlText(value);
    const DOMNodeType type = Type();
    if (type == NODE_ATTRIBUTE) {
        pugi::xml_attribute attribute = Position().attribute;
        return attribute.set_value(text.c_str()) ? S_OK : E_OUTOFMEMORY;
    }
    if (type != NODE_TEXT) return E_INVALIDARG;
    pugi::xml_node node = Position().node;
    return node.set_value(text.c_str()) ? S_OK : E_OUTOFMEMORY;
}

HRESULT XmlNode::SetText(std::string_view text) {
    if (Type() != NODE_ELEMENT) return Type() == NODE_DOCUMENT ? E_INVALIDARG : SetValue(CComVariant(text));
    // Children are detached as in Remove, since callers may still hold objects for them. Each pass
    // takes the new first child until none is left.
    pugi::xml_node node = Position().node;
    while (const pugi::xml_node child = node.first_child()) DetachNode(Tree(), child);
    // Empty text leaves the element without children, not with an empty text node.
    if (text.empty()) return S_OK;
    // The copy supplies the terminating null that a string_view does not promise.
    return node.append_child(pugi::node_pcdata).set_value(std::string(text).c_str()) ? S_OK : E_OUTOFMEMORY;
}

// Attributes are excluded on both sides because their position names an element: an attribute of a
// child element would otherwise pass for a child of this node.
bool XmlNode::IsParentOf(const XmlNode* child) const {
    return !Position().attribute && !child->Position().attribute &&
           child->Position().node.parent() == Position().node;
}

HRESULT XmlNode::Insert(IXMLDOMNode* child, XmlNode* next, IXMLDOMNode** out) {
    if (out) *out = nullptr;
    if (!child) return E_POINTER;
    XmlNode* moved = XmlNodeOf(child);
    // Attributes are neither children nor parents here; they go through the attribute map. A null
    // next means to append.
    if (!moved || moved->Position().attribute || Position().attribute) return E_INVALIDARG;
    if (next && !IsParentOf(next)) return E_INVALIDARG;
    const pugi::xml_node before = next ? next->Position().node : pugi::xml_node();
    if (!MoveNode(moved->Tree(), moved->Position().node, Tree(), Position().node, before)) return E_FAIL;
    return out ? CComPtr<IXMLDOMNode>(child).CopyTo(out) : S_OK;
}

HRESULT XmlNode::Replace(IXMLDOMNode* newChild, IXMLDOMNode* oldChild, IXMLDOMNode** out) {
    if (out) *out = nullptr;
    if (!newChild || !oldChild) return E_POINTER;
    XmlNode* old = XmlNodeOf(oldChild);
    const XmlNode* added = XmlNodeOf(newChild);
    if (!old || !added || !IsParentOf(old)) return E_INVALIDARG;
    if (added != old) {
        CComPtr<IXMLDOMNode> next;
        // The place has to be remembered before the old child is detached, as its siblings are
        // lost then. No next sibling means the end.
        GiveNode(Tree(), {old->Position().node.next_sibling(), {}}, &next);
        // The new child cannot mark the place, since it is about to move. With children a, b, c
        // and a replaced by b, the mark becomes c and the result is b, c.
        if (next.p == newChild)
            GiveNode(Tree(), {XmlNodeOf(next)->Position().node.next_sibling(), {}}, &next);
        DetachNode(Tree(), old->Position().node);  // first, since a document has room for one root only
        const HRESULT result = Insert(newChild, XmlNodeOf(next), nullptr);
        // Insert can still refuse, for example when newChild is an attribute, and by then the old
        // child is already out. It goes back to the remembered place, and the caller gets the
        // first error.
        if (FAILED(result)) {
            Insert(oldChild, XmlNodeOf(next), nullptr);
            return result;
        }
    }
    return out ? CComPtr<IXMLDOMNode>(oldChild).CopyTo(out) : S_OK;
}

HRESULT XmlNode::Remove(IXMLDOMNode* child, IXMLDOMNode** out) {
    if (out) *out = nullptr;
    if (!child) return E_POINTER;
    XmlNode* removed = XmlNodeOf(child);
    if (!removed || !IsParentOf(removed)) return E_INVALIDARG;
    DetachNode(Tree(), removed->Position().node);
    return out ? CComPtr<IXMLDOMNode>(child).CopyTo(out) : S_OK;
}

HRESULT XmlNode::Clone(bool deep, IXMLDOMNode** out) const {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (Type() == NODE_DOCUMENT) return E_NOTIMPL;
    if (Type() == NODE_ATTRIBUTE) {
        // The copy is made by name alone, without a namespace declaration, and then given the
        // value; deep plays no part for attributes.
        const CComBSTR name(Name());
        const HRESULT result = CreateLooseNode(name, {}, true, out);
        return FAILED(result) ? result : (*out)->put_text(CComBSTR(Position().attribute.value()));
    }
    // The copy is the first child of a new tree, which the object made for it keeps alive.
    const auto copy = CopyNode(Position().node, deep);
    return GiveNode(copy, {copy->Root().first_child(), {}}, out);
}

HRESULT XmlNode::Select(BSTR query, IXMLDOMNodeList** out) const {
    if (!out) return E_POINTER;
    *out = nullptr;
    pugi::xpath_node_set found =
        pugi::xpath_query(ToXmlText(ViewOf(query)).c_str()).evaluate_node_set(ContextOf(Position()));
    // pugixml does not promise document order for an evaluated set, so it is sorted before the
    // list is built.
    found.sort();
    NodeVector nodes;
    nodes.reserve(found.size());
    for (const pugi::xpath_node& node : found) GiveNode(Tree(), PositionOf(node), &nodes.emplace_back());
    return GiveNodeList(std::move(nodes), out);
}

HRESULT XmlNode::SelectFirst(BSTR query, IXMLDOMNode** out) const {
    if (!out) return E_POINTER;
    *out = nullptr;
    // evaluate_node already gives the first match in document order, so no sorting is needed here.
    const pugi::xpath_query compiled(ToXmlText(ViewOf(query)).c_str());
    return GiveNode(Tree(), PositionOf(compiled.evaluate_node(ContextOf(Position()))), out);
}

HRESULT SelectNodeByAttribute(IXMLDOMNode* node, BSTR path, BSTR attribute, BSTR value,
                              IXMLDOMNode** result) {
    return Guarded([&] {
        if (!node || !result) return E_POINTER;
        *result = nullptr;
        const XmlNode* start = XmlNodeOf(node);
        if (!start) return E_INVALIDARG;
        const std::string name = ToXmlText(ViewOf(attribute)), wanted = ToXmlText(ViewOf(value));
        pugi::xpath_node_set found = pugi::xpath_query(ToXmlText(ViewOf(path)).c_str())
                                         .evaluate_node_set(ContextOf(start->Position()));
        // Sorted so that the first hit in the loop is also the first in the document.
        found.sort();
        for (const pugi::xpath_node& candidate : found) {
            // For a match that is itself an attribute node() is empty, so it is passed over.
            const pugi::xml_attribute present = candidate.node().attribute(name.c_str());
            // A missing attribute reads as an empty string in pugixml; without the first test, a
            // search for an empty value would find elements that lack the attribute.
            if (present && present.value() == wanted)
                return GiveNode(start->Tree(), PositionOf(candidate), result);
        }
        return S_FALSE;
    });
}
