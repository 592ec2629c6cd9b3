// Definitions of parameters become records.

#include "toolkit/parameters/ParamDictionary.h"

#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/StructuredValue.h"

namespace {

// VT_EMPTY and false when the text does not convert.
bool TextToVariantOfType(const std::string& text, VARTYPE type, SharedValue* value) {
    // The test is against VT_EMPTY and not against the wanted type, so a conversion that ends in
    // another type still counts as done. DoubleToVariantOfType is stricter and wants exactly the
    // type asked for.
    const CComVariant source(std::string_view{text});
    CComVariant converted;
    if (FAILED(FdtVariantChangeType(&converted, &source, type))) converted.Clear();
    const bool done = converted.vt != VT_EMPTY;
    *value = std::move(converted);
    return done;
}

bool DoubleToVariantOfType(double number, VARTYPE type, SharedValue* value) {
    const CComVariant source(number);
    CComVariant converted;
    const bool done = SUCCEEDED(FdtVariantChangeType(&converted, &source, type)) && converted.vt == type;
    *value = done ? SharedValue(std::move(converted)) : SharedValue();
    return done;
}

// A byte array starts with as many bytes as it must have at least. Without a least length it is as it was
// given.
void ResizeToMinimum(ParInfo* info) {
    // The least value is read as a VT_UI4 length. That holds because ValidateParamDefinition has
    // converted the limits of arrays to VT_UI4 and ConvertTexts calls this after a valid
    // definition only.
    if (!(info->m_vValue->vt & VT_ARRAY) || !info->m_vValue->parray || !info->m_vMinValue->ulVal) return;
    CComVariant value(info->m_vValue);
    // The lower bound of the array is kept, so its elements keep their indexes. The new count is
    // exactly the least length: with a minimum of 4, a value of 2 bytes grows to 4, and one of 6
    // bytes is cut to 4.
    SAFEARRAYBOUND bound{info->m_vMinValue->ulVal, 0};
    HRESULT result = SafeArrayGetLBound(value.parray, 1, &bound.lLbound);
    if (SUCCEEDED(result)) result = SafeArrayRedim(value.parray, &bound);
    if (FAILED(result)) AtlThrow(result);
    info->m_vValue = std::move(value);
}

// For arrays the limits are lengths, so they are first converted to VT_UI4. If that fails, both
// are converted to the data type instead, but the definition stays invalid. Default and value are
// converted in either case, before the results are joined, so one bad text does not leave the
// other columns unfilled.
bool ValidateParamDefinition(ParInfo* info, const ParamDictionary::Texts& texts) {
    const VARTYPE type = info->m_vtDataType;
    bool valid = false;
    if (type & VT_ARRAY) {
        valid = TextToVariantOfType(texts.min, VT_UI4, &info->m_vMinValue) &&
                TextToVariantOfType(texts.max, VT_UI4, &info->m_vMaxValue);
    }
    if (!valid) {
        const bool minimum = TextToVariantOfType(texts.min, type, &info->m_vMinValue);
        const bool maximum = TextToVariantOfType(texts.max, type, &info->m_vMaxValue);
        valid = minimum && maximum && !(type & VT_ARRAY);
    }
    const bool defaultValue = TextToVariantOfType(texts.defaultValue, type, &info->m_vDefaultValue);
    const bool value = TextToVariantOfType(texts.value, type, &info->m_vValue);
    return valid && defaultValue && value;
}

// Equal limits mean that there is no range: 0 and 0 with a value of 7 pass. With 0 and 100 a
// default of 50 passes, but a value of 120 makes the result false. The comparison uses the numbers
// as given, not as converted, so rounding to the data type plays no part.
bool ValidateParamRange(ParInfo* info, const ParamDictionary::Numbers& numbers) {
    const VARTYPE type = info->m_vtDataType;
    const bool minimum = DoubleToVariantOfType(numbers.min, type, &info->m_vMinValue);
    const bool maximum = DoubleToVariantOfType(numbers.max, type, &info->m_vMaxValue);
    const bool defaultValue = DoubleToVariantOfType(numbers.defaultValue, type, &info->m_vDefaultValue);
    const bool value = DoubleToVariantOfType(numbers.value, type, &info->m_vValue);
    const auto inRange = [&](double number) { return numbers.min <= number && number <= numbers.max; };
    const bool hasRange = numbers.min != numbers.max;
    return minimum && maximum && defaultValue && value &&
           (!hasRange || (inRange(numbers.defaultValue) && inRange(numbers.value)));
}

// An empty value becomes the type's zero here.
void ConvertOrClear(SharedValue* value, VARTYPE type) {
    CComVariant converted;
    if (FAILED(converted.ChangeType(type, value->Get()))) converted.Clear();
    *value = std::move(converted);
}

// Limits that do not convert keep their type: those of texts and byte arrays are lengths.
void ConvertOrKeep(SharedValue* value, VARTYPE type) {
    CComVariant converted;
    if (SUCCEEDED(converted.ChangeType(type, value->Get()))) *value = std::move(converted);
}

// A fixed length in bytes whose first values are too short: so many zeros.
void FillWithZeros(ParamDictionary::Texts* values) {
    if (values->min != values->max) return;
    // Each byte takes two digits, so equal limits of "4" ask for 8 digits. If the value has just
    // 4, value and default both become "00000000", even if the default was long enough. The limits
    // are compared as texts before that, so "4" and "04" do not count as a fixed length.
    const std::size_t digits = 2 * std::size_t{ReadNumber<WORD>(values->min)};
    if (values->value.size() < digits || values->defaultValue.size() < digits)
        values->value = values->defaultValue = std::string(digits, '0');
}

void ConvertTexts(ParInfo* info, const ParamDictionary::Texts& values) {
    // A definition that does not convert is kept but locked. Its array is not resized, because its
    // least value need not be a length then.
    if (!ValidateParamDefinition(info, values))
        info->m_dwStatus |= PS_LOCKED;
    else if (info->m_vtDataType & VT_ARRAY)
        ResizeToMinimum(info);
}

CComBSTR LoadName(DWORD resource) {
    char name[256];
    LoadStringA(ThisModule().Instance(), resource, name, sizeof name);
    return CComBSTR(name);
}

}  // namespace

void ParamDictionary::AddStringParam(ParInfo info, Texts values) {
    // A text address leaves the first values as they were given. AddTransactionGroupParam has no
    // such exception and fills in zeros whatever the address is.
    if (info.m_vAddress->vt != VT_BSTR) FillWithZeros(&values);
    ConvertTexts(&info, values);
    Add(std::move(info));
}

void ParamDictionary::AddTransactionGroupParam(ParInfo info, Texts values) {
    FillWithZeros(&values);
    ConvertTexts(&info, values);
    CComVariant value;
    const CComVariant& structure = info.m_vTypeInformation;
    // The bytes are replaced by the structured value if there is a description as text and the
    // call returns exactly S_OK with a value. S_FALSE or an empty result keeps the plain bytes.
    if (info.m_vtDataType & VT_ARRAY && structure.vt == VT_BSTR &&
        InitStructuredParameterValue(*info.m_vValue.Get(), structure.bstrVal, &value) == S_OK &&
        value.vt != VT_EMPTY)
        info.m_vValue = std::move(value);
    Add(std::move(info));
}

void ParamDictionary::AddNumericParam(ParInfo info, const Numbers& values) {
    // A number outside its range does not keep the parameter out: it is added with PS_INVALID.
    if (!ValidateParamRange(&info, values)) info.m_dwStatus |= PS_INVALID;
    Add(std::move(info));
}

void ParamDictionary::AddEnumParam(ParInfo info, DWORD defaultValue, DWORD value) {
    info.m_vDefaultValue = CComVariant(defaultValue);
    info.m_vValue = CComVariant(value);
    Add(std::move(info));
}

// Last step for every kind of parameter. It brings the columns to their final types, fills in
// names and empty documents, notes references and hands the record to the collection.
void ParamDictionary::Add(ParInfo info) {
    if (info.m_vAddress->vt == VT_I4) {
        CComVariant address;
        const HRESULT result = address.ChangeType(VT_UI4, info.m_vAddress.Get());
        // The report names the parameter, which is added in spite of the failure. AddDefinitions
        // passes these reports on later, as the dictionary has no handler to report to while it is
        // filled.
        if (FAILED(result)) {
            m_reports.push_back(FormatText("Init parameter %s: address change type returns %d",
                                           ToUtf8(info.m_bsName.View()).c_str(), result));
        }
        info.m_vAddress = std::move(address);
    }

    // The display value starts as the default. It is copied before the default is converted, so it
    // needs its own conversion below.
    info.m_vDisplayValue = info.m_vDefaultValue;
    ConvertOrClear(&info.m_vValue, info.m_vtDataType);
    ConvertOrClear(&info.m_vDisplayValue, info.m_vtDataType);
    ConvertOrKeep(&info.m_vMinValue, info.m_vtDataType);
    ConvertOrKeep(&info.m_vMaxValue, info.m_vtDataType);
    ConvertOrClear(&info.m_vDefaultValue, info.m_vtDataType);
    // A name from the resources replaces one given in the record. This comes before the next line,
    // so that a missing text id takes the final name.
    if (info.m_dwNameResId) info.m_bsName = LoadName(info.m_dwNameResId);
    if (info.m_bsStrId.View().empty()) info.m_bsStrId = info.m_bsName;

    // Properties can be added to every parameter.
    static const SharedValue noText = CComVariant(static_cast<const OLECHAR*>(nullptr));
    // A null text has the type VT_BSTR, which GetPrivateProperty and PutPrivateProperty insist on.
    // With VT_EMPTY they would answer E_NOTIMPL and no property could be added.
    for (const auto document : {&ParInfo::m_vTypeInformation, &ParInfo::m_vPrivateProperties})
        if ((info.*document)->vt == VT_EMPTY) info.*document = noText;

    // The value of a reference is the number of its target. The pair is noted before the record is
    // moved into the collection, and AddDefinitions later makes partners of the two.
    if (info.m_wValueType == VALTYPE_REFERENCE) {
        CComVariant target;
        if (SUCCEEDED(target.ChangeType(VT_UI4, info.m_vValue.Get())))
            m_references.emplace_back(info.m_dwId, target.ulVal);
    }
    m_parameters.AddParameter(std::move(info));
}
