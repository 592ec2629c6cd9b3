/*
 * Checks whether a text is a valid value of a named schema type. FindXmlType looks the name up in
 * a fixed table and answers a function that judges the whole text. The date and time checks are
 * built from Take functions, which remove what they recognize from the front of a view; the Is
 * function around them then demands that nothing is left.
 */
#include "platform/xml/datatypes.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <limits>

#include "platform/xml/syntax.h"

namespace {

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}
bool IsHexDigit(char c) {
    // Setting bit 0x20 turns 'A' to 'F' into 'a' to 'f', so one range covers both cases.
    return IsDigit(c) || ((c | 0x20) >= 'a' && (c | 0x20) <= 'f');
}
bool IsBlank(char c) {
    return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

template <class Number>
bool IsWhole(std::string_view text) {
    // from_chars doesn't accept a leading plus, so it is removed first.
    if (text.starts_with('+')) text.remove_prefix(1);
    Number value;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The width of Number sets the range: 127 passes as i1, and 128 fails with an error. Comparing
    // the end refuses trailing characters, as in "12x", and an empty text is an error too.
    return error == std::errc() && end == text.data() + text.size();
}

template <class Number>
bool IsReal(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    Number value;  // devices send "nan" for what they do not know
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

bool IsBoolean(std::string_view text) {
    return text == "0" || text == "1";
}

bool IsHex(std::string_view text) {
    return std::ranges::all_of(text, [](char c) { return IsHexDigit(c) || IsBlank(c); });
}

bool IsUuid(std::string_view text) {
    // Hyphens are allowed but not counted, so the plain form of 32 digits passes too. Braces
    // don't.
    return std::ranges::count_if(text, IsHexDigit) == 32 &&
           std::ranges::all_of(text, [](char c) { return IsHexDigit(c) || c == '-'; });
}

bool IsToken(std::string_view text) {
    // The underscore is a valid start of a name, so the text itself may begin with any name
    // character: "7a" is tested as "_7a". An empty text would pass as "_" and is excluded first.
    return !text.empty() && IsXmlName("_" + std::string(text));
}

// Takes the pattern off the front: '9' stands for a digit, anything else for itself.
bool Take(std::string_view& text, std::string_view pattern) {
    if (text.size() < pattern.size()) return false;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (pattern[i] == '9' ? !IsDigit(text[i]) : text[i] != pattern[i]) return false;
    }
    // Only a full match shortens the text, so a caller can try one pattern after another, as
    // TakeZone does.
    text.remove_prefix(pattern.size());
    return true;
}

bool TakeDate(std::string_view& text) {
    // Keeps the view from before Take shortens it; in "2024-05-17" the month is at 5 and 6, the
    // day at 8 and 9.
    const std::string_view date = text;
    if (!Take(text, "9999-99-99")) return false;
    const int month = (date[5] - '0') * 10 + date[6] - '0', day = (date[8] - '0') * 10 + date[9] - '0';
    return month >= 1 && month <= 12 && day >= 1 && day <= 31;
}

bool TakeTime(std::string_view& text) {
    const std::string_view time = text;
    if (!Take(text, "99:99")) return false;
    // Comparing as text works because both sides have two digits. Index 3 is the tens digit of the
    // minutes, and index 6 below that of the seconds.
    if (time.substr(0, 2) > "23" || time[3] > '5') return false;
    if (!text.starts_with(':')) return true;
    if (!Take(text, ":99") || time[6] > '5') return false;
    // Without a character after the digits the search gives npos, which min turns into the rest of
    // the text. "12:34:56.789Z" leaves "Z" for TakeZone.
    if (Take(text, ".")) text.remove_prefix(std::min(text.find_first_not_of("0123456789"), text.size()));
    return true;
}

bool TakeZone(std::string_view& text) {
    // An empty rest counts as success, so the zone is optional.
    return text.empty() || Take(text, "Z") || Take(text, "+99:99") || Take(text, "-99:99");
}

bool IsDate(std::string_view text) {
    return TakeDate(text) && text.empty();
}
bool IsTime(std::string_view text) {
    return TakeTime(text) && text.empty();
}
bool IsTimeWithZone(std::string_view text) {
    return TakeTime(text) && TakeZone(text) && text.empty();
}
bool TakeDateTime(std::string_view& text) {
    // The time may be missing, but a zone needs one: "2024-05-17" passes, "2024-05-17Z" doesn't,
    // as a "T" has to follow the date.
    return TakeDate(text) && (text.empty() || (Take(text, "T") && TakeTime(text)));
}
bool IsDateTime(std::string_view text) {
    return TakeDateTime(text) && text.empty();
}
bool IsDateTimeWithZone(std::string_view text) {
    return TakeDateTime(text) && TakeZone(text) && text.empty();
}

struct TypeRow {
    std::string_view name;
    XmlTypeCheck check;
};

constexpr TypeRow kTypes[] = {
    {"boolean", IsBoolean},
    {"i1", IsWhole<std::int8_t>},
    {"i2", IsWhole<std::int16_t>},
    {"i4", IsWhole<std::int32_t>},
    {"int", IsWhole<std::int32_t>},
    {"i8", IsWhole<std::int64_t>},
    {"ui1", IsWhole<std::uint8_t>},
    {"ui2", IsWhole<std::uint16_t>},
    {"ui4", IsWhole<std::uint32_t>},
    {"ui8", IsWhole<std::uint64_t>},
    {"r4", IsReal<float>},
    {"r8", IsReal<double>},
    {"float", IsReal<double>},
    {"number", IsReal<double>},
    {"fixed.14.4", IsReal<double>},
    {"date", IsDate},
    {"time", IsTime},
    {"time.tz", IsTimeWithZone},
    {"dateTime", IsDateTime},
    {"dateTime.tz", IsDateTimeWithZone},
    {"bin.hex", IsHex},
    {"uuid", IsUuid},
    {"id", IsXmlName},
    {"idref", IsXmlName},
    {"nmtoken", IsToken},
};

}  // namespace

XmlTypeCheck FindXmlType(std::string_view name) {
    // Names match exactly, case included. "string" has no row and gives null, so callers test the
    // pointer before they call it.
    const auto found = std::ranges::find(kTypes, name, &TypeRow::name);
    return found == std::end(kTypes) ? nullptr : found->check;
}
