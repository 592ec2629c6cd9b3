// What an entry's status makes of its controls, and whether anything can be changed at all.

#include <algorithm>

#include "toolkit/include/ControlValues.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/parameters/IncomingValues.h"

namespace {

constexpr int kIconSize = 16;

// Pictures in the library's resources, and their texts in the translation file.
struct StatusPicture {
    WORD icon;
    const char16_t* text;
};
constexpr StatusPicture kNormal{204, nullptr};
constexpr StatusPicture kInsecure{205, u"StatusIcon_Insecure"};
constexpr StatusPicture kInvalid{206, nullptr};  // its text says what is valid
constexpr StatusPicture kModified{207, u"StatusIcon_Modified"};
constexpr StatusPicture kDynamic{208, u"StatusIcon_Dynamic"};

// A page of the device is empty until the device has answered. That is no fault yet.
const StatusPicture& PictureOf(DWORD status, bool online, bool ofDevice) {
    constexpr DWORD kAwaited = PS_INVALID | PS_NOT_READ;
    if (ofDevice && (status & (kAwaited | PS_MODIFIED)) == kAwaited) return kInsecure;
    if (status & PS_INVALID) return kInvalid;
    if (status & ENTRY_LIVE && online && ofDevice) return kDynamic;
    if (status & PS_MODIFIED) return kModified;
    return status & PS_NOT_READ && ofDevice ? kInsecure : kNormal;
}

}  // namespace

bool DevicePage::IsInvalid(const Entry& entry) const {
    return entry.Has(PS_INVALID) &&
           &PictureOf(entry.status, IsDtmOnline(), BelongsToDevice(entry.Id())) == &kInvalid;
}

HRESULT DevicePage::SetParameterStatusByIndex(size_t index, DWORD status) {
    if (index >= m_entries.size()) return E_INVALIDARG;
    Entry& entry = m_entries[index];
    const DWORD before = entry.status;
    const pages::ParamRow& row = *entry.row;
    entry.status = (status & entry.mask) | (before & ~entry.mask);
    if (!row.control) return S_OK;
    if (const auto display = DisplayIn(row.control); display) {
        display->SetParameterStatus(row.id, entry.status);
        return S_OK;
    }
    const int show = entry.Has(PS_LOCKED) || !IsThere(row.control) ? SW_HIDE : SW_SHOWNOACTIVATE;
    for (const HWND window :
         {Control(row.control), Control(row.details.unit), Control(row.details.label), entry.statusIcon})
        if (window) ShowWindow(window, show);
    const HWND control = Control(row.control);
    // Who is typing goes on, also while the page is locked.
    const bool canChange = entry.IsTyped() || (entry.Has(PS_MODIFIABLE) && !IsUnitMissing(entry));
    if (controls::IsEdit(control))  // what it holds can still be read and copied
        SendMessageA(control, EM_SETREADONLY, !canChange, 0);
    else
        EnableControl(control, canChange);
    if (entry.status != before || entry.Has(PS_INVALID)) ShowStatusIcon(entry);
    return S_OK;
}

HRESULT DevicePage::SetParameterStatusByID(DWORD id, DWORD status) {
    const size_t first = GetParamIndex(id);
    if (first == kNone) return S_OK;
    if (std::ranges::find(m_dynamic, id) != m_dynamic.end())
        status = m_cyclicWanted ? status | ENTRY_LIVE : status & ~ENTRY_LIVE;
    const DWORD before = m_entries[first].status;
    HRESULT result = S_OK;
    for (size_t index = first; index < m_entries.size(); ++index)
        if (m_entries[index].Id() == id) result = SetParameterStatusByIndex(index, status);
    if (!m_noNotices && m_entries[first].status != before) TellSite(PN_STATE_CHANGED);
    return result;
}

HRESULT DevicePage::JudgeStatusByID(DWORD id, DWORD status) {
    constexpr DWORD kUse = PS_LOCKED | PS_MODIFIABLE | ENTRY_WRITE_LOCKED;
    return SetParameterStatusByID(id, (status & ~kUse) | (GetParamStatus(id) & kUse));
}

// --- Icons ------------------------------------------------------------------------------------------------

// From the first showing on: only then the page has its displays.
void DevicePage::CreateStatusIcons() {
    constexpr DWORD kStyle = WS_CHILD | SS_NOTIFY | SS_ICON;
    for (Entry& entry : m_entries) {
        const int control = entry.row->control;
        if (!Control(control) || entry.statusIcon || entry.row->details.noIcon || DisplayIn(control))
            continue;
        entry.statusIcon = CreateWindowExA(0, "Static", "", kStyle, 0, 0, kIconSize, kIconSize, m_hWnd, 0,
                                           Module(), nullptr);
        PlaceStatusIcon(entry);
        ShowStatusIcon(entry);
    }
}

// Left of the value.
void DevicePage::PlaceStatusIcon(const Entry& entry) {
    constexpr int kGap = 4;
    if (!entry.statusIcon) return;
    const HWND control = Control(entry.row->control);
    RECT place{};
    GetWindowRect(control, &place);
    POINT corner{place.left, place.top};
    ScreenToClient(m_hWnd, &corner);
    const int height = controls::IsClass(control, "ComboBox") ? kClosedComboHeight : place.bottom - place.top;
    SetWindowPos(entry.statusIcon, nullptr, corner.x - kGap - kIconSize, corner.y + (height - kIconSize) / 2,
                 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void DevicePage::ShowStatusIcon(const Entry& entry) {
    if (!entry.statusIcon) return;
    const StatusPicture& picture = PictureOf(entry.status, IsDtmOnline(), BelongsToDevice(entry.Id()));
    HICON& icon = m_icons[picture.icon];
    if (!icon) icon = LoadIconA(Module(), MAKEINTRESOURCEA(picture.icon));
    SendMessageA(entry.statusIcon, STM_SETIMAGE, IMAGE_ICON, reinterpret_cast<LPARAM>(icon));
    SetStatusTooltip(entry);
}

void DevicePage::SetStatusTooltip(const Entry& entry) {
    if (!entry.statusIcon) return;
    const StatusPicture& picture = PictureOf(entry.status, IsDtmOnline(), BelongsToDevice(entry.Id()));
    const char16_t* name = &picture == &kModified && !m_onlineMode ? u"StatusIcon_NotStored" : picture.text;
    const CComBSTR text = &picture == &kInvalid ? ObjectionTo(entry)
                          : name ? Translate(std::u16string(u"localization/StringList/") + name)
                                 : CComBSTR();
    if (!name || text.Length()) m_tooltips.Set(entry.statusIcon, std::u16string(text.View()));
}

// --- Whether the page can be used -------------------------------------------------------------------------

// Never for an observer or without the lock of the data set.
void DevicePage::UpdateWriteAccess() {
    m_writeAccess = !m_locked && !m_readOnly && AreRowsKnown();
    const DWORD from = m_writeAccess ? ENTRY_WRITE_LOCKED : DWORD{PS_MODIFIABLE};
    const DWORD to = m_writeAccess ? DWORD{PS_MODIFIABLE} : ENTRY_WRITE_LOCKED;
    for (const Entry& entry : m_entries)
        if (entry.row->control && entry.Has(from))
            SetParameterStatusByID(entry.Id(), (entry.status & ~from) | to);
    UpdateButtons();
}

// None sends a number whose unit nobody knows, or anything while an upload or download runs.
void DevicePage::UpdateButtons() {
    const bool canSend =
        !IsTransferRunning(m_dtm) && std::ranges::none_of(m_entries, [this](const Entry& entry) {
            return entry.IsCommandInput() && !entry.typed && IsUnitMissing(entry);
        });
    for (const pages::ButtonRow& button : m_model->buttons)
        EnableControl(Control(button.control),
                      MayCommandDevice() && canSend && IsButtonUsable(button.control));
}

// No key reaches the page while nothing has the focus, so the page takes it from a control that is disabled.
void DevicePage::EnableControl(HWND control, bool enable) {
    if (!control) return;
    if (!enable && GetFocus() == control) {
        m_lockedFocus = control;
        SetFocus(m_hWnd);
    }
    EnableWindow(control, enable);
    if (enable && control == m_lockedFocus && GetFocus() == m_hWnd)
        SetFocus(std::exchange(m_lockedFocus, nullptr));
}
