// Decimals and units of the numbers.
//
// Each entry knows the unit whose name stands beside its number. A unit that is picked offline is shown at
// once on all pages, before it is stored; when it is stored, or sent to the device, the numbers measured in
// it are converted. What a person has typed stays as typed, with its unit, until it is applied.
//
// Where pages do not follow a picked unit, it only gets another name offline: all numbers keep their digits.

#include <algorithm>

#include "toolkit/device/Measured.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

CComBSTR DevicePage::GetUnitTextByID(DWORD id) const {
    CComBSTR text;
    GetParameterUnitText(m_dtm, id, m_onlineMode, &text);
    return text;
}

HRESULT DevicePage::DisplayUnitByID(DWORD id) {
    std::optional<CComBSTR> text;
    for (Entry& entry : m_entries) {
        if (entry.Id() != id) continue;
        if (entry.unitId) entry.unit = UnitCode(entry.unitId);
        if (!entry.row->details.unit) continue;
        if (!text) text = GetUnitTextByID(id);
        SetText(entry.row->details.unit, text->View());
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
    constexpr int kMostDecimals = 15;
    const DeviceDescription& device = m_model->profile.device();
    for (const tables::Decimals& row : device.Tables().decimals) {
        if (!tables::Contains(row.shown, id) || !(row.variants & Variant())) continue;
        if (row.decimals <= kMostDecimals) return static_cast<int>(row.decimals);
        const LONG decimals = WholeNumberOf(ValidValue(row.decimals));
        return decimals >= 0 && decimals <= kMostDecimals ? decimals : 3;
    }
    return -1;
}

// --- Units ------------------------------------------------------------------------------------------------

LONG DevicePage::UnitCode(DWORD unitId) const {
    return WholeNumberOf(ValidValue(unitId));
}

std::vector<DWORD> DevicePage::MeasuredIn(DWORD unitId) const {
    return ::MeasuredIn(m_info, unitId);
}

bool DevicePage::Convert(DWORD id, LONG from, LONG to, CComVariant* value) const {
    const bool keepsDigits = !m_onlineMode && !Tables().pagesFollowUnits;
    return keepsDigits || ConvertMeasuredValue(Tables(), id, from, to, value);
}

void DevicePage::ConvertMeasured(DWORD unitId, LONG from, LONG to) {
    if (!m_onlineMode && !Tables().pagesFollowUnits) return;
    const CComPtr<IqoFdtParameterInfo> info(m_info);
    ConvertMeasuredValues(Tables(), info, unitId, from, to, m_onlineMode ? PA_DISPLAY_VALUE : PA_VALUE);
}

// --- Notices ----------------------------------------------------------------------------------------------

void DevicePage::SendUnitPreview(const Entry& entry) {
    if (!Tables().pagesFollowUnits) return;
    CComVariant picked, record;
    const CComVariant relations = GetAttribute(entry.Id(), PA_RELATIONS);
    if (relations.vt != VT_BSTR || MeasuredIn(entry.Id()).empty() ||
        ReadParameterDisplayByID(entry.Id(), &picked) != S_OK)
        return;
    CUnitChangeInfo change;
    change.m_bsRelation = CComBSTR(ViewOf(relations.bstrVal));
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
        if (entry.row->details.unit) SetText(entry.row->details.unit, change.m_bsUnitText.View());
        entry.unit = to;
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
        if (!m_entries[index].IsTyped()) ShowOnlineValue(id);
    }
    if (!isOurs) return;
    m_readingWanted = true;
    SetParameterValue(Tables().signals.forgetReads, CComVariant(BYTE{1}));
}
