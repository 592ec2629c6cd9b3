#pragma once

// The HART protocol of a DTM: which command carries a parameter, with which data, and what an answer says.
//
// The device's tables know the commands; this object brings them together with the parameters' values. A DTM
// object has one, and each of its connections one of its own.

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/hart/qoFDT_HartRecords.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/values/qoFDT_HartEncoding.h"

// What is kept of a process channel between two calls; its owner holds it, packed.
struct HartProcessChannelData : CqoVAPacker {
    LONG m_protected = 0;  // not 0: the frame has assigned the channel
    CComBSTR m_key;
    CComBSTR m_document;  // valid for the key

    bool SerializeMembers() override {
        return Serialize(m_protected) && Serialize(m_key) && Serialize(m_document);
    }
};

class CqoFDT_HartProtocolImpl {
public:
    explicit CqoFDT_HartProtocolImpl(const DtmProfile& profile)
        : m_profile(profile), m_bsProtocolID(profile.protocolId) {}

    // A GUID text without braces.
    BSTR GetProtocolId() const { return m_bsProtocolID; }
    // Keeps the DTM's parameters until ReleaseCommClientInfo. False when the DTM has none.
    bool SetCommClientInfo(IUnknown* dtm);
    void ReleaseCommClientInfo();
    // Which addresses count depends on the data set's device type.
    HRESULT UpdateParameterAddressLists();
    // The device's address on the bus, as an element of the frame's parameter document, and back.
    HRESULT GetSlaveAddressDocument(VARIANT_BOOL* found, BSTR* text);
    HRESULT SetSlaveAddress(VARIANT_BOOL* accepted, IUnknown* document);

    // From the device's connection parameters.
    HRESULT PrepareConnectRequest(HARTConnectRequestInfo* request);

    // The command that reads or writes a parameter. Fails when the device has none. A single value is asked
    // for with request data of its own, a whole command with those of its request parameter. A write command
    // carries other parameters too: as they are shown, or with `stored` as the data set has them. value: that
    // of the parameter, or packed changes of several that the command carries.
    HRESULT ReadRequest(const VARIANT& paramId, HARTTransactRequestInfo* request);
    HRESULT WriteRequest(const VARIANT& paramId, const VARIANT& value, bool stored,
                         HARTTransactRequestInfo* request);
    // What has to be read right before a write, so that the command leaves what else it carries as the device
    // has it: the other parameters of a single value, and bytes that no parameter fills. The answers reach
    // only these.
    struct Neighbours {
        std::vector<HARTTransactRequestInfo> reads;
        std::vector<std::pair<DWORD, LONG>> units;  // in which they are measured, and their codes until now
    };
    Neighbours ReadsBeforeWriting(const VARIANT& paramId, const VARIANT& value, bool stored);
    // Whether what was read is measured in these units: the device may take another one at any time.
    bool AreStill(const std::vector<std::pair<DWORD, LONG>>& units);

    // The commands that transfer a list of parameters, in their order. mode -1 writes the data set's values,
    // else display values are written.
    HRESULT UploadRequests(const VARIANT& listId, std::vector<HARTTransactRequestInfo>* requests);
    HRESULT DownloadRequests(const VARIANT& listId, LONG mode,
                             std::vector<HARTTransactRequestInfo>* requests);

    // Takes an answer. `response` is null when there was none: the frame refused the request, it did not
    // answer in time, or its document could not be read. The parameters that the answer carries are told
    // their values (or the failure), and their ids added to `received` (may be null).
    CommandOutcome DistributeResponse(const HARTTransactRequestInfo& request,
                                      const HARTTransactResponseInfo* response, std::vector<DWORD>* received);
    // The same without touching the parameters: hands out the value of the parameter that was asked for;
    // VT_EMPTY after a write that the device answered without data.
    CommandOutcome ExtractResponse(const HARTTransactRequestInfo& request,
                                   const HARTTransactResponseInfo* response, VARIANT* value);

    // The data set takes the units in which these parameters are shown. What else it has in them stays the
    // same quantity.
    void StoreUnitsOf(const std::vector<DWORD>& parameters);

    // What device methods and pages judge their last command by. Both functions above store it; whoever
    // waited for an answer while others came in stores that of his own again.
    void StoreResponseCode(const CommandOutcome& outcome);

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
    bool IsSetting(DWORD id);
    CComVariant Value(DWORD id, bool stored);
    DataSetView View();

    std::u16string RequestData(const tables::Command& command);
    hart::BitField FieldOf(DWORD id, tables::Service service) const;

    // A parameter in the data of a write command, and the one whose value is written there.
    static constexpr DWORD kNothing = 0;  // zeros
    struct Part {
        DWORD parameter;
        DWORD source;
    };
    std::vector<Part> PartsOf(DWORD id, const tables::Command& command, std::span<const BYTE> request,
                              const std::vector<DeviceChange>& changes);
    DWORD SourceOf(DWORD neighbour, const tables::Command& command);
    void PrepareWrite(DWORD id, const tables::Command& command);
    std::vector<HARTTransactRequestInfo> ReadsOfKeptBytes(const tables::Command& command);
    bool IsReadable(DWORD id);
    LONG ToldUnit(DWORD unit);  // -1: the device has not told it
    DWORD UnitOf(DWORD id);     // the parameter with the code of its unit; 0: it has none
    HRESULT ConvertToUnitOfCommand(const std::vector<DeviceChange>& changes, DeviceChange* change);
    void MakeRead(DWORD id, const tables::Command& command, const std::optional<std::string>& data,
                  HARTTransactRequestInfo* request);
    HRESULT MakeWrite(DWORD id, const tables::Command& command, std::vector<DeviceChange> changes,
                      bool stored, HARTTransactRequestInfo* request);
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
        using Value = std::pair<DWORD, CComVariant>;
        bool usable = false;
        DWORD refresh = 0;  // pages that subscribed to this id are to hear of it
        std::vector<Value> values;
    };
    Content ContentOf(const HARTTransactRequestInfo& request, const std::vector<BYTE>& data);
    void TakeToldUnits(tables::Service service, std::span<const BYTE> data, Content& content);
    std::vector<DWORD> FollowUnits(const HARTTransactRequestInfo& request, const Content& content);
    void AnnounceUnits(const std::vector<DWORD>& units);
    void Distribute(const Content& content, std::vector<DWORD>* received);

    const DtmProfile& m_profile;
    CComBSTR m_bsProtocolID;
    CComPtr<IqoFdtParameterHandler4> m_spPH;
    CComPtr<IqoFdtParameterInfo> m_spInfo;
    tables::Variants m_variant = tables::UnknownVariant;  // of the data set's device type
};
