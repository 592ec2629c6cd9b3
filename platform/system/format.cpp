/*
 * Turns a format and its arguments into text, and reads leading digits of a text back into a
 * number. A Formatter walks the format once: plain characters go straight to the result, while a
 * "%" starts a Field, whose conversion letter decides which argument is taken and how it is
 * written. Order matters, since "*" and the conversions draw on one shared argument list. Numbers
 * and texts alike end in Fill, which adds sign and padding. ReadInteger goes the other way and
 * clamps to the range given by its caller.
 */
#include "platform/system/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <utility>
#include <vector>

#include "platform/system/text.h"

namespace {

// One "%..." of a format.
struct Field {
    bool leftAligned = false;
    // Gives way to leftAligned: "%-05d" of 42 is "42" and three blanks.
    bool zeroFilled = false;
    int width = 0;
    int precision = -1;  // none given
    bool is64Bit = false;
    // Matters for %s alone; an integer with "l" is read as 32 bits, as without it.
    bool isLong = false;
    char conversion = 0;
};

[[noreturn]] void Refuse() {
    throw std::invalid_argument("unknown field in a format");
}

// Walks over a format and takes the arguments of its fields.
template <class Char>
class Formatter {
public:
    using Text = std::basic_string<Char>;

    // Works on its own copy of the list, so the caller may end its list as soon as the constructor
    // returns. The format itself is not copied and must live until Run is done.
    Formatter(const Char* format, va_list arguments) : m_position(format) { va_copy(m_arguments, arguments); }
    ~Formatter() { va_end(m_arguments); }
    Formatter(const Formatter&) = delete;
    Formatter& operator=(const Formatter&) = delete;

    // Good for one call: the arguments are used up and the result is moved out.
    Text Run() {
        while (*m_position) {
            if (*m_position != '%') {
                m_result += *m_position++;
                continue;
            }
            ++m_position;
            // Settled before a field is read, so "%%" takes no argument. "%5%" reaches Write as a
            // conversion and is refused.
            if (Skip("%")) {
                m_result += Char('%');
                continue;
            }
            Field field = ReadField();
            Write(field);
        }
        return std::move(m_result);
    }

private:
    // Steps over the word if it comes next.
    bool Skip(const char* word) {
        // m_position moves only on a full match. The format's closing zero differs from every
        // letter of the word, so the comparison ends there at the latest.
        const Char* position = m_position;
        for (; *word; ++word, ++position) {
            if (*position != static_cast<Char>(*word)) return false;
        }
        m_position = position;
        return true;
    }

    int ReadCount() {
        constexpr int limit = 0x80000;  // no text is longer
        // Clamped at both ends because ReadField negates a negative width, which would overflow
        // for the lowest int.
        if (Skip("*")) return std::clamp(va_arg(m_arguments, int), -limit, limit);
        int count = 0;
        for (; *m_position >= '0' && *m_position <= '9'; ++m_position) {
            // Capped after each digit, so that count * 10 stays within int however many digits
            // follow.
            count = std::min(count * 10 + static_cast<int>(*m_position - '0'), limit);
        }
        return count;
    }

    Field ReadField() {
        Field field;
        while (true) {
            if (Skip("-")) {
                field.leftAligned = true;
            } else if (Skip("0")) {
                field.zeroFilled = true;
            } else {
                break;
            }
        }
        field.width = ReadCount();
        // A negative width from "*" means left aligned: -8 acts like "-8" in the format.
        if (field.width < 0) {
            field.leftAligned = true;
            field.width = -field.width;
        }
        // A "." without digits gives precision 0. A negative precision from "*" stays negative and
        // so counts as none given.
        if (Skip(".")) field.precision = ReadCount();
        // "ll" has to be tried before "l", which would otherwise take its first half and leave an
        // "l" as the conversion.
        field.is64Bit = Skip("I64") || Skip("ll");
        field.isLong = !field.is64Bit && Skip("l");
        // The end of the format is refused here, before the step that would go past it. Wide
        // letters are refused before the cast, which would cut 0x0164 to 0x64, a "d".
        if (*m_position == 0 || *m_position > 0x7F) Refuse();
        field.conversion = static_cast<char>(*m_position++);
        return field;
    }

    void Write(const Field& field) {
        switch (field.conversion) {
            case 'd':
            case 'i': {
                LONGLONG value = field.is64Bit ? va_arg(m_arguments, LONGLONG) : va_arg(m_arguments, INT);
                auto magnitude = static_cast<ULONGLONG>(value);
                // Negated as unsigned, which also works for the lowest LONGLONG: its magnitude
                // 2^63 has no signed form.
                WriteInteger(field, value < 0, value < 0 ? 0 - magnitude : magnitude, 10);
                return;
            }
            case 'u':
            case 'x':
            case 'X': {
                // A UINT is widened with zeros, so a 32-bit -1 prints under %x as eight "f", not
                // sixteen.
                ULONGLONG value = field.is64Bit ? va_arg(m_arguments, ULONGLONG) : va_arg(m_arguments, UINT);
                WriteInteger(field, false, value, field.conversion == 'u' ? 10 : 16);
                return;
            }
            case 'f':
            case 'e':
                WriteReal(field, va_arg(m_arguments, double));
                return;
            case 'c':
                if (field.is64Bit) Refuse();
                // A character passed through "..." arrives as int, hence the type asked for.
                Fill(field, {}, Text(1, static_cast<Char>(va_arg(m_arguments, int))), false);
                return;
            case 's':
                if (field.is64Bit) Refuse();
                WriteText(field);
                return;
            default:
                Refuse();
        }
    }

    void WriteInteger(const Field& field, bool negative, ULONGLONG magnitude, int base) {
        char buffer[24];
        auto end = std::to_chars(buffer, buffer + sizeof buffer, magnitude, base).ptr;
        std::string digits(buffer, end);
        if (field.conversion == 'X') digits = ToUpper(digits);
        // For integers the precision is the least number of digits: "%.5d" of -42 gives "-00042".
        // The sign is not counted.
        if (field.precision > static_cast<int>(digits.size())) {
            digits.insert(0, static_cast<std::size_t>(field.precision) - digits.size(), '0');
        }
        // A given precision turns zero filling off, so "%08.3d" of 5 is five blanks and "005".
        Fill(field, negative ? "-" : "", digits, field.zeroFilled && field.precision < 0);
    }

    void WriteReal(const Field& field, double value) {
        // The largest double has 309 digits before the point; the digits behind it are added
        // below. ReadCount bounds the precision and with it this buffer.
        constexpr int integerDigits = 330;  // sign, digits, point and exponent of the largest
        int precision = field.precision < 0 ? 6 : field.precision;
        std::vector<char> buffer(static_cast<std::size_t>(integerDigits + precision));
        auto form = field.conversion == 'e' ? std::chars_format::scientific : std::chars_format::fixed;
        auto end =
            std::to_chars(buffer.data(), buffer.data() + buffer.size(), std::fabs(value), form, precision)
                .ptr;
        // The sign is kept apart from the digits so that Fill can put zeros between them: "%07.1f"
        // of -2.5 gives "-0002.5". Minus zero keeps its sign, a NaN has none, and neither NaN nor
        // infinity is filled with zeros.
        bool negative = std::signbit(value) && !std::isnan(value);
        Fill(field, negative ? "-" : "", std::string(buffer.data(), end),
             field.zeroFilled && std::isfinite(value));
    }

    void WriteText(const Field& field) {
        // Counts units of the source text: bytes for a narrow one, char16_t for a wide one, even
        // where that is then turned into UTF-8.
        auto limit = field.precision < 0 ? std::string::npos : static_cast<std::size_t>(field.precision);
        if constexpr (sizeof(Char) == 1) {
            if (!field.isLong) {
                auto text = Bounded(va_arg(m_arguments, const char*), limit);
                // Only a text that fills the limit can have been cut. One that ended there by
                // itself is whole and passes unchanged.
                if (text.size() == limit) text = WithoutCutCharacter(text);
                Fill(field, {}, std::string(text), false);
                return;
            }
        }
        auto text = Bounded(va_arg(m_arguments, const char16_t*), limit);
        if constexpr (sizeof(Char) == 1) {
            Fill(field, {}, ToUtf8(text), false);
        } else {
            Fill(field, {}, Text(text), false);
        }
    }

    // Reads no further than the limit: the text may have no end there.
    template <class Source>
    static std::basic_string_view<Source> Bounded(const Source* text, std::size_t limit) {
        if (!text) return {};
        std::size_t length = 0;
        while (length < limit && text[length]) ++length;
        return {text, length};
    }

    // A UTF-8 text that ends inside a character loses the begun one.
    static std::string_view WithoutCutCharacter(std::string_view text) {
        // Goes back over continuation bytes to the lead byte, which tells how many bytes the
        // character needs. "%.2s" of "aé" leaves 61 C3: C3 needs two bytes, one is there, so "a"
        // remains.
        std::size_t start = text.size();
        while (start > 0 && (text[start - 1] & 0xC0) == 0x80) --start;
        if (start == 0) return text;
        auto first = static_cast<unsigned char>(text[start - 1]);
        std::size_t needed = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 1;
        return text.size() - (start - 1) < needed ? text.substr(0, start - 1) : text;
    }

    // The body may be narrower than the result: digits are ASCII and are widened one by one. Width
    // counts units of the body, so "é" takes two in a narrow text. Blanks go before the sign,
    // zeros behind it.
    template <class Source>
    void Fill(const Field& field, std::string_view sign, const std::basic_string<Source>& body,
              bool withZeros) {
        auto width = static_cast<std::size_t>(field.width);
        std::size_t length = sign.size() + body.size();
        std::size_t missing = width > length ? width - length : 0;
        if (!field.leftAligned && !withZeros) m_result.append(missing, Char(' '));
        m_result.append(sign.begin(), sign.end());
        if (!field.leftAligned && withZeros) m_result.append(missing, Char('0'));
        m_result.append(body.begin(), body.end());
        if (field.leftAligned) m_result.append(missing, Char(' '));
    }

    const Char* m_position;
    va_list m_arguments;
    Text m_result;
};

// Expects lowest at or below 0 and highest at or above 0, as the limits of a number type are.
// Without digits the magnitude stays 0, which is then the answer.
template <class Char>
LONGLONG ReadLeadingDigits(std::basic_string_view<Char> text, int base, LONGLONG lowest, LONGLONG highest) {
    auto startsWith = [&text](Char c) { return !text.empty() && text[0] == c; };
    while (startsWith(' ') || (!text.empty() && text[0] >= '\t' && text[0] <= '\r')) text.remove_prefix(1);
    bool negative = startsWith('-');
    if (negative || startsWith('+')) text.remove_prefix(1);
    if (base == 16 && text.size() > 1 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X')) {
        text.remove_prefix(2);
    }
    // from_chars reads char only, so the ASCII beginning is copied. The check keeps a wide
    // character from turning into a digit when it is cut to 8 bits.
    std::string digits;
    for (Char c : text) {
        if (c > 0x7F) break;
        digits += static_cast<char>(c);
    }
    ULONGLONG magnitude = 0;
    auto result = std::from_chars(digits.data(), digits.data() + digits.size(), magnitude, base);
    // Needs its own flag, since from_chars leaves the magnitude untouched when the number does not
    // fit.
    bool tooLarge = result.ec == std::errc::result_out_of_range;
    if (negative) {
        // The distance from 0 down to lowest. With lowest -128 the limit is 128: "-128" passes and
        // "-200" gives -128. For an unsigned type it is 0, so "-5" gives 0.
        auto limit = ULONGLONG{0} - static_cast<ULONGLONG>(lowest);
        return tooLarge || magnitude > limit ? lowest : static_cast<LONGLONG>(ULONGLONG{0} - magnitude);
    }
    return tooLarge || magnitude > static_cast<ULONGLONG>(highest) ? highest
                                                                   : static_cast<LONGLONG>(magnitude);
}

}  // namespace

std::string FormatTextV(const char* format, va_list arguments) {
    return Formatter<char>(format, arguments).Run();
}

std::u16string FormatTextV(const char16_t* format, va_list arguments) {
    return Formatter<char16_t>(format, arguments).Run();
}

std::string FormatText(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    Formatter<char> formatter(format, arguments);
    // Ended before Run, which may throw; the formatter goes on with its copy.
    va_end(arguments);
    return formatter.Run();
}

std::u16string FormatText(const char16_t* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    Formatter<char16_t> formatter(format, arguments);
    va_end(arguments);
    return formatter.Run();
}

LONGLONG ReadInteger(std::string_view text, int base, LONGLONG lowest, LONGLONG highest) {
    return ReadLeadingDigits(text, base, lowest, highest);
}

LONGLONG ReadInteger(std::u16string_view text, int base, LONGLONG lowest, LONGLONG highest) {
    return ReadLeadingDigits(text, base, lowest, highest);
}
