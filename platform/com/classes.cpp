#include "platform/com/classes.h"

#include <dlfcn.h>

#include <algorithm>
#include <map>
#include <mutex>

#include "platform/com/apartment.h"
#include "platform/com/module.h"
#include "platform/com/registry_text.h"
#include "platform/system/files.h"
#include "platform/system/text.h"

// --- Libraries --------------------------------------------------------------------------------------------

namespace {

using LibraryMain = BOOL (*)(HINSTANCE, DWORD, void*);

struct Library {
    HRESULT (*getClassObject)(REFCLSID, REFIID, void**) = nullptr;
    HRESULT (*registerServer)() = nullptr;
    HRESULT (*unregisterServer)() = nullptr;
};

// Never destroyed, like the libraries themselves: their threads may still run their last lines.
struct Libraries {
    std::mutex loading;
    std::map<std::string, Library> byPath;

    std::mutex mutex;  // its own: initialisers run while a library is loading
    std::vector<LibraryMain> toAttach;
};
Libraries& AllLibraries() {
    static Libraries& libraries = *new Libraries;
    return libraries;
}

constexpr DWORD ERROR_MOD_NOT_FOUND = 126;
constexpr DWORD ERROR_DLL_INIT_FAILED = 1114;

HRESULT LoadServer(const std::string& path, Library& out) {
    Libraries& all = AllLibraries();
    std::lock_guard loading(all.loading);
    const std::string file = SystemPath(path).string();
    if (const auto found = all.byPath.find(file); found != all.byPath.end()) {
        out = found->second;
        return S_OK;
    }
    void* handle = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    if (!handle) {
        OutputDebugStringA(dlerror());
        return HRESULT_FROM_WIN32(ERROR_MOD_NOT_FOUND);
    }
    std::vector<LibraryMain> toAttach;
    {
        std::lock_guard lock(all.mutex);
        toAttach.swap(all.toAttach);
    }
    for (const LibraryMain main : toAttach)
        if (!main(ModuleFromAddress(reinterpret_cast<void*>(main)), DLL_PROCESS_ATTACH, nullptr))
            return HRESULT_FROM_WIN32(ERROR_DLL_INIT_FAILED);

    const auto entry = [&]<class Function>(const char* name, Function*& function) {
        function = reinterpret_cast<Function*>(dlsym(handle, name));
    };
    entry("DllGetClassObject", out.getClassObject);
    entry("DllRegisterServer", out.registerServer);
    entry("DllUnregisterServer", out.unregisterServer);
    all.byPath.emplace(file, out);
    return S_OK;
}

}  // namespace

LoadedLibrary::LoadedLibrary(LibraryMain main) {
    Libraries& all = AllLibraries();
    std::lock_guard lock(all.mutex);
    all.toAttach.push_back(main);
}

HRESULT RegisterLibrary(LPCSTR path, bool registering) {
    return Guarded([&] {
        Library library;
        const HRESULT result = LoadServer(path, library);
        if (FAILED(result)) return result;
        const auto entry = registering ? library.registerServer : library.unregisterServer;
        return entry ? entry() : E_NOTIMPL;
    });
}

// --- Classes ----------------------------------------------------------------------------------------------

namespace {

struct ProcessClasses {
    std::mutex mutex;
    DWORD last = 0;
    std::map<DWORD, std::pair<CLSID, CComPtr<IUnknown>>> byCookie;

    CComPtr<IUnknown> Find(REFCLSID clsid) {
        std::lock_guard lock(mutex);
        const auto found = std::ranges::find_if(byCookie.rbegin(), byCookie.rend(),
                                                [&](const auto& each) { return each.second.first == clsid; });
        return found == byCookie.rend() ? nullptr : found->second.second;
    }
};
ProcessClasses& OwnClasses() {
    static ProcessClasses& classes = *new ProcessClasses;
    return classes;
}

}  // namespace

HRESULT CoRegisterClassObject(REFCLSID clsid, IUnknown* factory, DWORD, DWORD, DWORD* cookie) {
    if (!factory || !cookie) return E_INVALIDARG;
    return Guarded([&] {
        ProcessClasses& own = OwnClasses();
        std::lock_guard lock(own.mutex);
        own.byCookie.emplace(own.last + 1, std::pair(clsid, CComPtr<IUnknown>(factory)));
        *cookie = ++own.last;
        return S_OK;
    });
}

HRESULT CoRevokeClassObject(DWORD cookie) {
    ProcessClasses& own = OwnClasses();
    std::unique_lock lock(own.mutex);
    const auto taken = own.byCookie.extract(cookie);  // let go of behind the lock
    lock.unlock();
    return taken ? S_OK : E_INVALIDARG;
}

HRESULT CoGetClassObject(REFCLSID clsid, DWORD, void*, REFIID iid, void** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (!marshal::Apartment::Current()) return CO_E_NOTINITIALIZED;
    return Guarded([&] {
        if (const CComPtr<IUnknown> own = OwnClasses().Find(clsid); own) return own->QueryInterface(iid, out);
        HRESULT result = ThisModule().GetClassObject(clsid, iid, out);  // the platform's own classes
        if (result != CLASS_E_CLASSNOTAVAILABLE) return result;
        const auto path = ReadClassText("CLSID\\" + GuidToText(clsid, true) + "\\InprocServer32");
        if (!path) return REGDB_E_CLASSNOTREG;
        Library library;
        result = LoadServer(*path, library);
        if (FAILED(result)) return result;
        return library.getClassObject ? library.getClassObject(clsid, iid, out) : CLASS_E_CLASSNOTAVAILABLE;
    });
}

HRESULT CoCreateInstance(REFCLSID clsid, IUnknown* outer, DWORD context, REFIID iid, void** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    CComPtr<IClassFactory> factory;
    const HRESULT result =
        CoGetClassObject(clsid, context, nullptr, IID_IClassFactory, reinterpret_cast<void**>(&factory));
    return FAILED(result) ? result : factory->CreateInstance(outer, iid, out);
}

HRESULT CLSIDFromProgID(LPCOLESTR progId, CLSID* out) {
    if (!progId || !out) return E_INVALIDARG;
    *out = CLSID_NULL;
    return Guarded([&] {
        const std::string name = ToUtf8(progId);
        // A name is one key: it must not lead to others.
        if (name.empty() || name.find('\\') != std::string::npos) return CO_E_CLASSSTRING;
        auto text = ReadClassText(name + "\\CLSID");
        if (!text)
            if (const auto current = ReadClassText(name + "\\CurVer"))
                text = ReadClassText(*current + "\\CLSID");
        const auto clsid = text ? GuidFromText(*text) : std::nullopt;
        if (!clsid) return CO_E_CLASSSTRING;
        *out = *clsid;
        return S_OK;
    });
}
