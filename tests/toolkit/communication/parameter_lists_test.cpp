/*
 * Tests a tree of named lists, with their members and attributes, through a small COM object that
 * does nothing but host the implementation. Each test starts with no lists and builds what it
 * needs with Create. An outcome is read from the HRESULT together with the shared done flag, which
 * has to be looked at before the next call writes it again. Lists come back as ShowValue texts
 * such as "[I4 7]", so the type of a value is compared along with the value.
 */
#include "toolkit/communication/qoFDT_ParameterListImpl.h"

#include <gmock/gmock.h>

#include "tests/toolkit/show_value.h"
#include "toolkit/include/qoFDT_ValueLists.h"

namespace {

class ListOwner : public CComObjectRootEx<CComSingleThreadModel>, public CqoFDT_ParameterListImpl {
public:
    BEGIN_COM_MAP(ListOwner)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ParameterListImpl)
    END_COM_MAP()
};

// Builds the array by appending one element after another to an empty variant.
CComVariant Elements(std::initializer_list<CComVariant> elements) {
    CComVariant array;
    for (const CComVariant& element : elements) AppendVariantToArray(element, &array);
    return array;
}

class ParameterLists : public testing::Test {
protected:
    ParameterLists() {
        CComObject<ListOwner>* object = nullptr;
        CComObject<ListOwner>::CreateInstance(&object);
        // CreateInstance hands the object out without a reference; this assignment takes the first
        // one, and the pointer releases the object with the fixture.
        lists = object;
    }
    HRESULT Create(const CComVariant& id, const CComVariant& parent = {}) {
        return lists->CreateList(id, parent, CComVariant(), CComVariant(), &done);
    }
    std::string Members(const CComVariant& id) {
        CComVariant members;
        EXPECT_EQ(lists->GetListMembers(id, members.Out(), &done), S_OK);
        return ShowValue(members);
    }
    std::string Children(const CComVariant& id) {
        CComVariant ids;
        EXPECT_EQ(lists->GetLists(id, ids.Out(), &done), S_OK);
        return ShowValue(ids);
    }
    bool Exists(const CComVariant& id) {
        VARIANT_BOOL exists = VARIANT_FALSE;
        EXPECT_EQ(lists->ListExists(id, &exists, &done), S_OK);
        return exists != VARIANT_FALSE;
    }

    CComPtr<ListOwner> lists;
    VARIANT_BOOL done = VARIANT_FALSE;
    const CComVariant a{u"A"}, b{u"B"};
};

}  // namespace

TEST_F(ParameterLists, FormATree) {
    EXPECT_EQ(Create(b, a), S_FALSE);  // no such parent
    EXPECT_EQ(Create(a), S_OK);
    EXPECT_TRUE(done);
    // A second list of the same name is refused with S_FALSE, and done falls back to false.
    EXPECT_EQ(Create(a), S_FALSE);
    EXPECT_FALSE(done);
    EXPECT_EQ(Create(b, a), S_OK);
    // An empty id asks for the lists that have no parent. A list without children gives an empty
    // variant, not an empty array.
    EXPECT_EQ(Children({}), "[BSTR A]");
    EXPECT_EQ(Children(a), "[BSTR B]");
    EXPECT_EQ(Children(b), "EMPTY");

    // Deleting a list takes its children along, so b goes with a.
    EXPECT_EQ(lists->DeleteList(a, &done), S_OK);
    EXPECT_FALSE(Exists(a) || Exists(b));
    EXPECT_EQ(lists->DeleteList(a, &done), S_FALSE);
}

TEST_F(ParameterLists, NamesMatchByTypeAndCase) {
    // 5u is stored as an unsigned variant and 5 as a signed one, so equal numbers still name
    // different lists.
    Create(CComVariant(5u));
    Create(a);
    EXPECT_TRUE(Exists(CComVariant(5u)));
    EXPECT_FALSE(Exists(CComVariant(5)));
    EXPECT_FALSE(Exists(CComVariant(u"a")));
}

TEST_F(ParameterLists, KeepMembersInOrder) {
    EXPECT_EQ(lists->AddToList(a, Elements({10}), &done), S_FALSE);
    Create(a);
    EXPECT_EQ(Members(a), "EMPTY");
    EXPECT_EQ(lists->AddToList(a, Elements({10, 7, 10}), &done), S_OK);
    // Members must come as an array, even a single one. The refused call leaves the list as it
    // was, as the next line shows.
    EXPECT_EQ(lists->AddToList(a, CComVariant(3), &done), E_INVALIDARG);
    EXPECT_EQ(Members(a), "[I4 10, I4 7, I4 10]");

    // Removal takes out each member equal to the given one, so both 10s go and 7 stays. When
    // nothing matches, the call still succeeds and only done tells that nothing changed, unlike
    // the S_FALSE for a list that does not exist.
    EXPECT_EQ(lists->RemoveFromList(a, Elements({10}), &done), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(Members(a), "[I4 7]");
    EXPECT_EQ(lists->RemoveFromList(a, Elements({10}), &done), S_OK);
    EXPECT_FALSE(done);
}

TEST_F(ParameterLists, CarryAttributes) {
    Create(a);
    EXPECT_EQ(lists->SetListAttributes(a, CComVariant(1), CComVariant(2), &done), S_OK);  // nothing to set
    EXPECT_EQ(lists->SetListAttributes(a, Elements({u"k", u"l"}), Elements({1, 2}), &done), S_OK);
    // Sets k anew and leaves l alone, so l is still 2 at the end.
    EXPECT_EQ(lists->SetListAttributes(a, Elements({u"k"}), Elements({3}), &done), S_OK);
    // Two names with three values are refused before anything is set: k stays 3 and does not go
    // back to 1.
    EXPECT_EQ(lists->SetListAttributes(a, Elements({u"k", u"l"}), Elements({1, 2, 3}), &done), E_INVALIDARG);
    CComVariant values;
    // Values come in the order of the names asked for, with EMPTY in the place of a name that is
    // not set.
    EXPECT_EQ(lists->GetListAttributes(a, Elements({u"l", u"missing", u"k"}), values.Out(), &done), S_OK);
    EXPECT_EQ(ShowValue(values), "[I4 2, EMPTY, I4 3]");
}
