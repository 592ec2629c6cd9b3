#include <algorithm>

#include "toolkit/include/Measured.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_UnitConversion.h"

namespace {

// Other DTMs of the device are told what has changed when the data set is saved. They take values as they
// are, also that of the unit.
void MarkChanged(IqoFdtParameterInfo* dtm, DWORD id) {
    CComVariant status;
    dtm->GetParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_STATUS}), &status);
    if (status.vt == VT_UI4)
        dtm->PutParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_STATUS}),
                                   CComVariant(status.ulVal | PS_CHANGED));
}

// -1 when there is none, or the device has not told it.
LONG UnitCodeFor(IqoFdtParameterInfo* dtm, DWORD id, DWORD attribute) {
    CComVariant code;
    if (const DWORD unit = UnitOf(dtm, id))
        dtm->GetParameterAttribute(CComVariant(unit), CComVariant(attribute), &code);
    return WholeNumberOf(code);
}

}  // namespace

std::vector<DWORD> ParseRelationIds(std::u16string_view text) {
    constexpr std::u16string_view kStart = u"relation(";
    std::vector<DWORD> ids;
    const size_t start = text.find(kStart);
    if (start == text.npos) return ids;
    text = text.substr(start + kStart.size());
    text = text.substr(0, text.find(u')'));
    const auto next = [&] {
        const size_t end = std::min(text.find(u','), text.size());
        const auto number = ReadNumber<DWORD>(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
        return number;
    };
    while (!text.empty()) {
        const DWORD kind = next();
        const DWORD id = next();
        if (kind == tables::UnitChange && id) ids.push_back(id);
    }
    return ids;
}

std::u16string UnitRelation(const std::vector<DWORD>& targets) {
    std::u16string text = u"relation(";
    for (const DWORD id : targets)
        text += FormatText(id == targets[0] ? u"%d,%u" : u",%d,%u", tables::UnitChange, id);
    return text + u")";
}

void SignalUnit(const tables::DeviceTables& tables, IqoFdtParameterHandler4* dtm, DWORD unitId) {
    for (const tables::UnitSignal& row : tables.unitSignals) {
        if (row.unit != unitId || !dtm) continue;
        dtm->SetParameterValue(CComVariant(row.signal), CComVariant(LONG{1}));
        dtm->SetParameterValue(CComVariant(row.signal), CComVariant(LONG{0}));
    }
}

std::vector<DWORD> MeasuredIn(IqoFdtParameterInfo* dtm, DWORD unitId) {
    std::vector<DWORD> ids;
    CComVariant type, count;
    if (!dtm) return ids;
    dtm->GetParameterAttribute(CComVariant(unitId), CComVariant(DWORD{PA_VALUE_TYPE}), &type);
    if (WholeNumberOf(type) != VALTYPE_ENUMERATION) return ids;  // a unit is a choice
    dtm->GetParameterCount(&count);
    for (LONG index = 0; index < WholeNumberOf(count); ++index) {
        CComVariant id;
        if (SUCCEEDED(dtm->GetParameterIdByIndex(CComVariant(index), &id)) && UnitOf(dtm, id.ulVal) == unitId)
            ids.push_back(id.ulVal);
    }
    return ids;
}

DWORD UnitOf(IqoFdtParameterInfo* dtm, DWORD id) {
    CComVariant unit;
    if (dtm) dtm->GetParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_UNIT}), &unit);
    return unit.vt == VT_UI4 ? unit.ulVal : 0;
}

bool ConvertMeasuredValue(const tables::DeviceTables& tables, DWORD id, LONG from, LONG to,
                          CComVariant* value) {
    if (from == to || from < 0 || to < 0 || (value->vt != VT_R4 && value->vt != VT_R8)) return true;
    const VARTYPE type = value->vt;
    const float number = type == VT_R4 ? value->fltVal : static_cast<float>(value->dblVal);
    const auto& differences = tables.differences;
    const bool isDifference = std::ranges::find(differences, id) != differences.end();
    const auto fromCode = static_cast<DWORD>(from), toCode = static_cast<DWORD>(to);
    float converted = 0;
    if (FAILED(ConvertUnit(fromCode, toCode, number, &converted, isDifference))) return false;
    *value = type == VT_R4 ? CComVariant(converted) : CComVariant(double{converted});
    return true;
}

bool ConvertToStoredUnit(const tables::DeviceTables& tables, IqoFdtParameterInfo* dtm, DWORD id,
                         CComVariant* value) {
    return ConvertMeasuredValue(tables, id, UnitCodeFor(dtm, id, PA_DISPLAY_VALUE),
                                UnitCodeFor(dtm, id, PA_VALUE), value);
}

bool ConvertToShownUnit(const tables::DeviceTables& tables, IqoFdtParameterInfo* dtm, DWORD id,
                        CComVariant* value) {
    return ConvertMeasuredValue(tables, id, UnitCodeFor(dtm, id, PA_VALUE),
                                UnitCodeFor(dtm, id, PA_DISPLAY_VALUE), value);
}

void ConvertMeasuredValues(const tables::DeviceTables& tables, IqoFdtParameterInfo* dtm, DWORD unitId,
                           LONG from, LONG to, DWORD attribute) {
    if (from == to || from < 0 || to < 0) return;
    for (const DWORD id : MeasuredIn(dtm, unitId)) {
        CComVariant value, isCurrent;
        const CComVariant key(id), current(DWORD{PA_CURRENT});
        dtm->GetParameterAttribute(key, CComVariant(attribute), &value);
        if (value.vt == VT_EMPTY || !ConvertMeasuredValue(tables, id, from, to, &value)) continue;
        dtm->GetParameterAttribute(key, current, &isCurrent);
        dtm->PutParameterAttribute(key, CComVariant(attribute), value);
        dtm->PutParameterAttribute(key, current, isCurrent);  // it has become no newer
        if (attribute == PA_VALUE) MarkChanged(dtm, id);
    }
}
