/*
 * Reads an XML file whole and converts it to UTF-8. ReadXmlFile goes by the byte order mark first
 * and by the XML declaration second, and takes a text with neither as UTF-8. Text said to be UTF-8
 * or ASCII is verified, not converted.
 */
#include "platform/xml/source.h"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>

#include "platform/system/text.h"
#include "platform/xml/dom.h"

namespace {

// Copies the bytes because a view of chars need not be aligned for char16_t. Units are taken as
// little endian: '<' in big endian is 00 3C, reads as 0x3C00 and is swapped to 0x003C.
std::u16string FromUtf16(std::string_view bytes, bool bigEndian) {
    std::u16string text(bytes.size() / 2, u'\0');
    std::memcpy(text.data(), bytes.data(), text.size() * 2);
    if (bigEndian) {
        for (char16_t& c : text) c = static_cast<char16_t>(c << 8 | c >> 8);
    }
    return text;
}

// The value of encoding="..." in the XML declaration, in lower case; empty without one.
std::string DeclaredEncoding(std::string_view text) {
    if (!text.starts_with("<?xml")) return {};
    const std::string_view declaration = text.substr(0, text.find("?>"));
    const std::size_t at = declaration.find("encoding");
    // A missing "encoding" is passed on as npos, so one test below covers both a missing name and
    // a missing quote.
    const std::size_t open = at == std::string_view::npos ? at : declaration.find_first_of("\"'", at);
    if (open == std::string_view::npos) return {};
    // The value ends at the same kind of quote that opened it.
    const std::size_t close = declaration.find(declaration[open], open + 1);
    if (close == std::string_view::npos) return {};
    std::string name(declaration.substr(open + 1, close - open - 1));
    std::ranges::transform(name, name.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c | 0x20 : c; });
    return name;
}

}  // namespace

std::optional<XmlError> ReadXmlFile(const std::filesystem::path& path, std::string& text) {
    std::error_code error;
    std::ifstream file(path, std::ios::binary);
    // Opening a directory as a stream can succeed on POSIX systems, so it is tested separately.
    // The error code keeps the test from throwing.
    if (!file || std::filesystem::is_directory(path, error)) {
        return XmlError{XML_E_RESOURCE_NOT_FOUND, 0, "The file '" + path.string() + "' cannot be opened."};
    }
    text.assign(std::istreambuf_iterator<char>(file), {});
    if (file.bad())
        return XmlError{XML_E_RESOURCE_NOT_FOUND, 0, "The file '" + path.string() + "' cannot be read."};

    const std::string_view bytes = text;
    if (bytes.starts_with("\xFF\xFE") || bytes.starts_with("\xFE\xFF")) {
        // The new string is complete before it is assigned, which matters because `bytes` looks
        // into `text`.
        text = ToUtf8(FromUtf16(bytes.substr(2), bytes[0] == '\xFE'));
        return std::nullopt;
    }
    const bool marked = bytes.starts_with("\xEF\xBB\xBF");
    if (marked) text.erase(0, 3);
    // The mark outranks the declaration: a marked file that declares iso-8859-1 is still taken as
    // UTF-8.
    const std::string encoding = marked ? "utf-8" : DeclaredEncoding(text);
    if (encoding == "iso-8859-1" || encoding == "windows-1252") {
        text = ToUtf8(DecodeText(text));
    } else if (!encoding.empty() && encoding != "utf-8" && encoding != "us-ascii") {
        return XmlError{XML_E_NOT_WELL_FORMED, 0, "The encoding '" + encoding + "' is not supported."};
    } else if (const std::string clean = ToUtf8(ToUtf16(text)); clean != text) {
        // The text did not survive the way to UTF-16 and back. The first byte that differs is the
        // place of the error, counted without the mark.
        const auto damage = std::ranges::mismatch(clean, text).in2 - text.begin();
        return XmlError{XML_E_NOT_WELL_FORMED, static_cast<std::size_t>(damage),
                        "The bytes are no UTF-8 text."};
    }
    return std::nullopt;
}
