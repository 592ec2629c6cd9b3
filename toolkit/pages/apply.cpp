// The page's changes go into the data set, or online to the control that sends them to the device.

#include <algorithm>
#include <charconv>

#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/pages/Controls.h"

HRESULT DevicePage::Apply() {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IPropertyPage> alive(this);
        if (const HRESULT result = SelectInvalidParam(); FAILED(result)) return result;
        if (!m_dtm || !m_info) return E_POINTER;
        std::vector<DWORD> applied;
        {
            const ScopedValue oneNotice(m_noNotices, true);
            for (size_t index = 0; index < m_entries.size() && m_info; ++index)
                if (m_entries[index].IsChanged() && ApplyEntry(index) == S_OK)
                    applied.push_back(m_entries[index].Id());
            if (m_info) RunFollowUps(applied);
            ShowTakenTexts();
        }
        if (m_onlineMode && !applied.empty()) TellSite(PN_WROTE_TO_DEVICE);
        TellSite(PN_STATE_CHANGED);
        ShowWhetherDirty();
        return m_bDirty ? E_FAIL : S_OK;
    });
}

// 0.04 is 0.0 where one decimal is shown, and no change: the field does not go on showing what nobody has.
void DevicePage::ShowTakenTexts() {
    const ScopedValue displaying(m_displaying, true);
    for (Entry& entry : m_entries) {
        const HWND control = Control(entry.row->control);
        if (!entry.IsTyped() || entry.IsCommandInput() || entry.Has(PS_MODIFIED)) continue;
        entry.typed = 0;
        if (!controls::IsEdit(control) || entry.shownValue.vt == VT_EMPTY) continue;
        if (WindowText(control) != entry.shownText) SetWindowTextW(control, entry.shownText);
    }
}

// A changed unit takes the numbers measured in it along.
HRESULT DevicePage::ApplyEntry(size_t index) {
    const DWORD id = m_entries[index].Id();
    const bool isUnit = !MeasuredIn(id).empty();
    const LONG before = isUnit ? UnitCode(id) : 0;
    LONG after = before;
    CComVariant value;
    HRESULT result = CheckEntered(id, &value);
    if (result != S_OK) return result;
    if (isUnit) after = WholeNumberOf(value);
    if (after != before) ConvertMeasured(id, before, after);
    result = BelongsToDevice(id) ? ApplyToDevice(id, value) : SetParamToDataSet(id);
    if (result != S_OK && after != before) ConvertMeasured(id, after, before);
    if (result == S_OK && !m_onlineMode) TellSite(PN_WROTE_TO_DATA_SET);
    return result;
}

// The value waits as display value; the control sends the command that carries it.
HRESULT DevicePage::ApplyToDevice(DWORD id, const CComVariant& value) {
    const HRESULT result =
        m_info->PutParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_DISPLAY_VALUE}), value);
    if (FAILED(result)) return result;
    EndTyped(id);

    const auto& address = m_model->profile.device().AddressOf(id, tables::Write, Variant());
    if (!address.command || !m_pPageSite) return S_OK;
    CComPtr<IOnlineParameterizeControl> control;
    m_pPageSite->QueryInterface(m_model->profile.controlInterface, reinterpret_cast<void**>(&control));
    return control
               ? control->ChangedDataset(address.command->number, TransactionOf(id), static_cast<LONG>(id))
               : S_OK;
}

LONG DevicePage::TransactionOf(DWORD id) const {
    const char* text = m_model->profile.device().AddressOf(id, tables::Write, Variant()).transaction;
    LONG transaction = -1;
    if (text) std::from_chars(text, text + std::string_view(text).size(), transaction);
    return transaction;
}

void DevicePage::RunFollowUps(const std::vector<DWORD>& applied) {
    const CComPtr<IqoFdtParameterHandler4> dtm(m_dtm);
    const auto isApplied = [&](DWORD id) { return std::ranges::find(applied, id) != applied.end(); };
    const tables::DeviceTables& tables = Tables();
    const bool decimalsChanged = std::ranges::any_of(
        tables.decimals, [&](const tables::Decimals& row) { return isApplied(row.decimals); });
    if (decimalsChanged || (tables.floatsFollowEveryWrite && !applied.empty()))
        RefreshFloatParameters(tables, dtm, m_onlineMode);
    for (const tables::UnitSignal& row : tables.unitSignals) {
        if (!isApplied(row.unit)) continue;
        SetParameterValue(row.signal, CComVariant(LONG{1}));
        SetParameterValue(row.signal, CComVariant(LONG{0}));
    }
}
