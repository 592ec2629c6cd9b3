// Registering libraries and what their installer would write.

#include <filesystem>
#include <fstream>

#include "frame/commands/Command.h"

namespace {

std::string SetRegistryValue(Session&, Words words) {
    HKEY key = nullptr;
    LONG error = RegCreateKeyExA(HKEY_LOCAL_MACHINE, words[0].c_str(), 0, nullptr, 0, KEY_WRITE, nullptr,
                                 &key, nullptr);
    if (error == ERROR_SUCCESS) {
        const bool number = words.size() == 4 && words[3] == "number";
        const DWORD value = number ? CountOf(words[2]) : 0;
        const auto* data =
            number ? reinterpret_cast<const BYTE*>(&value) : reinterpret_cast<const BYTE*>(words[2].c_str());
        error = RegSetValueExA(key, words[1].c_str(), 0, number ? REG_DWORD : REG_SZ, data,
                               static_cast<DWORD>(number ? sizeof value : words[2].size() + 1));
        RegCloseKey(key);
    }
    if (error != ERROR_SUCCESS) throw Refused("the registry answers error " + std::to_string(error));
    return {};
}

bool HasRegistryValue(const std::string& key, const std::string& name) {
    HKEY opened = nullptr;
    if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, key.c_str(), 0, KEY_READ, &opened) != ERROR_SUCCESS) return false;
    const LONG error = RegQueryValueExA(opened, name.c_str(), nullptr, nullptr, nullptr, nullptr);
    RegCloseKey(opened);
    return error == ERROR_SUCCESS;
}

// Libraries expect values that their installation writes; a file beside them has a line for each. What
// somebody has set since then stays.
void Install(Session& session, std::filesystem::path library) {
    std::ifstream file(library.replace_extension(".install"));
    for (std::string line; std::getline(file, line);) {
        const auto words = SplitWords(line);
        if (words.size() >= 3 && !HasRegistryValue(words[0], words[1])) SetRegistryValue(session, words);
    }
}

// A name that is not found here is looked for beside the program.
std::string SetRegistered(Session& session, const std::string& name, bool registering) {
    std::filesystem::path path = std::filesystem::absolute(name);
    if (!std::filesystem::exists(path))
        path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
    if (!std::filesystem::exists(path)) throw Refused("there is no library \"" + name + "\"");
    const HRESULT result = RegisterLibrary(path.c_str(), registering);
    if (FAILED(result)) throw Refused("the library answers " + DescribeResult(result));
    if (registering) Install(session, path);
    return {};
}

constexpr Command kCommands[] = {
    {"register", "LIBRARY",
     "register a DTM library, so that its classes are found, and write what its installer does",
     [](Session& session, Words words) { return SetRegistered(session, words[0], true); }},
    {"unregister", "LIBRARY", "take its classes out of the registry",
     [](Session& session, Words words) { return SetRegistered(session, words[0], false); }},
    {"registry", "KEY NAME VALUE [number]", "write a value below HKEY_LOCAL_MACHINE, as an installer does",
     SetRegistryValue},
};

}  // namespace

const CommandGroup kLibraryCommands{"Libraries", kCommands};
