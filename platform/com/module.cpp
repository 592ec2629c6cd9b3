/*
 * Keeps a library's list of creatable classes, hands out their factories and writes or removes
 * their registry keys. Entries come in through Add; Attach supplies the instance and type library
 * id that registration reads, so it must run before RegisterServer. A class request goes from
 * GetClassObject to the matching entry's factory, whose CreateInstance calls the stored create
 * function. Registration walks the same list in order, and an error ends the walk without undoing
 * the classes already done.
 */
#include "platform/com/module.h"

#include "platform/automation/errors.h"
#include "platform/com/registry_text.h"
#include "platform/system/files.h"

// --- Class factories --------------------------------------------------------------------------------------

HRESULT CComClassFactory::QueryInterface(REFIID iid, void** out) {
    if (!out) return E_POINTER;
    // Hands out the pointer without AddRef: the counts are fixed answers and Release never
    // destroys a factory.
    const bool known = iid == IID_IUnknown || iid == IID_IClassFactory;
    *out = known ? this : nullptr;
    return known ? S_OK : E_NOINTERFACE;
}

HRESULT CComClassFactory::CreateInstance(IUnknown* outer, REFIID iid, void** out) {
    return m_create(outer, iid, out);
}

HRESULT CComClassFactory::LockServer(BOOL lock) {
    // For listed classes this is moduleLocks, which living objects also raise, so DllCanUnloadNow
    // answers S_FALSE until each lock is given back.
    m_locks += lock ? 1 : -1;
    return S_OK;
}

HRESULT ComModule::GetClassObject(REFCLSID clsid, REFIID iid, void** out) const {
    if (!out) return E_POINTER;
    *out = nullptr;
    // The first entry with the id decides, even when its factory refuses `iid`; a later duplicate
    // is not reached.
    for (const ClassEntry& entry : m_classes)
        if (entry.clsid == clsid) return entry.factory->QueryInterface(iid, out);
    return CLASS_E_CLASSNOTAVAILABLE;
}

// --- The class list ---------------------------------------------------------------------------------------

void ComModule::Add(const ClassEntry& entry) {
    // Initialisers in different source files run in no fixed order, so the flag secures the front
    // place. Of two such entries the one added last would lead.
    m_classes.insert(entry.info.first ? m_classes.begin() : m_classes.end(), entry);
}

void ComModule::Attach(HINSTANCE instance, const GUID& typeLibrary) {
    m_instance = instance;
    m_typeLibrary = typeLibrary;
}

// --- Registration -----------------------------------------------------------------------------------------

namespace {

std::string ModulePath(HINSTANCE instance) {
    std::string path(256, '\0');
    for (;;) {
        const DWORD length = GetModuleFileNameA(instance, path.data(), static_cast<DWORD>(path.size()));
        // A full buffer means the path was cut. A path of 300 characters fills 256, then fits into
        // 512 and comes back whole.
        if (length < path.size()) return path.substr(0, length);
        path.resize(path.size() * 2);
    }
}

// The keys of a class: its two names, and what stands under its id.
struct ClassKeys {
    // Members initialise in declaration order, so `id` and `name` exist before `root` and
    // `version` use them. progId must not be null; both callers test it first.
    explicit ClassKeys(const ClassEntry& entry)
        : id(GuidToText(entry.clsid, true)),
          name(entry.info.progId),
          version(name + ".1"),
          root("CLSID\\" + id) {}

    HRESULT Remove() const {
        HRESULT result = S_OK;
        for (const std::string& key : {name, version, root})
            if (SUCCEEDED(result)) result = RemoveClassKey(key);
        return result;
    }

    const std::string id, name, version, root;
};

HRESULT RegisterClass(const ClassEntry& entry, const std::string& path, const GUID& typeLibrary) {
    const ClassInfo& info = entry.info;
    const ClassKeys keys(entry);
    HRESULT result = keys.Remove();  // what an earlier version left
    // Shares `result` by reference: after a failed removal or write each later call does nothing,
    // and the first error is returned.
    const auto write = [&](const std::string& key, const std::string& text, const char* value = nullptr) {
        if (SUCCEEDED(result)) result = WriteClassText(key, text, value);
    };

    write(keys.version, info.description);
    write(keys.version + "\\CLSID", keys.id);
    write(keys.name, info.description);
    write(keys.name + "\\CLSID", keys.id);
    write(keys.name + "\\CurVer", keys.version);

    write(keys.root, info.description);
    write(keys.root + "\\ProgID", keys.version);
    write(keys.root + "\\VersionIndependentProgID", keys.name);
    write(keys.root + "\\Programmable", "");
    write(keys.root + "\\InprocServer32", path);
    write(keys.root + "\\InprocServer32", "Apartment", "ThreadingModel");
    write(keys.root + "\\TypeLib", GuidToText(info.typeLibrary ? *info.typeLibrary : typeLibrary, true));
    for (const GUID& category : info.categories)
        write(keys.root + "\\Implemented Categories\\" + GuidToText(category, true), "");

    if (info.toolboxBitmap) {
        write(keys.root + "\\Control", "");
        write(keys.root + "\\Insertable", "");
        // Resource 101 gives the module path followed by ", 101".
        write(keys.root + "\\ToolboxBitmap32", path + ", " + std::to_string(info.toolboxBitmap));
        write(keys.root + "\\MiscStatus", "0");
        write(keys.root + "\\MiscStatus\\1", "131473");
        write(keys.root + "\\Version", "1.0");
    }
    return result;
}

}  // namespace

HRESULT ComModule::RegisterServer() const {
    return Guarded([&] {
        const std::string path = ModulePath(m_instance);
        for (const ClassEntry& entry : m_classes) {
            // The hook runs even for a class without progId, which gets no other keys here.
            HRESULT result = entry.info.updateRegistry ? entry.info.updateRegistry(TRUE) : S_OK;
            if (SUCCEEDED(result) && entry.info.progId) result = RegisterClass(entry, path, m_typeLibrary);
            if (FAILED(result)) return result;
        }
        return S_OK;
    });
}

HRESULT ComModule::UnregisterServer() const {
    return Guarded([&] {
        for (const ClassEntry& entry : m_classes) {
            HRESULT result = entry.info.updateRegistry ? entry.info.updateRegistry(FALSE) : S_OK;
            if (SUCCEEDED(result) && entry.info.progId) result = ClassKeys(entry).Remove();
            if (FAILED(result)) return result;
        }
        return S_OK;
    });
}
