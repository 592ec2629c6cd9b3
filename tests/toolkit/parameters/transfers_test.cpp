// Single parameters and whole lists from and to a scripted device.

#include <gmock/gmock.h>

#include <functional>

#include "tests/toolkit/fixtures/ParameterObject.h"
#include "toolkit/parameters/qoFDT_OnlineParameterImpl.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Named lists as the DTM object keeps them.
class Lists : public IDispatchImpl<IqoFDTParamList> {
public:
    std::map<std::string, CComVariant> m_lists;
    DWORD m_refused = NO_PARAMETER;  // cannot be added

    HRESULT CreateList(VARIANT id, VARIANT, VARIANT, VARIANT, VARIANT_BOOL* done) override {
        *done = m_lists.emplace(TextOf(id), CComVariant()).second ? VARIANT_TRUE : VARIANT_FALSE;
        return *done ? S_OK : S_FALSE;
    }
    HRESULT DeleteList(VARIANT id, VARIANT_BOOL* done) override {
        *done = m_lists.erase(TextOf(id)) ? VARIANT_TRUE : VARIANT_FALSE;
        return S_OK;
    }
    HRESULT ListExists(VARIANT id, VARIANT_BOOL* exists, VARIANT_BOOL* done) override {
        *exists = m_lists.contains(TextOf(id)) ? VARIANT_TRUE : VARIANT_FALSE;
        *done = VARIANT_TRUE;
        return S_OK;
    }
    HRESULT GetLists(VARIANT, VARIANT* ids, VARIANT_BOOL* done) override {
        CComVariant names;
        for (const auto& list : m_lists) AppendVariantToArray(CComVariant(list.first), &names);
        *done = VARIANT_TRUE;
        return names.Detach(ids);
    }
    HRESULT AddToList(VARIANT id, VARIANT members, VARIANT_BOOL* done) override {
        LONG count = 0, first = 0;
        GetVariantArrayBounds(&count, &first, members);
        for (LONG i = 0; i < count; ++i) {
            CComVariant member;
            GetVariantArrayElement(&member, members, first + i);
            if (member.ulVal == m_refused) return E_OUTOFMEMORY;
            AppendVariantToArray(member, &m_lists[TextOf(id)]);
        }
        *done = VARIANT_TRUE;
        return S_OK;
    }
    HRESULT RemoveFromList(VARIANT, VARIANT, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetListMembers(VARIANT id, VARIANT* members, VARIANT_BOOL* done) override {
        *done = m_lists.contains(TextOf(id)) ? VARIANT_TRUE : VARIANT_FALSE;
        return *done ? VariantCopy(members, &m_lists[TextOf(id)]) : S_FALSE;
    }
    HRESULT SetListAttributes(VARIANT, VARIANT, VARIANT, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetListAttributes(VARIANT, VARIANT, VARIANT*, VARIANT_BOOL*) override { return E_NOTIMPL; }
};

class OnlineObject : public ParameterObjectWith<CqoFDT_OnlineParameterImpl>,
                     public Lists,
                     public IDispatchImpl<IqoFdtCommunicationClient4>,
                     public IDispatchImpl<IqoFdtSyncCommunicationClient>,
                     public IDispatchImpl<IqoFDTCommClientTransferParamList2>,
                     public IDispatchImpl<IqoFdtDtmEvents> {
public:
    BEGIN_COM_MAP(OnlineObject)
    COM_INTERFACE_ENTRY_CHAIN(ParameterObjectWith<CqoFDT_OnlineParameterImpl>)
    COM_INTERFACE_ENTRY(IqoFDTParamList)
    COM_INTERFACE_ENTRY(IqoFdtCommunicationClient4)
    COM_INTERFACE_ENTRY(IqoFdtSyncCommunicationClient)
    COM_INTERFACE_ENTRY(IqoFDTCommClientTransferParamList2)
    COM_INTERFACE_ENTRY(IqoFdtDtmEvents)
    END_COM_MAP()

    HRESULT m_answer = S_OK;  // of every request
    std::function<void()> m_meanwhile;

    HRESULT Answer(const std::string& request, VARIANT_BOOL* success) {
        Note(request);
        if (m_meanwhile) m_meanwhile();
        *success = m_answer == S_OK ? VARIANT_TRUE : VARIANT_FALSE;
        return m_answer;
    }
    // Lists go by a name of their own; what matters is how it begins.
    HRESULT AnswerList(const std::string& request, const VARIANT& list, LONG mode, VARIANT_BOOL* success) {
        const std::string name = TextOf(list);
        return Answer(request + " " + name.substr(0, name.size() - 36) + TextOf(m_lists[name]) + " mode " +
                          std::to_string(mode),
                      success);
    }

    HRESULT SetExternalCommunication(IUnknown*) override { return E_NOTIMPL; }
    HRESULT SendReadRequest(VARIANT id, VARIANT_BOOL* success) override {
        return Answer("read " + TextOf(id), success);
    }
    HRESULT SendWriteRequest(VARIANT id, VARIANT value, VARIANT_BOOL* success) override {
        return Answer("write " + TextOf(id) + " " + TextOf(value), success);
    }
    HRESULT SendConnectRequest(VARIANT, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SendBlockingReadRequest(VARIANT id, VARIANT_BOOL* success) override {
        return Answer("read and wait " + TextOf(id), success);
    }
    HRESULT SendBlockingWriteRequest(VARIANT id, VARIANT value, VARIANT_BOOL* success) override {
        return Answer("write and wait " + TextOf(id) + " " + TextOf(value), success);
    }
    HRESULT ReadParameterListFromDevice(VARIANT list, BSTR, LONG mode, VARIANT_BOOL* success) override {
        return AnswerList("read list", list, mode, success);
    }
    HRESULT WriteParameterListToDevice(VARIANT list, BSTR, LONG mode, VARIANT_BOOL* success) override {
        return AnswerList("write list", list, mode, success);
    }
    HRESULT CancelAction(BSTR, VARIANT_BOOL*) override { return S_FALSE; }
    HRESULT OnDtmEvent(VARIANT code, VARIANT data) override {
        Note("event " + TextOf(code) + " " + TextOf(data));
        return code.lVal == 53 ? m_answer : S_OK;
    }
};

class ParameterTransfer : public testing::Test {
protected:
    ParameterTransfer() {
        object->m_state = dsONLINE;
        object->m_savesAreNoted = false;
    }

    void Add(DWORD id, DWORD status, DWORD kind = 1) {
        ParInfo info;
        info.m_dwId = id;
        info.m_dwKind = kind;
        info.m_dwStatus = status;
        info.m_vtDataType = VT_I4;
        info.m_vValue = info.m_vMinValue = info.m_vMaxValue = CComVariant(LONG{0});
        info.Action(ACTION_BEFORE_READ) = &NoteAction<'r'>;
        info.Action(ACTION_AFTER_READ) = &NoteAction<'R'>;
        info.Action(ACTION_BEFORE_WRITE) = &NoteAction<'w'>;
        info.Action(ACTION_AFTER_WRITE) = &NoteAction<'W'>;
        object->AddParameter(info);
    }
    template <char action>
    static HRESULT NoteAction(IqoFdtParameterHandler4* handler, DWORD id) {
        static_cast<OnlineObject*>(handler)->Note(action + std::to_string(id));
        return S_OK;
    }
    DWORD Status(DWORD id) { return object->Parameters().Find(id)->m_dwStatus & ~PS_NOT_READ; }

    CComPtr<CComObject<OnlineObject>> object = NewObject<OnlineObject>();
    VARIANT_BOOL success = VARIANT_FALSE;
};

TEST_F(ParameterTransfer, ReadsOnlyOnlineAndWhatIsReadable) {
    Add(1, PS_READABLE);
    Add(2, PS_WRITABLE);
    EXPECT_EQ(object->ReadDeviceParameter(Id(1), &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_EQ(object->BlockingReadDeviceParameter(Id(2), &success), S_OK);
    EXPECT_EQ(success, VARIANT_FALSE);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("r1", "read 1", "R1", "r2", "R2"));
    object->m_state = dsCOMMUNICATIONSET;
    EXPECT_EQ(object->ReadDeviceParameter(Id(1), &success), S_OK);
    EXPECT_EQ(success, VARIANT_FALSE);
    EXPECT_THAT(object->TakeProtocol(), IsEmpty());
}

// A wait lets everything in.
TEST_F(ParameterTransfer, SurvivesWhatHappensDuringARequest) {
    Add(1, PS_READABLE);
    object->m_meanwhile = [&] { object->Clear(); };
    EXPECT_EQ(object->BlockingReadDeviceParameter(Id(1), &success),
              E_INVALIDARG);  // it has no action any more

    Add(1, PS_READABLE);
    object->m_meanwhile = [&] { object.Release(); };
    OnlineObject* dtm = object;
    EXPECT_EQ(dtm->BlockingReadDeviceParameter(Id(1), &success), S_OK);
}

TEST_F(ParameterTransfer, WritesOrKeepsForLater) {
    Add(1, PS_WRITABLE);
    Add(2, PS_READABLE);
    EXPECT_EQ(object->WriteDeviceParameter(Id(1), CComVariant(5), &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_EQ(object->BlockingWriteDeviceParameter(Id(1), CComVariant(5), &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("write 1 5", "w1", "write and wait 1 5", "W1"));

    // What the device did not take is no success.
    object->m_answer = S_FALSE;
    EXPECT_EQ(object->WriteDeviceParameter(Id(1), CComVariant(5), &success), S_OK);
    EXPECT_EQ(success, VARIANT_FALSE);
    EXPECT_EQ(object->BlockingWriteDeviceParameter(Id(1), CComVariant(5), &success), S_OK);
    EXPECT_EQ(success, VARIANT_FALSE);

    EXPECT_EQ(object->WriteDeviceParameter(Id(2), CComVariant(5), &success), S_OK);
    EXPECT_EQ(Status(2), PS_READABLE | PS_CHANGED);
    object->m_state = dsCONFIGURED;
    EXPECT_EQ(object->WriteDeviceParameter(Id(1), CComVariant(6), &success), S_OK);
    EXPECT_EQ(success, VARIANT_FALSE);
    EXPECT_EQ(object->Parameters().Find(1)->m_vValue->lVal, 6);
    EXPECT_EQ(Status(1), PS_WRITABLE | PS_CHANGED | PS_MODIFIED);
}

TEST_F(ParameterTransfer, TakesTheDevicesAnswer) {
    Add(1, PS_READABLE | PS_MODIFIED);
    EXPECT_EQ(object->OnDevParResponse(VARIANT_TRUE, Id(1), CComVariant(7), nullptr), S_OK);
    EXPECT_EQ(object->Parameters().Find(1)->m_vDisplayValue->lVal, 7);
    EXPECT_EQ(object->Parameters().Find(1)->m_vValue->lVal, 0);
    EXPECT_EQ(object->Parameters().Find(1)->m_dwStatus, PS_READABLE);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("event 9 1", "message 9997 [1, 7]"));

    EXPECT_EQ(object->OnDevParResponse(VARIANT_FALSE, Id(1), CComVariant(), CComBSTR(u"100% %s")), S_OK);
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("event 9 1", "response error of 1: 100% %s", "report 100% %s"));
}

TEST_F(ParameterTransfer, UpdateListEndsAtItsBracket) {
    for (DWORD id : {5u, 6u, 253u}) Add(id, PS_READABLE);
    EXPECT_EQ(object->PerformUpdateRelationActions(1, CComBSTR(u"update(5,99,6)relation(9,253)")),
              E_INVALIDARG);
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("r5", "read and wait 5", "R5", "r6", "read and wait 6", "R6"));
    EXPECT_EQ(object->PerformUpdateRelationActions(1, CComBSTR(u"update(")), E_INVALIDARG);
}

TEST_F(ParameterTransfer, BuildsTheStandardListsOnce) {
    Add(1, 0x31);
    Add(2, 0x70);
    Add(3, 0x50);
    Add(4, 0x70, 0);
    CComVariant name;
    EXPECT_EQ(object->GetUploadList(&name), S_OK);
    EXPECT_EQ(name, CComVariant(u"UploadList"));
    EXPECT_EQ(TextOf(object->m_lists["UploadList"]), "[2, 3]");
    EXPECT_EQ(object->GetDownloadList(&name), S_OK);
    EXPECT_EQ(TextOf(object->m_lists["DownloadList"]), "[2]");
    Add(5, 0x70);
    EXPECT_EQ(object->GetUploadList(&name), S_OK);
    EXPECT_EQ(TextOf(object->m_lists["UploadList"]), "[2, 3]");

    object->m_lists.clear();
    object->m_refused = 3;
    EXPECT_EQ(object->GetUploadList(&name), E_OUTOFMEMORY);
    EXPECT_THAT(object->m_lists, IsEmpty());
}

TEST_F(ParameterTransfer, ListsGoWithTheirActionsAndLeaveNothingBehind) {
    Add(1, 0x70);
    Add(2, 0x70);
    CComVariant list;
    object->GetUploadList(&list);
    EXPECT_EQ(object->ProcessParamIdList(list, nullptr, 1, &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("r1", "r2", "read list UploadList[1, 2] mode 1", "R1", "R2"));
    for (const HRESULT answer : {E_ABORT, E_FAIL}) {
        object->m_answer = answer;
        EXPECT_EQ(object->ProcessParamIdList(list, nullptr, 1, &success), answer);
        EXPECT_EQ(success, VARIANT_FALSE);
        EXPECT_EQ(object->ProcessWriteParamIdList(list, nullptr, 1, &success), answer);
        EXPECT_EQ(object->m_lists.size(), 1u);
    }
}

TEST_F(ParameterTransfer, GroupsHaveRequestsOfTheirOwn) {
    for (DWORD id : {1u, 2u, 3u, 4u}) Add(id, 0x70);
    const auto refuse = [](IqoFdtParameterHandler4*, IqoFdtCommunicationClient4*, VARIANT,
                           VARIANT_BOOL* allowed) {
        *allowed = VARIANT_FALSE;
        return S_OK;
    };
    object->m_transferEntries = {{2, CComVariant(u"a"), CONDITION_READ},
                                 {3, CComVariant(u"b"), CONDITION_WRITE, refuse},
                                 {4, CComVariant(u"a"), CONDITION_SET}};
    CComVariant list;
    object->GetUploadList(&list);
    object->TakeProtocol();
    EXPECT_EQ(object->ReadParamIdList(list, nullptr, 1), S_OK);
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("r1", "r2", "r3", "r4", "read list UploadList[1, 3] mode 1",
                            "read list [2, 4] mode 1", "R1", "R2", "R3", "R4"));
    EXPECT_EQ(object->WriteParamIdList(list, nullptr, -1), E_ACCESSDENIED);
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("w1", "w2", "w3", "w4", "write list UploadList[1, 2] mode -1"));
}

TEST_F(ParameterTransfer, UploadRunsRelationsAfterwards) {
    Add(1, 0x70);
    ParInfo relations;
    relations.m_vRelations = CComVariant(u"relation(1,1,10,3)");  // nothing more is read from the device
    object->SetParamAttributes(1, PA_RELATIONS, relations);
    EXPECT_EQ(object->UploadDeviceParameter(nullptr, &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("event 53 ", "message 10011 3", "modified",
                                                    "message 9999 3", "message 10012 True"));
    object->m_answer = E_ABORT;
    EXPECT_EQ(object->DoReadParamListFromDevice(nullptr, CComBSTR(u"id"), &success), E_ABORT);
    EXPECT_EQ(success, VARIANT_FALSE);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("event 53 id", "message 10011 3", "message 10012 False"));

    EXPECT_EQ(object->CancelParamListTransfer(nullptr, &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_EQ(object->DoReadParamListFromDevice(nullptr, nullptr, &success), E_ABORT);
    EXPECT_THAT(object->TakeProtocol(), IsEmpty());
}

TEST_F(ParameterTransfer, DownloadIsOneAuditTransaction) {
    Add(1, 0x70);
    EXPECT_EQ(object->DownloadDeviceParameter(nullptr, &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("event 52 -1", "w1", "write list DownloadList[1] mode -1", "W1", "event 52 0",
                            "end progress 0", "modified", "message 9999 3", "message 10013 True"));
    object->m_state = dsCONFIGURED;
    EXPECT_EQ(object->DownloadDeviceParameter(nullptr, &success), E_FAIL);
    EXPECT_EQ(success, VARIANT_FALSE);
}

TEST_F(ParameterTransfer, ConditionalActionsBelongToLists) {
    Add(1, 0x70);
    object->m_lists["Guarded"] = CComVariant();
    CComVariant members;
    SingleIdArray(1, &members);
    object->AddToList(CComVariant(u"Guarded"), members, &success);
    SVariantQuad entry;
    entry.operations = CONDITION_READ;
    entry.moments = CONDITION_BEFORE;
    entry.list = CComVariant(u"Guarded");
    entry.action = [](IqoFdtParameterHandler4*, IqoFdtCommunicationClient4*, VARIANT, void*) {
        return E_ACCESSDENIED;
    };
    object->m_conditionalActions = {entry};
    EXPECT_EQ(object->RunParamAction(1, ACTION_BEFORE_READ), E_ACCESSDENIED);
    EXPECT_EQ(object->RunParamAction(1, ACTION_AFTER_READ), S_OK);
    EXPECT_EQ(object->RunParamAction(1, ACTION_BEFORE_WRITE), S_OK);
    EXPECT_EQ(object->RunParamAction(1, 7), S_OK);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("r1", "R1", "w1"));
}

// --- Parameters inside others ---------------------------------------------------------------------------

class MemberReference : public ParameterTransfer {
protected:
    void AddBytes(DWORD id, const OLECHAR* hex, DWORD length) {
        ParInfo info;
        info.m_dwId = id;
        info.m_vtDataType = VT_ARRAY | VT_UI1;
        CComVariant bytes(hex);
        FdtVariantChangeType(&bytes, &bytes, VT_ARRAY | VT_UI1);
        info.m_vValue = std::move(bytes);
        info.m_vMinValue = info.m_vMaxValue = CComVariant(length);
        info.m_bDataSet = FALSE;
        object->AddParameter(info);
    }
    void AddByte(DWORD id) {
        ParInfo info;
        info.m_dwId = id;
        info.m_vtDataType = VT_UI1;
        info.m_vValue = CComVariant(BYTE{0});
        info.m_bDataSet = FALSE;
        object->AddParameter(info);
    }
    std::string Value(DWORD id) { return TextOf(object->Parameters().Find(id)->m_vValue); }
};

TEST_F(MemberReference, ServantsAreCutOutAndPutBack) {
    object->m_state = dsCONFIGURED;
    AddBytes(1, u"A50F", 2);
    AddByte(2);
    object->m_memberReferences.Add(1, 2, 4);
    EXPECT_EQ(object->RunParamAction(1, ACTION_AFTER_READ), S_OK);
    EXPECT_EQ(Value(2), "250");
    EXPECT_EQ(object->SetParameterValue(Id(2), CComVariant(0)), S_OK);
    EXPECT_EQ(Value(1), "0500");
    object->TakeProtocol();
    EXPECT_EQ(object->m_memberReferences.RunAllMemberRefServices(), S_OK);
    EXPECT_THAT(object->TakeProtocol(), IsEmpty());
}

TEST_F(MemberReference, ServantOutsideItsMasterIsRefused) {
    AddBytes(1, u"A50F", 2);
    AddByte(2);
    object->m_memberReferences.Add(1, 2, 12);
    EXPECT_EQ(object->m_memberReferences.InvokeMemberRefService(1, ACTION_AFTER_READ), E_UNEXPECTED);
    EXPECT_EQ(object->m_memberReferences.InvokeMemberRefService(2, ACTION_AFTER_SET), E_UNEXPECTED);
    EXPECT_EQ(Value(1), "A50F");
    EXPECT_EQ(object->m_memberReferences.InvokeMemberRefService(3, ACTION_AFTER_READ), S_FALSE);
    object->m_memberReferences.Add(2, 1, 0);
    EXPECT_EQ(object->m_memberReferences.InvokeMemberRefService(1, ACTION_AFTER_READ), E_FAIL);
}

}  // namespace
