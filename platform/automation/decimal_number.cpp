#include "platform/automation/decimal_number.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

constexpr int maxDecimalScale = 28;

// Beyond this no type holds the number, and a text could ask for gigabytes of zeros.
constexpr int exponentLimit = 400;

bool IsDigit(char16_t c) {
    return c >= u'0' && c <= u'9';
}
bool IsBlank(char16_t c) {
    return c == u' ' || (c >= u'\t' && c <= u'\r');
}

// value = value * 10 + digit; false when that needs more than 96 bits.
bool AppendDigit(DECIMAL& value, unsigned digit) {
    ULONGLONG low = (value.Lo64 & 0xFFFFFFFF) * 10 + digit;
    ULONGLONG middle = (value.Lo64 >> 32) * 10 + (low >> 32);
    ULONGLONG high = ULONGLONG{value.Hi32} * 10 + (middle >> 32);
    if (high >> 32) return false;
    value.Hi32 = static_cast<ULONG>(high);
    value.Lo64 = middle << 32 | (low & 0xFFFFFFFF);
    return true;
}

// Divides by ten and returns the remainder.
unsigned TakeLastDigit(DECIMAL& value) {
    ULONGLONG high = value.Hi32;
    ULONGLONG middle = (high % 10) << 32 | value.Lo64 >> 32;
    ULONGLONG low = (middle % 10) << 32 | (value.Lo64 & 0xFFFFFFFF);
    value.Hi32 = static_cast<ULONG>(high / 10);
    value.Lo64 = (middle / 10) << 32 | low / 10;
    return static_cast<unsigned>(low % 10);
}

}  // namespace

DecimalNumber::DecimalNumber(bool negative, std::string_view digits, int scale)
    : m_negative(negative), m_digits(digits), m_scale(scale) {
    Normalise();
}

DecimalNumber::DecimalNumber(bool negative, ULONGLONG magnitude, int scale)
    : DecimalNumber(negative, std::to_string(magnitude), scale) {}

DecimalNumber::DecimalNumber(const DECIMAL& value)
    : m_negative((value.sign & DECIMAL::negative) != 0), m_scale(value.scale) {
    DECIMAL rest = value;
    while (rest.Hi32 || rest.Lo64) m_digits += static_cast<char>('0' + TakeLastDigit(rest));
    std::reverse(m_digits.begin(), m_digits.end());
    Normalise();
}

void DecimalNumber::Normalise() {
    m_digits.erase(0, m_digits.find_first_not_of('0'));
    if (m_digits.empty()) {
        m_negative = false;
        m_scale = 0;
    } else if (m_scale < 0) {
        m_digits.append(static_cast<std::size_t>(-m_scale), '0');
        m_scale = 0;
    }
}

std::optional<DecimalNumber> DecimalNumber::FromReal(double value, int significantDigits) {
    if (!std::isfinite(value)) return std::nullopt;
    char buffer[40];  // "-d.ddde-308"
    auto end = std::to_chars(buffer, buffer + sizeof buffer, std::fabs(value), std::chars_format::scientific,
                             significantDigits - 1)
                   .ptr;
    std::string_view text(buffer, static_cast<std::size_t>(end - buffer));
    std::size_t e = text.find('e');
    std::string digits(text.substr(0, e));
    std::erase(digits, '.');
    int exponent = 0;
    std::from_chars(buffer + e + (text[e + 1] == '+' ? 2 : 1), end, exponent);
    return DecimalNumber(value < 0, digits, significantDigits - 1 - exponent);
}

std::optional<DecimalNumber> DecimalNumber::Parse(std::u16string_view text, char decimalSign,
                                                  char groupSign) {
    while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
    bool negative = !text.empty() && text[0] == u'-';
    if (negative || (!text.empty() && text[0] == u'+')) text.remove_prefix(1);

    std::string digits;
    int scale = 0;
    bool inFraction = false;
    while (!text.empty()) {
        char16_t c = text[0];
        if (IsDigit(c)) {
            digits += static_cast<char>(c);
            scale += inFraction;
        } else if (c == static_cast<char16_t>(decimalSign) && !inFraction) {
            inFraction = true;
        } else if (!groupSign || c != static_cast<char16_t>(groupSign) || inFraction || digits.empty()) {
            break;
        }
        text.remove_prefix(1);
    }
    if (digits.empty()) return std::nullopt;

    if (!text.empty()) {
        if (text[0] != u'e' && text[0] != u'E') return std::nullopt;
        text.remove_prefix(1);
        bool below = !text.empty() && text[0] == u'-';
        if (below || (!text.empty() && text[0] == u'+')) text.remove_prefix(1);
        if (text.empty() || !std::all_of(text.begin(), text.end(), IsDigit)) return std::nullopt;
        int exponent = 0;
        for (char16_t c : text) exponent = std::min(exponent * 10 + (c - u'0'), 1000000);
        scale += below ? exponent : -exponent;
    }
    // Kept in reach: zeros to the left would be as many as the text says, decimals far behind count nothing.
    digits.erase(0, digits.find_first_not_of('0'));
    if (digits.empty()) return DecimalNumber();
    int integerDigits = static_cast<int>(digits.size()) - scale;
    if (integerDigits > exponentLimit) return DecimalNumber(negative, "1", -exponentLimit);
    if (integerDigits < -exponentLimit) return DecimalNumber();
    return DecimalNumber(negative, digits, scale);
}

void DecimalNumber::Round(int decimals, Rounding rounding) {
    if (m_scale <= decimals) return;
    auto dropped = static_cast<std::size_t>(m_scale - decimals);
    if (dropped > m_digits.size()) m_digits.insert(0, dropped - m_digits.size(), '0');
    std::string tail = m_digits.substr(m_digits.size() - dropped);
    m_digits.erase(m_digits.size() - dropped);
    m_scale = decimals;

    bool odd = !m_digits.empty() && (m_digits.back() - '0') % 2 != 0;
    bool exactlyHalf = tail[0] == '5' && tail.find_first_not_of('0', 1) == std::string::npos;
    bool up = tail[0] >= '5' && (!exactlyHalf || rounding == Rounding::HalfUp || odd);
    if (up) {
        std::size_t i = m_digits.size();
        while (i > 0 && m_digits[i - 1] == '9') m_digits[--i] = '0';
        if (i > 0) {
            ++m_digits[i - 1];
        } else {
            m_digits.insert(0, 1, '1');
        }
    }
    Normalise();
}

DecimalNumber DecimalNumber::TimesPowerOfTen(int power) const {
    return DecimalNumber(m_negative, m_digits, m_scale - power);
}

std::string DecimalNumber::IntegerPart() const {
    auto scale = static_cast<std::size_t>(m_scale);
    return m_digits.size() > scale ? m_digits.substr(0, m_digits.size() - scale) : std::string();
}

std::string DecimalNumber::Fraction() const {
    auto scale = static_cast<std::size_t>(m_scale);
    std::string fraction = m_digits.size() > scale ? m_digits.substr(m_digits.size() - scale)
                                                   : std::string(scale - m_digits.size(), '0') + m_digits;
    fraction.erase(fraction.find_last_not_of('0') + 1);
    return fraction;
}

std::string DecimalNumber::ToText(std::string_view decimalSign) const {
    std::string text = m_negative ? "-" : "";
    std::string integer = IntegerPart();
    std::string fraction = Fraction();
    text += integer.empty() ? "0" : integer;
    if (!fraction.empty()) text.append(decimalSign).append(fraction);
    return text;
}

double DecimalNumber::ToReal() const {
    std::string text = (m_negative ? "-" : "") + (IsZero() ? "0" : m_digits) + "e" + std::to_string(-m_scale);
    double value = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    if (result.ec != std::errc::result_out_of_range) return value;
    // Too large or too small: the size of the integer part tells which.
    double limit = IntegerPart().empty() ? 0.0 : std::numeric_limits<double>::infinity();
    return m_negative ? -limit : limit;
}

std::optional<ULONGLONG> DecimalNumber::ToMagnitude() const {
    DecimalNumber rounded = *this;
    rounded.Round(0, Rounding::HalfEven);
    if (rounded.IsZero()) return 0;
    ULONGLONG magnitude = 0;
    const std::string& digits = rounded.m_digits;
    auto result = std::from_chars(digits.data(), digits.data() + digits.size(), magnitude);
    if (result.ec != std::errc()) return std::nullopt;
    return magnitude;
}

std::optional<DECIMAL> DecimalNumber::ToDecimal() const {
    DecimalNumber rounded;
    // Each round drops the decimals that were too many; 96 bits hold 28 digits and most numbers of 29.
    for (int scale = std::min(m_scale, maxDecimalScale); scale >= 0; --scale) {
        rounded = *this;
        rounded.Round(scale, Rounding::HalfEven);
        DECIMAL value{};
        bool fits = std::all_of(rounded.m_digits.begin(), rounded.m_digits.end(), [&value](char digit) {
            return AppendDigit(value, static_cast<unsigned>(digit - '0'));
        });
        if (!fits) continue;
        value.scale = static_cast<BYTE>(rounded.m_scale);
        value.sign = rounded.m_negative ? DECIMAL::negative : 0;
        return value;
    }
    return std::nullopt;
}

std::strong_ordering operator<=>(const DecimalNumber& a, const DecimalNumber& b) {
    if (a.m_negative != b.m_negative) {
        return a.m_negative ? std::strong_ordering::less : std::strong_ordering::greater;
    }
    std::string left = a.IntegerPart();
    std::string right = b.IntegerPart();
    auto order = left.size() <=> right.size();
    if (order == 0) order = left.compare(right) <=> 0;
    if (order == 0) order = a.Fraction().compare(b.Fraction()) <=> 0;
    return a.m_negative ? 0 <=> order : order;
}
