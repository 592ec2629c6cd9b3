// The parameters' names, descriptions and labels in the user's language.

#include <algorithm>

#include "toolkit/include/ParamCollection.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_DtmTranslationImpl.h"
#include "toolkit/include/qoFDT_Files.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_XmlFunctions.h"

using Translation = CqoFDT_DtmTranslationImpl;

namespace {

constexpr char16_t kParameters[] = u"localization/DTM/ParameterList/Parameter";
constexpr char16_t kEnumerations[] = u"localization/DTM/EnumerationList/Enumeration";
constexpr DWORD kRequestedLanguage = 991;  // its entries may have no label

// Parameters that hold the path of a file which comes with the translation
constexpr std::pair<DWORD, const char16_t*> kFiles[] = {{102, u"localization/StringList/GsdFiles"},
                                                        {213, u"localization/StringList/EdsFiles"}};

std::vector<CComPtr<IXMLDOMNode>> Select(IXMLDOMNode* node, const OLECHAR* path) {
    std::vector<CComPtr<IXMLDOMNode>> found;
    CComPtr<IXMLDOMNodeList> nodes;
    if (FAILED(node->selectNodes(CComBSTR(path), &nodes))) return found;
    CComPtr<IXMLDOMNode> next;
    while (nodes->nextNode(&next) == S_OK) found.push_back(next);
    return found;
}

bool IsEnumeration(IqoFdtParameterInfo* info, DWORD id) {
    CComVariant kind;
    return SUCCEEDED(info->GetParameterAttribute(CComVariant(id), CComVariant(PA_VALUE_TYPE), &kind)) &&
           (kind.uiVal == VALTYPE_ENUMERATION || kind.uiVal == VALTYPE_BITENUMERATION);
}

}  // namespace

CComBSTR Translation::Find(const std::u16string& path) {
    CComBSTR text;
    VARIANT_BOOL found = VARIANT_FALSE;
    Translate(CComBSTR(path), &text, &found);
    return found ? text : CComBSTR();
}

void Translation::TranslateDtmParameters() {
    const auto info = Neighbour<IqoFdtParameterInfo>();
    const auto handler = Neighbour<IqoFdtParameterHandler4>();
    if (!info || !handler) return;
    const auto put = [&](DWORD id, DWORD attribute, const CComBSTR& text) {
        if (text) info->PutParameterAttribute(CComVariant(id), CComVariant(attribute), CComVariant(text));
    };
    for (const CComPtr<IXMLDOMNode>& element : Select(m_document, kParameters)) {
        DWORD id = 0;
        if (FAILED(GetXmlNodeULong(&id, element, u"@parId")) || !handler->Exists(id)) continue;
        const std::u16string path = FormatText(u"%s[@parId=\"%u\"]", kParameters, id);
        put(id, PA_NAME, Find(path + u"/Name"));
        put(id, PA_DESCRIPTION, Find(path + u"/Description"));
        put(id, PA_TRANSLATION, GetXmlTranslationInfo(element));
        for (const auto& [fileParameter, filePath] : kFiles) {
            const CComBSTR name = id == fileParameter ? Find(filePath) : CComBSTR();
            if (!name) continue;
            CComBSTR file = GetTranslationPath();
            file += name.View();
            put(id, PA_VALUE, MakeAbsolutePath(file));
        }
    }
}

// Labels of enumerations that belong to the parameter of the same id, in exactly the current language.
void Translation::TranslateEnumList() {
    const auto info = Neighbour<IqoFdtParameterInfo>();
    const auto handler = Neighbour<IqoFdtParameterHandler4>();
    if (!info || !handler) return;
    for (const CComPtr<IXMLDOMNode>& element : Select(m_document, kEnumerations)) {
        DWORD id = 0;
        if (FAILED(GetXmlNodeULong(&id, element, u"@id")) || !handler->Exists(id) || !IsEnumeration(info, id))
            continue;
        CComVariant list;
        if (FAILED(info->GetParameterAttribute(CComVariant(id), CComVariant(PA_ENUM_RANGE), &list))) return;
        const auto relabel = [&](LONG value, CComBSTR& label) {
            if (label.Length() == 0) label = FormatText(u"EnumValue = %d", value).c_str();
            const std::u16string path = FormatText(u"EnumerationEntry[@id=\"%d\"]/locale[@code = \"%s\"]",
                                                   value, m_languageCode.m_str);
            CComBSTR text;
            if (SUCCEEDED(GetNodeTextByXPath(element, path.c_str(), &text)) && text) label = text;
        };
        if (FAILED(ReplaceEnumLabels(&list, relabel))) return;
        info->PutParameterAttribute(CComVariant(id), CComVariant(PA_ENUM_RANGE), list);
    }
}

// Parameters that share an enumeration name it by its id.
void Translation::TranslateDtmEnumeration() {
    for (const CComPtr<IXMLDOMNode>& parameter : Select(m_document, kParameters)) {
        DWORD id = 0;
        if (FAILED(GetXmlNodeULong(&id, parameter, u"@parId"))) continue;
        for (const CComPtr<IXMLDOMNode>& enumeration : Select(parameter, u"Enumeration")) {
            CComBSTR reference;
            if (SUCCEEDED(GetXmlNodeText(&reference, enumeration, u"@idRef")))
                TranslateReferencedEnumeration(id, reference);
        }
    }
}

void Translation::TranslateReferencedEnumeration(DWORD id, const CComBSTR& reference) {
    const auto info = Neighbour<IqoFdtParameterInfo>();
    const auto handler = Neighbour<IqoFdtParameterHandler4>();
    const std::u16string path = FormatText(u"%s[@id=\"%s\"]", kEnumerations, reference.m_str);
    VARIANT_BOOL exists = VARIANT_FALSE;
    HasTranslationNode(CComBSTR(path), &exists);
    CComVariant list;
    if (!exists || !info || !handler || !handler->Exists(id) || !IsEnumeration(info, id) ||
        FAILED(info->GetParameterAttribute(CComVariant(id), CComVariant(PA_ENUM_RANGE), &list)))
        return;

    // The description of such a parameter holds those of its entries.
    std::u16string descriptions;
    const auto describe = [&](LONG owner, const CComBSTR& text) {
        descriptions += FormatText(u"<Description id=\"%d\">", owner);
        AppendXmlEscaped(descriptions, text.View());
        descriptions += u"</Description>";
    };
    describe(static_cast<LONG>(id), Find(path + u"/Description"));
    descriptions += u"<EnumerationEntries>";
    const auto relabel = [&](LONG value, CComBSTR& label) {
        const std::u16string entry = path + FormatText(u"/EnumerationEntry[@id=\"%d\"]", value);
        if (label.Length() == 0 && id != kRequestedLanguage)
            label = FormatText(u"EnumValue = %d", value).c_str();
        if (const CComBSTR text = Find(entry + u"/Label")) label = text;
        if (const CComBSTR text = Find(entry + u"/Description")) describe(value, text);
    };
    if (FAILED(ReplaceEnumLabels(&list, relabel))) return;
    const CComBSTR description(FormatText(u"<Enumeration id=\"%u\">", id) + descriptions +
                               u"</EnumerationEntries></Enumeration>");
    info->PutParameterAttribute(CComVariant(id), CComVariant(PA_ENUM_RANGE), list);
    info->PutParameterAttribute(CComVariant(id), CComVariant(PA_DESCRIPTION), CComVariant(description));
}

// --- A parameter's part of the file ---------------------------------------------------------------------

// With shared definitions in place of their references, and the current language alone.
CComBSTR Translation::GetXmlTranslationInfo(IXMLDOMNode* parameter) {
    CComBSTR xml;
    CComPtr<IXMLDOMDocument2> copy;
    CComPtr<IXMLDOMElement> element;
    if (FAILED(parameter->get_xml(&xml)) || !TryCreateXmlDocument(xml, &copy) ||
        copy->get_documentElement(&element) != S_OK)
        return {};
    std::vector<std::u16string> open;
    ExpandReferences(element, open);
    for (const CComPtr<IXMLDOMNode>& locale : Select(copy, u"//locale[@code]")) {
        CComBSTR code;
        CComPtr<IXMLDOMNode> parent;
        GetXmlNodeText(&code, locale, u"@code");
        if (!(code == m_languageCode) && locale->get_parentNode(&parent) == S_OK)
            parent->removeChild(locale, nullptr);
    }
    xml.Empty();
    element->get_xml(&xml);
    return xml;
}

// `open` names the definitions that are being expanded: one that refers to itself stays a reference.
void Translation::ExpandReferences(IXMLDOMNode* node, std::vector<std::u16string>& open) {
    for (const CComPtr<IXMLDOMNode>& child : Select(node, u"*[@idRef]")) {
        CComBSTR reference, name;
        if (FAILED(GetXmlNodeText(&reference, child, u"@idRef")) || FAILED(child->get_baseName(&name)))
            return;
        const std::u16string kind(name.View());
        const std::u16string key = kind + u"/" + std::u16string(reference.View());
        CComPtr<IXMLDOMNode> definition, copy;
        const CComBSTR path(u"//" + kind + u"List/" + kind);
        if (std::ranges::find(open, key) != open.end() ||
            SelectNodeByAttribute(m_document, path, CComBSTR(u"id"), reference, &definition) != S_OK ||
            FAILED(definition->cloneNode(VARIANT_TRUE, &copy)))
            continue;
        for (const char16_t* own : {u"Label", u"Description"}) {
            CComPtr<IXMLDOMNode> replacement, replaced;
            if (child->selectSingleNode(CComBSTR(own), &replacement) != S_OK) continue;
            if (copy->selectSingleNode(CComBSTR(own), &replaced) == S_OK)
                copy->replaceChild(replacement, replaced, nullptr);
            else
                copy->appendChild(replacement, nullptr);
        }
        node->replaceChild(copy, child, nullptr);
        open.push_back(key);
        ExpandReferences(copy, open);
        open.pop_back();
    }
}
