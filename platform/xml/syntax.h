#pragma once

// Whether a text is a well-formed document. The tree builder behind it believes what it is given.

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

#include "platform/automation/types.h"

// Why a load failed, and where: a position in the UTF-8 text, counted in bytes.
struct XmlError {
    HRESULT code;
    std::size_t position;
    std::string reason;
};

// Nothing when the text (UTF-8) is one well-formed document: a single root element, matching tags, declared
// prefixes, no attribute twice, known entities only, no document type, not nested deeper than
// kMaxXmlDepth.
std::optional<XmlError> CheckXmlSyntax(std::string_view text);

inline constexpr std::size_t kMaxXmlDepth = 256;

struct XmlPlace {
    LONG line;
    LONG column;
};

// Line and column of a position, both from 1; columns count UTF-16 characters.
XmlPlace PlaceOf(std::string_view text, std::size_t position);

// "fdt" and "tag" of "fdt:tag"; "" and "tag" of "tag".
constexpr std::string_view PrefixOf(std::string_view name) {
    const std::size_t colon = name.find(':');
    return colon == std::string_view::npos ? std::string_view() : name.substr(0, colon);
}
constexpr std::string_view BaseName(std::string_view name) {
    return name.substr(name.find(':') + 1);
}

// For reasons.
inline std::string Quoted(std::string_view text) {
    return "'" + std::string(text) + "'";
}

// A name that an element or attribute can have.
bool IsXmlName(std::string_view name);

// Characters that a document can hold, as themselves or as a reference.
constexpr bool IsXmlCharacter(char32_t c) {
    return c == '\t' || c == '\n' || c == '\r' || (c >= 0x20 && c < 0xD800) || (c > 0xDFFF && c < 0xFFFE) ||
           (c > 0xFFFF && c <= 0x10FFFF);
}
