#include "toolkit/include/qoFDT_VariantConversion.h"

#include <algorithm>

#include "toolkit/values/qoFDT_DeviceBytes.h"

namespace {

constexpr USHORT kKnownFlags = 0x1F;

// Types between which single values and array elements convert.
bool IsElementType(VARTYPE type) {
    return (type >= VT_I2 && type <= VT_DISPATCH) || type == VT_BOOL || type == VT_DECIMAL ||
           (type >= VT_I1 && type <= VT_UI4);
}

// Types for which an empty text means 0.
bool IsNumberType(VARTYPE type) {
    return (type >= VT_I2 && type <= VT_DATE) || type == VT_BOOL || (type >= VT_I1 && type <= VT_UINT);
}

HRESULT MoveArrayTo(VARIANT* dest, SAFEARRAY* array, VARTYPE elementType) {
    if (!array) return E_OUTOFMEMORY;
    CComVariant result;
    result.vt = VT_ARRAY | elementType;
    result.parray = array;
    return result.Detach(dest);
}

// Only whole numbers: the platform's own conversion would round.
HRESULT DecimalToInteger(VARIANT* dest, const DECIMAL& decimal, VARTYPE type) {
    const bool isNegative = decimal.sign && decimal.Lo64;
    const ULONGLONG limit =
        type == VT_UI8 ? (isNegative ? 0 : UINT64_MAX) : ULONGLONG{INT64_MAX} + (isNegative ? 1 : 0);
    if (decimal.scale || decimal.Hi32 || decimal.Lo64 > limit) return DISP_E_OVERFLOW;
    CComVariant result(isNegative ? 0 - decimal.Lo64 : decimal.Lo64);
    result.vt = type;
    return result.Detach(dest);
}

std::vector<SAFEARRAYBOUND> BoundsOf(const SAFEARRAY* array) {
    std::vector<SAFEARRAYBOUND> bounds(SafeArrayGetDim(array));
    for (UINT i = 0; i < bounds.size(); ++i) {
        LONG upper = -1;
        SafeArrayGetLBound(array, i + 1, &bounds[i].lLbound);
        SafeArrayGetUBound(array, i + 1, &upper);
        bounds[i].cElements = static_cast<ULONG>(LONGLONG{upper} - bounds[i].lLbound + 1);
    }
    return bounds;
}

std::size_t CountElements(const std::vector<SAFEARRAYBOUND>& bounds) {
    std::size_t count = bounds.empty() ? 0 : 1;
    for (const SAFEARRAYBOUND& bound : bounds) count *= bound.cElements;
    return count;
}

HRESULT FirstElement(VARIANT* dest, SAFEARRAY* array, VARTYPE type, LCID lcid, USHORT flags) {
    if (!IsElementType(type)) return DISP_E_TYPEMISMATCH;
    if (!array) return E_POINTER;
    if (SafeArrayGetDim(array) == 0) return E_INVALIDARG;
    if (CountElements(BoundsOf(array)) == 0) return DISP_E_BADINDEX;

    VARTYPE elementType = VT_EMPTY;
    HRESULT hr = SafeArrayGetVartype(array, &elementType);
    void* data = nullptr;
    if (SUCCEEDED(hr)) hr = SafeArrayAccessData(array, &data);
    if (FAILED(hr)) return hr;
    CComVariant result;
    hr = ConvertRawValue(data, &result.bVal, elementType, type, lcid, flags);
    SafeArrayUnaccessData(array);
    if (FAILED(hr)) return hr;
    result.vt = type;
    return result.Detach(dest);
}

// Both arrays have the same dimensions.
HRESULT ConvertElements(SAFEARRAY* target, VARTYPE targetType, SAFEARRAY* source, VARTYPE sourceType,
                        std::size_t count) {
    char *from = nullptr, *to = nullptr;
    HRESULT hr = SafeArrayAccessData(source, reinterpret_cast<void**>(&from));
    if (FAILED(hr)) return hr;
    hr = SafeArrayAccessData(target, reinterpret_cast<void**>(&to));
    if (SUCCEEDED(hr)) {
        const UINT fromSize = SafeArrayGetElemsize(source), toSize = SafeArrayGetElemsize(target);
        for (std::size_t i = 0; i < count && SUCCEEDED(hr); ++i) {
            hr = ConvertRawValue(from + i * fromSize, to + i * toSize, sourceType, targetType, 0, 0);
        }
        SafeArrayUnaccessData(target);
    }
    SafeArrayUnaccessData(source);
    return hr;
}

HRESULT ConvertSafeArray(VARIANT* dest, SAFEARRAY* source, VARTYPE elementType) {
    if (!source) return E_POINTER;
    VARTYPE sourceType = VT_EMPTY;
    HRESULT hr = SafeArrayGetVartype(source, &sourceType);
    if (FAILED(hr)) return hr;
    const auto bounds = BoundsOf(source);
    SAFEARRAY* target = SafeArrayCreate(elementType, static_cast<UINT>(bounds.size()), bounds.data());
    if (!target) return E_OUTOFMEMORY;
    hr = ConvertElements(target, elementType, source, sourceType, CountElements(bounds));
    if (SUCCEEDED(hr)) return MoveArrayTo(dest, target, elementType);
    SafeArrayDestroy(target);
    return hr;
}

HRESULT SingleElementArray(VARIANT* dest, const VARIANT& value, VARTYPE elementType, LCID lcid,
                           USHORT flags) {
    if (!IsElementType(value.vt)) return DISP_E_TYPEMISMATCH;
    SAFEARRAY* array = SafeArrayCreateVector(elementType, 0, 1);
    void* element = nullptr;
    if (!array) return E_OUTOFMEMORY;
    HRESULT hr = SafeArrayAccessData(array, &element);
    if (SUCCEEDED(hr)) {
        hr = ConvertRawValue(&value.bVal, element, value.vt, elementType, lcid, flags);
        SafeArrayUnaccessData(array);
    }
    if (FAILED(hr)) {
        SafeArrayDestroy(array);
        return hr;
    }
    return MoveArrayTo(dest, array, elementType);
}

HRESULT ChangeToArray(VARIANT* dest, const VARIANT& src, VARTYPE elementType, LCID lcid, USHORT flags) {
    if (src.vt == VT_EMPTY || src.vt == VT_NULL) {
        return MoveArrayTo(dest, SafeArrayCreateVector(elementType, 0, 0), elementType);
    }
    if (src.vt & VT_ARRAY) return ConvertSafeArray(dest, src.parray, elementType);
    return SingleElementArray(dest, src, elementType, lcid, flags);
}

}  // namespace

HRESULT FdtVariantChangeType(VARIANT* dest, const VARIANT* src, VARTYPE vt, LCID lcid, USHORT flags) {
    if (!dest || !src) return E_INVALIDARG;
    if (src->vt == vt) return dest == src ? S_OK : VariantCopy(dest, src);
    flags &= kKnownFlags;

    if (src->vt == VT_DECIMAL && (vt == VT_I8 || vt == VT_UI8))
        return DecimalToInteger(dest, src->decVal, vt);
    if (src->vt == VT_BSTR && SysStringLen(src->bstrVal) == 0) {
        if (IsNumberType(vt)) {
            const CComVariant zero(LONG{0});
            return VariantChangeType(dest, &zero, 0, vt);
        }
        if (vt == (VT_ARRAY | VT_VARIANT)) {
            return MoveArrayTo(dest, SafeArrayCreateVector(VT_VARIANT, 0, 0), VT_VARIANT);
        }
    }
    if (src->vt == (VT_ARRAY | VT_UI1) && vt == VT_BSTR) {
        CComVariant text(static_cast<const OLECHAR*>(nullptr));
        const HRESULT hr = ByteArrayToHexString(src, &text.bstrVal, false);
        return SUCCEEDED(hr) ? text.Detach(dest) : hr;
    }
    if (src->vt == VT_BSTR && vt == (VT_ARRAY | VT_UI1)) {
        return HexStringToByteArray(dest, src->bstrVal, true);
    }

    const HRESULT hr = VariantChangeTypeEx(dest, src, lcid, flags, vt);
    if (SUCCEEDED(hr)) return hr;
    if (vt & VT_ARRAY) return ChangeToArray(dest, *src, vt & ~VT_ARRAY, lcid, flags);
    if (src->vt & VT_ARRAY) return FirstElement(dest, src->parray, vt, lcid, flags);
    if (vt == VT_DATE) {
        CComVariant number;
        if (SUCCEEDED(VariantChangeTypeEx(&number, src, lcid, flags, VT_R8)) &&
            SUCCEEDED(VariantChangeTypeEx(dest, &number, lcid, flags, VT_DATE))) {
            return S_OK;
        }
    }
    return hr;
}

namespace {

CComBSTR PlainText(const VARIANT& value) {
    switch (value.vt) {
        case VT_EMPTY:
        case VT_NULL:
        case VT_VOID:
            return CComBSTR(u"");
        case VT_I1:
        case VT_I2:
        case VT_I4:
        case VT_I8:
        case VT_INT:
        case VT_UI1:
        case VT_UI2:
        case VT_UI4:
        case VT_UI8:
        case VT_UINT: {
            CComVariant text;
            if (FAILED(text.ChangeType(VT_BSTR, &value))) AtlThrow(E_OUTOFMEMORY);
            return CComBSTR(ViewOf(text.bstrVal));
        }
        case VT_R4:
            return CComBSTR(FormatText(u"%f", double{value.fltVal}));
        case VT_R8:
            return CComBSTR(FormatText(u"%f", value.dblVal));
        case VT_BSTR:
            return CComBSTR(ViewOf(value.bstrVal));
        case VT_ERROR:
            return CComBSTR(FormatText(u"0x%08X", value.scode));
        case VT_BOOL:
            return CComBSTR(value.boolVal == VARIANT_TRUE ? u"True" : u"False");
        case VT_ARRAY | VT_UI1: {
            CComBSTR hex;
            ByteArrayToHexString(&value, &hex, true);
            return hex;
        }
        default:
            return CComBSTR(u"...");
    }
}

}  // namespace

void VariantToString(const VARIANT* value, BSTR* text) {
    if (value && text) *text = PlainText(*value).Detach();
}

void VariantToAnsiString(const VARIANT* value, char* buffer, DWORD size) {
    if (!buffer) return;
    if (size == 0) size = 260;
    std::string text = value ? ToUtf8(PlainText(*value).View()) : std::string();
    if (text.size() >= size) text.clear();
    std::copy_n(text.c_str(), text.size() + 1, buffer);
}

LONG WholeNumberOf(const VARIANT& value) {
    CComVariant number;
    return value.vt != VT_EMPTY && SUCCEEDED(number.ChangeType(VT_I4, &value)) ? number.lVal : -1;
}
