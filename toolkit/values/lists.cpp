/*
 * Builds, reads and extends lists held as safe arrays in VARIANTs: string lists, whose entries
 * read "value;label", and lists of VARIANTs. String entries are parsed anew at each access,
 * through ArrayElements, which has no elements for a value of another type. Pairs, single-id lists
 * and relabelled lists are built in a local variant and moved to the caller at the end, so a
 * failure on the way leaves the caller's value alone. The first two grow from an empty value by
 * AppendVariantToArray.
 */
#include "toolkit/include/qoFDT_ValueLists.h"

#include "toolkit/values/qoFDT_ArrayElements.h"

namespace {

int DigitOf(char16_t c, int base) {
    if (c >= u'0' && c <= u'9') return c - u'0';
    if (base == 16 && c >= u'A' && c <= u'F') return c - u'A' + 10;
    if (base == 16 && c >= u'a' && c <= u'f') return c - u'a' + 10;
    return -1;
}

HRESULT SetList(SAFEARRAY* array, VARIANT* list) {
    // The array changes hands without a copy; the caller must not destroy it afterwards.
    CComVariant made;
    made.vt = VT_ARRAY | VT_VARIANT;
    made.parray = array;
    return made.Detach(list);
}

}  // namespace

EnumEntry ParseEnumEntry(std::u16string_view entry) {
    const std::size_t end = entry.find(u';');
    // Without a semicolon only a hexadecimal entry counts: "0x10" is 16 with no label, "10" gives
    // 0.
    if (end == entry.npos && entry.find_first_of(u"xX") == entry.npos) return {0, {}};
    std::u16string_view number = entry.substr(0, end);
    int base = 10;
    // Only the part before the semicolon is searched, so an x in the label does not switch to base
    // 16.
    if (const std::size_t x = number.find_first_of(u"xX"); x != number.npos) {
        base = 16;
        number.remove_prefix(x + 1);
    }
    bool isNegative = false;
    ULONG value = 0;
    for (const char16_t c : number) {
        const int digit = DigitOf(c, base);
        if (c == u'-') isNegative = !isNegative;
        // Other characters, blanks included, are skipped. Unsigned arithmetic lets large numbers
        // wrap: "0xFFFFFFFF;None" gives -1.
        if (digit >= 0) value = value * static_cast<ULONG>(base) + static_cast<ULONG>(digit);
    }
    return {static_cast<LONG>(isNegative ? 0 - value : value),
            end == entry.npos ? std::u16string_view() : entry.substr(end + 1)};
}

HRESULT GetEnumEntryByIndex(const VARIANT& list, LONG index, LONG* value, BSTR* label) {
    if (!value || !label) return E_INVALIDARG;
    const ArrayElements<BSTR> entries(list, VT_BSTR);
    if (FAILED(entries.Result())) return entries.Result();
    if (index < 0 || static_cast<std::size_t>(index) >= entries.size()) return E_UNEXPECTED;
    const EnumEntry entry = ParseEnumEntry(ViewOf(entries[static_cast<std::size_t>(index)]));
    *label = CComBSTR(entry.label).Detach();
    *value = entry.value;
    return S_OK;
}

bool FindEnumEntryByValue(const VARIANT& list, LONG value, LONG* index, BSTR* label) {
    if (!index || !label) return false;
    const ArrayElements<BSTR> entries(list, VT_BSTR);
    // The first match wins; without one, index and label keep what they held.
    for (std::size_t i = 0; i < entries.size(); ++i) {
        const EnumEntry entry = ParseEnumEntry(ViewOf(entries[i]));
        if (entry.value != value) continue;
        *label = CComBSTR(entry.label).Detach();
        *index = static_cast<LONG>(i);
        return true;
    }
    return false;
}

HRESULT GetStringArrayCount(const VARIANT& list, LONG* count) {
    if (!count) return E_INVALIDARG;
    const ArrayElements<BSTR> texts(list, VT_BSTR);
    *count = static_cast<LONG>(texts.size());
    return texts.Result();
}

CComVariant CreateStringArrayVariant(std::span<const char* const> texts) {
    // The first null or empty text ends the list, so a larger fixed table can be closed early.
    std::size_t count = 0;
    while (count < texts.size() && texts[count] && *texts[count]) ++count;
    CComVariant list;
    if (count == 0) return list;
    list.parray = SafeArrayCreateVector(VT_BSTR, 0, static_cast<ULONG>(count));
    if (!list.parray) return list;
    // Set only once the array exists; otherwise the variant would claim an array that it does not
    // have.
    list.vt = VT_ARRAY | VT_BSTR;
    const ArrayElements<BSTR> elements(list, VT_BSTR);
    // Each string passes to the array, which frees it later.
    for (std::size_t i = 0; i < count; ++i) elements[i] = CComBSTR(texts[i]).Detach();
    return list;
}

HRESULT GetVariantArrayBounds(LONG* count, LONG* lowerBound, const VARIANT& value) {
    if (!count || !lowerBound) return E_INVALIDARG;
    *count = *lowerBound = 0;
    // A value that is no array succeeds with both numbers 0; of an array only the first dimension
    // counts.
    if (!(value.vt & VT_ARRAY)) return S_OK;
    if (!value.parray) return E_INVALIDARG;
    LONG lower = 0, upper = -1;
    HRESULT hr = SafeArrayGetLBound(value.parray, 1, &lower);
    if (SUCCEEDED(hr)) hr = SafeArrayGetUBound(value.parray, 1, &upper);
    if (FAILED(hr)) return hr;
    *lowerBound = lower;
    *count = upper - lower + 1;
    return S_OK;
}

HRESULT GetVariantArrayElement(VARIANT* element, const VARIANT& list, LONG index) {
    if (!element || list.vt != (VT_ARRAY | VT_VARIANT) || !list.parray) return E_INVALIDARG;
    CComVariant copy;
    // The index counts from the array's own lower bound, unlike that of GetEnumEntryByIndex, which
    // counts from 0.
    const HRESULT hr = SafeArrayGetElement(list.parray, &index, static_cast<VARIANT*>(&copy));
    return SUCCEEDED(hr) ? copy.Detach(element) : hr;
}

HRESULT AppendVariantToArray(const VARIANT& value, VARIANT* list) {
    if (!list) return E_INVALIDARG;
    if (list->vt == VT_EMPTY) {
        SAFEARRAY* array = SafeArrayCreateVector(VT_VARIANT, 0, 0);
        if (!array) return E_OUTOFMEMORY;
        SetList(array, list);
    }
    if (list->vt != (VT_ARRAY | VT_VARIANT) || SafeArrayGetDim(list->parray) != 1) return E_INVALIDARG;
    // Copied first: the value may be an element of this list.
    CComVariant copy;
    HRESULT hr = copy.Copy(&value);
    LONG lower = 0, upper = -1;
    if (SUCCEEDED(hr)) hr = SafeArrayGetLBound(list->parray, 1, &lower);
    if (SUCCEEDED(hr)) hr = SafeArrayGetUBound(list->parray, 1, &upper);
    if (FAILED(hr)) return hr;
    // One more element than before with the lower bound kept: bounds 0 to 2 become four elements.
    const SAFEARRAYBOUND bound{static_cast<ULONG>(upper - lower + 2), lower};
    hr = SafeArrayRedim(list->parray, &bound);
    if (FAILED(hr)) return hr;
    // Opened only now, since an array that is being accessed cannot be resized. The last slot is
    // the new one.
    const ArrayElements<VARIANT> elements(*list, VT_VARIANT);
    return copy.Detach(elements.end() - 1);
}

HRESULT PackVariantPair(const VARIANT& first, const VARIANT& second, VARIANT* pair) {
    if (!pair) return S_OK;
    CComVariant list;
    HRESULT hr = AppendVariantToArray(first, &list);
    if (SUCCEEDED(hr)) hr = AppendVariantToArray(second, &list);
    return SUCCEEDED(hr) ? list.Detach(pair) : hr;
}

HRESULT SingleIdArray(DWORD id, VARIANT* list) {
    if (!list) return E_INVALIDARG;
    CComVariant made;
    const HRESULT hr = AppendVariantToArray(CComVariant(id), &made);
    return SUCCEEDED(hr) ? made.Detach(list) : hr;
}

HRESULT ReplaceEnumLabels(VARIANT* list, const std::function<void(LONG value, CComBSTR& label)>& relabel) {
    LONG count = 0;
    HRESULT result = GetStringArrayCount(*list, &count);
    if (FAILED(result)) return result;
    CComVariant fresh;
    fresh.parray = SafeArrayCreateVector(VT_BSTR, 0, static_cast<ULONG>(count));
    if (!fresh.parray) return E_OUTOFMEMORY;
    fresh.vt = VT_ARRAY | VT_BSTR;
    for (LONG i = 0; i < count; ++i) {
        LONG value = 0;
        CComBSTR label;
        result = GetEnumEntryByIndex(*list, i, &value, &label);
        if (FAILED(result)) return result;
        relabel(value, label);
        // The value is written in decimal whatever its form was: "0x1F;Open" relabelled "Shut"
        // becomes "31;Shut".
        const CComBSTR entry(FormatText(u"%ld;%s", value, label.m_str));
        // The array stores its own copy of the string, so entry still frees its own.
        result = SafeArrayPutElement(fresh.parray, &i, entry.m_str);
        if (FAILED(result)) return result;
    }
    return fresh.Detach(list);
}
