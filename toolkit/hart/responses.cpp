// Answers of the device: did it do what it was asked, and what does it say of the parameters?

#include <algorithm>

#include "toolkit/device/Measured.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

using Protocol = CqoFDT_HartProtocolImpl;

// As stored and as display value.
void Protocol::StoreBoth(DWORD id, const CComVariant& value) {
    if (m_spPH) m_spPH->SetParameterValue(CComVariant(id), value);
    if (m_spInfo) m_spInfo->PutParameterAttribute(CComVariant(id), CComVariant(PA_DISPLAY_VALUE), value);
}

void Protocol::StoreResponseCode(const CommandOutcome& outcome) {
    StoreBoth(common::ResponseCode, CComVariant(outcome.code));
}

void Protocol::StoreStatus(const SqoFDT_HART_Status& status) {
    const CComVariant word(static_cast<USHORT>(status.m_byDeviceStatus << 8 | status.m_byCommandResponse));
    const CComVariant id(common::DeviceStatus), value(status.m_byDeviceStatus);
    const CComPtr<IqoFdtParameterHandler4> parameters = m_spPH;
    if (!parameters) return;
    parameters->SetParameterValue(CComVariant(common::StatusWord), word);
    parameters->SetParameterValue(id, value);
    parameters->OnDevParResponse(VARIANT_TRUE, id, value, nullptr);  // every answer tells it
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

Protocol::Judgement Protocol::Judge(const HARTTransactRequestInfo& request,
                                    const HARTTransactResponseInfo* response) {
    Judgement judgement{.outcome = OutcomeOf(request, response)};
    if (!response) return judgement;
    if (response->m_error) {
        const SqoFDT_FDT_CommunicationError& error = *response->m_error;
        CComBSTR& text = judgement.text = error.m_bsCommunicationError;
        if (error.m_bsErrorCode.Length()) (text += u", error code: ") += error.m_bsErrorCode.View();
        if (error.m_bsDescriptor.Length()) (text += u", descriptor: ") += error.m_bsDescriptor.View();
        return judgement;
    }
    if (response->m_service != HartService::DataExchange) {
        judgement.text = u"unknown response type";
        return judgement;
    }
    StoreStatus(response->m_status);
    if (response->m_data) judgement.data = BytesOfHex(response->m_data->View()).value_or(std::vector<BYTE>());
    if (judgement.outcome.code) judgement.text = FailureText(*response);  // failure or warning
    return judgement;
}

CommandOutcome Protocol::DistributeResponse(const HARTTransactRequestInfo& request,
                                            const HARTTransactResponseInfo* response,
                                            std::vector<DWORD>* received) {
    if (!m_spPH) return {};
    const CComPtr<IqoFdtParameterHandler4> parameters = m_spPH;
    Judgement judgement = Judge(request, response);
    Content content;
    if (judgement.outcome) {
        content = ContentOf(request, judgement.data);
        if (!content.usable) {
            judgement.outcome = {};
            judgement.text = FailureText(*response);
        }
    }
    // Methods and pages look at the code as soon as they hear of a value.
    StoreResponseCode(judgement.outcome);
    if (judgement.outcome) {
        FollowUnits(request, content);
        Distribute(content, received);
    }
    if (judgement.text.Length() && (request.m_tellsFailure || judgement.outcome))
        parameters->OnDevParResponse(VARIANT_FALSE, request.m_vParameterId, CComVariant(), judgement.text);
    return judgement.outcome;
}

// A write may be answered without data: the device has what was sent. An answer to a read must tell the value
// that was asked for, or at least one of a whole command.
Protocol::Content Protocol::ContentOf(const HARTTransactRequestInfo& request,
                                      const std::vector<BYTE>& answered) {
    const DWORD id = request.m_vParameterId.ulVal;
    const tables::Service service = request.m_bRead ? tables::Read : tables::Write;
    const tables::Command* command = CommandOf(id, service);
    Content content{.usable = !request.m_bRead};
    // What a read answer carries it says itself; a write answer repeats what was sent.
    const std::vector<BYTE> sent = BytesOfHex(request.m_bsData.View()).value_or(std::vector<BYTE>());
    const std::vector<BYTE>& data = answered.empty() && !request.m_bRead ? sent : answered;
    if (data.empty() || !command) return content;
    const CarriedParameters carried = CarriedBy(Device(), *command, request.m_bRead ? data : sent, m_variant);
    content.refresh = carried.refresh;

    const std::vector<DWORD>& only = request.m_onlyFor;
    const bool isWhole = id == command->trigger;
    const bool isAlone =
        carried.parameters == std::vector{command->trigger};  // carries nothing but its bytes
    for (const DWORD parameter : carried.parameters) {
        const bool isAllBytes = parameter == command->trigger;
        const bool isWanted = only.empty() ? isWhole || !isAllBytes || !request.m_bRead
                                           : std::ranges::find(only, parameter) != only.end();
        CComVariant value;
        if (!isWanted || !GetResponseValue(parameter, service, data, &value)) continue;
        content.values.emplace_back(parameter, value);
        content.usable |= isWhole ? !isAllBytes || isAlone : parameter == id;
    }
    if (!only.empty()) content.usable = content.values.size() == only.size();
    // Pages show a value with its unit as soon as they hear of it, so units come first.
    const auto isUnitOf = [&](DWORD unit, DWORD parameter) {
        const auto* measured = Device().Find(parameter);
        return measured && measured->row->details.unit.number == unit;
    };
    std::ranges::stable_partition(content.values, [&](const auto& each) {
        return std::ranges::any_of(content.values,
                                   [&](const auto& other) { return isUnitOf(each.first, other.first); });
    });
    return content;
}

// What the device told in the old unit stays the same quantity when it takes another one. When somebody else
// has changed the unit, nobody knows which numbers were read since: no write may carry them.
void Protocol::FollowUnits(const HARTTransactRequestInfo& request, const Content& content) {
    const CComPtr<IqoFdtParameterInfo> info = m_spInfo;
    const auto known = [&](DWORD unit) { return WholeNumberOf(Attribute(unit, PA_DISPLAY_VALUE)); };
    if (!request.m_bRead) {
        const DWORD unit = request.m_vParameterId.ulVal;
        ConvertMeasuredValues(Device().Tables(), info, unit, known(unit), WholeNumberOf(request.m_vValue),
                              PA_DISPLAY_VALUE);
        return;
    }
    for (const auto& [unit, told] : content.values) {
        if (known(unit) < 0 || known(unit) == WholeNumberOf(told)) continue;
        for (const DWORD measured : MeasuredIn(info, unit))
            info->PutParameterAttribute(CComVariant(measured), CComVariant(DWORD{PA_CURRENT}),
                                        CComVariant(LONG{0}));
    }
}

void Protocol::Distribute(const Content& content, std::vector<DWORD>* received) {
    const CComPtr<IqoFdtParameterHandler4> parameters = m_spPH;
    if (content.refresh) {
        if (const CComQIPtr<IqoFdtDtmEvents> events(parameters); events)
            events->OnDtmEvent(CComVariant(EVENT_VALUE_ANSWERED), CComVariant(content.refresh));
    }
    for (const auto& [parameter, value] : content.values) {
        if (!m_spPH) return;  // released in the middle
        if (received) received->push_back(parameter);
        parameters->OnDevParResponse(VARIANT_TRUE, CComVariant(parameter), value, nullptr);
    }
}

CommandOutcome Protocol::ExtractResponse(const HARTTransactRequestInfo& request,
                                         const HARTTransactResponseInfo* response, VARIANT* value) {
    if (!m_spPH) return {};
    Judgement judgement = Judge(request, response);
    if (judgement.outcome && request.m_bRead) {
        const DWORD id = request.m_vParameterId.ulVal;
        const tables::Command* command = CommandOf(id, tables::Read);
        const bool isWhole = command && id == command->trigger;
        const bool isTold =
            isWhole ? SUCCEEDED(hart::ValueFromArray({0, static_cast<DWORD>(8 * judgement.data.size())},
                                                     judgement.data, tables::ByteArray, value))
                    : ContentOf(request, judgement.data).usable &&
                          GetResponseValue(id, tables::Read, judgement.data, value);
        if (!isTold) judgement.outcome = {};
    }
    StoreResponseCode(judgement.outcome);
    return judgement.outcome;
}
