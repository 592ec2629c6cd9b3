#pragma once

// Process values that a DTM offers as channels, and the objects that hold them.
// All calls arrive on the frame's thread.

#include "platform/com/unknown.h"

// Implemented by the DTM, called by the frame. The object answers IFdtChannelCollection.
struct IDtmChannel : IDispatch {
    virtual HRESULT GetChannels(IUnknown** channels) = 0;
};
DECLARE_UUID(IDtmChannel, "036D1489-387B-11D4-86E1-00E0987270B9");

// Implemented by the process channel, called by the frame.
struct IFdtChannel : IDispatch {
    virtual HRESULT GetChannelPath(BSTR* path) = 0;  // "system tag/channel id"
    virtual HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* document) = 0;
    virtual HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR document,
                                         VARIANT_BOOL* result) = 0;
};
DECLARE_UUID(IFdtChannel, "036D1488-387B-11D4-86E1-00E0987270B9");

// The collection keeps channels in the order in which they were added, under exact names, and holds a
// reference to each.
inline constexpr CLSID CLSID_FdtChannelCollection = MakeGuid("A19BD674-58D5-4F76-A399-2A94BC5F2D23");

// The collection as its readers see it.
// Implemented by the channel collection, called by the frame and the DTM.
struct IFdtChannelCollection : IDispatch {
    virtual HRESULT GetItem(VARIANT index, IUnknown** channel) = 0;  // VT_I4, from 1
    virtual HRESULT GetCount(LONG* count) = 0;
    virtual HRESULT GetEnumerator(IUnknown** enumerator) = 0;  // answers IEnumVARIANT; items are VT_DISPATCH
};
DECLARE_UUID(IFdtChannelCollection, "E4F31A10-45BF-11D4-BBB3-0060080993FF");

// The collection as its owner sees it. The methods without a name are used by nobody.
// Implemented by the channel collection, called by the DTM.
struct IFdtChannelCollectionOwner : IDispatch {
    virtual HRESULT GetItem(VARIANT name, IUnknown** channel) = 0;
    virtual HRESULT Unused8() { return E_NOTIMPL; }
    virtual HRESULT Unused9() { return E_NOTIMPL; }
    virtual HRESULT Unused10() { return E_NOTIMPL; }
    virtual HRESULT Add(IFdtChannel* channel, VARIANT name) = 0;
    virtual HRESULT Remove(VARIANT name) = 0;
};
DECLARE_UUID(IFdtChannelCollectionOwner, "97A37160-0F4F-11D6-8F3E-00105AD83182");

// A channel whose data the DTM keeps; only data sets of other DTMs hold any.
inline constexpr CLSID CLSID_MinimalProcessChannel = MakeGuid("EDDC1C1F-9F28-4DC1-85D5-1AF4A55436DC");

// Implemented by the minimal process channel, called by the DTM.
struct IMinimalProcessChannel : IDispatch {
    virtual HRESULT Init(BSTR channelId, IUnknown* dtm) = 0;
};
DECLARE_UUID(IMinimalProcessChannel, "46EBB64F-E8F3-40A3-8305-BFF6779C8404");
