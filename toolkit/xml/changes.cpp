/*
 * Changes XML documents through MSXML: sets attributes, creates elements and inserts XML given as
 * text. The three fragment functions at the end share PlaceFragment, which has LoadXmlFragment
 * parse the text in a scratch document and MergeXmlNodes move the elements over. Functions that
 * hand out a node or list clear the caller's pointer before they check the rest, so an early
 * return leaves it null.
 */
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

enum class Place { LastChild, Behind, Before };

// Moves the nodes into the target's document, in their order.
HRESULT MergeXmlNodes(IXMLDOMNodeList* nodes, IXMLDOMNode* target, Place place, IXMLDOMNode** last) {
    CComPtr<IXMLDOMNode> parent = target;
    CComVariant before;  // empty: at the end
    // LastChild inserts into the target itself, the other places into its parent, so a target
    // without a parent fails. Behind a last child there is no next sibling; before stays empty and
    // the nodes go to the end.
    if (place != Place::LastChild) {
        CComPtr<IXMLDOMNode> next = target;
        parent.Release();
        if (FAILED(target->get_parentNode(&parent)) || !parent) return E_FAIL;
        if (place == Place::Behind) target->get_nextSibling(&next);
        if (next) before = CComVariant(static_cast<IUnknown*>(next.p));
    }
    LONG count = 0;
    HRESULT hr = nodes->get_length(&count);
    CComPtr<IXMLDOMNode> moved;
    // Each node goes before the same fixed neighbour, which keeps their order. The count is taken
    // once and the index keeps rising, so the list must not shrink as nodes leave. After a failure
    // the nodes already moved stay in the target.
    for (LONG i = 0; i < count && SUCCEEDED(hr); ++i) {
        CComPtr<IXMLDOMNode> node;
        hr = nodes->get_item(i, &node);
        if (SUCCEEDED(hr)) hr = parent->insertBefore(node, before, &moved);
    }
    if (FAILED(hr)) return hr;
    // An empty list ends here, for example when the fragment holds no element.
    if (!moved) return E_FAIL;
    *last = moved.Detach();
    return S_OK;
}

HRESULT PlaceFragment(IXMLDOMNode* target, const OLECHAR* fragment, const OLECHAR* namespaceUri, Place place,
                      IXMLDOMNode** last) {
    if (!last) return E_POINTER;
    *last = nullptr;
    if (!target) return E_POINTER;
    CComPtr<IXMLDOMNodeList> elements;
    const HRESULT hr = LoadXmlFragment(fragment, namespaceUri, &elements);
    return SUCCEEDED(hr) ? MergeXmlNodes(elements, target, place, last) : hr;
}

}  // namespace

HRESULT SetXmlAttribute(IXMLDOMNode* node, const OLECHAR* name, const VARIANT& value) {
    if (!node) return E_POINTER;
    // Only elements have setAttribute; another kind of node, such as text, gives E_FAIL.
    const CComQIPtr<IXMLDOMElement> element(node);
    return element ? element->setAttribute(CComBSTR(name), value) : E_FAIL;
}

HRESULT CreateChildElement(IXMLDOMDocument* document, IXMLDOMNode* parent, const OLECHAR* name,
                           const OLECHAR* namespaceUri, IXMLDOMNode** element) {
    if (!element) return E_POINTER;
    *element = nullptr;
    if (!document || !parent) return E_POINTER;
    // An empty namespaceUri is allowed and means no namespace; only null is refused.
    if (ViewOfText(name).empty() || !namespaceUri) return E_INVALIDARG;
    CComPtr<IXMLDOMNode> created;
    const HRESULT hr = document->createNode(CComVariant(LONG{NODE_ELEMENT}), CComBSTR(name),
                                            CComBSTR(namespaceUri), &created);
    if (hr != S_OK) return hr;
    return created ? parent->appendChild(created, element) : E_POINTER;
}

HRESULT AppendChildElementAt(IXMLDOMDocument* document, const OLECHAR* path, const OLECHAR* name,
                             const OLECHAR* namespaceUri, IXMLDOMNode** element) {
    if (!element) return E_POINTER;
    *element = nullptr;
    if (!document) return E_POINTER;
    if (ViewOfText(name).empty() || !path || !namespaceUri) return E_INVALIDARG;
    CComPtr<IXMLDOMNode> parent;
    const HRESULT hr = document->selectSingleNode(CComBSTR(path), &parent);
    // A path without a match yields S_FALSE and no element. Callers must compare with S_OK, since
    // SUCCEEDED would accept it.
    return hr == S_OK ? CreateChildElement(document, parent, name, namespaceUri, element) : hr;
}

HRESULT AppendXmlElement(IXMLDOMDocument* document, const OLECHAR* path, const OLECHAR* name,
                         IXMLDOMNode** element) {
    const HRESULT hr = AppendChildElementAt(document, path, name, u"", element);
    // Turns "no such path" into a plain failure, so here SUCCEEDED is enough.
    return hr == S_FALSE ? E_FAIL : hr;
}

// The text is parsed on its own, so it needs a single root element and must declare the prefixes
// it uses. The root moves over with all its content.
HRESULT AppendParsedXmlNode(IXMLDOMNode* parent, const OLECHAR* xml, IXMLDOMNode** element) {
    if (!element) return E_POINTER;
    *element = nullptr;
    if (!parent) return E_POINTER;
    if (ViewOfText(xml).empty()) return E_INVALIDARG;
    CComPtr<IXMLDOMDocument2> scratch;
    CComPtr<IXMLDOMElement> parsed;
    if (!TryCreateXmlDocument(CComBSTR(xml), &scratch)) return E_FAIL;
    if (scratch->get_documentElement(&parsed) != S_OK || !parsed) return E_FAIL;
    return parent->appendChild(parsed, element);
}

HRESULT LoadXmlFragment(const OLECHAR* fragment, const OLECHAR* namespaceUri, IXMLDOMNodeList** elements) {
    if (!elements) return E_POINTER;
    *elements = nullptr;
    if (ViewOfText(fragment).empty() || !namespaceUri) return E_INVALIDARG;
    // The wrapper gives the text one root, so that siblings such as "<a/><b/>" parse together. Its
    // xmlns puts elements without a prefix into namespaceUri.
    std::u16string wrapped = u"<f";
    if (*namespaceUri) {
        wrapped += u" xmlns=\"";
        AppendXmlEscaped(wrapped, namespaceUri);
        wrapped += u'"';
    }
    // The fragment is markup and goes in unescaped, unlike the namespace, which stands in an
    // attribute.
    wrapped.append(u">").append(fragment).append(u"</f>");
    CComPtr<IXMLDOMDocument2> scratch;
    VARIANT_BOOL loaded = VARIANT_FALSE;
    const HRESULT hr = CreateXmlDocument(CComBSTR(std::u16string_view(wrapped)), &scratch, &loaded);
    // Selects elements only; text and comments at the top level of the fragment are left behind.
    return SUCCEEDED(hr) ? scratch->selectNodes(CComBSTR(u"f/*"), elements) : hr;
}

HRESULT AppendXmlFragment(IXMLDOMNode* target, const OLECHAR* fragment, const OLECHAR* namespaceUri,
                          IXMLDOMNode** last) {
    return PlaceFragment(target, fragment, namespaceUri, Place::LastChild, last);
}

HRESULT InsertXmlFragmentAfter(IXMLDOMNode* target, const OLECHAR* fragment, const OLECHAR* namespaceUri,
                               IXMLDOMNode** last) {
    return PlaceFragment(target, fragment, namespaceUri, Place::Behind, last);
}

// "<a/><b/>" before t gives a, b, t, and last is b.
HRESULT InsertXmlFragmentBefore(IXMLDOMNode* target, const OLECHAR* fragment, const OLECHAR* namespaceUri,
                                IXMLDOMNode** last) {
    return PlaceFragment(target, fragment, namespaceUri, Place::Before, last);
}
