#pragma once

// Reading and changing XML documents through the DOM, and writing text into them.
//
// A path is a query below the node given. Documents and nodes are borrowed; out pointers receive a reference
// of the caller's, and null on failure.

#include <span>
#include <string>
#include <string_view>

#include "platform/platform.h"
#include "platform/xml/dom.h"

// --- Texts for documents -------------------------------------------------------------------------------

// Adds a text so that it can stand in an attribute or element of the document that is being written. Every
// text that is not fixed goes through here, exactly once.
void AppendXmlEscaped(std::u16string& document, std::u16string_view text);
std::u16string XmlEscaped(std::u16string_view text);
inline std::u16string XmlEscaped(BSTR text) {
    return XmlEscaped(ViewOf(text));
}
// The same for a value, converted to text.
HRESULT XmlEscapeValue(const VARIANT& value, BSTR* escaped);
// The document with each "%s" replaced by the next of these texts, escaped.
std::u16string FillDocument(std::u16string_view document, std::span<const std::u16string> texts);

// The time now in UTC: "2024-05-17T08:30:00".
CComBSTR GetTimeStampString();

// --- Documents -----------------------------------------------------------------------------------------

// Without schemas. loaded tells whether the text is well formed; the document is handed out in any case, and
// the answer is S_OK.
HRESULT CreateXmlDocument(BSTR xml, IXMLDOMDocument2** document, VARIANT_BOOL* loaded);
// True when the text is well formed.
bool TryCreateXmlDocument(BSTR xml, IXMLDOMDocument2** document);

// --- Reading -------------------------------------------------------------------------------------------

bool XmlNodeExists(IXMLDOMNode* node, const OLECHAR* path);

// The value in the wanted type; real numbers are read with a point or a comma. E_FAIL without such a node.
// value is cleared first and VT_EMPTY after a failure.
HRESULT GetXmlNodeValue(IXMLDOMNode* node, const OLECHAR* path, VARIANT* value, VARTYPE type);

// The same for one type. E_FAIL without such a node; on any failure the out argument keeps its value.
HRESULT GetXmlNodeText(BSTR* text, IXMLDOMNode* node, const OLECHAR* path);
HRESULT GetXmlNodeInt(LONG* value, IXMLDOMNode* node, const OLECHAR* path);
HRESULT GetXmlNodeULong(DWORD* value, IXMLDOMNode* node, const OLECHAR* path);
HRESULT GetXmlNodeUShort(USHORT* value, IXMLDOMNode* node, const OLECHAR* path);
HRESULT GetXmlNodeByte(BYTE* value, IXMLDOMNode* node, const OLECHAR* path);
HRESULT GetXmlNodeBool(bool* value, IXMLDOMNode* node, const OLECHAR* path);
// For what may be missing: S_OK and found = false then.
HRESULT GetXmlNodeBoolFlag(bool* value, bool* found, IXMLDOMNode* node, const OLECHAR* path);
HRESULT GetOptionalXmlNodeULong(DWORD* value, bool* found, IXMLDOMNode* node, const OLECHAR* path);
HRESULT GetOptionalXmlNodeByte(BYTE* value, bool* found, IXMLDOMNode* node, const OLECHAR* path);

// The text of a node with all below it.
HRESULT GetNodeTextByXPath(IXMLDOMNode* node, const OLECHAR* path, BSTR* text);

// --- Changing ------------------------------------------------------------------------------------------

// An attribute of that name is replaced.
HRESULT SetXmlAttribute(IXMLDOMNode* node, const OLECHAR* name, const VARIANT& value);

// A new last child of the node that the path finds in the document; E_FAIL when it finds none.
HRESULT AppendXmlElement(IXMLDOMDocument* document, const OLECHAR* path, const OLECHAR* name,
                         IXMLDOMNode** element);
// The same in a namespace (may be empty); S_FALSE when the path finds nothing.
HRESULT AppendChildElementAt(IXMLDOMDocument* document, const OLECHAR* path, const OLECHAR* name,
                             const OLECHAR* namespaceUri, IXMLDOMNode** element);
// The same below a given node.
HRESULT CreateChildElement(IXMLDOMDocument* document, IXMLDOMNode* parent, const OLECHAR* name,
                           const OLECHAR* namespaceUri, IXMLDOMNode** element);

// The one element that the text holds becomes the parent's last child; E_FAIL when it is not well formed.
HRESULT AppendParsedXmlNode(IXMLDOMNode* parent, const OLECHAR* xml, IXMLDOMNode** element);

// A fragment is a text of any number of elements. They get the namespace, unless it is empty.
HRESULT LoadXmlFragment(const OLECHAR* fragment, const OLECHAR* namespaceUri, IXMLDOMNodeList** elements);
// Move the fragment's elements into the target's document, in their order: as last children of the target, or
// behind it, or before it. `last` is the last one moved; E_FAIL when there is none.
HRESULT AppendXmlFragment(IXMLDOMNode* target, const OLECHAR* fragment, const OLECHAR* namespaceUri,
                          IXMLDOMNode** last);
HRESULT InsertXmlFragmentAfter(IXMLDOMNode* target, const OLECHAR* fragment, const OLECHAR* namespaceUri,
                               IXMLDOMNode** last);
HRESULT InsertXmlFragmentBefore(IXMLDOMNode* target, const OLECHAR* fragment, const OLECHAR* namespaceUri,
                                IXMLDOMNode** last);
