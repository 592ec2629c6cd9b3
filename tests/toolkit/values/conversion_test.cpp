#include "toolkit/include/qoFDT_VariantConversion.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/toolkit/show_value.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_NumberFormat.h"
#include "toolkit/values/qoFDT_TypeNames.h"

namespace {

constexpr VARTYPE byteArray = VT_ARRAY | VT_UI1;

// What a conversion gives: the value, or "failed" with the code.
std::string Convert(const CComVariant& source, VARTYPE type) {
    CComVariant result(u"untouched");
    const HRESULT hr = FdtVariantChangeType(&result, &source, type);
    if (SUCCEEDED(hr)) {
        CComVariant inPlace(source);
        EXPECT_EQ(hr, FdtVariantChangeType(&inPlace, &inPlace, type));
        EXPECT_EQ(ShowValue(result), ShowValue(inPlace));
        return ShowValue(result);
    }
    EXPECT_EQ("BSTR untouched", ShowValue(result));
    return FormatText("failed %08X", hr);
}

CComVariant Decimal(const OLECHAR* text) {
    CComVariant value(text);
    EXPECT_EQ(S_OK, VariantChangeTypeEx(&value, &value, 1033, 0, VT_DECIMAL));
    return value;
}

CComVariant NullArray(VARTYPE type) {
    CComVariant value;
    value.vt = VT_ARRAY | type;
    return value;
}

TEST(Conversion, AddsWhatThePlatformLacks) {
    const struct {
        CComVariant source;
        VARTYPE type;
        const char* expected;
    } cases[] = {
        // Only whole decimals become 64-bit numbers
        {LONGLONG{-5}, VT_DECIMAL, "DECIMAL -5"},
        {Decimal(u"-5"), VT_I8, "I8 -5"},
        {Decimal(u"1.5"), VT_I8, "failed 8002000A"},
        {Decimal(u"-9223372036854775808"), VT_I8, "I8 -9223372036854775808"},
        {Decimal(u"9223372036854775808"), VT_I8, "failed 8002000A"},
        {Decimal(u"9223372036854775808"), VT_UI8, "UI8 9223372036854775808"},
        {Decimal(u"-1"), VT_UI8, "failed 8002000A"},
        {Decimal(u"18446744073709551616"), VT_UI8, "failed 8002000A"},
        // An empty text is 0
        {u"", VT_R8, "R8 0"},
        {static_cast<const OLECHAR*>(nullptr), VT_UI4, "UI4 0"},
        {u"", VT_BOOL, "BOOL 0"},
        {u"", VT_ARRAY | VT_VARIANT, "[] of VARIANT"},
        {u"", byteArray, "[] of UI1"},
        // Bytes are hex text
        {u"0A1b", byteArray, "[UI1 10, UI1 27]"},
        {ArrayOf(VT_UI1, BYTE{10}, BYTE{27}), VT_BSTR, "BSTR 0A1B"},
        {u"0A1", byteArray, "failed 80070057"},
        {u"0G", byteArray, "failed 80070057"},
        // Single values and arrays
        {7, VT_ARRAY | VT_BSTR, "[BSTR 7]"},
        {CComVariant(), VT_ARRAY | VT_I4, "[] of I4"},
        {LONGLONG{7}, VT_ARRAY | VT_I4, "failed 80020005"},
        {ArrayOf(VT_I4, 3, 4), VT_BSTR, "BSTR 3"},
        {ArrayOf(VT_BSTR, u"a"), VT_BSTR, "BSTR a"},
        {ArrayOf(VT_I4, 3, 4), VT_ARRAY | VT_BSTR, "[BSTR 3, BSTR 4]"},
        {ArrayOf(VT_BSTR, u"3", u"x"), VT_ARRAY | VT_I4, "failed 80020005"},
        {ArrayOf(VT_I4), VT_I4, "failed 8002000B"},
        {NullArray(VT_I4), VT_I4, "failed 80004003"},
        {u"45000.5", VT_DATE, "DATE 3/15/2023 12:00:00 PM"},
        {u"five", VT_I4, "failed 80020005"},
        {300, VT_UI1, "failed 8002000A"},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(row.expected, Convert(row.source, row.type)) << ShowValue(row.source) << " to " << row.type;
    }
}

TEST(Conversion, TakesTheFirstElementOfEveryDimension) {
    const SAFEARRAYBOUND bounds[] = {{2, 5}, {2, 1}};
    CComVariant table;
    table.parray = SafeArrayCreate(VT_I4, 2, bounds);
    table.vt = VT_ARRAY | VT_I4;
    const LONG first[] = {5, 1}, last[] = {6, 2};
    const LONG values[] = {11, 22};
    SafeArrayPutElement(table.parray, first, &values[0]);
    SafeArrayPutElement(table.parray, last, &values[1]);

    EXPECT_EQ("R8 11", Convert(table, VT_R8));
    CComVariant texts;
    ASSERT_EQ(S_OK, FdtVariantChangeType(&texts, &table, VT_ARRAY | VT_BSTR));
    CComBSTR text;
    EXPECT_EQ(S_OK, SafeArrayGetElement(texts.parray, last, &text));
    EXPECT_EQ(text, u"22");
}

TEST(Conversion, PlainText) {
    CComVariant failure(E_FAIL, VT_ERROR), odd(SHORT{1}, VT_BOOL);
    const struct {
        CComVariant value;
        const char* expected;
    } cases[] = {
        {CComVariant(), ""},
        {CHAR{-5}, "-5"},
        {UINT64_MAX, "18446744073709551615"},
        {1.5f, "1.500000"},
        {1e10, "10000000000.000000"},
        {failure, "0x80004005"},
        {true, "True"},
        {odd, "False"},
        {u"as it is", "as it is"},
        {ArrayOf(VT_UI1, BYTE{171}), "AB"},
        {ArrayOf(VT_I4, 1), "..."},
    };
    for (const auto& row : cases) {
        char text[260];
        VariantToAnsiString(&row.value, text, 0);
        EXPECT_STREQ(row.expected, text);
    }
}

TEST(Conversion, PlainTextFitsTheBufferInUtf8OrIsEmpty) {
    const CComVariant text(u"5 °C");  // five bytes
    char buffer[8] = "xxxxxxx";
    VariantToAnsiString(&text, buffer, 5);
    EXPECT_STREQ("", buffer);
    VariantToAnsiString(&text, buffer, 6);
    EXPECT_STREQ("5 °C", buffer);
}

TEST(Conversion, Equality) {
    const struct {
        CComVariant a, b;
        VARTYPE type;
        bool expected;
    } cases[] = {
        {1.5f, 1.5, VT_EMPTY, false},
        {1.5f, 1.5, VT_R8, true},
        {u"12", 12, VT_I4, true},
        {u"x", 12, VT_I4, false},
        {u"", static_cast<const OLECHAR*>(nullptr), VT_EMPTY, true},
        {u"a", u"A", VT_EMPTY, false},
        {ArrayOf(VT_UI1, BYTE{1}, BYTE{2}), ArrayOf(VT_UI1, BYTE{1}, BYTE{2}), VT_EMPTY, true},
        {ArrayOf(VT_UI1, BYTE{1}, BYTE{2}), ArrayOf(VT_UI1, BYTE{1}), VT_EMPTY, false},
        {NullArray(VT_UI1), NullArray(VT_UI1), VT_EMPTY, false},
        {CComVariant(45000.0, VT_DATE), CComVariant(45000.000001, VT_DATE), VT_EMPTY, true},
        {CComVariant(), CComVariant(), VT_EMPTY, true},
        {BYTE{5}, 5u, VT_EMPTY, false},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(row.expected, VariantValuesEqual(row.a, row.b, row.type))
            << ShowValue(row.a) << " and " << ShowValue(row.b);
    }
}

TEST(TypeNames, BothWays) {
    const struct {
        int type;
        const char16_t* name;
        int readBack;
    } cases[] = {
        {VT_ARRAY | VT_I4, u"VT_I4 | VT_ARRAY", VT_ARRAY | VT_I4},
        {VT_ARRAY | VT_VECTOR | VT_UI1, u"VT_UI1 | VT_VECTOR | VT_ARRAY", VT_ARRAY | VT_VECTOR | VT_UI1},
        {VT_UI8, u"VT_UI8", VT_UI8},
        {69, u"Unknown (69)", VT_EMPTY},
        {VT_BLOB_OBJECT, u"VT_BLOB_OBJECT", VT_BLOB},  // found by the first name that fits
    };
    for (const auto& row : cases) {
        CComBSTR name;
        VARTYPE type = 0;
        VarTypeToString(static_cast<VARTYPE>(row.type), &name);
        EXPECT_EQ(name, row.name);
        StringToVarType(name, &type);
        EXPECT_EQ(row.readBack, type);
    }
}

TEST(TypeNames, OfFdt) {
    CComBSTR name;
    EXPECT_EQ(S_OK, GetFdtTypeNameForVariantType(VT_UI2, &name));
    EXPECT_EQ(name, u"unsigned");
    EXPECT_EQ(S_FALSE, GetFdtTypeNameForVariantType(VT_BSTR, &name));
    EXPECT_EQ(name, u"hexString");
    EXPECT_EQ(E_FAIL, GetFdtTypeNameForVariantType(VT_EMPTY, &name));
    EXPECT_EQ(nullptr, name.m_str);

    VARTYPE type = VT_EMPTY;
    EXPECT_TRUE(FdtDataTypeToVarType(u"hexString", &type));
    EXPECT_EQ(byteArray, type);
    EXPECT_FALSE(FdtDataTypeToVarType(u"INT", &type));
}

class NumberFormat : public testing::Test {
protected:
    std::string Show(const CComVariant& value, VARTYPE type, LCID locale = 1033) {
        NumberFormatInfo format;
        EXPECT_EQ(S_OK, GetLocaleNumberFormat(&format, locale));
        format.valueType = type;
        format.digits = 5;
        CComBSTR text;
        const HRESULT hr = FormatNumberForDisplay(value, &text, &format);
        return FAILED(hr) ? "failed" : ToUtf8(text.View());
    }
};

TEST_F(NumberFormat, ShowsNumbersAsPeopleWriteThem) {
    EXPECT_EQ("12.5", Show(12.5, VT_R8));
    EXPECT_EQ("12", Show(12.0, VT_R4));
    EXPECT_EQ("0", Show(0.0, VT_R4));
    EXPECT_EQ("-3", Show(-3, VT_I4));
    EXPECT_EQ("1,234,567.12346", Show(1234567.123456, VT_R8));
    EXPECT_EQ("1.234,5", Show(1234.5, VT_R8, 1031));
    EXPECT_EQ("5.000000e-04", Show(0.0005, VT_R8));
    EXPECT_EQ("-5.000000e-04", Show(-0.0005, VT_R4));
    EXPECT_EQ("1.000000e-30", Show(1e-30, VT_R8));
    EXPECT_EQ("0.001", Show(0.001f, VT_R4));
    EXPECT_EQ("100,000,000,000,000,000,000", Show(1e20, VT_R8));
    EXPECT_EQ("any text", Show(u"any text", VT_BSTR));
    EXPECT_EQ("true", Show(true, VT_BOOL));
    EXPECT_EQ("", Show(CComVariant(), VT_R4));
}

TEST_F(NumberFormat, FailsWithoutText) {
    EXPECT_EQ("failed", Show(std::nan(""), VT_R8));
    EXPECT_EQ("failed", Show(1e30, VT_R8));

    NumberFormatInfo format{};  // no separators: the platform refuses it
    format.valueType = VT_I4;
    format.negativeOrder = 99;
    BSTR text = nullptr;
    EXPECT_TRUE(FAILED(FormatNumberForDisplay(CComVariant(-5), &text, &format)));
    EXPECT_EQ(nullptr, text);
}

}  // namespace

TEST(TypeNames, IecTypesHaveALength) {
    DWORD bits = 0;
    EXPECT_EQ(S_OK, GetBitLenForIecType(u"LREAL", &bits));
    EXPECT_EQ(64u, bits);
    EXPECT_EQ(S_FALSE, GetBitLenForIecType(u"Real", &bits));
    EXPECT_EQ(64u, bits);
}

TEST(Texts, BecomeIdentifiers) {
    CComBSTR name;
    EXPECT_TRUE(MakeIdentifierText(u"Flow rate-1 °ä", false, &name));
    EXPECT_EQ(name, u"Flow_rate_1_°ä");
    EXPECT_TRUE(MakeIdentifierText(u"Flow_1 °ä", true, &name));
    EXPECT_EQ(name, u"Flow_1__ä");
    EXPECT_FALSE(MakeIdentifierText(u"Flow_1", true, &name));
}
