/*
 * Converts between a date's text and its three bytes, day, month and years since 1900, held as a
 * byte array in a VARIANT. Reading a text and checking bytes share one calendar test, which
 * refuses 30 February. Writing a text makes no such test and shows the bytes as they are.
 */
#include <algorithm>
#include <chrono>

#include "toolkit/values/HartDate.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

namespace {

constexpr int kFirstYear = 1900;

bool IsInCalendar(int day, int month, int year) {
    return (std::chrono::day(day) / month / year).ok();
}

}  // namespace

std::u16string TextOfDate(const VARIANT& value) {
    const ArrayElements<BYTE> bytes(value, VT_UI1);
    if (FAILED(bytes.Result())) return {};
    // Bytes that a short array lacks count as 0.
    const auto part = [&](size_t n) { return n < bytes.size() ? bytes[n] : 0; };
    return FormatText(u"%02d.%02d.%04d", part(0), part(1), part(2) + kFirstYear);
}

std::optional<CComVariant> DateOfText(std::u16string_view text) {
    int parts[3] = {};
    for (int& part : parts) {
        text.remove_prefix(std::min(text.find_first_not_of(u". "), text.size()));
        const size_t end = std::min(text.find_first_not_of(u"0123456789"), text.size());
        if (end == 0 || end > 4) return {};
        part = ReadNumber<int>(text.substr(0, end));
        text.remove_prefix(end);
    }
    const auto [day, month, year] = parts;
    // The year has to fit one byte as an offset, so 1900 to 2155 pass: 2024 is stored as 124.
    if (text.find_first_not_of(u". ") != text.npos || !IsInCalendar(day, month, year) || year < kFirstYear ||
        year > kFirstYear + 255)
        return {};
    CComVariant date;
    date.parray = SafeArrayCreateVector(VT_UI1, 0, 3);
    if (!date.parray) return {};
    date.vt = VT_ARRAY | VT_UI1;
    const ArrayElements<BYTE> bytes(date, VT_UI1);
    bytes[0] = static_cast<BYTE>(day);
    bytes[1] = static_cast<BYTE>(month);
    bytes[2] = static_cast<BYTE>(year - kFirstYear);
    return date;
}

bool IsPossibleDate(const VARIANT& value) {
    const ArrayElements<BYTE> bytes(value, VT_UI1);
    if (FAILED(bytes.Result()) || bytes.size() != 3) return false;
    // Three zero bytes stand for no date and pass, although day 0 is in no calendar.
    const bool isNone = !bytes[0] && !bytes[1] && !bytes[2];
    return isNone || IsInCalendar(bytes[0], bytes[1], kFirstYear + bytes[2]);
}
