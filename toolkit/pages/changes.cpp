// What the user changes: checked at once, taken over when the page is applied, put back by Escape.

#include "toolkit/include/DevicePage.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/pages/Controls.h"
#include "toolkit/values/qoFDT_NumberFormat.h"

LRESULT DevicePage::OnCommand(UINT, WPARAM wParam, LPARAM lParam, BOOL& handled) {
    const auto window = reinterpret_cast<HWND>(lParam);
    const int control = LOWORD(wParam);
    const WORD code = HIWORD(wParam);
    constexpr WORD kTakeFocusBack = 0x430;  // from the frame of the page
    const CComPtr<IPropertyPage> alive(this);

    if (code == kTakeFocusBack) {
        if (m_shown && m_lastFocus) SetFocus(m_lastFocus);
        return 0;
    }
    if (OnControlNotice(control, code)) return 0;
    const bool isList = controls::IsClass(window, "ListBox"), isButton = controls::IsClass(window, "Button");
    if (code == BN_CLICKED && IsButton(control)) {
        RunButton(control);
    } else if (code == EN_SETFOCUS || (isButton && code == BN_SETFOCUS) || (isList && code == LBN_SETFOCUS) ||
               (!isList && !isButton && code == CBN_SETFOCUS)) {
        RememberValue(window);
        if (isButton) SetDefaultButton(window, m_enteredByKeyboard);
    } else if (isButton && code == BN_KILLFOCUS) {
        SetDefaultButton(window, false);
    } else if (code == EN_CHANGE || (isButton ? code == BN_CLICKED : code == CBN_SELCHANGE) ||
               (!isList && !isButton && code == CBN_EDITCHANGE)) {
        OnChangeParam(control);
    } else {
        handled = FALSE;
    }
    return 0;
}

void DevicePage::OnChangeParam(int control) {
    const size_t index = GetIndexOfControl(control);
    if (m_displaying || index == kNone || !m_dtm) return;
    const Entry& entry = m_entries[index];
    {
        const ScopedValue oneNotice(m_noNotices, true);
        ValidateValueByID(entry.Id());
        if (entry.IsTyped()) SetDirty(true);
        if (!m_onlineMode) SendUnitPreview(entry);
        if (DecidesOnRows(entry.Id())) PlaceRows();
    }
    TellSite(PN_STATE_CHANGED);
}

void DevicePage::SetDirty(bool dirty) {
    if (std::exchange(m_bDirty, dirty) != dirty)
        TellSite(dirty ? PROPPAGESTATUS_DIRTY : PROPPAGESTATUS_CLEAN);
}

// --- Checks -----------------------------------------------------------------------------------------------

bool DevicePage::ValidateValueByID(DWORD id) {
    const size_t index = GetParamIndex(id);
    const CComQIPtr<IqoFdtParameterValidation> validation(m_dtm);
    if (index == kNone || m_entries[index].Has(PS_LOCKED) || !validation) return false;
    CComVariant value;
    const HRESULT read =
        m_entries[index].row->control ? ReadParameterDisplayByID(id, &value) : GetParameterValue(id, &value);
    DWORD status = m_entries[index].status, checked = PS_INVALID;
    if (read != S_OK) {
        SetParameterStatusByID(id, status | PS_INVALID | PS_MODIFIED);
        return false;
    }
    if (FAILED(validation->ValidateParameter(CComVariant(id), value, &checked))) checked = PS_INVALID;
    constexpr DWORD kChecked = PS_MODIFIED | PS_INVALID;
    if (status & PS_MODIFIABLE) status = (status & ~kChecked) | (checked & kChecked);
    if (BelongsToDevice(id))
        status = IsEqualToShown(id, value) ? status & ~PS_MODIFIED : status | PS_MODIFIED;
    SetParameterStatusByID(id, status);
    return !(status & PS_INVALID);
}

bool DevicePage::IsEqualToShown(DWORD id, const VARIANT& value) const {
    CComVariant shown;
    GetParameterOnlineValue(id, &shown);
    return LooksEqual(value, shown, m_entries[GetParamIndex(id)].form.type, m_language);
}

HRESULT DevicePage::SelectInvalidParam() {
    constexpr LONG kFocusInvalid = kFocusInvalidParameter;
    for (const Entry& entry : m_entries) {
        if (!entry.row->control || !entry.Has(PS_MODIFIABLE | PS_INVALID) || entry.Has(PS_LOCKED)) continue;
        if (!IsThere(entry.row->control)) continue;
        if (const auto display = DisplayIn(entry.row->control); display) {
            VARIANT_BOOL invalid = VARIANT_FALSE;
            const HRESULT result = display->Request(kFocusInvalid, CComVariant(entry.Id()), &invalid);
            if (invalid) return E_FAIL;
            if (FAILED(result)) return result;
            continue;
        }
        const HWND control = Control(entry.row->control);
        SetFocus(control);
        SendMessageA(control, EM_SETSEL, 0, -1);
        return E_FAIL;
    }
    return S_OK;
}

// --- Taking over ------------------------------------------------------------------------------------------

// S_OK: the entered value may be taken over.
HRESULT DevicePage::CheckEntered(DWORD id, CComVariant* value) {
    const size_t index = GetParamIndex(id);
    if (index == kNone) return E_INVALIDARG;
    if (!m_dtm) return E_POINTER;
    if (m_entries[index].Has(PS_LOCKED) || !m_entries[index].Has(PS_MODIFIABLE) ||
        !(GetParamStatus(id) & PS_MODIFIABLE))
        return S_FALSE;
    const HRESULT result = ReadParameterDisplayByID(id, value);
    if (result != S_OK) return result;
    return ValidateValueByID(id) ? S_OK : S_FALSE;
}

HRESULT DevicePage::SetParamToDataSet(DWORD id) {
    CComVariant value;
    HRESULT result = CheckEntered(id, &value);
    if (result != S_OK) return result;
    const CComQIPtr<IqoFdtParameterValidation> validation(m_dtm);
    VARIANT_BOOL done = VARIANT_FALSE;
    if (!validation) return S_FALSE;
    result = validation->SetValidateParameter(CComVariant(id), value, &done);
    if (FAILED(result)) return result;
    if (!done) return S_FALSE;
    SetParameterStatusByID(id, GetParamStatus(id) & ~PS_MODIFIED);
    if (m_info) DisplayParameterByID(id, ValidValue(id));
    return S_OK;
}

HRESULT DevicePage::SetParamToDataSetCache(DWORD id) {
    CComVariant value;
    const HRESULT result = CheckEntered(id, &value);
    if (result != S_OK) return result;
    return m_info
               ? m_info->PutParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_DISPLAY_VALUE}), value)
               : S_FALSE;
}

// --- Putting back -----------------------------------------------------------------------------------------

void DevicePage::RememberValue(HWND control) {
    const size_t index = GetIndexOfControl(GetDlgCtrlID(control));
    m_lastFocus = control;
    m_oldText = WindowText(control);
    m_oldChoice = -1;
    if (controls::IsClass(control, "ComboBox"))
        m_oldChoice = static_cast<LONG>(SendMessageA(control, CB_GETCURSEL, 0, 0));
    if (controls::IsClass(control, "ListBox"))
        m_oldChoice = static_cast<LONG>(SendMessageA(control, LB_GETCURSEL, 0, 0));
    if (controls::IsClass(control, "Button"))
        m_oldChoice = static_cast<LONG>(SendMessageA(control, BM_GETCHECK, 0, 0));
    m_oldStatus = index == kNone ? 0 : m_entries[index].status;
}

void DevicePage::RestoreOldValue(HWND control) {
    const size_t index = GetIndexOfControl(GetDlgCtrlID(control));
    if (index == kNone) return;
    {
        const ScopedValue displaying(m_displaying, true);
        const ScopedValue oneNotice(m_noNotices, true);
        const auto choice = static_cast<WPARAM>(m_oldChoice);
        if (controls::IsEdit(control)) SetWindowTextW(control, m_oldText);
        if (controls::IsClass(control, "ComboBox")) SendMessageA(control, CB_SETCURSEL, choice, 0);
        if (controls::IsClass(control, "ListBox")) SendMessageA(control, LB_SETCURSEL, choice, 0);
        if (controls::IsClass(control, "Button")) SendMessageA(control, BM_SETCHECK, choice, 0);
        SetParameterStatusByID(m_entries[index].Id(), m_oldStatus);
    }
    if (!m_onlineMode) SendUnitPreview(m_entries[index]);
    TellSite(PN_STATE_CHANGED);
}
