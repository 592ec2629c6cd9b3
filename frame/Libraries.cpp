/*
 * Registers libraries, writes their starting values to the registry and reads back which DTM
 * classes it holds. InstallOwnLibraries takes the lock, looks beside the program for files that
 * end in ".install" and compares the build of each library with the one noted under kInstalled.
 * Where they differ, InstallLibrary registers the library and adds the values that are not there
 * yet. The new build is noted last. RegisteredDtms reads the registry afresh on each call, without
 * the lock.
 */
#include "frame/Libraries.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <fstream>

#include "frame/Call.h"
#include "frame/Instance.h"
#include "frame/Table.h"
#include "frame/commands/Command.h"

namespace {

namespace fs = std::filesystem;

constexpr char kDtmCategory[] = "{036D1490-387B-11D4-86E1-00E0987270B9}";
constexpr char kClasses[] = "Software\\Classes\\CLSID\\";
constexpr char kInstalled[] = "Software\\Tervin Frame\\Libraries";  // a value for each, with its build

// A key opened for reading. When it cannot be opened, Has answers false and Text and Keys come
// back empty, so callers can ask without calling Exists first.
class Key {
public:
    explicit Key(const std::string& name) {
        RegOpenKeyExA(HKEY_LOCAL_MACHINE, name.c_str(), 0, KEY_READ, &m_key);
    }
    ~Key() {
        if (m_key) RegCloseKey(m_key);
    }
    Key(const Key&) = delete;
    Key& operator=(const Key&) = delete;

    bool Exists() const { return m_key; }
    bool Has(const std::string& value) const {
        return m_key &&
               RegQueryValueExA(m_key, value.c_str(), nullptr, nullptr, nullptr, nullptr) == ERROR_SUCCESS;
    }
    std::string Text(const std::string& value = "") const {
        DWORD size = 0;
        if (!m_key ||
            RegQueryValueExA(m_key, value.c_str(), nullptr, nullptr, nullptr, &size) != ERROR_SUCCESS)
            return {};
        std::string text(size, '\0');
        RegQueryValueExA(m_key, value.c_str(), nullptr, nullptr, reinterpret_cast<BYTE*>(text.data()), &size);
        // The size from the registry counts the closing zero as well. Going through c_str() cuts
        // the text at its first zero, so that comparisons with it work.
        return text.c_str();
    }
    std::vector<std::string> Keys() const {
        std::vector<std::string> names;
        char name[256];
        // The call replaces size with the length of the name it found, so size is set back to the
        // whole buffer before each call. The number of names so far is the index of the next one.
        for (DWORD size = sizeof name;
             m_key && RegEnumKeyExA(m_key, static_cast<DWORD>(names.size()), name, &size, nullptr, nullptr,
                                    nullptr, nullptr) == ERROR_SUCCESS;
             size = sizeof name)
            names.emplace_back(name, size);
        return names;
    }

private:
    HKEY m_key = nullptr;
};

void Write(const std::string& key, const std::string& name, DWORD type, const void* data, size_t size) {
    HKEY opened = nullptr;
    LONG error =
        RegCreateKeyExA(HKEY_LOCAL_MACHINE, key.c_str(), 0, nullptr, 0, KEY_WRITE, nullptr, &opened, nullptr);
    if (error == ERROR_SUCCESS) {
        error = RegSetValueExA(opened, name.c_str(), 0, type, static_cast<const BYTE*>(data),
                               static_cast<DWORD>(size));
        RegCloseKey(opened);
    }
    if (error != ERROR_SUCCESS) throw Refused("the registry answers error " + std::to_string(error));
}

// Changes with each build and each move.
std::string BuildOf(const fs::path& library) {
    return library.string() + " " + std::to_string(fs::last_write_time(library).time_since_epoch().count());
}

}  // namespace

InstallationLock::InstallationLock() {
    std::error_code ignored;  // where no lock can be had, nothing can be installed either
    fs::create_directories(UserRoot(), ignored);
    m_file = open((UserRoot() / "installation.lock").c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0644);
    // A signal may break off the wait for the lock; then it is asked for again.
    while (m_file >= 0 && flock(m_file, LOCK_EX) != 0 && errno == EINTR) {
    }
}

InstallationLock::~InstallationLock() {
    // Closing the file gives up the lock. The file itself stays for the next one.
    if (m_file >= 0) close(m_file);
}

void WriteRegistryText(const std::string& key, const std::string& name, const std::string& text) {
    // The closing zero is part of a REG_SZ value, hence one byte more than the text.
    Write(key, name, REG_SZ, text.c_str(), text.size() + 1);
}

void WriteRegistryNumber(const std::string& key, const std::string& name, DWORD number) {
    Write(key, name, REG_DWORD, &number, sizeof number);
}

std::vector<DtmClass> RegisteredDtms() {
    std::vector<DtmClass> classes;
    for (const std::string& id : Key(kClasses).Keys()) {
        const std::string key = kClasses + id;
        // A class counts as a DTM by having a subkey for this category; its value does not matter.
        if (!Key(key + "\\Implemented Categories\\" + kDtmCategory).Exists()) continue;
        classes.push_back({Key(key + "\\VersionIndependentProgID").Text(), Key(key).Text(),
                           Key(key + "\\InprocServer32").Text()});
    }
    std::ranges::sort(classes, {}, &DtmClass::progId);
    return classes;
}

std::string DescribeDtms(const std::vector<DtmClass>& classes) {
    Table table;
    for (const DtmClass& each : classes) table.Add({"  " + each.progId, each.description});
    return table.Text();
}

void InstallLibrary(const fs::path& library) {
    std::string reasons;
    // Setting a new output hands back the old one, which the lambda below needs to pass the texts
    // on.
    const DebugOutput before = SetDebugOutput(nullptr);
    SetDebugOutput([&](std::string_view text) {
        reasons.append("\n  ").append(text);
        if (before) before(text);
    });
    const HRESULT result = RegisterLibrary(library.c_str());
    // Put back before the result is checked: the lambda refers to variables of this call, which
    // are gone after the throw.
    SetDebugOutput(before);
    if (FAILED(result))
        throw Refused("the library \"" + library.string() + "\" answers " + DescribeResult(result) + reasons);
    std::ifstream file(fs::path(library).replace_extension(".install"));
    for (std::string line; std::getline(file, line);) {
        const auto words = SplitWords(line);
        // The words are key, name, value and perhaps "number". Four words with "number" at the end
        // give a REG_DWORD, others a REG_SZ. A value that exists already is left alone. Without an
        // ".install" file the loop ends at once.
        if (words.size() < 3 || Key(words[0]).Has(words[1])) continue;
        if (words.size() == 4 && words[3] == "number")
            WriteRegistryNumber(words[0], words[1], CountOf(words[2]));
        else
            WriteRegistryText(words[0], words[1], words[2]);
    }
}

void InstallOwnLibraries() {
    const InstallationLock lock;
    for (const auto& entry : fs::directory_iterator(ProgramFolder())) {
        if (entry.path().extension() != ".install") continue;
        const fs::path library = fs::path(entry.path()).replace_extension(".so");
        if (!fs::exists(library)) continue;
        const std::string name = library.filename().string(), build = BuildOf(library);
        if (Key(kInstalled).Text(name) == build) continue;
        InstallLibrary(library);
        // Comes after the installation, so that a library whose installation threw has no note of
        // this build and is tried again at the next call.
        WriteRegistryText(kInstalled, name, build);
    }
}

fs::path ProgramFolder() {
    return fs::read_symlink("/proc/self/exe").parent_path();
}
