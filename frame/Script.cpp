#include "frame/Script.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "frame/commands/Command.h"

void RunScript(Session& session, std::istream& input, const std::string& name) {
    std::string line;
    for (int number = 1; !session.ended && std::getline(input, line); ++number) {
        try {
            const auto words = SplitWords(line);
            if (words.empty()) continue;
            const bool shown = words[0] != "say" && words[0] != "title" && words[0] != "expect";
            if (shown) session.print("> " + line);
            const std::string answer = RunCommand(session, words);
            if (!answer.empty()) session.print(answer);
        } catch (const std::exception& error) {
            throw std::runtime_error(name + ":" + std::to_string(number) + ": " + error.what());
        }
    }
}

void RunScriptFile(Session& session, const std::string& path) {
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
