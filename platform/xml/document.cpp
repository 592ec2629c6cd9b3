/*
 * Implements the XML document object and the error object that reports on its last load. Both load
 * and loadXML bring their text to LoadText as UTF-8, which checks the syntax, builds a tree and
 * validates it when schemas are attached. The document takes on the new tree only after all steps
 * succeed; otherwise Refuse leaves it empty. Each outcome is recorded by SetError in a fresh error
 * object, which get_parseError hands out.
 */
#include "platform/automation/errors.h"
#include "platform/automation/owners.h"
#include "platform/com/module.h"
#include "platform/system/files.h"
#include "platform/system/text.h"
#include "platform/xml/node.h"
#include "platform/xml/schemas.h"
#include "platform/xml/source.h"

namespace {

// The outcome of one load. CDOMDocument fills the public fields right after creating it. The
// getters answer S_FALSE when there was no error, yet still write their value, so a caller may
// read them in either case.
class CDomParseError : public CComObjectRootEx<CComSingleThreadModel>,
                       public IDispatchImpl<IXMLDOMParseError> {
public:
    BEGIN_COM_MAP(CDomParseError)
    COM_INTERFACE_ENTRY(IXMLDOMParseError)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMParseError)
    END_COM_MAP()

    HRESULT get_errorCode(LONG* errorCode) override { return Give(errorCode, m_code); }
    HRESULT get_line(LONG* lineNumber) override { return Give(lineNumber, m_place.line); }
    HRESULT get_linepos(LONG* linePosition) override { return Give(linePosition, m_place.column); }
    HRESULT get_reason(BSTR* reasonString) override {
        return Guarded([&] {
            const HRESULT result = GiveText(m_reason, reasonString);
            // A failure to hand out the text goes before the S_FALSE that means no error.
            return FAILED(result) ? result : Answer();
        });
    }

    HRESULT m_code = S_OK;
    XmlPlace m_place{0, 0};
    std::string m_reason;

private:
    HRESULT Answer() const { return m_code == S_OK ? S_FALSE : S_OK; }
    HRESULT Give(LONG* out, LONG value) const {
        if (!out) return E_POINTER;
        *out = value;
        return Answer();
    }
};

class CDOMDocument : public CComObjectRootEx<CComSingleThreadModel>,
                     public CComCoClass<CDOMDocument, &CLSID_DOMDocument>,
                     public NodeMethods<IXMLDOMDocument2> {
public:
    BEGIN_COM_MAP(CDOMDocument)
    COM_INTERFACE_ENTRY(IXMLDOMDocument2)
    COM_INTERFACE_ENTRY2(IXMLDOMDocument, IXMLDOMDocument2)
    COM_INTERFACE_ENTRY2(IXMLDOMNode, IXMLDOMDocument2)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMDocument2)
    COM_INTERFACE_ENTRY(IXmlNodeAccess)
    END_COM_MAP()

    HRESULT FinalConstruct() {
        // An empty tree and an error object without an error are set up at once, so the document
        // can be used and get_parseError has something to give before the first load.
        StandFor(std::make_shared<XmlTree>(XmlTree::kDocument));
        return SetError(std::nullopt, {});
    }

    HRESULT get_documentElement(IXMLDOMElement** element) override {
        return Guarded([&] {
            return GiveAs(element, [&](IXMLDOMNode** node) {
                return GiveNode(Tree(), {Tree()->DocumentElement(), {}}, node);
            });
        });
    }
    HRESULT createElement(BSTR tagName, IXMLDOMElement** element) override {
        return Guarded([&] {
            // The flag tells CreateLooseNode whether to make an attribute; here it makes an
            // element.
            return GiveAs(element,
                          [&](IXMLDOMNode** node) { return CreateLooseNode(tagName, {}, false, node); });
        });
    }
    HRESULT createAttribute(BSTR name, IXMLDOMAttribute** attribute) override {
        return Guarded([&] {
            return GiveAs(attribute,
                          [&](IXMLDOMNode** node) { return CreateLooseNode(name, {}, true, node); });
        });
    }
    HRESULT createNode(VARIANT type, BSTR name, BSTR namespaceURI, IXMLDOMNode** node) override {
        return Guarded([&] {
            if (!node) return E_POINTER;
            *node = nullptr;
            CComVariant number;
            // The type may come in any form that converts to a number, so the text "1" works like
            // the number 1. Only elements and attributes can be made this way.
            if (FAILED(number.ChangeType(VT_I4, &type))) return E_INVALIDARG;
            if (number.lVal != NODE_ELEMENT && number.lVal != NODE_ATTRIBUTE) return E_INVALIDARG;
            return CreateLooseNode(name, ViewOf(namespaceURI), number.lVal == NODE_ATTRIBUTE, node);
        });
    }

    HRESULT load(VARIANT source, VARIANT_BOOL* isSuccessful) override {
        return Guarded([&] {
            // The out value is false before anything can fail, and only LoadText sets it to true,
            // as its last step but one.
            if (!isSuccessful) return E_POINTER;
            *isSuccessful = VARIANT_FALSE;
            // The source has to be a path in a BSTR; other kinds of source are refused, and the
            // document keeps its content.
            if (source.vt != VT_BSTR) return E_INVALIDARG;
            std::string text;
            const auto error = ReadXmlFile(SystemPath(ToUtf8(ViewOf(source.bstrVal))), text);
            // Even after a read error the text goes along, because Refuse works out the line and
            // column from it.
            return error ? Refuse(*error, text) : LoadText(std::move(text), isSuccessful);
        });
    }
    HRESULT loadXML(BSTR xml, VARIANT_BOOL* isSuccessful) override {
        return Guarded([&] {
            if (!isSuccessful) return E_POINTER;
            *isSuccessful = VARIANT_FALSE;
            std::u16string_view text = ViewOf(xml);
            // A byte order mark is no part of the XML and would otherwise stand before its first
            // character.
            if (text.starts_with(u'\uFEFF')) text.remove_prefix(1);
            return LoadText(ToUtf8(text), isSuccessful);
        });
    }
    HRESULT get_parseError(IXMLDOMParseError** errorObject) override { return m_error.CopyTo(errorObject); }

    // The flag is kept and given back; load finishes before it returns, whichever value it has.
    HRESULT get_async(VARIANT_BOOL* isAsync) override { return Give(m_isAsync, isAsync); }
    HRESULT put_async(VARIANT_BOOL isAsync) override {
        m_isAsync = isAsync;
        return S_OK;
    }
    HRESULT get_resolveExternals(VARIANT_BOOL* isResolving) override {
        return Give(m_isResolving, isResolving);
    }
    HRESULT put_resolveExternals(VARIANT_BOOL isResolving) override {
        m_isResolving = isResolving;
        return S_OK;
    }
    HRESULT putref_schemas(VARIANT otherCollection) override {
        const bool detach = otherCollection.vt == VT_EMPTY || otherCollection.vt == VT_NULL;
        if (!detach && otherCollection.vt != VT_UNKNOWN && otherCollection.vt != VT_DISPATCH)
            return E_INVALIDARG;
        // An IDispatch pointer shares its place in the variant with punkVal and is an IUnknown
        // too, so one query serves both types. An object without ISchemaAccess is refused and the
        // earlier schemas stay, while a null pointer detaches them. A change takes effect at the
        // next load.
        CComQIPtr<ISchemaAccess> schemas(detach ? nullptr : otherCollection.punkVal);
        if (!detach && otherCollection.punkVal && !schemas) return E_INVALIDARG;
        m_schemas = schemas;
        return S_OK;
    }

private:
    static HRESULT Give(VARIANT_BOOL value, VARIANT_BOOL* out) {
        if (!out) return E_POINTER;
        *out = value;
        return S_OK;
    }

    // Hands out the node that `give` answers, by its own kind of interface.
    template <class DomInterface, class Function>
    static HRESULT GiveAs(DomInterface** out, Function give) {
        if (!out) return E_POINTER;
        *out = nullptr;
        CComPtr<IXMLDOMNode> node;
        const HRESULT result = give(&node);
        // Only S_OK comes with a node. S_FALSE passes through with a null out value, so a plain
        // success test would not do here.
        return result == S_OK ? node.QueryInterface(out) : result;
    }

    void StandFor(std::shared_ptr<XmlTree> tree) {
        // The root is read in a statement of its own, because in a single call the tree might be
        // moved away before Root is called on it.
        const pugi::xml_node root = tree->Root();
        Place(std::move(tree), {root, {}});
    }

    HRESULT LoadText(std::string text, VARIANT_BOOL* isSuccessful) {
        // Syntax comes first, on the untouched text, so that positions in the error fit what the
        // caller passed.
        if (const auto error = CheckXmlSyntax(text)) return Refuse(*error, text);
        auto tree = std::make_shared<XmlTree>(XmlTree::kDocument);
        const std::string original =
            m_schemas ? text : std::string();  // the tree changes the text that it takes
        auto error = tree->Load(std::move(text));
        // Validation works on the new tree before the document takes it. The copy above is made
        // just for this step, which may still need positions in the text as it came.
        if (!error && m_schemas) error = ValidateTree(*tree, m_schemas->Schemas());
        if (error) return Refuse(*error, original);
        StandFor(std::move(tree));
        *isSuccessful = VARIANT_TRUE;
        return SetError(std::nullopt, {});
    }

    // Leaves an empty document and the reason.
    HRESULT Refuse(const XmlError& error, std::string_view text) {
        StandFor(std::make_shared<XmlTree>(XmlTree::kDocument));
        const HRESULT result = SetError(error, text);
        // A refused text is no failure of the call: the caller sees S_FALSE and an isSuccessful of
        // false. A real failure comes back only if the error object can't be made.
        return FAILED(result) ? result : S_FALSE;
    }

    // A new object each time: whoever asked for the last one keeps what it said.
    HRESULT SetError(const std::optional<XmlError>& error, std::string_view text) {
        CComObject<CDomParseError>* object;
        const HRESULT result = CComObject<CDomParseError>::CreateInstance(&object);
        if (FAILED(result)) return result;
        // CreateInstance gives an object without a reference, and this assignment takes the first
        // one. The raw pointer stays valid below because m_error holds the object.
        m_error = object;
        if (!error) return S_OK;
        object->m_code = error->code;
        // Turns the position in the text into the line and column that the getters report, so the
        // text has to be the one that the position was counted in.
        object->m_place = PlaceOf(text, error->position);
        object->m_reason = error->reason;
        return S_OK;
    }

    CComPtr<ISchemaAccess> m_schemas;
    // Not null once FinalConstruct has succeeded: SetError replaces it only after a new object
    // exists.
    CComPtr<IXMLDOMParseError> m_error;
    VARIANT_BOOL m_isAsync = VARIANT_TRUE;
    VARIANT_BOOL m_isResolving = VARIANT_FALSE;
};

REGISTER_CLASS(CDOMDocument);

}  // namespace
