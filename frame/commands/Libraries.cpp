// Registering libraries and what their installer would write.

#include <filesystem>

#include "frame/commands/Command.h"

namespace {

// A name that is not found here is looked for beside the program.
std::string SetRegistered(const std::string& name, bool registering) {
    std::filesystem::path path = std::filesystem::absolute(name);
    if (!std::filesystem::exists(path))
        path = std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
    if (!std::filesystem::exists(path)) throw Refused("there is no library \"" + name + "\"");
    const HRESULT result = RegisterLibrary(path.c_str(), registering);
    if (FAILED(result)) throw Refused("the library answers " + DescribeResult(result));
    return {};
}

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

constexpr Command kCommands[] = {
    {"register", "LIBRARY", "register a DTM library, so that its classes are found",
     [](Session&, Words words) { return SetRegistered(words[0], true); }},
    {"unregister", "LIBRARY", "take its classes out of the registry",
     [](Session&, Words words) { return SetRegistered(words[0], false); }},
    {"registry", "KEY NAME VALUE [number]", "write a value below HKEY_LOCAL_MACHINE, as an installer does",
     SetRegistryValue},
};

}  // namespace

const CommandGroup kLibraryCommands{"Libraries", kCommands};
