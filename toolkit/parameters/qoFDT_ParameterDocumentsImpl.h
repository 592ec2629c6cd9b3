#pragma once

// The documents inside and around a parameter handler's records: values as a document of our own, private
// properties, type information, translated labels.

#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

class CqoFDT_ParameterDocumentsImpl : public virtual ParameterDocuments, public virtual CqoFDTXMLHandlerImpl {
public:
    HRESULT GetPrivateProperty(const VARIANT& id, const OLECHAR* name, VARIANT* value) override;
    HRESULT PutPrivateProperty(const VARIANT& id, const OLECHAR* name, const VARIANT& value) override;
    HRESULT GetTypeInfoSimpleAttributeValue(const VARIANT& id, const OLECHAR* name, BSTR* value) override;
    HRESULT TranslateEnumParameter(DWORD id) override;
    HRESULT ExportParamValuesAsXML(BSTR progressText, bool onlyDataSet, bool onlyChanged,
                                   BSTR* document) override;
    HRESULT ImportParamValuesAsXML(BSTR document, BSTR progressText, DWORD userChange) override;

protected:
    ~CqoFDT_ParameterDocumentsImpl() = default;

    // The same object's.
    virtual CqoFDT_ParameterHandlerImpl& ParameterHandler() = 0;

private:
    bool TranslateEnumEntry(DWORD id, LONG entry, CComBSTR& label);
};
