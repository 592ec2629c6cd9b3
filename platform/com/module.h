#pragma once

// The library side of COM. A library lists its creatable classes, each in its own source file,
//
//     REGISTER_CLASS(CFoo, .progId = "FooLibrary.Foo", .description = "Foo Class");
//
// and one source file has its entry points: DllGetClassObject, DllCanUnloadNow, DllRegisterServer,
// DllUnregisterServer and DllMain, which the platform calls when it has loaded the library.
//
//     IMPLEMENT_LIBRARY("51709910-F440-4334-83B2-038A3AA00751");  // the id of its type library
//
// A class without progId can be created but is not registered; so are the platform's own. Where one C++ class
// serves many class ids, the library adds an entry for each, with a factory that knows its data.
//
// The class list, the count of living objects and everything else here exist once per library. The sources
// that list classes must be linked whole: from a static library the linker takes only what is asked for.

#include <functional>
#include <span>
#include <vector>

#include "platform/com/classes.h"
#include "platform/com/object.h"

struct ClassInfo {
    // "Library.Class". The class is registered under this name and, as its version 1, "Library.Class.1".
    const char* progId = nullptr;
    const char* description = nullptr;
    // Component categories that the class implements.
    std::span<const GUID> categories = {};
    // Resource number of its bitmap: makes the class a control that documents can hold.
    UINT toolboxBitmap = 0;
    // When it is not the library's own.
    const GUID* typeLibrary = nullptr;
    // Runs first at registration (TRUE) and at unregistration (FALSE), for keys of the class's own.
    HRESULT (*updateRegistry)(BOOL registering) = nullptr;
    // Stands before all others in the class list; one per library.
    bool first = false;
};

using CreateFunction = std::function<HRESULT(IUnknown* outer, REFIID iid, void** out)>;

// The factory of one class; lives as long as its library.
class PLATFORM_API CComClassFactory final : public IClassFactory {
public:
    // `locks` is the library's count of what keeps it in use.
    CComClassFactory(CreateFunction create, std::atomic<LONG>& locks)
        : m_create(std::move(create)), m_locks(locks) {}
    HRESULT QueryInterface(REFIID iid, void** out) override;
    ULONG AddRef() override { return 2; }
    ULONG Release() override { return 1; }
    HRESULT CreateInstance(IUnknown* outer, REFIID iid, void** out) override;
    HRESULT LockServer(BOOL lock) override;

private:
    const CreateFunction m_create;
    std::atomic<LONG>& m_locks;
};

struct ClassEntry {
    CLSID clsid;
    ClassInfo info;
    CComClassFactory* factory;
};

// What the entry points of a library do.
class PLATFORM_API ComModule {
public:
    void Add(const ClassEntry& entry);
    void Attach(HINSTANCE instance, const GUID& typeLibrary);

    // Where the library's resources and its path are found; null before Attach.
    HINSTANCE Instance() const { return m_instance; }
    std::span<const ClassEntry> Classes() const { return m_classes; }

    // CLASS_E_CLASSNOTAVAILABLE for a class that the library does not have.
    HRESULT GetClassObject(REFCLSID clsid, REFIID iid, void** out) const;
    // Each stops at the first class that fails and answers its error.
    HRESULT RegisterServer() const;
    HRESULT UnregisterServer() const;

private:
    std::vector<ClassEntry> m_classes;
    HINSTANCE m_instance = nullptr;
    GUID m_typeLibrary{};
};

// This library's own.
inline ComModule& ThisModule() {
    static ComModule module;
    return module;
}

template <class Class>
struct ListedClass {
    explicit ListedClass(const ClassInfo& info) {
        static CComClassFactory factory(&CreateComObject<Class>, moduleLocks);
        ThisModule().Add({Class::GetObjectCLSID(), info, &factory});
    }
};
#define REGISTER_CLASS(Class, ...)                  \
    static const ListedClass<Class> listed##Class { \
        ClassInfo {                                 \
            __VA_ARGS__                             \
        }                                           \
    }

inline constexpr DWORD DLL_PROCESS_ATTACH = 1;

// Tells the platform which function to call once all initialisers of a library have run. Libraries are never
// unloaded, so there is no call at their end.
struct PLATFORM_API LoadedLibrary {
    explicit LoadedLibrary(BOOL (*main)(HINSTANCE instance, DWORD reason, void* reserved));
};

#define IMPLEMENT_LIBRARY(typeLibraryId)                                                          \
    static BOOL DllMain(HINSTANCE instance, DWORD reason, void*) {                                \
        if (reason == DLL_PROCESS_ATTACH) ThisModule().Attach(instance, MakeGuid(typeLibraryId)); \
        return TRUE;                                                                              \
    }                                                                                             \
    static const LoadedLibrary loadedLibrary{&DllMain};                                           \
    DLL_EXPORT HRESULT DllGetClassObject(REFCLSID clsid, REFIID iid, void** out) {                \
        return ThisModule().GetClassObject(clsid, iid, out);                                      \
    }                                                                                             \
    DLL_EXPORT HRESULT DllCanUnloadNow() {                                                        \
        return moduleLocks == 0 ? S_OK : S_FALSE;                                                 \
    }                                                                                             \
    DLL_EXPORT HRESULT DllRegisterServer() {                                                      \
        return ThisModule().RegisterServer();                                                     \
    }                                                                                             \
    DLL_EXPORT HRESULT DllUnregisterServer() {                                                    \
        return ThisModule().UnregisterServer();                                                   \
    }                                                                                             \
    static_assert(true)
#define DLL_EXPORT extern "C" __attribute__((visibility("default")))
