// The frame application as its user meets it: scripts that check themselves, and what it says when something
// is wrong.

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

struct Outcome {
    int exitCode;
    std::string output;
};

// Runs the program in an empty folder with a registry of its own.
class Program : public testing::Test {
protected:
    Program() { std::filesystem::create_directories(m_folder); }
    ~Program() override { std::filesystem::remove_all(m_folder); }

    Outcome Run(const std::string& arguments, const std::string& input = "") const {
        std::ofstream(m_folder / "input") << input;
        const std::string command = "cd '" + m_folder.string() + "' && PLATFORM_ROOT='" +
                                    (m_folder / "platform").string() + "' '" FRAME_PROGRAM "' " + arguments +
                                    " <input 2>&1";
        FILE* pipe = popen(command.c_str(), "r");
        std::string output;
        char part[4096];
        while (const size_t count = fread(part, 1, sizeof part, pipe)) output.append(part, count);
        const int status = pclose(pipe);
        return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, output};
    }

private:
    const std::filesystem::path m_folder = testing::TempDir() + "frame_test_" + std::to_string(getpid());
};

}  // namespace

TEST_F(Program, SaysWhatIsWrong) {
    const struct {
        const char* arguments;
        const char* input;
        int exitCode;
        const char* message;
    } cases[] = {
        {"--help", "", 0, "usage: tervin_frame"},
        {"--verbose", "", 2, "unknown option \"--verbose\""},
        {"missing.txt", "", 1, "the script \"missing.txt\" cannot be read"},
        {"-", "say fine\n\nuplaod", 1, "standard input:3: unknown command \"uplaod\""},
        {"-", "create P1", 1, "usage: create NAME PROGID [TYPE]"},
        {"-", "say \"open", 1, "a quote is not closed"},
        {"-", "register missing.so", 1, "there is no library \"missing.so\""},
        {"-", "create P1 Nobody.Knows", 1, "no DTM \"Nobody.Knows\" is registered"},
        {"-", "upload", 1, "there is no instance yet"},
        {"-", "load missing.project", 1, "the project file \"missing.project\" cannot be read"},
        {"-", "instances\nexpect something", 1, "expected \"something\""},
        {"-", "fails instances", 1, "\"instances\" should have failed"},
        {"-", "pause soon", 1, "\"soon\" is no fitting number"},
        {"-", "speed 0", 1, "the clock does not stop"},
        {"-", "quit\nunknown", 0, "quit"},
    };
    for (const auto& each : cases) {
        const Outcome outcome = Run(each.arguments, each.input);
        EXPECT_EQ(outcome.exitCode, each.exitCode) << each.arguments << " " << each.input;
        EXPECT_THAT(outcome.output, testing::HasSubstr(each.message));
    }
}

// --- Scripts ----------------------------------------------------------------------------------------------

class Script : public Program, public testing::WithParamInterface<std::string> {};

TEST_P(Script, DoesWhatItExpects) {
    const Outcome outcome = Run("- '" FRAME_SCRIPTS "/" + GetParam() + ".txt'", "debug on");
    EXPECT_EQ(outcome.exitCode, 0) << outcome.output;
    EXPECT_THAT(outcome.output, testing::Not(testing::HasSubstr("debug: ")));
}

INSTANTIATE_TEST_SUITE_P(Frame, Script, testing::ValuesIn([] {
                             std::vector<std::string> names;
                             for (const auto& file : std::filesystem::directory_iterator(FRAME_SCRIPTS))
                                 names.push_back(file.path().stem().string());
                             return names;
                         }()),
                         [](const auto& info) { return info.param; });
