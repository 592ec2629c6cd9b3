/*
 * Loads the schema files into an MSXML schema collection and validates documents against it while
 * they are parsed. The constructor fills the collection from the folder, and Check attaches it to
 * a new document for each text. Clear and Add change the collection that later checks use, so a
 * test can also see what happens when a schema is missing.
 */
#pragma once

// Checks documents against the schemas that a frame ships; the build puts them beside the programs.

#include <filesystem>
#include <stdexcept>
#include <string>

#include "platform/platform.h"

class FdtSchemas {
public:
    static std::filesystem::path Folder() {
        // The link leads to the running program, so the folder is found from any working
        // directory.
        return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "schemas";
    }

    FdtSchemas() {
        m_collection.CoCreateInstance(CLSID_XMLSchemaCache);
        for (const auto& entry : std::filesystem::directory_iterator(Folder())) {
            const std::string file = entry.path().filename().string();
            if (!Add(file)) throw std::runtime_error(file + " is no schema");
        }
    }
    // Forgets all schemas.
    void Clear() { m_collection.CoCreateInstance(CLSID_XMLSchemaCache); }
    bool Add(const std::string& file) {
        // Documents name their schema by this same "x-schema:" address, so the file name must
        // match theirs exactly.
        return m_collection->add(CComBSTR("x-schema:" + file),
                                 CComVariant(std::string_view((Folder() / file).string()))) == S_OK;
    }

    // Empty when the text is a valid document, else the reason.
    std::string Check(std::string_view text, IXMLDOMDocument2** checked = nullptr) const {
        CComPtr<IXMLDOMDocument2> document;
        document.CoCreateInstance(CLSID_DOMDocument);
        document->putref_schemas(CComVariant(static_cast<IUnknown*>(m_collection)));
        VARIANT_BOOL loaded = VARIANT_FALSE;
        document->loadXML(CComBSTR(text), &loaded);
        // The caller gets a reference of its own, also for an invalid text, and has to release it.
        // The local pointer keeps the document for the error below.
        if (checked) *checked = CComPtr<IXMLDOMDocument2>(document).Detach();
        if (loaded) return {};
        CComPtr<IXMLDOMParseError> error;
        CComBSTR reason;
        document->get_parseError(&error);
        error->get_reason(&reason);
        return ToUtf8(reason.View());
    }

private:
    CComPtr<IXMLDOMSchemaCollection> m_collection;
};
