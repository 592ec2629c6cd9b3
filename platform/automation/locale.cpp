#include "platform/automation/locale.h"

#include <atomic>
#include <string>

#include "platform/automation/decimal_number.h"
#include "platform/automation/locale_table.h"
#include "platform/system/debug.h"

namespace {

constexpr LCID english = 1033;

constexpr LocaleRow locales[] = {
    {1033, '.', ',', "3;0", "2", "1", "1", "M/d/yyyy", "h:mm:ss tt"},
    {1031, ',', '.', "3;0", "2", "1", "1", "dd.MM.yyyy", "HH:mm:ss"},
};

std::atomic<LCID> defaultLocale = english;

// How the calls here hand over a text: characters with the closing zero, or 0 and an error number.
int Deliver(const std::string& text, LPSTR buffer, int size) {
    int needed = static_cast<int>(text.size()) + 1;
    if (size == 0) return needed;
    if (size < 0 || !buffer) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    if (size < needed) {
        SetLastError(ERROR_INSUFFICIENT_BUFFER);
        return 0;
    }
    std::memcpy(buffer, text.c_str(), static_cast<std::size_t>(needed));
    return needed;
}

// Each digit of grouping is the size of a group, from the right; the last one repeats unless it is 0.
std::string Group(std::string digits, UINT grouping, std::string_view sign) {
    std::string sizes = std::to_string(grouping);
    std::size_t next = 0;
    std::size_t position = digits.size();
    while (true) {
        auto size = static_cast<std::size_t>(sizes[next] - '0');
        if (size == 0 || position <= size) return digits;
        position -= size;
        digits.insert(position, sign);
        if (next + 1 < sizes.size()) ++next;
    }
}

std::string ArrangeSign(const std::string& number, UINT order) {
    switch (order) {
        case 0:
            return "(" + number + ")";
        case 2:
            return "- " + number;
        case 3:
            return number + "-";
        case 4:
            return number + " -";
        default:
            return "-" + number;
    }
}

// Only an optional minus, digits and one point; nothing that a locale could read in two ways.
bool IsPlainNumber(std::string_view text) {
    if (!text.empty() && text[0] == '-') text.remove_prefix(1);
    return text.find_first_not_of("0123456789.") == std::string_view::npos;
}

}  // namespace

const LocaleRow& FindLocale(LCID locale) {
    if (locale == 0 || locale == LOCALE_USER_DEFAULT || locale == LOCALE_SYSTEM_DEFAULT)
        locale = defaultLocale;
    for (const LocaleRow& row : locales) {
        if (row.id == locale) return row;
    }
    return locales[0];
}

LCID GetSystemDefaultLCID() {
    return defaultLocale;
}
LCID GetUserDefaultLCID() {
    return defaultLocale;
}
void SetDefaultLocale(LCID locale) {
    defaultLocale = locale;
}

int GetLocaleInfoA(LCID locale, LCTYPE type, LPSTR buffer, int size) {
    const LocaleRow& row = FindLocale(locale);
    switch (type & ~LOCALE_NOUSEROVERRIDE) {
        case LOCALE_SDECIMAL:
            return Deliver({row.decimalSign}, buffer, size);
        case LOCALE_STHOUSAND:
            return Deliver({row.groupSign}, buffer, size);
        case LOCALE_SGROUPING:
            return Deliver(row.grouping, buffer, size);
        case LOCALE_IDIGITS:
            return Deliver(row.digits, buffer, size);
        case LOCALE_ILZERO:
            return Deliver(row.leadingZero, buffer, size);
        case LOCALE_INEGNUMBER:
            return Deliver(row.negativeOrder, buffer, size);
        default:
            SetLastError(ERROR_INVALID_FLAGS);
            return 0;
    }
}

int GetNumberFormatA(LCID locale, DWORD, LPCSTR value, const NUMBERFMTA* format, LPSTR buffer, int size) {
    const LocaleRow& row = FindLocale(locale);
    const char decimalSign[] = {row.decimalSign, 0};
    const char groupSign[] = {row.groupSign, 0};
    const NUMBERFMTA own = {static_cast<UINT>(row.digits[0] - '0'),
                            static_cast<UINT>(row.leadingZero[0] - '0'),
                            static_cast<UINT>(row.grouping[0] - '0'),
                            decimalSign,
                            groupSign,
                            static_cast<UINT>(row.negativeOrder[0] - '0')};
    if (!format) format = &own;

    constexpr UINT maxDigits = 99;  // a damaged format must not ask for gigabytes of zeros
    std::optional<DecimalNumber> number;
    if (value && format->lpDecimalSep && format->lpThousandSep && format->NumDigits <= maxDigits &&
        format->NegativeOrder <= 4 && IsPlainNumber(value)) {
        std::string_view text(value);
        number = DecimalNumber::Parse(std::u16string(text.begin(), text.end()), '.', 0);
    }
    if (!number) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }

    number->Round(static_cast<int>(format->NumDigits), Rounding::HalfUp);
    std::string text = Group(number->IntegerPart(), format->Grouping, format->lpThousandSep);
    if (text.empty() && (format->LeadingZero || !format->NumDigits)) text = "0";
    if (format->NumDigits) {
        std::string fraction = number->Fraction();
        fraction.resize(format->NumDigits, '0');
        text += format->lpDecimalSep + fraction;
    }
    if (number->IsNegative()) text = ArrangeSign(text, format->NegativeOrder);
    return Deliver(text, buffer, size);
}
