// The frame application as its user meets it: scripts that check themselves, and what it says when something
// is wrong.

#include <gmock/gmock.h>
#include <poll.h>
#include <pty.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <future>
#include <sstream>

namespace {

// What a run leaves behind: the exit code, or -1 when the shell did not exit by itself, and
// standard output and error in one text, in the order they were written to the pipe.
struct Outcome {
    int exitCode;
    std::string output;
};

// Runs the program in an empty folder with a registry of its own.
class Program : public testing::Test {
protected:
    Program() { std::filesystem::create_directories(m_folder); }
    ~Program() override { std::filesystem::remove_all(m_folder); }

    // No display is within reach. `after` goes on in the shell beside the running program.
    Outcome Run(const std::string& arguments, const std::string& input = "",
                const std::string& after = "") const {
        // The input comes from a file, so the program does not find a terminal there and reads to
        // its end.
        std::ofstream(m_folder / "input") << input;
        // The shell changes into the test's folder first, so relative names in scripts, such as
        // "a.project", end up there. PLATFORM_ROOT keeps the registry inside the same folder,
        // which goes away with the test.
        const std::string command = "cd '" + m_folder.string() +
                                    "' || exit; export DISPLAY=:4711 LC_ALL=C PLATFORM_ROOT='" +
                                    (m_folder / "platform").string() + "'; exec 2>&1; '" FRAME_PROGRAM "' " +
                                    arguments + " <input" + after;
        // The output is read to its end before pclose waits for the shell. The other way round, a
        // program that writes more than the pipe holds could never finish.
        FILE* pipe = popen(command.c_str(), "r");
        std::string output;
        char part[4096];
        while (const size_t count = fread(part, 1, sizeof part, pipe)) output.append(part, count);
        const int status = pclose(pipe);
        return {WIFEXITED(status) ? WEXITSTATUS(status) : -1, output};
    }

    // The process number keeps test programs that run at the same time apart. Within one process
    // the tests share the name, one after the other, and the destructor clears it for the next.
    const std::filesystem::path m_folder = testing::TempDir() + "frame_test_" + std::to_string(getpid());
};

// Somebody at a terminal, where a shell runs the command.
class Person {
public:
    // Starts the command on a new pseudo terminal. The parent returns at once with the terminal's
    // other end; the child never leaves this constructor, because it either becomes the shell or
    // ends with 127.
    Person(const std::filesystem::path& folder, const char* command) {
        m_shell = forkpty(&m_terminal, nullptr, nullptr, nullptr);
        if (m_shell != 0) return;
        std::filesystem::current_path(folder);
        setenv("PLATFORM_ROOT", folder.c_str(), 1);
        setenv("TERM", "xterm", 1);
        execl("/bin/sh", "sh", "-c", command, nullptr);
        // Reached only if the shell could not be started. `_exit` skips the exit handlers and
        // buffers that the child has copied from the test program.
        _exit(127);
    }
    // Waits without a time limit, so a test has to bring the program to its end, with "quit" or a
    // hang-up, before its Person goes out of scope. The terminal is closed after the wait; closed
    // earlier, it would hang up on a program that is still finishing.
    ~Person() {
        int status = 0;
        EXPECT_EQ(waitpid(m_shell, &status, 0), m_shell);
        EXPECT_TRUE(WIFEXITED(status));
        close(m_terminal);
    }

    // Reads until the text has come and drops everything up to its end. What follows stays for the
    // next call, so calls must name texts in the order in which they appear, and each "> " uses up
    // one prompt.
    void Expect(const std::string& text) {
        char part[4096];
        pollfd readable{m_terminal, POLLIN, 0};
        // The two minutes hold for each wait for more output, not for the whole call. Text that is
        // already there is found without reading.
        while (m_output.find(text) == m_output.npos && poll(&readable, 1, 120000) > 0) {
            const ssize_t count = read(m_terminal, part, sizeof part);
            if (count <= 0) break;
            m_output.append(part, static_cast<size_t>(count));
        }
        const size_t found = m_output.find(text);
        EXPECT_NE(found, m_output.npos) << text << " is not in " << m_output;
        // When the text is missing, the output is kept, so the next failure can still show it.
        m_output.erase(0, found == m_output.npos ? 0 : found + text.size());
    }
    // Leaves -1 behind, so the destructor does not close a descriptor of the same number that has
    // been given out again since.
    void HangUp() { close(std::exchange(m_terminal, -1)); }
    void Type(std::string_view keys) const {
        EXPECT_EQ(write(m_terminal, keys.data(), keys.size()), static_cast<ssize_t>(keys.size()));
    }

private:
    pid_t m_shell = 0;
    int m_terminal = 0;
    std::string m_output;
};

// What a terminal sends for the cursor key and for Ctrl-C.
constexpr char kUp[] = "\x1b[A", kInterrupt[] = "\x03";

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
        {"-", "create", 1, "usage: create NAME [DTM [TYPE]]"},
        {"-", "create P1", 1, "TervinDn7DTM.Tervin_Dn7           \"TERVIN Dn7\", \"Dv7\""},
        {"-", "get Upper range value", 1, "stands in \"quotes\""},
        {"-", "answer Yess", 1, "no question has a button \"Yess\""},
        {"-", "answer n\nanswer ja\nsay fine", 0, "fine"},
        {"-", "say \"open", 1, "a quote is not closed"},
        {"-", "register missing.so", 1, "there is no library \"missing.so\""},
        {"-", "create P1 Nobody.Knows", 1, "there is no DTM \"Nobody.Knows\""},
        {"-", "new \"P\t1\" Nobody.Knows", 1, "no project file can hold this name"},
        {"-", "new P\xFC Nobody.Knows", 1, "no project file can hold this name"},
        {"-", "upload", 1, "there is no instance yet"},
        {"-", "load missing.project", 1, "the project file \"missing.project\" cannot be read"},
        {"-", "instances\nexpect something", 1, "expected \"something\""},
        {"-", "fails instances", 1, "\"instances\" should have failed"},
        {"-", "pause soon", 1, "\"soon\" is not a valid number"},
        {"-", "speed 0", 1, "the clock does not stop"},
        {"-", "quit\nunknown", 0, "quit"},
        {"-", "\xEF\xBB\xBFsay fine", 0, "fine"},
        {"-", "desktop", 1, "there is no display"},
        {"", "uplaod\nsay fine", 1, "fine"},
        {"", "say fine", 0, "fine"},
    };
    for (const auto& each : cases) {
        const Outcome outcome = Run(each.arguments, each.input);
        EXPECT_EQ(outcome.exitCode, each.exitCode) << each.arguments << " " << each.input;
        EXPECT_THAT(outcome.output, testing::HasSubstr(each.message));
    }
}

// Each finds an empty registry.
TEST_F(Program, StartsSeveralTimesAtOnce) {
    std::ofstream(m_folder / "script") << "create P1 TervinDn7DTM.Tervin_Dn7\n";
    // The launch policy forces a thread for each run. Without it the runs could be put off until
    // `get` and follow one another, and nothing would compete for the registry.
    std::vector<std::future<Outcome>> programs(6);
    for (auto& program : programs) program = std::async(std::launch::async, [this] { return Run("script"); });
    for (auto& program : programs) {
        const Outcome outcome = program.get();
        EXPECT_EQ(outcome.exitCode, 0) << outcome.output;
    }
}

// One damaged instance and one without its library; the others are there, and so are these in the next file.
TEST_F(Program, LoadsWhatIsWholeAndKeepsTheRest) {
    Run("-",
        "create P1 TervinDn7DTM.Tervin_Dn7\ncreate P2 TervinDq7DTM.Tervin_Dq7\n"
        "create P3 TervinDn7DTM.Tervin_Dn7 Dv7\nsave a.project");
    std::stringstream content;
    content << std::ifstream(m_folder / "a.project").rdbuf();
    std::string text = content.str();
    char& digit = text[text.find("dataSet=\"") + 100];
    // Offset 100 lies well inside the value, as the attribute's name, equals sign and quote take
    // only 9 characters. The character becomes '0', or '1' if it was '0' already, so it changes in
    // either case while the file keeps its length and structure.
    digit = digit == '0' ? '1' : '0';
    std::ofstream(m_folder / "a.project") << text;

    // The first load brings back P3 alone. Saving then has to write P1 and P2 too, although
    // neither was loaded: once the library is registered again, b.project gives P2 and P3, and P1
    // is still reported as damaged. "fails" turns the incomplete loads into expected ones, so the
    // run ends with 0.
    Outcome outcome =
        Run("-",
            "unregister TervinDq7DTM.so\nfails load a.project\nsave b.project\nrelease\nrelease P1\n"
            "release P2\nregister TervinDq7DTM.so\nfails load b.project\ninstances");
    EXPECT_EQ(outcome.exitCode, 0);
    EXPECT_THAT(outcome.output, testing::HasSubstr("1 instance loaded, but not:\n  P1: it is damaged"));
    EXPECT_THAT(outcome.output, testing::HasSubstr("P2: no DTM \"TervinDq7DTM.Tervin_Dq7\" is registered"));
    EXPECT_THAT(outcome.output, testing::HasSubstr("2 instances loaded, but not:\n  P1: it is damaged"));
}

// An upload whose connection is never answered, and a project that waits for what a closed window loads:
// without an end both would take long.
TEST_F(Program, CancelsWhatRuns) {
    const struct {
        const char* commands;
        const char* sign;  // in the transcript that the last one runs
    } cases[] = {
        {"transcript calls\nline-connect silence\nconnect\nupload", "ConnectRequest"},
        {"plug Dn7\nconnect\nopen 3\npage Identification\ntype Descriptor NEW\nclick Apply\nanswer Yes\n"
         "line-time 400\ntranscript calls\nclose\nsave a.project",
         "OnProgress"},
    };
    // The program runs in the background while the shell looks for the sign in the transcript
    // "calls", then sends the interrupt. `kill -0` only asks whether the program still exists and
    // ends the loop if it is gone before the sign appears. The last `wait` makes the program's
    // exit code that of the shell.
    for (const auto& each : cases) {
        const Outcome outcome = Run("-",
                                    "register TervinDn7DTM.so\ncreate P1 TervinDn7DTM.Tervin_Dn7\n" +
                                        std::string(each.commands) + "\nsay \"after it\"",
                                    " & until grep -qs " + std::string(each.sign) +
                                        " calls || ! kill -0 $!; do sleep 0.1; done; kill -INT $!; wait $!");
        EXPECT_EQ(outcome.exitCode, 1);
        EXPECT_THAT(outcome.output, testing::HasSubstr(": P1: cancelled"));
        EXPECT_THAT(outcome.output, testing::Not(testing::HasSubstr("after it")));
        // A sign left from this transcript must not trigger the interrupt of the next case too
        // early.
        std::filesystem::remove(m_folder / "calls");
    }
    // The save was cancelled while it waited, so it must not have left a file.
    EXPECT_FALSE(std::filesystem::exists(m_folder / "a.project"));
}

// At a terminal: the command before comes back, and the end asks for what is not saved.
TEST_F(Program, HelpsPeopleAtThePrompt) {
    // With `exec` the program takes the place of the shell, so the Person waits for the program
    // itself.
    Person person(m_folder, "exec '" FRAME_PROGRAM "'");
    const auto expect = [&](const std::string& text) { person.Expect(text); };
    const auto type = [&](std::string_view keys) { person.Type(keys); };
    expect("> ");
    type("register TervinDn7DTM.so\n");
    expect("> ");
    type("create P1 TervinDn7DTM.Tervin_Dn7\n");
    expect("\n");
    expect("> ");
    // Brings back the "create" line. That it really was this one shows in the complaint about the
    // second P1.
    type(kUp);
    type("\n");
    expect("there is an instance \"P1\" already");
    expect("> ");
    type("plug Dn7\n");
    expect("> ");
    type("connect\n");
    expect("> ");
    type("download\n");
    expect("replaced by defaults");
    // Typed ahead of the question, this must not count as an answer to it; the question stays open
    // for the "n" that follows.
    type("instances\n");  // before the question was there
    expect("\"instances\" is none of the answers");
    type("n\n");
    expect("not downloaded");
    expect("> ");
    type("disconnect\n");
    expect("> ");
    // A file that this program has not written is not replaced without a question.
    std::ofstream(m_folder / "p1.project") << "of another run";
    type("save p1.project\n");
    expect("Replace it?");
    type("n\n");
    expect("not saved");
    expect("> ");
    type("forgotten");
    expect("forgotten");
    // The first interrupt only gives up the line that was begun. On the empty line after it, the
    // second one asks to end the program, and that leads to the question about P1.
    type(kInterrupt);
    expect("> ");
    type(kInterrupt);
    expect("Not saved: P1");
    type("n\n");
    expect("> ");
    type("save p1.project\n");
    expect("Replace it?");
    type("y\n");
    expect("1 instance saved");
    expect("> ");
    // Makes P1 differ from its file again, so that "release" has something to ask.
    type("set \"HART tag\" P1\n");
    expect("> ");
    type("release\n");
    expect("Not saved: P1");
    type("n\n");
    expect("P1 stays");
    expect("> ");
    type("save p1.project\n");
    expect("1 instance saved");
    expect("> ");
    type("release\n");
    expect("> ");
    // With no instance left, this must fail and leave the file alone; the load right after it
    // still finds the one instance.
    type("save p1.project\n");  // in place of "load"
    expect("there is no instance to save");
    expect("> ");
    type("load p1.project\n");
    expect("1 instance loaded");
    expect("> ");
    type("open 2\n");
    expect("> ");
    type("page Identification\n");
    expect("> ");
    type("type Descriptor NEW\n");
    expect("> ");
    type("quit\n");
    expect("Apply changes?");
    // An interrupt in place of an answer cancels the closing, and "quit" with it.
    type(kInterrupt);
    expect("stays open");
    expect("> ");
    type("quit\n");  // what is applied now is not saved yet
    expect("Apply changes?");
    type("Yes\n");
    expect("Not saved: P1");
    type("n\n");
    expect("> ");
    type("save p1.project\n");
    expect("1 instance saved");
    expect("> ");
    // The destructor of the Person then waits for the program, so a question at this point would
    // hang the test instead of passing unnoticed.
    type("quit\n");  // nothing to ask
}

// Another frame saves while this one still waits for its DTM, which loads what the closed window has changed,
// or goes offline.
TEST_F(Program, ReplacesNoFileThatChangesMeanwhile) {
    // Each case gets the DTM into work that a save has to wait for, and names the text that shows
    // the waiting.
    const struct {
        std::vector<const char*> lines;
        const char* sign;  // that it waits
    } cases[] = {
        {{"open 3\n", "page Identification\n", "type Descriptor NEW\n", "click Apply\n", "answer Yes\n",
          "line-time 50\n", "close\n"},
         " % "},
        {{"line-disconnect silence\n", "IDtm.PrepareToReleaseCommunication\n"}, "the end of its connection"},
    };
    for (const auto& each : cases) {
        Person person(m_folder, "exec '" FRAME_PROGRAM "'");
        // Waits for the prompt first, so no line is typed while the one before it is still
        // running.
        const auto type = [&](const char* line) {
            person.Expect("> ");
            person.Type(line);
        };
        for (const char* line : {"create P1 TervinDn7DTM.Tervin_Dn7\n", "plug Dn7\n", "connect\n", "upload\n",
                                 "save p1.project\n"})
            type(line);
        for (const char* line : each.lines) type(line);
        type("save p1.project\n");
        person.Expect(each.sign);
        // The file is changed only after the sign, in the middle of the wait. The earlier save has
        // made it this program's own file, so a check at the start of the save alone would miss
        // the change.
        std::ofstream(m_folder / "p1.project") << "of another frame";
        person.Expect("has changed since");
        person.Type("y\n");
        person.Expect("1 instance saved");
        type("quit\n");  // nothing to ask
        // Otherwise the first save of the next case would meet a file it does not know, and stop
        // at a question.
        std::filesystem::remove(m_folder / "p1.project");
    }
}

// The DTM goes on loading while its user thinks about the question.
TEST_F(Program, KnowsWhatCameTooLateForTheFile) {
    Person person(m_folder, "exec '" FRAME_PROGRAM "'");
    std::ofstream(m_folder / "p1.project") << "of another frame";
    // The slowed line and the upload that is only requested, not awaited, keep the DTM loading
    // while "save" already asks its question.
    for (const char* line :
         {"create P1 TervinDn7DTM.Tervin_Dn7\n", "plug Dn7\n", "connect\n", "line-time 100\n",
          "IDtmOnlineParameter.UploadRequest 1\n", "transcript on\n", "save p1.project\n"}) {
        person.Expect("> ");
        person.Type(line);
    }
    person.Expect("Replace it?");
    // Both calls have to appear before the answer is typed. The data has then changed behind the
    // open question, and although the save succeeds, "quit" must still report P1 as not saved.
    person.Expect("OnUploadFinished");
    person.Expect(".Save(");  // as the DTM has asked for
    person.Type("y\n");
    person.Expect("1 instance saved");
    person.Type("quit\n");
    person.Expect("Not saved: P1");
    person.Type("y\n");
}

// Nobody is left to answer for the open window and for what is not saved.
TEST_F(Program, EndsWithItsTerminal) {
    // An ignored signal stays ignored across `exec`, so the hang-up does not kill the program. It
    // has to notice the loss of its terminal and exit by itself, which the destructor checks with
    // WIFEXITED.
    Person person(m_folder, "trap '' HUP; exec '" FRAME_PROGRAM "'");
    for (const char* line : {"create P1 TervinDn7DTM.Tervin_Dn7\n", "open 2\n", "page Identification\n",
                             "type Descriptor NEW\n"}) {
        person.Expect("> ");
        person.Type(line);
    }
    person.Expect("> ");
    // The window has an unapplied change at this point, and P1 was never saved: two questions that
    // must not keep the program waiting.
    person.HangUp();
}

// The log has the answers only, and the work goes on when Ctrl-C has ended who writes it.
TEST_F(Program, HelpsPeopleWhoKeepALog) {
    {
        // The trap keeps the shell alive through Ctrl-C. A signal trapped with a command goes back
        // to its default in the processes the shell starts, so `tee` ends from it. The pipeline
        // needs the shell to stay, so there is no `exec` here.
        Person person(m_folder, "trap : INT; '" FRAME_PROGRAM "' | tee log");
        for (const char* line :
             {"create P1 TervinDn7DTM.Tervin_Dn7\n", "plug Dn7\n", "connect\n", "download\n"}) {
            person.Expect("> ");
            person.Type(line);
        }
        person.Expect("Download it all the same?");
        person.Type("n\n");
        person.Expect("> ");
        person.Type("forgotten");
        person.Expect("forgotten");
        // Gives up the begun line in the program and ends `tee` at the same time. The answer to
        // "instances" must reach the terminal all the same.
        person.Type(kInterrupt);
        person.Expect("> ");
        person.Type("instances\n");
        person.Expect("TERVIN Dn7");
        person.Expect("> ");
        person.Type("quit\n");
        person.Expect("Not saved: P1");
        person.Type("y\n");
    }
    // The block above has ended, and with it the Person has waited for the shell, so the log is
    // complete.
    std::ostringstream log;
    log << std::ifstream(m_folder / "log").rdbuf();
    // The expression must match the whole log: one line of the warning and one of the outcome,
    // with no prompt, question or echo between them, and nothing from after the interrupt.
    EXPECT_THAT(log.str(), testing::MatchesRegex("P1: its data set [^\n]*\nnot downloaded\n"));
}

// What a window has loaded from the device is no new data set, and what was saved new still is.
TEST_F(Program, WarnsBeforeTheFirstDownload) {
    // Saving and loading alone leaves a data set new, so the warning comes. After an upload it
    // does not, even across a saved file, nor after a window has exchanged values with the device
    // and one of them is edited later.
    const struct {
        const char* commands;
        bool warns;
    } cases[] = {
        {"save a.project\nrelease\nload a.project\nconnect", true},
        {"upload\nsave a.project\nrelease\nload a.project\nconnect", false},
        {"open 3\npage Identification\ntype Descriptor NEW\nclick Apply\nanswer Yes\nclose\n"
         "wait OnParameterChanged\nset Descriptor OLD",
         false},
    };
    for (const auto& each : cases) {
        const Outcome outcome = Run("-",
                                    "register TervinDn7DTM.so\ncreate P1 TervinDn7DTM.Tervin_Dn7\nplug Dn7\n"
                                    "connect\n" +
                                        std::string(each.commands) + "\ndownload");
        // The run ends with 0 in the warned case too: from a script the download goes on without
        // waiting for an answer.
        EXPECT_EQ(outcome.exitCode, 0) << outcome.output;
        EXPECT_EQ(outcome.output.find("replaced by defaults") != std::string::npos, each.warns)
            << outcome.output;
    }
}

// --- Scripts ----------------------------------------------------------------------------------------------

class Script : public Program, public testing::WithParamInterface<std::string> {};

TEST_P(Script, DoesWhatItExpects) {
    // The "-" makes the program take "debug on" from its input before it runs the script file, so
    // debug messages that appear during the script end up in the output, where the last check
    // looks for them.
    const Outcome outcome = Run("- '" FRAME_SCRIPTS "/" + GetParam() + ".txt'", "debug on");
    EXPECT_EQ(outcome.exitCode, 0) << outcome.output;
    EXPECT_THAT(outcome.output, testing::Not(testing::HasSubstr("debug: ")));
}

// The folder is read when the test program starts, so a new script becomes a test without a change
// here. The test puts ".txt" back onto the stem, so each file there needs that ending. The stem is
// also the test's name, for which GoogleTest accepts only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Frame, Script, testing::ValuesIn([] {
                             std::vector<std::string> names;
                             for (const auto& file : std::filesystem::directory_iterator(FRAME_SCRIPTS))
                                 names.push_back(file.path().stem().string());
                             return names;
                         }()),
                         [](const auto& info) { return info.param; });
