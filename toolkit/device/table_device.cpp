// The data set as the tables see it, and how it becomes that of the device type that the frame chose.

#include "toolkit/include/TableDevice.h"

#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceDictionary.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/HartDate.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using namespace tables;

// The result of the call is not passed on; where nothing was put into the value, the caller gets
// VT_EMPTY. ShownValue uses the same emptiness to tell that there is no display value.
CComVariant TableDevice::StoredValue(DWORD id) const {
    CComVariant value;
    Parameters().GetParamValue(id, &value);
    return value;
}

CComVariant TableDevice::DisplayValue(DWORD id) const {
    ParInfo info;
    Parameters().GetParamAttributes(id, PA_DISPLAY_VALUE, &info);
    return info.m_vDisplayValue;
}

CComVariant TableDevice::ShownValue(DWORD id) const {
    CComVariant value = DisplayValue(id);
    return value.vt == VT_EMPTY ? StoredValue(id) : value;
}

DataSetView TableDevice::View() {
    return ViewDataSet(Device(), this);
}

const Variant* TableDevice::FindVariant() {
    return Device().RowOf(View().variant);
}

// The general check comes first and its refusal is final. Only a value that passed it, for a
// parameter shown as a HART date, is looked at again as a date.
HRESULT TableDevice::ValidateValue(const ParInfo& info, const VARIANT& value, bool* valid) {
    const HRESULT result = CqoFDT_OnlineParameterImpl::ValidateValue(info, value, valid);
    const DeviceDescription::Parameter* parameter = Device().Find(info.m_dwId);
    if (FAILED(result) || !*valid || !parameter || parameter->row->details.shown != Shown::HartDate)
        return result;
    // The value is brought to the parameter's own type before the date is judged; one that cannot
    // be converted counts as not valid, not as a failed call.
    CComVariant date;
    *valid = SUCCEEDED(FdtVariantChangeType(&date, &value, info.m_vtDataType)) && IsPossibleDate(date);
    return S_OK;
}

// --- Setup ----------------------------------------------------------------------------------------------

std::u16string TableDevice::DeviceTypeName() {
    CComBSTR element, name;
    CComPtr<IXMLDOMDocument2> document;
    GetDeviceTypeText(&element);
    if (TryCreateXmlDocument(element, &document))
        GetXmlNodeText(&name, document, u"/fdt:DtmDeviceType/fdt:VersionInformation/@name");
    return std::u16string(name.View());
}

// Finds the variant for the device type and writes its setup rows, then the names of choices, then
// the replaced addresses and relations, and last marks the start values that are left to the
// device. A new data set also gets the rows for first values, which in an existing one would
// overwrite what the user has.
void TableDevice::SetUpDataSet(bool isNew) {
    const std::u16string name = DeviceTypeName();
    const Variant* chosen = nullptr;
    for (const Variant& variant : Tables().variants) {
        const bool named = variant.deviceType && name == ToUtf16(variant.deviceType);
        // A variant with the matching name wins wherever it stands in the table. One without a
        // device type is the fallback and is taken only while nothing else is: in the order
        // unnamed, named, the second replaces the first; in the order named, unnamed, the first
        // stays.
        if (named || (!variant.deviceType && !chosen)) chosen = &variant;
    }
    if (!chosen) return;

    bool hasNewChoices = false;
    for (const Setup& row : chosen->setup) {
        if (row.column == Column::Connected || (row.column == Column::FirstValue && !isNew)) continue;
        // A row can stand for a run of neighbouring parameters: parameter 100 with count 3 sets
        // 100, 101 and 102.
        for (DWORD n = 0; n < row.count; ++n) ApplySetup(row, row.parameter + n);
        hasNewChoices |= row.column == Column::Choices;
    }
    // OnLanguageChanged ends with NameChoices too, so either way the device type's own names are
    // written last.
    if (hasNewChoices)
        OnLanguageChanged(GetLocale());  // their texts are the built-in ones
    else
        NameChoices();
    // The view is taken after the setup rows have been written, as it is formed from the data set
    // that they change.
    const DeviceDescription::ReplacedTexts& replaced = Device().ReplacedBy(View().variant);
    ParInfo info;
    for (const DeviceDescription::Text& text : replaced.addresses) {
        info.m_vAddress = CComVariant(text.text.c_str());
        SetParamAttributes(text.id, PA_ADDRESS, info);
    }
    for (const DeviceDescription::Text& text : replaced.relations) {
        info.m_vRelations = CComVariant(text.text.c_str());
        SetParamAttributes(text.id, PA_RELATIONS, info);
    }

    if (!isNew && TellsWhatIsUntold()) return;
    for (const DWORD id : StartValuesLeftToDevice(Device(), Parameters(), isNew)) {
        // The mark is added to the present status, so that the other bits of the parameter are
        // kept.
        info.m_dwStatus = Parameters().Find(id)->m_dwStatus | PS_NOT_TOLD;
        SetParamAttributes(id, PA_STATUS, info);
    }
}

// Writes one cell of the setup table. Units, choice lists, status and display values are set at
// once in their case; defaults, limits and values only choose the attribute there and share the
// conversion at the end. A parameter that the data set does not have is passed over.
void TableDevice::ApplySetup(const Setup& row, DWORD id) {
    const ParInfo* own = Parameters().Find(id);
    if (!own) return;
    ParInfo info;
    CComVariant value = row.value.text ? CComVariant(row.value.text) : CComVariant(row.value.number);
    const auto number = static_cast<DWORD>(row.value.number);
    DWORD attribute = PA_VALUE;
    switch (row.column) {
        case Column::Unit:
            // A unit is either a text or the number of the parameter that holds it. The number
            // goes in as an unsigned type, by which readers of the unit tell the two apart.
            info.m_vUnit = row.value.text ? value : CComVariant(number);
            SetParamAttributes(id, PA_UNIT, info);
            return;
        case Column::Choices:
            info.m_vEnumRange = MakeChoiceList(row.choices);
            SetParamAttributes(id, PA_ENUM_RANGE, info);
            return;
        case Column::Status:
        case Column::ClearStatus:
            // Status replaces the whole word, ClearStatus only takes bits away: with 0x0F present
            // and 0x05 in the row, the one leaves 0x05 and the other 0x0A.
            info.m_dwStatus = row.column == Column::Status ? number : own->m_dwStatus & ~number;
            SetParamAttributes(id, PA_STATUS, info);
            return;
        case Column::ShowStored:
        case Column::Connected:
            SetDisplayValue(id, row.column == Column::Connected ? value : StoredValue(id));
            return;
        case Column::Default:
            attribute = PA_DEFAULT;
            break;
        case Column::Minimum:
            attribute = PA_MINIMUM;
            break;
        case Column::Maximum:
            attribute = PA_MAXIMUM;
            break;
        case Column::Value:
        case Column::FirstValue:
            break;
    }
    // The table knows only texts and numbers, so the value is first converted to the type of the
    // parameter. If that fails, the attribute stays as it was.
    if (SUCCEEDED(FdtVariantChangeType(&value, &value, own->m_vtDataType)) &&
        SUCCEEDED(WriteAttribute(&info, attribute, value)))
        SetParamAttributes(id, attribute, info);
}

// The picture of the device is a text like others, but each variant has its own.
HRESULT TableDevice::Translate(BSTR path, BSTR* text, VARIANT_BOOL* found) {
    const Variant* variant = text && found ? FindVariant() : nullptr;
    if (!variant || !variant->picture || ViewOf(path) != u"localization/StringList/IdentCtrl_DeviceImage")
        return CqoFDT_DtmTranslationImpl::Translate(path, text, found);
    *text = CComBSTR(variant->picture).Detach();
    *found = VARIANT_TRUE;
    return S_OK;
}

// --- Languages ------------------------------------------------------------------------------------------

HRESULT TableDevice::SetLanguage(LONG languageId, VARIANT_BOOL* result) {
    const HRESULT changed = CqoFDT_BaseDTMImpl::SetLanguage(languageId, result);
    // Only S_OK goes on to tell the pages. Another success code ends here without messages and is
    // returned as S_OK.
    if (changed != S_OK) return FAILED(changed) ? changed : S_OK;
    const CComPtr<IUnknown> alive(GetControllingUnknown());
    return Guarded([&] {
        // The device kind is put in first and skipped in the loop, so that its message is not sent
        // a second time when the table names its choices as well.
        std::vector<DWORD> renamed{common::DeviceKind};
        for (const NamedChoices& row : Tables().namedChoices)
            if (row.parameter != common::DeviceKind) renamed.push_back(row.parameter);
        for (const DWORD id : renamed) {
            CComVariant data;
            PackVariantPair(CComVariant(id), CComVariant(), &data);
            FireActiveXMessage(CComVariant(AXM_CHOICES_CHANGED), data);
        }
        return S_OK;
    });
}

// The names that a device type has for itself come after those that all share.
HRESULT TableDevice::OnLanguageChanged(LCID languageId) {
    const HRESULT result = CqoFDT_DtmTranslationImpl::OnLanguageChanged(languageId);
    NameChoices();
    return result;
}

// Rows are applied in the order of the table. Where two that apply name the same choice of one
// parameter, the later text stays.
void TableDevice::NameChoices() {
    for (const NamedChoices& row : Tables().namedChoices)
        if (Applies(row.when, View(), false)) NameChoices(row);
}

void TableDevice::NameChoices(const NamedChoices& row) {
    const ParInfo* own = Parameters().Find(row.parameter);
    if (!own) return;
    // The labels are changed in a copy and written back through SetParamAttributes; if the list
    // cannot be worked through, the parameter keeps its old one.
    CComVariant list = own->m_vEnumRange;
    // A choice that the row does not mention keeps the label it came with.
    const auto relabel = [&](LONG value, CComBSTR& label) {
        for (const auto& [choice, text] : row.choices)
            if (choice == value) label = LoadUserMessage(GetControllingUnknown(), text);
    };
    if (FAILED(ReplaceEnumLabels(&list, relabel))) return;
    ParInfo info;
    info.m_vEnumRange = std::move(list);
    SetParamAttributes(row.parameter, PA_ENUM_RANGE, info);
}
