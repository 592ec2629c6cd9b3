#pragma once

// Basic types, result codes and GUIDs: the widths are those of the real platform, so that
// stored data and interface tables keep their layout.

#include <compare>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <type_traits>

// Marks what the platform library offers; everything else stays inside it.
#define PLATFORM_API __attribute__((visibility("default")))

using BYTE = std::uint8_t;
using UCHAR = std::uint8_t;
using CHAR = char;
using SHORT = std::int16_t;
using USHORT = std::uint16_t;
using WORD = std::uint16_t;
using INT = std::int32_t;
using UINT = std::uint32_t;
using LONG = std::int32_t;
using ULONG = std::uint32_t;
using DWORD = std::uint32_t;
using BOOL = std::int32_t;
using LONGLONG = std::int64_t;
using ULONGLONG = std::uint64_t;
using LONG64 = std::int64_t;
using ULONG64 = std::uint64_t;
using LCID = std::uint32_t;
using HRESULT = std::int32_t;
using SCODE = std::int32_t;
using VARIANT_BOOL = std::int16_t;
using DISPID = std::int32_t;
using WPARAM = std::uintptr_t;
using LPARAM = std::intptr_t;
using LRESULT = std::intptr_t;
using UINT_PTR = std::uintptr_t;
using DWORD_PTR = std::uintptr_t;
using HANDLE = void*;
using HINSTANCE = void*;
using HMODULE = void*;
using HGLOBAL = void*;
using HWND = struct HWND__*;
using OLECHAR = char16_t;
using WCHAR = char16_t;
using LPSTR = char*;
using LPCSTR = const char*;
using LPOLESTR = OLECHAR*;
using LPCOLESTR = const OLECHAR*;
using LPCWSTR = const WCHAR*;
using LPVOID = void*;

inline constexpr BOOL TRUE = 1;
inline constexpr BOOL FALSE = 0;
inline constexpr VARIANT_BOOL VARIANT_TRUE = -1;
inline constexpr VARIANT_BOOL VARIANT_FALSE = 0;

constexpr HRESULT MakeResult(std::uint32_t code) {
    return static_cast<HRESULT>(code);
}

inline constexpr HRESULT S_OK = 0;
inline constexpr HRESULT S_FALSE = 1;
inline constexpr HRESULT E_NOTIMPL = MakeResult(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = MakeResult(0x80004002);
inline constexpr HRESULT E_POINTER = MakeResult(0x80004003);
inline constexpr HRESULT E_ABORT = MakeResult(0x80004004);
inline constexpr HRESULT E_FAIL = MakeResult(0x80004005);
inline constexpr HRESULT E_UNEXPECTED = MakeResult(0x8000FFFF);
inline constexpr HRESULT E_ACCESSDENIED = MakeResult(0x80070005);
inline constexpr HRESULT E_OUTOFMEMORY = MakeResult(0x8007000E);
inline constexpr HRESULT E_INVALIDARG = MakeResult(0x80070057);
inline constexpr HRESULT DISP_E_UNKNOWNNAME = MakeResult(0x80020006);
inline constexpr HRESULT DISP_E_TYPEMISMATCH = MakeResult(0x80020005);
inline constexpr HRESULT DISP_E_BADVARTYPE = MakeResult(0x80020008);
inline constexpr HRESULT DISP_E_OVERFLOW = MakeResult(0x8002000A);
inline constexpr HRESULT DISP_E_BADINDEX = MakeResult(0x8002000B);
inline constexpr HRESULT DISP_E_ARRAYISLOCKED = MakeResult(0x8002000D);
inline constexpr HRESULT REGDB_E_CLASSNOTREG = MakeResult(0x80040154);
inline constexpr HRESULT CLASS_E_NOAGGREGATION = MakeResult(0x80040110);
inline constexpr HRESULT CLASS_E_CLASSNOTAVAILABLE = MakeResult(0x80040111);
inline constexpr HRESULT CO_E_CLASSSTRING = MakeResult(0x800401F3);
inline constexpr HRESULT CO_E_NOTINITIALIZED = MakeResult(0x800401F0);
inline constexpr HRESULT RPC_E_DISCONNECTED = MakeResult(0x80010108);
inline constexpr HRESULT RPC_E_WRONG_THREAD = MakeResult(0x8001010E);
inline constexpr HRESULT RPC_S_CALLPENDING = MakeResult(0x80010115);

constexpr bool SUCCEEDED(HRESULT result) {
    return result >= 0;
}
constexpr bool FAILED(HRESULT result) {
    return result < 0;
}

// A failing HRESULT that carries a Win32 error number; 0 stays S_OK.
constexpr HRESULT HRESULT_FROM_WIN32(DWORD error) {
    return error == 0 ? S_OK : MakeResult((error & 0xFFFF) | 0x80070000);
}

struct GUID {
    std::uint32_t Data1;
    std::uint16_t Data2;
    std::uint16_t Data3;
    std::uint8_t Data4[8];

    friend constexpr bool operator==(const GUID&, const GUID&) = default;
    friend constexpr auto operator<=>(const GUID&, const GUID&) = default;
};

using IID = GUID;
using CLSID = GUID;
using UUID = GUID;
using REFIID = const IID&;
using REFCLSID = const CLSID&;
using REFGUID = const GUID&;

inline constexpr GUID GUID_NULL{};
inline constexpr CLSID CLSID_NULL{};

namespace guid_detail {
consteval std::uint8_t Nibble(char c) {
    if (c >= '0' && c <= '9') return static_cast<std::uint8_t>(c - '0');
    if (c >= 'A' && c <= 'F') return static_cast<std::uint8_t>(c - 'A' + 10);
    if (c >= 'a' && c <= 'f') return static_cast<std::uint8_t>(c - 'a' + 10);
    throw "not a hexadecimal digit";
}
consteval std::uint8_t Byte(const char* text) {
    return static_cast<std::uint8_t>(Nibble(text[0]) << 4 | Nibble(text[1]));
}
}  // namespace guid_detail

// Reads "036D1481-387B-11D4-86E1-00E0987270B9" at compile time; a misspelt one does not compile.
consteval GUID MakeGuid(const char (&text)[37]) {
    using guid_detail::Byte;
    if (text[8] != '-' || text[13] != '-' || text[18] != '-' || text[23] != '-') throw "misplaced dash";
    GUID guid{};
    for (int i = 0; i < 8; i += 2) guid.Data1 = guid.Data1 << 8 | Byte(text + i);
    guid.Data2 = static_cast<std::uint16_t>(Byte(text + 9) << 8 | Byte(text + 11));
    guid.Data3 = static_cast<std::uint16_t>(Byte(text + 14) << 8 | Byte(text + 16));
    guid.Data4[0] = Byte(text + 19);
    guid.Data4[1] = Byte(text + 21);
    for (int i = 0; i < 6; ++i) guid.Data4[2 + i] = Byte(text + 24 + 2 * i);
    return guid;
}

// The id that belongs to an interface or class. Stand right behind the declaration:
//     struct IFoo : IDispatch { ... };
//     DECLARE_UUID(IFoo, "036D1481-387B-11D4-86E1-00E0987270B9");
template <class T>
struct UuidOf;
#define DECLARE_UUID(type, text)                      \
    template <>                                       \
    struct UuidOf<type> {                             \
        static constexpr GUID value = MakeGuid(text); \
    }
#define __uuidof(type) (UuidOf<std::remove_cv_t<type>>::value)
