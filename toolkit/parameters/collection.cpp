#include <algorithm>

#include "toolkit/parameters/ParamCollection.h"

std::vector<CParamCollection::Entry>::const_iterator CParamCollection::LowerBound(DWORD id) const {
    return std::lower_bound(m_entries.begin(), m_entries.end(), id,
                            [](const Entry& entry, DWORD wanted) { return entry.id < wanted; });
}

HRESULT CParamCollection::AddParameter(ParInfo info) {
    const DWORD id = info.m_dwId;
    // Definitions mostly come in ascending order.
    const bool isLast = m_entries.empty() || m_entries.back().id < id;
    const auto place = isLast ? m_entries.cend() : LowerBound(id);
    if (place != m_entries.end() && place->id == id) return S_OK;
    if (info.m_dwKind == 1) info.m_dwStatus |= PS_NOT_READ;
    m_entries.insert(place, {id, std::make_unique<ParInfo>(std::move(info))});
    m_byStringId.clear();
    return S_OK;
}

HRESULT CParamCollection::DeleteParameter(DWORD id) {
    const auto place = LowerBound(id);
    if (place == m_entries.end() || place->id != id) return E_INVALIDARG;
    m_entries.erase(place);
    m_byStringId.clear();
    return S_OK;
}

HRESULT CParamCollection::Clear() {
    m_entries.clear();
    m_byStringId.clear();
    return S_OK;
}

HRESULT CParamCollection::Count(LONG* count) const {
    if (!count) return E_INVALIDARG;
    *count = static_cast<LONG>(m_entries.size());
    return S_OK;
}

const ParInfo* CParamCollection::Find(DWORD id) const {
    const auto place = LowerBound(id);
    return place != m_entries.end() && place->id == id ? place->info.get() : nullptr;
}

const ParInfo* CParamCollection::At(LONG index) const {
    if (index < 0 || static_cast<std::size_t>(index) >= m_entries.size()) return nullptr;
    return m_entries[index].info.get();
}

const ParInfo* CParamCollection::TargetOf(const ParInfo& info) const {
    const ParInfo* target = &info;
    // A chain longer than the collection is a circle.
    for (std::size_t steps = 0; target && target->m_wValueType == VALTYPE_REFERENCE; ++steps) {
        CComVariant id;
        if (steps == m_entries.size() || FAILED(id.ChangeType(VT_UI4, target->m_vValue.Get())))
            return nullptr;
        target = Find(id.ulVal);
    }
    return target;
}

const ParInfo* CParamCollection::FindHolder(DWORD id, DWORD attribute) const {
    const ParInfo* info = Find(id);
    return info && attribute & ColumnsOfTarget() ? TargetOf(*info) : info;
}

HRESULT CParamCollection::Resolve(const ParInfo* info, ParInfo* copy) const {
    if (!info || !copy) return E_INVALIDARG;
    const ParInfo* target = TargetOf(*info);
    if (!target) return E_INVALIDARG;
    *copy = *info;
    if (target != info) CopyAttributes(copy, *target, ColumnsOfTarget() | PA_NAME);
    return S_OK;
}

HRESULT CParamCollection::Item(LONG index, ParInfo* info) const {
    return Resolve(At(index), info);
}

HRESULT CParamCollection::GetItemById(DWORD id, ParInfo* info) const {
    return Resolve(Find(id), info);
}

LONG CParamCollection::GetIndexById(DWORD id) const {
    const auto place = LowerBound(id);
    return place != m_entries.end() && place->id == id ? static_cast<LONG>(place - m_entries.begin()) : -1;
}

DWORD CParamCollection::GetIdByStringId(std::u16string_view stringId) {
    if (m_byStringId.empty()) {
        for (const Entry& entry : m_entries) m_byStringId.push_back(entry.info.get());
        std::stable_sort(m_byStringId.begin(), m_byStringId.end(), [](const ParInfo* a, const ParInfo* b) {
            return a->m_bsStrId.View() < b->m_bsStrId.View();
        });
    }
    const auto found = std::lower_bound(
        m_byStringId.begin(), m_byStringId.end(), stringId,
        [](const ParInfo* info, std::u16string_view wanted) { return info->m_bsStrId.View() < wanted; });
    if (found == m_byStringId.end() || (*found)->m_bsStrId.View() != stringId) return NO_PARAMETER;
    return (*found)->m_dwId;
}

HRESULT CParamCollection::GetParamValue(DWORD id, VARIANT* value) const {
    const ParInfo* holder = FindHolder(id, PA_VALUE);
    if (!holder || !value) return E_INVALIDARG;
    return VariantCopy(value, holder->m_vValue.Get());
}

HRESULT CParamCollection::SetParamValue(DWORD id, const VARIANT& value) {
    ParInfo info;
    info.m_vValue = value;
    return SetParamAttributes(id, PA_VALUE, info);
}

HRESULT CParamCollection::GetParamAttributes(DWORD id, DWORD mask, ParInfo* info) const {
    const ParInfo* own = Find(id);
    if (!own || !info) return E_INVALIDARG;
    const DWORD ofTarget = mask & ColumnsOfTarget();
    const ParInfo* target = ofTarget ? TargetOf(*own) : own;
    if (!target) return E_INVALIDARG;
    CopyAttributes(info, *target, ofTarget);
    CopyAttributes(info, *own, mask & ~ofTarget);
    info->m_dwId = id;
    return S_OK;
}

HRESULT CParamCollection::SetParamAttributes(DWORD id, DWORD mask, const ParInfo& info) {
    // The records belong to this collection; the searches only hand them out for reading.
    auto* own = const_cast<ParInfo*>(Find(id));
    if (!own) return E_INVALIDARG;
    const DWORD ofTarget = mask & ColumnsOfTarget();
    auto* target = ofTarget ? const_cast<ParInfo*>(TargetOf(*own)) : own;
    if (!target) return E_INVALIDARG;
    CopyAttributes(target, info, ofTarget);
    CopyAttributes(own, info, mask & ~ofTarget);
    if (mask & PA_STRING_ID) m_byStringId.clear();
    return S_OK;
}

HRESULT CParamCollection::GetParamCallback(DWORD id, DWORD kind, IqoFdtParameterHandler4* handler) const {
    const ParInfo* info = Find(id);
    if (!info || kind < ACTION_BEFORE_READ || kind > ACTION_AFTER_SET) return E_INVALIDARG;
    // The action may delete the record.
    const ParamAction action = info->m_actions[kind - 1];
    return action ? action(handler, id) : S_FALSE;
}
