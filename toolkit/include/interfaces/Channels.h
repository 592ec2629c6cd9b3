#pragma once

// Process channels and the container in the DTM object that holds them. The rules of Dtm.h hold here too.

#include "platform/com/stream.h"
#include "platform/com/unknown.h"
#include "toolkit/texts/TextOrResource.h"

struct IDtm;

// The channel's own side of its description.
// Implemented by the process channel, called by the channel container.
struct IqoFdtProcessChannel4 : IDispatch {
    virtual HRESULT SetChannelDocument(BSTR document, VARIANT index) = 0;
    virtual HRESULT GetSlotIndex(LONG* index) = 0;
    virtual HRESULT SetSlotIndex(LONG index) = 0;
    virtual HRESULT GetModuleInfo(LONG unused, BSTR* info) = 0;
    virtual HRESULT SetModuleInfo(LONG unused, BSTR info) = 0;
    virtual HRESULT GetSchemaNamespace(BSTR* attribute) = 0;
    virtual HRESULT GetChannelElement(BSTR* element) = 0;
    virtual HRESULT GetFdtTypeNameForVariantType(VARTYPE type, BSTR* name) = 0;
};
DECLARE_UUID(IqoFdtProcessChannel4, "5BB187A8-E852-452E-B82D-2A98B6549F78");

// Implemented by the process channel, called by the channel container; from slot 15 on by the channel's
// own parts only.
struct IqoFdtBaseChannel : IDispatch {
    virtual HRESULT GetChannelState(VARIANT* activeConnections) = 0;
    virtual HRESULT SetDtm(IUnknown* dtm) = 0;
    virtual HRESULT SetContainer(IUnknown* container) = 0;  // the frame's
    virtual HRESULT SetChannelId(BSTR channelId) = 0;
    virtual HRESULT DisableCommunication(VARIANT_BOOL* mayEnd) = 0;
    virtual HRESULT EnableCommunication() = 0;
    virtual HRESULT ChannelMessage(VARIANT id, VARIANT data) = 0;  // broadcast to all channels
    virtual HRESULT ChannelRequest(VARIANT id, VARIANT data) = 0;  // meant for this one

    virtual HRESULT InitNewChannelData(VARIANT_BOOL* done) = 0;
    virtual HRESULT LoadChannelData(IStream* stream, VARIANT_BOOL* done) = 0;
    virtual HRESULT SaveChannelData(IStream* stream, VARIANT_BOOL* done) = 0;
    virtual HRESULT GetString(TextOrResource source, BSTR* text) = 0;
    virtual HRESULT GetLCID(LCID* languageId) = 0;
    virtual HRESULT GetDtmSystemTag(BSTR* systemTag) = 0;
    virtual bool GetDtm(IDtm** dtm) = 0;
    virtual HRESULT SendDtmEvent(ULONG event, VARIANT data) = 0;
};
DECLARE_UUID(IqoFdtBaseChannel, "5BB187F2-E852-452E-B82D-2A98B6549F78");

// Implemented by the DTM object, called by its parts and the DTM thread.
struct IqoFdtChannelContainer4 : IDispatch {
    virtual HRESULT DisableCommunication(VARIANT_BOOL* mayEnd) = 0;  // asks every channel
    virtual HRESULT CreateChannels(VARIANT_BOOL* done) = 0;
    virtual HRESULT EnableCommunication() = 0;
    virtual HRESULT ReleaseChannels(VARIANT_BOOL* released) = 0;
    virtual HRESULT Broadcast(VARIANT id, VARIANT data) = 0;  // to channels only, unlike IqoFdtBaseDTM's
    virtual HRESULT GetChannel(BSTR name, IUnknown** channel) = 0;
    virtual HRESULT InitNewChannelContainer(VARIANT_BOOL* done) = 0;
    virtual HRESULT LoadChannelContainer(IUnknown* stream, VARIANT_BOOL* done) = 0;
    virtual HRESULT SaveChannelContainer(IUnknown* stream, VARIANT_BOOL* done) = 0;
    virtual HRESULT PrepareXmlChannelRefs(BSTR* references) = 0;
};
DECLARE_UUID(IqoFdtChannelContainer4, "9E107180-DA71-4C93-B1BC-4691B0A31DB5");

// Implemented by the DTM object, called by pages.
struct IqoFdtChannelManagement : IDispatch {
    virtual HRESULT InsertChannel(BSTR name, BSTR classId, VARIANT_BOOL* inserted) = 0;
    virtual HRESULT RemoveChannel(BSTR name, VARIANT_BOOL* removed) = 0;
    virtual HRESULT GetChannelStatus(BSTR name, VARIANT* status) = 0;  // bit 0 exists, bit 1 has child DTMs
    virtual HRESULT GetChannelCount(VARIANT* count) = 0;
};
DECLARE_UUID(IqoFdtChannelManagement, "5BB187F9-E852-452E-B82D-2A98B6549F78");

// Channels in the document that tells other instances of a change.
// Implemented by the DTM object, called by its parts and its channels.
struct IqoFdtChannelPersist : IDispatch {
    virtual HRESULT PutChannelsToXml(BSTR* fragment) = 0;  // untouched while no channel changed
    virtual HRESULT GetChannelsFromXml(BSTR fragment) = 0;
    virtual HRESULT SetChannelsTransient(VARIANT_BOOL changed) = 0;
};
DECLARE_UUID(IqoFdtChannelPersist, "B2A9882F-93AD-4392-8C2F-29D08B1AB5CB");

// IFdtChannel for the minimal process channels, whose data the container keeps.
// Implemented by the DTM object, called by the minimal process channels.
struct IqoFdtProcessChannelImpl : IDispatch {
    virtual HRESULT GetChannelParameters(BSTR channelId, BSTR parameterPath, BSTR protocolId,
                                         BSTR* document) = 0;
    virtual HRESULT SetChannelParameters(BSTR channelId, BSTR parameterPath, BSTR protocolId, BSTR document,
                                         VARIANT_BOOL* done) = 0;
    virtual HRESULT GetChannelPath(BSTR channelId, BSTR* path) = 0;
    virtual HRESULT UpdateParameters() = 0;
};
DECLARE_UUID(IqoFdtProcessChannelImpl, "5FC82F33-06B3-443B-9F03-658C8042F4A2");
