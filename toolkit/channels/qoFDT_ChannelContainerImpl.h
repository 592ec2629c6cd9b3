#pragma once

// The DTM's process values as channels: a list of objects that the frame reads and the data set stores.
//
// Channels of kind 1 are objects with parameters of their own. Those of kind 2, minimal ones, stand for a
// parameter of the DTM; only data sets of other DTMs bring any.

#include <vector>

#include "fdt/channels.h"
#include "toolkit/channels/MinimalChannel.h"
#include "toolkit/dtm/DtmSession.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

class CqoFDT_ChannelContainerImpl : public virtual DtmSession,
                                    public virtual CqoFDTXMLHandlerImpl,
                                    public IDispatchImpl<IDtmChannel>,
                                    public IDispatchImpl<IqoFdtChannelContainer4>,
                                    public IDispatchImpl<IqoFdtChannelManagement>,
                                    public IDispatchImpl<IqoFdtChannelPersist>,
                                    public IDispatchImpl<IqoFdtProcessChannelImpl> {
public:
    BEGIN_COM_MAP(CqoFDT_ChannelContainerImpl)
    COM_INTERFACE_ENTRY(IDtmChannel)
    COM_INTERFACE_ENTRY(IqoFdtChannelContainer4)
    COM_INTERFACE_ENTRY(IqoFdtChannelManagement)
    COM_INTERFACE_ENTRY(IqoFdtChannelPersist)
    COM_INTERFACE_ENTRY(IqoFdtProcessChannelImpl)
    END_COM_MAP()

    // IDtmChannel
    HRESULT GetChannels(IUnknown** channels) override;
    // IqoFdtChannelContainer4
    HRESULT DisableCommunication(VARIANT_BOOL* mayEnd) override;
    HRESULT CreateChannels(VARIANT_BOOL* done) override;
    HRESULT EnableCommunication() override;
    HRESULT ReleaseChannels(VARIANT_BOOL* released) override;
    HRESULT Broadcast(VARIANT id, VARIANT data) override;
    HRESULT GetChannel(BSTR name, IUnknown** channel) override;
    HRESULT InitNewChannelContainer(VARIANT_BOOL* done) override;
    HRESULT LoadChannelContainer(IUnknown* stream, VARIANT_BOOL* done) override;
    HRESULT SaveChannelContainer(IUnknown* stream, VARIANT_BOOL* done) override;
    HRESULT PrepareXmlChannelRefs(BSTR* references) override;
    // IqoFdtChannelManagement
    HRESULT InsertChannel(BSTR name, BSTR classId, VARIANT_BOOL* inserted) override;
    HRESULT RemoveChannel(BSTR name, VARIANT_BOOL* removed) override;
    HRESULT GetChannelStatus(BSTR name, VARIANT* status) override;
    HRESULT GetChannelCount(VARIANT* count) override;
    // IqoFdtChannelPersist
    HRESULT PutChannelsToXml(BSTR* fragment) override;
    HRESULT GetChannelsFromXml(BSTR fragment) override;
    HRESULT SetChannelsTransient(VARIANT_BOOL changed) override;
    // IqoFdtProcessChannelImpl
    HRESULT GetChannelParameters(BSTR channelId, BSTR parameterPath, BSTR protocolId,
                                 BSTR* document) override;
    HRESULT SetChannelParameters(BSTR channelId, BSTR parameterPath, BSTR protocolId, BSTR document,
                                 VARIANT_BOOL* done) override;
    HRESULT GetChannelPath(BSTR channelId, BSTR* path) override;
    HRESULT UpdateParameters() override;

    // A channel that stands for a parameter; false when the name is taken or its object cannot be made.
    bool AddMinimalProcessChannel(BSTR channelId, const VARIANT& paramId, const VARIANT& channelInfo,
                                  const VARIANT& additionalInfo);

protected:
    ~CqoFDT_ChannelContainerImpl() = default;

private:
    struct SChannelInfo {
        CComBSTR name;
        CLSID classId{};
        CComBSTR document;
        DWORD index = 0;  // handed over with the document; of a minimal channel the parameter id
        CComBSTR information;
        CComPtr<IUnknown> object;
        bool isStored = false;  // the data set has its properties, which the document would overwrite

        bool IsMinimal() const { return classId == CLSID_MinimalProcessChannel; }
    };

    SChannelInfo* Find(BSTR name);
    HRESULT EmptyList();
    HRESULT Insert(SChannelInfo channel);  // S_FALSE when the name is taken
    HRESULT Remove(BSTR name);
    HRESULT AttachChannel(const SChannelInfo& channel, bool* attached);
    void MarkChanged();
    HRESULT GetStatus(BSTR name, DWORD* status);
    HRESULT InsertChannelBase(BSTR name, BSTR classId, bool mark, VARIANT_BOOL* inserted);
    HRESULT RemoveChannelBase(BSTR name, bool mark, VARIANT_BOOL* removed);

    HRESULT SaveList(IStream* stream);
    HRESULT LoadList(IStream* stream);

    bool m_channelsChanged = false;
    std::vector<SChannelInfo> m_channels;
    CComPtr<IFdtChannelCollectionOwner> m_pCollection;  // the same channels, for the frame
    std::vector<SMinProcChannel> m_MinimalProcessChannels;
};
