// Whole lists of parameters from and to the device.

#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/PageMessages.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/parameters/qoFDT_OnlineParameterImpl.h"
#include "toolkit/values/qoFDT_InvokeId.h"

// All in which reading and writing differ, so that Transfer and the methods below it exist only
// once. The request is a pointer to a member function, which TransferIds calls on the
// communication client's list service.
struct CqoFDT_OnlineParameterImpl::Direction {
    DWORD beforeAction;
    DWORD afterAction;
    DWORD access;
    HRESULT(IqoFDTCommClientTransferParamList2::*request)
    (VARIANT list, BSTR invokeId, LONG mode, VARIANT_BOOL* success);

    static const Direction read, write;
};

const CqoFDT_OnlineParameterImpl::Direction CqoFDT_OnlineParameterImpl::Direction::read = {
    ACTION_BEFORE_READ, ACTION_AFTER_READ, CONDITION_SET | CONDITION_READ,
    &IqoFDTCommClientTransferParamList2::ReadParameterListFromDevice};
const CqoFDT_OnlineParameterImpl::Direction CqoFDT_OnlineParameterImpl::Direction::write = {
    ACTION_BEFORE_WRITE, ACTION_AFTER_WRITE, CONDITION_SET | CONDITION_WRITE,
    &IqoFDTCommClientTransferParamList2::WriteParameterListToDevice};

// Parameters that go to the device in one request. The opener is a copy of the entry that matched
// the first id; its hooks stand for the whole group, and those of entries that joined later are
// not called.
struct CqoFDT_OnlineParameterImpl::Group {
    TransferEntry opener;
    std::vector<CComVariant> ids;
};

namespace {

// A list service answers with a flag beside its result; it is looked at after the call.
HRESULT Answered(HRESULT result, const VARIANT_BOOL& done) {
    // The flag must come by reference: callers pass the call and its flag as arguments of one
    // expression, and a copy could be taken before the call has set it. Success without the flag
    // becomes E_FAIL, while other codes pass unchanged.
    return FAILED(result) || done ? result : E_FAIL;
}

// Appends the members to ids. After a failure ids may hold part of them, so the caller must drop
// it.
HRESULT GetMembers(IqoFDTParamList* lists, const VARIANT& list, std::vector<CComVariant>* ids) {
    CComVariant members;
    VARIANT_BOOL done = VARIANT_FALSE;
    HRESULT result = Answered(lists->GetListMembers(list, &members, &done), done);
    if (FAILED(result)) return result;
    if (members.vt != (VT_ARRAY | VT_VARIANT)) return E_INVALIDARG;
    LONG count = 0, first = 0;
    result = GetVariantArrayBounds(&count, &first, members);
    // The lower bound need not be 0: with first = 1 and count = 3 the elements 1, 2 and 3 are
    // read.
    for (LONG index = first; SUCCEEDED(result) && index < first + count; ++index)
        result = GetVariantArrayElement(ids->emplace_back().Out(), members, index);
    return result;
}

}  // namespace

// --- The standard lists ---------------------------------------------------------------------------------

HRESULT CqoFDT_OnlineParameterImpl::GetUploadList(VARIANT* name) {
    return GetTransferList(u"UploadList", PS_READABLE | PS_TRANSFER, name);
}

HRESULT CqoFDT_OnlineParameterImpl::GetDownloadList(VARIANT* name) {
    return GetTransferList(u"DownloadList", PS_WRITABLE | PS_TRANSFER, name);
}

// Hands out the name of the list, not its members. A list that exists is taken as it is: a
// parameter whose status has changed since the list was made is neither added nor removed here.
HRESULT CqoFDT_OnlineParameterImpl::GetTransferList(const OLECHAR* name, DWORD status, VARIANT* list) {
    if (!list) return E_INVALIDARG;
    const auto lists = Neighbour<IqoFDTParamList>();
    if (!lists) return E_NOINTERFACE;
    CComVariant id(name);
    VARIANT_BOOL exists = VARIANT_FALSE, done = VARIANT_FALSE;
    if (SUCCEEDED(lists->ListExists(id, &exists, &done)) && done && exists) return id.Detach(list);

    const CComVariant none;
    HRESULT result = Answered(lists->CreateList(id, none, none, none, &done), done);
    if (FAILED(result)) return result;
    ParInfo info;
    LONG count = 0;
    result = Count(&count);
    for (LONG index = 0; SUCCEEDED(result) && index < count; ++index) {
        result = Item(index, &info);
        // Both status bits are needed: a parameter that is readable but lacks PS_TRANSFER stays
        // out of the upload list. After a failed Item the continue leads to the loop's condition,
        // which ends the loop and keeps the error.
        if (FAILED(result) || info.m_dwKind != 1 || (info.m_dwStatus & status) != status) continue;
        CComVariant member;
        result = SingleIdArray(info.m_dwId, &member);
        if (SUCCEEDED(result)) result = Answered(lists->AddToList(id, member, &done), done);
    }
    if (SUCCEEDED(result)) return id.Detach(list);
    lists->DeleteList(id, &done);  // half a list would be taken for a whole one next time
    return result;
}

// --- Any list -------------------------------------------------------------------------------------------

HRESULT CqoFDT_OnlineParameterImpl::ReadParamIdList(const VARIANT& list, BSTR invokeId, LONG mode) {
    return Transfer(Direction::read, list, invokeId, mode);
}

HRESULT CqoFDT_OnlineParameterImpl::WriteParamIdList(const VARIANT& list, BSTR invokeId, LONG mode) {
    return Transfer(Direction::write, list, invokeId, mode);
}

// Runs the actions before the transfer for all ids, then sends the ungrouped ids in one request
// and each group in its own, and last runs the actions after it. The first failure ends the
// sequence: what has been transferred by then stays so, and the later actions do not run.
HRESULT CqoFDT_OnlineParameterImpl::Transfer(const Direction& direction, const VARIANT& list, BSTR invokeId,
                                             LONG mode) {
    const auto lists = Neighbour<IqoFDTParamList>();
    // Asked for before anything happens, so that no action runs for a transfer that could not
    // start.
    if (!lists || !Neighbour<IqoFdtCommunicationClient4>() ||
        !Neighbour<IqoFDTCommClientTransferParamList2>())
        return E_NOINTERFACE;
    std::vector<CComVariant> ids, ungrouped;
    HRESULT result = GetMembers(lists, list, &ids);
    if (FAILED(result)) return result;
    const auto runActions = [&](DWORD kind) {
        for (const CComVariant& id : ids) {
            DWORD number = NO_PARAMETER;
            // An id that cannot be resolved only misses its action; it still takes part in the
            // transfer.
            if (SUCCEEDED(ResolveId(id, &number))) RunParamAction(number, kind);
        }
    };

    runActions(direction.beforeAction);
    std::vector<Group> groups;
    GroupParamIdsByTransaction(ids, direction.access, &ungrouped, &groups);
    if (!ungrouped.empty()) {
        // Only this request carries the name of the caller's list, and only if the list was given
        // by name; the groups go without a prefix.
        result =
            TransferIds(direction, ungrouped, list.vt == VT_BSTR ? list.bstrVal : nullptr, invokeId, mode);
        if (FAILED(result)) return result;
    }
    for (const Group& group : groups) {
        result = TransferGroup(direction, group, invokeId, mode);
        if (FAILED(result)) return result;
    }
    runActions(direction.afterAction);
    return S_OK;
}

// Puts the hooks of the opener around the request of one group. If beforeRequest fails or refuses,
// nothing is sent and no other hook runs. After a failed request the result of afterError is
// ignored and the caller gets E_FAIL, whatever the request's own code was.
HRESULT CqoFDT_OnlineParameterImpl::TransferGroup(const Direction& direction, const Group& group,
                                                  BSTR invokeId, LONG mode) {
    const auto client = Neighbour<IqoFdtCommunicationClient4>();
    const auto run = [&](TransferEntry::Hook hook) {
        if (!hook) return S_OK;
        VARIANT_BOOL allowed = VARIANT_TRUE;
        // A group has at least one id, because GroupParamIdsByTransaction adds one as soon as it
        // has made the group.
        const HRESULT result = hook(this, client, group.ids.front(), &allowed);
        return FAILED(result) || allowed ? result : E_ACCESSDENIED;
    };
    const HRESULT result = run(group.opener.beforeRequest);
    if (FAILED(result)) return result;
    if (SUCCEEDED(TransferIds(direction, group.ids, nullptr, invokeId, mode)))
        return run(group.opener.afterRequest);
    run(group.opener.afterError);
    return E_FAIL;
}

// The service takes a list, not loose ids, so they are packed into a transient one that lives for
// this request alone. It is deleted whether the request succeeded or not. The request's error has
// precedence, but a failed deletion also counts as a failure, and in a group it leads to the
// afterError hook.
HRESULT CqoFDT_OnlineParameterImpl::TransferIds(const Direction& direction,
                                                const std::vector<CComVariant>& ids, const OLECHAR* prefix,
                                                BSTR invokeId, LONG mode) {
    const auto transfers = Neighbour<IqoFDTCommClientTransferParamList2>();
    const auto lists = Neighbour<IqoFDTParamList>();
    if (!transfers || !lists) return E_NOINTERFACE;
    CComVariant list;
    HRESULT result = CreateTransientParamList(ids, prefix, &list);
    if (FAILED(result)) return result;
    VARIANT_BOOL success = VARIANT_FALSE, deleted = VARIANT_FALSE;
    result = Answered((transfers.p->*direction.request)(list, invokeId, mode, &success), success);
    const HRESULT end = Answered(lists->DeleteList(list, &deleted), deleted);
    return FAILED(result) ? result : end;
}

// Keeps the order of the ids, and the groups stand in the order of their first id. With ids 5, 7
// and 9, where 5 and 9 have entries of equal group and 7 has none, ungrouped becomes {7} and
// groups holds one group {5, 9}, opened by the entry of 5.
void CqoFDT_OnlineParameterImpl::GroupParamIdsByTransaction(const std::vector<CComVariant>& ids, DWORD access,
                                                            std::vector<CComVariant>* ungrouped,
                                                            std::vector<Group>* groups) {
    for (const CComVariant& id : ids) {
        const auto entry =
            std::find_if(m_transferEntries.begin(), m_transferEntries.end(), [&](const auto& known) {
                // One common access bit is enough, so an entry with CONDITION_SET matches in both
                // directions.
                return known.access & access && VariantValuesEqual(CFdtVariant(known.id), id, VT_UI4);
            });
        if (entry == m_transferEntries.end()) {
            ungrouped->push_back(id);
            continue;
        }
        auto group = std::find_if(groups->begin(), groups->end(), [&](const Group& known) {
            return VariantValuesEqual(known.opener.group, entry->group);
        });
        // The iterator has to be taken from insert, since growing the vector may invalidate the
        // old one.
        if (group == groups->end()) group = groups->insert(group, {*entry, {}});
        group->ids.push_back(id);
    }
}

// On success the list belongs to the caller, who must delete it. The appended invoke id keeps its
// name apart from those of other transfers, also when they start from the same prefix.
HRESULT CqoFDT_OnlineParameterImpl::CreateTransientParamList(const std::vector<CComVariant>& ids,
                                                             const OLECHAR* prefix, VARIANT* name) {
    const auto lists = Neighbour<IqoFDTParamList>();
    if (!lists) return E_NOINTERFACE;
    CComBSTR text(prefix), unique;
    if (FAILED(CreateInvokeId(&unique))) return E_UNEXPECTED;
    text += unique.View();
    CComVariant list(text), members;
    for (const CComVariant& id : ids) {
        const HRESULT result = AppendVariantToArray(id, &members);
        if (FAILED(result)) return result;
    }
    const CComVariant none;
    VARIANT_BOOL done = VARIANT_FALSE;
    HRESULT result = Answered(lists->CreateList(list, none, none, none, &done), done);
    if (FAILED(result)) return result;
    // All members go in with one call. If that fails, the list is deleted again, as the caller
    // gets no name by which to do it.
    result = Answered(lists->AddToList(list, members, &done), done);
    if (SUCCEEDED(result)) return list.Detach(name);
    lists->DeleteList(list, &done);
    return result;
}

// --- Upload and download --------------------------------------------------------------------------------

HRESULT CqoFDT_OnlineParameterImpl::CheckTransferAllowed() {
    if (!Neighbour<IqoFdtBaseDTM>()) return E_NOINTERFACE;
    // Looked at before the device is asked, so a cancelled transfer ends with E_ABORT even when
    // the device is offline.
    if (m_transferCancelled) return E_ABORT;
    bool online = false;
    const HRESULT result = GetOnline(&online);
    return FAILED(result) || online ? result : E_FAIL;
}

// Does not walk a list itself: the upload is handed over as an event with the invoke id, and the
// event's result counts as that of the upload. Once the event has been sent, a failure other than
// E_ABORT is returned as S_OK, so callers must look at success.
HRESULT CqoFDT_OnlineParameterImpl::DoReadParamListFromDevice(BSTR, BSTR invokeId, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Held([&] {
        HRESULT result = CheckTransferAllowed();
        if (FAILED(result)) return result;
        const auto events = Neighbour<IqoFdtDtmEvents>();
        if (!events) return E_NOINTERFACE;

        DelaySaveRequests(true);
        // Ends the delay on every way out of the lambda, so the two calls stay paired.
        const ScopeExit endDelay([&] { DelaySaveRequests(false); });
        {
            // The braces matter: relations are off only while the values arrive, and the count
            // must be back down before the check of all parameters below, which makes up for them
            // in one pass.
            const ScopedCount relationsOff(m_relationsOff);
            result = events->OnDtmEvent(CFdtVariant(EVENT_UPLOAD_LIST), CComVariant(CComBSTR(invokeId)));
        }
        {
            // The check works on stored values; this count covers just that pass. It runs after a
            // failed upload too.
            const ScopedCount deviceReadsOff(m_deviceReadsOff);
            RelationCheckForAllParams(EVALUATE_STORED);
        }
        if (SUCCEEDED(result)) {
            *success = VARIANT_TRUE;
            SetDataSetState(DATASET_ALL_LOADED);
        }
        SendActiveXMessage(AXM_UPLOAD_FINISHED, CComVariant(SUCCEEDED(result)));
        return result == E_ABORT ? E_ABORT : S_OK;
    });
}

HRESULT CqoFDT_OnlineParameterImpl::WriteDataSet(BSTR invokeId) {
    CComVariant list;
    const HRESULT result = GetDownloadList(&list);
    return FAILED(result) ? result : WriteParamIdList(list, invokeId, -1);
}

// Unlike in the upload, a failed write is returned with its own code, and then no finished message
// is sent. Without a list service nothing is written: the result is S_OK, success stays false and
// the message says so.
HRESULT CqoFDT_OnlineParameterImpl::DoWriteParamListToDevice(BSTR, BSTR invokeId, VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    *success = VARIANT_FALSE;
    return Held([&] {
        HRESULT result = CheckTransferAllowed();
        if (FAILED(result)) return result;
        if (Neighbour<IqoFDTParamList>()) {
            const auto events = Neighbour<IqoFdtDtmEvents>();
            if (!events) return E_NOINTERFACE;
            DelaySaveRequests(true);
            const ScopeExit endDelay([&] { DelaySaveRequests(false); });
            result =
                events->OnDtmEvent(CFdtVariant(EVENT_AUDIT_TRANSACTION), CComVariant(SHORT{VARIANT_TRUE}));
            if (SUCCEEDED(result)) {
                result = WriteDataSet(invokeId);
                // Closes the audit transaction after a failed write as well, but only if opening
                // it succeeded. Its own result is ignored, so the write's result stands.
                events->OnDtmEvent(CFdtVariant(EVENT_AUDIT_TRANSACTION), CComVariant(SHORT{VARIANT_FALSE}));
            }
            if (SUCCEEDED(result)) *success = VARIANT_TRUE;
        }
        ShowProgressPercentValue(0, 100, nullptr);
        if (FAILED(result)) return result;
        if (*success) SetDataSetState(DATASET_ALL_LOADED);
        SendActiveXMessage(AXM_DOWNLOAD_FINISHED, CComVariant(*success != VARIANT_FALSE));
        return S_OK;
    });
}

HRESULT CqoFDT_OnlineParameterImpl::CancelParamListTransfer(BSTR invokeId, VARIANT_BOOL* cancelled) {
    if (!cancelled) return E_INVALIDARG;
    *cancelled = VARIANT_FALSE;
    return Held([&] {
        const auto transfers = Neighbour<IqoFDTCommClientTransferParamList2>();
        if (!transfers) return E_NOINTERFACE;
        // S_FALSE: nothing is on its way yet, and the flag keeps it from starting.
        const HRESULT result = transfers->CancelAction(invokeId, cancelled);
        if (FAILED(result)) return result;
        // Set only once the service has accepted the cancellation. CheckTransferAllowed reads it
        // and turns away uploads and downloads of the data set.
        m_transferCancelled = true;
        *cancelled = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT CqoFDT_OnlineParameterImpl::ProcessParamIdList(VARIANT list, BSTR invokeId, LONG mode,
                                                       VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    // Here the error code reaches the caller as it is, and success merely repeats it.
    const HRESULT result = Held([&] { return ReadParamIdList(list, invokeId, mode); });
    *success = SUCCEEDED(result) ? VARIANT_TRUE : VARIANT_FALSE;
    return result;
}

HRESULT CqoFDT_OnlineParameterImpl::ProcessWriteParamIdList(VARIANT list, BSTR invokeId, LONG mode,
                                                            VARIANT_BOOL* success) {
    if (!success) return E_INVALIDARG;
    const HRESULT result = Held([&] { return WriteParamIdList(list, invokeId, mode); });
    *success = SUCCEEDED(result) ? VARIANT_TRUE : VARIANT_FALSE;
    return result;
}
