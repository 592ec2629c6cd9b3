#pragma once

// The records that the toolkit's parts send each other. The order of the fields in SerializeMembers is the
// order on the way.

#include "toolkit/values/qoFDT_Serialization.h"

// A parameter that is read from the device again and again.
struct SParamUpdateInfo : CqoVAPacker {
    DWORD m_dwParamId = 0;
    DWORD m_dwInterval = 0;  // ms

    SParamUpdateInfo() = default;
    SParamUpdateInfo(DWORD paramId, DWORD interval) : m_dwParamId(paramId), m_dwInterval(interval) {}
    bool SerializeMembers() override { return Serialize(m_dwParamId) && Serialize(m_dwInterval); }
};

// The progress display of a device method.
struct SqoFDT_ProgressMsgInfo : CqoVAPacker {
    CComBSTR m_bsText;
    LONG m_nPercent = 0;
    SHORT m_nMode = 0;  // -1 shows, 0 ends the display

    bool SerializeMembers() override {
        return Serialize(m_bsText) && Serialize(m_nPercent) && Serialize(m_nMode);
    }
};

// An upload or download that the frame asked for.
struct SOnlineParamData : CqoVAPacker {
    CComBSTR m_bsInvokeId;  // empty: none is running
    CComBSTR m_bsRequest;   // the frame's second argument, passed on unread
    bool m_bFlag = false;

    bool SerializeMembers() override {
        return Serialize(m_bsInvokeId) && Serialize(m_bsRequest) && Serialize(m_bFlag);
    }
};

// Progress of a transfer, for the frame.
struct SProgressEvent : CqoVAPacker {
    CComBSTR m_bsText;
    LONG m_nPercent = 0;
    bool m_bShow = false;

    bool SerializeMembers() override {
        return Serialize(m_bsText) && Serialize(m_nPercent) && Serialize(m_bShow);
    }
};

// A unit was changed; pages convert what they show.
struct CUnitChangeInfo : CqoVAPacker {
    CComBSTR m_bsRelation;  // "relation(9,225,...)": the parameters measured in that unit
    CComBSTR m_bsUnitText;
    DWORD m_dwOldUnit = 0;
    DWORD m_dwNewUnit = 0;

    bool SerializeMembers() override {
        return Serialize(m_bsRelation) && Serialize(m_bsUnitText) && Serialize(m_dwOldUnit) &&
               Serialize(m_dwNewUnit);
    }
};

// The two status bytes of a HART answer; each may be missing.
struct SqoFDT_HART_Status : CqoVAPacker {
    BYTE m_byDeviceStatus = 0;
    bool m_bHasCommunicationStatus = false;
    BYTE m_byCommunicationStatus = 0;
    bool m_bHasCommandResponse = false;
    BYTE m_byCommandResponse = 0;

    bool SerializeMembers() override {
        return Serialize(m_byDeviceStatus) && Serialize(m_bHasCommunicationStatus) &&
               Serialize(m_byCommunicationStatus) && Serialize(m_bHasCommandResponse) &&
               Serialize(m_byCommandResponse);
    }
};

struct SqoFDT_HART_LongAddress : CqoVAPacker {
    BYTE m_byManufacturerId = 0;
    BYTE m_byDeviceTypeId = 0;
    BYTE m_byAddress1 = 0;
    BYTE m_byAddress2 = 0;
    BYTE m_byAddress3 = 0;

    bool SerializeMembers() override {
        return Serialize(m_byManufacturerId) && Serialize(m_byDeviceTypeId) && Serialize(m_byAddress1) &&
               Serialize(m_byAddress2) && Serialize(m_byAddress3);
    }
};

// A read or write of single items that the frame asked for.
struct SqoFDT_InstanceDataRequest : CqoVAPacker {
    CComBSTR m_bsInvokeId;
    CComBSTR m_bsItemList;  // the frame's document

    bool SerializeMembers() override { return Serialize(m_bsInvokeId) && Serialize(m_bsItemList); }
};
