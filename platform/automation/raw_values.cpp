#include "platform/automation/raw_values.h"

#include <utility>

#include "platform/com/unknown.h"

namespace {

constexpr RawType rawTypes[] = {
    {VT_I1, 1, RawKind::Plain},
    {VT_UI1, 1, RawKind::Plain},
    {VT_I2, 2, RawKind::Plain},
    {VT_UI2, 2, RawKind::Plain},
    {VT_I4, 4, RawKind::Plain},
    {VT_UI4, 4, RawKind::Plain},
    {VT_I8, 8, RawKind::Plain},
    {VT_UI8, 8, RawKind::Plain},
    {VT_INT, 4, RawKind::Plain},
    {VT_UINT, 4, RawKind::Plain},
    {VT_R4, 4, RawKind::Plain},
    {VT_R8, 8, RawKind::Plain},
    {VT_CY, 8, RawKind::Plain},
    {VT_DATE, 8, RawKind::Plain},
    {VT_BOOL, 2, RawKind::Plain},
    {VT_ERROR, 4, RawKind::Plain},
    {VT_DECIMAL, 16, RawKind::Plain},
    {VT_BSTR, sizeof(BSTR), RawKind::Text},
    {VT_UNKNOWN, sizeof(void*), RawKind::Object},
    {VT_DISPATCH, sizeof(void*), RawKind::Object},
    {VT_VARIANT, sizeof(VARIANT), RawKind::Variant},
};

// The place may hold any interface pointer; each starts with the slots of IUnknown.
IUnknown* ObjectAt(const void* place) {
    IUnknown* object;
    std::memcpy(&object, place, sizeof object);
    return object;
}

}  // namespace

const RawType* FindRawType(VARTYPE type) {
    for (const RawType& row : rawTypes) {
        if (row.type == type) return &row;
    }
    return nullptr;
}

HRESULT CopyRawValue(const RawType& type, void* target, const void* source) {
    switch (type.kind) {
        case RawKind::Plain:
            std::memcpy(target, source, type.size);
            return S_OK;
        case RawKind::Text: {
            BSTR text = *static_cast<const BSTR*>(source);
            BSTR copy =
                text ? SysAllocStringByteLen(reinterpret_cast<const char*>(text), SysStringByteLen(text))
                     : nullptr;
            if (text && !copy) return E_OUTOFMEMORY;
            *static_cast<BSTR*>(target) = copy;
            return S_OK;
        }
        case RawKind::Object:
            if (IUnknown* object = ObjectAt(source)) object->AddRef();
            std::memcpy(target, source, type.size);
            return S_OK;
        case RawKind::Variant: {
            VARIANT copy{};
            HRESULT result = VariantCopy(&copy, static_cast<const VARIANT*>(source));
            if (SUCCEEDED(result)) *static_cast<VARIANT*>(target) = copy;
            return result;
        }
    }
    return E_UNEXPECTED;
}

HRESULT FreeRawValue(const RawType& type, void* value) {
    switch (type.kind) {
        case RawKind::Plain:
            return S_OK;
        case RawKind::Text:
            SysFreeString(std::exchange(*static_cast<BSTR*>(value), nullptr));
            return S_OK;
        case RawKind::Object:
            if (IUnknown* object = ObjectAt(value)) {
                std::memset(value, 0, type.size);
                object->Release();
            }
            return S_OK;
        case RawKind::Variant:
            return VariantClear(static_cast<VARIANT*>(value));
    }
    return E_UNEXPECTED;
}
