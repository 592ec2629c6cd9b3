/*
 * Writes variants to a stream and reads them back, in two forms that differ only in arrays. Both
 * directions split values alike: types with a plain size go as raw bytes, objects through their
 * own persistence, all others as text in one fixed locale. The CFdtVariant methods handle a single
 * value, while the free functions add arrays, which WriteValue and ArrayReader walk recursively.
 * Both forms start with the same type bytes, so the reader has to know which one was written.
 */
#include "toolkit/values/qoFDT_VariantStream.h"

#include <algorithm>

#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

namespace {

constexpr int kDeepestNesting = 32;
constexpr ULONG kLongestText = 0x100000;  // bytes with the closing zero; more counts as damage
constexpr LCID kStreamLocale = 1033;      // the machine that reads may have another locale

// Bytes of the types that are stored as they are; 0 for any other.
ULONG PlainSize(VARTYPE type) {
    switch (type) {
        case VT_I1:
        case VT_UI1:
            return 1;
        case VT_I2:
        case VT_UI2:
        case VT_BOOL:
            return 2;
        case VT_I4:
        case VT_UI4:
        case VT_INT:
        case VT_UINT:
        case VT_R4:
        case VT_ERROR:
            return 4;
        case VT_I8:
        case VT_UI8:
        case VT_R8:
        case VT_CY:
        case VT_DATE:
            return 8;
        // VT_DECIMAL ends up here too and therefore travels as text.
        default:
            return 0;
    }
}

bool IsObject(VARTYPE type) {
    return type == VT_UNKNOWN || type == VT_DISPATCH;
}

// Asked by the writer and the reader alike, so that both refuse the same arrays, for example one
// of VT_DECIMAL.
bool IsStoredElement(VARTYPE type) {
    return PlainSize(type) != 0 || type == VT_BSTR || type == VT_VARIANT || IsObject(type);
}

// --- Writing -------------------------------------------------------------------------------------------

HRESULT WriteObject(IStream* stream, IUnknown* object) {
    if (!object) return WriteClassStm(stream, CLSID_NULL);
    CComPtr<IPersistStream> persistent;
    HRESULT hr = object->QueryInterface(&persistent);
    // Some objects offer only IPersistStreamInit. When neither interface is there, the error of
    // the second query is returned.
    if (FAILED(hr)) {
        CComPtr<IPersistStreamInit> init;
        hr = object->QueryInterface(&init);
        persistent = init.p;
    }
    return SUCCEEDED(hr) ? OleSaveToStream(persistent, stream) : hr;
}

// A text that could not be read again is not written.
HRESULT WriteText(IStream* stream, BSTR text) {
    // The byte length leaves out the closing zero: a text of 0xFFFFE bytes still passes and makes
    // exactly 0x100000 with its zero. A null text counts as 0 bytes.
    return SysStringByteLen(text) < kLongestText ? WriteBstrToStream(stream, text) : E_INVALIDARG;
}

// Any value but an array.
HRESULT WriteSingle(IStream* stream, const VARIANT& value) {
    // Room for the type and the largest plain value. A VT_I4 fills 2 + 4 = 6 bytes; for objects
    // and texts the size is 0, and only the type goes out here.
    BYTE record[sizeof value.vt + 8];
    const ULONG size = PlainSize(value.vt);
    std::memcpy(record, &value.vt, sizeof value.vt);
    // All members of the union begin at the address of bVal, so this copies whichever number the
    // type names.
    std::memcpy(record + sizeof value.vt, &value.bVal, size);
    HRESULT hr = WriteAll(stream, record, sizeof value.vt + size);
    if (FAILED(hr) || size != 0) return hr;

    // Serves VT_DISPATCH as well: an IDispatch is an IUnknown, and both pointers share the union.
    if (IsObject(value.vt)) return WriteObject(stream, value.punkVal);
    if (value.vt == VT_BSTR) return WriteText(stream, value.bstrVal);
    CComVariant text;
    hr = VariantChangeTypeEx(&text, &value, kStreamLocale, VARIANT_NOVALUEPROP, VT_BSTR);
    return SUCCEEDED(hr) ? WriteText(stream, text.bstrVal) : hr;
}

HRESULT WriteValue(IStream* stream, const VARIANT& value, int depth);

HRESULT WriteElements(IStream* stream, SAFEARRAY* array, VARTYPE elementType, int depth) {
    if (const ULONG size = PlainSize(elementType)) {
        const ArrayElements<BYTE> elements(array);
        // The view counts elements whatever their type, so the size is multiplied in: 3 values of
        // VT_R8 give 3 * 8 = 24 bytes.
        return WriteAll(stream, elements.begin(), static_cast<ULONG>(elements.size()) * size);
    }
    HRESULT hr = S_OK;
    if (elementType == VT_BSTR) {
        for (const BSTR text : ArrayElements<BSTR>(array)) {
            // After the first failure the loop runs on without writing, and that first error is
            // returned.
            if (SUCCEEDED(hr)) hr = WriteText(stream, text);
        }
    } else if (elementType == VT_VARIANT) {
        for (const VARIANT& element : ArrayElements<VARIANT>(array)) {
            if (SUCCEEDED(hr)) hr = WriteValue(stream, element, depth + 1);
        }
    } else {
        for (IUnknown* object : ArrayElements<IUnknown*>(array)) {
            // Borrows the pointer without a reference, so nothing is released here. Each object
            // gets its own type in the stream, which ReadValues compares with that of the array.
            VARIANT element{};
            element.vt = elementType;
            element.punkVal = object;
            if (SUCCEEDED(hr)) hr = WriteSingle(stream, element);
        }
    }
    return hr;
}

HRESULT WriteValue(IStream* stream, const VARIANT& value, int depth) {
    if (!(value.vt & VT_ARRAY)) return WriteSingle(stream, value);
    const VARTYPE elementType = value.vt & ~VT_ARRAY;
    // The outermost array has depth 0, so 32 levels pass and the next one is refused. Other flags
    // stay in elementType and make it unknown. This is checked before any byte of this array is
    // written.
    if (depth >= kDeepestNesting || !IsStoredElement(elementType)) return E_INVALIDARG;
    const ArrayElements<BYTE> elements(value.parray);
    if (FAILED(elements.Result())) return elements.Result();
    const auto count = static_cast<ULONG>(elements.size());
    HRESULT hr = WriteAll(stream, &value.vt, sizeof value.vt);
    if (SUCCEEDED(hr)) hr = WriteAll(stream, &count, sizeof count);
    return SUCCEEDED(hr) ? WriteElements(stream, value.parray, elementType, depth) : hr;
}

// --- Reading -------------------------------------------------------------------------------------------

HRESULT ReadObject(IStream* stream, VARTYPE type, std::span<const CLSID> allowed, CComVariant* value) {
    void* object = nullptr;
    const IID& iid = type == VT_DISPATCH ? __uuidof(IDispatch) : __uuidof(IUnknown);
    const HRESULT hr = OleLoadFromStream(stream, iid, &object, allowed);
    if (hr == E_ACCESSDENIED) return E_FAIL;
    // A class that is not registered does not fail the read: the value gets its type and whatever
    // pointer the call left, null at the start.
    if (FAILED(hr) && hr != REGDB_E_CLASSNOTREG) return hr;
    // Hands the loaded reference to value without another AddRef.
    value->punkVal = static_cast<IUnknown*>(object);
    value->vt = type;
    return S_OK;
}

// What follows the type of any value but an array; a byte array in its text form counts as single.
HRESULT ReadSingle(IStream* stream, VARTYPE type, std::span<const CLSID> allowed, CComVariant* value) {
    if (const ULONG size = PlainSize(type)) {
        // The bytes go straight into the union. The type is set only once they are all there, so
        // value, which comes in empty, stays empty after a failure.
        const HRESULT hr = ReadAll(stream, &value->bVal, size);
        if (SUCCEEDED(hr)) value->vt = type;
        return hr;
    }
    if (IsObject(type)) return ReadObject(stream, type, allowed, value);

    BSTR text = nullptr;
    const HRESULT hr = ReadBstrFromStream(stream, &text, kLongestText);
    if (FAILED(hr)) return hr;
    // The value owns the text before the conversion starts and frees it if that fails.
    value->vt = VT_BSTR;
    value->bstrVal = text;
    // VT_EMPTY was written with a text record like other types, so the record has to be read
    // before it is dropped. Otherwise the next value would start in the wrong place.
    return type == VT_EMPTY ? value->Clear() : FdtVariantChangeType(value, value, type, kStreamLocale);
}

// Measures by seeking to the end and back, so the stream must be seekable. A position beyond the
// end counts as 0 bytes left instead of wrapping around to a huge number.
HRESULT BytesLeft(IStream* stream, ULONGLONG* left) {
    ULARGE_INTEGER position{}, end{};
    HRESULT hr = stream->Seek({0}, STREAM_SEEK_CUR, &position);
    if (SUCCEEDED(hr)) hr = stream->Seek({0}, STREAM_SEEK_END, &end);
    if (FAILED(hr)) return hr;
    *left = end.QuadPart - std::min(end.QuadPart, position.QuadPart);
    return stream->Seek({static_cast<LONGLONG>(position.QuadPart)}, STREAM_SEEK_SET, nullptr);
}

// Reads values with their arrays. A damaged stream may ask for anything, so no array is made whose elements
// cannot all follow.
class ArrayReader {
public:
    ArrayReader(IStream* stream, std::span<const CLSID> allowed) : m_stream(stream), m_allowed(allowed) {}

    HRESULT Read(CComVariant* value) {
        VARTYPE type = VT_EMPTY;
        const HRESULT hr = ReadAll(m_stream, &type, sizeof type);
        if (FAILED(hr)) return hr;
        return type & VT_ARRAY ? ReadArray(type & ~VT_ARRAY, value)
                               : ReadSingle(m_stream, type, m_allowed, value);
    }

private:
    // A lower bound that holds for each kind: a text record takes at least 4 bytes, a nested value
    // at least the 2 of its type.
    static constexpr ULONG kLeastElement = sizeof(VARTYPE);  // of those that are no plain bytes

    HRESULT ReadArray(VARTYPE elementType, CComVariant* value) {
        if (!IsStoredElement(elementType)) return E_INVALIDARG;
        ULONG count = 0;
        ULONGLONG left = 0;
        HRESULT hr = ReadAll(m_stream, &count, sizeof count);
        if (SUCCEEDED(hr)) hr = BytesLeft(m_stream, &left);
        if (FAILED(hr)) return hr;
        const ULONG size = PlainSize(elementType);
        // Computed in 64 bits, as count may be any 32-bit number. 1000 values of VT_R8 need 8000
        // bytes; with 500 left the read fails before memory is taken. The limit of INT32_MAX also
        // keeps count * size below within a ULONG.
        const ULONGLONG needed = ULONGLONG{count} * (size ? size : kLeastElement);
        if (m_depth >= kDeepestNesting || needed + m_promised > left || needed > INT32_MAX) return E_FAIL;

        value->parray = SafeArrayCreateVector(elementType, 0, count);
        if (!value->parray) return E_OUTOFMEMORY;
        // From here on value owns the array and destroys it with the elements read so far if a
        // later one fails.
        value->vt = VT_ARRAY | elementType;
        if (size) return ReadAll(m_stream, ArrayElements<BYTE>(value->parray).begin(), count * size);
        return elementType == VT_BSTR ? ReadTexts(value->parray) : ReadValues(value->parray, elementType);
    }

    HRESULT ReadTexts(SAFEARRAY* array) {
        HRESULT hr = S_OK;
        // A reference, so that each text lands in the array's own slot.
        for (BSTR& text : ArrayElements<BSTR>(array)) {
            if (SUCCEEDED(hr)) hr = ReadBstrFromStream(m_stream, &text, kLongestText);
        }
        return hr;
    }

    HRESULT ReadValues(SAFEARRAY* array, VARTYPE elementType) {
        // Two views of the same memory. Only the one that fits elementType may be used: variants
        // for VT_VARIANT, objects for the two interface types. The number of elements is the same
        // in both.
        const ArrayElements<VARIANT> variants(array);
        const ArrayElements<IUnknown*> objects(array);
        const ULONGLONG promisedBefore = m_promised;
        ++m_depth;
        HRESULT hr = S_OK;
        for (std::size_t i = 0; i < variants.size() && SUCCEEDED(hr); ++i) {
            // Keeps a nested array from claiming bytes that its later siblings need. With 3
            // elements the first must leave (3 - 0 - 1) * 2 = 4 bytes, the last none, each on top
            // of what the outer arrays have promised.
            m_promised = promisedBefore + (variants.size() - i - 1) * kLeastElement;
            CComVariant element;
            hr = Read(&element);
            if (FAILED(hr)) break;
            if (elementType == VT_VARIANT) {
                hr = element.Detach(&variants[i]);
            } else if (element.vt == elementType) {
                // Moves the reference into the empty slot; element keeps null and releases
                // nothing.
                std::swap(objects[i], element.punkVal);
            } else {
                hr = E_INVALIDARG;
            }
        }
        // Reached after a failure too, since the loop is left by break and not by return.
        --m_depth;
        m_promised = promisedBefore;
        return hr;
    }

    IStream* m_stream;
    std::span<const CLSID> m_allowed;
    int m_depth = 0;
    ULONGLONG m_promised = 0;  // bytes that the elements still to come take at least
};

}  // namespace

HRESULT CFdtVariant::WriteToStream(IStream* stream) const {
    if (!stream) return E_INVALIDARG;
    if (vt != (VT_ARRAY | VT_UI1)) return WriteSingle(stream, *this);
    CComBSTR hex;
    // Converted before the type is written, so a failure here leaves the stream untouched.
    HRESULT hr = ByteArrayToHexString(this, &hex, false);
    if (SUCCEEDED(hr)) hr = WriteAll(stream, &vt, sizeof vt);
    return SUCCEEDED(hr) ? WriteText(stream, hex) : hr;
}

HRESULT CFdtVariant::ReadFromStream(IStream* stream, std::span<const CLSID> allowedClasses) {
    if (!stream) return E_INVALIDARG;
    // The old value is gone even if reading fails. Unlike ReadVariantFromStream, this does not
    // move the stream back.
    Clear();
    VARTYPE type = VT_EMPTY;
    HRESULT hr = ReadAll(stream, &type, sizeof type);
    if (SUCCEEDED(hr)) hr = ReadSingle(stream, type, allowedClasses, this);
    if (FAILED(hr)) Clear();
    return hr;
}

HRESULT WriteVariantToStream(IStream* stream, const VARIANT& value) {
    return stream ? WriteValue(stream, value, 0) : E_INVALIDARG;
}

HRESULT ReadVariantFromStream(IStream* stream, VARIANT* value, std::span<const CLSID> allowedClasses) {
    if (!stream || !value) return E_INVALIDARG;
    ULARGE_INTEGER start{};
    HRESULT hr = VariantClear(value);
    if (SUCCEEDED(hr)) hr = stream->Seek({0}, STREAM_SEEK_CUR, &start);
    if (FAILED(hr)) return hr;
    // Reads into a variable of its own, so value stays empty when only part of an array arrived.
    CComVariant read;
    hr = ArrayReader(stream, allowedClasses).Read(&read);
    if (SUCCEEDED(hr)) return read.Detach(value);
    // The result of the seek is dropped; the caller gets the error of the read.
    stream->Seek({static_cast<LONGLONG>(start.QuadPart)}, STREAM_SEEK_SET, nullptr);
    return hr;
}
