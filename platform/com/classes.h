#pragma once

// Creating objects by class, ids as text, and memory that one side allocates and the other frees.

#include <optional>
#include <string>
#include <string_view>

#include "platform/com/unknown.h"

struct IClassFactory : IUnknown {
    virtual HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** out) = 0;
    virtual HRESULT LockServer(BOOL lock) = 0;

protected:
    ~IClassFactory() = default;
};
DECLARE_UUID(IClassFactory, "00000001-0000-0000-C000-000000000046");
inline constexpr IID IID_IClassFactory = __uuidof(IClassFactory);

// Every context means "in this process".
inline constexpr DWORD CLSCTX_INPROC_SERVER = 0x1;
inline constexpr DWORD CLSCTX_ALL = 0x17;

// Creates an object of a registered class, or of one that the platform itself lists. The object belongs to
// the caller's apartment. REGDB_E_CLASSNOTREG for an unknown class, CO_E_NOTINITIALIZED on a thread
// without apartment. The library behind the class is loaded at first use and never unloaded.
PLATFORM_API HRESULT CoCreateInstance(REFCLSID clsid, IUnknown* outer, DWORD context, REFIID iid, void** out);
PLATFORM_API HRESULT CoGetClassObject(REFCLSID clsid, DWORD context, void* reserved, REFIID iid, void** out);

// Makes `factory` the class for this process, before what is registered for all; the newest one counts. The
// cookie takes it back. Context and flags do not matter.
PLATFORM_API HRESULT CoRegisterClassObject(REFCLSID clsid, IUnknown* factory, DWORD context, DWORD flags,
                                           DWORD* cookie);
PLATFORM_API HRESULT CoRevokeClassObject(DWORD cookie);

template <class T>
HRESULT CComPtr<T>::CoCreateInstance(REFCLSID clsid, IUnknown* outer, DWORD context) {
    Release();
    return ::CoCreateInstance(clsid, outer, context, __uuidof(T), reinterpret_cast<void**>(&p));
}

// Loads the library and has it write or remove its keys: DllRegisterServer, DllUnregisterServer. The path is
// taken as files.h takes it. HRESULT_FROM_WIN32(ERROR_MOD_NOT_FOUND) when it cannot be loaded.
PLATFORM_API HRESULT RegisterLibrary(LPCSTR path, bool registering = true);

// Takes "Server.Class.1" and "Server.Class"; CO_E_CLASSSTRING for an unknown one.
PLATFORM_API HRESULT CLSIDFromProgID(LPCOLESTR progId, CLSID* out);

inline constexpr LONG RPC_S_OK = 0;
inline constexpr LONG RPC_S_UUID_LOCAL_ONLY = 1824;
PLATFORM_API LONG UuidCreate(UUID* out);

// 36 characters, upper case; with braces where the text is to have them.
PLATFORM_API std::string GuidToText(REFGUID guid, bool braces = false);
// Takes any case, with or without braces; nothing for any other text.
PLATFORM_API std::optional<GUID> GuidFromText(std::string_view text);
PLATFORM_API std::optional<GUID> GuidFromText(std::u16string_view text);

PLATFORM_API LPVOID CoTaskMemAlloc(std::size_t size);
PLATFORM_API void CoTaskMemFree(LPVOID memory);
