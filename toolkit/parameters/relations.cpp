// What a change of one parameter sets off on others.
//
// A relation text holds up to two lists, in any order: "update(" ids ")" names parameters to be read from the
// device, "relation(" kind, target, kind, target ... ")" what is to be computed again.

#include <algorithm>
#include <optional>

#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

namespace {

constexpr std::u16string_view relationList = u"relation(";
constexpr std::u16string_view updateList = u"update(";

enum RelationKind : DWORD {
    REL_READ = 1,
    REL_VALIDITY,
    REL_HANDLING,
    REL_ENUMERATION,
    REL_VALUE,
    REL_DEFAULT,
    REL_MAXIMUM,
    REL_MINIMUM,
    REL_UNIT,
    REL_PAGE_TREE,
    REL_PARAMETER_MESSAGE,
    REL_UNIT_SCALING,
    REL_MULTIPLIER,
    REL_OFFSET,
};
// Collected relations run kind by kind.
constexpr DWORD runOrder[] = {REL_READ,   REL_VALIDITY,  REL_HANDLING,          REL_ENUMERATION,
                              REL_VALUE,  REL_DEFAULT,   REL_MAXIMUM,           REL_MINIMUM,
                              REL_UNIT,   REL_PAGE_TREE, REL_PARAMETER_MESSAGE, REL_UNIT_SCALING,
                              REL_OFFSET, REL_MULTIPLIER};

// Kinds that ask the device class for a new value of one column or private property.
struct ColumnRelation {
    DWORD kind;
    HRESULT (IqoFdtParameterHandler4::*hook)(ULONG sourceId, ULONG targetId, DWORD mode, VARIANT* value);
    DWORD attribute;
    const OLECHAR* property = nullptr;
};
constexpr ColumnRelation columnRelations[] = {
    {REL_DEFAULT, &IqoFdtParameterHandler4::RelCheckDefaultValue_Wrapper, PA_DEFAULT},
    {REL_MAXIMUM, &IqoFdtParameterHandler4::RelCheckMaxValue_Wrapper, PA_MAXIMUM},
    {REL_MINIMUM, &IqoFdtParameterHandler4::RelCheckMinValue_Wrapper, PA_MINIMUM},
    {REL_UNIT_SCALING, &IqoFdtParameterHandler4::RelCheckUnitScaling_Wrapper, 0, u"UnitScaling"},
    {REL_MULTIPLIER, &IqoFdtParameterHandler4::RelCheckMultiplier_Wrapper, 0, u"Multiplier"},
    {REL_OFFSET, &IqoFdtParameterHandler4::RelCheckOffset_Wrapper, 0, u"Offset"},
};

// The numbers of the list that begins with `name`; nothing when the text has no such list.
std::optional<std::vector<DWORD>> NumbersOf(std::u16string_view text, std::u16string_view name) {
    const std::size_t start = text.find(name);
    if (start == text.npos) return std::nullopt;
    text.remove_prefix(start + name.size());
    text = text.substr(0, text.find(u')'));
    std::vector<DWORD> numbers;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(u','), text.size());
        numbers.push_back(ReadNumber<DWORD>(text.substr(0, end)));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return numbers;
}

std::u16string_view TextOf(const VARIANT& value) {
    return value.vt == VT_BSTR ? ViewOf(value.bstrVal) : std::u16string_view();
}

}  // namespace

// --- When relations run ---------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::PerformGeneralRelationActions(ULONG id, DWORD which,
                                                                   DWORD evaluationMode) {
    return Held([&] {
        if (which == 0) return S_FALSE;
        const ParInfo* info = m_parameters.FindHolder(id, PA_RELATIONS);
        if (!info) return E_INVALIDARG;
        const SharedValue relations = info->m_vRelations;  // the reads below may change the record
        const std::u16string_view text = TextOf(relations);
        HRESULT update = S_OK, relation = S_OK;
        if (which & 1 && text.find(updateList) != text.npos)
            update = PerformUpdateRelationActions(id, relations->bstrVal);
        if (which & 2 && text.find(relationList) != text.npos)
            relation = PerformRelationActions(id, text, false, evaluationMode);
        if (FAILED(relation)) return relation;
        return FAILED(update) ? update : S_OK;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::PerformUpdateRelationActions(ULONG, BSTR expression) {
    return Held([&] {
        const std::u16string_view text = ViewOf(expression);
        const auto ids = NumbersOf(text, updateList);
        if (!ids || text.size() <= updateList.size()) return E_INVALIDARG;
        HRESULT result = S_OK;
        for (const DWORD id : *ids) {
            VARIANT_BOOL success = VARIANT_FALSE;
            const HRESULT read = BlockingReadDeviceParameter(CFdtVariant(id), &success);
            if (FAILED(read)) result = read;
        }
        return result;
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::PerformRelationActions(DWORD sourceId, std::u16string_view text,
                                                            bool once, DWORD evaluationMode) {
    if (m_relationsOff) return S_OK;
    const auto numbers = NumbersOf(text, relationList);
    if (!numbers) return E_INVALIDARG;
    std::vector<Relation> relations;
    for (std::size_t i = 0; i + 1 < numbers->size(); i += 2)
        relations.push_back({(*numbers)[i], (*numbers)[i + 1]});
    return RunRelations(sourceId, relations, once, evaluationMode);
}

HRESULT CqoFDT_ParameterHandlerImpl::RunRelations(DWORD sourceId, std::span<const Relation> relations,
                                                  bool once, DWORD evaluationMode) {
    if (m_relationsOff) return S_OK;
    DelaySaveRequests(true);
    const ScopeExit endDelay([&] { DelaySaveRequests(false); });
    HRESULT result = S_OK;
    for (const Relation& relation : relations) {
        if (once || m_delayed) {
            const bool isNew = AddPending(relation, sourceId, evaluationMode);
            if (m_delayed || !isNew) continue;
        }
        const HRESULT done = Guarded([&] { return RunRelation(relation, sourceId, evaluationMode); });
        if (FAILED(done)) result = done;
    }
    return result;
}

// False when the same is pending already.
bool CqoFDT_ParameterHandlerImpl::AddPending(const Relation& relation, DWORD sourceId, DWORD evaluationMode) {
    const DWORD kind = relation.kind;
    if (kind >= m_pending.size()) return true;
    auto& pending = m_pending[kind];
    // The page tree is built again once, for whatever page.
    const bool isPending =
        kind == REL_PAGE_TREE
            ? !pending.empty()
            : std::any_of(pending.begin(), pending.end(),
                          [&](const PendingRelation& entry) { return entry.target == relation.target; });
    if (!isPending) pending.push_back({relation.target, sourceId, evaluationMode});
    return !isPending;
}

HRESULT CqoFDT_ParameterHandlerImpl::RelationCheckForAllParams(DWORD evaluationMode) {
    for (auto& pending : m_pending) pending.clear();
    // The relations may change the collection, so each position is looked up anew.
    for (LONG index = 0; const ParInfo* own = m_parameters.At(index); ++index) {
        const DWORD id = own->m_dwId;
        const ParInfo* info = m_parameters.FindHolder(id, PA_RELATIONS);
        if (!info) return E_INVALIDARG;
        const SharedValue relations = info->m_vRelations;
        if (TextOf(relations).find(relationList) != std::u16string_view::npos)
            PerformRelationActions(id, TextOf(relations), true, evaluationMode);
    }
    return S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::SetDelayRelCheck(bool delay) {
    // While the collected ones run, nothing is collected: who delays meanwhile is only counted.
    if (delay && m_flushing) {
        ++m_delayCount;
        return S_OK;
    }
    if (delay) {
        m_delayed = true;
        if (++m_delayCount == 1) {
            for (auto& pending : m_pending) pending.clear();
        }
        return S_OK;
    }
    const ScopeExit count([&] {
        if (m_delayCount > 0) --m_delayCount;
    });
    if (!m_delayed || m_delayCount != 1) return S_OK;
    m_delayed = false;
    const ScopedValue flushing(m_flushing, true);
    for (const DWORD kind : runOrder) {
        // Running one may add others behind it.
        for (std::size_t i = 0; i < m_pending[kind].size(); ++i) {
            const PendingRelation pending = m_pending[kind][i];
            const Relation relation{kind, pending.target};
            RunRelations(pending.source, {&relation, 1}, false, pending.evaluationMode);
        }
    }
    return S_OK;
}

// --- What they do ---------------------------------------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::RunRelation(const Relation& relation, DWORD sourceId, DWORD mode) {
    const DWORD target = relation.target;
    switch (relation.kind) {
        case REL_READ:
            return ReadTarget(target);
        // The status word is the data set's, whichever value has changed. Pages of the device hear of it all
        // the same, and judge by the device's values.
        case REL_VALIDITY:
            return CallValidityRelCheck(sourceId, target, EVALUATE_STORED);
        case REL_HANDLING:
            return CallHandlingRelCheck(sourceId, target, EVALUATE_STORED);
        case REL_ENUMERATION:
            return CallEnumerationRelCheck(sourceId, target, mode);
        case REL_VALUE:
            return CallValueRelCheck(sourceId, target, mode);
        case REL_UNIT:
            return CallUnitRelCheck(sourceId, target, mode);
        case REL_PAGE_TREE:
            return SendActiveXMessage(AXM_PAGE_TREE_CHANGED, CFdtVariant(target));
        case REL_PARAMETER_MESSAGE:
            return SendActiveXMessage(AXM_PARAMETER_RELATION, CFdtVariant(target));
        default:
            break;
    }
    for (const ColumnRelation& column : columnRelations) {
        if (column.kind != relation.kind) continue;
        CComVariant value;
        HRESULT result = (this->*column.hook)(sourceId, target, mode, &value);
        if (FAILED(result) || value.vt == VT_EMPTY) return result;
        if (column.property)
            result = PutPrivateProperty(CFdtVariant(target), column.property, value);
        else
            result = PutParameterAttribute(CFdtVariant(target), CFdtVariant(column.attribute), value);
        return SUCCEEDED(result) ? CheckAndNotify(target, value, mode) : result;
    }
    return S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::ReadTarget(DWORD target) {
    if (m_deviceReadsOff) return S_OK;
    bool online = false;
    const HRESULT result = GetOnline(&online);
    if (FAILED(result) || !online) return result;
    VARIANT_BOOL started = VARIANT_FALSE;
    return ReadDeviceParameter(CFdtVariant(target), &started);
}

HRESULT CqoFDT_ParameterHandlerImpl::CallValidityRelCheck(DWORD source, DWORD target, DWORD mode) {
    BOOL handled = FALSE;
    const bool valid = RelCheckValidity_Wrapper(source, target, mode, &handled);
    return handled ? PutStatusBit(target, PS_LOCKED, !valid) : S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::CallHandlingRelCheck(DWORD source, DWORD target, DWORD mode) {
    BOOL handled = FALSE;
    const BYTE handling = RelCheckHandling_Wrapper(source, target, mode, &handled);
    return handled ? PutStatusBit(target, PS_MODIFIABLE, handling & 2) : S_OK;
}

HRESULT CqoFDT_ParameterHandlerImpl::CallEnumerationRelCheck(DWORD source, DWORD target, DWORD mode) {
    CComVariant list;
    if (FAILED(RelCheckEnumeration_Wrapper(source, target, mode, &list)) || list.vt == VT_EMPTY)
        return E_INVALIDARG;
    const CFdtVariant id(target);
    HRESULT result = PutParameterAttribute(id, CFdtVariant(DWORD{PA_ENUM_RANGE}), list);
    if (SUCCEEDED(result)) result = TranslateEnumParameter(target);
    if (SUCCEEDED(result)) result = SetParameterStatus(target, PS_INVALID);
    return SUCCEEDED(result) ? SendActiveXParamMessage(AXM_ENUMERATION_CHANGED, id, CComVariant()) : result;
}

HRESULT CqoFDT_ParameterHandlerImpl::CallValueRelCheck(DWORD source, DWORD target, DWORD mode) {
    CComVariant value;
    HRESULT result = RelCheckValue_Wrapper(source, target, mode, &value);
    if (FAILED(result) || value.vt == VT_EMPTY) return result;
    result = SetParameterValue(CFdtVariant(target), value);
    return SUCCEEDED(result) ? CheckAndNotify(target, value, mode) : result;
}

HRESULT CqoFDT_ParameterHandlerImpl::CallUnitRelCheck(DWORD source, DWORD target, DWORD mode) {
    const ParInfo* info = m_parameters.FindHolder(target, PA_UNIT);
    if (!info) return E_INVALIDARG;
    // The unit is another parameter's value: pages that show the target read it again.
    if (info->m_vUnit->vt != VT_BSTR) return CheckAndNotify(target, CComVariant(info->m_vValue), mode);
    CComBSTR text;
    HRESULT result = RelCheckUnitString_Wrapper(source, target, mode, &text);
    if (FAILED(result)) return result;
    const CComVariant unit(text);
    result = PutParameterAttribute(CFdtVariant(target), CFdtVariant(DWORD{PA_UNIT}), unit);
    return SUCCEEDED(result) ? CheckAndNotify(target, unit, mode) : result;
}

HRESULT CqoFDT_ParameterHandlerImpl::CheckAndNotify(DWORD target, const VARIANT& value, DWORD mode) {
    const HRESULT result = SetParameterStatus(target, PS_INVALID);
    return SUCCEEDED(result) ? PutAttributeAndNotify(target, value, mode) : result;
}

HRESULT CqoFDT_ParameterHandlerImpl::PutStatusBit(DWORD target, DWORD bit, bool set) {
    ParInfo info;
    const HRESULT result = m_parameters.GetParamAttributes(target, PA_STATUS, &info);
    if (FAILED(result)) return result;
    return PutParameterStatus(target, set ? info.m_dwStatus | bit : info.m_dwStatus & ~bit);
}

// --- What a device class may answer otherwise -----------------------------------------------------------

HRESULT CqoFDT_ParameterHandlerImpl::GetSourceValue(DWORD source, DWORD mode, VARIANT* value) {
    return Guarded([&] {
        CComVariant found;
        if (mode & (EVALUATE_STORED | EVALUATE_DISPLAY)) {
            const DWORD column = mode & EVALUATE_DISPLAY ? PA_DISPLAY_VALUE : PA_VALUE;
            const HRESULT result = GetParameterAttribute(CFdtVariant(source), CFdtVariant(column), &found);
            if (FAILED(result)) return result;
        }
        return value ? found.Detach(value) : S_OK;
    });
}

bool CqoFDT_ParameterHandlerImpl::RelCheckValidity_Wrapper(ULONG, ULONG, DWORD, BOOL* handled) {
    return handled != nullptr;
}
BYTE CqoFDT_ParameterHandlerImpl::RelCheckHandling_Wrapper(ULONG, ULONG, DWORD, BOOL* handled) {
    return handled ? 2 : 0;
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckEnumeration_Wrapper(ULONG, ULONG, DWORD, VARIANT* list) {
    return list ? E_NOTIMPL : E_INVALIDARG;
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckValue_Wrapper(ULONG source, ULONG, DWORD mode, VARIANT* value) {
    return GetSourceValue(source, mode, value);
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckDefaultValue_Wrapper(ULONG source, ULONG, DWORD mode,
                                                                  VARIANT* value) {
    return GetSourceValue(source, mode, value);
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckMaxValue_Wrapper(ULONG source, ULONG, DWORD mode,
                                                              VARIANT* value) {
    return GetSourceValue(source, mode, value);
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckMinValue_Wrapper(ULONG source, ULONG, DWORD mode,
                                                              VARIANT* value) {
    return GetSourceValue(source, mode, value);
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckUnitString_Wrapper(ULONG source, ULONG, DWORD mode, BSTR* text) {
    const ParInfo* info = m_parameters.FindHolder(source, PA_DATA_TYPE);
    if (!info || info->m_vtDataType != VT_BSTR) return E_FAIL;
    CComVariant value;
    const HRESULT result = GetSourceValue(source, mode, &value);
    if (FAILED(result) || !text) return result;
    *text = nullptr;
    return value.vt == VT_BSTR ? GetVariantBstrCopy(value, text) : S_OK;
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckUnitScaling_Wrapper(ULONG source, ULONG, DWORD mode,
                                                                 VARIANT* value) {
    return GetSourceValue(source, mode, value);
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckOffset_Wrapper(ULONG source, ULONG, DWORD mode, VARIANT* value) {
    return GetSourceValue(source, mode, value);
}
HRESULT CqoFDT_ParameterHandlerImpl::RelCheckMultiplier_Wrapper(ULONG source, ULONG, DWORD mode,
                                                                VARIANT* value) {
    return GetSourceValue(source, mode, value);
}
