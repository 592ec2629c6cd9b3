#include "family/pages/TablePage.h"

#include <algorithm>

#include "family/ParameterIds.h"
#include "platform/window/controls.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

// --- The points in use ------------------------------------------------------------------------------------

// Another number in the data set must not hide points that are typed.
bool TablePage::IsTypedIn() {
    return std::ranges::any_of(Entries(), &Entry::IsTyped);
}

HRESULT TablePage::DisplayParameterByID(DWORD id, const VARIANT& value) {
    if (id == Tables().signals.points) {
        CComVariant told;
        if (IsOnlineMode()) GetParameterOnlineValue(id, &told);
        // After a new connection the device tells it again. Until then it would be the data set's.
        if (IsOnlineMode() && told.vt == VT_EMPTY && IsTypedIn()) return S_OK;
        if (value.vt != VT_EMPTY) UsePoints(WholeNumberOf(value));
    }
    return DevicePage::DisplayParameterByID(id, value);
}

// More points than before have to be read. The base then takes the choice as any other.
bool TablePage::OnControlNotice(int control, WORD code) {
    const size_t index = GetParamIndex(Tables().signals.points);
    CComVariant picked;
    if (code != CBN_SELCHANGE || control != Entries()[index].row->control ||
        ReadParameterDisplayByIndex(index, &picked) != S_OK)
        return false;
    UsePoints(WholeNumberOf(picked));
    if (IsOnlineMode() && IsDtmOnline()) StartReading();
    return false;
}

// So many are read from the device, and those beyond them are not there.
void TablePage::UsePoints(LONG count) {
    if (count < 0) return;
    const LONG before = std::exchange(m_points, count);
    if (IsOnlineMode())
        SetParameterValue(Tables().signals.shownPoints, CComVariant(static_cast<ULONG>(count)));
    if (before == count) return;
    if (before >= 0)
        for (const Entry& entry : Entries()) JudgeStatusByID(entry.Id(), entry.status);
    TellSite(PN_SIZE_CHANGED);
}

DataSetView TablePage::ViewShownValues() {
    DataSetView values = DevicePage::ViewShownValues();
    values.number = [this, others = std::move(values.number)](DWORD id, bool shown) {
        return id == Tables().signals.points ? m_points : others(id, shown);
    };
    return values;
}

int TablePage::HeightOf(LONG points) const {
    constexpr int kWithoutPoints = 100, kMargin = 16;
    const DWORD last = ids::varPerc1 + static_cast<DWORD>(points) - 1;
    const auto row = std::ranges::find(Model().params, last, &pages::ParamRow::id);
    if (points <= 0 || row == Model().params.end()) return kWithoutPoints;
    const auto field = std::ranges::find(Model().items, row->control, &DialogItem::id);
    return DialogY(field->y) + DialogY(field->height) + kMargin;
}

HRESULT TablePage::GetPageInfo(PROPPAGEINFO* info) {
    const HRESULT result = DevicePage::GetPageInfo(info);
    if (SUCCEEDED(result)) info->size.cy = HeightOf(m_points);
    return result;
}

HRESULT TablePage::ResizePage() {
    FillArea();
    return S_OK;
}

// --- Reading ----------------------------------------------------------------------------------------------

void TablePage::OnShowWindow(bool shown) {
    if (!IsOnlineMode()) return DevicePage::OnShowWindow(shown);
    const CComPtr<IPropertyPage> alive(this);
    const tables::Signals& signals = Tables().signals;
    if (!shown) {
        DevicePage::OnShowWindow(shown);
        SetParameterValue(signals.stopPoints, CComVariant(LONG{1}));
        return;
    }
    CComVariant read;
    SetParameterValue(signals.stopPoints, CComVariant(LONG{0}));
    GetParameterValue(signals.pointsRead, &read);
    if (IsReadingWanted())
        SetParameterValue(signals.pointsRead, CComVariant(LONG{0}));
    else if (WholeNumberOf(read) < m_points)
        WantReading();
    DevicePage::OnShowWindow(shown);
}

// --- Writing ----------------------------------------------------------------------------------------------

// Each point is a data set of its own.
LONG TablePage::TransactionOf(DWORD id) const {
    if (id >= ids::varCurr1 && id < ids::varCurr1 + kMostPoints)
        return static_cast<LONG>(id - ids::varCurr1) + 1;
    if (id >= ids::varPerc1 && id < ids::varPerc1 + kMostPoints)
        return static_cast<LONG>(id - ids::varPerc1) + 1;
    return DevicePage::TransactionOf(id);
}
