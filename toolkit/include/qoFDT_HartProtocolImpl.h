#pragma once

// The HART protocol of a DTM: which command carries a parameter, with which data, and what an answer says.
//
// The device's tables know the commands; this object brings them together with the parameters' values. A DTM
// object has one, and each of its connections one of its own.

#include "toolkit/include/DeviceRequests.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_HartProtocol.h"

// What is kept of a process channel between two calls; its owner holds it, packed.
struct HartProcessChannelData : CqoVAPacker {
    LONG m_protected = 0;  // not 0: the frame has assigned the channel
    CComBSTR m_key;
    CComBSTR m_document;  // valid for the key

    bool SerializeMembers() override {
        return Serialize(m_protected) && Serialize(m_key) && Serialize(m_document);
    }
};

class CqoFDT_HartProtocolImpl : public HartProtocol {
public:
    explicit CqoFDT_HartProtocolImpl(const DtmProfile& profile)
        : m_profile(profile), m_bsProtocolID(profile.protocolId) {}

    // CqoFDT_BaseProtocolImpl
    BSTR GetProtocolId() const override { return m_bsProtocolID; }
    bool SetCommClientInfo(IUnknown* dtm) override;
    void ReleaseCommClientInfo() override;
    HRESULT UpdateParameterAddressLists() override;
    HRESULT GetSlaveAddressDocument(VARIANT_BOOL* found, BSTR* text) override;
    HRESULT SetSlaveAddress(VARIANT_BOOL* accepted, IUnknown* document) override;

    // HartProtocol
    HRESULT PrepareConnectRequest(HARTConnectRequestInfo* request) override;
    HRESULT ReadRequest(const VARIANT& paramId, HARTTransactRequestInfo* request) override;
    HRESULT WriteRequest(const VARIANT& paramId, const VARIANT& value, bool stored,
                         HARTTransactRequestInfo* request) override;
    HRESULT UploadRequests(const VARIANT& listId, std::vector<HARTTransactRequestInfo>* requests) override;
    HRESULT DownloadRequests(const VARIANT& listId, LONG mode,
                             std::vector<HARTTransactRequestInfo>* requests) override;
    CommandOutcome DistributeResponse(const HARTTransactRequestInfo& request,
                                      const HARTTransactResponseInfo* response,
                                      std::vector<DWORD>* received) override;
    CommandOutcome ExtractResponse(const HARTTransactRequestInfo& request,
                                   const HARTTransactResponseInfo* response, VARIANT* value) override;
    void StoreResponseCode(const CommandOutcome& outcome) override;

    // Puts the request data (hexadecimal text) where the next read or write of the command takes them from.
    void SetRequestData(const tables::Command& command, std::string_view data);

    // A parameter that the device offers the frame as process channel: its document, from the old record when
    // that still holds, else written anew. `owner` has the parameters; VT_EMPTY is no record.
    HRESULT GetChannelParameters(IUnknown* owner, const VARIANT& paramId, BSTR channelId, BSTR key,
                                 BSTR* document, const VARIANT& oldRecord, VARIANT* newRecord);
    // Takes the frame's document of this channel: its text, and the same parsed.
    HRESULT SetChannelParameters(IUnknown* owner, BSTR channelId, BSTR key, BSTR text, IXMLDOMNode* document,
                                 const VARIANT& oldRecord, VARIANT* newRecord, VARIANT_BOOL* isProtected);

    // The value of one parameter in the data of the command that carries it; false when the data is too
    // short.
    bool GetResponseValue(DWORD id, tables::Service service, std::span<const BYTE> data, VARIANT* value);

private:
    const DeviceDescription& Device() const { return m_profile.device(); }
    HRESULT ResolveId(const VARIANT& paramId, DWORD* id);
    // The command that reads or writes the parameter; null when there is none.
    const tables::Command* CommandOf(DWORD id, tables::Service service) const;
    CComVariant Attribute(DWORD id, DWORD attribute);
    bool HasStatus(DWORD id, DWORD bits);
    CComVariant Value(DWORD id, bool stored);
    DataSetView View();

    std::u16string RequestData(const tables::Command& command);
    HRESULT MakeRead(DWORD id, const tables::Command& command, HARTTransactRequestInfo* request);
    HRESULT MakeWrite(DWORD id, const tables::Command& command, const VARIANT& value, bool stored,
                      HARTTransactRequestInfo* request);
    HRESULT ListRequests(const VARIANT& listId, tables::Service service, bool stored,
                         std::vector<HARTTransactRequestInfo>* requests);

    // What the device answered: data when it accepted the command, and a text for the user when he is to
    // know.
    struct Judgement {
        CommandOutcome outcome;
        std::vector<BYTE> data;
        CComBSTR text;
    };
    Judgement Judge(const HARTTransactRequestInfo& request, const HARTTransactResponseInfo* response);
    CComBSTR FailureText(const HARTTransactResponseInfo& response);
    void StoreStatus(const SqoFDT_HART_Status& status);
    void StoreBoth(DWORD id, const CComVariant& value);
    HRESULT DescribeChannel(IqoFdtParameterInfo* info, const VARIANT& paramId, BSTR channelId,
                            LONG isProtected, std::u16string* document);
    // What its data say.
    struct Content {
        bool usable = false;
        DWORD refresh = 0;  // pages that subscribed to this id are to hear of it
        std::vector<std::pair<DWORD, CComVariant>> values;
    };
    Content ContentOf(const HARTTransactRequestInfo& request, const std::vector<BYTE>& data);
    void Distribute(const Content& content, std::vector<DWORD>* received);

    const DtmProfile& m_profile;
    CComBSTR m_bsProtocolID;
    CComPtr<IqoFdtParameterHandler4> m_spPH;
    CComPtr<IqoFdtParameterInfo> m_spInfo;
    tables::Variants m_variant = tables::UnknownVariant;  // of the data set's device type
};
