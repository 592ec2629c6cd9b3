#include "platform/system/text.h"

#include <algorithm>
#include <array>

namespace {

constexpr char32_t replacement = 0xFFFD;

// Bytes 80 to 9F of code page 1252; all others are the character of the same number, as are the five unused
// ones here.
constexpr std::array<char16_t, 32> middleOf1252 = {
    0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

char16_t CharacterOf1252(unsigned char byte) {
    return byte >= 0x80 && byte < 0xA0 ? middleOf1252[byte - 0x80] : byte;
}

// The byte of a character, or -1.
int ByteOf1252(char16_t character) {
    if (character < 0x80 || (character >= 0xA0 && character <= 0xFF)) return character;
    auto found = std::find(middleOf1252.begin(), middleOf1252.end(), character);
    return found == middleOf1252.end() ? -1 : 0x80 + static_cast<int>(found - middleOf1252.begin());
}

bool IsContinuation(char byte) {
    return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

// Takes one character from text, which is not empty. A damaged one gives the replacement character and
// takes the bytes that could have begun a character.
char32_t TakeUtf8(std::string_view& text) {
    auto first = static_cast<unsigned char>(text[0]);
    text.remove_prefix(1);
    if (first < 0x80) return first;

    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4) more = 0;
    char32_t character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if (text.empty() || !IsContinuation(text[0])) more = 0;
        // Overlong forms, surrogates and numbers above 10FFFF show in the second byte.
        auto next = more ? static_cast<unsigned char>(text[0]) : 0;
        if (more && i == 0 &&
            ((first == 0xE0 && next < 0xA0) || (first == 0xED && next > 0x9F) ||
             (first == 0xF0 && next < 0x90) || (first == 0xF4 && next > 0x8F))) {
            more = 0;
        }
        if (!more) break;
        character = character << 6 | (next & 0x3F);
        text.remove_prefix(1);
    }
    if (more) return character;
    return replacement;
}

// Moves the plain ASCII text at the front over in whole blocks, which takes a fraction of the time.
template <class From, class To>
void TakeAscii(std::basic_string_view<From>& from, std::basic_string<To>& to) {
    constexpr std::size_t block = 32;
    while (from.size() >= block && static_cast<std::make_unsigned_t<From>>(from[0]) < 0x80) {
        unsigned bits = 0;
        for (std::size_t i = 0; i < block; ++i) bits |= static_cast<std::make_unsigned_t<From>>(from[i]);
        if (bits >= 0x80) return;
        const std::size_t end = to.size();
        to.resize(end + block);
        for (std::size_t i = 0; i < block; ++i) to[end + i] = static_cast<To>(from[i]);
        from.remove_prefix(block);
    }
}

char32_t TakeUtf16(std::u16string_view& text) {
    char16_t first = text[0];
    text.remove_prefix(1);
    if (first < 0xD800 || first > 0xDFFF) return first;
    if (first > 0xDBFF || text.empty() || text[0] < 0xDC00 || text[0] > 0xDFFF) return replacement;
    char32_t character = 0x10000 + ((first - 0xD800) << 10) + (text[0] - 0xDC00);
    text.remove_prefix(1);
    return character;
}

char16_t UpperCase(char16_t character) {
    if (character < 0x80) {
        return character >= 'a' && character <= 'z' ? static_cast<char16_t>(character - 0x20) : character;
    }
    if (character >= 0xE0 && character <= 0xFE && character != 0xF7) {
        return static_cast<char16_t>(character - 0x20);
    }
    switch (character) {
        case 0x0161:  // s with caron
        case 0x017E:  // z with caron
        case 0x0153:  // oe
            return static_cast<char16_t>(character - 1);
        case 0x00FF:  // y with diaeresis
            return 0x0178;
        default:
            return character;
    }
}

}  // namespace

std::string ToUtf8(std::u16string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    auto add = [&bytes](char32_t byte) { bytes += static_cast<char>(byte); };
    while (TakeAscii(text, bytes), !text.empty()) {
        char32_t character = TakeUtf16(text);
        if (character < 0x80) {
            add(character);
            continue;
        }
        if (character < 0x800) {
            add(0xC0 | character >> 6);
        } else {
            if (character < 0x10000) {
                add(0xE0 | character >> 12);
            } else {
                add(0xF0 | character >> 18);
                add(0x80 | (character >> 12 & 0x3F));
            }
            add(0x80 | (character >> 6 & 0x3F));
        }
        add(0x80 | (character & 0x3F));
    }
    return bytes;
}

std::u16string ToUtf16(std::string_view utf8) {
    std::u16string text;
    text.reserve(utf8.size());
    while (TakeAscii(utf8, text), !utf8.empty()) {
        char32_t character = TakeUtf8(utf8);
        if (character >= 0x10000) {
            text += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
            text += static_cast<char16_t>(0xDC00 + ((character - 0x10000) & 0x3FF));
        } else {
            text += static_cast<char16_t>(character);
        }
    }
    return text;
}

std::u16string DecodeText(std::string_view bytes) {
    std::u16string text(bytes.size(), u'\0');
    std::transform(bytes.begin(), bytes.end(), text.begin(),
                   [](char byte) { return CharacterOf1252(static_cast<unsigned char>(byte)); });
    return text;
}

std::string EncodeText(std::u16string_view text, bool* lost) {
    if (lost) *lost = false;
    std::string bytes;
    bytes.reserve(text.size());
    while (!text.empty()) {
        char32_t character = TakeUtf16(text);
        int byte = character < 0x10000 ? ByteOf1252(static_cast<char16_t>(character)) : -1;
        if (byte < 0 && lost) *lost = true;
        bytes += byte < 0 ? '?' : static_cast<char>(byte);
    }
    return bytes;
}

std::u16string ToUpper(std::u16string_view text) {
    std::u16string upper(text);
    std::transform(upper.begin(), upper.end(), upper.begin(), UpperCase);
    return upper;
}

std::string ToUpper(std::string_view utf8) {
    return ToUtf8(ToUpper(ToUtf16(utf8)));
}

bool EqualIgnoringCase(std::u16string_view a, std::u16string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char16_t x, char16_t y) { return UpperCase(x) == UpperCase(y); });
}

bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    return EqualIgnoringCase(ToUtf16(a), ToUtf16(b));
}
