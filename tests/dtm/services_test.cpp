// Services of the core that show inside an object only.

#include "tests/dtm/dtm_fixture.h"
#include "toolkit/include/qoFDT_ValueLists.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Writes down what goes to the DTM thread, which it does not have.
class SilentDtm : public TestDtm {
public:
    // Each event becomes one line of text, such as "ETM_UPDATE_ADD 1 every 500". Data that
    // FromVariant rejects leaves just the name of the code.
    HRESULT SendThreadEvent(DWORD code, const VARIANT& data) override {
        SParamUpdateInfo entry;
        std::string line = ToUtf8(EventCodeName(code));
        if (entry.FromVariant(data))
            line += FormatText(" %u every %u", entry.m_dwParamId, entry.m_dwInterval);
        events.push_back(line);
        // The line is stored first and react is emptied before it runs. A handler that sends
        // events itself therefore finds its lines behind this one and is not called again from
        // within them.
        if (react) std::exchange(react, nullptr)();
        return S_OK;
    }
    std::vector<std::string> events;
    std::function<void()> react;  // inside the next event
};

}  // namespace

class Services : public DtmTest {
protected:
    Services() {
        CComObject<SilentDtm>* created = nullptr;
        EXPECT_EQ(CComObject<SilentDtm>::CreateInstance(&created), S_OK);
        // CreateInstance hands out an object with a reference count of zero, so this assignment
        // takes the first reference.
        object = created;
    }
    CComPtr<CComObject<SilentDtm>> object;
};

TEST_F(Services, TellTheThreadOnlyDifferencesOfLiveValues) {
    const auto want = [&](const char16_t* client, std::vector<SParamUpdateInfo> entries) {
        object->events.clear();
        object->SetParameterUpdateList(CComBSTR(client), entries);
        return object->events;
    };
    EXPECT_THAT(want(u"A", {{1, 500}, {2, 500}}),
                ElementsAre("ETM_UPDATE_ADD 1 every 500", "ETM_UPDATE_ADD 2 every 500"));
    EXPECT_THAT(want(u"A", {{1, 500}, {2, 500}}), IsEmpty());
    // Differences are taken per client: parameter 1 counts as an addition for B although A has it
    // at the same interval.
    EXPECT_THAT(want(u"B", {{1, 500}}), ElementsAre("ETM_UPDATE_ADD 1 every 500"));
    // Additions and changes follow the order of the new list, then come the removals. A removal
    // carries the interval that was in force, here 500.
    EXPECT_THAT(want(u"A", {{3, 100}, {1, 200}}),
                ElementsAre("ETM_UPDATE_ADD 3 every 100", "ETM_UPDATE_CHANGE 1 every 200",
                            "ETM_UPDATE_REMOVE 2 every 500"));

    // The client leaves while its next list is being sent: nothing of it may stay.
    object->react = [&] { object->SetParameterUpdateList(CComBSTR(u"A"), {}); };
    // Before this call A has 3 at 100 and 1 at 200. During "ADD 4" the handler sets an empty list
    // for A, which removes 1, 3 and also 4, whose own event is still under way. The outer call
    // then has to give up, so 5 is not added.
    EXPECT_THAT(want(u"A", {{4, 100}, {5, 100}}),
                ElementsAre("ETM_UPDATE_ADD 4 every 100", "ETM_UPDATE_REMOVE 1 every 200",
                            "ETM_UPDATE_REMOVE 3 every 100", "ETM_UPDATE_REMOVE 4 every 100"));
}

TEST_F(Services, AnswerForEachInterfaceOnce) {
    const CComPtr<IUnknown> identity(object->GetControllingUnknown());
    // The pointer is stored through void** without conversion, so equality means the very same
    // interface pointer, not merely the same object.
    const auto same = [&](REFIID iid) {
        CComPtr<IUnknown> found;
        EXPECT_EQ(object->QueryInterface(iid, reinterpret_cast<void**>(&found)), S_OK);
        return found.p == identity.p;
    };
    EXPECT_TRUE(same(IID_IUnknown));
    EXPECT_TRUE(same(IID_IDispatch));
    EXPECT_TRUE(same(TestProfile().deviceInterface));
    EXPECT_FALSE(same(__uuidof(IDtm)));

    const CComQIPtr<IqoFdtOnlineParameter> first(identity.p);
    const CComQIPtr<IqoFdtOnlineParameter2> second(identity.p);
    EXPECT_EQ(static_cast<void*>(first.p), second.p);
}

TEST_F(Services, ReadTheirOwnFormatVersion) {
    CComBSTR text;
    DWORD format = 0, data = 1;
    ASSERT_EQ(object->GetFormatVersionString(&text), S_OK);
    EXPECT_EQ(text, u"{00000003-0000-0000-0000-000000000000}");
    // The second and third groups join to one number: 0012 and abCD give 0x0012ABCD. Small and
    // capital hex digits count alike.
    EXPECT_EQ(object->AnalyzeFormatVersionString(CComBSTR(u"{00000003-0012-abCD-0000-000000000000}"), &format,
                                                 &data),
              S_OK);
    EXPECT_EQ(format, 3u);
    EXPECT_EQ(data, 0x12ABCDu);
    for (const char16_t* other : {u"", u"{00000004-0000-0000-0000-000000000000}", u"{00000003-0000}"})
        EXPECT_EQ(object->AnalyzeFormatVersionString(CComBSTR(other), &format, &data), E_INVALIDARG);
}

TEST_F(Services, CopyListsForDialogs) {
    CComVariant names, members;
    VARIANT_BOOL done = VARIANT_FALSE;
    const CComVariant none;
    const CComQIPtr<IqoFDTParamList> lists(object->GetControllingUnknown());
    lists->CreateList(CComVariant(u"Group"), none, none, none, &done);
    CComVariant id;
    SingleIdArray(TEST_RANGE, &id);
    lists->CreateList(CComVariant(u"Part"), CComVariant(u"Group"), none, none, &done);
    lists->AddToList(CComVariant(u"Part"), id, &done);
    // Copying the outer list takes the nested one along. Both names get the suffix _COPY, and the
    // copy of Part has a member list of its own.
    ASSERT_EQ(object->CopyParameterList(CComVariant(u"Group"), none, CComVariant(u"")), S_OK);
    ASSERT_EQ(lists->GetLists(CComVariant(u"Group_COPY"), names.Out(), &done), S_OK);
    ASSERT_EQ(names.vt, VT_ARRAY | VT_VARIANT);
    ASSERT_EQ(lists->GetListMembers(CComVariant(u"Part_COPY"), members.Out(), &done), S_OK);
    EXPECT_TRUE(done && members.vt == (VT_ARRAY | VT_VARIANT));
}
