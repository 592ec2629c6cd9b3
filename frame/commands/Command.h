#pragma once

// The words that the frame understands, at its prompt and in scripts.

#include <span>
#include <string>
#include <string_view>

#include "frame/commands/Session.h"

using Words = std::span<const std::string>;

struct Command {
    std::string_view name;
    std::string_view arguments;  // as the help shows them: NAME, [OPTIONAL], ... for any number more
    std::string_view help;
    // The answer is printed and is what "expect" looks at. What cannot be done is thrown as std::exception.
    std::string (*run)(Session& session, Words arguments);
    bool onlyLooks = false;  // "expect" may ask again for what has not come yet
};

struct CommandGroup {
    std::string_view title;
    std::span<const Command> commands;
};

// One source file each.
extern const CommandGroup kLibraryCommands;
extern const CommandGroup kProjectCommands;
extern const CommandGroup kDeviceCommands;
extern const CommandGroup kParameterCommands;
extern const CommandGroup kLineCommands;
extern const CommandGroup kWindowCommands;
extern const CommandGroup kFrameCommands;
extern const CommandGroup kScriptCommands;
extern const CommandGroup kMethodCommands;

std::span<const CommandGroup* const> CommandGroups();
std::string Help(Session& session, Words words);  // the command

// Runs one line of words; the answer of the command. An empty line does nothing.
std::string RunCommand(Session& session, const std::string& line);
std::string RunCommand(Session& session, Words words);

// Says what a command is about to do, and whether the person at the prompt agrees. Scripts go on.
bool Agrees(const Session& session, const std::string& what, const std::string& question);

// Blanks part words, "quotes" hold them together, "#" begins a comment.
std::vector<std::string> SplitWords(std::string_view line);

// What a word means; std::invalid_argument, with a text for the user, when it means nothing.
LONG NumberOf(const std::string& word);        // also negative
DWORD CountOf(const std::string& word);        // from 0 on
double RealNumberOf(const std::string& word);  // from 0 on
bool OnOrOff(const std::string& word);
