#pragma once

// Loads the documents that come from the frame, checked against the FDT schemas.
//
// Every object that reads such documents has one handler; its parts derive it virtually. The namespaces of
// the documents are "x-schema:" and the name of a schema file, and the frame tells the folder of these files.

#include <set>
#include <span>
#include <string>

#include "platform/platform.h"

class CqoFDTXMLHandlerImpl {
public:
    // Call once, before the first document. A null folder: the one that the registry names. S_OK also when
    // schemas are missing; each of them is reported.
    HRESULT InitializeSchemaCache(BSTR folder);
    const CComBSTR& SchemaFolder() const { return m_bsSchemaPath; }

    // S_OK and TRUE, or S_FALSE and FALSE for a text that is not well formed or not valid, which is reported;
    // `document` then stays as it was. Schemas that the document needs are added from the schema folder.
    HRESULT LoadXMLDocument(BSTR xml, CComPtr<IXMLDOMDocument2>& document, VARIANT_BOOL* loaded);
    // The same for callers that treat every failure alike; null then.
    CComPtr<IXMLDOMDocument2> LoadXMLDocument(BSTR xml);

protected:
    ~CqoFDTXMLHandlerImpl() = default;

    // Where the object's messages go.
    virtual void ReportXmlProblem(const std::string& text) = 0;
    // The schemas that are loaded from the start, by file name.
    virtual std::span<const char16_t* const> SchemaFiles() const = 0;

    bool m_bReportParseErrors = true;

private:
    bool AddSchemaByName(const OLECHAR* fileName);
    HRESULT AddSchema(BSTR folder, const OLECHAR* fileName);
    bool AddMissingSchemas(IXMLDOMDocument2* document, std::set<std::u16string>* addedNames);

    CComBSTR m_bsSchemaPath;
    CComPtr<IXMLDOMSchemaCollection> m_spXMLSchemaCache;
};

// What a document says of its last failed load: "Error 0x...", line, column and reason.
std::string GetParseError(IXMLDOMDocument2* document);
