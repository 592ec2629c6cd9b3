/*
 * Builds the parameter dictionary of a device by turning each described parameter into a ParInfo.
 * Columns fills what all kinds have in common and settles the value type; Add then uses that type
 * and the row's data type to store the entry as enumeration, text or number with its limits and
 * start values. Enumeration lists are made once by MakeChoiceList and shared through the builder's
 * map.
 */
#include "toolkit/include/DeviceDictionary.h"

#include <map>

#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/qoFDT_ValueLists.h"

using namespace tables;

namespace {

class Builder {
public:
    Builder(const DeviceDescription& device, const std::array<ParamAction, 6>& sideEffects)
        : m_device(device), m_sideEffects(sideEffects) {}

    ParamDictionary Build() {
        for (const DeviceDescription::Parameter& parameter : m_device.Parameters()) Add(parameter);
        // The dictionary is moved out, so a Builder serves for one Build.
        return std::move(m_dictionary);
    }

private:
    void Add(const DeviceDescription::Parameter& parameter) {
        const tables::Parameter& row = *parameter.row;
        const tables::Parameter::Details& details = row.details;
        ParInfo info = Columns(parameter);

        if (info.m_wValueType == VALTYPE_ENUMERATION || info.m_wValueType == VALTYPE_BITENUMERATION) {
            const auto start = static_cast<DWORD>(details.start.number);
            m_dictionary.AddEnumParam(std::move(info), start, start);
        } else if (row.type == VT_BSTR || row.type == ByteArray) {
            const auto [min, max] = details.limits;
            // Limits of 0 and 0 mean none and become empty texts, while 0 and 16 become "0" and
            // "16".
            const bool limited = min != 0 || max != 0;
            const std::string start = details.start.text ? details.start.text : "";
            const ParamDictionary::Texts texts{limited ? std::to_string(static_cast<DWORD>(min)) : "",
                                               limited ? std::to_string(static_cast<DWORD>(max)) : "", start,
                                               details.value ? details.value : start};
            if (details.structure)
                m_dictionary.AddTransactionGroupParam(std::move(info), texts);
            else
                m_dictionary.AddStringParam(std::move(info), texts);
        } else {
            // The parameters of a counted row start a step apart: with start 5 and step 10, the
            // one at row.id + 3 starts at 35.
            const double start = details.start.number + (parameter.id - row.id) * details.step;
            m_dictionary.AddNumericParam(std::move(info),
                                         {details.limits.min, details.limits.max, start, start});
        }
    }

    // All but limits and values.
    ParInfo Columns(const DeviceDescription::Parameter& parameter) {
        const tables::Parameter& row = *parameter.row;
        const tables::Parameter::Details& details = row.details;
        // The whole mask is compared, so a row that has just some of its bits is not taken for a
        // base value.
        const bool isBase = (row.use & BaseValue) == BaseValue;

        ParInfo info;
        info.m_dwKind = row.use & Internal ? 0 : 1;
        info.m_dwId = parameter.id;
        if (!isBase) info.m_vAddress = CComVariant(parameter.address.c_str());
        info.m_bsName = parameter.name.c_str();
        info.m_vtDataType = row.type;
        // The first that applies wins: a row with choices is an enumeration even if it also has
        // bits or is packed.
        info.m_wValueType = details.choices.size() ? VALTYPE_ENUMERATION
                            : details.bits.size()  ? VALTYPE_BITENUMERATION
                            : details.packed       ? VALTYPE_PACKED_ASCII
                                                   : VALTYPE_DEFAULT;
        info.m_vEnumRange = ListOf(details.choices.size() ? details.choices : details.bits);
        info.m_bDataSet = row.use & Transient ? FALSE : TRUE;
        info.m_dwStatus = row.use & StatusBits;
        info.m_dwAux1 = row.use & Restricted ? 2 : 1;
        info.m_dwAccess = details.items;
        // A number other than 0 goes before the text. A parameter with neither gets an empty text,
        // but a base value gets no unit at all.
        if (details.unit.number != 0) {
            info.m_vUnit = CComVariant(static_cast<DWORD>(details.unit.number));
        } else if (!isBase) {
            info.m_vUnit = CComVariant(details.unit.text ? details.unit.text : "");
        }
        if (!parameter.relations.empty()) info.m_vRelations = CComVariant(parameter.relations.c_str());
        if (details.structure) info.m_vTypeInformation = CComVariant(details.structure);
        for (const SideEffect& effect : m_device.Tables().sideEffects) {
            // One dictionary serves all variants, so an action is entered as soon as the effect
            // concerns the parameter in one of them. Moments count from 1 to 6, the array from 0.
            for (const Variants variant : {UnknownVariant, FirstVariant, SecondVariant})
                if (Concerns(effect, m_device, parameter.id, variant))
                    info.Action(effect.moment) = m_sideEffects[effect.moment - 1];
        }
        return info;
    }

    // Parameters with the same enumeration share one value.
    SharedValue ListOf(const Choices& choices) {
        if (choices.size() == 0) return {};
        // The key is the address of the first choice, not the content: equal lists stored in two
        // places get two values. A new entry is empty and is filled below on first use.
        SharedValue& list = m_lists[choices.begin()];
        if (list->vt == VT_EMPTY) list = MakeChoiceList(choices);
        return list;
    }

    const DeviceDescription& m_device;
    const std::array<ParamAction, 6>& m_sideEffects;
    std::map<const Choice*, SharedValue> m_lists;
    ParamDictionary m_dictionary;
};

}  // namespace

CComVariant MakeChoiceList(const Choices& choices) {
    std::vector<std::string> entries;
    // An entry reads like "3;Text", the value before the semicolon.
    for (const Choice& choice : choices) entries.push_back(std::to_string(choice.value) + ';' + choice.text);
    std::vector<const char*> texts;
    // The pointers are taken only when all entries are in place, because a growing vector would
    // move the strings and leave them dangling.
    for (const std::string& entry : entries) texts.push_back(entry.c_str());
    return CreateStringArrayVariant(texts);
}

ParamDictionary BuildParameterDictionary(const DeviceDescription& device,
                                         const std::array<ParamAction, 6>& sideEffects) {
    return Builder(device, sideEffects).Build();
}
