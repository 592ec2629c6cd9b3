/*
 * Translates the names, descriptions and enumeration labels of parameters from an XML document.
 * Translate is the way in: it sets the current language, lets KnownOf find the cache entry for the
 * parameter's enumeration, and calls Make if that language has no result yet. Make and its helpers
 * read the language from m_languageCode, so it must be set before they run. The document itself
 * stays unchanged: fragments are expanded and filtered in a copy.
 */
#include "toolkit/texts/ParameterTexts.h"

#include <algorithm>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

// Collects the matches before anyone works on them, so callers can remove or replace nodes while
// they loop. A failed query gives an empty list.
std::vector<CComPtr<IXMLDOMNode>> Select(IXMLDOMNode* node, const OLECHAR* path) {
    std::vector<CComPtr<IXMLDOMNode>> found;
    CComPtr<IXMLDOMNodeList> nodes;
    if (FAILED(node->selectNodes(CComBSTR(path), &nodes))) return found;
    CComPtr<IXMLDOMNode> next;
    while (nodes->nextNode(&next) == S_OK) found.push_back(next);
    return found;
}

// The elements of a path by one of their attributes; of equal ones the first.
std::unordered_map<std::u16string, CComPtr<IXMLDOMNode>> Index(IXMLDOMNode* node, const OLECHAR* path,
                                                               const OLECHAR* attribute) {
    std::unordered_map<std::u16string, CComPtr<IXMLDOMNode>> elements;
    for (const CComPtr<IXMLDOMNode>& element : Select(node, path)) {
        CComBSTR value;
        if (SUCCEEDED(GetXmlNodeText(&value, element, attribute)))
            elements.try_emplace(std::u16string(value.View()), element);
    }
    return elements;
}

std::u16string ToText(DWORD id) {
    return FormatText(u"%u", id);
}

// Compares the label texts by content, for lists that are equal but lie in different memory.
bool HaveSameTexts(const CComVariant& a, const CComVariant& b) {
    const ArrayElements<BSTR> textsOfA(a, VT_BSTR), textsOfB(b, VT_BSTR);
    return std::ranges::equal(textsOfA.Items(), textsOfB.Items(), {}, ViewOf, ViewOf);
}

}  // namespace

CComBSTR FindText(IXMLDOMNode* from, std::u16string_view path, std::u16string_view languageCode) {
    while (true) {
        std::u16string query(path);
        // For path "Name" and "de-at" this asks for Name/locale[@code = "de-at"].
        query.append(u"/locale[@code = \"").append(languageCode).append(u"\"]");
        CComPtr<IXMLDOMNode> locale;
        CComBSTR text;
        if (from->selectSingleNode(CComBSTR(query), &locale) == S_OK && SUCCEEDED(locale->get_text(&text)))
            return text ? text : CComBSTR(u"");
        const size_t region = languageCode.find(u'-');
        if (languageCode.size() < 3 || region == languageCode.npos) return {};
        // Cuts at the first hyphen: "de-at" becomes "de", which has none, so the next miss ends
        // the loop.
        languageCode = languageCode.substr(0, region);
    }
}

ParameterTexts::ParameterTexts(const CComPtr<IXMLDOMDocument2>& document)
    : m_document(document),
      m_parameters(Index(document, u"localization/DTM/ParameterList/Parameter", u"@parId")) {}

const ParameterTexts::Translated& ParameterTexts::Translate(DWORD id, const ParInfo& own,
                                                            const CComBSTR& languageCode) {
    m_languageCode = languageCode;
    Known& known = KnownOf(id, own.m_vEnumRange);
    const std::u16string language(languageCode.View());
    const auto found = known.results.find(language);
    if (found != known.results.end()) return found->second;
    // The right side runs first, so a Make that throws leaves no empty result in the cache.
    return known.results[language] = Make(id, own.m_wValueType, known.enumeration);
}

ParameterTexts::Known& ParameterTexts::KnownOf(DWORD id, const SharedValue& enumeration) {
    std::vector<Known>& all = m_known[id];
    // Tests for the same object, which is cheaper than comparing texts.
    const auto isSame = [&](const SharedValue& other) { return other.Get() == enumeration.Get(); };
    // The parameter may carry its built-in list or one of the translated lists made here earlier.
    // A parameter now shown in German is found through its German result, and the next language
    // still starts from the built-in texts.
    auto found = std::ranges::find_if(all, [&](const Known& known) {
        return isSame(known.enumeration) || std::ranges::any_of(known.results, [&](const auto& result) {
                   return isSame(result.second.info.m_vEnumRange);
               });
    });
    // Another DTM object can bring its own copy of the same list, which just the texts reveal. A
    // list that matches nothing is taken as a built-in one and starts a new entry.
    if (found == all.end())
        found = std::ranges::find_if(
            all, [&](const Known& known) { return HaveSameTexts(known.enumeration, enumeration); });
    return found != all.end() ? *found : all.emplace_back(Known{enumeration, {}});
}

ParameterTexts::Translated ParameterTexts::Make(DWORD id, WORD valueType, const SharedValue& enumeration) {
    Translated result;
    result.info.m_dwId = id;
    const auto found = m_parameters.find(ToText(id));
    IXMLDOMNode* parameter = found == m_parameters.end() ? nullptr : found->second.p;
    // Sets the text and its bit in the mask together; a null text leaves both alone.
    const auto put = [&](DWORD column, SharedText ParInfo::*member, const CComBSTR& text) {
        if (!text) return;
        result.info.*member = text;
        result.columns |= column;
    };
    if (parameter) {
        put(PA_NAME, &ParInfo::m_bsName, Text(parameter, u"Name"));
        put(PA_DESCRIPTION, &ParInfo::m_bsDescription, Text(parameter, u"Description"));
        if (const CComBSTR fragment = GetXmlTranslationInfo(parameter)) {
            result.info.m_vTranslation = CComVariant(fragment);
            result.columns |= PA_TRANSLATION;
        }
    }
    if (valueType != VALTYPE_ENUMERATION && valueType != VALTYPE_BITENUMERATION) return result;

    // Starts from the built-in list, so a value that the file does not mention keeps its label.
    CComVariant list = enumeration;
    // The parameter's own enumeration comes first and the referenced ones after it, all on the
    // same list: where both have a label, the later one wins.
    IXMLDOMNode* definition = Definition(u"Enumeration", CComBSTR(ToText(id)));
    if (definition) RelabelOwnEnumeration(definition, &list);
    if (parameter) {
        for (const CComPtr<IXMLDOMNode>& reference : Select(parameter, u"Enumeration")) {
            CComBSTR target;
            if (FAILED(GetXmlNodeText(&target, reference, u"@idRef"))) continue;
            if (IXMLDOMNode* shared = Definition(u"Enumeration", target)) {
                TranslateReferencedEnumeration(id, shared, &list, &result);
                definition = shared;
            }
        }
    }
    // Without any definition the list is still the built-in one and is not reported as a new
    // column.
    if (definition) {
        result.info.m_vEnumRange = std::move(list);
        result.columns |= PA_ENUM_RANGE;
    }
    return result;
}

CComBSTR ParameterTexts::Text(IXMLDOMNode* from, std::u16string_view path) const {
    const CComBSTR text = FindText(from, path, m_languageCode.View());
    // FindText shortens "en-us" to "en" by itself, so "de-at" is tried as "de-at", "de", "en-us"
    // and "en". The comparison avoids a second identical search.
    return text || m_languageCode == u"en-us" ? text : FindText(from, path, u"en-us");
}

// A shared definition; its list is named like it.
IXMLDOMNode* ParameterTexts::Definition(const std::u16string& kind, BSTR id) {
    // Each kind is indexed when it is first asked for; "Enumeration" searches
    // //EnumerationList/Enumeration. A kind that the file lacks leaves an empty index and is not
    // searched again. The returned pointer is not counted: m_definitions keeps the node alive.
    const auto [elements, isNew] = m_definitions.try_emplace(kind);
    if (isNew) elements->second = Index(m_document, (u"//" + kind + u"List/" + kind).c_str(), u"@id");
    const auto found = elements->second.find(std::u16string(ViewOf(id)));
    return found == elements->second.end() ? nullptr : found->second.p;
}

// --- Enumerations ---------------------------------------------------------------------------------------

// An enumeration that belongs to the parameter of the same id has its labels in exactly the current language.
void ParameterTexts::RelabelOwnEnumeration(IXMLDOMNode* enumeration, CComVariant* list) {
    ReplaceEnumLabels(list, [&](LONG value, CComBSTR& label) {
        // The stand-by label for a value without a text, such as "EnumValue = 3"; a text from the
        // file replaces it below.
        if (label.Length() == 0) label = FormatText(u"EnumValue = %d", value).c_str();
        const std::u16string path =
            FormatText(u"EnumerationEntry[@id=\"%d\"]/locale[@code = \"%s\"]", value, m_languageCode.m_str);
        CComBSTR text;
        if (SUCCEEDED(GetNodeTextByXPath(enumeration, path.c_str(), &text)) && text) label = text;
    });
}

// Parameters that share an enumeration name it by its id. Their description holds those of the entries; it
// stays as it was when the file describes none, since pages show it as a tip.
void ParameterTexts::TranslateReferencedEnumeration(DWORD id, IXMLDOMNode* enumeration, CComVariant* list,
                                                    Translated* result) {
    const CComBSTR own = Text(enumeration, u"Description");
    bool isDescribed = own.Length() > 0;
    std::u16string descriptions = FormatText(u"<Enumeration id=\"%u\">", id);
    const auto describe = [&](LONG owner, const CComBSTR& text) {
        descriptions += FormatText(u"<Description id=\"%d\">", owner);
        AppendXmlEscaped(descriptions, text.View());
        descriptions += u"</Description>";
    };
    // The first Description carries the parameter's id, and those that follow carry the values of
    // the entries. It is written even when own is empty.
    describe(static_cast<LONG>(id), own);
    descriptions += u"<EnumerationEntries>";
    const auto relabel = [&](LONG value, CComBSTR& label) {
        const std::u16string entry = FormatText(u"EnumerationEntry[@id=\"%d\"]", value);
        // An empty label of DeviceKind stays empty unless the file has one.
        if (label.Length() == 0 && id != common::DeviceKind)
            label = FormatText(u"EnumValue = %d", value).c_str();
        if (const CComBSTR text = Text(enumeration, entry + u"/Label")) label = text;
        if (const CComBSTR text = Text(enumeration, entry + u"/Description")) {
            describe(value, text);
            isDescribed = true;
        }
    };
    // The entries' descriptions are gathered while ReplaceEnumLabels runs through the list, so
    // this test must come after it.
    if (FAILED(ReplaceEnumLabels(list, relabel)) || !isDescribed) return;
    // Takes the place of the plain description that Make may have put there before.
    result->info.m_bsDescription = CComBSTR(descriptions + u"</EnumerationEntries></Enumeration>");
    result->columns |= PA_DESCRIPTION;
}

// --- A parameter's part of the file ---------------------------------------------------------------------

// With shared definitions in place of their references, and the current language alone.
CComBSTR ParameterTexts::GetXmlTranslationInfo(IXMLDOMNode* parameter) {
    CComBSTR xml;
    CComPtr<IXMLDOMDocument2> copy;
    CComPtr<IXMLDOMElement> element;
    // Parsing the element's own XML gives a separate document. Edits in the original would damage
    // nodes that the indexes share between parameters and languages.
    if (FAILED(parameter->get_xml(&xml)) || !TryCreateXmlDocument(xml, &copy) ||
        copy->get_documentElement(&element) != S_OK)
        return {};
    std::vector<std::u16string> open;
    // Must run before the filter, because the inserted definitions bring locales of all their
    // languages with them.
    GetReferencedXmlData(element, open);
    FilterForLanguage(element);
    xml.Empty();
    element->get_xml(&xml);
    return xml;
}

void ParameterTexts::FilterForLanguage(IXMLDOMNode* node) const {
    for (const CComPtr<IXMLDOMNode>& locale : Select(node, u".//locale[@code]")) {
        CComBSTR code;
        CComPtr<IXMLDOMNode> parent;
        GetXmlNodeText(&code, locale, u"@code");
        // Compares the whole code without a fallback: for "de-at" a "de" locale is removed too.
        if (!(code == m_languageCode) && locale->get_parentNode(&parent) == S_OK)
            parent->removeChild(locale, nullptr);
    }
}

// `open` names the definitions that are being expanded: one that refers to itself stays a reference.
void ParameterTexts::GetReferencedXmlData(IXMLDOMNode* node, std::vector<std::u16string>& open) {
    for (const CComPtr<IXMLDOMNode>& child : Select(node, u"*[@idRef]")) {
        CComBSTR reference, name;
        if (FAILED(GetXmlNodeText(&reference, child, u"@idRef")) || FAILED(child->get_baseName(&name)))
            return;
        const std::u16string kind(name.View());
        // The kind is part of the key, since definitions of different kinds may have the same id.
        const std::u16string key = kind + u"/" + std::u16string(reference.View());
        IXMLDOMNode* definition = Definition(kind, reference);
        CComPtr<IXMLDOMNode> copy;
        // If A refers to B and B to A, the inner A is found in open and left as it is, which ends
        // the recursion.
        if (std::ranges::find(open, key) != open.end() || !definition ||
            FAILED(definition->cloneNode(VARIANT_TRUE, &copy)))
            continue;
        // A Label or Description given at the reference takes precedence over that of the
        // definition. Inserting it moves it out of child, which is dropped right after.
        for (const char16_t* own : {u"Label", u"Description"}) {
            CComPtr<IXMLDOMNode> replacement, replaced;
            if (child->selectSingleNode(CComBSTR(own), &replacement) != S_OK) continue;
            if (copy->selectSingleNode(CComBSTR(own), &replaced) == S_OK)
                copy->replaceChild(replacement, replaced, nullptr);
            else
                copy->appendChild(replacement, nullptr);
        }
        node->replaceChild(copy, child, nullptr);
        // Listed just while its own content is expanded, so a sibling that refers to the same
        // definition is expanded as well.
        open.push_back(key);
        GetReferencedXmlData(copy, open);
        open.pop_back();
    }
}
