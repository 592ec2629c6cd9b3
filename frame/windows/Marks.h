#pragma once

// "&" in the texts of labels and buttons marks the letter behind it; "&&" is the character itself.

#include <string>

// A text that comes from elsewhere and marks nothing.
inline std::string EscapeMarks(const std::string& text) {
    std::string escaped;
    for (const char c : text) escaped += c == '&' ? "&&" : std::string(1, c);
    return escaped;
}

// The text as a person reads it.
inline std::string ReadMarks(const std::string& text) {
    std::string read;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '&' && ++i == text.size()) break;
        read += text[i];
    }
    return read;
}
