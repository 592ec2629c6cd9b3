/*
 * Turns VARIANT values into text for people or for documents, and typed text back into VARIANTs. A
 * TextForm steers both directions with its type, value type, format, decimals and choices.
 * TextOfValue and ValueOfText both ask ShowsLabels first, so an enumeration is read by the same
 * rule it was shown by; reals, whole numbers and the other types follow. Reals for people get the
 * machine's decimal sign, those for documents do not, and the reader of typed reals takes comma or
 * point. ExactTextOf and ReadExactText need no TextForm.
 */
#include "toolkit/include/ValueText.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "toolkit/include/qoFDT_Text.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/values/qoFDT_ArrayElements.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

namespace {

using namespace std::literals;

constexpr char16_t kOutOfRange[] = u"<Out of Range>";
// LabelsOf joins with it and BitsOf splits at it, so a label that contained it could not be read
// back.
constexpr std::u16string_view kBetweenLabels = u" | ";

bool IsReal(VARTYPE type) {
    return type == VT_R4 || type == VT_R8;
}

// VT_I1 to VT_UINT are numbered 16 to 23 without a gap. VT_BOOL lies outside, so TextOfValue asks
// for it separately.
bool IsWhole(VARTYPE type) {
    return type == VT_I2 || type == VT_I4 || (type >= VT_I1 && type <= VT_UINT);
}

// --- Formats --------------------------------------------------------------------------------------------

// A format taken apart. It is never printed with as it came.
struct Format {
    std::u16string layout;  // "%", flags and width
    // -1: none was given; PrintReal and DecimalsOf then both take six.
    int precision = -1;
    char16_t letter = 0;  // 0: no format

    bool IsReal() const { return letter == u'f' || letter == u'e'; }
    bool IsWhole() const { return letter && !IsReal(); }
    int Base() const { return letter == u'x' || letter == u'X' ? 16 : 10; }
};

// Takes "-" and "0" as flags, at most two digits each for width and precision, any number of "l",
// and one letter that must end the text. "%-08.3lf" gives layout "%-08", precision 3 and letter f.
// "%.1f mbar" has text behind its letter, so the letter stays 0 and callers treat it as no format.
Format ParseFormat(std::u16string_view text) {
    constexpr std::size_t kMostDigits = 2;
    constexpr std::u16string_view kDigits = u"0123456789";
    if (!text.starts_with(u'%')) return {};
    const std::size_t width = std::min(text.find_first_not_of(u"-0", 1), text.size());
    std::size_t at = std::min(text.find_first_not_of(kDigits, width), text.size());
    if (at - width > kMostDigits) return {};
    Format format{std::u16string(text.substr(0, at))};
    text.remove_prefix(at);
    if (text.starts_with(u'.')) {
        at = std::min(text.find_first_not_of(kDigits, 1), text.size());
        if (at - 1 > kMostDigits) return {};
        format.precision = ReadNumber<int>(text.substr(1, at - 1));
        text.remove_prefix(at);
    }
    while (text.starts_with(u'l')) text.remove_prefix(1);
    if (text.size() == 1 && u"fediuxX"sv.find(text[0]) != text.npos) format.letter = text[0];
    return format;
}

// The precision is passed as an argument for ".*", so layout "%8" with precision 2 prints through
// "%8.*f". The argument list fits because ParseFormat lets no other conversion into the layout.
std::u16string PrintReal(double number, const Format& format) {
    const int precision = format.precision < 0 ? 6 : format.precision;
    return FormatText((format.layout + u".*" + format.letter).c_str(), precision, number);
}

// Widening to 64 bits lets one "ll" format serve the whole types. "u" and "i" print through "d"
// too, since a 32-bit unsigned value fits. A value that cannot be widened gives an empty text.
std::u16string PrintWhole(const VARIANT& value, const Format& format) {
    CComVariant number;
    if (FAILED(number.ChangeType(VT_I8, &value))) return {};
    const bool isHex = format.Base() == 16;
    // A negative number has as many hex digits as its type.
    if (isHex && value.vt != VT_I8) number.llVal = static_cast<ULONG>(number.llVal);
    return FormatText((format.layout + u"ll" + (isHex ? format.letter : u'd')).c_str(), number.llVal);
}

// --- Numbers --------------------------------------------------------------------------------------------

char16_t LocalDecimalSign() {
    char sign[5] = "";
    // The size counts the closing zero, so 2 means a sign of one byte. A failure (0) or a longer
    // sign falls back to the point.
    const int size = GetLocaleInfoA(LOCALE_SYSTEM_DEFAULT, LOCALE_SDECIMAL, sign, sizeof sign);
    return size == 2 ? static_cast<char16_t>(sign[0]) : u'.';
}

std::u16string WithLocalSign(std::u16string text) {
    if (const auto point = text.find(u'.'); point != text.npos) text[point] = LocalDecimalSign();
    return text;
}

// The usual six decimals where they keep the number, else as many digits as it takes.
template <class Real>
std::u16string ExactReal(Real number) {
    // Float 0.1 stays "0.100000", as that reads back to the same float. 1e-7 would become
    // "0.000000", so the loop below replaces it by "1e-07".
    std::string text = FormatText("%f", double{number});
    const auto isExact = [&] {
        double read = 0;
        std::from_chars(text.data(), text.data() + text.size(), read);
        return static_cast<Real>(read) == number;
    };
    // Here digits are significant digits, not decimals. Nine suffice for a float and seventeen for
    // a double, which ends the loop; "nan" never equals itself, so only the isfinite test keeps it
    // out.
    for (int digits = 6; std::isfinite(number) && !isExact(); ++digits) {
        char buffer[40];
        const auto end = std::to_chars(buffer, std::end(buffer), number, std::chars_format::general, digits);
        text.assign(buffer, end.ptr);
    }
    return ToUtf16(text);
}

// The whole text or nothing: "500 mbar" beside "bar" is not 500.
std::optional<double> ReadTypedReal(std::u16string_view typed) {
    std::string text = ToUtf8(typed);
    std::ranges::replace(text, '\t', ' ');
    text.erase(text.find_last_not_of(' ') + 1);
    // Only the first comma becomes a point. "1,234.5" turns into "1.234.5", parsing stops at the
    // second point, and the text is refused.
    if (const auto comma = text.find(','); comma != text.npos) text[comma] = '.';
    const char* begin = text.data() + std::min(text.find_first_not_of(' '), text.size());
    const char* const end = text.data() + text.size();
    // from_chars takes no plus sign, so one is skipped. "+-5" keeps its plus and fails.
    if (end - begin > 1 && *begin == '+' && begin[1] != '-') ++begin;
    // Digits only: from_chars would also take "inf" and "nan".
    const char* const first = begin != end && *begin == '-' ? begin + 1 : begin;
    if (first == end || !(*first == '.' || (*first >= '0' && *first <= '9'))) return {};
    double number = 0;
    const auto [stop, error] = std::from_chars(begin, end, number);
    if (error != std::errc() || stop != end) return {};
    return number;
}

// Reads into 64 bits first and leaves the range check to ChangeType: "300" for VT_UI1 parses but
// does not fit, so nothing is returned. In base 16 the digits stand alone, as from_chars stops at
// the x of "0x1F".
std::optional<CComVariant> ReadWhole(std::u16string_view typed, VARTYPE type, int base) {
    const std::string text = ToUtf8(typed);
    const std::size_t first = text.find_first_not_of(' ');
    if (first == text.npos) return {};
    const char* begin = text.data() + first;
    const char* const end = text.data() + text.find_last_not_of(' ') + 1;
    if (end - begin > 1 && *begin == '+' && begin[1] != '-') ++begin;
    LONGLONG number = 0;
    const auto [stop, error] = std::from_chars(begin, end, number, base);
    const CComVariant whole(number);
    CComVariant value;
    if (error != std::errc() || stop != end || FAILED(value.ChangeType(type, &whole))) return {};
    return value;
}

// A double is returned as typed. A float is rounded to the decimals it will be shown with, the
// larger of form.decimals and the format's own: "1.234" with two decimals is printed as "1.23" and
// read back as that float.
std::optional<CComVariant> ReadReal(std::u16string_view typed, const TextForm& form) {
    const auto number = ReadTypedReal(typed);
    if (!number) return {};
    if (form.type == VT_R8) return CComVariant(*number);
    auto narrow = static_cast<float>(*number);
    // A number beyond the range of float has become infinite here.
    if (!std::isfinite(narrow)) return {};
    Format format = ParseFormat(form.format);
    const int decimals = std::max(form.decimals, DecimalsOf(form.format).value_or(-1));
    if (decimals >= 0) {
        if (!format.IsReal()) format = {u"%", decimals, u'f'};
        format.precision = decimals;
        // A width could pad the text with leading spaces, at which from_chars would stop without
        // setting narrow.
        format.layout = u"%";
        const std::string shown = ToUtf8(PrintReal(double{narrow}, format));
        std::from_chars(shown.data(), shown.data() + shown.size(), narrow);
    }
    return CComVariant(narrow);
}

// --- Enumerations ---------------------------------------------------------------------------------------

template <class Work>
void ForEachChoice(const VARIANT& choices, const Work& work) {
    // The work cannot end the loop early, so LabelOf and ChoiceOf test whether they have a result
    // already; of duplicate entries the first wins.
    const ArrayElements<BSTR> entries(choices, VT_BSTR);
    for (std::size_t i = 0; i < entries.size(); ++i) work(ParseEnumEntry(ViewOf(entries[i])));
}

std::optional<std::u16string> LabelOf(const VARIANT& value, const TextForm& form) {
    CComVariant choice;
    if (FAILED(choice.ChangeType(VT_I4, &value))) return {};
    // VARIANT_TRUE is -1 as a number, while the entry for true is looked up under 1.
    const bool isTrue = (value.vt == VT_BOOL || form.type == VT_BOOL) && choice.lVal == VARIANT_TRUE;
    const LONG number = isTrue ? 1 : choice.lVal;
    std::optional<std::u16string> label;
    ForEachChoice(form.choices, [&](const EnumEntry& entry) {
        if (!label && entry.value == number) label = entry.label;
    });
    return label;
}

// Returns nothing only if the value does not convert to VT_UI4; an empty text means that no entry
// matched.
std::optional<std::u16string> LabelsOf(const VARIANT& value, const TextForm& form) {
    CComVariant bits;
    if (FAILED(bits.ChangeType(VT_UI4, &value))) return {};
    std::u16string labels;
    ForEachChoice(form.choices, [&](const EnumEntry& entry) {
        const auto mask = static_cast<DWORD>(entry.value);
        // A document lists an entry that shares any bit with the value, people see it only if all
        // its bits are set: value 1 and entry 3 match for a document alone. An entry of 0 matches
        // in neither case.
        if (!(form.forDocument ? mask & bits.ulVal : mask && (mask & bits.ulVal) == mask)) return;
        if (!labels.empty()) labels += kBetweenLabels;
        labels += entry.label;
    });
    return labels;
}

std::optional<LONG> ChoiceOf(std::u16string_view label, const TextForm& form) {
    std::optional<LONG> choice;
    ForEachChoice(form.choices, [&](const EnumEntry& entry) {
        if (!choice && entry.label == label) choice = entry.value;
    });
    return choice;
}

// Reverses LabelsOf: labels for 1 and 4 give 5. An empty text gives 0, and a single unknown label
// discards the whole result.
std::optional<LONG> BitsOf(std::u16string_view labels, const TextForm& form) {
    LONG bits = 0;
    while (!labels.empty()) {
        const std::size_t end = std::min(labels.find(kBetweenLabels), labels.size());
        const auto bit = ChoiceOf(labels.substr(0, end), form);
        if (!bit) return {};
        bits |= *bit;
        // Behind the last label there is no separator to skip, hence the limit.
        labels.remove_prefix(std::min(end + kBetweenLabels.size(), labels.size()));
    }
    return bits;
}

// A whole-number format such as "%d" or "%x" overrides the labels, so the bare number is shown and
// read.
bool ShowsLabels(const TextForm& form) {
    return (form.valueType == VALTYPE_ENUMERATION || form.valueType == VALTYPE_BITENUMERATION) &&
           form.choices.vt == (VT_ARRAY | VT_BSTR) && !ParseFormat(form.format).IsWhole();
}

std::u16string SpacedHex(const VARIANT& value) {
    std::u16string text;
    const ArrayElements<BYTE> bytes(value, VT_UI1);
    for (std::size_t i = 0; i < bytes.size(); ++i) text += FormatText(u"%02X ", bytes[i]);
    return text;
}

}  // namespace

// Fills only type, valueType and choices; format, decimals and forDocument keep their defaults for
// the caller to set. An attribute that is missing or does not convert reads as 0, which is
// VT_EMPTY for the type.
TextForm TextFormOf(IqoFdtParameterInfo* parameters, DWORD id) {
    TextForm form;
    if (!parameters) return form;
    const auto read = [&](LONG attribute, VARTYPE type) {
        CComVariant value;
        const bool isThere =
            SUCCEEDED(parameters->GetParameterAttribute(CComVariant(id), CComVariant(attribute), &value)) &&
            SUCCEEDED(value.ChangeType(type));
        return isThere ? value.uiVal : USHORT{0};
    };
    form.type = read(PA_DATA_TYPE, VT_UI2);
    form.valueType = read(PA_VALUE_TYPE, VT_UI2);
    parameters->GetParameterAttribute(CComVariant(id), CComVariant(LONG{PA_ENUM_RANGE}), &form.choices);
    return form;
}

std::u16string TextOfValue(const VARIANT& value, const TextForm& form) {
    if (value.vt == VT_EMPTY) return {};
    if (ShowsLabels(form)) {
        const auto labels =
            form.valueType == VALTYPE_ENUMERATION ? LabelOf(value, form) : LabelsOf(value, form);
        // People see the out-of-range mark for a number without an entry. A document gets the
        // number itself, by going on to the code below.
        if (!form.forDocument) return labels.value_or(kOutOfRange);
        if (labels && !labels->empty()) return *labels;
        if (labels && form.valueType == VALTYPE_BITENUMERATION) return u" ";  // no bit is set
    }
    const Format format = ParseFormat(form.format);
    if (IsReal(value.vt)) {
        const double number = value.vt == VT_R4 ? double{value.fltVal} : value.dblVal;
        if (!std::isfinite(number)) return {};  // so devices tell that they have none
        // form.decimals goes before the format, and 0 counts as given; only a negative value
        // leaves the choice to the format.
        const std::u16string text = form.decimals >= 0 ? FormatText(u"%.*f", form.decimals, number)
                                    : format.IsReal()  ? PrintReal(number, format)
                                                       : ExactTextOf(value);
        return form.forDocument ? text : WithLocalSign(text);
    }
    if (format.IsWhole() && (IsWhole(value.vt) || value.vt == VT_BOOL)) return PrintWhole(value, format);
    if (value.vt == (VT_ARRAY | VT_UI1) && !form.forDocument) return SpacedHex(value);
    return ExactTextOf(value);
}

std::optional<CComVariant> ValueOfText(std::u16string_view text, const TextForm& form) {
    if (ShowsLabels(form)) {
        const auto choice = form.valueType == VALTYPE_ENUMERATION ? ChoiceOf(text, form) : BitsOf(text, form);
        if (!choice) return {};
        const CComVariant number(*choice);
        CComVariant value;
        if (FAILED(FdtVariantChangeType(&value, &number, form.type))) return {};
        return value;
    }
    if (IsReal(form.type)) return ReadReal(text, form);
    const Format format = ParseFormat(form.format);
    if (IsWhole(form.type)) return ReadWhole(text, form.type, format.Base());
    if (form.type == VT_BSTR) return CComVariant(text);
    CComVariant value;
    if (form.type == (VT_ARRAY | VT_UI1)) {
        CComBSTR digits(text);
        StripCharacters(digits, u" .,:;");
        // Two digits make a byte, so an odd count gets a leading zero: "ABC" becomes "0ABC".
        if (digits.Length() % 2) digits = CComBSTR(u"0" + std::u16string(digits.View()));
        if (FAILED(HexStringToByteArray(&value, digits, false))) return {};
        return value;
    }
    const CComVariant typed(text);
    // An empty text is a value for strings, which returned above, but not for the types left here.
    // The locale is the one LocalDecimalSign asks.
    if (text.empty() || FAILED(FdtVariantChangeType(&value, &typed, form.type, LOCALE_SYSTEM_DEFAULT)))
        return {};
    return value;
}

std::u16string NumberText(double number, int decimals) {
    return std::isfinite(number) ? WithLocalSign(FormatText(u"%.*f", decimals, number)) : std::u16string();
}

// Adds decimals until the text reads back as the same float: 0.125 asked for with one decimal ends
// as "0.125". Seven is the limit for adding, so 1e-9 still shows as zeros; a larger count passed
// in is kept.
std::u16string ExactNumberText(float number, int decimals) {
    constexpr int kMostDecimals = 7;
    const CComVariant value(number);
    while (decimals < kMostDecimals && ValueOfText(NumberText(number, decimals), {.type = VT_R4}) != value)
        ++decimals;
    return NumberText(number, decimals);
}

// Nothing for a whole-number or unreadable format. The default of six must stay equal to the one
// in PrintReal.
std::optional<int> DecimalsOf(std::u16string_view text) {
    const Format format = ParseFormat(text);
    if (!format.IsReal()) return {};
    return format.precision < 0 ? 6 : format.precision;
}

std::u16string ExactTextOf(const VARIANT& value) {
    if (value.vt == VT_R4) return ExactReal(value.fltVal);
    if (value.vt == VT_R8) return ExactReal(value.dblVal);
    CComBSTR text;
    VariantToString(&value, &text);
    return std::u16string(text.View());
}

HRESULT ReadExactText(std::u16string_view text, VARTYPE type, VARIANT* value) {
    if (!IsReal(type) && !IsWhole(type)) {
        const CComVariant source(text);
        return FdtVariantChangeType(value, &source, type);
    }
    const std::u16string_view word = text.starts_with(u'-') ? text.substr(1) : text;
    const double sign = word.size() == text.size() ? 1 : -1;
    if (word == u"nan" || word == u"inf") {
        const CComVariant number(sign * (word == u"nan" ? std::nan("") : HUGE_VAL));
        return FdtVariantChangeType(value, &number, type);
    }
    constexpr LCID kEnglish = 1033;  // whatever the machine's own language
    std::u16string number(text);
    // A lone comma is a decimal sign: "1,5" becomes "1.5". Beside a point it is left for the
    // English conversion to judge.
    if (const auto comma = number.find(u','); comma != number.npos && number.find(u'.') == number.npos)
        number[comma] = u'.';
    const CComVariant source{std::u16string_view(number)};
    CComVariant real;  // the conversion to a whole number would round
    // "2.5" for a whole type is refused, "2.0" goes through. If the text is no number at all,
    // isFraction stays false and the last conversion reports the error.
    const bool isFraction = IsWhole(type) &&
                            SUCCEEDED(FdtVariantChangeType(&real, &source, VT_R8, kEnglish)) &&
                            real.dblVal != std::trunc(real.dblVal);
    return isFraction ? DISP_E_TYPEMISMATCH : FdtVariantChangeType(value, &source, type, kEnglish);
}
