/*
 * Reads an XML translation file, finds texts in it by path and language code, and writes them into
 * the parameters of the neighbouring parameter handler. InitializeTranslation sets the order: load
 * the document, select the language, then apply the texts, since the last step works with the
 * language code that the second one stored. Loaded files are kept per thread and lent to several
 * objects, so an object that wants to change its document makes a copy first. Lookups try the
 * selected language and then "en-us".
 */
#include <filesystem>
#include <map>

#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/system/qoFDT_Files.h"
#include "toolkit/texts/ParameterTexts.h"
#include "toolkit/texts/qoFDT_DtmTranslationImpl.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using Translation = CqoFDT_DtmTranslationImpl;

namespace {

constexpr char16_t kLanguages[] = u"localization/general/languages/language";

// Parameters that hold the path of a file which comes with the translation
constexpr std::pair<DWORD, const char16_t*> kFiles[] = {{102, u"localization/StringList/GsdFiles"},
                                                        {213, u"localization/StringList/EdsFiles"}};

// A file, read once for all DTM objects of a thread while it stays the same.
struct SharedDocument {
    // Write time of the file when it was read; a different one makes LoadDocument parse it again.
    std::filesystem::file_time_type changed;
    CComPtr<IXMLDOMDocument2> document;
    std::shared_ptr<ParameterTexts> parameterTexts;
};
// The key is the full path. With one map per thread no lock is needed, and a document stays with
// the thread that parsed it.
thread_local std::map<std::u16string, SharedDocument> sharedDocuments;

// Null when the text cannot be parsed; `error` tells why.
CComPtr<IXMLDOMDocument2> Parse(BSTR text, std::string* error) {
    CComPtr<IXMLDOMDocument2> document;
    VARIANT_BOOL loaded = VARIANT_FALSE;
    const HRESULT result = CreateXmlDocument(text, &document, &loaded);
    // The call can succeed and still leave `loaded` false when the text is not well-formed; the
    // document then tells the parse error. Without a document the error is the HRESULT in hex.
    if (SUCCEEDED(result) && loaded) return document;
    *error = document ? GetParseError(document) : FormatText("0x%08X", result);
    return nullptr;
}

// The first match below the document, null without one.
CComPtr<IXMLDOMNode> Select(IXMLDOMNode* node, const std::u16string& path) {
    CComPtr<IXMLDOMNode> found;
    if (node) node->selectSingleNode(CComBSTR(path), &found);
    return found;
}

}  // namespace

// --- The file -------------------------------------------------------------------------------------------

CComBSTR Translation::GetTranslationPath() const {
    const std::string folder = ReadFileSetting(Profile(), "TranslationPath");
    CComBSTR path = folder.empty() ? MakeAbsolutePath(u"") : CComBSTR(folder);
    // Callers append a file name directly: "C:\Texts" and "C:\Texts\" both end as "C:\Texts\".
    if (!path.View().ends_with(u'\\')) path += u"\\";
    return path;
}

HRESULT Translation::LoadDocument() {
    CComBSTR path = GetTranslationPath();
    path += ToUtf16(Profile().translationFile);
    SharedDocument& shared = sharedDocuments[std::u16string(path.View())];
    std::error_code missing;
    const auto changed = std::filesystem::last_write_time(SystemPath(ToUtf8(path.View())), missing);
    if (!shared.document || shared.changed != changed || missing) {
        // Emptied before the read, so that a failure leaves a null document and the next call
        // tries again. The time was taken before reading: if the file is written in between, its
        // time differs at the next call, which reads it once more.
        shared = {changed, nullptr, nullptr};
        CComBSTR text;
        std::string error;
        if (FAILED(ReadFileToBstr(path, &text)))
            error = "The file cannot be read: " + ToUtf8(path.View());
        else
            shared.document = Parse(text, &error);
        if (!shared.document) {
            if (const auto dtm = Neighbour<IqoFdtBaseDTM>(); dtm)
                dtm->ReportError("%s", ("Invalid translation file:\r\n" + error).c_str());
            return E_FAIL;
        }
        shared.parameterTexts = std::make_shared<ParameterTexts>(shared.document);
    }
    // These references keep the document alive for this object even when the cached entry is
    // replaced after a change of the file.
    m_document = shared.document;
    m_parameterTexts = shared.parameterTexts;
    m_shared = true;
    return S_OK;
}

HRESULT Translation::SetLanguageDocument(BSTR document, VARIANT_BOOL* loaded) {
    if (!loaded) return E_POINTER;
    *loaded = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        std::string error;
        // Parsed into a local first, so a faulty text leaves the present document and its texts in
        // place.
        const CComPtr<IXMLDOMDocument2> fresh = Parse(document, &error);
        if (!fresh) {
            if (const auto dtm = Neighbour<IqoFdtBaseDTM>(); dtm)
                dtm->ReportError("%s", ("Invalid translation file:\r\n" + error).c_str());
            return E_FAIL;
        }
        m_document = fresh;
        m_parameterTexts = std::make_shared<ParameterTexts>(fresh);
        // The cache does not hold this document, so AddFunctionTranslation may change it in place.
        m_shared = false;
        *loaded = VARIANT_TRUE;
        return S_OK;
    });
}

// --- Lookups --------------------------------------------------------------------------------------------

HRESULT Translation::GetTranslation(BSTR languageCode, BSTR path, BSTR* text, VARIANT_BOOL* found) {
    if (!text || !found) return E_POINTER;
    *found = VARIANT_FALSE;
    if (!m_document) return E_FAIL;
    return Guarded([&] {
        // A missing text is no error: the answer is S_FALSE, with `found` false and `text`
        // untouched.
        CComBSTR translation = FindText(m_document, ViewOf(path), ViewOf(languageCode));
        if (!translation) return S_FALSE;
        *text = translation.Detach();
        *found = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Translation::Translate(BSTR path, BSTR* text, VARIANT_BOOL* found) {
    if (!text || !found) return E_INVALIDARG;
    const HRESULT result = GetTranslation(m_languageCode, path, text, found);
    // With "de-de" selected and no text for it, the second lookup takes "en-us"; with "en-us"
    // selected it would merely repeat the first.
    if (*found || m_languageCode == u"en-us") return result;
    return GetTranslation(CComBSTR(u"en-us"), path, text, found);
}

HRESULT Translation::HasTranslationNode(BSTR path, VARIANT_BOOL* found) {
    if (!found) return E_POINTER;
    *found = VARIANT_FALSE;
    if (!m_document) return E_FAIL;
    // `path` serves as an XPath expression as it comes. The language plays no part: the node can
    // exist without a text in the selected one.
    if (!Select(m_document, std::u16string(ViewOf(path)))) return S_FALSE;
    *found = VARIANT_TRUE;
    return S_OK;
}

// --- Languages ------------------------------------------------------------------------------------------

HRESULT Translation::GetSupportedLanguageCount(LONG* count) {
    if (!count) return E_POINTER;
    *count = 0;
    if (!m_document) return S_FALSE;
    CComPtr<IXMLDOMNodeList> languages;
    const HRESULT result =
        m_document->selectNodes(CComBSTR(std::u16string(kLanguages) + u"[@lcid]"), &languages);
    // GetSupportedLanguageByIndex selects with the same expression, so its valid indexes run from
    // 0 to this count less one.
    return FAILED(result) ? result : languages->get_length(count);
}

HRESULT Translation::GetSupportedLanguageByIndex(LONG index, LCID* languageId) {
    if (!languageId) return E_POINTER;
    if (!m_document) return S_FALSE;
    CComPtr<IXMLDOMNodeList> languages;
    const HRESULT result =
        m_document->selectNodes(CComBSTR(std::u16string(kLanguages) + u"[@lcid]"), &languages);
    if (FAILED(result)) return result;
    CComPtr<IXMLDOMNode> language;
    // Past the end, get_item answers S_FALSE with a null node, which a test for failure alone
    // would let through.
    if (index < 0 || languages->get_item(index, &language) != S_OK) return E_FAIL;
    return FAILED(GetXmlNodeULong(languageId, language, u"@lcid")) ? E_FAIL : S_OK;
}

// An id with a region that the file lacks is looked for again by its language alone.
HRESULT Translation::SelectLanguage(LCID languageId, VARIANT_BOOL* found) {
    if (!found) return E_POINTER;
    *found = VARIANT_FALSE;
    if (!m_document) return E_FAIL;
    return Guarded([&]() -> HRESULT {
        CComPtr<IXMLDOMNode> language;
        // For 3079 (0x0C07) the first try looks for lcid "3079" and the second for "7", since
        // 0x0C07 & 0xFF is 7. The file has to hold its ids in decimal.
        for (const LCID id : {languageId, languageId & 0xFF}) {
            language = Select(m_document, FormatText(u"%s[@lcid = \"%u\"]", kLanguages, id));
            if (language) break;
        }
        CComBSTR code;
        // Without a match or a code attribute, the language selected before stays in force.
        if (!language || FAILED(GetXmlNodeText(&code, language, u"@code"))) return S_FALSE;
        m_languageCode = code;
        *found = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Translation::InitializeTranslation(VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        const HRESULT result = LoadDocument();
        if (FAILED(result)) return result;
        const auto dtm = Neighbour<IqoFdtBaseDTM>();
        const LCID language = dtm ? dtm->GetDefaultLanguageId() : 1033;
        VARIANT_BOOL found = VARIANT_FALSE;
        // Has to come before OnLanguageChanged, which ignores its argument and reads
        // m_languageCode. The result is not needed: when the file lacks the language, the code
        // from before stays and Translate can still fall back on "en-us".
        SelectLanguage(language, &found);
        OnLanguageChanged(language);
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Translation::UninitializeTranslation(VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_TRUE;
    return S_OK;
}

HRESULT Translation::OnSetLanguage(LCID languageId, VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_FALSE;
    LCID current = 0;
    const auto dtm = Neighbour<IqoFdtBaseDTM>();
    // The current language counts as done without a look into the file. For another one, `done`
    // tells whether the file has it.
    if (dtm && SUCCEEDED(dtm->GetCurLanguageId(&current)) && current == languageId) {
        *done = VARIANT_TRUE;
        return S_OK;
    }
    return SelectLanguage(languageId, done);
}

CComBSTR Translation::Find(const OLECHAR* path) {
    CComBSTR text;
    VARIANT_BOOL found = VARIANT_FALSE;
    Translate(CComBSTR(path), &text, &found);
    return found ? text : CComBSTR();
}

// What the file does not translate keeps its text.
HRESULT Translation::OnLanguageChanged(LCID) {
    return Guarded([&] {
        const auto handler = Neighbour<IqoFdtParameterHandler4>();
        if (!m_document || !handler) return S_OK;
        LONG count = 0;
        handler->GetParameterCount(&count);
        ParInfo own;
        for (LONG index = 0; index < count; ++index) {
            ULONG id = 0;
            // A parameter that cannot be read is passed over; the others still get their texts.
            if (FAILED(handler->GetParameterIdByIndex(index, &id)) ||
                FAILED(handler->GetParamAttributes(id, PA_ENUM_RANGE | PA_VALUE_TYPE, &own)))
                continue;
            // The parameter's own range and type go in; `columns` comes out as the mask of the
            // attributes to set. When it is 0, the parameter is left alone.
            const ParameterTexts::Translated& texts = m_parameterTexts->Translate(id, own, m_languageCode);
            if (texts.columns) handler->SetParamAttributes(id, texts.columns, texts.info);
        }
        for (const auto& [id, path] : kFiles) {
            // Both conditions count: without them, a parameter that the translation does not speak
            // of but that has the number 102 or 213 could be overwritten with a path.
            const CComBSTR name =
                m_parameterTexts->Mentions(id) && handler->Exists(id) ? Find(path) : CComBSTR();
            if (!name) continue;
            CComBSTR file = GetTranslationPath();
            file += name.View();
            handler->SetParamValue(id, CComVariant(MakeAbsolutePath(file)));
        }
        return S_OK;
    });
}

// --- Files that go with the texts -----------------------------------------------------------------------

HRESULT Translation::GetAboutFile(BSTR* path) {
    if (!path) return E_POINTER;
    return Guarded([&] {
        CComBSTR name;
        VARIANT_BOOL found = VARIANT_FALSE;
        // A missing text and an empty one both lead to the default name below.
        Translate(CComBSTR(u"localization/StringList/AboutFile"), &name, &found);
        CComBSTR file = GetTranslationPath();
        file += name.Length() ? name.View() : u"AboutFile.htm";
        *path = ResolveDocumentPath(file, true).Detach();
        return S_OK;
    });
}

// The template names its function "%d" where the id belongs, and "%%" for a percent sign.
HRESULT Translation::AddFunctionTranslation(LONG functionId, BSTR templateFile) {
    return Guarded([&]() -> HRESULT {
        CComBSTR text;
        const HRESULT result = ReadFileToBstr(templateFile, &text);
        if (FAILED(result)) return result;
        const std::u16string id = FormatText(u"%d", functionId);
        std::u16string filled;
        const std::u16string_view source = text.View();
        // Goes from left to right and takes a matched pair as a whole. With id 7, "f%d" becomes
        // "f7" and "%%d" becomes "%d", because the second percent sign is skipped and cannot begin
        // a new pair.
        for (size_t i = 0; i < source.size(); ++i) {
            // At the end substr yields a single character, which matches neither pair, so a last
            // percent sign is copied as it is.
            const std::u16string_view two = source.substr(i, 2);
            if (two == u"%d")
                filled += id;
            else if (two == u"%%")
                filled += u'%';
            else {
                filled += source[i];
                continue;
            }
            ++i;
        }
        CComPtr<IXMLDOMDocument2> document;
        // Comes before m_document is touched, so a template that does not parse changes nothing.
        if (!TryCreateXmlDocument(CComBSTR(filled), &document)) return E_FAIL;
        if (!m_document) return S_OK;
        if (m_shared) {  // the others keep the file as it is
            CComBSTR xml;
            VARIANT_BOOL loaded = VARIANT_FALSE;
            // The copy is made by way of the text: SetLanguageDocument parses it and clears
            // m_shared, so a further call adds to the same copy. It also builds new parameter
            // texts, which the saved ones then replace.
            m_document->get_xml(&xml);
            const auto parameterTexts = m_parameterTexts;  // stay the same
            const HRESULT copied = SetLanguageDocument(xml, &loaded);
            if (FAILED(copied)) return copied;
            m_parameterTexts = parameterTexts;
        }
        constexpr std::pair<const char16_t*, const char16_t*> kPlaces[] = {{u"//Function", u"//FunctionList"},
                                                                           {u"//ActiveX", u"//ActiveXList"}};
        for (const auto& [element, list] : kPlaces) {
            // The template may lack either element and the translation either list; that pair is
            // then skipped. appendChild moves the node out of the template's document.
            const CComPtr<IXMLDOMNode> addition = Select(document, element);
            const CComPtr<IXMLDOMNode> place = Select(m_document, list);
            if (addition && place) place->appendChild(addition, nullptr);
        }
        return S_OK;
    });
}
