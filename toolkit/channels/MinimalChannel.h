#pragma once

#include "toolkit/values/qoFDT_Serialization.h"

// What the container keeps of a minimal process channel: a channel without parameters of its own, whose value
// is one of the DTM's parameters.
struct SMinProcChannel : CqoVAPacker {
    CComBSTR bsChannelID;
    CComBSTR bsProtocolId;
    CComVariant vParamID;
    CComVariant vChannelInfo;
    CComVariant vAdditionalInfo;
    bool bProtected = false;

    bool SerializeMembers() override {
        return Serialize(vAdditionalInfo) && Serialize(bsProtocolId) && Serialize(bsChannelID) &&
               Serialize(vParamID) && Serialize(vChannelInfo) && Serialize(bProtected);
    }
};

// The channel's object, which passes the frame's calls on to the DTM. It answers IFdtChannel and
// IMinimalProcessChannel.
HRESULT CreateMinimalChannel(IUnknown** channel);
