#pragma once

// Two kinds of narrow text exist. Program texts (tables, resources, logs, documents) are UTF-8 and lose
// nothing: ToUtf8, ToUtf16. Device bytes are code page 1252: DecodeText and EncodeText with CP_DEVICE.

#include <string>
#include <string_view>

#include "platform/automation/types.h"

inline constexpr UINT CP_ACP = 0;         // program texts, so UTF-8
inline constexpr UINT CP_THREAD_ACP = 3;  // the same
inline constexpr UINT CP_DEVICE = 1252;
inline constexpr UINT CP_UTF8 = 65001;

PLATFORM_API std::string ToUtf8(std::u16string_view text);
PLATFORM_API std::u16string ToUtf16(std::string_view utf8);

// For code page 1252 each of the 256 bytes has its own character, so bytes come back as they were. A
// character that the code page lacks becomes the substitute and sets lost; damaged UTF-8 or UTF-16 becomes
// U+FFFD. An unknown code page throws std::invalid_argument.
PLATFORM_API std::u16string DecodeText(UINT codePage, std::string_view bytes);
PLATFORM_API std::string EncodeText(UINT codePage, std::u16string_view text, bool* lost = nullptr,
                                    char substitute = '?');

// The platform's own calls. length -1: up to the zero, which is converted too. size 0: returns the size
// needed. 0 on failure, with GetLastError.
inline constexpr DWORD MB_ERR_INVALID_CHARS = 0x08;
PLATFORM_API int MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR bytes, int length, WCHAR* buffer,
                                     int size);
PLATFORM_API int WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR text, int length, LPSTR buffer,
                                     int size, LPCSTR defaultCharacter, BOOL* usedDefault);

// The start of the next character of a program text; stays at the closing zero.
PLATFORM_API LPSTR CharNextA(LPCSTR position);

// Upper case and comparison without case for the characters of code page 1252; others count as they are.
PLATFORM_API std::u16string ToUpper(std::u16string_view text);
PLATFORM_API std::string ToUpper(std::string_view utf8);
PLATFORM_API bool EqualIgnoringCase(std::u16string_view a, std::u16string_view b);
PLATFORM_API bool EqualIgnoringCase(std::string_view a, std::string_view b);
