/*
 * Stores objects and texts in streams and reads them back. An object is written as its class id
 * followed by whatever its Save writes; loading reads the id, checks it against the caller's list,
 * creates the object and lets it load from where the id ended. Texts carry a byte count in front,
 * which the reader checks before it allocates.
 */
#include "platform/com/persist.h"

#include <algorithm>

#include "platform/com/classes.h"

// --- Objects ----------------------------------------------------------------------------------------------

HRESULT WriteClassStm(IStream* stream, REFCLSID clsid) {
    return stream ? WriteAll(stream, &clsid, sizeof clsid) : E_INVALIDARG;
}

HRESULT ReadClassStm(IStream* stream, CLSID* out) {
    if (!stream || !out) return E_INVALIDARG;
    const HRESULT result = ReadAll(stream, out, sizeof *out);
    // A read that breaks off may have filled part of the id.
    if (FAILED(result)) *out = CLSID_NULL;
    return result;
}

HRESULT OleSaveToStream(IPersistStream* object, IStream* stream) {
    if (!stream) return E_INVALIDARG;
    if (!object) return WriteClassStm(stream, CLSID_NULL);
    CLSID clsid;
    HRESULT result = object->GetClassID(&clsid);
    if (SUCCEEDED(result)) result = WriteClassStm(stream, clsid);
    if (SUCCEEDED(result)) result = object->Save(stream, TRUE);
    return result;
}

HRESULT OleLoadFromStream(IStream* stream, REFIID iid, void** out, std::span<const CLSID> allowed) {
    if (!out) return E_POINTER;
    *out = nullptr;
    CLSID clsid;
    HRESULT result = ReadClassStm(stream, &clsid);
    if (FAILED(result)) return result;
    if (clsid == CLSID_NULL) return REGDB_E_CLASSNOTREG;
    // Must stand before CoCreateInstance, which already runs code of the class. An empty list
    // refuses every class.
    if (std::find(allowed.begin(), allowed.end(), clsid) == allowed.end()) return E_ACCESSDENIED;

    CComPtr<IUnknown> object;
    result = object.CoCreateInstance(clsid);
    if (FAILED(result)) return result;
    CComPtr<IPersistStream> storable;
    result = object.QueryInterface(&storable);
    // An object may list only IPersistStreamInit in its map; the pointer fits because that
    // interface begins with the IPersistStream slots.
    if (FAILED(result))
        result = object->QueryInterface(__uuidof(IPersistStreamInit), reinterpret_cast<void**>(&storable));
    if (SUCCEEDED(result)) result = storable->Load(stream);
    return SUCCEEDED(result) ? object->QueryInterface(iid, out) : result;
}

// --- Texts ------------------------------------------------------------------------------------------------

HRESULT WriteBstrToStream(IStream* stream, BSTR text) {
    if (!stream) return E_INVALIDARG;
    // With two-byte characters "ab" counts 4 + 2 = 6 and an empty text 2, which leaves 0 for null.
    const ULONG size = text ? SysStringByteLen(text) + static_cast<ULONG>(sizeof(OLECHAR)) : 0;
    const HRESULT result = WriteAll(stream, &size, sizeof size);
    return SUCCEEDED(result) && text ? WriteAll(stream, text, size) : result;
}

HRESULT ReadBstrFromStream(IStream* stream, BSTR* out, ULONG maximum) {
    if (!stream || !out) return E_INVALIDARG;
    *out = nullptr;
    ULARGE_INTEGER start{};
    HRESULT result = stream->Seek({0}, STREAM_SEEK_CUR, &start);
    if (FAILED(result)) return result;

    ULONG size = 0;
    result = ReadAll(stream, &size, sizeof size);
    if (SUCCEEDED(result) && size == 0) return S_OK;
    BSTR text = nullptr;
    if (SUCCEEDED(result)) {
        if (size > maximum)
            result = E_ACCESSDENIED;
        else if (size < sizeof(OLECHAR) || size % sizeof(OLECHAR) != 0)
            result = E_FAIL;
        else if (!(text = SysAllocStringByteLen(nullptr, size - sizeof(OLECHAR))))
            result = E_OUTOFMEMORY;
    }
    if (text) {
        OLECHAR last = 0;
        // The length given to the allocation excludes the closing zero, so that is read apart into
        // `last` and checked.
        result = ReadAll(stream, text, size - sizeof(OLECHAR));
        if (SUCCEEDED(result)) result = ReadAll(stream, &last, sizeof last);
        if (SUCCEEDED(result) && last != 0) result = E_FAIL;
        if (SUCCEEDED(result)) {
            *out = text;
            return S_OK;
        }
        SysFreeString(text);
    }
    // Failures of the count, the checks and the reads all end here; the seek's own result is
    // dropped so that the first error is returned.
    stream->Seek({static_cast<LONGLONG>(start.QuadPart)}, STREAM_SEEK_SET, nullptr);
    return result;
}
