// The frame application at a prompt or with a script.

#include <cstdlib>
#include <iostream>

#include "frame/Console.h"
#include "frame/Interrupt.h"
#include "frame/Libraries.h"
#include "frame/Script.h"
#include "frame/commands/Command.h"
#include "frame/commands/RunningCommand.h"
#include "frame/view/View.h"
#include "frame/windows/Patience.h"

namespace {

constexpr char kUsage[] =
    "Drives DTMs as a plant's frame application does.\n"
    "\n"
    "usage: tervin_frame               read commands at a prompt\n"
    "       tervin_frame SCRIPT ...    run the commands of these files; \"-\" is the standard input\n"
    "       tervin_frame --help        this text and all commands\n"
    "\n"
    "The exit code is 0 when every command has done its work.\n";

// The windows go first: what somebody applies as they close has to be saved too.
void CloseWindows(Session& session) {
    // Held until all windows are closed, so that the closing runs as a command does. The instances
    // are copied into a vector of their own, because closing may change the frame's list.
    const RunningCommand running(session);
    for (const auto& instance : std::vector(session.frame.Instances())) CloseAllOf(session.frame, *instance);
}

// People may have forgotten to save.
bool MayEnd(Session& session, Console& console) {
    // Input that is not interactive has nobody to ask, so it ends at once, without a question
    // about unsaved data.
    if (!console.Interactive()) return true;
    try {
        CloseWindows(session);
    } catch (const std::exception& error) {
        // A window that cannot be closed keeps the session going; the person sees why and can try
        // again.
        console.Print(std::string("error: ") + error.what());
        return false;
    }
    std::string names;
    for (const std::string& name : session.frame.Unsaved()) names += (names.empty() ? "" : ", ") + name;
    return names.empty() || console.Confirm("Not saved: " + names + ". End all the same?");
}

// Whether every command has done its work.
bool Prompt(Session& session, Console& console) {
    bool done = true;
    for (;;) {
        const auto line = console.Read("> ", true);
        // No line means the end of the input. The flag is set anew for each line, so a refused
        // ending is forgotten as soon as another line is read.
        session.ended = !line;
        try {
            const std::string answer = line ? RunCommand(session, *line) : "";
            if (!answer.empty()) console.Print(answer);
        } catch (const std::exception& error) {
            console.Print(std::string("error: ") + error.what());
            // Never set back: one failed command makes the exit code 1, even if all later ones
            // succeed.
            done = false;
        }
        // A console that is gone ends the loop even when MayEnd refuses, as no answer could ever
        // come.
        if (session.ended && (MayEnd(session, console) || console.IsGone())) return done;
    }
}

// Numbers have the decimal sign of the environment, until "language" chooses another one.
void TakeLocale() {
    // The first variable that is set and not empty decides. With LC_ALL empty and LC_NUMERIC
    // "de_DE.UTF-8" numbers are German; "fr_FR" gives English ones. If none is set, the default
    // stays.
    for (const char* name : {"LC_ALL", "LC_NUMERIC", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value) continue;
        SetDefaultLocale(std::string_view(value).starts_with("de") ? kGerman : kEnglish);
        return;
    }
}

int Run(const std::vector<std::string>& scripts) {
    Console console;
    TakeLocale();
    try {
        InstallOwnLibraries();
    } catch (const std::exception& error) {  // others may be registered
        console.Print(error.what());
    }
    // The console comes before the frame and the session, which both refer to it, and so outlives
    // them.
    Frame frame(console);
    Session session{frame, [&](const std::string& text) { console.Print(text); },
                    [&] { return console.TakeCancel(); }};
    try {
        if (scripts.empty()) return Prompt(session, console) ? 0 : 1;
        // All scripts share one session, so a later one finds what an earlier one left. The first
        // exception that gets here skips the rest and gives exit code 1.
        for (const std::string& script : scripts) {
            if (script == "-")
                RunScript(session, std::cin, "standard input");
            else
                RunScriptFile(session, script);
        }
    } catch (const std::exception& error) {
        console.Print("");
        std::cerr << "tervin_frame: " << error.what() << std::endl;
        return 1;
    }
    return 0;
}

}  // namespace

int main(int count, char** words) {
    const std::vector<std::string> arguments(words + 1, words + count);
    if (!arguments.empty() && (arguments[0] == "--help" || arguments[0] == "-h")) {
        Console console;
        Frame frame(console);
        Session session{frame, nullptr};
        std::cout << kUsage << "\n" << RunCommand(session, std::string("help all")) << std::endl;
        return 0;
    }
    for (const std::string& argument : arguments) {
        // A single "-" passes, as it stands for the standard input. All arguments are checked
        // before the first script runs.
        if (argument.size() > 1 && argument[0] == '-') {
            std::cerr << "tervin_frame: unknown option \"" << argument << "\"\n\n" << kUsage;
            return 2;
        }
    }
    CatchInterrupts();
    CoInitialize(nullptr);
    // The frame lives inside Run and is gone when it returns, so COM is released only after the
    // objects that use it.
    const int result = Run(arguments);
    StopView();
    CoUninitialize();
    return result;
}
