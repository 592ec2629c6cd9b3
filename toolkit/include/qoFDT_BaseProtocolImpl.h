#pragma once

// What the communication client asks of a protocol: the DTM's own knowledge of how its parameters travel.

#include "platform/platform.h"

class CqoFDT_BaseProtocolImpl {
public:
    virtual ~CqoFDT_BaseProtocolImpl() = default;

    // A GUID text without braces.
    virtual BSTR GetProtocolId() const = 0;
    // Keeps the DTM's parameters and their addresses until ReleaseCommClientInfo. False when the DTM has
    // none.
    virtual bool SetCommClientInfo(IUnknown* dtm) = 0;
    virtual void ReleaseCommClientInfo() = 0;
    // Reads the addresses of all parameters anew.
    virtual HRESULT UpdateParameterAddressLists() = 0;

    // The device's address on the bus, as an element of the frame's parameter document, and back.
    virtual HRESULT GetSlaveAddressDocument(VARIANT_BOOL* found, BSTR* text) = 0;
    virtual HRESULT SetSlaveAddress(VARIANT_BOOL* accepted, IUnknown* document) = 0;

    // For protocols with settings of their own.
    virtual HRESULT GetProtocolClientInfo(const VARIANT&, const VARIANT&, VARIANT*) { return E_INVALIDARG; }
    virtual HRESULT SetProtocolClientInfo(const VARIANT&, const VARIANT&, const VARIANT&) {
        return E_INVALIDARG;
    }
};
