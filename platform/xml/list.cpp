/*
 * Builds the two collections that callers walk. A node list owns a vector of node references moved
 * into it once, so later changes to the tree alter neither its length nor its order. An attribute
 * map holds just its element and reads the attributes anew on each call, so it follows changes.
 * Absent entries end as S_FALSE and null in both.
 */
#include "platform/xml/list.h"

namespace {

class CDomNodeList : public CComObjectRootEx<CComSingleThreadModel>, public IDispatchImpl<IXMLDOMNodeList> {
public:
    BEGIN_COM_MAP(CDomNodeList)
    COM_INTERFACE_ENTRY(IXMLDOMNodeList)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMNodeList)
    END_COM_MAP()

    HRESULT get_item(LONG index, IXMLDOMNode** listItem) override {
        if (!listItem) return E_POINTER;
        *listItem = nullptr;
        if (index < 0 || static_cast<std::size_t>(index) >= m_nodes.size()) return S_FALSE;
        return m_nodes[static_cast<std::size_t>(index)].CopyTo(listItem);
    }
    HRESULT get_length(LONG* listLength) override {
        if (!listLength) return E_POINTER;
        *listLength = static_cast<LONG>(m_nodes.size());
        return S_OK;
    }
    HRESULT nextNode(IXMLDOMNode** nextItem) override {
        const HRESULT result = get_item(m_next, nextItem);
        // The cursor moves only after a node was given. At the end, or with a null out pointer, it
        // stays where it is, so repeated calls give the same answer until reset.
        if (result == S_OK) ++m_next;
        return result;
    }
    HRESULT reset() override {
        m_next = 0;
        return S_OK;
    }

    NodeVector m_nodes;
    LONG m_next = 0;
};

class CDomAttributeMap : public CComObjectRootEx<CComSingleThreadModel>,
                         public IDispatchImpl<IXMLDOMNamedNodeMap> {
public:
    BEGIN_COM_MAP(CDomAttributeMap)
    COM_INTERFACE_ENTRY(IXMLDOMNamedNodeMap)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMNamedNodeMap)
    END_COM_MAP()

    HRESULT getNamedItem(BSTR name, IXMLDOMNode** namedItem) override {
        return Guarded([&] { return Give(Node().attribute(ToXmlText(ViewOf(name)).c_str()), namedItem); });
    }
    HRESULT setNamedItem(IXMLDOMNode* newItem, IXMLDOMNode** nameItem) override {
        return Guarded([&] {
            if (nameItem) *nameItem = nullptr;
            if (!newItem) return E_POINTER;
            const XmlNode* attribute = XmlNodeOf(newItem);
            if (!attribute || !attribute->Position().attribute) return E_INVALIDARG;
            // Both trees are passed because the new attribute may sit in a tree of its own, as
            // CreateLooseNode makes it.
            MoveAttribute(attribute->Tree(), attribute->Position(), Element()->Tree(), Node());
            return nameItem ? CComPtr<IXMLDOMNode>(newItem).CopyTo(nameItem) : S_OK;
        });
    }
    HRESULT get_item(LONG index, IXMLDOMNode** listItem) override {
        return Guarded([&] {
            // A negative index starts from an empty attribute, and stepping past the last one
            // gives an empty one too, so both end as S_FALSE. With two attributes, index 2 steps
            // twice and arrives there.
            pugi::xml_attribute attribute = index < 0 ? pugi::xml_attribute() : Node().first_attribute();
            for (LONG i = 0; i < index && attribute; ++i) attribute = attribute.next_attribute();
            return Give(attribute, listItem);
        });
    }
    HRESULT get_length(LONG* listLength) override {
        if (!listLength) return E_POINTER;
        *listLength = 0;
        for ([[maybe_unused]] const pugi::xml_attribute attribute : Node().attributes()) ++*listLength;
        return S_OK;
    }

    // This reference keeps the element's object alive as long as the map; tree and position are
    // asked from it on each call and not stored here.
    CComPtr<IXMLDOMNode> m_element;

private:
    const XmlNode* Element() const { return XmlNodeOf(m_element); }
    pugi::xml_node Node() const { return Element()->Position().node; }
    // A missing attribute must empty the node as well: a position with a node but no attribute
    // means the element itself, and GiveNode would hand that out.
    HRESULT Give(pugi::xml_attribute attribute, IXMLDOMNode** out) const {
        return GiveNode(Element()->Tree(), {attribute ? Node() : pugi::xml_node(), attribute}, out);
    }
};

}  // namespace

HRESULT GiveNodeList(NodeVector nodes, IXMLDOMNodeList** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    CComObject<CDomNodeList>* list;
    const HRESULT result = CComObject<CDomNodeList>::CreateInstance(&list);
    if (FAILED(result)) return result;
    list->m_nodes = std::move(nodes);
    // The temporary pointer holds the new object while CopyTo adds the caller's reference.
    return CComPtr<IXMLDOMNodeList>(list).CopyTo(out);
}

HRESULT GiveAttributeMap(XmlNode* element, IXMLDOMNamedNodeMap** out) {
    CComObject<CDomAttributeMap>* map;
    const HRESULT result = CComObject<CDomAttributeMap>::CreateInstance(&map);
    if (FAILED(result)) return result;
    map->m_element = element->Interface();
    return CComPtr<IXMLDOMNamedNodeMap>(map).CopyTo(out);
}
