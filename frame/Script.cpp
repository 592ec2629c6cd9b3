/*
 * Runs commands from a stream, one for each line, until the input or the session ends or one
 * fails, and puts script name and line number before the error. The loop in RunScript and the
 * function it lends to the session's windows share runNext, so a command that is still running can
 * have the lines after it run, and none runs twice. RunScriptFile lists the running scripts to
 * stop one from starting itself, directly or through others.
 */
#include "frame/Script.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "frame/commands/Command.h"

void RunScript(Session& session, std::istream& input, const std::string& name) {
    int number = 0;
    const auto runNext = [&] {
        std::string line;
        if (session.ended || !std::getline(input, line)) return false;
        const std::string place = name + ":" + std::to_string(++number) + ": ";
        try {
            const auto words = SplitWords(line);
            if (words.empty()) return true;
            const bool shown = words[0] != "say" && words[0] != "title" && words[0] != "expect";
            if (shown) session.print("> " + line);
            const std::string answer = RunCommand(session, words);
            if (!answer.empty()) session.print(answer);
            if (session.frame.cancelled) throw std::runtime_error("cancelled");
        } catch (const std::exception& error) {
            throw std::runtime_error(place + error.what());
        }
        return true;
    };

    // A question of a DTM comes inside a command and lets the next ones run. What fails there must not pass
    // through the DTM.
    std::exception_ptr failure;
    auto& duringQuestion = session.frame.windows.runNextCommand;
    const auto before = std::exchange(duringQuestion, [&] {
        try {
            if (!failure && runNext()) return true;
            if (!failure && !session.ended)
                throw std::runtime_error(name + ": the script ends with a question open");
        } catch (...) {
            failure = std::current_exception();
        }
        return false;
    });
    for (bool more = true; more && !failure;) {
        try {
            more = runNext();
        } catch (...) {
            // The first failure is kept: one during a question may make the command around it fail
            // as well, which would hide the cause.
            if (!failure) failure = std::current_exception();
        }
    }
    // Put back before anything is thrown on, since the lambda refers to variables of this call. A
    // script within a script thus returns the outer one's function.
    duringQuestion = before;
    if (failure) std::rethrow_exception(failure);
}

void RunScriptFile(Session& session, const std::string& path) {
    // Different spellings of one path become equal here.
    const std::string whole = std::filesystem::weakly_canonical(path).string();
    if (std::ranges::count(session.scripts, whole))
        throw std::runtime_error("the script \"" + path + "\" runs itself");
    std::ifstream file(path);
    if (!file || std::filesystem::is_directory(path))
        throw std::runtime_error("the script \"" + path + "\" cannot be read");
    session.scripts.push_back(whole);
    RunScript(session, file, path);
    session.scripts.pop_back();
}
