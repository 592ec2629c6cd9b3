/*
 * Checks how a variant becomes text for display and how typed text becomes a variant again.
 * TextOfValue and ValueOfText share a TextForm with the type, the format and the list of choices,
 * and what one shows the other must read. ExactTextOf and ReadExactText are the pair for stored
 * data, where nothing may be rounded and the language must not matter. The default locale is
 * shared by the whole process, so the fixture puts it back after a test.
 */
#include "toolkit/include/ValueText.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/toolkit/show_value.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

namespace {

// Converts to types that a literal does not give directly, such as 4000000000 as UI4.
CComVariant Value(VARTYPE type, const CComVariant& from) {
    CComVariant value;
    EXPECT_EQ(value.ChangeType(type, &from), S_OK);
    return value;
}

CComVariant Bytes(const char16_t* hex) {
    CComVariant value;
    EXPECT_EQ(HexStringToByteArray(&value, hex, true), S_OK);
    return value;
}

// Turns a refusal into the word "nothing", so that a failed test prints both sides as text.
std::string Read(std::u16string_view text, const TextForm& form) {
    const auto value = ValueOfText(text, form);
    return value ? ShowValue(*value) : "nothing";
}

// The label of 1 is also the end of the label of 2, so a search for part of a label would find the
// wrong entry. The value 3 has no entry. The list is built once and stays valid, so a reference
// can be returned.
const CComVariant& Choices() {
    static const char* const texts[] = {"0;off", "1;out_of_limits", "2;Non_PV_out_of_limits", "4;hot"};
    static const CComVariant choices = CreateStringArrayVariant(texts);
    return choices;
}

class ValueText : public testing::Test {
protected:
    // Without this the decimal comma of one test would leak into the next.
    ~ValueText() override { SetDefaultLocale(1033); }
};

TEST_F(ValueText, IsReadAsItIsShown) {
    SetDefaultLocale(1031);
    // Given decimals win over the format, so 0.12345 appears with five places despite "%.1f".
    // Formats that do not suit the type, such as "%s", "%n" or a huge width for a number, fall
    // back to a plain one. Text is shown as it is, even if it contains "%s". True finds the entry
    // 1 although it is stored as -1, and 5 as a bit enumeration is 1 + 4, so two labels are
    // joined.
    const struct {
        TextForm form;
        CComVariant value;
        const char16_t* text;
    } cases[] = {
        {{.type = VT_R4, .format = u"%.1f"}, 12.5f, u"12,5"},
        {{.type = VT_R4, .format = u"%.1f", .decimals = 5}, 0.12345f, u"0,12345"},
        {{.type = VT_R4, .format = u"%.3e"}, 1.5e-9f, u"1,500e-09"},
        {{.type = VT_R4}, 1e-9f, u"1e-09"},
        {{.type = VT_R4, .format = u"%s"}, 1.5f, u"1,500000"},
        {{.type = VT_R8, .format = u"%.2f"}, -2.25, u"-2,25"},
        {{.type = VT_I4, .format = u"%d"}, -70000, u"-70000"},
        {{.type = VT_UI4, .format = u"%d"}, Value(VT_UI4, 4000000000.0), u"4000000000"},
        {{.type = VT_UI1, .format = u"%04d"}, Value(VT_UI1, 7), u"0007"},
        {{.type = VT_UI1, .format = u"%02X"}, Value(VT_UI1, 10), u"0A"},
        {{.type = VT_UI1, .format = u"%s"}, Value(VT_UI1, 7), u"7"},
        {{.type = VT_UI1, .format = u"%n"}, Value(VT_UI1, 7), u"7"},
        {{.type = VT_UI1, .format = u"%999999999d"}, Value(VT_UI1, 7), u"7"},
        {{.type = VT_BSTR, .format = u"%d"}, u"a%sb", u"a%sb"},
        {{.type = VT_ARRAY | VT_UI1}, Bytes(u"012A"), u"01 2A "},
        {{VT_UI1, VALTYPE_ENUMERATION, Choices()}, Value(VT_UI1, 2), u"Non_PV_out_of_limits"},
        {{VT_UI1, VALTYPE_ENUMERATION, Choices(), u"%s"}, Value(VT_UI1, 4), u"hot"},
        {{VT_UI1, VALTYPE_ENUMERATION, Choices(), u"%d"}, Value(VT_UI1, 4), u"4"},
        {{VT_BOOL, VALTYPE_ENUMERATION, Choices()}, true, u"out_of_limits"},
        {{VT_UI1, VALTYPE_BITENUMERATION, Choices()}, Value(VT_UI1, 2), u"Non_PV_out_of_limits"},
        {{VT_UI1, VALTYPE_BITENUMERATION, Choices()}, Value(VT_UI1, 5), u"out_of_limits | hot"},
        {{VT_UI1, VALTYPE_BITENUMERATION, Choices()}, Value(VT_UI1, 0), u""},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(TextOfValue(test.value, test.form), test.text);
        EXPECT_EQ(Read(test.text, test.form), ShowValue(test.value)) << ToUtf8(test.text);
    }
    EXPECT_EQ(TextOfValue(Value(VT_UI1, 9), {VT_UI1, VALTYPE_ENUMERATION, Choices()}), u"<Out of Range>");
    EXPECT_EQ(TextOfValue(CComVariant(), {.type = VT_R4}), u"");
    // Values that are no ordinary number are shown as nothing, even when decimals are given.
    for (const float none : {NAN, HUGE_VALF, -HUGE_VALF}) {
        EXPECT_EQ(TextOfValue(CComVariant(none), {.type = VT_R4, .decimals = 2}), u"");
        EXPECT_EQ(NumberText(none, 2), u"");
    }
}

TEST_F(ValueText, TakesWhatPeopleType) {
    const TextForm real{.type = VT_R4, .format = u"%.2f"};
    EXPECT_EQ(ValueOfText(u" 12,5 ", real), CComVariant(12.5f));
    EXPECT_EQ(ValueOfText(u"+.5", real), CComVariant(0.5f));
    // The typed number is rounded to the two places of the format, so the value equals what is
    // shown afterwards.
    EXPECT_EQ(ValueOfText(u"1.23456", real), CComVariant(1.23f)) << "as precise as it is shown";
    // Separators split the bytes, so the lone digit 1 stands for 01, and lower case digits are
    // accepted.
    EXPECT_EQ(Read(u"1:2a", {.type = VT_ARRAY | VT_UI1}), ShowValue(Bytes(u"012A")));
    EXPECT_EQ(ValueOfText(u"", {.type = VT_ARRAY | VT_UI1}), CComVariant());
    EXPECT_EQ(ValueOfText(u" 12 ", {.type = VT_UI1}), Value(VT_UI1, 12));
}

TEST_F(ValueText, RefusesWhatIsNoValue) {
    // The whole text must be one number within the range of the type: a unit behind it, two kinds
    // of separators, or 1e39, which is too large for a float, make it invalid.
    for (const char16_t* text : {u"", u" ", u"x", u"12.5 mbar", u"e3", u"1.#INF", u"inf", u"nan", u"1e39",
                                 u"1,234.5", u"+-1", u"0x10"})
        EXPECT_EQ(ValueOfText(text, {.type = VT_R4}), std::nullopt) << ToUtf8(text);
    for (const char16_t* text : {u"", u"1,5", u"256", u"-1", u"12abc"})
        EXPECT_EQ(ValueOfText(text, {.type = VT_UI1}), std::nullopt) << ToUtf8(text);
    // "limits" is part of two labels but equal to none.
    for (const USHORT kind : {VALTYPE_ENUMERATION, VALTYPE_BITENUMERATION})
        EXPECT_EQ(ValueOfText(u"limits", {VT_UI1, kind, Choices()}), std::nullopt);
    EXPECT_EQ(ValueOfText(u"0x1", {.type = VT_ARRAY | VT_UI1}), std::nullopt);
}

TEST_F(ValueText, DataComesBackAsItWas) {
    for (const LCID locale : {1033, 1031}) {
        SetDefaultLocale(locale);
        for (const CComVariant& value :
             {CComVariant(0.1f), CComVariant(1e-30f), CComVariant(0.1), CComVariant(-HUGE_VALF),
              CComVariant(HUGE_VAL), CComVariant(INT64_MAX), CComVariant(true), CComVariant(u"a")}) {
            CComVariant read;
            // Unlike the text for display, this one must keep infinities and the last bit of a
            // float, whichever locale is set.
            EXPECT_EQ(ReadExactText(ExactTextOf(value), value.vt, &read), S_OK);
            EXPECT_EQ(read, value);
        }
        CComVariant read;
        // NaN is not equal to itself, so it needs isnan instead of the comparison above. The sign
        // makes sure that a minus in the text does no harm.
        EXPECT_EQ(ReadExactText(ExactTextOf(CComVariant(-std::nanf(""))), VT_R4, &read), S_OK);
        EXPECT_TRUE(read.vt == VT_R4 && std::isnan(read.fltVal));
    }
}

}  // namespace
