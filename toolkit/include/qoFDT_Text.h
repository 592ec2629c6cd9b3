#pragma once

// Small helpers for texts.

#include <string>
#include <string_view>

#include "platform/platform.h"

// Null counts as empty.
inline std::u16string_view ViewOfText(const OLECHAR* text) {
    return text ? std::u16string_view(text) : std::u16string_view();
}

CComBSTR ToBstr(const char* utf8);

// Formats as platform/system/format.h tells. E_FAIL for a text of 524288 characters or more.
HRESULT FormatBstr(BSTR* text, const OLECHAR* format, ...);

// A copy without the blanks at its end; other white space stays.
HRESULT TrimTrailingBlanks(const OLECHAR* text, BSTR* trimmed);

// Removes every character that occurs in the set.
void StripCharacters(CComBSTR& text, const OLECHAR* set);

// Makes a text fit to be a name: "_" for each blank and punctuation mark, with `strict` for everything but
// letters and digits. True when something was replaced.
bool MakeIdentifierText(const OLECHAR* text, bool strict, BSTR* identifier);
