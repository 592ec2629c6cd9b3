// Is a value allowed for a parameter, and does it differ from the stored one?

#include <algorithm>

#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/IncomingValues.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"
#include "toolkit/values/qoFDT_HartEncoding.h"
#include "toolkit/values/qoFDT_NumberFormat.h"
#include "toolkit/values/qoFDT_TypeNames.h"
#include "toolkit/values/qoFDT_UnitConversion.h"

namespace {

constexpr VARTYPE byteArray = VT_ARRAY | VT_UI1;

// What only the data set lacks counts all the same: the connected device may have it.
bool IsLeftOut(DWORD status) {
    // Only a parameter that is locked and not readable is left out; locked together with readable
    // is still checked. For one left out, ValidateParameter returns the status unchanged and
    // SetValidateParameter stores nothing but reports success.
    return (status & (PS_LOCKED | PS_READABLE)) == PS_LOCKED;
}

// The value must be a VT_BSTR, which the caller checks first. With a maximum of 5 a text of 6
// passes and one of 7 does not; with a maximum of 6 a text of 7 fails. A maximum of 0 sets no
// limit.
bool ValidateParValueBstrLength(const ParInfo& info, const VARIANT& value) {
    const LONG maximum = LongestText(info);
    LONG length = static_cast<LONG>(SysStringLen(value.bstrVal));
    // Packed texts of an odd length fill their last byte.
    if (maximum % 2 == 1 && length == maximum + 1) length = maximum;
    return !maximum || length <= maximum;
}

// What the device lacks would reach it as a question mark.
bool HasCharactersOfDevice(const ParInfo& info, const VARIANT& value) {
    if (value.vt != VT_BSTR) return true;
    if (info.m_wValueType == VALTYPE_PACKED_ASCII) return hart::IsPackable(ViewOf(value.bstrVal));
    bool lost = false;
    // The encoded bytes are dropped; only the flag for lost characters is of interest.
    if (info.m_dwKind == 1) EncodeText(ViewOf(value.bstrVal), &lost);
    return !lost;
}

// Without limits, or with values that are no numbers, everything is in range.
bool IsInRange(const ParLimits& limits, VARTYPE type, const VARIANT& value) {
    // Equal limits mean that there are none, so 0 to 0 does not force the value to be 0.
    if (VariantValuesEqual(limits.minimum, limits.maximum)) return true;
    // As precise as the parameter: 0.7 as a double is more than 0.7 as a float.
    const auto toNumber = [&](const VARIANT& source, CComVariant* number) {
        const bool isFloat = type == VT_R4 && SUCCEEDED(FdtVariantChangeType(number, &source, VT_R4));
        return SUCCEEDED(FdtVariantChangeType(number, isFloat ? number : &source, VT_R8));
    };
    CComVariant number, minimum, maximum;
    if (!toNumber(value, &number) || !toNumber(limits.minimum, &minimum) ||
        !toNumber(limits.maximum, &maximum))
        return true;
    // Both limits belong to the range. A NaN fails both comparisons and is therefore out of range.
    return minimum.dblVal <= number.dblVal && number.dblVal <= maximum.dblVal;
}

// A failure means that the value could not be judged, for instance because the range is no array
// of texts or a conversion failed. A value that merely has no entry gives S_OK with valid set to
// false.
HRESULT ValidateEnumerationValue(const ParInfo& info, const VARIANT& value, bool* valid) {
    if (info.m_vEnumRange->vt != (VT_ARRAY | VT_BSTR)) return E_FAIL;
    CComVariant choice;
    HRESULT result = FdtVariantChangeType(&choice, &value, info.m_vtDataType);
    if (FAILED(result)) return result;
    // VARIANT_TRUE is -1, so a boolean is mapped by hand to 1 or 0 before the entry is looked up.
    if (choice.vt == VT_BOOL)
        choice = CComVariant(LONG{choice.boolVal != VARIANT_FALSE});
    else
        result = FdtVariantChangeType(&choice, &choice, VT_I4);
    if (FAILED(result)) return result;
    LONG index = 0;
    CComBSTR label;
    *valid = FindEnumEntryByValue(info.m_vEnumRange, choice.lVal, &index, &label);
    return S_OK;
}

HRESULT ValidateBitEnumerationValue(const ParInfo& info, const VARIANT& value, bool* valid) {
    CComVariant bits;
    HRESULT result = FdtVariantChangeType(&bits, &value, VT_UI4);
    if (FAILED(result)) return result;
    LONG count = 0;
    result = GetStringArrayCount(info.m_vEnumRange, &count);
    if (FAILED(result)) return result;
    DWORD known = 0;
    for (LONG index = 0; index < count; ++index) {
        LONG bit = 0;
        CComBSTR label;
        result = GetEnumEntryByIndex(info.m_vEnumRange, index, &bit, &label);
        if (FAILED(result)) return result;
        // Gathers the bits of all entries. Entries 1, 2 and 8 give 11: the value 9 is then valid,
        // 12 is not because of its bit 4, and 0 passes whatever the entries are.
        known |= static_cast<DWORD>(bit);
    }
    *valid = (bits.ulVal & ~known) == 0;
    return S_OK;
}

}  // namespace

// The maximum of a text is its greatest length; one that is no number sets no limit.
LONG LongestText(const ParInfo& info) {
    const VARIANT& maximum = info.m_vMaxValue;
    return maximum.vt == VT_BSTR ? std::max(WholeNumberOf(maximum), LONG{0}) : 0;
}

// The limits are stored for the default unit of the unit parameter and are returned for its
// present one: 0 to 10 in metres becomes 0 to 1000 when the unit stands at centimetres. The record
// itself is not changed. Without a unit parameter, or when its unit is still the default, they
// come back as stored.
ParLimits LimitsOf(IqoFdtParameterHandler4* dtm, const ParInfo& info) {
    ParLimits limits{info.m_vMinValue, info.m_vMaxValue};
    ParInfo unit;
    if (info.m_vUnit->vt != VT_UI4 || VariantValuesEqual(limits.minimum, limits.maximum) ||
        FAILED(dtm->GetParamAttributes(info.m_vUnit->ulVal, PA_VALUE | PA_DEFAULT, &unit)))
        return limits;
    const LONG defined = WholeNumberOf(unit.m_vDefaultValue), present = WholeNumberOf(unit.m_vValue);
    if (defined < 0 || present < 0 || defined == present) return limits;
    // Each limit is converted on its own, and one that is no number or cannot be converted stays
    // as it was.
    for (CComVariant* limit : {&limits.minimum, &limits.maximum}) {
        CComVariant number;
        if (SUCCEEDED(FdtVariantChangeType(&number, limit, VT_R4)) &&
            SUCCEEDED(ConvertUnit(static_cast<DWORD>(defined), static_cast<DWORD>(present), number.fltVal,
                                  &number.fltVal)))
            FdtVariantChangeType(limit, &number, info.m_vtDataType);
    }
    return limits;
}

// The type information may name a narrower type than the record's.
bool CqoFDT_ParameterHandlerImpl::ValidateParValueDatatype(const ParInfo& info, const VARIANT& value) {
    constexpr UINT shortestDocument = 6;
    const VARIANT& document = info.m_vTypeInformation;
    if (document.vt != VT_BSTR || SysStringLen(document.bstrVal) < shortestDocument) return true;
    CComBSTR name;
    if (FAILED(GetTypeInfoSimpleAttributeValue(CFdtVariant(info.m_dwId), u"type", &name))) return true;
    VARTYPE type = VT_EMPTY;
    StringToVarType(name, &type);
    CComVariant converted;
    // The conversion is only tried and its result dropped. A type name that yields no type falls
    // back to the record's data type.
    return SUCCEEDED(FdtVariantChangeType(&converted, &value, type == VT_EMPTY ? info.m_vtDataType : type));
}

// The result tells whether the value could be judged, and valid holds the verdict; valid counts
// only after success.
HRESULT CqoFDT_ParameterHandlerImpl::ValidateValue(const ParInfo& info, const VARIANT& value, bool* valid) {
    switch (info.m_wValueType) {
        case VALTYPE_ENUMERATION:
            return ValidateEnumerationValue(info, value, valid);
        case VALTYPE_BITENUMERATION:
            return ValidateBitEnumerationValue(info, value, valid);
        case VALTYPE_DEFAULT:
        case VALTYPE_PACKED_ASCII:
        case VALTYPE_COBID:
            break;
        default:
            return E_FAIL;
    }
    const VARTYPE type = info.m_vtDataType;
    // These types skip the range. For a text the maximum is a length, which must not be compared
    // with its content.
    const bool isPlain = type == VT_BSTR || type == VT_BOOL || type == byteArray;
    *valid = value.vt != VT_EMPTY &&
             (type != VT_BSTR || value.vt != VT_BSTR || ValidateParValueBstrLength(info, value)) &&
             HasCharactersOfDevice(info, value) && ValidateParValueDatatype(info, value) &&
             (isPlain || IsInRange(LimitsOf(this, info), info.m_vtDataType, value));
    return S_OK;
}

bool CqoFDT_ParameterHandlerImpl::EqualsStored(const ParInfo& info, const VARIANT& value) {
    return LooksEqual(value, info.m_vValue, info.m_vtDataType, GetLocale());
}

// Stores nothing: it works out the status that the parameter would have with this value. A failure
// before the record is read leaves PS_LOCKED. For kind 0 an equal value does not clear a
// PS_MODIFIED that is already there.
HRESULT CqoFDT_ParameterHandlerImpl::ValidateParameter(VARIANT id, VARIANT value, DWORD* status) {
    if (!status) return E_INVALIDARG;
    *status = PS_LOCKED;
    return ForParameter(id, [&](DWORD number) {
        ParInfo info;
        HRESULT result = m_parameters.GetItemById(number, &info);
        if (FAILED(result)) return result;
        *status = info.m_dwStatus;
        if (IsLeftOut(info.m_dwStatus)) return S_OK;
        bool valid = false;
        result = ValidateValue(info, value, &valid);
        if (FAILED(result)) return result;
        *status = valid ? *status & ~PS_INVALID : *status | PS_INVALID;
        // What nobody has told becomes a setting when somebody enters it, also when it looks the same.
        if (info.m_dwStatus & PS_NOT_TOLD || !EqualsStored(info, value))
            *status |= PS_MODIFIED;
        else if (info.m_dwKind != 0)
            *status &= ~PS_MODIFIED;
        return S_OK;
    });
}

// Success says that the value was taken or the parameter left out, not that the value is valid: an
// invalid one is passed on too, with PS_INVALID in its status. The status is set before the value,
// and if that step fails the value is not touched.
HRESULT CqoFDT_ParameterHandlerImpl::SetValidateParameter(VARIANT id, VARIANT value, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return ForParameter(id, [&](DWORD number) {
        ParInfo info;
        HRESULT result = ValidateParameter(CFdtVariant(number), value, &info.m_dwStatus);
        if (FAILED(result)) return result;
        if (!IsLeftOut(info.m_dwStatus)) {
            const ParInfo* own = m_parameters.Find(number);
            if (own && own->m_dwKind == 0) info.m_dwStatus &= ~PS_MODIFIED;
            result = m_parameters.SetParamAttributes(number, PA_STATUS, info);
            if (SUCCEEDED(result)) result = SetParameterValue(CFdtVariant(number), value);
            if (FAILED(result)) return result;
        }
        *success = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::SetParameterStatus(DWORD id, DWORD bits) {
    const ParInfo* info = m_parameters.FindHolder(id, PA_VALUE);
    if (!info) return E_INVALIDARG;
    // A holder of its own keeps the value alive through the calls below, whatever happens to the
    // record that info points to.
    const SharedValue value = info->m_vValue;
    DWORD checked = 0;
    const HRESULT result = ValidateParameter(CFdtVariant(id), value, &checked);
    // The bits act as a mask: if only PS_INVALID is asked for, a PS_MODIFIED found by the check is
    // not passed on.
    return SUCCEEDED(result) ? ChangeStatus(id, bits, checked & bits) : result;
}
