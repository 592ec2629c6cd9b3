#pragma once

// A process value of the device, as the frame sees it. Its properties are parameters like those of the DTM
// object, but all its own: a channel reads nothing from the device.
//
// LibraryClasses.h makes it a class of the library.

#include "fdt/channels.h"
#include "fdt/dtm.h"
#include "fdt/frame.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/parameters/qoFDT_ParameterDocumentsImpl.h"

class CqoFDT_HartProcessChannelImpl : public CComObjectRootEx<CComSingleThreadModel>,
                                      public IDispatchImpl<IqoFdtProcessChannel4>,
                                      public IDispatchImpl<IqoFdtBaseChannel>,
                                      public IDispatchImpl<IFdtChannel>,
                                      public CqoFDT_ParameterHandlerImpl,
                                      public CqoFDT_ParameterDocumentsImpl,
                                      public IPersistStreamInit,
                                      public IDispatchImpl<IqoFdtTranslationEvent> {
public:
    BEGIN_COM_MAP(CqoFDT_HartProcessChannelImpl)
    COM_INTERFACE_ENTRY(IqoFdtProcessChannel4)
    COM_INTERFACE_ENTRY(IqoFdtBaseChannel)
    COM_INTERFACE_ENTRY(IFdtChannel)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ParameterHandlerImpl)
    COM_INTERFACE_ENTRY(IPersistStreamInit)
    COM_INTERFACE_ENTRY(IqoFdtTranslationEvent)
    COM_INTERFACE_ENTRY_FUNC(__uuidof(IqoFdtTranslation), 0, &AnswerTranslation)
    END_COM_MAP()

    HRESULT FinalConstruct();

    // IqoFdtProcessChannel4
    HRESULT SetChannelDocument(BSTR document, VARIANT index) override;
    HRESULT GetSlotIndex(LONG* index) override;
    HRESULT SetSlotIndex(LONG index) override;
    HRESULT GetModuleInfo(LONG unused, BSTR* info) override;
    HRESULT SetModuleInfo(LONG unused, BSTR info) override;
    HRESULT GetSchemaNamespace(BSTR* attribute) override;
    HRESULT GetChannelElement(BSTR* element) override;
    HRESULT GetFdtTypeNameForVariantType(VARTYPE type, BSTR* name) override;
    // IqoFdtBaseChannel
    HRESULT GetChannelState(VARIANT* activeConnections) override;
    HRESULT SetDtm(IUnknown* dtm) override;
    HRESULT SetContainer(IUnknown* container) override;
    HRESULT SetChannelId(BSTR channelId) override;
    HRESULT DisableCommunication(VARIANT_BOOL* mayEnd) override;
    HRESULT EnableCommunication() override { return S_OK; }
    HRESULT ChannelMessage(VARIANT id, VARIANT data) override;
    HRESULT ChannelRequest(VARIANT, VARIANT) override { return S_OK; }
    HRESULT InitNewChannelData(VARIANT_BOOL* done) override;
    HRESULT LoadChannelData(IStream* stream, VARIANT_BOOL* done) override;
    HRESULT SaveChannelData(IStream* stream, VARIANT_BOOL* done) override;
    HRESULT GetString(TextOrResource source, BSTR* text) override;
    HRESULT GetLCID(LCID* languageId) override;
    HRESULT GetDtmSystemTag(BSTR* systemTag) override;
    bool GetDtm(IDtm** dtm) override;
    HRESULT SendDtmEvent(ULONG event, VARIANT data) override;
    // IFdtChannel
    HRESULT GetChannelPath(BSTR* path) override;
    HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* document) override;
    HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR document,
                                 VARIANT_BOOL* result) override;
    // IPersistStreamInit; GetClassID is the library's.
    HRESULT IsDirty() override { return m_bRequiresSave ? S_OK : S_FALSE; }
    HRESULT Load(IStream* stream) override;
    HRESULT Save(IStream* stream, BOOL clearDirty) override;
    HRESULT GetSizeMax(ULARGE_INTEGER* size) override;
    HRESULT InitNew() override;
    // IqoFdtTranslationEvent
    HRESULT OnLanguageChanged(LCID languageId) override;

    // DtmPart
    IUnknown* GetControllingUnknown() override;

protected:
    CqoFDT_HartProcessChannelImpl() = default;
    ~CqoFDT_HartProcessChannelImpl() = default;

    CqoFDT_ParameterHandlerImpl& ParameterHandler() override { return *this; }

    // ParameterOwner
    void ReportParameterError(const std::string& text) override;
    void AddAuditEvent(BSTR name, BSTR oldValue, BSTR newValue) override;
    void DelaySaveRequests(bool delay) override;
    void MarkDataSetModified() override;
    void ShowProgress(BSTR text, SHORT percent, bool show) override;
    LCID GetLocale() override { return m_languageId; }

    // CqoFDTXMLHandlerImpl
    void ReportXmlProblem(const std::string& text) override { ReportParameterError(text); }
    std::span<const char16_t* const> SchemaFiles() const override;

private:
    static HRESULT AnswerTranslation(void* object, REFIID iid, void** out, DWORD_PTR data);
    CComVariant Value(DWORD id);
    HRESULT SetValue(DWORD id, const CComVariant& value);
    HRESULT CheckDtmState();
    HRESULT Translation_UpdateParameter(LONG index);

    CComPtr<IDtm> m_pDtm;
    CComBSTR m_systemTag;
    CComPtr<IFdtContainer> m_pContainer;
    CComBSTR m_channelId;
    CComBSTR m_document;  // as GetChannelParameters built it; empty: to be built
    LCID m_languageId = 1033;
    bool m_bRequiresSave = false;
};
