#pragma once

// A whole DTM object, made of the toolkit's parts. A library's device class derives it and adds what only its
// devices do:
//
//     class CTervin_Dn7 : public DeviceDtm, public CComCoClass<CTervin_Dn7, &CLSID_Tervin_Dn7> {
//     public:
//         CTervin_Dn7() : DeviceDtm(kProfile) {}
//     protected:
//         const ParamDictionary& Dictionary(LONG deviceTypeIndex) override;
//     };
//
// To add a part: derive its class here and chain its map, both in the order of the lists below, and bind what
// it asks of the object (its pure functions) in the last section. What a library may do differently stays
// virtual there.

#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/qoFDT_AuditTrailImpl.h"
#include "toolkit/include/qoFDT_BaseDTMImpl.h"
#include "toolkit/include/qoFDT_ChannelContainerImpl.h"
#include "toolkit/include/qoFDT_DtmDocumentsImpl.h"
#include "toolkit/include/qoFDT_DtmTranslationImpl.h"
#include "toolkit/include/qoFDT_ExtDocumentMgr.h"
#include "toolkit/include/qoFDT_GenericCommClientImpl.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/include/qoFDT_ParameterDocumentsImpl.h"
#include "toolkit/include/qoFDT_ParameterListImpl.h"

class DeviceDtm : public IDispatchImpl<IDtmDevice, DtmDeviceNames>,
                  public CqoFDT_GenericCommClientImpl,
                  public CqoFDT_ParameterListImpl,
                  public CqoFDT_BaseDTMImpl,
                  public CqoFDT_DtmDocumentsImpl,
                  public CqoFDT_OnlineParameterImpl,
                  public CqoFDT_ParameterDocumentsImpl,
                  public CqoFDT_ExtDocumentMgr,
                  public CqoFDT_AuditTrailImpl,
                  public CqoFDT_FunctionContainerImpl,
                  public CqoFDT_DtmTranslationImpl,
                  public CqoFDT_ChannelContainerImpl,
                  public IDispatchImpl<IDtmCommands>,
                  public CComObjectRootEx<CComSingleThreadModel> {
public:
    BEGIN_COM_MAP(DeviceDtm)
    COM_INTERFACE_ENTRY_FUNC_BLIND(0, &AnswerDevice)  // the identity, under the library's own id
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_BaseDTMImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_DtmDocumentsImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_OnlineParameterImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ExtDocumentMgr)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ParameterListImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_FunctionContainerImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_AuditTrailImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_GenericCommClientImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_DtmTranslationImpl)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ChannelContainerImpl)
    COM_INTERFACE_ENTRY(IDtmOnlineParameter)
    COM_INTERFACE_ENTRY(IDtmDocumentation)
    COM_INTERFACE_ENTRY(IDtmImportExport)
    COM_INTERFACE_ENTRY(IDtmCommands)
    END_COM_MAP()

    // DtmPart
    IUnknown* GetControllingUnknown() override;
    const DtmProfile& Profile() const override { return m_profile; }

    // Starts the log, then the toolkit's parts.
    HRESULT FinalConstruct();
    void FinalRelease();

    // IDtmDevice
    // Brackets many changes at once: relations run when the last one is made, then the frame is asked to save.
    HRESULT CallSetDelaySaveRequest(LONG delay) override;
    HRESULT StopParamUpdate(LONG mode) override { return SuspendRefresh(mode); }

    // IDtmCommands
    HRESULT ExchangeWithDevice(ULONG parameter, LONG way, BSTR request, VARIANT* value) override;

    // IqoFdtBaseDTM
    HRESULT OnDeviceReleased() override {
        EndCompare();
        return S_OK;
    }

    // What a device does online. The engines of toolkit/device override these.
    HRESULT CheckDevice() override { return E_NOTIMPL; }
    HRESULT StartConfigCheckThread() override { return E_NOTIMPL; }
    HRESULT StartOnlineParamAction() override { return E_NOTIMPL; }
    HRESULT StopOnlineParamAction(ULONG) override { return E_NOTIMPL; }
    HRESULT InternalGetDeviceStatus(LONG*) override { return E_NOTIMPL; }
    HRESULT CompareParListParameters(BSTR*, VARIANT_BOOL*) override { return E_NOTIMPL; }

protected:
    explicit DeviceDtm(const DtmProfile& profile) : m_profile(profile), m_protocol(profile) {
        AddProtocol(m_protocol);
    }
    ~DeviceDtm() = default;

    CqoFDT_HartProtocolImpl& HartProtocol() { return m_protocol; }

    // --- What the parts ask of each other ---

    CqoFDT_OnlineParameterImpl& ParameterHandler() override { return *this; }
    CqoFDT_FunctionContainerImpl& FunctionContainer() override { return *this; }
    CqoFDT_GenericCommClientImpl& CommunicationClient() override { return *this; }
    HRESULT RunParamAction(DWORD id, DWORD kind) override {
        return CqoFDT_OnlineParameterImpl::RunParamAction(id, kind);
    }
    HRESULT ApplyParameterDocument(IXMLDOMNode* document) override { return ApplyDocument(document); }
    void SetLockedElsewhere(bool locked) override { CqoFDT_BaseDTMImpl::SetLockedElsewhere(locked); }
    bool HasRunningFunction() const override { return GetActiveXCount() > 0; }
    CComBSTR GetTranslationFolder() override { return GetTranslationPath(); }
    HRESULT GetFunctionDocumentation(LONG, BSTR*) override { return E_NOTIMPL; }  // toolkit/device

private:
    void CreateTransferList(const char16_t* name, tables::Service service);
    static HRESULT AnswerDevice(void* object, REFIID iid, void** out, DWORD_PTR);

    const DtmProfile& m_profile;
    CqoFDT_HartProtocolImpl m_protocol;
};
