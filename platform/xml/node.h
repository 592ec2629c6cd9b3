#pragma once

// The objects that stand for nodes of a tree.

#include "platform/automation/errors.h"
#include "platform/com/object.h"
#include "platform/xml/dom.h"
#include "platform/xml/tree.h"

// What all node objects share, whichever interface they offer. Methods answer as IXMLDOMNode describes.
class XmlNode : public XmlHolder {
public:
    virtual IXMLDOMNode* Interface() = 0;

    DOMNodeType Type() const;
    std::string_view Name() const;
    HRESULT GetParent(IXMLDOMNode** out) const;
    HRESULT GetChildren(IXMLDOMNodeList** out) const;
    HRESULT GetAttributes(IXMLDOMNamedNodeMap** out);
    HRESULT SetValue(const VARIANT& value);
    HRESULT SetText(std::string_view text);
    // Moves the node to this one, before `next` or to the end.
    HRESULT Insert(IXMLDOMNode* child, XmlNode* next, IXMLDOMNode** out);
    HRESULT Replace(IXMLDOMNode* newChild, IXMLDOMNode* oldChild, IXMLDOMNode** out);
    HRESULT Remove(IXMLDOMNode* child, IXMLDOMNode** out);
    HRESULT Clone(bool deep, IXMLDOMNode** out) const;
    HRESULT Select(BSTR query, IXMLDOMNodeList** out) const;
    HRESULT SelectFirst(BSTR query, IXMLDOMNode** out) const;

    bool IsParentOf(const XmlNode* child) const;

protected:
    ~XmlNode() = default;
};

// Finds the tree's side of a node object; only objects of this library have one.
struct IXmlNodeAccess : IUnknown {
    virtual XmlNode* GetXmlNode() = 0;

protected:
    ~IXmlNodeAccess() = default;
};
DECLARE_UUID(IXmlNodeAccess, "4C2F0D5E-6B0A-4E55-9E0B-6C0B5A7B2D11");

// Null for null and for foreign objects.
XmlNode* XmlNodeOf(IUnknown* object);

// The object that stands for this place, made when there is none yet. S_FALSE and null for no place.
HRESULT GiveNode(const std::shared_ptr<XmlTree>& tree, const XmlPosition& position, IXMLDOMNode** out);

// A text as names and values are kept. Zeros, which no document can hold, become U+FFFD.
std::string ToXmlText(std::u16string_view text);
HRESULT GiveText(std::string_view text, BSTR* out);
HRESULT GiveText(std::string_view text, VARIANT* out);
// The text of any value that converts to one.
std::string ToXmlText(const VARIANT& value);

// A free node of its own: an element, or an attribute when `isAttribute` is set. `uri` may be empty.
// E_INVALIDARG for a name that no document can hold.
HRESULT CreateLooseNode(BSTR name, std::u16string_view uri, bool isAttribute, IXMLDOMNode** out);

// The methods of IXMLDOMNode, for the interfaces that extend it.
template <class DomInterface>
class NodeMethods : public IDispatchImpl<DomInterface>, public IXmlNodeAccess, public XmlNode {
public:
    IXMLDOMNode* Interface() override { return this; }
    XmlNode* GetXmlNode() override { return this; }

    HRESULT get_nodeName(BSTR* name) override {
        return Guarded([&] { return GiveText(Name(), name); });
    }
    HRESULT get_nodeValue(VARIANT* value) override {
        return Guarded([&] {
            if (value && (Type() == NODE_ELEMENT || Type() == NODE_DOCUMENT)) {
                value->vt = VT_NULL;
                return S_FALSE;
            }
            return GiveText(Position().attribute ? Position().attribute.value() : Position().node.value(),
                            value);
        });
    }
    HRESULT put_nodeValue(VARIANT value) override {
        return Guarded([&] { return SetValue(value); });
    }
    HRESULT get_nodeType(DOMNodeType* type) override {
        if (!type) return E_POINTER;
        *type = Type();
        return S_OK;
    }
    HRESULT get_parentNode(IXMLDOMNode** parent) override {
        return Guarded([&] { return GetParent(parent); });
    }
    HRESULT get_childNodes(IXMLDOMNodeList** childList) override {
        return Guarded([&] { return GetChildren(childList); });
    }
    HRESULT get_firstChild(IXMLDOMNode** firstChild) override {
        return Guarded([&] { return Give(ChildrenOf().first_child(), firstChild); });
    }
    HRESULT get_lastChild(IXMLDOMNode** lastChild) override {
        return Guarded([&] { return Give(ChildrenOf().last_child(), lastChild); });
    }
    HRESULT get_nextSibling(IXMLDOMNode** nextSibling) override {
        return Guarded([&] { return Give(ChildrenOf().next_sibling(), nextSibling); });
    }
    HRESULT get_attributes(IXMLDOMNamedNodeMap** attributeMap) override {
        return Guarded([&] { return GetAttributes(attributeMap); });
    }
    HRESULT insertBefore(IXMLDOMNode* newChild, VARIANT refChild, IXMLDOMNode** outNewChild) override {
        return Guarded([&] {
            const bool append = refChild.vt == VT_EMPTY || refChild.vt == VT_NULL;
            if (!append && refChild.vt != VT_UNKNOWN && refChild.vt != VT_DISPATCH) return E_INVALIDARG;
            XmlNode* next = append ? nullptr : XmlNodeOf(refChild.punkVal);
            if (!append && refChild.punkVal && !next) return E_INVALIDARG;
            return Insert(newChild, next, outNewChild);
        });
    }
    HRESULT replaceChild(IXMLDOMNode* newChild, IXMLDOMNode* oldChild, IXMLDOMNode** outOldChild) override {
        return Guarded([&] { return Replace(newChild, oldChild, outOldChild); });
    }
    HRESULT removeChild(IXMLDOMNode* childNode, IXMLDOMNode** oldChild) override {
        return Guarded([&] { return Remove(childNode, oldChild); });
    }
    HRESULT appendChild(IXMLDOMNode* newChild, IXMLDOMNode** outNewChild) override {
        return Guarded([&] { return Insert(newChild, nullptr, outNewChild); });
    }
    HRESULT hasChildNodes(VARIANT_BOOL* hasChild) override {
        if (!hasChild) return E_POINTER;
        *hasChild = ChildrenOf().first_child() ? VARIANT_TRUE : VARIANT_FALSE;
        return *hasChild ? S_OK : S_FALSE;
    }
    HRESULT cloneNode(VARIANT_BOOL deep, IXMLDOMNode** cloneRoot) override {
        return Guarded([&] { return Clone(deep != VARIANT_FALSE, cloneRoot); });
    }
    HRESULT get_text(BSTR* text) override {
        return Guarded([&] { return GiveText(TextOf(Position()), text); });
    }
    HRESULT put_text(BSTR text) override {
        return Guarded([&] { return SetText(ToXmlText(ViewOf(text))); });
    }
    HRESULT get_nodeTypedValue(VARIANT* typedValue) override {
        return Guarded([&] { return GiveText(TextOf(Position()), typedValue); });
    }
    HRESULT put_nodeTypedValue(VARIANT typedValue) override {
        return Guarded([&] { return SetText(ToXmlText(typedValue)); });
    }
    HRESULT get_xml(BSTR* xmlString) override {
        return Guarded([&] { return GiveText(XmlOf(Position()), xmlString); });
    }
    HRESULT selectNodes(BSTR queryString, IXMLDOMNodeList** resultList) override {
        return Guarded([&] { return Select(queryString, resultList); });
    }
    HRESULT selectSingleNode(BSTR queryString, IXMLDOMNode** resultNode) override {
        return Guarded([&] { return SelectFirst(queryString, resultNode); });
    }
    HRESULT get_baseName(BSTR* nameString) override {
        return Guarded([&] { return GiveText(BaseName(Name()), nameString); });
    }

protected:
    ~NodeMethods() = default;

    HRESULT Give(pugi::xml_node node, IXMLDOMNode** out) const { return GiveNode(Tree(), {node, {}}, out); }

private:
    // An attribute has neither children nor siblings.
    pugi::xml_node ChildrenOf() const { return Position().attribute ? pugi::xml_node() : Position().node; }
};
