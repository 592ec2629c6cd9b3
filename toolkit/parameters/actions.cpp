// What runs around the exchanges and changes of a parameter.

#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

namespace {

// By kind; 0 where no list has a say.
constexpr DWORD actionCodes[] = {
    0,
    CONDITION_BEFORE | CONDITION_SET | CONDITION_READ,
    CONDITION_AFTER | CONDITION_SET | CONDITION_READ,
    CONDITION_BEFORE | CONDITION_SET | CONDITION_WRITE,
    CONDITION_AFTER | CONDITION_SET | CONDITION_WRITE,
    0,
    0,
    CONDITION_TRANSACTION | CONDITION_SET | CONDITION_READ,
    CONDITION_TRANSACTION | CONDITION_SET | CONDITION_WRITE,
};

// Whether the list has a member with this number.
HRESULT HasMember(IqoFDTParamList* lists, const VARIANT& list, DWORD id, bool* isMember) {
    CComVariant members;
    VARIANT_BOOL done = VARIANT_FALSE;
    HRESULT result = lists->GetListMembers(list, &members, &done);
    LONG count = 0, first = 0;
    if (SUCCEEDED(result)) result = GetVariantArrayBounds(&count, &first, members);
    for (LONG index = first; SUCCEEDED(result) && index < first + count && !*isMember; ++index) {
        CComVariant member;
        result = GetVariantArrayElement(&member, members, index);
        *isMember = SUCCEEDED(result) && member.ulVal == id;
    }
    return result;
}

}  // namespace

HRESULT CqoFDT_ParameterHandlerImpl::RunParamAction(DWORD id, DWORD kind) {
    return Held([&] {
        HRESULT result = m_memberReferences.InvokeMemberRefService(id, kind);
        if (FAILED(result)) return result;
        if (kind <= ACTION_AFTER_SET) result = GetParamCallback(id, kind, this);
        if (FAILED(result) || kind >= std::size(actionCodes) || !actionCodes[kind]) return result;
        LONG isAllowed = -1;
        return InvokeCondAccAction(id, actionCodes[kind], &isAllowed);
    });
}

HRESULT CqoFDT_ParameterHandlerImpl::InvokeCondAccAction(DWORD id, DWORD code, void* context) {
    const auto client = Neighbour<IqoFdtCommunicationClient4>();
    if (!client) return E_POINTER;
    SVariantQuad found;
    const HRESULT result = FindCondAccAction(id, code, &found);
    return found.action ? found.action(this, client, CFdtVariant(id), context) : result;
}

HRESULT CqoFDT_ParameterHandlerImpl::FindCondAccAction(DWORD id, DWORD code, SVariantQuad* found) {
    const auto lists = Neighbour<IqoFDTParamList>();
    if (!lists) return S_FALSE;
    HRESULT result = S_OK;
    for (const SVariantQuad& entry : std::vector(m_conditionalActions)) {
        if (!(code & entry.operations) || !(code & entry.moments)) continue;
        CComVariant ids;
        VARIANT_BOOL done = VARIANT_FALSE;
        const HRESULT asked = lists->GetLists(m_vConditionalLists, &ids, &done);
        if (FAILED(asked)) return asked;
        if (!done) return E_FAIL;
        LONG count = 0, first = 0;
        result = GetVariantArrayBounds(&count, &first, ids);
        for (LONG index = first; SUCCEEDED(result) && index < first + count; ++index) {
            CComVariant list;
            const HRESULT read = GetVariantArrayElement(&list, ids, index);
            if (FAILED(read)) return read;
            if (!(list == entry.list)) continue;
            bool isMember = false;
            result = HasMember(lists, list, id, &isMember);
            if (isMember) {
                *found = entry;
                return S_OK;
            }
        }
    }
    return result;
}
