/*
 * Small helpers that build, trim and filter UTF-16 texts. Each result is a new BSTR that the
 * caller owns, or replaces the text passed in.
 */
#include "toolkit/include/qoFDT_Text.h"

#include <cctype>
#include <cstdarg>

namespace {

constexpr std::size_t kLongestText = 0x80000;

}  // namespace

CComBSTR ToBstr(const char* utf8) {
    return CComBSTR(utf8);
}

HRESULT FormatBstr(BSTR* text, const OLECHAR* format, ...) {
    if (!text) return E_POINTER;
    va_list arguments;
    va_start(arguments, format);
    std::u16string formatted;
    // The lambda returns its result instead of leaving the function, so va_end is reached in each
    // case.
    const HRESULT hr = Guarded([&] {
        formatted = FormatTextV(format, arguments);
        return formatted.size() < kLongestText ? S_OK : E_FAIL;
    });
    va_end(arguments);
    if (SUCCEEDED(hr)) *text = CComBSTR(formatted).Detach();
    return hr;
}

HRESULT TrimTrailingBlanks(const OLECHAR* text, BSTR* trimmed) {
    if (!trimmed) return E_POINTER;
    // For an empty or blank text the search gives npos, and npos + 1 wraps to 0, which leaves an
    // empty text.
    const std::u16string_view view = ViewOfText(text);
    *trimmed = CComBSTR(view.substr(0, view.find_last_not_of(u' ') + 1)).Detach();
    return S_OK;
}

void StripCharacters(CComBSTR& text, const OLECHAR* set) {
    const std::u16string_view unwanted = ViewOfText(set);
    std::u16string kept(text.View());
    const auto isUnwanted = [unwanted](char16_t c) { return unwanted.find(c) != unwanted.npos; };
    if (std::erase_if(kept, isUnwanted) != 0) text = CComBSTR(kept);
}

bool MakeIdentifierText(const OLECHAR* text, bool strict, BSTR* identifier) {
    std::u16string name(ViewOfText(text));
    bool replaced = false;
    for (char16_t& c : name) {
        const bool isBasic = c < 0x80;
        // Beyond ASCII, characters from 0xC0 on count as letters. "Höhe-1 °C" becomes "Höhe_1__C"
        // when strict, otherwise "Höhe_1_°C".
        const bool isLetterOrDigit = isBasic ? std::isalnum(c) != 0 : c >= 0xC0 && c != u'×' && c != u'÷';
        const bool unfit = strict ? !isLetterOrDigit : isBasic && (std::ispunct(c) || c == u' ');
        // An underscore counts as punctuation but stays, and must not be reported as replaced.
        if (!unfit || c == u'_') continue;
        c = u'_';
        replaced = true;
    }
    *identifier = CComBSTR(name).Detach();
    return replaced;
}
