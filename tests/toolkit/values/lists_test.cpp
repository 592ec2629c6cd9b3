/*
 * Checks the helpers that take apart "number;label" entries, find them in string arrays, grow and
 * read variant arrays, tidy text and convert units. The cases are small tables or short call
 * sequences, and an expected result is compared as a plain value or as the text that ShowValue
 * makes of a variant. Many checks look at the output argument after a failure, because whether it
 * is kept, cleared or filled is part of what callers may rely on.
 */
#include "toolkit/include/qoFDT_ValueLists.h"

#include <gtest/gtest.h>

#include "tests/toolkit/show_value.h"
#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/values/qoFDT_UnitConversion.h"

namespace {

// The first semicolon splits the entry, so "0;a;b" has the label "a;b". Without a semicolon
// nothing counts as a number: "12" gives 0 and no label. Numbers may be negative or hexadecimal,
// and 4294967295 wraps to -1 because the value is a LONG.
TEST(EnumerationList, Entries) {
    const struct {
        const char16_t* entry;
        LONG value;
        const char16_t* label;
    } cases[] = {
        {u"128;Write protection is active", 128, u"Write protection is active"},
        {u"-5;Minus", -5, u"Minus"},
        {u"0x1F;Mask x", 31, u"Mask x"},
        {u"4294967295;All", -1, u"All"},
        {u"0;a;b", 0, u"a;b"},
        {u"7;", 7, u""},
        {u"12", 0, u""},
        {u"", 0, u""},
    };
    for (const auto& row : cases) {
        const EnumEntry entry = ParseEnumEntry(row.entry);
        EXPECT_EQ(row.value, entry.value) << ToUtf8(row.entry);
        EXPECT_EQ(row.label, entry.label);
    }
}

// The empty string ends the list, so five texts count as three entries and "2;behind the end" can
// be found neither by value nor by index. Of two entries with the value 1 the first one wins,
// which gives index 1 and "größer".
TEST(EnumerationList, FoundByIndexAndByValue) {
    const char* const texts[] = {"0;aus", "1;größer", "1;again", "", "2;behind the end"};
    const CComVariant list = CreateStringArrayVariant(texts);
    LONG count = -1, index = -1, value = -1;
    CComBSTR label;
    EXPECT_EQ(S_OK, GetStringArrayCount(list, &count));
    EXPECT_EQ(3, count);
    EXPECT_TRUE(FindEnumEntryByValue(list, 1, &index, &label));
    EXPECT_EQ(1, index);
    EXPECT_EQ(label, u"größer");
    EXPECT_FALSE(FindEnumEntryByValue(list, 2, &index, &label));
    EXPECT_EQ(S_OK, GetEnumEntryByIndex(list, 0, &value, &label));
    EXPECT_EQ(label, u"aus");
    EXPECT_EQ(E_UNEXPECTED, GetEnumEntryByIndex(list, 3, &value, &label));
    EXPECT_EQ(E_UNEXPECTED, GetEnumEntryByIndex(list, -1, &value, &label));
    // A variant that is no array is a wrong argument, unlike an index outside the list, which
    // gives E_UNEXPECTED. The count is set to 0 even though the call fails.
    EXPECT_EQ(E_INVALIDARG, GetEnumEntryByIndex(CComVariant(5), 0, &value, &label));
    EXPECT_EQ(E_INVALIDARG, GetStringArrayCount(CComVariant(5), &count));
    EXPECT_EQ(0, count);
    EXPECT_EQ("EMPTY", ShowValue(CreateStringArrayVariant({})));
}

// The array has the lower bound 10, yet callers count from 0: index 0 reaches element 10, and
// index 10 is past the end.
TEST(EnumerationList, IndexCountsFromTheFirstElement) {
    CComVariant list;
    list.parray = SafeArrayCreateVector(VT_BSTR, 10, 1);
    list.vt = VT_ARRAY | VT_BSTR;
    // SafeArrayPutElement wants the array's own index, so this starts at the lower bound. It also
    // copies the string, so the temporary may go away afterwards.
    LONG index = 10, value = 0;
    SafeArrayPutElement(list.parray, &index, CComBSTR(u"5;five").m_str);
    CComBSTR label;
    EXPECT_EQ(S_OK, GetEnumEntryByIndex(list, 0, &value, &label));
    EXPECT_EQ(5, value);
    EXPECT_EQ(E_UNEXPECTED, GetEnumEntryByIndex(list, 10, &value, &label));
}

TEST(ValueList, Grows) {
    CComVariant list;
    EXPECT_EQ(S_OK, AppendVariantToArray(CComVariant(5), &list));
    // Source and target are the same variant here. The nested element shows the list as it was
    // before the call, so the source has to be copied before the target changes.
    EXPECT_EQ(S_OK, AppendVariantToArray(list, &list)) << "the list may be put into itself";
    EXPECT_EQ("[I4 5, [I4 5]]", ShowValue(list));

    // An empty variant becomes a new list, but a plain number or an array of strings cannot take a
    // variant element. Both are refused and keep their content.
    CComVariant number(5), texts = ArrayOf(VT_BSTR, u"a");
    EXPECT_EQ(E_INVALIDARG, AppendVariantToArray(number, &number));
    EXPECT_EQ(E_INVALIDARG, AppendVariantToArray(number, &texts));
    EXPECT_EQ("I4 5", ShowValue(number));
    EXPECT_EQ("[BSTR a]", ShowValue(texts));
}

TEST(ValueList, Elements) {
    CComVariant pair, element, ids;
    LONG count = -1, lower = -1;
    EXPECT_EQ(S_OK, PackVariantPair(CComVariant(120u), CComVariant(u"x"), &pair));
    EXPECT_EQ("[UI4 120, BSTR x]", ShowValue(pair));
    EXPECT_EQ(S_OK, GetVariantArrayElement(&element, pair, 1));
    EXPECT_EQ("BSTR x", ShowValue(element));
    // The pair has the indexes 0 and 1. A bad index leaves the element from the call before in
    // place.
    EXPECT_EQ(DISP_E_BADINDEX, GetVariantArrayElement(&element, pair, 2));
    EXPECT_EQ("BSTR x", ShowValue(element));
    EXPECT_EQ(S_OK, SingleIdArray(7, &ids));
    EXPECT_EQ("[UI4 7]", ShowValue(ids));

    EXPECT_EQ(S_OK, GetVariantArrayBounds(&count, &lower, pair));
    EXPECT_EQ(2, count);
    // Having no elements is no error here: a plain number succeeds with the count 0.
    EXPECT_EQ(S_OK, GetVariantArrayBounds(&count, &lower, CComVariant(5)));
    EXPECT_EQ(0, count);
}

TEST(Text, Helpers) {
    CComBSTR text(u"1.234,5"), trimmed, formatted;
    StripCharacters(text, u".,");
    EXPECT_EQ(text, u"12345");
    // Trimming stops at the first character from the end that is no space, so the tab stays, and
    // so does the leading space.
    EXPECT_EQ(S_OK, TrimTrailingBlanks(u" TAG\t  ", &trimmed));
    EXPECT_EQ(trimmed, u" TAG\t");
    EXPECT_EQ(S_OK, TrimTrailingBlanks(u"   ", &trimmed));
    EXPECT_EQ(trimmed, u"");
    EXPECT_EQ(S_OK, FormatBstr(&formatted, u"%s: %d", u"größer", 5));
    EXPECT_EQ(formatted, u"größer: 5");
    // A width of 524288 characters makes formatting fail.
    EXPECT_EQ(E_FAIL, FormatBstr(&formatted, u"%524288d", 5));
}

// The expected numbers are value * factor of the source / factor of the target, written out so
// that the factors can be compared. The units 32 to 35 also need an offset: 100 * 1.8 + 32 = 212,
// and 32 + 459.67 = 491.67. Equal codes pass the value through even if the code is in no table, as
// 999 shows.
TEST(ConvertUnit, WithinAKind) {
    const struct {
        DWORD from, to;
        double value, expected;
    } cases[] = {
        {1, 2, 1, 1 * 0.029530200513098 / 0.4021855379489},
        {8, 174, 5, 5},
        {7, 6, 1, 1 * 0.014503773773 / 0.001},
        {11, 12, 3, 0.003},
        {236, 41, 0.07, 7.000000000000001},
        {48, 49, 0.3, 3},
        {60, 61, 3, 0.003},
        {62, 63, 1, 2204.622622},
        {63, 60, 1, 1e6 / 2204.622622},
        {91, 247, 1.5, 1.5},
        {32, 33, 100, 212},
        {32, 33, -40, -40},
        {33, 32, 212, 100},
        {33, 34, 32, 491.67},
        {33, 35, 32, 273.15},
        {34, 33, 491.67, 32},
        {35, 32, 0, -273.15},
        {35, 34, 100, 180},
        {999, 999, 5, 5},
    };
    for (const auto& row : cases) {
        double result = 0;
        EXPECT_EQ(S_OK, ConvertUnit(row.from, row.to, row.value, &result)) << row.from << " to " << row.to;
        EXPECT_DOUBLE_EQ(row.expected, result) << row.from << " to " << row.to;
    }
}

// Runs over every ordered pair inside a kind, and compares exactly instead of nearly: a float that
// is converted and converted back must be the same float, or a typed number would change by
// itself.
TEST(ConvertUnit, BringsTypedNumbersBack) {
    const std::vector<DWORD> kinds[] = {{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 174, 237, 240},
                                        {40, 41, 43, 111, 112, 113, 236},
                                        {44, 45, 47, 48, 49, 246},
                                        {60, 61, 62, 63},
                                        {91, 92, 94, 96, 98, 247},
                                        {32, 33, 34, 35}};
    for (const std::vector<DWORD>& units : kinds)
        for (const DWORD from : units)
            for (const DWORD to : units)
                for (const float typed : {0.0f, 0.6f, 12.55f, -17.3f, 486.1f, 994.0f, 16.016f}) {
                    float there = 0, back = 0;
                    EXPECT_EQ(S_OK, ConvertUnit(from, to, typed, &there));
                    EXPECT_EQ(S_OK, ConvertUnit(to, from, there, &back));
                    EXPECT_EQ(typed, back) << from << " to " << to << ": " << there;
                }
    float pascal = 0, difference = 0;
    EXPECT_EQ(S_OK, ConvertUnit(7, 11, 0.6f, &pascal));
    EXPECT_EQ(60000.0f, pascal);
    // The last argument marks a difference between two values, which takes the factor but no
    // offset: 0.1 * 1.8 = 0.18, not 32.18.
    EXPECT_EQ(S_OK, ConvertUnit(32, 33, 0.1f, &difference, true));
    EXPECT_EQ(0.18f, difference);
}

// Units of different kinds cannot be converted, even if both are known, such as 11 and 32. The
// call fails but still writes the input to the result, which goes from 0 to 5 here.
TEST(ConvertUnit, LeavesOthersAsTheyAre) {
    const DWORD pairs[][2] = {{11, 32}, {32, 11}, {41, 42}, {8, 45}, {0, 8}, {0x2000, 0x21}};
    for (const auto& [from, to] : pairs) {
        double result = 0;
        EXPECT_EQ(E_FAIL, ConvertUnit(from, to, 5, &result)) << from << " to " << to;
        EXPECT_EQ(5, result);
    }
}

}  // namespace
