/*
 * Reads, writes and removes texts in the registry's classes, turning system errors into an empty
 * optional or an HRESULT.
 */
#include "platform/com/registry_text.h"

#include "platform/system/registry.h"

std::optional<std::string> ReadClassText(const std::string& key, const char* value) {
    HKEY opened;
    if (RegOpenKeyExA(HKEY_CLASSES_ROOT, key.c_str(), 0, KEY_READ, &opened) != ERROR_SUCCESS) return {};
    std::string text;
    DWORD type = REG_NONE, size = 0;
    // Asks for the size alone. If that is 6 and the text needs 9 by the time it is read,
    // ERROR_MORE_DATA sets size to 9 and the loop reads again.
    LONG result = RegQueryValueExA(opened, value, nullptr, &type, nullptr, &size);
    while (result == ERROR_SUCCESS && text.size() < size) {  // again if somebody made it longer meanwhile
        text.resize(size);
        result = RegQueryValueExA(opened, value, nullptr, &type, reinterpret_cast<BYTE*>(text.data()), &size);
        if (result == static_cast<LONG>(ERROR_MORE_DATA)) result = ERROR_SUCCESS;
    }
    RegCloseKey(opened);
    if (result != ERROR_SUCCESS || type != REG_SZ) return {};
    // Cuts at the first zero, since the stored size counts the terminator: "abc" arrives as 4
    // bytes.
    return text.c_str();
}

HRESULT WriteClassText(const std::string& key, const std::string& text, const char* value) {
    HKEY opened;
    LONG result = RegCreateKeyExA(HKEY_CLASSES_ROOT, key.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE,
                                  KEY_WRITE, nullptr, &opened, nullptr);
    if (result != ERROR_SUCCESS) return HRESULT_FROM_WIN32(result);
    // The terminating zero is stored too, hence one byte more than the text.
    result = RegSetValueExA(opened, value, 0, REG_SZ, reinterpret_cast<const BYTE*>(text.c_str()),
                            static_cast<DWORD>(text.size() + 1));
    RegCloseKey(opened);
    return HRESULT_FROM_WIN32(result);
}

HRESULT RemoveClassKey(const std::string& key) {
    const LONG result = RegDeleteTreeA(HKEY_CLASSES_ROOT, key.c_str());
    return result == static_cast<LONG>(ERROR_FILE_NOT_FOUND) ? S_OK : HRESULT_FROM_WIN32(result);
}
