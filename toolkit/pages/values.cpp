// Which value an entry shows, and how it comes into its control and back.

#include <algorithm>

#include "platform/window/hosting.h"
#include "toolkit/include/ControlValues.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/Measured.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/HartDate.h"
#include "toolkit/values/qoFDT_NumberFormat.h"

size_t DevicePage::GetParamIndex(DWORD id) const {
    for (size_t index = 0; index < m_entries.size(); ++index)
        if (m_entries[index].Id() == id) return index;
    return kNone;
}

size_t DevicePage::GetIndexOfControl(int control) const {
    for (size_t index = 0; control && index < m_entries.size(); ++index)
        if (m_entries[index].row->control == control) return index;
    return kNone;
}

// --- Where values are -------------------------------------------------------------------------------------

CComVariant DevicePage::ValidValue(DWORD id) const {
    CComVariant value;
    // Offline the value stays empty here and the stored one is taken. Online the stored one steps
    // in only while there is no display value.
    if (m_onlineMode) GetParameterOnlineValue(id, &value);
    return value.vt == VT_EMPTY ? StoredValue(id) : value;
}

CComVariant DevicePage::StoredValue(DWORD id) const {
    CComVariant value;
    GetParameterValue(id, &value);
    // The stored number may be measured in another unit than the page shows. If it cannot be
    // converted, an empty value is returned, as a number beside the wrong unit would mislead.
    if (m_onlineMode && !ConvertToShownUnit(Tables(), m_info, id, &value)) return {};
    return value;
}

bool DevicePage::BelongsToDevice(DWORD id) const {
    return m_onlineMode && WholeNumberOf(GetAttribute(id, PA_KIND)) == 1;
}

CComVariant DevicePage::GetAttribute(DWORD id, DWORD attribute) const {
    CComVariant value;
    if (m_info) m_info->GetParameterAttribute(CComVariant(id), CComVariant(attribute), &value);
    return value;
}

HRESULT DevicePage::GetParameterValue(DWORD id, VARIANT* value) const {
    if (!value) return E_POINTER;
    return m_dtm ? m_dtm->GetParameterValue(CComVariant(id), value) : E_FAIL;
}

HRESULT DevicePage::GetParameterOnlineValue(DWORD id, VARIANT* value) const {
    if (!value) return E_POINTER;
    return m_info
               ? m_info->GetParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_DISPLAY_VALUE}), value)
               : E_FAIL;
}

HRESULT DevicePage::SetParameterValue(DWORD id, const VARIANT& value) {
    if (value.vt == VT_EMPTY) return E_INVALIDARG;
    const CComPtr<IqoFdtParameterHandler4> dtm(m_dtm);
    return dtm ? dtm->SetParameterValue(CComVariant(id), value) : E_FAIL;
}

// --- Filling the page -------------------------------------------------------------------------------------

void DevicePage::GetAllParamsFromDataSet() {
    const ScopedValue displaying(m_displaying, true);
    constexpr DWORD kMissing = PS_INVALID | PS_MODIFIABLE | PS_LOCKED;
    // An entry that fails is marked and loses PS_MODIFIED; the loop goes on, so one missing
    // parameter does not keep the others from being filled.
    for (size_t index = 0; index < m_entries.size(); ++index)
        if (FAILED(InitDisplayFromDataSet(index)))
            SetParameterStatusByID(m_entries[index].Id(),
                                   (m_entries[index].status | kMissing) & ~PS_MODIFIED);
}

// The form and unitId are set first, because FillChoices, PresentUnit and the display of the value
// read them. E_FAIL for a parameter that does not exist.
HRESULT DevicePage::InitDisplayFromDataSet(size_t index) {
    Entry& entry = m_entries[index];
    const DWORD id = entry.Id();
    if (WholeNumberOf(GetAttribute(id, PA_EXISTS)) == 0) return E_FAIL;
    entry.form = TextFormOf(m_info, id);
    entry.form.format = ToUtf16(entry.row->format);
    const auto* parameter = m_model->profile.device().Find(id);
    entry.isDate = parameter && parameter->row->details.shown == tables::Shown::HartDate;
    // A parameter with unitOf takes its unit from that other one. Only a VT_UI4 is the id of a
    // unit parameter; with a text, unitId stays 0 and DisplayUnitByID shows GetUnitTextByID
    // instead.
    const DWORD unitOf = entry.row->details.unitOf;
    const CComVariant unit = GetAttribute(unitOf ? unitOf : id, PA_UNIT);
    entry.unitId = unit.vt == VT_UI4 ? unit.ulVal : 0;
    FillChoices(index);

    DWORD status = GetParamStatus(id) & ~PS_MODIFIED;
    // The typed text is left alone and just the status renewed, with both kChecked bits (0x6) kept
    // from the entry. A fresh 0x31 and an entry status of 0x23 give 0x33, before ValidateValueByID
    // judges the text again.
    if (entry.IsTyped()) {
        constexpr DWORD kChecked = PS_MODIFIED | PS_INVALID;
        SetParameterStatusByID(id, (status & ~kChecked) | (entry.status & kChecked));
        ValidateValueByID(id);
        return S_OK;
    }
    entry.typed = 0;
    entry.unit = PresentUnit(entry);
    const CComVariant value = ValidValue(id);
    if (value.vt == VT_EMPTY) {
        status |= PS_INVALID | PS_NOT_READ;
    } else if (const HRESULT result = DisplayParameterByID(id, value); FAILED(result)) {
        return result;
    }
    return SetParameterStatusByID(id, status);
}

void DevicePage::FillChoices(size_t index) {
    const Entry& entry = m_entries[index];
    const HWND control = Control(entry.row->control);
    if (entry.form.choices.vt != (VT_ARRAY | VT_BSTR) || !control) return;
    const ScopedValue displaying(m_displaying, true);
    // Fill replaces the list, so a typed choice is read beforehand and selected again afterwards.
    const auto typed = entry.typed ? controls::ReadChoice(control, entry.form) : std::nullopt;
    controls::Fill(control, entry.form.choices, entry.form.valueType == VALTYPE_BITENUMERATION);
    if (typed) controls::ShowChoice(control, *typed, entry.form);
}

// Pages of the data set and of the device are open side by side, and each judges by its own values.
DWORD DevicePage::GetParamStatus(DWORD id) {
    const CComVariant attribute = GetAttribute(id, PA_STATUS);
    DWORD status = attribute.vt == VT_UI4 ? attribute.ulVal : 0;
    if (m_dtm) {
        const DataSetView shown = ViewShownValues();
        // The rules of the tables go over the status bit by bit: where IsAvailable or IsEditable
        // gives no answer, the bit from PA_STATUS stays.
        const auto put = [&](DWORD bit, bool set) { status = set ? status | bit : status & ~bit; };
        if (const auto available = IsAvailable(Tables(), id, shown, m_onlineMode))
            put(PS_LOCKED, !*available);
        if (const auto editable = IsEditable(Tables(), id, shown, m_onlineMode))
            put(PS_MODIFIABLE, *editable);
    }
    // PS_MODIFIABLE is known to be set here, so the exclusive or clears it and, if
    // ENTRY_WRITE_LOCKED was clear, sets that in its place. A parameter that is not modifiable
    // anyway gets no such mark.
    if (!m_writeAccess && status & PS_MODIFIABLE) status ^= PS_MODIFIABLE | ENTRY_WRITE_LOCKED;
    return status;
}

// What is typed stays, with the unit beside it; only whether it is a change may be another answer now.
void DevicePage::ShowValue(DWORD id, const CComVariant& value, bool stored) {
    const size_t index = GetParamIndex(id);
    if (index == kNone) return;
    if (m_entries[index].IsTyped()) {
        ValidateValueByID(id);
        ShowWhetherDirty();
        return;
    }
    m_entries[index].typed = 0;
    DWORD status = GetParamStatus(id) & ~PS_MODIFIED;
    // PS_INVALID in PA_STATUS is not taken over for a display value. This has to precede the next
    // line, which sets the bit again when there is no value.
    if (!stored) status &= ~PS_INVALID;
    if (value.vt == VT_EMPTY) status |= PS_INVALID | PS_NOT_READ;
    if (SUCCEEDED(DisplayParameterByID(id, value))) SetParameterStatusByID(id, status);
}

void DevicePage::ShowStoredValue(DWORD id) {
    ShowValue(id, StoredValue(id), true);
}

void DevicePage::ShowDisplayValue(DWORD id) {
    CComVariant value;
    if (FAILED(GetParameterOnlineValue(id, &value))) return;
    if (value.vt == VT_EMPTY && !BelongsToDevice(id)) value = StoredValue(id);  // it has no other
    ShowValue(id, value, false);
}

// --- One entry --------------------------------------------------------------------------------------------

HRESULT DevicePage::DisplayParameterByID(DWORD id, const VARIANT& value) {
    // One parameter may stand in several entries; they are refreshed in turn until one fails,
    // whose result is returned.
    HRESULT result = S_OK;
    for (size_t index = 0; index < m_entries.size() && SUCCEEDED(result); ++index)
        if (m_entries[index].Id() == id) result = DisplayParameterByIndex(index, value);
    return result;
}

HRESULT DevicePage::DisplayParameterByIndex(size_t index, const VARIANT& value) {
    if (index >= m_entries.size()) return E_INVALIDARG;
    Entry& entry = m_entries[index];
    const ScopedValue displaying(m_displaying, true);
    // The unit goes first, since DisplayUnitByID reads entry.unit, and it is shown even for an
    // entry without a control of its own.
    entry.unit = PresentUnit(entry);
    DisplayUnitByID(entry.Id());  // also on the axis of a curve
    if (!entry.row->control) return S_OK;
    if (const auto display = DisplayIn(entry.row->control); display)
        return display->ShowValue(entry.Id(), value);
    const HWND control = Control(entry.row->control);
    // A value that ShowChoice does not take is written as text. shownValue is kept for that case,
    // so that ReadText can recognise an untouched field.
    if (controls::ShowChoice(control, value, entry.form)) return S_OK;
    entry.form.decimals = value.vt == VT_R4 ? DecimalsOf(entry.Id()) : -1;
    entry.shownValue = value;
    WriteShownValue(entry);
    return S_OK;
}

// Somebody may be about to type in the field: another text is selected, as by Tab, so that the two do not
// mix.
void DevicePage::WriteShownValue(Entry& entry) {
    const ScopedValue displaying(m_displaying, true);
    const HWND control = Control(entry.row->control);
    // Selection and text are fetched before SetWindowTextW, which resets the selection. One from 2
    // to 4 comes packed as 0x00040002 and is put back from its low and high word if the text is
    // the same; otherwise 0 and -1 select the whole text.
    const LRESULT selection = SendMessageA(control, EM_GETSEL, 0, 0);
    const std::u16string before = WindowText(control);
    entry.shownText = entry.isDate ? TextOfDate(entry.shownValue) : TextOfValue(entry.shownValue, entry.form);
    SetWindowTextW(control, entry.shownText);
    if (GetFocus() != control) return;
    const bool isSame = before == entry.shownText;
    SendMessageA(control, EM_SETSEL, isSame ? LOWORD(selection) : 0, isSame ? HIWORD(selection) : -1);
}

HRESULT DevicePage::ReadParameterDisplayByID(DWORD id, VARIANT* value) {
    const size_t index = GetParamIndex(id);
    return index == kNone ? E_INVALIDARG : ReadParameterDisplayByIndex(index, value);
}

// S_FALSE means that nothing is chosen or the index is out of range; an entry without a control
// gives S_OK and an empty value. The old content of *value is overwritten without being freed, so
// pass one that owns nothing.
HRESULT DevicePage::ReadParameterDisplayByIndex(size_t index, VARIANT* value) {
    if (!value) return E_POINTER;
    *value = {};
    if (index >= m_entries.size()) return S_FALSE;
    const Entry& entry = m_entries[index];
    if (!entry.row->control) return S_OK;
    if (const auto display = DisplayIn(entry.row->control); display)
        return display->GetValue(entry.Id(), value);
    const HWND control = Control(entry.row->control);
    if (const auto choice = controls::ReadChoice(control, entry.form); choice) {
        if (choice->vt == VT_EMPTY) return S_FALSE;
        return FdtVariantChangeType(value, &*choice, entry.form.type);
    }
    std::optional<CComVariant> number = ReadText(entry);
    if (!number) return E_FAIL;
    // The text counts in entry.unit, the unit beside it, while callers get the number in the valid
    // unit: 1000 beside mbar is returned as 1 when the unit parameter says bar.
    if (entry.unitId && !Convert(entry.Id(), entry.unit, UnitCode(entry.unitId), &*number)) return E_FAIL;
    return number->Detach(value);
}

// As it stands there, in the unit beside it. A value that nobody touched is more exact than its text, and a
// text that looks like it is no change. But a button sends what was typed for it.
std::optional<CComVariant> DevicePage::ReadText(const Entry& entry) const {
    const std::u16string text = WindowText(Control(entry.row->control));
    const bool isOrder = entry.typed && entry.IsCommandInput();
    // A value of 1.2345 shown as 1.23 comes back as 1.2345 while the text is untouched; 1.230
    // differs as a text and is parsed.
    if (entry.shownValue.vt != VT_EMPTY && text == entry.shownText && !isOrder) return entry.shownValue;
    if (entry.isDate) return DateOfText(text);
    TextForm form = entry.form;
    if (isOrder && form.type == VT_R4) form.decimals = -1, form.format.clear();
    return ValueOfText(text, form);
}

// --- Displays of several parameters -----------------------------------------------------------------------

CComPtr<IqoFDTParamGroupDisplay> DevicePage::DisplayIn(int control) const {
    // Null when there is no control or it does not offer the interface, by which callers tell a
    // display from an ordinary field.
    CComPtr<IqoFDTParamGroupDisplay> display;
    if (control)
        GetDlgControl(m_hWnd, control, __uuidof(IqoFDTParamGroupDisplay), reinterpret_cast<void**>(&display));
    return display;
}

HRESULT DevicePage::ConnectDisplays() {
    for (const Entry& entry : m_entries) {
        const pages::ParamRow& row = *entry.row;
        const auto display = DisplayIn(row.control);
        if (!display) continue;
        // A control shared by several entries is connected and attached once per entry.
        // ReleaseDisplays goes by entries too, so a display with three of them is released three
        // times.
        VARIANT_BOOL done = VARIANT_FALSE;
        display->Connect(m_dtm, &done);
        display->AttachPage(row.control, static_cast<IDevicePage*>(this), &done);
        display->AddParameter(row.id, ToBstr(row.details.name ? row.details.name : ""), ToBstr(row.format),
                              &done);
    }
    return S_OK;
}

void DevicePage::ReleaseDisplays() {
    for (const Entry& entry : m_entries) {
        LONG done = 0;
        if (const auto display = DisplayIn(entry.row->control); display) display->ReleaseConnection(&done);
    }
}

// A display asks the page to take over what the user entered in it.
HRESULT DevicePage::OnDisplayEvent(LONG controlId, LONG event, VARIANT data) {
    constexpr LONG kChecked = 3, kChanged = 4;
    if (event != kChecked && event != kChanged) return S_OK;
    return Guarded([&]() -> HRESULT {
        const CComPtr<IPropertyPage> alive(this);
        // With kChecked, data is the parameter's id itself; with kChanged it is an array of the id
        // and the new value.
        CComVariant id = data, value;
        if (event == kChanged &&
            (FAILED(GetVariantArrayElement(&id, data, 0)) || FAILED(GetVariantArrayElement(&value, data, 1))))
            return E_UNEXPECTED;
        if (id.vt != VT_UI4) return E_UNEXPECTED;
        // The id has to belong to the display that reports it. This also ensures that
        // GetParamIndex finds an entry below instead of kNone.
        const bool isOurs = std::ranges::any_of(m_entries, [&](const Entry& entry) {
            return entry.row->control == controlId && entry.Id() == id.ulVal;
        });
        if (!isOurs) return E_FAIL;
        // The counter rises with each input, so typed also tells which entry was changed last.
        m_entries[GetParamIndex(id.ulVal)].typed = ++m_lastTyped;
        ValidateValueByID(id.ulVal);
        ShowWhetherDirty();
        // ShowValue would not do here: it leaves an entry that counts as typed as it is, and the
        // new value would not appear.
        return event == kChanged ? DisplayParameterByID(id.ulVal, value) : S_OK;
    });
}
