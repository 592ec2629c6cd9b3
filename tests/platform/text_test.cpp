// Code pages, number formats and the formatter.

#include <gtest/gtest.h>

#include <clocale>
#include <limits>
#include <numeric>

#include "platform/platform.h"

namespace {

TEST(Text, DeviceBytesComeBackAsTheyWere) {
    std::string bytes(256, '\0');
    // Fills in each byte value once, including those the code page assigns no character to; they
    // too must survive the way there and back.
    std::iota(bytes.begin(), bytes.end(), '\0');
    EXPECT_EQ(bytes, EncodeText(DecodeText(bytes)));
    // 0xB0 is the degree sign and 0x80 the euro sign, as in Windows-1252.
    EXPECT_EQ(u"\u00B0\u20AC", DecodeText("\xB0\x80"));

    bool lost = false;
    // A letter the code page lacks becomes a question mark, and the flag reports the loss.
    EXPECT_EQ("?", EncodeText(u"\u0416", &lost));
    EXPECT_TRUE(lost);
}

TEST(Text, ProgramTextsLoseNothing) {
    // The last character lies beyond U+FFFF and takes a surrogate pair in UTF-16.
    const std::string cyrillic = "\u0414\u0430\u0432\u043B\u0435\u043D\u0438\u0435 \U0001F321";
    EXPECT_EQ(cyrillic, ToUtf8(ToUtf16(cyrillic)));
}

TEST(Text, DamagedUtf8ShowsAndEndsNothing) {
    // A sequence cut short gives one replacement character for the bytes that fitted so far, as
    // with E2 82. Overlong forms, encoded surrogates and values above U+10FFFF give one for each
    // byte. Whatever follows is read normally, so "(" and "z" survive.
    const std::pair<std::string, std::u16string> cases[] = {
        {"a\xC3", u"a\uFFFD"},
        {"\xC3(", u"\uFFFD("},
        {"\xC0\x80x", u"\uFFFD\uFFFDx"},
        {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD"},
        {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xE2\x82z", u"\uFFFDz"},
    };
    for (const auto& [bytes, text] : cases) EXPECT_EQ(text, ToUtf16(bytes));
    // Half a surrogate pair is damage as well and is replaced.
    EXPECT_EQ("\uFFFDx", ToUtf8(std::u16string{0xD800, u'x'}));
}

TEST(Text, CaseIsIgnoredBeyondAscii) {
    EXPECT_TRUE(EqualIgnoringCase(u"036d1498-387b \u00E4\u0161", u"036D1498-387B \u00C4\u0160"));
    EXPECT_FALSE(EqualIgnoringCase("ab", "abc"));
    EXPECT_EQ("BAR/\u00D6", ToUpper("bar/\u00F6"));
}

// Formats with the signs of the locale. A refused value gives "error" and the code, so the tests
// can compare plain strings.
std::string NumberFormat(LCID locale, const char* value, UINT digits, UINT grouping = 3,
                         UINT leadingZero = 1) {
    char decimalSign[4], groupSign[4];
    // Two means one character and its zero.
    EXPECT_EQ(2, GetLocaleInfoA(locale, LOCALE_SDECIMAL, decimalSign, 4));
    EXPECT_EQ(2, GetLocaleInfoA(locale, LOCALE_STHOUSAND, groupSign, 4));
    // The final 1 puts the minus sign directly before the number.
    NUMBERFMTA format{digits, leadingZero, grouping, decimalSign, groupSign, 1};
    char buffer[64];
    int length = GetNumberFormatA(locale, 0, value, &format, buffer, sizeof buffer);
    if (length == 0) return "error " + std::to_string(GetLastError());
    EXPECT_EQ(length, static_cast<int>(strlen(buffer)) + 1);
    return buffer;
}

TEST(Text, NumbersAreFormattedForTheLocale) {
    EXPECT_EQ("1,234,567.89", NumberFormat(1033, "1234567.891", 2));
    EXPECT_EQ("1.234.567,89", NumberFormat(1031, "1234567.891", 2));
    // Grouping 32 means three digits next to the decimal sign and groups of two from there on.
    EXPECT_EQ("12,34,567", NumberFormat(1033, "1234567", 0, 32));
    EXPECT_EQ("1234567", NumberFormat(1033, "1234567", 0, 0));
    EXPECT_EQ("0.13", NumberFormat(1033, "0.125", 2));  // half up, on the text
    // Rounding carries through all digits and brings a new group: 999.995 becomes 1,000.00.
    EXPECT_EQ("1,000.00", NumberFormat(1033, "999.995", 2));
    EXPECT_EQ("-.50", NumberFormat(1033, "-0.5", 2, 3, 0));
    // What rounds to zero loses its minus sign.
    EXPECT_EQ("0.0", NumberFormat(1033, "-0.04", 1));
    // The input takes only a point as decimal sign, whatever the locale; 87 is
    // ERROR_INVALID_PARAMETER.
    EXPECT_EQ("error 87", NumberFormat(1033, "1,5", 2));
    EXPECT_EQ("error 87", NumberFormat(1033, "", 2));
}

TEST(Format, IgnoresTheProcessLocale) {
    // Lets setlocale find the test locale "comma", whose decimal sign is a comma.
    setenv("LOCPATH", LOCALE_FOLDER, 1);
    ASSERT_NE(nullptr, std::setlocale(LC_NUMERIC, "comma"));
    ASSERT_STREQ(",", std::localeconv()->decimal_point);
    std::string narrow =
        FormatText("%s|%ld|%08X|%I64i|%e|%.3f", "\u00E4", -1, 0x800C0006, LONGLONG{-5000000000}, 0.0005, 2.5);
    std::u16string wide = FormatText(u"%s|%ld|%08X|%I64i|%e|%.3f", u"\u00E4", -1, 0x800C0006,
                                     LONGLONG{-5000000000}, 0.0005, 2.5);
    CComVariant number(2.5);
    HRESULT result = number.ChangeType(VT_BSTR);
    // All conversions are done by now; the locale goes back before the checks so that later tests
    // do not run under it.
    std::setlocale(LC_NUMERIC, "C");
    EXPECT_EQ("\u00E4|-1|800C0006|-5000000000|5.000000e-04|2.500", narrow);
    EXPECT_EQ(narrow, ToUtf8(wide));
    EXPECT_EQ(S_OK, result);
    EXPECT_TRUE(number == CComVariant(u"2.5"));
}

TEST(Format, FieldsAsPrintfMeansThem) {
    EXPECT_EQ("100%", FormatText("%d%%", 100));
    EXPECT_EQ("[  7][7  ][007][-07][ab ][  c]",
              FormatText("[%3u][%-3d][%03i][%03d][%-3.2s][%3c]", 7, 7, 7, -7, "abc", 'c'));
    // A long has 32 bits here, as on Windows, so -1 prints as 4294967295.
    EXPECT_EQ("4294967295 ff 0000FF", FormatText("%lu %x %06X", -1, 255, 255));
    EXPECT_EQ("18446744073709551615", FormatText("%I64u", std::numeric_limits<ULONGLONG>::max()));
    EXPECT_EQ("1.50 -0.0 1e+100", FormatText("%.*f %.1f %.0e", 2, 1.5, -0.01, 1e100));
    // The largest double has 309 digits, and the minus sign makes 310.
    EXPECT_EQ(310u, FormatText("%.0f", -std::numeric_limits<double>::max()).size());
    EXPECT_EQ("wide \u20AC", FormatText("%s %ls", "wide", u"\u20AC"));
    EXPECT_EQ("|", FormatText("%s|%ls", static_cast<char*>(nullptr), static_cast<BSTR>(nullptr)));
    // The precision counts bytes but does not split a character. The second letter takes bytes two
    // and three, so a limit of 2 leaves only "a".
    EXPECT_EQ("a|a\u00E4", FormatText("%.2s|%.3s", "a\u00E4", "a\u00E4"));
}

TEST(Format, RefusesWhatItDoesNotKnow) {
    // Some of these conversions are unknown, and others break off before their letter.
    for (const char* format : {"%n", "%g", "%", "%5", "%q", "%l"}) {
        EXPECT_THROW(FormatText(format, nullptr), std::invalid_argument) << format;
    }
}

TEST(Format, LeadingDigitsMakeANumber) {
    EXPECT_EQ(12, ReadNumber("12 bar"));
    EXPECT_EQ(-7, ReadNumber(u"  -7,8"));
    // Reading starts at the front after blanks; without a digit there the result is 0.
    EXPECT_EQ(0, ReadNumber("bar 12"));
    EXPECT_EQ(0, ReadNumber(""));
    EXPECT_EQ(0x1Au, ReadNumber<DWORD>("0x1Ag", 16));
    // Values out of range stop at the nearest limit of the type: too large gives the maximum, and
    // a negative one gives 0 for an unsigned type.
    EXPECT_EQ(0xFFFFFFFFu, ReadNumber<DWORD>("99999999999"));
    EXPECT_EQ(0u, ReadNumber<DWORD>("-1"));
    EXPECT_EQ(std::numeric_limits<LONG>::min(), ReadNumber("-99999999999999999999"));
}

}  // namespace
