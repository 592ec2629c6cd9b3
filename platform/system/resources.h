#pragma once

// Resources of a library: tables compiled into it, found under its HINSTANCE. Texts are UTF-8.

#include <span>
#include <string_view>

#include "platform/system/debug.h"

// A resource name or type given as a number travels in the pointer itself.
inline LPCSTR MAKEINTRESOURCEA(WORD id) {
    return reinterpret_cast<LPCSTR>(static_cast<std::uintptr_t>(id));
}

inline constexpr WORD RT_HTML = 23;

struct ResourceString {
    UINT id;
    std::string_view text;
};

// Any resource but a string: bytes under a type and a name, both numbers.
struct ResourceData {
    WORD type;
    WORD id;
    std::string_view bytes;
};

// The tables must outlive the library's last use. Calls for the same module add; of two entries with the same
// number the later one counts.
PLATFORM_API void AddModuleResources(HMODULE module, std::span<const ResourceString> strings,
                                     std::span<const ResourceData> data);

// Copies the text, cut at a whole character when the buffer (size with the closing zero) is too small.
// Answers its length without the zero; 0 and an empty text when there is no such string.
PLATFORM_API int LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size);

// Null when there is none. The bytes live as long as the library and have no closing zero.
using HRSRC = const struct ResourceData*;
PLATFORM_API HRSRC FindResourceA(HMODULE module, LPCSTR name, LPCSTR type);
PLATFORM_API DWORD SizeofResource(HMODULE module, HRSRC resource);
PLATFORM_API HGLOBAL LoadResource(HMODULE module, HRSRC resource);
PLATFORM_API void* LockResource(HGLOBAL data);

// Nothing to do here; both answer TRUE.
struct INITCOMMONCONTROLSEX {
    DWORD dwSize;
    DWORD dwICC;
};
inline BOOL InitCommonControlsEx(const INITCOMMONCONTROLSEX*) {
    return TRUE;
}
inline BOOL DisableThreadLibraryCalls(HMODULE) {
    return TRUE;
}
