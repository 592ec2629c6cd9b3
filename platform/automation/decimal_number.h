#pragma once

// An exact decimal number, as long as it needs to be. Texts, currency and DECIMAL values pass through it, so
// that none of them is bent by binary fractions.

#include <optional>
#include <string>
#include <string_view>

#include "platform/automation/variant.h"

enum class Rounding { HalfEven, HalfUp };

// Value = digits / 10^scale. There are no leading zeros; zero has no digits and no sign.
class DecimalNumber {
public:
    DecimalNumber() = default;
    DecimalNumber(bool negative, std::string_view digits, int scale);
    DecimalNumber(bool negative, ULONGLONG magnitude, int scale = 0);
    explicit DecimalNumber(const DECIMAL& value);

    // Rounded to so many significant digits; nothing for an infinite value or one that is no number.
    static std::optional<DecimalNumber> FromReal(double value, int significantDigits);

    // Reads blanks, a sign, digits with group signs between them, the decimal sign and an exponent; nothing
    // when the text holds anything else. A group sign of 0 means there is none.
    static std::optional<DecimalNumber> Parse(std::u16string_view text, char decimalSign, char groupSign);

    bool IsNegative() const { return m_negative; }
    bool IsZero() const { return m_digits.empty(); }

    // Leaves at most so many decimals, and exactly as many when there were more.
    void Round(int decimals, Rounding rounding);

    DecimalNumber TimesPowerOfTen(int power) const;

    // The digits before and behind the decimal sign; the first has no leading, the second no trailing zeros.
    std::string IntegerPart() const;
    std::string Fraction() const;

    std::string ToText(std::string_view decimalSign) const;
    double ToReal() const;  // infinite when too large
    // Rounds to an integer, half to even. Nothing above 64 bits.
    std::optional<ULONGLONG> ToMagnitude() const;
    // Rounds decimals away that do not fit. Nothing when the integer part needs more than 96 bits.
    std::optional<DECIMAL> ToDecimal() const;

    // As the numbers themselves: less, equal, greater.
    friend std::strong_ordering operator<=>(const DecimalNumber& a, const DecimalNumber& b);
    friend bool operator==(const DecimalNumber& a, const DecimalNumber& b) { return (a <=> b) == 0; }

private:
    void Normalise();

    bool m_negative = false;
    std::string m_digits;
    int m_scale = 0;
};
