#include "family/pages/PageCommands.h"

#include <bit>

#include "family/ParameterIds.h"
#include "platform/system/format.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

using namespace ids;

void PageCommands::Set(DWORD parameter, const CComVariant& value) const {
    SetBothValues(m_dtm, value, parameter);
}

void PageCommands::SetShown(DWORD parameter, const CComVariant& value) const {
    if (value.vt == VT_R4)
        SetOnlineValueFloat(m_dtm, value.fltVal, parameter);
    else if (value.vt != VT_EMPTY)
        SetOnlineValueInt(m_dtm, WholeNumberOf(value), parameter);
}

CComVariant PageCommands::Shown(DWORD parameter) const {
    CComVariant value = GetOnlineValue(m_dtm, parameter);
    if (value.vt == VT_EMPTY && m_dtm) m_dtm->GetParameterValue(CComVariant(parameter), &value);
    return value;
}

CommandOutcome PageCommands::Read(DWORD command, std::string_view request) const {
    return ReadDevice(m_dtm, command, request);
}

CommandOutcome PageCommands::Write(DWORD command, std::string_view request) const {
    return WriteDevice(m_dtm, command, request);
}

CommandOutcome PageCommands::Write(DWORD command, std::span<const DeviceChange> values) const {
    return WriteCommand(m_dtm, command, values);
}

void PageCommands::AcknowledgeStatus() const {
    if (Read(command_48)) Write(command_48);
}

void PageCommands::ReportFailure(UINT text, bool acknowledge) const {
    Tell(text);
    Set(loopCurrent, CComVariant(0.0f));
    if (acknowledge) AcknowledgeStatus();
}

void PageCommands::Tell(UINT text) const {
    ShowUserMessage(m_dtm, text);
}

std::u16string PageCommands::Text(UINT text) const {
    return std::u16string(LoadUserMessage(m_dtm, text).View());
}

// --- Texts ----------------------------------------------------------------------------------------------

std::u16string FillPlaces(std::u16string_view text, std::initializer_list<std::u16string_view> texts,
                          double number) {
    std::u16string filled;
    auto next = texts.begin();
    bool numberFilled = texts.size() != 0;
    while (!text.empty()) {
        if (text.starts_with(u"%%")) {
            filled += u'%';
            text.remove_prefix(2);
            continue;
        }
        if (text.starts_with(u"%s") && next != texts.end()) {
            filled += *next++;
            text.remove_prefix(2);
            continue;
        }
        const size_t end = text.find_first_not_of(u"0123456789.", 1);
        if (!numberFilled && text[0] == u'%' && end != text.npos && text[end] == u'f') {
            filled += NumberText(number, DecimalsOf(text.substr(0, end + 1)).value_or(6));
            text.remove_prefix(end + 1);
            numberFilled = true;
            continue;
        }
        filled += text[0];
        text.remove_prefix(1);
    }
    return filled;
}

RunningInDevice FixedCurrent(const PageCommands& device, const tables::DeviceTables& tables, float current) {
    constexpr UINT kText = 843;
    return {FillPlaces(device.Text(kText), {}, current), RunningInDevice::EndOf(tables.endOfFixedCurrent)};
}

std::string HexOfFloat(const CComVariant& value) {
    CComVariant number;
    if (FAILED(number.ChangeType(VT_R4, &value))) return {};
    return FormatText("%08X", std::bit_cast<DWORD>(number.fltVal));
}
