#include <algorithm>

#include "toolkit/communication/qoFDT_ParameterListImpl.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

using Lists = CqoFDT_ParameterListImpl;

namespace {

bool Matches(const VARIANT& a, const VARIANT& b) {
    if (a.vt != b.vt) return false;
    if (a.vt == VT_NULL || a.vt == VT_EMPTY) return true;
    return VarCmp(&a, &b, GetUserDefaultLCID(), 0) == VARCMP_EQ;
}

// The elements of a VT_ARRAY|VT_VARIANT argument; anything else is E_INVALIDARG.
HRESULT CheckElements(const ArrayElements<VARIANT>& elements) {
    return FAILED(elements.Result()) ? E_INVALIDARG : S_OK;
}

template <class Range, class Projection>
HRESULT MakeArray(const Range& range, Projection project, VARIANT* out) {
    CComVariant array;
    array.parray = SafeArrayCreateVector(VT_VARIANT, 0, static_cast<ULONG>(std::size(range)));
    if (!array.parray) return E_OUTOFMEMORY;
    array.vt = VT_ARRAY | VT_VARIANT;
    LONG index = 0;
    for (const auto& item : range) {
        const HRESULT result = SafeArrayPutElement(array.parray, &index, &project(item));
        if (FAILED(result)) return result;
        ++index;
    }
    return array.Detach(out);
}

const CComVariant kNothing;

}  // namespace

Lists::CParamListEntry* Lists::Find(const VARIANT& id) {
    const auto list =
        std::ranges::find_if(m_lists, [&](const CParamListEntry& entry) { return Matches(entry.id, id); });
    return list == m_lists.end() ? nullptr : &*list;
}

HRESULT Lists::CreateList(VARIANT id, VARIANT parentId, VARIANT keys, VARIANT values, VARIANT_BOOL* created) {
    if (!created) return E_INVALIDARG;
    *created = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        if (Find(id) || (parentId.vt != VT_EMPTY && !Find(parentId))) return S_FALSE;
        CParamListEntry list{id, parentId, {}, {}};
        const HRESULT result = SetAttributes(list, keys, values);
        if (FAILED(result)) return result;
        m_lists.push_back(std::move(list));
        *created = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Lists::DeleteList(VARIANT id, VARIANT_BOOL* deleted) {
    if (!deleted) return E_INVALIDARG;
    *deleted = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        if (!Find(id)) return S_FALSE;
        const CComVariant own(id);
        const auto isChild = [&](const CParamListEntry& list) {
            return list.parentId.vt != VT_EMPTY && Matches(list.parentId, own);
        };
        for (auto child = std::ranges::find_if(m_lists, isChild); child != m_lists.end();
             child = std::ranges::find_if(m_lists, isChild)) {
            VARIANT_BOOL gone = VARIANT_FALSE;
            const HRESULT result = DeleteList(CComVariant(child->id), &gone);
            if (FAILED(result)) return result;
            if (!gone) return S_FALSE;
        }
        m_lists.erase(m_lists.begin() + (Find(own) - m_lists.data()));
        *deleted = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Lists::ListExists(VARIANT id, VARIANT_BOOL* exists, VARIANT_BOOL* done) {
    if (!exists || !done) return E_INVALIDARG;
    *exists = Find(id) ? VARIANT_TRUE : VARIANT_FALSE;
    *done = VARIANT_TRUE;
    return S_OK;
}

HRESULT Lists::GetLists(VARIANT parentId, VARIANT* ids, VARIANT_BOOL* done) {
    if (!ids || !done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    VariantInit(ids);
    return Guarded([&]() -> HRESULT {
        std::vector<const CParamListEntry*> children;
        for (const CParamListEntry& list : m_lists)
            if (Matches(list.parentId, parentId)) children.push_back(&list);
        if (!children.empty()) {
            const auto id = [](const CParamListEntry* list) -> const CComVariant& { return list->id; };
            const HRESULT result = MakeArray(children, id, ids);
            if (FAILED(result)) return result;
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Lists::AddToList(VARIANT id, VARIANT members, VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        CParamListEntry* list = Find(id);
        if (!list) return S_FALSE;
        const ArrayElements<VARIANT> elements(members, VT_VARIANT);
        const HRESULT result = CheckElements(elements);
        if (FAILED(result)) return result;
        list->members.insert(list->members.end(), elements.begin(), elements.end());
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT Lists::RemoveFromList(VARIANT id, VARIANT members, VARIANT_BOOL* removed) {
    if (!removed) return E_INVALIDARG;
    *removed = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        CParamListEntry* list = Find(id);
        if (!list) return S_FALSE;
        const ArrayElements<VARIANT> elements(members, VT_VARIANT);
        const HRESULT result = CheckElements(elements);
        if (FAILED(result)) return result;
        for (const VARIANT& element : elements) {
            const auto equals = [&](const CComVariant& member) {
                return VariantValuesEqual(member, element);
            };
            if (std::erase_if(list->members, equals) > 0) *removed = VARIANT_TRUE;
        }
        return S_OK;
    });
}

HRESULT Lists::GetListMembers(VARIANT id, VARIANT* members, VARIANT_BOOL* done) {
    if (!members || !done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    VariantInit(members);
    return Guarded([&]() -> HRESULT {
        const CParamListEntry* list = Find(id);
        if (!list) return S_FALSE;
        if (!list->members.empty()) {
            const auto itself = [](const CComVariant& member) -> const CComVariant& { return member; };
            const HRESULT result = MakeArray(list->members, itself, members);
            if (FAILED(result)) return result;
        }
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

// Keys that are no array set nothing. Pairs before a failing one stay set.
HRESULT Lists::SetAttributes(CParamListEntry& list, const VARIANT& keys, const VARIANT& values) {
    if (keys.vt != (VT_ARRAY | VT_VARIANT)) return S_OK;
    const ArrayElements<VARIANT> newKeys(keys, VT_VARIANT);
    const ArrayElements<VARIANT> newValues(values, VT_VARIANT);
    if (FAILED(newKeys.Result()) || FAILED(newValues.Result()) || newKeys.size() != newValues.size())
        return E_INVALIDARG;
    for (size_t i = 0; i < newKeys.size(); ++i) {
        const VARIANT& key = newKeys[i];
        if (key.vt == VT_EMPTY) return E_UNEXPECTED;
        const auto isThis = [&](const Attribute& attribute) { return Matches(attribute.key, key); };
        const auto known = std::ranges::find_if(list.attributes, isThis);
        if (known == list.attributes.end())
            list.attributes.push_back({key, newValues[i]});
        else
            known->value = newValues[i];
    }
    return S_OK;
}

HRESULT Lists::SetListAttributes(VARIANT id, VARIANT keys, VARIANT values, VARIANT_BOOL* done) {
    if (!done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        CParamListEntry* list = Find(id);
        if (!list) return S_FALSE;
        const HRESULT result = SetAttributes(*list, keys, values);
        if (SUCCEEDED(result)) *done = VARIANT_TRUE;
        return result;
    });
}

HRESULT Lists::GetListAttributes(VARIANT id, VARIANT keys, VARIANT* values, VARIANT_BOOL* done) {
    if (!values || !done) return E_INVALIDARG;
    *done = VARIANT_FALSE;
    VariantInit(values);
    return Guarded([&]() -> HRESULT {
        const CParamListEntry* list = Find(id);
        if (!list) return S_FALSE;
        const ArrayElements<VARIANT> wanted(keys, VT_VARIANT);
        HRESULT result = CheckElements(wanted);
        if (FAILED(result)) return result;
        const auto value = [&](const VARIANT& key) -> const CComVariant& {
            const auto isThis = [&](const Attribute& attribute) { return Matches(attribute.key, key); };
            const auto known = std::ranges::find_if(list->attributes, isThis);
            return known == list->attributes.end() ? kNothing : known->value;
        };
        result = MakeArray(wanted.Items(), value, values);
        if (SUCCEEDED(result)) *done = VARIANT_TRUE;
        return result;
    });
}
