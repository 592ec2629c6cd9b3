// What the user changes: checked at once, taken over when the page is applied or a button sends it, given up
// by Escape.

#include <algorithm>

#include "toolkit/include/ControlValues.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_NumberFormat.h"

// Follows an edit from the control's notice until the value is stored, handed on or dropped.
// OnCommand sorts the notices and passes edits to OnChangeParam, which stamps the entry with a new
// number in `typed` and validates it. CheckEntered stands before both ways into the data set,
// while ReadEntered takes a snapshot for a change that is settled later by EndEntered. EndTyped
// clears the stamp and shows the valid value again. The stamp must be new for each edit, because
// it is how a late answer is told from newer typing.
LRESULT DevicePage::OnCommand(UINT, WPARAM wParam, LPARAM lParam, BOOL& handled) {
    const auto window = reinterpret_cast<HWND>(lParam);
    const int control = LOWORD(wParam);
    const WORD code = HIWORD(wParam);
    // What is called below can lead to the page being released, so it holds itself until the
    // function returns.
    const CComPtr<IPropertyPage> alive(this);

    if (code == kTakeFocusBack) {
        if (m_shown && m_lastFocus)  // as by Tab: what is typed next replaces the text
            SendMessageA(m_hWnd, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(m_lastFocus), TRUE);
        return 0;
    }
    if (OnControlNotice(control, code)) return 0;
    // Notice codes are unique only within a class of controls: 4 is LBN_SETFOCUS from a list box
    // but CBN_KILLFOCUS from a combo box. The branches below therefore need the class too.
    // CBN_SELCHANGE and LBN_SELCHANGE are both 1, so that one test serves both.
    const bool isList = controls::IsClass(window, "ListBox"), isButton = controls::IsClass(window, "Button");
    // To pick what is shown already is no change for the control, but a choice when nobody has told it yet,
    // or when the device may have another one.
    const size_t index = code == CBN_SELENDOK ? GetIndexOfControl(control) : kNone;
    const DWORD picked = index == kNone ? 0 : m_entries[index].Id();
    const bool isChoice = picked && (m_onlineMode ? !WasRead() || IsCharacteristic(picked)
                                                  : GetParamStatus(picked) & PS_NOT_TOLD);
    if (code == BN_CLICKED && IsButton(control)) {
        OnButton(control);
    } else if (code == EN_SETFOCUS || (isButton && code == BN_SETFOCUS) || (isList && code == LBN_SETFOCUS) ||
               (!isList && !isButton && code == CBN_SETFOCUS)) {
        m_lastFocus = window;
        if (isButton) SetDefaultButton(window, m_enteredByKeyboard);
    } else if (isButton && code == BN_KILLFOCUS) {
        SetDefaultButton(window, false);
    } else if (code == EN_CHANGE || (isButton ? code == BN_CLICKED : code == CBN_SELCHANGE) ||
               (!isList && !isButton && (code == CBN_EDITCHANGE || isChoice))) {
        OnChangeParam(control);
    } else {
        handled = FALSE;
    }
    return 0;
}

void DevicePage::OnChangeParam(int control) {
    const size_t index = GetIndexOfControl(control);
    // Text that the page itself puts into a control causes the same notices as typing. Without the
    // test of m_displaying, showing a value would mark it as typed.
    if (m_displaying || index == kNone || !m_dtm) return;
    Entry& entry = m_entries[index];
    {
        const ScopedCount oneNotice(m_noNotices);
        entry.typed = ++m_lastTyped;
        ValidateValueByID(entry.Id());
        ShowWhetherDirty();
        if (!m_onlineMode) SendUnitPreview(entry);
        if (DecidesOnRows(entry.Id())) PlaceRows();
    }
    TellSite(PN_STATE_CHANGED);
}

void DevicePage::ShowWhetherDirty() {
    const bool dirty = std::ranges::any_of(m_entries, &Entry::IsChanged);
    // The new state is stored before the site is told, and the site hears only of a flip, not of
    // every keystroke.
    if (std::exchange(m_bDirty, dirty) != dirty)
        TellSite(dirty ? PROPPAGESTATUS_DIRTY : PROPPAGESTATUS_CLEAN);
}

// --- Checks -----------------------------------------------------------------------------------------------

bool DevicePage::ValidateValueByID(DWORD id) {
    const size_t index = GetParamIndex(id);
    const CComQIPtr<IqoFdtParameterValidation> validation(m_dtm);
    if (index == kNone || m_entries[index].Has(PS_LOCKED) || !validation) return false;
    CComVariant value;
    // A parameter without a control has no text to read, so its present value is checked instead.
    const HRESULT read =
        m_entries[index].row->control ? ReadParameterDisplayByID(id, &value) : GetParameterValue(id, &value);
    DWORD status = m_entries[index].status, checked = PS_INVALID;
    CComVariant asStored(value);
    if (read != S_OK) {
        // A text that gives no value still counts as modified, so that the entry is not taken for
        // an untouched one.
        SetParameterStatusByID(id, status | PS_INVALID | PS_MODIFIED);
        return false;
    }
    // Online the value is in the unit shown, but the check expects the stored one. A value that
    // cannot be converted counts as invalid.
    if ((m_onlineMode && !ConvertToStoredUnit(Tables(), m_info, id, &asStored)) ||
        FAILED(validation->ValidateParameter(CComVariant(id), asStored, &checked)))
        checked = PS_INVALID;
    constexpr DWORD kChecked = PS_MODIFIED | PS_INVALID;
    // Only these two bits come from the check; the others stay. For an entry that is neither
    // modifiable nor typed in, the result of the check is dropped and the old bits decide what is
    // returned.
    if (status & PS_MODIFIABLE || m_entries[index].IsTyped())
        status = (status & ~kChecked) | (checked & kChecked);
    const bool isChosen = m_entries[index].IsTyped() && IsCharacteristic(id);
    // For a parameter of the device, modified means different from what the device has, whatever
    // the check said about it.
    if (BelongsToDevice(id))
        status = isChosen || !IsEqualToDisplayValue(id, value) ? status | PS_MODIFIED : status & ~PS_MODIFIED;
    SetParameterStatusByID(id, status);
    return !(status & PS_INVALID);
}

// Whoever chooses one wants it in force, also when it is shown already: that may be so only until the points
// of another one are in the device, and somebody else may have chosen another one there.
bool DevicePage::IsCharacteristic(DWORD id) const {
    const tables::Command* command =
        m_model->profile.device().AddressOf(id, tables::Write, Variant()).command;
    return command && command->number == Tables().afterPoints;
}

bool DevicePage::IsEqualToDisplayValue(DWORD id, const VARIANT& value) const {
    // The id must have an entry, since its index is used without a test; ValidateValueByID has
    // made sure of that.
    CComVariant shown;
    GetParameterOnlineValue(id, &shown);
    return LooksEqual(value, shown, m_entries[GetParamIndex(id)].form.type, m_language);
}

HRESULT DevicePage::SelectInvalidParam() {
    constexpr LONG kFocusInvalid = kFocusInvalidParameter;
    for (const Entry& entry : m_entries) {
        if (!entry.row->control || !entry.Has(PS_MODIFIABLE | PS_INVALID) || entry.Has(PS_LOCKED)) continue;
        if (!IsThere(entry.row->control)) continue;
        // A display inside the control looks for its invalid field itself. Its `invalid` flag
        // counts before its result code.
        if (const auto display = DisplayIn(entry.row->control); display) {
            VARIANT_BOOL invalid = VARIANT_FALSE;
            const HRESULT result = display->Request(kFocusInvalid, CComVariant(entry.Id()), &invalid);
            if (invalid) return E_FAIL;
            if (FAILED(result)) return result;
            continue;
        }
        if (m_onlineMode && !entry.IsTyped()) continue;  // the device has not told it yet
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
    const Entry& entry = m_entries[index];
    const bool canChange =
        CanTypeOn(entry) || (entry.Has(PS_MODIFIABLE) && GetParamStatus(id) & PS_MODIFIABLE);
    // S_FALSE means that the value may not be changed now, and is no error. Callers must therefore
    // compare with S_OK; SUCCEEDED would let a locked parameter through.
    if (entry.Has(PS_LOCKED) || !canChange || (m_onlineMode && !IsDtmOnline())) return S_FALSE;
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
    // The typed state ends only after the data set has taken the value; on each earlier return the
    // text stays for the user to correct.
    if (m_info) EndTyped(id);
    return S_OK;
}

HRESULT DevicePage::SetParamToDataSetCache(DWORD id) {
    CComVariant value;
    const HRESULT result = CheckEntered(id, &value);
    if (result != S_OK) return result;
    // Sets only the display value. EndTyped is not called, so the entry remains typed and can
    // still be applied or given up.
    return m_info
               ? m_info->PutParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_DISPLAY_VALUE}), value)
               : S_FALSE;
}

// --- The end of what is typed ---------------------------------------------------------------------------

void DevicePage::EndTyped(DWORD id) {
    const size_t first = GetParamIndex(id);
    if (first == kNone) return;
    // Several entries may show the same parameter, and the edit ends for all of them.
    // ShowWhetherDirty comes last because it counts the entries still changed.
    for (Entry& entry : m_entries)
        if (entry.Id() == id) entry.typed = 0;
    ShowValue(id, ValidValue(id), !m_onlineMode);
    ShowWhetherDirty();
}

std::optional<DevicePage::EnteredValue> DevicePage::ReadEntered(DWORD id) {
    ValidateValueByID(id);  // it may have come from the device, and not be allowed
    const size_t index = GetParamIndex(id);
    // The whole page is checked, not just this parameter: an invalid field elsewhere gives an
    // empty result too, and takes the focus.
    if (index == kNone || FAILED(SelectInvalidParam())) return {};
    const Entry& entry = m_entries[index];
    EnteredValue entered{.unit = entry.unit, .typed = entry.typed};
    // With a unit, the number is kept as typed and `unit` tells what it is measured in, so
    // EndEntered can convert it if another unit is shown by then.
    if (const auto number = ReadText(entry); entry.unitId && number)
        entered.value = *number;
    else if (ReadParameterDisplayByIndex(index, &entered.value) != S_OK)
        return {};
    return entered;
}

void DevicePage::EndEntered(DWORD id, const EnteredValue& entered) {
    const size_t index = GetParamIndex(id);
    // If edit 5 was sent and the user has typed again, the entry carries 6 or more; the answer to
    // 5 then leaves the newer text alone.
    if (index == kNone || !entered.typed || m_entries[index].typed != entered.typed) return;
    CComVariant value = entered.value;
    const bool isOurs = !BelongsToDevice(id);  // the device will not tell it
    // First into the unit shown now, then online into the stored one. If either conversion fails,
    // nothing is stored, but the typed state still ends.
    if (isOurs && Convert(id, entered.unit, PresentUnit(m_entries[index]), &value) &&
        (!m_onlineMode || ConvertToStoredUnit(Tables(), m_info, id, &value)))
        SetParameterValue(id, value);
    EndTyped(id);
}

void DevicePage::GiveUpTyped(HWND control) {
    const size_t index = GetIndexOfControl(GetDlgCtrlID(control));
    if (index == kNone || !m_entries[index].typed) return;
    // Has to be found out before EndTyped clears the stamp that IsApplied compares. A change
    // already on its way to the device is not reported as given up.
    const bool isGivenUp = m_entries[index].IsChanged() && !IsApplied(m_entries[index]);
    {
        const ScopedCount oneNotice(m_noNotices);
        EndTyped(m_entries[index].Id());
    }
    if (isGivenUp) TellGivenUp(m_entries[index].Id());
    if (!m_onlineMode) SendUnitPreview(m_entries[index]);
    if (DecidesOnRows(m_entries[index].Id())) PlaceRows();
    TellSite(PN_STATE_CHANGED);
}
