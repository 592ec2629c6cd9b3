// Single HART commands for outside tools. Each call waits; failures answer S_FALSE and a text.

#include "toolkit/include/qoFDT_HartConnection.h"

using Connection = CqoFDT_HartConnectionImpl;

namespace {

// Joins code and message in one text, for E_ABORT for instance "0x80004004; error during
// transaction". The caller owns the text and has to free it. S_FALSE passes SUCCEEDED, so callers
// must compare with S_OK.
HRESULT Fail(BSTR* error, HRESULT result, const char16_t* message) {
    *error = CComBSTR(FormatText(u"0x%08X; %s", result, message)).Detach();
    return S_FALSE;
}

}  // namespace

HRESULT Connection::Connect(BYTE shortAddress, BSTR* error) {
    if (!error) return E_INVALIDARG;
    return Guarded([&] {
        HARTConnectRequestInfo request;
        request.m_shortAddress = shortAddress;
        const HRESULT result = BlockingConnect(request);
        return FAILED(result) ? Fail(error, result, u"connecting failed") : S_OK;
    });
}

HRESULT Connection::ConnectLong(BYTE manufacturerId, BYTE deviceTypeId, BYTE address1, BYTE address2,
                                BYTE address3, BSTR* error) {
    if (!error) return E_INVALIDARG;
    return Guarded([&] {
        HARTConnectRequestInfo request;
        // From here on the request has a long address; the short one is not set.
        SqoFDT_HART_LongAddress& address = request.m_longAddress.emplace();
        address.m_byManufacturerId = manufacturerId;
        address.m_byDeviceTypeId = deviceTypeId;
        address.m_byAddress1 = address1;
        address.m_byAddress2 = address2;
        address.m_byAddress3 = address3;
        const HRESULT result = BlockingConnect(request);
        return FAILED(result) ? Fail(error, result, u"connecting failed") : S_OK;
    });
}

HRESULT Connection::Disconnect(BSTR* error) {
    if (!error) return E_INVALIDARG;
    return Guarded([&] {
        // Asked here, so that being offline gets a text of its own.
        if (!m_spExternalCommunication) return Fail(error, E_UNEXPECTED, u"not online");
        const HRESULT result = BlockingDisconnect();
        return FAILED(result) ? Fail(error, result, u"disconnecting failed") : S_OK;
    });
}

HRESULT Connection::Abort(BSTR* error) {
    if (!error) return E_INVALIDARG;
    return Guarded([&] {
        const auto alive = KeepAlive();
        const CComPtr<IFdtCommunication> channel = m_spExternalCommunication;
        if (!channel) return Fail(error, E_UNEXPECTED, u"not online");
        // A copy, so that the channel and OnAbort are told the same reference, whatever becomes of
        // the member in between.
        const CComBSTR reference = m_bsCommRef;
        const HRESULT result = channel->Abort(ExportAbort(reference));
        if (FAILED(result)) return Fail(error, result, u"abort failed");
        // Reached only when the channel has carried out the abort; after a failure nothing changes
        // here. Once m_bOnline is down, a list transfer stops before its next request.
        OnAbort(reference);
        m_bOnline = false;
        return S_OK;
    });
}

// Sends one command with the caller's data and waits in Exchange. With Use::Keep the answer is
// copied into the request and not distributed to the parameters. responseData may be null; the
// other outputs must be given.
HRESULT Connection::Transaction(BYTE command, BSTR requestData, BYTE* deviceStatus, BYTE* responseCode,
                                BSTR* responseData, BSTR* error) {
    if (!error || !deviceStatus || !responseCode) return E_INVALIDARG;
    return Guarded([&] {
        const auto request = std::make_shared<Request>(
            Request{.use = Use::Keep,
                    .transaction = {.m_commandNumber = command, .m_bsData = CComBSTR(ViewOf(requestData))}});
        const HRESULT result = Exchange(request);
        if (FAILED(result)) return Fail(error, result, u"error during transaction");
        const HARTTransactResponseInfo& response = request->response;
        // The answer must be one to a data exchange before its data and status are looked at.
        if (response.m_service != HartService::DataExchange)
            return Fail(error, E_UNEXPECTED, u"unexpected response type");
        // If the answer has no data, *responseData stays as the caller set it.
        if (responseData && response.m_data) *responseData = response.m_data->Copy();
        *deviceStatus = response.m_status.m_byDeviceStatus;
        // The command's own response code goes first; the communication status stands in when
        // there is none. An answer with neither is a failure.
        if (response.m_status.m_bHasCommandResponse)
            *responseCode = response.m_status.m_byCommandResponse;
        else if (response.m_status.m_bHasCommunicationStatus)
            *responseCode = response.m_status.m_byCommunicationStatus;
        else
            return Fail(error, E_POINTER, u"unexpected response content");
        return S_OK;
    });
}
