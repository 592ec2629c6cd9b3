#pragma once

// What an installation has written into the registry, below HKEY_LOCAL_MACHINE. A key that is missing has
// nothing in it.

#include <optional>
#include <string>
#include <vector>

#include "platform/platform.h"

class RegistryKey {
public:
    explicit RegistryKey(const std::string& name) {
        RegOpenKeyExA(HKEY_LOCAL_MACHINE, name.c_str(), 0, KEY_READ, &m_key);
    }
    ~RegistryKey() {
        if (m_key) RegCloseKey(m_key);
    }
    RegistryKey(const RegistryKey&) = delete;
    RegistryKey& operator=(const RegistryKey&) = delete;

    bool Exists() const { return m_key != nullptr; }
    // Nothing for a value that is missing or of another kind.
    std::optional<std::string> Text(const char* value) const;
    std::optional<DWORD> Number(const char* value) const;
    std::vector<std::string> SubKeys() const;

private:
    HKEY m_key = nullptr;
};
