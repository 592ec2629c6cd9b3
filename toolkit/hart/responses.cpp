// Answers of the device: did it do what it was asked, and what does it say of the parameters?

#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/qoFDT_DeviceBytes.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"

using Protocol = CqoFDT_HartProtocolImpl;

namespace {

constexpr DWORD kDisplayValue = 0x200000;
constexpr DWORD kStatusWord = 128;
constexpr DWORD kDeviceStatus = 749;
constexpr DWORD kResponseCode = 814;  // device methods judge their last command by it

constexpr BYTE kDoneWithWarning = 112;

}  // namespace

// As stored and as display value.
void Protocol::StoreBoth(DWORD id, const CComVariant& value) {
    if (m_spPH) m_spPH->SetParameterValue(CComVariant(id), value);
    if (m_spInfo) m_spInfo->PutParameterAttribute(CComVariant(id), CComVariant(kDisplayValue), value);
}

void Protocol::StoreResponseCode(BYTE code) {
    StoreBoth(kResponseCode, CComVariant(code));
}

void Protocol::StoreStatus(const SqoFDT_HART_Status& status) {
    const CComVariant word(static_cast<USHORT>(status.m_byDeviceStatus << 8 | status.m_byCommandResponse));
    if (m_spPH) m_spPH->SetParameterValue(CComVariant(kStatusWord), word);
    StoreBoth(kDeviceStatus, CComVariant(status.m_byDeviceStatus));
}

CComBSTR Protocol::FailureText(const HARTTransactResponseInfo& response) {
    const auto text = [this](UINT id) { return std::u16string(LoadUserMessage(m_spPH, id).View()); };
    const SqoFDT_HART_Status& status = response.m_status;
    std::u16string message = FormatText(u"%s %d: ", text(949).c_str(), response.m_commandNumber);
    if (status.m_byDeviceStatus)
        message += FormatText(u"%s 0x%02X, ", text(950).c_str(), status.m_byDeviceStatus);
    if (status.m_bHasCommunicationStatus && status.m_byCommunicationStatus)
        message += FormatText(u" %s 0x%02X", text(951).c_str(), status.m_byCommunicationStatus);
    if (status.m_bHasCommandResponse && status.m_byCommandResponse) {
        const UINT known =
            ResponseTextOf(Device().Tables(), response.m_commandNumber, status.m_byCommandResponse);
        const std::u16string meaning =
            known ? u"\"" + text(known) + u"\"" : FormatText(u"0x%02X", status.m_byCommandResponse);
        message += FormatText(u" %s %s", text(952).c_str(), meaning.c_str());
    }
    return CComBSTR(message);
}

Protocol::Outcome Protocol::Judge(const HARTTransactRequestInfo& request,
                                  const HARTTransactResponseInfo* response) {
    Outcome outcome;
    const BYTE code = ResponseCodeOf(request, response);
    const bool answered = response && !response->m_error && response->m_service == HartService::DataExchange;
    if (answered) StoreStatus(response->m_status);
    StoreResponseCode(code);
    if (!answered) {
        if (response && response->m_error) {
            const SqoFDT_FDT_CommunicationError& error = *response->m_error;
            outcome.text = error.m_bsCommunicationError;
            if (error.m_bsErrorCode.Length())
                (outcome.text += u", error code: ") += error.m_bsErrorCode.View();
            if (error.m_bsDescriptor.Length())
                (outcome.text += u", descriptor: ") += error.m_bsDescriptor.View();
        } else if (response) {
            outcome.text = u"unknown response type";
        }
        return outcome;
    }
    if (response->m_data) outcome.data = BytesOfHex(response->m_data->View()).value_or(std::vector<BYTE>());
    outcome.warning = code == kDoneWithWarning;
    outcome.succeeded = code == 0 || outcome.warning;
    if (!outcome.succeeded || outcome.warning) outcome.text = FailureText(*response);
    return outcome;
}

HRESULT Protocol::DistributeResponse(const HARTTransactRequestInfo& request,
                                     const HARTTransactResponseInfo* response, std::vector<DWORD>* received) {
    if (!m_spPH) return E_UNEXPECTED;
    const CComPtr<IqoFdtParameterHandler4> parameters = m_spPH;
    const Outcome outcome = Judge(request, response);
    if (outcome.succeeded) DistributeResult(request.m_vParameterId.ulVal, request, outcome.data, received);
    if (response && (!outcome.succeeded || outcome.warning))
        parameters->OnDevParResponse(VARIANT_FALSE, request.m_vParameterId, CComVariant(), outcome.text);
    return outcome.succeeded ? S_OK : E_FAIL;
}

void Protocol::DistributeResult(DWORD id, const HARTTransactRequestInfo& request,
                                const std::vector<BYTE>& data, std::vector<DWORD>* received) {
    if (data.empty()) return;  // a write that was answered without data
    const tables::Service service = request.m_bRead ? tables::Read : tables::Write;
    const tables::Command* command = CommandOf(id, service);
    if (!command) return;
    // What a read answer carries it says itself; a write answer repeats what was sent.
    const std::vector<BYTE> sent = BytesOfHex(request.m_bsData.View()).value_or(std::vector<BYTE>());
    const CarriedParameters carried = CarriedBy(Device(), *command, request.m_bRead ? data : sent, m_variant);
    const CComPtr<IqoFdtParameterHandler4> parameters = m_spPH;
    if (carried.refresh) {
        constexpr DWORD kParameterResponse = 9;
        if (const CComQIPtr<IqoFdtDtmEvents> events(parameters); events)
            events->OnDtmEvent(CComVariant(kParameterResponse), CComVariant(carried.refresh));
    }
    for (const DWORD parameter : carried.parameters) {
        CComVariant value;
        if (!m_spPH || !GetResponseValue(parameter, service, data, &value)) continue;
        if (received) received->push_back(parameter);
        parameters->OnDevParResponse(VARIANT_TRUE, CComVariant(parameter), value, nullptr);
    }
}

HRESULT Protocol::ExtractResponse(const HARTTransactRequestInfo& request,
                                  const HARTTransactResponseInfo* response, VARIANT* value) {
    if (!m_spPH) return E_UNEXPECTED;
    const Outcome outcome = Judge(request, response);
    if (!outcome.succeeded) return E_FAIL;
    if (!request.m_bRead) return S_OK;
    return GetResponseValue(request.m_vParameterId.ulVal, tables::Read, outcome.data, value) ? S_OK
                                                                                             : E_INVALIDARG;
}
