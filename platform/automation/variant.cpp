#include "platform/automation/variant.h"

#include "platform/automation/raw_values.h"
#include "platform/automation/safearray.h"

void VariantInit(VARIANT* value) {
    *value = VARIANT{};
}

HRESULT VariantClear(VARIANT* value) {
    if (!value) return E_INVALIDARG;
    // Emptied first: while it ends, an object may look at the place where it stood.
    VARIANT old = *value;
    VariantInit(value);
    if (old.vt <= VT_NULL || old.vt & VT_BYREF) return S_OK;

    HRESULT result = DISP_E_BADVARTYPE;
    if (old.vt & VT_ARRAY) {
        result = SafeArrayDestroy(old.parray);
    } else if (const RawType* type = FindRawType(old.vt); type && type->kind != RawKind::Variant) {
        result = FreeRawValue(*type, RawValueOf(&old));
    }
    if (FAILED(result)) *value = old;
    return result;
}

HRESULT VariantCopy(VARIANT* target, const VARIANT* source) {
    if (!target || !source) return E_INVALIDARG;
    if (target == source) return S_OK;

    VARIANT copy{};
    if (source->vt & VT_BYREF || source->vt <= VT_NULL) {
        copy = *source;
    } else if (source->vt & VT_ARRAY) {
        HRESULT result = SafeArrayCopy(source->parray, &copy.parray);
        if (FAILED(result)) return result;
    } else {
        const RawType* type = FindRawType(source->vt);
        if (!type || type->kind == RawKind::Variant) return DISP_E_BADVARTYPE;
        HRESULT result = CopyRawValue(*type, RawValueOf(&copy), RawValueOf(source));
        if (FAILED(result)) return result;
    }
    copy.vt = source->vt;

    HRESULT result = VariantClear(target);
    if (FAILED(result)) {
        VariantClear(&copy);
        return result;
    }
    *target = copy;
    return S_OK;
}
