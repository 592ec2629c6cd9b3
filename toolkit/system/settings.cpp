#include "toolkit/include/DtmProfile.h"

namespace {

// Null when it is missing.
HKEY OpenFileSettings(const DtmProfile& profile) {
    HKEY key = nullptr;
    const std::string files = std::string(profile.registryKey) + "\\Files";
    return RegOpenKeyExA(HKEY_LOCAL_MACHINE, files.c_str(), 0, KEY_READ, &key) == ERROR_SUCCESS ? key
                                                                                                : nullptr;
}

}  // namespace

std::string ReadFileSetting(const DtmProfile& profile, const char* name) {
    const HKEY key = OpenFileSettings(profile);
    if (!key) return {};
    std::string text(4000, '\0');
    DWORD size = static_cast<DWORD>(text.size()), type = REG_NONE;
    const LONG result =
        RegQueryValueExA(key, name, nullptr, &type, reinterpret_cast<BYTE*>(text.data()), &size);
    RegCloseKey(key);
    if (result != ERROR_SUCCESS || (type != REG_SZ && type != REG_EXPAND_SZ)) return {};
    text.resize(size);
    return text.c_str();  // up to the closing zero
}

bool HasFileSettings(const DtmProfile& profile) {
    const HKEY key = OpenFileSettings(profile);
    if (key) RegCloseKey(key);
    return key != nullptr;
}

std::u16string GetPicturePath(const DtmProfile& profile, const char* file) {
    const std::string folder = ReadFileSetting(profile, "IconPath");
    return folder.empty() ? u" " : ToUtf16(folder + "\\" + file);
}
