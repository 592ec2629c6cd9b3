// A COM library as a DTM is one, and nothing more. It is built twice, with other names and class ids, to see
// that two of them share nothing.

#include "tests/platform/testlibrary/counter.h"

MARSHAL_INTERFACE(ICounter, &ICounter::Add, &ICounter::GetThread);

// Static data of a template with the same name in both libraries.
template <class Class>
struct Log {
    static inline bool on = false;
};

namespace {

struct CounterNames {
    static constexpr DispatchName table[] = {{u"Add", 1}, {u"GetThread", 2}};
};

constexpr GUID kCategories[] = {MakeGuid("5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A21"),
                                MakeGuid("5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A22")};

// Tells others that the installed classes have changed.
HRESULT WriteModificationFlag(BOOL) {
    UUID flag;
    UuidCreate(&flag);
    const std::string text = GuidToText(flag, true);
    HKEY key;
    if (RegCreateKeyExA(HKEY_LOCAL_MACHINE, "SOFTWARE\\TestLibrary", 0, nullptr, 0, KEY_WRITE, nullptr, &key,
                        nullptr))
        return S_OK;
    RegSetValueExA(key, "ModificationFlag", 0, REG_SZ, reinterpret_cast<const BYTE*>(text.c_str()),
                   static_cast<DWORD>(text.size() + 1));
    RegCloseKey(key);
    return S_OK;
}

}  // namespace

class CCounter : public CComObjectRootEx<CComSingleThreadModel>,
                 public CComCoClass<CCounter, &TEST_CLSID>,
                 public IDispatchImpl<ICounter, CounterNames> {
public:
    BEGIN_COM_MAP(CCounter)
    COM_INTERFACE_ENTRY(ICounter)
    COM_INTERFACE_ENTRY2(IDispatch, ICounter)
    END_COM_MAP()

    HRESULT Add(LONG number, LONG* total) override {
        if (!total) return E_POINTER;
        *total = m_total += number;
        return S_OK;
    }
    HRESULT GetThread(DWORD* id) override {
        *id = GetCurrentThreadId();
        return S_OK;
    }
    HRESULT SetLogging(VARIANT_BOOL on) override {
        Log<ICounter>::on = on;
        return S_OK;
    }
    HRESULT IsLogging(VARIANT_BOOL* out) override {
        *out = Log<ICounter>::on ? VARIANT_TRUE : VARIANT_FALSE;
        return S_OK;
    }

private:
    LONG m_total = 0;
};

REGISTER_CLASS(CCounter, .progId = TEST_PROGID, .description = "Counter Class", .categories = kCategories,
               .updateRegistry = &WriteModificationFlag);
IMPLEMENT_LIBRARY("5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A31");
