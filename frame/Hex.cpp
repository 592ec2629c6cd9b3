/*
 * Turns hex text into bytes and back, and reads single decimal bytes; bad input throws instead of
 * giving a partial result.
 */
#include "frame/Hex.h"

#include <charconv>
#include <stdexcept>

std::vector<BYTE> BytesFromHex(std::string_view text) {
    std::string digits;
    // Blanks go before pairing, so "0 10A" reads as 01 0A; empty text gives no bytes.
    for (char c : text) {
        if (c != ' ') digits += c;
    }
    std::vector<BYTE> bytes(digits.size() / 2);
    bool valid = digits.size() % 2 == 0;
    for (size_t i = 0; i < bytes.size(); ++i) {
        const char* pair = digits.data() + 2 * i;
        // Both digits must be consumed: "1G" stops after the 1.
        valid = valid && std::from_chars(pair, pair + 2, bytes[i], 16).ptr == pair + 2;
    }
    if (!valid) throw std::invalid_argument("\"" + std::string(text) + "\" are not bytes in hexadecimal digits");
    return bytes;
}

std::string HexFromBytes(std::span<const BYTE> bytes) {
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string text;
    for (BYTE byte : bytes) {
        text += kDigits[byte >> 4];
        text += kDigits[byte & 15];
    }
    return text;
}

BYTE ByteFromText(std::string_view text) {
    BYTE byte = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, byte);
    // "256" fails by range, "12x" by its rest, and empty text has no number.
    if (error != std::errc() || stop != end)
        throw std::invalid_argument("\"" + std::string(text) + "\" is not a number from 0 to 255");
    return byte;
}
