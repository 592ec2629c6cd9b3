#pragma once

// The registry: a store of keys and values per user, shared by all processes of that user. It lies in
// the folder of UserRoot (system/files.h), which an environment variable moves.
//
// Names ignore case and keep the form in which they were first written. Only "\" parts keys; "/" belongs
// to the name. Results are error numbers, ERROR_SUCCESS when done. HKEY_CLASSES_ROOT is the key
// "Software\Classes" of HKEY_LOCAL_MACHINE.

#include "platform/system/debug.h"

using HKEY = struct HKEY__*;
using REGSAM = DWORD;

inline const HKEY HKEY_CLASSES_ROOT = reinterpret_cast<HKEY>(std::uintptr_t{0x80000000});
inline const HKEY HKEY_LOCAL_MACHINE = reinterpret_cast<HKEY>(std::uintptr_t{0x80000002});

inline constexpr DWORD REG_NONE = 0;
inline constexpr DWORD REG_SZ = 1;
inline constexpr DWORD REG_EXPAND_SZ = 2;
inline constexpr DWORD REG_BINARY = 3;
inline constexpr DWORD REG_DWORD = 4;

inline constexpr REGSAM KEY_QUERY_VALUE = 0x0001;
inline constexpr REGSAM KEY_SET_VALUE = 0x0002;
inline constexpr REGSAM KEY_READ = 0x20019;
inline constexpr REGSAM KEY_WRITE = 0x20006;
inline constexpr REGSAM KEY_ALL_ACCESS = 0xF003F;

inline constexpr DWORD REG_OPTION_NON_VOLATILE = 0;
inline constexpr DWORD REG_CREATED_NEW_KEY = 1;
inline constexpr DWORD REG_OPENED_EXISTING_KEY = 2;

// ERROR_FILE_NOT_FOUND when the key is missing. A null or empty subkey opens the key itself again.
// Opening for reading and writing succeeds wherever reading does; the write itself may be refused.
PLATFORM_API LONG RegOpenKeyExA(HKEY key, LPCSTR subKey, DWORD options, REGSAM access, HKEY* result);

// Opens the key, made with all keys on the way to it when missing. `disposition` may be null.
PLATFORM_API LONG RegCreateKeyExA(HKEY key, LPCSTR subKey, DWORD reserved, LPSTR className, DWORD options,
                                  REGSAM access, void* security, HKEY* result, DWORD* disposition);

PLATFORM_API LONG RegCloseKey(HKEY key);

// `type`, `data` and `size` may be null. Strings come as they were stored, with their closing zero, and
// count it. ERROR_MORE_DATA with the size needed when the buffer is too small; ERROR_FILE_NOT_FOUND when
// there is no such value. A null or empty name means the key's default value.
PLATFORM_API LONG RegQueryValueExA(HKEY key, LPCSTR valueName, DWORD* reserved, DWORD* type, BYTE* data,
                                   DWORD* size);

// For a string, `size` counts its closing zero. ERROR_ACCESS_DENIED when the store may not be written.
PLATFORM_API LONG RegSetValueExA(HKEY key, LPCSTR valueName, DWORD reserved, DWORD type, const BYTE* data,
                                 DWORD size);

// The subkey with this index, in alphabetical order; ERROR_NO_MORE_ITEMS behind the last. `nameSize` is the
// buffer's size in, the length without the closing zero out. The trailing parameters are ignored.
PLATFORM_API LONG RegEnumKeyExA(HKEY key, DWORD index, LPSTR name, DWORD* nameSize, DWORD* reserved,
                                LPSTR className, DWORD* classSize, void* lastWriteTime);

// Removes the subkey with all below it; ERROR_FILE_NOT_FOUND when it is missing.
PLATFORM_API LONG RegDeleteTreeA(HKEY key, LPCSTR subKey);
