/*
 * Reads texts, numbers and subkey names from an open registry key, and answers with an empty
 * result when a value is missing or does not fit.
 */
#include "toolkit/system/RegistryKey.h"

std::optional<std::string> RegistryKey::Text(const char* value) const {
    std::string text(10000, '\0');
    // A text of more than 10000 bytes makes the query fail and counts as missing. REG_EXPAND_SZ
    // texts come back with their variables unexpanded.
    DWORD size = static_cast<DWORD>(text.size()), type = REG_NONE;
    if (RegQueryValueExA(m_key, value, nullptr, &type, reinterpret_cast<BYTE*>(text.data()), &size) !=
            ERROR_SUCCESS ||
        (type != REG_SZ && type != REG_EXPAND_SZ))
        return {};
    text.resize(size);
    return text.c_str();  // up to the closing zero
}

std::optional<DWORD> RegistryKey::Number(const char* value) const {
    DWORD number = 0, size = sizeof number;
    const LONG result =
        RegQueryValueExA(m_key, value, nullptr, nullptr, reinterpret_cast<BYTE*>(&number), &size);
    // The type is not checked, just that the value has exactly four bytes.
    if (result != ERROR_SUCCESS || size != sizeof number) return {};
    return number;
}

std::vector<std::string> RegistryKey::SubKeys() const {
    std::vector<std::string> names;
    char name[256];  // none is longer
    // The call overwrites size with the length of the name, so it must be reset to the buffer size
    // each round.
    for (DWORD index = 0, size = sizeof name;
         RegEnumKeyExA(m_key, index, name, &size, nullptr, nullptr, nullptr, nullptr) == ERROR_SUCCESS;
         ++index, size = sizeof name)
        names.emplace_back(name, size);
    return names;
}
