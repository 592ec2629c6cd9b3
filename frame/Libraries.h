#pragma once

// The libraries whose classes this frame finds: what is registered, and how they get there.

#include <filesystem>
#include <string>
#include <vector>

#include "platform/platform.h"

// A DTM that can be created.
struct DtmClass {
    std::string progId;
    std::string description;
    std::string library;  // its file
};
std::vector<DtmClass> RegisteredDtms();
// One on each line, for people.
std::string DescribeDtms(const std::vector<DtmClass>& classes);

// Held by whoever installs or removes a library: each takes its classes out of the registry first, and other
// frames may be doing the same.
class InstallationLock {
public:
    InstallationLock();
    ~InstallationLock();
    InstallationLock(const InstallationLock&) = delete;
    InstallationLock& operator=(const InstallationLock&) = delete;

private:
    int m_file;
};

// Registers the classes and writes what the library's installation would: a file beside it, with the ending
// "install", has a line for each value. What somebody has set since then stays. Throws Refused.
void InstallLibrary(const std::filesystem::path& library);
// The same for those with such a file that lie beside the program, once for each new build of them.
void InstallOwnLibraries();

std::filesystem::path ProgramFolder();

// A value below HKEY_LOCAL_MACHINE. Throws Refused.
void WriteRegistryText(const std::string& key, const std::string& name, const std::string& text);
void WriteRegistryNumber(const std::string& key, const std::string& name, DWORD number);
