#include "platform/automation/owners.h"

#include <utility>

#include "platform/automation/locale.h"
#include "platform/automation/raw_values.h"
#include "platform/automation/safearray.h"
#include "platform/system/text.h"

namespace {

// Checks the type given beside a number against those that share its member.
VARTYPE OneOf(VARTYPE type, std::initializer_list<VARTYPE> allowed) {
    for (VARTYPE candidate : allowed) {
        if (candidate == type) return type;
    }
    AtlThrow(E_INVALIDARG);
}

// Leaves the failure in the value and throws it.
void Require(HRESULT result, VARIANT* value) {
    if (SUCCEEDED(result)) return;
    VariantInit(value);
    value->vt = VT_ERROR;
    value->scode = result;
    AtlThrow(result);
}

}  // namespace

CComVariant::CComVariant(const VARIANT& source) : CComVariant() {
    Require(VariantCopy(this, &source), this);
}

CComVariant::CComVariant(CComVariant&& source) noexcept : VARIANT(source) {
    VariantInit(&source);
}

CComVariant::CComVariant(CHAR value) : CComVariant() {
    vt = VT_I1;
    cVal = value;
}

CComVariant::CComVariant(BYTE value) : CComVariant() {
    vt = VT_UI1;
    bVal = value;
}

CComVariant::CComVariant(SHORT value, VARTYPE type) : CComVariant() {
    vt = OneOf(type, {VT_I2, VT_BOOL});
    iVal = value;
}

CComVariant::CComVariant(USHORT value) : CComVariant() {
    vt = VT_UI2;
    uiVal = value;
}

CComVariant::CComVariant(LONG value, VARTYPE type) : CComVariant() {
    vt = OneOf(type, {VT_I4, VT_INT, VT_ERROR});
    lVal = value;
}

CComVariant::CComVariant(ULONG value, VARTYPE type) : CComVariant() {
    vt = OneOf(type, {VT_UI4, VT_UINT});
    ulVal = value;
}

CComVariant::CComVariant(LONGLONG value) : CComVariant() {
    vt = VT_I8;
    llVal = value;
}

CComVariant::CComVariant(ULONGLONG value) : CComVariant() {
    vt = VT_UI8;
    ullVal = value;
}

CComVariant::CComVariant(float value) : CComVariant() {
    vt = VT_R4;
    fltVal = value;
}

CComVariant::CComVariant(double value, VARTYPE type) : CComVariant() {
    vt = OneOf(type, {VT_R8, VT_DATE});
    dblVal = value;
}

CComVariant::CComVariant(const OLECHAR* text) : CComVariant() {
    bstrVal = CComBSTR(text).Detach();
    vt = VT_BSTR;
}

CComVariant::CComVariant(const CComBSTR& text) : CComVariant() {
    bstrVal = text.Copy();
    vt = VT_BSTR;
}

CComVariant::CComVariant(std::u16string_view text) : CComVariant() {
    bstrVal = CComBSTR(text).Detach();
    vt = VT_BSTR;
}

CComVariant::CComVariant(std::string_view utf8) : CComVariant(std::u16string_view(ToUtf16(utf8))) {}
CComVariant::CComVariant(const char* utf8) : CComVariant(CComBSTR(utf8)) {}

CComVariant::CComVariant(IUnknown* object) : CComVariant() {
    CopyRawValue(*FindRawType(VT_UNKNOWN), &punkVal, &object);
    vt = VT_UNKNOWN;
}

CComVariant::CComVariant(IDispatch* object) : CComVariant() {
    CopyRawValue(*FindRawType(VT_DISPATCH), &pdispVal, &object);
    vt = VT_DISPATCH;
}

CComVariant::CComVariant(const SAFEARRAY* array) : CComVariant() {
    VARTYPE type = VT_EMPTY;
    Require(SafeArrayGetVartype(array, &type), this);
    Require(SafeArrayCopy(array, &parray), this);
    vt = static_cast<VARTYPE>(VT_ARRAY | type);
}

CComVariant& CComVariant::operator=(const CComVariant& source) {
    HRESULT result = VariantCopy(this, &source);
    if (FAILED(result)) {
        VariantClear(this);
        Require(result, this);
    }
    return *this;
}

CComVariant& CComVariant::operator=(CComVariant&& source) noexcept {
    if (this != &source) {
        VARIANT taken = source;
        VariantInit(&source);
        VariantClear(this);
        static_cast<VARIANT&>(*this) = taken;
    }
    return *this;
}

HRESULT CComVariant::Attach(VARIANT* source) {
    if (!source) return E_INVALIDARG;
    if (source == this) return S_OK;
    HRESULT result = VariantClear(this);
    if (FAILED(result)) return result;
    static_cast<VARIANT&>(*this) = std::exchange(*source, VARIANT{});
    return S_OK;
}

HRESULT CComVariant::Detach(VARIANT* target) {
    if (!target) return E_INVALIDARG;
    if (target == this) return S_OK;
    HRESULT result = VariantClear(target);
    if (FAILED(result)) return result;
    *target = std::exchange(static_cast<VARIANT&>(*this), VARIANT{});
    return S_OK;
}

bool operator==(const CComVariant& a, const CComVariant& b) {
    return a.vt == b.vt && (a.vt == VT_NULL || VarCmp(&a, &b, LOCALE_USER_DEFAULT, 0) == VARCMP_EQ);
}
