// Answers of the device: did it do what it was asked, and what does it say of the parameters?

#include <algorithm>
#include <set>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"
#include "toolkit/values/qoFDT_UnitConversion.h"

using Protocol = CqoFDT_HartProtocolImpl;

namespace {

// From 250 on the codes say that there is none.
bool IsUnitCode(BYTE code) {
    return code > 0 && code < 250;
}

}  // namespace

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
        const std::vector<DWORD> changedUnits = FollowUnits(request, content);
        Distribute(content, received);
        AnnounceUnits(changedUnits);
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
    }
    TakeToldUnits(service, data, content);
    const auto isTold = [&](DWORD parameter) {
        return std::ranges::find(content.values, parameter, &Content::Value::first) != content.values.end();
    };
    const auto isAnswer = [&](const Content::Value& value) {
        return isWhole ? value.first != command->trigger || isAlone : value.first == id;
    };
    content.usable |= std::ranges::any_of(content.values, isAnswer);
    if (!only.empty()) content.usable = std::ranges::all_of(only, isTold);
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

// An answer tells its numbers in a unit of its own choice: somebody may have changed it at the device. That
// of a read is the one which the device has now, so the unit's parameter takes it with the numbers. A number
// in the unit of another quantity is none for its parameter, and is left out.
void Protocol::TakeToldUnits(tables::Service service, std::span<const BYTE> data, Content& content) {
    const CComPtr<IqoFdtParameterInfo> info = m_spInfo;
    std::vector<Content::Value> units;
    const auto unitOf = [&](DWORD unit) {
        for (const auto* list : {&content.values, &units})
            for (const auto& [id, code] : *list)
                if (id == unit) return WholeNumberOf(code);
        return LONG{-1};
    };
    std::erase_if(content.values, [&](auto& each) {
        auto& [number, value] = each;
        const std::optional<BYTE> place = Device().AddressOf(number, service, m_variant).UnitByte();
        const DWORD unit = place && *place < data.size() ? UnitOf(number) : 0;
        if (!unit || !IsUnitCode(data[*place])) return false;
        const LONG told = data[*place];
        LONG valid = unitOf(unit);
        if (valid < 0) valid = ToldUnit(unit);
        if (service == tables::Write || unitOf(unit) >= 0)
            return !ConvertMeasuredValue(Device().Tables(), number, told, valid, &value);
        if (told == valid && Attribute(unit, PA_CURRENT) == CComVariant(true)) return false;
        LONG index = 0;
        CComBSTR name;
        if (IsKnownUnit(static_cast<DWORD>(told)) &&
            !FindEnumEntryByValue(Attribute(unit, PA_ENUM_RANGE), told, &index, &name))
            return true;
        units.emplace_back(unit, CComVariant(data[*place]));
        return false;
    });
    content.values.insert(content.values.begin(), units.begin(), units.end());
}

// What the device told in the old unit stays the same quantity when it takes another one. Returns the units
// that somebody else has changed. Nobody knows what else he did, so what a write carries is read again.
std::vector<DWORD> Protocol::FollowUnits(const HARTTransactRequestInfo& request, const Content& content) {
    const CComPtr<IqoFdtParameterInfo> info = m_spInfo;
    std::vector<DWORD> changed;
    for (const auto& [unit, code] : content.values) {
        const LONG from = ToldUnit(unit), to = WholeNumberOf(code);
        if (from < 0 || from == to) continue;
        const std::vector<DWORD> measured = MeasuredIn(info, unit);
        if (measured.empty()) continue;
        ConvertMeasuredValues(Device().Tables(), info, unit, from, to, PA_DISPLAY_VALUE);
        if (!request.m_bRead) continue;
        changed.push_back(unit);
        for (const DWORD id : measured)
            info->PutParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_CURRENT}),
                                        CComVariant(LONG{0}));
    }
    return changed;
}

// Pages show the unit's name beside the values that are measured in it, and read these again.
void Protocol::AnnounceUnits(const std::vector<DWORD>& units) {
    const CComPtr<IqoFdtParameterHandler4> parameters = m_spPH;
    const CComQIPtr<IqoFdtDtmEvents> events(parameters);
    for (const DWORD unit : units) {
        if (events) events->OnDtmEvent(CComVariant(EVENT_UNIT_WRITTEN), CComVariant(unit));
        SignalUnit(Device().Tables(), parameters, unit);
    }
}

void Protocol::StoreUnitsOf(const std::vector<DWORD>& parameters) {
    const CComPtr<IqoFdtParameterInfo> info = m_spInfo;
    std::set<DWORD> units;
    for (const DWORD id : parameters)
        if (const DWORD unit = UnitOf(id); CommandOf(unit, tables::Read)) units.insert(unit);
    for (const DWORD unit : units) {
        const CComVariant shown = Attribute(unit, PA_DISPLAY_VALUE);
        const LONG from = WholeNumberOf(Value(unit, true)), to = WholeNumberOf(shown);
        if (to < 0 || from == to || !m_spPH) continue;
        ConvertMeasuredValues(Device().Tables(), info, unit, from, to, PA_VALUE);
        m_spPH->SetParameterValue(CComVariant(unit), shown);
    }
}

void Protocol::Distribute(const Content& content, std::vector<DWORD>* received) {
    const CComPtr<IqoFdtParameterHandler4> parameters = m_spPH;
    if (content.refresh) {
        if (const CComQIPtr<IqoFdtDtmEvents> events(parameters); events)
            events->OnDtmEvent(CComVariant(EVENT_VALUE_ANSWERED), CComVariant(content.refresh));
    }
    // What follows from these values follows from all of them.
    CComPtr<IDtmDevice> device;
    parameters->QueryInterface(m_profile.deviceInterface, reinterpret_cast<void**>(&device));
    if (device) device->CallSetDelaySaveRequest(TRUE);
    const ScopeExit endDelay([&] {
        if (device) device->CallSetDelaySaveRequest(FALSE);
    });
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
