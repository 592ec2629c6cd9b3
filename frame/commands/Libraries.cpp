// Registering libraries and what their installer would write.

#include "frame/Libraries.h"

#include "frame/Instance.h"
#include "frame/commands/Command.h"

namespace {

// A name that is not found here is looked for beside the program.
std::filesystem::path Locate(const std::string& name) {
    std::filesystem::path path = std::filesystem::absolute(name);
    if (!std::filesystem::exists(path)) path = ProgramFolder() / name;
    if (!std::filesystem::exists(path)) throw Refused("there is no library \"" + name + "\"");
    return path;
}

std::string Register(Session&, Words words) {
    const std::filesystem::path path = Locate(words[0]);
    const InstallationLock lock;
    InstallLibrary(path);
    std::vector<DtmClass> brought = RegisteredDtms();
    std::erase_if(brought, [&](const DtmClass& each) { return each.library != path; });
    return DescribeDtms(brought);
}

std::string Unregister(Session&, Words words) {
    const InstallationLock lock;
    const HRESULT result = RegisterLibrary(Locate(words[0]).c_str(), false);
    if (FAILED(result)) throw Refused("the library answers " + DescribeResult(result));
    return {};
}

std::string SetRegistryValue(Session&, Words words) {
    if (words.size() == 4 && words[3] == "number")
        WriteRegistryNumber(words[0], words[1], CountOf(words[2]));
    else
        WriteRegistryText(words[0], words[1], words[2]);
    return {};
}

constexpr Command kCommands[] = {
    {"register", "LIBRARY", "find the DTMs of another library too; those beside the program are known",
     Register},
    {"unregister", "LIBRARY", "take its classes out of the registry", Unregister},
    {"registry", "KEY NAME VALUE [number]", "write a value below HKEY_LOCAL_MACHINE, as an installer does",
     SetRegistryValue},
};

}  // namespace

const CommandGroup kLibraryCommands{"Libraries", kCommands};
