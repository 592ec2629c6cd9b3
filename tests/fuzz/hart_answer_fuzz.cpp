// Answers from the line, as the frame hands them on. The first byte chooses what was asked of the device; the
// rest is a whole document, or else the data of an answer.

#include <cstdlib>

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "tests/toolkit/fixtures/HartDtm.h"
#include "toolkit/device/DeviceRequests.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

constexpr DWORD kResponseCode = 814;

// Built once and used for all inputs, so what one answer stores is still there when the next one
// comes.
struct Device {
    const DtmProfile profile{.protocolId = u"036D1498-387B-11D4-86E1-00E0987270B9",
                             .device = &dn7::Description};
    const CComPtr<HartDtm> dtm = HartDtm::Create(profile);
    CqoFDT_HartProtocolImpl protocol{profile};
    std::vector<HARTTransactRequestInfo> requests;

    Device() {
        dtm->Set(10303, CComVariant(u"Dn7"));
        protocol.SetCommClientInfo(dtm->GetControllingUnknown());
        // The list goes in before UploadRequests, which is given nothing but its name.
        dtm->AddList(u"UploadList", TransferList(dn7::Description(), tables::Read));
        protocol.UploadRequests(CComVariant(u"UploadList"), &requests);
        for (const tables::Request& row : dn7::Tables().download) {
            // The description must have a write command for each row of the download table, as its
            // trigger is read at once.
            const DWORD trigger = dn7::Description().FindCommand(row.command, tables::Write)->trigger;
            HARTTransactRequestInfo request;
            if (SUCCEEDED(protocol.WriteRequest(CComVariant(trigger), CComVariant(), true, &request)))
                requests.push_back(request);
        }
        // The target takes the first byte modulo the number of requests, which must not be 0.
        if (requests.empty()) std::abort();
    }
};

// False when the frame's document is none.
bool ReadAnswer(std::string_view text, HARTTransactResponseInfo* answer) {
    CComPtr<IXMLDOMDocument2> document;
    if (!TryCreateXmlDocument(CComBSTR(text), &document)) return false;
    // The same document also goes through the readers for connecting and disconnecting. Their
    // results are dropped; the transaction alone decides what is returned.
    HARTConnectResponseInfo().InitializeResponse(document);
    CComBSTR reference;
    ReadDisconnectResponse(document, &reference);
    return SUCCEEDED(answer->InitializeResponse(document));
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
    if (size == 0) return 0;
    CoInitialize(nullptr);
    // Created at the first input, after CoInitialize, and never deleted, so no destructor runs at
    // exit.
    static Device& device = *new Device;
    // With 5 requests, a first byte of 12 chooses the one at index 2.
    const HARTTransactRequestInfo& request = device.requests[data[0] % device.requests.size()];
    const std::string_view text(reinterpret_cast<const char*>(data) + 1, size - 1);

    HARTTransactResponseInfo answer;
    bool isAnswer = true;
    if (text.starts_with('<')) {
        isAnswer = ReadAnswer(text, &answer);
    } else {
        // Plain bytes become the hexadecimal text of an answer; an input of one byte gives an
        // answer without data.
        answer.m_data = CComBSTR(HexOf({data + 1, size - 1}));
        answer.m_status.m_bHasCommandResponse = true;
    }
    std::vector<DWORD> received;
    // A null answer stands for a document that could not be read. When the outcome tests false, no
    // parameter may count as received and the stored response code must not be 0.
    const CommandOutcome outcome =
        device.protocol.DistributeResponse(request, isAnswer ? &answer : nullptr, &received);
    // Device methods take 0 for success.
    if (!outcome && (device.dtm->Stored(kResponseCode) == "0" || !received.empty())) std::abort();
    device.protocol.ExtractResponse(request, isAnswer ? &answer : nullptr, CComVariant().Out());
    device.dtm->TakeNotes();
    CoUninitialize();
    return 0;
}
