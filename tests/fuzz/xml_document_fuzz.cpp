// Documents come from the frame, from other programs' project files and from folders that anybody can write
// to. tests/fdt/documents holds good texts to start a search from.

#include <cstdlib>
#include <filesystem>

#include "platform/platform.h"

namespace {

CComPtr<IXMLDOMSchemaCollection> LoadSchemas() {
    CComPtr<IXMLDOMSchemaCollection> schemas;
    schemas.CoCreateInstance(CLSID_XMLSchemaCache);
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "schemas";
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const std::string name = "x-schema:" + file.path().filename().string(), path = file.path().string();
        if (schemas->add(CComBSTR(name), CComVariant(std::string_view(path))) != S_OK) std::abort();
    }
    return schemas;
}

// The document's own text, empty when it did not load.
CComBSTR Load(BSTR text, IUnknown* schemas) {
    CComPtr<IXMLDOMDocument2> document;
    CComBSTR xml;
    VARIANT_BOOL loaded = VARIANT_FALSE;
    document.CoCreateInstance(CLSID_DOMDocument);
    document->putref_schemas(CComVariant(schemas));
    document->loadXML(text, &loaded);
    if (loaded) document->get_xml(&xml);
    return xml;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
    CoInitialize(nullptr);
    static const CComPtr<IXMLDOMSchemaCollection>& schemas = *new CComPtr(LoadSchemas());
    const CComBSTR text(std::string_view(reinterpret_cast<const char*>(data), size));
    Load(text, schemas);
    // What loads once loads again from its own text, and does not change any more.
    const CComBSTR xml = Load(text, nullptr);
    if (xml.Length() > 0 && !(Load(xml, nullptr) == xml)) std::abort();
    CoUninitialize();
    return 0;
}
