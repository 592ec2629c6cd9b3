/*
 * Hands a DTM its data set and takes it back as a byte array under one property name. Both
 * directions copy, so the bag and the DTM never share memory.
 */
#include "frame/DataBag.h"

#include <algorithm>

namespace {

constexpr std::u16string_view kProperty = u"DTM_DATA";
constexpr VARTYPE kBytes = VT_ARRAY | VT_UI1;

}  // namespace

CComPtr<DataBag> DataBag::Create(std::span<const BYTE> data) {
    CComObject<DataBag>* bag = nullptr;
    if (FAILED(CComObject<DataBag>::CreateInstance(&bag))) return nullptr;
    bag->m_data.assign(data.begin(), data.end());
    // CreateInstance gives an object with no references; the returned CComPtr takes the first.
    return bag;
}

HRESULT DataBag::Read(LPCOLESTR name, VARIANT* value, IErrorLog*) {
    if (!name || !value) return E_POINTER;
    if (name != kProperty) return E_INVALIDARG;
    SAFEARRAY* array = SafeArrayCreateVector(VT_UI1, 0, static_cast<ULONG>(m_data.size()));
    void* bytes = nullptr;
    if (!array || FAILED(SafeArrayAccessData(array, &bytes))) return E_OUTOFMEMORY;
    std::ranges::copy(m_data, static_cast<BYTE*>(bytes));
    SafeArrayUnaccessData(array);
    // Frees what the caller's variant held, so it must come initialised. From here on the array
    // belongs to the caller.
    VariantClear(value);
    value->vt = kBytes;
    value->parray = array;
    return S_OK;
}

HRESULT DataBag::Write(LPCOLESTR name, VARIANT* value) {
    if (!name || !value) return E_POINTER;
    if (name != kProperty || value->vt != kBytes || SafeArrayGetDim(value->parray) != 1) return E_INVALIDARG;
    // These bounds describe an empty array. Both ends are inclusive: 0 to 3 makes 4 bytes, hence
    // the + 1 below.
    LONG first = 0, last = -1;
    void* bytes = nullptr;
    SafeArrayGetLBound(value->parray, 1, &first);
    SafeArrayGetUBound(value->parray, 1, &last);
    const HRESULT result = SafeArrayAccessData(value->parray, &bytes);
    if (FAILED(result)) return result;
    const BYTE* data = static_cast<BYTE*>(bytes);
    m_data.assign(data, data + (last - first + 1));
    return SafeArrayUnaccessData(value->parray);
}
