#include "platform/automation/safearray.h"

#include <algorithm>
#include <atomic>
#include <limits>
#include <memory>
#include <new>
#include <vector>

#include "platform/automation/raw_values.h"

struct SAFEARRAY {
    const RawType& type;
    std::vector<SAFEARRAYBOUND> bounds;  // first dimension first
    std::vector<BYTE> data;
    std::atomic<int> accesses = 0;  // several threads may read an array that never changes

    std::size_t Elements() const { return data.size() / type.size; }
    void* Element(std::size_t position) { return data.data() + position * type.size; }
    const void* Element(std::size_t position) const { return data.data() + position * type.size; }
};

namespace {

// The bytes that the bounds take, or nothing when they are too many: sizes are 31-bit numbers.
bool ByteSize(const RawType& type, const std::vector<SAFEARRAYBOUND>& bounds, std::size_t& size) {
    constexpr std::uint64_t limit = std::numeric_limits<std::int32_t>::max();
    std::uint64_t bytes = type.size;
    for (const SAFEARRAYBOUND& bound : bounds) {
        if (bound.lLbound + std::int64_t{bound.cElements} - 1 > std::numeric_limits<LONG>::max())
            return false;
        bytes *= bound.cElements;
        if (bytes > limit) return false;
    }
    size = static_cast<std::size_t>(bytes);
    return true;
}

// Frees the elements from a position on; stops at one that is still accessed.
HRESULT FreeElements(SAFEARRAY& array, std::size_t from) {
    if (array.type.kind == RawKind::Plain) return S_OK;
    for (std::size_t i = from; i < array.Elements(); ++i) {
        HRESULT result = FreeRawValue(array.type, array.Element(i));
        if (FAILED(result)) return result;
    }
    return S_OK;
}

// Which element the indices mean.
HRESULT Locate(const SAFEARRAY* array, const LONG* indices, std::size_t& position) {
    if (!array || !indices) return E_INVALIDARG;
    std::size_t stride = 1;
    position = 0;
    for (std::size_t i = 0; i < array->bounds.size(); ++i) {
        const SAFEARRAYBOUND& bound = array->bounds[i];
        std::int64_t offset = std::int64_t{indices[i]} - bound.lLbound;
        if (offset < 0 || offset >= bound.cElements) return DISP_E_BADINDEX;
        position += static_cast<std::size_t>(offset) * stride;
        stride *= bound.cElements;
    }
    return S_OK;
}

const SAFEARRAYBOUND* BoundOf(const SAFEARRAY* array, UINT dimension) {
    return dimension >= 1 && dimension <= array->bounds.size() ? &array->bounds[dimension - 1] : nullptr;
}

}  // namespace

SAFEARRAY* SafeArrayCreate(VARTYPE type, UINT dimensions, const SAFEARRAYBOUND* bounds) try {
    const RawType* rawType = FindRawType(type);
    if (!rawType || dimensions == 0 || !bounds) return nullptr;
    std::unique_ptr<SAFEARRAY> array(new SAFEARRAY{*rawType, {bounds, bounds + dimensions}, {}});
    std::size_t size = 0;
    if (!ByteSize(*rawType, array->bounds, size)) return nullptr;
    array->data.reserve(std::max<std::size_t>(size, 1));  // so that even an empty array has an address
    array->data.resize(size);
    return array.release();
} catch (const std::exception&) {
    return nullptr;
}

SAFEARRAY* SafeArrayCreateVector(VARTYPE type, LONG lowerBound, ULONG elements) {
    SAFEARRAYBOUND bound{elements, lowerBound};
    return SafeArrayCreate(type, 1, &bound);
}

HRESULT SafeArrayDestroy(SAFEARRAY* array) {
    if (!array) return S_OK;
    if (array->accesses) return DISP_E_ARRAYISLOCKED;
    HRESULT result = FreeElements(*array, 0);
    if (SUCCEEDED(result)) delete array;
    return result;
}

HRESULT SafeArrayCopy(const SAFEARRAY* array, SAFEARRAY** copy) {
    if (!copy) return E_INVALIDARG;
    *copy = nullptr;
    if (!array) return S_OK;
    SAFEARRAY* made =
        SafeArrayCreate(array->type.type, static_cast<UINT>(array->bounds.size()), array->bounds.data());
    if (!made) return E_OUTOFMEMORY;
    if (array->type.kind == RawKind::Plain) {
        made->data = array->data;
    } else {
        for (std::size_t i = 0; i < array->Elements(); ++i) {
            HRESULT result = CopyRawValue(array->type, made->Element(i), array->Element(i));
            if (FAILED(result)) {
                SafeArrayDestroy(made);
                return result;
            }
        }
    }
    *copy = made;
    return S_OK;
}

UINT SafeArrayGetDim(const SAFEARRAY* array) {
    return array ? static_cast<UINT>(array->bounds.size()) : 0;
}

UINT SafeArrayGetElemsize(const SAFEARRAY* array) {
    return array ? array->type.size : 0;
}

HRESULT SafeArrayGetVartype(const SAFEARRAY* array, VARTYPE* type) {
    if (!array || !type) return E_INVALIDARG;
    *type = array->type.type;
    return S_OK;
}

HRESULT SafeArrayGetLBound(const SAFEARRAY* array, UINT dimension, LONG* bound) {
    if (!array || !bound) return E_INVALIDARG;
    const SAFEARRAYBOUND* found = BoundOf(array, dimension);
    if (!found) return DISP_E_BADINDEX;
    *bound = found->lLbound;
    return S_OK;
}

HRESULT SafeArrayGetUBound(const SAFEARRAY* array, UINT dimension, LONG* bound) {
    if (!array || !bound) return E_INVALIDARG;
    const SAFEARRAYBOUND* found = BoundOf(array, dimension);
    if (!found) return DISP_E_BADINDEX;
    *bound = static_cast<LONG>(found->lLbound + std::int64_t{found->cElements} - 1);
    return S_OK;
}

HRESULT SafeArrayGetElement(const SAFEARRAY* array, const LONG* indices, void* value) {
    std::size_t position = 0;
    HRESULT result = Locate(array, indices, position);
    if (FAILED(result)) return result;
    if (!value) return E_INVALIDARG;
    return CopyRawValue(array->type, value, array->Element(position));
}

HRESULT SafeArrayPutElement(SAFEARRAY* array, const LONG* indices, const void* value) {
    std::size_t position = 0;
    HRESULT result = Locate(array, indices, position);
    if (FAILED(result)) return result;

    // Texts and objects are passed themselves, not their address.
    bool byPointer = array->type.kind == RawKind::Text || array->type.kind == RawKind::Object;
    const void* source = byPointer ? &value : value;
    if (!source) return E_INVALIDARG;
    // The new value is complete before the old one goes, which may be what it was copied from.
    alignas(VARIANT) BYTE copy[sizeof(VARIANT)] = {};
    result = CopyRawValue(array->type, copy, source);
    if (FAILED(result)) return result;
    void* element = array->Element(position);
    alignas(VARIANT) BYTE old[sizeof(VARIANT)];
    std::memcpy(old, element, array->type.size);
    std::memcpy(element, copy, array->type.size);
    return FreeRawValue(array->type, old);
}

HRESULT SafeArrayAccessData(SAFEARRAY* array, void** data) {
    if (!array || !data) return E_INVALIDARG;
    ++array->accesses;
    *data = array->data.data();
    return S_OK;
}

HRESULT SafeArrayUnaccessData(SAFEARRAY* array) {
    if (!array) return E_INVALIDARG;
    if (array->accesses == 0) return E_UNEXPECTED;
    --array->accesses;
    return S_OK;
}

HRESULT SafeArrayRedim(SAFEARRAY* array, const SAFEARRAYBOUND* bound) try {
    if (!array || !bound) return E_INVALIDARG;
    if (array->accesses) return DISP_E_ARRAYISLOCKED;
    std::vector<SAFEARRAYBOUND> bounds = array->bounds;
    bounds.back().cElements = bound->cElements;
    std::size_t size = 0;
    if (!ByteSize(array->type, bounds, size)) return E_OUTOFMEMORY;
    if (size < array->data.size()) {
        HRESULT result = FreeElements(*array, size / array->type.size);
        if (FAILED(result)) return result;
    }
    array->data.resize(size);
    array->bounds.swap(bounds);
    return S_OK;
} catch (const std::exception&) {
    return E_OUTOFMEMORY;
}
