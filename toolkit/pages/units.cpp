// Decimals and units of the numbers.
//
// Each entry knows the unit whose name stands beside its number: the one that was valid when the number came.
// A unit that is picked offline is shown at once on all pages, before it is stored; when it is stored, or
// sent to the device, the numbers measured in it are converted. What a person has typed stays as typed, with
// its unit, until it is taken over.
//
// A number that the device has told while its unit is not known yet stands without one, and cannot be
// changed: the unit in the data set may be another.

#include <algorithm>
#include <set>

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

CComBSTR DevicePage::GetUnitTextByID(DWORD id) const {
    CComBSTR text;
    GetParameterUnitText(m_dtm, id, m_onlineMode, &text);
    return text;
}

std::u16string DevicePage::NameOfUnit(DWORD unitId, LONG code) const {
    return code == kNoUnit ? std::u16string() : TextOfValue(CComVariant(code), TextFormOf(m_info, unitId));
}

HRESULT DevicePage::DisplayUnitByID(DWORD id) {
    for (const Entry& entry : m_entries) {
        if (entry.Id() != id || !entry.row->details.unit) continue;
        SetText(entry.row->details.unit, entry.unitId ? NameOfUnit(entry.unitId, entry.unit)
                                                      : std::u16string(GetUnitTextByID(id).View()));
    }
    return S_OK;
}

tables::Variants DevicePage::Variant() const {
    const DeviceDescription& device = m_model->profile.device();
    CComVariant text;
    GetParameterValue(Tables().variantParameter, &text);
    return device.VariantOf(text.vt == VT_BSTR ? ViewOf(text.bstrVal) : std::u16string_view());
}

int DevicePage::DecimalsOf(DWORD id) const {
    const std::optional<DWORD> row = DecimalsFor(Tables(), id, Variant());
    if (!row) return -1;
    if (*row <= tables::kMostDecimals) return static_cast<int>(*row);
    const LONG decimals = WholeNumberOf(ValidValue(*row));
    return decimals >= 0 && decimals <= tables::kMostDecimals ? decimals : 3;
}

// --- Units ------------------------------------------------------------------------------------------------

LONG DevicePage::UnitCode(DWORD unitId) const {
    return WholeNumberOf(ValidValue(unitId));
}

std::vector<DWORD> DevicePage::MeasuredIn(DWORD unitId) const {
    return ::MeasuredIn(m_info, unitId);
}

LONG DevicePage::PresentUnit(const Entry& entry) const {
    return !entry.unitId || IsUnitMissing(entry) ? kNoUnit : UnitCode(entry.unitId);
}

bool DevicePage::IsCurrent(DWORD id) const {
    return GetAttribute(id, PA_CURRENT) == CComVariant(true);
}

bool DevicePage::IsUnitMissing(const Entry& entry) const {
    if (!entry.unitId || !m_onlineMode) return false;
    const DWORD unitOf = entry.row->details.unitOf;
    return IsCurrent(unitOf ? unitOf : entry.Id()) && !IsCurrent(entry.unitId) &&
           CanBeAskedFor(m_model->profile.device(), entry.unitId, Variant());
}

// Its answer was lost. It comes as any other value, to OnUnitTold.
void DevicePage::ReadMissingUnits() {
    if (!m_onlineMode || !IsDtmOnline()) return;
    std::set<DWORD> missing;
    for (const Entry& entry : m_entries)
        if (IsUnitMissing(entry)) missing.insert(entry.unitId);
    const CComQIPtr<IDtmCommands> device(m_dtm);
    for (const DWORD unitId : missing)
        if (device) device->ExchangeWithDevice(unitId, IDtmCommands::StartReading, nullptr, nullptr);
}

bool DevicePage::Convert(DWORD id, LONG from, LONG to, CComVariant* value) const {
    return ConvertMeasuredValue(Tables(), id, from, to, value);
}

void DevicePage::ConvertMeasured(DWORD unitId, LONG from, LONG to) {
    const CComPtr<IqoFdtParameterInfo> info(m_info);
    ConvertMeasuredValues(Tables(), info, unitId, from, to, m_onlineMode ? PA_DISPLAY_VALUE : PA_VALUE);
}

// --- Notices ----------------------------------------------------------------------------------------------

void DevicePage::SendUnitPreview(const Entry& entry) {
    CComVariant picked, record;
    const std::vector<DWORD> measured = MeasuredIn(entry.Id());
    if (measured.empty() || ReadParameterDisplayByID(entry.Id(), &picked) != S_OK) return;
    CUnitChangeInfo change;
    change.m_bsRelation = CComBSTR(UnitRelation(measured));
    change.m_bsUnitText = CComBSTR(TextOfValue(picked, entry.form));
    change.m_dwOldUnit = static_cast<DWORD>(UnitCode(entry.Id()));
    change.m_dwNewUnit = static_cast<DWORD>(WholeNumberOf(picked));
    if (SUCCEEDED(change.ToVariant(&record))) SendDtmMessage(EVENT_UNIT_PICKED, record);
}

void DevicePage::OnUnitPreview(const VARIANT& data) {
    CUnitChangeInfo change;
    if (m_onlineMode || !change.FromVariant(data)) return;
    const ScopedValue displaying(m_displaying, true);
    const std::vector<DWORD> ids = ParseRelationIds(change.m_bsRelation.View());
    const auto from = static_cast<LONG>(change.m_dwOldUnit), to = static_cast<LONG>(change.m_dwNewUnit);
    for (size_t index = 0; index < m_entries.size(); ++index) {
        Entry& entry = m_entries[index];
        CComVariant value;
        if (std::ranges::find(ids, entry.Id()) == ids.end() || entry.IsTyped() ||
            FAILED(GetParameterValue(entry.Id(), &value)) || !Convert(entry.Id(), from, to, &value))
            continue;
        DisplayParameterByIndex(index, value);
        entry.unit = to;
        DisplayUnitByID(entry.Id());
    }
}

// The device has a new unit: what is measured in it has to be read again.
void DevicePage::OnUnitWritten(DWORD unitId) {
    if (!m_onlineMode) return;
    bool isOurs = false;
    for (const DWORD id : MeasuredIn(unitId)) {
        const size_t index = GetParamIndex(id);
        if (index == kNone) continue;
        isOurs = true;
        if (!m_entries[index].IsTyped()) ShowDisplayValue(id);
    }
    if (!isOurs) return;
    OnUnitTold(unitId);
    m_readingWanted = true;
    SetParameterValue(Tables().signals.forgetReads, CComVariant(BYTE{1}));
}

// Also by another answer, or by a page that has written it.
void DevicePage::OnUnitTold(DWORD unitId) {
    if (!m_onlineMode) return;
    const CComPtr<IPropertyPage> alive(this);
    for (Entry& entry : m_entries) {
        if (entry.unitId != unitId || entry.IsTyped()) continue;
        if (entry.unit == kNoUnit) ShowDisplayValue(entry.Id());
        CComVariant value = entry.shownValue;
        const LONG from = entry.unit, to = UnitCode(unitId);
        if (!entry.row->details.unitOf || from == to || value.vt == VT_EMPTY) continue;
        // The data set knows no unit of a set point: it is the one that stands beside it.
        if (::UnitOf(m_info, entry.Id()))
            ShowDisplayValue(entry.Id());
        else if (Convert(entry.Id(), from, to, &value))
            SetParameterValue(entry.Id(), value);
    }
    UpdateButtons();
}
