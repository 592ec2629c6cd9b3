/*
 * Converts raw Automation values from one VARTYPE to another, and whole VARIANTs on top of that.
 * ConvertRawValue unpacks a VARIANT source, copies equal types and hands the rest to Convert,
 * which takes objects, text targets and special texts aside and sends the others through
 * ReadNumber and WriteNumber. Between these two a value is an Integer, a Real or a DecimalNumber,
 * so pairs of types need no code of their own. An unreadable source gives DISP_E_TYPEMISMATCH, a
 * value outside the target's range DISP_E_OVERFLOW.
 */
#include <charconv>
#include <cmath>
#include <limits>
#include <variant>

#include "platform/automation/date_text.h"
#include "platform/automation/decimal_number.h"
#include "platform/automation/errors.h"
#include "platform/automation/raw_values.h"
#include "platform/com/unknown.h"
#include "platform/system/text.h"

// Every conversion reads the source as a number (or a text), then writes that as the target type. A number
// keeps the form that holds it exactly.
namespace {

// Sign and magnitude apart cover VT_I8 and VT_UI8 together, from -2^63 to 2^64 - 1, which no
// single 64-bit type does.
struct Integer {
    bool negative = false;
    ULONGLONG magnitude = 0;
};

struct Real {
    double value = 0;
    int significantDigits = 15;  // 7 when it comes from a VT_R4
};

using Number = std::variant<Integer, Real, DecimalNumber>;

constexpr int currencyDecimals = 4;

// Years 100 to 9999.
constexpr DATE dateLimitLow = -657435;
// Both limits are exclusive. Day 2958465 is 31 December 9999, so 2958465.75 is still 18:00 of that
// day. Below zero the fraction counts away from zero, so -657434.75 is 18:00 on 1 January 100.
constexpr DATE dateLimitHigh = 2958466;

template <class T>
T Read(const void* source) {
    T value;
    // Copying bytes asks nothing of the source's alignment or declared type, but T must be
    // trivially copyable.
    std::memcpy(&value, source, sizeof value);
    return value;
}

template <class T>
HRESULT Write(void* target, const T& value) {
    // Overwrites the old bits without freeing what they referred to. A BSTR or interface pointer
    // written this way belongs to the target from then on.
    std::memcpy(target, &value, sizeof value);
    return S_OK;
}

template <class T>
Integer MakeInteger(T value) {
    if constexpr (std::is_signed_v<T>) {
        // Unsigned arithmetic keeps the lowest value from overflowing: -128 becomes 2^64 - 128,
        // and zero minus that is 128.
        if (value < 0) return {true, ULONGLONG{0} - static_cast<ULONGLONG>(value)};
    }
    return {false, static_cast<ULONGLONG>(value)};
}

// Calls action with a value of the C++ type behind an integer VARTYPE; false for any other type.
template <class Action>
bool WithIntegerType(VARTYPE type, Action&& action) {
    switch (type) {
        case VT_I1:
            action(std::int8_t{});
            return true;
        case VT_UI1:
            action(std::uint8_t{});
            return true;
        case VT_I2:
            action(std::int16_t{});
            return true;
        case VT_UI2:
            action(std::uint16_t{});
            return true;
        case VT_I4:
        case VT_INT:
            action(std::int32_t{});
            return true;
        case VT_UI4:
        case VT_UINT:
            action(std::uint32_t{});
            return true;
        case VT_I8:
            action(std::int64_t{});
            return true;
        case VT_UI8:
            action(std::uint64_t{});
            return true;
        default:
            return false;
    }
}

std::optional<Number> ReadNumber(VARTYPE type, const void* source, const LocaleRow& locale) {
    Integer integer;
    // The lambda's argument only carries the type; the value comes from the source.
    if (WithIntegerType(type, [&](auto zero) { integer = MakeInteger(Read<decltype(zero)>(source)); })) {
        return integer;
    }
    switch (type) {
        case VT_EMPTY:
            return Integer{};
        case VT_BOOL:
            // True reads as -1, whichever nonzero bits it is stored with.
            return Integer{Read<VARIANT_BOOL>(source) != VARIANT_FALSE, Read<VARIANT_BOOL>(source) != 0};
        case VT_R4:
            // Seven digits keep the noise of a float out of texts and decimals: 0.1f gives 0.1,
            // where 15 digits would give 0.100000001490116.
            return Real{Read<float>(source), 7};
        case VT_R8:
        case VT_DATE:
            return Real{Read<double>(source)};
        case VT_CY: {
            // A VT_CY counts ten-thousandths, so a raw 12345 is 1.2345.
            Integer units = MakeInteger(Read<LONGLONG>(source));
            return DecimalNumber(units.negative, units.magnitude, currencyDecimals);
        }
        case VT_DECIMAL:
            return DecimalNumber(Read<DECIMAL>(source));
        case VT_BSTR: {
            auto parsed =
                DecimalNumber::Parse(ViewOf(Read<BSTR>(source)), locale.decimalSign, locale.groupSign);
            if (parsed) return *parsed;
            return std::nullopt;
        }
        default:
            return std::nullopt;
    }
}

std::optional<Integer> ToInteger(const Number& number) {
    if (auto* integer = std::get_if<Integer>(&number)) return *integer;
    if (auto* real = std::get_if<Real>(&number)) {
        constexpr double limit = 18446744073709551616.0;  // 2^64
        // Follows the current floating-point rounding mode, by default half to even: 2.5 gives 2
        // and 3.5 gives 4.
        double rounded = std::nearbyint(std::fabs(real->value));
        // Phrased as a negation so that NaN is refused too. Casting NaN, or a value from 2^64 up,
        // to an integer would be undefined.
        if (!(rounded < limit)) return std::nullopt;
        // -0.4 rounds to 0 and drops its sign, so there is no negative zero.
        return Integer{real->value < 0 && rounded > 0, static_cast<ULONGLONG>(rounded)};
    }
    const auto& decimal = std::get<DecimalNumber>(number);
    auto magnitude = decimal.ToMagnitude();
    if (!magnitude) return std::nullopt;
    return Integer{decimal.IsNegative() && *magnitude > 0, *magnitude};
}

double ToReal(const Number& number) {
    if (auto* real = std::get_if<Real>(&number)) return real->value;
    if (auto* decimal = std::get_if<DecimalNumber>(&number)) return decimal->ToReal();
    const auto& integer = std::get<Integer>(number);
    auto magnitude = static_cast<double>(integer.magnitude);
    return integer.negative ? -magnitude : magnitude;
}

// Nothing for an infinite value or one that is no number.
std::optional<DecimalNumber> ToDecimalNumber(const Number& number) {
    if (auto* decimal = std::get_if<DecimalNumber>(&number)) return *decimal;
    if (auto* real = std::get_if<Real>(&number)) {
        return DecimalNumber::FromReal(real->value, real->significantDigits);
    }
    const auto& integer = std::get<Integer>(number);
    return DecimalNumber(integer.negative, integer.magnitude);
}

// Tests the value before rounding, so 0.4 is true as a VT_BOOL although it becomes 0 as an
// integer.
bool IsZero(const Number& number) {
    if (auto* decimal = std::get_if<DecimalNumber>(&number)) return decimal->IsZero();
    return ToReal(number) == 0;
}

template <class T>
HRESULT WriteInteger(void* target, const Number& number) {
    auto integer = ToInteger(number);
    if (!integer) return DISP_E_OVERFLOW;
    auto highest = static_cast<ULONGLONG>(std::numeric_limits<T>::max());
    // A signed 8-bit T allows magnitudes up to 127 above zero and 128 below; an unsigned T allows
    // nothing below zero.
    ULONGLONG limit = !integer->negative ? highest : std::is_signed_v<T> ? highest + 1 : 0;
    if (integer->magnitude > limit) return DISP_E_OVERFLOW;
    // Goes back to two's complement: magnitude 128 with the sign set becomes 2^64 - 128, whose low
    // 8 bits are -128.
    ULONGLONG bits = integer->negative ? ULONGLONG{0} - integer->magnitude : integer->magnitude;
    return Write(target, static_cast<T>(bits));
}

HRESULT WriteNumber(VARTYPE type, void* target, const Number& number) {
    HRESULT result = DISP_E_TYPEMISMATCH;
    if (WithIntegerType(type, [&](auto zero) { result = WriteInteger<decltype(zero)>(target, number); })) {
        return result;
    }
    switch (type) {
        case VT_BOOL:
            return Write(target, IsZero(number) ? VARIANT_FALSE : VARIANT_TRUE);
        case VT_R4:
        case VT_R8:
        case VT_DATE: {
            double value = ToReal(number);
            // What was infinite or no number before stays so; only a finite value can be too large.
            bool wasFinite = !std::holds_alternative<Real>(number) || std::isfinite(value);
            if (type == VT_R4) {
                auto narrow = static_cast<float>(value);
                return wasFinite && !std::isfinite(narrow) ? DISP_E_OVERFLOW : Write(target, narrow);
            }
            if (wasFinite && !std::isfinite(value)) return DISP_E_OVERFLOW;
            // NaN fails both comparisons and infinities fail one, so as dates they overflow,
            // although VT_R8 takes them.
            if (type == VT_DATE && !(value > dateLimitLow && value < dateLimitHigh)) return DISP_E_OVERFLOW;
            return Write(target, value);
        }
        case VT_CY: {
            auto decimal = ToDecimalNumber(number);
            if (!decimal) return DISP_E_OVERFLOW;
            // Rounding to four places here leaves WriteInteger a whole number, so its own rounding
            // changes nothing: 1.23445 becomes 1.2344 and is stored as 12344.
            decimal->Round(currencyDecimals, Rounding::HalfEven);
            return WriteInteger<LONGLONG>(target, decimal->TimesPowerOfTen(currencyDecimals));
        }
        case VT_DECIMAL: {
            auto decimal = ToDecimalNumber(number);
            auto packed = decimal ? decimal->ToDecimal() : std::nullopt;
            return packed ? Write(target, *packed) : DISP_E_OVERFLOW;
        }
        default:
            return DISP_E_TYPEMISMATCH;
    }
}

std::string RealToText(const Real& real, char decimalSign) {
    if (real.value == 0) return "0";  // not "-0"
    char buffer[40];
    // The general form drops trailing zeros and switches to an exponent for large values: with 15
    // digits 0.5 stays 0.5, while 1e15 comes out as 1e+15 and gets its capital E below.
    auto end = std::to_chars(buffer, buffer + sizeof buffer, real.value, std::chars_format::general,
                             real.significantDigits)
                   .ptr;
    std::string text(buffer, end);
    if (!std::isfinite(real.value)) return text;
    for (char& c : text) {
        if (c == '.') c = decimalSign;
        if (c == 'e') c = 'E';
    }
    return text;
}

HRESULT WriteText(void* target, std::u16string_view text) {
    // An empty text gets a block of its own too, so null can only mean a failed allocation. The
    // target owns the new BSTR.
    BSTR made = SysAllocStringLen(text.data(), static_cast<UINT>(text.size()));
    return made ? Write(target, made) : E_OUTOFMEMORY;
}

HRESULT ConvertToText(void* target, VARTYPE sourceType, const void* source, const LocaleRow& locale,
                      USHORT flags) {
    // Has to come before ReadNumber, which reads an empty value as 0 and would give "0".
    if (sourceType == VT_EMPTY) return WriteText(target, {});
    // Without the flag a true value goes on as the number -1 and gives "-1".
    if (sourceType == VT_BOOL && flags & VARIANT_ALPHABOOL) {
        return WriteText(target, Read<VARIANT_BOOL>(source) ? u"True" : u"False");
    }
    // Without this branch a date would be printed as its day count.
    if (sourceType == VT_DATE) {
        auto text = FormatDate(Read<DATE>(source), locale);
        return text ? WriteText(target, ToUtf16(*text)) : DISP_E_OVERFLOW;
    }
    auto number = ReadNumber(sourceType, source, locale);
    if (!number) return DISP_E_TYPEMISMATCH;
    if (auto* real = std::get_if<Real>(&*number)) {
        return WriteText(target, ToUtf16(RealToText(*real, locale.decimalSign)));
    }
    // Only an Integer or a DecimalNumber gets this far, and ToDecimalNumber has a result for both,
    // so it can be dereferenced.
    return WriteText(target, ToUtf16(ToDecimalNumber(*number)->ToText({&locale.decimalSign, 1})));
}

std::u16string_view Trim(std::u16string_view text) {
    std::size_t first = text.find_first_not_of(u' ');
    if (first == std::u16string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(u' ') - first + 1);
}

// Texts that are no numbers; S_FALSE when the text may be one.
HRESULT ConvertSpecialText(VARTYPE targetType, void* target, BSTR text, const LocaleRow& locale) {
    // A date target is decided here for good: "5" is no date and does not fall back to day 5.
    if (targetType == VT_DATE) {
        auto date = ParseDate(ViewOf(text), locale);
        return date ? Write(target, *date) : DISP_E_TYPEMISMATCH;
    }
    if (targetType == VT_BOOL) {
        auto word = Trim(ViewOf(text));
        if (EqualIgnoringCase(word, u"true")) return Write(target, VARIANT_TRUE);
        if (EqualIgnoringCase(word, u"false")) return Write(target, VARIANT_FALSE);
    }
    // This lets "0" and "2" go on to the number path, where they become false and true.
    return S_FALSE;
}

bool IsObject(VARTYPE type) {
    return type == VT_UNKNOWN || type == VT_DISPATCH;
}

HRESULT ConvertObject(VARTYPE targetType, void* target, const void* source) {
    IUnknown* object = Read<IUnknown*>(source);
    void* found = nullptr;
    if (object) {
        const IID& id = targetType == VT_DISPATCH ? __uuidof(IDispatch) : __uuidof(IUnknown);
        // Success yields a counted reference that the target then owns. A null object skips the
        // call and stays null.
        HRESULT result = object->QueryInterface(id, &found);
        if (FAILED(result)) return result;
    }
    return Write(target, found);
}

// Plain values of different types, neither of them VT_VARIANT. Writes the target only on success.
HRESULT Convert(void* target, VARTYPE targetType, const void* source, VARTYPE sourceType,
                const LocaleRow& locale, USHORT flags) {
    if (IsObject(sourceType) && IsObject(targetType)) return ConvertObject(targetType, target, source);
    if (targetType == VT_BSTR) return ConvertToText(target, sourceType, source, locale, flags);
    if (sourceType == VT_BSTR) {
        HRESULT result = ConvertSpecialText(targetType, target, Read<BSTR>(source), locale);
        // S_FALSE is itself a success code, so SUCCEEDED could not tell "not handled" from
        // "written".
        if (result != S_FALSE) return result;
    }
    auto number = ReadNumber(sourceType, source, locale);
    if (!number) return DISP_E_TYPEMISMATCH;
    // True is "all bits set" in an unsigned type too.
    if (sourceType == VT_BOOL && !IsZero(*number)) {
        // VT_UI1 gets 255 this way, where WriteInteger would refuse -1 as an overflow. Targets
        // that are no integers fall through and get -1, or true for VT_BOOL.
        bool isInteger =
            WithIntegerType(targetType, [&](auto zero) { Write(target, static_cast<decltype(zero)>(-1)); });
        if (isInteger) return S_OK;
    }
    return WriteNumber(targetType, target, *number);
}

}  // namespace

HRESULT ConvertRawValue(const void* source, void* target, VARTYPE sourceType, VARTYPE targetType, LCID locale,
                        USHORT flags) {
    if (!target || !source) return E_INVALIDARG;
    if (sourceType == VT_VARIANT && targetType != VT_VARIANT) {
        const auto* inner = static_cast<const VARIANT*>(source);
        return ConvertRawValue(RawValueOf(inner), target, inner->vt, targetType, locale, flags);
    }
    const RawType* type = FindRawType(targetType);
    // VT_EMPTY needs no entry as a source, because reading it yields zero or an empty text without
    // touching the source bytes.
    if (!type || (sourceType != VT_EMPTY && !FindRawType(sourceType))) return DISP_E_TYPEMISMATCH;
    if (sourceType == targetType) return CopyRawValue(*type, target, source);
    return Guarded([&] {
        if (targetType != VT_VARIANT) {
            return Convert(target, targetType, source, sourceType, FindLocale(locale), flags);
        }
        VARIANT wrapped{};
        if (sourceType != VT_EMPTY) {
            HRESULT result = CopyRawValue(*FindRawType(sourceType), RawValueOf(&wrapped), source);
            if (FAILED(result)) return result;
        }
        wrapped.vt = sourceType;
        // The bits move into the target together with what they own, so wrapped must not be
        // cleared afterwards.
        return Write(target, wrapped);
    });
}

HRESULT VariantChangeTypeEx(VARIANT* target, const VARIANT* source, LCID locale, USHORT flags, VARTYPE type) {
    if (!target || !source) return E_INVALIDARG;
    if (source->vt == type) return VariantCopy(target, source);
    if (type == VT_VARIANT) return DISP_E_TYPEMISMATCH;
    // The result is built apart, so source and target may be the same VARIANT, and a failed
    // conversion leaves the target as it was.
    VARIANT converted{};
    HRESULT result =
        ConvertRawValue(RawValueOf(source), RawValueOf(&converted), source->vt, type, locale, flags);
    if (FAILED(result)) return result;
    converted.vt = type;
    result = VariantClear(target);
    if (FAILED(result)) {
        // The converted value may own a text or an object that nothing else would release.
        VariantClear(&converted);
        return result;
    }
    *target = converted;
    return S_OK;
}

HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, USHORT flags, VARTYPE type) {
    return VariantChangeTypeEx(target, source, LOCALE_USER_DEFAULT, flags, type);
}
