#pragma once

// Files under the platform's names. Paths are UTF-8 and take "\" and "/", also mixed; names are found
// ignoring case. "C:\..." lies in the folder "drives/c" of the user's root; a leading "/" or "\" is an
// absolute path of the system below, which is also what calls report ("/" only).

#include <filesystem>
#include <string_view>

#include "platform/system/debug.h"

inline constexpr DWORD GENERIC_READ = 0x80000000;
inline constexpr DWORD GENERIC_WRITE = 0x40000000;
inline constexpr DWORD FILE_APPEND_DATA = 0x0004;  // each write goes to the end, whole, whoever else writes

inline constexpr DWORD FILE_SHARE_READ = 1;
inline constexpr DWORD FILE_SHARE_WRITE = 2;

inline constexpr DWORD CREATE_NEW = 1;
inline constexpr DWORD CREATE_ALWAYS = 2;
inline constexpr DWORD OPEN_EXISTING = 3;
inline constexpr DWORD OPEN_ALWAYS = 4;
inline constexpr DWORD TRUNCATE_EXISTING = 5;

inline constexpr DWORD FILE_ATTRIBUTE_READONLY = 0x0001;
inline constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x0010;
inline constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x0080;
inline constexpr DWORD FILE_ATTRIBUTE_REPARSE_POINT = 0x0400;      // a link
inline constexpr DWORD FILE_FLAG_OPEN_REPARSE_POINT = 0x00200000;  // refuse the file when it is a link
inline constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;
inline constexpr DWORD INVALID_FILE_SIZE = 0xFFFFFFFF;

inline constexpr DWORD MAX_PATH = 260;

inline const HANDLE INVALID_HANDLE_VALUE = reinterpret_cast<HANDLE>(std::intptr_t{-1});

struct WIN32_FIND_DATAA {
    DWORD dwFileAttributes;
    DWORD nFileSizeHigh;
    DWORD nFileSizeLow;
    CHAR cFileName[MAX_PATH];
};

// INVALID_HANDLE_VALUE on failure, with the reason in GetLastError. Close with CloseHandle. The share mode
// is accepted and not enforced.
PLATFORM_API HANDLE CreateFileA(LPCSTR path, DWORD access, DWORD shareMode, void* security, DWORD disposition,
                                DWORD flags, HANDLE templateFile);
// TRUE with 0 bytes at the end of the file.
PLATFORM_API BOOL ReadFile(HANDLE file, void* buffer, DWORD size, DWORD* read, void* overlapped);
// TRUE only when all of it is written.
PLATFORM_API BOOL WriteFile(HANDLE file, const void* data, DWORD size, DWORD* written, void* overlapped);
PLATFORM_API DWORD GetFileSize(HANDLE file, DWORD* sizeHigh);

// The folder's parent must exist; ERROR_ALREADY_EXISTS when the name is taken.
PLATFORM_API BOOL CreateDirectoryA(LPCSTR path, void* security);
PLATFORM_API BOOL DeleteFileA(LPCSTR path);
PLATFORM_API DWORD GetFileAttributesA(LPCSTR path);

// The last part of the path may hold "*" and "?". Hits come in alphabetical order; links to folders are
// reported as plain links, so that a search through a tree does not follow them. "." and ".." are left out.
// INVALID_HANDLE_VALUE and ERROR_FILE_NOT_FOUND when nothing matches. Close with FindClose.
PLATFORM_API HANDLE FindFirstFileA(LPCSTR pattern, WIN32_FIND_DATAA* data);
PLATFORM_API BOOL FindNextFileA(HANDLE search, WIN32_FIND_DATAA* data);
PLATFORM_API BOOL FindClose(HANDLE search);

// Both answer the length without the closing zero, or 0 on failure. A buffer that is too small: the first
// gives its size and ERROR_INSUFFICIENT_BUFFER, the second the size needed; paths may be longer than
// MAX_PATH. The module is a library's HINSTANCE; null means the program.
PLATFORM_API DWORD GetModuleFileNameA(HMODULE module, LPSTR path, DWORD size);
PLATFORM_API DWORD GetLongPathNameA(LPCSTR shortPath, LPSTR longPath, DWORD size);

// The HINSTANCE of the library (or program) that holds this address, null when there is none. A library
// learns its own from the address of any of its functions.
PLATFORM_API HMODULE ModuleFromAddress(const void* address);

// The folder in which the platform keeps what belongs to this user: registry and drives. Environment variable
// PLATFORM_ROOT, else "platform" in the user's data folder. Read anew at each call, so that tests can move
// it.
PLATFORM_API std::filesystem::path UserRoot();

// The path of the system below that a platform path means; what exists of it is found ignoring case.
PLATFORM_API std::filesystem::path SystemPath(std::string_view path);
