// Conversion, comparison and copying of VARIANTs.

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "platform/platform.h"

namespace {

// Both locales are named in the tests because they read the comma differently: in u"1,5" it is the
// decimal sign in German, giving 1.5, and a grouping sign in English, giving 15.
constexpr LCID english = 1033;
constexpr LCID german = 1031;

// A value that may be written into a table of cases.
CComVariant Of(VARTYPE type, CComVariant variant) {
    // The parameter is a copy, so the conversion in place leaves the caller's variant alone.
    // EXPECT is used since ASSERT needs a function that returns void.
    EXPECT_EQ(S_OK, variant.ChangeType(type));
    return variant;
}

// A default CComVariant is VT_EMPTY, which converts to zero, false or an empty text. VT_NULL is a
// different state, refused as a number and incomparable, so the type is set by hand.
CComVariant Null() {
    CComVariant variant;
    variant.vt = VT_NULL;
    return variant;
}

// Texts are put in quotes, so that u"1" and the number 1 look different in a failure message; the
// number is shown as "1 of type 3". A value with no text form falls back to its type number. The
// locale is fixed, so messages don't change with the default one.
std::string Show(const CComVariant& value) {
    if (value.vt == VT_BSTR) return "\"" + ToUtf8(ViewOf(value.bstrVal)) + "\"";
    CComVariant text;
    if (FAILED(VariantChangeTypeEx(&text, &value, english, 0, VT_BSTR)))
        return "type " + std::to_string(value.vt);
    return ToUtf8(ViewOf(text.bstrVal)) + " of type " + std::to_string(value.vt);
}

// The defaults let a row leave out the locale and the flags. Expected values are cast to the C++
// type that matches the target, such as BYTE for VT_UI1, because a plain number would be an int or
// a double.
struct Case {
    CComVariant source;
    VARTYPE type;
    CComVariant expected;
    LCID locale = english;
    USHORT flags = 0;
};

TEST(Values, ConvertToOtherTypes) {
    // Widened to a double this is about 0.100000001490116, so the expected text u"0.1" shows that
    // a float is written with no more digits than a float holds.
    const float tenth = 0.1f;
    // 9007199254740993 is 2^53 + 1, which a double can't hold, so that row fails if integers pass
    // through one. True has all bits set, hence -1 or 0xFF by width. Day 0 of a date is 30
    // December 1899, so 2.5 is noon on 1 January 1900. The fraction counts forward even in
    // negative dates: -1.25 is day -1, 29 December, at 6:00.
    const Case cases[] = {
        // Halves go to the even neighbour
        {2.5, VT_I4, 2},
        {3.5, VT_I4, 4},
        {-2.5, VT_I2, SHORT(-2)},
        {255.4, VT_UI1, BYTE(255)},
        {u"2.5", VT_I4, 2},
        {Of(VT_CY, 0.5), VT_I4, 0},
        {Of(VT_DECIMAL, 3.5), VT_UI8, ULONGLONG(4)},
        {LONGLONG(9007199254740993), VT_UI8, ULONGLONG(9007199254740993)},
        {std::numeric_limits<LONGLONG>::min(), VT_DECIMAL, Of(VT_DECIMAL, u"-9223372036854775808")},
        // Yes and no
        {true, VT_I4, -1},
        {true, VT_UI1, BYTE(0xFF)},
        {true, VT_UI4, DWORD(0xFFFFFFFF)},
        {true, VT_R8, -1.0},
        {true, VT_BSTR, u"-1"},
        {false, VT_BSTR, u"0"},
        {true, VT_BSTR, u"True", english, VARIANT_ALPHABOOL},
        {0.25, VT_BOOL, true},
        {u"TRUE", VT_BOOL, true},
        {u"false", VT_BOOL, false},
        {u"12", VT_BOOL, true},
        // Nothing
        {CComVariant(), VT_R8, 0.0},
        {CComVariant(), VT_BOOL, false},
        {CComVariant(), VT_BSTR, u""},
        // Numbers as text
        {0.1 + 0.2, VT_BSTR, u"0.3"},
        {tenth, VT_BSTR, u"0.1"},
        {1234.5, VT_BSTR, u"1234,5", german},
        {1e20, VT_BSTR, u"1E+20"},
        {-0.0, VT_BSTR, u"0"},
        {Of(VT_CY, -12.5), VT_BSTR, u"-12.5"},
        {std::numeric_limits<ULONGLONG>::max(), VT_BSTR, u"18446744073709551615"},
        // Text as numbers
        {u"1,5", VT_R8, 1.5, german},
        {u"1,5", VT_R8, 15.0, english},
        {u" -1.234,5e2 ", VT_R8, -123450.0, german},
        {u"-9223372036854775808", VT_I8, std::numeric_limits<LONGLONG>::min()},
        {u"1e-999999999", VT_R8, 0.0},
        // Dates
        {CComVariant(2.5, VT_DATE), VT_BSTR, u"1/1/1900 12:00:00 PM"},
        {CComVariant(2.5, VT_DATE), VT_BSTR, u"01.01.1900 12:00:00", german},
        {CComVariant(45000.0, VT_DATE), VT_BSTR, u"3/15/2023"},
        {CComVariant(0.25, VT_DATE), VT_BSTR, u"6:00:00 AM"},
        {CComVariant(-1.25, VT_DATE), VT_BSTR, u"12/29/1899 6:00:00 AM"},
        {u"1/1/1900 12:00:00 PM", VT_DATE, CComVariant(2.5, VT_DATE)},
        {u"01.01.1900 12:00", VT_DATE, CComVariant(2.5, VT_DATE), german},
        {u"2023-03-15", VT_DATE, CComVariant(45000.0, VT_DATE)},
        {u"12:00:00 AM", VT_DATE, CComVariant(0.0, VT_DATE)},
    };
    for (const Case& c : cases) {
        // All rows share the same checks, so the trace is what tells which row failed.
        SCOPED_TRACE(Show(c.source) + " to type " + std::to_string(c.type));
        // The target starts with a text of its own, so the conversion has to replace a value and
        // not just fill an empty one.
        CComVariant converted(u"replaced");
        ASSERT_EQ(S_OK, VariantChangeTypeEx(&converted, &c.source, c.locale, c.flags, c.type));
        EXPECT_TRUE(converted == c.expected) << Show(converted) << " instead of " << Show(c.expected);
    }
}

// Overflow is for values that are numbers but don't fit. -0.6 rounds to -1, which no unsigned type
// holds; 18446744073709551616 is 2^64 and 9223372036854775808 is 2^63, each one above the largest
// value of its target.
TEST(Values, RefusedConversionsLeaveTheTargetAlone) {
    struct {
        CComVariant source;
        VARTYPE type;
        // A type mismatch is for sources with no number or date in them at all: text with a rest
        // that can't be read, an empty text, or a day that doesn't exist, such as 2/30. An empty
        // text differs here from an empty variant, which converts to 0.0.
        HRESULT expected;
    } const cases[] = {
        {-1, VT_UI4, DISP_E_OVERFLOW},
        {300, VT_UI1, DISP_E_OVERFLOW},
        {-0.6, VT_UI8, DISP_E_OVERFLOW},
        {18446744073709551616.0, VT_UI8, DISP_E_OVERFLOW},
        {9223372036854775808.0, VT_I8, DISP_E_OVERFLOW},
        {1e39, VT_R4, DISP_E_OVERFLOW},
        {1e29, VT_DECIMAL, DISP_E_OVERFLOW},
        {1e15, VT_CY, DISP_E_OVERFLOW},
        {1e7, VT_DATE, DISP_E_OVERFLOW},
        {std::nan(""), VT_I4, DISP_E_OVERFLOW},
        {u"1e999999999", VT_R8, DISP_E_OVERFLOW},
        {Null(), VT_I4, DISP_E_TYPEMISMATCH},
        {CComVariant(LONG(E_FAIL), VT_ERROR), VT_I4, DISP_E_TYPEMISMATCH},
        {1, static_cast<VARTYPE>(VT_ARRAY | VT_I4), DISP_E_TYPEMISMATCH},
        {u"", VT_R8, DISP_E_TYPEMISMATCH},
        {u"12 bar", VT_R8, DISP_E_TYPEMISMATCH},
        {u"1.5.2", VT_R8, DISP_E_TYPEMISMATCH},
        {u"1e", VT_R8, DISP_E_TYPEMISMATCH},
        {u"31/31/2023", VT_DATE, DISP_E_TYPEMISMATCH},
        {u"2/30/2023", VT_DATE, DISP_E_TYPEMISMATCH},
        {u"1.5", VT_DATE, DISP_E_TYPEMISMATCH},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Show(c.source) + " to type " + std::to_string(c.type));
        // A text in the target shows up any conversion that clears the target before it knows
        // whether it will succeed.
        CComVariant target(u"kept");
        EXPECT_EQ(c.expected, VariantChangeTypeEx(&target, &c.source, english, 0, c.type));
        EXPECT_TRUE(target == CComVariant(u"kept"));
    }
}

TEST(Values, ConvertInPlaceUnderTheDefaultLocale) {
    // ChangeType is given no locale, so it follows the default one. That setting outlives the
    // test, and the checks before it is set back are EXPECTs, which don't return early and leave
    // German in force.
    SetDefaultLocale(german);
    CComVariant value(u"1,5");
    EXPECT_EQ(S_OK, value.ChangeType(VT_R4));
    EXPECT_TRUE(value == CComVariant(1.5f));
    EXPECT_EQ(S_OK, value.ChangeType(VT_BSTR));
    SetDefaultLocale(english);
    EXPECT_TRUE(value == CComVariant(u"1,5"));
}

TEST(Values, DecimalKeepsAllDigits) {
    // This is 2^96 - 1, the largest DECIMAL. Its 29 digits are more than a double can carry, so
    // the text must be converted directly.
    CComVariant value(u"79228162514264337593543950335");  // 96 bits set
    ASSERT_EQ(S_OK, value.ChangeType(VT_DECIMAL));
    EXPECT_EQ(0xFFFFFFFFu, value.decVal.Hi32);
    EXPECT_EQ(~0ull, value.decVal.Lo64);
    ASSERT_EQ(S_OK, value.ChangeType(VT_BSTR));
    EXPECT_TRUE(value == CComVariant(u"79228162514264337593543950335"));

    // A double is taken over with 15 significant digits: 0.333333333333333 is stored as
    // 333333333333333 with scale 15, and the sign is kept apart from the digits.
    value = -1.0 / 3;
    ASSERT_EQ(S_OK, value.ChangeType(VT_DECIMAL));
    EXPECT_EQ(15, value.decVal.scale);
    EXPECT_EQ(333333333333333u, value.decVal.Lo64);
    EXPECT_EQ(DECIMAL::negative, value.decVal.sign);
}

// As doubles, 9007199254740993 and 9007199254740992 would be equal, so signed and unsigned
// integers must be compared exactly. A text ranks above a number whatever it says, which is why
// u"1" is greater than 1. A null BSTR equals an empty text, and VT_NULL gives VARCMP_NULL instead
// of an order.
TEST(Values, Compare) {
    struct {
        CComVariant left, right;
        HRESULT expected;
    } const cases[] = {
        {1, 2.5, VARCMP_LT},         {LONGLONG(9007199254740993), ULONGLONG(9007199254740992), VARCMP_GT},
        {u"Dn7", u"dn7", VARCMP_LT}, {u"", CComVariant(CComBSTR()), VARCMP_EQ},
        {u"1", 1, VARCMP_GT},        {CComVariant(), 0, VARCMP_EQ},
        {Null(), 0, VARCMP_NULL},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.expected, VarCmp(&c.left, &c.right, LOCALE_USER_DEFAULT, 0))
            << Show(c.left) << " and " << Show(c.right);
    }
}

// Counts its references and knows no interface but IUnknown.
struct Counted : IUnknown {
    HRESULT QueryInterface(REFIID id, void** object) override {
        *object = id == __uuidof(IUnknown) ? this : nullptr;
        if (!*object) return E_NOINTERFACE;
        // The pointer handed out counts as a reference of its own, which the caller has to
        // release.
        AddRef();
        return S_OK;
    }
    ULONG AddRef() override { return ++references; }
    // Nothing is deleted at zero, because the object lives on the test's stack and its count is
    // read after the variants are gone.
    ULONG Release() override { return --references; }
    // The first reference belongs to the test, so a balanced run ends at 1 and not at 0.
    ULONG references = 1;
};

TEST(Values, CopiesOwnWhatTheyHold) {
    Counted object;
    {
        CComVariant held(&object);
        SAFEARRAY* inner = SafeArrayCreateVector(VT_VARIANT, 0, 2);
        LONG index = 0;
        ASSERT_EQ(S_OK, SafeArrayPutElement(inner, &index, &held));
        const CComVariant text("text");
        index = 1;
        ASSERT_EQ(S_OK, SafeArrayPutElement(inner, &index, &text));
        CComVariant array(inner);
        CComVariant copy(array);
        // Destroying the source array shows that the variants hold arrays of their own.
        EXPECT_EQ(S_OK, SafeArrayDestroy(inner));
        // The four references are the test's own, the one in held, and one in each of the arrays
        // owned by array and copy. The one from inner went with it.
        EXPECT_EQ(4u, object.references);
        CComVariant element;
        // The index is still 1, the place of the text, and it is read from the copy of a copy.
        ASSERT_EQ(S_OK, SafeArrayGetElement(copy.parray, &index, element.Out()));
        EXPECT_TRUE(element == text);

        // Converting to VT_DISPATCH asks the object for an interface that Counted refuses. The
        // error comes through unchanged, and held keeps its type and its reference.
        EXPECT_EQ(E_NOINTERFACE, held.ChangeType(VT_DISPATCH));
        EXPECT_EQ(VT_UNKNOWN, held.vt);
    }
    EXPECT_EQ(1u, object.references);
}

TEST(Values, FailedCopyThrowsAndLeavesTheError) {
    CComVariant broken;
    // Setting the type by hand makes a variant that can't be copied.
    broken.vt = VT_RECORD;
    CComVariant target(u"old");
    // The lambda would return S_OK, so the code that comes back can only stem from the exception
    // thrown by the assignment.
    HRESULT result = Guarded([&]() -> HRESULT {
        target = broken;
        return S_OK;
    });
    EXPECT_EQ(DISP_E_BADVARTYPE, result);
    // Unlike a refused conversion, a failed assignment doesn't keep the old value: the text is
    // gone and the error code stands in its place.
    EXPECT_EQ(VT_ERROR, target.vt);
    EXPECT_EQ(DISP_E_BADVARTYPE, target.scode);
    EXPECT_THROW(CComVariant copy(broken), CAtlException);
}

TEST(Values, TextsKeepZerosAndNull) {
    // The length is given, since a plain literal would end at the zero inside it.
    CComBSTR text(std::u16string_view(u"a\0b", 3));
    CComVariant value(text);
    EXPECT_EQ(3u, SysStringLen(value.bstrVal));
    // Each character takes two bytes, so 3 characters are 6 bytes. The zero that ends the text is
    // not counted, but it is there at index 3.
    EXPECT_EQ(6u, SysStringByteLen(value.bstrVal));
    EXPECT_EQ(0, value.bstrVal[3]);

    BSTR odd = SysAllocStringByteLen("abc", 3);
    EXPECT_EQ(3u, SysStringByteLen(odd));
    SysFreeString(odd);

    // With round brackets this line would declare a function, so the braces are needed.
    CComVariant null{CComBSTR()};
    CComVariant copy(null);
    EXPECT_EQ(VT_BSTR, copy.vt);
    EXPECT_EQ(nullptr, copy.bstrVal);
    // Null and empty texts compare as equal, so the check for null above has to look at the
    // pointer itself.
    EXPECT_TRUE(CComBSTR() == CComBSTR(u""));
}

}  // namespace
