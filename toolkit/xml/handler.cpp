#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "toolkit/system/RegistryKey.h"
#include "toolkit/system/qoFDT_Files.h"

namespace {

// The folder that an installation may name for frames that tell none.
CComBSTR ReadRegisteredSchemaFolder() {
    const auto folder =
        RegistryKey("Software\\Tesmo system\\qo FDT Toolkit\\XML\\SchemaPaths").Text("value0");
    return folder ? CComBSTR(*folder) : CComBSTR();
}

// The schema files that a parser's message names.
std::set<std::u16string> FileNamesIn(std::u16string_view reason) {
    constexpr std::u16string_view kExtension = u".xml";
    std::set<std::u16string> names;
    for (size_t dot = reason.find(kExtension); dot != reason.npos; dot = reason.find(kExtension, dot + 1)) {
        size_t start = dot;
        const auto isNamePart = [](char16_t c) {
            return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z') || (c >= u'0' && c <= u'9') ||
                   c == u'_';
        };
        while (start > 0 && isNamePart(reason[start - 1])) --start;
        if (start < dot) names.emplace(reason.substr(start, dot - start + kExtension.size()));
    }
    return names;
}

// The schemas of one folder. Hundreds of objects on a thread ask for the same ones, and share the collection.
struct SchemaSet {
    std::u16string folder;
    std::filesystem::file_time_type changed;  // a file was added or removed
    const char16_t* const* files;
    CComPtr<IXMLDOMSchemaCollection> collection;

    bool operator==(const SchemaSet& other) const {
        return folder == other.folder && changed == other.changed && files == other.files;
    }
};
thread_local std::vector<SchemaSet> sharedSchemas;

SchemaSet SetOf(BSTR folder, std::span<const char16_t* const> files) {
    std::error_code missing;
    return {std::u16string(ViewOf(folder)),
            std::filesystem::last_write_time(SystemPath(ToUtf8(ViewOf(folder))), missing), files.data(),
            nullptr};
}

}  // namespace

HRESULT CqoFDTXMLHandlerImpl::InitializeSchemaCache(BSTR folder) {
    m_bsSchemaPath = folder;
    SchemaSet wanted = SetOf(folder, SchemaFiles());
    const auto known = std::ranges::find(sharedSchemas, wanted);
    if (known != sharedSchemas.end()) {
        m_spXMLSchemaCache = known->collection;
        return S_OK;
    }
    if (!m_spXMLSchemaCache) {
        const HRESULT result = m_spXMLSchemaCache.CoCreateInstance(CLSID_XMLSchemaCache);
        if (FAILED(result) || !m_spXMLSchemaCache) {
            ReportXmlProblem(FormatText(
                "::InitializeSchemaCache\nXMLSchemaCache creation failed!\nHRESULT = %08X", result));
            return FAILED(result) ? result : E_FAIL;
        }
    }
    std::u16string missing;
    for (const char16_t* name : SchemaFiles())
        if (!AddSchemaByName(name)) missing += (missing.empty() ? u"" : u", ") + std::u16string(name);
    if (!missing.empty())
        ReportXmlProblem("The schema folder \"" + ToUtf8(ViewOf(folder)) +
                         "\" lacks schemas, without which no document can be read: " + ToUtf8(missing));
    if (missing.empty() && m_bsSchemaPath.View() == ViewOf(folder)) {
        wanted.collection = m_spXMLSchemaCache;
        sharedSchemas.push_back(wanted);
    }
    return S_OK;
}

bool CqoFDTXMLHandlerImpl::AddSchemaByName(const OLECHAR* fileName) {
    if (m_bsSchemaPath.Length() && AddSchema(m_bsSchemaPath, fileName) == S_OK) return true;
    const CComBSTR registered = ReadRegisteredSchemaFolder();
    if (!registered.Length() || AddSchema(registered, fileName) != S_OK) return false;
    m_bsSchemaPath = registered;
    return true;
}

// S_FALSE when there is no such file.
HRESULT CqoFDTXMLHandlerImpl::AddSchema(BSTR folder, const OLECHAR* fileName) {
    CComBSTR path;
    const HRESULT result = FindFileInFolderTree(folder, fileName, &path);
    if (result != S_OK) return result;
    CComBSTR name(u"x-schema:");
    name += fileName;
    return m_spXMLSchemaCache->add(name, CComVariant(path));
}

HRESULT CqoFDTXMLHandlerImpl::LoadXMLDocument(BSTR xml, CComPtr<IXMLDOMDocument2>& document,
                                              VARIANT_BOOL* loaded) {
    if (!m_spXMLSchemaCache || !loaded) return E_POINTER;
    if (!xml) return E_INVALIDARG;
    *loaded = VARIANT_FALSE;

    CComPtr<IXMLDOMDocument2> fresh;
    HRESULT result = fresh.CoCreateInstance(CLSID_DOMDocument);
    if (FAILED(result)) {
        ReportXmlProblem(FormatText(
            "::LoadXMLDocument\nCoCreateInstance on IXMLDOMDocument failed!\n(CODE == %08X)", result));
        return result;
    }
    fresh->put_async(VARIANT_FALSE);
    fresh->put_resolveExternals(VARIANT_FALSE);
    result = fresh->putref_schemas(CComVariant(static_cast<IUnknown*>(m_spXMLSchemaCache)));
    if (FAILED(result)) {
        ReportXmlProblem(
            FormatText("::LoadXMLDocument\nIXMLDOMDocument2->putref_schemas() returns %08X\n", result));
        return result;
    }

    // A schema that does not cure the error must not be tried for ever: each name counts once.
    std::set<std::u16string> added;
    do {
        result = fresh->loadXML(xml, loaded);
        if (FAILED(result)) {
            ReportXmlProblem(
                FormatText("::LoadXMLDocument\nIXMLDOMDocument2->loadXML() returns %08X\n", result));
            return result;
        }
    } while (!*loaded && AddMissingSchemas(fresh, &added));

    if (*loaded) {
        document = fresh;
        return S_OK;
    }
    if (m_bReportParseErrors)
        ReportXmlProblem(FormatText("A document cannot be read: %s", GetParseError(fresh).c_str()));
    return S_FALSE;
}

CComPtr<IXMLDOMDocument2> CqoFDTXMLHandlerImpl::LoadXMLDocument(BSTR xml) {
    CComPtr<IXMLDOMDocument2> document;
    VARIANT_BOOL loaded = VARIANT_FALSE;
    LoadXMLDocument(xml, document, &loaded);
    return document;
}

// True when a schema was added that is not among `addedNames`.
bool CqoFDTXMLHandlerImpl::AddMissingSchemas(IXMLDOMDocument2* document,
                                             std::set<std::u16string>* addedNames) {
    CComPtr<IXMLDOMParseError> error;
    LONG code = 0;
    CComBSTR reason;
    if (FAILED(document->get_parseError(&error)) || !error || FAILED(error->get_errorCode(&code)) ||
        code != XML_E_RESOURCE_NOT_FOUND || FAILED(error->get_reason(&reason)) || !m_bsSchemaPath.Length())
        return false;
    bool added = false;
    for (const std::u16string& name : FileNamesIn(reason.View())) {
        if (addedNames->contains(name) || AddSchema(m_bsSchemaPath, name.c_str()) != S_OK) continue;
        addedNames->insert(name);
        added = true;
    }
    return added;
}

std::string GetParseError(IXMLDOMDocument2* document) {
    CComPtr<IXMLDOMParseError> error;
    if (FAILED(document->get_parseError(&error)) || !error) return {};
    LONG line = 0, column = 0;
    CComBSTR reason;
    error->get_line(&line);
    error->get_linepos(&column);
    error->get_reason(&reason);
    return FormatText("line %ld, column %ld: %ls", line, column, reason.m_str);
}
