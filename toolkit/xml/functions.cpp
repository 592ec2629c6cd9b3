#include "toolkit/xml/qoFDT_XmlFunctions.h"

#include "toolkit/include/ValueText.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

// --- Texts for documents -------------------------------------------------------------------------------

void AppendXmlEscaped(std::u16string& document, std::u16string_view text) {
    // Most texts need nothing, so they are copied in runs.
    std::size_t start = 0;
    const auto replace = [&](std::size_t at, std::u16string_view replacement) {
        document.append(text.substr(start, at - start)).append(replacement);
        start = at + 1;
    };
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char16_t c = text[i];
        const bool isHigh = c >= 0xD800 && c <= 0xDBFF, isLow = c >= 0xDC00 && c <= 0xDFFF;
        if (c == u'&') {
            replace(i, u"&amp;");
        } else if (c == u'<') {
            replace(i, u"&lt;");
        } else if (c == u'>') {
            replace(i, u"&gt;");
        } else if (c == u'"') {
            replace(i, u"&quot;");
        } else if (c == u'\t') {  // a reader would turn white space of an attribute into blanks
            replace(i, u"&#9;");
        } else if (c == u'\n') {
            replace(i, u"&#10;");
        } else if (c == u'\r') {
            replace(i, u"&#13;");
        } else if (isHigh && i + 1 < text.size() && text[i + 1] >= 0xDC00 && text[i + 1] <= 0xDFFF) {
            ++i;
        } else if (c < u' ' || isHigh || isLow || c >= 0xFFFE) {
            replace(i, u"\uFFFD");  // no document can hold it
        }
    }
    document.append(text.substr(start));
}

std::u16string XmlEscaped(std::u16string_view text) {
    std::u16string escaped;
    AppendXmlEscaped(escaped, text);
    return escaped;
}

std::u16string FillDocument(std::u16string_view document, std::span<const std::u16string> texts) {
    std::u16string filled;
    for (const std::u16string& text : texts) {
        const size_t place = document.find(u"%s");
        if (place == document.npos) break;
        filled += document.substr(0, place);
        AppendXmlEscaped(filled, text);
        document.remove_prefix(place + 2);
    }
    return filled.append(document);
}

HRESULT XmlEscapeValue(const VARIANT& value, BSTR* escaped) {
    if (!escaped) return E_POINTER;
    CComVariant converted;
    const bool isText = value.vt == VT_BSTR || value.vt == VT_EMPTY || value.vt == VT_NULL;
    const HRESULT hr = isText ? S_OK : converted.ChangeType(VT_BSTR, &value);
    if (FAILED(hr)) return hr;
    const VARIANT& text = value.vt == VT_BSTR ? value : converted;
    std::u16string document;
    if (text.vt == VT_BSTR) AppendXmlEscaped(document, ViewOf(text.bstrVal));
    *escaped = CComBSTR(document).Detach();
    return S_OK;
}

CComBSTR GetTimeStampString() {
    SYSTEMTIME now;
    GetSystemTime(&now);
    return CComBSTR(FormatText(u"%04u-%02u-%02uT%02u:%02u:%02u", now.wYear, now.wMonth, now.wDay, now.wHour,
                               now.wMinute, now.wSecond));
}

// --- Documents -----------------------------------------------------------------------------------------

HRESULT CreateXmlDocument(BSTR xml, IXMLDOMDocument2** document, VARIANT_BOOL* loaded) {
    if (!document || !loaded) return E_INVALIDARG;
    *document = nullptr;
    *loaded = VARIANT_FALSE;
    CComPtr<IXMLDOMDocument2> created;
    if (FAILED(created.CoCreateInstance(CLSID_DOMDocument)) || !created) return E_POINTER;
    created->put_async(VARIANT_FALSE);
    created->put_resolveExternals(VARIANT_FALSE);
    created->loadXML(xml, loaded);
    *document = created.Detach();
    return S_OK;
}

bool TryCreateXmlDocument(BSTR xml, IXMLDOMDocument2** document) {
    VARIANT_BOOL loaded = VARIANT_FALSE;
    return SUCCEEDED(CreateXmlDocument(xml, document, &loaded)) && loaded;
}

// --- Reading -------------------------------------------------------------------------------------------

namespace {

// The XPath of a DOM call is a BSTR.
HRESULT Select(IXMLDOMNode* node, const OLECHAR* path, IXMLDOMNode** found) {
    return node->selectSingleNode(CComBSTR(path), found);
}

CComPtr<IXMLDOMNode> FindNode(IXMLDOMNode* node, const OLECHAR* path) {
    CComPtr<IXMLDOMNode> found;
    if (!node || ViewOfText(path).empty() || FAILED(Select(node, path, &found))) return nullptr;
    return found;
}

HRESULT ReadNode(IXMLDOMNode* node, CComVariant* value, VARTYPE type) {
    const HRESULT hr =
        type == VT_BSTR ? node->get_nodeValue(value->Out()) : node->get_nodeTypedValue(value->Out());
    if (FAILED(hr)) return hr;
    if (type == VT_BSTR || value->vt != VT_BSTR) return FdtVariantChangeType(value, value, type);
    const CComVariant text(*value);
    return ReadExactText(ViewOf(text.bstrVal), type, value);
}

template <class Value>
HRESULT ReadOptional(Value* value, bool* found, IXMLDOMNode* node, const OLECHAR* path, VARTYPE type,
                     Value VARIANT::*member) {
    if (!value || !found) return E_INVALIDARG;
    *found = false;
    const CComPtr<IXMLDOMNode> selected = FindNode(node, path);
    if (!selected) return S_OK;
    CComVariant read;
    const HRESULT hr = ReadNode(selected, &read, type);
    if (FAILED(hr)) return hr;
    *value = read.*member;
    *found = true;
    return S_OK;
}

template <class Value>
HRESULT ReadRequired(Value* value, IXMLDOMNode* node, const OLECHAR* path, VARTYPE type,
                     Value VARIANT::*member) {
    bool found = false;
    const HRESULT hr = ReadOptional(value, &found, node, path, type, member);
    return SUCCEEDED(hr) && !found ? E_FAIL : hr;
}

}  // namespace

bool XmlNodeExists(IXMLDOMNode* node, const OLECHAR* path) {
    return FindNode(node, path) != nullptr;
}

HRESULT GetXmlNodeValue(IXMLDOMNode* node, const OLECHAR* path, VARIANT* value, VARTYPE type) {
    if (!node || !value) return E_POINTER;
    if (ViewOfText(path).empty()) return E_INVALIDARG;
    CComPtr<IXMLDOMNode> selected;
    HRESULT hr = Select(node, path, &selected);
    if (FAILED(hr)) return hr;
    if (!selected) return E_FAIL;
    VariantClear(value);
    CComVariant read;
    hr = ReadNode(selected, &read, type);
    return SUCCEEDED(hr) ? read.Detach(value) : hr;
}

HRESULT GetXmlNodeText(BSTR* text, IXMLDOMNode* node, const OLECHAR* path) {
    if (!text) return E_INVALIDARG;
    const CComPtr<IXMLDOMNode> selected = FindNode(node, path);
    if (!selected) return E_FAIL;
    CComVariant read;
    const HRESULT hr = ReadNode(selected, &read, VT_BSTR);
    if (FAILED(hr)) return hr;
    read.vt = VT_EMPTY;
    *text = read.bstrVal;
    return S_OK;
}

HRESULT GetXmlNodeInt(LONG* value, IXMLDOMNode* node, const OLECHAR* path) {
    return ReadRequired(value, node, path, VT_I4, &VARIANT::lVal);
}

HRESULT GetXmlNodeULong(DWORD* value, IXMLDOMNode* node, const OLECHAR* path) {
    return ReadRequired(value, node, path, VT_UI4, &VARIANT::ulVal);
}

HRESULT GetXmlNodeUShort(USHORT* value, IXMLDOMNode* node, const OLECHAR* path) {
    return ReadRequired(value, node, path, VT_UI2, &VARIANT::uiVal);
}

HRESULT GetXmlNodeByte(BYTE* value, IXMLDOMNode* node, const OLECHAR* path) {
    return ReadRequired(value, node, path, VT_UI1, &VARIANT::bVal);
}

HRESULT GetXmlNodeBoolFlag(bool* value, bool* found, IXMLDOMNode* node, const OLECHAR* path) {
    if (!value) return E_INVALIDARG;
    VARIANT_BOOL read = VARIANT_FALSE;
    const HRESULT hr = ReadOptional(&read, found, node, path, VT_BOOL, &VARIANT::boolVal);
    if (SUCCEEDED(hr) && *found) *value = read != VARIANT_FALSE;
    return hr;
}

HRESULT GetXmlNodeBool(bool* value, IXMLDOMNode* node, const OLECHAR* path) {
    bool found = false;
    const HRESULT hr = GetXmlNodeBoolFlag(value, &found, node, path);
    return SUCCEEDED(hr) && !found ? E_FAIL : hr;
}

HRESULT GetOptionalXmlNodeULong(DWORD* value, bool* found, IXMLDOMNode* node, const OLECHAR* path) {
    return ReadOptional(value, found, node, path, VT_UI4, &VARIANT::ulVal);
}

HRESULT GetOptionalXmlNodeByte(BYTE* value, bool* found, IXMLDOMNode* node, const OLECHAR* path) {
    return ReadOptional(value, found, node, path, VT_UI1, &VARIANT::bVal);
}

HRESULT GetNodeTextByXPath(IXMLDOMNode* node, const OLECHAR* path, BSTR* text) {
    if (!node || !text) return E_POINTER;
    if (ViewOfText(path).empty()) return E_INVALIDARG;
    CComPtr<IXMLDOMNode> selected;
    const HRESULT hr = Select(node, path, &selected);
    if (FAILED(hr)) return hr;
    return selected ? selected->get_text(text) : E_FAIL;
}
