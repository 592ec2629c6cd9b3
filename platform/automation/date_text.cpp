/*
 * Turns an Automation date into text and back, following the patterns and field order of a
 * LocaleRow. FormatDate splits the date into SYSTEMTIME fields, and Render puts them into the
 * patterns. ParseDate moves one Reader from left to right: the sign after the first number decides
 * between ReadDate and ReadTime, which start with that number and sign already consumed. In both
 * directions day zero, 30 December 1899, stands for a time without a date.
 */
#include "platform/automation/date_text.h"

#include <charconv>
#include <chrono>

#include "platform/system/text.h"
#include "platform/threads/clock.h"

namespace {

// Fills in a pattern of the locale table.
std::string Render(std::string_view pattern, const SYSTEMTIME& time) {
    std::string text;
    while (!pattern.empty()) {
        char letter = pattern[0];
        // A run of the same letter is one field, and its length is the least number of digits: day
        // 3 gives 3 for d and 03 for dd. Longer numbers are not cut.
        std::size_t count = std::min(pattern.find_first_not_of(letter), pattern.size());
        pattern.remove_prefix(count);
        int number = 0;
        switch (letter) {
            case 'd':
                number = time.wDay;
                break;
            case 'M':
                number = time.wMonth;
                break;
            case 'y':
                number = time.wYear;
                break;
            case 'H':
                number = time.wHour;
                break;
            case 'h':
                // Maps hour 0 to 12, 12 to 12 and 13 to 1.
                number = (time.wHour + 11) % 12 + 1;
                break;
            case 'm':
                number = time.wMinute;
                break;
            case 's':
                number = time.wSecond;
                break;
            case 't':
                text += time.wHour < 12 ? "AM" : "PM";
                continue;
            default:
                text.append(count, letter);
                continue;
        }
        std::string digits = std::to_string(number);
        if (digits.size() < count) text.append(count - digits.size(), '0');
        text += digits;
    }
    return text;
}

// Takes a text apart from the left.
class Reader {
public:
    // Keeps only a view, so the text must outlive the Reader.
    explicit Reader(std::string_view text) : m_rest(text) { SkipBlanks(); }

    bool AtEnd() const { return m_rest.empty(); }

    // Up to four digits; -1 when there are none or more.
    int Number() {
        int number = -1;
        auto end = std::from_chars(m_rest.data(), m_rest.data() + m_rest.size(), number).ptr;
        m_digits = end - m_rest.data();
        // from_chars would take a minus sign as part of the number, but here it is a separator. A
        // refused number stays unread.
        if (m_rest.empty() || m_rest[0] == '-' || m_digits == 0 || m_digits > 4) return -1;
        m_rest.remove_prefix(static_cast<std::size_t>(m_digits));
        return number;
    }
    // Of the last number.
    std::ptrdiff_t Digits() const { return m_digits; }

    // One of these characters, or 0.
    char Sign(std::string_view wanted) {
        if (m_rest.empty() || wanted.find(m_rest[0]) == std::string_view::npos) return 0;
        char sign = m_rest[0];
        m_rest.remove_prefix(1);
        return sign;
    }

    bool Word(std::string_view word) {
        if (!EqualIgnoringCase(m_rest.substr(0, word.size()), word)) return false;
        m_rest.remove_prefix(word.size());
        SkipBlanks();
        return true;
    }

    void SkipBlanks() {
        while (!m_rest.empty() && m_rest[0] == ' ') m_rest.remove_prefix(1);
    }

private:
    std::string_view m_rest;
    std::ptrdiff_t m_digits = 0;
};

// The first number is read already, the sign after it too.
bool ReadDate(Reader& reader, int first, char sign, const LocaleRow& locale, SYSTEMTIME& time) {
    // Must be asked before the next call of Number, which overwrites the digit count.
    bool yearInFront = reader.Digits() == 4;
    int second = reader.Number();
    // Both separators must be the same: 1.2.2024 passes, 1.2/2024 does not.
    if (reader.Sign({&sign, 1}) == 0) return false;
    int third = reader.Number();
    if (second < 0 || third < 0) return false;

    int year = yearInFront ? first : third;
    // 29 becomes 2029 and 30 becomes 1930. The digit count now belongs to the third number, so a
    // year written 0024 stays 24.
    if (!yearInFront && reader.Digits() <= 2) year += year < 30 ? 2000 : 1900;
    bool monthFirst = locale.shortDate[0] == 'M';
    // 03/04/2024 is 4 March when the locale's short date begins with the month, otherwise 3 April.
    // With the year in front the month always comes second.
    int month = yearInFront || !monthFirst ? second : first;
    int day = yearInFront ? third : monthFirst ? second : first;
    std::chrono::year_month_day date{std::chrono::year(year),
                                     std::chrono::month(static_cast<unsigned>(month)),
                                     std::chrono::day(static_cast<unsigned>(day))};
    // Refuses days that the month does not have, such as 30 February, with leap years taken into
    // account.
    if (!date.ok()) return false;
    time.wYear = static_cast<WORD>(year);
    time.wMonth = static_cast<WORD>(month);
    time.wDay = static_cast<WORD>(day);
    return true;
}

// The hour is read already, the colon after it too.
bool ReadTime(Reader& reader, int hour, SYSTEMTIME& time) {
    int minute = reader.Number();
    int second = reader.Sign(":") ? reader.Number() : 0;
    reader.SkipBlanks();
    bool morning = reader.Word("AM");
    if (morning || reader.Word("PM")) {
        if (hour < 1 || hour > 12) return false;
        // 12 AM becomes 0, 12 PM stays 12 and 1 PM becomes 13.
        hour = hour % 12 + (morning ? 0 : 12);
    }
    // The tests below zero also catch the -1 that Number returns, for example when no digits
    // follow a colon.
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return false;
    time.wHour = static_cast<WORD>(hour);
    time.wMinute = static_cast<WORD>(minute);
    time.wSecond = static_cast<WORD>(second);
    return true;
}

}  // namespace

std::optional<std::string> FormatDate(DATE date, const LocaleRow& locale) {
    SYSTEMTIME time{};
    if (!VariantTimeToSystemTime(date, &time)) return std::nullopt;
    bool dayZero = time.wYear == 1899 && time.wMonth == 12 && time.wDay == 30;
    bool midnight = time.wHour == 0 && time.wMinute == 0 && time.wSecond == 0;
    // Goes before the midnight rule, so date 0 gives the time of midnight and not a day in 1899.
    if (dayZero) return Render(locale.time, time);
    std::string text = Render(locale.shortDate, time);
    return midnight ? text : text + " " + Render(locale.time, time);
}

std::optional<DATE> ParseDate(std::u16string_view text, const LocaleRow& locale) {
    std::string narrow = ToUtf8(text);
    Reader reader(narrow);
    // The third field is the day of the week, a Saturday. A text with only a time keeps this day,
    // so 18:00 gives 0.75.
    SYSTEMTIME time{1899, 12, 6, 30, 0, 0, 0, 0};
    int first = reader.Number();
    char sign = reader.Sign("./-:");
    if (first < 0 || sign == 0) return std::nullopt;
    if (sign != ':') {
        if (!ReadDate(reader, first, sign, locale, time)) return std::nullopt;
        reader.SkipBlanks();
        if (!reader.AtEnd()) {
            first = reader.Number();
            sign = reader.Sign(":");
        }
    }
    // When nothing follows the date, sign still holds the date's separator and the time stays
    // midnight.
    if (sign == ':' && !ReadTime(reader, first, time)) return std::nullopt;
    reader.SkipBlanks();
    DATE date = 0;
    // Characters left over make the whole text invalid, as in 18:00x.
    if (!reader.AtEnd() || !SystemTimeToVariantTime(&time, &date)) return std::nullopt;
    return date;
}
