/*
 * Tests the parameter tables: the collection that holds ParInfo rows sorted by id, the dictionary
 * that fills such a collection from definitions, and the functions that read or write one column
 * of a row. A row of type VALTYPE_REFERENCE holds another row's id as its value. Lookups follow
 * it, while Find gives the row as it is stored, which lets the tests look behind a result. The
 * dictionary converts values, checks limits and marks a bad definition in the status or in
 * Reports, but keeps the row.
 */
#include <gtest/gtest.h>

#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/ParamDictionary.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

namespace {

// What isn't named here keeps the defaults of ParInfo, so m_bsStrId stays unset and m_bDataSet
// true; tests below rely on both.
ParInfo NamedColumn(DWORD id, const OLECHAR* name, VARTYPE type) {
    ParInfo info;
    info.m_dwId = id;
    info.m_bsName = name;
    info.m_vtDataType = type;
    return info;
}

// 5 refers to 6.
CParamCollection WithReference() {
    CParamCollection parameters;
    ParInfo reference = NamedColumn(5, u"reference", VT_UI4);
    reference.m_wValueType = VALTYPE_REFERENCE;
    reference.m_vValue = CComVariant(DWORD{6});
    parameters.AddParameter(reference);
    ParInfo target = NamedColumn(6, u"target", VT_R4);
    target.m_vValue = CComVariant(1.5f);
    parameters.AddParameter(target);
    return parameters;
}

TEST(ParamCollection, KeepsOrderAndFirstDefinition) {
    CParamCollection parameters;
    // The rows are sorted by id, not by the order in which they were added: 3 stands at 0, 7 at 1
    // and NO_PARAMETER, added first, at 2.
    for (DWORD id : {NO_PARAMETER, DWORD{7}, DWORD{3}})
        parameters.AddParameter(NamedColumn(id, u"first", VT_I4));
    // A second definition of an id is accepted with S_OK but dropped; the first name stays.
    EXPECT_EQ(parameters.AddParameter(NamedColumn(7, u"second", VT_I4)), S_OK);

    ParInfo info;
    ASSERT_EQ(parameters.Item(1, &info), S_OK);
    EXPECT_EQ(info.m_dwId, 7u);
    EXPECT_EQ(info.m_bsName.View(), u"first");
    EXPECT_EQ(parameters.GetIndexById(NO_PARAMETER), 2);
    EXPECT_EQ(parameters.GetIndexById(4), -1);
    EXPECT_EQ(parameters.Item(3, &info), E_INVALIDARG);
    EXPECT_EQ(parameters.Item(-1, &info), E_INVALIDARG);

    // The argument is an id here, not an index. With 3 gone, 7 moves from 1 to 0, so an index
    // doesn't outlast a deletion.
    EXPECT_EQ(parameters.DeleteParameter(3), S_OK);
    EXPECT_EQ(parameters.DeleteParameter(3), E_INVALIDARG);
    EXPECT_EQ(parameters.GetIndexById(7), 0);
}

TEST(ParamCollection, ReferenceStandsForItsTarget) {
    CParamCollection parameters = WithReference();
    for (int again = 0; again < 2; ++again) {
        ParInfo info;
        ASSERT_EQ(parameters.Item(0, &info), S_OK);
        EXPECT_EQ(info.m_dwId, 5u);
        EXPECT_EQ(info.m_vValue->fltVal, 1.5f);
        EXPECT_EQ(info.m_bsName.View(), u"target");
    }
    ParInfo own;
    // Item above takes the target's name along with its value, whereas here the name stays that of
    // the reference.
    ASSERT_EQ(parameters.GetParamAttributes(5, PA_NAME | PA_VALUE, &own), S_OK);
    EXPECT_EQ(own.m_bsName.View(), u"reference");
    EXPECT_EQ(own.m_vValue->fltVal, 1.5f);
    EXPECT_EQ(own.m_dwId, 5u);

    // The write passes through to 6, while 5 keeps the target's id; overwriting that would cut the
    // link.
    EXPECT_EQ(parameters.SetParamValue(5, CComVariant(2.5f)), S_OK);
    EXPECT_EQ(parameters.Find(6)->m_vValue->fltVal, 2.5f);
    EXPECT_EQ(parameters.Find(5)->m_vValue->ulVal, 6u);

    parameters.DeleteParameter(6);
    CComVariant value;
    EXPECT_EQ(parameters.GetParamValue(5, &value), E_INVALIDARG);
}

TEST(ParamCollection, CircleOfReferencesIsAnError) {
    CParamCollection parameters;
    for (DWORD id : {1u, 2u}) {
        ParInfo info = NamedColumn(id, u"circle", VT_UI4);
        info.m_wValueType = VALTYPE_REFERENCE;
        // 3 - id makes 1 point to 2 and 2 to 1. The lookup has to give up by itself instead of
        // going round for ever.
        info.m_vValue = CComVariant(3 - id);
        parameters.AddParameter(info);
    }
    CComVariant value;
    EXPECT_EQ(parameters.GetParamValue(1, &value), E_INVALIDARG);
}

TEST(ParamCollection, FindsTextIdsThatChange) {
    CParamCollection parameters;
    for (DWORD id : {9u, 4u, 6u}) {
        ParInfo info = NamedColumn(id, u"", VT_I4);
        info.m_bsStrId = id == 9 ? u"other" : u"same";
        parameters.AddParameter(info);
    }
    EXPECT_EQ(parameters.GetIdByStringId(u"same"), 4u);
    EXPECT_EQ(parameters.GetIdByStringId(u"Same"), NO_PARAMETER);
    ParInfo renamed;
    renamed.m_bsStrId = u"new";
    // Of two rows with the same text id the lower id answered. After this change 6 has to answer
    // for the old text and 4 for the new one, so the lookup must follow changes to the column.
    parameters.SetParamAttributes(4, PA_STRING_ID, renamed);
    EXPECT_EQ(parameters.GetIdByStringId(u"same"), 6u);
    EXPECT_EQ(parameters.GetIdByStringId(u"new"), 4u);
}

// Copies share their values and must not change each other's.
TEST(ParamCollection, CopiesAreIndependent) {
    const CParamCollection original = WithReference();
    CParamCollection copy;
    copy.AddParameter(*original.Find(6));
    copy.SetParamValue(6, CComVariant(9.0f));
    ParInfo renamed;
    renamed.m_bsName = u"new";
    copy.SetParamAttributes(6, PA_NAME, renamed);
    EXPECT_EQ(original.Find(6)->m_vValue->fltVal, 1.5f);
    EXPECT_EQ(original.Find(6)->m_bsName.View(), u"target");
}

TEST(ParamDictionary, ReportsAddressThatIsNone) {
    ParamDictionary dictionary;
    ParInfo info = NamedColumn(1, u"Device", VT_BSTR);
    // -1 can't become an unsigned address, and the conversion's DISP_E_OUTOFRANGE ends up in the
    // report as a decimal number. The row is kept without an address, and its name serves as the
    // text id because none was given.
    info.m_vAddress = CComVariant(LONG{-1});
    dictionary.AddStringParam(info, {"", "", "abc", "abc"});
    ASSERT_EQ(dictionary.Reports().size(), 1u);
    EXPECT_EQ(dictionary.Reports()[0], "Init parameter Device: address change type returns -2147352566");
    const ParInfo* stored = dictionary.Parameters().Find(1);
    EXPECT_EQ(stored->m_vAddress->vt, VT_EMPTY);
    EXPECT_EQ(stored->m_bsStrId.View(), u"Device");
    EXPECT_EQ(ViewOf(stored->m_vDisplayValue->bstrVal), u"abc");
}

TEST(ParamDictionary, GivesTheFieldsOfATransactionGroupTheirFirstValues) {
    CoInitialize(nullptr);  // for the XML text
    // Declared first and so destroyed last, after the variants and strings below have been freed.
    const ScopeExit end([] { CoUninitialize(); });
    struct Case {
        const char* start;
        const char* fields;
        const char* value;
    };
    // Bit 0 is the lowest bit of the first byte, and numbers are laid down low byte first: 4660 is
    // 0x1234, so from bit 8 on it gives 34 12. In the second case 3 moves up by 4 bits to 0x30 and
    // joins 0F to make 3F. The last field of the long case sets bit 7 of 0x11, which gives 0x91. A
    // field of length 0 also keeps the one after it from being applied, so 11 stays.
    const Case cases[] = {
        {"AA0000", R"(<Simple bitPosition="8" bitLength="16" type="VT_UI2" initialValue="4660"/>)", "AA3412"},
        {"0F", R"(<Part><Simple bitPosition="4" bitLength="4" type="VT_UI1" initialValue="3"/></Part>)",
         "3F"},
        // A later one counts
        {"00", R"(<Simple bitPosition="0" bitLength="8" type="VT_UI1" initialValue="9"/>
                  <Simple bitPosition="0" bitLength="4" type="VT_UI1" initialValue="5"/>)",
         "05"},
        // Left out: incomplete, no number, too wide for the field, beyond the end
        {"11", R"(<Simple bitPosition="0" bitLength="8" initialValue="9"/>
                  <Simple bitPosition="0" bitLength="8" type="VT_UI1" initialValue="x"/>
                  <Simple bitPosition="0" bitLength="3" type="VT_UI2" initialValue="1"/>
                  <Simple bitPosition="4" bitLength="8" type="VT_UI1" initialValue="255"/>
                  <Simple bitPosition="7" bitLength="1" type="VT_UI1" initialValue="1"/>)",
         "91"},
        {"11", R"(<Simple bitPosition="0" bitLength="0" type="VT_UI1" initialValue="1"/>
                  <Simple bitPosition="0" bitLength="8" type="VT_UI1" initialValue="9"/>)",
         "11"},
        {"22", "", "22"},
        {"22", "<Simple", "22"},
    };
    for (const Case& each : cases) {
        ParamDictionary dictionary;
        ParInfo info = NamedColumn(1, u"Group", VT_ARRAY | VT_UI1);
        info.m_vAddress = CComVariant(u"");
        const std::string structure = *each.fields ? "<G>" + std::string(each.fields) + "</G>" : "";
        info.m_vTypeInformation = CComVariant(structure.c_str());
        const std::string length = std::to_string(std::string_view(each.start).size() / 2);
        dictionary.AddTransactionGroupParam(info, {length, length, each.start, each.start});
        CComBSTR value;
        ByteArrayToHexString(dictionary.Parameters().Find(1)->m_vValue.Get(), &value, false);
        EXPECT_EQ(ToUtf8(value.View()), each.value) << each.fields;
    }

    // A fixed length is filled with zeros, unlike that of the device's other texts.
    ParamDictionary dictionary;
    ParInfo info = NamedColumn(1, u"Group", VT_ARRAY | VT_UI1);
    info.m_vAddress = CComVariant(u"");
    dictionary.AddTransactionGroupParam(info, {"4", "4", "01", "01"});
    CComBSTR value;
    ByteArrayToHexString(dictionary.Parameters().Find(1)->m_vDefaultValue.Get(), &value, false);
    // The 01 is replaced as a whole; padding would have given 01000000.
    EXPECT_EQ(value.View(), u"00000000");
}

TEST(ParamDictionary, TextLimits) {
    constexpr VARTYPE bytes = VT_ARRAY | VT_UI1;
    struct Case {
        VARTYPE type;
        bool isDevice;
        ParamDictionary::Texts given;
        const char16_t* defaultValue;
        const char16_t* value;
        DWORD status;
    };
    const std::string zeros(16, '0');
    // Each definition gives the two limits, then default and value. A plain text with the fixed
    // length 8 loses the default abc to sixteen zeros, two for each unit of length. For a device's
    // bytes the default 00 stays short and only the value 01 is filled up to 8 bytes. Limits of 0
    // and 0 restrict nothing. A limit that is no number locks the parameter but leaves its texts.
    const Case cases[] = {
        {VT_BSTR, false, {"8", "8", "abc", zeros}, u"0000000000000000", u"0000000000000000", 0},
        {VT_BSTR, false, {"0", "21", "abc", "x"}, u"abc", u"x", 0},
        {VT_BSTR, false, {"0", "0", "abc", "x"}, u"abc", u"x", 0},
        {bytes, true, {"8", "8", "00", "01"}, u"00", u"0100000000000000", 0},
        {bytes, true, {"8", "many", "00", "00"}, u"00", u"00", PS_LOCKED},
        {VT_UI1, true, {"0", "x", "5", "5"}, u"5", u"5", PS_LOCKED},
    };
    for (const Case& test : cases) {
        ParamDictionary dictionary;
        ParInfo info = NamedColumn(1, u"text", test.type);
        info.m_dwStatus = 0;
        if (test.isDevice) info.m_vAddress = CComVariant(u"");
        dictionary.AddStringParam(info, test.given);
        const ParInfo* stored = dictionary.Parameters().Find(1);
        CComBSTR defaultValue, value;
        VariantToString(stored->m_vDefaultValue.Get(), &defaultValue);
        VariantToString(stored->m_vValue.Get(), &value);
        EXPECT_EQ(defaultValue.View(), test.defaultValue);
        EXPECT_EQ(value.View(), test.value);
        EXPECT_EQ(stored->m_dwStatus, test.status) << test.given.max;
        EXPECT_EQ(stored->m_vValue->vt, test.type);
    }
}

TEST(ParamDictionary, NumericLimits) {
    struct Case {
        VARTYPE type;
        ParamDictionary::Numbers given;
        bool valid;
        int maximum;
    };
    // Limits of 0 and 0 mean no range, so 200 passes. 300 doesn't fit VT_UI1: as a value it makes
    // the row invalid, and as a maximum it is also stored as 0. Limits in the wrong order, 9 and
    // 3, are kept but make the row invalid too.
    const Case cases[] = {
        {VT_UI1, {0, 255, 10, 10}, true, 255}, {VT_UI1, {0, 255, 300, 0}, false, 255},
        {VT_UI1, {0, 0, 200, 200}, true, 0},   {VT_UI1, {0, 300, 0, 0}, false, 0},
        {VT_UI1, {9, 3, 5, 5}, false, 3},      {VT_I4, {-5, 5, 0, 6}, false, 5},
    };
    for (const Case& test : cases) {
        ParamDictionary dictionary;
        dictionary.AddNumericParam(NamedColumn(1, u"number", test.type), test.given);
        const ParInfo* stored = dictionary.Parameters().Find(1);
        EXPECT_EQ(!(stored->m_dwStatus & PS_INVALID), test.valid) << test.given.max;
        CComVariant maximum;
        ASSERT_EQ(maximum.ChangeType(VT_I4, stored->m_vMaxValue.Get()), S_OK);
        EXPECT_EQ(maximum.lVal, test.maximum);
        EXPECT_EQ(stored->m_vMaxValue->vt, test.type);
    }
}

TEST(ParamAttributes, ReadAndWriteSingleColumns) {
    ParInfo info = NamedColumn(1, u"Tag", VT_I4);
    CComVariant value;
    EXPECT_EQ(ReadAttribute(info, PA_NAME, &value), S_OK);
    EXPECT_EQ(value, CComVariant(u"Tag"));
    EXPECT_EQ(ReadAttribute(info, PA_DATA_TYPE, &value), S_OK);
    EXPECT_EQ(value, CComVariant(USHORT{VT_I4}));
    EXPECT_EQ(ReadAttribute(info, PA_DATA_SET, &value), S_OK);
    EXPECT_EQ(value, CComVariant(true));
    // The attribute must name exactly one known column: a mask of two bits fails, and so does a
    // single bit that belongs to none.
    for (DWORD attribute : {0x4001u, 0u, 0x4000000u, DWORD{PA_ALL}})
        EXPECT_EQ(ReadAttribute(info, attribute, &value), E_FAIL) << attribute;

    EXPECT_EQ(WriteAttribute(&info, PA_DATA_TYPE, CComVariant(USHORT{VT_R4})), E_FAIL);
    EXPECT_EQ(WriteAttribute(&info, PA_STATUS, CComVariant(LONG{0x31})), S_OK);
    EXPECT_EQ(info.m_dwStatus, 0x31u);
    // A name isn't converted from a number, and a refused write leaves the old one in place. An
    // empty variant, though, clears it.
    EXPECT_EQ(WriteAttribute(&info, PA_NAME, CComVariant(LONG{5})), DISP_E_TYPEMISMATCH);
    EXPECT_EQ(info.m_bsName.View(), u"Tag");
    EXPECT_EQ(WriteAttribute(&info, PA_NAME, CComVariant()), S_OK);
    EXPECT_EQ(BSTR(info.m_bsName), nullptr);
}

}  // namespace
