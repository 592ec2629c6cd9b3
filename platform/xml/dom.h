#pragma once

// XML documents behind COM: the document, its nodes, selection by path, and validation against a
// collection of schemas.
//
// Names in a query match as they are written in the document, prefix included and case-sensitive:
// "FDT/DtmDevice" finds elements of a default namespace, "fdt:x" only elements written so. No prefix
// is ever declared for a query. From an element a path is relative; a leading "/" or "//" starts at
// the root of its document. Values in quotes compare as text, others as numbers.
//
// Objects live on the thread that created the document. A node keeps its document alive.

#include "platform/automation/bstr.h"
#include "platform/automation/variant.h"
#include "platform/com/unknown.h"

struct IXMLDOMNode;

enum DOMNodeType : LONG {
    NODE_ELEMENT = 1,
    NODE_ATTRIBUTE = 2,
    NODE_TEXT = 3,
    NODE_CDATA_SECTION = 4,
    NODE_PROCESSING_INSTRUCTION = 7,
    NODE_COMMENT = 8,
    NODE_DOCUMENT = 9,
};

// A snapshot: its nodes may be moved or removed while it is walked. Indexes start at 0.
struct IXMLDOMNodeList : IDispatch {
    // S_FALSE and null behind the end.
    virtual HRESULT get_item(LONG index, IXMLDOMNode** listItem) = 0;
    virtual HRESULT get_length(LONG* listLength) = 0;
    virtual HRESULT nextNode(IXMLDOMNode** nextItem) = 0;
    virtual HRESULT reset() = 0;
};
DECLARE_UUID(IXMLDOMNodeList, "2933BF82-7B36-11D2-B20E-00C04F983E60");

// The attributes of an element, in document order.
struct IXMLDOMNamedNodeMap : IDispatch {
    // S_FALSE and null when there is none of that name.
    virtual HRESULT getNamedItem(BSTR name, IXMLDOMNode** namedItem) = 0;
    // Takes a free attribute in; one of the same name is replaced and keeps its place.
    virtual HRESULT setNamedItem(IXMLDOMNode* newItem, IXMLDOMNode** nameItem) = 0;
    virtual HRESULT get_item(LONG index, IXMLDOMNode** listItem) = 0;
    virtual HRESULT get_length(LONG* listLength) = 0;
};
DECLARE_UUID(IXMLDOMNamedNodeMap, "2933BF83-7B36-11D2-B20E-00C04F983E60");

// Every out pointer may be null where the caller does not want the result of a change (insertBefore,
// replaceChild, removeChild, appendChild). Getters that find nothing answer S_FALSE and null.
struct IXMLDOMNode : IDispatch {
    virtual HRESULT get_nodeName(BSTR* name) = 0;
    // The text of an attribute, text or comment; VT_NULL for an element or document.
    virtual HRESULT get_nodeValue(VARIANT* value) = 0;
    virtual HRESULT put_nodeValue(VARIANT value) = 0;
    virtual HRESULT get_nodeType(DOMNodeType* type) = 0;
    virtual HRESULT get_parentNode(IXMLDOMNode** parent) = 0;
    virtual HRESULT get_childNodes(IXMLDOMNodeList** childList) = 0;
    virtual HRESULT get_firstChild(IXMLDOMNode** firstChild) = 0;
    virtual HRESULT get_lastChild(IXMLDOMNode** lastChild) = 0;
    virtual HRESULT get_nextSibling(IXMLDOMNode** nextSibling) = 0;
    // S_FALSE and null for anything but an element.
    virtual HRESULT get_attributes(IXMLDOMNamedNodeMap** attributeMap) = 0;
    // Children may come from another document; they are moved, not copied. refChild is VT_UNKNOWN or
    // VT_DISPATCH with a child of this node, or empty or null to append.
    virtual HRESULT insertBefore(IXMLDOMNode* newChild, VARIANT refChild, IXMLDOMNode** outNewChild) = 0;
    virtual HRESULT replaceChild(IXMLDOMNode* newChild, IXMLDOMNode* oldChild, IXMLDOMNode** outOldChild) = 0;
    virtual HRESULT removeChild(IXMLDOMNode* childNode, IXMLDOMNode** oldChild) = 0;
    virtual HRESULT appendChild(IXMLDOMNode* newChild, IXMLDOMNode** outNewChild) = 0;
    // S_FALSE with VARIANT_FALSE.
    virtual HRESULT hasChildNodes(VARIANT_BOOL* hasChild) = 0;
    virtual HRESULT cloneNode(VARIANT_BOOL deep, IXMLDOMNode** cloneRoot) = 0;
    // The texts of the node and of all below it, joined.
    virtual HRESULT get_text(BSTR* text) = 0;
    virtual HRESULT put_text(BSTR text) = 0;
    // As get_text, in a VT_BSTR whatever a schema says about the type.
    virtual HRESULT get_nodeTypedValue(VARIANT* typedValue) = 0;
    virtual HRESULT put_nodeTypedValue(VARIANT typedValue) = 0;
    // The node as text that loads again alone: the namespaces that it uses are declared on it.
    virtual HRESULT get_xml(BSTR* xmlString) = 0;
    // The matches in document order, each once. No match: S_OK and an empty list. E_FAIL for a
    // malformed query.
    virtual HRESULT selectNodes(BSTR queryString, IXMLDOMNodeList** resultList) = 0;
    // The first match. No match: S_FALSE and null. E_FAIL for a malformed query.
    virtual HRESULT selectSingleNode(BSTR queryString, IXMLDOMNode** resultNode) = 0;
    // The name without its prefix.
    virtual HRESULT get_baseName(BSTR* nameString) = 0;
};
DECLARE_UUID(IXMLDOMNode, "2933BF80-7B36-11D2-B20E-00C04F983E60");

struct IXMLDOMAttribute : IXMLDOMNode {
    virtual HRESULT get_name(BSTR* attributeName) = 0;
    virtual HRESULT get_value(VARIANT* attributeValue) = 0;
    virtual HRESULT put_value(VARIANT attributeValue) = 0;
};
DECLARE_UUID(IXMLDOMAttribute, "2933BF85-7B36-11D2-B20E-00C04F983E60");

struct IXMLDOMElement : IXMLDOMNode {
    virtual HRESULT get_tagName(BSTR* tagName) = 0;
    // S_FALSE and VT_NULL when there is none of that name.
    virtual HRESULT getAttribute(BSTR name, VARIANT* value) = 0;
    virtual HRESULT setAttribute(BSTR name, VARIANT value) = 0;
};
DECLARE_UUID(IXMLDOMElement, "2933BF86-7B36-11D2-B20E-00C04F983E60");

// Why the last load failed. Lines and columns count from 1; all 0 and S_FALSE when nothing failed.
struct IXMLDOMParseError : IDispatch {
    virtual HRESULT get_errorCode(LONG* errorCode) = 0;
    virtual HRESULT get_reason(BSTR* reasonString) = 0;
    virtual HRESULT get_line(LONG* lineNumber) = 0;
    virtual HRESULT get_linepos(LONG* linePosition) = 0;
};
DECLARE_UUID(IXMLDOMParseError, "3EFAA426-272F-11D2-836F-0000F87A7782");

// Error codes of a failed load. A missing file and a schema that the collection lacks share the first;
// the reason then names the schema, for example "x-schema:DTMStateSchema.xml".
inline constexpr HRESULT XML_E_RESOURCE_NOT_FOUND = MakeResult(0x800C0006);
inline constexpr HRESULT XML_E_NOT_WELL_FORMED = MakeResult(0xC00CE500);
inline constexpr HRESULT XML_E_INVALID = MakeResult(0xC00CE010);

// Schemas by namespace. Schemas may refer to others that are added later.
struct IXMLDOMSchemaCollection : IDispatch {
    // schema: VT_BSTR with the path of an XML-Data schema file. An equal namespace is replaced. Fails, and
    // changes nothing, when the file cannot be read or is no such schema.
    virtual HRESULT add(BSTR namespaceURI, VARIANT schema) = 0;
};
DECLARE_UUID(IXMLDOMSchemaCollection, "373984C8-B845-449B-91E7-45AC83036ADE");

struct IXMLDOMDocument : IXMLDOMNode {
    virtual HRESULT get_documentElement(IXMLDOMElement** element) = 0;
    virtual HRESULT createElement(BSTR tagName, IXMLDOMElement** element) = 0;
    virtual HRESULT createAttribute(BSTR name, IXMLDOMAttribute** attribute) = 0;
    // type: the number of a DOMNodeType, elements and attributes only. The prefix of the name is declared
    // for the namespace wherever the node ends up.
    virtual HRESULT createNode(VARIANT type, BSTR name, BSTR namespaceURI, IXMLDOMNode** node) = 0;
    // source: VT_BSTR with a path. Result and document as with loadXML.
    virtual HRESULT load(VARIANT source, VARIANT_BOOL* isSuccessful) = 0;
    // S_OK and VARIANT_TRUE, or S_FALSE and VARIANT_FALSE: then the document is empty and the parse error
    // tells why. A declared encoding is ignored, a DOCTYPE is refused, nothing is ever fetched.
    virtual HRESULT loadXML(BSTR xml, VARIANT_BOOL* isSuccessful) = 0;
    virtual HRESULT get_parseError(IXMLDOMParseError** errorObject) = 0;
    // Stored only: loading is always done when the call returns.
    virtual HRESULT get_async(VARIANT_BOOL* isAsync) = 0;
    virtual HRESULT put_async(VARIANT_BOOL isAsync) = 0;
    virtual HRESULT get_resolveExternals(VARIANT_BOOL* isResolving) = 0;
    virtual HRESULT put_resolveExternals(VARIANT_BOOL isResolving) = 0;
};
DECLARE_UUID(IXMLDOMDocument, "2933BF81-7B36-11D2-B20E-00C04F983E60");

struct IXMLDOMDocument2 : IXMLDOMDocument {
    // otherCollection: VT_UNKNOWN or VT_DISPATCH with an IXMLDOMSchemaCollection; empty or null detaches.
    // Later loads are checked against it: elements and attributes of "x-schema:" namespaces must be valid,
    // others need only be well formed. Without a collection nothing is checked.
    virtual HRESULT putref_schemas(VARIANT otherCollection) = 0;
};
DECLARE_UUID(IXMLDOMDocument2, "2933BF95-7B36-11D2-B20E-00C04F983E60");

inline constexpr CLSID CLSID_DOMDocument = MakeGuid("F6D90F11-9C73-11D3-B32E-00C04F990BB4");
inline constexpr CLSID CLSID_XMLSchemaCache = MakeGuid("373984C9-B845-449B-91E7-45AC83036ADE");

// Among the matches of `path` below `node`, the first whose attribute has exactly this value; S_FALSE
// and null when there is none. For names that come from outside: a quote in one cannot change the query.
PLATFORM_API HRESULT SelectNodeByAttribute(IXMLDOMNode* node, BSTR path, BSTR attribute, BSTR value,
                                           IXMLDOMNode** result);
