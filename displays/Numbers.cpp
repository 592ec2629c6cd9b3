#include "displays/Numbers.h"

#include <cmath>

#include "toolkit/include/qoFDT_Text.h"

std::optional<double> NumberOf(const VARIANT& value) {
    if (value.vt == VT_EMPTY || value.vt == VT_NULL || value.vt == VT_BSTR) return {};
    CComVariant number;
    if (FAILED(number.ChangeType(VT_R8, &value)) || !std::isfinite(number.dblVal)) return {};
    return number.dblVal;
}

int DecimalsOf(const OLECHAR* format) {
    constexpr int kUsual = 3, kMost = 15;
    const std::u16string_view text = ViewOfText(format);
    const auto point = text.find(u'.');
    if (point == text.npos || point + 1 == text.size()) return kUsual;
    const std::u16string_view digits = text.substr(point + 1);
    if (digits[0] < u'0' || digits[0] > u'9') return kUsual;
    const int decimals = ReadNumber<int>(digits);
    return decimals <= kMost ? decimals : kUsual;
}

std::u16string NumberText(double number, int decimals) {
    std::string text = FormatText("%.*f", decimals, number);
    char sign[5] = "";
    const auto point = text.find('.');
    if (point != text.npos && GetLocaleInfoA(LOCALE_SYSTEM_DEFAULT, LOCALE_SDECIMAL, sign, sizeof sign))
        text.replace(point, 1, sign);
    return ToUtf16(text);
}
