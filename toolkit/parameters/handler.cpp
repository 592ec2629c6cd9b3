// The handler's collection and the methods that read and write single columns.

#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

#include <algorithm>

#include "toolkit/include/ValueText.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

// The parameters come before the pairs that refer to them. Reports gathered while the dictionary
// was filled are passed on last.
void CqoFDT_ParameterHandlerImpl::AddDefinitions(const ParamDictionary& dictionary) {
    CopyParamCollection(&dictionary.Parameters());
    for (const auto& [reference, target] : dictionary.References())
        AddParamRefPair(CFdtVariant(reference), CFdtVariant(target));
    for (const std::string& report : dictionary.Reports()) ReportParameterError(report);
}

HRESULT CqoFDT_ParameterHandlerImpl::CopyParamCollection(const CParamCollection* source) {
    if (!source) return E_INVALIDARG;
    // At gives null behind the last record, which ends the loop. Results of AddParameter are
    // ignored, so one refused record does not stop the rest.
    for (LONG index = 0; const ParInfo* info = source->At(index); ++index) m_parameters.AddParameter(*info);
    return S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::CopyValuesFrom(const CParamCollection* source) {
    if (!source) return E_INVALIDARG;
    for (LONG index = 0; const ParInfo* info = source->At(index); ++index) {
        // Replaces records that exist on both sides and adds no new ones. If the source has 1, 2
        // and 3 and this handler 2, 3 and 4, then 2 and 3 are exchanged with all their columns, 1
        // is ignored and 4 stays. The source must be another collection, because a record is
        // deleted here before the source's record is copied.
        if (SUCCEEDED(m_parameters.DeleteParameter(info->m_dwId))) m_parameters.AddParameter(*info);
    }
    return S_OK;
}

// A text is looked up as a text id first and read as a number after that, so "120" reaches
// parameter 120 unless some parameter has "120" as its text id. The method does not check that a
// number belongs to an existing parameter.
HRESULT CqoFDT_ParameterHandlerImpl::ResolveId(const VARIANT& id, DWORD* number) {
    if (id.vt == VT_BSTR) {
        *number = m_parameters.GetIdByStringId(ViewOf(id.bstrVal));
        if (*number != NO_PARAMETER) return S_OK;
    }
    CComVariant converted;
    const HRESULT result = converted.ChangeType(VT_UI4, &id);
    if (SUCCEEDED(result)) *number = converted.ulVal;
    return result;
}

// Translates in both directions: a text id gives the number, a number gives the text id. Unlike in
// ResolveId, a text is not read as a number. An id that is not found is no error: the result is
// S_OK with an empty variant.
HRESULT CqoFDT_ParameterHandlerImpl::GetParIDFromVariant(const VARIANT& id, VARIANT* other) {
    if (!other) return E_POINTER;
    CComVariant found;
    if (id.vt == VT_BSTR) {
        const DWORD number = m_parameters.GetIdByStringId(ViewOf(id.bstrVal));
        if (number != NO_PARAMETER) found = CFdtVariant(number);
    } else {
        CComVariant number;
        const HRESULT result = number.ChangeType(VT_UI4, &id);
        if (FAILED(result)) return result;
        if (const ParInfo* info = m_parameters.Find(number.ulVal)) found = CComVariant(info->m_bsStrId.Get());
    }
    return found.Detach(other);
}

// --- Several columns of one parameter -------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterInfoById(ULONG id, VARIANT* value, BSTR* name, VARTYPE* type,
                                                          VARIANT* minimum, VARIANT* maximum,
                                                          VARIANT* defaultValue, DWORD* status) {
    return Guarded([&] {
        // NO_PARAMETER is the answer of a failed lookup by text id, so it is turned away before it
        // reaches the collection.
        if (id == NO_PARAMETER) return E_INVALIDARG;
        ParInfo info;
        HRESULT result = m_parameters.GetParamAttributes(id, PA_ALL, &info);
        if (FAILED(result)) return result;
        // Null pointers mark columns the caller does not want. A failed copy is remembered but
        // does not stop the others, so some outputs may be filled although the result is a
        // failure. VariantCopy clears its target first, which is why callers must pass initialised
        // variants.
        const auto copy = [&](const SharedValue& from, VARIANT* to) {
            const HRESULT copied = to ? VariantCopy(to, from.Get()) : S_OK;
            if (FAILED(copied)) result = copied;
        };
        copy(info.m_vValue, value);
        copy(info.m_vMinValue, minimum);
        copy(info.m_vMaxValue, maximum);
        copy(info.m_vDefaultValue, defaultValue);
        // The caller gets a copy of its own and has to free it.
        if (name) *name = info.m_bsName.Get().Copy();
        if (type) *type = info.m_vtDataType;
        if (status) *status = info.m_dwStatus;
        return result;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterInfo(VARIANT id, VARIANT* value, BSTR* name, VARTYPE* type,
                                                      VARIANT* minimum, VARIANT* maximum,
                                                      VARIANT* defaultValue, VARIANT* status) {
    return ForParameter(id, [&](DWORD number) {
        // The status is read into a plain word even if nobody asked for it, and packed into a
        // variant after a success only.
        DWORD word = 0;
        const HRESULT result =
            GetParameterInfoById(number, value, name, type, minimum, maximum, defaultValue, &word);
        return SUCCEEDED(result) && status ? CFdtVariant(word).Detach(status) : result;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::PutParameterInfoById(ULONG id, const VARIANT* value,
                                                          const DWORD* status) {
    return Guarded([&] {
        if (id == NO_PARAMETER) return E_INVALIDARG;
        ParInfo info;
        // The declared type is needed first, because the value is converted to it before it is
        // stored.
        HRESULT result = m_parameters.GetParamAttributes(id, PA_DATA_TYPE, &info);
        if (FAILED(result)) return result;
        DWORD columns = 0;
        if (value) {
            CComVariant converted;
            result = converted.ChangeType(info.m_vtDataType, value);
            // Leaves before anything is written, so a value that does not convert also keeps the
            // status from changing.
            if (FAILED(result)) return result;
            info.m_vValue = std::move(converted);
            columns |= PA_VALUE;
        }
        if (status) {
            info.m_dwStatus = *status;
            columns |= PA_STATUS;
        }
        // Value and status go in with one call. The mask names the columns to take from the
        // record, so the ones not filled here do not overwrite anything.
        return m_parameters.SetParamAttributes(id, columns, info);
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::PutParameterInfo(VARIANT id, VARIANT* value, VARIANT* status) {
    return ForParameter(id, [&](DWORD number) {
        // The status is read straight from ulVal without conversion, so the caller has to pass a
        // variant that holds a 32-bit number.
        return PutParameterInfoById(number, value, status ? &status->ulVal : nullptr);
    });
}

// --- Single columns -------------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::GetParamAddress(VARIANT id, VARIANT* address) {
    if (!address) return E_INVALIDARG;
    return GetParameterAttribute(id, CFdtVariant(DWORD{PA_ADDRESS}), address);
}

HRESULT CqoFDT_ParameterHandlerImpl::PutParameterAddress(VARIANT id, VARIANT address) {
    return PutParameterAttribute(id, CFdtVariant(DWORD{PA_ADDRESS}), address);
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterMode(VARIANT id, VARIANT* mode) {
    if (!mode) return E_POINTER;
    return GetParameterAttribute(id, CFdtVariant(DWORD{PA_KIND}), mode);
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterValue(VARIANT id, VARIANT* value) {
    if (!value) return E_INVALIDARG;
    return ForParameter(id, [&](DWORD number) { return m_parameters.GetParamValue(number, value); });
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterAttribute(VARIANT id, VARIANT attribute, VARIANT* value) {
    if (!value) return E_INVALIDARG;
    // A text names a private property, a number names a column. GetPrivateProperty calls this
    // method again with the number of the column that holds the properties, so the nesting ends
    // after one step.
    if (attribute.vt == VT_BSTR)
        return Guarded([&] { return GetPrivateProperty(id, attribute.bstrVal, value); });
    return ForParameter(id, [&](DWORD number) {
        CComVariant column;
        const HRESULT result = column.ChangeType(VT_UI4, &attribute);
        if (FAILED(result)) return result;
        const ParInfo* info = m_parameters.FindHolder(number, column.ulVal);
        // Asked for before the missing record is treated as an error, so that a parameter that is
        // not there gives false and not E_INVALIDARG.
        if (column.ulVal == PA_EXISTS) return CFdtVariant(info != nullptr).Detach(value);
        return info ? ReadAttribute(*info, column.ulVal, value) : E_INVALIDARG;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::PutParameterAttribute(VARIANT id, VARIANT attribute, VARIANT value) {
    if (attribute.vt == VT_BSTR)
        return Guarded([&] { return PutPrivateProperty(id, attribute.bstrVal, value); });
    return ForParameter(id, [&](DWORD number) {
        CComVariant column;
        HRESULT result = column.ChangeType(VT_UI4, &attribute);
        if (FAILED(result)) return result;
        // Existence cannot be written. The request is accepted and does nothing.
        if (column.ulVal == PA_EXISTS) return S_OK;
        ParInfo info;
        // The value is put into an otherwise empty record, and the mask in column selects what is
        // copied from it.
        result = WriteAttribute(&info, column.ulVal, value);
        if (FAILED(result)) return result;
        if (column.ulVal == PA_DISPLAY_VALUE) {
            // Entered; one that is only shown again stays as old as it is.
            const ParInfo* before = m_parameters.FindHolder(number, PA_DISPLAY_VALUE);
            // If the display value is 5 and not current, writing 5 again leaves it not current,
            // while writing 6 makes it current. One that is already current stays so in both
            // cases.
            info.m_bCurrent =
                before && (before->m_bCurrent || !VariantValuesEqual(before->m_vDisplayValue, value));
            // The mark is written together with the display value in the same call, so the two
            // cannot get out of step.
            column.ulVal |= PA_CURRENT;
        }
        return m_parameters.SetParamAttributes(number, column.ulVal, info);
    });
}

// Bits in both masks end up set, because clearing comes first: status 6 with clear 2 and set 1
// becomes 5. No message goes to the pages from here, in contrast to PutParameterStatus.
HRESULT CqoFDT_ParameterHandlerImpl::ChangeStatus(DWORD id, DWORD clear, DWORD set) {
    ParInfo info;
    const HRESULT result = m_parameters.GetParamAttributes(id, PA_STATUS, &info);
    if (FAILED(result)) return result;
    info.m_dwStatus = (info.m_dwStatus & ~clear) | set;
    return m_parameters.SetParamAttributes(id, PA_STATUS, info);
}

HRESULT CqoFDT_ParameterHandlerImpl::PutParameterStatus(ULONG id, DWORD status) {
    return Guarded([&] {
        if (id == NO_PARAMETER) return E_INVALIDARG;
        ParInfo info;
        HRESULT result = m_parameters.GetParamAttributes(id, PA_STATUS, &info);
        if (FAILED(result)) return result;
        // Replaces the whole word, not single bits; callers who want to keep other bits use
        // ChangeStatus. The old word is kept for the message.
        const DWORD before = std::exchange(info.m_dwStatus, status);
        result = m_parameters.SetParamAttributes(id, PA_STATUS, info);
        if (FAILED(result)) return result;
        CComVariant change;
        // The pages get the old and the new status as a pair, and also when both are equal. The
        // new status is stored by then, so a failure in packing the pair is returned without
        // undoing it.
        result = PackVariantPair(CFdtVariant(before), CFdtVariant(status), &change);
        if (SUCCEEDED(result)) SendActiveXParamMessage(AXM_STATUS_CHANGED, CFdtVariant(id), change);
        return result;
    });
}

// --- Texts ----------------------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::FormatParameterValue(VARIANT id, VARIANT value, BSTR* text) {
    if (!text) return E_INVALIDARG;
    return ForParameter(id, [&](DWORD number) {
        // The value comes from the caller, and the parameter supplies just the rules for showing
        // it: its types and its list of choices. The stored value plays no part. The text is
        // escaped for XML, so it must not be escaped again when it is put into a document.
        ParInfo info;
        HRESULT result =
            m_parameters.GetParamAttributes(number, PA_VALUE_TYPE | PA_DATA_TYPE | PA_ENUM_RANGE, &info);
        if (FAILED(result)) return result;
        const TextForm form{.type = info.m_vtDataType,
                            .valueType = info.m_wValueType,
                            .choices = info.m_vEnumRange,
                            .forDocument = true};
        *text = CComBSTR(XmlEscaped(TextOfValue(value, form))).Detach();
        return S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::PutParamValuesToXML(BSTR* document) {
    // The full export: no filter for the data set or for changes, and no progress text.
    return Held([&] { return ExportParamValuesAsXML(nullptr, false, false, document); });
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParamValuesFromXML(BSTR document) {
    // The 0 says that no user is behind it, so impossible values are not left out one by one: a
    // failed check rejects the whole text.
    return Held([&] { return ImportParamValuesAsXML(document, nullptr, 0); });
}

// --- Pairs of parameters --------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::AddParamRefPair(VARIANT a, VARIANT b) {
    return Guarded([&] {
        if (a.vt == VT_EMPTY || b.vt == VT_EMPTY) return E_INVALIDARG;
        // Pairs are kept in both directions, so either side finds the other with a search for the
        // first member. Adding 1 and 2 stores (1, 2) and (2, 1); adding 2 and 1 later finds the
        // second entry and changes nothing. The test of one direction is enough because the two
        // are stored together.
        const std::pair<CComVariant, CComVariant> pair(a, b);
        if (std::find(m_partners.begin(), m_partners.end(), pair) != m_partners.end()) return S_OK;
        m_partners.push_back(pair);
        m_partners.emplace_back(b, a);
        return S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::RemoveParamRefPair(VARIANT a) {
    return Guarded([&] {
        if (a.vt == VT_EMPTY) return E_INVALIDARG;
        const CComVariant key(a);
        CComVariant partner;
        // A parameter without partner has nothing to remove, which counts as success.
        if (FAILED(GetRefParam(a, &partner))) return S_OK;
        // Entries are erased by their first member, for the key and for its partner, so that (1,
        // 2) and (2, 1) go together.
        std::erase_if(m_partners,
                      [&](const auto& pair) { return pair.first == key || pair.first == partner; });
        return S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::GetRefParam(VARIANT a, VARIANT* partner) {
    return Guarded([&] {
        if (a.vt == VT_EMPTY || !partner) return E_INVALIDARG;
        // The id is not passed through ResolveId. It has to be given in the form in which the pair
        // was added: AddDefinitions uses numbers, so a text id does not find those pairs.
        const CComVariant key(a);
        const auto found = std::find_if(m_partners.begin(), m_partners.end(),
                                        [&](const auto& pair) { return pair.first == key; });
        // The earliest pair added for this id wins. If there is none the result is E_FAIL, which
        // RemoveParamRefPair relies on.
        return found == m_partners.end() ? E_FAIL : VariantCopy(partner, &found->second);
    });
}

// --- Count and position ---------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterCount(LONG* count) {
    return m_parameters.Count(count);
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterCount(VARIANT* count) {
    if (!count) return E_INVALIDARG;
    LONG number = 0;
    m_parameters.Count(&number);
    return CFdtVariant(static_cast<DWORD>(number)).Detach(count);
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterIdByIndex(LONG index, ULONG* id) {
    // An index outside the collection gives null here and thus E_INVALIDARG, so no separate check
    // of the range is needed.
    const ParInfo* info = m_parameters.At(index);
    if (!info || !id) return E_INVALIDARG;
    *id = info->m_dwId;
    return S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::GetParameterIdByIndex(VARIANT index, VARIANT* id) {
    if (!id) return E_INVALIDARG;
    CComVariant position;
    HRESULT result = position.ChangeType(VT_UI4, &index);
    if (FAILED(result)) return result;
    DWORD number = 0;
    // The index was converted to VT_UI4, and lVal reads the same four bytes as a signed number for
    // the overload above.
    result = GetParameterIdByIndex(position.lVal, &number);
    return SUCCEEDED(result) ? CFdtVariant(number).Detach(id) : result;
}

// --- The collection, as it is ---------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::SetParamValue(ULONG id, VARIANT value) {
    // Passes the value on as it is. PutParameterInfoById differs in converting it to the declared
    // type beforehand.
    return Guarded([&] { return m_parameters.SetParamValue(id, value); });
}
HRESULT CqoFDT_ParameterHandlerImpl::GetParamValue(ULONG id, VARIANT* value) {
    return Guarded([&] { return m_parameters.GetParamValue(id, value); });
}
// The flags choose the columns taken from info; the other members of the record are not meant to
// be filled.
HRESULT CqoFDT_ParameterHandlerImpl::SetParamAttributes(ULONG id, DWORD flags, const ParInfo& info) {
    return Guarded([&] { return m_parameters.SetParamAttributes(id, flags, info); });
}
HRESULT CqoFDT_ParameterHandlerImpl::GetParamAttributes(ULONG id, DWORD flags, ParInfo* info) {
    return Guarded([&] { return m_parameters.GetParamAttributes(id, flags, info); });
}
HRESULT CqoFDT_ParameterHandlerImpl::AddParameter(const ParInfo& info) {
    return Guarded([&] { return m_parameters.AddParameter(info); });
}
HRESULT CqoFDT_ParameterHandlerImpl::DeleteParameter(ULONG id) {
    return m_parameters.DeleteParameter(id);
}
HRESULT CqoFDT_ParameterHandlerImpl::Clear() {
    return m_parameters.Clear();
}
HRESULT CqoFDT_ParameterHandlerImpl::Count(LONG* count) {
    return m_parameters.Count(count);
}
HRESULT CqoFDT_ParameterHandlerImpl::GetItemById(ULONG id, ParInfo* info) {
    return Guarded([&] { return m_parameters.GetItemById(id, info); });
}
// Fills a record of the caller's, found by position and not by id. The export walks the collection
// this way, with Count as its limit.
HRESULT CqoFDT_ParameterHandlerImpl::Item(LONG index, ParInfo* info) {
    return Guarded([&] { return m_parameters.Item(index, info); });
}
HRESULT CqoFDT_ParameterHandlerImpl::GetParamCallback(ULONG id, DWORD kind,
                                                      IqoFdtParameterHandler4* handler) {
    return Guarded([&] { return m_parameters.GetParamCallback(id, kind, handler); });
}
LONG CqoFDT_ParameterHandlerImpl::GetIndexById(ULONG id) {
    return m_parameters.GetIndexById(id);
}
// Takes the plain number. For an id in a variant there is GetParameterAttribute with PA_EXISTS.
bool CqoFDT_ParameterHandlerImpl::Exists(ULONG id) {
    return m_parameters.Exists(id);
}
