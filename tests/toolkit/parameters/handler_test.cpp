/*
 * Tests the parameter handler as a whole: changing a value, running the relations that hang on it,
 * validating, formatting, and translating ids and columns. A test stores rows in a
 * ParameterObject, calls the handler and compares the protocol, a list in which the object notes
 * messages and calls in their order; TakeProtocol hands the list over and starts a new one. A
 * change converts the value, runs the row's actions, sends messages and collects relations. These
 * run when the last delay ends, and each pair of action and target in a relation text can alter
 * another parameter.
 */
#include <gmock/gmock.h>

#include "tests/toolkit/fixtures/ParameterObject.h"
#include "toolkit/include/ScopeExit.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Lines = std::vector<std::string>;

// Minimum and maximum are both 0, which stands for no range. The row is modifiable, lies outside
// the data set and displays the value that it stores, so a test only has to change what it is
// about.
ParInfo Number(DWORD id, LONG value, const OLECHAR* relations = nullptr) {
    ParInfo info;
    info.m_dwId = id;
    info.m_bsName = info.m_bsStrId = CComBSTR(FormatText(u"P%u", id));
    info.m_vtDataType = VT_I4;
    info.m_dwStatus = PS_MODIFIABLE;
    info.m_bDataSet = FALSE;
    info.m_vMinValue = info.m_vMaxValue = CComVariant(LONG{0});
    info.m_vValue = info.m_vDisplayValue = CComVariant(value);
    if (relations) info.m_vRelations = CComVariant(relations);
    return info;
}

class ParameterHandler : public testing::Test {
protected:
    ParameterHandler() { object->m_savesAreNoted = false; }

    void Add(const ParInfo& info) { object->AddParameter(info); }
    const ParInfo& Stored(DWORD id) { return *object->Parameters().Find(id); }

    CComPtr<CComObject<ParameterObject>> object = NewObject<ParameterObject>();
};

// --- Changes --------------------------------------------------------------------------------------------

TEST_F(ParameterHandler, ChangeRunsInItsOrder) {
    object->m_savesAreNoted = true;
    ParInfo info = Number(10, 5, u"relation(10,3)");
    info.m_dwKind = 1;
    info.m_bDataSet = TRUE;
    // The action runs while the old value is still stored, so reading it back here notes 5 and not
    // 6.
    info.Action(ACTION_BEFORE_SET) = [](IqoFdtParameterHandler4* handler, DWORD) {
        CComVariant value;
        handler->GetParameterValue(Id(10), &value);
        static_cast<ParameterObject*>(handler)->Note("before set " + TextOf(value));
        return S_OK;
    };
    info.Action(ACTION_AFTER_SET) = [](IqoFdtParameterHandler4* handler, DWORD) {
        static_cast<ParameterObject*>(handler)->Note("after set");
        return E_FAIL;  // does not undo the change
    };
    Add(info);

    EXPECT_EQ(object->SetParameterValue(Id(10), CComVariant(u"6")), S_OK);
    // The text 6 is converted first, so the audit sees a VT_I4 going from 5 to 6. Message 9985
    // with the new value is sent only after the second action. There are four delay save and four
    // allow save, nested so that the last delay ends only after the relation has run. Action 10
    // with target 3 becomes message 10011 with 3.
    EXPECT_THAT(
        object->TakeProtocol(),
        ElementsAre("delay save", "audit P10 (VT_I4): 5 -> 6", "delay save", "before set 5", "modified",
                    "message 9999 1", "after set", "message 9985 [10, 6]", "modified", "allow save",
                    // the relation is collected
                    "delay save", "allow save",
                    // and runs when all is done
                    "delay save", "message 10011 3", "allow save", "allow save"));
    EXPECT_EQ(Stored(10).m_dwStatus, PS_MODIFIABLE | PS_CHANGED | PS_NOT_READ);

    // An equal value skips audit, actions and relations, but message 9985 is still sent.
    EXPECT_EQ(object->SetParameterValue(Id(10), CComVariant(6)), S_OK);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("delay save", "message 9985 [10, 6]", "allow save"));

    // A value that can't be converted changes nothing, and saving is allowed again on this way out
    // too.
    EXPECT_EQ(object->SetParameterValue(Id(10), CComVariant(u"six")), DISP_E_TYPEMISMATCH);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("delay save", "allow save"));
    EXPECT_EQ(Stored(10).m_vValue->lVal, 6);
}

TEST_F(ParameterHandler, TellsPartnersOfAReference) {
    ParamDictionary dictionary;
    ParInfo reference = Number(5, 0);
    reference.m_wValueType = VALTYPE_REFERENCE;
    reference.m_vtDataType = VT_UI4;
    dictionary.AddEnumParam(reference, 6, 6);
    dictionary.AddNumericParam(Number(6, 0), {0, 0, 1, 1});
    object->AddDefinitions(dictionary);
    // The definitions are added twice, yet the messages below come once each, so Clear has to
    // forget the reference pairs as well.
    object->Clear();
    object->AddDefinitions(dictionary);  // as for another device type

    EXPECT_EQ(object->SetParameterValue(CComVariant(u"P5"), CComVariant(2)), S_OK);
    // The value goes through to 6 and both ids get a message; 5 itself keeps the number 6, which
    // is its link.
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("message 9985 [5, 2]", "message 9985 [6, 2]"));
    EXPECT_EQ(Stored(6).m_vValue->lVal, 2);
    EXPECT_EQ(Stored(5).m_vValue->ulVal, 6u);

    EXPECT_EQ(object->RemoveParamRefPair(Id(6)), S_OK);
    CComVariant partner;
    EXPECT_EQ(object->GetRefParam(Id(5), &partner), E_FAIL);
}

TEST_F(ParameterHandler, TakesOverOtherCollections) {
    Add(Number(2, 1));
    CParamCollection other;
    other.AddParameter(Number(1, 9));
    other.AddParameter(Number(2, 9));
    // CopyParamCollection adds rows that are absent and leaves present ones alone, so 2 keeps its
    // 1. CopyValuesFrom below does the opposite: 2 becomes 9, and the unknown 3 isn't added.
    EXPECT_EQ(object->CopyParamCollection(&other), S_OK);
    EXPECT_EQ(Stored(1).m_vValue->lVal, 9);
    EXPECT_EQ(Stored(2).m_vValue->lVal, 1);
    other.DeleteParameter(1);
    other.AddParameter(Number(3, 9));
    EXPECT_EQ(object->CopyValuesFrom(&other), S_OK);
    EXPECT_EQ(Stored(2).m_vValue->lVal, 9);
    EXPECT_FALSE(object->Exists(3));
    EXPECT_EQ(object->CopyValuesFrom(nullptr), E_INVALIDARG);
}

TEST_F(ParameterHandler, ProgressComesEveryFivePercent) {
    // 1 is shown, then nothing until 5 more percent are done, at 6, 11 and 16. 21 would be next,
    // but the transfer is cancelled by then. 0 ends the display even so.
    for (LONG done = 1; done <= 20; ++done) object->ShowProgressPercentValue(done, 100, nullptr);
    object->m_transferCancelled = true;
    for (LONG done = 21; done <= 40; ++done) object->ShowProgressPercentValue(done, 100, nullptr);
    object->ShowProgressPercentValue(0, 100, nullptr);
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("progress 1", "progress 6", "progress 11", "progress 16", "end progress 0"));
}

// --- Relations ------------------------------------------------------------------------------------------

TEST_F(ParameterHandler, RelationTextsEndAtTheirBracket) {
    struct Case {
        const char16_t* text;
        HRESULT result;
        Lines messages;
    };
    // The text is a list of pairs, action then target, read up to the closing bracket; action 10
    // sends 10011 and 11 sends 10010. A missing bracket is tolerated, and an action without a
    // target is dropped. The unknown action 99 and x, which is no number, are passed over. A text
    // without a relation part is an error.
    const Case cases[] = {
        {u"relation(10,5)", S_OK, {"message 10011 5"}},
        {u"relation( 11, 5,10,6)", S_OK, {"message 10010 5", "message 10011 6"}},
        {u"relation(10,5)update(10,6,10,7)", S_OK, {"message 10011 5"}},
        {u"relation(10,5,", S_OK, {"message 10011 5"}},
        {u"relation(10,", S_OK, {}},
        {u"relation(10)", S_OK, {}},
        {u"relation()", S_OK, {}},
        {u"relation(99,5,x,6)", S_OK, {}},
        {u"update(10,5)", E_INVALIDARG, {}},
    };
    for (const Case& test : cases) {
        EXPECT_EQ(object->PerformRelationActions(1, test.text, false, EVALUATE_STORED), test.result);
        EXPECT_EQ(object->TakeProtocol(), test.messages) << ToUtf8(test.text);
    }
}

TEST_F(ParameterHandler, DelayedRelationsRunOnceAtTheEnd) {
    Add(Number(1, 0, u"relation(10,25,11,7)"));
    Add(Number(2, 0, u"relation(10,26,11,7,11,8)"));
    // Delays are counted: two calls with true need two with false, and the relations of both
    // changes wait for the second.
    object->SetDelayRelCheck(true);
    object->SetParameterValue(Id(1), CComVariant(1));
    object->SetDelayRelCheck(true);
    object->SetParameterValue(Id(2), CComVariant(1));
    object->SetDelayRelCheck(false);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("message 9985 [1, 1]", "message 9985 [2, 1]"));
    object->SetDelayRelCheck(false);
    // A pair that was collected twice runs once, as 11 with 7 does. Action 10 runs a single time
    // for both rows, with the first target 25; 26 isn't sent.
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("message 10011 25", "message 10010 7", "message 10010 8"));
    // The extra call must not upset the count: the change after it runs its relations at once.
    object->SetDelayRelCheck(false);  // one too many
    object->SetParameterValue(Id(1), CComVariant(2));
    EXPECT_THAT(object->TakeProtocol(),
                ElementsAre("message 9985 [1, 2]", "message 10011 25", "message 10010 7"));
}

TEST_F(ParameterHandler, AllRelationsRunOnceEach) {
    Add(Number(1, 0, u"relation(11,7,11,7)"));
    Add(Number(2, 0, u"update(3)relation(11,7,11,8)"));
    // Action 11 with target 7 stands in these texts three times and runs once. The relation part
    // of row 2 is found although an update part stands before it.
    EXPECT_EQ(object->RelationCheckForAllParams(EVALUATE_STORED), S_OK);
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("message 10010 7", "message 10010 8"));
    // While this counter is raised, the check runs no relation and still returns S_OK.
    const ScopedCount relationsOff(object->m_relationsOff);
    EXPECT_EQ(object->RelationCheckForAllParams(EVALUATE_STORED), S_OK);
    EXPECT_THAT(object->TakeProtocol(), IsEmpty());
}

// A device class that answers for some parameters.
class DeviceObject : public ParameterObject {
public:
    // The return value counts only when handled is set. For target 20 it says not valid, which
    // locks the parameter; for 21 the row stays as it is.
    bool RelCheckValidity_Wrapper(ULONG, ULONG target, DWORD, BOOL* handled) override {
        *handled = target == 20;
        return false;
    }
    BYTE RelCheckHandling_Wrapper(ULONG, ULONG, DWORD, BOOL* handled) override {
        *handled = TRUE;
        // This answer takes PS_MODIFIABLE away from the target, whose status goes from 1 to 0 in
        // the third case below.
        return 1;
    }
    HRESULT RelCheckEnumeration_Wrapper(ULONG, ULONG, DWORD, VARIANT* list) override {
        return CreateStringArrayVariant(std::array{"1;one", "2;two", ""}).Detach(list);
    }
    HRESULT RelCheckMaxValue_Wrapper(ULONG, ULONG, DWORD, VARIANT* value) override {
        return CComVariant(LONG{50}).Detach(value);
    }
    // Reports success without filling in a value; action 8 must then leave the target alone.
    HRESULT RelCheckMinValue_Wrapper(ULONG, ULONG, DWORD, VARIANT*) override { return S_OK; }
};

TEST_F(ParameterHandler, RelationsChangeTheirTarget) {
    struct Case {
        const char16_t* text;
        DWORD mode;
        Lines protocol;
        std::function<bool(const ParInfo& target)> isChanged;
    };
    const auto status = [](DWORD word) {
        return [word](const ParInfo& info) { return info.m_dwStatus == word; };
    };
    // Actions 2, 3, 4, 7 and 8 get their answers from the device class above, while 5, 6, 13 and
    // 14 end up with a value of the source row. The mode picks which one: 1 gives the stored 7 and
    // 2 the displayed 8. In message 9994 the inner pair is the old and the new status, so 1 and 9
    // tell of a modifiable row that got locked.
    const Case cases[] = {
        {u"relation(2,20)", 1, {"message 9994 [20, [1, 9]]"}, status(PS_MODIFIABLE | PS_LOCKED)},
        {u"relation(2,21)", 1, {}, status(PS_MODIFIABLE)},
        {u"relation(3,20)", 1, {"message 9994 [20, [1, 0]]"}, status(0)},
        {u"relation(4,20)",
         1,
         {"translate 20", "message 10002 [20, ]"},
         [](const ParInfo& info) { return info.m_vEnumRange->vt == (VT_ARRAY | VT_BSTR); }},
        {u"relation(5,20)",
         1,
         {"message 9985 [20, 7]", "message 9985 [20, 7]"},
         [](const ParInfo& info) { return info.m_vValue->lVal == 7; }},
        {u"relation(6,20)",
         2,
         {"message 9997 [20, 8]"},
         [](const ParInfo& info) { return info.m_vDefaultValue->lVal == 8; }},
        // 60 is too much now
        {u"relation(7,20)",
         3,
         {"message 9985 [20, 50]", "message 9997 [20, 50]"},
         status(PS_MODIFIABLE | PS_INVALID)},
        {u"relation(8,20)", 1, {}, status(PS_MODIFIABLE)},
        // The unit is another parameter's value: only the pages are told.
        {u"relation(9,20)", 1, {"message 9985 [20, 60]"}, status(PS_MODIFIABLE)},
        {u"relation(13,20,14,20)",
         1,
         {"property Multiplier of 20: 7", "message 9985 [20, 7]", "property Offset of 20: 7",
          "message 9985 [20, 7]"},
         status(PS_MODIFIABLE)},
    };
    for (const Case& test : cases) {
        const auto device = NewObject<DeviceObject>();
        device->m_savesAreNoted = false;
        ParInfo source = Number(10, 7);
        source.m_vDisplayValue = CComVariant(LONG{8});
        device->AddParameter(source);
        device->AddParameter(Number(20, 60));
        device->AddParameter(Number(21, 60));
        EXPECT_EQ(device->PerformRelationActions(10, test.text, false, test.mode), S_OK);
        EXPECT_EQ(device->TakeProtocol(), test.protocol) << ToUtf8(test.text);
        EXPECT_TRUE(test.isChanged(*device->Parameters().Find(20))) << ToUtf8(test.text);
    }
}

// --- Checks ---------------------------------------------------------------------------------------------

TEST_F(ParameterHandler, ChecksValues) {
    const CComVariant choices = CreateStringArrayVariant(std::array{"1;one", "2;two", "8;eight", ""});
    const auto with = [](ParInfo info, auto change) {
        change(info);
        return info;
    };
    const ParInfo number = Number(1, 5);
    const ParInfo ranged = with(number, [](ParInfo& info) { info.m_vMaxValue = CComVariant(LONG{100}); });
    const ParInfo text = with(number, [](ParInfo& info) {
        info.m_vtDataType = VT_BSTR;
        info.m_vMinValue = CComVariant(u"0");
        // The limits of a text are lengths, written as text. The odd 5 is filled up to 6, so six
        // characters pass and seven don't.
        info.m_vMaxValue = CComVariant(u"5");
        info.m_vValue = CComVariant(u"abc");
    });
    const ParInfo enumeration = with(number, [&](ParInfo& info) {
        info.m_wValueType = VALTYPE_ENUMERATION;
        info.m_vEnumRange = choices;
    });
    // For bits the value may be a sum of entries: 10 is 8 + 2 and passes, 4 isn't listed and
    // doesn't. A plain enumeration refuses 3 although 1 and 2 are both listed.
    const ParInfo bits = with(enumeration, [](ParInfo& info) { info.m_wValueType = VALTYPE_BITENUMERATION; });
    const ParInfo real = with(number, [](ParInfo& info) {
        info.m_vtDataType = VT_R4;
        info.m_vValue = CComVariant(1.5f);
    });
    // 0.7f is a little less than 0.7 as a double, so the comparison has to allow for the
    // parameter's own type; otherwise 0.7 would be refused at a limit of 0.7.
    const ParInfo limited = with(real, [](ParInfo& info) {
        info.m_vMinValue = CComVariant(0.1f);
        info.m_vMaxValue = CComVariant(0.7f);
    });
    const ParInfo typed =
        with(number, [](ParInfo& info) { info.m_vTypeInformation = CComVariant(u"<Type/>"); });
    // The value offered to a locked row isn't judged; the stored status comes back as it is,
    // PS_INVALID included.
    const ParInfo locked = with(number, [](ParInfo& info) { info.m_dwStatus = PS_LOCKED | PS_INVALID; });
    const ParInfo ofDevice = with(number, [](ParInfo& info) {
        info.m_dwKind = 1;
        info.m_dwStatus = PS_MODIFIED;
    });
    const float nan = std::numeric_limits<float>::quiet_NaN();

    struct Case {
        const ParInfo& info;
        CComVariant value;
        DWORD status;
        // A bad value isn't a failed call: the verdict is in the status, and the result stays
        // S_OK.
        HRESULT result = S_OK;
    };
    const Case cases[] = {
        {number, 1000, 1 | PS_MODIFIED},  // no range
        {number, 5, 1},
        {number, CComVariant(), 1 | PS_MODIFIED | PS_INVALID},
        {ranged, 100, 1 | PS_MODIFIED},
        {ranged, 101, 1 | PS_MODIFIED | PS_INVALID},
        {text, u"", 1 | PS_MODIFIED},
        {text, u"abcde", 1 | PS_MODIFIED},
        {text, u"abcdef", 1 | PS_MODIFIED},  // an odd length is filled up
        {text, u"abcdefg", 1 | PS_MODIFIED | PS_INVALID},
        {enumeration, 8, 1 | PS_MODIFIED},
        {enumeration, 3, 1 | PS_MODIFIED | PS_INVALID},
        {bits, 10, 1 | PS_MODIFIED},
        {bits, 4, 1 | PS_MODIFIED | PS_INVALID},
        {real, 1.500001f, 1},  // looks the same
        {real, 1.51f, 1 | PS_MODIFIED},
        {real, nan, 1 | PS_MODIFIED},
        {real, 1e30f, 1 | PS_MODIFIED},   // has no text
        {limited, 0.7, 1 | PS_MODIFIED},  // more than the limit, as a double
        {limited, u"0.7", 1 | PS_MODIFIED},
        {limited, 0.70001, 1 | PS_MODIFIED | PS_INVALID},
        {limited, 1e300, 1 | PS_MODIFIED | PS_INVALID},
        {typed, 300, 1 | PS_MODIFIED | PS_INVALID},  // the fixture names VT_UI1
        {locked, 1, PS_LOCKED | PS_INVALID},
        {ofDevice, 5, PS_NOT_READ},
    };
    for (const Case& test : cases) {
        object->Clear();
        Add(test.info);
        DWORD status = 0;
        EXPECT_EQ(object->ValidateParameter(Id(1), test.value, &status), test.result);
        EXPECT_EQ(status, test.status) << TextOf(test.value) << " for " << TextOf(test.info.m_vValue);
    }
    DWORD status = 0;
    EXPECT_EQ(object->ValidateParameter(Id(99), CComVariant(1), &status), E_INVALIDARG);
    EXPECT_EQ(status, PS_LOCKED);
}

TEST_F(ParameterHandler, CheckedWriteLeavesLockedValues) {
    ParInfo info = Number(1, 5);
    info.m_dwStatus = PS_LOCKED;
    Add(info);
    VARIANT_BOOL success = VARIANT_FALSE;
    // S_OK and VARIANT_TRUE don't mean that the value was written: a locked row is passed over
    // without an error.
    EXPECT_EQ(object->SetValidateParameter(Id(1), CComVariant(6), &success), S_OK);
    EXPECT_EQ(success, VARIANT_TRUE);
    EXPECT_EQ(Stored(1).m_vValue->lVal, 5);
}

// --- Ids and columns ------------------------------------------------------------------------------------

TEST_F(ParameterHandler, TakesTextIds) {
    Add(Number(12, 5));
    CComVariant value;
    // An id may be the text id, digits in a text or a number. p12 matches no text id, as case
    // counts, and isn't a number either, hence the type mismatch.
    for (const CComVariant& id :
         {CComVariant(u"P12"), CComVariant(u"12"), CComVariant(LONG{12}), CComVariant(Id(12))})
        EXPECT_EQ(object->GetParameterValue(id, &value), S_OK) << TextOf(id);
    EXPECT_EQ(object->GetParameterValue(CComVariant(u"p12"), &value), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(object->GetParameterValue(Id(NO_PARAMETER), &value), E_INVALIDARG);
    EXPECT_EQ(object->GetParameterValue(Id(12), nullptr), E_INVALIDARG);

    // Works both ways: a text id gives the number, and a number the text id. An unknown text isn't
    // an error but gives an empty value, so a caller has to look at the type.
    EXPECT_EQ(object->GetParIDFromVariant(CComVariant(u"P12"), &value), S_OK);
    EXPECT_EQ(value, CComVariant(Id(12)));
    EXPECT_EQ(object->GetParIDFromVariant(Id(12), &value), S_OK);
    EXPECT_EQ(value, CComVariant(u"P12"));
    EXPECT_EQ(object->GetParIDFromVariant(CComVariant(u"none"), &value), S_OK);
    EXPECT_EQ(value.vt, VT_EMPTY);
}

TEST_F(ParameterHandler, ColumnsByNumber) {
    Add(Number(1, 5));
    CComVariant value;
    const auto get = [&](DWORD id, DWORD attribute) {
        return object->GetParameterAttribute(Id(id), CFdtVariant(attribute), &value);
    };
    EXPECT_EQ(get(1, PA_EXISTS), S_OK);
    EXPECT_EQ(value, CComVariant(true));
    EXPECT_EQ(get(2, PA_EXISTS), S_OK);
    EXPECT_EQ(value, CComVariant(false));
    EXPECT_EQ(get(2, PA_NAME), E_INVALIDARG);
    EXPECT_EQ(get(1, PA_NAME | PA_VALUE), E_FAIL);

    // Writing the column directly converts nothing and sends no message: a VT_I4 row holds a text
    // afterwards.
    EXPECT_EQ(object->PutParameterAttribute(Id(1), CFdtVariant(DWORD{PA_VALUE}), CComVariant(u"any")), S_OK);
    EXPECT_EQ(object->PutParameterAttribute(Id(1), CFdtVariant(DWORD{PA_NAME}), CComVariant(7)),
              DISP_E_TYPEMISMATCH);
    EXPECT_THAT(object->TakeProtocol(), IsEmpty());
    EXPECT_EQ(TextOf(Stored(1).m_vValue), "any");
    EXPECT_EQ(Stored(1).m_bsName.View(), u"P1");

    // A name in place of the number means a private property.
    EXPECT_EQ(object->PutParameterAttribute(Id(1), CComVariant(u"Offset"), CComVariant(7)), S_OK);
    EXPECT_EQ(object->GetParameterAttribute(Id(1), CComVariant(u"Offset"), &value), S_OK);
    EXPECT_EQ(value.lVal, 7);

    EXPECT_EQ(object->PutParameterStatus(1, PS_MODIFIABLE), S_OK);  // told even if it is the same
    EXPECT_THAT(object->TakeProtocol(), ElementsAre("property Offset of 1: 7", "message 9994 [1, [1, 1]]"));
}

TEST_F(ParameterHandler, FormatsValues) {
    const CComVariant choices = CreateStringArrayVariant(std::array{"0;off", "1;on & ready", "2;hot", ""});
    ParInfo info = Number(1, 0);
    info.m_vEnumRange = choices;
    struct Case {
        USHORT valueType;
        VARTYPE dataType;
        CComVariant value;
        std::u16string text;
    };
    // VARIANT_TRUE is -1 as a number and still has to find entry 1. A value without an entry is
    // shown as a number. Bits are joined, 3 being 1 + 2, and with no bit set the result is a blank
    // although the list has an entry for 0. Markup characters are escaped in labels and texts
    // alike, and 500 letters must not be cut off.
    const Case cases[] = {
        {VALTYPE_ENUMERATION, VT_UI1, 2, u"hot"},
        {VALTYPE_ENUMERATION, VT_BOOL, true, u"on &amp; ready"},
        {VALTYPE_ENUMERATION, VT_UI1, 9, u"9"},
        {VALTYPE_BITENUMERATION, VT_UI1, 3, u"on &amp; ready | hot"},
        {VALTYPE_BITENUMERATION, VT_UI1, 0, u" "},
        {VALTYPE_DEFAULT, VT_BSTR, u"a<b", u"a&lt;b"},
        {VALTYPE_DEFAULT, VT_BSTR, CComBSTR(std::u16string(500, u'x')), std::u16string(500, u'x')},
    };
    for (const Case& test : cases) {
        info.m_wValueType = test.valueType;
        info.m_vtDataType = test.dataType;
        object->Clear();
        Add(info);
        CComBSTR text;
        EXPECT_EQ(object->FormatParameterValue(Id(1), test.value, &text), S_OK);
        EXPECT_EQ(text.View(), test.text);
    }
}

}  // namespace
