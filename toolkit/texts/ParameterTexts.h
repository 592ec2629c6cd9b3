#pragma once

// What a translation file says of parameters.
//
// All DTM objects of a thread translate the same parameters with the same file, so each result is kept: the
// second object only takes it over, and shares its memory.

#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "toolkit/parameters/ParamCollection.h"

// The text of an element for a language: that of its region, else of the language alone; null without one.
CComBSTR FindText(IXMLDOMNode* from, std::u16string_view path, std::u16string_view languageCode);

class ParameterTexts {
public:
    explicit ParameterTexts(const CComPtr<IXMLDOMDocument2>& document);

    // New columns of a record: name, description, translation, enumeration. Its own enumeration and value
    // type must be filled in. Columns that the file says nothing of are left out of the mask.
    struct Translated {
        DWORD columns = 0;
        ParInfo info;
    };
    bool Mentions(DWORD id) const { return m_parameters.contains(FormatText(u"%u", id)); }
    const Translated& Translate(DWORD id, const ParInfo& own, const CComBSTR& languageCode);

private:
    using Elements = std::unordered_map<std::u16string, CComPtr<IXMLDOMNode>>;
    // A parameter has another enumeration on other device types. Each is translated from its built-in texts,
    // whatever language the parameter's list is in just now.
    struct Known {
        SharedValue enumeration;                                 // with the built-in texts
        std::unordered_map<std::u16string, Translated> results;  // by language
    };

    Known& KnownOf(DWORD id, const SharedValue& enumeration);
    Translated Make(DWORD id, WORD valueType, const SharedValue& enumeration);
    CComBSTR Text(IXMLDOMNode* from, std::u16string_view path) const;
    IXMLDOMNode* Definition(const std::u16string& kind, BSTR id);
    void RelabelOwnEnumeration(IXMLDOMNode* enumeration, CComVariant* list);
    void TranslateReferencedEnumeration(DWORD id, IXMLDOMNode* enumeration, CComVariant* list,
                                        Translated* result);
    CComBSTR GetXmlTranslationInfo(IXMLDOMNode* parameter);
    void FilterForLanguage(IXMLDOMNode* node) const;
    void GetReferencedXmlData(IXMLDOMNode* node, std::vector<std::u16string>& open);

    const CComPtr<IXMLDOMDocument2> m_document;
    Elements m_parameters;                                       // by parId
    std::unordered_map<std::u16string, Elements> m_definitions;  // shared ones by kind, then id

    CComBSTR m_languageCode;
    std::unordered_map<DWORD, std::vector<Known>> m_known;
};
