/*
 * Finds out by trial and error what a parameter accepts. Takes writes a value to the copy, and
 * Shown tells how the copy then prints it; the other methods build on these two. Understand turns
 * a person's text into a value, Read does the reverse, and DescribeAllowed explains a refusal by
 * probing for choices, length or limits. A successful Takes changes the copy for later calls, so
 * Shown has to follow directly on the Takes it is about.
 */
#include "frame/Trial.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>

#include "frame/DataAccess.h"
#include "frame/Documents.h"

namespace {

// A HART date has three bytes: day, month, and the year since 1900.
constexpr int kFirstYear = 1900;
constexpr char kDateExample[] = "a date such as 24.12.2026";
constexpr char kNeverTaken[] = "it cannot be changed";

bool IsText(const std::string& type) {
    return type == "ascii" || type == "hexString" || type == "dateAndTime";
}

// Whole numbers below 1e10 keep all their digits: 4294967296, which DescribeAllowed tries, would
// become 4.294967e+09 with seven.
std::string NumberText(double number) {
    const bool isShort = number == std::trunc(number) && std::abs(number) < 1e10;
    char text[40];
    std::snprintf(text, sizeof text, isShort ? "%.0f" : "%.7g", number);
    return text;
}

std::string DateText(int day, int month, int year) {
    char text[20];
    std::snprintf(text, sizeof text, "%02d.%02d.%04d", day, month, year);
    return text;
}

bool IsInCalendar(int day, int month, int year) {
    return (std::chrono::day(day) / month / year).ok();
}

// What the data set lacks, the device may have all the same.
Instance& CopyWith(const std::string& id, HiddenFrame& frame, Instance& instance) {
    Instance& copy = frame.Copy(instance, instance.Save());
    return HasStored(copy, id) ? copy : frame.Renew(copy);
}

}  // namespace

// The members start in the order of their declaration: CopyWith needs m_frame, and it needs id
// before that is moved into m_id.
Trial::Trial(Instance& instance, std::string id)
    : m_copy(CopyWith(id, m_frame, instance)), m_id(std::move(id)) {
    for (const Parameter& parameter : ParametersOf(ExportDataSet(m_copy)))
        if (parameter.id == m_id) m_name = parameter.name;
    const StoredValue value = ReadStored(m_copy, m_id);
    m_first = value.text;
    m_type = value.type;
}

bool Trial::Takes(const std::string& value) {
    return WriteStored(m_copy, m_id, value).has_value();
}

std::string Trial::Shown() {
    const auto document = PrintDataSet(m_copy);
    for (const auto& variable : SelectNodes(document, u"//DocumentVariable"))
        if (SelectText(variable, u"@fdt:name") == m_name) return DisplayOf(variable);
    // Some print little or nothing. Three bytes are a date all the same.
    const StoredValue value = ReadStored(m_copy, m_id);
    unsigned day = 0, month = 0, year = 0;
    // Example: 180c7e gives day 24, month 12 and 126 years after 1900, so 24.12.2026.
    const bool isDate = value.type == "hexString" && value.text.size() == 6 &&
                        std::sscanf(value.text.c_str(), "%2x%2x%2x", &day, &month, &year) == 3;
    return isDate ? DateText(int(day), int(month), kFirstYear + int(year)) : std::string();
}

// A list shows words for its numbers; anything else shows the numbers themselves.
std::vector<Trial::Choice> Trial::Choices() {
    std::vector<Choice> choices;
    if (IsText(m_type) || IsFraction(m_type)) return choices;
    bool words = false;
    for (int number = 0; number <= 255; ++number) {
        const std::string value = std::to_string(number);
        if (!Takes(value)) continue;
        const std::string text = Shown();
        // Text that does not begin with its number counts as words, and so does empty text, which
        // DescribeAllowed replaces by the number.
        words = words || !text.starts_with(value);
        choices.push_back({value, text});
        // Four accepted values that print as plain numbers settle that this is no list, which
        // spares the other trials.
        if (!words && choices.size() > 3) break;
    }
    return words ? choices : std::vector<Choice>();
}

std::optional<std::string> Trial::UnderstandDate(const std::string& text) {
    int day = 0, month = 0, year = 0, length = 0;
    // %n is not counted in the result of sscanf; it gives the length read, so that anything after
    // the year is refused.
    if (std::sscanf(text.c_str(), "%2d%*1[.-]%2d%*1[.-]%4d%n", &day, &month, &year, &length) != 3 ||
        static_cast<size_t>(length) != text.size() || day < 1 || month < 1 || year < kFirstYear ||
        year > kFirstYear + 255 || !IsInCalendar(day, month, year))
        return {};
    char value[20];
    std::snprintf(value, sizeof value, "%02x%02x%02x", day, month, year - kFirstYear);
    // Taking the six digits is not enough, as an ascii parameter may take them as plain text: the
    // copy must also print them as this date.
    return Takes(value) && Shown() == DateText(day, month, year) ? std::optional<std::string>(value)
                                                                 : std::nullopt;
}

std::string Trial::Read(const std::string& value) {
    if (value != m_first && !Takes(value)) return value;
    const std::string shown = Shown();
    return shown.empty() || shown.starts_with(value) ? value : shown;  // else it is the number with its unit
}

std::optional<std::string> Trial::Understand(const std::string& text) {
    if (Takes(text)) return text;
    for (const Choice& choice : Choices())
        if (ToUpper(choice.text) == ToUpper(text)) return choice.value;
    return UnderstandDate(text);
}

// Halves the way between a value that is taken and one that is not.
std::string Trial::Limit(double inside, double outside) {
    if (Takes(NumberText(outside))) return {};
    if (Takes("0")) inside = 0;  // the most usual limit, which halving would only come near to
    const bool whole = !IsFraction(m_type);
    // Whole numbers end as neighbours: for a limit of 100, inside is 100 and outside 101. The
    // count of steps ends the search when inside stays 0, where the relative tolerance is 0 as
    // well.
    for (int step = 0; step < 200 && std::abs(outside - inside) > (whole ? 1 : std::abs(inside) * 1e-7);
         ++step) {
        const double middle = whole ? std::trunc((inside + outside) / 2) : (inside + outside) / 2;
        (Takes(NumberText(middle)) ? inside : outside) = middle;
    }
    return NumberText(inside);
}

// A choice that uses the value may stand in the way: the first of its list is the plainest one.
std::string Trial::DescribeObstacle() {
    const auto accepts = [this](const Parameter& other, const std::string& value) {
        try {
            return WriteStored(m_copy, other.id, value).has_value();
        } catch (const Refused&) {  // this device does not have it
            return false;
        }
    };
    for (const Parameter& other : ParametersOf(ExportDataSet(m_copy))) {
        const bool isWhole = other.value.find_first_not_of("0123456789") == other.value.npos;
        if (other.name == other.key || !isWhole || !accepts(other, "0")) continue;
        // With the other parameter at 0, m_first is tried again; when it is taken now, that
        // parameter stood in the way. A second Trial finds the words for its 0.
        if (Takes(m_first))
            return "it can be changed once \"" + other.name + "\" is \"" + Trial(m_copy, other.id).Read("0") +
                   "\"";
        // Writes the old value back before the next candidate, so that its effect is tested alone.
        accepts(other, other.value);
    }
    return kNeverTaken;
}

std::string Trial::DescribeAllowed(const std::string& refused) {
    std::string words;
    for (const Choice& choice : Choices())
        words += (words.empty() ? "one of " : ", ") + (choice.text.empty() ? choice.value : choice.text);
    if (!words.empty()) return words;

    if (IsText(m_type)) {
        const std::string day = "24.12.2026";
        if (UnderstandDate(day)) return kDateExample;
        // As many letters as the refused text has UTF-16 units. If that many are taken, the length
        // was not the reason; otherwise letters are dropped until the copy agrees: 40 refused and
        // 32 taken gives "at most 32 characters".
        std::string letters(ToUtf16(refused).size(), 'A');
        if (Takes(letters)) return "not with these characters";
        while (!letters.empty() && !Takes(letters)) letters.pop_back();
        if (letters.empty()) return kNeverTaken;
        return "at most " + std::to_string(letters.size()) + " characters";
    }
    // Limit needs a starting value that is taken. Without one, 0 or 1 can still show that numbers
    // are taken at all.
    if (!Takes(m_first)) return Takes("0") || Takes("1") ? "a number" : DescribeObstacle();
    const double first = std::atof(m_first.c_str());
    const double farthest = IsFraction(m_type) ? 1e38 : 4294967296.0;
    const std::string least = Limit(first, -farthest), most = Limit(first, farthest);
    const bool isBroken = !IsFraction(m_type) && refused.find_first_of(".,") != refused.npos;
    return (isBroken ? "a whole number" : "a number") + (least.empty() ? "" : " from " + least) +
           (most.empty() ? "" : " to " + most);
}
