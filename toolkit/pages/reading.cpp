// Reading from the device and commanding it.
//
// A page that is shown online asks the DTM to read its values. From then on the DTM keeps some of them
// current, as long as the page is shown and no button of it runs.

#include <algorithm>

#include "toolkit/device/DeviceMethods.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/OnlineHold.h"
#include "toolkit/include/RunningInDevice.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Log.h"

namespace {

constexpr DWORD kCycle = 2000;  // ms

void Include(std::vector<DWORD>& list, DWORD id, bool include) {
    const auto found = std::ranges::find(list, id);
    if (include && found == list.end()) list.push_back(id);
    if (!include && found != list.end()) list.erase(found);
}

}  // namespace

HRESULT DevicePage::SetOnlineMode(LONG online) {
    m_onlineMode = online != 0;
    return S_OK;
}

void DevicePage::OnShowWindow(bool shown) {
    const CComPtr<IPropertyPage> alive(this);
    m_shown = shown;
    const CComVariant self(m_invokeId);
    if (!shown) {
        SendDtmMessage(EVENT_LIVE_VALUES_CHANGED, self);
        EnableCyclicUpdate(false);
        if (m_onlineMode) EndWhatRuns(CComPtr<IqoFdtParameterHandler4>(m_dtm));
        return;
    }
    PlaceRows();
    UpdatePageControls();
    CreateStatusIcons();
    for (size_t index = 0; index < m_entries.size(); ++index)
        SetParameterStatusByIndex(index, m_entries[index].status);
    SendDtmMessage(EVENT_LIVE_VALUES_CHANGED, self);
    UpdatePageControls();
    ReadMissingUnits();
    if (IsDtmOnline() && m_onlineMode && m_readingWanted) {
        m_readingWanted = ReadsAtEachShowing(Tables(), tables::MenuId(m_model->Menu()));
        StartReading();
    }
    if (m_cyclicWanted) EnableCyclicUpdate(true);
}

HRESULT DevicePage::SetDTMState(LONG state) {
    const bool wasOnline = IsDtmOnline();
    m_state = state;
    const bool changed = IsDtmOnline() != wasOnline;
    if (changed) UpdateWriteAccess();
    if (!IsDtmOnline())
        m_readingWanted = true;
    else if (m_shown && m_onlineMode && std::exchange(m_readingWanted, false))
        StartReading();
    if (changed)
        for (const Entry& entry : m_entries) ShowStatusIcon(entry);
    UpdateButtons();
    return S_OK;
}

// Its buttons wait for the values. People may type at once: what they type is theirs, whatever arrives.
void DevicePage::StartReading() {
    const tables::MenuEntry* page = FindMenuEntry(Tables(), tables::MenuId(m_model->Menu()));
    m_beingRead = !page || page->reads.size();
    UpdateWriteAccess();
    if (const DWORD menu = m_model->Menu(); menu)
        SendDtmMessage(EVENT_READ_PAGE, CComVariant(static_cast<LONG>(menu)));
    TellSite(PN_READING_BEGAN);
}

void DevicePage::OnReadingEnded() {
    m_beingRead = false;
    ReadMissingUnits();
    UpdateWriteAccess();
    if (IsLogEnabled() && !m_cyclic.empty())
        WriteLogA(("start the dynamic parameter update on " + m_model->description).c_str());
    TellSite(PN_READING_ENDED);
    m_cyclicWanted = true;
    if (m_shown) EnableCyclicUpdate(true);
}

// --- Live values ------------------------------------------------------------------------------------------

void DevicePage::EnableCyclicUpdate(bool on) {
    for (const DWORD id : std::vector(m_cyclic)) {
        const size_t index = GetParamIndex(id);
        const bool needed = index != kNone && IsThere(m_entries[index].row->details.label);
        ChangeUpdateRate(id, on && needed ? kCycle : 0);
    }
    for (const DWORD id : std::vector(m_dynamic))
        if (const size_t index = GetParamIndex(id); index != kNone)
            SetParameterStatusByID(id, m_entries[index].status);
    if (!on) TellSite(PN_CYCLIC_UPDATE_ENDED);
    if (on && !m_cyclic.empty()) TellSite(PN_CYCLIC_UPDATE_BEGAN);
}

void DevicePage::ChangeUpdateRate(DWORD id, DWORD rate) {
    const size_t index = GetParamIndex(id);
    if (index == kNone || std::exchange(m_entries[index].updateRate, rate) == rate) return;
    SendDtmMessage(EVENT_LIVE_VALUES_CHANGED, CComVariant(m_invokeId));
}

void DevicePage::SetDynamicParam(DWORD id, bool include) {
    Include(m_dynamic, id, include);
}

void DevicePage::SetCyclicParam(DWORD id, bool include) {
    Include(m_cyclic, id, include);
}

// --- Buttons ----------------------------------------------------------------------------------------------

// Never for those who may only look, and one command at a time.
bool DevicePage::MayCommandDevice() const {
    return m_writeAccess && WasRead() && !m_runningButton;
}

bool DevicePage::IsButton(int control) const {
    return std::ranges::find(m_model->buttons, control, &pages::ButtonRow::control) != m_model->buttons.end();
}

// While the device does it, everything else goes on.
void DevicePage::OnButton(int control) {
    BeginWork(m_dtm, [this, control, alive = CComPtr<IPropertyPage>(this)](IUnknown*) {
        RunButton(control);
        return S_OK;
    });
}

void DevicePage::RunButton(int control) {
    const CComQIPtr<IDtmOnlineHold> device(m_dtm);
    if (!MayCommandDevice() || !device) return;
    const pages::ButtonRow& button =
        *std::ranges::find(m_model->buttons, control, &pages::ButtonRow::control);
    {
        const OnlineHold hold(*device);  // the window may be closed meanwhile
        const ScopedValue running(m_runningButton, control);
        UpdateButtons();
        EnableCyclicUpdate(false);
        const CComPtr<IqoFdtParameterHandler4> dtm(m_dtm);
        bool changedSettings = false;
        if (button.method)
            RunDeviceMethod(m_model->profile.device(), dtm, button.method, &changedSettings);
        else
            RunButtonCommand(control);
        if (changedSettings) TellSite(PN_WROTE_TO_DEVICE);
    }
    if (m_cyclicWanted && m_shown) EnableCyclicUpdate(true);
    UpdateButtons();
}
