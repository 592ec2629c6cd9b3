#pragma once

// Error numbers of the system, the last one of each thread, and the debugger's output.

#include <functional>
#include <string_view>

#include "platform/automation/types.h"

inline constexpr DWORD ERROR_SUCCESS = 0;
inline constexpr DWORD NO_ERROR = 0;
inline constexpr DWORD ERROR_FILE_NOT_FOUND = 2;
inline constexpr DWORD ERROR_PATH_NOT_FOUND = 3;
inline constexpr DWORD ERROR_ACCESS_DENIED = 5;
inline constexpr DWORD ERROR_INVALID_HANDLE = 6;
inline constexpr DWORD ERROR_NOT_ENOUGH_MEMORY = 8;
inline constexpr DWORD ERROR_NO_MORE_FILES = 18;
inline constexpr DWORD ERROR_WRITE_FAULT = 29;
inline constexpr DWORD ERROR_READ_FAULT = 30;
inline constexpr DWORD ERROR_FILE_EXISTS = 80;
inline constexpr DWORD ERROR_INVALID_PARAMETER = 87;
inline constexpr DWORD ERROR_DISK_FULL = 112;
inline constexpr DWORD ERROR_INSUFFICIENT_BUFFER = 122;
inline constexpr DWORD ERROR_INVALID_NAME = 123;
inline constexpr DWORD ERROR_ALREADY_EXISTS = 183;
inline constexpr DWORD ERROR_MORE_DATA = 234;
inline constexpr DWORD ERROR_NO_MORE_ITEMS = 259;
inline constexpr DWORD ERROR_INVALID_FLAGS = 1004;
inline constexpr DWORD ERROR_NO_UNICODE_TRANSLATION = 1113;
inline constexpr DWORD ERROR_INVALID_THREAD_ID = 1444;
inline constexpr DWORD ERROR_RESOURCE_TYPE_NOT_FOUND = 1813;
inline constexpr DWORD ERROR_RESOURCE_NAME_NOT_FOUND = 1814;

// Kept per thread. Set by a call that fails; a call that succeeds may leave it as it was.
PLATFORM_API DWORD GetLastError();
PLATFORM_API void SetLastError(DWORD error);

// Hands the text (UTF-8, null counts as empty) to the sink, whole and in one call.
PLATFORM_API void OutputDebugStringA(LPCSTR text);

// Where debug texts go; any thread may call it, one at a time. Without one, or with an empty one, the
// texts are dropped. The sink must not call SetDebugOutput. Returns the previous one.
using DebugOutput = std::function<void(std::string_view text)>;
PLATFORM_API DebugOutput SetDebugOutput(DebugOutput sink);
