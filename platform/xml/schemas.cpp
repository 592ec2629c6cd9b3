/*
 * Implements the schema collection as a COM object: a map from namespace to loaded schema. Scripts
 * and programs fill it through add, which takes the path of a schema file, and documents read the
 * map itself through ISchemaAccess.
 */
#include "platform/xml/schemas.h"

#include "platform/automation/errors.h"
#include "platform/com/module.h"
#include "platform/system/files.h"
#include "platform/system/text.h"
#include "platform/xml/dom.h"

namespace {

class CXMLSchemaCache : public CComObjectRootEx<CComSingleThreadModel>,
                        public CComCoClass<CXMLSchemaCache, &CLSID_XMLSchemaCache>,
                        public IDispatchImpl<IXMLDOMSchemaCollection>,
                        public ISchemaAccess {
public:
    BEGIN_COM_MAP(CXMLSchemaCache)
    COM_INTERFACE_ENTRY(IXMLDOMSchemaCollection)
    COM_INTERFACE_ENTRY2(IDispatch, IXMLDOMSchemaCollection)
    COM_INTERFACE_ENTRY(ISchemaAccess)
    END_COM_MAP()

    HRESULT add(BSTR namespaceURI, VARIANT schema) override {
        return Guarded([&] {
            if (schema.vt != VT_BSTR) return E_INVALIDARG;
            std::shared_ptr<const Schema> loaded;
            const auto error = LoadSchema(SystemPath(ToUtf8(ViewOf(schema.bstrVal))), loaded);
            if (error) return error->code;
            // Reached only after the file was loaded, so a failed add leaves the earlier schema of
            // that namespace in place, while a successful one replaces it.
            m_schemas.insert_or_assign(ToUtf8(ViewOf(namespaceURI)), std::move(loaded));
            return S_OK;
        });
    }
    const SchemaMap& Schemas() override { return m_schemas; }

private:
    SchemaMap m_schemas;
};

REGISTER_CLASS(CXMLSchemaCache);

}  // namespace
