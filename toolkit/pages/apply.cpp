// The page's changes go into the data set, or online to the control that sends them to the device.

#include <algorithm>
#include <charconv>

#include "toolkit/include/ControlValues.h"
#include "toolkit/include/DeviceChange.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

// What goes to the device stays typed until the device has accepted it.
HRESULT DevicePage::Apply() {
    return Guarded([&]() -> HRESULT {
        const CComPtr<IPropertyPage> alive(this);
        if (const HRESULT result = SelectInvalidParam(); FAILED(result)) return result;
        if (!m_dtm || !m_info) return E_POINTER;
        m_applied.clear();
        {
            const ScopedCount oneNotice(m_noNotices);
            std::vector<DWORD> stored;
            for (size_t index = 0; index < m_entries.size() && m_info; ++index) {
                const Entry& entry = m_entries[index];
                if (entry.IsChanged() && !IsApplied(entry) && ApplyEntry(index) == S_OK && !IsApplied(entry))
                    stored.push_back(entry.Id());
            }
            if (m_info) RunFollowUps(stored);
            if (m_info) ShowTakenTexts();
        }
        TellSite(PN_STATE_CHANGED);
        ShowWhetherDirty();
        const auto isLeft = [this](const Entry& entry) { return entry.IsChanged() && !IsApplied(entry); };
        return std::ranges::any_of(m_entries, isLeft) ? E_FAIL : S_OK;
    });
}

// 0.04 is 0.0 where one decimal is shown, and no change: the field does not go on showing what nobody has,
// but the present value, which may have come since the field was typed in.
void DevicePage::ShowTakenTexts() {
    for (Entry& entry : m_entries) {
        if (!entry.IsTyped() || entry.IsCommandInput() || entry.Has(PS_MODIFIED)) continue;
        if (controls::IsEdit(Control(entry.row->control)) && entry.shownValue.vt != VT_EMPTY)
            EndTyped(entry.Id());
        else
            entry.typed = 0;
    }
}

// A changed unit takes the numbers measured in it along.
HRESULT DevicePage::ApplyEntry(size_t index) {
    const DWORD id = m_entries[index].Id();
    if (BelongsToDevice(id)) return ApplyToDevice(id);
    const bool isUnit = !MeasuredIn(id).empty();
    const LONG before = isUnit ? UnitCode(id) : 0;
    LONG after = before;
    CComVariant value;
    HRESULT result = CheckEntered(id, &value);
    if (result != S_OK) return result;
    if (isUnit) after = WholeNumberOf(value);
    if (after != before) ConvertMeasured(id, before, after);
    result = SetParamToDataSet(id);
    if (result != S_OK && after != before) ConvertMeasured(id, after, before);
    if (result == S_OK && !m_onlineMode) TellSite(PN_WROTE_TO_DATA_SET);
    return result;
}

// The control sends the change, by the command that carries it.
HRESULT DevicePage::ApplyToDevice(DWORD id) {
    CComVariant value;
    if (const HRESULT result = CheckEntered(id, &value); result != S_OK) return result;
    const std::optional<EnteredValue> entered = ReadEntered(id);
    const auto& address = m_model->profile.device().AddressOf(id, tables::Write, Variant());
    const CComQIPtr<IDeviceChanges> changes(m_pPageSite);
    CComPtr<IOnlineParameterizeControl> control;
    if (m_pPageSite)
        m_pPageSite->QueryInterface(m_model->profile.controlInterface, reinterpret_cast<void**>(&control));
    if (!entered || !address.command || !changes || !control) return E_FAIL;
    HRESULT result = changes->TakeChange(id, entered->value, entered->unit);
    if (SUCCEEDED(result))
        result = control->ChangedDataset(address.command->number, TransactionOf(id), static_cast<LONG>(id));
    if (SUCCEEDED(result)) m_applied.push_back({id, *entered});
    return result;
}

bool DevicePage::IsApplied(const Entry& entry) const {
    return std::ranges::any_of(m_applied, [&](const Applied& applied) {
        return applied.id == entry.Id() && applied.entered.typed == entry.typed &&
               applied.outcome == Applied::OnItsWay;
    });
}

// What was typed meanwhile, and what the device has not accepted, stays typed.
void DevicePage::OnChangeEnded(DWORD id, bool accepted) {
    const auto change = std::ranges::find(m_applied, id, &Applied::id);
    if (change == m_applied.end() || !m_info) return;
    change->outcome = accepted ? Applied::Accepted : Applied::NotAccepted;
    if (accepted)
        EndEntered(id, EnteredValue(change->entered));
    else if (!m_entries[GetParamIndex(id)].IsTyped())  // meanwhile
        TellGivenUp(id);
    if (std::ranges::find(m_applied, Applied::OnItsWay, &Applied::outcome) != m_applied.end()) return;
    ReadMissingUnits();  // a download meanwhile has made all units old, and the answer to a write tells none
    std::vector<DWORD> taken;
    for (const Applied& ended : std::exchange(m_applied, {}))
        if (ended.outcome == Applied::Accepted) taken.push_back(ended.id);
    RunFollowUps(taken);
}

void DevicePage::TellGivenUp(DWORD id) {
    if (const CComQIPtr<IDeviceChanges> changes(m_pPageSite); changes) changes->GiveUpChange(id);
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
    for (const DWORD id : applied) SignalUnit(tables, dtm, id);
}
