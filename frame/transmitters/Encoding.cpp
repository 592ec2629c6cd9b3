#include "frame/transmitters/Encoding.h"

#include <bit>
#include <charconv>
#include <stdexcept>

#include "frame/Hex.h"

namespace transmitters {
namespace {

template <class Number>
Number NumberFromText(std::string_view text) {
    Number number{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    if (error != std::errc() || stop != end)
        throw std::invalid_argument("\"" + std::string(text) + "\" is not a valid number");
    return number;
}

std::string TextFromNumber(auto number) {
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

// Characters have six bits: 0x20 to 0x3F stand for themselves, 0x40 to 0x5F for themselves less 0x40.
std::string Unpack(std::span<const BYTE> bytes) {
    std::string text;
    DWORD bits = 0;
    int count = 0;
    for (BYTE byte : bytes) {
        bits = bits << 8 | byte;
        for (count += 8; count >= 6; count -= 6) {
            const char six = static_cast<char>(bits >> (count - 6) & 0x3F);
            text += six & 0x20 ? six : static_cast<char>(six | 0x40);
        }
    }
    return text;
}

std::vector<BYTE> Pack(std::string_view text) {
    std::vector<BYTE> bytes;
    DWORD bits = 0;
    int count = 0;
    for (char c : text) {
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
        if (c < 0x20 || c > 0x5F) throw std::invalid_argument("only capitals, digits and signs are possible");
        bits = bits << 6 | (c & 0x3F);
        for (count += 6; count >= 8; count -= 8) bytes.push_back(static_cast<BYTE>(bits >> (count - 8)));
    }
    return bytes;
}

// Without the fill at the end; what cannot be shown is a dot.
std::string Shown(std::string text) {
    while (!text.empty() && (text.back() == ' ' || text.back() == 0)) text.pop_back();
    for (char& c : text) {
        if (c < 0x20 || c == 0x7F) c = '.';
    }
    return text;
}

std::string Filled(std::string_view text, size_t length) {
    if (text.size() > length)
        throw std::invalid_argument("there is room for " + std::to_string(length) + " characters");
    std::string filled(text);
    filled.resize(length, ' ');
    return filled;
}

std::vector<BYTE> BytesFromDate(std::string_view text) {
    const size_t first = text.find('-');
    const size_t second = text.find('-', first + 1);
    if (first == text.npos || second == text.npos)
        throw std::invalid_argument("a date is written as 2021-05-28");
    const auto year = NumberFromText<int>(text.substr(0, first)) - 1900;
    const auto month = NumberFromText<BYTE>(text.substr(first + 1, second - first - 1));
    const auto day = NumberFromText<BYTE>(text.substr(second + 1));
    if (year < 0 || year > 255) throw std::invalid_argument("a year is 1900 to 2155");
    return {day, month, static_cast<BYTE>(year)};
}

std::string TextFromDate(std::span<const BYTE> bytes) {
    const auto twoDigits = [](BYTE number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    return std::to_string(1900 + bytes[2]) + "-" + twoDigits(bytes[1]) + "-" + twoDigits(bytes[0]);
}

}  // namespace

DWORD WholeFromBytes(std::span<const BYTE> bytes) {
    DWORD value = 0;
    for (BYTE byte : bytes) value = value << 8 | byte;
    return value;
}

float RealFromBytes(std::span<const BYTE> bytes) {
    return std::bit_cast<float>(WholeFromBytes(bytes.first(4)));
}

std::vector<BYTE> BytesFromWhole(DWORD value, size_t length) {
    std::vector<BYTE> bytes(length);
    for (size_t i = length; i-- > 0; value >>= 8) bytes[i] = static_cast<BYTE>(value);
    if (value) throw std::invalid_argument("the number is too large");
    return bytes;
}

std::vector<BYTE> BytesFromReal(float value) {
    return BytesFromWhole(std::bit_cast<DWORD>(value), 4);
}

std::string TextFromBytes(const Format& format, std::span<const BYTE> bytes) {
    switch (format.kind) {
        case Format::Whole:
        case Format::Unit:
            return TextFromNumber(WholeFromBytes(bytes));
        case Format::Real:
        case Format::Quantity:
            return TextFromNumber(RealFromBytes(bytes));
        case Format::Packed:
            return Shown(Unpack(bytes));
        case Format::Ascii:
            return Shown({bytes.begin(), bytes.end()});
        case Format::Date:
            return TextFromDate(bytes);
        case Format::Bytes:
            break;
    }
    return HexFromBytes(bytes);
}

std::vector<BYTE> BytesFromText(const Format& format, std::string_view text) {
    switch (format.kind) {
        case Format::Whole:
        case Format::Unit:
            return BytesFromWhole(NumberFromText<DWORD>(text), format.length);
        case Format::Real:
        case Format::Quantity:
            return BytesFromReal(NumberFromText<float>(text));
        case Format::Packed:
            return Pack(Filled(text, format.length / 3 * 4));
        case Format::Ascii: {
            const std::string filled = Filled(text, format.length);
            return {filled.begin(), filled.end()};
        }
        case Format::Date:
            return BytesFromDate(text);
        case Format::Bytes:
            break;
    }
    std::vector<BYTE> bytes = BytesFromHex(text);
    if (bytes.size() != format.length)
        throw std::invalid_argument(std::to_string(format.length) + " bytes are needed");
    return bytes;
}

}  // namespace transmitters
