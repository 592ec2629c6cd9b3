// What the DTM tells its open pages, and what it asks them.

#include <algorithm>

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

namespace {

// The user level that makes the page read-only; any other number lifts that again.
constexpr LONG kObserver = 1;

// The payload of most parameter messages: a parameter and what is told about it. OnStatusChanged
// uses the same shape for two states, with the old one in id.
struct Pair {
    DWORD id = NO_PARAMETER;
    CComVariant value;
};

// Takes element 0 as the id and element 1 as the value, which may itself be an array. A missing id
// gives E_UNEXPECTED, while later failures keep their own code. After a failure the pair may be
// half filled, so callers leave at once.
HRESULT ReadPair(const VARIANT& data, Pair* pair) {
    CComVariant id;
    HRESULT result = GetVariantArrayElement(&id, data, 0);
    if (FAILED(result)) return E_UNEXPECTED;
    result = GetVariantArrayElement(&pair->value, data, 1);
    if (SUCCEEDED(result)) result = id.ChangeType(VT_UI4);
    if (SUCCEEDED(result)) pair->id = id.ulVal;
    return result;
}

}  // namespace

HRESULT DevicePage::ErrorMsg(BSTR) {
    return E_NOTIMPL;
}

// The result of ErrorMsg is dropped, so the sender gets S_OK although ErrorMsg answers E_NOTIMPL.
HRESULT DevicePage::ErrorDevParResponse(VARIANT, BSTR error, VARIANT) {
    ErrorMsg(error);
    return S_OK;
}

// Sorts the messages by number and checks the type of the payload where a wrong one must be
// refused. S_FALSE is the answer to a number that the page does not know.
HRESULT DevicePage::ActiveXMessage(VARIANT id, VARIANT data) {
    return Guarded([&]() -> HRESULT {
        // A handler may lead to the release of the last outside reference; this one keeps the page
        // alive until the call is over.
        const CComPtr<IPropertyPage> alive(this);
        CComVariant message;
        if (const HRESULT result = message.ChangeType(VT_UI4, &id); FAILED(result)) return result;
        switch (message.ulVal) {
            case AXM_LANGUAGE:
                m_language = static_cast<LCID>(WholeNumberOf(data));
                // Without m_info the language is only remembered.
                return m_info ? OnLanguageChanged(m_language) : S_OK;
            case AXM_TRANSLATION_FOLDER:
                if (data.vt != VT_BSTR) return S_FALSE;
                m_pictureFolder = CComBSTR(ViewOf(data.bstrVal));
                return S_OK;
            case AXM_USER_LEVEL:
                m_readOnly = WholeNumberOf(data) == kObserver;
                return S_OK;
            case AXM_DATA_SET_LOCKED:
                if (data.vt != VT_BOOL) return E_INVALIDARG;
                // VARIANT_TRUE clears m_locked, VARIANT_FALSE sets it. Any type but VT_BOOL has
                // been refused before, so the flag cannot change by a conversion.
                m_locked = !data.boolVal;
                UpdateWriteAccess();
                return S_OK;
            case AXM_PARAMETER_RELATION:
                return data.vt == VT_UI4 ? SetParameterLabelById(data.ulVal) : E_INVALIDARG;
            case AXM_STATE_REACHED:
                if (m_onlineMode && WholeNumberOf(data) == EVENT_ONLINE_REACHED && m_dtm)
                    GetAllParamsFromDataSet();
                return S_OK;
            case AXM_PAGE_WAS_READ:
                // Rows and controls are brought up to date whichever page was read. Only the end
                // of reading is tied to this page, by its menu id.
                PlaceRows();
                UpdatePageControls();
                if (static_cast<DWORD>(WholeNumberOf(data)) == m_model->Menu()) OnReadingEnded();
                return S_OK;
            case AXM_UNIT_PICKED:
                OnUnitPreview(data);
                return S_OK;
            case AXM_UNIT_WRITTEN:
                OnUnitWritten(static_cast<DWORD>(WholeNumberOf(data)));
                return S_OK;
            case AXM_CHANGE_ENDED: {
                Pair change;
                if (const HRESULT result = ReadPair(data, &change); FAILED(result)) return result;
                // Only a true VT_BOOL counts as success; a number such as 1 is passed on as false.
                OnChangeEnded(change.id, change.value.vt == VT_BOOL && change.value.boolVal);
                return S_OK;
            }
            case AXM_VALUE_CHANGED:
            case AXM_DISPLAY_VALUE_CHANGED:
            case AXM_STATUS_CHANGED:
            case AXM_ENUMERATION_CHANGED:
            case AXM_CHOICES_CHANGED:
                return OnParameterMessage(message.ulVal, data);
            default:
                return S_FALSE;
        }
    });
}

// Works in two stages. What comes before the index is looked up applies to any parameter, even one
// without a field here. The rest needs an entry on this page and m_info.
HRESULT DevicePage::OnParameterMessage(DWORD message, const VARIANT& data) {
    Pair pair;
    if (const HRESULT result = ReadPair(data, &pair); FAILED(result)) return result;
    const bool stored = message == AXM_VALUE_CHANGED;
    if (stored && pair.id == Tables().signals.forgetReads && WholeNumberOf(pair.value) == 1)
        m_readingWanted = true;
    if (stored && pair.id == common::Progress) UpdateButtons();
    if (message == AXM_DISPLAY_VALUE_CHANGED) OnUnitTold(pair.id);
    const size_t index = GetParamIndex(pair.id);
    // Not an error: the parameter simply has no field on this page.
    if (index == kNone) return S_OK;
    if (!m_info) return E_FAIL;
    switch (message) {
        case AXM_VALUE_CHANGED:
            // For a parameter that belongs to the device the stored value is not shown from here;
            // its field follows the display value message below.
            if (!BelongsToDevice(pair.id)) ShowStoredValue(pair.id);
            if (DecidesOnRows(pair.id)) PlaceRows();
            return S_OK;
        case AXM_DISPLAY_VALUE_CHANGED:
            if (m_onlineMode) ShowDisplayValue(pair.id);
            OnDisplayValueNotice(pair.id, pair.value);
            if (DecidesOnRows(pair.id)) {
                // Comes after the new value is shown, because rows that depend on it may now
                // appear or go. Write access is then worked out for the rows that are left.
                PlaceRows();
                UpdateWriteAccess();
            }
            return S_OK;
        case AXM_STATUS_CHANGED:
            return OnStatusChanged(index, pair.value);
        default:
            // Both messages about choices end here. Their value is not used, since RefreshChoices
            // fetches the choices itself.
            RefreshChoices(index);
            return S_OK;
    }
}

// Only what has changed. Whether it is modified only the page knows: that is what a person typed.
HRESULT DevicePage::OnStatusChanged(size_t index, const VARIANT& change) {
    // The value of the outer pair is a pair again: the status before and the status after.
    Pair states;
    if (const HRESULT result = ReadPair(change, &states); FAILED(result)) return result;
    const auto after = static_cast<DWORD>(WholeNumberOf(states.value));
    const DWORD changed = (states.id ^ after) & ~PS_MODIFIED;
    // Only bits that differ are taken over. With before 0011 and after 0110, the bits 0101 have
    // changed; an entry at 1001 becomes 1100 and keeps its own highest bit. PS_MODIFIED is masked
    // out above, so the page's own mark survives.
    const DWORD status = (m_entries[index].status & ~changed) | (after & changed);
    const HRESULT result = JudgeStatusByID(m_entries[index].Id(), status);
    ShowWhetherDirty();
    return result;
}

// Other choices, or the same in another language. What is chosen stays.
void DevicePage::RefreshChoices(size_t index) {
    const DWORD id = m_entries[index].Id();
    const bool isTyped = m_entries[index].IsTyped();
    CComVariant typed;
    // Must be read before the lists are filled again, because filling empties a list and loses its
    // selection.
    if (isTyped) ReadParameterDisplayByID(id, &typed);
    // A parameter can have several fields, so the search goes on to the end after the first one.
    for (size_t each = index; each < m_entries.size(); ++each) {
        if (m_entries[each].Id() != id) continue;
        m_entries[each].form.choices = GetAttribute(id, PA_ENUM_RANGE);
        FillChoices(each);
    }
    const CComVariant value = isTyped ? typed : ValidValue(id);
    // Without a value nothing is displayed, and the refilled list stays without a selection.
    if (value.vt != VT_EMPTY) DisplayParameterByID(id, value);
}

// --- Questions --------------------------------------------------------------------------------------------

HRESULT DevicePage::GetActiveXInformation(VARIANT kind, VARIANT* info) {
    // Each answer is handed over with Detach, which clears the target first. The caller must
    // therefore pass an initialised variant, and owns the result afterwards.
    if (!info) return E_POINTER;
    return Guarded([&]() -> HRESULT {
        CComVariant number, answer;
        if (const HRESULT result = number.ChangeType(VT_UI4, &kind); FAILED(result)) return result;
        switch (number.ulVal) {
            case kParameterIds: {
                CComVariant ids;
                ids.parray = SafeArrayCreateVector(VT_UI4, 0, static_cast<ULONG>(m_entries.size()));
                if (!ids.parray) return E_FAIL;
                // The type is set only once the array exists; until then the destructor sees an
                // empty variant and has nothing to free.
                ids.vt = VT_ARRAY | VT_UI4;
                for (LONG i = 0; const Entry& entry : m_entries) {
                    DWORD id = entry.Id();
                    SafeArrayPutElement(ids.parray, &i, &id);
                    ++i;
                }
                return ids.Detach(info);
            }
            case kLiveValues:
                for (const Entry& entry : m_entries) {
                    // A page that is not shown asks for no updates, and a rate of 0 leaves an
                    // entry out. If no entry remains, the answer is an empty variant.
                    if (!m_shown || !entry.updateRate) continue;
                    CComVariant record;
                    if (!SParamUpdateInfo(entry.Id(), entry.updateRate).ToVariant(&record)) return E_FAIL;
                    AppendVariantToArray(record, &answer);
                }
                return answer.Detach(info);
            case kDataState: {
                // The worst entry decides: a single invalid one gives 2, however many others are
                // merely modified. Entries that cannot be modified, are locked or serve as command
                // input do not count.
                DWORD state = 0;
                for (const Entry& entry : m_entries)
                    if (entry.Has(PS_MODIFIABLE) && !(entry.status & (ENTRY_COMMAND_INPUT | PS_LOCKED)))
                        state = std::max<DWORD>(state, IsInvalid(entry) ? 2 : entry.Has(PS_MODIFIED));
                return CComVariant(state).Detach(info);
            }
            default:
                return S_FALSE;
        }
    });
}
