// Units that change from all sides: at the device's own keys, on its pages, as a single value, in the data
// set and by transfers, while answers get lost. The quantities themselves change only by what is entered
// here. So whatever number stands beside a unit, in a window, in the data set or in the device, must be one
// of them.
//
//     RANDOM_UNITS_SEED=7     plays another session
//     RANDOM_UNITS_STEPS=500  makes it longer
//     RANDOM_UNITS_LOG=1      tells each step

#include <gmock/gmock.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <iostream>
#include <random>
#include <regex>

#include "frame/Documents.h"
#include "frame/commands/Command.h"
#include "frame/transmitters/Units.h"
#include "tests/toolkit/fixtures/Setting.h"

namespace {

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr unsigned kSteps = 1;  // each takes many times as long
#else
constexpr unsigned kSteps = 4;
#endif

using transmitters::SameKind;
using transmitters::ToBase;

struct Unit {
    const char* name;
    BYTE code;
};
// A unit that is not listed here is passed over by the checks, since the searches by name and by
// code find nothing for it. OtherUnit draws from this table too, so each kind that a device offers
// needs an entry.
constexpr Unit kUnits[] = {{"bar", 7}, {"mbar", 8},   {"psi", 6},    {"kPa", 12},   {"MPa", 237}, {"°C", 32},
                           {"°F", 33}, {"K", 35},     {"m", 45},     {"cm", 48},    {"mm", 49},   {"ft", 44},
                           {"l", 41},  {"hl", 236},   {"m3", 43},    {"gal", 40},   {"kg", 61},   {"t", 62},
                           {"lb", 63}, {"g/cm3", 91}, {"kg/m3", 92}, {"lb/ft3", 94}};

const Unit* UnitNamed(const std::string& name) {
    for (const Unit& unit : kUnits)
        if (unit.name == name) return &unit;
    return nullptr;
}

// A unit that can be chosen: on the page, by its name in the data set, and in the device.
struct Choice {
    const char *parameter, *subject;
};
// One run of both tests. The lists units and otherPages must not be empty: Begin and the second
// test use units[0], and AnyOf cannot draw from nothing.
struct UnitsDevice {
    const char *library, *progId, *deviceType, *device;
    const char *unitsPage, *rangePage;
    std::vector<Choice> units;
    std::vector<const char*> otherPages;
};
void PrintTo(const UnitsDevice& subject, std::ostream* text) {
    *text << subject.device;
}
const UnitsDevice kUnitsDevices[] = {
    {"TervinDn7DTM.so",
     "TervinDn7DTM.Tervin_Dn7",
     "TERVIN Dn7",
     "Dn7",
     "Units",
     "Measuring range",
     {{"Pressure unit", "pressure"}, {"Temperature unit", "temperature"}},
     {"Nominal range", "Pressure values", "Min- / Max-values pressure"}},
    {"TervinDn7DTM.so",
     "TervinDn7DTM.Tervin_Dn7",
     "Dv7",
     "Dv7",
     "Units",
     "Measuring range",
     {{"Temperature unit", "temperature"}},
     {"Nominal range", "Min- / Max-values temperature"}},
    {"TervinDq7LvlDTM.so",
     "TervinDq7LvlDTM.Tervin_Dq7_Level",
     "TERVIN Dq7 LEVEL",
     "Dq7-Level",
     "Units",
     "Measuring range",
     {{"Pressure unit", "pressure"},
      {"Temperature unit", "temperature"},
      {"Filling height unit", "height"},
      {"Volume unit", "volume"},
      {"Density unit", "density"},
      {"Weight unit", "weight"}},
     {"Nominal range", "Filling level", "Tank shape", "Measuring values", "Min- / Max-values volume"}},
    {"TervinDq7LvlDTM.so",
     "TervinDq7LvlDTM.Tervin_Dq7_Level",
     "TERVIN Dq7",
     "Dq7-Pressure",
     "Units",
     "Measuring range",
     {{"Pressure unit", "pressure"}, {"Temperature unit", "temperature"}},
     {"Nominal range", "Min- / Max-values temperature"}},
    {"TervinDq7DTM.so",
     "TervinDq7DTM.Tervin_Dq7",
     "Tervin Dq7",
     "Dq7",
     "Input",
     "Measuring range",
     {{"Pressure unit", "pressure"}, {"Temperature unit", "temperature"}},
     {"Nominal range", "Display", "Min- / Max-values pressure", "Sensor temperature pointer"}},
};

// The fixture plays the user and keeps the record of what is true. Know enters a quantity in base
// units, CheckWindow, CheckDataSet and ForEachInDevice find the numbers, and Expect looks for a
// recorded quantity of the same kind that each number could tell. A step only acts; Check does the
// judging afterwards.
class RandomUnits : public testing::TestWithParam<UnitsDevice>, public FrameUser {
protected:
    void ShowProgress(const std::string&, const std::string&, int, bool) override {}
    void ShowError(const std::string&, const std::string&) override {}
    std::string Ask(const std::string&, const std::string& document) override {
        const auto message = ParseDocument(CComBSTR(document), "the question");
        // Declines where the buttons begin with buttonsYesNo and confirms the rest, so no question
        // holds up a session.
        return SelectText(message, u"//FDTUserMessage/@messageButtons").starts_with("buttonsYesNo")
                   ? "buttonNo"
                   : "buttonOk";
    }

    unsigned Below(size_t limit) {
        // Draws from 0 to limit - 1; a limit of 0 would wrap round to the largest unsigned. The
        // choices of a session all come from m_random in turn, so one more draw anywhere changes
        // those that follow for the same seed.
        return std::uniform_int_distribution<unsigned>(0, static_cast<unsigned>(limit) - 1)(m_random);
    }
    template <class List>
    const auto& AnyOf(const List& list) {
        return list[Below(std::size(list))];
    }

    // The answer; empty also when frame, DTM or device refuse.
    std::string Run(const std::string& line) {
        // Noted before it runs, so that the history in a failure also has the command at work.
        m_history += "\n  " + line;
        if (getenv("RANDOM_UNITS_LOG")) std::cout << line << std::endl;
        try {
            // A step may be refused, as lost answers are part of the session. Setting up and
            // checking call RunCommand directly, where an exception is not caught and fails the
            // test.
            return RunCommand(m_session, line);
        } catch (const std::exception& error) {
            m_history += std::string("   # ") + error.what();
            return {};
        }
    }
    void Quiet() { m_frame.ServeUntilQuiet(3000, 60000); }

    // --- What is true -----------------------------------------------------------------------------------

    // What a number may differ from the quantity that it tells: what its last digit leaves out, and what the
    // device loses when it takes 0 °C for 273.15 K.
    void Expect(const std::string& number, const Unit& unit, const std::string& where) {
        const size_t point = number.find('.');
        const double digits = point == number.npos ? 0 : static_cast<double>(number.size() - point - 1);
        const double value = std::stod(number);
        // "12.50" has two digits: 0.51 * 0.01 + 0.000125 + 0.00005 gives 0.005275, so a quantity
        // from 12.494725 to 12.505275 will do.
        const double half = 0.51 * std::pow(10, -digits) + 1e-5 * std::abs(value) + 5e-5;
        const double low = ToBase(unit.code, value - half), high = ToBase(unit.code, value + half);
        // For units whose zero lies elsewhere, such as °C and °F, taking this off leaves the bare
        // difference, which is what m_knownSpans holds.
        const double zero = ToBase(unit.code, 0);
        for (const auto& [code, known] : m_known)
            if (SameKind(code, unit.code) && low <= known && known <= high) return;
        for (const auto& [code, known] : m_knownSpans)
            if (SameKind(code, unit.code) && low - zero <= known && known <= high - zero) return;
        ADD_FAILURE() << where << ": " << number << ' ' << unit.name << m_history;
    }
    void Know(const std::string& number, const Unit& unit, const std::string& name = {}) {
        const double value = ToBase(unit.code, std::stod(number));
        if (name.find("minimumSpan") == name.npos)
            m_known.emplace_back(unit.code, value);
        else
            m_knownSpans.emplace_back(unit.code, value - ToBase(unit.code, 0));
    }

    // Each quantity of the device with its present unit.
    template <class Work>
    void ForEachInDevice(const Work& work) {
        // Group 1 is the subject, group 3 the number. Cells with other endings are left out, so a
        // new kind of cell has to be added here to be checked.
        static const std::regex kQuantity(
            R"((\w+)\.(value|min|max|upperLimit|lowerLimit|minimumSpan|upperRange|lowerRange|upperTrim|lowerTrim|offset|point\d+) = (-?[\d.e+-]+))");
        const std::string cells = RunCommand(m_session, "device cells");
        for (std::sregex_iterator each(cells.begin(), cells.end(), kQuantity), end; each != end; ++each) {
            const std::string subject = (*each)[1];
            // The line break in front keeps a subject from matching the tail of a longer one.
            // Subjects without a unit cell are skipped, as there is nothing to judge their numbers
            // by.
            if (cells.find("\n" + subject + ".unit = ") == cells.npos) continue;
            const auto code =
                static_cast<BYTE>(std::stoi(RunCommand(m_session, "device show " + subject + ".unit")));
            for (const Unit& unit : kUnits)
                if (unit.code == code) work((*each)[3].str(), unit, "device " + each->str());
        }
    }

    // Each number in front of a unit, in the window and in the data set.
    void CheckWindow() {
        if (!m_frame.windows.main.ShownHost()) return;
        // Group 1 is the second number in the brackets, on which an Edit and a Static after it
        // must agree to count as number and unit; the lookahead leaves out hidden ones.
        static const std::regex kNumber(
            R"(Edit \d+ \(\d+, (\d+), \d+, \d+\) \"(-?\d+(?:\.\d+)?)\"(?! hidden))");
        static const std::regex kText(R"(Static \d+ \(\d+, (\d+), \d+, \d+\) \"([^\"]+)\"(?! hidden))");
        std::istringstream lines(RunCommand(m_session, "window"));
        std::smatch number, text;
        for (std::string line; std::getline(lines, line);) {
            if (std::smatch found; std::regex_search(line, found, kNumber)) {
                // A match holds iterators into the string it was found in, and the loop overwrites
                // line. Searching again in the copy m_line keeps number valid until the next Edit
                // with a number is found.
                m_line = line;
                std::regex_search(m_line, number, kNumber);
            } else if (std::regex_search(line, text, kText) && !number.empty() && text[1] == number[1]) {
                if (const Unit* unit = UnitNamed(text[2])) Expect(number[2], *unit, "window" + m_line);
            }
        }
    }
    void CheckDataSet() {
        static const std::regex kValue(R"((.*?)  +(-?\d+(?:\.\d+)?) (\S+)$)");
        std::istringstream lines(RunCommand(m_session, "parameters"));
        std::smatch found;
        for (std::string line; std::getline(lines, line);)
            if (std::regex_match(line, found, kValue))
                if (const Unit* unit = UnitNamed(found[3])) Expect(found[2], *unit, "data set" + line);
    }
    void Check() {
        CheckWindow();
        CheckDataSet();
        ForEachInDevice([&](const std::string& number, const Unit& unit, const std::string& where) {
            Expect(number, unit, where);
        });
    }

    // --- What happens -----------------------------------------------------------------------------------

    // The DTM has the data set of its device.
    void Begin() {
        PlatformClock::SetSpeed(1000);
        const UnitsDevice& subject = GetParam();
        // Called directly, so a failure ends the test. The commands build on each other: the
        // library comes before create, the device before connect, the connection before the
        // upload.
        RunCommand(m_session, std::string("register ") + subject.library);
        RunCommand(m_session, std::string("register TervinDisplays.so"));
        RunCommand(m_session, std::string("create P1 ") + subject.progId + " \"" + subject.deviceType + '"');
        RunCommand(m_session, std::string("plug ") + subject.device);
        RunCommand(m_session, std::string("device constant"));
        RunCommand(m_session, "connect");
        UploadKnown();
        // Read before a step can change the unit, since EnterRange takes the bare number for one
        // in base units.
        m_highest = std::stod(
            RunCommand(m_session, std::string("device show ") + subject.units[0].subject + ".upperLimit"));
    }
    void UploadKnown() {
        // Brings the data set in line with the device, then records the device. Steps that upload
        // leave the record alone, so what they bring must still match it.
        RunCommand(m_session, "upload");
        m_known.clear();
        m_knownSpans.clear();
        ForEachInDevice([&](const std::string& number, const Unit& unit, const std::string& name) {
            Know(number, unit, name);
        });
    }
    // One that is shown in another's place would else pass for it.
    void GiveEachItsOwnNumber() {
        std::vector<std::string> lines;
        // The lines are only gathered here and run after the loop. The first cell found grows by
        // 0.003, the second by 0.006: a pressure.min of 0.5 in first place becomes 0.503. The
        // record still has the old numbers, so UploadKnown has to follow.
        ForEachInDevice([&](const std::string& number, const Unit&, const std::string& where) {
            const std::string cell = where.substr(0, where.find(" = ")).substr(strlen("device "));
            const double own = std::stod(number) + 0.003 * static_cast<double>(lines.size() + 1);
            lines.push_back("device set " + cell + FormatText(" %.3f", own));
        });
        for (const std::string& line : lines) RunCommand(m_session, line);
    }

    const Unit& OtherUnit(const Choice& choice) {
        const auto present = static_cast<BYTE>(
            std::stoi(RunCommand(m_session, std::string("device show ") + choice.subject + ".unit")));
        // Draws until the kind fits, so a unit of that kind must be in kUnits. The present unit
        // can come up as well.
        while (true)
            if (const Unit& unit = AnyOf(kUnits); SameKind(unit.code, present)) return unit;
    }
    void ShowPage(const std::string& title) { Run("page \"" + title + '"'); }
    void OpenWindow(bool online) {
        // A window in the right mode is kept. If opening was refused, no host is shown and the
        // next call tries again, whatever m_online says.
        if (m_frame.windows.main.ShownHost() && m_online == online) return;
        if (m_frame.windows.main.ShownHost()) Run("close");
        m_online = online;
        Run(online ? "open 3" : "open 2");
        Quiet();
    }
    void ChooseUnit() {
        const Choice& choice = AnyOf(GetParam().units);
        const Unit& unit = OtherUnit(choice);
        const std::string name = std::string(" \"") + choice.parameter + "\" ";
        // Four ways to the same unit: in the device itself by its code, by name as a single value
        // with set or write, or on the page. The blanks around name give lines such as set
        // "Pressure unit" bar.
        switch (Below(4)) {
            case 0:
                Run(std::string("device set ") + choice.subject + ".unit " + std::to_string(unit.code));
                break;
            case 1:
                Run("set" + name + unit.name);
                break;
            case 2:
                Run("write" + name + unit.name);
                break;
            default:
                OpenWindow(Below(2));
                ShowPage(GetParam().unitsPage);
                Quiet();
                Run("type" + name + unit.name);
                // Half of the time the page is left before Apply, so the new unit is only entered,
                // not yet applied, when the range page comes up.
                if (Below(2)) ShowPage(GetParam().rangePage);
                Run("click Apply");
        }
    }
    // Half of what the device can measure, in the unit that is shown beside it.
    void EnterRange() {
        OpenWindow(Below(2));
        ShowPage(GetParam().rangePage);
        Quiet();
        const std::string window = RunCommand(m_session, "window");
        // Expects three lines in a row: the label, one line that is skipped, and the unit. When
        // the page was refused nothing matches and no number is entered.
        static const std::regex kRow(
            R"(Static \d+ [^\n]*\"Upper range value\"\n[^\n]*\n *Static \d+ \([^)]*\) \"([^\"]+)\")");
        std::smatch found;
        if (!std::regex_search(window, found, kRow)) return;
        const Unit* unit = UnitNamed(found[1]);
        if (!unit) return;
        // From 50 to 95 percent in steps of five: with a limit of 10 a draw of 3 gives 6.5.
        const double most = m_highest * (0.5 + 0.05 * Below(10));
        const std::string number = FormatText("%.3f", transmitters::FromBase(unit->code, most));
        // Recorded as it is typed, rounded to three decimals, and before it is sent: the device
        // may take it although the answer is lost. The earlier quantities stay in the record, as
        // it may also not take it.
        Know(number, *unit);
        Run("type \"Upper range value\" " + number);
        Run("click Apply");
    }
    void Step() {
        switch (Below(8)) {
            case 0:
                Run(std::string("device silent-at ") + std::to_string(1 + Below(8)));
                break;
            case 1:
                Run(Below(2) ? "upload" : "download");
                break;
            case 2:
                EnterRange();
                break;
            case 3:
                OpenWindow(true);
                ShowPage(AnyOf(GetParam().otherPages));
                break;
            default:
                ChooseUnit();
        }
        Quiet();
    }

    std::mt19937 m_random;
    std::string m_history, m_line;
    std::vector<std::pair<BYTE, double>> m_known;       // quantities, each with a unit of its kind
    std::vector<std::pair<BYTE, double>> m_knownSpans;  // differences of two: 10 °C are 18 °F
    double m_highest = 0;                               // that the output can be set to
    bool m_online = false;

private:
    // Outlives the frame, whose end speaks with the DTMs.
    struct Platform {
        Platform() {
            // Set before COM starts and, as m_platform is declared before m_frame, before the
            // frame is built. The destructor deletes the directory last, when COM has ended.
            setenv("PLATFORM_ROOT", root.c_str(), 1);
            CoInitialize(nullptr);
        }
        ~Platform() {
            PlatformClock::SetSpeed(1);
            CoUninitialize();
            unsetenv("PLATFORM_ROOT");
            std::filesystem::remove_all(root);
        }
        const std::string root = testing::TempDir() + "random_units_" + std::to_string(getpid());
    } m_platform;

protected:
    Frame m_frame{*this};
    Session m_session{m_frame, [](const std::string&) {}};
};

}  // namespace

TEST_P(RandomUnits, NeverStandBesideANumberOfAnother) {
    const unsigned seed = Setting("RANDOM_UNITS_SEED", 1);
    SCOPED_TRACE("RANDOM_UNITS_SEED=" + std::to_string(seed));
    m_random.seed(seed);
    Begin();
    Check();
    // Stops after the first step that fails a check, so that the history ends with what led to it.
    for (unsigned steps = Setting("RANDOM_UNITS_STEPS", kSteps); steps-- && !HasFailure();) {
        Step();
        Check();
    }
}

// In the device, in the print, as a single value of the data set and of the device, and on every page.
TEST_P(RandomUnits, AreTheSameWhereverTheyAreSeen) {
    Begin();
    GiveEachItsOwnNumber();
    const std::string subject = GetParam().units[0].subject;
    // The range cells have their numbers from GiveEachItsOwnNumber, and two parameters look at
    // each of them. The loop cells are set to numbers that differ; the upload after it makes data
    // set and device start out alike.
    const struct {
        const char* parameter;
        std::string cell;
        const char* number;  // null: it has its own already
    } named[] = {{"864", subject + ".upperRange"},   {"865", subject + ".lowerRange"},
                 {"878", subject + ".upperRange"},   {"877", subject + ".lowerRange"},
                 {"268", "loop.upperLimit", "20.7"}, {"271", "loop.lowerLimit", "3.9"},
                 {"279", "loop.multidrop", "4.1"},   {"281", "loop.at4", "4.2"},
                 {"282", "loop.at20", "19.8"}};
    for (const auto& [parameter, cell, number] : named)
        if (number) RunCommand(m_session, "device set " + cell + " " + number);
    UploadKnown();
    Check();

    PlatformClock::SetSpeed(1);
    for (const auto& [parameter, cell, number] : named) {
        const std::string stored = Run(std::string("get ") + parameter);
        // Compared as text, so the notation has to agree as well as the value.
        EXPECT_EQ(stored, Run("device show " + cell)) << parameter;
        EXPECT_EQ(stored, Run(std::string("read ") + parameter)) << parameter;
    }
    static const std::regex kPrinted(R"( *(.*?)  +(-?\d+\.\d+) (\S+))");
    std::istringstream lines(RunCommand(m_session, "parameters"));
    std::smatch found;
    for (std::string line; std::getline(lines, line);) {
        if (!std::regex_match(line, found, kPrinted)) continue;
        const std::string name = '"' + found[1].str() + '"', number = found[2];
        const std::string stored = RunCommand(m_session, "get " + name);
        const double digits = static_cast<double>(number.size() - number.find('.') - 1);
        // The print rounds: 12.3 may stand for a stored value up to 0.051 away.
        EXPECT_NEAR(std::stod(number), std::stod(stored), 0.51 * std::pow(10, -digits)) << line;
        EXPECT_EQ(stored, Run("read " + name)) << line;
    }
    PlatformClock::SetSpeed(1000);

    OpenWindow(true);
    std::istringstream pages(RunCommand(m_session, "pages"));
    for (std::string page; std::getline(pages, page);) {
        if (page.find("simulation") != page.npos) continue;  // proposes numbers of its own
        // For a blank line the search gives npos, which substr would answer with an exception; the
        // size in its place makes an empty title.
        ShowPage(page.substr(std::min(page.find_first_not_of(' '), page.size())));
        Quiet();
        CheckWindow();
    }
}

// A test name may hold only letters, digits and underscores, so Dq7-Level becomes Dq7Level. The
// names must stay different from each other without the hyphen.
INSTANTIATE_TEST_SUITE_P(Devices, RandomUnits, testing::ValuesIn(kUnitsDevices), [](const auto& subject) {
    std::string name = subject.param.device;
    std::erase(name, '-');
    return name;
});
