#pragma once

// Requests and answers of the HART channel, and the frame's documents in which they travel.
//
// Texts that go into a document are escaped there and nowhere before.

#include <optional>

#include "toolkit/include/DeviceCommand.h"
#include "toolkit/values/qoFDT_Records.h"

// A request to connect. What is not set is left to the frame's channel.
struct HARTConnectRequestInfo : CqoVAPacker {
    CComBSTR m_bsTag;
    std::optional<BYTE> m_preambleCount;
    std::optional<bool> m_primaryMaster;
    std::optional<bool> m_longFrameRequired;
    std::optional<SqoFDT_HART_LongAddress> m_longAddress;
    BYTE m_shortAddress = 0;
    std::optional<CComBSTR> m_systemTag;

    bool SerializeMembers() override;
    CComBSTR ExportRequestDocument() const;
};

struct HARTConnectResponseInfo {
    CComBSTR m_bsCommReference;
    CComBSTR m_bsTag;
    BYTE m_preambleCount = 0;
    bool m_primaryMaster = false;
    std::optional<SqoFDT_HART_LongAddress> m_longAddress;
    BYTE m_shortAddress = 0;

    // Fails when the document lacks something.
    HRESULT InitializeResponse(IXMLDOMNode* document);
};

CComBSTR ExportDisconnectRequest(BSTR communicationReference);
// The reference that a disconnect response names.
HRESULT ReadDisconnectResponse(IXMLDOMNode* document, BSTR* communicationReference);
CComBSTR ExportAbort(BSTR communicationReference);

enum class HartService { DataExchange, Subscribe, Unsubscribe };

// One HART command to send, or the start or end of a subscription.
struct HARTTransactRequestInfo {
    HartService m_service = HartService::DataExchange;
    BYTE m_commandNumber = 0;
    CComBSTR m_bsData;  // hexadecimal text; empty: the command goes without data

    // What the request is about; for the protocol, which gets it back with the answer.
    CComVariant m_vParameterId;
    CComVariant m_vValue;
    bool m_bRead = true;
    bool m_tellsFailure = true;    // else only the sender hears of it, who tells the user
    std::vector<DWORD> m_onlyFor;  // the answer reaches no other parameter; empty: all

    CComBSTR ExportRequestDocument(BSTR communicationReference) const;
};

// Why the frame's channel did not get an answer from the device.
struct SqoFDT_FDT_CommunicationError {
    CComBSTR m_bsCommunicationError;  // "timeout", "busy", ...
    CComBSTR m_bsTag;
    CComBSTR m_bsErrorCode;
    CComBSTR m_bsDescriptor;
};

// Nothing when the document is no such error.
std::optional<SqoFDT_FDT_CommunicationError> GetCommunicationError(IXMLDOMNode* document);

// The frame's answer to a transaction.
struct HARTTransactResponseInfo {
    HartService m_service = HartService::DataExchange;
    CComBSTR m_bsCommReference;
    BYTE m_commandNumber = 0;
    std::optional<CComBSTR> m_data;  // hexadecimal text
    SqoFDT_HART_Status m_status;
    std::optional<SqoFDT_FDT_CommunicationError> m_error;  // set: nothing else is

    HRESULT InitializeResponse(IXMLDOMNode* document);
};

// What became of the request. Null: no answer.
CommandOutcome OutcomeOf(const HARTTransactRequestInfo& request, const HARTTransactResponseInfo* response);
