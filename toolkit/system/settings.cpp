#include "toolkit/include/DtmProfile.h"

std::string ReadFileSetting(const DtmProfile& profile, const char* name) {
    HKEY key = nullptr;
    const std::string files = std::string(profile.registryKey) + "\\Files";
    if (RegOpenKeyExA(HKEY_LOCAL_MACHINE, files.c_str(), 0, KEY_READ, &key) != ERROR_SUCCESS) return {};
    std::string text(4000, '\0');
    DWORD size = static_cast<DWORD>(text.size()), type = REG_NONE;
    const LONG result =
        RegQueryValueExA(key, name, nullptr, &type, reinterpret_cast<BYTE*>(text.data()), &size);
    RegCloseKey(key);
    if (result != ERROR_SUCCESS || (type != REG_SZ && type != REG_EXPAND_SZ)) return {};
    text.resize(size);
    return text.c_str();  // up to the closing zero
}
