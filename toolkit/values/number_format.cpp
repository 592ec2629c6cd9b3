/*
 * Turns values into display text by a locale's rules and compares numbers by how they look.
 * GetLocaleNumberFormat fills a NumberFormatInfo, the caller then sets its valueType, and
 * FormatNumberForDisplay picks the text by the value's own type, leaving numbers to FormatNumber.
 * That one goes through a decimal and its English text to GetNumberFormatA and trims the zeros, or
 * writes an exponent for tiny reals. LooksEqual takes this path for reals that differ.
 */
#include "toolkit/values/qoFDT_NumberFormat.h"

#include <cmath>
#include <string>

#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

namespace {

constexpr DWORD kRealDigits = 5;
constexpr DWORD kExponentThreshold = 1000;
constexpr LCID kEnglish = 1033;  // numbers in the form that GetNumberFormatA reads

HRESULT LastErrorResult() {
    const DWORD error = GetLastError();
    // Error 0 would turn into S_OK and hide the failure, so it becomes E_FAIL.
    return error ? HRESULT_FROM_WIN32(error) : E_FAIL;
}

// "3;2;0" gives 32: each group is a digit, the closing 0 repeats the last one.
DWORD ReadGrouping(std::string_view text) {
    DWORD grouping = 0;
    for (const char c : text.substr(0, text.find(";0"))) {
        if (c >= '0' && c <= '9') grouping = grouping * 10 + static_cast<DWORD>(c - '0');
    }
    return grouping;
}

// Zeros at the end of the decimals, and the separator when no decimal is left.
void TrimDecimals(std::string* text, const std::string& separator) {
    // An empty separator would be found at 0 and make the whole number count as decimals.
    const std::size_t begin = separator.empty() ? text->npos : text->find(separator);
    if (begin == text->npos) return;
    const std::size_t decimals = begin + separator.size();
    // Negative styles can put a bracket or sign behind the digits, which must stay: "(2.50000)"
    // becomes "(2.5)", and "3.00000" becomes "3".
    std::size_t end = text->find_first_not_of("0123456789", decimals);
    if (end == text->npos) end = text->size();
    std::size_t keep = end;
    while (keep > decimals && (*text)[keep - 1] == '0') --keep;
    if (keep == decimals) keep = begin;
    text->erase(keep, end - keep);
}

// Too small to be read with the usual decimals. The precision of the parameter's own type decides.
bool NeedsExponent(const VARIANT& value, const NumberFormatInfo& format) {
    CComVariant typed;
    if (format.exponentThreshold == 0 || FAILED(typed.ChangeType(format.valueType, &value))) return false;
    // Relies on valueType being VT_R4 or VT_R8, which FormatNumber checks before the call.
    const double number = typed.vt == VT_R4 ? double{typed.fltVal} : typed.dblVal;
    // With a threshold of 1000, 0.0005 is written as 5.000000e-04, while 0.001 keeps its decimals.
    return number != 0 && std::fabs(number) < 1.0 / format.exponentThreshold;
}

HRESULT FormatNumber(const VARIANT& value, std::string* text, NumberFormatInfo* format) {
    const bool isReal = format->valueType == VT_R4 || format->valueType == VT_R8;
    CComVariant decimal;
    HRESULT hr = isReal ? decimal.ChangeType(VT_R8, &value) : decimal.Copy(&value);
    if (FAILED(hr)) return hr;
    if (isReal && NeedsExponent(value, *format)) {
        *text = FormatText("%e", decimal.dblVal);
        return S_OK;
    }
    CComVariant digits;
    // A decimal's text has no exponent, and English gives a point as separator; GetNumberFormatA
    // accepts neither an exponent nor a decimal comma.
    hr = FdtVariantChangeType(&decimal, &decimal, VT_DECIMAL);
    if (SUCCEEDED(hr)) {
        hr = VariantChangeTypeEx(&digits, &decimal, kEnglish, VARIANT_NOUSEROVERRIDE, VT_BSTR);
    }
    if (FAILED(hr)) return hr;

    // The default is stored in the caller's format, so later calls with it use the same locale.
    if (format->lcid == 0) format->lcid = GetSystemDefaultLCID();
    // The separators are pointers into format, not copies. Reals get five decimals whatever digits
    // says.
    const NUMBERFMTA rules{isReal ? kRealDigits : format->digits,
                           format->leadingZero,
                           format->grouping,
                           format->decimalSeparator,
                           format->thousandSeparator,
                           format->negativeOrder};
    const std::string number = ToUtf8(ViewOf(digits.bstrVal));
    // The first call only asks for the size, which includes the closing null that pop_back
    // removes.
    const int size = GetNumberFormatA(format->lcid, 0, number.c_str(), &rules, nullptr, 0);
    std::string formatted(static_cast<std::size_t>(size), '\0');
    if (size == 0 || !GetNumberFormatA(format->lcid, 0, number.c_str(), &rules, formatted.data(), size)) {
        return LastErrorResult();
    }
    formatted.pop_back();
    TrimDecimals(&formatted, format->decimalSeparator);
    *text = std::move(formatted);
    return S_OK;
}

}  // namespace

HRESULT GetLocaleNumberFormat(NumberFormatInfo* format, LCID lcid) {
    if (!format) return E_INVALIDARG;
    NumberFormatInfo read{};
    char text[32] = "";
    const auto get = [&](LCTYPE type, char* buffer, int size) {
        return GetLocaleInfoA(lcid, type, buffer, size) != 0;
    };
    const auto getNumber = [&](LCTYPE type, DWORD* number) {
        if (!get(type, text, sizeof text)) return false;
        *number = type == LOCALE_SGROUPING ? ReadGrouping(text) : ReadNumber<DWORD>(std::string_view(text));
        return true;
    };
    // Stops at the first query that fails, so the last error still belongs to it.
    if (!get(LOCALE_STHOUSAND, read.thousandSeparator, sizeof read.thousandSeparator) ||
        !get(LOCALE_SDECIMAL, read.decimalSeparator, sizeof read.decimalSeparator) ||
        !getNumber(LOCALE_INEGNUMBER, &read.negativeOrder) || !getNumber(LOCALE_ILZERO, &read.leadingZero) ||
        !getNumber(LOCALE_SGROUPING, &read.grouping) || !getNumber(LOCALE_IDIGITS, &read.digits)) {
        return LastErrorResult();
    }
    // The whole struct is replaced below, so a valueType set before the call is lost.
    read.lcid = lcid;
    read.exponentThreshold = kExponentThreshold;
    *format = read;
    return S_OK;
}

HRESULT FormatNumberForDisplay(const VARIANT& value, BSTR* text, NumberFormatInfo* format) {
    if (!text || !format) return E_INVALIDARG;
    *text = nullptr;
    std::u16string shown;
    switch (value.vt) {
        case VT_BSTR:
            shown = ViewOf(value.bstrVal);
            break;
        // Nothing to show as a number: both give an empty text.
        case VT_EMPTY:
        case VT_ARRAY | VT_UI1:
            break;
        case VT_BOOL:
            shown = value.boolVal == VARIANT_TRUE ? u"true" : u"false";
            break;
        default: {
            std::string number;
            const HRESULT hr = FormatNumber(value, &number, format);
            if (FAILED(hr)) return hr;
            shown = ToUtf16(number);
        }
    }
    *text = CComBSTR(shown).Detach();
    return S_OK;
}

bool LooksEqual(const VARIANT& a, const VARIANT& b, VARTYPE type, LCID lcid) {
    if (type != VT_R4 && type != VT_R8) return VariantValuesEqual(a, b);
    CComVariant x, y;
    if (FAILED(FdtVariantChangeType(&x, &a, VT_R8)) || FAILED(FdtVariantChangeType(&y, &b, VT_R8)))
        return VariantValuesEqual(a, b);
    // Equal numbers need no formatting. Others may still look alike: as VT_R8, 1.000001 and
    // 1.000002 both show as "1".
    if (x.dblVal == y.dblVal) return true;
    NumberFormatInfo format{};
    if (FAILED(GetLocaleNumberFormat(&format, lcid))) return false;
    format.valueType = type;
    format.digits = kRealDigits;
    CComBSTR textOfA, textOfB;
    return SUCCEEDED(FormatNumberForDisplay(a, &textOfA, &format)) &&
           SUCCEEDED(FormatNumberForDisplay(b, &textOfB, &format)) && textOfA == textOfB;
}
