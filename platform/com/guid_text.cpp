#include <cstdlib>
#include <random>

#include "platform/com/classes.h"
#include "platform/system/format.h"

std::string GuidToText(REFGUID guid, bool braces) {
    const BYTE* last = guid.Data4;
    const std::string text =
        FormatText("%08X-%04X-%04X-%02X%02X-%02X%02X%02X%02X%02X%02X", guid.Data1, guid.Data2, guid.Data3,
                   last[0], last[1], last[2], last[3], last[4], last[5], last[6], last[7]);
    return braces ? "{" + text + "}" : text;
}

namespace {

template <class Character>
std::optional<GUID> ParseGuid(std::basic_string_view<Character> text) {
    if (text.size() == 38 && text.front() == '{' && text.back() == '}') text = text.substr(1, 36);
    if (text.size() != 36) return {};
    BYTE bytes[16]{};
    std::size_t digits = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const Character c = text[i];
        if (i == 8 || i == 13 || i == 18 || i == 23) {
            if (c != '-') return {};
            continue;
        }
        int value;
        if (c >= '0' && c <= '9')
            value = c - '0';
        else if ((c | 0x20) >= 'a' && (c | 0x20) <= 'f')
            value = (c | 0x20) - 'a' + 10;
        else
            return {};
        bytes[digits / 2] = static_cast<BYTE>(bytes[digits / 2] << 4 | value);
        ++digits;
    }
    GUID guid{};
    guid.Data1 = static_cast<std::uint32_t>(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
    guid.Data2 = static_cast<std::uint16_t>(bytes[4] << 8 | bytes[5]);
    guid.Data3 = static_cast<std::uint16_t>(bytes[6] << 8 | bytes[7]);
    std::memcpy(guid.Data4, bytes + 8, 8);
    return guid;
}

}  // namespace

std::optional<GUID> GuidFromText(std::string_view text) {
    return ParseGuid(text);
}

std::optional<GUID> GuidFromText(std::u16string_view text) {
    return ParseGuid(text);
}

LONG UuidCreate(UUID* out) {
    std::random_device random;
    const auto number = [&] { return static_cast<std::uint32_t>(random()); };
    const std::uint32_t parts[4] = {number(), number(), number(), number()};
    std::memcpy(out, parts, sizeof *out);
    out->Data3 = (out->Data3 & 0x0FFF) | 0x4000;  // version 4: random
    out->Data4[0] = (out->Data4[0] & 0x3F) | 0x80;
    return RPC_S_OK;
}

LPVOID CoTaskMemAlloc(std::size_t size) {
    return std::malloc(size ? size : 1);
}

void CoTaskMemFree(LPVOID memory) {
    std::free(memory);
}
