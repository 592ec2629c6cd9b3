#pragma once

// The data set for the frame: as a parameter document, as a stream to other instances, compared with another
// instance, and brought up to date when another instance changed it.

#include "fdt/dtm.h"
#include "fdt/dtm_data.h"
#include "toolkit/dtm/DtmSession.h"
#include "toolkit/parameters/IncomingValues.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

class CqoFDT_DtmDocumentsImpl : public virtual DtmSession,
                                public virtual ParameterDocuments,
                                public virtual CqoFDTXMLHandlerImpl,
                                public IDispatchImpl<IDtmParameter>,
                                public IDispatchImpl<IDtmDiagnosis>,
                                public IDispatchImpl<IDtmImportExport>,
                                public IDispatchImpl<IFdtEvents> {
public:
    // IDtmImportExport is the device class's entry.
    BEGIN_COM_MAP(CqoFDT_DtmDocumentsImpl)
    COM_INTERFACE_ENTRY(IDtmParameter)
    COM_INTERFACE_ENTRY(IDtmDiagnosis)
    COM_INTERFACE_ENTRY(IFdtEvents)
    END_COM_MAP()

    // IDtmParameter
    HRESULT GetParameters(BSTR parameterPath, BSTR* document) override;
    HRESULT SetParameters(BSTR parameterPath, BSTR document, VARIANT_BOOL* result) override;
    // IDtmDiagnosis
    HRESULT Verify(VARIANT_BOOL* valid) override;
    HRESULT InitCompare(BSTR systemTag, VARIANT_BOOL* result) override;
    HRESULT Compare(VARIANT_BOOL* equal) override;
    HRESULT ReleaseCompare(VARIANT_BOOL* result) override;
    // IDtmImportExport
    HRESULT Import(IStream* stream, VARIANT_BOOL* result) override;
    HRESULT Export(IStream* stream, VARIANT_BOOL* result) override;
    // IFdtEvents
    HRESULT OnChildParameterChanged(BSTR) override { return S_FALSE; }  // there are no child DTMs
    HRESULT OnParameterChanged(BSTR systemTag, BSTR document) override;
    HRESULT OnLockDataSet(BSTR systemTag, BSTR userName, VARIANT_BOOL* result) override;
    HRESULT OnUnlockDataSet(BSTR systemTag, BSTR userName, VARIANT_BOOL* result) override;

    // Takes the frame's parameter document, or nothing of it. S_FALSE: the user has been told why not.
    HRESULT ApplyDocument(IXMLDOMNode* document);

protected:
    ~CqoFDT_DtmDocumentsImpl() = default;

    // Gives back a DTM that the frame left with us for a comparison: two that compare each other would never
    // be destroyed.
    void EndCompare();

    virtual CqoFDT_ParameterHandlerImpl& ParameterHandler() = 0;
    // Another instance holds the data set's lock: the frame is not asked for it meanwhile.
    virtual void SetLockedElsewhere(bool locked) = 0;
    virtual bool HasRunningFunction() const = 0;

private:
    bool IsOfOwnDeviceType(IXMLDOMNode* document);
    HRESULT ReadExportedVariables(IXMLDOMNode* document, IncomingValues* values);
    HRESULT AddExportedVariables(IXMLDOMDocument2* document, LONG* added);
    CComPtr<IXMLDOMNode> FindVariableGroup(IXMLDOMDocument2* document, IXMLDOMNode* root,
                                           std::u16string_view path);

    CComBSTR m_comparedTag;
    CComPtr<IqoFdtParameterInfo> m_pCompared;
};
